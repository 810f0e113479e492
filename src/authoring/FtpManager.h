#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
// The developers' file server: levels to fetch, texts to leave there. It has an address inside the studio and one outside;
// which one holds is found out once in a run. Addresses and login come from the settings of the development build.
class FtpManager : public Component {
    DESCRIBED(FtpManager)
public:
    static inline Ref<FtpManager> Inst;                    // the one that started last
    std::string m_FtpLocal, m_FtpWeb, m_User, m_PassWord;
    std::string m_EchoAddress;                             // answers with the caller's own public address
    bool m_AutoComputeIsLocal = true;
    static inline bool m_IsLocal = true, m_IsLocalComputed = false;

    void Start() override;
    void ComputeIsLocal();
    static bool IsLocalComputed() { return m_IsLocalComputed; }
    const std::string& GetFtpWeb_Adresse() const { return m_IsLocal ? m_FtpLocal : m_FtpWeb; }
    std::string ComputePath(const std::string& path) const { return "ftp://" + GetFtpWeb_Adresse() + "/" + path; }
    std::string GetPassKey() const { return m_User + ":" + m_PassWord; }
    std::vector<std::string> GetFileList(const std::string& folder) const;         // plain names; waits for the server
    std::string DownLoadData(const std::string& file) const;                       // waits for the server
    void SendData(const std::string& text) const;                                  // doesn't wait
private:
    Task<> FindOut();
    void Compare(const std::string& reply) const;
};
}
