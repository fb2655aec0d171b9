/*
 * Counts up what a quest has earned, from money and experience to event points and the extras of a
 * quest of two players, and keeps the header in step with it. m_user is a working copy of the
 * header's user data: it starts from the state before the quest, is changed by the counting and
 * handed back to the header. The count methods advance by one frame per call and tell when they
 * are through, so the caller decides on their order and the pauses between them. Figures of
 * rewards still held back are subtracted through m_held.
 */
#include "scenes/questresult/ResultPanel.h"

#include <algorithm>

#include "data/tutorial/TutorialProgress.h"
#include "engine/AtlasLabel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/questresult/FinishReply.h"
#include "text/RZLanguage.h"
#include "text/quest_result.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/frame/HeaderMenu.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/questresult.h"
#include "ui/reward/Reward.h"
#include "ui/util/UtilityForLayout.h"

using engine::Color3;
using engine::Node;
using engine::Point;
using namespace rzlayout::questresult;
using namespace rzresource::quest_result;

namespace {

constexpr Color3 kWhite{255, 255, 255};
constexpr Color3 kYellow{255, 255, 0};
// From the mark of increased money down to that of experience.
constexpr float kIncreaseDistance = 27;
constexpr float kRoomForPoints = 10;

RZLabelAtlas* addNumber(Node* parent, const Point& place, const Point& anchor) {
    RZLabelAtlas* label = RZLabelAtlas::create("0", RZLabelAtlas::FONT_TYPE_NUMBER_20);
    label->setAnchorPoint(anchor);
    label->setPosition(place);
    parent->addChild(label);
    return label;
}

// The label may be null, as that of the event points is without an event.
void show(RZLabelAtlas* label, int64_t number) {
    if (label) {
        label->setString(std::to_string(number));
    }
}

// The player is added hidden and stopped, to be started later. It may be null, which those who use
// it have to test.
RZSSPlayer* addPlayer(Node* parent, const char* file, int loop, const Point& place) {
    RZSSPlayer* player = RZSSPlayer::create(file, loop);
    if (player) {
        player->setPosition(place);
        player->setVisible(false);
        player->stop();
        parent->addChild(player);
    }
    return player;
}

// The pictures of this table stand at their points.
engine::Sprite* createPicture(const rzlayout::Layout& layout) {
    engine::Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
    sprite->setPosition(layout.getPoint());
    return sprite;
}

engine::AtlasLabel* createFactor(const std::string& text) {
    return engine::AtlasLabel::create(text, "font_acquisition_result.png", 10, 18, '%');
}

// Adds nothing unless the limit has risen. From 20 to 22 it adds the beginning, 2, the middle, 22
// and the end.
void appendLimit(std::string& text, int before, int after, const std::string& begin,
                 const std::string& middle, const std::string& end) {
    if (after > before) {
        text += begin + std::to_string(after - before) + middle + std::to_string(after) + end;
    }
}

float gaugeRate(const QuestResult::LevelupHistory& level, int64_t experience) {
    // Both bounds belong to the level: from 100 to 199 the size is 100, and 150 fills half of the
    // gauge. With a maximum of -1 and a minimum of 0 the size is 0, which gives an empty gauge
    // instead of a division by zero.
    const int64_t size = level.getMaxExp() - level.getMinExp() + 1;
    return size > 0 ? static_cast<float>(experience - level.getMinExp()) / static_cast<float>(size)
                    : 0;
}

}  // namespace

ResultPanel* ResultPanel::create(const QuestResult::FinishReply& result, HeaderMenu& header) {
    return engine::make<ResultPanel>(result, header);
}

