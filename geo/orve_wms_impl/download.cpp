#include "download.h"

#include <algorithm>
#include <utility>

#include "catalogue.h"
#include "orve_texts.h"
#include "support/clock.h"
#include "support/format.h"
#include "support/http.h"
#include "support/text.h"

namespace orve_wms_impl {

using support::HttpError;
using support::HttpFault;

namespace {

constexpr int kTries = 3;
constexpr std::size_t kMost = std::size_t{256} << 20;  // a picture of 4096 pixels a side has 48 MiB before it is packed
constexpr auto kIdentity = "User-Agent: ORVE/1.0 (GstarCAD dodatek; Pelmak)";

std::string sentence(std::string_view text) {
    const auto line = support::join(support::words(text), " ");
    return std::string(support::cut(line, 200));
}

// What stands in the exception of a map service. The name of its outer element begins in the same way.
std::string exceptionIn(std::string_view page) {
    constexpr std::string_view kBegin = "<ServiceException", kEnd = "</ServiceException";
    for (auto at = page.find(kBegin); at != page.npos; at = page.find(kBegin, at + 1)) {
        const auto rest = page.substr(at + kBegin.size());
        const auto open = rest.find('>');
        if (open == rest.npos) break;
        if (open == 0 || support::isSpace(static_cast<unsigned char>(rest.front())))
            return sentence(rest.substr(open + 1, rest.find(kEnd, open) - open - 1));
    }
    return {};
}

// What stands between the tags behind a marker, if it is short.
std::string textBehind(std::string_view page, std::string_view marker) {
    const auto at = page.find(marker);
    if (at == page.npos) return {};
    const auto piece = support::cut(page.substr(at), 300);
    const auto open = piece.find('>'), close = piece.rfind('<');
    if (open == piece.npos || close == piece.npos || open > close) return {};
    return sentence(piece.substr(open + 1, close - open - 1));
}

// The server can hang up in the middle of a picture whose length it has not told. Some encoders add a few bytes behind
// the end of one.
void refuseHalf(std::string_view reply) {
    const auto end = reply.substr(reply.size() - std::min<std::size_t>(reply.size(), 100));
    for (const auto& [begins, ends] : {std::pair("\xff\xd8", "\xff\xd9"), {"\x89PNG", "IEND"}})
        if (reply.starts_with(begins) && end.find(ends) == end.npos)
            throw HttpError(HttpFault::kDropped, "half a picture");
}

}  // namespace

std::string http_bytes(const std::string& url, Question question) {
    for (int attempt = 1;; ++attempt) {
        try {
            auto reply = support::httpGet({.address = url,
                                           .headers = {kIdentity, "Accept: image/jpeg,image/png,*/*"},
                                           .patience = question.patience,
                                           .most = kMost,
                                           .plainToo = question.plainToo});
            refuseHalf(reply);
            return reply;
        } catch (const HttpError& error) {
            if (attempt == kTries || error.fault == HttpFault::kStopped) throw;
        }
        support::wait(std::chrono::milliseconds(800) * attempt);
    }
}

std::optional<bool> siec_dziala() {
    try {
        support::httpGet({.address = support::fill("https://%s/", GEOPORTAL),
                          .headers = {kIdentity},
                          .patience = std::chrono::seconds(5),
                          .most = 64});
        return true;
    } catch (const HttpError& error) {
        if (error.fault == HttpFault::kNoAnswer) return false;
        if (error.fault == HttpFault::kStatus || error.fault == HttpFault::kTooLong) return true;  // somebody answers
        return {};
    }
}

std::string powod_z_odpowiedzi(std::string_view reply) {
    const auto page = support::repaired(reply.substr(0, 1200));
    auto reason = exceptionIn(page);
    for (const auto* marker : {"ServiceException", "<Message", "<title"})
        if (reason.empty()) reason = textBehind(page, marker);
    return reason.empty() ? std::string(orve_texts::T("wms.bez_wyjasnienia")) : ": " + reason;
}

}  // namespace orve_wms_impl
