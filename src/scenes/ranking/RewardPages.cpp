/*
 * Builds the descriptions of reward screens for the arena, the grand party, alliance events, the
 * festival, the board game's leagues and the run. The player's figures are read while a page is
 * made and copied into its callbacks, whereas the rewards themselves are put together when
 * createGroups is called. Callbacks that lead to other screens also build them on demand, so pages
 * and rankings can refer to one another without building each other endlessly. RewardsScene takes
 * the finished page.
 */
#include "scenes/ranking/RewardPages.h"

#include <algorithm>

#include "data/arena/ArenaPlayer.h"
#include "data/arena/ArenaSeason.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/rungame/RunPlay.h"
#include "db/models/master/arena/MstZurovezEraroGpModel.h"
#include "db/models/master/rungame/MstRunGameRankModel.h"
#include "db/models/user/MapGameSettings.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/ScreenPieces.h"
#include "text/great_feast_ranking_reward.h"
#include "text/mapgame_ranking.h"
#include "text/rungame_reward.h"
#include "text/vinclabattle_ranking.h"
#include "text/vinclabattle_reward.h"
#include "text/zurovez_eraro_reward.h"
#include "ui/layout/mapgame_ranking.h"
#include "ui/layout/paar_reward.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/layout/vinclabattle_reward.h"
#include "ui/layout/zurovez_eraro_reward.h"
#include "ui/reward/RewardTables.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;
using rzlayout::Layout;
using ScreenPieces::pictureOf;
using Line = RewardsPage::Line;

namespace {

namespace arena_text = rzresource::zurovez_eraro_reward;
namespace arena_layout = rzlayout::zurovez_eraro_reward;

// The list's own ground.
std::vector<Ranking::Picture> arenaGrounds() {
    return {pictureOf(arena_layout::ZUROVEZERARO_RANKING_BG),
            ScreenPieces::frameOf(arena_layout::ZUROVEZERARO_RANKING_BOX)};
}

// Shared by the arena and the grand party, which differ here in how counts are written.
RewardListLook arenaLook(RewardCount count) {
    return {.ground = arena_layout::ZUROVEZERARO_RANKING_REWARD_LIST.getFilename(),
            .size = {292, 83},
            .count = count,
            .reachedReplacesCondition = true};
}

// Two boxes in the bar of the tabs.
std::vector<Line> createBoxes(const std::string& left, const std::string& leftValue,
                              const std::string& right, const std::string& rightValue,
                              float y = 377) {
    // Both boxes are 128 wide, from 25 to 153 and from 168 to 296. The label stands at the left
    // edge with 0, its value at the right edge with 1.
    return {{left, {25, y}, 0},
            {leftValue, {153, y}, 1},
            {right, {168, y}, 0},
            {rightValue, {296, y}, 1}};
}

// Numbers above 9,999 are written as 9,999, so 12,000 battles still take four digits. There is no
// lower bound. The digits are full-width ones.
std::string fill(const rzresource::StringResource& format, int number) {
    constexpr int kMost = 9'999;
    return formatText(format.get(),
                      UtilityForKorvel::integerToZenkakuString(std::min(number, kMost)));
}

std::vector<Line> createStandingLines(const ArenaPlayer::Standing& standing) {
    using namespace arena_text;
    // Unlike fill() this has no upper limit, so a rank of 12,000 is written in full.
    const auto tell = [](const rzresource::StringResource& format, int number) {
        return formatText(format.get(), UtilityForKorvel::integerToZenkakuString(number));
    };
    // A ranking of 0 or less is told as being out of the ranking, and points below 0 are written
    // as 0.
    return createBoxes(
        CURRENT_RANK_MESSAGE.get(),
        standing.ranking > 0 ? tell(CURRENT_RANK_FORMAT, standing.ranking) : OUT_OF_RANKING.get(),
        CURRENT_POINT_MESSAGE.get(), tell(CURRENT_POINT_FORMAT, std::max(standing.points, 0)));
}

// A preliminary, whichever it is, has the tab of all three.
ArenaRewardsTab getRunningTab() {
    // Stage 0 is the time of the challenges, and a number that isn't named here counts as a
    // preliminary. The result is never Running, so arena() can use it as an index.
    switch (ArenaSeason::getInstance().getStageNum()) {
    case 0: return ArenaRewardsTab::Challenges;
    case ArenaSeason::EXHIBITION: return ArenaRewardsTab::Exhibition;
    case ArenaSeason::FINAL: return ArenaRewardsTab::Final;
    default: return ArenaRewardsTab::Qualifying;
    }
}

}  // namespace

