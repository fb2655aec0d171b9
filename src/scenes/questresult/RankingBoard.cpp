/*
 * Shows how a play has changed the player's place in one ranking, as a board that is revealed step
 * by step. init looks up ranks and tiers before and after the play and builds the nodes hidden,
 * with the old scores on them. createSteps then returns the steps that show the nodes, count the
 * scores up and replace beaten records. It relies on what init stored, and its steps hold plain
 * pointers to the board and its children, so the board must outlive them. Rankings by highest
 * score and by total share the code but differ in layouts and in a few extra labels.
 */
#include "scenes/questresult/RankingBoard.h"

#include <algorithm>
#include <limits>

#include "db/models/user/UserFellowRankModel.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/ranking_result.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/TapTalk.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/highscore_ranking_result.h"
#include "ui/layout/total_ranking_result.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using rzlayout::Layout;
// Both kinds of rankings have the same board, but for the places of the scores.
using namespace rzlayout::highscore_ranking_result;
namespace total = rzlayout::total_ranking_result;

namespace {

constexpr int kScoreCategoryHighest = 1;
constexpr int kSmallFont = RZLabelAtlas::FONT_TYPE_NUMBER_16;
constexpr float kFadeTime = 1;
constexpr float kBounceTime = 0.3f;
constexpr float kBounceScale = 1.2f;

std::string scoreText(int64_t score) {
    // Only the text is capped, at 2147483647: a score of 3000000000 shows as that, while
    // comparisons still use the full value.
    return std::to_string(std::min<int64_t>(score, std::numeric_limits<int32_t>::max()));
}

std::string withUnit(const std::string& text, const std::string& unit) {
    // The unit is appended in Japanese only; other languages show the bare number.
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    return isJapanese ? text + unit : text;
}

std::string rankText(int rank) {
    // Ranks below 1 stand for no rank, such as the -1 that init stores for a first play, and
    // become "--".
    return withUnit(rank >= 1 ? std::to_string(rank) : "--", rzresource::ranking_result::RANK_UNIT);
}

RZLabelAtlas* addNumber(Node* parent, int64_t score, int font, const Layout& place,
                        FontCodes::FONT_ALIGNMENT alignment) {
    RZLabelAtlas* label = RZLabelAtlas::createWithLayout(scoreText(score), font, place);
    label->setAlignment(place.getRect(), alignment);
    parent->addChild(label);
    return label;
}

void addText(Node* parent, const std::string& text, const Layout& font, const Layout& place,
             FontCodes::FONT_ALIGNMENT alignment = FontCodes::FONT_ALIGNMENT_CENTER) {
    RZLabelTTF* label = RZLabelTTF::createNormalFont(text, font.getFontPattern());
    label->setAdjust(place.getRect(), alignment);
    parent->addChild(label);
}

RZSSPlayer* play(Node* parent, const Layout& place, int loop) {
    RZSSPlayer* player = UtilityForLayout::createSSPlayerFromRZLayout(place);
    player->setLoop(loop);
    player->play();
    parent->addChild(player);
    return player;
}

StepQueue::Step fadeIn(Node* node, float time, bool isSounding = true) {
    // The node was built hidden, so it has to be made visible before the fade can be seen.
    const auto begin = [=] {
        if (isSounding) {
            SoundManager::playSE("se_quest_combo_success.ogg");
        }
        node->setVisible(true);
        UIAnimation::fadeInAll(node, nullptr, time);
    };
    // Over once the node itself has no running action. A tap is ignored, so it can't cut the fade
    // short.
    return {begin, [node](bool) { return node->getRunningActionCount() == 0; }};
}

void bounce(
    Node* node, const std::function<void()>& then = [] {}) {
    // Two swings to 1.2 and back, each quarter taking 0.3 / 4 = 0.075 seconds. The callback runs
    // after the last one, when the scale is 1 again.
    constexpr float kQuarter = kBounceTime / 4;
    node->runAction(engine::Sequence::create(
        {engine::ScaleTo::create(kQuarter, kBounceScale), engine::ScaleTo::create(kQuarter, 1),
         engine::ScaleTo::create(kQuarter, kBounceScale), engine::ScaleTo::create(kQuarter, 1),
         engine::Call::create(then)}));
}

// Empty when no tier has the rank's id; callers treat that as no tier reached.
std::optional<MstFellowRankScoreModel> tierOf(const FellowRank& rank) {
    return MstFellowRankScoreModel::queryById(rank.lastFellowRankScoreId);
}

}  // namespace

// Holds references, not copies, so the layouts named here must live as long as the static tables
// below.
struct RankingBoard::Places {
    const Layout& title;
    const Layout& bestBoard;
    const Layout& latestBoard;
    const Layout& latest;
    FontCodes::FONT_ALIGNMENT latestAlignment;
    const Layout& latestEffect;
    const Layout& stamp;
};

