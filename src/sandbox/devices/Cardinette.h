#pragma once
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/drawing/Renderer.h"

// A machine that counts: as many things lie in its glass, so large is the number that it builds and says
namespace Veltrix::Duvorov::Core::Furniture::Cardinette {
class CardiScript;

struct CardinetteConfig : IConfig {
    Vector3 Scale;
    bool ModeRod = false, ModeBall = false, AcceptRod = false, AcceptBall = false, AcceptBlob = false;
};

// Three pieces on top of each other, the middle one grows. Each has a child "Render", whose y scale is the piece's height.
class StretchedPart : public Component {
    DESCRIBED(StretchedPart)
public:
    std::vector<Ref<SceneObject>> m_LPart;                 // bottom, middle, top
    float GetHeight(int i) const;
    virtual void Init() {}
    virtual void SetSize(float h) = 0;
protected:
    void Stretch(float h, Vector3 middleScale) const;
};

class CardiDropArea : public Component {                   // where things count
    DESCRIBED(CardiDropArea)
public:
    Ref<CardiScript> m_CardiScript;
    Ref<SceneObject> m_PartUp, m_PartDown;                 // the ends of the glass
    float m_InitCoeff = 1, m_NewCoeff = 1;                 // its height at first and now
    std::vector<Ref<SceneObject>> m_LOwned;                // what counts in this frame
    int m_LastCountInArea = -1;

    void Init(CardiScript& machine);
    void Clean();                                          // all fly out
    void Clean_LL(const std::vector<Ref<SceneObject>>& thrown) const;
    void AddOrReject(const std::vector<SceneObject*>& found, bool accept);
    float GetPartBoundaries() const;                       // the height of the pile
    template<class T> std::vector<SceneObject*> FindObjectInArea() const;
    void Frame() override;
    void PhysicsStep() override;                           // helps in what is let go over the rim
private:
    float Height() const;
    std::vector<Ref<SceneObject>> m_Flying;                // out of the glass, which would grow after them
    float m_CleanedAt = 0;
};
class CardiBenne : public StretchedPart {                  // the glass, as high as the pile in it
    DESCRIBED(CardiBenne)
public:
    std::vector<Ref<SceneObject>> m_LRenderPart;
    Vector3 m_StartScale;
    Ref<CardiDropArea> m_CardiDropArea;
    Vector3 m_DebugStartPosInfo, m_DebugEndPosInfo;        // from its foot to the top of the pile
    Ref<LineRenderer> m_DebugLine;                         // shows them to whoever switches it on in the template
    void Init(CardiDropArea& area);
    void SetSize(float h) override;
    void SetAutoSize();
    void Frame() override { SetAutoSize(); }
};
class CardiGrip : public StretchedPart {                   // the tape behind the rod
    DESCRIBED(CardiGrip)
public:
    void SetSize(float h) override;
};
class CardiOutput : public StretchedPart {                 // the ribbon around the rod
    DESCRIBED(CardiOutput)
public:
    std::vector<Ref<SceneObject>> m_LRenderPart;
    Vector3 m_StartScale;
    std::vector<Ref<Renderer>> m_ARenderer;
    std::vector<Ref<Collider>> m_ACollider;
    void Init() override;
    void SetSize(float h) override;
    void SetVisible(bool on);
};
class CardiSpot : public Component {                       // the rod's foot
    DESCRIBED(CardiSpot)
public:
    Ref<BT_TetriBlock_Item> m_Bti;
    Ref<CardiScript> m_CardiScript;
    void Init(CardiScript& machine);
    void Refresh(int v);
    void ItemTouchDown();
    void Destroyed() override;                             // what nobody took goes with it
};
class CardiGpOsmose : public Component {                   // a cup for one ball
    DESCRIBED(CardiGpOsmose)
public:
    Ref<SceneObject> m_RenderFront, m_RenderBack;
    float m_Size = 1;
    void Start() override;
};
class CardiGripOsmose : public Component {                 // a cup for each digit
    DESCRIBED(CardiGripOsmose)
public:
    Ref<CardiGpOsmose> m_OsmoseGripBase;
    std::vector<Ref<SceneObject>> m_LOsGp;
    Ref<BT_Ball_Item> m_Balls;
    int m_Num = 0;
    Ref<CardiScript> m_CardiScript;
    void Init(CardiScript& machine) { m_CardiScript = &machine; }
    void Refresh(int v);
    void ComputeLGpO(int v);
    void ComputeGripPos() const;
    void ComputeBalls(int v);
    void ItemTouchDown();
    void Frame() override;
    void Destroyed() override;
};

class CardiScript : public Component, public IConfigurable {
    DESCRIBED(CardiScript)
public:
    int Value = 0;
    bool m_ModeRod = true, m_ModeBall = true;              // what it builds
    bool m_AcceptRod = false, m_AcceptOsmose = false, m_AcceptBlob = false;        // creatures that count; others fly out
    Ref<CardiGrip> m_CardiGrip;
    Ref<CardiOutput> m_CardiOutput;
    Ref<CardiDropArea> m_CardiDropArea;
    Ref<CardiBenne> m_CardiBenne;
    Ref<CardiSpot> m_CardiSpot;
    Ref<CardiGripOsmose> m_CardiGripOsmose;
    std::shared_ptr<Template> m_Particles;
    std::vector<Ref<SceneObject>> m_ForRods, m_ForBalls;   // parts that a machine has only if it builds rods, or nothing but balls

    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const CardinetteConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    void Init();
    void Refresh();
    void Clean();
    void Created() override { Init(); }
    void Start() override { ShowWhatItBuilds(); }
private:
    void ShowWhatItBuilds();
    Routine Say(int count);
    int m_Said = -1;                                       // its last sentence
};
}
namespace Veltrix::Duvorov { using namespace Core::Furniture::Cardinette; }