RewardsPage RewardPages::arena(ArenaRewardsTab first) {
    using namespace arena_layout;
    using namespace arena_text;
    const int64_t season = ArenaSeason::getInstance().getId();
    // This is a reference, but the [=] captures below copy the object behind it. The groups
    // therefore work with the figures from the time when the page was made, like the lines above
    // them.
    const ArenaPlayer::Standing& standing = ArenaPlayer::getInstance().get();
    const ArenaRewardsTab running = getRunningTab();
    const Point bar = ZUROVEZERARO_RANKING_REWARD_TAB_BG.getPoint();
    // The buttons' layouts count from the bar, so the bar's own point is added: a bar at (10, 370)
    // and a button's center at (40, 15) would give (50, 385).
    const auto place = [&bar](const Layout& button) {
        return Ranking::Picture{button.getFilename(), button.getCenterPoint() + bar};
    };
    RewardsPage page{.title = SEASON_REWARD_MESSAGE.get(),
                     .background = ArenaSeason::getInstance().getBackground(),
                     .section = FOOTER_MENU_ARENA,
                     .grounds = arenaGrounds(),
                     .look = arenaLook(RewardCount::Words),
                     .cursor = "ZurovezEraro_Ranking_Reward_tab_cursor.png",
                     .rankingButton = pictureOf(RANKING_BUTTON),
                     .createRanking = [] { return new RankingScene(Rankings::arena()); },
                     .createBack = [] { return WaysOut::entry(WayOut::Arena).create(); }};
    // The tabs have to be added in the order of ArenaRewardsTab, since firstTab is cast from it at
    // the end: Challenges 0, Qualifying 1, Exhibition 2, Final 3. A new or moved tab has to be
    // changed in both places.
    page.tabs.push_back({.chosen = place(ZUROVEZERARO_RANKING_REWARD_TAB_BTN_ATTEND_ON),
                         .other = ZUROVEZERARO_RANKING_REWARD_TAB_BTN_ATTEND_OFF.getFilename(),
                         .createGroups =
                             [=] {
                                 return RewardTables::arenaChallenges(
                                     season, standing.seasonBattles, standing.seasonWins);
                             },
                         .lines = createBoxes(CURRENT_ENTRY_MESSAGE.get(),
                                              fill(CURRENT_ENTRY_FORMAT, standing.seasonBattles),
                                              CURRENT_WIN_COUNT_MESSAGE.get(),
                                              fill(CURRENT_WIN_COUNT_FORMAT, standing.seasonWins)),
                         .ground = ZUROVEZERARO_RANKING_REWARD_TAB_BG.getFilename()});
    // The table refers to the layouts and lasts as long as this call. The callbacks made from it
    // take copies, also of the stage's type.
    const struct {
        ArenaRewardsTab tab;
        const Layout& chosen;
        const Layout& other;
        const char* stageType;
    } stages[] = {
        {ArenaRewardsTab::Qualifying, ZUROVEZERARO_RANKING_REWARD_TAB_BTN_PRIMARY_ON,
         ZUROVEZERARO_RANKING_REWARD_TAB_BTN_PRIMARY_OFF, "ZurovezEraroStage::Qualifying"},
        {ArenaRewardsTab::Exhibition, ZUROVEZERARO_RANKING_REWARD_TAB_BTN_EXHIBITION_ON,
         ZUROVEZERARO_RANKING_REWARD_TAB_BTN_EXHIBITION_OFF, "ZurovezEraroStage::Exhibition"},
        {ArenaRewardsTab::Final, ZUROVEZERARO_RANKING_REWARD_TAB_BTN_FINAL_ON,
         ZUROVEZERARO_RANKING_REWARD_TAB_BTN_FINAL_OFF, "ZurovezEraroStage::Final"}};
    for (const auto& stage : stages) {
        // At most one of these three is running; during the challenges none is.
        const bool isRunning = stage.tab == running;
        // The player's standing belongs to the running stage. The other tabs get an empty
        // Standing, 0 missing points, a line about another phase in place of the two boxes, and
        // the second picture for the bar.
        const Standing own = isRunning ? Standing::of(standing.ranking) : Standing();
        const int missing = isRunning ? standing.pointsToNextReward : 0;
        page.tabs.push_back(
            {.chosen = place(stage.chosen),
             .other = stage.other.getFilename(),
             .createGroups =
                 [=, type = std::string(stage.stageType)] {
                     return RewardTables::arenaPlaces(season, type, own, missing);
                 },
             .lines = isRunning ? createStandingLines(standing)
                                : std::vector<Line>{{OTHER_PHASE_MESSAGE.get(), {166, 377}}},
             .ground = (isRunning ? ZUROVEZERARO_RANKING_REWARD_TAB_BG
                                  : ZUROVEZERARO_RANKING_REWARD_TAB_BG2)
                           .getFilename()});
    }
    // Running means whatever stage is on and has no place of its own in page.tabs, so it is turned
    // into a tab here. One that is asked for by name is kept, even if another stage is on.
    page.firstTab = static_cast<size_t>(first == ArenaRewardsTab::Running ? running : first);
    return page;
}

