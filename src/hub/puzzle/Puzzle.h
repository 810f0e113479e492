#pragma once
#include "engine/content/Content.h"
#include "hub/puzzle/PuzzlePiece.h"
#include "shell/progress/PuzzleConfig.h"

namespace Veltrix::Duvorov {
namespace Core::Menus::Interface::Toolbox { class ToolBox; }

namespace Core::PreSchool {
// A picture cut into pieces. The child builds a rod of a piece's number and drops it there; with the last piece the picture is whole.
class Puzzle : public Component, public IConfigurable {
    DESCRIBED(Puzzle)
public:
    std::vector<Ref<PuzzlePiece>> m_LPieces;               // the order of every search
    std::map<PuzzlePiece*, std::vector<Ref<PuzzlePiece>>> m_DNeighborhood;
    std::vector<PuzzlePiece*> m_LPiecesTmp;                // that the present wave has reached
    std::shared_ptr<Template> m_Particles;                 // thrown where a piece bounces
    Ref<BT_Generic_Item> m_CurrentNum;                     // the one in hand that moves
    Ref<PuzzlePiece> m_CurrentPzp;                         // at which it aims
    Ref<SceneObject> m_Link;                               // the thread between the two
    std::map<PuzzlePiece*, Ref<SceneObject>> m_DPictoCenter;
    bool m_Finished = false;                               // all pieces were filled while it took input
    ActionMgr m_ActMgr;
    bool IsResponsive = true;
    std::vector<Ref<Menus::Interface::Toolbox::ToolBox>> tab;      // hidden while it takes no input

    const std::vector<Ref<PuzzlePiece>>& LPieces() const { return m_LPieces; }
    bool Finished() const { return m_Finished; }
    void RegisterPieces(PuzzlePiece* piece);
    bool IsComplete() const;
    std::vector<PuzzlePiece*> GetFreePiece() const;
    void PiecesInputResponsive(bool value);
    void ComputeEndAction();                               // won: all pieces bounce, two Mozzles cheer
    Bounds ComputeBoundPuzzle() const;

    bool CanConfig(const IConfig* conf) const override { return dynamic_cast<const PuzzleConfig*>(conf); }
    std::shared_ptr<IConfig> GetConfig() const override;
    void Configure(const std::shared_ptr<IConfig>& config) override;
    static void DeclareKnowledgeMapFillSlot(PuzzlePiece::DisplayType type, int value);

    void ComputeAction(PuzzlePiece* piece, float power, float wait);
    Action ActionZoomPiece(PuzzlePiece* piece, float power, bool sound, const std::string& soundName);

    void Start() override;
    void Frame() override;
    void LateFrame() override;
    void PhysicsStep() override { m_ActMgr.FixedUpdate(); }
    void Destroyed() override;
private:
    void ComputeNeighborhood();
    void Wave(PuzzlePiece* piece, int generation, float power, float wait);

    PuzzlePiece* FindTarget(Vector2 at) const;
    void AimAt(PuzzlePiece& piece, Vector2 at);
    void ForgetTarget();
    void HideLink();
    void DrawLink(Vector2 from, Vector2 to);

    struct Held {                                          // by a finger; there may be several
        Ref<BT_Generic_Item> item;
        Vector2 from, at;                                  // where it was taken, and is now
    };
    void FollowHands();
    void PickUp();
    void NoteMoves();
    void LetGo(const Held& held);
    PuzzlePiece* PieceUnder(const Held& held) const;
    PuzzlePiece* GetPzP(Vector2 at, int value) const;
    void Fill(PuzzlePiece& piece);
    std::vector<Held> inHands;
};
}
}
