#pragma once
#include "creatures/items/BT_Generic_Item.h"
#include "engine/drawing/Renderer.h"

// A flag that makes slabs: a rod on its spool gives the height, the cloth that is pulled out gives the width
namespace Veltrix::Duvorov::Core::Furniture::Flag {
class FlagScript;
class FlagStrechScript;

class FlagReceptorScript : public Component {              // the spool
    DESCRIBED(FlagReceptorScript)
public:
    Ref<BT_Generic_Item> m_Itm;
    Ref<FlagScript> m_Flag;
    Ref<FlagStrechScript> m_Strech;
    void HitLasts(const Contact& c) override;
    void HitEnded(const Contact& c) override;
};
class FlagScript : public Component {                      // pole and cloth
    DESCRIBED(FlagScript)
public:
    Ref<FlagReceptorScript> m_Receptor;
    Ref<FlagStrechScript> m_Strech;
    int m_CoeffX = 1, m_CoeffY = 1;                        // of the slab
    Vector3 StartScaleBaton;
    Ref<SceneObject> m_Needle;                             // reaches from the foot to the cloth
    void Setup();
    void Start() override;
};
class FlagStrechScript : public Touchable {                // the handle
    DESCRIBED(FlagStrechScript)
public:
    Ref<FlagReceptorScript> m_Receptor;
    Ref<FlagScript> m_Flag;
    bool isHold = false;
    Vector3 m_StartPos, m_StartPosMouse, m_StartPosLoop, m_StartScaleLoop, m_StartPosEnd;
    Ref<SceneObject> m_LastBlobCreated;
    int lastBlob = 0;                                      // whole units pulled
    Colour m_Targetcolor, m_LastColor;
    void SetColor(int n);
    void OnBlobChange();
    void Start() override;
    void Frame() override;
    void OnTouchDown() override;
    void OnTouchUp() override;
private:
    SceneObject* Cloth(const char* name) const;
    void Pull();
    void LetGo();                                          // the slab stays, the flag rolls up
};
}
namespace Veltrix::Duvorov { using namespace Core::Furniture::Flag; }
