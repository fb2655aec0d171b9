/*
 * Holds what sets quests of certain areas apart from ordinary map quests, and the screens that
 * follow them. kindOf looks through a table whose rows each test the area id, and falls back to a
 * row of plain default values. The functions before the table fill some of its slots; those that
 * pick the next screen end in createMap or createHome, so that a screen which can't be made has a
 * substitute. reportLoss goes through the same table, but a battle for two has a server call of
 * its own that comes first.
 */
#include "scenes/quest/QuestKind.h"

#include <algorithm>

#include "data/coop/CoopEvent.h"
#include "data/coop/CoopRequests.h"
#include "data/quest/QuestRequests.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/world/WorldMapCondition.h"
#include "framework/core/Log.h"
#include "net/http/HttpStatus.h"
#include "scenes/quest/BoardQuest.h"
#include "scenes/quest/TrailQuest.h"
#include "scenes/quest/VoyageQuest.h"
#include "scenes/questresult/FinishReply.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "scenes/raid/RaidQuests.h"
#include "sound/SoundManager.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/MapGoal.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

using rizud::alt_json::JsonMember;

namespace Quest {
namespace {

// The server's word for a quest that can't be started just now.
constexpr int kNotNow = 60;

RZSceneBase* createHome() {
    return ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}

// The area and the quest come separately from the end, since some callers lead elsewhere than to
// the quest that was fought. What is neither Won nor Fallen, such as Dropped or NotBegun, reaches
// the map as cancelled.
RZSceneBase* createMap(const QuestEnd& end, int areaId, int questId) {
    const auto type = end.way == BattleEnd::Won      ? MapGoal::TRANSITION_CLEARED
                      : end.way == BattleEnd::Fallen ? MapGoal::TRANSITION_LOST
                                                     : MapGoal::TRANSITION_CANCELED;
    RZSceneBase* map = ScreenEntries::areaMap.create(
        {.type = type,
         .areaId = areaId,
         .questId = questId,
         .isColosseumOpened = end.quest.colosseumData.isEventOpenColosseum,
         // A champion's fights are listed only once he is open, which a new start forgets.
         .isQuestFolderOpen = MstAreaModel::isColosseumArea(areaId)});
    // A map that can't be made is replaced by the home screen, so callers needn't check for null.
    return map ? map : createHome();
}

// ---- the first battle ----

// A player who has lost the first battle fights it again.
RZSceneBase* createTutorialAfter(const QuestEnd& end) {
    constexpr int kBattle = 2;
    constexpr int kMap = 88;
    if (TutorialProgress::isInTutorial()) {
        if (!end.hasBegun()) {
            // The map before the battle would lead there again, without end.
            SoundManager::unbindAllWithBlock();
            return BootEntry::create(BootEntry::LAUNCH_AFTER_FAILURE);
        }
        // A victory moves the progress on to 88, while any other end of a begun battle puts it
        // back to 2. It has to be set before the home screen can step in below, or a failed
        // tutorial screen would lose it.
        TutorialProgress::set(end.way == BattleEnd::Won ? kMap : kBattle);
        if (RZSceneBase* const next = ScreenEntries::tutorial.create()) {
            return next;
        }
    }
    return createHome();
}

// ---- the colosseum ----

// Leads to the colosseum's hall; an enemy who lies in wait does so on the special island.
RZSceneBase* createHallAfter(const QuestEnd& end) {
    // With extraQuestId -1 the way leads back to the area of the quest; with 512, say, it leads to
    // the special area. The quest id passed on is in both cases that of the battle just over, not
    // that of the enemy in wait.
    return createMap(end,
                     end.extraQuestId == -1 ? end.quest.areaId : int{MstAreaModel::SPECIAL_AREA_ID},
                     end.quest.questId);
}

// ---- extra quests ----

void addPreviousQuest(const QuestChoice& choice, std::vector<JsonMember>& body) {
    body.emplace_back("prev_user_quest_id", choice.prevQuestData.userQuestId);
}

// Who has won comes to the island, everybody else to where the quest before was.
RZSceneBase* createMapAfterExtra(const QuestEnd& end) {
    const PreviousQuest& previous = end.quest.prevQuestData;
    // The area is left before the world map is made. If that screen can't be made, the way goes on
    // below to the area map, with the area already left.
    if (KeptQuestResult::isAside()) {
        WorldMapCondition::leaveArea(previous.areaId);
        if (RZSceneBase* const sea = ScreenEntries::worldMap.create()) {
            return sea;
        }
    }
    // After a victory, or when the quest before belonged to a colosseum, the target is the special
    // area. So a lost battle after an ordinary quest in area 7 leads to area 7, but after a
    // colosseum quest it leads to the special area as well.
    const bool leadsToIsland =
        end.way == BattleEnd::Won || MstAreaModel::isColosseumArea(previous.areaId);
    return createMap(end, leadsToIsland ? int{MstAreaModel::SPECIAL_AREA_ID} : previous.areaId,
                     previous.questId);
}

// ---- the event for two ----

// The event may have ended while the player was on his way.
BattleEnd judgeStartForTwo(const RZHttpError& error) {
    // Forgetting the event doesn't settle the answer; the error is still judged as on the map.
    // createEventForTwo later asks the same CoopEvent whether it knows a season.
    if (error.getStatusCode() == HTTP_STATUS_CLOSED) {
        CoopEvent::getInstance().forget();
    }
    return judgeStartOnMap(error);
}

RZSceneBase* createEventForTwo(const QuestEnd& end) {
    const CoopBattle& battle = end.quest.multiBattleData;
    // A room is left here only if the battle never began and the partner wasn't found by random
    // matching. The handler of the answer does nothing, so the choice of the next screen doesn't
    // depend on whether leaving worked.
    if (!end.hasBegun() && !battle.isRandomMatching && battle.userCoopRoomId > 0) {
        // The partner may stand in his battle already.
        CoopRequests::ask(CoopLobby::Call::Leave, battle.userCoopRoomId, 0,
                          RZHttpAgent::getInstance(), [](auto&&...) {});
    }
    const bool isKnown = CoopEvent::getInstance().season();
    // The list of quests is shown again only after a battle that wasn't won, and while the season
    // is known. A victory leads to the event's top screen, and so does an unknown season.
    RZSceneBase* const next = end.way == BattleEnd::Won || !isKnown
                                  ? WaysOut::entry(WayOut::CoopTop).create()
                                  : ScreenEntries::coopQuests.create();
    return next ? next : createHome();
}

// Its isArea stays null, so it must not become a row of kKinds: kindOf calls isArea of the rows
// without a check.
const QuestKind kMap;

// Not constant, since tests let a kind do something of its own.
QuestKind kKinds[] = {
    {.isArea = MstAreaModel::isTutorialArea,
     .hasHelperScreen = false,
     .isRetryable = false,
     .createNext = createTutorialAfter},
    {.isArea = MstAreaModel::isColosseumArea, .createNext = createHallAfter},
    {.isArea = MstAreaModel::isExtraQuest,
     .addToStart = addPreviousQuest,
     .hasHelperScreen = false,
     .isRetryable = false,
     .createNext = createMapAfterExtra},
    {.isArea = MstAreaModel::isVoyageArea,
     .savesCrewsFirst = true,
     .isOutOfReach = Voyage::isOutOfReach,
     .addToStart = Voyage::addLevel,
     .begins = Voyage::begins,
     .resultMember = "voyage",
     .takeResult = Voyage::takeResult,
     .addRewards = Voyage::addRewards,
     .retryText = rzresource::helper_result::VOYAGE_CONFIRM_CONFGURATION,
     .createRetry = Voyage::createMissions,
     .createNext = Voyage::createMap},
    {.isArea = MstAreaModel::isMapGameQuest,
     .header = HEADER_MAP_GAME,
     .hasFooter = false,
     .savesCrewsFirst = true,
     .needsRoom = false,
     .boosts = EventCharacterBoosts::Event::MapGame,
     .addToStart = Board::addVoyage,
     .begins = Board::begins,
     .tellLoss = Board::tellLoss,
     .resultMember = "map_game",
     .needsResult = true,
     .takeResult = Board::takeResult,
     .isRetryable = false,
     .createNext = Board::createBoard},
    {.isArea = MstAreaModel::isVinclaBattle,
     .header = HEADER_VINCLA,
     .hasFooter = false,
     .savesCrewsFirst = true,
     .needsRoom = false,
     .boosts = EventCharacterBoosts::Event::Raid,
     .costsStamina = false,
     .addToStart = RaidQuests::addToStart,
     .judgeStart = RaidQuests::judgeStart,
     .quietStatus = RaidQuests::TOO_LATE_STATUS,
     .refresh = nullptr,
     .begun = RaidQuests::begun,
     .tellLoss = RaidQuests::tellDamage,
     .resultMember = "vincla_battle",
     .needsResult = true,
     .takeResult = RaidQuests::takeResult,
     .isRetryable = false,
     .createNext = RaidQuests::createScreen},
    {.isArea = MstAreaModel::isTrailArea,
     .hasFooter = false,
     .savesCrewsFirst = true,
     .needsRoom = false,
     .boosts = EventCharacterBoosts::Event::Trail,
     .resultMember = "trail",
     .takeResult = Trail::takeResult,
     .isRetryable = false,
     .createNext = Trail::createNext},
    {.isArea = MstAreaModel::isMultiQuestEventArea,
     .needsRoom = false,
     .judgeStart = judgeStartForTwo,
     .isRetryable = false,
     .createNext = createEventForTwo},
};

}  // namespace

const QuestKind& kindOf(int64_t areaId) {
    // The first row that accepts the area wins. A new row whose test overlaps with another has to
    // stand before it to take effect for the shared areas. The references handed out point to
    // static objects and stay valid after the call.
    const auto* const kind = std::ranges::find_if(
        kKinds, [areaId](const QuestKind& each) { return each.isArea(areaId); });
    return kind == std::end(kKinds) ? kMap : *kind;
}

BattleEnd judgeStartOnMap(const RZHttpError& error) {
    // Both conditions are needed for Outdated: HTTP_STATUS_WRONG with an error code other than 60.
    // The same status with code 60 gives NotBegun, and so does any other status, whatever its
    // code. The difference matters because a kind's refresh belongs to Outdated.
    return error.getStatusCode() == HTTP_STATUS_WRONG && RZHttpAgent::getErrorCode(error) != kNotNow
               ? BattleEnd::Outdated
               : BattleEnd::NotBegun;
}

void refreshQuests(RZHttpAgent& agent, AsyncCallback done) {
    QuestRequests::syncUserQuest(agent, std::move(done));
}

RZSceneBase* createMapAfter(const QuestEnd& end) {
    return createMap(end, end.quest.areaId, end.quest.questId);
}

void reportLoss(const LostBattle& battle, RZHttpAgent& agent, AsyncCallback done) {
    // This is asked before the kind, so a kind's own tellLoss isn't called for a battle for two.
    // The retire point is 1 for a dropped battle and 0 for any other way.
    if (battle.quest.isMultiBattle()) {
        retireMultiQuest(agent,
                         {.roomId = battle.quest.multiBattleData.userCoopRoomId,
                          .userQuestId = battle.userQuestId,
                          .retirePoint = battle.way == BattleEnd::Dropped ? 1 : 0,
                          .turn = battle.turn},
                         // After several tries it counts as done, also without an answer.
                         [done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT) {
                             // The real result is left aside. QuestScene::tellLoss therefore
                             // forgets the kept battle even when this call has failed, and doesn't
                             // offer it again.
                             done(same, ASYNC_RESULT_SUCCESS);
                         });
    } else if (const auto tellLoss = kindOf(battle.quest.areaId).tellLoss) {
        tellLoss(battle, agent, std::move(done));
    } else {
        // Nobody has to hear of it, so done runs at once, before reportLoss returns. Callers must
        // be ready for that.
        done(agent, ASYNC_RESULT_SUCCESS);
    }
}

}  // namespace Quest
