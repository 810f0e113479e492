#include "engine/widgets/Widget.h"
#include "framework/localization/GlocalizationUtils.h"
#include "support/EngineTest.h"
#include <gmock/gmock.h>

using namespace Nimbal::Glocalization;
using testing::ElementsAre;

class LocalizationTest : public EngineTest {
protected:
    GlocaleHold Make(std::string name, GlocaleHold base = nullptr)
    {
        auto l = std::make_shared<Glocale>();
        l->cultureName = l->name = std::move(name);
        l->baseLocale = std::move(base);
        return l;
    }
    std::shared_ptr<Container> Install(std::shared_ptr<LocaleSettings> settings)
    {
        auto c = std::make_shared<Container>("Test");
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
    place.services = services;
    auto* words = Copy(new SceneObject("Words"), place);
    auto* localizer = words->Add<Localizer>();
    auto *first = words->Add<TextWidget>(), *missing = words->Add<TextWidget>(), *last = words->Add<TextWidget>();
    localizer->AddField(*first, "text", "languages.hello");
    localizer->AddField(*missing, "text", "no such key");
    localizer->AddField(*last, "text", "languages.sum");
    missing->text = "as it was";
    struct Case { const char *culture, *hello, *sum; } cases[] = {
        {"fr-FR", "Bonjour ! Je suis un Mozzle.", "Deux et trois font cinq."},
        {"nn-NO", "Hei! Eg er ein Mozzle.", "To og tre er fem."},        // the sum stands in its base only
        {"en-US", "Hello! I am a Mozzle.", "Two and three make five."}};
    for (auto& c : cases) {
        locales->SetLocaleUI(c.culture);
        EXPECT_EQ(first->text, c.hello);
        EXPECT_EQ(last->text, c.sum);
        EXPECT_EQ(missing->text, "as it was");
        EXPECT_EQ(Take(LogType::Error).size(), 1u);
    }
    auto manager = services->Get<LocalizationManager>();
    EXPECT_TRUE(manager->IsLocaleLoaded(locales->GetLocale("en-US")->baseLocale));
    EXPECT_FALSE(manager->IsLocaleLoaded(locales->GetLocale("fr-FR")));
    EXPECT_THROW(locales->SetLocaleUI("de-DE"), Failure);
    EXPECT_EQ(locales->CurrentLocaleUI()->cultureName, "en-US");
}

TEST_F(LocalizationTest, HandlersAreToldByPriority)
{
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
    EXPECT_THROW(LocaleManager(settings, {}), Failure);
    settings->defaultLocale = settings->defaultLocaleUI = settings->locales[0];
    LocaleManager manager(settings, {});
    for (auto* h : {&a, &b, &c, &d}) manager.RegisterLocaleHandler(*h);
    EXPECT_THROW(manager.RegisterLocaleHandler(a), Failure);
    told.clear();
    manager.SetLocaleUI("fr");
    manager.SetLocaleUI("fr");
    EXPECT_EQ(told, "cfr afr dfr bfr ");
    EXPECT_THROW(manager.UnregisterLocale(settings->locales[1]), Failure);
}

TEST_F(LocalizationTest, ACircleOfBasesEnds)
{
    auto a = Make("a"), b = Make("b", a);
    a->baseLocale = b;
    EXPECT_TRUE(GlocalizationUtils::HasCircularDependencies(a, b));
    auto settings = std::make_shared<LocaleSettings>();
    settings->locales = {a, b};
    settings->defaultLocale = settings->defaultLocaleUI = a;
    settings->localeManagementPolicy = LocaleManagementPolicy::AutoCascade;
    auto manager = Install(settings)->Get<LocalizationManager>();
    EXPECT_TRUE(manager->IsLocaleLoaded(a) && manager->IsLocaleLoaded(b));
    EXPECT_FALSE(manager->ContainsKey("x", a));
    a->baseLocale = nullptr;
}

TEST_F(LocalizationTest, TextFiles)
{
    Plugin::LocalizationTextBundleDotPropertiesParser parser;
    auto plain = std::dynamic_pointer_cast<Plugin::LocalizationTextBundle>(parser.Parse("Test/Plain"));
    std::vector<std::pair<std::string, std::string>> expected{{"greeting", "Hello"}, {"a ", " b"}, {"title", "One\nTwo"}, {"url", "x=y"}, {"said", "\"Hi\", he said"}, {" # key", "1"}, {"tab", "a\\tb"}};
    auto read = [](const Plugin::LocalizationTextBundle& bundle) {
        std::vector<std::pair<std::string, std::string>> all;
        for (auto& l : bundle.localizations) all.emplace_back(l->key, l->resource);
        return all;
    };
    EXPECT_EQ(read(*plain), expected);
    // The same from a spreadsheet: one quoted cell, quotes doubled, lines ended by CR only
    EXPECT_EQ(read(*std::dynamic_pointer_cast<Plugin::LocalizationTextBundle>(parser.Parse("Test/Exported"))), expected);
    EXPECT_THROW(parser.Parse("Test/Nothing"), Failure);
    EXPECT_EQ(Take(LogType::Error).size(), 1u);
}

TEST_F(LocalizationTest, SortsOfValuesAreFoundByThemselves)
{
    std::vector<std::string> names;
    for (auto* t : GlocalizationUtils::LocalizableTypes()) names.push_back(NameOf(*t));
    EXPECT_THAT(names, ElementsAre("Clip", "Font", "Picture", "WidgetFont", "text"));
    EXPECT_THAT(GlocalizationUtils::GetLocalizableFields(*Type::Of(typeid(ImageWidget))), ElementsAre("picture"));
    EXPECT_THAT(GlocalizationUtils::GetSupportedExternalBundleFormats(&KindOf<std::string>()), ElementsAre("DotProperties"));
    EXPECT_EQ(GlocalizationUtils::GetLocalizationBundleType("Picture")->name, "LocalizationSpriteBundle");
    EXPECT_EQ(GlocalizationUtils::LocalizablePluginTypes().size(), 5u);
    auto &cultures = CultureInfoUtils::AvailableSpecificCultureNames(), &shown = CultureInfoUtils::AvailableSpecificCultureDisplayNames();
    ASSERT_EQ(cultures.size(), shown.size());
    EXPECT_EQ(shown[size_t(std::ranges::find(cultures, "nb-NO") - cultures.begin())], "Norwegian Bokm\u00e5l (Norway)");
}
