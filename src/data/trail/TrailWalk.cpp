/*
 * Moves the crew over a trail's map one step at a time: m_step holds what comes next, and the
 * public calls bring the one after it. end() follows what was shown, select() and choose() take
 * the player's turn, answered() and failed() the server's reply. A grid without a fight usually
 * runs Select, Arrive, Walk, perhaps Guide, perhaps Reward, then Finish, Gains, Leave and Select
 * again. go() replaces the whole step, so whatever a step carries has to be read before it.
 */
#include "data/trail/TrailWalk.h"

#include "data/trail/TrailRequests.h"
#include "data/trail/TrailTop.h"
#include "db/models/user/UserConditionModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

namespace {

TrailGuide guideOf(const TrailGrid& grid) {
    switch (grid.kind) {
    case TrailGrid::Treasure: return TrailGuide::Treasure;
    case TrailGrid::Food: return TrailGuide::Food;
    case TrailGrid::Arena: return TrailGuide::Arena;
    case TrailGrid::Character: return TrailGuide::Character;
    case TrailGrid::Bonus: return TrailGuide::Bonus;
    default: return grid.isGoal() ? TrailGuide::Boss : TrailGuide::Quest;
    }
}

}  // namespace

// m_grid points into the map, so the map must outlive the walk and hold the crew's grid: begin()
// reads it at once.
TrailWalk::TrailWalk(TrailMap& map, TrailRun& run, TrailGuides& guides)
    : m_map(map), m_run(run), m_guides(guides), m_grid(map.find(map.getCrewsGrid())) {
    begin();
}

// Finds the step from the state of the grid alone, so a run can be taken up again after the map
// was left. isFinished is tested before isFight(), or a fight that is over would begin anew.
void TrailWalk::begin() {
    if (m_grid->kind == TrailGrid::Start) {
        const int event = static_cast<int>(TrailTop::getInstance().getEventId());
        const bool isNew = UserConditionModel::getTrailMapInEventId() != event;
        if (isNew) {
            UserConditionModel::setTrailMapInEventId(event);
        }
        go(isNew ? TrailStep::Boss : TrailStep::Overview);
    } else if (m_grid->isFinished) {
        go(m_grid->isGoal() ? TrailStep::Leave : TrailStep::Select);
    } else if (m_grid->isFight()) {
        beginFight();
    } else {
        go(TrailStep::Walk);
    }
}

void TrailWalk::beginFight() {
    // A quest is open until a level is chosen, another fight until it has a result. A quest with
    // level 2 and no result thus goes to the crew editor, with a result to Report, and once
    // reported to its rewards.
    const bool isOpen = m_grid->kind == TrailGrid::Quest ? m_grid->chosenLevel == -1
                                                         : m_grid->result == TrailGrid::None;
    if (isOpen) {
        go(TrailStep::Walk);
    } else if (m_grid->result == TrailGrid::None) {
        m_run.setUnderWay();
        go(TrailStep::CrewEditor);
    } else if (m_grid->isReported) {
        offerRewards();
    } else {
        go(TrailStep::Report);
    }
}

void TrailWalk::end() {
    switch (m_step.kind) {
    case TrailStep::Boss: go(TrailStep::Overview); break;
    case TrailStep::Overview:
    case TrailStep::Lost: go(TrailStep::Select); break;
    case TrailStep::Walk:
        if (!m_guides.isInLesson && !m_guides.wasShown(guideOf(*m_grid))) {
            go(TrailStep::Guide);
        } else {
            open();
        }
        break;
    case TrailStep::Guide:
        // After a lost lesson the guide leads back to the crew editor, and isn't marked as shown.
        if (m_isLessonLost) {
            m_run.setUnderWay();
            go(TrailStep::CrewEditor);
        } else {
            m_guides.setShown(guideOf(*m_grid));
            open();
        }
        break;
    case TrailStep::Bonus:
        m_run.addSpecialBonus();
        finish({});
        break;
    case TrailStep::Gains: go(TrailStep::Leave); break;
    case TrailStep::Leave: leave(); break;
    default: break;
    }
}

void TrailWalk::open() {
    switch (m_grid->kind) {
    case TrailGrid::Quest: go(TrailStep::LevelChoice); break;
    case TrailGrid::Arena:
        m_run.setUnderWay();
        go(TrailStep::ArenaCall);
        break;
    case TrailGrid::Bonus: go(TrailStep::Bonus); break;
    default: offerRewards(); break;
    }
}

bool TrailWalk::select(int grid) {
    // m_grid stays where it is until the server agrees; only the step names the new grid. A second
    // tap finds Arrive instead of Select and is refused.
    if (m_step.kind != TrailStep::Select || !m_map.isConnected(m_grid->number, grid)) {
        return false;
    }
    m_step = {TrailStep::Arrive, grid};
    return true;
}

