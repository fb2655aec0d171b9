/*
 * Describes the arena's rankings as data: titles, pictures, server paths, the look of a row and
 * the callbacks that a RankingScene is given. createFrame lays down what the running season and
 * the last one share, then arenaStage adds two tabs and lastArenaStage a single list. Going to the
 * other stage replaces the scene with one built from a new Ranking, so nothing is carried over.
 * What the server tells about the player himself is also written into ArenaPlayer.
 */
#include <algorithm>

#include "data/arena/ArenaPlayer.h"
#include "data/arena/ArenaSeason.h"
#include "data/user/Login.h"
#include "db/models/MasterTable.h"
#include "engine/Sprite.h"
#include "scenes/ranking/Rankings.h"
#include "scenes/ranking/RewardPages.h"
#include "scenes/ranking/ScreenPieces.h"
#include "text/zurovez_eraro_ranking.h"
#include "ui/arena/GradeEmblem.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/zurovez_eraro_ranking.h"
#include "ui/layout/zurovez_eraro_reward.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/UtilityForCharacter.h"

using namespace rzresource::zurovez_eraro_ranking;
using namespace rzlayout::zurovez_eraro_ranking;
using engine::Node;
using ScreenPieces::pictureOf;

namespace {

// The server's current_ranking for a player without a place. explain uses it to say that he is out
// of range instead of reporting an error.
constexpr int kNoPlace = -1;

// The captain stands alone. Empty places are closed among the first five and the last three.
void addCrew(Node* row, std::span<const yajl_val> crew) {
    constexpr size_t kMain = 5;
    constexpr float kIcon = 30;
    constexpr float kStep = 30.5f;
    constexpr size_t kReserves = 3;
    // Keeps the ids above zero in their order and fills up with zeros, which addPlace draws as
    // blank icons. With a count of 5, the places 0, 12, 0, 7, 0 become 12, 7, 0, 0, 0.
    const auto findMembers = [](std::span<const yajl_val> places, size_t count) {
        std::vector<int64_t> ids;
        for (const yajl_val member : places) {
            if (YAJL_IS_INTEGER(member) && YAJL_GET_INTEGER(member) > 0) {
                ids.push_back(YAJL_GET_INTEGER(member));
            }
        }
        // This both fills up a short list and cuts a long one, so the result has exactly count
        // ids. The calls to front and subspan(1) below rely on it.
        ids.resize(count);
        return ids;
    };
    const auto addPlace = [row](int64_t id, const engine::Point& center, float size) {
        if (id > 0) {
            RankingRow::addIcon(row, id, center, size);
            return;
        }
        auto* const free = UtilityForCharacter::createBlankNormalCharacterIconSprite();
        free->setScale(size / free->getContentSize().width);
        free->setPosition(center);
        row->addChild(free);
    };
    // left is the left edge of the next icon, while addPlace wants centers: starting from 67, the
    // four fighters stand at 82, 112.5, 143 and 173.5.
    const auto addRow = [&](std::span<const int64_t> ids, float left) {
        for (const int64_t id : ids) {
            addPlace(id, {left + kIcon / 2, 23}, kIcon);
            left += kStep;
        }
    };
    // first and subspan must not reach beyond the span, and the server's crew may be short or
    // empty. With three members main is 3, nothing is left for the reserves, and their three
    // places are drawn blank.
    const size_t main = std::min(crew.size(), kMain);
    const auto fighters = findMembers(crew.first(main), kMain);
    // As gaps are closed, the first member found is the one drawn large, even when the first place
    // of the crew is empty.
    addPlace(fighters.front(), {37, 34}, 56);
    addRow(std::span(fighters).subspan(1), 67);
    addRow(findMembers(crew.subspan(main), kReserves), 196);
}

// Adds what the table of texts and pictures can't express: the frame of the player's own row, the
// crew, the emblem of the grade and the badge.
void addMore(Node* row, yajl_val value, bool isOwn) {
    const ServerObject entry(value);
    if (isOwn) {
        RankingRow::addPicture(row, "ZurovezEraro_Ranking_list_self_waku.png", {146, 44});
    }
    addCrew(row, entry.items("zurovez_eraro_deck"));
    const int grade = static_cast<int>(entry.object("user").integer("pirates_grade_id"));
    // A grade for which no emblem can be made leaves its place empty. Otherwise the picture's own
    // width is divided out, so that emblems of different sizes all come out 85 wide.
    if (Node* emblem = GradeEmblem::create(grade)) {
        constexpr float kWidth = 85;
        emblem->setAnchorPoint({0.5f, 0.5f});
        emblem->setScale(kWidth / emblem->getContentSize().width);
        emblem->setPosition({249, 70});
        row->addChild(emblem);
    }
    RankingRow::addBoardGameBadge(row, entry, {73.5f, 59}, 0.68f);
}

RankingRowLook arenaPlayerRow() {
    using Color = FontCodes;
    // A text without a member shows its format as it stands; the others put the entry's value into
    // it. A slash in a member's name leads into an object of the entry, as in user/level.
    return {
        .size = {292, 88},
        .ownGround = RANKING_ITEM_BASE_BG_MYSELF.getFilename(),
        .ground = RANKING_ITEM_BASE_BG_OTHER.getFilename(),
        .badge = "ZurovezEraro_Ranking_list_ribbon_%02d.png",
        .otherBadge = RANKING_ITEM_RANK_BG.getFilename(),
        .ownOtherBadge = RANKING_ITEM_RANK_BG_MYSELF.getFilename(),
        .badgePlace = {36, 74},
        .rank = "ranking",
        .pictures = {{RANKING_ITEM_RANKINGPOINT_ICON.getFilename(), {75, 73}}},
        .texts = {{.member = nullptr,
                   .place = {83, 73},
                   .format = RANKING_RANKINGPOINT_DESCRIPTION.get()},
                  {.member = "ranking_point", .place = {204, 73}, .anchor = 1, .format = "%s pt"},
                  {.member = "user/achievement",
                   .place = {84, 60},
                   .pattern = Color::FONT_PATTERN_8,
                   .width = 130,
                   .isTold = true},
                  {.member = "user/nickname", .place = {67, 46}, .width = 150},
                  {.member = "user/level", .place = {286, 45}, .anchor = 1, .format = "海賊Lv.%s"}},
        .addMore = addMore,
        .ownMember = "user/id"};
}

std::string getTitle(int stageNum) {
    const char* const titles[] = {
        RANKING_TITLE_CURRENT_QUALIFYING_1ST.get(), RANKING_TITLE_CURRENT_QUALIFYING_2ND.get(),
        RANKING_TITLE_CURRENT_QUALIFYING_3RD.get(), RANKING_TITLE_CURRENT_FINAL_LOW.get(),
        RANKING_TITLE_CURRENT_FINAL_HIGH.get()};
    // Stages count from 1 and titles from 0. The clamp gives the first title to an unknown stage,
    // whose number is 0, and it needs FINAL to be no greater than the number of titles.
    return titles[std::clamp(stageNum, 1, ArenaSeason::FINAL) - 1];
}

Ranking::Message explain(const Ranking::List&, const ServerObject& reply) {
    if (reply.integer("current_ranking") == kNoPlace) {
        return {MESSAGE_TITLE_OUT_OF_RANGE.get(), MESSAGE_BODY_OUT_OF_RANGE.get()};
    }
    return {MESSAGE_TITLE_ERROR.get()};
}

RZSceneBase* createHome() {
    return WaysOut::entry(WayOut::Arena).create();
}

// The home of the arena shows these, too. Only the list around the player tells his own.
void takeStanding(const ServerObject& reply) {
    // A reply without this member leaves the shared standing untouched. The ranking is stored as
    // it was sent, even when it says that there is no place, but the points never go below zero.
    if (reply.has("current_ranking")) {
        auto& standing = ArenaPlayer::getInstance().change();
        standing.ranking = static_cast<int>(reply.integer("current_ranking"));
        standing.points = std::max(static_cast<int>(reply.integer("current_score")), 0);
    }
}

// stageNum decides nothing here but the title. The tabs are left to the callers, and so is
// chooseOther, the action that belongs to otherButton.
Ranking createFrame(int stageNum) {
    Ranking::Picture frame = ScreenPieces::frameOf(RANKING_LISTVIEW_BG_BOX);
    frame.place.x = 160;
    return {.title = getTitle(stageNum),
            .titleLook = &UtilityForScene::title::TINY,
            .background = ArenaSeason::getInstance().getBackground(),
            .section = FOOTER_MENU_ARENA,
            .grounds = {pictureOf(rzlayout::zurovez_eraro_reward::ZUROVEZERARO_RANKING_BG), frame},
            .cursor = "ZurovezEraro_Ranking_tab_cursor.png",
            .entries = "ranking_datas",
            .listTop = 338,
            .explain = explain,
            .otherButton = pictureOf(RANKING_FINAL_TOGGLE_BUTTON),
            .giveUp = &RZSceneBase::goHome};
}

}  // namespace

