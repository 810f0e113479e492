/*
 * Plays keyed timelines on scene objects, steps animators through their states and shows picture
 * sequences. Motion::Open adds one part to the engine, which advances animators first, then single
 * clips, picture sequences, movies and particles. Animators and clip players both go through the
 * static Play: it makes the calls that the step passes, then writes the tracks' values at the new
 * time. Such a call can enter another state or end the object, so the code looks again after
 * calling.
 */
#include "engine/drawing/Animator.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/drawing/Motion.h"
#include "engine/drawing/Movie.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/SceneObject.h"
#include "engine/drawing/Text.h"
#include "engine/content/Types.h"

float Timeline::Length() const
{
    float l = length;
    if (l <= 0) for (auto& t : tracks) if (!t.keys.empty()) l = std::max(l, t.keys.back().x);
    return l;
}
static float ValueAt(const Timeline::Track& t, float time)
{
    auto& k = t.keys;
    if (k.empty()) return 0;
    if (time <= k.front().x) return k.front().y;
    // Keys must be in order of time. The first key later than the time ends the stretch, so the
    // divisor is above 0, and two keys at one time make a jump.
    for (size_t i = 1; i < k.size(); ++i) if (time < k[i].x) {
        float s = (time - k[i - 1].x) / (k[i].x - k[i - 1].x);
        // Eases in and out: a quarter of the way becomes 0.0625 * 2.5, about 0.156 of the change.
        if (!t.even) s = s * s * (3 - 2 * s);
        return k[i - 1].y + (k[i].y - k[i - 1].y) * s;
    }
    return k.back().y;
}
static void SetAlpha(SceneObject& o, float a)
{
    if (auto* s = o.Get<SpriteRenderer>()) s->colour.a = a;
    if (auto* t = o.Get<TextLabel>()) t->colour.a = a;
    if (auto* m = o.Get<Movie>()) m->tint.a = a;
}
static void SetMemberOf(SceneObject& o, std::string_view name, float v)
{
    auto dot = name.find('.');
    for (auto* c : o.Components()) if (ShortNameOf(*c) == name.substr(0, dot)) {
        auto member = name.substr(dot + 1);
        // The member's type is not known here, so the number is tried as a float, then rounded to
        // an int, then as a bool. An int gets 3 from 2.6.
        if (Set(*c, member, v) != Fit::DoesNotFit) return;
        if (Set(*c, member, int(std::lround(v))) == Fit::DoesNotFit) Set(*c, member, v != 0);
        return;
    }
}
static void Apply(SceneObject& root, const Timeline& clip, float time)
{
    for (auto& t : clip.tracks) {
        auto* o = t.object.empty() ? &root : root.Child(t.object);
        if (!o) continue;
        float v = ValueAt(t, time);
        // Read again for each track, so that an x track and a y track of one object keep each
        // other's value.
        auto p = o->LocalPosition(), s = o->LocalScale(), r = o->LocalRotation();
        if (t.of == "x") o->SetLocalPosition({v, p.y, p.z});
        else if (t.of == "y") o->SetLocalPosition({p.x, v, p.z});
        else if (t.of == "z") o->SetLocalPosition({p.x, p.y, v});
        else if (t.of == "angle") o->SetLocalRotation({r.x, r.y, v});
        else if (t.of == "scaleX") o->SetLocalScale({v, s.y, s.z});
        else if (t.of == "scaleY") o->SetLocalScale({s.x, v, s.z});
        else if (t.of == "scale") o->SetLocalScale({v, v, s.z});
        else if (t.of == "alpha") SetAlpha(*o, v);
        else if (t.of == "active") o->SetActive(v > 0.5f);
        else if (t.of.find('.') != t.of.npos) SetMemberOf(*o, t.of, v);
    }
}
// Clips call described methods at their times; a loop calls them again in each round
static void CallBetween(SceneObject& root, const Timeline& clip, float from, float to)
{
    // The end is left out, so a call at 0.5 comes once when steps go from 0.4 to 0.5 and on to
    // 0.6.
    for (auto& c : clip.calls) if (c.at >= from && c.at < to) {
        auto* o = c.object.empty() ? &root : root.Child(c.object);
        bool called = false;
        // Walks a copy, since the method may add or remove components. The first component that
        // takes the call ends the search.
        if (o) for (auto* k : std::vector(o->Components())) if (!called) called = c.value ? Call(*k, c.method, *c.value) : Call(*k, c.method);
        if (!called) Log::Error("a clip calls " + c.method + ", which nobody has", &root);
    }
}
// Plays on by so many seconds; answers the new time
static float Play(SceneObject& root, const Timeline& clip, float time, float seconds)
{
    float length = clip.Length(), to = time + seconds;
    Ref<SceneObject> alive(&root);
    // With a length of 2, a step from 1.8 to 2.3 makes the calls from 1.8 to 2, then those from 0
    // to 0.3. Without a loop the time runs past the end, where the last keys hold.
    if (clip.loops && length > 0 && to >= length) {
        CallBetween(root, clip, time, length);
        to = std::fmod(to, length);
        time = 0;
    }
    CallBetween(root, clip, time, to);
    if (alive) Apply(root, clip, to);
    return to;
}

