/*
 * Lets the player leaf through the item templates and drop a copy of the chosen one into the
 * world. Created keeps an inactive copy of each usable template, IncrmentIndex moves the choice,
 * and CreateItem copies the chosen one again.
 */
#include "sandbox/toolbox/ItemWarp.h"
#include "engine/content/Content.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
void BT_ToolBox_ItemWarp::Created()
{
    for (auto& item : Content::InFolder<Template>("Prefab/Item")) {
        if (!item->root->Get<AccessoireBase>() || !item->root->Child("Renders/Front")) continue;
        CopyPlace below;
        below.parent = &m_ItemRender->object();
        below.active = false;
        m_LItem.emplace_back(Copy(item, below));
    }
    // A step of 0 shows the first item, or the empty picture if none was found.
    IncrmentIndex(0);
}
void BT_ToolBox_ItemWarp::IncrmentIndex(int step)
{
    int count = int(m_LItem.size());
    if (count == 0) return SetCurrentItem(nullptr);
    // Wraps both ways: with 3 items, a step of -1 from index 0 leads to 2.
    m_CurrentIndex = ((m_CurrentIndex + step) % count + count) % count;
    SetCurrentItem(m_LItem[size_t(m_CurrentIndex)].get());
}
void BT_ToolBox_ItemWarp::SetCurrentItem(SceneObject* item)
{
    m_CurrentItem = item;
    auto* front = item ? item->Child("Renders/Front") : nullptr;
    auto* drawn = front ? front->Get<Renderer>() : nullptr;
    m_ItemRender->material = drawn ? drawn->material : m_EmptyMat;
}
void BT_ToolBox_ItemWarp::CreateItem()
{
    if (!m_CurrentItem) return;
    CopyPlace spot;
    spot.position = (m_SpawnPos ? *m_SpawnPos : object()).Position();
    spot.rotation = Vector3{};
    spot.parent = Find("World");
    // The kept copy is inactive, so its copy has to be switched on.
    spot.active = true;
    Copy(m_CurrentItem, spot)->SetLocalScale({1, 1, 1});
}

DESCRIBE(BT_ToolBox_ItemWarp, Component) { FIELDS(m_ItemRender, m_SpawnPos, m_EmptyMat) }
DESCRIBE(BT_ToolBox_ItemSelector, Component) { FIELDS(m_ItemWarp, m_Increment) }
}
