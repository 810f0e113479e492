#pragma once
#include "engine/base/Events.h"
#include "engine/objects/SceneObject.h"
#include "foundation/touch/Touchable.h"
#include "handwriting/recogniser/KoRecognition.h"
#include <array>

class TextLabel;
struct Canvas;

// A developer's screen that builds a corpus of drawn digits and measures the recogniser with it.
// The drawings lie in folders beside the app: RawData, RawDataTmp, AnnotedData, Error1, Error2 and Result.
namespace Veltrix::Duvorov {
// The mode: say what each drawing is, count how many are recognised, or look at those that are not
class BT_Menu : public Component {
    DESCRIBED(BT_Menu)
public:
    enum class State { Annotation, CompleteStat, SeeResult };
    static inline State m_State = State::Annotation;
    void Start() override;
    void PointerDown() override;
private:
    void Apply();
    Ref<SceneObject> m_Analyse, m_Info, m_SaveCorpus, m_Stat;
};

// Goes to the previous or next drawing and analyses it; the one with 0 analyses the same again and holds the options
class BT_KoAnalyse : public Component {
    DESCRIBED(BT_KoAnalyse)
public:
    int whichFile = 0;
    static KoRecognition& Recogniser();                    // shared by all three
    static inline KoFile m_KoFile;
    static inline int CurrentFile = 0;
    static inline Files::Path CurrentFilename;
    static inline int m_WhichLetter = 0;                   // 0: all, else that letter of the bank from 1 on, at this scale and smoothing
    static inline float m_WhichScale = 1.6f;
    static inline int m_WhichSmooth = 3;
    static void StartState();                              // lists the drawings of the mode

    void Enabled() override;
    void Disabled() override { drawing.End(); }
    void Start() override;
    void Frame() override;
    void PointerDown() override;
private:
    bool HasOptions() const { return whichFile == 0 && BT_Menu::m_State == BT_Menu::State::SeeResult; }
    void Draw(Canvas& canvas) const;
    struct NumberField { Rect place; std::string text; };
    std::vector<std::string> m_ALetterChoice;
    std::array<NumberField, 2> fields;                     // scale and smoothing
    int writing = -1;
    Slot drawing;
};

class BT_TargetNum : public Component {                    // what the drawing is meant to be; -1: no digit
    DESCRIBED(BT_TargetNum)
public:
    int m_ThisNumTarget = -1;
    static inline int m_NumTarget = 0;
    void PointerDown() override;
};
class BT_Readability : public Component { DESCRIBED(BT_Readability) public: void PointerDown() override; };

// Red for a moment after each press
class FlashingButton : public Component {
public:
    void PointerDown() final;
    void Frame() override;
protected:
    virtual void Press() = 0;
private:
    float m_LastMouseDown = -1;
};
class BT_SaveInfo : public FlashingButton {                // keeps the drawing with what the developer said of it
    DESCRIBED(BT_SaveInfo)
public:
    bool m_GoToNext = true;
    static inline int m_NbLastResult = 0;
protected:
    void Press() override;
};
class BT_SaveCancel : public FlashingButton { DESCRIBED(BT_SaveCancel) protected: void Press() override; };
class BT_Clear : public FlashingButton { DESCRIBED(BT_Clear) protected: void Press() override; };

// Runs the recogniser over the whole corpus, a drawing a frame, and writes a report
class BT_Stats : public Component {
    DESCRIBED(BT_Stats)
public:
    static constexpr int None = 10;                        // stands for no digit
    KoFile m_KoFile;
    int m_MatrixRes[11][11] = {};                          // by what it is and what was found
    int m_GlobalNum = 0, m_GlobalNumReco = 0;
    int m_GlobalNumGiveError1 = 0, m_GlobalNumGiveError2 = 0;              // readable but nothing found; wrong, or unreadable
    int m_CurrentFile = -1;
    bool m_DoAnalysis = false;
    void ClearResult();
    void PointerDown() override;
    void Frame() override;
private:
    void Count(const KoFile::Info& record, const Files::Path& file);
    void WriteReport() const;
    KoRecognition m_Reco;
};
}
