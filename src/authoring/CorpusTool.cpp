/*
 * Builds and judges a corpus of handwritten digits. A developer steps through recorded drawings,
 * sees what the recogniser makes of each and saves the right answer; BT_Stats then runs the
 * recogniser over all annotated records and writes a report. Files pass from RawData to
 * AnnotedData, and misjudged ones are copied to Error1 or Error2, where SeeResult shows the latter
 * again. The buttons work together through static fields, above all the current file and one
 * shared recogniser, and find labels by their object names. A drawing must therefore be opened
 * before it can be saved.
 */
#include "authoring/CorpusTool.h"
#include "authoring/KoGUIDraw.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/device/Input.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Text.h"
#include "handwriting/writing/BT_Toolbox_Write.h"

namespace Veltrix::Duvorov {
RESETS(BT_Menu::m_State)
RESETS(BT_KoAnalyse::m_KoFile)
RESETS(BT_KoAnalyse::CurrentFile)
RESETS(BT_KoAnalyse::CurrentFilename)
RESETS(BT_KoAnalyse::m_WhichLetter)
RESETS(BT_KoAnalyse::m_WhichScale)
RESETS(BT_KoAnalyse::m_WhichSmooth)
RESETS(BT_TargetNum::m_NumTarget)

constexpr Colour White{1, 1, 1, 1}, Red{1, 0, 0, 1};
// Null if the object is missing or has no label; Write and Tint then do nothing, so a scene may
// leave labels out.
static TextLabel* Label(const std::string& name)
{
    auto* o = Find(name);
    return o ? o->Get<TextLabel>() : nullptr;
}
static void Write(const std::string& name, const std::string& text) { if (auto* label = Label(name)) label->text = text; }
static void Tint(const std::string& name, Colour colour) { if (auto* label = Label(name)) label->colour = colour; }
// Only the first character counts: "7" gives 7, and an empty name gives None.
static int FirstDigit(const std::string& name) { return name.empty() ? BT_Stats::None : name[0] - '0'; }
// Anything but "R2" counts as 1, even a missing label.
static int ReadabilityChosen() { auto* label = Label("BT_Readability"); return label && label->text == "R2" ? 2 : 1; }

// The same file name in the folder beside its own
static Files::Path InFolder(const Files::Path& file, const char* folder) { return file.parent_path().parent_path() / folder / file.filename(); }
static bool LiesIn(const Files::Path& file, const char* folder) { return file.parent_path().filename() == folder; }
// A negative number means that nothing was found, and the caller chooses the word for it: "null"
// on the screen, "10" in a record.
static std::string NameFound(const KoRecognition& reco, const char* none) { return reco.m_NumLetterFound < 0 ? none : reco.m_LetterBk->m_LLetter[size_t(reco.m_NumLetterFound)]->m_Name; }

// ---- the mode -------------------------------------------------------------------------------------------------------------
void BT_Menu::Start()
{
    m_State = State::Annotation;
    // Looked up once, before Apply switches any of them off.
    m_Analyse = Find("Analyse");
    m_Info = Find("Info");
    m_SaveCorpus = Find("SaveCorpus");
    m_Stat = Find("BT_Stats");
    Apply();
}
void BT_Menu::PointerDown()
{
    // Goes round the three modes: after SeeResult, (2 + 1) % 3 = 0 is Annotation again.
    m_State = State((int(m_State) + 1) % 3);
    Apply();
}
// Shows either the statistics or the tools for single drawings, and in the second case loads the
// file list that belongs to the mode.
void BT_Menu::Apply()
{
    // The mode is the index, so the order must follow State.
    static const char* const names[] = {"Annotation", "CompleteStat", "SeeResult"};
    if (auto* label = object().Get<TextLabel>()) label->text = names[int(m_State)];
    bool looks = m_State != State::CompleteStat;
    for (auto* o : {&m_Analyse, &m_Info, &m_SaveCorpus}) if (*o) (*o)->SetActive(looks);
    if (m_Stat) m_Stat->SetActive(!looks);
    if (looks) BT_KoAnalyse::StartState();
}

// ---- one drawing after the other --------------------------------------------------------------------------------------------
KoRecognition& BT_KoAnalyse::Recogniser()
{
    // One for all buttons, made at its first use: BT_SaveInfo saves what the last step of
    // BT_KoAnalyse has left in it.
    static KoRecognition reco;
    return reco;
}
// The old list goes first, since each mode has its own folder. CurrentFile keeps its number; the
// next press wraps it into the new list.
void BT_KoAnalyse::StartState()
{
    m_KoFile.m_LFiles.clear();
    m_KoFile.StartFiles(BT_Menu::m_State == BT_Menu::State::SeeResult ? "Error2" : "RawData");
}
// The overlay calls back into this component, so it mustn't outlive it.
void BT_KoAnalyse::Enabled() { drawing = Drawing::AddOverlay(0, [this](Canvas& canvas) { Draw(canvas); }); }
void BT_KoAnalyse::Start()
{
    m_KoFile.StartFiles("RawData");
    // Only the button with step 0 has the letter row and the number fields.
    if (whichFile != 0) return;
    // "All" takes place 0, so the first letter of the book is choice 1. PointerDown relies on that
    // when it tests for 0.
    m_ALetterChoice = {"All"};
    for (auto& letter : Recogniser().m_LetterBk->m_LLetter) m_ALetterChoice.push_back(letter->m_Name);
    float left = float(Screen::Width()) - 100;
    fields = {NumberField{{left, 40, 100, 40}, ToText(m_WhichScale)}, NumberField{{left, 100, 100, 40}, std::to_string(m_WhichSmooth)}};
}
void BT_KoAnalyse::PointerDown()
{
    auto& files = m_KoFile.m_LFiles;
    if (files.empty()) return;
    int count = int(files.size());
    // Adding count keeps the remainder from going negative: with 5 files, a step of -1 from file 0
    // gives (0 - 1 + 5) % 5 = 4.
    CurrentFile = (CurrentFile + whichFile + count) % count;
    CurrentFilename = files[size_t(CurrentFile)];
    Log::Info("name = " + CurrentFilename.string());
    Write("BT_FileName", CurrentFilename.filename().string());

    KoFile::Info record;
    record.Parse(KoFile::ReadTxtInFile(CurrentFilename));
    Write("BT_NameTarget", "Target= " + record.m_NameLetterTarget);
    Write("BT_ReadibilityTarget", "R = " + std::to_string(record.m_ReadabilityTarget));

    auto& reco = Recogniser();
    // For "All" the typed scale and smoothing aren't used. The fixed values are those of BT_Stats,
    // so a drawing gets the same reading here as in the report.
    if (m_WhichLetter == 0) reco.AnalyseLLPnt(record.m_LLPnt, 0, 1, 3);
    else reco.AnalyseLLPnt(record.m_LLPnt, m_WhichLetter, m_WhichScale, m_WhichSmooth);
    Write("BT_NameFound2", "Found= " + NameFound(reco, "null"));
    Write("BT_ScaleFound2", "Scale = " + ToText(reco.m_ScaleLetterFound));
    Write("BT_PercentFound2", "Percent = " + ToText(reco.m_PercentLetterFound));
}
void BT_KoAnalyse::Frame()
{
    if (!HasOptions()) return;
    if (Input::ButtonWentDown()) {
        auto at = Input::PointerPosition();
        // The pointer counts from the bottom and the canvas from the top: on a screen 600 high,
        // 580 becomes 20 and lies in the row of letters.
        at.y = float(Screen::Height()) - at.y;
        // With 11 choices on a width of 1100, x = 250 gives 2.5 and so choice 2. The clamp keeps a
        // click on the right edge at the last one.
        if (at.y < 40) m_WhichLetter = std::clamp(int(at.x / float(Screen::Width()) * float(m_ALetterChoice.size())), 0, int(m_ALetterChoice.size()) - 1);
        // A click beside both fields ends the typing.
        writing = fields[0].place.Contains(at) ? 0 : fields[1].place.Contains(at) ? 1 : -1;
    }
    if (writing < 0) return;
    auto& text = fields[size_t(writing)].text;
    text += Input::Typed();
    if (Input::KeyWentDown(Key::Backspace) && !text.empty()) text.pop_back();
    // Text that doesn't read as a number stays in the field, but the last good value remains in
    // force.
    if (float scale; writing == 0 && ReadNumber(text, scale)) m_WhichScale = scale;
    if (int smooth; writing == 1 && ReadNumber(text, smooth)) m_WhichSmooth = smooth;
}
// The cells must lie where Frame looks for clicks: a row 40 high, shared evenly among the choices.
// Only the button with step 0 draws, or the others would paint the same again.
void BT_KoAnalyse::Draw(Canvas& canvas) const
{
    if (whichFile != 0) return;
    Recogniser().GUIDraw(canvas);
    if (!HasOptions()) return;
    float width = canvas.size.x / float(m_ALetterChoice.size());
    auto cell = [&](Rect place, const std::string& text, bool chosen) {
        KoGUIDraw::DrawRect(canvas, place, chosen ? Red : Colour{0.2f, 0.2f, 0.3f, 1});
        canvas.Frame(place, White);
        canvas.Text(text, {place.x + 4, place.y + 10}, 16, White);
    };
    for (size_t i = 0; i < m_ALetterChoice.size(); ++i) cell({width * float(i), 0, width, 40}, m_ALetterChoice[i], int(i) == m_WhichLetter);
    for (size_t i = 0; i < fields.size(); ++i) cell(fields[i].place, fields[i].text, int(i) == writing);
}

// ---- what the developer says of it ----------------------------------------------------------------------------------------------
void BT_TargetNum::PointerDown()
{
    // The choice is shared by all target buttons, so each press colours all eleven labels anew and
    // the earlier choice loses its red. -1 stands for no digit.
    m_NumTarget = m_ThisNumTarget;
    Tint("BT_TargetNope", m_NumTarget == -1 ? Red : White);
    for (int i = 0; i < 10; ++i) Tint("BT_Target" + std::to_string(i), i == m_NumTarget ? Red : White);
}
// The label's text is itself the stored choice: ReadabilityChosen reads it when a drawing is
// saved, so both must use the same words.
void BT_Readability::PointerDown()
{
    auto* label = object().Get<TextLabel>();
    if (label && label->text == "R1") label->text = "R2";
    else if (label && label->text == "R2") label->text = "R1";
}
void FlashingButton::PointerDown()
{
    m_LastMouseDown = Now();
    Press();
}
void FlashingButton::Frame()
{
    // A negative time means not pressed yet. After a press at 10.0 the label is red until 10.3.
    if (auto* label = object().Get<TextLabel>()) label->colour = m_LastMouseDown >= 0 && Now() < m_LastMouseDown + 0.3f ? Red : White;
}
void BT_SaveInfo::Press()
{
    if (BT_KoAnalyse::CurrentFilename.empty()) return;
    // Stays 0 if saving throws, and becomes 1 only when the record has been written.
    m_NbLastResult = 0;
    BT_KoAnalyse::Recogniser().SaveResultLocal("AnnotedData", std::to_string(BT_TargetNum::m_NumTarget), ReadabilityChosen());
    m_NbLastResult = 1;
    // Only a drawing from RawData is moved away. If the same one is saved a second time, it has
    // already gone from there and the move is left out.
    if (auto& raw = BT_KoAnalyse::CurrentFilename; LiesIn(raw, "RawData") && Files::Exists(raw)) {
        auto done = InFolder(raw, "RawDataTmp");
        Files::Move(raw, done);
        Log::Info(done.string());
    }
    // Goes on as if BT_Next had been pressed, which also replaces CurrentFilename; so this must
    // come after the move.
    if (auto* next = m_GoToNext ? Find("BT_Next") : nullptr) if (auto* button = next->Get<BT_KoAnalyse>()) button->PointerDown();
}
void BT_SaveCancel::Press()
{
    if (BT_Menu::m_State == BT_Menu::State::Annotation) {
        // The name is taken out as it is used, so a second press deletes nothing more: only the
        // last save can be taken back.
        if (auto last = std::exchange(KoFile::m_LastSavedFileName, ""); !last.empty()) Files::Delete(last);
    } else if (BT_Menu::m_State == BT_Menu::State::SeeResult && !BT_KoAnalyse::CurrentFilename.empty()) {
        auto& file = BT_KoAnalyse::CurrentFilename;
        Files::Delete(file);
        // The annotated record goes too, or the next run would count the drawing again.
        if (LiesIn(file, "Error2")) Files::Delete(InFolder(file, "AnnotedData"));
    }
}
void BT_Clear::Press()
{
    for (int i = 0; i < 4; ++i)
        if (auto* box = Find("Box" + std::to_string(i))) if (auto* pad = box->Get<Core::Menus::Interface::Toolbox::BT_Toolbox_Write>()) pad->ClearLLPntParticle();
}

// ---- the whole corpus -----------------------------------------------------------------------------------------------------------------
static void DeleteRecords(const char* folder)              // the tool's own, nothing else that may lie there
{
    auto path = KoFile::GetDir() / folder;
    if (!Files::FolderExists(path)) return;
    for (auto& file : Files::List(path)) if (file.extension() == ".txt" && Files::ReadText(file).starts_with(KoFile::Info::Version)) Files::Delete(file);
}
void BT_Stats::ClearResult()
{
    for (auto& row : m_MatrixRes) std::ranges::fill(row, 0);
    m_GlobalNum = m_GlobalNumReco = m_GlobalNumGiveError1 = m_GlobalNumGiveError2 = 0;
}
// A press during a run is ignored. Without annotated records it ends before the deletion, so the
// error folders of the last run stay.
void BT_Stats::PointerDown()
{
    if (m_DoAnalysis) return;
    m_KoFile.StartFiles("AnnotedData");
    if (m_KoFile.m_LFiles.empty()) return;
    // Frame counts up before it reads, so -1 makes file 0 the first.
    m_CurrentFile = -1;
    m_DoAnalysis = true;
    DeleteRecords("Error1");
    DeleteRecords("Error2");
}
// Takes one file in each frame, so the screen stays alive during a long run. With 3 files the
// fourth frame finds the end and writes the report.
void BT_Stats::Frame()
{
    if (!m_DoAnalysis) return;
    if (++m_CurrentFile >= int(m_KoFile.m_LFiles.size())) {
        m_DoAnalysis = false;
        return WriteReport();
    }
    auto& file = m_KoFile.m_LFiles[size_t(m_CurrentFile)];
    KoFile::Info record;
    record.Parse(KoFile::ReadTxtInFile(file));
    m_Reco.AnalyseLLPnt(record.m_LLPnt, 0, 1, 3);
    record.m_LetterFound = m_Reco.m_NumLetterFound >= 0;
    record.m_NameLetterFound = NameFound(m_Reco, "10");
    record.m_ScaleLetterFound = m_Reco.m_ScaleLetterFound;
    Count(record, file);
}
// Sorts one reading into the counts. Target 4 read as 4 is a success, and read as 9 it goes to row
// 4, column 9 and to Error2. If nothing is found in a 4 of readability 1, it goes to Error1 and
// not into the matrix; with readability 2 it goes to column None and to Error2.
void BT_Stats::Count(const KoFile::Info& record, const Files::Path& file)
{
    int found = record.m_LetterFound ? FirstDigit(record.m_NameLetterFound) : None;
    int is = record.m_NameLetterTarget == "-1" ? None : FirstDigit(record.m_NameLetterTarget);
    // Such a target would index outside the matrix, so the record is logged and left out of every
    // count.
    if (is < 0 || is > None) return Log::Error(file.filename().string() + " is no digit: " + record.m_NameLetterTarget);
    ++m_GlobalNum;
    // The first test matters for a drawing that is meant to be no digit: finding nothing there is
    // right and counts as a success below.
    if (found != is && record.m_ReadabilityTarget == 1 && found == None) {
        ++m_GlobalNumGiveError1;
        return Files::Copy(file, InFolder(file, "Error1"));
    }
    ++m_MatrixRes[is][found];
    if (found == is) { ++m_GlobalNumReco; return; }
    ++m_GlobalNumGiveError2;
    Files::Copy(file, InFolder(file, "Error2"));
}
void BT_Stats::WriteReport() const
{
    std::string text;
    // The share is a fraction of all counted records: 45 of 50 gives 0.9.
    auto line = [&](const char* name, int count) { text += name + std::to_string(count) + "   % = " + ToText(float(count) / float(m_GlobalNum)) + "\r\n"; };
    text += "NbNum = " + std::to_string(m_GlobalNum) + "\r\n";
    line("NbNumReco = ", m_GlobalNumReco);
    line("NbNumError2 = ", m_GlobalNumGiveError2);
    line("NbNumError1 = ", m_GlobalNumGiveError1);
    text += "\r\n";
    // Rows are the targets and columns what was found, with None last in both. Error1 records
    // aren't in it, so its sum can be less than NbNum.
    for (int is = 0; is <= None; ++is) {
        text += std::to_string(is) + "\t\t:";
        for (int count : m_MatrixRes[is]) text += std::to_string(count) + ";\t";
        text += "\r\n";
    }
    auto now = DateTime::Now().Split();
    // The time in the name gives each run its own report, and the padding zeros make the order by
    // name the order by time.
    KoFile::SaveTxtInFile(text, KoFile::GetDir() / "Result" / Format("Res_{0:0000}{1:00}{2:00}_{3:00}{4:00}{5:00}.txt", now.year, now.month, now.day, now.hour, now.minute, now.second));
}
DESCRIBE(BT_Menu, Component) {}
DESCRIBE(BT_KoAnalyse, Component) { FIELDS(whichFile) }
DESCRIBE(BT_TargetNum, Component) { FIELDS(m_ThisNumTarget) }
DESCRIBE(BT_Readability, Component) {}
DESCRIBE(BT_SaveInfo, Component) { FIELDS(m_GoToNext) }
DESCRIBE(BT_SaveCancel, Component) {}
DESCRIBE(BT_Clear, Component) {}
DESCRIBE(BT_Stats, Component) { MARKED(NotStored, m_GlobalNum, m_GlobalNumReco, m_GlobalNumGiveError1, m_GlobalNumGiveError2, m_DoAnalysis) }
}
