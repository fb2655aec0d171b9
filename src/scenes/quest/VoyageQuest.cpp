/*
 * Carries a voyage quest from the chosen mission level to the rewards shown afterwards. The level
 * goes into the start request, and begins() saves the level cleared so far. takeResult() later
 * sets that beside the server's new level in reply.voyage, and addRewards() makes popups from the
 * difference and from the reward ids. The order matters: begins() has to run before the quest's
 * new state is saved, or the level from before is lost.
 */
#include "scenes/quest/VoyageQuest.h"

#include <algorithm>

#include "data/deck/Deck.h"
#include "data/errand/BonusParser.h"
#include "data/voyage/VoyageArea.h"
#include "data/voyage/VoyageMissions.h"
#include "db/models/Rows.h"
#include "db/models/master/voyage/MstVoyagePointRewardModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionLevelModel.h"
#include "db/models/master/voyage/MstVoyageQuestMissionRewardModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/Clock.h"
#include "framework/json/ServerObject.h"
#include "framework/json/ValueMediator.h"
#include "scenes/map/AreaMapBgSprite.h"
#include "scenes/quest/EventGifts.h"
#include "scenes/questresult/FinishReply.h"
#include "scenes/questresult/FinishedQuest.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "text/voyage.h"
#include "ui/reward/EventRewards.h"
#include "ui/reward/RewardPopupHelper.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/SeaArrival.h"
#include "ui/voyage/VoyageLevelRow.h"

using rizud::alt_json::JsonMember;
using MissionReward = MstVoyageQuestMissionRewardModel;
using PointReward = MstVoyagePointRewardModel;

namespace {

constexpr int kPriority = 5;

// Gives 0 when the user has no row for the quest yet, the same as no level cleared.
int clearedLevelOf(int areaId, int questId) {
    return findRows<UserQuestModel>(UserQuestModel::AreaId == areaId &&
                                    UserQuestModel::QuestId == questId)
        .first(&UserQuestModel::clearedVoyageQuestMissionLevel, 0);
}

std::vector<int64_t> idsOf(const ServerObject& voyage, const char* name) {
    std::vector<int64_t> ids;
    for (const yajl_val id : voyage.items(name)) {
        ids.push_back(rizud::alt_json::ValueMediator::asInteger(id, 0));
    }
    return ids;
}

// One template serves mission and point rewards, because both rows name their content fields
// alike. A reward type with other names won't compile here.
template <class Reward>
EventRewards::Rewards contentsOf(const std::vector<Reward>& rewards) {
    EventRewards::Rewards contents;
    for (const Reward& reward : rewards) {
        contents.push_back({.type = reward.contentType,
                            .id = reward.contentId,
                            .quantity = reward.quantity,
                            .image = reward.thumbnailImageFileName});
    }
    return contents;
}

// Where the voyage goes on, unless nothing more is in season.
RewardPopupContent tellOfNextArea(int areaId) {
    // The rows are sorted by SortNo, so the next area is the neighbour in that order and not the
    // one with the next higher id.
    const auto areas =
        findRows<MstAreaModel>(MstAreaModel::AreaType ==
                                   std::string(MstAreaModel::getAreaTypeString(WorldMap::VOYAGE)) &&
                               MstAreaModel::Enable == 1)
            .orderBy(MstAreaModel::SortNo)
            .all();
    const auto area = std::ranges::find(
        areas, areaId, [](const MstAreaModel& row) { return static_cast<int>(row.areaId); });
    // Stays as it is when the area isn't among the enabled ones; the title animation is still set
    // below.
    RewardPopupContent content = RewardPopupContent::nextArea({}, "", {});
    if (area != areas.end()) {
        const auto next = std::next(area);
        // The last area counts as going on too, so its own text is shown. With areas 1, 2 and 3,
        // of which only 3 is out of season, finishing 1 or 3 shows that area's picture and text,
        // while finishing 2 shows the default text and no picture.
        const bool goesOn = next == areas.end() || next->isEnableArea(Clock::wallSeconds());
        using namespace rzresource::voyage;
        // The picture number is copied into the function, because the rows are gone once this one
        // returns and the popup may ask for the node later.
        content = RewardPopupContent::nextArea(
            [picture = goesOn ? int{area->discoveryImage} : 0]() -> engine::Node* {
                return picture > 0 ? AreaMapBgSprite::createThumbnail(picture) : nullptr;
            },
            area->name,
            goesOn ? std::vector<std::string>{area->discoveryText, area->discoveryTextSub}
                   : std::vector<std::string>{DISCOVERY_TEXT_DEFAULT, DISCOVERY_TEXT_SUB_DEFAULT});
    }
    content.titleAnimation = "grandvoyage_pop_area_clear.ssd";
    return content;
}

}  // namespace

// A mission of the chosen level that isn't met takes the later ones with it.
bool Quest::Voyage::isOutOfReach(const QuestChoice& choice, const ::Deck& crew,
                                 const CharacterDataDetail* helper) {
    // The pointers own nothing and count on the crew to keep its characters. Empty slots and a
    // missing helper give null and are erased before the check, so areMet() gets only characters
    // that are there.
    std::vector<const CharacterDataDetail*> fighters;
    for (int place = 0; place < crew.getSlotCount(); ++place) {
        fighters.push_back(crew.getCharacterData(place).get());
    }
    fighters.push_back(helper);
    std::erase(fighters, nullptr);
    return !VoyageMissions::areMet(choice.questId, choice.voyageQuestMissionLevel, fighters);
}

