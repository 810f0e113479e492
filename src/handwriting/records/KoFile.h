#pragma once
#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/base/Numbers.h"

namespace Veltrix::Duvorov {
// Drawings of digits kept as text files: the corpus by which the recogniser is measured
class KoFile {
public:
    // One drawing: what was written, what was found in it, and what it was meant to be
    struct Info {
        static constexpr const char* Version = "V1";
        std::vector<std::vector<Vector2>> m_LLPnt;
        bool m_LetterFound = false;
        std::string m_NameLetterFound;
        float m_ScaleLetterFound = 0;
        DateTime m_TimeOfWriting;
        std::string m_NameLetterTarget = "-1";
        int m_ReadabilityTarget = 0;

        std::string ToString() const;
        void Parse(const std::string& text);               // moves the drawing to where the tools show it
        static std::string RemoveSlashR(std::string text);
        void MoveLetter(float dx, float dy);
    };
    std::vector<Files::Path> m_LFiles;
    static inline std::string m_LastSavedFileName;
    static Files::Path GetDir();
    void StartFiles(const std::string& folder);
    void SaveInfo(const std::string& folder, const Info& record);
    static void SaveTxtInFile(const std::string& text, const Files::Path& file) { Files::WriteText(file, text); }
    static std::string ReadTxtInFile(const Files::Path& file) { return Files::ReadText(file); }
};
}
