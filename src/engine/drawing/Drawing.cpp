/*
 * Draws the scenes through their cameras, into a window or, without one, onto a surface in memory,
 * and hands the window's events to the input. A picture starts with TheRenderer, which must have
 * run before the static renderer is used; then GatherAll lists what is to be drawn, and
 * DrawThrough goes through that list for a camera. DrawAll puts these steps in order for a whole
 * screen. In the window the engine calls Pump for events and DrawAll for drawing. Textures belong
 * to the renderer, so they go before it does.
 */
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/Engine.h"
#include "engine/drawing/Fonts.h"
#include "engine/device/Input.h"
#include "engine/drawing/KeptDrawings.h"
#include "engine/drawing/PictureCare.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/drawing/Screen.h"
#include "engine/device/SecondStart.h"
#include "engine/drawing/Svg.h"
#include "engine/device/WindowCare.h"
#include <SDL.h>
#include <algorithm>
#include <cstring>
#ifdef __GLIBC__
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>
#endif

namespace Drawing {
static SDL_Window* window = nullptr;
static SDL_Renderer* renderer = nullptr;
static SDL_Surface* surface = nullptr;                     // what is drawn on without a window
struct Overlay { int order; std::function<void(Canvas&)> draw; };
static std::vector<std::shared_ptr<Overlay>> overlays;

// Textures die with their renderer, so those of pictures and fonts are given back first, while
// their pointers still hold. The surface goes last, as the software renderer draws on it. The
// window itself stays.
static void Drop()
{
    PictureCare::DropTextures();
    Fonts::Drop();
    if (renderer) SDL_DestroyRenderer(renderer);
    if (surface) SDL_FreeSurface(surface);
    renderer = nullptr;
    surface = nullptr;
}
// With a window its renderer is handed out as it is. Without one, surface and renderer are kept
// while the screen's size stays the same; another size drops them and with them all textures, so
// nobody may hold on to the pointer across a change of size.
SDL_Renderer* TheRenderer()
{
    if (window) return renderer;
    int w = Screen::Width(), h = Screen::Height();
    if (renderer && surface->w == w && surface->h == h) return renderer;
    Drop();
    surface = SDL_CreateRGBSurfaceWithFormat(0, w, h, 32, SDL_PIXELFORMAT_ARGB8888);           // as a window's: mixed several times as quickly as others
    renderer = SDL_CreateSoftwareRenderer(surface);
    return renderer;
}

// ---- one camera's picture of the world ----------------------------------------------------------
struct Drawn { Renderer* what; float z; };
static std::vector<Drawn> all;                             // far to near; equal depth in tree order, later in front

// An object's own renderers come before its children's, so at equal depth a child lies over its
// parent. The caller checks the object itself; a child that is switched off ends its whole branch
// here.
static void Gather(const SceneObject& o)
{
    for (auto* c : o.Components()) if (c->IsActive()) if (auto* r = dynamic_cast<Renderer*>(c)) all.push_back({r, o.Position().z});
    for (auto* child : o.Children()) if (child->IsActiveInTree()) Gather(*child);
}
// The list holds bare pointers, so it is gathered anew for each picture. A greater z comes first:
// one at 5 is drawn before one at 2 and covered by it. The sort must be stable, or things at equal
// depth would change places. Kept objects are gathered last and so lie over the scenes' at the
// same depth.
static void GatherAll()
{
    all.clear();
    for (auto* scene : Scenes::All()) for (auto* o : scene->roots) if (o->IsActiveInTree()) Gather(*o);
    for (auto* o : Scenes::Kept().roots) if (o->IsActiveInTree()) Gather(*o);
    std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.z > b.z; });
}
// The camera's size is half the height it sees, in world units. With size 5 and 768 x 1024 pixels,
// a unit has 1024 / 10 = 102.4 pixels, and the corner lies 3.75 units left of the camera and 5
// above it. The camera's own place then comes out at pixel 384 512, the middle.
static void DrawThrough(Camera& camera, Vector2 pixels)
{
    auto at = camera.object().Position();
    Canvas canvas;
    canvas.renderer = renderer;
    canvas.size = pixels;
    canvas.pixelsPerUnit = pixels.y / (camera.size * 2);
    canvas.worldCorner = {at.x - pixels.x / 2 / canvas.pixelsPerUnit, at.y + camera.size};
    // A background with no alpha leaves what was drawn before, so that one camera can lie over
    // another.
    if (camera.background.a > 0) canvas.Box({0, 0, pixels.x, pixels.y}, camera.background);
    // The shift comes before the &: layers is a set of bits, so 5 shows layers 0 and 2 and skips
    // 1.
    for (auto& d : all) if (camera.layers >> d.what->object().Layer() & 1) {
        // One that fails is reported, and the others are drawn all the same.
        try { d.what->Draw(canvas); } catch (...) { Log::Failure(std::current_exception(), d.what); }
    }
}
// Lower orders are drawn first, so higher ones cover them. Cameras of equal order keep the order
// in which they were found.
static std::vector<Camera*> Cameras()
{
    std::vector<Camera*> cameras;
    for (auto* c : ComponentsThatAre<Camera>()) if (c->IsActive()) cameras.push_back(static_cast<Camera*>(c));
    std::ranges::stable_sort(cameras, {}, &Camera::order);
    return cameras;
}
// Needs the list from GatherAll. The target starts out fully transparent, so a camera without a
// background gives a picture one can see through. Returns null if the texture can't be made.
static std::shared_ptr<Picture> DrawToPicture(Camera& camera, int width, int height)
{
    auto* target = SDL_CreateTexture(TheRenderer(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height);
    if (!target) return nullptr;
    SDL_SetRenderTarget(renderer, target);
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 0);
    SDL_RenderClear(renderer);
    DrawThrough(camera, {float(width), float(height)});
    // Must come before the target is set back, as SDL reads pixels from the current target.
    auto picture = PictureCare::FromScreen(renderer, width, height);
    SDL_SetRenderTarget(renderer, nullptr);
    SDL_DestroyTexture(target);
    return picture;
}
std::shared_ptr<Picture> DrawCamera(Camera& camera, int width, int height)
{
    TheRenderer();
    GatherAll();
    return DrawToPicture(camera, width, height);
}

