/*
 * Splits one reply among the managers of the features, each of which gets its member or the whole
 * root and keeps what it needs. UserDataManager::takeMydata() calls it before it saves the
 * player's row, so code reached from here that reads the row still finds the state before this
 * reply.
 */
#include "data/user/LoginReply.h"

#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/colosseum/ColosseumScheduleManager.h"
#include "data/event/EventOpenDataManager.h"
#include "data/gacha/GashaProbabilityUpdateManager.h"
#include "data/gacha/StepUpGashaManager.h"
#include "data/quest/SpAreaEventManager.h"
#include "data/raid/VinclaBattleEventDataManager.h"
#include "data/shop/ItemExchangeManager.h"
#include "data/shop/RecommendedGoods.h"
#include "data/trail/TrailTop.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/HeldTickets.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

void takeLoginReply(const ServerObject& root, bool isAfterLogin) {
    const ServerObject user(root.member("current_user"));
    // The told count replaces the former one and is cut to the counter's range.
    HeldTickets::arenaTickets().set(root.integer("pirates_ticket"));
    EventOpenDataManager::getInstance().setOpenDatas(root);
    ItemExchangeManager::getInstance().setExchangedItemRemainCount(
        root.member("exchanged_limited_prizes"));
    // A new player's first home follows without another login.
    if (isAfterLogin || TutorialProgress::isInTutorial()) {
        RecommendedGoods::getInstance().take(root);
    }
    GashaProbabilityUpdateManager::getInstance().setGashaProbabilityStartTimeData(
        root.member("gacha_probability_change_times"));
    // These ids, like those of the board game's events below, lie inside current_user, not at the
    // root as most of the other members do.
    ColosseumScheduleManager::getInstance().setDisplayableColosseumSchedule(
        rizud::alt_json::readIds(user.member("displayable_colosseum_schedule_ids")));
    VinclaBattleEventDataManager::getInstance().takeUser(root.member("current_user"));
    MapGameEventDataManager::getInstance().displayableEvents.setIds(
        user.member("displayable_map_game_event_ids"));
    BoardExpedition::getInstance().take(root);
    // From here on the members are read from the root again.
    StepUpGashaManager::getInstance().setStepUpGashaData(root.member("gacha_steps"));
    SpAreaEventManager::getInstance().setSpAreaEventTerm(root.member("sparea_schedule"));
    TrailTop::getInstance().takeLogin(root);
}
