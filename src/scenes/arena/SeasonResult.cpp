/*
 * Turns one ArenaChange into a chain of full-screen films and plays them one after another. init
 * decides which films apply and stores a maker for each, without building any. onEnter starts the
 * chain, and next builds the film whose turn it is and hands it a callback that leads back to
 * next. Each maker fills a Content with a film file, the nodes hung on its parts and a close
 * button, reading stage, facility and reward rows from the master tables. When the makers are used
 * up, the layer removes itself and reports through the callback given at creation.
 */
#include "scenes/arena/SeasonResult.h"

#include <algorithm>
#include <utility>

#include "db/models/Rows.h"
#include "db/models/master/arena/MstZurovezEraroStageModel.h"
#include "db/models/master/arena/MstZurovezEraroStageRankingRewardModel.h"
#include "db/models/master/home/MstFacilityLevelModel.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "text/zurovez_eraro_result.h"
#include "ui/animation/UIAnimation.h"
#include "ui/arena/GradeEmblem.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_result.h"
#include "ui/reward/RewardList.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using Content = ResultFilm::Content;
using Guests = std::vector<ResultFilm::Guest>;
using Stage = MstZurovezEraroStageModel;

namespace layout = rzlayout::zurovez_eraro_result;
namespace text = rzresource::zurovez_eraro_result;

namespace {

// Upper bound for stage numbers, and the length of the tables in titleOf and nameOf. A further
// stage needs an entry in both tables as well as a higher number here.
constexpr int kStages = 5;

// Empty when no row has that id, so callers have to test the result before using it.
std::optional<Stage> lastStage(const ArenaChange& change) {
    return findRows<Stage>(Stage::ServerId == change.lastStageId).first();
}

// 0 for an unknown one.
int lastStageNum(const ArenaChange& change) {
    // The number comes from the database and is later used as an index, so everything outside 1 to
    // 5 is folded into 0. A row with stageNum 6 is thus treated like a missing row.
    const auto stage = lastStage(change);
    const int number = stage ? static_cast<int>(stage->stageNum) : 0;
    return number >= 1 && number <= kStages ? number : 0;
}

// Needs a stageNum from 1 to 5, as 0 would read before the table. Both callers test lastStageNum
// for non-zero first. The order of the entries is the order of the stage numbers.
const rzlayout::Layout& titleOf(int stageNum) {
    const rzlayout::Layout* const titles[]{
        &layout::SEASON_TXT_PRELIMINARY_A, &layout::SEASON_TXT_PRELIMINARY_B,
        &layout::SEASON_TXT_PRELIMINARY_C, &layout::SEASON_TXT_EXHIBITION,
        &layout::SEASON_TXT_FINAL};
    return *titles[stageNum - 1];
}

// Unlike titleOf this accepts 0 and gives an empty name, so the text of the rank film can be
// formatted even if the stage is unknown.
std::string nameOf(int stageNum) {
    const rzresource::StringResource* const names[]{
        &text::PHASE_PRELIMINARY_A, &text::PHASE_PRELIMINARY_B, &text::PHASE_PRELIMINARY_C,
        &text::PHASE_EXHIBITION, &text::PHASE_FINAL};
    return stageNum ? names[stageNum - 1]->get() : "";
}

Node* createWords(const std::string& words) {
    return RZLabelTTF::createNormalFont(words, RZLabelTTF::FONT_PATTERN_13);
}

// The number and what stands behind it move together.
void addRank(int ranking, Guests& guests) {
    // Gap to the right of the number, and how far the unit sits below the number's middle line.
    constexpr float kGap = 5;
    constexpr float kDown = 4;
    // A ranking below 1 means that the player has no rank; a single picture then takes the place
    // of both number and unit.
    if (ranking < 1) {
        guests.push_back({"num_dummy", UtilityForLayout::safeCreateForCCSprite(
                                           layout::RANK_OUT_TXT.getFilename())});
        return;
    }
    RZLabelAtlas* const number = RZLabelAtlas::create(
        std::to_string(ranking), RZLabelAtlas::FONT_TYPE_ZUROVEZ_ERARO_RESULT_BONUS_NUM);
    // The number is centred on the part while the unit is anchored at its left edge, so the unit's
    // offset is half the number's width plus the gap. A number 40 wide puts the unit at 25 to the
    // right and 4 down.
    number->setAnchorPoint({0.5f, 0.5f});
    Sprite* const unit = UtilityForLayout::safeCreateForCCSprite(layout::CLASS_TXT.getFilename());
    unit->setAnchorPoint({0, 0.5f});
    guests.push_back({"num_dummy", number});
    guests.push_back({"num_dummy", unit, {number->getContentSize().width / 2 + kGap, -kDown}});
}

Content createRankFilm(const ArenaChange& change) {
    constexpr float kGradeDown = 82;
    const bool isSeason = change.status == ArenaChange::Status::SeasonEnd;
    // What counts as the great outcome depends on the kind of end: a grade at the end of a season,
    // a place in the final at the end of a phase.
    const bool isGreat = isSeason ? change.gradeId != 0 : change.isInFinal;
    const int stageNum = lastStageNum(change);
    // The great outcome is tested before the ranking, so a season with a grade shows the grade
    // film even if ranking is 0. Without a grade, ranking 0 gives the rank-out film and ranking 12
    // the rank-in film.
    const rzlayout::Layout& film = isSeason             ? isGreat              ? layout::SEASON_GRADE_SSD
                                                          : change.ranking < 1 ? layout::SEASON_RANK_OUT_SSD
                                                                               : layout::SEASON_RANK_IN_SSD
                                   : isGreat            ? layout::PHASE_FINAL_ENTRY_SSD
                                   : change.ranking < 1 ? layout::PHASE_RANK_OUT_SSD
                                                        : layout::PHASE_RANK_IN_SSD;
    Guests guests;
    // With an unknown stage the title is left out and the rest of the film still plays.
    if (stageNum) {
        guests.push_back({"match_dummy", UtilityForLayout::safeCreateForCCSprite(
                                             titleOf(stageNum).getFilename())});
    }
    addRank(change.ranking, guests);
    // Only the ordinary outcome names the stage; the two great ones have fixed texts.
    const std::string words = !isGreat   ? formatText(text::PHASE_END_MSG.get(), nameOf(stageNum))
                              : isSeason ? std::string(text::GET_GRADE)
                                         : std::string(text::GET_FINAL_ENTRY);
    guests.push_back({"txt_dummy", createWords(words)});

    // The emblem belongs to the season's grade film alone. A gradeId above the highest known one
    // is shown as the highest.
    if (isSeason && isGreat) {
        guests.push_back(
            {.part = "grade_dummy",
             .node = GradeEmblem::createForSeason(std::min(change.gradeId, GradeEmblem::HIGHEST)),
             .offset = {0, -kGradeDown},
             .isFixed = true});
    }
    return {.file = film.getFilename(),
            .guests = guests,
            .button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
                isSeason ? layout::SEASON_CLOSE_BUTTON : layout::PHASE_CLOSE_BUTTON)};
}

