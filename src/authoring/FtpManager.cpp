/*
 * Finds out whether the app runs inside the studio's network and then lists, fetches and posts by
 * the address that fits. The test runs detached after the start and compares the caller's public
 * address with those of the outside server. Its result is static, so all instances share it and it
 * is looked up once. Until it is known the inside address is used.
 */
#include "authoring/FtpManager.h"
#include "engine/Engine.h"
#include "engine/web/Ftp.h"
#include <algorithm>

namespace Veltrix::Duvorov {
RESETS(FtpManager::Inst)
RESETS(FtpManager::m_IsLocal)
RESETS(FtpManager::m_IsLocalComputed)

void FtpManager::Start()
{
    Inst = this;
    if (m_AutoComputeIsLocal) ComputeIsLocal();
}
void FtpManager::ComputeIsLocal() { if (!m_IsLocalComputed) Detach(FindOut()); }
Task<> FtpManager::FindOut()
{
    auto request = WebRequest::Get(m_EchoAddress);
    WebReply reply;
    bool answered = true;
    try { reply = co_await Web::Send(request); } catch (const WebError&) { answered = false; }
    if (answered) Compare(reply.Text());
    else Log::Info("Error during IP request");
    // Set after a failed request too, so that those who wait for the test can go on. The former
    // choice of address then stays.
    m_IsLocalComputed = true;
}
// "Current IP Address: 1.2.3.4</body>": between the first ":" and the next "<"
void FtpManager::Compare(const std::string& reply) const
{
    Log::Info(reply);
    auto from = reply.find(':');
    auto to = from == reply.npos ? reply.npos : reply.find('<', from);
    // An answer of another form decides nothing.
    if (to == reply.npos) return;
    auto own = reply.substr(from + 1, to - from - 1);
    own.erase(0, own.find_first_not_of(' '));
    own.erase(own.find_last_not_of(' ') + 1);
    auto server = Ftp::AddressesOf(m_FtpWeb);
    // If the app shows the same public address as the server, both are taken to be behind the same
    // connection.
    m_IsLocal = std::ranges::find(server, own) != server.end();
    Log::Info(m_IsLocal ? "Local network" : "Distant network");
}
std::vector<std::string> FtpManager::GetFileList(const std::string& folder) const
{
    auto names = Ftp::List(ComputePath(folder), {m_User, m_PassWord});
    // "web/Runner/a.png" becomes "a.png". Without a slash, npos + 1 is 0 and nothing is cut. A
    // name ending in a slash becomes empty and is dropped below.
    for (auto& name : names) name.erase(0, name.find_last_of("/\\") + 1);          // they become files here
    std::erase_if(names, [](auto& name) { return name.empty() || name == "." || name == ".."; });
    return names;
}
std::string FtpManager::DownLoadData(const std::string& file) const
{
    auto bytes = Ftp::Fetch(ComputePath(file), {m_User, m_PassWord});
    return {bytes.begin(), bytes.end()};
}
static Task<> Leave(WebRequest request)
{
    try { co_await Web::Send(request); } catch (const WebError&) {}    // nobody waits for the answer
}
void FtpManager::SendData(const std::string& text) const { Detach(Leave(WebRequest::Post("https://" + GetFtpWeb_Adresse() + "/nums.php").Text(text, "text"))); }
DESCRIBE(FtpManager, Component) { FIELDS(m_FtpLocal, m_FtpWeb, m_User, m_PassWord, m_EchoAddress, m_AutoComputeIsLocal) }
}
