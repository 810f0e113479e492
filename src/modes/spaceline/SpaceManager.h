#pragma once
#include "engine/content/Content.h"
#include "foundation/touch/TouchManager.h"
#include <map>

namespace Veltrix::Duvorov {
// The number line that stands upright into space: its view, and the numbers that are seen
class SpaceManager : public Component {
    DESCRIBED(SpaceManager)
public:
    static inline Ref<SpaceManager> Instance;
    float m_ZoomCoeff = 6, m_ZoomCenter = 6;               // half the height of the view, less 1; the number in its middle
    int spaceUnit = 1, nstep = 1;
    std::shared_ptr<TouchManager> m_TouchMgr;
    float m_AskedZoomCoeff = 0;                            // by fingers and wheel, in this frame
    float MinScale = 6, MaxScale = 6, MaxScroll = 0, MinScroll = 0;
    float min = 0, max = 0, range = 0;                     // in view
    std::map<int, Ref<SceneObject>> index;                 // the labels alive

    void InitTxt();
    void ActiveGoodPart();
    void SetPortionState(int min, int max, int modulo);
    std::vector<int> getNeededToBeRemoved(int min, int max, int modulo) const;
    void del(const std::vector<int>& items);
    void add(int min, int max, int modulo);
    void CreateTXT(int i);

    void Created() override;
    void Start() override;
    void Frame() override;
    void Destroyed() override;
private:
    void Zoom();
    void Scroll(float zoomed);
    void ShowView() const;
    std::shared_ptr<Template> label;
    Ref<SceneObject> labels;
};
}
