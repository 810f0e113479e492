/*
 * Runs the two cloud storage clients against a local test server and compares their requests and
 * results with fixed texts. The first client asks a provider for a signed address and then talks
 * to the store there; the second sends everything to one proxy. Outcome turns a finished task into
 * one string, whether it succeeded or failed, so that tables of cases can cover both. The server's
 * answers must be set before a call, and its list of requests is read afterwards.
 */
#include "cloud/storage/FrontEndProxy.h"
#include "cloud/storage/SasStorage.h"
#include "support/EngineTest.h"
#include "support/Outcome.h"
#include "support/TestServer.h"

using namespace Tamboro::CloudStorage;

// What both clients send, byte for byte, and what they make of the replies
class StorageClientsTest : public EngineTest {
protected:
    TestServer server;
    static Bytes Data(std::string_view text) { return {text.begin(), text.end()}; }
    // Gives the value as text, or else the status code, the kind of network failure or the
    // message. A reply of 404 becomes "404", and a task that doesn't end becomes a text too
    // instead of blocking the test.
    template<class T> std::string Outcome(Task<T> task)
    {
        if (!Ended(task)) return "waits for ever";
        if (!task.Failed()) return Text(*task.state->value);
        // The failure is stored without its type, so it is thrown again for the handlers to sort.
        // The general one comes last, or it would take the others' cases.
        try { std::rethrow_exception(task.state->failure); }
        catch (const CloudStorageBackendException& e) { return std::to_string(e.StatusCode); }
        catch (const CloudStorageNetworkException& e) { return e.IsTimeoutError() ? "time-out" : "no network"; }
        catch (const std::exception& e) { return e.what(); }
    }
    static std::string Text(Nothing) { return "done"; }
    // Each entry begins with a space, so a map can follow a path or a file's text directly.
    static std::string Text(const MetadataMap& map) { std::string s; for (auto& [k, v] : map.items) s += " " + k + "=" + v; return s; }
    static std::string Text(const ReadResult& r) { return std::string(r.File.begin(), r.File.end()) + Text(r.metadata); }
    static std::string Text(const UpdateResult& r) { return r.PathToResource + Text(r.metadata); }
    static std::string Text(const MetadataResult& r) { return Text(r.metadata); }
    static std::string Text(const MetadataListResult& r) { std::string s; for (auto& [path, m] : r.Inventory.items) s += path + ":" + Text(m.metadata) + ";"; return s; }
};