bool ResultPanel::init(const QuestResult::FinishReply& result, HeaderMenu& header) {
    if (!Layer::init()) {
        return false;
    }
    // Reply and header are kept as pointers, so both have to outlive the panel.
    m_result = &result;
    m_header = &header;
    m_user = header.getUserData();
    addChild(m_base = createPicture(INFO_BASE));
    addNumbers();
    addAnimations();
    if (result.scoreEvent.availablePoint != 0) {
        addEventPoints();
    }
    if (result.coopReward) {
        // Comes after addNumbers() because it moves the labels and bars made there.
        arrangeForCoop();
    }
    if (!result.levels.empty()) {
        // The first entry is the state before the quest, and its experience is where the count
        // starts.
        result.levels.front().applyTo(m_user);
    }
    // m_held has to be filled before jewels and money are set, since both subtract it.
    holdUntold();
    m_user.setMagicStone_ResultOnly(getJewelsBefore());
    // The first targets are the base amounts; a higher target given later goes on from what is
    // shown.
    m_money.begin(result.baseAvailableMoney);
    m_experience.begin(result.baseAvailableExp);
    m_points.begin(result.scoreEvent.basePoint);
    showMoney();
    // Entry 1 has the bounds of the level in which the count begins, while entry 0 gives the
    // starting point.
    takeLevel(1);
    countNothingYet();
    scheduleUpdate();
    return true;
}

void ResultPanel::addNumbers() {
    m_moneyLabel = addNumber(this, NUMBER_COIN.getRightPoint(), {1, 0});
    m_experienceLabel = addNumber(this, NUMBER_EXP.getRightPoint(), {1, 0});
    const auto addBar = [this](const rzlayout::Layout& layout) {
        engine::Sprite* bar = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
        // Anchored at the left, so that the gauge grows to the right when showExperience() changes
        // its width.
        bar->setAnchorPoint({0, 0});
        bar->setPosition(layout.getPoint());
        addChild(bar);
        return bar;
    };
    m_gaugeBase = addBar(EXPBAR_BASE);
    m_gauge = addBar(EXPBAR_GAUGE);
    const bool isJapanese = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_JAPANESE;
    m_restLabel = isJapanese ? addNumber(this, NUMBER_RESTEXP.getPoint(), {0, 0})
                             : addNumber(this, NUMBER_RESTEXP.getRightPoint(), {1, 0});
}

void ResultPanel::addAnimations() {
    m_coins = addPlayer(this, "questresult_effect_crell_get_anim.ssd", 1, {160, 240});
    const Point place = MONEY_ANIM_BY_LEADER_SKILL.getPoint();
    const auto addIncrease = [this](const Point& at) {
        return Increase{
            addPlayer(this, "leaderskill_affect_increased_result_anime.ssd", 1, at),
            addPlayer(this, "leaderskill_affect_increased_result_wait_anime.ssd", 0, at)};
    };
    m_moneyIncrease = addIncrease(place);
    m_experienceIncrease = addIncrease({place.x, place.y - kIncreaseDistance});
}

void ResultPanel::addEventPoints() {
    addChild(createPicture(INFO_EVENT_POINT));
    m_pointsLabel = addNumber(this, NUMBER_EVENT_POINT.getRightPoint(), {1, 0});
    setPosition({0, kRoomForPoints});
}

void ResultPanel::holdUntold() {
    m_held = HeldBack::all();
    // Taken off the coins and jewels in the header like everything else that is held back.
    if (m_result->colosseumBonus) {
        const HeldBack::Figures bonus = Reward(*m_result->colosseumBonus).getFigures();
        m_held.coins += bonus.coins;
        m_held.jewels += bonus.jewels;
    }
}

int ResultPanel::getJewelsBefore() const {
    return m_result->getJewelsBefore() - static_cast<int>(m_held.jewels);
}

// ---- money --------------------------------------------------------------------------------------

bool ResultPanel::countMoney(int64_t target) {
    // While nothing is counted yet the coin animation becomes visible; update() then moves it on
    // frame by frame and hides it at its end.
    if (m_coins && m_money.shown() == 0) {
        m_coins->setVisible(true);
    }
    m_money.goOnTo(target);
    // step() is still true in the frame that reaches the target, so the end is told one call
    // later.
    const bool isCounting = m_money.step();
    showMoney();
    return !isCounting;
}