// Draws from back to front: cameras that aren't in front, then the overlays, then cameras in
// front. It changes nothing in the gathered list and can therefore run twice for one frame.
static void DrawOnce()
{
    float width = float(Screen::Width()), height = float(Screen::Height());
    const SDL_Rect picture{0, WindowCare::Bar(), Screen::Width(), Screen::Height()};
    SDL_SetRenderDrawColor(renderer, 0xcf, 0xe6, 0xe8, 255);
    // Clearing ignores the viewport, so the bars beside the picture get this colour, too. The
    // viewport set next moves pixel 0 0 of every canvas below the upper bar.
    SDL_RenderClear(renderer);
    SDL_RenderSetViewport(renderer, &picture);
    auto cameras = Cameras();
    auto drawCamera = [&](Camera* camera) {
        // A camera with a target takes no room on the screen: it is drawn in the target's size,
        // and its pixels are copied there.
        if (camera->target) {
            auto drawn = DrawToPicture(*camera, camera->target->Width(), camera->target->Height());
            if (drawn) { auto pixels = drawn->Pixels(); camera->target->Set(0, 0, drawn->Width(), drawn->Height(), pixels); camera->target->Apply(); }
            return;
        }
        auto& p = camera->part;
        // A part counts from the lower left, SDL from the upper left: y 0 and height 0.25 of 1024
        // pixels start at 0.75 * 1024 = 768. Sizes are rounded up so that no gap opens between
        // neighbours: halves of 1025 pixels are 513 wide and start at 0 and 512.
        SDL_Rect view{int(p.x * width), picture.y + int((1 - p.y - p.height) * height), int(std::ceil(p.width * width)), int(std::ceil(p.height * height))};
        SDL_RenderSetViewport(renderer, &view);
        DrawThrough(*camera, {p.width * width, p.height * height});
        SDL_RenderSetViewport(renderer, &picture);
    };
    for (auto* c : cameras) if (!c->inFront) drawCamera(c);
    Canvas canvas;
    canvas.renderer = renderer;
    canvas.size = {width, height};
    // Goes through a copy, as an overlay may add or end others while it draws. The copy also keeps
    // alive one that ends itself.
    for (auto& o : std::vector(overlays)) {
        try { o->draw(canvas); } catch (...) { ReportFailure(std::current_exception()); }
    }
    for (auto* c : cameras) if (c->inFront) drawCamera(c);
}
// Gathering comes before the waiting and the drawing, both passes of which use the same list. If
// DrawMissing reports that it did something, the whole picture is drawn again from the clearing
// on.
static void DrawAll()
{
    TheRenderer();
    PictureCare::BeginPicture();
    GatherAll();
    PictureCare::WaitForMissing();
    DrawOnce();
    if (PictureCare::DrawMissing()) DrawOnce();
}
// Goes in behind those of equal order: with 1, 3, 3 a new 3 comes last and a new 2 second. The
// subscription finds its overlay by pointer, so it removes no other of the same order.
Subscription AddOverlay(int order, std::function<void(Canvas&)> draw)
{
    auto o = std::make_shared<Overlay>(Overlay{order, std::move(draw)});
    overlays.insert(std::ranges::upper_bound(overlays, order, {}, [](auto& x) { return x->order; }), o);
    return Subscription([o] { std::erase(overlays, o); });
}

