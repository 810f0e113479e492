// Drives the real game from a script, without a screen, as fast as the machine can and the same every time.
//   playtest [FILE]      one command a line, from the file or standard input; "#" begins a comment
// A place is "X Y" in world units, "px X Y" in pixels from the lower left, or "@NAME", the place of the object or widget of that name.
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/device/Input.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/objects/Scenes.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/TextLayout.h"
#include "engine/device/Sound.h"
#include "engine/content/Types.h"
#include "engine/widgets/Widget.h"
#include "creatures/services/ScLoading.h"
#include "levels/LevelGenerator.h"
#include <unistd.h>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <map>

// Carries the message for a script line that can't be carried out or an "expect" that fails. main
// prints it with the line and its number, and ends with 1.
struct WrongLine : std::runtime_error { using runtime_error::runtime_error; };

// The words of one line; what stands in double quotes is one word
class Words {
public:
    // Splits the whole line at once, so a missing quotation mark is found before the command does
    // anything. Quoted parts join what touches them: a" b "c is the one word "a b c", and "" alone
    // is an empty word.
    explicit Words(const std::string& line)
    {
        for (size_t at = 0; at < line.size();) {
            if (line[at] == ' ' || line[at] == '\t' || line[at] == '\r') { ++at; continue; }
            // Looked at only where a word would begin, so a#b stays one word.
            if (line[at] == '#') break;
            std::string word;
            while (at < line.size() && line[at] != ' ' && line[at] != '\t' && line[at] != '\r') {
                if (line[at] != '"') { word += line[at++]; continue; }
                auto end = line.find('"', at + 1);
                if (end == line.npos) throw WrongLine("a quotation mark is missing");
                word += line.substr(at + 1, end - at - 1);
                at = end + 1;
            }
            all.push_back(word);
        }
    }
    bool Any() const { return next < all.size(); }
    std::string Next() { if (!Any()) throw WrongLine("a word is missing"); return all[next++]; }
    std::string NextOr(std::string other) { return Any() ? Next() : other; }
    // The number must fill the whole word: "12" gives 12, while "12px" and an empty word give
    // nothing.
    static std::optional<float> Number(const std::string& word)
    {
        char* end;
        float v = std::strtof(word.c_str(), &end);
        if (word.empty() || *end) return {};
        return v;
    }
    float NextNumber()
    {
        auto word = Next();
        if (auto v = Number(word)) return *v;
        throw WrongLine("a number was expected, not " + word);
    }
    // Only a missing word gives the default; a word that is no number still throws.
    float NumberOr(float other) { return Any() ? NextNumber() : other; }
    // Joins the remaining words with single blanks, so wider gaps survive only inside quotes.
    std::string Rest() { std::string s; while (Any()) s += (s.empty() ? "" : " ") + Next(); return s; }
private:
    std::vector<std::string> all;
    size_t next = 0;
};

// Filled by the commands that come before the first scene, and read when Open starts the engine.
// It outlives "quit", so a reopened game gets the same settings and data folder.
static EngineOptions options;
static bool isOpen = false;
// What the present command will print. Do moves the former answer out first and hands it to
// Expect.
static std::string answer;
// Log entries since the last "log" command. main searches them after each line, so an exception
// ends the run at the command that caused it.
static std::vector<LogEntry> entries;
static std::map<int, Vector2> fingers;                     // where they are; the mouse is finger 0

// Do calls this ahead of "scene" and the commands tested after it, so the first of them starts the
// game. After "quit" the next one starts it again.
static void Open()
{
    if (std::exchange(isOpen, true)) return;
    // Static, so that reopening doesn't subscribe twice, and placed before Engine::Open so that
    // entries written while opening are kept.
    static auto listening = Log::Written() += [](const LogEntry& e) { entries.push_back(e); };
    Engine::Open(options);
    Content::AddFolder(Files::ToolFolder() / "tools/assets");
}
// Counts 60 steps to the second and takes at least one: 0.05 gives 3 steps, 0.001 gives 1.
static void Wait(float seconds) { Engine::Step(std::max(1, int(std::lround(seconds * 60)))); }