RewardsPage RewardPages::grandParty(int64_t partyId, int wins) {
    constexpr Point kWins{160, 374};
    std::vector<Ranking::Picture> grounds = arenaGrounds();
    // Comes after the arena's grounds, so that it lies over them. The line with the wins uses the
    // same point, and the two move together.
    grounds.push_back({"grand_party_reward_inner_top.png", kWins});
    // The model can be null, and then the page has an empty background name.
    const auto party = MstZurovezEraroGpModel::createZurovezEraroGpModel(partyId);
    // The single tab has no picture for a button. Its groups get the true number of wins, while
    // the line writes 9,999 at the most.
    return {.title = arena_text::GP_SCENE_TITLE.get(),
            .background = party ? party->topScreenBackgroundSsdFileName.value() : "",
            .section = FOOTER_MENU_ARENA,
            .grounds = std::move(grounds),
            .look = arenaLook(RewardCount::Digits),
            .tabs = {{.createGroups = [=] { return RewardTables::grandParty(partyId, wins); },
                      .lines = {{fill(arena_text::GP_HEADER_CURRENT_WIN_COUNT, wins), kWins}}}},
            .createBack = [] { return WaysOut::entry(WayOut::Arena).create(); }};
}

// Serves a raid with three tabs and the alliances' arena event with two. What they share is set
// first, the branches then fill in pictures, section and tabs, and at the end tabs are closed
// where no ranking is held. That last step needs the tabs to be complete.
RewardsPage RewardPages::event(const EventStanding& standing, std::optional<size_t> tab) {
    using namespace rzresource::vinclabattle_ranking;
    constexpr Point kLine{155, 338};
    constexpr float kTabs = 371;
    const bool isRaid = standing.event == AllianceRank::Event::Raid;
    // A format for the number of a tab: in a raid, tab 1 becomes
    // vinclabattle_btn_tab_ranking_01.png when chosen and vinclabattle_btn_tab_ranking_01_off.png
    // otherwise.
    const std::string pictures =
        isRaid ? "vinclabattle_btn_tab_ranking_%02d" : "assault_rumble_ranking_btn_tab_%02d";
    // This is the standing of the alliance; that of the player is standing.own. Who isn't a member
    // gets place 0, and its text then also takes the place of the alliance's rank.
    const Standing own = standing.isMember ? standing.alliance : Standing::of(0);
    const std::string rank =
        standing.isMember ? AllianceRank::load(standing.event, standing.allianceRankId).getText()
                          : own.getText();
    const auto createTab = [&](int number, float x,
                               RewardTables::Groups (*groups)(const EventStanding&),
                               const std::string& line) {
        // The [=] in here copies the standing and the function pointer, so the groups can be
        // created after the caller's standing is gone. createTab itself captures by reference and
        // mustn't outlive this call.
        return RewardsPage::Tab{.chosen = {formatText(pictures, number) + ".png", {x, kTabs}},
                                .other = formatText(pictures, number) + "_off.png",
                                .createGroups = [=] { return groups(standing); },
                                .lines = {{line, kLine}}};
    };
    const auto tell = [](const rzresource::StringResource& format, const std::string& text) {
        return formatText(format.get(), text);
    };
    const auto describe = [](const Standing& place) {
        // A place goes into the format as a number; without one the words of the Standing are used
        // as they are.
        return place.isPlaced() ? formatText(CAPTION_RANK_FORMAT.get(), place.place)
                                : place.getText();
    };
    RewardsPage page{
        .title = rzresource::vinclabattle_reward::SCENE_TITLE_RANKING_REWARD.get(),
        .look = {.ground = isRaid ? "vinclabattle_list_base_reward.png"
                                  : "assault_rumble_list_base_reward.png",
                 .size = {290, 68},
                 .gap = 6,
                 .icon = 43,
                 .first = 20,
                 .step = 50,
                 .more = isRaid ? "vinclabattle_btn_reward_more.png"
                                : "assault_rumble_btn_reward_more.png"},
        .area = {15, 60, 300, 265},
        .createRanking = [standing] { return new RankingScene(Rankings::event(standing)); }};
    if (isRaid) {
        page.titleLook = &UtilityForScene::title::SMALL_BLACK;
        page.background = rzlayout::vinclabattle_areaselect::BG.getFilename();
        page.darkness = 0.5f;
        page.section = FOOTER_MENU_ADVENTURE;
        // The caption's picture lies at kLine, where the tabs write their lines.
        page.grounds = {pictureOf(rzlayout::vinclabattle_reward::VINCLA_TAB_AND_LIST_BG),
                        {"vinclabattle_base_ranking_caption.png", kLine}};
        page.cursor = "vinclabattle_cursor_tab_03.png";
        page.rankingButton = pictureOf(rzlayout::vinclabattle_reward::RANKING_BUTTON);
        // The tabs stand 100 apart. The number picks the pictures and the function picks the
        // groups. The second line tells the alliance's place, the third the player's own.
        page.tabs = {
            createTab(1, 60, RewardTables::allianceRanks,
                      tell(CAPTION_ALLIANCE_RANK_REWARD_FORMAT, rank)),
            createTab(2, 160, RewardTables::raidAlliances,
                      tell(CAPTION_ALLIANCE_RANKING_REWARD_FORMAT, describe(own))),
            createTab(3, 260, RewardTables::players,
                      tell(CAPTION_INDIVIDUAL_RANKING_REWARD_FORMAT, describe(standing.own)))};
    } else {
        page.background = rzlayout::paar_reward::BG.getFilename();
        page.section = FOOTER_MENU_ARENA;
        page.grounds = ScreenPieces::arenaEventGrounds();
        page.grounds.push_back({"assault_rumble_ranking_caption.png", kLine});
        page.cursor = "assault_rumble_ranking_cursor_btn.png";
        page.isAboveRanking = true;
        page.rankingButton = pictureOf(rzlayout::paar_reward::RANKING_BUTTON);
        // Number 2 is the players' tab here, while in a raid it is the alliances'. What a tab
        // holds can't be told from its index without knowing the event.
        page.tabs = {
            createTab(1, 94, RewardTables::allianceRanks,
                      tell(CAPTION_ALLIANCE_RANK_REWARD_FORMAT, rank)),
            createTab(2, 226, RewardTables::players,
                      tell(CAPTION_INDIVIDUAL_RANKING_REWARD_FORMAT, describe(standing.own)))};
    }
    const bool isHeld = Rankings::isHeld(standing);
    // Where no ranking is held, the tabs from index 1 on are closed and the first, for the
    // alliance's rank, stays open. Otherwise the loop begins at the end and does nothing.
    for (size_t i = isHeld ? page.tabs.size() : 1; i < page.tabs.size(); ++i) {
        page.tabs[i].isOpen = false;
        // Pictures count from 1 and tabs from 0, so the closed raid tab at index 2 shows number 03
        // with _disable.png. The arena event shows its usual unchosen picture.
        page.tabs[i].other =
            formatText(pictures, static_cast<int>(i) + 1) + (isRaid ? "_disable.png" : "_off.png");
    }
    // A tab that the caller names goes first. Without one it is the last, the players', or index 0
    // when the others are closed.
    page.firstTab = tab.value_or(isHeld ? page.tabs.size() - 1 : 0);
    return page;
}