void Draw()
{
    DrawAll();
    // SDL collects its orders; without this the surface might not show them yet when its pixels
    // are read.
    SDL_RenderFlush(renderer);
}
std::shared_ptr<Picture> Shot()
{
    Draw();
    return PictureCare::FromScreen(renderer, Screen::Width(), Screen::Height());
}

// ---- the window ------------------------------------------------------------------------------------
static std::optional<Key> KeyOf(SDL_Keycode k)
{
    // Counts on the letters standing in a row in Key as they do in SDL: c is 2 behind a, so it
    // gives the key 2 behind A. Keys not named here give nothing, and Handle passes them over.
    if (k >= SDLK_a && k <= SDLK_z) return Key(int(Key::A) + k - SDLK_a);
    switch (k) {
    case SDLK_ESCAPE: case SDLK_AC_BACK: return Key::Escape;
    case SDLK_RETURN: return Key::Return;
    case SDLK_KP_ENTER: return Key::KeypadEnter;
    case SDLK_SPACE: return Key::Space;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_BACKSPACE: return Key::Backspace;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_TAB: return Key::Tab;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    default: return {};
    }
}
// The place in the list is our number, and -1 marks a free one. With fingers 0 and 1 down, lifting
// 0 lets the next finger be 0 again, while the other stays 1.
static std::vector<SDL_FingerID> fingerIds;                // the system's are long numbers; ours count from 0
static int FingerOf(SDL_FingerID id)
{
    auto f = std::ranges::find(fingerIds, id);
    if (f != fingerIds.end()) return int(f - fingerIds.begin());
    auto free = std::ranges::find(fingerIds, SDL_FingerID(-1));
    // Inserting may move the list, so the place is taken from what insert returns.
    if (free == fingerIds.end()) free = fingerIds.insert(free, id);
    *free = id;
    return int(free - fingerIds.begin());
}
// Beside the picture its edge counts: nothing out of view is pressed, or let go there
static Vector2 InPicture(float x, float y)
{
    float width = float(Screen::Width()), height = float(Screen::Height());
    // The window counts down from its upper edge, the input up from the picture's lower one. With
    // height 1024 and a bar of 20, y 20 gives 1024 and y 1044 gives 0; y 0 lies in the bar and is
    // held at 1024.
    return {std::clamp(x, 0.f, width), std::clamp(height + float(WindowCare::Bar()) - y, 0.f, height)};
}
static void Handle(const SDL_Event& e)
{
    // SDL gives fingers as fractions of the whole window, which is the picture and a bar above and
    // below it.
    auto finger = [&] { return InPicture(e.tfinger.x * float(Screen::Width()), e.tfinger.y * float(Screen::Height() + 2 * WindowCare::Bar())); };
    auto mouse = [&](void (*turn)(MouseButton)) {
        // Moved first, so that the button turns where the pointer is now.
        Input::MoveMouse(InPicture(float(e.button.x), float(e.button.y)));
        if (e.button.button == SDL_BUTTON_LEFT) turn(MouseButton::Left);
        if (e.button.button == SDL_BUTTON_RIGHT) turn(MouseButton::Right);
    };
    switch (e.type) {
    case SDL_QUIT: Engine::Quit(); break;
    case SDL_FINGERDOWN: Input::PressFinger(FingerOf(e.tfinger.fingerId), finger()); break;
    case SDL_FINGERMOTION: Input::MoveFinger(FingerOf(e.tfinger.fingerId), finger()); break;
    // The last place counts before the finger lifts. Its number is set free only at the end, since
    // until then FingerOf has to find it.
    case SDL_FINGERUP: { int f = FingerOf(e.tfinger.fingerId); Input::MoveFinger(f, finger()); Input::LiftFinger(f); fingerIds[size_t(f)] = SDL_FingerID(-1); break; }
    case SDL_MOUSEMOTION: Input::MoveMouse(InPicture(float(e.motion.x), float(e.motion.y))); break;
    case SDL_MOUSEBUTTONDOWN: mouse(Input::PressMouse); break;
    case SDL_MOUSEBUTTONUP: mouse(Input::LiftMouse); break;
    case SDL_MOUSEWHEEL: Input::TurnWheel(e.wheel.preciseY); break;
    // A key that is held down counts as pressed once; repeated letters still arrive as text.
    case SDL_KEYDOWN: if (auto k = KeyOf(e.key.keysym.sym); k && !e.key.repeat) Input::PressKey(*k); break;
    case SDL_KEYUP: if (auto k = KeyOf(e.key.keysym.sym)) Input::LiftKey(*k); break;
    case SDL_TEXTINPUT: Input::Type(e.text.text); break;
    case SDL_APP_WILLENTERBACKGROUND: Engine::Pause(true); break;
    case SDL_APP_DIDENTERFOREGROUND: Engine::Pause(false); break;
    case SDL_WINDOWEVENT:
        // Asks the renderer for pixels, as the window's own size may be in other units on dense
        // screens.
        if (e.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) { int w, h; SDL_GetRendererOutputSize(renderer, &w, &h); WindowCare::Resized(w, h); }
        else if (e.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) Engine::Focus(true);
        else if (e.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Engine::Focus(false);
        else if (e.window.event == SDL_WINDOWEVENT_MINIMIZED) Engine::Pause(true);
        else if (e.window.event == SDL_WINDOWEVENT_RESTORED) Engine::Pause(false);
        break;
    default: break;
    }
}
static void Pump()
{
    SDL_Event e;
    while (SDL_PollEvent(&e)) Handle(e);
    // At most one link is taken in each call. An empty one only brings the window to the front.
    if (auto link = SecondStart::Next()) {
        WindowCare::BringToFront(window);
        if (!link->empty()) Device::OpenedBy(*link);
    }
}
// The hints stand before the start of SDL's video part and the making of the window, which read
// them. Pump and the drawing are handed to the engine only once window and renderer are there; on
// failure it gets neither.
bool OpenWindow(const std::string& title, int width, int height)
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");         // our input has a road for each
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");   // it comes as a key
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "1");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // the click that comes back from another window plays, too
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");    // a tablet that was laid aside goes to sleep; only a film keeps it awake
    // The 0 leaves a value that is already set in the environment.
    SDL_setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0); // the name in the desktop's bar
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) { Log::Error("no window: " + std::string(SDL_GetError())); return false; }
    WindowCare::Fit(nullptr, width, height);
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, SDL_WINDOW_RESIZABLE);
    auto icon = Files::ShippedFolder() / "icon.svg";
    if (window && Files::Exists(icon)) for (auto& drawn : Svg::Draw(Files::ReadText(icon), 128, 128)) SDL_SetWindowIcon(window, drawn.get());
    renderer = window ? SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC) : nullptr;
    if (!renderer) { Log::Error("no window: " + std::string(SDL_GetError())); return false; }
    // Stays at 96 if the system can't tell the density.
    float dots = 96;
    SDL_GetDisplayDPI(0, nullptr, &dots, nullptr);
    WindowCare::Begin(window, width, height, dots);
    Engine::SetPump(Pump);
    Engine::AddPart(Engine::Place::Draw, [] { if (window) { DrawAll(); SDL_RenderPresent(renderer); } });
    return true;
}
static std::shared_ptr<Asset> ReadPicture(const std::filesystem::path& file)
{
    try { if (auto p = Picture::FromFile(file)) return p; } catch (const FileError&) {}
    Log::Error("the picture " + file.string() + " can't be read");
    return PictureCare::StandIn();
}
#ifdef __GLIBC__
// Drawings with dashed lines read memory that they have just enlarged, and would draw rays from whatever lay there before
static void* EnlargedWithZeros(void* memory, size_t size)
{
    // Compares what the blocks really hold, which may be more than was asked for: grown from 24 to
    // 40 bytes, bytes 24 to 39 are cleared. Without an old block all of it is. If realloc fails,
    // the old block stays valid and null is returned.
    size_t before = memory ? malloc_usable_size(memory) : 0;
    void* larger = std::realloc(memory, size);
    size_t after = larger ? malloc_usable_size(larger) : 0;
    if (after > before) std::memset(static_cast<char*>(larger) + before, 0, after - before);
    return larger;
}
#endif
// Fetching memory from the system in pages of 4 KB takes longer than drawing. What pictures need comes in large pages, and
// what one frame gives back stays for the next.
static void ReserveMemory()
{
#ifdef __GLIBC__                                           // others have their own ways
    SDL_SetMemoryFunctions(std::malloc, std::calloc, EnlargedWithZeros, std::free);
    constexpr size_t Reserve = 160'000'000, Page = 1 << 21;
    // Blocks below this size come from the heap instead of being mapped one by one, and the heap
    // shrinks only when over 320 MB lie free at its end.
    mallopt(M_MMAP_THRESHOLD, 32'000'000);
    mallopt(M_TRIM_THRESHOLD, 2 * int(Reserve));
    mallopt(M_ARENA_MAX, 1);                               // also for threads that draw
    mallopt(M_TOP_PAD, int(Reserve));
    // Being smaller than the threshold, this block makes the heap itself grow, by the reserve as
    // well.
    void* first = std::malloc(30'000'000);
    // The start is rounded up and the end down to whole pages of 2 MB: a start at 5 MB becomes 6.
    // The check below leaves the memory alone if the block didn't come from the heap, where the
    // span would be reversed or far too long.
    auto begin = (reinterpret_cast<uintptr_t>(first) + Page - 1) / Page * Page, end = reinterpret_cast<uintptr_t>(sbrk(0)) / Page * Page;
    if (begin < end && end - begin < 2 * Reserve) madvise(reinterpret_cast<void*>(begin), end - begin, MADV_HUGEPAGE);
    std::free(first);
    // From now on the heap grows by small steps again.
    mallopt(M_TOP_PAD, 1 << 20);
#endif
}
void Open()
{
    // Comes first, so that what SDL and the fonts fetch goes through these memory functions from
    // the start.
    ReserveMemory();
    Fonts::Open();
    Content::AddReader(typeid(Picture), {".svg", ".png"}, ReadPicture);
    Engine::AddPart(Engine::Place::Reset, Reset);
    Engine::AddPart(Engine::Place::Closing, [] {
        // Waits for drawings still being written. Then the renderer goes before the window it
        // draws in.
        KeptDrawings::Finish();
        if (window) { Drop(); SDL_DestroyWindow(window); window = nullptr; }
    });
}
void Reset()
{
    Drop();
    // The next call of TheRenderer makes surface and renderer anew, in the size that Screen then
    // tells.
    if (!window) WindowCare::Begin(nullptr, 768, 1024, 160);
}
}
