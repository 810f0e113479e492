#pragma once
#include "engine/objects/Component.h"
#include "engine/objects/Layers.h"
#include "Picture.h"

// A flat view of the world. Content at any depth is seen; smaller z is drawn in front.
class Camera : public Component {
    DESCRIBED(Camera)
public:
    float size = 5;                                        // half the height in world units
    Rect part{0, 0, 1, 1};                                 // of the screen
    int order = 0;                                         // later ones draw over earlier ones
    uint32_t layers = AllLayers;                           // what it draws; in files by name:
    std::vector<std::string> shows;                        // none: all but "Load", which the loading curtain's own camera draws
    Colour background{0, 0, 0, 0};                         // alpha 0: what was drawn before stays
    bool isMain = false;
    bool inFront = false;                                  // of widgets too: curtains

    static Camera* Main();                                 // the one marked so, else the oldest that is on
    float Aspect() const;                                  // width / height of its part
    float Width() const { return size * 2 * Aspect(); }    // world units
    float Height() const { return size * 2; }

    // The third number is the distance in front of the camera
    Vector3 ScreenToWorld(Vector3 pixels) const;
    Vector3 ScreenToWorld(Vector2 pixels) const { return ScreenToWorld(WithZ(pixels, 0)); }
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ViewToWorld(Vector3 view) const;               // 0 to 1 over its part
    Vector3 WorldToView(Vector3 world) const;

    std::shared_ptr<Picture> target;                       // draws into this instead of the screen
    std::shared_ptr<Picture> DrawNow(int width, int height);
    void Created() override;
};
