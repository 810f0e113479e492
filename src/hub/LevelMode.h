#pragma once
#include "creatures/Neighbours.h"
#include "engine/drawing/Picture.h"
#include "foundation/actions/ActionBase.h"
#include "shell/progress/ProfileStatus.h"

namespace Veltrix::Duvorov {
// A game whose levels are chosen on the curtain: list, buttons and curtain ask and tell it these things.
// Picture puzzle, ladder and runner each put themselves into `Instance` in `Created`.
struct ILevelMode : Neighbour<ILevelMode> {
    using LevelStatus = Core::Progression::LevelStatus;
    virtual LevelStatus::GameType Kind() const = 0;        // chooses table, statuses and remembered page
    virtual std::string LoadedLevel() const = 0;           // file name of the level behind the curtain, "" for none
    virtual void StartLevel(const std::string& level) = 0; // chosen by the child: load it and report its start. BT_ListPuzzle::Inst has its entry and status.

    virtual int Stars(const LevelStatus& status) const { return status.m_NbrStars; }       // the runner reads its star code at the chosen difficulty
    virtual std::shared_ptr<Picture> StarPicture() const { return nullptr; }               // null: the star of the template
    virtual bool WinAnimationPlays() const { return false; }
    virtual bool IsTrial() const { return false; }         // opened by a developer's tool: nothing is won or paid

    // The curtain. Both are told as it begins to move, `Covered` only when it has arrived.
    virtual void CurtainFalls() {}                         // answer no fingers, hide the tools
    virtual void CurtainRises() {}                         // play on; restart a run that waits for it
    virtual void Covered(bool) {}
    virtual void WhileCovered() {}                         // in every frame
    virtual void CurtainIsPulled() {}                      // by the child: it needs not come down by itself any more
    virtual void CoinsAreIn() {}                           // the curtain rises by itself: the last coin lies in the purse

    // A panel under the curtain that comes and goes with it, as the runner's difficulty; null without one
    virtual bool HasUnderCurtain() const { return false; }
    virtual Action ShowUnderCurtain() { return nullptr; }
    virtual Action HideUnderCurtain() { return nullptr; }
};
// The hand that points at the next chapter on the strip
struct INextChapterHand : Neighbour<INextChapterHand> { virtual void Go() = 0; };
}
