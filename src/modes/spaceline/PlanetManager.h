#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Text.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
// A planet floats as high as its number
class Planet_Script : public Component {
    DESCRIBED(Planet_Script)
public:
    bool m_Reached = false;
    int m_Value = 0;
    std::vector<Ref<SceneObject>> m_LLook;                 // one of them is seen
};
// The notice with the wanted planet's number; a tap takes it down
class Rocket_Popup : public Touchable {
    DESCRIBED(Rocket_Popup)
public:
    Ref<TextLabel> m_TextMesh;
    void Show(int value);
    void OnTouchDown() override;
    void Frame() override;
private:
    float fallsSince = -1;
    Vector3 place;
};
class PlanetManager : public Component {
    DESCRIBED(PlanetManager)
public:
    static inline Ref<PlanetManager> Instance;
    std::shared_ptr<Template> m_PlanetPrefab;
    std::vector<Ref<Planet_Script>> m_LPlanet;
    Ref<Rocket_Popup> m_Popup;

    void NewGoal(int nb);
    Planet_Script* CreatePlanet(float f);
    void JustReach(int v);
    std::vector<Planet_Script*> GetUnreachedList() const;
    void Start() override;
};
}