// Has a single tab without a button, as grandParty() does. The id picks the rewards, while the
// ranking is created without it.
RewardsPage RewardPages::festival(int64_t festivalId) {
    return {.title = rzresource::great_feast_ranking_reward::REWARD_SCENE_TITLE.get(),
            .background = "gasha_bg.png",
            .section = FOOTER_MENU_ADVENTURE,
            .look = {.ground = "gasha_outage_ranking_base_reward.png",
                     .size = {292, 83},
                     .more = "common_ranking_btn_reward_more.png"},
            .area = {12, 59, 300, 321},
            .tabs = {{.createGroups = [=] { return RewardTables::festival(festivalId); }}},
            .rankingButton = {"common_ranking_btn_ranking.png", {282, 409}},
            .createRanking = [] { return new RankingScene(Rankings::festival()); },
            .isAboveRanking = true};
}

namespace {

// The figures at hand are those of the player's own league. For another one the points are -1, a
// mark that the league pages test with points < 0, so 0 points remain a real figure.
RewardTables::LeagueFigures getFigures(int leagueId) {
    const auto& event = MapGameEventDataManager::getInstance();
    if (event.getMapGameEventUserLeagueId() != leagueId) {
        return {.points = -1};
    }
    return {.own = Standing::ofBoardGame(event.getMapGameEventUserLeagueRank(),
                                         event.getMapGameEventUserLeagueRankRateStr()),
            .points = event.getCurrentTreasurePoint(),
            .missingForPlace = event.getMissingForPlace(),
            .missingForRate = event.getMissingForRate()};
}

// Holds what both league pages have in common. It sets league, which the callers then write to
// through page.league-> without a check, and a way back to the ranking of the same league.
RewardsPage createLeaguePage(const rzresource::StringResource& title, int leagueId) {
    return {
        .title = title.get(),
        .titleLook = &UtilityForScene::title::SMALL_BLUE,
        .background = MapGameEventDataManager::getInstance().getCurrentDepartureDisplayFilename(),
        .header = HEADER_MAP_GAME,
        .section = FOOTER_MENU_ADVENTURE,
        .look = {.ground = "mapbattle_rewards_bg.png",
                 .size = {290, 100},
                 .icon = 50,
                 .more = "mapbattle_rewards_icon_other.png",
                 .missingPlate =
                     rzlayout::mapgame_ranking::RANKING_REWARD_NEXT_RANGE_BG.getFilename()},
        // Between the information and the league's bar.
        .area = {15, 80, 300, 202},
        .league = Ranking::League{.name = Rankings::leagueButton(leagueId)},
        .createBack = [leagueId] { return new RankingScene(Rankings::boardGame(leagueId)); }};
}

}  // namespace

