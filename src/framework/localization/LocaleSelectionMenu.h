/*
 * Splits the picker into interfaces for menu, button and controller, with view classes behind the
 * first two, so the controller base can work with other implementations. One button class serves
 * both as menu entry and as launcher; what a click means depends on who listens. The controller is
 * a locale handler while enabled: choices go out through LocaleManager::SetLocaleUI and the result
 * comes back through OnLocaleSet. The concrete controller adds just the references to menu and
 * launcher.
 */
#pragma once
#include "engine/widgets/Widget.h"
#include "framework/localization/Locales.h"
#include "framework/views/View.h"

// Where the language is chosen: a button that shows the one in use opens a menu with all of them
namespace Nimbal::Glocalization {
using LocaleEvent = Event<const std::string&>;             // told a culture name

struct ILocaleSelectionMenu {
    virtual ~ILocaleSelectionMenu() = default;
    LocaleEvent onLocaleSelected;
    virtual const std::string& Title() const = 0;
    virtual void SetTitle(std::string title) = 0;
    virtual void AddLocaleSelectionButton(const std::string& cultureName, const std::string& label, std::shared_ptr<Picture> flag) = 0;
    virtual bool ContainsLocaleSelectionButton(const std::string& cultureName) const = 0;
    virtual void RemoveLocaleSelectionButton(const std::string& cultureName) = 0;
    virtual void ClearLocaleSelectionButtons() = 0;
    // Showing and hiding are not part of this interface; the controller reaches them through the
    // view.
    virtual nimbal::ViewSystem::IView& AsView() = 0;
};
// In the menu the event means that this language was picked, on the launcher that the menu should
// open or close.
struct ILocaleSelectionMenuButton {
    virtual ~ILocaleSelectionMenuButton() = default;
    LocaleEvent onLocaleSelected;
    virtual const std::string& CultureName() const = 0;
    virtual void SetCultureName(std::string name) = 0;
    virtual const std::shared_ptr<Picture>& Flag() const = 0;
    virtual void SetFlag(std::shared_ptr<Picture> flag) = 0;
    virtual const std::string& Label() const = 0;
    virtual void SetLabel(std::string label) = 0;
};
struct ILocaleSelectionMenuController {
    virtual ~ILocaleSelectionMenuController() = default;
    virtual void SetLocaleChoiceMenu(ILocaleSelectionMenu* menu) = 0;
    virtual void SetLocaleChoiceMenuLauncher(ILocaleSelectionMenuButton* button) = 0;
};

class LocaleSelectionMenuButton : public nimbal::ViewSystem::View, public ILocaleSelectionMenuButton {
    DESCRIBED(LocaleSelectionMenuButton)
public:
    const std::string& CultureName() const override { return cultureName; }
    void SetCultureName(std::string name) override { cultureName = std::move(name); }
    const std::shared_ptr<Picture>& Flag() const override { return flag; }
    void SetFlag(std::shared_ptr<Picture> to) override;
    const std::string& Label() const override { return label; }
    void SetLabel(std::string to) override;
    SceneObject& Transform() const { return object(); }
    void Start() override;
private:
    // cultureName is the key by which the menu finds a button, label the text on screen; neither
    // is checked against the other.
    std::string cultureName, label;
    std::shared_ptr<Picture> flag;
    Ref<Button> button;
    Ref<ImageWidget> image;
    Ref<TextWidget> text;
};

class LocaleSelectionMenu : public nimbal::ViewSystem::View, public ILocaleSelectionMenu {
    DESCRIBED(LocaleSelectionMenu)
public:
    const std::string& Title() const override { return title; }
    void SetTitle(std::string to) override;
    bool CloseOnLocaleSelection() const { return closeOnLocaleSelection; }
    void SetCloseOnLocaleSelection(bool on) { closeOnLocaleSelection = on; }
    std::vector<LocaleSelectionMenuButton*> LocaleSelectionMenuButtons() const;
    void AddLocaleSelectionButton(const std::string& cultureName, const std::string& label, std::shared_ptr<Picture> flag) override;
    bool ContainsLocaleSelectionButton(const std::string& cultureName) const override { return Find(cultureName); }
    void RemoveLocaleSelectionButton(const std::string& cultureName) override;
    void ClearLocaleSelectionButtons() override;
    nimbal::ViewSystem::IView& AsView() override { return *this; }
    // Drops buttons already placed in the container, such as samples from the layout, before the
    // controller adds the real ones in its Start.
    void Created() override { ClearLocaleSelectionButtons(); }
    void Start() override;
private:
    LocaleSelectionMenuButton* Find(const std::string& cultureName) const;
    static void Drop(LocaleSelectionMenuButton& button);
    void Pick(const std::string& cultureName);
    std::string title;
    bool closeOnLocaleSelection = true;
    std::shared_ptr<Template> localeSelectionButtonPrefab;
    Ref<TextWidget> titleText;
    Ref<SceneObject> container;
    Ref<Button> closeButton;
};

class LocaleSelectionMenuControllerBase : public Component, public ILocaleHandler, public ILocaleSelectionMenuController {
public:
    // Start throws if this gives null, while a null launcher is accepted.
    virtual ILocaleSelectionMenu* LocaleSelectionMenu() const = 0;
    virtual ILocaleSelectionMenuButton* LocaleSelectionMenuLauncher() const = 0;
    void SetLocaleChoiceMenu(ILocaleSelectionMenu* menu) override;
    void SetLocaleChoiceMenuLauncher(ILocaleSelectionMenuButton* button) override;
    void OnLocaleSet(GlocaleHold locale, GlocaleHold localeUI) override;
    // Changes the interface locale and leaves the content locale alone; override it to switch
    // both.
    virtual void OnLocaleChoice(const std::string& cultureName) { localeManager->SetLocaleUI(cultureName); }
    virtual void OnLocaleChoiceMenuButtonClick(const std::string& cultureName);
    void Created() override;
    // Registering calls OnLocaleSet before it returns, so the locales below are filled from here
    // on.
    void Enabled() override { localeManager->RegisterLocaleHandler(*this); }
    // The manager keeps a plain pointer to this component, so it must be taken off the list before
    // the component goes. Unregistering twice throws.
    void Disabled() override { localeManager->UnregisterLocaleHandler(*this); }
    void Start() override;
private:
    void ShowOnLauncher(const GlocaleHold& locale);
    std::shared_ptr<LocaleManager> localeManager;
    GlocaleHold locale, localeUI;
    Ref<ILocaleSelectionMenu> localeSelectionMenu;
    Ref<ILocaleSelectionMenuButton> localeSelectionMenuLauncher;
    Slot choice, click;
};
class LocaleSelectionMenuController : public LocaleSelectionMenuControllerBase {
    DESCRIBED(LocaleSelectionMenuController)
public:
    ILocaleSelectionMenu* LocaleSelectionMenu() const override { return myLocaleChoiceMenu.get(); }
    ILocaleSelectionMenuButton* LocaleSelectionMenuLauncher() const override { return myLocaleChoiceMenuLauncher.get(); }
private:
    Ref<LocaleSelectionMenuButton> myLocaleChoiceMenuLauncher;
    // Qualified because the plain name means the inherited getter here, not the class.
    Ref<Glocalization::LocaleSelectionMenu> myLocaleChoiceMenu;
};
}
