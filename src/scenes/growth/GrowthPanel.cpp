/*
 * Draws a character's level, skill, plus total and three figures over a base plate, and draws them
 * anew for each state of a power-up. init keeps the first state in m_before, which decides the
 * colour of a number; show keeps the latest in m_shown, which decides whether a number jumps. show
 * throws the old board of numbers away and builds another, so slots added to the old one go with
 * it, and showSlots has to follow the show whose board it fills. The two gauges hang on the panel
 * itself and outlast the boards.
 */
#include "scenes/growth/GrowthPanel.h"

#include "data/character/CharacterGrowth.h"
#include "data/character/LevelLimitBreak.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "engine/actions/InstantActions.h"
#include "text/RZLanguage.h"
#include "text/reinforce_result.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/SkillSlots.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/reinforce_result.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using namespace rzlayout::reinforce_result;
using engine::Point;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
namespace text = rzresource::reinforce_result;

namespace {

constexpr engine::Color3 kRisen{255, 127, 0};
constexpr engine::Color3 kUsual{255, 255, 255};
// The places are those of the numbers' upper left corners.
constexpr Point kOrigin{-8, -3};

// The colour says only whether the number is above the starting state; whether it jumps is settled
// apart from that, against the state shown last.
RZLabelAtlas* createNumber(const std::string& words, bool isHigher) {
    return RZLabelAtlas::create(words, text::LEVEL.fontType.current(), isHigher ? kRisen : kUsual);
}

}  // namespace

GrowthPanel* GrowthPanel::create(const Character& before, const Character& final) {
    return engine::make<GrowthPanel>(before, final);
}

bool GrowthPanel::init(const Character& before, const Character& final) {
    if (!Node::init()) {
        return false;
    }
    // Has to be set before show below, which compares every number with it.
    m_before = before;
    addChild(UtilityForLayout::createSpriteFromRZLayout(EXP_BAR_BACKGROUND));
    m_gauge = UtilityForLayout::createProgressTimerFromRZLayout(GET_EXP_BAR);
    addChild(m_gauge);
    // Added after m_gauge, so it covers the part of the gauge he had at the start; what sticks out
    // beyond it is the gain. Its percentage isn't changed again.
    m_had = UtilityForLayout::createProgressTimerFromRZLayout(NOW_EXP_BAR);
    m_had->setPercentage(before->getNowExpRateFromNowLevelStart());
    addChild(m_had);
    addChild(UtilityForLayout::createSpriteFromRZLayout(
        final->getTotalPlus() > 0 ? STATUS_BASE_WATAAME : STATUS_BASE));
    show(before);
    setGauge(before->getNowExpRateFromNowLevelStart());
    return true;
}

void GrowthPanel::setGauge(float percent) {
    // A smaller value means that the gauge has begun anew: after 90, a call with 10 hides the old
    // share, which would otherwise cover the new beginning. An equal value leaves it visible.
    if (percent < getGauge()) {
        endGain();
    }
    m_gauge->setPercentage(percent);
}

// Nothing in the panel makes m_had visible again, so this holds for the rest of its life.
void GrowthPanel::endGain() {
    m_had->setVisible(false);
}

float GrowthPanel::getGauge() const {
    return m_gauge->getPercentage();
}

void GrowthPanel::turnToPlus(const std::function<void()>& then) {
    constexpr float kFade = 0.5f;
    // show replaces the whole board, so m_figures is another node after it. That is why the member
    // is read again within the callback and the second fade works on the new figures. No number
    // jumps here, as the state passed is the one already shown.
    UIAnimation::fadeOutAll(m_figures, engine::Call::create([this, then] {
                                show(m_shown, Figures::Plus);
                                UIAnimation::fadeInAll(m_figures, engine::Call::create(then),
                                                       kFade);
                            }),
                            kFade);
}

void GrowthPanel::addNumber(engine::Node* number, const Layout& place, bool jumps,
                            engine::Node* parent) {
    if (!number) {
        return;
    }
    // The layout names the upper left corner, but the node is placed by its middle, with y growing
    // upwards: a number of 40 by 20 moves by 20 and -10. Its content size must be right before
    // this.
    const engine::Size size = number->getContentSize();
    placeNumber(number,
                place.getPointChangeOrigin(kOrigin) + Point{size.width / 2, -size.height / 2},
                jumps, parent ? parent : m_numbers);
}

