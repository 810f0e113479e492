#pragma once
#include <optional>
#include <string>

// Who starts the game while it is open gets the open one: the second start hands over its link, and ends. They meet at a socket in
// the data folder: each folder has its own, and only this user's starts are heard.
namespace SecondStart {
    bool HandOver(int dataFolder, const std::string& link);        // no: the open game didn't answer
    void Listen(int dataFolder);
    std::optional<std::string> Next();                     // the link of a start that has come meanwhile; "" if it had none
    void Close();
}