// ---- a new highest grade ----

constexpr int kStars = 4;

// Of the first facility of the mining island, which grades allow to rise.
int newFacilityLevel(const ArenaChange& change) {
    // Gives the level to announce, or 0 if the grade brings no new one, which createGradeFilm
    // takes as the sign to use the general text.
    constexpr int kFacility = 1;
    const auto levelFor = [](int grade) {
        const auto row =
            MstFacilityLevelModel::getPrevReinforceLvFacilityGradeModel(kFacility, grade);
        return row ? static_cast<int>(row->level) : 0;
    };
    // A row for exactly the new grade settles it at once, with no look at the grade before.
    if (const auto row = MstFacilityLevelModel::getFacilityGradeModel(kFacility, change.gradeId)) {
        return row->level;
    }
    // Without such a row, the levels belonging to the old and the new highest grade are compared.
    // Levels 3 and 5 give 5, while 5 and 5 give 0. No earlier grade counts as level 0.
    const int before = change.highestGradeBefore > 0 ? levelFor(change.highestGradeBefore) : 0;
    const int now = levelFor(change.gradeId);
    return before < now ? now : 0;
}

Content createGradeFilm(const ArenaChange& change) {
    // Each metal covers four grades, in rising order. There are five names here but six films
    // below, so index 5, reached from grade 21, has a film and no metal name.
    constexpr const char* kMetals[]{"06_copper", "05_silver", "04_gold", "03_platina", "02_red"};
    constexpr size_t kExchanged = 4;
    constexpr float kWordsDown = 70;
    constexpr float kWordsWidth = 200;
    const rzlayout::Layout* const films[]{&layout::GRADE_UP_SSD_1, &layout::GRADE_UP_SSD_1,
                                          &layout::GRADE_UP_SSD_2, &layout::GRADE_UP_SSD_2,
                                          &layout::GRADE_UP_SSD_3, &layout::GRADE_UP_SSD_4};
    // Grade 7 as an example: metal is 6 / 4 = 1, so silver and the second film entry, and the
    // stars below come to 6 % 4 + 1 = 3. Grade 0 is raised to index 0 and so uses the first
    // entries.
    const int grade = std::clamp(change.gradeId, 0, GradeEmblem::HIGHEST);
    const auto metal = static_cast<size_t>(std::max(grade - 1, 0) / kStars);
    // Reads kMetals, so it may be called only while metal is below 5. It is a lambda called on
    // demand for that reason, not a string built up front.
    const auto pictureOf = [&](const char* ending) {
        return std::string("ZurovezEraro_GradeUp_icon_grade") + kMetals[metal] + ending;
    };
    Content content{.file = films[metal]->getFilename(),
                    .button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
                        layout::GRADE_UP_CLOSE_BUTTON)};
    // For the first four metals the film's dummy icon is exchanged for the right one. From the
    // fifth metal on, the film keeps the picture it has.
    if (metal < kExchanged) {
        content.pictures = {{"ZurovezEraro_GradeUp_icon_grade_dummy.png", pictureOf(".png")}};
    }
    // Grade 0 and the highest grade have no stars. This condition also keeps pictureOf from being
    // called for the highest grade.
    if (grade > 0 && grade < GradeEmblem::HIGHEST) {
        const int stars = (grade - 1) % kStars + 1;
        // Part and mark names count from 1, so three stars fill grade_star_1 to grade_star_3, each
        // with its own mark from star_1_on to star_3_on.
        for (int star = 1; star <= stars; ++star) {
            content.guests.push_back(
                {.part = formatText("grade_star_%d", star),
                 .node = UtilityForLayout::safeCreateForCCSprite(pictureOf("_star.png")),
                 .mark = formatText("star_%d_on", star)});
        }
        // The effect's file name contains the number of stars, so there is one file per count from
        // 1 to 4. If it can't be created the film goes on without it.
        if (RZSSPlayer* const sparkle =
                RZSSPlayer::create(formatText(layout::STAR_EFFECT_SSD.getFilename(), stars), 1)) {
            sparkle->setPosition(UtilityForKorvel::getGameWindowCenter());
            content.extras.emplace_back("", sparkle);
        }
    }
    const int level = newFacilityLevel(change);
    RZTextArea* const words = RZTextArea::createTextAreaAutoResizeHeight(
        level ? formatText(text::MINING_ISLAND_LV_UP_MSG.get(),
                           UtilityForKorvel::integerToZenkakuString(level))
              : std::string(text::MINING_ISLAND_COMMON_LV_UP_MSG),
        kWordsWidth,
        {.pattern = RZTextArea::FONT_PATTERN_13, .alignment = RZTextArea::FONT_ALIGNMENT_CENTER});
    words->setPosition(UtilityForKorvel::getGameWindowCenter() - Point{0, kWordsDown});
    content.extras.emplace_back("txt_on", words);
    return content;
}

