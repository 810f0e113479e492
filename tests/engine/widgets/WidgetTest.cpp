/*
 * Drives widgets as a player would, with fingers and keys, and checks the events, values and
 * pixels that follow. The fixture puts one screen layer into the scene; Make places a widget on it
 * in pixels, and MakeButton also adds the button's name to told at each click. Input takes effect
 * only when frames are stepped, so Touch and its like step between press, move and lift and then
 * return what was clicked. Coordinates begin at the lower left.
 */
#include "engine/drawing/Canvas.h"
#include "engine/device/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Widget.h"
#include "support/EngineTest.h"

// Units of the layer are pixels
class WidgetTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        layer = new SceneObject("Layer");
        layer->Add<ScreenLayer>();
    }
    template<class T> T* Make(const char* name, Rect place, SceneObject* parent = nullptr)
    {
        auto* o = new SceneObject(name, parent ? parent : layer.get());
        auto* r = o->Add<WidgetRect>();
        // With the anchor at the parent's lower left corner the offsets are plain distances: {100,
        // 100, 200, 200} reaches from 100 to 300 both ways.
        r->anchorMax = {0, 0};
        r->offsetMin = {place.x, place.y};
        r->offsetMax = {place.x + place.width, place.y + place.height};
        return o->Add<T>();
    }
    Button* MakeButton(const char* name, Rect place, SceneObject* parent = nullptr)
    {
        auto* b = Make<Button>(name, place, parent);
        // The subscription is kept in clicks for as long as the fixture lives.
        clicks.push_back(b->Clicked += [this, name] { told += name; });
        return b;
    }
    // Needs at least one point. Each point gets a frame of its own, the first too, so even a tap
    // is held for one frame; two more after the lift let the click arrive.
    std::string Touch(std::vector<Vector2> way, bool cancelled = false)
    {
        told.clear();
        Input::PressFinger(0, way[0]);
        for (auto at : way) { Input::MoveFinger(0, at); Engine::Step(); }
        Input::LiftFinger(0, cancelled);
        Engine::Step(2);
        return told;
    }
    Ref<SceneObject> layer;
    std::vector<Subscription> clicks;
    std::string told;
};