// Puts a member's value into the words that "get" and "list" print and "expect" compares.
static std::string Text(const Value& v)
{
    if (!v) return "none";
    auto* p = v.data.get();
    switch (v.kind->sort) {
    case Kind::Bool: return *static_cast<bool*>(p) ? "True" : "False";
    case Kind::Int: return std::to_string(int64_t(ReadNumber(*v.kind, p)));
    // A number that has no name in its enum is printed as the number.
    case Kind::Enum: { auto name = EnumName(*v.kind, ReadNumber(*v.kind, p)); return name.empty() ? std::to_string(int64_t(ReadNumber(*v.kind, p))) : name; }
    case Kind::Float: return ToText(*static_cast<float*>(p));
    // Narrowed to float, so a double prints in the same form as a float.
    case Kind::Double: return ToText(float(*static_cast<double*>(p)));
    case Kind::Text: return *static_cast<std::string*>(p);
    case Kind::Vector2_: { auto& a = *static_cast<Vector2*>(p); return ToText(a.x) + " " + ToText(a.y); }
    case Kind::Vector3_: { auto& a = *static_cast<Vector3*>(p); return ToText(a.x) + " " + ToText(a.y) + " " + ToText(a.z); }
    case Kind::Colour_: { auto& a = *static_cast<Colour*>(p); return ToText(a.r) + " " + ToText(a.g) + " " + ToText(a.b) + " " + ToText(a.a); }
    // A reference prints the name of the object it leads to; for a component, that of the object
    // carrying it. An empty one prints "none".
    case Kind::Ref: { auto* o = static_cast<RefBase*>(p)->Target(); auto* c = dynamic_cast<Component*>(o); auto* s = c ? &c->object() : dynamic_cast<SceneObject*>(o); return s ? s->Name() : "none"; }
    case Kind::List: case Kind::Map: return std::to_string(v.kind->count(p)) + " entries";
    default: return "a " + NameOf(*v.kind);
    }
}
// Chooses a type by the look of the word, since a script has no types. "set" tries this first and
// then the plain text, so a text member can still receive "12".
static Value ValueFrom(const std::string& word)
{
    if (word == "true" || word == "false") return word == "true";
    // "3" becomes an int, but "3.0" stays a float because of its point.
    if (auto v = Words::Number(word)) { if (*v == std::floor(*v) && word.find('.') == word.npos) return int(*v); return *v; }
    return word;
}

// Throws instead of returning nothing, so callers can use the result unchecked.
static SceneObject& Named(const std::string& name)
{
    auto* o = Find(name);
    if (!o) throw WrongLine("there is no object " + name);
    return *o;
}
// Turns each way of writing a place into screen pixels, which is what the input functions here are
// given.
static Vector2 Place(Words& w)
{
    auto word = w.Next();
    if (word == "px") { float x = w.NextNumber(); return {x, w.NextNumber()}; }
    // A widget's rectangle is already in pixels, so it needs no camera. Other named objects fall
    // through to the camera below.
    if (word.starts_with('@')) if (auto* widget = Named(word.substr(1)).Get<WidgetRect>()) return widget->Pixels().Centre();
    auto* camera = Camera::Main();
    if (!camera) throw WrongLine("the scene has no camera");
    if (word.starts_with('@')) return camera->WorldToScreen(Named(word.substr(1)).Position()).XY();
    auto x = Words::Number(word);
    if (!x) throw WrongLine("a place was expected, not " + word);
    // Typed world coordinates lie in the plane z = 0.
    return camera->WorldToScreen({*x, w.NextNumber(), 0}).XY();
}

