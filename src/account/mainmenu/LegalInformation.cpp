/*
 * Gathers the names and licences of the components into one text and shows it page by page.
 * Setting a header builds the text and hands it to the pager, which splits it, tells of the new
 * text and then opens page 0. Views subscribe to the text event in Created, so a text that is set
 * during Start still reaches them.
 */
#include "account/mainmenu/LegalInformation.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "engine/base/Format.h"
#include "engine/base/Unicode.h"

namespace Veltrix::AccountServices::MainMenu {
std::string LegalInformation::GetLegalInfoContent(const std::string& header, Platform platform) const
{
    std::string names = header, licences;
    for (auto& component : thirdPartyComponents) {
        if (!component || !component->Targets(platform)) continue;
        names += "\n* " + component->name;
        // Both lists grow in the same pass, so the licences follow the order of the names. A
        // component without a text still gets its rule and its heading.
        licences += "\n" + std::string(25, '-') + "\n" + component->name + "\n\n" + (component->licenseText ? component->licenseText->text : "");
    }
    return names + "\n\n\n" + licences;
}

void CanvasPager::InitializeContent(std::string text)
{
    content = std::move(text);
    BuildPages();
    // Listeners hear of the text while CurrentPageIndex is still the old one and only the page
    // count is new; SetPage(0) puts the index right afterwards.
    onNewTextContent(*this);
    SetPage(0);
}
void CanvasPager::BuildPages()
{
    pages.clear();
    auto signs = Unicode::Characters(content);
    // With 1500 to a page, 3200 signs give the ranges 0-1500, 1500-3000 and 3000-3200. An empty
    // text gives no page at all.
    for (size_t from = 0; from < signs.size(); from += size_t(maxCharacterPage)) {
        auto to = std::min(signs.size(), from + size_t(maxCharacterPage));
        pages.push_back(Unicode::From(std::vector(signs.begin() + long(from), signs.begin() + long(to))));
    }
}
void CanvasPager::SetPage(int index)
{
    CurrentPageIndex = index < 0 ? 0 : std::min(index, PagesCount() - 1);
    // A request that had to be clamped shows no page and sends no event: with 3 pages, index 3
    // becomes 2, which is not what was asked. Without pages 0 becomes -1, and the empty list is
    // not read below.
    if (CurrentPageIndex != index) return;
    if (textContainer) textContainer->text = pages[size_t(index)];
    onNewPage(*this);
}
void CanvasPagerView::Created()
{
    auto tell = [this](CanvasPager& pager) { if (pageIndex) pageIndex->text = Format("{0} / {1}", pager.CurrentPageIndex + 1, pager.PagesCount()); };
    if (!canvasPager) return;
    canvasPager->onNewTextContent.Add(this, tell);
    canvasPager->onNewPage.Add(this, tell);
}
void CanvasPagerView::Start()
{
    View::Start();
    object().SetActive(canvasPager && canvasPager->PagesCount() > 1);
}
void LegalInfoViewer::Created() { if (canvasPager) canvasPager->onNewTextContent.Add(this, [this](CanvasPager& pager) { SetVisible(pager.PagesCount() > 1); }); }
void LegalInfoViewer::Start()
{
    View::Start();
    // A new page starts from {0, 1} again, not from where the last one was scrolled to.
    if (canvasPager) canvasPager->onNewPage.Add(this, [this](CanvasPager&) { if (verticalLayoutGroup) verticalLayoutGroup->SetPosition({0, 1}); });
}
void LegalInfoViewer::SetHeader(std::string to)
{
    header = std::move(to);
    if (canvasPager && legalInformation) canvasPager->InitializeContent(legalInformation->GetLegalInfoContent(header));
}
DESCRIBE(ThirdPartyComponent, ::Settings) { FIELDS(componentName, licenseText, runtimePlatforms) }
DESCRIBE(LegalInformation, ::Settings) { FIELDS(thirdPartyComponents) }
DESCRIBE(CanvasPager, Component) { FIELDS(textContainer, maxCharacterPage) }
DESCRIBE(CanvasPagerView, nimbal::ViewSystem::View) { FIELDS(canvasPager, pageIndex) METHOD(IncrementPage) }
DESCRIBE(LegalInfoViewer, nimbal::ViewSystem::View) { FIELDS(canvasPager, verticalLayoutGroup, legalInformation, header) }

void LegalNotesView::Start()
{
    View::Start();
    if (viewer) viewer->SetHeader(Localization::LegacyLocalizationManager::Get("Veltrix.Legal.Header"));
}
DESCRIBE(LegalNotesView, nimbal::ViewSystem::View) { FIELDS(viewer) }
}
