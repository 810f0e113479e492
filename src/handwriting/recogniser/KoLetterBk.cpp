/*
 * Builds the bank of model digits that drawings are compared with. Start goes through a table of
 * lines, curves and loops, makes one letter for each row and publishes the full bank as Inst. Each
 * letter sorts its strokes, adds up their length and works out the links between them once, so
 * that a search can reuse them. Several rows may stand for the same digit.
 */
#include "handwriting/recogniser/KoLetterBk.h"
#include <algorithm>
#include <stdexcept>

namespace Veltrix::Duvorov {
using Strokes = KoLetterPto::Strokes;

KoLetterPto::KoLetterPto(std::string name, const Strokes& features) : m_Name(std::move(name))
{
    auto isCurve = [](auto& f) { return dynamic_cast<KoStrokeCurve*>(f.get()) != nullptr; };
    m_LStroke = features;
    // Must come before ComputeLinks, whose rows and columns follow this order. The letter "2" is
    // given as two lines and a curve, and is kept as the curve and then the two lines in their old
    // order.
    std::stable_partition(m_LStroke.begin(), m_LStroke.end(), isCurve);
    for (auto& f : m_LStroke) m_Length += f->GetLength();
    // The tolerance is static, and searches set it to a value of their own scale, so it is set
    // again for each letter before its links are computed.
    KoRecoRelationFunc::SetDistEquality(0.05f);
    m_LLStrokeLink = KoRecoRelationFunc::ComputeLinks(m_LStroke);
}
int KoLetterPto::GetNum() const
{
    if (m_Name.empty()) return -1;
    if (m_Name[0] < '0' || m_Name[0] > '9') throw std::invalid_argument("the name of a letter begins with its digit");
    // Only the first character counts: "12" gives 1 and "45" gives 4.
    return m_Name[0] - '0';
}
size_t KoLetterPto::NbLinesIfOnlyLines() const
{
    // The letter "4" gives 3 and "12" gives 1, while "2" gives 0 because of its curve. A letter
    // without strokes gives 0 as well.
    return std::ranges::all_of(m_LStroke, [](auto& f) { return dynamic_cast<KoStrokeLine*>(f.get()); }) ? m_LStroke.size() : 0;
}
std::shared_ptr<KoLetterPto> KoLetterBk::CreateLetter(const std::string& name, const Strokes& features)
{
    // Names are not checked for duplicates; the letters keep the order in which they were added.
    // The caller shares ownership with the bank.
    m_LLetter.push_back(std::make_shared<KoLetterPto>(name, features));
    return m_LLetter.back();
}

static std::shared_ptr<KoStrokeBase> Line(float x1, float y1, float x2, float y2) { return std::make_shared<KoStrokeLine>(x1, y1, x2, y2); }
static std::shared_ptr<KoStrokeBase> Curve(float x, float y, float opensFrom, float opensTo) { return std::make_shared<KoStrokeCurve>(x, y, opensFrom, opensTo); }
static std::shared_ptr<KoStrokeBase> Loop(float x, float y, float radius) { return std::make_shared<KoStrokeLoop>(x, y, radius); }

std::shared_ptr<KoLetterBk> KoLetterBk::Start()
{
    // A further way of writing a digit needs its own row, with a name that starts with that digit.
    // "22" has the same two lines as "2" but a loop on top instead of a curve.
    const struct { const char* name; Strokes features; } letters[] = {
        {"0", {Loop(0, 0.75f, 0.6f)}},
        {"1", {Line(0, 0, 0, 1.5f), Line(0, 1.5f, -0.3f, 1.2f)}},
        {"12", {Line(0, 0, 0, 1.5f)}},
        {"2", {Line(-0.5f, 0, 0.5f, 0), Line(-0.5f, 0, 0, 0.5f), Curve(0, 1, 150, 270)}},
        {"22", {Line(-0.5f, 0, 0.5f, 0), Line(-0.5f, 0, 0, 0.5f), Loop(0, 1, 0.3f)}},
        {"23", {Curve(0.3f, 0.3f, 0, 90), Curve(0, 1, 150, 280)}},
        {"24", {Loop(-0.5f, 0, 0.2f), Line(-0.5f, 0, 0, 0.5f), Curve(0, 1, 150, 280)}},
        {"3", {Curve(0.2f, 0.4f, 110, 225), Curve(0.2f, 1.1f, 135, 250)}},
        {"4", {Line(-0.5f, 0.5f, 0.25f, 1.5f), Line(0.25f, 1.5f, 0.25f, 0), Line(-0.5f, 0.5f, 0.5f, 0.5f)}},
        {"41", {Loop(0, 1, 0.4f), Line(-0.5f, 0.5f, 0.25f, 1.5f), Line(0.25f, 1.5f, 0.25f, 0), Line(-0.5f, 0.5f, 0.5f, 0.5f)}},
        {"42", {Line(-0.5f, 0.5f, 0, 1.5f), Line(0.25f, 0.8f, 0.25f, 0), Line(-0.5f, 0.5f, 0.5f, 0.5f)}},
        {"43", {Line(-0.5f, 0.5f, 0, 1.5f), Line(0.5f, 0.8f, 0.5f, 0), Line(-0.5f, 0.5f, 0.5f, 0.5f)}},
        {"44", {Line(-0.5f, 0.5f, 0, 1.5f), Line(0.5f, 0.5f, 0.5f, 0), Line(-0.5f, 0.5f, 0.5f, 0.5f)}},
        {"45", {Curve(-0.3f, 0.6f, 0, 90), Line(-0.35f, 0.6f, 0, 1.5f), Line(0.25f, 0.8f, 0.25f, 0)}},
        {"5", {Line(-0.5f, 1.5f, 0.5f, 1.5f), Line(-0.5f, 1.5f, -0.5f, 1), Curve(0, 0.5f, 135, 225)}},
        {"52", {Curve(0, 1, -60, 45), Curve(0, 0.5f, 120, 225), Line(-0.4f, 1.5f, 0.4f, 1.5f)}},
        {"6", {Loop(0, 0.35f, 0.3f), Curve(0, 1.1f, -90, 0)}},
        {"62", {Loop(0, 0.35f, 0.3f), Line(-0.3f, 0.65f, 0, 1.5f)}},
        {"7", {Line(-0.3f, 0, 0.3f, 1.5f), Line(-0.3f, 1.5f, 0.3f, 1.5f)}},
        {"72", {Line(-0.3f, 0, 0.3f, 1.5f), Line(-0.3f, 1.5f, 0.3f, 1.5f), Line(-0.3f, 0.7f, 0.3f, 0.7f)}},
        {"8", {Loop(0, 0.35f, 0.3f), Loop(0, 1.15f, 0.3f)}},
        {"9", {Loop(0, 1.15f, 0.3f), Curve(0.2f, 0.35f, 90, 180)}},
        {"92", {Loop(0, 1.15f, 0.3f), Line(0.3f, 0.85f, 0, 0.45f)}},
        {"93", {Loop(0, 1.15f, 0.3f), Line(0.3f, 1.15f, 0.3f, 0.2f)}}};
    auto bank = std::make_shared<KoLetterBk>();
    for (auto& l : letters) bank->CreateLetter(l.name, l.features);
    // Set only once the bank is full, so an exception while building leaves the former bank in
    // place. Whoever still holds that one keeps it alive.
    Inst = bank;
    return bank;
}
}
