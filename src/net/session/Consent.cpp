/*
 * Keeps the player's consent choices on the device and exchanges analytics and targeting with the
 * server under one path. Posting stores the choices after the server has agreed, while syncing
 * replaces the stored ones with the server's. The push choice stays on the device and is part of
 * neither exchange.
 */
#include "net/session/Consent.h"

#include "db/models/StoredValue.h"
#include "framework/core/Clock.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace {

constexpr const char* kPath = "/consent";
// With -1 for a time never saved, an update time of 0 or more counts as newer.
constexpr StoredValue<int64_t> kSignTime("gdpr_sign_time", -1, Store::Main);
constexpr const char* kTargeting = "gdpr_sign_targeting";
constexpr const char* kAnalytics = "gdpr_sign_analytics";
constexpr const char* kPush = "gdpr_sign_push";

// These numbers go over the wire as "consent_type" in both directions, so they must match the
// server's.
enum ConsentType { ANALYTICS = 1, TARGETING = 2 };

const char* toText(bool isAllowed) {
    return isAllowed ? "true" : "false";
}

bool isStored(const char* key) {
    // A missing key reads as an empty text and so counts as not allowed.
    return StoredValue<std::string>(key, {}, Store::Main)() == "true";
}

ConsentChoices readChoices(yajl_val reply) {
    ConsentChoices choices;
    for (const yajl_val detail : ServerObject(reply).object("consent_infos").items("details")) {
        const ServerObject consent(detail);
        // A missing type becomes -1, which matches neither choice. Entries of other types leave
        // both choices as they were, and a later entry of the same type wins.
        const int64_t type = consent.integer("consent_type", -1);
        const bool isAllowed = consent.integer("consent_flg") != 0;
        choices.analytics = type == ANALYTICS ? isAllowed : choices.analytics;
        choices.targeting = type == TARGETING ? isAllowed : choices.targeting;
    }
    return choices;
}

}  // namespace

Consent& Consent::instance() {
    static Consent consent;
    return consent;
}

bool Consent::isUpdateGDPRSignTime() const {
    // With an update time of 1000, a clock at 1500 and 900 saved this is true. Once 1000 is saved
    // it is false, and an update time still ahead of the clock doesn't count yet.
    return m_updateTime < Clock::wallSeconds() && kSignTime() < m_updateTime;
}

void Consent::saveGDPRSignTime() const {
    // Saves the time of the update, not of the signing, so that a newer update time is noticed
    // even if it lies before the moment of signing.
    kSignTime.set(m_updateTime);
}

ConsentChoices Consent::getGDPRSignSetting() const {
    return {isStored(kAnalytics), isStored(kTargeting)};
}

void Consent::saveGDPRSignSetting(const ConsentChoices& choices) const {
    writeStore(Store::Main,
               {{kTargeting, toText(choices.targeting)}, {kAnalytics, toText(choices.analytics)}},
               Write::Now);
}

bool Consent::isGDPRPushSign() const {
    return isStored(kPush);
}

void Consent::saveGDPRPushSign(bool isAllowed) const {
    writeStore(Store::Main, {{kPush, toText(isAllowed)}}, Write::Now);
}

void Consent::postConsentModuleInfos(RZHttpAgent& agent, const ConsentChoices& choices,
                                     AsyncCallback done) const {
    const auto choice = [](ConsentType type, bool isAllowed) {
        return jsonObject({{"consent_type", int{type}}, {"consent_flg", int{isAllowed}}});
    };
    const std::string infos =
        jsonArray({choice(ANALYTICS, choices.analytics), choice(TARGETING, choices.targeting)});
    const std::string body = jsonObject({JsonMember::json("consent_infos", infos)});
    // The choices are captured by value, because the reply may come after this call has returned.
    // They are stored after "ok" only, so the device doesn't claim a consent that the server
    // didn't confirm.
    const auto read = [this, choices](yajl_val reply) {
        if (ServerObject(reply).text("status") != "ok") {
            return ASYNC_RESULT_FAILURE;
        }
        saveGDPRSignSetting(choices);
        return ASYNC_RESULT_SUCCESS;
    };
    callServer(agent, {.path = kPath, .body = body}, read, std::move(done));
}

void Consent::syncConsentModuleInfos(RZHttpAgent& agent, AsyncCallback done, int batchTag) const {
    // Without a body this asks for the choices instead of sending them; the reply overwrites both
    // stored values.
    callServer(
        agent, {.path = kPath, .batchTag = batchTag},
        [this](yajl_val reply) { saveGDPRSignSetting(readChoices(reply)); }, std::move(done));
}