TEST_F(WidgetTest, AClickIsPressAndReleaseOnTheFrontOne)
{
    MakeButton("far", {0, 0, 200, 200});
    auto* near = MakeButton("near", {100, 100, 200, 200});
    EXPECT_EQ(Touch({{50, 50}}), "far");
    // The two overlap between 100 and 200, and the later one lies in front.
    EXPECT_EQ(Touch({{150, 150}}), "near");
    EXPECT_EQ(Touch({{101, 101}}), "near");                // it shrinks under the finger, the tap counts
    // The finger goes down on near and up on far, so neither has both halves of a click.
    EXPECT_EQ(Touch({{150, 150}, {50, 50}}), "");
    EXPECT_EQ(Touch({{150, 150}}, true), "");              // the system took the touch away
    EXPECT_EQ(near->object().LocalScale(), (Vector3{1, 1, 1}));
    near->interactable = false;
    EXPECT_EQ(Touch({{150, 150}}), "");                    // still hides what is behind
    // A group's switch reaches the buttons below it: far, which worked before, is now dead.
    layer->Add<Group>()->interactable = false;
    EXPECT_EQ(Touch({{50, 50}}), "");
}
TEST_F(WidgetTest, AHandThatRestsBesideAButtonLetsAnotherFingerPressIt)
{
    MakeButton("yes", {100, 100, 200, 200});
    // Unlike Touch it may be used while other fingers are down.
    auto tap = [&](int finger, Vector2 at) {
        told.clear();
        Input::PressFinger(finger, at);
        Engine::Step(3);
        Input::LiftFinger(finger);
        Engine::Step(2);
        return told;
    };
    // Touches nothing, as "yes" ends at 300.
    Input::PressFinger(5, {400, 400});
    Engine::Step(10);
    EXPECT_EQ(tap(0, {150, 150}), "yes");
    EXPECT_EQ(tap(0, {390, 390}), "");
    EXPECT_EQ(tap(1, {150, 150}), "yes");
    Input::LiftFinger(5);
    Engine::Step(2);
    EXPECT_EQ(tap(0, {150, 150}), "yes");
    Input::PressFinger(5, {120, 120});                     // one that holds a button keeps it
    Engine::Step(3);
    EXPECT_EQ(tap(0, {150, 150}), "");
    Input::LiftFinger(5);
    Engine::Step(2);
    // tap had emptied told, so this click is the lift of finger 5 itself.
    EXPECT_EQ(told, "yes");
    MakeButton("list", {300, 300, 100, 100});
    Input::PressFinger(5, {320, 320});                     // unless it only rests there, as a palm does
    // After a second without moving the finger has lost its hold: others may press, and its own
    // lift no longer clicks.
    Engine::Step(60);
    EXPECT_EQ(tap(0, {150, 150}), "yes");
    EXPECT_EQ(tap(0, {150, 150}), "yes");
    told.clear();
    Input::LiftFinger(5);
    Engine::Step(2);
    EXPECT_EQ(told, "");

    Make<ImageWidget>("panel", {0, 400, 400, 100})->takesPresses = true;
    Make<Slider>("slider", {0, 300, 200, 50});
    Input::PressFinger(5, {100, 600});                     // a palm lies there with several fingers
    Engine::Step(3);
    // This one lies on the panel, which takes presses but has nothing to click, so it doesn't keep
    // finger 0 from the button.
    Input::PressFinger(6, {100, 450});
    Engine::Step(3);
    EXPECT_EQ(tap(0, {150, 150}), "yes");
    for (int finger : {5, 6}) Input::LiftFinger(finger);
    Engine::Step(2);
    // A slider is worked by holding it, so the finger keeps its hold here even after a second of
    // rest.
    Input::PressFinger(5, {20, 320});                      // what has to be held isn't lost to one of them
    Engine::Step(60);
    EXPECT_EQ(tap(0, {150, 150}), "");
}
TEST_F(WidgetTest, WhatLiesOnAPictureIsPressed)
{
    auto* panel = Make<ImageWidget>("field", {0, 0, 200, 50});
    panel->takesPresses = true;
    // Picture and field share one object; the picture takes the press, and the field must still
    // get the focus.
    auto* field = panel->object().Add<TextField>();
    Touch({{100, 20}});
    EXPECT_TRUE(field->HasFocus());
}
TEST_F(WidgetTest, EventsComeForDifferentValuesOnly)
{
    std::string heard;
    auto* slider = Make<Slider>("slider", {0, 0, 100, 20});
    auto* field = Make<TextField>("field", {0, 50, 100, 20});
    auto* group = layer->Add<ToggleGroup>();
    Toggle* toggles[] = {Make<Toggle>("a", {0, 100, 20, 20}), Make<Toggle>("b", {50, 100, 20, 20})};
    std::vector<Subscription> all;
    all.push_back(slider->Changed += [&](float v) { heard += "s" + std::to_string(int(v)); });
    all.push_back(field->Changed += [&](const std::string& t) { heard += "t" + t; });
    all.push_back(field->Ended += [&](const std::string& t) { heard += "e" + t; });
    // Joined before anyone listens, so whatever the joining changes isn't heard. t is captured by
    // value because the loop changes it.
    for (auto* t : toggles) { group->Join(*t); all.push_back(t->Changed += [&heard, t](bool on) { heard += t->object().Name() + (on ? "1" : "0"); }); }
    slider->most = 10;
    slider->wholeNumbers = true;
    // Counts letters, not bytes: of "Żółw" three are left, though they take six bytes in UTF-8.
    field->limit = 3;
    // The cases build on each other and must keep their order. The slider is 100 wide for 0 to 10,
    // so x = 55 gives 5.5, rounded to 6, and x = 400 stops at 10. SetSilently(7) stores the value
    // without an event, and SetValue(7) then finds no difference. In the group the old toggle goes
    // off before the new one reports: "a0b1".
    struct { const char* name; std::function<void()> does; const char* told; } cases[] = {
        {"slider", [&] { slider->SetValue(4); slider->SetValue(4.2f); slider->SetSilently(7); slider->SetValue(7); }, "s4"},
        {"dragged", [&] { Touch({{20, 10}, {55, 10}, {400, 10}}); }, "s2s6s10"},
        {"text", [&] { field->SetText("Żó"); field->SetText("Żó"); field->SetText("Żółw"); field->SetSilently("x"); }, "tŻótŻół"},
        {"typed", [&] { Touch({{20, 60}}); Input::Type("y"); Engine::Step(); Input::PressKey(Key::Return); Engine::Step(2); }, "txyexy"},
        {"toggle", [&] { toggles[0]->Set(true); toggles[0]->Set(true); }, "a1"},
        {"at most one", [&] { toggles[1]->Set(true); }, "a0b1"},
        {"silently too", [&] { toggles[0]->SetSilently(true); EXPECT_FALSE(toggles[1]->IsSet()); }, ""},
        {"one stays on", [&] { Touch({{10, 110}}); }, ""},
        {"pressed", [&] { Touch({{60, 110}}); }, "a0b1"}};
    for (auto& c : cases) {
        heard.clear();
        c.does();
        EXPECT_EQ(heard, c.told) << c.name;
    }
}
TEST_F(WidgetTest, AListIsScrolledFromItsButtonsAndStaysInItsPlace)
{
    auto* view = Make<ScrollView>("view", {100, 100, 200, 200});
    // Its upper edge is at 100 - 400 + 600 = 300, level with the view's, so the view begins at the
    // top, which is position 1.
    auto* content = Make<ImageWidget>("content", {0, -400, 200, 600}, &view->object());
    content->colour = {1, 0, 0, 1};
    view->content = content->object().Get<WidgetRect>();
    MakeButton("row", {0, 400, 200, 100}, &content->object());
    MakeButton("above", {0, 590, 200, 10}, &content->object());
    auto red = [](int x, int y) { return Drawing::Shot()->Get(x, y) == Pixel{255, 0, 0, 255}; };
    EXPECT_TRUE(red(200, 290));
    EXPECT_FALSE(red(200, 90));                            // the content goes on below
    EXPECT_FALSE(red(200, 310));
    EXPECT_EQ(view->Position(), (Vector2{0, 1}));
    EXPECT_EQ(Touch({{150, 150}, {153, 152}}), "row");     // small fingers tremble
    // A drag that began on the row scrolls the list and no longer clicks. 100 pixels of the 400
    // that can be scrolled are about a quarter, hence less than 0.8 below.
    EXPECT_EQ(Touch({{150, 150}, {150, 200}, {150, 250}}), "");
    EXPECT_LT(view->Position().y, 0.8f);
    EXPECT_FALSE(red(200, 310));
    // "above" lay at 290 to 300 and has moved up with the content, past the view's edge.
    EXPECT_EQ(Touch({{150, 395}}), "");                    // what is scrolled out can't be pressed
    view->SetPosition({0, 0.5f});
    EXPECT_NEAR(view->Position().y, 0.5f, 1e-3);
}
TEST_F(WidgetTest, TextsShrinkIntoTheirBox)
{
    auto* t = Make<TextWidget>("text", {0, 0, 200, 40});
    t->text = "Zażółć gęślą jaźń";
    EXPECT_EQ(t->ChosenSize(), 28);
    EXPECT_EQ(t->Lines(), 2);
    t->fits = true;
    // Two lines at 28 are too high for the box of 40, so the size has to give way.
    EXPECT_LT(t->ChosenSize(), 28);
    t->wraps = false;
    EXPECT_EQ(t->Lines(), 1);
    // The width the text would like, which the box doesn't limit.
    EXPECT_GT(t->PreferredWidth(), 200);
}
TEST_F(WidgetTest, NamesBreakOnlyBetweenTheirWords)
{
    auto* t = Make<TextWidget>("name", {0, 0, 120, 60});
    t->fits = true;
    // A single word gets smaller instead of being broken, in Devanagari too; a hyphen, a space or
    // Japanese text allows a second line.
    for (auto& [name, lines] : std::map<std::string, int>{{"Christopher", 1}, {"Marie-Charlotte", 2}, {"Maximilian Alexander", 2}, {"3と4で7になるね", 2}, {"प्रियदर्शिनीकुमारी", 1}}) {
        t->text = name;
        EXPECT_EQ(t->Lines(), lines) << name;
    }
}

