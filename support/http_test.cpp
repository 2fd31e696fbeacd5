#include "support/http.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

#include "support/file.h"
#include "support/interrupted.h"

namespace support {
namespace {

class Http : public testing::Test {
protected:
    Http() {
        const auto here = "cd '" + folder.path().string() + "' && ";
        const auto certificate =
            here +
            "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -days 2 -subj /CN=localhost "
            "-addext subjectAltName=DNS:localhost -keyout key.pem -out trusted.pem 2>/dev/null && "
            "cat trusted.pem >> key.pem";
        EXPECT_EQ(std::system(certificate.c_str()), 0);
        ::setenv("SSL_CERT_FILE", (folder.path() / "trusted.pem").c_str(), 1);
        ::setenv("no_proxy", "*", 1);
        server = ::popen((here + "/usr/bin/python3 '" ORVE_TEST_FILES "/server.py' key.pem").c_str(), "r");
        EXPECT_EQ(std::fscanf(server, "%d", &port), 1);
    }
    ~Http() override {
        ask("http://localhost", "/end");
        ::pclose(server);
        ::unsetenv("SSL_CERT_FILE");
    }

    // The reply, or the kind of failure.
    std::string ask(const std::string& host, const std::string& path, HttpRequest request = {.plainToo = true}) const {
        static constexpr std::array faults{"no answer", "dropped", "status", "too long", "stopped", "other"};
        request.address = host + ":" + std::to_string(port) + path;
        request.patience = std::chrono::seconds(1);
        try {
            return httpGet(request);
        } catch (const HttpError& error) {
            EXPECT_STRNE(error.what(), "");
            return faults.at(static_cast<std::size_t>(error.fault));
        }
    }

    TemporaryFolder folder;
    std::FILE* server = nullptr;
    int port = 0;
};

TEST_F(Http, TellsWhoseFaultItIs) {
    for (auto& [path, outcome] : std::initializer_list<std::pair<std::string, std::string>>{
             {"/hello", "hello"},
             {"/moved", "hello"},
             {"/closed", "dropped"},
             {"/reset", "dropped"},
             {"/cut", "dropped"},
             {"/silent", "no answer"},
             {"/stuck", "no answer"},
             {"/busy", "status"},
             {"/endless", "too long"},
             {"/round", "other"},
             {"/file", "other"},
             {"/a blank", "other"},
         })
        EXPECT_EQ(ask("http://localhost", path), outcome) << path;
    EXPECT_EQ(ask("http://nobody.invalid", "/hello"), "no answer");
    EXPECT_EQ(ask("http://localhost", "/slow", {.longest = std::chrono::seconds(1), .plainToo = true}), "no answer");
    interrupted = 1;
    EXPECT_EQ(ask("http://localhost", "/stuck"), "stopped");
    interrupted = 0;
    const auto headers = ask("http://localhost", "/headers", {.headers = {"User-Agent: Orve"}, .plainToo = true});
    EXPECT_NE(headers.find("User-Agent: Orve\r\n"), headers.npos) << headers;
}

TEST_F(Http, GoesOnlyWhereTheCallerTrusts) {
    EXPECT_EQ(ask("https://localhost", "/hello", {}), "hello");
    EXPECT_EQ(ask("https://127.0.0.1", "/hello", {}), "no answer") << "the certificate names another host";
    EXPECT_EQ(ask("http://localhost", "/hello", {}), "other") << "not encrypted";
    EXPECT_EQ(ask("https://localhost", "/elsewhere", {}), "other") << "sent on to where nothing is encrypted";
    EXPECT_EQ(ask("http://localhost", "/elsewhere"), "hello");
    EXPECT_EQ(ask("http://localhost", "/moved", {.plainToo = true, .onlyThisHost = true}), "hello");
    EXPECT_EQ(ask("http://localhost", "/elsewhere", {.plainToo = true, .onlyThisHost = true}), "other");
    ::setenv("SSL_CERT_FILE", "/etc/ssl/certs/ca-certificates.crt", 1);
    EXPECT_EQ(ask("https://localhost", "/hello", {}), "no answer") << "nobody vouches for it";
}

}  // namespace
}  // namespace support
