#pragma once
#include "framework/commands/Commands.h"
#include "shell/layers/AccountContracts.h"

namespace Veltrix::Duvorov {
// The child stops playing: its context ends, once the scenes that still store in it are gone, and the login or the teacher's menu follows
struct ProfileQuitCommand : Commands::CommandAsset {
    std::shared_ptr<AccountServices::Login::IUserTypeManager> userTypeManager;     // given by the installer that names this command
    Task<> Execute(CancellationToken token, Commands::Progress progress) override;
};
}