// ---- rewards ----

std::string periodOf(const Stage& stage) {
    const auto time = [](const litesql::DateTime& moment) {
        return UtilityForDateTime::dateStr(
            moment.timeStamp(), text::RANKING_REWARD_RECIEVE_POPUP_RANKING_NAME_DATE_FORMAT);
    };
    // The period runs from the start of the stage to the end of its rival matches, in that order
    // in the format.
    return formatText(text::RANKING_REWARD_RECIEVE_POPUP_RANKING_NAME_FORMAT.get(),
                      time(stage.startAt), time(stage.rivalMatchEndAt));
}

// Expects a ranking of at least 1, which createRewardFilm checks. Ranks 1 to 4 have a plate of
// their own with the rank in the picture, such as zurovezeraro_popup_score_bg_03.png; from 5 on a
// common plate gets the rank as text.
Node* createRankPlate(int ranking) {
    constexpr int kBest = 4;
    Sprite* const plate = UtilityForLayout::safeCreateForCCSprite(
        ranking <= kBest ? formatText("zurovezeraro_popup_score_bg_%02d.png", ranking)
                         : std::string("zurovezeraro_popup_score_bg_common.png"));
    if (ranking > kBest) {
        RZSlideText* const words =
            RZSlideText::create(formatText(text::RANKING_REWARD_RANK_FORMAT.get(), ranking),
                                layout::RANKING_REWARD_RECIEVE_RANK);
        words->setAnchorPoint({0.5f, 0.5f});
        words->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()));
        words->startInnerScheduler();
        plate->addChild(words);
    }
    return plate;
}

