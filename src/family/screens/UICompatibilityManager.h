#pragma once
#include "framework/commands/Commands.h"

namespace Tamboro::Family {
// Who shows something over the game at the moment. The game may prepare before the first one comes, and go on after the last.
class UICompatibilityManager : public Shared {
public:
    using AnyCommand = std::shared_ptr<Veltrix::Commands::ICommand>;
    using Progress = Veltrix::Commands::Progress;
    struct Source {
        const void* object;
        std::string name;
        template<class T> Source(const T* o) : object(o), name(ShortNameOf(*o)) {}
    };
    UICompatibilityManager(AnyCommand beforeShowUIModalCommand, AnyCommand afterClosingUIModalCommand)
        : beforeShowUIModalCommand(std::move(beforeShowUIModalCommand)), afterClosingUIModalCommand(std::move(afterClosingUIModalCommand)) {}
    const std::vector<const void*>& Sources() const { return sources; }
    Task<> ShowUIModal(Source source, CancellationToken token = {}, Progress progress = nullptr);
    Task<> CloseUIModal(Source source, CancellationToken token = {}, Progress progress = nullptr);
    static void Log(const std::string& message, Colour colour);
private:
    AnyCommand beforeShowUIModalCommand, afterClosingUIModalCommand;
    std::vector<const void*> sources;                      // in the order they came
};
}
