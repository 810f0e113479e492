/*
 * Checks that texts, pictures of text in menus and sounds follow the language in use, from reading
 * the text files up to widgets on a loaded scene. Installers bind the services into a container,
 * LocaleManager switches the UI locale, and registered fields then get their values by key, from
 * the locale or from its base. Smaller tests build managers and locales by hand to try single
 * rules such as priorities, circles and double keys. Log messages are shared state: Take hands
 * over what has gathered and empties it, so a count covers only what was logged since the last
 * Take of that type.
 */
#include "engine/widgets/Widget.h"
#include "engine/objects/Scenes.h"
#include "framework/localization/GlocalizationUtils.h"
#include "framework/localization/LocaleSelectionMenu.h"
#include "support/EngineTest.h"
#include "support/SourceFolder.h"
#include <set>
#include <gmock/gmock.h>

using namespace Nimbal::Glocalization;
using testing::ElementsAre;

// Gives the tests two ways in: Make for bare locales that need no assets, Install for a container
// with the whole localization running on chosen settings.
class LocalizationTest : public EngineTest {
protected:
    GlocaleHold Make(std::string name, GlocaleHold base = nullptr)
    {
        auto l = std::make_shared<Glocale>();
        // The assignment runs from right to left, so name takes the string first and cultureName
        // is a copy of it. Tests can look such a locale up by the short name, as in
        // SetLocaleUI("fr").
        l->cultureName = l->name = std::move(name);
        l->baseLocale = std::move(base);
        return l;
    }
    std::shared_ptr<Container> Install(std::shared_ptr<LocaleSettings> settings)
    {
        auto c = std::make_shared<Container>("Test");
        // Both installers put in their bindings before Initialize, so the container starts with
        // the general services and the text plugin together.
        GlocalizationInstaller(std::move(settings)).InstallBindings(*c);
        Plugin::LocalizationTextInstaller().InstallBindings(*c);
        c->Initialize();
        return c;
    }
};

TEST_F(LocalizationTest, ScreensFollowTheLanguageAndOneMissingKeySparesTheRest)
{
    auto services = Install(Content::Load<LocaleSettings>("Localization/Settings"));
    auto locales = services->Get<LocaleManager>();
    CopyPlace place;
    // The copy gets this test's container through its place, so the Localizer added below follows
    // the same LocaleManager that the test switches.
    place.services = services;
    auto* words = Copy(new SceneObject("Words"), place);
    auto* localizer = words->Add<Localizer>();
    auto *first = words->Add<TextWidget>(), *missing = words->Add<TextWidget>(), *last = words->Add<TextWidget>();
    localizer->AddField(*first, "text", "languages.hello");
    // The bad key stands between two good ones on purpose: if its failure broke off the update,
    // the last widget would keep its old text.
    localizer->AddField(*missing, "text", "no such key");
    localizer->AddField(*last, "text", "languages.sum");
    // Set before the first switch, so the checks below show that a failed lookup leaves the old
    // text alone instead of clearing it.
    missing->text = "as it was";
    struct Case { const char *culture, *hello, *sum; } cases[] = {
        {"fr-FR", "Bonjour\u00a0! Je suis un Mozzle.", "Deux et trois font cinq."},
        {"nn-NO", "Hei! Eg er ein Mozzle.", "To og tre er fem."},        // the sum stands in its base only
        {"en-US", "Hello! I am a Mozzle.", "Two and three make five."}};
    for (auto& c : cases) {
        locales->SetLocaleUI(c.culture);
        EXPECT_EQ(first->text, c.hello);
        EXPECT_EQ(last->text, c.sum);
        EXPECT_EQ(missing->text, "as it was");
        // One error for each switch, from the missing key. Taking it here empties the log, so the
        // next round counts from zero again.
        EXPECT_EQ(Take(LogType::Error).size(), 1u);
    }
    DestroyNow(first);                                     // whoever is gone spares the rest too
    locales->SetLocaleUI("fi-FI");
    EXPECT_EQ(last->text, "Kaksi ja kolme on viisi.");
    // Two now: the missing key as before, and the field whose widget was destroyed.
    EXPECT_EQ(Take(LogType::Error).size(), 2u);
    locales->SetLocaleUI("en-US");
    Take(LogType::Error);
    auto manager = services->Get<LocalizationManager>();
    // With en-US in use its base is loaded as well, while fr-FR, used in the loop above, has been
    // let go again.
    EXPECT_TRUE(manager->IsLocaleLoaded(locales->GetLocale("en-US")->baseLocale));
    EXPECT_FALSE(manager->IsLocaleLoaded(locales->GetLocale("fr-FR")));
    // A culture that the settings don't have must fail before anything changes, which the next
    // line checks.
    EXPECT_THROW(locales->SetLocaleUI("de-DE"), Failure);
    EXPECT_EQ(locales->CurrentLocaleUI()->cultureName, "en-US");
}

