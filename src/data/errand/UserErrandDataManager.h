#pragma once

#include <array>
#include <cstdint>
#include <utility>
#include <vector>

#include "data/errand/BonusParser.h"
#include "db/models/AccountCache.h"

// Errands belong to grades, through which a player works one after the other.
enum ERRAND_GRADE : int {
    ERRAND_GRADE_NONE = 0,
    ERRAND_GRADE_ROOKIE = 1,
    ERRAND_GRADE_MIDDLE = 2,
    ERRAND_GRADE_MASTER = 3,
    ERRAND_GRADE_CHALLENGE = 4,
};

// What the server told about the player's errands. Replies come by takeGifts(); what they have
// opened stays here until a screen has shown it.
class UserErrandDataManager final : private AccountCache {
public:
    static UserErrandDataManager& getInstance();

    // ---- replies ----
    // Of a kept reply, which is read again, only the completed grade is news.
    void takeReply(yajl_val reply, bool isKept);
    // The complete list at the start; "first" is its first page. The last grade's end is news only
    // if the device didn't know of it.
    void setErrandList(const JsonTree& first, bool checksChallenge);
    static bool isChallengeDone();

    // ---- what the last reply has opened ----
    struct Unlocked {
        ERRAND_GRADE grade = ERRAND_GRADE_NONE;
        std::vector<int64_t> errandIds;
    };
    // Of the lowest grade that has any.
    Unlocked getNewUnlockedErrands() const;
    void clearNewUnlockedErrands();
    ERRAND_GRADE getCompletedErrandGrade() const { return m_completedGrade; }
    // Whether the next grade has opened since the last call; also once that was told.
    bool takeNewGrade() { return std::exchange(m_hasNewGrade, false); }
    // The one after the completed grade.
    ERRAND_GRADE getNewUnlockErrandGrade() const;

    // ---- gifts that came with the list at the start ----
    const std::vector<QuestResult::Bonus>& getBonuses() const { return m_bonuses; }
    void clearBonuses() { m_bonuses.clear(); }
    // The popups of these gifts have been shown.
    void finish();
    bool isFinished() const { return m_isFinished; }

    // ---- progress ----
    int getErrandGroupProgress() const { return m_groupProgress; }
    // Errands whose end has opened others.
    const std::vector<int64_t>& getFinishedParentErrands() const { return m_finishedParents; }
    // The level by which errands are chosen for the player; -1 while unknown.
    int getLoginTermLevel() const { return m_loginTermLevel; }
    // Those that open other errands of the grade, sorted.
    static std::vector<int64_t> extractParentGradeErrandIds(ERRAND_GRADE grade,
                                                            const std::vector<int64_t>& errandIds);

private:
    void empty() override;
    void addUnlocked(ERRAND_GRADE grade, const std::vector<int64_t>& errands);
    void openErrandsAfter(const std::vector<int64_t>& finished);
    void takeCompletedGrade(yajl_val reply, bool endsChallenge);

    std::array<std::vector<int64_t>, ERRAND_GRADE_CHALLENGE + 1> m_unlocked;  // by grade
    std::vector<int64_t> m_finishedParents;
    std::vector<QuestResult::Bonus> m_bonuses;
    ERRAND_GRADE m_completedGrade = ERRAND_GRADE_NONE;
    bool m_hasNewGrade = false;
    bool m_isFinished = false;
    int m_groupProgress = -1;
    int m_loginTermLevel = -1;
};
