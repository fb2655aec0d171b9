#include "scenes/growth/GrowthPanel.h"

#include "data/character/CharacterGrowth.h"
#include "data/character/LevelLimitBreak.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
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
    m_before = before;
    addChild(UtilityForLayout::createSpriteFromRZLayout(EXP_BAR_BACKGROUND));
    m_gauge = UtilityForLayout::createProgressTimerFromRZLayout(GET_EXP_BAR);
    addChild(m_gauge);
    addChild(UtilityForLayout::createSpriteFromRZLayout(
        final->getTotalPlus() > 0 ? STATUS_BASE_WATAAME : STATUS_BASE));
    show(before);
    setGauge(before->getNowExpRateFromNowLevelStart());
    return true;
}

void GrowthPanel::setGauge(float percent) {
    m_gauge->setPercentage(percent);
}

float GrowthPanel::getGauge() const {
    return m_gauge->getPercentage();
}

void GrowthPanel::show(const Character& state) {
    const Character last = std::exchange(m_shown, state);
    if (m_numbers) {
        m_numbers->removeFromParent();
    }
    m_numbers = DetailBoard::create({});
    addChild(m_numbers, 1);
    const auto add = [this](engine::Node* number, const Layout& place, bool jumps) {
        if (number) {
            const engine::Size size = number->getContentSize();
            addChildAt(
                m_numbers, number,
                place.getPointChangeOrigin(kOrigin) + Point{size.width / 2, -size.height / 2});
            if (jumps) {
                constexpr float kScale = 2;
                UIAnimation::buttonPushActionWithScale(number, kScale);
            }
        }
    };
    const auto isNew = [&last](int now, int before) { return last && now > before; };

    const bool isBroken = canApplyLevelLimitBreak(*state) && state->levelLimitBreakStep > 0;
    if (state->level >= state->maxLevel && (!isBroken || isLevelLimitBreakMax(*state))) {
        m_numbers->addPicture(isBroken ? MAX_LEVEL_LIMIT_BREAK_LABEL : MAX_LEVEL_LABEL);
    } else {
        add(createNumber(std::to_string(state->level), state->level > m_before->level), LEVEL,
            last && isNew(state->level, last->level));
    }
    add(createNumber(std::to_string(state->maxLevel), state->maxLevel > m_before->maxLevel),
        MAX_LEVEL, last && isNew(state->maxLevel, last->maxLevel));
    if (state->getTotalPlus() > 0) {
        add(createNumber(formatText(text::TOTAL_PLUS.get(), state->getTotalPlus()),
                         state->getTotalPlus() > m_before->getTotalPlus()),
            TOTAL_PLUS, last && isNew(state->getTotalPlus(), last->getTotalPlus()));
    }
    if (state->abilityId <= 0) {
        m_numbers->addPicture(SKILL_NONE);
    } else if (isAbilityMaxLevel(*state)) {
        const bool isShortest =
            state->limitBreakMaxSkillInterval != 0 &&
            state->limitBreakAbilityTurnPlus >= state->limitBreakMaxSkillInterval;
        m_numbers->addPicture(isShortest ? SKILL_TURN_SHORTEST : SKILL_LEVEL_MAX);
    } else {
        add(createNumber(std::to_string(state->abilityLevel),
                         state->abilityLevel > m_before->abilityLevel),
            SKILL_LEVEL, last && isNew(state->abilityLevel, last->abilityLevel));
    }
    const struct {
        int CharacterDataLite::*value;
        int CharacterDataLite::*plus;
        const Layout& place;
    } rows[] = {
        {&CharacterDataLite::health, &CharacterDataLite::healthPlus, HEALTH},
        {&CharacterDataLite::attackDamage, &CharacterDataLite::attackDamagePlus, ATTACK},
        {&CharacterDataLite::restoration, &CharacterDataLite::restorationPlus, RESTORATION}};
    for (const auto& [value, plus, place] : rows) {
        const CharacterDataLite& now = *state;
        const CharacterDataLite& before = *m_before;
        RZLabelAtlas* number = createNumber(std::to_string(now.*value), now.*value > before.*value);
        RZLabelAtlas* more =
            state->getTotalPlus() > 0
                ? createNumber("+" + std::to_string(now.*plus), now.*plus > before.*plus)
                : nullptr;
        if (!number || (state->getTotalPlus() > 0 && !more)) {
            continue;
        }
        const engine::Size size = number->getContentSize();
        RZNodeAnimator* turns = RZNodeAnimator::createWithSprites(number, more);
        turns->setContentSize(size);
        turns->startAnimation();
        add(turns, place, last && isNew(now.*value, (*last).*value));
    }
}

void GrowthPanel::showSlots(const Character& state, const Character& finalForm) {
    const ShownCharacter shown(state, 0, finalForm);
    const auto addRow = [this](const std::vector<SkillSlot>& slots, const Layout& frame) {
        constexpr float kRight = 15;
        addSkillSlots(*m_numbers, slots, frame.getCenterPoint() + Point{kRight, 0},
                      Explained::TeamSkill);
    };
    addRow(getTeamSkillSlots(shown), TEAMSKILL_ICON_FRAME_FOR_BASE_1);
    addRow(getPotentialSkillSlots(shown), POTENTIAL_ICON_FOR_BASE_1);
    if (state->hasSupportSkill() || (finalForm && finalForm->hasSupportSkill())) {
        addSupportSkill(*state);
    }
}

void GrowthPanel::addSupportSkill(const CharacterDataDetail& state) {
    const auto levelOf = [](const CharacterDataDetail& character) {
        return character.supportSkills.empty() ? 0 : character.supportSkills.front().level;
    };
    m_numbers->addPicture(SUPPORT_SKILL_ICON_BG);
    engine::Sprite* icon =
        m_numbers->addPicture(formatText(SUPPORT_SKILL_ICON.getFilename(), ""),
                              SUPPORT_SKILL_ICON.getCenterPoint());
    const Point place = icon->getPosition();
    const int level = levelOf(state);
    if (level < 1 || !state.isSupportSkillRelease()) {
        icon->setColor({128, 128, 128});
    }
    if (level > 0) {
        addChildAt(m_numbers, createNumber(std::to_string(level), level != levelOf(*m_before)),
                   place - Point{0, 12});
    }
    if (!state.isSupportSkillRelease()) {
        const engine::Size size = icon->getContentSize();
        m_numbers->addPicture("character_detail_icon_lock_ability.png",
                              place + Point{size.width / 2 - 7, size.height / 2 - 7});
    }
}