void ResultPanel::showMoney() {
    show(m_moneyLabel, m_money.shown());
    // With 1000 before the quest, 300 counted and 50 held back, the header shows 1250.
    m_user.setCoin_ResultOnly(m_result->getMoneyBefore() + m_money.shown() - m_held.coins);
    m_header->setUserData(m_user);
}

void ResultPanel::highlightMoney(bool isYellow) {
    if (m_moneyLabel) {
        m_moneyLabel->setColor(isYellow ? kYellow : kWhite);
    }
}

void ResultPanel::beginIncrease(bool isMoney) {
    const Increase& increase = isMoney ? m_moneyIncrease : m_experienceIncrease;
    if (increase.flash) {
        increase.flash->setVisible(true);
        increase.flash->play();
    }
}

// To be called each frame after beginIncrease() until it returns true. Once the flash is over, or
// at once if there is none, the mark takes its place.
bool ResultPanel::endIncrease(bool isMoney) {
    const Increase& increase = isMoney ? m_moneyIncrease : m_experienceIncrease;
    if (increase.flash && !increase.flash->isEndOfAnimation()) {
        return false;
    }
    if (increase.flash) {
        increase.flash->setVisible(false);
    }
    if (increase.mark) {
        increase.mark->setVisible(true);
        increase.mark->play();
    }
    return true;
}

void ResultPanel::update(float) {
    if (m_coins && m_coins->isVisible()) {
        m_coins->isEndOfAnimation() ? m_coins->setVisible(false) : void(m_coins->next());
    }
}

// ---- experience ---------------------------------------------------------------------------------

ResultPanel::Experience ResultPanel::countExperience(int64_t target) {
    const auto& levels = m_result->levels;
    m_experience.goOnTo(target);
    // Without a level to count in, or at the highest one, there is nothing to watch.
    if (m_level >= levels.size() || levels[m_level].getMaxExp() == -1) {
        // The counter jumps to its target, which also ends the sound, and the gauge is shown full
        // with nothing left to gain.
        m_experience.finish();
        showExperience(levels.empty() ? target : levels.back().getExp(), 1, 0);
        return Experience::Over;
    }
    // The level is tested before isCounting is used. A target that is reached while more levels
    // are due still gives LevelUp, one level per call, and Over only after them.
    const bool isCounting = m_experience.step();
    const QuestResult::LevelupHistory& level = levels[m_level];
    const int64_t experience = levels.front().getExp() + m_experience.shown();
    // The maximum still belongs to the level. Starting at 150 with a maximum of 199, 49 counted
    // points leave a rest of 1, and 50 leave 0 and lead to the next level.
    const int64_t rest = level.getMaxExp() - experience + 1;
    if (rest <= 0 && m_level + 1 < levels.size()) {
        // The caller can pause here to tell of the new level; the next step() that counts starts
        // the sound again.
        m_experience.stopSound();
        // Shows exactly where the next level begins, although the counter may be further already.
        // The surplus appears with the next call.
        showExperience(level.getMaxExp() + 1, 1, 0);
        takeLevel(m_level + 1);
        return Experience::LevelUp;
    }
    showExperience(experience, gaugeRate(level, experience), std::max<int64_t>(rest, 0));
    return isCounting ? Experience::Counting : Experience::Over;
}

void ResultPanel::showExperience(int64_t experience, float rate, int64_t rest) {
    show(m_experienceLabel, m_experience.shown());
    show(m_restLabel, rest);
    const engine::Size size = EXPBAR_GAUGE.getRect().size();
    // The picture is cut, not scaled: a rate of 0.5 shows its left half.
    m_gauge->setTextureRect({0, 0, size.width * std::clamp(rate, 0.f, 1.f), size.height});
    if (m_user.getNextExperience() != 0) {
        m_user.setCurrentExperience_ResultOnly(experience);
    }
    m_header->setUserData(m_user);
}

