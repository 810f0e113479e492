#pragma once
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/content/Types.h"
#include "engine/drawing/Picture.h"
#include <filesystem>
#include <gtest/gtest.h>

// Opens the engine without a window, with a data folder of its own. An exception in the log fails the test unless it is awaited.
class EngineTest : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;
    // Takes the entries of one type out of the log, so that they are no failure
    std::vector<std::string> Take(LogType type);
    void Kill();                                           // the app, and start it anew with what its files hold
    std::filesystem::path data;
    std::vector<LogEntry> log;
private:
    Subscription listening;
};
std::filesystem::path TestAssets();                        // tests/assets

// What is compared is told in words when a test fails
inline void PrintTo(Vector2 v, std::ostream* out) { *out << "(" << v.x << " " << v.y << ")"; }
inline void PrintTo(Vector3 v, std::ostream* out) { *out << "(" << v.x << " " << v.y << " " << v.z << ")"; }
inline void PrintTo(Colour c, std::ostream* out) { *out << "colour " << c.r << " " << c.g << " " << c.b << " " << c.a; }
inline void PrintTo(Pixel p, std::ostream* out) { *out << "pixel " << int(p.r) << " " << int(p.g) << " " << int(p.b) << " " << int(p.a); }
template<class E> requires std::is_enum_v<E> class testing::internal::UniversalPrinter<E> {    // a PrintTo would have to stand in each namespace
public:
    static void Print(E e, std::ostream* out)
    {
        auto name = EnumName(KindOf<E>(), int64_t(e));
        if (name.empty()) *out << int64_t(e); else *out << name;
    }
};
