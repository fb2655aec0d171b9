#pragma once

#include <cstdint>
#include <optional>

#include "net/http/ServerCall.h"

// What the player allows. The game server knows both choices; this device keeps a copy.
struct ConsentChoices {
    bool analytics = false;
    bool targeting = false;  // advertisements
};

// The player's privacy choices, and which version of the text about them was signed.
class Consent {
public:
    // When the text was last changed, where the server doesn't say.
    static constexpr int64_t GDPR_DEFAULT_UPDATE_TIME = 1'527'148'800;

    static Consent& instance();

    int64_t getUpdateGDPRTime() const { return m_updateTime; }
    void setUpdateGDPRTime(int64_t time) { m_updateTime = time; }
    // Whether the text has to be signed, or signed again.
    bool isUpdateGDPRSignTime() const;
    // Signs the text of that time.
    void saveGDPRSignTime() const;

    // The copy on this device.
    ConsentChoices getGDPRSignSetting() const;
    void saveGDPRSignSetting(const ConsentChoices& choices) const;
    // Stays on this device.
    bool isGDPRPushSign() const;
    void saveGDPRPushSign(bool isAllowed) const;

    void postConsentModuleInfos(RZHttpAgent& agent, const ConsentChoices& choices,
                                AsyncCallback done) const;
    void syncConsentModuleInfos(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0) const;

    // Chosen at the opening, before there is a session; to be posted after the login.
    std::optional<ConsentChoices> pending;

private:
    int64_t m_updateTime = 0;
};
