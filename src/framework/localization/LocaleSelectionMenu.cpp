/*
 * Runs the language picker: buttons made from a prefab, the menu that holds them, and the
 * controller that joins both to the LocaleManager. A click travels from a button's
 * onLocaleSelected to the menu's Pick, on to the controller's OnLocaleChoice and into the manager,
 * which answers through OnLocaleSet and so refreshes the launcher. The menu keeps no list of its
 * own: the children of its container are the record. Labels, flags and titles are stored first and
 * shown once the widgets are there.
 */
#include "framework/localization/LocaleSelectionMenu.h"
#include "engine/content/Types.h"

namespace Nimbal::Glocalization {
using nimbal::ViewSystem::View;

void LocaleSelectionMenuButton::SetFlag(std::shared_ptr<Picture> to)
{
    flag = std::move(to);
    if (image) image->picture = flag;
}
void LocaleSelectionMenuButton::SetLabel(std::string to)
{
    label = std::move(to);
    if (text) text->text = label;
}
void LocaleSelectionMenuButton::Start()
{
    View::Start();
    if (!button || !image || !text) throw Failure("button field is not defined");
    // The name is read at click time, not now: a launcher changed from nb-NO to en-GB reports
    // en-GB.
    button->Clicked.Add(this, [this] { onLocaleSelected(cultureName); });
    text->text = label;
    image->picture = flag;
}

// ---- the menu --------------------------------------------------------------------------------------
void LocaleSelectionMenu::SetTitle(std::string to)
{
    title = std::move(to);
    if (titleText) titleText->text = title;
}
void LocaleSelectionMenu::Start()
{
    View::Start();
    if (!localeSelectionButtonPrefab) throw Failure("Missing localeSelectionButtonPrefab mantadatory field");
    if (!titleText) throw Failure("Missing titleText mantadatory field");
    if (!container) throw Failure("Missing container mantadatory field");
    if (!closeButton) throw Failure("Missing close button mantadatory field");
    closeButton->Clicked.Add(this, [this] { SetVisible(false); });
}
std::vector<LocaleSelectionMenuButton*> LocaleSelectionMenu::LocaleSelectionMenuButtons() const
{
    std::vector<LocaleSelectionMenuButton*> all;
    // Children without the button component are passed over, and a missing container gives an
    // empty list, which lets Created clear the menu before Start has checked the fields.
    if (container) for (auto* child : container->Children()) if (auto* b = child->Get<LocaleSelectionMenuButton>()) all.push_back(b);
    return all;
}
LocaleSelectionMenuButton* LocaleSelectionMenu::Find(const std::string& cultureName) const
{
    for (auto* b : LocaleSelectionMenuButtons()) if (b->CultureName() == cultureName) return b;
    return nullptr;
}
void LocaleSelectionMenu::AddLocaleSelectionButton(const std::string& cultureName, const std::string& label, std::shared_ptr<Picture> flag)
{
    // Checked before the copy is made, so a refused duplicate leaves no stray button behind.
    if (Find(cultureName)) throw Failure("The menu already contains a button for culture " + cultureName);
    auto* button = Copy(localeSelectionButtonPrefab, container.get())->Get<LocaleSelectionMenuButton>();
    button->SetCultureName(cultureName);
    button->SetLabel(label);
    button->SetFlag(std::move(flag));
    button->onLocaleSelected.Add(this, [this](const std::string& name) { Pick(name); });
}
// Destroyed objects stay until the frame ends: they leave the menu at once
void LocaleSelectionMenu::Drop(LocaleSelectionMenuButton& button)
{
    auto& o = button.object();
    o.SetActive(false);
    // Leaving the parent takes the button out of Find's sight, so the same culture can be added
    // again within the frame.
    o.SetParent(nullptr);
    Destroy(&o);
}
void LocaleSelectionMenu::RemoveLocaleSelectionButton(const std::string& cultureName)
{
    auto* button = Find(cultureName);
    if (!button) throw Failure("The menu does not contain a button for culture " + cultureName);
    Drop(*button);
}
// Walks a separate vector of pointers, so taking children out of the container does not upset the
// loop.
void LocaleSelectionMenu::ClearLocaleSelectionButtons() { for (auto* b : LocaleSelectionMenuButtons()) Drop(*b); }
void LocaleSelectionMenu::Pick(const std::string& cultureName)
{
    onLocaleSelected(cultureName);
    if (closeOnLocaleSelection) SetVisible(false);
}

// ---- between menu and locales ------------------------------------------------------------------------
void LocaleSelectionMenuControllerBase::Created()
{
    localeManager = Services().TryGet<LocaleManager>();
    if (localeManager) return;
    Log::Error("there are no languages to choose from", this);
    // Enabled, Disabled and SetLocaleChoiceMenu use the manager unchecked, hence the switch-off
    // when there is none.
    SetOn(false);
}
void LocaleSelectionMenuControllerBase::Start()
{
    // Calls the virtual getter; inside this class that name hides the menu class. The menu is
    // required, the launcher optional.
    if (!LocaleSelectionMenu()) throw Failure("Missing language choice menu field");
    SetLocaleChoiceMenu(LocaleSelectionMenu());
    if (auto* launcher = LocaleSelectionMenuLauncher()) SetLocaleChoiceMenuLauncher(launcher);
}
void LocaleSelectionMenuControllerBase::SetLocaleChoiceMenu(ILocaleSelectionMenu* menu)
{
    if (!menu) throw Failure("localeChoiceMenu");
    localeSelectionMenu = menu;
    choice = menu->onLocaleSelected.Add(this, [this](const std::string& name) { OnLocaleChoice(name); });
    // AddLocaleSelectionButton throws on a culture it already has, so those are skipped: two
    // locale objects both named nb-NO end up with one button.
    for (auto& l : localeManager->AvailableLocales())
        if (!menu->ContainsLocaleSelectionButton(l->cultureName)) menu->AddLocaleSelectionButton(l->cultureName, l->DisplayName(), l->flagMedium);
}
void LocaleSelectionMenuControllerBase::SetLocaleChoiceMenuLauncher(ILocaleSelectionMenuButton* button)
{
    if (!button) throw Failure("localeChoiceMenuButton");
    localeSelectionMenuLauncher = button;
    click = button->onLocaleSelected.Add(this, [this](const std::string& name) { OnLocaleChoiceMenuButtonClick(name); });
    // Needs a localeUI, or ShowOnLauncher throws. It arrives when Enabled registers this handler,
    // as the manager reports the current pair at once.
    ShowOnLauncher(localeUI);
}
void LocaleSelectionMenuControllerBase::ShowOnLauncher(const GlocaleHold& l)
{
    if (!l) throw Failure("Locale parameter is invalid");
    localeSelectionMenuLauncher->SetCultureName(l->cultureName);
    localeSelectionMenuLauncher->SetFlag(l->flagMedium);
    localeSelectionMenuLauncher->SetLabel(l->DisplayName());
}
void LocaleSelectionMenuControllerBase::OnLocaleSet(GlocaleHold l, GlocaleHold ui)
{
    locale = std::move(l);
    localeUI = std::move(ui);
    if (localeSelectionMenuLauncher) ShowOnLauncher(localeUI);
}
void LocaleSelectionMenuControllerBase::OnLocaleChoiceMenuButtonClick(const std::string&)
{
    auto& view = localeSelectionMenu->AsView();
    // The launcher's culture name is ignored: its click opens a hidden menu and hides an open one.
    view.SetVisible(!view.Visible());
}
DESCRIBE(LocaleSelectionMenuButton, View) { FIELDS(cultureName, label, flag, button, image, text) }
DESCRIBE(LocaleSelectionMenu, View) { FIELDS(title, closeOnLocaleSelection, localeSelectionButtonPrefab, titleText, container, closeButton) }
DESCRIBE(LocaleSelectionMenuController, Component) { FIELDS(myLocaleChoiceMenuLauncher, myLocaleChoiceMenu) }
}
