#pragma once
#include "engine/base/Numbers.h"
#include "engine/content/Types.h"
#include "framework/persistence/DataPersistence.h"

// What a world file holds
namespace Veltrix::Duvorov::Core::Menus::Teacher {
struct Data_Element : Record { std::string m_Type; };
struct Data_Position : Data_Element { Vector3 m_Position; };
struct Data_Tetriblock : Data_Position { int m_Value = 0, m_TenPow = 0; };
struct Data_Accessoire : Data_Position { std::string m_PrefabName; };
struct Data_Item : Data_Position { std::string m_PrefabName; float m_Scale = 1; };
struct Data_Receptor : Data_Position { int m_Value = 0, m_TenPow = 0; bool showShadow = true, showNumber = true, showHead = false, showSpeaker = false; };
struct File_Level : Record {
    float CameraSize = 0;
    std::vector<std::shared_ptr<Data_Element>> m_LElement;
};
}
namespace Veltrix::Duvorov {
using Core::Menus::Teacher::File_Level;

struct DataPersistenceExtension {
    static void SaveData(const std::string& name, const std::string& text) { Store().SetString(name, text); }
    static std::string LoadData(const std::string& name) { return Store().GetString(name); }
private:
    static Nimbal::Persistence::DataPersistence& Store();
};
// Puts rods and things back where a child left them
struct Level_File {
    static inline std::shared_ptr<File_Level> m_Level = std::make_shared<File_Level>();
    static void GetWorld();                                // from the scene
    static void SetWorld();                                // into the scene
    static void Sauvegarder(const std::string& name);
    static std::shared_ptr<File_Level> Charger(const std::string& name);
    static std::string Serialize(const File_Level& level);
    static std::shared_ptr<File_Level> Deserialize(const std::string& text);       // an empty world for an empty text

    // Rooms add what they keep, in the order of their places
    struct Keeper { std::function<void(File_Level&)> get; std::function<void(const Core::Menus::Teacher::Data_Element&)> set; };
    struct Entry { Entry(int place, Keeper keeper) { Keepers()[place] = std::move(keeper); } };
private:
    static std::map<int, Keeper>& Keepers();
};
}
