/*
 * Fetches the mission counts of a raid and, on success, leaves for a RewardsScene that is
 * described wholly by a RewardsPage. The page has two tabs, one for battles and one for rescues,
 * and each count serves both as the label of its tab and as the progress given to RewardTables.
 * The event id is read once at the start and carried by value through the request, the page and
 * the way back to the raid.
 */
#include "scenes/raid/RaidMissions.h"

#include "framework/core/TextFormat.h"
#include "scenes/raid/RaidRequests.h"
#include "scenes/raid/RaidScene.h"
#include "scenes/ranking/RewardsScene.h"
#include "scenes/ranking/ScreenPieces.h"
#include "text/vinclabattle_reward.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/layout/vinclabattle_reward.h"
#include "ui/reward/RewardTables.h"
#include "ui/scene/AskServer.h"

using namespace rzlayout::vinclabattle_reward;

namespace {

RewardsPage createPage(int eventId, const RaidRequests::Missions& missions) {
    // Each tab bears its count; that of the closed one is dark.
    const auto tellCount = [](const rzlayout::Layout& tab, int count, bool isOpen) {
        // The count stands 50 to the right of the tab's centre: a centre of (100, 40) gives (150,
        // 40). Only the count of the closed tab gets the colour tag.
        return RewardsPage::Line{
            (isOpen ? "" : "<col=17>") +
                formatText(rzresource::vinclabattle_reward::MISSION_COUNT_FORMAT.get(), count),
            tab.getCenterPoint() + engine::Point{50, 0}, 1};
    };
    // Each tab holds the lines of both counts, since both stay in sight whichever is open. Which
    // one is open is told by comparing addresses, so chosen must be the layout constant itself; a
    // copy would match neither, and both counts would be dark.
    const auto createTab = [&](const rzlayout::Layout& chosen, const rzlayout::Layout& other,
                               RewardTables::Groups (*groups)(int64_t, int), int count) {
        // createGroups runs after createTab has returned, so it copies the event id, the count and
        // the function pointer. Capturing by reference would leave it with dead locals.
        return RewardsPage::Tab{.chosen = {chosen.getFilename(), chosen.getCenterPoint()},
                                .other = other.getFilename(),
                                .createGroups = [=] { return groups(eventId, count); },
                                .lines = {tellCount(MISSION_TAB_ON_CLEAR_COUNT, missions.battles,
                                                    &chosen == &MISSION_TAB_ON_CLEAR_COUNT),
                                          tellCount(MISSION_TAB_ON_RESCUE_COUNT, missions.rescues,
                                                    &chosen == &MISSION_TAB_ON_RESCUE_COUNT)}};
    };
    // Layouts, table and count have to be paired alike in both tabs: the clear count goes with
    // raidBattles and missions.battles, the rescue count with raidRescues and missions.rescues.
    return {.title = rzresource::vinclabattle_reward::MISSION_SCENE_TITLE.get(),
            .titleLook = &UtilityForScene::title::SMALL_BLACK,
            .background = rzlayout::vinclabattle_areaselect::BG.getFilename(),
            .darkness = 0.5f,
            .header = HEADER_VINCLA,
            .entrance = "vinclabattle_transition_in_anim.ssd",
            .exit = "vinclabattle_transition_out_anim.ssd",
            .section = FOOTER_MENU_ADVENTURE,
            .grounds = {ScreenPieces::pictureOf(VINCLA_TAB_AND_LIST_BG)},
            .look = {.ground = REWARD_LIST.getFilename(),
                     .size = REWARD_LIST.getRect().size(),
                     .gap = 6,
                     .icon = 43,
                     .first = 16,
                     .step = 50,
                     .more = REWARD_TAB_BTN_MORE.getFilename(),
                     .reached = "vinclabattle_label_mission_clear.png",
                     .reachedReplacesCondition = true},
            .area = {15, 60, 300, 265},
            .tabs = {createTab(MISSION_TAB_ON_CLEAR_COUNT, MISSION_TAB_OFF_CLEAR_COUNT,
                               RewardTables::raidBattles, missions.battles),
                     createTab(MISSION_TAB_ON_RESCUE_COUNT, MISSION_TAB_OFF_RESCUE_COUNT,
                               RewardTables::raidRescues, missions.rescues)},
            .cursor = "vinclabattle_cursor_tab_02.png",
            .createBack = [eventId] { return new RaidScene({.eventId = eventId}); }};
}

}  // namespace

void openRaidMissions(RaidScene& screen) {
    const int eventId = screen.getState().getEventId();
    askServer(
        &screen,
        [eventId](RZHttpAgent& agent, RaidRequests::MissionsCallback done) {
            RaidRequests::fetchMissions(eventId, agent, std::move(done));
        },
        [&screen, eventId](ASYNC_RESULT result, const RaidRequests::Missions& missions) {
            // With any other result the player stays on the raid screen, and nothing more is done
            // here.
            if (result == ASYNC_RESULT_SUCCESS) {
                // missions is copied, as the factory may run after the reply's reference has
                // ended.
                screen.leave([eventId, missions] {
                    return new RewardsScene(createPage(eventId, missions));
                });
            }
        });
}
