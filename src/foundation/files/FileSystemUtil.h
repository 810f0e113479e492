/*
 * Bundles static helpers for text files and folders, and defines the interfaces by which text
 * becomes bytes and bytes become text.
 */
#pragma once
#include "engine/base/Files.h"

namespace Veltrix::Duvorov {
struct FileSystemUtil {
    // Takes the text first, the reverse of the order in Files::WriteText.
    static void SaveTxtInFile(std::string_view text, const Files::Path& file) { Files::WriteText(file, text); }
    static std::string ReadTxtInFile(const Files::Path& file) { return Files::ReadText(file); }
    static std::vector<Files::Path> GetFiles(const Files::Path& folder);           // with those below, level by level
    // Makes the folder above path, not path itself: a/b/c.txt leads to a/b.
    static void EnsureParentExists(const Files::Path& path) { Files::MakeFolder(path.parent_path()); }
    static void copyDirectory(const Files::Path& source, const Files::Path& target, const std::vector<std::string>& ignore = {});
    static bool ContainsAny(std::string_view text, const std::vector<std::string>& patterns);
    static Files::Path GetExternDataPath();                // beside the app
};
struct IEncoder { virtual ~IEncoder() = default; virtual Bytes Encode(std::string_view text) = 0; };
struct IDecoder { virtual ~IDecoder() = default; virtual std::string Decode(const Bytes& bytes) = 0; };
struct GZipEncoder : IEncoder { Bytes Encode(std::string_view text) override; };
}