void GrowthPanel::addNumberInMiddle(engine::Node* number, const Layout& place, bool jumps) {
    if (number) {
        placeNumber(number, place.getPointChangeOrigin(kOrigin), jumps, m_numbers);
    }
}

void GrowthPanel::placeNumber(engine::Node* number, const Point& place, bool jumps,
                              engine::Node* parent) {
    addChildAt(parent, number, place);
    if (jumps) {
        constexpr float kScale = 2;
        UIAnimation::buttonPushActionWithScale(number, kScale);
    }
}

void GrowthPanel::show(Character state, Figures figures) {
    // The first call comes from init, when m_shown is still empty; last is null then, and nothing
    // jumps.
    const Character last = std::exchange(m_shown, state);
    if (m_numbers) {
        // Takes m_figures along as its child; the pointer is stale until addFigures sets it anew.
        m_numbers->removeFromParent();
    }
    m_numbers = DetailBoard::create({});
    addChild(m_numbers, 1);
    // Arguments such as last->level are read before the body runs, so the callers have to test
    // last themselves; the test in here would come too late for that.
    const auto isNew = [&last](int now, int before) { return last && now > before; };

    const bool isBroken = canApplyLevelLimitBreak(*state) && state->levelLimitBreakStep > 0;
    // The picture replaces the number when no further level can come. At 99 of 99 with no limit
    // break step it is the usual label; with a step but more to break, the number 99 stays; with
    // the breaks at their maximum it is the other label.
    if (state->level >= state->maxLevel && (!isBroken || isLevelLimitBreakMax(*state))) {
        m_numbers->addPicture(isBroken ? MAX_LEVEL_LIMIT_BREAK_LABEL : MAX_LEVEL_LABEL);
    } else {
        // Starting from level 10, a second state of 12 is coloured and jumps; shown again at 12 it
        // keeps the colour but stands still.
        addNumber(createNumber(std::to_string(state->level), state->level > m_before->level), LEVEL,
                  last && isNew(state->level, last->level));
    }
    addNumberInMiddle(
        createNumber(std::to_string(state->maxLevel), state->maxLevel > m_before->maxLevel),
        MAX_LEVEL, last && isNew(state->maxLevel, last->maxLevel));
    if (state->getTotalPlus() > 0) {
        addNumberInMiddle(createNumber(formatText(text::TOTAL_PLUS.get(), state->getTotalPlus()),
                                       state->getTotalPlus() > m_before->getTotalPlus()),
                          TOTAL_PLUS, last && isNew(state->getTotalPlus(), last->getTotalPlus()));
    }
    if (state->abilityId <= 0) {
        m_numbers->addPicture(SKILL_NONE);
    } else if (isAbilityMaxLevel(*state)) {
        // Without the test for zero, a maximum of 0 and a plus of 0 would meet 0 >= 0 and count as
        // the shortest turn.
        const bool isShortest =
            state->limitBreakMaxSkillInterval != 0 &&
            state->limitBreakAbilityTurnPlus >= state->limitBreakMaxSkillInterval;
        m_numbers->addPicture(isShortest ? SKILL_TURN_SHORTEST : SKILL_LEVEL_MAX);
    } else {
        addNumber(createNumber(std::to_string(state->abilityLevel),
                               state->abilityLevel > m_before->abilityLevel),
                  SKILL_LEVEL, last && isNew(state->abilityLevel, last->abilityLevel));
    }
    addFigures(figures, last);
}