void Quest::Voyage::addLevel(const QuestChoice& choice, std::vector<JsonMember>& body) {
    body.emplace_back("voyage_quest_mission_level", choice.voyageQuestMissionLevel);
}

// The server's result tells only the level after the quest.
void Quest::Voyage::begins(const QuestChoice& choice) {
    // The quest id is saved along with the level, so that takeResult() can tell whether the note
    // belongs to the quest that ended.
    VoyageBefore{choice.questId, clearedLevelOf(choice.areaId, choice.questId)}.save();
}

void Quest::Voyage::takeResult(yajl_val result, const FinishedQuest& quest,
                               ::QuestResult::FinishReply& reply, bool isFresh) {
    const ServerObject voyage(result);
    const VoyageBefore before = VoyageBefore::load();
    // A note left by another quest isn't used: if it names quest 8 and quest 9 has ended, the
    // level before is taken as 0.
    reply.voyage = {before.questId == quest.questId ? before.clearedLevel : 0,
                    static_cast<int>(voyage.integer("cleared_voyage_quest_mission_level")),
                    idsOf(voyage, "voyage_quest_mission_reward_ids"),
                    idsOf(voyage, "voyage_point_reward_ids")};
    // Joined with what is already there, so an initial clear noted earlier isn't undone by a
    // voyage result without the flag.
    reply.isAreaInitialClear = reply.isAreaInitialClear || voyage.flag("area_initial_clear");
    // This and the next call take their ids from reply.voyage, so it must be filled first.
    takeEventGifts(MissionReward::getVoyageQuestMissionRewardModels(reply.voyage.missionRewards),
                   reply, isFresh);
    takeEventGifts(PointReward::getVoyagePointRewardModels(reply.voyage.pointRewards), reply,
                   isFresh);
    for (const yajl_val character : voyage.items("user_characters")) {
        // A result that is taken again still fills the reply above but credits no character a
        // second time.
        if (isFresh) {
            constexpr bool kMakesPlusPoints = false;
            BonusParser::creditCharacter(character, kMakesPlusPoints);
        }
    }
}

void Quest::Voyage::addRewards(RewardPopupHelper& popups, const ::QuestResult::FinishReply& reply) {
    const ::QuestResult::VoyageOutcome& voyage = reply.voyage;
    const FinishedQuest& finished = QuestResultParameter::getInstance().quest();
    if (!voyage.missionRewards.empty()) {
        std::vector<std::function<engine::Node*()>> missions;
        // Not those of the area, which may be out of season by now.
        for (const auto& row :
             MstVoyageQuestMissionLevelModel::getVoyageQuestMissionLevelModels(finished.questId)) {
            // Only the levels this quest has newly cleared: with 1 before and 3 now, rows 2 and 3
            // are shown and row 1 isn't. If the level hasn't risen, no row is.
            if (row.level > voyage.levelBefore && row.level <= voyage.level) {
                const VoyageLevel level{row.level, row.constraintDescription, true};
                // Each row goes to the front, which turns the table's order round: levels read as
                // 2, 3 are listed as 3, 2. The list holds functions that keep their own copy of
                // the level, so the nodes can be made when the popup needs them.
                missions.insert(missions.begin(), [level] {
                    return VoyageLevelRow::create(level, VoyageLevelRow::Use::Result);
                });
            }
        }
        const auto rewards =
            MissionReward::getVoyageQuestMissionRewardModels(voyage.missionRewards);
        popups.addRewards(headerGiftsOf(rewards), kPriority,
                          EventRewards::voyageMissions(missions, contentsOf(rewards)));
    }
    if (!voyage.pointRewards.empty()) {
        // The sum runs over the voyage areas and not over this quest alone, so the popup can set
        // the current points against the most that can be had.
        const auto points =
            MstAreaModel::calculateTotalVoyagePoint(MstAreaModel::getVoyageAreaIds());
        const auto rewards = PointReward::getVoyagePointRewardModels(voyage.pointRewards);
        popups.addRewards(
            headerGiftsOf(rewards), kPriority,
            EventRewards::voyagePoints(points.current, points.max, contentsOf(rewards)));
    }
    // Uses the joined flag, so the notice also comes when only one of its two sources reported the
    // clear.
    if (reply.isAreaInitialClear) {
        popups.addNotice(tellOfNextArea(finished.areaId), kPriority);
    }
}

RZSceneBase* Quest::Voyage::createMap(const QuestEnd&) {
    return ScreenEntries::worldMap.create();
}

// The level that was just played goes along with the quest, so the missions screen is told which
// one to offer again.
RZSceneBase* Quest::Voyage::createMissions(const QuestEnd& end) {
    return ScreenEntries::voyageMissions.create({.areaId = end.quest.areaId,
                                                 .questId = end.quest.questId,
                                                 .level = end.quest.voyageQuestMissionLevel});
}
