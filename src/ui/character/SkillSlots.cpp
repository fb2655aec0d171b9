/*
 * Turns a character's team skills or potential skills into a common list of SkillSlot, and draws
 * such a list as a row on a DetailBoard. The two getters only gather data; addSkillSlots() draws
 * without knowing which of them filled the list. The index in the list is also what a tap reports,
 * so the order must be kept.
 */
#include "ui/character/SkillSlots.h"

#include "data/character/CharacterGrowth.h"
#include "db/models/master/character/MstPotentialSkillModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/util/NodeTree.h"

using engine::Point;
using engine::Sprite;

std::vector<SkillSlot> getTeamSkillSlots(const ShownCharacter& character) {
    const CharacterDataDetail& whole = *character.whole;
    int count = whole.getMaxOptionSkillCount();
    if (character.finalForm) {
        // The larger count wins: 3 places now and 5 in the final form make 5 slots. Locks and
        // skills are still read from the present character.
        count = std::max(count, character.finalForm->getMaxOptionSkillCount());
    }
    std::vector<SkillSlot> slots;
    for (int slot = 0; slot < count; ++slot) {
        SkillSlot& added = slots.emplace_back();
        added.frame = "teamskill_iconframe_l.png";
        added.isLocked = !whole.isTeamSkillRelease(slot);
        // optionSkills may be shorter than the count; a place beyond its end keeps an empty icon.
        if (slot < std::ssize(whole.optionSkills) && whole.optionSkills[slot].id > 0) {
            added.icon = formatText("teamskill_icon_%03d.png", whole.optionSkills[slot].id);
            added.level = whole.optionSkills[slot].plus;
        }
    }
    return slots;
}

std::vector<SkillSlot> getPotentialSkillSlots(const ShownCharacter& character) {
    std::vector<SkillSlot> slots;
    for (const PotentialIconStatus& icon :
         getPotentialIcons(*character.whole, character.finalForm.get())) {
        slots.push_back({"potentialskill_iconframe.png",
                         formatText("potentialskill_icon_s_%03d.png",
                                    MstPotentialSkillModel::getPotentialSkillGroupId(icon.skillId)),
                         icon.level, icon.isLocked});
    }
    return slots;
}

void addSkillSlots(DetailBoard& board, const std::vector<SkillSlot>& skills, const Point& right,
                   Explained what, const std::function<engine::Color3(const SkillSlot&)>& colorOf,
                   float width) {
    constexpr float kScale = 0.74f;
    constexpr engine::Color3 kLocked{128, 128, 128};
    for (int i = 0; i < std::ssize(skills); ++i) {
        const SkillSlot& skill = skills[i];
        // Counted back from the right end: with right.x 200, a width of 30 and three skills, the
        // feet are at 110, 140 and 170.
        const Point foot{right.x - width * static_cast<float>(std::ssize(skills) - i), right.y};
        const Point head = foot + Point{0, 11};
        std::vector<Sprite*> parts = {board.addPicture("teamskill_slot_bg_s.png", foot),
                                      board.addPicture(skill.frame, head)};
        parts.back()->setScale(kScale);
        // A free place gets neither a level nor a tap area.
        if (!skill.icon.empty()) {
            parts.push_back(board.addPicture(skill.icon, head));
            parts.back()->setScale(kScale);
            engine::Node* const level =
                board.addNumber(std::to_string(skill.level), SLOT_LEVEL_FONT, foot + Point{0, -4});
            if (level && colorOf) {
                UtilityForKorvel::setColorRecursive(level, colorOf(skill));
            }
            board.addTap({foot.x - width / 2, foot.y - 14, width, 42}, {what, i});
        }
        if (skill.isLocked) {
            // The level isn't among the parts and keeps its colour; the lock is added afterwards
            // and stays bright.
            for (Sprite* part : parts) {
                part->setColor(kLocked);
            }
            board.addPicture("character_detail_icon_lock_ability.png", head + Point{8, 8});
        }
    }
}
