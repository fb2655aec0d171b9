#pragma once

#include <optional>
#include <string>

#include "data/arena/ArenaRules.h"
#include "db/models/AccountCache.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "net/http/ServerCall.h"

class MstZurovezEraroModel;

// The arena's season and the stage in which the player fights. The server names them; their periods
// are those of the master data, by the server's clock.
class ArenaSeason final : AccountCache {
public:
    enum class State {
        None,  // no stage is open: no fights and no effects
        Matches,
        Counting,  // no rival's matches while results are counted
        BetweenPhases,
        BetweenSeasons,
    };
    // The last two stages run side by side.
    static constexpr int EXHIBITION = 4;
    static constexpr int FINAL = 5;

    static ArenaSeason& getInstance();

    // In place of a character whom the season doesn't show yet.
    static constexpr int NO_CHARACTER = 9999;

    // Asks for season and stage.
    void sync(RZHttpAgent& agent, AsyncCallback done, int batchTag = 0);
    // Whether it was asked for within this hour.
    bool isUpToDate() const;
    // Asks anew once another hour has begun. For screens outside of the arena that show its
    // figures.
    void bringUpToDate(RZHttpAgent& agent, AsyncCallback done);
    // What the server tells with the player's standing in the arena.
    void set(int seasonId, bool isInFinal);

    int getId() const { return m_id; }
    std::optional<MstZurovezEraroModel> getSeason() const;
    std::optional<MstZurovezEraroStageModel> getStage() const;
    int getStageId() const;
    // The picture behind the arena's screens; empty without a stage.
    std::string getBackground() const;
    // 0 while none is open.
    int getStageNum() const;
    State getState() const;
    bool isOpen() const { return getState() != State::None; }
    // What the stage adds to figures of characters. Not on trails.
    const ArenaRules& getRules() const;
    int getBattlesLeft(int usedToday) const;
    // The first place that is out of the ranking.
    int getOutOfRankingRange() const;
    // Further down a result tells no place.
    bool isRanked(int place) const;

private:
    void empty() override;

    int m_id = 0;
    int m_stageNum = 0;
    int64_t m_asked = 0;
    mutable std::string m_rulesText;
    mutable ArenaRules m_rules;
};
