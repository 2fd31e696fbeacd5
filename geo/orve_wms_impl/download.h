#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

// Asks the servers. Public map services drop questions that come too close together, hence three tries.
namespace orve_wms_impl {

struct Question {
    std::chrono::seconds patience{45};
    bool plainToo = false;  // an address of the user's own may begin with http://
};
std::string http_bytes(const std::string& url, Question = {});  // throws the HttpError of the last try

std::optional<bool> siec_dziala();  // whether there is a network at all; nothing when that cannot be told

// The end of a sentence: the server's own explanation in a reply that is no picture, or that there is none.
std::string powod_z_odpowiedzi(std::string_view reply);

}  // namespace orve_wms_impl