void ResultPanel::countNothingYet() {
    const auto& levels = m_result->levels;
    // Without bounds to count in, the labels keep their 0 and the gauge its full width.
    if (levels.size() < 2 || levels[1].getMaxExp() == -1) {
        return;
    }
    const int64_t experience = levels.front().getExp();
    showExperience(experience, gaugeRate(levels[1], experience),
                   std::max<int64_t>(levels[1].getMaxExp() - experience + 1, 0));
}

// What was counted so far stays.
void ResultPanel::takeLevel(size_t level) {
    m_level = level;
    if (level < m_result->levels.size()) {
        // Whatever applyTo() writes, experience, coins and jewels come back from this copy, so the
        // header doesn't run ahead of the count.
        const UserDataObject before = m_user;
        m_result->levels[level].applyTo(m_user);
        m_user.setCurrentExperience_ResultOnly(before.getCurrentExperience());
        m_user.setCoin_ResultOnly(before.getCoin());
        m_user.setMagicStone_ResultOnly(before.getMagicStone());
    }
    m_header->setUserData(m_user);
}

std::string ResultPanel::getLevelUpText() const {
    std::string text;
    // countExperience() has already moved m_level on when it tells of a new level, so the entry
    // before it is the old one.
    if (m_level > 0 && m_level < m_result->levels.size()) {
        const auto& before = m_result->levels[m_level - 1];
        const auto& after = m_result->levels[m_level];
        appendLimit(text, before.getMaxDeckCost(), after.getMaxDeckCost(), COST_LIMIT_1,
                    COST_LIMIT_2, COST_LIMIT_3);
        appendLimit(text, before.getMaxStamina(), after.getMaxStamina(), STAMINA_LIMIT_1,
                    STAMINA_LIMIT_2, STAMINA_LIMIT_3);
    }
    return text + GET_STAMINA_RECOVERY_ITEM.get();
}

// ---- points and jewels --------------------------------------------------------------------------

bool ResultPanel::countEventPoints() {
    // Goes through three stages over many calls: up to the base points, the bonus animation, then
    // on to the available points. With 100 and 150 it halts at 100 and after the bonus goes on by
    // 3 a call.
    const QuestResult::ScoreEvent& event = m_result->scoreEvent;
    if (m_isBonusRunning) {
        return false;
    }
    if (m_points.step()) {
        show(m_pointsLabel, m_points.shown());
        return false;
    }
    if (event.availablePoint > event.basePoint && !m_hasBonusRun) {
        beginEventBonus();
        return false;
    }
    return true;
}

void ResultPanel::beginEventBonus() {
    // Keeps the bonus from starting again once the second count has ended.
    m_hasBonusRun = true;
    const auto addBonus = [this](Node*) {
        m_isBonusRunning = false;
        m_points.goOnTo(m_result->scoreEvent.availablePoint);
        addChild(createPicture(UP_ICON_EVENT_BONUS));
        const std::string factor = formatText("%.2lf", m_result->scoreEvent.coefficient);
        if (engine::AtlasLabel* label = createFactor(factor)) {
            label->setAnchorPoint({0, 0.5f});
            label->setPosition(LABEL_EVENT_BONUS.getPoint());
            addChild(label);
        }
        if (m_pointsLabel) {
            m_pointsLabel->setColor(kYellow);
        }
    };
    RZSSPlayer* player = RZSSPlayer::create(EFFECT_EVENT_BONUS.getFilename(), 1);
    // Without the tag the callback wouldn't come and the count would wait forever, so the bonus is
    // added at once.
    if (!player || player->getFrameNoOfTag("team_ranking_result_point") < 0) {
        addBonus(nullptr);
        return;
    }
    m_isBonusRunning = true;
    player->setPosition(EFFECT_EVENT_BONUS.getPoint());
    player->setCallbackWithTag("team_ranking_result_point", addBonus);
    addChild(player);
}

// ---- after a quest of two players ---------------------------------------------------------------

