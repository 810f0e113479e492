/*
 * Speaks FTP through libcurl, one blocking transfer per call. List and Fetch both go through Ask,
 * which gathers the reply in memory and turns failures into the error types of Web.h. AddressesOf
 * stands apart and asks the system's resolver.
 */
#include "engine/web/Ftp.h"
#include <curl/curl.h>
#include <netdb.h>

namespace Ftp {
static size_t OnData(char* data, size_t size, size_t count, void* to)
{
    // curl takes a returned count other than the one it handed over as a failure and ends the
    // transfer.
    auto& bytes = *static_cast<Bytes*>(to);
    bytes.insert(bytes.end(), data, data + size * count);
    return size * count;
}
static Bytes Ask(const std::string& address, const Login& login, bool namesOnly)
{
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> easy(curl_easy_init(), curl_easy_cleanup);
    // curl_easy_setopt is variadic and can't convert, so numbers have to come in as long.
    auto set = [&](auto option, auto value) { curl_easy_setopt(easy.get(), option, value); };
    Bytes reply;
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "ftp");
    set(CURLOPT_USE_SSL, long(CURLUSESSL_TRY));
    set(CURLOPT_USERNAME, login.user.c_str());
    set(CURLOPT_PASSWORD, login.password.c_str());
    set(CURLOPT_DIRLISTONLY, namesOnly ? 1L : 0L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, 10L);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);                      // a server that falls silent doesn't hold the game for ever
    set(CURLOPT_LOW_SPEED_TIME, 20L);
    set(CURLOPT_WRITEFUNCTION, OnData);
    set(CURLOPT_WRITEDATA, &reply);
    auto code = curl_easy_perform(easy.get());
    if (code == CURLE_OK) return reply;
    if (code == CURLE_OPERATION_TIMEDOUT) throw NoAnswer("Request timeout");
    WebReply refused;
    // Stays 0 if the server never answered. A 530 becomes ErrorStatus; a connection that breaks
    // after a 150 becomes NoAnswer.
    long status = 0;
    curl_easy_getinfo(easy.get(), CURLINFO_RESPONSE_CODE, &status);
    refused.status = int(status);
    if (status >= 400) throw ErrorStatus(curl_easy_strerror(code), refused);
    throw NoAnswer(curl_easy_strerror(code));
}
std::vector<std::string> List(const std::string& folder, const Login& login)
{
    // The closing slash makes curl list a folder; without it the last name would be fetched as a
    // file.
    auto reply = Ask(folder.ends_with('/') ? folder : folder + "/", login, true);
    std::vector<std::string> names;
    for (auto& line : SplitLines({reinterpret_cast<const char*>(reply.data()), reply.size()})) if (!line.empty()) names.push_back(line);
    return names;
}
Bytes Fetch(const std::string& file, const Login& login) { return Ask(file, login, false); }

std::vector<std::string> AddressesOf(const std::string& host)
{
    std::vector<std::string> all;
    addrinfo wanted{}, *found = nullptr;
    // With one socket type set, an address doesn't come back once per type.
    wanted.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return all;
    for (auto* a = found; a; a = a->ai_next) {
        char text[NI_MAXHOST];
        if (getnameinfo(a->ai_addr, a->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0) all.emplace_back(text);
    }
    freeaddrinfo(found);
    return all;
}
}
