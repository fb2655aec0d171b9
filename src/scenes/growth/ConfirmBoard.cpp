/*
 * Builds the board in one pass: init takes the base and his final form from the context, then adds
 * picture, name, slots, level, special skill, experience, figures and arena skills. The add
 * methods share m_base, so it has to be set before the first of them runs. The kind of power-up
 * picks one of two arrangements. For arena skills the panel has another background, the experience
 * is a bar without numbers, the figures are left out and three arena skills are shown; otherwise
 * two arena skills stand beside the full figures.
 */
#include "scenes/growth/ConfirmBoard.h"

#include "data/character/CharacterGrowth.h"
#include "data/character/LevelLimitBreak.h"
#include "data/growth/ArenaPointDivision.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "text/reinforce_confirm.h"
#include "ui/animation/UIAnimation.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/SkillSlots.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/reinforce_confirm_scene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZNodeAnimator.h"

using namespace rzlayout::reinforce_confirm_scene;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForKorvel::addChildAt;
namespace text = rzresource::reinforce_confirm;

namespace {

// Where the panel for arena skills begins, for places that count from there.
Point onPanel(const Point& place) {
    // BACKGROUND is the usual panel, but its point is the origin here even though the arena
    // arrangement draws another picture at a fixed place. Moving BACKGROUND in the layout
    // therefore also moves the arena experience bar and the figures for what a skill still needs.
    return BACKGROUND.getPoint() + place;
}

}  // namespace

// The places in the row of an arena skill.
struct ConfirmBoard::SkillPlaces {
    // These are references, so the layouts must outlive the struct; the instances in
    // addArenaSkills are static and refer to layout constants.
    const Layout& level;
    const Layout& ground;
    const Layout& bar;
    const Layout& full;
    // How much the skill still needs; the usual panel doesn't tell it.
    const Layout* caption = nullptr;
    // Read whenever caption is set, without a check of its own, so the two must be given together.
    const Layout* needed = nullptr;
};

ConfirmBoard* ConfirmBoard::create(const ReinforceContext& context, Asked asked) {
    return engine::make<ConfirmBoard>(context, std::move(asked));
}

bool ConfirmBoard::init(const ReinforceContext& context, Asked asked) {
    // The callbacks or texts in asked are moved on to the parent, so nothing further down may read
    // asked.
    if (!DetailBoard::init(std::move(asked))) {
        return false;
    }
    // The selection must hold a base by now, because everything below dereferences m_base.
    m_base = context.selection.getBaseCharacter();
    m_finalForm = context.selection.getFinalForm();
    addPicture(BASE_BG);
    addFigure();
    addPicture(BASE_FLAME);
    // A base without a sub name gets a layout of its own for the single line.
    if (m_base->subName.empty()) {
        addText(m_base->name, BASE_SINGLE_NAME);
    } else {
        addText(m_base->name, BASE_NAME);
        addText(m_base->subName, BASE_SUB_NAME);
    }
    addSlots();
    const bool isForArena = context.kind == REINFORCE_ARENA_SKILL;
    // The panel is kept because the growth info is placed from its corner, which differs between
    // the two backgrounds.
    const Sprite* const panel =
        isForArena ? addPicture("reinforce_confirm_status_background_gp.png", {83, 335})
                   : addPicture(BACKGROUND);
    // Without growth info there is no area to tap either.
    if (engine::Node* const more = UtilityForCharacter::createGrowthInfo(*m_base)) {
        constexpr Point kOnPanel{126, 107};
        const Point place = panel->getBoundingBox().origin() + kOnPanel;
        const engine::Size size = UtilityForCharacter::GROWTH_INFO_SIZE;
        addChildAt(this, more, place);
        // The place is the middle of the info, while the area to tap starts at a corner, so half
        // of the size is taken off each way.
        addTap({place.x - size.width / 2, place.y - size.height / 2, size.width, size.height},
               {Explained::LevelLimitBreakAndLuck});
    }
    addLevel();
    addSpecialSkill();
    isForArena ? addExperienceForArena() : addExperience();
    if (Sprite* attribute = UtilityForCharacter::createCharacterAttributeIcon(m_base->attribute)) {
        addChildAt(this, attribute, ATTRIBUTE_ICON.getCenterPoint());
    }
    // The arena arrangement has no rows for health, attack, restoration and combo.
    if (!isForArena) {
        addFigures();
    }
    addArenaSkills(isForArena);
    return true;
}

