#pragma once
#include <memory>
#include <string>

namespace Veltrix::Duvorov {
// What stands at one height of the ladder, as a line of the level's text says
struct BoardPartConfig {
    enum class BoardPartType { Empty, Cut, Bomb, Add, Sub, Goal, Key };
    int height = 0;
    BoardPartType m_BoardPart = BoardPartType::Empty;
    std::string m_Arg;                                     // an amount, heights ("12&15") or the goal's text ("3+h4")
    bool m_ShowGraduation = false, m_IsLocked = false;     // a key has to uncover it

    // Null, with a line in the log, for what no board can hold
    static std::shared_ptr<BoardPartConfig> Create(const std::string& type, int height, const std::string& arg, bool showGraduation);
};
}
