#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/errand/BonusParser.h"
#include "data/user/Birthdate.h"
#include "net/http/ServerCall.h"

class CharacterDataDetail;

// How a player looks to others.
struct UserProfileData {
    std::string profile;
    std::string nickname;
    std::string achievement;
    std::string bounty = "0";
    std::string allianceName;
    int level = 1;
    int characterId = -1;  // for none
    std::shared_ptr<const CharacterDataDetail> character;
};

// The player's name, age and profile.
class UserIdentity {
public:
    // A new name may finish an errand; whoever shows its bonuses clears them. The caller also saves
    // the name.
    void sendChangeNameRequest(const std::string& name, RZHttpAgent& agent, AsyncCallback done);
    const std::vector<QuestResult::Bonus>& getChangeNameBonuses() const { return m_bonuses; }
    void clearJsonRootChangeNameResponse() { m_bonuses.clear(); }

    using AgeCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, BirthdateStatus)>;
    static void sendBirthdateStatusRequest(RZHttpAgent& agent, AgeCallback done);
    static void sendBirthdateRegistrationRequest(const Birthdate& birthdate, RZHttpAgent& agent,
                                                 AgeCallback done);

    // "done" gets none after a failure.
    using ProfileCallback =
        std::function<void(RZHttpAgent&, ASYNC_RESULT, std::optional<UserProfileData> profile)>;
    // Another player's too.
    static void syncProfile(const std::string& userId, RZHttpAgent& agent, ProfileCallback done);
    static void updateProfile(const std::string& text, RZHttpAgent& agent, AsyncCallback done);

private:
    std::vector<QuestResult::Bonus> m_bonuses;
};