// Two more numbers, for which the others move up.
void ResultPanel::arrangeForCoop() {
    const QuestResult::CoopReward& reward = *m_result->coopReward;
    m_base->setVisible(false);
    engine::Sprite* base =
        UtilityForLayout::safeCreateForCCSprite("questresult_info_box_fight_together.png");
    base->setPosition({INFO_BASE.getPoint().x, 286});
    // Drawn behind the numbers, which are children already.
    addChild(base, -1);
    const auto moveTo = [](Node* node, float y) {
        if (node) {
            node->setPosition({node->getPosition().x, y});
        }
    };
    moveTo(m_moneyLabel, 332);
    moveTo(m_experienceLabel, 306);
    moveTo(m_gaugeBase, 285);
    moveTo(m_gauge, 290);
    moveTo(m_restLabel, 286);

    engine::Sprite* rest = UtilityForLayout::safeCreateForCCSprite("questresult_uni_exp_rest.png");
    rest->setAnchorPoint({1, 0.5f});
    rest->setPosition({COOP_RESULT_EXP_REST_IMAGE.getPoint().x, 292});
    addChild(rest);
    engine::Sprite* season = UtilityForLayout::safeCreateForCCSprite(
        formatText("item_icon_ooutage_stone_%d.png", reward.seasonCode));
    season->setPosition({42, 264});
    addChild(season);

    const float right = NUMBER_EVENT_POINT.getRightPoint().x;
    const auto addCounter = [this, right](CoopCounter& counter, int target, int luck, float y) {
        // The luck bonus is not a target of the counter; countWithLuck() shows it in a label of
        // its own.
        counter.counter.begin(target);
        counter.luck = luck;
        counter.place = {200, y + 6};
        counter.label = addNumber(this, {right, y}, {1, 0});
    };
    addCounter(m_stones, reward.greatFeastStones, reward.greatFeastStoneLuckBonus, 256);
    addCounter(m_medals, reward.medals, reward.medalLuckBonus, 224);
}

void ResultPanel::showCoopBonus(bool isMoney) {
    if (RZSSPlayer* player =
            RZSSPlayer::create("questresult_fight_together_bonus_result_loop.ssd", 0)) {
        player->setPosition({160, isMoney ? 342.f : 312.f});
        addChild(player);
    }
}

bool ResultPanel::countStones() {
    constexpr float kRaised = 2;
    return countWithLuck(m_stones, kRaised);
}

bool ResultPanel::countMedals() {
    constexpr float kRaised = 4;
    return countWithLuck(m_medals, kRaised);
}

// To be called each frame until it returns true, and not again: with luck, a further call would
// start the animation anew.
bool ResultPanel::countWithLuck(CoopCounter& counter, float raised) {
    if (counter.counter.step()) {
        show(counter.label, counter.counter.shown());
        return false;
    }
    if (counter.luck == 0) {
        return true;
    }
    // The counting doesn't wait for the end of this animation.
    RZSSPlayer* player =
        RZSSPlayer::create("questresult_fight_together_bonus_result_magnification.ssd", 1);
    if (player) {
        player->setPosition({counter.place.x, counter.place.y + raised});
        addChild(player);
    }
    // Luck and place are copied, since the label appears only when the animation has ended.
    playToEnd(player, [this, luck = counter.luck, place = counter.place](Node*) {
        if (engine::AtlasLabel* label = createFactor(formatText("+%d", luck))) {
            label->setAnchorPoint({0.5f, 0.5f});
            label->setPosition(place);
            addChild(label);
        }
    });
    return true;
}

void ResultPanel::showFirstClearJewels() {
    if (m_result->availableJewels > 0) {
        if (TutorialProgress::isInTutorial()) {
            // In the tutorial the step tells how many jewels the player has.
            constexpr int kFirstJewel = 87;
            TutorialProgress::set(kFirstJewel);
        }
        // Set from the starting value instead of being added to what is shown, so a second call
        // gives the same sum. With 100 jewels before the quest, 20 of them held back, and 5
        // gained, the header shows 85.
        m_user.setMagicStone_ResultOnly(getJewelsBefore() + m_result->availableJewels);
        m_header->setUserData(m_user);
        m_header->playMagicStoneAnimation();
    }
}
