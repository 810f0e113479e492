/*
 * Checks which failure a file call ends with, which relative paths Inside lets through, and how
 * text is cut into lines. FailureOf turns the class of an exception into a word, so that many
 * calls fit into one table; the files lie in the fixture's folder data.
 */
#include "engine/base/Files.h"
#include "support/EngineTest.h"

class FilesTest : public EngineTest {
protected:
    // What a call fails with
    template<class F> static std::string FailureOf(F f)
    {
        // Handlers are tried from the top, so the two particular classes stand before the general
        // FileError. An exception of another kind passes through and fails the test.
        try { f(); return "none"; }
        catch (const FolderMissing&) { return "folder"; }
        catch (const FileMissing&) { return "file"; }
        catch (const FileError&) { return "other"; }
    }
};

TEST_F(FilesTest, FailuresAreToldApart)
{
    Files::WriteText(data / "a", "1");
    // Only "a" exists. Writing makes no missing folders, deleting what isn't there is no failure,
    // and "a/b" is "other" because a is a file.
    struct { std::string got, wanted; } cases[] = {
        {FailureOf([&] { Files::ReadText(data / "b"); }), "file"}, {FailureOf([&] { Files::ReadText(data / "no/b"); }), "folder"}, {FailureOf([&] { Files::ReadText(data); }), "other"},
        {FailureOf([&] { Files::WriteText(data / "no/b", ""); }), "folder"}, {FailureOf([&] { Files::List(data / "no"); }), "folder"}, {FailureOf([&] { Files::Size(data / "b"); }), "file"},
        {FailureOf([&] { Files::Move(data / "b", data / "c"); }), "file"}, {FailureOf([&] { Files::Delete(data / "b"); }), "none"}, {FailureOf([&] { Files::WriteText(data / "a/b", ""); }), "other"}};
    for (auto& c : cases) EXPECT_EQ(c.got, c.wanted) << &c - cases;
}
TEST_F(FilesTest, APathFromOutsideStaysInItsFolder)
{
    // Only steps that lead out count: a/../b ends inside, and ..a is an ordinary name.
    for (auto* inside : {"a", "a/../b", "..a/b", "a b/(Clone).json"}) EXPECT_EQ(FailureOf([&] { Files::Inside(data, inside); }), "none") << inside;
    for (auto* outside : {"..", "../a", "a/../../b", "/etc/passwd", ""}) EXPECT_EQ(FailureOf([&] { Files::Inside(data, outside); }), "other") << outside;
}
TEST_F(FilesTest, LinesEndAsTheyLike)
{
    // The byte order mark is dropped, \r\n ends one line, and \r\r ends two, which gives the empty
    // fourth. The last \n opens no sixth line.
    Files::WriteText(data / "a", "\xEF\xBB\xBFone\r\ntwo\nthree\r\rfive\n");
    EXPECT_EQ(Files::ReadLines(data / "a"), (std::vector<std::string>{"one", "two", "three", "", "five"}));
    Files::AppendText(data / "a", "six");
    EXPECT_EQ(Files::ReadLines(data / "a").back(), "six");
}
