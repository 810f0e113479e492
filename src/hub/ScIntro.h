#pragma once
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/drawing/Text.h"

namespace Veltrix::Duvorov::Core::Menus {
// The grown-ups' way to the levels: who plays, what was played last, and the list
class ScIntro : public ScBase {
    DESCRIBED(ScIntro)
public:
    Ref<TextLabel> m_PlayerNameText;
    bool first = true;
    void Created() override;
    void Frame() override;
};
}
