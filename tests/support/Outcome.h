#pragma once
#include "engine/Engine.h"
#include "engine/base/Tasks.h"
#include <chrono>
#include <thread>

// Runs the game until a task has ended or so many real seconds are over. Others work in their own time.
template<class T> bool Ended(const Task<T>& task, float within = 11)
{
    task.state->watched = true;
    for (auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(within); !task.Done() && std::chrono::steady_clock::now() < end;) {
        Engine::Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return task.Done();
}
// The same, in game time only
template<class T> bool Played(const Task<T>& task, float seconds = 60)
{
    task.state->watched = true;
    for (int i = 0; i < int(seconds * 60) && !task.Done(); ++i) Engine::Step();
    return task.Done();
}
