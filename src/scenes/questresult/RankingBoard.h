#pragma once

#include <vector>

#include "db/models/master/home/MstFellowRankModel.h"
#include "db/models/master/home/MstFellowRankScoreModel.h"
#include "engine/Layer.h"
#include "scenes/questresult/FinishReply.h"
#include "scenes/questresult/ResultCounter.h"
#include "ui/scene/StepQueue.h"

namespace rzlayout {
class Layout;
}
class RZLabelAtlas;
class RZLabelTTF;
class RZSSPlayer;

// What a quest has done to the player's place in one ranking among friends.
class RankingBoard : public engine::Layer {
public:
    struct Content {
        QuestResult::FellowRankState state;
        MstFellowRankModel ranking;
        std::string totalBounty;
    };
    static RankingBoard* create(const Content& content);
    bool init(const Content& content);
    using Layer::init;

    // Where its title stands above the board.
    static const rzlayout::Layout& titlePlaceOf(const MstFellowRankModel& ranking);

    // One after the other; a tap ends what waits.
    std::vector<StepQueue::Step> createSteps();

private:
    using Step = StepQueue::Step;
    struct Places;

    static const Places& placesOf(const MstFellowRankModel& ranking);
    bool isTotal() const;
    // There may be no earlier score.
    bool isBetter(int64_t score, std::optional<int64_t> before) const;
    std::optional<int64_t> bestBefore() const;
    std::optional<int64_t> todaysBestBefore() const;

    void addBestScores();
    void addRanks();
    void addBounty();
    Step count(RZLabelAtlas* label, int64_t from, int64_t to, const rzlayout::Layout& effect);
    Step renew(RZLabelAtlas* label, int64_t score, const rzlayout::Layout& effect);
    Step celebrate();
    Step pressStamp();
    Step talk();
    std::string talkFile() const;

    Content m_content;
    // The tiers reached before and after the quest; nothing for a score below the first one.
    std::optional<MstFellowRankScoreModel> m_tierBefore;
    std::optional<MstFellowRankScoreModel> m_tierAfter;
    int m_rankBefore = -1;
    int m_rankAfter = -1;
    // Children.
    engine::Node* m_bestBoard = nullptr;
    engine::Node* m_board = nullptr;
    engine::Node* m_ranks = nullptr;
    engine::Node* m_bounty = nullptr;
    RZLabelAtlas* m_best = nullptr;
    RZLabelAtlas* m_todaysBest = nullptr;
    RZLabelAtlas* m_latest = nullptr;
    RZLabelAtlas* m_total = nullptr;
};
