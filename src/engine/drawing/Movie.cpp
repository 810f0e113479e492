/*
 * Plays key-framed bodies put together from separately drawn parts. Loading turns the parts of the
 * movie data into a list of pictures in the same order, and drawing relies on both lists running
 * in step. Time is a whole frame plus an owed fraction; advancing changes both, and drawing reads
 * the tracks at their sum, so the parts glide between frames. Each draw first works out the
 * posture in drawing units, then carries it into the world by the object's place, angle and scale.
 */
#include "engine/drawing/Movie.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/drawing/PictureCare.h"
#include "engine/drawing/Svg.h"
#include "engine/objects/SceneObject.h"
#include <map>

// The same group of the same drawing is one picture for all movies. It stays, as their data do: a creature that comes again
// holds up no frame.
static std::shared_ptr<Picture> PartOf(const std::string& drawing, const std::string& group)
{
    static std::map<std::pair<std::string, std::string>, std::shared_ptr<Picture>> known;
    // A failure leaves a null entry, which counts as not found, so the next request looks again
    // and logs again.
    auto& p = known[{drawing, group}];
    if (p) return p;
    auto file = Content::FileOf(drawing);
    if (file.empty()) { Log::Error("there is no drawing " + drawing); return nullptr; }
    p = PictureCare::FromSvg(Svg::Part(Files::ReadText(file), group));
    if (!p) Log::Error("the drawing " + drawing + " has no group " + group);
    return p;
}
static std::shared_ptr<Picture> PictureOf(const MovieData& d, const MovieData::Part& p)
{
    if (p.group == "-") return nullptr;                    // only a joint for others
    return PartOf(p.drawing.empty() ? d.drawing : p.drawing, p.group.empty() ? p.name : p.group);
}
bool Movie::Load(std::string_view from)
{
    // A reference to each loaded movie stays here, so the data outlive the last body that used
    // them.
    static std::map<std::string, std::shared_ptr<MovieData>> known;
    path = from;
    data = Content::Load<MovieData>(from);
    pictures.clear();
    frame = 0;
    if (!data) return false;
    known[path] = data;
    // A part without a picture still takes up its place with null, since Draw finds pictures by
    // the index of the posture.
    for (auto& p : data->parts) pictures.push_back(PictureOf(*data, p));
    return true;
}
void Movie::Created() { if (!path.empty() && !Load(path)) Log::Error("there is no movie " + path, this); }
void Movie::FitWidth(float units) { width = units; }
// World units for one drawing unit: a width of 6 for a drawing 300 across gives 0.02. The height
// uses the same factor, so the proportions hold.
static float Units(const Movie& m, const MovieData& d) { return (m.width > 0 ? m.width : d.size.x / DrawingUnits) / d.size.x; }
float Movie::Height() const { return data ? data->size.y * Units(*this, *data) : 0; }
void Movie::SetTurn(float degrees) { turn = degrees; }
int Movie::FrameCount() const { return data ? data->frames : 0; }
// Dropping the owed fraction shows exactly the posture of that frame. Without data the count is 0
// and the frame becomes 0.
void Movie::GoTo(int to) { frame = std::clamp(to, 0, std::max(0, FrameCount() - 1)); owed = 0; }
void Movie::Advance(float ticks)
{
    if (!plays || !data) return;
    // A tick is a sixtieth of a second. At 30 frames a second one tick owes 0.5, so every second
    // tick moves on by a frame and the rest waits in owed.
    owed += (framesPerSecond > 0 ? framesPerSecond : data->framesPerSecond) / 60 * ticks;
    int steps = int(owed);
    owed -= float(steps);
    if (steps > 0) frame = (frame + steps) % std::max(1, data->frames);
}

