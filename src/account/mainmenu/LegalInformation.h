/*
 * Holds the list of third-party components, turns it into one text and offers that text in pages.
 * A viewer joins its header with the list and gives the result to the pager, which owns the pages
 * and the current index. The views keep no page state of their own: they read it from the pager
 * when one of its two events, for a new text or a new page, comes in.
 */
#pragma once
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "framework/views/View.h"

// What others' work the app stands on, page by page
namespace Veltrix::AccountServices::MainMenu {
struct ThirdPartyComponent : ::Settings {                  // its file's name is the one shown
    std::string componentName;
    std::shared_ptr<TextAsset> licenseText;
    std::vector<Platform> runtimePlatforms;         // that it ships on; none: all
    // The count converts to bool, so a platform that is listed twice passes just as one listed
    // once.
    bool Targets(Platform platform) const { return runtimePlatforms.empty() || std::ranges::count(runtimePlatforms, platform); }
};
struct LegalInformation : ::Settings {
    std::vector<std::shared_ptr<ThirdPartyComponent>> thirdPartyComponents;
    std::string GetLegalInfoContent(const std::string& header, Platform platform = Device::Kind()) const;
};

class CanvasPager : public Component {
    DESCRIBED(CanvasPager)
public:
    Event<CanvasPager&> onNewTextContent, onNewPage;
    // Counts from 0, while the page label adds 1. It becomes -1 when page 0 is asked for and the
    // text gave no pages.
    int CurrentPageIndex = 0;
    int PagesCount() const { return int(pages.size()); }
    void InitializeContent(std::string text);
    void SetPage(int index);
private:
    void BuildPages();
    Ref<TextWidget> textContainer;
    // Also the step by which BuildPages moves on, so it has to stay above 0.
    int maxCharacterPage = 1500;
    std::string content;
    std::vector<std::string> pages;
};
class CanvasPagerView : public nimbal::ViewSystem::View {
    DESCRIBED(CanvasPagerView)
public:
    // The step may be negative. SetPage drops a step past either end, so -1 on page 0 leaves page
    // 0 on show.
    void IncrementPage(int step) { if (canvasPager) canvasPager->SetPage(canvasPager->CurrentPageIndex + step); }
    void Created() override;
    void Start() override;
private:
    Ref<CanvasPager> canvasPager;
    Ref<TextWidget> pageIndex;
};
class LegalInfoViewer : public nimbal::ViewSystem::View {
    DESCRIBED(LegalInfoViewer)
public:
    const std::string& Header() const { return header; }
    void SetHeader(std::string to);
    void Created() override;
    void Start() override;
private:
    Ref<CanvasPager> canvasPager;
    Ref<ScrollView> verticalLayoutGroup;
    std::shared_ptr<LegalInformation> legalInformation;
    std::string header;
};
// The page that "Legal notes" opens
class LegalNotesView : public nimbal::ViewSystem::View {
    DESCRIBED(LegalNotesView)
public:
    void Start() override;                                 // before the pages' buttons, which ask how many there are
private:
    Ref<LegalInfoViewer> viewer;
};
}
