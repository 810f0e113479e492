#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Text.h"
#include "foundation/touch/Touchable.h"
#include "modes/runner/level/RunnerLevelGenerator.h"

// For those who draw runner levels: all pictures of the bank as buttons, and those that lie on the file server
namespace Veltrix::Duvorov::Core::Runner {
class RN_BTLevel;
class RN_LevelSelector : public Component {
    DESCRIBED(RN_LevelSelector)
public:
    std::shared_ptr<RunnerLevelBank> runnerLevelBank;
    Ref<RunnerLevelGenerator> m_LvlGen;
    std::shared_ptr<Template> m_PrefabBT;
    Ref<NewPerso> m_Perso;
    Ref<Camera> m_Maincam;
    std::vector<Ref<RN_BTLevel>> m_LBt;
    void Open(bool value);                                 // the runner waits meanwhile
    void Refresh() { Computebuttons(); }
    void Computebuttons();
    void Created() override;
};
class RN_BTLevel : public Touchable {
    DESCRIBED(RN_BTLevel)
public:
    std::shared_ptr<RunnerLevelBank> runnerLevelBank;
    Ref<RunnerLevelGenerator> m_LvlGen;
    std::string m_Namee;                                   // in the bank
    Ref<NewPerso> m_Perso;
    Ref<RN_LevelSelector> m_Selector;
    Ref<TextLabel> m_Text;
    void SetName(const std::string& name) { m_Text->text = name; }
    void Created() override;
    void OnTouchDown() override;
};
class RN_BTCloseSelector : public Touchable { DESCRIBED(RN_BTCloseSelector) public: Ref<RN_LevelSelector> m_Seclector; bool m_Open = false; void OnTouchDown() override; };
class RN_BTRefreshSelector : public Touchable { DESCRIBED(RN_BTRefreshSelector) public: Ref<RN_LevelSelector> m_Seclector; void OnTouchUp() override; };

// Fetches the pictures in "web/Runner/" into the bank, once in a visit
class StartDownloadFtpFiles : public Touchable {
    DESCRIBED(StartDownloadFtpFiles)
public:
    bool FtpAlreadyDownload = false;
    std::vector<std::string> m_LNameOnFtp;                 // of the last listing
    void DownloadFtpFiles();
    void OnTouchDown() override;
private:
    Routine Download(std::string name);
};
}