// Any category other than the highest score gets the places for totals, the same split that
// isTotal makes.
const RankingBoard::Places& RankingBoard::placesOf(const MstFellowRankModel& ranking) {
    static const Places highest{TITLE_BACKGROUND,
                                BEST_SCORE_BACKGROUND,
                                LATEST_SCORE_BOARD,
                                LATEST_SCORE,
                                FontCodes::FONT_ALIGNMENT_LEFT,
                                LATEST_SCORE_FIX_EFFECT,
                                STAMP};
    static const Places sum{total::TITLE_BACKGROUND,
                            total::BEST_SCORE_BACKGROUND,
                            total::LATEST_SCORE_BOARD,
                            total::LATEST_SCORE,
                            FontCodes::FONT_ALIGNMENT_RIGHT,
                            total::LATEST_SCORE_FIX_EFFECT,
                            total::STAMP};
    return ranking.scoreCategory == kScoreCategoryHighest ? highest : sum;
}

const Layout& RankingBoard::titlePlaceOf(const MstFellowRankModel& ranking) {
    return placesOf(ranking).title;
}

RankingBoard* RankingBoard::create(const Content& content) {
    return engine::make<RankingBoard>(content);
}

bool RankingBoard::init(const Content& content) {
    if (!Layer::init()) {
        return false;
    }
    // Stored before anything is built, because isTotal and the functions that add nodes read it.
    m_content = content;
    m_tierBefore = tierOf(content.state.before);
    m_tierAfter = tierOf(content.state.after);
    const int64_t rankingId = content.ranking.serverId;
    // An id of -1 marks a player without an earlier entry. There is no score to look up then, so
    // the rank becomes -1 too, which is later shown as "--".
    m_rankBefore = content.state.before.id == -1 ? -1
                                                 : UserFellowRankModel::getSelfRankByScore(
                                                       rankingId, content.state.before.score);
    m_rankAfter = UserFellowRankModel::getSelfRankByScore(rankingId, content.state.after.score);
    addBestScores();

    addChild(m_board = Node::create());
    m_board->setVisible(false);
    m_board->addChild(UtilityForLayout::createSpriteFromRZLayout(RANKING_BACKGROUND));
    const Places& places = placesOf(content.ranking);
    m_board->addChild(UtilityForLayout::createSpriteFromRZLayout(places.latestBoard));
    // Starts at 0, since the counting step runs from 0 up to the score of this play.
    m_latest = addNumber(m_board, 0, RZLabelAtlas::FONT_TYPE_NUMBER_20, places.latest,
                         places.latestAlignment);
    if (isTotal()) {
        m_board->addChild(UtilityForLayout::createSpriteFromRZLayout(total::TOTAL_SCORE_BOARD));
        // Begins with the total before this play; a negative value from an earlier entry that
        // doesn't exist shows as 0. createSteps starts its count from the same number, so the
        // label doesn't jump.
        m_total = addNumber(m_board, std::max<int64_t>(content.state.before.score, 0),
                            RZLabelAtlas::FONT_TYPE_NUMBER_20, total::TOTAL_SCORE,
                            FontCodes::FONT_ALIGNMENT_LEFT);
    }
    addRanks();
    addBounty();
    return true;
}

bool RankingBoard::isTotal() const {
    return m_content.ranking.scoreCategory != kScoreCategoryHighest;
}

bool RankingBoard::isBetter(int64_t score, std::optional<int64_t> before) const {
    // With ascSort a lower score wins: 90 beats 100. An equal score is no improvement, and without
    // an earlier score any score is one.
    return !before || (m_content.ranking.ascSort ? score < *before : score > *before);
}

std::optional<int64_t> RankingBoard::bestBefore() const {
    const FellowRank& before = m_content.state.before;
    // In a total ranking the entry's score is the sum, so the best single play is taken from
    // totalHighScore instead.
    return before.id == -1 ? std::nullopt
                           : std::optional(isTotal() ? before.totalHighScore : before.score);
}

std::optional<int64_t> RankingBoard::todaysBestBefore() const {
    const FellowRank& before = m_content.state.before;
    // Today's best counts only if the earlier entry has the same date as the new one. After a
    // change of day it is empty, so the first play of the day always sets it.
    const bool hasPlayed =
        before.id != -1 && before.latestHighScoreDate == m_content.state.after.latestHighScoreDate;
    return hasPlayed ? std::optional(before.latestHighScore) : std::nullopt;
}

// ---- the boards ---------------------------------------------------------------------------------