// ---- fingers and the mouse --------------------------------------------------------------------------
static void Press(int f, Vector2 at)
{
    // Remembered because a later Move starts from here.
    fingers[f] = at;
    // Script fingers count from 1 and Input's from 0, as 0 stands for the mouse here.
    if (f > 0) Input::PressFinger(f - 1, at);
    else { Input::MoveMouse(at); Input::PressMouse(); }
    // One step lets the game meet the press before the next command changes the input again.
    Engine::Step();
}
static void Move(int f, Vector2 to, float seconds)
{
    Vector2 from = fingers[f];
    // At least one step, so a move of 0 seconds jumps there at once.
    int steps = std::max(1, int(std::lround(seconds * 60)));
    for (int i = 1; i <= steps; ++i) {
        // Reckoned from the start each time, so rounding errors don't add up. From x 100 to 400 in
        // 0.5 seconds makes 30 steps of 10 pixels.
        fingers[f] = from + (to - from) * (float(i) / float(steps));
        if (f > 0) Input::MoveFinger(f - 1, fingers[f]); else Input::MoveMouse(fingers[f]);
        Engine::Step();
    }
}
static void Lift(int f)
{
    if (f > 0) Input::LiftFinger(f - 1); else Input::LiftMouse();
    Engine::Step();
}
// The words that fingers and the mouse share; `finger`: of press, move and lift, none for the mouse
static bool Hand(const std::string& word, Words& w, bool mouse)
{
    // Takes a word from the line only when called: "press 1 3 4" names its finger, "mouse press 3
    // 4" doesn't. Tap and drag don't call it and use finger 1 or the mouse.
    auto finger = [&] { return mouse ? 0 : int(w.NextNumber()); };
    int one = mouse ? 0 : 1;
    // The finger is read in a statement of its own, because C++ doesn't fix the order in which
    // arguments are evaluated and the finger stands before the place. Drag likewise finds both
    // places before pressing, so a target that moves after the press isn't followed.
    if (word == "press") { int f = finger(); Press(f, Place(w)); }
    else if (word == "move") { int f = finger(); auto to = Place(w); Move(f, to, w.NumberOr(0)); }
    else if (word == "lift") Lift(finger());
    else if (word == "tap") { Press(one, Place(w)); Wait(0.05f); Lift(one); }
    else if (word == "drag") { auto from = Place(w), to = Place(w); float s = w.NumberOr(0.5f); Press(one, from); Move(one, to, s); Lift(one); }
    else return false;
    return true;
}

