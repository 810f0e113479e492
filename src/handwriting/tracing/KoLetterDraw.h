#pragma once
#include "engine/base/Numbers.h"
#include <string>
#include <vector>

namespace Veltrix::Duvorov {
// The path that a finger follows to write a digit, or several digits side by side. Units are pixels of the panel on which
// it was drawn, y downward; the tracing pad puts (128, 158) in its middle and makes 3 world units of 130.
class KoLetterDraw {
public:
    struct Point {                                         // as stored
        float x = 0, y = 0;
        Vector2 ToVector2() const { return {x, y}; }
        static Point FromVector2(Vector2 v) { return {v.x, v.y}; }
        static std::vector<Point> LPointFromLVec(const std::vector<Vector2>& points);
        static std::vector<Vector2> LVecFromLPoint(const std::vector<Point>& points);
    };
    struct Stroke {
        std::vector<Vector2> m_LPntFrame, m_LPntSpline;    // as drawn, and the smooth path through it
        Colour m_Color{0, 0, 0, 0};
        void ComputeSpline();
        Stroke Copy(float dx, float dy) const;
    };
    static constexpr float m_LengthBetweenPoints = 10;
    std::string m_Name;
    int m_NbLetter = 1;
    std::vector<Stroke> m_LStroke;

    void LoadLPnt();
    void SaveLPnt() const;                                 // for the path editor
    void AddPnt(float x, float y, int stroke);
    void ClearLStroke();
    int GetNbStroke() const { return int(m_LStroke.size()); }
    const Stroke& GetStroke(int i) const { return m_LStroke[size_t(i)]; }
    Colour GetStrokeColor(int i) const { return GetStroke(i).m_Color; }
    int GetNbSplinePntInStroke(int i) const { return int(GetStroke(i).m_LPntSpline.size()); }
    Vector2 GetSplinePntInStroke(int i, int j) const { return GetStroke(i).m_LPntSpline[size_t(j)]; }
    int GetNbSplinePnt() const;
    Vector2 GetSplinePnt(int n, Colour& colour) const;     // through all strokes; past the end 0 0, and the colour stays
    Vector2 GetFirstSplinePnt(Colour& colour) const;
    int GetStrokeNum(int n) const;                         // of the stroke with that point, or -1
    void SetAllStrokeColor(Colour colour);
    void Concat(const KoLetterDraw& other, float dx, float dy);      // puts the other one's strokes in front
    int GetNbLetter() const { return m_NbLetter; }
};
}
