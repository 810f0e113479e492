/*
 * Covers the view with columns of tiles that close from above and below, plays sounds for them,
 * and separately scales an object to fill a camera's view. An intro builds a new wall, puts its
 * columns just outside the view and slides them together; an outro moves the same columns apart,
 * so it needs an earlier intro. Both first ask holders whether this call is the one to start the
 * motion. Each column then runs as its own routine with a delay that grows along the wall, and
 * Frame keeps the whole wall at the camera.
 */
#include "framework/scenes/MozzleWall.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/content/Types.h"
#include <algorithm>
#include <cmath>

namespace Veltrix::Transitions::MozzleWall {
constexpr float ColumnTime = 0.15f;
static const std::map<int, int> MozzleReactionSounds{{1, 9}, {2, 4}, {3, 4}, {4, 5}, {5, 3}, {6, 5}, {7, 6}, {8, 4}, {9, 8}, {10, 6}};     // how many there are

// ---- the wall ----------------------------------------------------------------------------------
void MozzleTransitioner::CreateList()
{
    // Walks a copy of the child list, so destroying a child cannot disturb the loop.
    for (auto* child : std::vector(root->Children())) Destroy(child);
    mozzlesUp.clear();
    mozzlesDown.clear();
    float o = cam->size, a = cam->Aspect();
    // Takes the larger of both half extents, rounds up, doubles it and adds two spare columns.
    // With size 5 and aspect 1.6 the larger is 8, which gives 18 columns.
    int columns = 2 * int(std::ceil(std::max(o * a, o / a))) + 2;
    int step = Random::Shared().Float() >= 0.5f ? 1 : -1, value = Random::Shared().Int(1, 10);
    for (int i = 0; i < columns; ++i) {
        // Turning before the step keeps value from 1 to 9, and so 10 - value as well. Neighbouring
        // columns differ by one: rising from 7 they go 8, 9, 8.
        if (value >= 9) step = -1; else if (value <= 1) step = 1;
        value += step;
        mozzlesDown.push_back({CreateMozzles(value), value});
        mozzlesUp.push_back({CreateMozzles(10 - value), 10 - value});
    }
}
SceneObject* MozzleTransitioner::CreateMozzles(int value)
{
    if (size_t(value) > mozzleTextures.size()) throw Failure("the wall has no picture of " + std::to_string(value));
    auto* mozzle = Copy(mozzlePrefab, root.get());
    auto* renderer = mozzle->Below<Renderer>(true);
    // Pictures are stored in order of value starting at 1, hence the index one lower.
    renderer->OwnMaterial().picture = mozzleTextures[size_t(value) - 1];
    renderer->object().SetLocalScale({1, float(value), 1});
    // Raising the tile by half its height puts the bottom edge of a centred unit mesh at the
    // object's origin, which Place relies on.
    renderer->object().SetLocalPosition({0, float(value) * 0.5f, 0});
    return mozzle;
}
// Gives the position of a tile's bottom edge. With size 5, a lower tile of 3 is shown from -5 to
// -2 and its upper partner of 7 from -2 to 5, so they meet. Hidden, the lower one starts at -8 and
// the upper one at 5, both just outside the view.
Vector3 MozzleTransitioner::Place(size_t column, bool up, bool shown) const
{
    float o = cam->size, x = float(column) - float(mozzlesDown.size()) * 0.5f;
    auto value = float((up ? mozzlesUp : mozzlesDown)[column].value);
    if (up) return {x, shown ? o - value : o, 0};
    return {x, shown ? -o : -(o + value), 0};
}
void MozzleTransitioner::ComputeStartPos()
{
    for (bool up : {false, true}) for (size_t i = 0; i < mozzlesDown.size(); ++i) (up ? mozzlesUp : mozzlesDown)[i].object->SetLocalPosition(Place(i, up, false));
}
void MozzleTransitioner::Frame() { if (root && cam) root->SetPosition(cam->object().Position() + Vector3{0, 0, 0.5f}); }

// ---- its motion ----------------------------------------------------------------------------------
Routine MozzleTransitioner::MozzleAnimation(Ref<SceneObject> mozzle, Vector3 start, Vector3 end, float duration, std::shared_ptr<Curve> ease)
{
    // The tile is tested again after each frame because CreateList may destroy it meanwhile. A
    // duration of zero skips the loop, and with it the division.
    for (float elapsed = 0; elapsed < duration && mozzle; elapsed += FrameDuration()) {
        float t = std::clamp(elapsed / duration, 0.f, 1.f);
        if (ease) t = std::clamp(ease->At(t), 0.f, 1.f);
        auto at = start + (end - start) * t;
        mozzle->SetLocalPosition({at.x, at.y, 0});
        co_yield Pause::Frame();
    }
    // The loop ends before t reaches 1, so the exact end position is set here.
    if (mozzle) mozzle->SetLocalPosition(end);
}
Routine MozzleTransitioner::ColumnAnimation(size_t column, float time, bool isIntro)
{
    // Each column starts a quarter of time after the one before: at 0.15 seconds, column 17 waits
    // about 0.64.
    co_yield Pause::Time(time * 0.25f * float(column));
    auto ease = isIntro ? introEase : outroEase;
    Begin(MozzleAnimation(mozzlesDown[column].object, Place(column, false, !isIntro), Place(column, false, isIntro), time, ease));
    // Waiting for the upper tile is enough, as the lower one started just before with the same
    // duration.
    co_yield Pause::For(MozzleAnimation(mozzlesUp[column].object, Place(column, true, !isIntro), Place(column, true, isIntro), time, ease));
}
Routine MozzleTransitioner::Columns(bool isIntro)
{
    // The last column has the longest delay, so waiting for it covers the others. The wall must
    // not be empty, or the subtraction would wrap around; StartFadeOut checks this.
    size_t last = mozzlesDown.size() - 1;
    for (size_t i = 0; i < last; ++i) Begin(ColumnAnimation(i, ColumnTime, isIntro));
    co_yield Pause::For(ColumnAnimation(last, ColumnTime, isIntro));
}
Routine MozzleTransitioner::StartFadeIn()
{
    // This function is not a coroutine itself, so the wall is built and moved out of view during
    // the call, before the routine is handed to Begin.
    CreateList();
    ComputeStartPos();
    return Columns(true);
}
Routine MozzleTransitioner::StartFadeOut()
{
    if (mozzlesDown.empty()) throw Failure("an outro needs an intro before it");
    return Columns(false);
}
Task<> MozzleTransitioner::Intro(CancellationToken)
{
    // A call that does not start the motion still waits below until the running intro is over.
    if (holders.Closes()) {
        EndRoutines();                                     // of an outro that is not over
        closing = Begin(StartFadeIn());
    }
    while (closing.IsRunning()) co_await NextFrame();
}
Task<> MozzleTransitioner::Outro(CancellationToken)
{
    if (!holders.Opens()) co_return;
    auto running = Begin(StartFadeOut());
    while (running.IsRunning()) co_await NextFrame();
}

// ---- its voices ------------------------------------------------------------------------------------
static void PlayOnce(std::shared_ptr<Clip> clip, Vector3 position, float volume)
{
    // The sound gets an object of its own that is removed after the clip's length. The clip must
    // not be null, which the callers check.
    auto* o = new SceneObject(clip->name);
    o->SetPosition(position);
    KeepAcrossScenes(*o);                                  // behind the wall a scene may go
    auto* source = o->Add<SoundSource>();
    source->clip = clip;
    source->volume = volume;
    source->Play();
    DestroyAfter(o, clip->Length());
}
void MozzleTransitioner::PlaySound()
{
    if (mozzleTogetherSound) PlayOnce(mozzleTogetherSound, {}, mozzleTogetherSoundVolume);
    else Log::Warning("m_MozzleTogetherSound not defined", this);
}
void MozzleTransitioner::PlaySound(int value, Vector3 position)
{
    if (!MozzleReactionSounds.contains(value)) {
        Log::Error(std::to_string(value) + " doesn't exist. Using 1", this);
        value = 1;
    }
    // The added one makes the last reaction reachable, with the upper bound excluded: value 5 has
    // three sounds, so reaction is 1, 2 or 3.
    int reaction = Random::Shared().Int(1, MozzleReactionSounds.at(value) + 1);
    PlaySound(Format("Sound/Characters/MOZZLE {0:00}_REAC {1:00}", value, reaction), position, mozzleReacSoundVolume);
}
void MozzleTransitioner::PlaySound(const std::string& path, Vector3 position, float volume)
{
    if (auto clip = Content::Load<Clip>(path)) PlayOnce(std::move(clip), position, volume);
    else Log::Error(path + " : does not exist");
}

// ---- a full screen -----------------------------------------------------------------------------------
void FillScreen::Fill()
{
    if (m_UseMainCam) m_Cam = Camera::Main();
    if (!m_Cam) return;
    auto& o = object();
    // The camera's size is half the view's height: size 5 and aspect 1.6 give 10 by 16.
    float height = m_Cam->size * 2, a = m_Cam->Aspect(), width = height * a;
    if (m_KeepRatio) {
        // The renderer's material is taken only while m_Mat is empty, and is kept for later calls.
        if (auto* renderer = o.Get<Renderer>(); !m_Mat && renderer) m_Mat = renderer->material;
        if (!m_Mat || !m_Mat->picture) return;
        width = height * float(m_Mat->picture->Width()) / float(m_Mat->picture->Height());
        // On an upright screen both sides shrink by the same factor, so the picture's ratio holds;
        // at aspect 0.5 each is a quarter.
        if (a < 1) { width *= a * a; height *= a * a; }
    }
    width *= m_Factor;
    height *= m_Factor;
    // A local scale is multiplied by the parent's, so that is divided out first: under a parent
    // scaled by 2, a width of 16 becomes 8.
    if (auto* parent = o.Parent(); !m_KeepRatio && parent && parent->Scale().x != 0) {
        width /= parent->Scale().x;
        height /= parent->Scale().y;
    }
    o.SetLocalScale({width, height, o.LocalScale().z});
}
// PlaySound has several overloads; the entry added by hand under that name calls the one without
// parameters.
DESCRIBE(MozzleTransitioner, MonoTransitioner)
{
    FIELDS(mozzleTextures, cam, mozzlePrefab, root, mozzleTogetherSound, mozzleTogetherSoundVolume, mozzleReacSoundVolume, introEase, outroEase)
    METHOD(IntroTest) METHOD(OutroTest)
    type.methods.push_back({"PlaySound", nullptr, [](void* wall, const void*) { static_cast<MozzleTransitioner*>(wall)->PlaySound(); }});
}
DESCRIBE(FillScreen, Component) { FIELDS(m_Cam, m_UseMainCam, m_FillAtRuntime, m_KeepRatio, m_Mat, m_Factor) METHOD(Fill) }
}
