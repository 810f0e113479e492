#pragma once
#include "creatures/items/BT_Generic_Item.h"

namespace Veltrix::Duvorov {
// A slab of X by Y cells: merged side by side, cut along a whole line of its grid
class BT_Blob_Item : public BT_Generic_Item {
    DESCRIBED(BT_Blob_Item)
public:
    struct SelectedCutPoint { std::string m_Name; float m_Time = 0; };
    int m_CoeffX = 1, m_CoeffY = 1;
    std::vector<SelectedCutPoint> m_LSelectedCutPoint;     // border points that the present swipe has crossed

    int GetSlicedColumn() const;                           // the inner line cut by the present swipe, or -1: a height
    int GetSlicedRow() const;                              // a width
    void CreateCutPointBlob();
    void Slice(int firstpart);

    void ManualStart() override;
    void CustomUpdate() override;                          // the held one is drawn in front of the others
    void OnDoubleTouchDown() override;                     // ten of a place become one of the next, or one becomes ten
    int GetHeight() const override { return m_CoeffY; }
};
}
