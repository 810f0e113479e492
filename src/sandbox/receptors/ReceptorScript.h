#pragma once
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Text.h"
#include "sandbox/receptors/ReceptorBase.h"

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
// A bell of glass, as tall as the rod that is missing below it
class ReceptorRod_Cloche : public Component {
    DESCRIBED(ReceptorRod_Cloche)
public:
    Ref<SceneObject> m_Cloche_Up, m_Cloche_Mid, m_Cloche_Down;
    bool m_TileMid = false;                                // the middle picture is repeated, not stretched
    void ComputeSize(float height);
    void Display(bool on);
    void SetMat(std::shared_ptr<Material> bottom, std::shared_ptr<Material> middle, std::shared_ptr<Material> top);
};
// The needed number on a label
class Receptor_Panneau : public Component {
    DESCRIBED(Receptor_Panneau)
public:
    Ref<TextLabel> m_TextMesh;
    void Display(bool visible);
    void SetValue(int n);
};

// A stand that waits for a rod. Its origin is where the rod's foot stands.
class ReceptorScript : public ReceptorBase {
    DESCRIBED(ReceptorScript)
public:
    Ref<ReceptorRod_Cloche> m_ClocheFreeze, m_Cloche;      // the frosted one shows that the right rod is there
    Ref<Particles> m_FireworkLoop, m_Firework;
    Ref<Receptor_Panneau> m_PanneauTxt;
    Ref<Renderer> m_Head, m_Speaker, m_Fire;               // the needed number's face, "listen", the mark of tens and more
    std::vector<std::shared_ptr<Material>> m_LNumsMat;     // faces from 1 on
    std::vector<std::shared_ptr<Material>> m_ClocheMat;    // for each power of ten: bottom, middle, top
    Ref<SceneObject> m_Cord;                               // on which a stand hangs that is not on the ground

    void ComputeConfiguration() override;
    void SetChecker(bool valid) override;
    bool NumFitWithReceptor(const BT_Generic_Item* item) const override;
    void Reset() override;
    void Frame() override;
    void PhysicsStep() override;
    void HitLasts(const Contact& c) override;
    void HitEnded(const Contact& c) override;
private:
    void HangIfInTheAir();
    void LetPileGrow(BT_TetriBlock_Item& rod);
    bool StandsIn(const BT_TetriBlock_Item& rod) const;
    float frozenAt = 0, touchedAt = 0;
};
}
