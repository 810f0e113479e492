/*
 * Switches on the listed objects that bear a given name; the others stay as they are until
 * DeselectAll.
 */
#include "levels/tutorials/TutoSelection.h"

namespace Veltrix::Duvorov::Core::Tuto {
void TutoSelection::Select(const std::string& name) { for (auto& tuto : tutos) if (tuto && tuto->Name() == name) tuto->SetActive(true); }
void TutoSelection::DeselectAll() { for (auto& tuto : tutos) if (tuto) tuto->SetActive(false); }
DESCRIBE(TutoSelection, Component) { FIELDS(tutos) METHOD(DeselectAll) }
}
