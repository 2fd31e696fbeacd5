#pragma once

#include <chrono>
#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "support/error.h"

namespace support {

// Why there is no reply: users are told whose fault it is.
enum class HttpFault {
    kNoAnswer,  // no such host, nobody there, no trust in its certificate, or silence
    kDropped,   // the server hung up, before the reply or in the middle of it
    kStatus,    // it answered that it will not: 404, 503
    kTooLong,   // longer than the caller takes
    kStopped,   // by Ctrl-C
    kOther
};
struct HttpError : Error {
    HttpError(HttpFault why, const std::string& text) : Error("HttpError", text), fault(why) {}
    HttpFault fault;
};

struct HttpRequest {
    std::string address;
    std::vector<std::string> headers = {};  // "User-Agent: ORVE-Geo/1.0"
    std::chrono::seconds patience{25};      // for the connection, and for each wait for more
    std::chrono::seconds longest{0};        // for all of it; 0: as long as something comes
    std::size_t most = std::size_t{4} << 20;
    bool plainToo = false;      // http:// as well as https://
    bool onlyThisHost = false;  // redirects to another one are refused
};
// The body of the reply. Certificate and host name are always verified. Throws HttpError.
std::string httpGet(const HttpRequest&);

// Tests answer in place of the network; an empty function ends it.
void answerHttp(std::function<std::string(const HttpRequest&)>);

}  // namespace support
