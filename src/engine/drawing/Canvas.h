#pragma once
#include "engine/base/Events.h"
#include "Material.h"
#include "engine/base/Numbers.h"
#include "Picture.h"
#include <memory>
#include <optional>
#include <span>
#include <string_view>

class SceneObject;
struct SDL_Renderer;
struct SDL_Texture;

struct Corner { Vector2 at; Colour colour; Vector2 picture; };         // picture: 0 to 1 from the upper left

// One camera's view while it draws, or the whole screen. Pixels count from the upper left here.
struct Canvas {
    SDL_Renderer* renderer = nullptr;
    Vector2 worldCorner;                                   // world point at pixel 0 0
    float pixelsPerUnit = 72;
    Vector2 size;                                          // in pixels
    std::optional<Rect> clip;                              // nothing is drawn outside
    void Clip(Rect pixels);                                // further
    void SetClip(std::optional<Rect> pixels);

    Vector2 ToPixels(Vector3 world) const { return {(world.x - worldCorner.x) * pixelsPerUnit, (worldCorner.y - world.y) * pixelsPerUnit}; }
    bool Sees(const Vector2* corners, int count) const;

    // A picture, or part of it, at an object's place; size in the object's own units, pivot from the lower left
    void Draw(const SceneObject& at, Picture& picture, Vector2 size, Vector2 pivot, Rect part, Colour colour, const Material* material = nullptr, bool flipX = false, bool flipY = false);
    // Four corners: upper left, upper right, lower right, lower left. Sheet: the material may repeat and shift the picture.
    void Sheet(Picture& picture, const Vector2 corners[4], Colour colour, const Material* material);
    void Quad(Picture& picture, const Vector2 corners[4], Rect part, Colour colour, const Material* material = nullptr);
    void Triangles(Picture* picture, std::span<const Corner> corners, std::span<const int> indices, const Material* material = nullptr);
    void Texture(SDL_Texture* texture, const Vector2 corners[4], Colour colour, bool adds = false, Rect part = {0, 0, 1, 1});

    // Plain things on the screen
    void Box(Rect pixels, Colour colour);
    void Frame(Rect pixels, Colour colour);
    void Line(Vector2 from, Vector2 to, Colour colour, float width = 1);
    void Text(std::string_view text, Vector2 upperLeft, float height, Colour colour);
    Vector2 TextSize(std::string_view text, float height) const;
};

namespace Drawing {
    void Open();                                           // pictures, fonts, materials and the window
    void Reset();
    void Draw();                                           // the screen, as the window does in every frame
    std::shared_ptr<Picture> Shot();                       // the screen as it would be drawn now
    // Plain things over everything, later orders in front; ends with its subscription
    Subscription AddOverlay(int order, std::function<void(Canvas&)> draw);
    bool OpenWindow(const std::string& title, int width, int height);
    std::shared_ptr<Picture> DrawCamera(class Camera& camera, int width, int height);
    SDL_Renderer* TheRenderer();
}
