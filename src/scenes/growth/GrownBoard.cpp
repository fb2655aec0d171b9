/*
 * Draws a board that sets a character after his growth against the same one before it. The numbers
 * shown are the new ones; the old record serves to choose their colour, yellow for a rise.
 * Everything is built once in init, at fixed places on the ground picture. Both records have to be
 * there, since init reads them from the start.
 */
#include "scenes/growth/GrownBoard.h"

#include "data/character/HighestForm.h"
#include "engine/Sprite.h"
#include "ui/character/CharacterStatusParts.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/character/SkillSlots.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/NodeTree.h"

using engine::Point;
using engine::Sprite;
using UtilityForKorvel::addChildAt;

GrownBoard* GrownBoard::create(const Record& before, const Record& after) {
    return engine::make<GrownBoard>(before, after);
}

bool GrownBoard::init(const Record& before, const Record& after) {
    if (!DetailBoard::init(Asked())) {
        return false;
    }
    // One final form, found by the id before the growth, serves both slot lists, so that they are
    // compared on the same footing.
    const Record finalForm = createCharacterFinalReinforce(before->characterId);
    Sprite* ground = addPicture("characterbox_omakase_board_result.png", {}, {0, 0});
    // The board has the size of its ground picture, to which the fixed places below refer.
    setContentSize(ground->getContentSize());
    // Only a rise is coloured: 10 to 12 is yellow, while 12 to 12 and 12 to 10 stay plain.
    const auto fontOf = [](int old, int now) {
        return now > old ? RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW
                         : RZLabelAtlas::FONT_TYPE_NUMBER_14;
    };
    const auto addValue = [&](int old, int now, const Point& place) {
        addNumber(std::to_string(now), fontOf(old, now), place, {0.5f, 0});
    };
    addText(after->name, {68, 72.5f}, {.width = 200, .height = 16});
    addValue(before->attackDamage, after->attackDamage, {110, 53});
    addValue(before->health, after->health, {183, 53});
    addValue(before->restoration, after->restoration, {255, 53});
    // The colour follows the level alone; a higher maximum with the same level stays plain.
    if (after->abilityId > 0) {
        addNumber(
            std::to_string(after->abilityLevel) + "/" + std::to_string(after->abilityMaxLevel),
            fontOf(before->abilityLevel, after->abilityLevel), {135, 34}, {0.5f, 0});
    }
    const auto addSlots = [&](const std::vector<SkillSlot>& now, const std::vector<SkillSlot>& old,
                              Point place) {
        constexpr float kScale = 0.7f;
        constexpr float kWidth = 34;
        for (const SkillSlot& slot : now) {
            // A slot without an icon takes up no room, because place moves on only after a drawn
            // one. With the middle one of three empty, the others stand at x 116 and 150.
            if (slot.icon.empty()) {
                continue;
            }
            // Matched by icon and not by position, so a skill that has moved still finds its old
            // level. One that is not found counts as level 0 before, so a new skill at level 1 is
            // yellow.
            const auto same = std::ranges::find(old, slot.icon, &SkillSlot::icon);
            addPicture(slot.frame, place)->setScale(kScale);
            Sprite* icon = addPicture(slot.icon, place);
            icon->setScale(kScale);
            if (slot.isLocked) {
                icon->setColor({128, 128, 128});
                addPicture("character_detail_icon_lock_ability.png", place + Point{8, 8})
                    ->setScale(kScale);
            }
            addNumber(std::to_string(slot.level),
                      fontOf(same == old.end() ? 0 : same->level, slot.level),
                      place + Point{16, -1.5f});
            place.x += kWidth;
        }
    };
    const ShownCharacter shownBefore(before, 0, finalForm);
    const ShownCharacter shownAfter(after, 0, finalForm);
    addSlots(getTeamSkillSlots(shownAfter), getTeamSkillSlots(shownBefore), {116, 16.5f});
    addSlots(getPotentialSkillSlots(shownAfter), getPotentialSkillSlots(shownBefore), {184, 39});
    // The picture also appears if only the final form has a support skill; it is then dimmed, as
    // there is no level yet. The final form may be null, hence the test.
    if (after->hasSupportSkill() || (finalForm && finalForm->hasSupportSkill())) {
        const auto levelOf = [](const CharacterDataDetail& character) {
            return character.supportSkills.empty() ? 0 : character.supportSkills.front().level;
        };
        Sprite* support = addPicture("characterdetail_support.png", {73.5f, 13.5f});
        if (after->lockedSupportSkill) {
            const engine::Size size = support->getContentSize();
            addPicture("character_detail_icon_lock_ability.png",
                       support->getPosition() + Point{size.width / 2, size.height / 2}, {1, 1});
        }
        const bool hasLevel = levelOf(*after) > 0;
        // A locked skill that has a level is dimmed but still shows its number below; at level 0
        // there is no number at all.
        if (after->lockedSupportSkill || !hasLevel) {
            support->setColor({128, 128, 128});
        }
        if (hasLevel) {
            addValue(levelOf(*before), levelOf(*after), {96, 8});
        }
    }
    auto* icon = RZCharacterIconSprite::createAsChosen(*after);
    icon->updateDisplayStyle(DISPLAY_STYLE_LEVEL);
    addChildAt(this, icon, {32, 56});
    // There may be no growth info to show. Its font depends on whether the luck has risen.
    if (engine::Node* const more = UtilityForCharacter::createGrowthInfo(
            *after, fontOf(before->getLuck(), after->getLuck()))) {
        addChildAt(this, more, {30, 14}, {0.5f, 0.5f});
    }
    return true;
}