void ConfirmBoard::addFigure() {
    Sprite* figure = UtilityForCharacter::createCroppingCharacterEntireSprite(m_base->characterId);
    addChildAt(this, figure, BASE_CHARACTER.getCenterPoint());
    constexpr float kSeconds = 0.5f;
    UIAnimation::sliding(figure, kSeconds);
}

// The level is written as numbers unless the base is at maxLevel with no limit break under way.
// With level and maxLevel both 99, step 0 gives the usual picture for the maximum; a step above 0
// that isn't the last gives "99/99"; the last step gives the limit break picture.
void ConfirmBoard::addLevel() {
    const CharacterDataDetail& base = *m_base;
    if (base.level >= base.maxLevel &&
        (!canApplyLevelLimitBreak(base) || base.levelLimitBreakStep <= 0 ||
         isLevelLimitBreakMax(base))) {
        // With a step above 0 this is reached only when the limit break is at its maximum, so the
        // step is enough to choose the picture.
        addPicture(canApplyLevelLimitBreak(base) && base.levelLimitBreakStep > 0
                       ? CHARACTER_LEVEL_MAX_LEVEL_LIMIT_BREAK
                       : CHARACTER_LEVEL_MAX);
    } else {
        addNumber(std::to_string(base.level) + "/" + std::to_string(base.maxLevel),
                  text::LEVEL.fontType.current(), CHARACTER_LEVEL.getPoint());
    }
    // A sum of 0 shows neither box nor number.
    if (base.getTotalPlus() > 0) {
        addPicture(TOTAL_PLUS_BOX.getFilename(), TOTAL_PLUS_BOX.getPoint());
        auto* sum =
            RZLabelAtlas::create(formatText(text::TOTAL_PLUS.get(), base.getTotalPlus()),
                                 text::TOTAL_PLUS.fontType.current(),
                                 RZLabelTTF::getColorFromPattern(RZLabelTTF::FONT_COLOR_YELLOW));
        addChildAt(this, sum, TOTAL_PLUS.getPoint());
    }
}

// An abilityId of 0 or less means that there is no skill; a skill below its maximum shows its
// level as a number, and one at the maximum shows a picture.
void ConfirmBoard::addSpecialSkill() {
    const CharacterDataDetail& base = *m_base;
    if (base.abilityId <= 0) {
        addPicture(SKILL_NONE);
    } else if (!isAbilityMaxLevel(base)) {
        addNumber(text::SKILL_LEVEL, base.abilityLevel, SKILL_LEVEL);
    } else {
        // An interval of 0 has to be ruled out first, since a plus of 0 would already reach it.
        // With an interval of 3, a plus of 3 gives the picture for the shortest turn and a plus of
        // 2 the one for the maximum level.
        const bool isShortest = base.limitBreakMaxSkillInterval != 0 &&
                                base.limitBreakAbilityTurnPlus >= base.limitBreakMaxSkillInterval;
        addPicture(isShortest ? SKILL_TURN_SHORTEST : SKILL_LEVEL_MAX);
    }
}

// The ground goes in before the bar that lies on it. The layout has already placed the bar, so
// raise is added to its position and not set in its stead; percent runs from 0 to 100.
void ConfirmBoard::addGauge(const Layout& ground, const Layout& bar, float percent,
                            const Point& raise) {
    addPicture(ground.getFilename(), ground.getCenterPoint() + raise);
    engine::ProgressTimer* gauge = UtilityForLayout::createProgressTimerFromRZLayout(bar);
    gauge->setPosition(gauge->getPosition() + raise);
    gauge->setPercentage(percent);
    addChild(gauge);
}

// Only the bar of the experience, above the three skills.
void ConfirmBoard::addExperienceForArena() {
    // This raises the ground alone. The bar has its own numbers further down, so a change here
    // needs a matching one there.
    constexpr Point kRaise{0, 25};
    const bool isFull = m_base->level >= m_base->maxLevel;
    const Layout& ground = isFull ? EXP_GAUGE_MAX_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE
                                  : EXP_GAUGE_BG_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE;
    addPicture(ground.getFilename(), ground.getCenterPoint() + kRaise);
    // At the maximum level the ground is already the picture of a full bar, and nothing goes on
    // top.
    if (!isFull) {
        auto* gauge = UtilityForLayout::createProgressTimerFromRZLayout(
            EXP_GAUGE_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE);
        gauge->setPercentage(m_base->getNowExpRateFromNowLevelStart());
        addChildAt(this, gauge, onPanel({61.5f, 74}), {0, 0});
    }
}

