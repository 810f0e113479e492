#pragma once
#include "engine/base/Files.h"
#include "Web.h"

// A file server of developers. Each call holds the game up until the answer is there; failures are those of the web.
namespace Ftp {
    struct Login { std::string user, password; };
    std::vector<std::string> List(const std::string& folder, const Login& login);       // "ftp://host/folder/": the names in it
    Bytes Fetch(const std::string& file, const Login& login);
    std::vector<std::string> AddressesOf(const std::string& host);                       // as texts; none if it is unknown
}
