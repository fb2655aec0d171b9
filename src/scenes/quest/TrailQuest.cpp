/*
 * Takes over the server's result of a trail quest and picks the screen that follows. The boss
 * reward ids go into the shared TrailRun and replace those left there before.
 */
#include "scenes/quest/TrailQuest.h"

#include "data/trail/TrailRun.h"
#include "db/models/master/trail/MstTrailEventBossRewardModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "scenes/quest/EventGifts.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/scene/WaysOut.h"

void Quest::Trail::takeResult(yajl_val result, const FinishedQuest&,
                              ::QuestResult::FinishReply& reply, bool isFresh) {
    const ServerObject trail(result);
    std::vector<int64_t>& rewards = TrailRun::getInstance().bossRewards;
    rewards = rizud::alt_json::readIds(trail.member("trail_event_boss_reward_ids"));
    if (!rewards.empty()) {
        takeEventGifts(MstTrailEventBossRewardModel::getDefeatRewards(rewards), reply, isFresh);
    }
    for (const yajl_val character : trail.items("user_characters")) {
        // The characters are credited only while the result is fresh, so taking it again adds
        // nobody.
        if (isFresh) {
            constexpr bool kMakesPlusPoints = false;
            BonusParser::creditCharacter(character, kMakesPlusPoints);
        }
    }
}

RZSceneBase* Quest::Trail::createNext(const QuestEnd& end) {
    RZSceneBase* const next =
        end.hasBegun() ? ScreenEntries::trailMap.create() : WaysOut::entry(WayOut::Trail).create();
    // If the chosen screen can't be created, home takes its place.
    return next ? next : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}