void GrowthPanel::addFigures(Figures figures, const Character& last) {
    // The three figures have a node of their own so that turnToPlus can fade them without the
    // levels.
    m_figures = Node::create();
    m_numbers->addChild(m_figures);
    const struct {
        int CharacterDataLite::*value;
        int CharacterDataLite::*plus;
        const Layout& place;
    } rows[] = {
        {&CharacterDataLite::health, &CharacterDataLite::healthPlus, HEALTH},
        {&CharacterDataLite::attackDamage, &CharacterDataLite::attackDamagePlus, ATTACK},
        {&CharacterDataLite::restoration, &CharacterDataLite::restorationPlus, RESTORATION}};
    const CharacterDataLite& now = *m_shown;
    const CharacterDataLite& before = *m_before;
    for (const auto& [value, plus, place] : rows) {
        RZLabelAtlas* first = createNumber(std::to_string(now.*value), now.*value > before.*value);
        // Plus makes this label even for +0, Values never does, and the two modes that alternate
        // need a plus total above zero.
        RZLabelAtlas* second =
            figures == Figures::Plus || (figures != Figures::Values && now.getTotalPlus() > 0)
                ? createNumber("+" + std::to_string(now.*plus), now.*plus > before.*plus)
                : nullptr;
        // With a health of 500 and a plus of 20, InTurn keeps 500 first and then +20, PlusFirst
        // swaps them, and Plus swaps them too but drops the 500 below, so that +20 stands alone.
        // Values has no second label and isn't swapped.
        if (figures != Figures::InTurn && second) {
            std::swap(first, second);
        }
        if (!first) {
            continue;
        }
        const engine::Size size = first->getContentSize();
        RZNodeAnimator* turns =
            RZNodeAnimator::createWithSprites(first, figures == Figures::Plus ? nullptr : second);
        // addNumber reckons the place from the content size, so the animator takes that of its
        // first label.
        turns->setContentSize(size);
        turns->startAnimation();
        // The jump follows the value even where the plus is what shows.
        addNumber(turns, place, last && now.*value > (*last).*value, m_figures);
    }
}

void GrowthPanel::showSlots(const Character& state, const Character& finalForm,
                            bool isGreatSuccess) {
    // How high the sign of a great success is, in each language.
    constexpr float kSign[] = {18, 38, 38, 18};
    // The language is the index, so it has to lie between 0 and 3, and another language needs an
    // entry of its own in the table.
    const float raised = isGreatSuccess ? kSign[RZLanguage::getCurrentLanguage()] : 0;
    const ShownCharacter now(state, 0, finalForm);
    const ShownCharacter before(m_before, 0, finalForm);
    const auto addRow = [&](const auto& getSlots, const Layout& frame) {
        constexpr float kApart = 25;
        const std::vector<SkillSlot> old = getSlots(before);
        // A slot is matched by its icon. It is coloured if that icon wasn't there before or has
        // another level now, so a skill going from 2 to 3 glows and one staying at 2 doesn't.
        const auto colorOf = [&old](const SkillSlot& slot) {
            const auto same = std::ranges::find(old, slot.icon, &SkillSlot::icon);
            return same == old.end() || same->level != slot.level ? kRisen : kUsual;
        };
        addSkillSlots(*m_numbers, getSlots(now), frame.getCenterPoint() + Point{kApart, raised},
                      Explained::TeamSkill, colorOf, kApart);
    };
    addRow(getTeamSkillSlots, TEAMSKILL_ICON_FRAME_FOR_BASE_1);
    addRow(getPotentialSkillSlots, POTENTIAL_ICON_FOR_BASE_1);
    // The icon also appears for a skill that only the final form has; finalForm may be null.
    if (state->hasSupportSkill() || (finalForm && finalForm->hasSupportSkill())) {
        addSupportSkill(*state);
    }
}

void GrowthPanel::addSupportSkill(const CharacterDataDetail& state) {
    // Only the first support skill counts, and having none is level 0, which gets a grey icon and
    // no number.
    const auto levelOf = [](const CharacterDataDetail& character) {
        return character.supportSkills.empty() ? 0 : character.supportSkills.front().level;
    };
    m_numbers->addPicture(SUPPORT_SKILL_ICON_BG.getFilename(), SUPPORT_SKILL_ICON_BG.getPoint(),
                          {0.5f, 0});
    engine::Sprite* icon = m_numbers->addPicture(formatText(SUPPORT_SKILL_ICON.getFilename(), ""),
                                                 SUPPORT_SKILL_ICON.getPoint());
    const Point place = icon->getPosition();
    const int level = levelOf(state);
    if (level < 1 || !state.isSupportSkillRelease()) {
        icon->setColor({128, 128, 128});
    }
    if (level > 0) {
        // Coloured for any difference from the start, not just for a rise.
        RZLabelAtlas* const number = RZLabelAtlas::create(
            std::to_string(level), SLOT_LEVEL_FONT, level != levelOf(*m_before) ? kRisen : kUsual);
        addChildAt(m_numbers, number, place - Point{0, 12});
    }
    if (!state.isSupportSkillRelease()) {
        const engine::Size size = icon->getContentSize();
        // Set in from the icon's upper right corner by 7 on both sides: for an icon of 40 by 40
        // that is 13 right of and 13 above its middle.
        m_numbers->addPicture("character_detail_icon_lock_ability.png",
                              place + Point{size.width / 2 - 7, size.height / 2 - 7});
    }
}