TEST_F(LocalizationTest, EveryLanguageHasAllTexts)
{
    auto services = std::make_shared<Container>("Test");
    Content::Load<GlocalizationScriptableInstaller>("Localization/Installer")->Install(*services);
    services->Initialize();
    auto locales = services->Get<LocaleManager>();
    auto texts = services->Get<LocalizationManager>();
    // The base of en-US holds the English texts, so its keys are the list that the other languages
    // are measured by.
    auto keys = texts->GetKeys(locales->GetLocale("en-US")->baseLocale);
    EXPECT_FALSE(keys.empty());
    for (auto& l : locales->AvailableLocales()) {
        locales->SetLocaleUI(l);
        for (auto& key : keys) EXPECT_FALSE(texts->Get<std::string>(key).empty()) << l->cultureName << " " << key;
        // Catches a language that falls back to English, which the check for empty texts would let
        // through. It depends on keys[0] being the key of that English text, so a change in the
        // order of keys or in the wording needs a change here.
        if (l->cultureName != "en-US") { EXPECT_NE(texts->Get<std::string>(keys[0]), "Choose a language") << l->cultureName; }
    }
    EXPECT_THAT(Take(LogType::Log), ElementsAre());        // no key twice, no line without its text
    EXPECT_THAT(Take(LogType::Error), ElementsAre());
}

// Of the accounts
static std::set<std::string> KeysIn(const std::string& path)
{
    // A set drops order and repeats, so two files are equal here when they have the same keys,
    // wherever the lines stand.
    std::set<std::string> keys;
    for (auto& entry : Plugin::LocalizationTextBundleDotPropertiesParser().Parse(path)->All()) keys.insert(entry->Key());
    return keys;
}
TEST_F(LocalizationTest, EachFileOfTextsHasAllKeys)
{
    // The English file of the same folder is the measure. Equality works both ways: a key too few
    // fails, and so does a key that English lacks.
    for (std::string folder : {"Localization/Texts", "Localization/Tables/TamboroFamily"})
        for (auto& path : Content::PathsIn(folder)) if (!path.ends_with("nn-NO")) { EXPECT_EQ(KeysIn(path), KeysIn(folder + "/en")) << path; }      // that one takes what it lacks from nb
}
TEST_F(LocalizationTest, EachKeyOnAScreenHasItsText)
{
    auto known = KeysIn("Localization/Texts/en");
    // A screen may take its key from either table, so the two sets are joined before the search.
    known.merge(KeysIn("Localization/Tables/TamboroFamily/en"));
    for (auto& file : std::filesystem::recursive_directory_iterator(SourceFolder() / "assets")) {
        if (file.path().extension() != ".json") continue;
        auto text = Files::ReadText(file.path());
        // The assets are searched as plain text, not parsed. The match needs exactly one space
        // after the colon, so a file written without it would have its keys passed over.
        const std::string key = "\"key\": \"";
        for (size_t at = text.find(key); at != text.npos; at = text.find(key, at)) {
            // Moves past the match to the first letter of the key. From "key": "languages.hello"
            // the next line then cuts languages.hello, up to the closing quote. The following
            // search starts here too, so no match is found twice.
            at += key.size();
            EXPECT_TRUE(known.contains(text.substr(at, text.find('"', at) - at))) << text.substr(at, 40) << " in " << file.path();
        }
    }
}

