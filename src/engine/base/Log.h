#pragma once
#include "engine/objects/Ref.h"
#include <exception>
#include <stdexcept>
#include <string>

template<class...> class Event;

// The numbers reach files
enum class LogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

struct LogEntry {
    LogType type = LogType::Log;
    std::string text, stackTrace;                          // the trace may be empty
    Ref<Object> about;                                     // the object it points at, if any
};

// Everything that is worth a developer's attention. What a listener itself logs goes to the console only.
namespace Log {
    void Write(LogType type, std::string text, const Object* about = nullptr, std::string stackTrace = {});
    inline void Info(std::string text, const Object* about = nullptr) { Write(LogType::Log, std::move(text), about); }
    inline void Warning(std::string text, const Object* about = nullptr) { Write(LogType::Warning, std::move(text), about); }
    inline void Error(std::string text, const Object* about = nullptr) { Write(LogType::Error, std::move(text), about); }
    void Failure(std::exception_ptr failure, const Object* about = nullptr);   // as Exception; `Cancelled` is not logged
    Event<const LogEntry&>& Written();
}

// A failure with the one that caused it. Callers walk the chain: for (auto e = ...; e; e = InnerOf(e))
struct Failure : std::runtime_error {
    explicit Failure(const std::string& text, std::exception_ptr inner = nullptr) : runtime_error(text), inner(std::move(inner)) {}
    std::exception_ptr inner;
};
std::exception_ptr InnerOf(const std::exception_ptr& failure);
std::string TextOf(const std::exception_ptr& failure);
// The first failure of class E in the chain, or null. It lives as long as `failure`.
template<class E> const E* FindFailure(std::exception_ptr failure) {
    while (failure) {
        try { std::rethrow_exception(failure); } catch (const E& e) { return &e; } catch (...) {}
        failure = InnerOf(failure);
    }
    return nullptr;
}

// Ended because someone cancelled it: never logged as a failure, never wrapped in one
struct Cancelled : std::exception { const char* what() const noexcept override { return "Cancelled"; } };

// Class names for messages: "Room.Part.Class" and "Class"
std::string FullNameOf(const std::type_info& type);
std::string ShortNameOf(const std::type_info& type);
template<class T> std::string FullNameOf(const T& o) { return FullNameOf(typeid(o)); }
template<class T> std::string ShortNameOf(const T& o) { return ShortNameOf(typeid(o)); }