// ---- animators --------------------------------------------------------------------------------------
const AnimatorData::State* Animator::State() const { return states && current >= 0 ? &states->states[size_t(current)] : nullptr; }
void Animator::Enter(int state)
{
    current = state;
    time = 0;
    justEntered = true;
    stopped = false;
    // The first pose is written at once; otherwise the old state's last pose would stay until the
    // next Advance.
    if (auto* s = State()) Apply(object(), s->clip, 0);
}
void Animator::Created() {}
void Animator::Enabled() { if (states && !states->states.empty()) Enter(0); }
void Animator::SetBool(std::string_view p, bool v) { parameters[p] = v; }
void Animator::SetInt(std::string_view p, int v) { parameters[p] = v; }
bool Animator::GetBool(std::string_view p) const { return GetInt(p) != 0; }
int Animator::GetInt(std::string_view p) const { auto* v = parameters.Find(p); return v ? *v : 0; }
void Animator::Trigger(std::string_view p) { parameters[p] = 1; }
const std::string& Animator::Current() const
{
    static const std::string none;
    auto* s = State();
    return s ? s->name : none;
}
float Animator::CurrentLength() const { auto* s = State(); return s ? s->clip.Length() / std::max(speed, 1e-4f) : 0; }
float Animator::CurrentTime() const { return time; }
void Animator::Play(std::string_view name)
{
    for (size_t i = 0; states && i < states->states.size(); ++i) if (states->states[i].name == name) return Enter(int(i));
    Log::Warning("an animator has no state \"" + std::string(name) + "\"", this);
}
void Animator::Stop() { stopped = true; }
void Animator::Advance(float seconds)
{
    auto* s = State();
    if (!s || stopped) return;
    if (!std::exchange(justEntered, false)) {              // every state is current for at least one whole frame
        for (auto& t : s->next) {
            // A looping clip with a length never gets past its end, so an atEnd transition is not
            // taken from it.
            if (t.atEnd && time <= s->clip.Length()) continue;         // what a clip calls at its very end is called too
            // With equals 1 and differs set, a parameter at 0 passes, as false != true. An empty
            // list passes too, and the first transition that passes wins.
            if (!std::ranges::all_of(t.when, [&](auto& c) { return (GetInt(c.parameter) == c.equals) != c.differs; })) continue;
            // Only the triggers this transition asked for fall back; others stay raised.
            for (auto& c : t.when) if (std::ranges::find(states->triggers, c.parameter) != states->triggers.end()) parameters[c.parameter] = 0;
            return Play(t.to);
        }
    }
    float now = ::Play(object(), s->clip, time, seconds * speed);
    if (!justEntered) time = now;                          // a clip may have called what enters another state
}

