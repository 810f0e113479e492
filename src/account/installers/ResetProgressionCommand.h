#pragma once
#include "framework/commands/Commands.h"

// Starts the progress of who plays over; a build without one offers no such button
namespace Veltrix::AccountServices::Commands {
struct IResetProgressionCommand : Veltrix::Commands::ICommand {};
struct ResetProgressionCommand : Settings, Shared, IResetProgressionCommand {};
}