TEST_F(StorageClientsTest, SignedAddresses)
{
    // The target holds escaped characters that must arrive unchanged, since a signature covers
    // them. The other text is the MD5 of "abc" in base64.
    const std::string target = "/blob/7/app/state?sig=a%2Fb%3D&x=1", abc = "kAFQmDzST7DWlj99KOF/cg==";
    // The signed address points back to this same server, so both halves of an operation end up in
    // one list of requests. The field is "token" here and "Token" below; both spellings must be
    // understood.
    server.On("GET", "/v2/storage/7/app/state", {200, R"({"token":")" + server.Address() + target + "\"}", {}, 0, -1});
    for (auto* method : {"POST", "PUT", "DELETE"}) server.On(method, "/v2/storage/7/app/state", {200, R"({"Token":")" + server.Address() + target + "\"}", {}, 0, -1});
    server.On("GET", "/v2/storage/", {200, R"({"Inventory":{"7/App/State":{"A":"b"}}})", {}, 0, -1});
    // The last header is a user's entry named like the store's own etag, to see which of the two
    // wins.
    const std::vector<std::string> headers{"ETag: \"5\"", "Last-Modified: Wed, 21 Oct 2015 07:28:00 GMT", "x-ms-meta-Data_Format_Int: 1", "x-ms-meta-etag: mine"};
    for (auto* method : {"GET", "PUT", "DELETE"}) server.On(method, target, {200, method == std::string("GET") ? "abc" : "", headers, 0, -1});
    server.On("HEAD", target, {200, "", headers, 0, -1});
    // The address ends in two slashes, yet the requests must still match the paths set above.
    auto cloud = std::make_shared<SasProvider::CloudStorageSasService>(std::make_shared<SasProvider::SasProviderWithAuthTokenService>("t", server.Address() + "//"), std::make_shared<SasProvider::BlobStorageService>());

    const std::string path = "7/app/state", fixed = R"( filename=state identifier="5" etag="5" createdon= last-modified=Wed, 21 Oct 2015 07:28:00 GMT content-md5= content-length=)";
    MetadataMap mine, wrong;
    mine["app_version"] = "1.0";
    mine["etag"] = "old";
    wrong["appVersion"] = "1";
    MetadataResult taken(mine);
    // The etag goes because the store manages that field itself; the user's own entry stays.
    EXPECT_EQ(Text(MetadataHolderExtensions::CleanManagedMetadataFields(taken)), " app_version=1.0");
    struct { const char* what; std::function<std::string()> call; std::string outcome, sent, body; std::vector<std::string> headers; } cases[] = {
        {"create", [&] { return Outcome(cloud->Create({Data("abc"), "text/plain", mine}, path, {}, {})); }, "/blob/7/app/state", "PUT", "abc", {"if-none-match: *", "content-md5: " + abc, "x-ms-meta-app_version: 1.0", "x-ms-blob-type: BlockBlob"}},
        {"update", [&] { return Outcome(cloud->Update({"\"4\"", Data("abc"), "text/plain", {}}, path, {}, {})); }, "/blob/7/app/state", "PUT", "abc", {"if-match: \"4\"", "content-md5: " + abc}},
        {"read", [&] { return Outcome(cloud->Read(path, {}, {})); }, "abc" + fixed, "GET", "", {}},
        {"peek", [&] { return Outcome(cloud->GetMetadata(path, {}, {})); }, fixed, "HEAD", "", {}},
        {"delete", [&] { return Outcome(cloud->Delete(path, "\"5\"", {}, {})); }, "done", "DELETE", "", {"if-match: \"5\""}}};
    for (auto& c : cases) {
        auto outcome = c.call();
        // Only the beginning is compared, because the fixed text stops at content-length, before
        // its value.
        EXPECT_TRUE(outcome.starts_with(c.outcome)) << c.what << ": " << outcome;
        EXPECT_EQ(outcome.find("mine"), outcome.npos);     // the store's own fields win
        // Only create sends metadata, so only its result may end with it. The name is wrapped in a
        // string because comparing two plain pointers wouldn't compare the letters.
        EXPECT_EQ(outcome.ends_with(" app_version=1.0"), c.what == std::string("create")) << outcome;
        // An operation makes two requests: the last went to the store, the one before it to the
        // provider.
        auto request = server.Requests().back(), provider = *(server.Requests().end() - 2);
        EXPECT_EQ(request.method + " " + request.target, c.sent + " " + target);
        EXPECT_EQ(request.body, c.body);
        // Splits "if-match: "4"" at the first colon into the name and, two characters on, the
        // value.
        for (auto& h : c.headers) EXPECT_EQ(request.Header(h.substr(0, h.find(':'))), h.substr(h.find(':') + 2)) << c.what;
        // The token is for the provider alone; the store gets the signed address and no
        // authorization.
        EXPECT_EQ(request.Header("Authorization"), "");
        EXPECT_EQ(provider.Header("Authorization"), "bearer t");
        // The client id stays the same from the first request to the last.
        EXPECT_EQ(provider.Header("X-ClientId"), server.Requests().front().Header("X-ClientId"));
    }
    // The path comes back in lower case, while the key "A" keeps its capital.
    EXPECT_EQ(Outcome(cloud->GetMetadataList({}, {})), "7/app/state: A=b;");
    // An identifier of blanks counts as missing.
    EXPECT_EQ(Outcome(cloud->Update({" ", Data("abc"), "text/plain", {}}, path, {}, {})), "Identifier can't be null.");
    EXPECT_EQ(Outcome(cloud->Create({Data("abc"), "", {}}, path, {}, {})), "ContentType cannot be null or empty!");
    EXPECT_EQ(Outcome(cloud->Create({Data("abc"), "a/b", wrong}, path, {}, {})), "Metadata KeyValuePair Key: \"appVersion\" contains uppercase letters! Metadata keys MUST be lowercase.");
    // Status 200 alone isn't success: a web page in the body, or a reply without the store's
    // headers, is reported as a backend failure that carries the code 200.
    for (auto& filter : {TestServer::Answer{200, "\n<!DOCTYPE html><p>This address is blocked", headers, 0, -1}, TestServer::Answer()}) {
        server.On("PUT", target, filter);
        EXPECT_EQ(Outcome(cloud->Update({"\"4\"", Data("abc"), "text/plain", {}}, path, {}, {})), "200") << "a game that a filter took is not in the cloud";
    }
    // Here only the date is sent and no ETag, and the update must still succeed.
    server.On("PUT", target, {201, "", {headers[1]}, 0, -1});
    EXPECT_TRUE(Outcome(cloud->Update({"\"4\"", Data("abc"), "text/plain", {}}, path, {}, {})).starts_with("/blob/")) << "a proxy may keep the version back";
    server.On("HEAD", target, {404, "", {}, 0, -1});
    EXPECT_EQ(Outcome(cloud->GetMetadata(path, {}, {})), "404");
    // The store now answers 404 when peeked at, and SafeDelete still ends well, where GetMetadata
    // fails.
    EXPECT_EQ(Outcome(CloudStorageServiceExtensions::SafeDelete(cloud, path)), "done");
    server.Stop();
    // With the server gone there is no status code, so this must arrive as a network failure and
    // not as a time-out.
    EXPECT_EQ(Outcome(cloud->GetMetadata(path, {}, {})), "no network");
}
TEST_F(StorageClientsTest, TheProxy)
{
    auto cloud = std::make_shared<FrontEndProxy::CloudStorageFrontEndProxyWithAuthTokenService>("t", server.Address() + "/");
    // The capitals are deliberate test data: in the results the keys are lower case, and the MD5
    // hash appears once more as the identifier, which the reply doesn't contain.
    const std::string written = R"({"PathToResource":"a/b","Metadata":{"MD5Hash":"5","App_Version":"1"}})";
    MetadataMap mine;
    mine["app_version"] = "1";
    server.On("POST", "/v1/storage/a/b", {200, written, {}, 0, -1});
    // The file travels as base64 inside the JSON; the read case below expects it back as "abc".
    server.On("GET", "/v1/storage/a/b", {200, R"({"File":"YWJj","metadata":{"md5hash":"5"}})", {}, 0, -1});
    server.On("GET", "/v1/storage/meta/a/b", {200, R"({"MD5Hash":"5","Filename":"b"})", {}, 0, -1});
    server.On("GET", "/v1/storage/", {200, R"({"inventory":{"A/b":{"md5hash":"5"}}})", {}, 0, -1});
    server.On("DELETE", "/v1/storage/a/b", {200, "", {}, 0, -1});
    // Create has no earlier version to name, so it sends the hash of the new file in both fields.
    // Update sends the caller's "4" in both.
    struct { std::function<std::string()> call; std::string outcome, body; } cases[] = {
        {[&] { return Outcome(cloud->Create({Data("abc"), "text/plain", mine}, "a/b", {}, {})); }, "a/b md5hash=5 app_version=1 identifier=5", R"({"File":"YWJj","Metadata":{"app_version":"1"},"Md5HashOfFileToReplace":"kAFQmDzST7DWlj99KOF/cg==","Identifier":"kAFQmDzST7DWlj99KOF/cg=="})"},
        {[&] { return Outcome(cloud->Update({"4", Data("abc"), "text/plain", {}}, "a/b", {}, {})); }, "a/b md5hash=5 app_version=1 identifier=5", R"({"File":"YWJj","Metadata":{},"Md5HashOfFileToReplace":"4","Identifier":"4"})"},
        {[&] { return Outcome(cloud->Read("a/b", {}, {})); }, "abc md5hash=5 identifier=5", ""},
        {[&] { return Outcome(cloud->GetMetadata("a/b", {}, {})); }, " md5hash=5 filename=b identifier=5", ""},
        {[&] { return Outcome(cloud->GetMetadataList({}, {})); }, "a/b: md5hash=5 identifier=5;", ""},
        {[&] { return Outcome(cloud->Delete("a/b", "5", {}, {})); }, "done", R"({"Md5HashOfFileToDelete":"5"})"}};
    for (auto& c : cases) {
        // The call must come first, as the two checks below look at the request it has just made.
        EXPECT_EQ(c.call(), c.outcome);
        EXPECT_EQ(server.Requests().back().body, c.body);
        EXPECT_EQ(server.Requests().back().Header("authorization"), "bearer t");
    }
    server.On("GET", "/v1/storage/a/b", {200, "<html>", {}, 0, -1});
    // A page instead of JSON must give an error that says so, even with status 200.
    EXPECT_NE(Outcome(cloud->Read("a/b", {}, {})).find("not JSON"), std::string::npos);
    // The contents of a file must not turn up in the log, not even in their encoded form.
    for (auto& e : log) EXPECT_EQ(e.text.find("YWJj"), std::string::npos);
}