void RankingBoard::addBestScores() {
    addChild(m_bestBoard = Node::create());
    m_bestBoard->setVisible(false);
    m_bestBoard->addChild(
        UtilityForLayout::createSpriteFromRZLayout(placesOf(m_content.ranking).bestBoard));
    // Shows the record from before the play, or 0 if there is none; renew replaces it later if it
    // was beaten.
    m_best = addNumber(m_bestBoard, bestBefore().value_or(0), kSmallFont, TOTAL_BEST_SCORE,
                       FontCodes::FONT_ALIGNMENT_RIGHT);
    if (isTotal()) {
        m_todaysBest = addNumber(m_bestBoard, todaysBestBefore().value_or(0), kSmallFont,
                                 total::TODAY_BEST_SCORE, FontCodes::FONT_ALIGNMENT_RIGHT);
    }
}

void RankingBoard::addRanks() {
    m_board->addChild(m_ranks = Node::create());
    m_ranks->setVisible(false);
    for (const Layout* picture : {&RANKING_AND_BOUNTY_LABEL, &RANK_ARROW, &BOADER_ROPE}) {
        m_ranks->addChild(UtilityForLayout::createSpriteFromRZLayout(*picture));
    }
    addText(m_ranks, rankText(m_rankBefore), RESULT_RANK_BOUNTY_FONT, RANK_BEFORE);
    addText(m_ranks, rankText(m_rankAfter), RESULT_RANK_BOUNTY_FONT, RANK_AFTER);
    // Bounties are texts and are compared as texts below. Having no tier counts as "0", so
    // reaching a first tier with another bounty also plays the animation.
    const std::string before = m_tierBefore ? m_tierBefore->totalBounty.value() : "0";
    const std::string after = m_tierAfter ? m_tierAfter->totalBounty.value() : "0";
    addText(m_ranks, withUnit(after, rzresource::ranking_result::BOUNTY_UNIT),
            RESULT_RANK_BOUNTY_FONT, BOUNTY);
    if (before != after) {
        play(m_ranks, BOUNTY_UP_ANIM, 0);
    }
}

void RankingBoard::addBounty() {
    m_board->addChild(m_bounty = Node::create());
    m_bounty->setVisible(false);
    m_bounty->addChild(UtilityForLayout::createSpriteFromRZLayout(TOTAL_BOUNTY_LABEL));
    // Without a total bounty the label stays, but no amount is put beside it.
    if (!m_content.totalBounty.empty()) {
        addText(m_bounty, withUnit(m_content.totalBounty, rzresource::ranking_result::BOUNTY_UNIT),
                RESULT_RANK_TOTAL_BOUNTY_FONT, TOTAL_BOUNTY, FontCodes::FONT_ALIGNMENT_LEFT);
    }
}

// ---- the steps ----------------------------------------------------------------------------------

std::vector<StepQueue::Step> RankingBoard::createSteps() {
    const auto& [before, after, score, isExpired] = m_content.state;
    // The value to hold against bestBefore: this play's score in a total ranking, because
    // after.score is the sum there.
    const int64_t best = isTotal() ? score : after.score;
    const auto slideIn = [this] {
        m_board->setVisible(true);
        UIAnimation::slidIn(m_board);
    };
    // The old records appear first, then the board slides in, and only then does the new score
    // count up, so the player can compare them.
    std::vector<Step> steps{fadeIn(m_bestBoard, isTotal() ? kFadeTime : 0.25f, false),
                            {slideIn, [this](bool) { return !m_board->getRunningActionCount(); }},
                            count(m_latest, 0, score, placesOf(m_content.ranking).latestEffect)};
    const bool isBest = isBetter(best, bestBefore());
    const bool isTodaysBest = isTotal() && isBetter(score, todaysBestBefore());
    // One celebration covers both records. In a total ranking with a best of 500 and 300 for
    // today, a play of 400 celebrates once and renews only today's best.
    if (isBest || isTodaysBest) {
        steps.push_back(celebrate());
    }
    if (isBest) {
        steps.push_back(renew(m_best, best, TOTAL_BEST_SCORE_UP_ANIM));
    }
    if (isTodaysBest) {
        steps.push_back(renew(m_todaysBest, score, total::TODAY_BEST_SCORE_UP_ANIM));
    }
    const bool isFirst = before.id == -1;
    // The sum counts up only if it improved. A first entry has nothing to compare with, so it
    // always does.
    if (isTotal() && isBetter(after.score, isFirst ? std::nullopt : std::optional(before.score))) {
        steps.push_back(count(m_total, std::max<int64_t>(before.score, 0), after.score,
                              total::TOTAL_SCORE_FIX_EFFECT));
    }
    steps.push_back(pressStamp());
    steps.push_back(fadeIn(m_ranks, kFadeTime));
    steps.push_back(fadeIn(m_bounty, kFadeTime));
    // Has nothing to begin and ends only on a tap, which leaves the finished board on screen until
    // the player has read it.
    steps.push_back({.isOver = [](bool isTapped) { return isTapped; }});
    steps.push_back(talk());
    return steps;
}