RewardsPage RewardPages::leagueRanking(int leagueId) {
    using namespace rzresource::mapgame_ranking;
    using namespace rzlayout::mapgame_ranking;
    const RewardTables::LeagueFigures figures = getFigures(leagueId);
    RewardsPage page = createLeaguePage(SCENE_RANKING_REWARD_TITLE, leagueId);
    // For a league that isn't the player's a fixed message takes the place of rank and rate. In
    // the player's own league an empty rate is written as a dash.
    page.league->text = figures.points < 0
                            ? CANT_RECIEVE_REWARD.get()
                            : formatText(RANKING_REWARD_MYRANK_FORMAT.get(), figures.own.getText(),
                                         figures.own.rate.empty() ? "-" : figures.own.rate);
    page.information = SCENE_RANKING_REWARD_INFORMATION.get();
    // The page of the other league comes from this same function and opens at the tab that was
    // shown. The call lies in a callback and runs after a choice, so building one page doesn't
    // build the next.
    page.chooseOther = [](RZNormalScene& screen, size_t tab) {
        Rankings::pickLeague(screen, [tab](int other) -> RZSceneBase* {
            RewardsPage next = leagueRanking(other);
            next.firstTab = tab;
            return new RewardsScene(std::move(next));
        });
    };
    // Both tabs copy the same figures; one groups the rewards by places, the other by rates.
    page.tabs = {{.chosen = pictureOf(RANKING_RANK_TAB_BUTTON),
                  .other = "mapbattle_rank_tab_btn_03_off.png",
                  .createGroups = [=] { return RewardTables::leaguePlaces(leagueId, figures); }},
                 {.chosen = pictureOf(RANKING_RATE_TAB_BUTTON),
                  .other = "mapbattle_rank_tab_btn_04_off.png",
                  .createGroups = [=] { return RewardTables::leagueRates(leagueId, figures); }}};
    page.grounds = {Rankings::leagueTabsGround(), pictureOf(RANKING_REWARD_BUTTON_CHAIN)};
    page.cursor = RANKING_TAB_SELECTED_FRAME.getFilename();
    page.cursorPlace = {0, -1};
    const int own = MapGameEventDataManager::getInstance().getMapGameEventUserLeagueId();
    // While another league is shown, createForTab leads to the player's own league at the chosen
    // tab. In that page own equals leagueId, so it is made without createForTab. A player without
    // a league doesn't get it either.
    if (own != MapGameEventDataManager::NO_LEAGUE && own != leagueId) {
        page.createForTab = [own](size_t tab) {
            RewardsPage next = leagueRanking(own);
            next.firstTab = tab;
            return new RewardsScene(std::move(next));
        };
    }
    page.help = Rankings::boardGameHelp();
    page.rankingButton = pictureOf(RANKING_BACK_BUTTON);
    // A copy of what createLeaguePage() has set, so both ways lead to the ranking of this league.
    // A later change to createBack wouldn't reach it.
    page.createRanking = page.createBack;
    page.isAboveRanking = true;
    return page;
}

