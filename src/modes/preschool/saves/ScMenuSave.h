#pragma once
#include "engine/bodies/Physics.h"
#include "engine/drawing/Text.h"
#include "foundation/touch/TouchManager.h"
#include "framework/persistence/DataPersistence.h"

namespace Veltrix::Duvorov::Core::Menus {
namespace Save {
// The dragon's games, up to a hundred. One is shown at a time, asleep in its bed: it is opened, deleted, or a new one made.
class ScMenuSave : public Component {
    DESCRIBED(ScMenuSave)
public:
    struct SaveInfo : Record {
        std::string m_Image = "Mozzles/Full/01";           // its picture, up to 09
        std::string m_Name = "Save";
        std::string m_TimeStamp = "000000";                // when it was made
        int m_Slot = 0;                                    // 0 to 99
    };
    Ref<TextLabel> m_TextInfo;
    static inline Ref<ScMenuSave> Inst;
    std::vector<SaveInfo> m_LSaveInfo;                     // in the order in which they were made
    std::vector<std::shared_ptr<Picture>> m_LSlotImages;
    static inline int m_CurrentSaveTarget = -1;            // the game that the dragon's world is played in; -1: none, nothing is saved
    int m_CurrentSaveShown = 0;                            // a place in the list; past its end: a new game
    Ref<SceneObject> m_GOSave1, m_GOSave2, m_GONewGame;
    std::shared_ptr<TouchManager> touchManager = std::make_shared<TouchManager>();
    std::shared_ptr<Nimbal::Persistence::ITextSerializor> m_Serializor;
    std::shared_ptr<Nimbal::Persistence::IDataStorage> m_Storer;
    std::string m_PathSaveInfo = "Slot_SaveInfo";
    static inline const std::string m_SlotPrefix = "SaveSlot_";

    void LoadData();
    void SaveData();
    void GenerateSlotImages();
    void MoveToTarget();                                   // shows the game at the present place
    int GetNextSmallestSlot() const;                       // -1: all are taken
    void CreateNewSlot();
    void OpenSave();
    const SaveInfo* GetSaveInfoFromSlot(int slot) const;   // null for none
    void DeleteCurrentSlot();
    void DeleteSlot_LL(int slot);
    static std::string FolderOf(int slot);                 // begins the keys of all that is saved of a game
    bool ShowsGame() const { return m_CurrentSaveShown < int(m_LSaveInfo.size()); }        // else: a new one
    static bool MayChange();                               // not while scenes change

    void Created() override;
    void Frame() override { touchManager->ManualUpdate(); }
    void Destroyed() override { touchManager->Dispose(); }
private:
    void FindLostGames();                                  // whose files are there, but which the list doesn't know
    void Choose(int slot);
};

class BT_SaveNext : public Touchable {                     // to the next game, or to the one before
    DESCRIBED(BT_SaveNext)
public:
    int m_Direction = 1;
    Ref<SpriteRenderer> m_SR;
    Ref<BallCollider> m_SphC;
    void OnTouchDown() override;
    void Created() override;
    void Frame() override;
private:
    bool LeadsOn() const;
};
class BT_TrashSlot : public Touchable {                    // deletes the game that is shown, once a grown-up has passed the gate
    DESCRIBED(BT_TrashSlot)
public:
    void OnTouchDown() override;
    void Frame() override;
};
class BT_OpenSlot : public Touchable {                     // the picture of a game
    DESCRIBED(BT_OpenSlot)
public:
    void OnTouchDown() override;
};
}
namespace Interface {
class BT_NewGame : public Touchable {
    DESCRIBED(BT_NewGame)
public:
    Ref<Save::ScMenuSave> m_MenuSave;
    Ref<TextLabel> m_Txt;
    void OnTouchDown() override;
    void Frame() override;
};
}
}