// Keeps the order of rewardIds and drops ids that have no row. An empty result makes init leave
// out the reward film altogether.
std::vector<RewardContent> findRewards(const ArenaChange& change) {
    using Row = MstZurovezEraroStageRankingRewardModel;
    std::vector<RewardContent> rewards;
    for (const int64_t id : change.rewardIds) {
        if (const auto row = findRows<Row>(Row::ServerId == id).first()) {
            rewards.push_back({.type = row->contentType,
                               .id = row->contentId,
                               .quantity = static_cast<int>(row->quantity),
                               .image = row->rewardImageFileName});
        }
    }
    return rewards;
}

Content createRewardFilm(const ArenaChange& change, const std::vector<RewardContent>& rewards) {
    constexpr float kWidth = 222;
    constexpr float kFall = 0.1f;
    constexpr float kGap = 10;
    const Point place{162, 256};
    RewardList list(kWidth, {.height = 285, .opacity = 144});
    list.addIcons(rewards);
    list.addText(text::RANKING_REWARD_RECIEVE_POPUP_CONGRATS2,
                 layout::RANKING_REWARD_RECIEVE_CONGRATS2);
    list.addText(text::RANKING_REWARD_RECIEVE_POPUP_CONGRATS1,
                 layout::RANKING_REWARD_RECIEVE_CONGRATS1);
    if (change.ranking >= 1) {
        list.add(createRankPlate(change.ranking));
    }
    const auto stage = lastStage(change);
    if (const int stageNum = lastStageNum(change)) {
        list.addPicture(titleOf(stageNum).getFilename());
    }
    // Tested apart from the title above: a stage row whose number is out of range has no title
    // picture, but its period can still be told.
    if (stage) {
        list.addText(text::RANKING_REWARD_RECIEVE_POPUP_RANKING_NAME2,
                     layout::RANKING_REWARD_RECIEVE_RANKING_NAME2);
        list.addText(periodOf(*stage), layout::RANKING_REWARD_RECIEVE_RANKING_NAME, kGap);
    }
    Node* const card = list.build(TouchPriority::POPUP - 1);
    card->setPosition(place);
    // Move and fade share one duration, so the card arrives just as it becomes fully visible.
    UIAnimation::addEaseMoveFrom(card, {0, 50}, kFall, 0.5f);
    UIAnimation::fadeInAll(card, nullptr, kFall);
    return {.file = layout::REWARD_SSD.getFilename(),
            .extras = {{"", card}},
            .button =
                UtilityForLayout::createRZMenuItemSpriteFromRZLayout(layout::REWARD_CLOSE_BUTTON)};
}

}  // namespace

SeasonResult* SeasonResult::create(const ArenaChange& change, std::function<void()> done) {
    return engine::make<SeasonResult>(change, std::move(done));
}

bool SeasonResult::init(const ArenaChange& change, std::function<void()> done) {
    if (!Layer::init()) {
        return false;
    }
    m_done = std::move(done);
    // The makers run long after init has returned, so they capture change by value; a reference
    // could be dangling by then. The order of the pushes is the order of the films.
    m_films.push_back([change] { return createRankFilm(change); });
    if (change.isNewHighestGrade) {
        m_films.push_back([change] { return createGradeFilm(change); });
    }
    // Rewards are looked up now because an empty list decides whether there is a film at all; the
    // maker then carries the result along instead of searching again.
    if (const auto rewards = findRewards(change); !rewards.empty()) {
        m_films.push_back([change, rewards] { return createRewardFilm(change, rewards); });
    }
    return true;
}

void SeasonResult::onEnter() {
    Layer::onEnter();
    // onEnter can run again when the layer returns to the running scene. The test keeps such a
    // return from skipping ahead to the next film.
    if (m_shown == 0) {
        next();
    }
}

void SeasonResult::next() {
    while (m_shown < m_films.size()) {
        // m_shown is raised before the film is created, so one that fails is passed over and the
        // loop tries the next.
        if (ResultFilm* const film = ResultFilm::create(m_films[m_shown++](), [this] { next(); })) {
            addChild(film);
            return;
        }
    }
    // The callback is moved into a local first: removeFromParent may destroy this layer, so no
    // member is touched after it. Emptying m_done also keeps a further call from reporting twice.
    if (const auto done = std::exchange(m_done, {})) {
        removeFromParent();
        done();
    }
}
