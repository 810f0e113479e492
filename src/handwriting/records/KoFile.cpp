/*
 * Keeps handwritten drawings as text records, one drawing to a file. ToString and Parse are two
 * halves of one format: they write and read the same lines in the same order, so a change to one
 * needs its match in the other. Parse draws its lines in turn from RecordLines, which throws
 * Failure when one is absent or malformed. StartFiles lists a folder's files, and SaveInfo names a
 * new file after the target and the time.
 */
#include "handwriting/records/KoFile.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "foundation/files/FileSystemUtil.h"

namespace Veltrix::Duvorov {
// Without a 0 in front of the point
static std::string Decimals(float v, const char* pattern)
{
    auto text = ToText(double(v), pattern);
    // The sign is stepped over first: "-0.5000" becomes "-.5000", while "12.0000" stays as it is.
    auto digit = size_t(text.starts_with('-'));
    return text.substr(digit).starts_with("0.") ? text.erase(digit, 1) : text;
}
static std::vector<std::string> Split(const std::string& text, const char* at)
{
    // n separators give n + 1 pieces, empty ones included. Even an empty text yields one piece, so
    // lines[0] in Parse exists.
    std::vector<std::string> all;
    for (size_t from = 0, to; from <= text.size(); from = to + 1) {
        to = std::min(text.find_first_of(at, from), text.size());
        all.push_back(text.substr(from, to - from));
    }
    return all;
}
std::string KoFile::Info::ToString() const
{
    std::string text;
    auto line = [&](const std::string& s) { text += s + "\r\n"; };
    line(Version);
    line(std::to_string(m_LLPnt.size()));
    for (auto& stroke : m_LLPnt) {
        std::string points;
        for (auto p : stroke) points += (points.empty() ? "(" : ";(") + Decimals(p.x, "0.0000") + "," + Decimals(p.y, "0.0000") + ")";
        line(std::to_string(stroke.size()));
        line(points);
    }
    line(m_LetterFound ? "True" : "False");
    line(m_NameLetterFound);
    line(ToText(m_ScaleLetterFound));
    line(m_TimeOfWriting.ToText());
    line(m_NameLetterTarget);
    line(std::to_string(m_ReadabilityTarget));
    return text;
}
std::string KoFile::Info::RemoveSlashR(std::string text)
{
    std::erase(text, '\r');
    return text;
}
void KoFile::Info::MoveLetter(float dx, float dy)
{
    for (auto& stroke : m_LLPnt) for (auto& p : stroke) p += Vector2{dx, dy};
}

// The lines of a record, one after the other
struct RecordLines {
    std::vector<std::string> lines;
    size_t next = 0;
    // Text() has already moved next past the line it returned, so next is that line's number
    // counted from 1.
    [[noreturn]] void Fail(const char* wanted) const { throw Failure("line " + std::to_string(next) + " of a drawing: no " + wanted); }
    const std::string& Text()
    {
        if (next >= lines.size()) Fail("text");
        return lines[next++];
    }
    template<class N> N Number()
    {
        N n{};
        if (!ReadNumber(Text(), n)) Fail("number");
        return n;
    }
    bool Bool()
    {
        auto text = Text();
        for (auto& c : text) c = char(std::tolower(c));
        if (text != "true" && text != "false") Fail("bool");
        return text == "true";
    }
    DateTime Time()
    {
        auto t = DateTime::Parse(Text());
        if (!t) Fail("date");
        return *t;
    }
    Vector2 Point(const std::string& piece) const
    {
        // "(.5000,1.0000)" splits into "", ".5000", "1.0000" and "", hence parts 1 and 2.
        auto parts = Split(piece, "(),;");
        Vector2 p;
        if (parts.size() < 3 || !ReadNumber(parts[1], p.x) || !ReadNumber(parts[2], p.y)) Fail("point");
        return p;
    }
};
void KoFile::Info::Parse(const std::string& text)
{
    RecordLines in{Split(RemoveSlashR(text), "\n")};
    bool present = in.lines[0] == Version;                 // older records have neither this line nor a target
    if (present) ++in.next;
    m_LLPnt.clear();
    int strokes = in.Number<int>(), count = 0;
    Vector2 sum;
    for (int s = 0; s < strokes; ++s) {
        int n = in.Number<int>();
        auto pieces = Split(in.Text(), ";");
        // The count decides: pieces beyond n are ignored, too few end in Failure. An empty stroke,
        // written as 0 and a blank line, logs 0 against 1 and still loads.
        if (n != int(pieces.size())) Log::Info("Error in reading NbPnt NbPnt = " + std::to_string(n) + " Pnt.Lentgh = " + std::to_string(pieces.size()));
        auto& stroke = m_LLPnt.emplace_back();
        for (int i = 0; i < n; ++i, ++count) {
            if (i >= int(pieces.size())) in.Fail("point");
            stroke.push_back(in.Point(pieces[size_t(i)]));
            sum += stroke.back();
        }
    }
    // Brings the mean of all points to (-2, 10): points (4, 0) and (8, 4) have the mean (6, 2) and
    // shift by (-8, 8). Without points there is no mean to divide for.
    if (count) MoveLetter(-2 - sum.x / float(count), 10 - sum.y / float(count));
    m_LetterFound = in.Bool();
    m_NameLetterFound = in.Text();
    m_ScaleLetterFound = in.Number<float>();
    m_TimeOfWriting = in.Time();
    if (!present) return;
    m_NameLetterTarget = in.Text();
    m_ReadabilityTarget = in.Number<int>();
}

Files::Path KoFile::GetDir() { return FileSystemUtil::GetExternDataPath(); }
void KoFile::StartFiles(const std::string& folder)
{
    // Once a folder has yielded files, later calls change nothing; after a missing or empty one
    // the next call tries again.
    if (!m_LFiles.empty()) return;
    auto path = GetDir() / folder;
    if (!Files::FolderExists(path)) return Log::Info("Directory inexistant: " + path.string());
    for (auto& file : Files::List(path)) if (file.string().find("DS_Store") == std::string::npos) m_LFiles.push_back(file);
}
void KoFile::SaveInfo(const std::string& folder, const Info& record)
{
    auto name = record.m_NameLetterTarget.empty() ? "Nope_" : record.m_NameLetterTarget + "_" + Decimals(float(record.m_ReadabilityTarget), "0.0") + "_";
    name += DateTime::Now().ToText();
    // Target 7 with readability 3 begins "7_3.0_". A "/" or ":" turns into "_", so the name stays
    // a single path component.
    for (auto& c : name) if (!std::isalnum(static_cast<unsigned char>(c)) && c != '-' && c != '.') c = '_';
    auto file = GetDir() / folder / (name + ".txt");
    for (int i = 2; Files::Exists(file); ++i) file = GetDir() / folder / (name + "_" + std::to_string(i) + ".txt");       // two in one second
    m_LastSavedFileName = file.string();
    SaveTxtInFile(record.ToString(), file);
}
}
