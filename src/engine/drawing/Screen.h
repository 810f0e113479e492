#pragma once
#include "engine/base/Numbers.h"
#include <vector>

enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

// The picture, in pixels from its bottom left
namespace Screen {
    int Width();
    int Height();
    float DotsPerInch();
    Rect SafeArea();                                       // free of notches and rounded corners
    Orientation Turned();
    void Turn(Orientation o);                              // on a desktop this resizes the window
    void Allow(const std::vector<Orientation>& all);
    bool IsAllowed(Orientation o);
    void Resize(int width, int height);
    void SetDotsPerInch(float dots);                       // tests
    void KeepAwake(bool awake);
}
