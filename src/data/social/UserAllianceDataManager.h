#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// The player's alliance, as the server told it last.
class UserAllianceDataManager final : private AccountCache {
public:
    static UserAllianceDataManager& getInstance();

    // 0 for none.
    int64_t getAllianceId() const { return m_allianceId; }
    // The chat goes with it.
    void setAllianceId(int64_t id);
    // When somebody has asked last to be taken in; 0 for nobody.
    int64_t getLatestRequestAppliedAt() const { return m_latestRequestAppliedAt; }
    void setLatestRequestAppliedAt(int64_t time) { m_latestRequestAppliedAt = time; }
    void syncAllianceId(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);

    // Asks whether texts of the player's may be published: "name", "description", "message" of an
    // alliance, his own "profile". He is told why not.
    static void verifyAlliance(RZHttpAgent& agent, const std::map<std::string, std::string>& texts,
                               AsyncCallback done);
    void createAlliance(RZHttpAgent& agent, const std::string& name, const std::string& description,
                        AsyncCallback done);

private:
    void empty() override { m_allianceId = m_latestRequestAppliedAt = 0; }

    int64_t m_allianceId = 0;
    int64_t m_latestRequestAppliedAt = 0;
};
