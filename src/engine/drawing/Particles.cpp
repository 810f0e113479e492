/*
 * Simulates and draws short-lived quads. Play starts a run, Advance ages and moves those alive and
 * then emits new ones, and Draw derives size and colour from the share of life that has passed.
 * Emitting and playing are separate states: once emitting ends, the run goes on until the last
 * particle is gone.
 */
#include "engine/drawing/Particles.h"
#include "engine/drawing/Canvas.h"
#include "engine/bodies/Physics.h"
#include "engine/base/Random.h"
#include "engine/objects/SceneObject.h"
#include "engine/content/Types.h"

static Random& Dice() { static Random dice(77); return dice; }          // chance for the eye must not disturb the game's

void Particles::Enabled() { if (playsWhenCreated) Play(); }
void Particles::Disabled() { Clear(); playing = emitting = false; }
void Particles::Play()
{
    playing = emitting = true;
    time = owed = 0;
    // The burst comes even when emits is off, which only governs the steady flow.
    if (burst > 0) Emit(burst);
}
void Particles::Stop(bool clear)
{
    emitting = false;
    if (clear) { Clear(); playing = false; }
}
void Particles::Clear() { all.clear(); }
void Particles::Emit(int count)
{
    auto& d = Dice();
    auto spread = [&](float middle, float by) { return middle + d.Float(-by, by); };
    // With 1000 alive the rest of the order is dropped, not made up for later.
    for (; count > 0 && all.size() < 1000; --count) {
        One p{};
        Vector3 offset{d.Float(-area.x, area.x) / 2, d.Float(-area.y, area.y) / 2, 0};
        // With moveAlong this is a bare offset, to which WorldBounds and Draw add the object's
        // place. Switching it while some are alive would misread their places.
        p.at = moveAlong ? offset : object().Position() + offset;
        float a = spread(angle, angleSpread) * ToRadians, v = spread(speed, speedSpread);
        p.velocity = {std::cos(a) * v, std::sin(a) * v};
        // Kept above 0 because Draw divides by it.
        p.life = std::max(0.02f, spread(life, lifeSpread));
        p.size = std::max(0.f, spread(startSize, sizeSpread));
        p.angle = turn != 0 || turnSpread != 0 ? d.Float(0, 360) : 0;
        p.turn = spread(turn, turnSpread);
        all.push_back(p);
    }
}
void Particles::Advance(float s)
{
    if (!playing || s <= 0) return;
    for (auto& p : all) {
        p.age += s;
        p.velocity.y -= fall * Physics::Gravity * s;
        p.at += WithZ(p.velocity * s, 0);
        p.angle += p.turn * s;
    }
    // Done before emitting, which makes room below the cap and leaves Draw only ages below life.
    std::erase_if(all, [](auto& p) { return p.age >= p.life; });
    time += s;
    // Checked before emitting, so the step that reaches the duration adds none.
    if (emitting && !loops && time >= duration) emitting = false;
    if (emitting && emits) {
        // At a rate of 10 and steps of 0.05 s, each step owes half a particle, so one appears
        // every second step.
        owed += rate * s;
        int due = int(owed);
        owed -= float(due);
        Emit(due);
    }
    if (!emitting && all.empty()) playing = false;
}
Bounds Particles::WorldBounds() const
{
    auto at = object().Position();
    Bounds b{at, at};
    for (auto& p : all) b.Include(moveAlong ? at + p.at : p.at);
    return b;
}
void Particles::Draw(Canvas& canvas)
{
    auto shown = material && material->picture ? material->picture : picture;
    auto at = object().Position();
    auto scale = object().Scale();
    float units = std::max(std::fabs(scale.x), std::fabs(scale.y)) * canvas.pixelsPerUnit;
    for (auto& p : all) {
        float t = p.age / p.life, half = p.size * Lerp(1, endSize, t) * units / 2;
        Vector2 c = canvas.ToPixels(moveAlong ? at + p.at : p.at);
        float a = p.angle * ToRadians;
        // Pixels count downward, hence the turned sign of the sine: a growing angle turns against
        // the clock on the screen.
        Vector2 x{std::cos(a) * half, -std::sin(a) * half}, y{std::sin(a) * half, std::cos(a) * half};
        Vector2 corners[4] = {c - x - y, c + x - y, c + x + y, c - x + y};
        Colour colour = Lerp(startColour, endColour, t);
        if (shown) canvas.Quad(*shown, corners, {0, 0, 1, 1}, colour, material.get());
        else canvas.Box({c.x - half, c.y - half, half * 2, half * 2}, colour);
    }
}
DESCRIBE(Particles, Renderer)
{
    FIELDS(picture, rate, emits, burst, duration, loops, playsWhenCreated, life, lifeSpread, startColour, endColour,
           startSize, sizeSpread, endSize, speed, speedSpread, angle, angleSpread, fall, turn, turnSpread, area, moveAlong)
    METHOD(Play)
}