// An object with texts of its own and others inside
struct Word : ILocalizable {
    std::string text;
    // The first string must be the name given in DESCRIBE below, since the member is found by that
    // name; the second is the key of its text.
    LocalizedField field{"text", "languages.hello"};
    // The pointers lead into the object itself, so they hold only as long as it lives and stays
    // where it is.
    std::vector<LocalizedField*> LocalizedFields() override { return {&field}; }
};
struct Page : ILocalizable {
    // The empty place in the middle checks that a null element is passed over and the one after it
    // still gets its text.
    std::vector<std::shared_ptr<Word>> words{std::make_shared<Word>(), nullptr, std::make_shared<Word>()};
    std::shared_ptr<Word> title = std::make_shared<Word>();
    // These fields have no key of their own: they only lead on to the objects inside, whose fields
    // bring theirs.
    LocalizedField wordsField{"words"}, titleField{"title"};
    std::vector<LocalizedField*> LocalizedFields() override { return {&wordsField, &titleField}; }
};
DESCRIBE(Word, ILocalizable) { FIELDS(text) }
DESCRIBE(Page, ILocalizable) { FIELDS(words, title) }

TEST_F(LocalizationTest, ObjectsInsideObjectsFollowToo)
{
    auto services = Install(Content::Load<LocaleSettings>("Localization/Settings"));
    auto manager = services->Get<LocalizerManager>();
    Page page;
    // Registering fills in the texts at once, in the language in use; the check below comes before
    // any switch.
    manager->Register(page);
    // Reads the texts anew at each call and leaves out words[1], which is null.
    auto all = [&] { return std::vector{page.words[0]->text, page.words[2]->text, page.title->text}; };
    EXPECT_THAT(all(), testing::Each("Hello! I am a Mozzle."));
    services->Get<LocaleManager>()->SetLocaleUI("fi-FI");
    EXPECT_THAT(all(), testing::Each("Hei! Olen Mozzle."));
    // Both properties are worked out from the type of the member: a vector counts as enumerable,
    // and an object with fields of its own as Custom.
    EXPECT_TRUE(page.wordsField.IsEnumerable);
    EXPECT_EQ(page.titleField.LocalizableMode, LocalizableType::Custom);
    // The manager was given the page by reference, so the page is taken out before it goes out of
    // scope.
    manager->Unregister(page);

    // Page has no member of this name, so the field can't be tied to it, and a field that isn't
    // tied can't be set.
    LocalizedField wrong("nothing");
    EXPECT_THROW(wrong.InitializeHierarchy(page), Failure);
    EXPECT_THROW(wrong.SetValue("x"), Failure);
}

