#pragma once
#include "account/profiles/ProfileAvatarBundle.h"
#include "cloud/profiles/Profile.h"
#include "engine/widgets/Widget.h"
#include "framework/views/View.h"

namespace Tamboro::Family {
class TamboroFamilyManager;
// The parents' area: behind the gate a page, on which they log in, add children and choose who plays. From it the way leads
// back to the game.
class TamboroFamilyProfileMenuController : public Component {
    DESCRIBED(TamboroFamilyProfileMenuController)
public:
    Ref<nimbal::ViewSystem::View> page;
    Ref<Button> playButton, loginButton, addButton;
    Ref<WidgetRect> children;                              // where they stand
    std::shared_ptr<Template> child;                       // a button with a picture
    std::shared_ptr<Veltrix::AccountServices::Profiles::Views::ProfileAvatarBundle> pictures;
    void Start() override;
    void Play();                                           // these three are buttons
    void LogIn();
    void AddChild();
private:
    void AfterParentGate();
    void ShowChildren();
    Task<> RefreshChildren();
    Task<> AddNextChild();
    bool IsFamily() const;                                 // a parent is logged in
    Ref<TamboroFamilyManager> manager;
    std::vector<Ref<SceneObject>> shown;
    bool leaves = false, adds = false;
};
}