// ---- posture ------------------------------------------------------------------------------------
static float ValueAt(const MovieData::Track& t, float frame, bool steps)
{
    // Keys must be sorted by frame. Before the first and after the last, the value of that key
    // holds.
    auto& k = t.keys;
    if (k.empty()) return 0;
    if (frame <= k.front().x) return k.front().y;
    // The keys before i are already passed, so the divisor is above 0 even if two share a frame.
    // From 10 at frame 0 to 30 at frame 10, frame 2.5 gives 15, or still 10 in steps.
    for (size_t i = 1; i < k.size(); ++i) if (frame < k[i].x) return steps ? k[i - 1].y : k[i - 1].y + (k[i].y - k[i - 1].y) * (frame - k[i - 1].x) / (k[i].x - k[i - 1].x);
    return k.back().y;
}
struct Posture { Vector2 at, right{1, 0}, down{0, 1}; float alpha = 1; };       // in drawing units
static void Pose(const MovieData& d, float frame, std::vector<Posture>& all)
{
    all.assign(d.parts.size(), {});
    for (size_t i = 0; i < d.parts.size(); ++i) {
        auto& p = d.parts[i];
        float x = p.at.x, y = p.at.y, turn = 0, sx = 1, sy = 1, alpha = 1;
        for (auto& t : d.tracks) {
            if (t.part != p.name) continue;
            float v = ValueAt(t, frame, t.of == "shown");
            if (t.of == "x") x += v;
            else if (t.of == "y") y += v;
            else if (t.of == "turn") turn = v;
            else if (t.of == "scaleX") sx *= v;
            else if (t.of == "scaleY") sy *= v;
            else if (t.of == "scale") { sx *= v; sy *= v; }
            else if (t.of == "alpha" || t.of == "shown") alpha *= v;
        }
        Posture above;
        // Looks only at parts earlier in the list, whose posture is done: a parent must stand
        // before what hangs on it, or the part is placed as if it had none.
        for (size_t j = 0; j < i; ++j) if (d.parts[j].name == p.in) above = all[j];
        float a = turn * ToRadians, c = std::cos(a), s = std::sin(a);       // clockwise on paper, where y runs downward
        auto out = [&](Vector2 v) { return above.right * v.x + above.down * v.y; };
        // The place and both axes go through the parent's axes, so its turn and stretch carry over
        // to the children. Alphas multiply: 0.5 on 0.5 leaves 0.25.
        all[i] = {above.at + out({x, y}), out({c * sx, s * sx}), out({-s * sy, c * sy}), above.alpha * alpha};
    }
}
// Keeps its shape below a stretched parent
Movie::Axes Movie::Drawn() const
{
    // One scale serves both axes, without its sign, so a mirrored object doesn't mirror the movie
    // here. The turn is subtracted because world angles grow against the clock.
    float size = data ? std::fabs(object().Scale().x) * Units(*this, *data) : 0, angle = (object().Angle() - turn) * ToRadians;
    // At angle 0 these are (1, 0) and (0, -1): the drawing counts downward, the world upward.
    Vector2 x{std::cos(angle), std::sin(angle)}, y{x.y, -x.x};
    return {x * size, y * size};
}
Bounds Movie::WorldBounds() const
{
    auto at = object().Position();
    auto [x, y] = Drawn();
    Vector2 size = data ? data->size : Vector2(), right = x * size.x, down = y * size.y;
    Bounds b{at, at};
    for (auto corner : {right, down, right + down}) b.Include(at + WithZ(corner, 0));
    return b;
}
void Movie::Draw(Canvas& canvas)
{
    if (!data) return;
    auto at = object().Position();
    auto [x, y] = Drawn();
    static std::vector<Posture> posture;
    Pose(*data, float(frame) + owed, posture);
    Colour shade = material ? tint * material->colour : tint;
    for (size_t i = 0; i < posture.size(); ++i) {
        auto& p = posture[i];
        auto& picture = pictures[i];
        if (!picture || p.alpha <= 0) continue;
        float w = float(picture->Width()), h = float(picture->Height());
        // The pivot counts from the bottom, the corners from the top: 0.2 in a picture 100 high
        // lies 80 below its upper edge.
        Vector2 pivot{picture->Pivot().x * w, (1 - picture->Pivot().y) * h};
        auto place = [&](float px, float py) {
            Vector2 v = data->origin + p.at + p.right * (px - pivot.x) + p.down * (py - pivot.y);
            return canvas.ToPixels(at + WithZ(x * v.x + y * v.y, 0));
        };
        Vector2 corners[4] = {place(0, 0), place(w, 0), place(w, h), place(0, h)};
        canvas.Quad(*picture, corners, {0, 0, 1, 1}, shade.WithAlpha(shade.a * p.alpha));
    }
}
DESCRIBE(MovieData::Part) { FIELDS(name, group, in, drawing, at) }
DESCRIBE(MovieData::Track) { FIELDS(part, of, keys) }
DESCRIBE(MovieData, Asset) { FIELDS(drawing, size, origin, frames, framesPerSecond, parts, tracks) }
DESCRIBE(Movie, Renderer) { FIELDS(path, width, tint, runsByItself, framesPerSecond) }