void TrailWalk::offerRewards() {
    const TrailChoice choice = m_run.getChoice(*m_grid);
    // Announcements alone are enough for the Reward step, even when nothing can be picked. Where
    // it is left out, Finish is still asked of the server, with no choice.
    const bool isOffered = choice.most > 0 || !choice.announcements.empty();
    if (m_grid->isGoal() || m_grid->rewards.empty() || !isOffered) {
        finish({});
    } else {
        go(TrailStep::Reward);
    }
}

void TrailWalk::choose(std::vector<int> indices) {
    if (m_step.kind == TrailStep::Reward) {
        // No index is a valid answer here, while a level choice without one is ignored: answered()
        // takes the front of it unchecked.
        finish(std::move(indices));
    } else if (m_step.kind == TrailStep::LevelChoice && !indices.empty()) {
        go(TrailStep::StartQuest, {indices.front()});
    }
}

void TrailWalk::finish(std::vector<int> choice) {
    go(TrailStep::Finish, std::move(choice));
}

void TrailWalk::answered(const JsonTree& reply, std::vector<QuestResult::Bonus> gifts) {
    const ServerObject json(reply);
    switch (m_step.kind) {
    case TrailStep::Arrive: {
        // The crew moves only now, to the grid that select() put into the step.
        m_grid = m_map.find(m_step.grid);
        const ServerObject arrived = json.object("user_trail_event_grid");
        m_grid->isArrived = true;
        m_grid->rewards = readTrailRewards(arrived.member("rewards"));
        m_grid->rewardIndices.clear();
        for (const int64_t index : rizud::alt_json::readIds(arrived.member("reward_indices"))) {
            m_grid->rewardIndices.push_back(static_cast<int>(index));
        }
        go(TrailStep::Walk);
        break;
    }
    case TrailStep::StartQuest:
        m_grid->chosenLevel = m_step.choice.front();
        m_run.setUnderWay();
        go(TrailStep::CrewEditor);
        break;
    case TrailStep::Report: takeReport(json); break;
    case TrailStep::Finish: takeGains(json, std::move(gifts)); break;
    default: break;
    }
}

void TrailWalk::takeReport(const ServerObject& reply) {
    m_grid->isReported = true;
    m_grid->rewards = readTrailRewards(reply.member("rewards"));
    if (m_grid->kind == TrailGrid::Quest) {
        // Only a quest learns its result from this reply, -1 if it is missing; other fights keep
        // theirs.
        m_grid->result = static_cast<int>(reply.integer("battle_result", -1));
    }
    m_grid->isLost() ? finish({}) : offerRewards();
}

void TrailWalk::takeGains(const ServerObject& reply, std::vector<QuestResult::Bonus> gifts) {
    m_gains = {};
    // With exactly three reward indices every reward counts as taken, whatever was chosen: three
    // rewards give 0, 1 and 2. Otherwise the loop doesn't run and the choice stands.
    const size_t all = m_grid->rewardIndices.size() == 3 ? m_grid->rewards.size() : 0;
    std::vector<int> taken = m_step.choice;
    for (size_t i = 0; i < all; ++i) {
        taken.resize(all);
        taken[i] = static_cast<int>(i);
    }
    for (const int index : taken) {
        const size_t place = static_cast<size_t>(index);
        // A negative index becomes a huge size_t, so this one comparison drops it as well.
        if (place < m_grid->rewards.size() && (m_grid->rewards[place].type == "TrailStatue" ||
                                               m_grid->rewards[place].type == "TrailFavorite")) {
            m_gains.flying.push_back(index);
        }
    }
    m_run.useUp(*m_grid);
    m_gains.gifts = std::move(gifts);
    // The boss's rewards came with the battle.
    if (!m_grid->isGoal()) {
        // Assigns the base part only, so the flying rewards and gifts set above remain.
        static_cast<TrailRun::Gains&>(m_gains) =
            m_run.credit(readTrailRewards(reply.member("rewards")));
    }
    m_grid->isFinished = true;
    go(TrailStep::Gains);
}

void TrailWalk::leave() {
    const bool isLost = m_grid->isFight() && m_grid->isLost();
    // Defeat is asked first, so a fight lost at the goal doesn't count as cleared.
    go(isLost ? TrailStep::Lost : m_grid->isGoal() ? TrailStep::Cleared : TrailStep::Select);
}

void TrailWalk::failed(const RZHttpError& error) {
    // Set anew at each failure, so that end() can tell this guide from an ordinary one.
    m_isLessonLost = m_step.kind == TrailStep::Report && TrailRequests::isLessonLost(error);
    go(m_isLessonLost ? TrailStep::Guide : TrailStep::Failed);
}
