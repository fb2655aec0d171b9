#pragma once

#include <optional>
#include <string>

// The cipher envelope around the JSON bodies of requests and replies.
namespace BodyEnvelope {

// A body that is wrapped already, and any body without a key, stays as it is. Nothing when it can't
// be enciphered: it must not go out plain then.
std::optional<std::string> wrap(const std::string& body);
// Nothing for a body that is no envelope or can't be deciphered.
std::optional<std::string> unwrap(const std::string& body);

}  // namespace BodyEnvelope
