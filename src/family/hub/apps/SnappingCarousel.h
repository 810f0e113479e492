#pragma once
#include "engine/widgets/Widget.h"

namespace Tamboro::Family::Hub {
// A row of entries that a finger pushes along. Let go, it glides on and comes to rest with one of them in the middle.
class SnappingCarousel : public ScrollView {
    DESCRIBED(SnappingCarousel)
public:
    void AddLast(SceneObject& entry, float marginBefore, float marginAfter);       // entries lie below `content`
    SceneObject* ClosestItem() const;
    void SnapTo(const SceneObject& entry);
    bool Flies() const { return std::abs(Place() - goal) > 100; }
    void PressBegan(Vector2 at) override;
    void Dragged(Vector2 at) override;
    void PressEnded(Vector2 at, bool inside) override;
    void Frame() override;
private:
    struct Entry { Ref<SceneObject> object; float at; };   // from the first one's middle
    const Entry* Closest(float to) const;
    float Place() const { return -content->offsetMin.x; }
    float LastPlace() const { return entries.empty() ? 0 : entries.back().at; }
    void SetPlace(float place);
    std::vector<Entry> entries;
    float end = 0, goal = 0;
    bool isHeld = false;
};
}
