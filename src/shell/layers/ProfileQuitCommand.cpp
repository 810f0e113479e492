/*
 * Leaves a child's game by loading the teacher's main menu or the login scene, and waits until
 * that load is over.
 */
#include "shell/layers/ProfileQuitCommand.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov {
Task<> ProfileQuitCommand::Execute(CancellationToken, Commands::Progress)
{
    bool teaches = userTypeManager->UserType() == AccountServices::Login::Controllers::UserType::Teacher;
    SceneRequest request;
    // Runs as the new scene's bindings, not before the load; with no profile context there is
    // nothing to destroy.
    request.bindings = [](Container&) { if (auto* context = ProfileContextManager::Instance.get()) DestroyNow(&context->object()); };
    auto load = LoadScene(teaches ? "MainMenu" : "ScLoginAccess", LoadMode::Single, std::move(request));
    co_await load->Wait();
}
DESCRIBE(ProfileQuitCommand, ::Settings) {}
}