void ConfirmBoard::addExperience() {
    const CharacterDataDetail& base = *m_base;
    addText(text::NOW_EXP_LABEL, NOW_EXP_LABEL);
    addText(formatText(text::NOW_EXP.get(), base.currentExperience, base.limitExp), NOW_EXP);
    // At the maximum there is no next level to count towards, so the full picture replaces both
    // the gauge and the caption with its number.
    if (base.level >= base.maxLevel) {
        addPicture(EXP_GAUGE_MAX);
        return;
    }
    addGauge(EXP_GAUGE_BG, EXP_GAUGE, base.getNowExpRateFromNowLevelStart());
    const Sprite* const caption = addPicture(NEXT_LEVEL_LABEL);
    // The width of the caption is the offset, so that the number follows it however wide the
    // picture is.
    addNumber(text::NEXT_LEVEL, base.getNextExpFromNow(), NEXT_LEVEL_LABEL,
              {caption->getContentSize().width, 0});
}

void ConfirmBoard::addFigures() {
    const CharacterDataDetail& base = *m_base;
    // A further figure with a plus needs only a row here, as the loop treats the rows alike.
    const struct {
        int value;
        int plus;
        const Layout& place;
        const Layout& plusPlace;
    } rows[] = {{base.health, base.healthPlus, HEALTH, HEALTH_PLUS},
                {base.attackDamage, base.attackDamagePlus, ATTACK, ATTACK_PLUS},
                {base.restoration, base.restorationPlus, RESTORATION, RESTORATION_PLUS}};
    for (const auto& row : rows) {
        RZNodeAnimator* number = UtilityForCharacter::generateLabelForPlusOnAtlas(
            row.value, row.plus, row.place, row.plusPlace);
        number->setPosition(row.place.getPoint());
        addChild(number);
        number->startAnimation();
    }
    // The combo has no plus, so it stays out of the table and is a plain number.
    addNumber(formatText(text::COMBO.get(), base.comboNum), text::COMBO.fontType.current(),
              COMBO.getPoint(), {0, 0});
}

void ConfirmBoard::addArenaSkills(bool isForArena) {
    static const SkillPlaces active{PIRATES_ACTIVE_SKILL, PIRATES_ACTIVE_SKILL_EXP_GAUGE_BG,
                                    PIRATES_ACTIVE_SKILL_EXP_GAUGE,
                                    PIRATES_ACTIVE_SKILL_EXP_GAUGE_MAX};
    static const SkillPlaces passive{PIRATES_PASSIVE_SKILL, PIRATES_PASSIVE_SKILL_EXP_GAUGE_BG,
                                     PIRATES_PASSIVE_SKILL_EXP_GAUGE,
                                     PIRATES_PASSIVE_SKILL_EXP_GAUGE_MAX};
    static const SkillPlaces upper{
        PIRATES_ACTIVE_SKILL_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        PIRATES_ACTIVE_SKILL_EXP_GAUGE_BG_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        PIRATES_ACTIVE_SKILL_EXP_GAUGE_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        PIRATES_ACTIVE_SKILL_EXP_GAUGE_MAX_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        &PIRATES_ACTIVE_SKILL_NEXT_EXP_STR_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        &PIRATES_ACTIVE_SKILL_NEXT_EXP_NUM_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE};
    static const SkillPlaces lower{
        PIRATES_PASSIVE_SKILL_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        PIRATES_PASSIVE_SKILL_EXP_GAUGE_BG_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        PIRATES_PASSIVE_SKILL_EXP_GAUGE_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        PIRATES_PASSIVE_SKILL_EXP_GAUGE_MAX_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        &PIRATES_PASSIVE_SKILL_NEXT_EXP_STR_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE,
        &PIRATES_PASSIVE_SKILL_NEXT_EXP_NUM_FOR_ZUROVEZ_ERARO_SKILL_REINFORCE};
    // The passive and the grand party skill share the lower layouts; only the heights 22 and 0
    // keep their rows apart.
    if (isForArena) {
        addArenaSkill(ArenaPointDivision::ACTIVE, upper, 25);
        addArenaSkill(ArenaPointDivision::PASSIVE, lower, 22);
        addArenaSkill(ArenaPointDivision::GRAND_PARTY, lower, 0);
    } else {
        addArenaSkill(ArenaPointDivision::ACTIVE, active, 0);
        addArenaSkill(ArenaPointDivision::PASSIVE, passive, 0);
    }
}

