#include "battle/special/Toys.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/actors/FillActor.h"
#include "battle/rules/Outcome.h"

namespace Quest {
namespace {

// His own record, with all that the skill says about him as a toy.
CharacterRecord recordOf(const Battle& battle, const Actor& toy, const Arguments& arguments) {
    const Deck& deck = battle.quest.allyDeck;
    const auto place = static_cast<size_t>(toy.originalSlotIndex);
    CharacterRecord record = place < deck.members.size() ? deck.members[place] : CharacterRecord();
    if (toy.uniqueAbnormalState.changeCharacterTurns > 0) {
        const auto other = std::ranges::find_if(deck.childCharacters, [&](const auto& form) {
            return form.parentIndex == toy.originalSlotIndex && !form.isOriginalForm;
        });
        record = other == deck.childCharacters.end() ? record : *other;
    }
    const auto take = [&arguments](auto& field, const char* name) {
        if (arguments.has(name)) {
            field = static_cast<std::remove_reference_t<decltype(field)>>(arguments.number(name));
        }
    };
    take(record.characterGroupId, "character_group_id");
    take(record.attackDamage, "attack");
    take(record.cost, "cost");
    take(record.combo, "combo");
    take(record.attackDestination, "attack_destination");
    take(record.attackDestinationOffset, "attack_destination_offset");
    take(record.imitativeEffectId, "imitative_effect_id");
    take(record.unitSize, "unit_size");
    for (const auto& [field, name] : {std::pair{&CharacterRecord::tapDifficulty, "tap_difficulty"},
                                      {&CharacterRecord::hitEffectSsd, "hit_effect_ssd"},
                                      {&CharacterRecord::hitEffectTexture, "hit_effect_texture"}}) {
        if (arguments.has(name)) {
            record.*field = arguments.text(name);
        }
    }
    return record;
}

bool waits(const Actor& ally) {
    return ally.uniqueAbnormalState.toyTurns > 0 && ally.status.tapOrder < 0 && ally.isStanding() &&
           !ally.isBlownAway();
}

}  // namespace

void becomeToy(Battle& battle, Actor& toy, const Actor& carrier, const SkillEffect& effect,
               Outcome& outcome) {
    toy.uniqueParameter.toyOwner = carrier.originalSlotIndex;
    fillActor(toy, recordOf(battle, toy, effect.args), {.groups = FILL_TOY});
    if (effect.args.has("name")) {
        toy.parameter.characterName = effect.args.text("name");
        toy.subName = effect.args.text("sub_name");
    }
    outcome.entries.push_back(Order{&toy, orders::Change{}});
}

Actor* nextToy(Battle& battle) {
    Actor* next = nullptr;
    battle.field.allies.each([&](Actor& ally) {
        const Actor* const carrier = battle.field.allies.at(ally.uniqueParameter.toyOwner);
        // Whoever may end the turn with his own skill comes last.
        if (waits(ally) && carrier && carrier->status.tapOrder >= 0 &&
            (!next || (next->status.canDemonstrateLastTapSkill &&
                       !ally.status.canDemonstrateLastTapSkill))) {
            next = &ally;
        }
    });
    return next;
}

}  // namespace Quest