// ---- the other commands -----------------------------------------------------------------------------
static Component& Part(SceneObject& o, const std::string& name)
{
    auto* type = Type::Find(name);
    if (!type) throw WrongLine("there is no class " + name);
    // Compares by the component's real class, and a derived class counts as well. The first match
    // in the object's order wins.
    for (auto* c : o.Components()) if (auto* t = Type::Of(typeid(*c)); t && t->Is(*type)) return *c;
    throw WrongLine(o.Name() + " has no " + name);
}
static void LoadAndStart(const std::string& name)
{
    auto load = LoadScene(name);
    // Gives up after 3600 steps, which is a minute of game time.
    for (int i = 0; i < 3600 && !load->Done(); ++i) Engine::Step();
    // Asks for the scene itself, since leaving the loop doesn't prove that it is there.
    if (!Scenes::Named(name)) throw WrongLine("the scene " + name + " did not load");
    Engine::Step();
}
static void OpenLevel(const std::string& name)             // as a tap on the teacher's list does
{
    using namespace Veltrix::Duvorov;
    int index = LevelGenerator::Instance().IndexOf(name);
    if (index < 0) throw WrongLine("LevelCatalogue.cpp names no level " + name);
    // No camera is taken to mean that no scene is up yet, so the menu is loaded first.
    if (!Camera::Main()) LoadAndStart("ScMenuProf");
    // Set before the load begins, as ScLoading is told only the scene's name. Nothing here waits
    // for the level, so a script has to "wait" before using it.
    LevelGenerator::Instance().Index = index;
    ScLoading::LoadScene("ScTest_Template");
}
// Prints a line for each component of the class or one derived from it: object name, x, y, then
// name=value for the members asked for. A member that isn't found shows as "none".
static void List(Words& w)
{
    auto* type = Type::Find(w.Next());
    if (!type) throw WrongLine("there is no such class");
    std::vector<std::string> members;
    while (w.Any()) members.push_back(w.Next());
    for (auto* c : FindAll<Component>()) {
        auto* t = Type::Of(typeid(*c));
        if (!t || !t->Is(*type)) continue;
        auto at = c->object().Position();
        // Rounds to two decimals. Adding 0 turns a negative zero into a plain one: -0.001 rounds
        // to -0 and comes out as 0.
        auto text = [](float v) { return ToText(std::round(v * 100) / 100 + 0.f); };
        answer += c->object().Name() + " " + text(at.x) + " " + text(at.y);
        for (auto& m : members) answer += " " + m + "=" + Text(Get(*c, m));
        answer += "\n";
    }
}
// Texts on the screen that are cut off at its sides (lists roll), run out of their box or into another, break within a word or are too small to read
static void Misfits()
{
    // Texts already judged, with their places in pixels. A new text is compared with these, so a
    // pair is reported once.
    struct Seen { std::string text; Rect at; };
    std::vector<Seen> all;
    Rect screen{0, 0, float(Screen::Width()), float(Screen::Height())};
    // Judges one text by its rectangle and the pixel height of its em; a fault the caller has
    // found comes in as "wrong".
    auto add = [&](std::string text, Rect r, float em, const std::string& wrong) {
        // Keeps a finding on one line, as Expect compares line by line.
        std::replace(text.begin(), text.end(), '\n', '|');
        float right = r.x + r.width, top = r.y + r.height;
        // Texts wholly off the screen aren't judged, and don't count for overlaps either.
        if (right <= 0 || top <= 0 || r.x >= screen.width || r.y >= screen.height) return;
        if (!wrong.empty()) answer += wrong + ": " + text + "\n";
        if (r.x < -1 || right > screen.width + 1) answer += "cut off: " + text + "\n";
        if (em < 11) answer += "small: " + text + "\n";
        // Slight touching is allowed: with an em of 20 pixels, two texts must share more than 2
        // pixels across and more than 8 in height.
        for (auto& o : all)
            if (std::min(right, o.at.x + o.at.width) - std::max(r.x, o.at.x) > em * 0.1f && std::min(top, o.at.y + o.at.height) - std::max(r.y, o.at.y) > em * 0.4f) answer += "overlap: " + o.text + " / " + text + "\n";
        all.push_back({text, r});
    };
    for (auto* t : FindAll<TextWidget>()) {
        // Skips what can hardly be seen, counting the widget's alpha and the colour's together.
        if (t->text.empty() || t->Alpha() * t->colour.a < 0.1f) continue;
        Rect box = t->Pixels();
        // size is in widget units, em in screen pixels: size 24 at half a pixel per unit gives an
        // em of 12.
        float k = t->PixelsPerUnit(), size = t->ChosenSize(), em = size * k;
        auto face = t->font ? t->font->face : Fonts::House();
        // The layout measures in em, so the box width is divided by em going in and the results
        // are multiplied by it. Width 0 stands for no wrapping.
        auto l = TextLayout::Of(t->text, face, t->bold, size, 1, t->wraps && box.width > 0 ? box.width / em : 0);
        float w = l.width * em, h = l.height * em;
        std::string wrong = l.breaksWords ? "broken" : "";
        // Measured in widget units, unlike the check in add, which goes by screen pixels. A later
        // fault replaces an earlier one here, so of broken, small, wide and high one is told.
        if (size < 16) wrong = "small";
        // Leaves a little room for rounding: a box 200 pixels wide holds text up to 203.
        if (w > box.width * 1.01f + 1) wrong = "wide";
        else if (h > box.height * 1.01f + em * 0.3f) wrong = "high";
        // The anchor counts in rows of three from the top left. Anchor 5 is column 2, row 1: all
        // the free width goes to the left of the text and half the free height below it, which
        // puts it right and middle.
        add(t->text, {box.x + (box.width - w) * float(int(t->anchor) % 3) / 2, box.y + (box.height - h) * (1 - float(int(t->anchor) / 3) / 2), w, h}, em, wrong);
    }
    // Labels in the world are compared among themselves, not with the widgets above.
    all.clear();
    if (auto* camera = Camera::Main()) for (auto* t : FindAll<TextLabel>()) {
        if (t->text.empty() || t->colour.a < 0.1f) continue;
        auto b = t->WorldBounds();
        Vector2 from = camera->WorldToScreen(b.min).XY(), to = camera->WorldToScreen(b.max).XY();
        float lines = float(std::count(t->text.begin(), t->text.end(), '\n') + 1);
        // A label's em is worked out backwards, from its height on the screen divided by its lines
        // and the line height.
        add(t->text, {from.x, from.y, to.x - from.x, to.y - from.y}, (to.y - from.y) / lines / Fonts::LineHeight, "");
    }
}
// Passes when a line of the last answer equals the text in full; part of a line isn't enough. With
// "not " in front, no line may equal it.
static void Expect(Words& w, const std::string& last)
{
    bool wanted = true;
    auto text = w.Rest();
    if (text.starts_with("not ")) { wanted = false; text.erase(0, 4); }
    bool found = false;
    for (auto& line : SplitLines(last)) found |= line == text;
    if (found != wanted) throw WrongLine((wanted ? "expected: " : "not expected: ") + text + "\nthe last answer was:\n" + last);
    // Put back so that several expects in a row test the same answer. Do returns right after this,
    // so it isn't printed again.
    answer = last;
}
// All that is seen from now on, 30 pictures a second, as film.mkv in the present folder; and what is heard, without words and
// tunes, as film.wav
static void Film(bool begins)
{
    // The pipe to ffmpeg; null while no film is being made, which makes the drawing part return at
    // once.
    static FILE* pictures = nullptr;
    static int ticks = 0;
    static bool isReady = false;
    // Added on the first call only, since a second part would write pictures twice.
    if (!std::exchange(isReady, true)) Engine::AddPart(Engine::Place::Draw, [] {
        if (!pictures) return;
        for (auto* s : FindAll<SoundSource>())
            for (auto* quiet : {"/Duvorov/", "/Ambiance/"}) if (s->clip && s->clip->path.find(quiet) != std::string::npos) s->volume = 0;
        // Every other tick is left out, which turns 60 steps a second into 30 pictures.
        if (ticks++ % 2) return;
        auto picture = Drawing::Shot()->Pixels();
        std::fwrite(picture.data(), sizeof(Pixel), picture.size(), pictures);
    });
    if (begins) {
        // Raw pixels carry no header, so ffmpeg has to be told their size. It is fixed here for
        // the whole film.
        auto size = std::to_string(Screen::Width()) + "x" + std::to_string(Screen::Height());
        pictures = popen(("ffmpeg -v error -y -f rawvideo -pix_fmt rgba -framerate 30 -s " + size + " -i - -vf vflip -c:v libx264rgb -preset ultrafast -qp 0 film.mkv").c_str(), "w");
        ticks = 0;
        Sound::BeginRecording();
    } else {
        Sound::EndRecording("film.wav");
        // pclose waits until ffmpeg has finished the file and returns its status, where anything
        // but 0 is a failure. The pointer is cleared so that drawing no longer writes to the pipe.
        if (pclose(std::exchange(pictures, nullptr))) throw WrongLine("the film can't be written");
    }
}
// Carries out one command. Settings come first in the chain because they must not open the game;
// the rest run with it open.
static void Do(const std::string& command, Words& w)
{
    static const std::map<std::string, Key> keyNames{{"Escape", Key::Escape}, {"Return", Key::Return}, {"KeypadEnter", Key::KeypadEnter}, {"Space", Key::Space}, {"Left", Key::Left}, {"Right", Key::Right}, {"Up", Key::Up}, {"Down", Key::Down}, {"Backspace", Key::Backspace}};
    auto last = std::exchange(answer, "");
    // These take effect when the engine opens, so on a running game they are refused instead of
    // being ignored. After "quit" they are allowed again.
    if (isOpen && (command == "size" || command == "seed" || command == "data" || command == "language")) throw WrongLine(command + " comes before the first scene");
    if (command == "size") { options.width = int(w.NextNumber()); options.height = int(w.NextNumber()); }
    else if (command == "language") setenv("LC_ALL", w.Next().c_str(), 1);
    else if (command == "seed") options.seed = uint64_t(w.NextNumber());
    else if (command == "data") {
        options.data = w.Next();
        // "new" stands for an empty temporary folder named by process id, so the game begins
        // without saved files.
        if (options.data == "new") std::filesystem::remove_all(options.data = std::filesystem::temp_directory_path() / ("mozzles-playtest-" + std::to_string(getpid())));
    }
    else if (Open(); command == "scene") LoadAndStart(w.Next());
    else if (command == "level") OpenLevel(w.Next());
    else if (command == "make") {
        auto path = w.Next();
        auto t = Content::Load<Template>(path);
        if (!t) throw WrongLine("there is no template " + path);
        float x = w.NextNumber(), y = w.NextNumber();
        // Answers with the copy's name, so that the script can see what to call it in later
        // commands.
        answer = Copy(t, Vector3{x, y, w.NumberOr(0)})->Name() + "\n";
        Engine::Step();
    }
    else if (command == "wait") Wait(w.NextNumber());
    else if (Hand(command, w, false)) {}
    else if (command == "mouse") { if (auto word = w.Next(); !Hand(word, w, true)) throw WrongLine("the mouse can't " + word); }
    else if (command == "key") {
        auto name = w.Next();
        auto k = keyNames.find(name);
        // Takes a name from the table or a single capital letter.
        if (k == keyNames.end() && !(name.size() == 1 && name[0] >= 'A' && name[0] <= 'Z')) throw WrongLine("there is no key " + name);
        // Letters count on from Key::A, so "C" is Key::A + 2. This needs the letter keys to follow
        // one another in the enum.
        Key key = k != keyNames.end() ? k->second : Key(int(Key::A) + name[0] - 'A');
        Input::PressKey(key);
        // The key stays down for a whole step, so the game can see it held before it is let go.
        Engine::Step();
        Input::LiftKey(key);
        Engine::Step();
    }
    else if (command == "type") { Input::Type(w.Rest()); Engine::Step(); }
    else if (command == "pause") { Engine::Pause(true); Engine::SleepFor(double(w.NextNumber())); Engine::Pause(false); Engine::Step(); }
    else if (command == "focus") { Engine::Focus(w.Next() == "on"); Engine::Step(); }
    else if (command == "link") { Device::OpenedBy(w.Rest()); Engine::Step(); }
    else if (command == "quit") { Engine::Quit(); Engine::Close(); isOpen = false; }
    else if (command == "list") List(w);
    else if (command == "misfits") { Misfits(); if (answer.empty()) answer = "none\n"; }
    else if (command == "get") { auto& o = Named(w.Next()); auto& c = Part(o, w.Next()); auto m = w.Next(); auto v = Get(c, m); if (!v) throw WrongLine("there is no member " + m); answer = Text(v) + "\n"; }
    else if (command == "set") { auto& o = Named(w.Next()); auto& c = Part(o, w.Next()); auto m = w.Next(); auto v = w.Rest(); if (Set(c, m, ValueFrom(v)) != Fit::Done && Set(c, m, v) != Fit::Done) throw WrongLine(m + " can't be set to that"); }
    else if (command == "call") { auto& o = Named(w.Next()); auto& c = Part(o, w.Next()); auto m = w.Next(); if (!(w.Any() ? Call(c, m, ValueFrom(w.Rest())) : Call(c, m))) throw WrongLine("there is no method " + m + " that takes this"); }
    else if (command == "sounds") for (auto& s : Sound::TakeBegun()) answer += s + "\n";
    else if (command == "log") { for (auto& e : std::exchange(entries, {})) answer += e.text + "\n"; }
    else if (command == "shot") Engine::SavePicture(w.Next());
    else if (command == "film") Film(w.Next() == "begin");
    else if (command == "hide") Named(w.Next()).SetActive(false);
    else if (command == "expect") return Expect(w, last);
    else throw WrongLine("unknown command " + command);
    // Flushed at once, for a program that sends commands through a pipe and waits for the answers.
    std::cout << answer << std::flush;
}

