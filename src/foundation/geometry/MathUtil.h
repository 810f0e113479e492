/*
 * Declares plane helpers in namespaces and a class for turned rectangles. The groups lean on one
 * another: MathUtil takes its tolerances for equal points and lengths from EqualUtil, its test of
 * two turned rectangles builds an OBB2D for each, and OBB2D goes back to MathUtil for projections
 * and bounds. The functions keep no state and report success or a number of points by their return
 * value, while OBB2D stores derived axes that have to follow its corners.
 */
#pragma once
#include "engine/base/Numbers.h"
#include <vector>

namespace Veltrix::Duvorov {
// Plane geometry. Handwriting and slicing are tuned to which tests are closed, which tolerance applies, and which
// output parameters stay untouched on failure: only those named are written.
namespace MathUtil {
    float AsPercent(float _Val);                           // kept within 0 and 1
    float Within(float _Val, float _Min, float _Max);
    int Within(int _Val, int _Min, int _Max);
    float GetAngle(Vector2 _vec1, Vector2 _vec2, bool _degreeResult = true);      // signed, counter-clockwise
    float VectorProduct(Vector2 p1, Vector2 p2);
    Vector2 ComputeOrtho(Vector2 _V0);                     // a quarter turn counter-clockwise
    Vector2 ComputePerpendicular(Vector2 _V);              // a quarter turn clockwise
    Vector2 ComputePerpendicular(Vector2 _P1, Vector2 _P2);
    Vector2 ComputeMiddle(Vector2 _P1, Vector2 _P2);
    void ComputeMediatrice(Vector2& _Dst1, Vector2& _Dst2, Vector2 _P1, Vector2 _P2);
    std::vector<int> GetArrayFromNumber(int n);            // decimal digits, the lowest first; n from 1 on
    void MinMaxVector3(const std::vector<Vector3>& _lpnt, Vector3& _min, Vector3& _max);

    float DistPntLine(Vector2 _P, Vector2 _L1, Vector2 _L2);
    float DistPntSegment(Vector2 _P, Vector2 _L1, Vector2 _L2);
    Vector2 PntProjectedOnLine(Vector2 _Src, Vector2 _P1, Vector2 _P2);
    Vector2 PntProjectedOnSegment(Vector2 _SourcePos, Vector2 _P1, Vector2 _P2);
    // Accepts the band between the perpendiculars at both ends, ends included, however far _P is
    // from the line.
    bool PntIsInsideSegmentSector(Vector2 _P, Vector2 _P1, Vector2 _P2);
    bool PntIsInsideHalfLineSector(Vector2 _P, Vector2 _P1, Vector2 _P2);
    float GetTriSurface(Vector2 _P1, Vector2 _P2, Vector2 _P3);

    bool IntersectLineLine(Vector2& _Dst, Vector2 P11, Vector2 P12, Vector2 P21, Vector2 P22);
    // Here and in the next one _Dst receives the crossing of the full lines before the bounds are
    // tested, so it may change although false is returned.
    bool IntersectSegmentLine(Vector2& _Dst, Vector2 P11, Vector2 P12, Vector2 P21, Vector2 P22);
    bool IntersectSegmentSegment(Vector2& _Dst, Vector2 P11, Vector2 P12, Vector2 P21, Vector2 P22);
    // Returns how many points there are, 0 to 2; a single touching point goes into _Dst1 and
    // leaves _Dst2 as it was.
    int IntersectLineCircle(Vector2& _Dst1, Vector2& _Dst2, Vector2 _P1, Vector2 _P2, Vector2 _Center, float _Radius);
    int IntersectCircleCircle(Vector2& _Dst1, Vector2& _Dst2, Vector2 _Center1, float _Radius1, Vector2 _Center2, float _Radius2);
    void CalculTriCercleInscrit(Vector2 _P1, Vector2 _P2, Vector2 _P3, Vector2& _center, float& _radius);

    bool PntIsInsideAngle(Vector2 _pt, Vector2 _sommit, Vector2 _v1, Vector2 _v2);
    bool PntIsInsideTriangle(Vector2 pt, Vector2 A, Vector2 B, Vector2 C);
    bool PntIsInsideConvexPolygon(Vector2 pt, const std::vector<Vector2>& _LP);
    bool AreTwoVectorAtSamePlace(Vector2 _P11, Vector2 _P12, Vector2 _P21, Vector2 _P22);
    // Takes two directions, whereas the next one takes two pairs of points; opposite directions
    // count as parallel in both.
    bool AreParallel(Vector2 _P1, Vector2 _P2, float _RadianEpsilon = 0.001f);
    // The tolerance applies to the components of unit vectors, so the segments' lengths do not
    // affect it.
    bool AreLinesParallel(Vector2 _P11, Vector2 _P12, Vector2 _P21, Vector2 _P22, float _LengthEpsilon = 0.001f);
    bool AreLinesSame(Vector2 _P11, Vector2 _P12, Vector2 _P21, Vector2 _P22);
    bool IsSegmentOnCircle(Vector2 _Center, float _Radius, Vector2 _P1, Vector2 _P2);
    bool RectIntersectRect(Vector2 _center1, Vector2 _size1, float _angle1, Vector2 _center2, Vector2 _size2, float _angle2);

