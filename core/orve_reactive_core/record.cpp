#include "record.h"

#include <algorithm>

#include "support/digest.h"
#include "support/error.h"
#include "support/text.h"

namespace orve_reactive_core {
namespace {

std::string_view takeMember(std::string_view& rest) {
    const auto member = rest.substr(0, rest.find(SEP));
    rest.remove_prefix(std::min(member.size() + 1, rest.size()));
    return member;
}

}  // namespace

std::string enc_params(const Json& params) {
    const auto text = support::writeJson(params, {.ascii = true});
    return text == "null" || text == "{}" ? "" : support::toBase64(text);
}

Json dec_params(std::string_view b64) try {
    return support::readJson(support::fromBase64(b64).value_or("{}"));
} catch (const support::ValueError&) {
    return Json::Object();
}

std::string payload_str(std::string_view sig, const Handles& handles, const Json& params) {
    auto text = std::string(sig) + SEP + support::join(handles, std::string_view(&SEP_H, 1));
    if (const auto encoded = enc_params(params); !encoded.empty()) text += SEP + encoded;
    return text;
}

std::optional<Parsed> parse(const std::optional<std::string>& text) {
    if (!text || text->find(SEP) == std::string::npos) return {};
    std::string_view rest = *text;
    Parsed record;
    record.typ = takeMember(rest);
    record.sygnatura = takeMember(rest);
    for (const auto handle : support::split(takeMember(rest), SEP_H))
        if (!handle.empty()) record.handles.emplace_back(handle);
    record.params = rest;
    return record;
}

}  // namespace orve_reactive_core