// Runs the script up to the first line that goes wrong. Returns 0 when none did, else 1.
int main(int count, char** arguments)
{
    std::ifstream file;
    if (count > 1) file.open(arguments[1]);
    if (count > 1 && !file) { std::cerr << "can't read " << arguments[1] << "\n"; return 1; }
    options.window = false;
    std::istream& in = count > 1 ? file : std::cin;
    std::string line;
    int number = 0, result = 0;
    while (std::getline(in, line) && result == 0) {
        ++number;
        std::string wrong;
        // Words is built inside the try, so a faulty line is reported like a faulty command. Empty
        // lines and comments have no words and are passed over.
        try { Words w(line); if (w.Any()) { auto command = w.Next(); Do(command, w); } }
        catch (const std::exception& e) { wrong = e.what(); }
        // An exception in the log fails the line even if the command itself went well; the
        // command's own error is told first.
        for (auto& e : entries) if (e.type == LogType::Exception && wrong.empty()) wrong = "exception in the log: " + e.text;
        if (wrong.empty()) continue;
        std::cerr << "line " << number << ": " << line << "\n" << wrong << "\n";
        result = 1;
    }
    if (isOpen) Engine::Close();
    // Closing may log exceptions too, and no further line would find them. Only the first is told,
    // and none if a line has already failed.
    for (auto& e : entries) if (e.type == LogType::Exception && result == 0) {
        std::cerr << "at the end: exception in the log: " << e.text << "\n";
        result = 1;
    }
    return result;
}
