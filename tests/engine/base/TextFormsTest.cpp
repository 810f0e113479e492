/*
 * Checks the conversions between values and text: numbers, cultures and letters, dates and
 * versions, hashes, addresses and archives. Most tests are tables of results beside the wanted
 * text. The last one has command line tools read what the engine wrote, so that a mistake made
 * alike in writing and reading would still show.
 */
#include "engine/base/Archives.h"
#include "engine/base/Culture.h"
#include "engine/base/DateTime.h"
#include "engine/base/Format.h"
#include "engine/base/Hashes.h"
#include "engine/base/Unicode.h"
#include "engine/web/Url.h"
#include "engine/base/Version.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <unistd.h>

TEST(TextFormsTest, NumbersUseThePoint)
{
    // Floats are written with seven significant digits, so 12345678 becomes 12345680. With a
    // pattern halves go away from zero: -2.5 gives -3, and 2.675 gives 2.68 although the nearest
    // double lies a little below. A place without a value, like {2}, stays as it is.
    struct { std::string got, wanted; } cases[] = {
        {ToText(3.0000002f), "3"}, {ToText(0.1f), "0.1"}, {ToText(1234567.9f), "1234568"}, {ToText(-0.f), "0"}, {ToText(12345678.f), "12345680"}, {ToText(2.675, "0.00"), "2.68"}, {ToText(-2.5, "0"), "-3"}, {ToText(0.000012f), "0.000012"}, {ToText(2.5, "0.00"), "2.50"}, {ToText(7, "00"), "07"}, {ToText(105, "00"), "105"}, {ToText(255, "X2"), "FF"}, {ToText(10, "x2"), "0a"},
        {Format("{0} of {1:00}", "a", 5), "a of 05"}, {Format("no places", 1, 2), "no places"}, {Format("{0}{1}", true, 0.17311f), "True0.17311"}, {Format("{{0}} {2}", 1), "{0} {2}"}};
    for (auto& c : cases) EXPECT_EQ(c.got, c.wanted);
}
TEST(TextFormsTest, CulturesAndLetters)
{
    EXPECT_EQ(Culture::Named("nb-NO").Language(), "nb");
    EXPECT_EQ(Culture::Named("nn-NO").Language(), "nn");
    EXPECT_EQ(Culture::Named("fr-BE").Parent().Name(), "fr");
    EXPECT_EQ(Culture::Named("zh-CN").Language(), "zh");
    EXPECT_EQ(Culture::Named("fr-BE").RegionName(), "Belgique");
    EXPECT_THROW(Culture::Named("xx-YY"), std::invalid_argument);
    using L = DeviceLanguage;
    // Both separators are understood and the encoding is ignored. For Chinese the region decides
    // between the two scripts. The first pair is spelled out to give the list its type.
    for (auto& [name, language] : {std::pair{"nn-NO", L::Norwegian}, {"zh_TW.UTF-8", L::ChineseTraditional}, {"zh-CN", L::ChineseSimplified}, {"pt_BR", L::Portuguese}, {"sw-KE", L::Unknown}, {"C", L::English}}) {
        SetLanguageOfDevice(name);
        EXPECT_EQ(LanguageOfDevice(), language) << name;
    }
    SetLanguageOfDevice("");
    std::vector<std::string> names{"Zoé", "Émile", "emma", "Åse"};
    Culture::Named("fr-FR").Sort(names);
    // Accents and capitals count only after the letters. By bytes, emma would follow Zoé and the
    // accented names would come last.
    EXPECT_EQ(names, (std::vector<std::string>{"Åse", "Émile", "emma", "Zoé"}));
    EXPECT_EQ(Unicode::Cut("Øyvind", 0, 2), "Øy");
    // Each ill-formed byte counts as one character.
    EXPECT_EQ(Unicode::Length("a\xff\xc3"), 3u);
    EXPECT_EQ(Unicode::ToUtf16("😀").size(), 2u);
    // Taken apart, é is an e of one byte and a combining accent of two; the accent is the
    // character of category Mn below.
    EXPECT_EQ(Unicode::FormD("é").size(), 3u);
    EXPECT_EQ(Unicode::Category(Unicode::Characters(Unicode::FormD("é"))[1]), "Mn");
    EXPECT_EQ(Pattern("[^a-zA-Z0-9\\s]").Replace("Émile 7!", ""), "mile 7");
}
TEST(TextFormsTest, DatesReadBack)
{
    auto d = DateTime::Of(2015, 10, 21, 7, 28, 0);
    // A tick is a tenth of a microsecond, so this adds 0.1234567 seconds. IsoText cuts them to
    // .123, FullIsoText keeps all seven digits.
    d.ticks += 1234567;
    struct { std::string text; const char* wanted; } cases[] = {{d.ToText(), "10/21/2015 07:28:00"}, {d.IsoText(), "2015-10-21T07:28:00.123Z"}, {d.FullIsoText(), "2015-10-21T07:28:00.1234567Z"}, {d.WebText(), "Wed, 21 Oct 2015 07:28:00 GMT"}};
    for (auto& c : cases) {
        EXPECT_EQ(c.text, c.wanted);
        ASSERT_TRUE(DateTime::Parse(c.text)) << c.text;
        // Two of the forms drop the fraction, so only whole seconds are compared.
        EXPECT_EQ(DateTime::Parse(c.text)->UnixMilliseconds() / 1000, d.UnixMilliseconds() / 1000);
    }
    // A time without a zone is read as UTC: 09:28 at +02:00 is 07:28.
    EXPECT_EQ(DateTime::Parse("2015-10-21T09:28:00+02:00"), DateTime::Parse("2015-10-21T07:28:00"));
    for (auto* wrong : {"2015-02-30", "Wed, 257 Oct 2015 07:28:00 GMT", "2015-10-21T25:00:00", "10/21/2015 07:28", ""}) EXPECT_FALSE(DateTime::Parse(wrong)) << wrong;
    EXPECT_EQ(DateTime::FromUnixMilliseconds(INT64_MAX).DateText(), "12/31/9999");
    // The count of days fits an int, but its ticks would overflow 64 bits, so nothing is returned.
    EXPECT_FALSE(TimeSpan::Parse("2000000000.00:00:00"));
    EXPECT_EQ(DateTime{}.ToText(), "01/01/0001 00:00:00");
    EXPECT_EQ(TimeSpan::Parse("1.02:03:04.5")->ToText(), "1.02:03:04.5000000");
    // A missing part is less than a 0, and parts are compared as numbers, so 9 comes before 10.
    EXPECT_LT(*Version::Parse("1.2"), *Version::Parse("1.2.0"));
    EXPECT_LT(*Version::Parse("1.9.9"), *Version::Parse("1.10"));
    EXPECT_FALSE(Version::Parse("1"));
}
TEST(TextFormsTest, HashesAddressesAndArchives)
{
    EXPECT_EQ(Hashes::Base64Url(Hashes::Sha256("abc")), "ungWv48Bz-pBQUDeXa4iI7ADYaOWF3qctBD_YfIAFa0");
    EXPECT_EQ(Hashes::NewId().size(), 36u);
    auto u = Url::Parse("Veltrix://OAuth/callback?state=a%20b&code=x#f");
    EXPECT_EQ(u->scheme, "veltrix");
    EXPECT_EQ(u->Query("state"), "a b");
    // The whole name must match, not just the end of "state".
    EXPECT_FALSE(u->Query("tate"));
    EXPECT_FALSE(Url::Parse("no address"));
    char folder[] = "/tmp/archive-XXXXXX";
    ASSERT_TRUE(mkdtemp(folder));
    Files::Path at = folder;
    Files::Write(at / "a.gz", Archives::Gzip("hello"));
    Files::WriteText(at / "b.txt", "world");
    Archives::Zip({{at / "b.txt", "in/b.txt"}}, at / "c.zip");
    // Joined by &&, the commands give 0 only if each one succeeds: gunzip writes a, Python unpacks
    // d, and the two sums and the Base64 text are compared with b.txt.
    auto run = "cd " + at.string() + " && gunzip -k a.gz && python3 -c \"import zipfile; open('d', 'wb').write(zipfile.ZipFile('c.zip').read('in/b.txt'))\""
        " && echo '" + Hashes::Hex(Hashes::Sha256("world")) + "  b.txt' | sha256sum -c --status && echo '" + Hashes::Hex(Hashes::Md5("world")) + "  b.txt' | md5sum -c --status"
        " && echo '" + Hashes::Base64(Files::Read(at / "b.txt")) + "' | base64 -d | cmp - b.txt";
    EXPECT_EQ(std::system(run.c_str()), 0);
    EXPECT_EQ(Files::ReadText(at / "a") + Files::ReadText(at / "d"), "helloworld");
    EXPECT_EQ(Archives::FromGzip(Archives::Gzip("")), "");
    Files::DeleteFolder(at);
}
