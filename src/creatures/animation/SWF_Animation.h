#pragma once
#include "engine/drawing/Movie.h"

namespace Veltrix::Duvorov {
// A creature's movie: which of its frame ranges plays follows from what the rules say about the creature
class SWF_Animation : public Movie {
    DESCRIBED(SWF_Animation)
public:
    struct AnimData { int Start, End; std::string Name; };             // the end is not included
    bool ishold = false, isOpeningMouth = false, isAppearing = false, isHead = false;
    bool isCheering = false;                               // it stands where it belongs
    bool UpdatePlugin = true;
    std::vector<AnimData> m_LAnim;

    std::string GetCurrentAnim() const;                    // "EMPTY" between the ranges
    void Created() override {}
    void Frame() override { if (UpdatePlugin) Advance(); }
protected:
    int LoadByName(float width);                           // answers the number in its object's name
    void PlayRange(const AnimData& range);
    void PutAt(Vector3 fromCentre);
};

class SWF_Numb : public SWF_Animation {                    // a rod
    DESCRIBED(SWF_Numb)
public:
    int num = 0;
    bool rot = false;                                      // it lies on its side
    float m_Scale = 1;
    float TimerNextIdle = NotSet;
    std::string forcefinish;                               // a range that plays to its end
    static constexpr float NotSet = 3.402823e38f;
    void ManualInit();
    void Start() override;
    void Frame() override;
private:
    void Enter(size_t range);
};

class SWF_Ball : public SWF_Animation {                    // a digit
    DESCRIBED(SWF_Ball)
public:
    int m_num = 0;
    std::string forcefinish, CurrentAnim;
    static Colour getColor(int digit);                     // the digit colours of the whole game
    static Colour ConvertToColor(int r, int g, int b);
    void Start() override;
    void Frame() override;
};
class SWF_Electro : public SWF_Animation { DESCRIBED(SWF_Electro) public: void Start() override; };
class SWF_Porte : public SWF_Animation { DESCRIBED(SWF_Porte) public: void Start() override; void Frame() override; };
}
