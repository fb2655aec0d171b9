#pragma once

#include <climits>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "data/errand/UserErrandDataManager.h"
#include "db/models/AccountCache.h"
#include "db/models/master/home/MstErrandGroupModel.h"

// An errand as lists show it: the operators' row with the player's progress.
struct Errand {
    struct Gift {
        std::string type;  // as RewardContent has it
        int64_t id = 0;
        int quantity = 0;
    };

    int64_t id = 0;
    int64_t groupId = 0;
    int64_t parentId = -1;  // the errand whose end opens this one; negative for none
    std::string type;
    std::string title;
    std::string description;
    int64_t progress = 0;
    int64_t total = 0;
    bool isFinished = false;
    bool isBonusReceived = false;
    bool hasChildren = false;
    Gift gift;
    std::string thumbnailImage;
    std::string thumbnailTitle;
    int priority = INT_MAX;  // the smallest first; errands without one are never picked

    // Where the button "challenge" leads.
    int targetType = 0;
    int64_t targetAreaId = 0;
    int64_t targetQuestId = 0;
    std::vector<int64_t> questIds;
    std::string eventCategory;
    bool isRaidRequest = false;

    // What the mascot says of it.
    std::string popupText;
    int popupPriority = 0;
    int popupSeconds = 0;

    int panelPosition = 0;  // 1 to 9; 0 is the whole panel's end
};

struct ErrandGroup {
    int64_t id = 0;
    std::string type;
    int category = 0;
    int dayOfWeek = 0;  // from Sunday on
    std::string banner;
    std::string panelBefore;
    std::string panelAfter;
    MstErrandGroupModel::Period period;
    int priority = 0;
    std::vector<Errand> errands;  // never empty

    static constexpr int CATEGORY_COOP_EVENT = 1;

    bool isComplete() const;
};

// All errands that the player can see, made anew only when something about them has changed.
class ErrandBook final : private AccountCache {
public:
    static ErrandBook& getInstance();

    // By a type of MstErrandGroupModel.
    const std::vector<ErrandGroup>& getGroups(const std::string& type);
    // Those of this weekday; the game's day begins at four.
    std::vector<const ErrandGroup*> getTodaysGroups();
    const Errand* find(int64_t errandId);
    // Whether the errand that opens it is done.
    static bool isUnlocked(const Errand& errand);

    // The one that the player is working on.
    ERRAND_GRADE getGrade();
    // Of a grade's errands, in percent.
    int getRate(ERRAND_GRADE grade);

    // What the home tells him to do next: the most urgent one, or a daily and a special errand.
    const std::vector<Errand>& getPicks();
    // What the mascot says, each for its time.
    struct Saying {
        std::string text;
        int seconds = 0;
        bool stays = false;
    };
    std::vector<Saying> getSayings();
    // When the newest group of a type began; -1 without any.
    int64_t getLastStart(const std::string& type);
    // Whether there are errands that the player hasn't seen yet.
    bool hasNews();

    void outdate() { m_isValid = false; }

private:
    void empty() override { outdate(); }
    void bringUpToDate();
    void addGroup(const MstErrandGroupModel& row, const MstErrandGroupModel::Period& period,
                  std::vector<Errand> errands);
    int countFinished(const std::vector<const char*>& types, int& all);
    void pick();
    void pickByPriority(const std::string& groupType);
    void pickOneOf(const std::vector<const ErrandGroup*>& groups, bool isSpecial);

    using Groups = std::map<std::string, std::vector<ErrandGroup>>;
    Groups m_groups;
    // The groups before that: whoever reads them while the book is made anew reads on.
    Groups m_before;
    std::vector<Errand> m_picks;
    bool m_isValid = false;
    int64_t m_madeAt = 0;
    int64_t m_validUntil = 0;
};