    float GetLength(const std::vector<Vector2>& _LPnt);
    Vector2 ComputeGravityCenter(const std::vector<Vector2>& _LPnt);
    Vector2 GetAverage(const std::vector<Vector2>& _lPnt, int _indexS, int _indexE);
    // _indexE is exclusive, and a negative one stands for the end of the list. Fewer than three
    // points from _indexS on count as a segment without a test.
    bool IsASegment(const std::vector<Vector2>& _Lv, int _indexS = 0, int _indexE = -1);
}
namespace EqualUtil {
    constexpr float m_RadianStdEpsillon = 0.001f, m_LengthStdEpsillon = 0.001f, m_PntStdEpsillon = 0.001f;
    float UnsignedAngle(Vector2 a, Vector2 b);             // degrees
    bool AreSameDirection(Vector2 _Dir1, Vector2 _Dir2, float _RadianEpsilon = m_RadianStdEpsillon);
    bool AreSameLength(float _Length1, float _Length2, float _LengthEpsilon = m_LengthStdEpsillon);
    bool AreSamePoint(Vector2 _pnt1, Vector2 _pnt2, float _PntEpsillon = m_PntStdEpsillon);
}
namespace RectUtil {
    bool RectContainsPnt(Rect _R, Vector2 _Pos, float _Dist);
    float DistToRect(Rect _R, Vector2 _Pos);               // the larger of the two gaps
    Rect Union(Rect _R1, Rect _R2);
    bool RctCrossRct(Rect _rct1, Rect _rct2);              // rectangles that only touch do not cross
    Rect ZoomRect(Rect _Src, float _Fact);
    Rect ZoomRect(Rect _Src, float _FactW, float _FactH);
    Rect ExpandRect(Rect _Src, float _Dist);
    Rect SyncRectCenter(Rect _ToSync, Vector2 _Center);
    Vector2 GetPosFromRect(Rect _rct);
    Vector2 GetSizeFromRect(Rect _rct);
}
// A turned rectangle
class OBB2D {
public:
    // Width and height must not be zero, because the axes are divided by their squared lengths;
    // the angle is in radians.
    OBB2D(Vector2 center, float w, float h, float angle) { ComputeOBB(center, w, h, angle); }
    void ComputeOBB(Vector2 center, float w, float h, float angle);
    // Has to run again after a change to m_ACorners; it leaves m_Center alone.
    void ComputeAxes();
    const Vector2 (&Corners() const)[4] { return m_ACorners; }
    bool ContainPnt(Vector2 _pt) const;
    // Tests the axes of this box alone, so true does not prove an overlap until the other box
    // agrees as well, as Overlaps demands.
    bool Overlaps_LL(const OBB2D& _obb) const;
    bool Overlaps(const OBB2D& other) const { return Overlaps_LL(other) && other.Overlaps_LL(*this); }
    Vector2 ClosestPoint2(Vector2 _pnt) const;             // of the outline, also from inside
    Vector3 ClosestPoint3(Vector3 _pnt) const { return WithZ(ClosestPoint2(_pnt.XY()), _pnt.z); }
    // Measures to the outline: the centre of a 4 by 2 rectangle is 1 away, not 0.
    float GetDstFromPoint(Vector2 _pt) const { return Distance(ClosestPoint2(_pt), _pt); }
    float GetDstFromPoint(Vector3 _pt) const { return GetDstFromPoint(_pt.XY()); }
    Bounds GetBounds() const;
    Vector2 m_ACorners[4], m_Center, m_AAxis[2];
    // m_Origin is corner 0 projected on both axes; the box extends from there by 1 in the scale of
    // m_AAxis.
    float m_Size[2], m_Origin[2];
};
namespace SplineUtil {
    std::vector<Vector2> CreateSpline(Vector2 _P0, Vector2 _V0, Vector2 _P1, Vector2 _V1, float _LengthBetweenPoints);
    Vector2 CalcTangent(Vector2 _P0, Vector2 _P1, Vector2 _P2);
    std::vector<Vector2> CreateSpline(const std::vector<Vector2>& _LPnt, Vector2 _V0, Vector2 _VN, float _LengthBetweenPoints);
    std::vector<Vector2> CreateSpline(const std::vector<Vector2>& _LPnt, float _LengthBetweenPoints);
}
}
