#pragma once
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/base/Routine.h"
#include "engine/drawing/Text.h"
#include "foundation/touch/Touchable.h"
#include "foundation/widgets/Layout.h"
#include "modes/shared/ChapterDecor.h"

// The runner's screen: what is counted on it, its view, its backdrop, and the card that slides in beside the levels
namespace Veltrix::Duvorov::Core::Runner {
class ScRunner : public ScBase {
    DESCRIBED(ScRunner)
public:
    static inline Ref<ScRunner> Instance;
    Ref<TextLabel> m_PV, m_Bonus, m_Fps;
    std::shared_ptr<Material> m_MapMaterial;               // the walls' cloth
    std::vector<Ref<DecorsSheet>> m_LDecors;               // one for each chapter
    float LastUpdateTime = 0;
    void SetDecors(int chapter);
    void Created() override;
    void Frame() override;
};
// Keeps the runner at its place in the view, which is as high as the level around it
class CamFollow : public Component {
    DESCRIBED(CamFollow)
public:
    static inline Ref<CamFollow> Instance;
    float ZoomState = 5, OffsetX = 1;                      // half the height shown; how far ahead it looks, in these
    Event<> OrthographicSizeChanged;
    void Refresh();
    void Created() override { Instance = this; }
    void PhysicsStep() override { Refresh(); }
    void Frame() override { Refresh(); }                   // between two steps too: else the world jerks
};
// Difficulty and keys, on a card that comes with the list of levels
class SousTirette : public Component {
    DESCRIBED(SousTirette)
public:
    static inline Ref<SousTirette> Instance;
    Vector3 oriPos, hidePos;
    Ref<SceneObject> m_QuestionMark;
    Action Show();
    Action Hide();
    void Created() override;
private:
    Action Slide(Vector3 from, Vector3 to, float seconds, bool comes);
};
// Lifts something out of view unless the levels are shown
class CheckTiretteState : public Component {
    DESCRIBED(CheckTiretteState)
public:
    Ref<GUIAnchor> target;
    Vector3 oripos;
    void Created() override;
    void Frame() override;
};
class RunnerTextAutoSize : public Component { DESCRIBED(RunnerTextAutoSize) public: void Frame() override; };
// A piece of the backdrop that stirs when it is touched, and may drop a coin
class TouchTrigger : public Component {
    DESCRIBED(TouchTrigger)
public:
    float chanceForCoins = 0.5f;
    void PointerDown() override;
private:
    Routine Drop();
};
// A strip of pictures, side by side, that passes the view more slowly the farther it is
class PassingStrip : public Component {
    DESCRIBED(PassingStrip)
public:
    float share = 1;                                       // of the ground's speed
    float width = 12;                                      // of one picture; after it the strip begins anew
    bool keepsSize = false;                                // on the screen, however high the level
    bool hangs = false;                                    // from the upper edge of the view
    void LateFrame() override;
};
// The curtain's cloth hangs a little higher while the run is shown: there the highest stars fly
class RaisedHem : public Component {
    DESCRIBED(RaisedHem)
public:
    float way = 1;
    void LateFrame() override;
};
}
