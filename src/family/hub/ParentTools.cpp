/*
 * Wires the buttons of the parents' area to the family manager, and hides the report and help
 * buttons where the settings give no address.
 */
#include "family/hub/ParentTools.h"
#include "engine/objects/Scenes.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/diagnostics/DiagnosticsManager.h"
#include "foundation/widgets/Buttons.h"

namespace Tamboro::Family {
void ParentTools::Start()
{
    auto manager = TamboroFamilyManager::Instance;
    if (!manager) return;
    auto& settings = *manager->Settings;
    film->Clicked.Add(this, [manager] { Detach(manager->GoToVideo()); });
    // The scene's name is looked up at the click, so the report names the scene that holds the
    // buttons at that time.
    Veltrix::AccountServices::Utilities::WhenClicked(report, this, 1, [this, manager] { Detach(manager->DiagnosticsManager->SendReportWithUserDialog("Sent from " + object().InScene()->name, true, Token())); });
    report->object().SetActive(!settings.diagnosticsReporterSettings.endPoint.empty());
    help->url = settings.helpPage;
    help->object().SetActive(!help->url.empty());
}
DESCRIBE(ParentTools, Component) { FIELDS(film, report, help) }
}