RewardsPage RewardPages::leaguePoints(int leagueId) {
    using namespace rzresource::mapgame_ranking;
    const RewardTables::LeagueFigures figures = getFigures(leagueId);
    RewardsPage page = createLeaguePage(SCENE_INDIVIDUAL_REWARD_TITLE, leagueId);
    // Changes the shared look for this page; its rows are 116 high in place of 100.
    page.look.size.height = 116;
    page.look.reachedReplacesCondition = true;
    page.look.count = RewardCount::Below;
    page.information = SCENE_INDIVIDUAL_REWARD_INFORMATION.get();
    // The number of the tab is left aside, as this page has a single one.
    page.chooseOther = [](RZNormalScene& screen, size_t) {
        Rankings::pickLeague(screen, [](int other) -> RZSceneBase* {
            return new RewardsScene(leaguePoints(other));
        });
    };
    page.tabs = {{.createGroups = [=] { return RewardTables::leaguePoints(leagueId, figures); }}};
    // Without tabs there is more room.
    page.area = {15, 76, 300, 252};
    // The list reaches from 76 up to 76 + 252 = 328, so the league's bar has to stand higher than
    // on the page with tabs below it.
    page.league->height = 338;
    // 0 points are written as a number; a value below 0 comes from getFigures() and means another
    // league.
    page.league->text = figures.points < 0
                            ? CANT_RECIEVE_REWARD.get()
                            : formatText(INDIVIDUAL_REWARD_MYPOINT_FORMAT.get(), figures.points);
    page.help = {
        {"mapgame_help_rank_04.png", "mapgame_help_rank_05.png"},
        [] { return MapGameSettings::takeTutorial(MapGameSettings::TUTORIAL_FLAG_TOTALPOINT); }};
    return page;
}

RewardsPage RewardPages::runGame() {
    using namespace rzresource::rungame_reward;
    constexpr const char* kBar = "rungame_reward_score_bg.png";
    constexpr float kBarHeight = 420;
    constexpr float kAboveEdge = 18;
    // In the part of the bar that hangs out from under the title.
    const float boxes = kBarHeight + kAboveEdge -
                        UtilityForLayout::safeCreateForCCSprite(kBar)->getContentSize().height / 2;
    const RunPlay& play = RunPlay::getInstance();
    const RunPlay::Rank& own = play.getRank();
    const std::string name = MstRunGameRankModel::getRankName(own.id);
    // Both parts are needed: when the rank has no name or no rate, the text for somebody who
    // hasn't played is shown.
    const std::string rank = name.empty() || own.rate.empty()
                                 ? RUNGAME_NOT_PLAY_TEXT.get()
                                 : formatText(CURRENT_RANK_TEXT.get(), name, own.rate);
    // A best result below 1 counts as none and gets words in place of a number.
    const std::string points =
        play.getBest() < 1 ? NONE_POINT.get()
                           : formatText(CURRENT_POINT.get(), std::to_string(play.getBest()));
    // With a gap of -6 the rows, 81 high, overlap and follow one another at a distance of 75. The
    // callback for the groups copies the event's id and the rank, so a later change in RunPlay
    // doesn't reach a page that is already made.
    return {
        .title = REWARD_SCENE_TITLE.get(),
        .background = "rungame_outgame_bg.png",
        .hidesHeader = true,
        .grounds = {{"rungame_top_window.png", {160, 240}}, {kBar, {160, kBarHeight}}},
        .look = {.ground = "rungame_reward_list_banner.png",
                 .size = {278, 81},
                 .gap = -6,
                 .icon = 43,
                 .first = 14,
                 .step = 51,
                 .count = RewardCount::Digits,
                 .conditionWidth = 145},
        .area = {15, 80, 290, 295},
        .tabs = {
            {.createGroups = [event = play.eventId,
                              own] { return RewardTables::runGame(event, own.id, own.borders); },
             .lines = createBoxes(RANK_NOW.get(), rank, CURRENT_POINT_TEXT.get(), points, boxes)}}};
}
