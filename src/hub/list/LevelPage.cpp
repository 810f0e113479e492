/*
 * Fills a page of levels and keeps its looks in step with the saved statuses. SetCategorie settles
 * the page being left, lets FillSlot rebuild each block with its stars and thumbnail, then renews
 * the pulses and stitches and starts loading thumbnails for the pages on both sides. TurnTo does
 * this for the page of a given level and brings the tab strip and background along. Buttons, stars
 * and entries are matched by slot number, so those lists must keep the same order.
 */
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawAhead.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/Scenes.h"
#include "foundation/actions/Tweens.h"
#include "hub/curtain/BT_Tirette.h"
#include "hub/curtain/MenuP.h"
#include "hub/list/BT_LaunchPuzzle.h"
#include "hub/list/BT_ListPuzzle.h"
#include "hub/list/BT_ParseCategories.h"

// How a page of levels looks
namespace Veltrix::Duvorov::Core::Menus::Puzzle {
using enum InterpolateFct::Equations;
using enum LevelStatus::State;

// Null for a slot out of range as well as for an empty reference, so callers need just one test.
BT_LaunchPuzzle* BT_ListPuzzle::Button(int slot) const { return slot >= 0 && slot < int(m_LBTLaunchPzl.size()) ? m_LBTLaunchPzl[size_t(slot)].get() : nullptr; }

void BT_ListPuzzle::SetCategorie(int which, bool resetPrice)
{
    which = PageOr(which);
    if (which != m_CurrentCategorie) {
        // Pending steps run to their end while the old page is still the current one, because the
        // coin steps refresh the current page. Only then are coins lying in half-paid levels given
        // back.
        AbortActMgr();
        Refound(m_CurrentCategorie);
    }
    m_CurrentCategorie = which;
    if (resetPrice) Refound(which);                        // left in the middle of paying
    for (int slot = 0; slot < LEVELS_PER_PAGE; ++slot) FillSlot(slot, resetPrice);
    // Must follow FillSlot, which can reset a price or open a level, since the pulse depends on
    // both.
    ComputeActVirginPuzzle();
    RefreshLink();
    LoadNeighbours();
}
void BT_ListPuzzle::FillSlot(int slot, bool resetPrice)
{
    auto& stars = m_AStar[size_t(slot)];
    // The old stars go before the button is looked up, so a slot without a button or level doesn't
    // keep the stars of the previous page.
    for (auto& star : std::exchange(stars, {})) Destroy(star);
    auto* button = Button(slot);
    if (!button) return;
    button->Reset();
    auto entry = Entry(m_CurrentCategorie, slot);
    auto s = entry ? GetStatus(entry->m_Filename) : nullptr;
    button->object().SetActive(s != nullptr);
    if (!s) return;
    // A half-paid level costs its full price again: at a price of 5 with 2 coins put in, 3 goes
    // back to 5. A price of 0 means paid and stays.
    if (resetPrice && s->m_CurrentPrice > 0) s->m_CurrentPrice = entry->m_Price;
    stars = ComputeStars(button->object(), std::min(3, StarsOf(*s)));
    // GetVignette may change the state of the level, so it runs before the button is refreshed
    // from that state.
    if (auto picture = GetVignette(*s, entry->m_Directory, entry->m_Filename, m_CurrentCategorie, slot)) button->RefreshTexture(picture, {}, entry->m_Directory, entry->m_Filename);
    button->RefreshFromStatus(*s, *entry);
}
void BT_ListPuzzle::ResetCat()                             // the page of the picture that was played waits behind the curtain
{
    if (auto& mode = ILevelMode::Instance; mode && mode->Kind() == GameType::Puzzle) TurnTo(mode->LoadedLevel());
}
void BT_ListPuzzle::TurnTo(const std::string& level)
{
    int page = GetCatIndex(level);
    // The strip can already be heading for another page while this one is still drawn. The blocks
    // are then left alone, but the strip and the background are still brought back.
    bool glidesAway = m_ParseCat && m_ParseCat->m_CatToGo != page;
    if (page < 0 || (page == m_CurrentCategorie && !glidesAway)) return;
    if (page != m_CurrentCategorie) SetCategorie(page, true);
    if (!m_ParseCat) return;
    m_ParseCat->ChangeFond(page);
    m_ParseCat->RefreshCat(page);
}
void BT_ListPuzzle::AbortActMgr()
{
    m_ActMgr.ToTheEnd();                                   // coins still to be popped go to the menu,
    if (m_MP) m_MP->actionManager.ToTheEnd();              // which has them counted
}

// ---- thumbnails -----------------------------------------------------------------------------------
std::string BT_ListPuzzle::VignetteFolder() const
{
    return Scenes::IsActive("ScGoose") ? "Goose/GooseVignette" : m_CurrentGame == GameType::Runner ? "Runner/RunnerVignette" : Scenes::IsActive("ScQuizz") ? "Quizz/QuizzVignette" : "PuzzleVignette";
}
std::shared_ptr<Picture> BT_ListPuzzle::GetVignette(LevelStatus& s, const std::string& directory, const std::string& fileName, int category, int slot)
{
    // The place is counted from one with two digits, so slot 0 gives "01".
    auto folder = VignetteFolder(), place = Format("{0:00}", slot + 1);
    // With everything open, these two lines change the status itself and not just the picture:
    // folders starting with G count as done, and outside folders starting with P a closed level
    // becomes playable.
    if (AllOpen() && folder[0] == 'G') s.m_State = Done;
    if (AllOpen() && folder[0] != 'P' && s.m_State == Closed) s.m_State = Virgin;
    if (s.m_State == Closed) return LoadResource<Picture>("Shared/Vignette/" + place + "C");
    std::string suffix = s.m_State == Done ? "V" : "M";
    // Tried in this order: the file by name with its suffix, the "Puzzle" folder without a suffix,
    // then the numbered folder. Category 2, slot 0, done, ends at "PuzzleVignette/03/01V". If all
    // three fail, the universal picture is used.
    for (auto& path : {folder + "/" + directory + "/" + fileName + suffix, folder + "Puzzle/" + directory + "/" + fileName, folder + Format("/{0:00}/", category + 1) + place + suffix})
        if (auto found = TryLoadResource<Picture>(path)) return found;
    Log::Error(Format("We weren't able to find the Vignette in any search location: {0} {1} {2} {3}. Using fallback.", directory, place, category, slot));
    return LoadResource<Picture>(folder + "/universal");
}
// Pages on both sides, one picture after another
static Task<> LoadThumbnails(Ref<BT_ListPuzzle> list, std::vector<std::string> paths, std::shared_ptr<std::vector<std::shared_ptr<Picture>>> held)
{
    co_await Seconds(0.5f);                                // the page that has just come moves, and the view has its size
    for (auto& path : paths) {
        // The list can be destroyed during either wait, so it is tested again after each one.
        if (!list) co_return;
        auto picture = co_await Content::LoadLater<Picture>(path);
        if (!list) co_return;
        if (!picture) continue;
        held->push_back(picture);
        DrawAhead(picture, list->ThumbnailPixels());
    }
}
float BT_ListPuzzle::ThumbnailPixels() const
{
    auto* camera = Camera::Main();
    auto* page = m_StarRoot.get();
    // World size turned into screen pixels. The two factors make 2.43, so at scale 1, with a
    // camera height of 10 and a screen of 1000 pixels, this gives 243. Without a camera or star
    // root the answer is 0.
    return camera && page ? 2.56f * 0.94921875f * page->Scale().x * float(Screen::Height()) / camera->Height() : 0;
}
void BT_ListPuzzle::LoadNeighbours()
{
    std::vector<std::string> paths;
    // The next page comes first in the list, so its pictures load before those of the previous
    // page.
    for (int page : {m_CurrentCategorie + 1, m_CurrentCategorie - 1}) for (int slot = 0; slot < LEVELS_PER_PAGE; ++slot) {
        auto entry = Entry(page, slot);
        auto s = entry ? GetStatus(entry->m_Filename) : nullptr;
        // Repeats the first path GetVignette tries; the two must stay alike, or the picture loaded
        // ahead is not the one shown. Closed levels are left out, as they use a shared picture.
        if (s && s->m_State != Closed) paths.push_back(VignetteFolder() + "/" + entry->m_Directory + "/" + entry->m_Filename + (s->m_State == Done ? "V" : "M"));
    }
    // The task fills the same vector that the list holds as near, so each picture is held as soon
    // as it arrives.
    auto held = std::make_shared<std::vector<std::shared_ptr<Picture>>>();
    near = held;
    Detach(LoadThumbnails(this, std::move(paths), held));
}

// ---- stars, stitches, pulse ----------------------------------------------------------------------------
std::vector<Ref<SceneObject>> BT_ListPuzzle::ComputeStars(SceneObject& root, int nbr)
{
    std::vector<Ref<SceneObject>> stars;
    if (nbr <= 0 || !m_StarPrefab) return stars;
    auto picture = ILevelMode::Instance ? ILevelMode::Instance->StarPicture() : nullptr;
    // A full set of three is drawn larger than one or two stars, and the mode's own star picture
    // needs smaller scales than the prefab's.
    float size = picture ? (nbr < 3 ? 0.75f : 1) : nbr < 3 ? 1.3f : 1.7f;
    for (int i = 0; i < nbr; ++i) {
        auto* star = Copy(m_StarPrefab, m_StarRoot.get());
        if (picture) if (auto* renderer = star->Below<SpriteRenderer>(true)) renderer->picture = picture;
        star->SetLocalScale({size, size, size});
        stars.emplace_back(star);
    }
    PlaceStars(root, stars);
    return stars;
}
void BT_ListPuzzle::PlaceStars(const SceneObject& root, const std::vector<Ref<SceneObject>>& stars) const
{
    auto* collider = root.Get<BoxCollider>();
    if (!collider || stars.empty()) return;
    auto size = collider->WorldBounds().Size();
    // Spread evenly along the top edge: with a width of 4, three stars sit at -1, 0 and 1, and a
    // single one at 0. Each further star is 0.1 lower in z, so overlapping stars don't share a
    // depth.
    for (size_t i = 0; i < stars.size(); ++i)
        if (stars[i]) stars[i]->SetPosition(root.Position() + Vector3{size.x / float(stars.size() + 1) * float(i + 1) - size.x / 2, size.y / 2, -(float(i) * 0.1f + 1)});
}
void BT_ListPuzzle::UpdateStarPos() { for (int slot = 0; slot < LEVELS_PER_PAGE; ++slot) if (auto* button = Button(slot)) PlaceStars(button->object(), m_AStar[size_t(slot)]); }

void BT_ListPuzzle::RefreshLink()
{
    auto show = [&](std::vector<Ref<SpriteRenderer>>& links, int number, int slot, bool line) {
        auto link = number < int(links.size()) ? links[size_t(number)] : nullptr;
        if (!link) return;
        // One level stands for its whole row or column: column i is asked through slot i, row i
        // through slot 3 * i, so the last row starts at slot 6.
        auto first = GetFinaleName(slot);
        link->SetOn(!first.empty() && IsCompete(first, line, !line, false));
        if (m_ParseCat) link->colour = m_ParseCat->GetCurrentColor();
        // Comes after the colour, which would otherwise overwrite the alpha.
        SetSpriteAlpha(*link, 0.5f);
    };
    for (int i = 0; i < 3; ++i) {
        show(m_PZLLinkV, i, i, false);
        show(m_PZLLinkH, i, 3 * i, true);
    }
}

void BT_ListPuzzle::ComputeActVirginPuzzle()
{
    // Earlier pulses are ended first, so that a button isn't scaled by two at once.
    m_ActMgr2.ToTheEnd();
    for (int slot = 0; slot < LEVELS_PER_PAGE; ++slot) {
        auto entry = Entry(m_CurrentCategorie, slot);
        auto s = entry ? GetStatus(entry->m_Filename) : nullptr;
        // A level that still costs coins doesn't pulse; it starts once the price is 0 and this is
        // computed again.
        if (s && s->m_State == Virgin && !s->m_IsWIP && s->m_CurrentPrice == 0 && Button(slot)) m_ActMgr2.Add(ComputeActVirginPuzzle_LL(Button(slot)->object()));
    }
}
Action BT_ListPuzzle::ComputeActVirginPuzzle_LL(SceneObject& button)
{
    auto pulse = std::make_shared<ActionSerie>();
    pulse->m_IsLooping = true;
    for (auto [from, to] : {std::pair(1.0f, 0.75f), std::pair(0.75f, 1.0f)})
        pulse->AddAction(Tween(SineEaseOut, from, to, 0.4f, [b = Ref<SceneObject>(&button)](float s) { if (b) b->SetLocalScale(Vector3{1, 1, 1} * s); }));
    return pulse;
}
}
