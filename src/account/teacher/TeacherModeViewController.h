#pragma once
#include "account/teacher/CodeInputView.h"
#include "framework/scenes/SceneField.h"
#include "framework/scenes/Transitioners.h"

namespace Veltrix::AccountServices::TeacherAccess {
class TeacherAccessContext;

// Asks for the teachers' code where a child might be
class TeacherModeViewController : public Shared, public IDisposable {
public:
    using ViewMaker = std::function<Views::TeacherCodeView*()>;
    TeacherModeViewController(std::shared_ptr<TeacherMode> teacherMode, ViewMaker makeView) : teacherMode(std::move(teacherMode)), makeView(std::move(makeView)) {}
    // Ends when access is granted, at once in teacher mode; as cancelled when it is refused. A new request takes the place of an open one.
    Task<> RequestAccess(CancellationToken cancellationToken = {});
    void Dispose() override { cancellationTokenSource.Cancel(); }
    void StartContext(TeacherAccessContext& to);
    void StopContext(TeacherAccessContext& which);
    TeacherAccessContext* Context() const;
private:
    std::shared_ptr<TeacherMode> teacherMode;
    ViewMaker makeView;
    Ref<Views::TeacherCodeView> teacherCodeView;           // kept across scenes, made at the first request
    Ref<TeacherAccessContext> context;
    CancellationSource cancellationTokenSource;
    int requests = 0;
};
// The scene in which teachers' things stand at present
class TeacherAccessContext : public Component {
    DESCRIBED(TeacherAccessContext)
public:
    void Start() override;
    void Destroyed() override { if (teacherAccess) teacherAccess->StopContext(*this); }
private:
    std::shared_ptr<TeacherModeViewController> teacherAccess;
};
// Switches teacher mode off at once, and on with the code
class TeacherModeToggle : public Component {
    DESCRIBED(TeacherModeToggle)
public:
    void Start() override;
private:
    Task<> SwitchOn();
    void Switch(bool on);
    void Show();
    Ref<Button> toggle;
    Ref<ImageWidget> image;
    std::shared_ptr<Picture> activeSprite, inactiveSprite;
    std::shared_ptr<TeacherModeViewController> teacherAccess;
    std::shared_ptr<TeacherMode> teacherMode;
};
// To a scene behind the cover
Task<> ChangeScene(std::shared_ptr<Transitions::ITransitioner> transitioner, std::string scene);

// A button to a scene for teachers only. Without that scene there is no button.
class TeacherModeSceneLoader : public Component {
    DESCRIBED(TeacherModeSceneLoader)
public:
    void Start() override;
private:
    Task<> Load();
    SceneFieldUtility::SceneField sceneToLoad;
    bool isOfGame = false;                                 // behind the games' curtain
    Ref<Button> button;
    bool isRequestAccessInProgress = false;
};
struct TeacherAccessInstaller : IInstaller {
    TeacherMode::Settings settings;
    explicit TeacherAccessInstaller(TeacherMode::Settings settings = {}) : settings(std::move(settings)) {}
    void InstallBindings(Container& container) override;
};
struct TeacherAccessScriptableInstaller : ::Settings, IInstaller {
    TeacherMode::Settings settings;
    void InstallBindings(Container& container) override { TeacherAccessInstaller(settings).InstallBindings(container); }
};
}
