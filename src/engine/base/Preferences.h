#pragma once
#include <string>
#include <string_view>

// Small texts that outlive the run. Written on flush, pause and quit. They cannot be listed: callers keep a key list of their own.
namespace Preferences {
    bool Has(std::string_view key);
    std::string Get(std::string_view key, std::string other = "");
    float GetFloat(std::string_view key, float other = 0);
    void Set(std::string_view key, std::string value);
    void SetFloat(std::string_view key, float value);
    void Delete(std::string_view key);
    void Flush();
    void Reload();                                         // from the data folder; a broken file is set aside under another name
    void DeleteSetAside();
}