// ---- single clips, picture sequences, curves ----------------------------------------------------------
void ClipPlayer::Enabled() { if (playsWhenActive) Play(); }
void ClipPlayer::Play()
{
    time = 0;
    playing = clip != nullptr;
    if (clip) Apply(object(), *clip, 0);
}
void ClipPlayer::Stop() { playing = false; }
void ClipPlayer::Advance(float seconds)
{
    if (!playing) return;
    Timeline& c = *clip;
    bool round = loops || c.loops;
    // Stops one Advance after the end was passed, so the last values and the calls at the very end
    // still come.
    if (!round && time > c.Length()) { playing = false; return; }
    time = ::Play(object(), c, time, seconds);
    if (round && c.Length() > 0 && time >= c.Length()) time = std::fmod(time, c.Length());
}
void PictureSequence::Enabled() { if (playsWhenActive) Play(); }
void PictureSequence::Play() { playing = !pictures.empty(); Show(shown); }
void PictureSequence::Stop() { playing = false; }
void PictureSequence::Restart() { time = 0; shown = 0; Play(); }
void PictureSequence::Show(int i)
{
    shown = i;
    if (pictures.empty()) return;
    if (auto* s = object().Get<SpriteRenderer>()) s->picture = pictures[size_t(i)];
    else if (auto* r = object().Get<Renderer>()) r->OwnMaterial().picture = pictures[size_t(i)];
}
void PictureSequence::Advance(float seconds)
{
    if (!playing) return;
    time += seconds * picturesPerSecond;
    // Time counts pictures, not seconds: at 12 per second, a quarter of a second makes 3. A loop
    // over 4 pictures shows number 9 % 4 = 1. Play starts only with pictures, so n is above 0
    // unless they are removed while playing.
    int i = int(time), n = int(pictures.size());
    if (!loops && i >= n) { playing = false; return Show(n - 1); }
    if (i % n != shown) Show(i % n);
}
float Curve::At(float t) const
{
    if (keys.empty()) return t;
    if (t <= keys.front().at) return keys.front().value;
    for (size_t i = 1; i < keys.size(); ++i) if (t < keys[i].at) {
        auto &a = keys[i - 1], &b = keys[i];
        float d = b.at - a.at, s = (t - a.at) / d, s2 = s * s, s3 = s2 * s;
        // A Hermite curve through both keys. Slopes are per unit of t, so d turns them into slopes
        // over s. From 0 to 1 with both slopes 1, t = 0.25 gives 0.156 + 0.141 - 0.047 = 0.25, a
        // straight line; with slopes 0 it gives 0.156.
        return (2 * s3 - 3 * s2 + 1) * a.value + (s3 - 2 * s2 + s) * a.out * d + (-2 * s3 + 3 * s2) * b.value + (s3 - s2) * b.in * d;
    }
    return keys.back().value;
}

template<class T, class F> static void Each(F f)
{
    // Copied because an Advance may create or destroy components; those no longer alive are left
    // out. What one throws is logged, and the others still advance.
    for (auto* c : std::vector(ComponentsThatAre<T>())) if (c->IsActive() && c->life->alive) {
        try { f(static_cast<T&>(*c)); } catch (...) { Log::Failure(std::current_exception(), c); }
    }
}
void Motion::Open()
{
    Engine::AddPart(Engine::Place::Animation, [] {
        float s = FrameDuration();
        if (s <= 0) return;
        Each<Animator>([&](Animator& a) { a.Advance(s); });
        Each<ClipPlayer>([&](ClipPlayer& p) { p.Advance(s); });
        Each<PictureSequence>([&](PictureSequence& p) { p.Advance(s); });
        Each<Movie>([&](Movie& m) { if (m.runsByItself) m.Advance(TimeScale()); });
        Each<Particles>([&](Particles& p) { p.Advance(s); });
    });
}

DESCRIBE(Timeline::Track) { FIELDS(object, of, keys, even) }
DESCRIBE(Timeline::Call) { FIELDS(at, object, method, value) }
DESCRIBE(Timeline) { FIELDS(length, loops, tracks, calls) }
DESCRIBE(AnimationClip, Asset, Timeline) {}
DESCRIBE(AnimatorData::Condition) { FIELDS(parameter, equals, differs) }
DESCRIBE(AnimatorData::Transition) { FIELDS(to, when, atEnd) }
DESCRIBE(AnimatorData::State) { FIELDS(name, clip, next) }
DESCRIBE(AnimatorData, Asset) { FIELDS(triggers, states) }
DESCRIBE(Animator, Component) { FIELDS(states, speed) METHOD(Stop) }
DESCRIBE(ClipPlayer, Component) { FIELDS(clip, loops, playsWhenActive) METHOD(Play) METHOD(Stop) }
DESCRIBE(PictureSequence, Component) { FIELDS(pictures, picturesPerSecond, loops, playsWhenActive) METHOD(Play) METHOD(Stop) METHOD(Restart) }
DESCRIBE(Curve::Key) { FIELDS(at, value, in, out) }
DESCRIBE(Curve, Asset) { FIELDS(keys) }
