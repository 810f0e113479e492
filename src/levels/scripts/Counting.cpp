/*
 * Builds levels that ask for the number of stones of one colour. Build sets up the screen, gives
 * either the counting machine or the pipe, places a receptor for the right number, drops the
 * stones and at last puts up the question. The number asked for and the stones dropped are given
 * separately, so each entry must keep them equal for its colour.
 */
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/drawing/Text.h"
#include "levels/scripts/LevelTable.h"
#include "sandbox/devices/Cardinette.h"
#include <algorithm>

// How many stones of one colour are there? The machine counts them, or the child does.
namespace Veltrix::Duvorov::Core::GameDesign {
struct Colour { std::string stones, picture; };
static const Colour Blue{"Prefab/Item/blubB0", "Pictures/stone-blue"}, Red{"Prefab/Item/blubR0", "Pictures/stone-red"}, Green{"Prefab/Item/blubV0", "Pictures/stone-green"};

static void Drop(const Colour& colour, int count)
{
    auto& random = Random::Shared();
    for (int i = 0; i < count; ++i) {
        // The colour holds only the start of the name: Prefab/Item/blubB0 with 7 becomes
        // Prefab/Item/blubB07_Props, and with 10 it becomes blubB010_Props.
        auto stone = Content::Load<Template>(colour.stones + std::to_string(random.Int(1, 10)) + "_Props");
        float x = random.Float(0, 5);
        Copy(stone, {x, random.Float(10, 14), 0});
    }
}
// Who can't read sees which stones are meant. Picture and question fit between the arrows of a 4:3 screen.
static void Ask(LevelGenerator& levels, const Colour& colour, const std::string& question)
{
    levels.DisplayTuto(question);
    // DisplayTuto must have run before the text is looked up. If no label is found, the question
    // stays without its picture.
    auto* text = Find("GUI_Text");
    auto* label = text ? text->Get<TextLabel>() : nullptr;
    if (!label) return;
    constexpr float side = 1.5f, gap = 0.25f, room = 16.6f;
    // Only ever shrinks. The text may take 16.6 - 1.5 - 0.25 = 14.85 units: one 20 wide is scaled
    // by about 0.74, one 10 wide is left as it is.
    label->characterSize *= std::min(1.0f, (room - side - gap) / label->WorldBounds().Size().x);
    // Half of picture and gap, 0.875 to the right, so that both together have their middle where
    // the text alone had it. It has to follow the scaling and precede the picture, which is placed
    // from the text's new left edge.
    text->Move({(side + gap) / 2, -0.3f, 0});              // below the pipe
    auto* shown = new SceneObject("Stone", text);
    shown->SetPosition({label->WorldBounds().min.x - gap - side / 2, text->Position().y, text->Position().z});
    auto* picture = shown->Add<SpriteRenderer>();
    picture->picture = Content::Load<Picture>(colour.picture);
    picture->size = {side, side};
}
struct Asked { int count; Colour colour; const char* question; };
static void Build(LevelGenerator& levels, bool machine, const Asked& asked, const std::vector<std::pair<Colour, int>>& stones)
{
    levels.SetDefaultTemplateLargeConfig();
    if (machine) Copy(Content::Load<Template>("Prefab/Cardinette"), {8, 0.5f, 2})->Get<CardiScript>()->m_ModeBall = false;
    else GiveTool("ToolBoxLeft", ToolBox::ToolBoxType::PipeRod);
    levels.CreateReceptor({7, levels.rY, 0}, asked.count, 0, {{"ShowShadow", false}});
    for (auto& [colour, count] : stones) Drop(colour, count);
    Ask(levels, asked.colour, asked.question);
}
static const LevelGenerator::Entry three("Lvl_Cardinality01", [](LevelGenerator& levels, float) { Build(levels, true, {3, Blue, "Nb Blue Stones?"}, {{Blue, 3}}); });
static const LevelGenerator::Entry five("Lvl_Cardinality02", [](LevelGenerator& levels, float) { Build(levels, true, {5, Red, "Nb Red Stones?"}, {{Blue, 3}, {Red, 5}}); });
// The seven blue stones are there to be left out: who counts them all gets 13, not 6.
static const LevelGenerator::Entry six("Lvl_CardinalityWithoutCountingTool", [](LevelGenerator& levels, float) {
    Build(levels, false, {6, Green, "Nb Green Stones?"}, {{Green, 6}, {Blue, 7}});
});
}
