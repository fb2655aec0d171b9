#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "data/errand/BonusParser.h"
#include "data/rungame/Run.h"
#include "data/user/UserItems.h"
#include "db/models/AccountCache.h"
#include "framework/json/ServerObject.h"
#include "net/http/ServerCall.h"

// The player's runs on the server: the event that is held, how often he may still try, and the run
// that he has begun.
class RunPlay final : AccountCache {
public:
    static constexpr int MOST_RIGHTS = 3;

    static RunPlay& getInstance();

    // Where a refusal leads.
    enum class Way { On, Anew, Home };

    // Without an event that is held, its id is 0. What the player got for errands is to be told.
    void fetch(RZHttpAgent& agent, AsyncCallback done);
    std::vector<QuestResult::Bonus> takeGifts() { return std::exchange(m_gifts, {}); }

    // Takes a right and begins a run.
    using Decided = std::function<void(RZHttpAgent&, Way)>;
    void begin(RZHttpAgent& agent, Decided done);

    struct Verdict {
        bool isAccepted = false;
        bool isCheated = false;
        bool isBest = false;
        std::string invitation = {};  // the code; empty when nobody can be invited
    };
    void finish(RZHttpAgent& agent, const RunResult& result,
                std::function<void(RZHttpAgent&, const Verdict&)> done);
    // Meat gives rights back. After a failure see getWay().
    void recover(RZHttpAgent& agent, const UserItems::Meal& meal, AsyncCallback done);
    Way getWay() const { return m_way; }

    // Where the player's points have brought him this week, as the rankings tell it.
    struct Rank {
        int64_t id = 0;
        std::string rate = {};                    // he is among the best so many percent
        std::map<int64_t, int64_t> borders = {};  // points that a rank takes, by its id
    };
    void takeRank(const ServerObject& ranking);
    const Rank& getRank() const { return m_rank; }

    // A run ends with the game that it was played in: the next visit says so, once.
    bool wasLost() const;
    void forgetRun();
    int getBest() const;

    int64_t eventId = 0;
    int64_t stage = -1;
    int rights = 0;

private:
    void empty() override;
    void execute(RZHttpAgent& agent, Decided done);
    std::optional<ASYNC_RESULT> judge(const RZHttpError& error);

    uint64_t m_play = 0;
    Way m_way = Way::On;
    std::vector<QuestResult::Bonus> m_gifts;
    Rank m_rank;
};
