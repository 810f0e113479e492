#pragma once
#include "Picture.h"

// Draws a picture in the background that will soon be shown so many pixels wide, so that the frame in which it comes isn't late.
// Held by whoever asks: one that has gone by then is forgotten.
void DrawAhead(const std::shared_ptr<Picture>& picture, float pixelsWide);