TEST_F(LocalizationTest, ASoundThatPlaysGoesOnInTheNewLanguage)
{
    auto services = std::make_shared<Container>("Test");
    Content::Load<GlocalizationScriptableInstaller>("Localization/Installer")->Install(*services);
    services->Initialize();
    auto locales = services->Get<LocaleManager>();
    // Both clips go in under the one key "voice", each for its own locale, so a switch of language
    // changes the clip.
    for (auto [culture, clip] : {std::pair{"en-US", "Test/Beep"}, std::pair{"fr-FR", "Test/Tone"}}) {
        Plugin::LocalizationAudioClipBundle bundle;
        bundle.localizations = {std::make_shared<Plugin::LocalizationAudioClip>("voice", Content::Load<Clip>(clip))};
        services->Get<LocalizationManager>()->GetLocalizationManager<Plugin::ClipHold>()->Add(bundle, locales->GetLocale(culture));
    }
    CopyPlace place;
    place.services = services;
    // One round with the sound playing and one with it silent: the new clip must neither stop the
    // first nor start the second.
    for (bool plays : {true, false}) {
        // The round before ended in French. Without going back, the switch below would set the
        // locale already in use, and that tells no handlers.
        locales->SetLocaleUI("en-US");
        auto* o = Copy(new SceneObject("Voice"), place);
        auto* source = o->Add<SoundSource>();
        o->Add<AudioSourceClipLocalizer>();
        o->Add<Localizer>()->AddField(*source, "clip", "voice");
        source->clip = Content::Load<Clip>("Test/Beep");
        if (plays) source->Play();
        locales->SetLocaleUI("fr-FR");
        EXPECT_EQ(source->clip->name, "Tone");
        EXPECT_EQ(source->IsPlaying(), plays);
        DestroyNow(o);
    }
}

TEST_F(LocalizationTest, TheMenuOffersEachLanguageOnce)
{
    LoadScene("Languages");
    Engine::Step(5);
    auto* menu = FindFirst<LocaleSelectionMenu>();
    auto* controller = FindFirst<LocaleSelectionMenuController>();
    auto labels = [&] { std::vector<std::string> all; for (auto* b : menu->LocaleSelectionMenuButtons()) all.push_back(b->Label()); return all; };
    EXPECT_THAT(labels(), ElementsAre("English", "Fran\u00e7ais", "Norsk bokm\u00e5l", "Norsk nynorsk", "Suomi"));     // the file's sample is gone
    // Giving the controller the menu it already has must not add the buttons a second time.
    controller->SetLocaleChoiceMenu(menu);
    EXPECT_EQ(labels().size(), 5u);
    // French has its button already, so a second one for the same culture is refused.
    EXPECT_THROW(menu->AddLocaleSelectionButton("fr-FR", "", nullptr), Failure);
    menu->RemoveLocaleSelectionButton("fi-FI");
    EXPECT_THROW(menu->RemoveLocaleSelectionButton("fi-FI"), Failure);

    // The steps after the click give the menu time to open or close before it is looked at.
    auto click = [](SceneObject& o) { o.Get<Button>()->Click(); Engine::Step(20); };
    auto& launcher = *Find("Language");
    EXPECT_FALSE(menu->Visible());
    click(launcher);
    EXPECT_TRUE(menu->Visible());
    menu->SetCloseOnLocaleSelection(false);
    // Without Suomi four buttons are left, so index 2 is Norsk bokmål and index 1, used below, is
    // Français.
    click(menu->LocaleSelectionMenuButtons()[2]->object());
    EXPECT_TRUE(menu->Visible());
    menu->SetCloseOnLocaleSelection(true);
    click(menu->LocaleSelectionMenuButtons()[1]->object());
    EXPECT_FALSE(menu->Visible());
    EXPECT_EQ(controller->LocaleSelectionMenuLauncher()->Label(), "Fran\u00e7ais");

    auto* other = Copy(Content::Load<Template>("Prefab/Menu/LanguageButton"), launcher.Parent())->Get<LocaleSelectionMenuButton>();
    controller->SetLocaleChoiceMenuLauncher(other);
    Engine::Step();
    // The menu is closed at this point, so if it stays hidden the old launcher has been let go,
    // and only the new one opens it.
    click(launcher);
    EXPECT_FALSE(menu->Visible());
    click(other->object());
    EXPECT_TRUE(menu->Visible());
}

