#pragma once
#include "creatures/Neighbours.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/device/Sound.h"
#include "levels/tutorials/HandTutorials.h"
#include "levels/tutorials/intro/StepManager.h"

namespace Veltrix::Duvorov::Core {
// A child's first minutes: it taps a creature, feeds one to another, cuts one and builds a ten. Then the menu opens,
// at once for a child who has done all this before.
class TutoIntro : public Component, public ITutoIntro {
    DESCRIBED(TutoIntro)
public:
    static inline Ref<TutoIntro> Instance;
    std::vector<Ref<SceneObject>> TutoDone;                // one of them greets a child who comes back
    Ref<SceneObject> m_TXTPlay;                            // seen from the first step on
    Ref<SceneObject> m_Toolbox;
    Ref<SceneObject> m_ShowsEating;                        // a mole, for a child that builds its ten as a pile
    Ref<TetriBlock::StepManager> StepM;
    float lastTick = 0;                                    // the last period in which a hint was due
    Ref<SceneObject> leftLimit;                            // goes in the end, so that the creatures can leave
    Ref<Tuto::TutoClicFirstMozzle> tutoClicFirstMozzle;
    Ref<SoundSource> soundAmbiance;
    std::vector<Ref<BT_TetriBlock_Item>> m_LMozzleToEject;

    void ClearText() override;                             // a creature is being dragged: the child needs no words
    static int countBlocks(int v);                         // rods of that length
    static int countBlocksMinOf(int v);
    static int countAllBlocks() { return countBlocksMinOf(0); }
    void TutorialComplete();

    void Start() override;
    void Frame() override;
    void Destroyed() override;
private:
    void CheckTutorialIsComplete();
    void SkipTutorial();
    void StartTutorial();
    void Teach();
    void ShowEatingToWhoStops(bool someoneHungers);
    void ShowEatingToWhoPiles();
    void EndTutorial();
    Task<> AskForRating();
    void makeJumpingMozzle();
    void makeDancingMozzles();
    void makeLeavingMozzles();
    void Remind();
    std::string getCurrentVoice() const;
    static Task<> PlayTutorialVoiceOver(std::string path);
    float pileSince = 0, fedSince = 0;
    bool waitsForRating = false;
};
}
namespace Veltrix::Duvorov { using Core::TutoIntro; }
