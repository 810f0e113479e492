/*
 * Holds the play of one level between frames. Practice calls InitLevel once and then StepUpdate
 * each frame until it returns true; the counters and stage fields here keep the place, so the next
 * call resumes where the last one stopped.
 */
#pragma once
#include "engine/drawing/Text.h"
#include "modes/practice/PracticeCard.h"
#include <map>

namespace Veltrix::Duvorov {
// Practice.h includes this header, so only the name can stand here.
class Practice;

// Fifteen sums, each laid out with cards. After a wrong answer the right card shows the way; two wrong ones end the level.
class PracticeAddition {
public:
    // sum is stored, not worked out: it must equal first + second.
    struct Relation { int first, second, sum; };
    // The order counts: up to 2 the terms are stacked, from 5 on they are balls.
    enum class Form { AdditionForm1 = 1, AdditionForm2, AdditionForm3, AdditionForm4, AdditionForm5, AdditionForm6 };     // even ones are mirrored
    using FormFunc = bool (PracticeAddition::*)(Relation);
    // After step the way splits into success or fail and meets again in final.
    enum class substepEnum { initStep, step, initSuccess, success, endSuccess, initFail, fail, endFail, final };
    enum class resultEnum { none, fail, success };
    static constexpr int MAX_WRONG_ANSWER = 2;

    // A level of -1 means none chosen. step runs 0 to 14 for the sums, 15 for the end screen, 16
    // for over.
    int m_currentLevel = -1, step = 0, nbCorrectAnswer = 0, nbWrongAnswer = 0, animState = 0;
    Form currentForm = Form::AdditionForm1;
    substepEnum substep = substepEnum::initStep;
    resultEnum result = resultEnum::none;

    explicit PracticeAddition(Practice& player);
    void InitLevel();
    bool StepUpdate();                                     // true when the level is over
private:
    bool PlayStep(Relation relation, Form first);          // first or the one after it
    void PlayForms(Relation relation, Form f);
    void PlayEndStep();
    bool AnimTransitionScreen();
    void AnimSuccessScreen() const;
    void AnimFailScreen() const;
    void HideEndScreen() const;
    void CreateStartingTime(const std::string& name);
    float GetElapsedTimeSince(const std::string& name) const;

    SceneObject* CreateCardRod(int n, Vector3 pos, const std::string& name, SceneObject* parent = nullptr) const;
    SceneObject* CreateCardBall(int n, Vector3 pos, const std::string& name, SceneObject* parent = nullptr) const;
    SceneObject* CreateReceptorCard(int requiredVal, Vector3 pos, const std::string& name, SceneObject* parent = nullptr) const;
    void CreateEqualSign(Vector3 pos) const;
    void CreatePlusSign(Vector3 pos) const;
    void CreateSign(const char* name, const char* text, Vector3 pos) const;
    void DealDeck(int sum, bool balls) const;

    bool CorrectionAdditionForm1and2(Relation r);
    bool CorrectionAdditionForm3and4(Relation r);
    bool CorrectionAdditionForm5and6(Relation r);
    // Counts from the start of the correction, not of the stage.
    bool Waited(float seconds) const { return GetElapsedTimeSince("fail") > seconds; }
    bool Moved(SceneObject* card, Vector3 to, float near) const;       // a twentieth of the way; true when it is there
    void ReplaceByRod(SceneObject* card, const std::string& name) const;
    SceneObject* OnTable(const char* name) const;
    SceneObject* Solution() const;
    Vector3 Waypoint() const;                              // beside the terms
    Vector3 Slot() const;

    Practice& practicePlayer;
    Ref<SceneObject> m_deck, m_table, m_transition;
    std::shared_ptr<Font> m_font;
    std::shared_ptr<Material> m_fontMat;
    // Start times by name; starting a name again overwrites the old time.
    std::map<std::string, float> timers;
    std::map<Form, FormFunc> correctionByForm;
    // Where the curtain returns to after its fall; taken in InitLevel.
    Vector3 initialPosTransition;
};
}
