/*
 * Puts a body into a JSON object with the flag "encoded" and the enciphered text as "data", and
 * takes such an object apart again with the same key.
 */
#include "net/http/BodyEnvelope.h"

#include "framework/archive/LussetKey.h"
#include "framework/archive/RB159.h"
#include "framework/json/ServerObject.h"

namespace RB159 = lussetBase::Data::RB159;

std::optional<std::string> BodyEnvelope::wrap(const Session::Key& key, const std::string& body) {
    if (!key) {
        return body;
    }
    // The text form needs no escapes.
    const auto text = RB159::encode(*key, body);
    // A failed encoding gives nothing rather than the body itself.
    return text ? std::optional(R"({"encoded":true,"data":")" + *text + "\"}") : std::nullopt;
}

std::optional<std::string> BodyEnvelope::unwrap(const Session::Key& key, yajl_val reply) {
    const ServerObject envelope(reply);
    // Without a key, or without the flag, "data" isn't looked at.
    return key && envelope.flag("encoded") ? RB159::decode(*key, envelope.text("data"))
                                           : std::nullopt;
}