TEST_F(LocalizationTest, ModulesBecomeBundlesOnce)
{
    LocalizationBundleEntry entry;
    // The resource path is what follows the Resources folder, without its endings: menu.txt.txt
    // becomes menu. A path without that folder, such as Test/Plain.txt, is kept whole and loses
    // only its ending.
    struct { const char *path, *resource; } cases[] = {{"Assets/Texts/Resources/Texts/en/menu.txt", "Texts/en/menu"}, {"Assets/Resources/Fr/menu.txt.txt", "Fr/menu"}, {"Test/Plain.txt", "Test/Plain"}};
    for (auto& c : cases) {
        entry.localizationBundlePath = c.path;
        EXPECT_EQ(entry.LocalizationBundleResourcePath(), c.resource);
    }
    entry.localizationBundlePath = "Test/Plain";
    // A path without an ending is refused.
    EXPECT_THROW(entry.LocalizationBundleResourcePath(), Failure);

    // A provider that makes its modules anew at each call
    struct Provider : ILocalizationModuleProvider {
        LocalizationBundleEntry entry;
        std::vector<std::shared_ptr<LocalizationModule>> GetLocalizationModules(const GlocaleHold&) override
        {
            // A new module each time means that the manager can't know a bundle again by the
            // module's address.
            auto module = std::make_shared<LocalizationModule>();
            module->localizationBundleEntries = {entry};
            return {module};
        }
    };
    auto provider = std::make_shared<Provider>();
    provider->entry.localizationBundleMode = LocalizationBundleMode::External;
    provider->entry.localizationTypeName = "text";
    LocalizationModuleManager manager({provider}, {std::make_shared<Plugin::LocalizationTextBundleDotPropertiesParser>()});
    auto locale = Make("en");
    // Plain comes back after Exported, so a bundle kept from before must be found by what its
    // entry says; otherwise the wrong name would turn up.
    for (auto* name : {"Plain", "Exported", "Plain"}) {
        provider->entry.localizationBundlePath = std::string("Test/") + name + ".txt";
        EXPECT_EQ(manager.LoadLocalizationModules(locale).at(0)->Name(), name);
    }
    // The manager was given a parser for texts only, so an external bundle of pictures can't be
    // read.
    provider->entry.localizationTypeName = "Picture";
    EXPECT_THROW(manager.LoadLocalizationModules(locale), Failure);
    EXPECT_THROW(manager.RegisterModuleProvider(provider), Failure);

    auto own = std::make_shared<LocalizationModule>();
    own->localizationBundleEntries.resize(1);
    own->localizationBundleEntries[0] = provider->entry;
    // The copied entry still says Picture from the check above and would fail again.
    own->localizationBundleEntries[0].localizationTypeName = "text";
    locale->localizationModules = {own};
    // The provider goes first, because its own entry still asks for a Picture and would make both
    // loads throw.
    manager.UnregisterModuleProvider(provider);
    EXPECT_EQ(manager.LoadLocalizationModules(locale), manager.LoadLocalizationModules(locale));
}

TEST_F(LocalizationTest, HandlersAreToldByPriority)
{
    // Static because a local struct can't use an ordinary local variable of the function around
    // it.
    static std::string told;
    struct Handler : ILocaleHandler, IPrioritizable {
        char name;
        int priority;
        Handler(char name, int priority) : name(name), priority(priority) {}
        int Priority() const override { return priority; }
        void OnLocaleSet(GlocaleHold, GlocaleHold ui) override { told += name + ui->cultureName + " "; }
    } a('a', 0), b('b', -10), c('c', 5), d('d', 0);
    auto settings = std::make_shared<LocaleSettings>();
    settings->locales = {Make("en"), Make("fr")};
    // The settings have locales but no default yet, and a manager can't start without one.
    EXPECT_THROW(LocaleManager(settings, {}), Failure);
    settings->defaultLocale = settings->defaultLocaleUI = settings->locales[0];
    LocaleManager manager(settings, {});
    for (auto* h : {&a, &b, &c, &d}) manager.RegisterLocaleHandler(*h);
    EXPECT_THROW(manager.RegisterLocaleHandler(a), Failure);
    // Drops whatever the handlers heard while they were registered, so only the two calls below
    // count.
    told.clear();
    manager.SetLocaleUI("fr");
    manager.SetLocaleUI("fr");
    // The higher number hears first: c with 5, then a and d with 0 in the order they were
    // registered, then b with -10. Each is told once, since the second call changes nothing.
    EXPECT_EQ(told, "cfr afr dfr bfr ");
    // This is fr, the UI locale in use, and it can't be taken away.
    EXPECT_THROW(manager.UnregisterLocale(settings->locales[1]), Failure);
}

