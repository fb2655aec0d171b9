/*
 * Gathers from the deck what the allies' member skills, potentials and supporters do, and shows it
 * as a list to read. getSkills() walks the allies and has rowOf() build a row from the record in
 * force, with the forms that unitOf() finds for the ally's slot. The menu makes a popup of the
 * rows, where a potential skill opens an explanation and closing leads back to the effect list.
 */
#include "battle/menus/CrewSkillMenu.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/menus/EffectListMenu.h"
#include "battle/passives/MemberValues.h"
#include "battle/rules/Forms.h"
#include "data/character/SkillInfo.h"
#include "ui/popup/Popup.h"
#include "ui/skill/SkillPopups.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

using Row = CrewSkills::Row;

// A skill that is empty, or whose id yields no info, is left out, so a form may end up without
// skills.
CrewSkills::Form formOf(const CharacterRecord& record) {
    const AllySkills& skills = record.alliesSkill;
    CrewSkills::Form form{record.characterId, {}};
    for (const auto& [data, id] : {std::pair{&skills.memberSkill1, skills.memberSkill1Id},
                                   std::pair{&skills.memberSkill2, skills.memberSkill2Id}}) {
        if (const auto info = data->isEmpty ? std::nullopt : SkillInfo::memberSkill(id)) {
            form.skills.push_back({info->skillType, info->description});
        }
    }
    return form;
}

// Where several characters share a place: all of them as one, and each by himself.
struct Unit {
    // Points at a record owned elsewhere, so a unit must not outlive the deck or the record it was
    // made from.
    const CharacterRecord* whole = nullptr;
    std::vector<CrewSkills::Form> forms;
};
// Children belong to the ally if their parentIndex is his original slot. One marked as original
// form stands for the whole; child forms are listed singly. Two child forms yield three forms, as
// the slot's own member is added to them.
Unit unitOf(const Deck& deck, const Actor& ally, const CharacterRecord& record) {
    Unit unit{&record, {}};
    for (const CharacterRecord& child : deck.childCharacters) {
        if (child.parentIndex != ally.originalSlotIndex) {
            continue;
        }
        if (child.isOriginalForm) {
            unit.whole = &child;
        } else if (child.isChildForm) {
            unit.forms.push_back(formOf(child));
        }
    }
    // Without child forms the record in force stands for itself, even if an original form was
    // found above.
    if (unit.forms.empty()) {
        return {&record, {formOf(record)}};
    }
    unit.forms.push_back(formOf(deck.members[ally.originalSlotIndex]));
    // Sorted by id, so that the order does not depend on how the deck lists the children.
    std::ranges::sort(unit.forms, {}, &CrewSkills::Form::characterId);
    return unit;
}

std::vector<PotentialIconStatus> potentialsOf(const AllySkills& skills) {
    std::vector<PotentialIconStatus> potentials;
    for (const auto& [data, id] : {std::pair{&skills.potentialSkill1, skills.potentialSkill1Id},
                                   std::pair{&skills.potentialSkill2, skills.potentialSkill2Id},
                                   std::pair{&skills.potentialSkill3, skills.potentialSkill3Id}}) {
        if (!data->isEmpty && id > 0) {
            potentials.push_back({id, data->level, false});
        }
    }
    return potentials;
}

Row rowOf(const Battle& battle, const Actor& ally, const CharacterRecord& record) {
    const Deck& deck = battle.quest.allyDeck;
    Unit unit = unitOf(deck, ally, record);
    // Being leader comes first: an ally who also has the captain's mark counts as Captain, not as
    // Helper.
    Row row{unit.whole->characterId,
            ally.parameter.isLeader ? CrewSkills::Place::Captain
            : ally.hasCaptainMark() ? CrewSkills::Place::Helper
                                    : CrewSkills::Place::Member,
            {},
            {},
            {}};
    if (ally.potentialSkillEnabled) {
        row.potentialSkills = potentialsOf(unit.whole->alliesSkill);
    }
    // Forms are listed for plain members only, and all or none of them: one without skills stays
    // in if another has some.
    const bool hasSkills = std::ranges::any_of(
        unit.forms, [](const CrewSkills::Form& form) { return !form.skills.empty(); });
    if (row.place == CrewSkills::Place::Member && hasSkills) {
        row.forms = std::move(unit.forms);
    }
    const auto supporter = std::ranges::find(deck.supportCharacters, ally.originalSlotIndex,
                                             &CharacterRecord::supportedCharacterIndex);
    // The ally needs a support actor as well as a supporter recorded for his slot. Without skill
    // info the supporter is still named, with an empty description.
    if (ally.supportActor && supporter != deck.supportCharacters.end()) {
        const AllySkills& skills = supporter->alliesSkill;
        const int level = skills.supportSkill.level;
        const auto info = SkillInfo::supportSkill(skills.supportSkillId, level);
        row.support.push_back({supporter->characterId, level, info ? info->description : ""});
    }
    return row;
}

}  // namespace

CrewSkills CrewSkillMenu::getSkills(const Battle& battle) {
    CrewSkills skills{{}, getPenetration(battle)};
    battle.field.allies.each([&](const Actor& ally) {
        const CharacterRecord* const record = recordInForce(battle, ally);
        // Without a record a blank Row goes through the same test, so allies with nothing to tell
        // get no row.
        if (Row row = record ? rowOf(battle, ally, *record) : Row(); !row.isEmpty()) {
            skills.rows.push_back(std::move(row));
        }
    });
    return skills;
}

CrewSkillMenu::CrewSkillMenu(BattleRun& run) : BattleMenu(run) {
    const auto tell = [this](const PotentialIconStatus& skill) {
        explain(SkillPopups::createPotentialSkillDetailPopup(
                    skill.skillId, skill.level, false, [this] { closeExplanation(); },
                    EXPLANATION_PRIORITY),
                Explains::InItsPlace);
    };
    // The function handed in is ignored: closing goes back to the previous menu instead.
    const auto closing = [this](const std::function<void()>&) { return [this] { goBack(); }; };
    slideIn(getSkills(*run.battle)
                .createPopup(tell)
                .create(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, closing));
}

void CrewSkillMenu::goBack() {
    openNext<EffectListMenu>();
}

}  // namespace Quest
