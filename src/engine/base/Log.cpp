/*
 * Prints log entries to the standard error stream, hands them to listeners, and puts exceptions
 * and class names into words. Failure uses TextOf, which follows the chain of causes with InnerOf
 * and names each class through ShortNameOf. The flag telling is shared by all callers and has no
 * lock.
 */
#include "engine/base/Log.h"
#include "engine/base/Events.h"
#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>

namespace Log {
static bool telling = false;                               // a listener logs: to the console only, or it would call itself for ever

Event<const LogEntry&>& Written()
{
    // Built at the first call, so a listener can be added even while other static objects are
    // still being set up.
    static Event<const LogEntry&> written;
    return written;
}
void Write(LogType type, std::string text, const Object* about, std::string stackTrace)
{
    // Indexed by the value of LogType, so the order must match that enum.
    static const char* const names[] = {"Error", "Assert", "Warning", "Log", "Exception"};
    // Looked up once, at the first entry. Being set at all is enough, and it only keeps plain Log
    // entries off the console; listeners still get them.
    static const bool quiet = std::getenv("MOZZLES_QUIET");
    if (!quiet || type != LogType::Log) std::fprintf(stderr, "%s: %s\n", names[int(type)], text.c_str());
    if (telling) return;
    telling = true;
    Written().FireSafely({type, std::move(text), std::move(stackTrace), Ref<Object>(const_cast<Object*>(about))});
    telling = false;
}
void Failure(std::exception_ptr failure, const Object* about)
{
    // The whole chain is searched, so a failure caused by a Cancelled is dropped too.
    if (!failure || FindFailure<Cancelled>(failure)) return;
    Write(LogType::Exception, TextOf(failure), about);
}
}

std::exception_ptr InnerOf(const std::exception_ptr& failure)
{
    // Rethrowing is the way to look inside an exception_ptr. Only a Failure carries a cause; any
    // other class ends the chain.
    try { if (failure) std::rethrow_exception(failure); }
    catch (const Failure& f) { return f.inner; }
    catch (...) {}
    return nullptr;
}
static std::string OneText(const std::exception_ptr& failure)
{
    // The pointer must not be null here; the loop in TextOf sees to that.
    try { std::rethrow_exception(failure); }
    catch (const std::exception& e) {                      // its first line: in those of the web the reply follows, which may name children
        std::string_view what = e.what();
        return ShortNameOf(e) + ": " + std::string(what.substr(0, what.find('\n')));
    }
    catch (...) { return "unknown failure"; }
}
std::string TextOf(const std::exception_ptr& failure)
{
    std::string text;
    // The outermost failure comes first, its causes follow after the arrows. Null gives an empty
    // text.
    for (auto f = failure; f; f = InnerOf(f)) text += (text.empty() ? "" : " <- ") + OneText(f);
    return text;
}

std::string FullNameOf(const std::type_info& type)
{
    // The demangled name is allocated with malloc, hence free. If demangling fails, the raw name
    // is used.
    std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    std::string name = text ? text.get() : type.name();
    // This must run before "::" becomes a dot, as the marker of 23 characters ends in "::" itself.
    for (size_t at; (at = name.find("(anonymous namespace)::")) != std::string::npos;) name.erase(at, 23);
    for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    return name;
}
std::string ShortNameOf(const std::type_info& type)
{
    auto full = FullNameOf(type);
    // "Room.Box<Other.Part>" gives "Box<Other.Part>", since the search for the last dot starts at
    // the bracket.
    auto arguments = full.find('<');                       // the dots inside belong to them
    auto dot = full.rfind('.', arguments);
    return dot == std::string::npos ? full : full.substr(dot + 1);
}
