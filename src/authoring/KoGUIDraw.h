#pragma once
#include "engine/drawing/Canvas.h"

namespace Veltrix::Duvorov {
// Plain shapes on a developer's screen; pixels from the upper left
struct KoGUIDraw {
    static void DrawPnt(Canvas& canvas, Vector2 _Where, float _Width, Colour _col);
    static void DrawRect(Canvas& canvas, Rect _R, Colour _col) { canvas.Box(_R, _col); }
    static void DrawLine(Canvas& canvas, Vector2 _P1, Vector2 _P2, float _Width, Colour _col) { canvas.Line(_P1, _P2, _col, _Width); }
    static void DrawCircle(Canvas& canvas, Vector2 _Center, float _Radius, float _Width, Colour _Color);       // one side for each pixel of the radius
};
}