// Shows one skill as level, bar and, where places has a caption, the points to the next level. The
// height is added to all the places, so that one set of layouts can serve several rows.
void ConfirmBoard::addArenaSkill(int skill, const SkillPlaces& places, float height) {
    const Point raise{0, height};
    const ArenaPointDivision division = ArenaPointDivision::of(*m_base, 0);
    const auto& levels = division.getSkill(skill).levels;
    const Point middle = places.level.getPoint() + raise;
    // A base without this skill still gets an empty gauge, which keeps the row in shape.
    if (levels.empty()) {
        addPicture(SKILL_NONE.getFilename(), middle);
        addGauge(places.ground, places.bar, 0, raise);
        return;
    }
    const int level = division.getLevel(skill);
    addNumber(std::to_string(level) + "/" + std::to_string(levels.size()),
              text::LEVEL.fontType.current(), middle);
    // A skill with no room left has to leave here, because levels[level] below needs a level
    // smaller than the size.
    if (division.getRoom(skill) == 0) {
        addPicture(places.full.getFilename(), places.full.getCenterPoint() + raise);
        return;
    }
    // The entries are running totals, not steps. With levels {100, 300, 600}, level 1 and 150
    // points, start is 100 and next is 300, so the bar stands at 100 * 50 / 200 = 25 percent and
    // 150 points are still needed. Level 0 counts from 0.
    const int start = level > 0 ? levels[level - 1] : 0;
    const int next = levels[level];
    // The lower bound of 1 prevents a division by zero when two totals are equal.
    addGauge(places.ground, places.bar,
             100.0f * static_cast<float>(division.getPoints(skill) - start) /
                 static_cast<float>(std::max(next - start, 1)),
             raise);
    if (places.caption) {
        constexpr Point kToTheLeft{-5, 0};
        addPicture(places.caption->getFilename(),
                   onPanel(places.caption->getPoint() + raise + kToTheLeft));
        addNumber(std::to_string(next - division.getPoints(skill)),
                  RZLabelAtlas::FONT_TYPE_NUMBER_14_2, onPanel(places.needed->getPoint() + raise),
                  {1, 0.5f});
    }
}

// Both rows go through addRow, which differs only in the slots and the frame it is given.
void ConfirmBoard::addSlots() {
    const ShownCharacter shown(m_base, 0, m_finalForm);
    const auto addRow = [this](const std::vector<SkillSlot>& slots, const Layout& frame) {
        constexpr float kScale = 0.7f;
        constexpr float kWidth = 21;
        constexpr engine::Color3 kLocked{128, 128, 128};
        Point place = frame.getCenterPoint();
        // The row ends at the frame's centre and grows to the left: three slots stand at -42, -21
        // and 0 from it.
        place.x -= kWidth * static_cast<float>(std::ssize(slots) - 1);
        for (const SkillSlot& slot : slots) {
            addPicture(slot.frame, place)->setScale(kScale);
            // A slot without an icon shows its bare frame, though it can still carry the lock.
            if (!slot.icon.empty()) {
                Sprite* icon = addPicture(slot.icon, place);
                icon->setScale(kScale);
                icon->setColor(slot.isLocked ? kLocked : engine::Color3{255, 255, 255});
            }
            // The lock is added after the icon and shifted by 6 both ways, so that it leaves part
            // of the icon in view.
            if (slot.isLocked) {
                addPicture("character_detail_icon_lock_ability.png", place + Point{6, 6})
                    ->setScale(kScale);
            }
            place.x += kWidth;
        }
    };
    addRow(getTeamSkillSlots(shown), TEAMSKILL_ICON_FRAME_1);
    addRow(getPotentialSkillSlots(shown), POTENTIALSKILL_ICON_FRAME_1);
}
