#pragma once

#include <yajl/yajl_tree.h>

#include <optional>
#include <string>

#include "net/session/Session.h"

// The cipher envelope around the JSON bodies of requests and replies.
namespace BodyEnvelope {

// Without a key the body stays plain. Nothing when it can't be enciphered: it must not go out plain
// then.
std::optional<std::string> wrap(const Session::Key& key, const std::string& body);
// Nothing for a reply that is no envelope or can't be deciphered.
std::optional<std::string> unwrap(const Session::Key& key, yajl_val reply);

}  // namespace BodyEnvelope