TEST_F(LocalizationTest, ACircleOfBasesEnds)
{
    auto a = Make("a"), b = Make("b", a);
    // Now a rests on b and b on a, so any walk along the bases must notice where it has been.
    a->baseLocale = b;
    EXPECT_TRUE(GlocalizationUtils::HasCircularDependencies(a, b));
    auto settings = std::make_shared<LocaleSettings>();
    settings->locales = {a, b};
    settings->defaultLocale = settings->defaultLocaleUI = a;
    settings->localeManagementPolicy = LocaleManagementPolicy::AutoCascade;
    auto manager = Install(settings)->Get<LocalizationManager>();
    EXPECT_TRUE(manager->IsLocaleLoaded(a) && manager->IsLocaleLoaded(b));
    // A key found nowhere sends the search through all the bases, so this line would never return
    // if the circle weren't noticed.
    EXPECT_FALSE(manager->ContainsKey("x", a));
    // The two locales hold each other by shared pointers; cutting one link lets both be freed.
    a->baseLocale = nullptr;
}

TEST_F(LocalizationTest, ASceneFindsItsTextsWhereverTheInstallerStands)
{
    auto hello = [] { return Find("Hello")->Get<TextWidget>()->text; };
    LoadScene("LateInstaller");
    Engine::Step(3);
    auto text = hello();
    EXPECT_FALSE(text.empty());
    Take(LogType::Warning);                                // of a first start
    // The app's localization serves a scene that brings its own
    SceneRequest request;
    // Stands in for a running app: its container becomes the parent of the scenes loaded below.
    request.parents = {std::make_shared<Container>("App", std::vector{Scenes::AppServices()})};
    Content::Load<GlocalizationScriptableInstaller>("Localization/Installer")->Install(*request.parents[0]);
    request.parents[0]->Initialize();
    for (auto scene : {"LateInstaller", "Languages"}) {
        LoadScene(scene, LoadMode::Single, request);
        Engine::Step(3);
        ASSERT_TRUE(Scenes::IsLoaded(scene));
        EXPECT_EQ(hello(), text);
        // The scene has an installer of its own, yet it must use the app's manager, or a language
        // chosen in one scene would be lost in the next.
        EXPECT_EQ(Scenes::Named(scene)->services->Get<LocaleManager>(), request.parents[0]->Get<LocaleManager>());
    }
    EXPECT_TRUE(Take(LogType::Warning).empty());
    (new SceneObject("Lost"))->Add<Localizer>();
    LoadScene("ContextA");
    Engine::Step(2);
    (new SceneObject("Lost"))->Add<Localizer>();
    Engine::Step(2);
    // Of the two stray Localizers, one added just before the change of scene and one after it,
    // only one warning comes.
    EXPECT_EQ(Take(LogType::Warning).size(), 1u);
}
TEST_F(LocalizationTest, AKeyOfTwoFilesIsToldAndTheFirstStays)
{
    Plugin::LocalizationTextManager texts;
    auto locale = std::make_shared<Glocale>();
    for (auto name : {"first", "second"}) {
        Plugin::LocalizationTextBundle bundle;
        bundle.AddText("both", name);
        // A key of its own for each bundle shows that the clash over "both" doesn't keep the rest
        // of the second bundle out.
        bundle.AddText(name, name);
        texts.Add(bundle, locale);
    }
    EXPECT_EQ(texts.Get("both", locale) + texts.Get("second", locale), "firstsecond");
    EXPECT_EQ(Take(LogType::Error).size(), 1u);
}
TEST_F(LocalizationTest, TextFiles)
{
    Plugin::LocalizationTextBundleDotPropertiesParser parser;
    auto plain = std::dynamic_pointer_cast<Plugin::LocalizationTextBundle>(parser.Parse("Test/Plain"));
    // The order of lines counts. Blanks around the equals sign belong to key and value, only the
    // first equals sign divides (url gives x=y), and title has a real line break while tab keeps
    // its backslash and t as two characters.
    std::vector<std::pair<std::string, std::string>> expected{{"greeting", "Hello"}, {"a ", " b"}, {"title", "One\nTwo"}, {"url", "x=y"}, {"said", "\"Hi\", he said"}, {" # key", "1"}, {"tab", "a\\tb"}};
    auto read = [](const Plugin::LocalizationTextBundle& bundle) {
        std::vector<std::pair<std::string, std::string>> all;
        for (auto& l : bundle.localizations) all.emplace_back(l->key, l->resource);
        return all;
    };
    EXPECT_EQ(read(*plain), expected);
    // The same from a spreadsheet: one quoted cell, quotes doubled, lines ended by CR only
    EXPECT_EQ(read(*std::dynamic_pointer_cast<Plugin::LocalizationTextBundle>(parser.Parse("Test/Exported"))), expected);
    // A file that isn't there both throws and logs one error.
    EXPECT_THROW(parser.Parse("Test/Nothing"), Failure);
    EXPECT_EQ(Take(LogType::Error).size(), 1u);
}

