#pragma once
#include "engine/objects/Component.h"
#include "Material.h"
#include "Picture.h"
#include <optional>

struct Canvas;                                             // the drawing room's own

// Something that is drawn at its object's place. Far to near by world z; equal z in tree order, later in front.
class Renderer : public Component {
public:
    std::shared_ptr<Material> material;                    // shared, read and replaced; null draws plainly
    Material& OwnMaterial();                               // to write: the renderer gets its own copy first
    virtual Bounds WorldBounds() const = 0;                // without a screen too
    virtual void Draw(Canvas& canvas) = 0;
private:
    std::shared_ptr<Material> own;
};

class SpriteRenderer : public Renderer {
public:
    std::shared_ptr<Picture> picture;
    Rect part{0, 0, 1, 1};                                 // of the picture, from its bottom left
    std::optional<Vector2> pivot;                          // else the picture's own; 0 to 1 of the part
    Colour colour;
    bool flipX = false, flipY = false;
    Vector2 size;                                          // in local units; 0: as large as the picture
    Bounds WorldBounds() const override;
    void Draw(Canvas& canvas) override;
};

// Points with colours and picture coordinates
struct Mesh : Asset {
    std::vector<Vector3> points;
    std::vector<Colour> colours;                           // none: all white
    std::vector<Vector2> pictureAt;                        // 0 to 1 from the bottom left
    std::vector<int> triangles;
    static std::shared_ptr<Mesh> Square();                 // 1 x 1 around its centre
    static std::shared_ptr<Mesh> LyingSurface();           // 10 x 10 in x and z
};
class MeshRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;
    std::string shape;                                     // in files: "square", "surface" or "cube"
    void Created() override;
    Bounds WorldBounds() const override;
    void Draw(Canvas& canvas) override;
};

class LineRenderer : public Renderer {
public:
    Vector3 from, to;                                      // in the world
    float width = 0.1f;
    Colour colour;
    Bounds WorldBounds() const override;
    void Draw(Canvas& canvas) override;
};
