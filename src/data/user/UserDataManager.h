#pragma once

#include <yajl/yajl_tree.h>

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "data/user/SkillMovies.h"
#include "data/user/UserDataObject.h"
#include "data/user/UserIdentity.h"
#include "data/user/UserItems.h"
#include "db/models/AccountCache.h"

class ServerObject;

// The signed-in player: the row on this device, what the server told at the login and only memory
// keeps, and the questions to the server about the player's own data. Main thread only.
class UserDataManager final : public UserItems,
                              public SkillMovies,
                              public UserIdentity,
                              private AccountCache {
public:
    static UserDataManager& getInstance();

    UserDataObject createUserData() const;
    // From any thread; -1 as long as nobody asked for the player.
    static int64_t getUserId();

    // Downloads all of the player's own data. "done" gets what the player looks like then, also
    // when that can't be stored; null after a failure.
    using UserCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, const UserDataObject*)>;
    void syncUserData(RZHttpAgent& agent, UserCallback done, bool isAfterLogin);
    // The same in the middle of the game, for who reads the player afterwards.
    static void renewUserData(RZHttpAgent& agent, AsyncCallback done);

    // ---- the player's row ----
    // Takes over the "current_user" of a reply; without one nothing changes.
    void saveUserJSON(yajl_val user);
    void saveUserName(const std::string& name);
    // The player is no beginner any more.
    void saveTutorialProgress();
    // The characters on the home screen.
    void saveUserMypageCharacters(yajl_val reply);

    bool isBeginner() const;
    bool isAvailableSupportCharacter() const;

    // Whether the characters' rows are still of the older form.
    bool isNeedUserCharaConvert1120() const;
    void doneUserCharaConvert1120();

    // ---- the campaign in which skills level up for sure ----
    bool isValidSkillLevelUpFixed() const;
    int64_t getSkillLevelUpFixedRestTime() const;
    // Hours and minutes, as "1:02", and the same in a sentence.
    std::string getSkillLevelUpFixedRestTimeString() const;
    std::string getSkillLevelUpFixedRestTextString() const;

    // ---- from the login on ----
    // Scenarios that the home screen still has to play.
    std::vector<int64_t> getMypageScenarioIds() const;
    int getUserLimitedCountGachaCount(int64_t gachaId) const;
    void setUserLimitedCountGachaData(int64_t gachaId, int count);

    struct Announcement {
        std::string text;
        int type = 0;
    };
    // News about the player's place in the bounty ranking, the alliance's, and everybody's.
    struct BountyRanking {
        Announcement user;
        Announcement alliance;
        Announcement common;
    };
    const BountyRanking& getBountyRanking() const { return m_bountyRanking; }
    void setHomeBountyRanking(yajl_val announcements);
    void clearBountyRankText() { m_bountyRanking = {}; }

    // When the account was made; 0 while unknown.
    int64_t getUserCreatedAt() const { return m_createdAt; }
    // The phone's advertising id, if the player allows one.
    std::string advertisingId;

private:
    void empty() override;
    void takeMydata(const ServerObject& root, const UserDataObject& user, bool isAfterLogin);

    std::vector<int64_t> m_mypageScenarioIds;
    std::map<int64_t, int> m_gachaCounts;
    BountyRanking m_bountyRanking;
    int64_t m_skillLevelUpEnd = 0;
    int64_t m_createdAt = 0;
};