StepQueue::Step RankingBoard::count(RZLabelAtlas* label, int64_t from, int64_t to,
                                    const Layout& effect) {
    // A label that doesn't exist gives an empty step, so the caller needs no check.
    if (!label) {
        return {};
    }
    // Shared, because begin and isOver are separate functions that need the same counter after
    // this method has returned.
    const auto counter = std::make_shared<ResultCounter>();
    // The effect is captured by reference, so it must be a layout that outlives the step, as those
    // in the layout namespaces do.
    const auto begin = [=, this, &effect] {
        // The counter covers only the difference: from 1000 to 1250 it runs over 250, and the
        // label shows 1000 plus what it has reached.
        counter->begin(to - from);
        label->setColor({255, 255, 0});
        if (to != from) {
            play(m_board, effect, 1);
        }
    };
    const auto isOver = [=](bool) {
        if (counter->step()) {
            label->setString(scoreText(from + counter->shown()));
            return false;
        }
        // The number stays yellow through the bounce and turns white at its end. The step is over
        // already, so the next one need not wait for the bounce.
        bounce(label, [label] { label->setColor({255, 255, 255}); });
        return true;
    };
    return {begin, isOver};
}

StepQueue::Step RankingBoard::renew(RZLabelAtlas* label, int64_t score, const Layout& effect) {
    // The new score is set at once, without counting. The effect belongs to the board of best
    // scores and plays even if there is no label.
    return {.begin = [=, this, &effect] {
        if (label) {
            label->setString(scoreText(score));
            bounce(label);
        }
        play(m_bestBoard, effect, 1);
    }};
}

StepQueue::Step RankingBoard::celebrate() {
    // The player is created only when the step begins, so both functions share a holder that is
    // empty until then.
    const auto fanfare = std::make_shared<engine::Ref<RZSSPlayer>>();
    return {[=, this] { *fanfare = play(m_board, RECORD_UPDATE_ANIM, 0); },
            [=](bool isTapped) {
                // The fanfare has no end of its own here: it plays until a tap, which removes it
                // and ends the step together.
                if (isTapped) {
                    (*fanfare)->removeFromParent();
                }
                return isTapped;
            }};
}

// A score that was reached before has its stamp already.
StepQueue::Step RankingBoard::pressStamp() {
    // No tier reached means no stamp, and the empty step keeps the list of steps in the same
    // order.
    if (!m_tierAfter) {
        return {};
    }
    // A stamp counts as new if there was no tier before or a different one. Only then is it played
    // from its start; otherwise it just fades in.
    const bool isNew = !m_tierBefore || m_tierBefore->serverId != m_tierAfter->serverId;
    const auto stamp = std::make_shared<engine::Ref<RZSSPlayer>>();
    const auto begin = [=, this] {
        *stamp = RZSSPlayer::create(m_tierAfter->effectFileName, 1);
        if (RZSSPlayer* const player = stamp->get()) {
            player->setPosition(placesOf(m_content.ranking).stamp.getCenterPoint());
            m_board->addChild(player);
            if (!isNew) {
                player->tail();
                player->runFadeIn(kFadeTime);
            }
        }
    };
    // Without a player, as when creating it gave none, the step is over at once instead of waiting
    // forever.
    return {begin, [=](bool) { return !*stamp || (*stamp)->isEndOfAnimation(); }};
}

std::string RankingBoard::talkFile() const {
    // The order matters, as the first match wins: a first play that lands on rank 1 gets the first
    // talk.
    if (m_content.state.before.id == -1) {
        return "result_mirelle_talk_01_anim.ssd";
    }
    // Requiring an earlier rank of 2 or more leaves out players who were first already and those
    // with -1 for no rank.
    if (m_rankAfter == 1 && m_rankBefore >= 2) {
        return "result_mirelle_talk_02_anim.ssd";
    }
    // Only the change from a tier without the effect to one with it counts; staying among tiers
    // that have it brings no talk.
    const bool isGreat = m_tierBefore && m_tierAfter && m_tierBefore->highScoreEffect == 0 &&
                         m_tierAfter->highScoreEffect != 0;
    return isGreat ? "result_mirelle_talk_03_anim.ssd" : "";
}

StepQueue::Step RankingBoard::talk() {
    const std::string file = talkFile();
    // Most outcomes that match no case above end here, and the steps finish without a talk.
    if (file.empty()) {
        return {};
    }
    // Shared with the talk's callback, which sets it after this method has returned; the step
    // waits for that and not for the tap it is told of.
    const auto isOver = std::make_shared<bool>(false);
    return {[=, this] {
                addChild(TapTalk::create(file, [isOver] { *isOver = true; },
                                         {.place = UtilityForKorvel::getGameWindowCenter()}));
            },
            [=](bool) { return *isOver; }};
}