Ranking Rankings::arena() {
    return arenaStage(ArenaSeason::getInstance().getStageId());
}

Ranking Rankings::arenaStage(int64_t stageId) {
    const auto& season = ArenaSeason::getInstance();
    // Only the player's present stage has a list around him. For another stage that tab is closed
    // and shown inactive, and the best players come first.
    const bool isOwn = stageId == season.getStageId();
    // An id that the master table doesn't know gives the number 0, and with it the first title.
    const auto* const stage = masterRow<MstZurovezEraroStageModel>(stageId);
    const int number = stage ? static_cast<int>(stage->stageNum) : 0;
    Ranking ranking = createFrame(number);
    ranking.grounds.push_back({RANKING_RANKING_SELECT_TAB.getFilename(), {160, 369}});
    ranking.tabs = {
        {.chosen = pictureOf(RANKING_MYSELF_RANKING_BUTTON),
         .other = isOwn ? "ZurovezEraro_Ranking_tab_btn_self_off.png"
                        : "ZurovezEraro_Ranking_tab_btn_self_diactive.png",
         .lists = {{.path = "/zurovez_eraro_stages/around_rankings",
                    .row = arenaPlayerRow(),
                    .ownRank = "current_ranking",
                    .hear = takeStanding}},
         .isOpen = isOwn},
        {.chosen = pictureOf(RANKING_TOP100_RANKING_BUTTON),
         .other = "ZurovezEraro_Ranking_tab_btn_top100_off.png",
         .lists = {{.path = "/zurovez_eraro_stages/" + std::to_string(stageId) + "/rankings",
                    .row = arenaPlayerRow()}}}};
    ranking.firstTab = isOwn ? 0 : 1;
    ranking.rewardsButton = pictureOf(RANKING_REWARD_BUTTON);
    ranking.createRewards = [](size_t) {
        return new RewardsScene(RewardPages::arena(ArenaRewardsTab::Running));
    };
    ranking.createBack = createHome;
    if (number >= ArenaSeason::EXHIBITION) {
        const int other =
            number == ArenaSeason::FINAL ? ArenaSeason::EXHIBITION : ArenaSeason::FINAL;
        const int64_t otherId = MstZurovezEraroStageModel::findIdByStageNum(season.getId(), other,
                                                                            Login::getServerTime());
        // When the season has no such stage at the server's present time, chooseOther stays empty.
        if (otherId != 0) {
            // The other ranking is built when it is chosen and not before. The two stages lead to
            // each other, so building it at once would call arenaStage without end.
            ranking.chooseOther = [otherId](RZNormalScene& screen) {
                // The other stage's ranking opens with its best players.
                Ranking other = arenaStage(otherId);
                other.firstTab = 1;
                screen.replaceScene(new RankingScene(std::move(other)));
            };
        }
    }
    return ranking;
}

Ranking Rankings::lastArena() {
    return lastArenaStage(true);
}

Ranking Rankings::lastArenaStage(bool isFinal) {
    Ranking ranking = createFrame(ArenaSeason::FINAL);
    // titleLook holds just a pointer, so the look has to outlive this call and is therefore
    // static.
    static constexpr UtilityForScene::TitleLook kLong{rzlayout::common::TITLE_LONG_LABEL,
                                                      UtilityForScene::title::MINIMINI};
    ranking.title =
        isFinal ? RANKING_TITLE_LAST_FINAL_HIGH.get() : RANKING_TITLE_LAST_FINAL_LOW.get();
    ranking.titleLook = &kLong;
    // The path names the stage by a word and not by an id, so neither the season nor the master
    // table is asked here.
    ranking.tabs = {{.lists = {{.path = std::string("/zurovez_eraro_stages/previous_rankings/") +
                                        (isFinal ? "final" : "exhibition"),
                                .row = arenaPlayerRow()}}}};
    ranking.otherButton.place.x += 62;
    ranking.chooseOther = [isFinal](RZNormalScene& screen) {
        screen.replaceScene(new RankingScene(lastArenaStage(!isFinal)));
    };
    return ranking;
}
