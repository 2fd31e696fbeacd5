#include "support/http.h"

#include <curl/curl.h>

#include <array>
#include <cstdlib>
#include <memory>

#include "support/interrupted.h"

namespace support {

namespace {

struct Body {
    std::string bytes = {};
    std::size_t most = 0;
    bool tooLong = false;

    static std::size_t take(char* piece, std::size_t, std::size_t size, void* body) {
        auto& [bytes, most, tooLong] = *static_cast<Body*>(body);
        tooLong = size > most - bytes.size();
        if (tooLong) return 0;  // ends the transfer
        bytes.append(piece, size);
        return size;
    }
};

// Asked at least once a second; anything but 0 ends the transfer.
int isStopped(void*, curl_off_t, curl_off_t, curl_off_t, curl_off_t) { return interrupted; }

HttpFault faultOf(CURLcode code) {
    switch (code) {
        case CURLE_GOT_NOTHING:
        case CURLE_SEND_ERROR:
        case CURLE_RECV_ERROR:
        case CURLE_PARTIAL_FILE: return HttpFault::kDropped;
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
        case CURLE_SSL_CONNECT_ERROR:
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_OPERATION_TIMEDOUT: return HttpFault::kNoAnswer;
        case CURLE_HTTP_RETURNED_ERROR: return HttpFault::kStatus;
        default: return HttpFault::kOther;
    }
}

// "https://host:443" of an address
std::string serverOf(const char* address) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), &curl_url_cleanup);
    curl_url_set(url.get(), CURLUPART_URL, address, 0);
    std::string server;
    for (auto part : {CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT}) {
        char* text = nullptr;
        if (curl_url_get(url.get(), part, &text, CURLU_DEFAULT_PORT) == CURLUE_OK) server.append(text) += ' ';
        curl_free(text);
    }
    return server;
}

std::function<std::string(const HttpRequest&)>& stub() {
    static std::function<std::string(const HttpRequest&)> answer;
    return answer;
}

}  // namespace

void answerHttp(std::function<std::string(const HttpRequest&)> answer) { stub() = std::move(answer); }

std::string httpGet(const HttpRequest& request) {
    if (stub()) return stub()(request);
    [[maybe_unused]] static const auto ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), &curl_easy_cleanup);
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(nullptr, &curl_slist_free_all);
    for (const auto& header : request.headers) headers.reset(curl_slist_append(headers.release(), header.c_str()));
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };

    const char* allowed = request.plainToo ? "http,https" : "https";
    set(CURLOPT_PROTOCOLS_STR, allowed);
    set(CURLOPT_REDIR_PROTOCOLS_STR, allowed);
    set(CURLOPT_HTTPHEADER, headers.get());
    set(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));  // faultOf knows no others
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(request.patience.count()));
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(request.patience.count()));
    set(CURLOPT_TIMEOUT, static_cast<long>(request.longest.count()));
    if (const char* trusted = std::getenv("SSL_CERT_FILE")) set(CURLOPT_CAINFO, trusted);  // as other programs do
    std::array<char, CURL_ERROR_SIZE> why{};
    set(CURLOPT_ERRORBUFFER, why.data());
    Body body{.most = request.most};
    set(CURLOPT_WRITEFUNCTION, &Body::take);
    set(CURLOPT_WRITEDATA, &body);
    set(CURLOPT_XFERINFOFUNCTION, &isStopped);
    set(CURLOPT_NOPROGRESS, 0L);

    std::string address = request.address;
    for (int redirects = 0; redirects <= 10; ++redirects) {
        set(CURLOPT_URL, address.c_str());
        const auto code = curl_easy_perform(curl.get());
        if (body.tooLong) throw HttpError(HttpFault::kTooLong, "the reply is too long");
        if (code == CURLE_ABORTED_BY_CALLBACK) throw HttpError(HttpFault::kStopped, "stopped");
        if (code != CURLE_OK) throw HttpError(faultOf(code), why[0] ? why.data() : curl_easy_strerror(code));
        const char* next = nullptr;
        curl_easy_getinfo(curl.get(), CURLINFO_REDIRECT_URL, &next);
        if (!next) return std::move(body.bytes);
        if (request.onlyThisHost && serverOf(next) != serverOf(address.c_str()))
            throw HttpError(HttpFault::kOther, "the server sends on to another one");
        address = next;
        body.bytes.clear();
    }
    throw HttpError(HttpFault::kOther, "the server sends on and on");
}

}  // namespace support
