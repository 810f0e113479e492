#pragma once
#include "creatures/items/InertiaCalculator.h"
#include "engine/content/Content.h"
#include "engine/bodies/Physics.h"
#include "foundation/records/NumConfig.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
class CustomFixedJoint;
class RlMgr;
class SWF_Animation;
class SnapPoint;
namespace Core::Furniture::MozzleStuff { class FXSnapScript; }
using Core::Furniture::MozzleStuff::FXSnapScript;

// A number creature: what rods, balls and blobs share. Items hang together in chains, rods by joints.
// Up and down name the two ways along a chain; for balls, down leads to the higher places.
class BT_Generic_Item : public Touchable, public IConfigurable {
    DESCRIBED(BT_Generic_Item)
public:
    enum class TouchEvent { TouchDown, TouchUp };
    struct TimeTouchEvent { TouchEvent m_Event; float m_TimeStamp; };
    using Items = std::vector<BT_Generic_Item*>;
    using ItemCallback = std::function<void(BT_Generic_Item*)>;

    std::string m_RootName = "World";                      // where its template object is put; "/": the top of the scene
    Ref<SceneObject> m_GoRoot;
    NumType m_NumType = NumType::BLOC;
    int m_Value = 0;                                       // its own: a rod's length, a ball's digit
    int m_EndAnimValue = -1;
    bool IsOnMap = false;
    Vector3 StartPosition;
    float StartTime = 0;
    std::vector<Ref<SnapPoint>> m_Up, m_Down;
    Ref<RlMgr> m_RlMgr;
    Ref<CustomFixedJoint> m_JoinedFrom;                    // of the item above
    Ref<BT_Generic_Item> m_TetriFrom, m_TetriTo;           // the items above and below
    float m_NextAllowedSliceTime = -1;
    Ref<Body> m_Rigidbody;
    Vector3 m_ColliderCenter;
    Ref<FXSnapScript> m_FixedFXSnap;
    int m_TenPow = 0;
    Ref<SceneObject> m_Bulle;
    float mustDestroyAt = 0;
    InertiaCalculator m_InertiaCalculator;
    ItemCallback m_OnTriggerEnter, m_OnTriggerStay, m_OnTriggerExtit;
    float m_CreationTime = -1;
    std::vector<TimeTouchEvent> m_LTouchEvent;
    std::shared_ptr<Template> gsGround, gsBlock;
    Ref<SceneObject> shadow, gFloor;
    Vector3 m_shadowOriScale, m_LastPos;
    int NbFrameImmobile = 0;
    bool isHold = false;
    float TouchUpTime = 0, m_KinematicEndTime = -1;
    Ref<Collider> m_ColliderPhysic;                        // the solid one of its template
    int m_CellsToCome = 0;                                 // what a running merge will add to it
    bool m_IsTaken = false;                                // removed, or about to be replaced: nobody may eat, cut or count on it

    static inline std::shared_ptr<Template> Prefab_FX, m_PrefabSnap;
    static inline Ref<SceneObject> FxFolder;
    static inline float TimeDelay_Block = 0, TimeDelay_Ground = 0;

    virtual void StartBehaviour() {}
    virtual void UpdateBehaviour() {}
    virtual void Collide(SceneObject&) {}
    virtual void ApplyRoot(SceneObject* root);
    virtual void OnDoubleTouchDown() {}
    virtual void OnSimpleTouchDown() {}
    virtual void ManualStart() = 0;
    virtual void CustomUpdate() {}
    virtual void DestroyAllChain() {}
    virtual bool IsHoldRecurs() const { return isHold; }
    bool WasMoved();                                       // by a finger, or made by what one did
    virtual Items GetItmRecursivlyUP();                    // itself, then those above, nearest first
    virtual Items GetItmRecursivlyDOWN();
    virtual BT_Generic_Item* GetGenericRoot() { return nullptr; }
    virtual bool ChainContains(const BT_Generic_Item* item);
    virtual void SetPhysic(bool on);                       // off: it meets no other body, but can still be touched
    virtual int SetPhysic_ChainDown(bool on, int n);
    virtual int SetPhysic_ChainUp(bool on, int n);
    virtual int GetFullValue() { return 0; }               // worth of the whole number that the chain shows
    virtual int GetHeight() const { return 1; }            // of the whole chain in unit cells
    virtual std::shared_ptr<NumConfig> GenerateConfig() const;

    bool CanConfig(const IConfig* config) const override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override { return GenerateConfig(); }
    bool IsHeldByAnother() const override { return m_IsTaken ? m_CellsToCome == 0 : m_TetriFrom && !m_TetriFrom->m_IsTaken; }     // by who eats it, or by a stack

    // Joins: the joint sits on the upper item and holds the lower one
    CustomFixedJoint* Joint() const;                       // its own; null when it holds nothing
    void CreateJoint(BT_Generic_Item* below);
    void DestroyJoint_Down();
    void DestroyJoint_Up();
    BT_Generic_Item* GetLowestInChain();
    void CreateSnapFX(BT_Generic_Item* below);
    BT_Generic_Item* GetAttachedOther() const;

    Items GetItmList();                                    // the others of its chain
    Items GetItmListAndMe();                               // itself last
    int GetWorth() const;                                  // its own value at its place
    int GetValueRecursivlyUP();                            // with its own worth
    int GetValueRecursivlyDOWN();
    int GetPredictedValue() const { return m_Value; }
    static BT_Generic_Item* finddragged(BT_Generic_Item* item);
    static BT_Generic_Item* findDraggedDown(BT_Generic_Item* item);
    static BT_Generic_Item* findDraggedUp(BT_Generic_Item* item);

    void SetKinematic();                                   // until someone lets it go
    void SetTimedKinematic(float seconds);
    void EndTimedKinematic();
    void Destroy(bool immediate);
    void fx();                                             // it refuses
    void CreateCutPoint();
    void SetRootName(std::string name) { m_RootName = std::move(name); }
    void UpdateNextAllowedSliceTime(float t) { m_NextAllowedSliceTime = t; }
    SWF_Animation* Animation() const;                      // its body; null if it has none
    void ShowOnTop() const;                                // in front of all other creatures
    SceneObject& TemplateObject() const;                   // made from its template, with all that belongs to it

    void Start() override;
    void ManualUpdate() override;
    void OnTouchDown() override;
    void OnTouchUp() override;
    void HitBegan(const Contact& c) override;
    void TriggerBegan(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
protected:
    virtual bool LeadsItsChain() const { return true; }    // else touches are only recorded
    virtual Vector3 ShadowPoint() { return object().Position(); }      // the middle of what casts the shadow
    void RecordEvent(TouchEvent e);
    bool VanishIfDue();                                    // in a dark cloud, once mustDestroyAt has passed
private:
    friend class CustomFixedJoint;
    void Compute();
    void FreezeAtRest();
    void EndFreezeInTime();
    void Collideblock(const Contact& c);
    void Collideball(const Contact& c);
    void ShowParticulesGround(float volume);
    void ShowParticulesBlock(const Contact& c, float volume);
    void Smoke(std::shared_ptr<Template>& cache, const char* path, Vector3 at);
    void DrawShadow();
    Ref<CustomFixedJoint> m_Joint;
    mutable Ref<SWF_Animation> animation;
};
}