struct Caption : Component {
    std::string m_Text, name, note;
    int number = 0;
    const std::string& Text() const { return m_Text; }
    void SetText(std::string to) { m_Text = std::move(to); }
};
// Of these only note and Text are offered below: m_Text and name are left out though they are
// strings, and number is no sort of value that can be localized.
DESCRIBE(Caption, Component) { FIELDS(m_Text, name, note, number) PROPERTY(Text, SetText) }

TEST_F(LocalizationTest, SortsOfValuesAreFoundByThemselves)
{
    std::vector<std::string> names;
    for (auto* t : GlocalizationUtils::LocalizableTypes()) names.push_back(NameOf(*t));
    EXPECT_THAT(names, ElementsAre("Clip", "Font", "Picture", "WidgetFont", "text"));
    EXPECT_THAT(GlocalizationUtils::GetLocalizableFields(*Type::Of(typeid(ImageWidget))), ElementsAre("picture"));
    EXPECT_THAT(GlocalizationUtils::GetLocalizableFields(*Type::Of(typeid(Caption))), ElementsAre("note", "Text"));
    // A type that doesn't fit is refused with a failure, not answered with an empty list.
    EXPECT_THROW(GlocalizationUtils::GetLocalizableFields(*Type::Of(typeid(Glocale))), Failure);
    EXPECT_THAT(GlocalizationUtils::GetSupportedExternalBundleFormats(&KindOf<std::string>()), ElementsAre("DotProperties"));
    EXPECT_EQ(GlocalizationUtils::GetLocalizationBundleType("Picture")->name, "LocalizationSpriteBundle");
    EXPECT_EQ(GlocalizationUtils::LocalizablePluginTypes().size(), 5u);
    auto &cultures = CultureInfoUtils::AvailableSpecificCultureNames(), &shown = CultureInfoUtils::AvailableSpecificCultureDisplayNames();
    // The two lists belong together by position, so the place of nb-NO in one picks its shown name
    // in the other. Unequal sizes stop the test before that.
    ASSERT_EQ(cultures.size(), shown.size());
    EXPECT_EQ(shown[size_t(std::ranges::find(cultures, "nb-NO") - cultures.begin())], "Norwegian Bokm\u00e5l (Norway)");
}