struct DrawnWidget : Widget {
    std::vector<float> drawn;
    // One entry for each drawing, so the vector shows both how often and how strongly.
    void DrawWidget(Canvas&, Rect, float alpha) override { drawn.push_back(alpha); }
};
TEST_F(WidgetTest, ALayerBelowAnotherIsDrawnOnceAndFadesWithIt)
{
    auto *page = new SceneObject("Page"), *inner = new SceneObject("Inner", page);
    auto* outer = page->Add<ScreenLayer>();
    page->Add<Group>()->alpha = 0.5f;
    auto* layer = inner->Add<ScreenLayer>();
    inner->Add<WidgetRect>();
    auto* widget = inner->Add<DrawnWidget>();
    // The order of the inner layer must not matter: with both on it is drawn once, not again as a
    // layer of its own. With the outer one off it isn't drawn at all, even at order 3.
    struct { int order; bool isOuterOn, isInnerOn; size_t times; } cases[] = {{0, true, true, 1}, {3, true, true, 1}, {0, true, false, 0}, {3, false, true, 0}, {0, false, true, 0}};
    for (auto& c : cases) {
        layer->order = c.order;
        outer->SetOn(c.isOuterOn);
        layer->SetOn(c.isInnerOn);
        widget->drawn.clear();
        Drawing::Shot();
        // Compares count and alpha in one go; the 0.5 comes from the group on the outer page.
        EXPECT_EQ(widget->drawn, std::vector<float>(c.times, 0.5f)) << c.order << c.isOuterOn << c.isInnerOn;
    }
}
