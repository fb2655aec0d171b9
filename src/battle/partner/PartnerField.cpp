/*
 * Fills battle.partner, the half of the battle that is shown while the partner plays. His crew is
 * made once from the quest's deck, and later states told by him are written over those same
 * actors, so addPartnersCrew has to run before takeCrew finds anybody. His enemies are copied from
 * our own field, place by place. In both parties userCharacterId decides whether the actor at a
 * place is still the right one.
 */
#include "battle/partner/PartnerField.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/actors/FillActor.h"
#include "battle/actors/SavedActor.h"
#include "battle/flow/BattleSetup.h"
#include "battle/partner/PartnerHub.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Tiredness.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

// The enemy's record, whether it came with the wave or was called into it.
const CharacterRecord* recordOf(const Battle& battle, const Actor& enemy) {
    const Wave* wave = battle.wave();
    const auto& helpers = battle.quest.enemyHelpers.characters;
    // The wave's records come first, so they win if both lists know the id. Without a wave the
    // helpers take its place and are merely searched twice.
    for (const auto* records : {wave ? &wave->characters : &helpers, &helpers}) {
        const auto record = std::ranges::find(*records, enemy.parameter.userCharacterId,
                                              &CharacterRecord::userCharacterId);
        if (record != records->end()) {
            return &*record;
        }
    }
    return nullptr;
}

// The enemy's copy, made anew when another one stands at its place now.
Actor* copyOf(Battle& battle, const Actor& enemy) {
    const int place = enemy.originalSlotIndex;
    Party& copies = battle.partner.enemies;
    if (copies.at(place) &&
        copies.at(place)->parameter.userCharacterId == enemy.parameter.userCharacterId) {
        return copies.at(place);
    }
    const CharacterRecord* record = recordOf(battle, enemy);
    engine::Ref<Actor> copy = record ? makeActor(*record, Team::Enemies) : nullptr;
    if (copy) {
        copy->isPartners = true;
        copy->originalSlotIndex = copy->slotIndex = place;
    }
    // Without a record this stores null, so the copy of whoever stood here before doesn't stay
    // behind.
    copies.set(place, copy);
    return copy.get();
}

// If only one ally isn't hidden, he is the fortress, and all his fellows are inside.
void setFortress(BattleField& partner) {
    const auto isInside = [](const Actor& ally) { return ally.transform.scale == 0; };
    const int outside = partner.allies.count(std::not_fn(isInside));
    const Actor* const fortress = partner.allies.find(std::not_fn(isInside));
    // Allies scaled 0, 1 and 0 make the middle one the fortress. A single ally with nobody inside
    // is none, which is why the second condition is needed.
    partner.status.fortressActive = outside == 1 && partner.allies.find(isInside);
    if (partner.status.fortressActive) {
        partner.status.fortressSlot = fortress->slotIndex;
    }
}

}  // namespace

void addPartnersCrew(Battle& battle) {
    int place = 0;
    for (const CharacterRecord& record : battle.quest.multiBattleData.partnerDeck.members) {
        // The place advances only for members that are taken, so an unread record leaves no gap:
        // of three with the second unread, the others get places 0 and 1.
        if (record.isUnread || place == Party::PLACES) {
            continue;
        }
        const engine::Ref<Actor> ally = makeActor(record, Team::Allies);
        markCaptain(*ally, record.fellow, true);
        ally->isPartners = true;
        ally->originalSlotIndex = ally->slotIndex = place;
        battle.partner.allies.set(place++, ally);
    }
}

void becomeAsTold(BattleField& partner, Actor& ally, const SavedActor& told) {
    told.copyTo(ally);
    setFortress(partner);
    // This record carries just what the texts depend on. Both values are read after the copy, so
    // the texts suit the form that was told.
    CharacterRecord record;
    record.characterId = ally.parameter.characterId;
    record.subStatusIndex = ally.uniqueAbnormalState.transformLevel;
    fillActor(ally, record, {.groups = FILL_TEXTS, .isTransformed = isTransformed(ally)});
}

void takeCrew(BattleField& partner, const std::vector<SavedActor>& crew) {
    for (size_t place = 0; place < crew.size(); ++place) {
        Actor* const ally = partner.allies.at(static_cast<int>(place));
        const SavedActor& told = crew[place];
        // An empty place, or one where somebody else stands than was told, is left as it is.
        if (ally && told.parameter.userCharacterId == ally->parameter.userCharacterId) {
            becomeAsTold(partner, *ally, told);
        }
    }
}

const BattleField& shownField(const BattleRun& run) {
    return run.partner && run.partner->replay().isShown() ? run.battle->partner : run.battle->field;
}

void copyEnemies(Battle& battle) {
    for (int place = 0; place < Party::PLACES; ++place) {
        const Actor* enemy = battle.field.enemies.at(place);
        Actor* copy = enemy ? copyOf(battle, *enemy) : nullptr;
        if (!copy) {
            battle.partner.enemies.set(place, nullptr);
            continue;
        }
        SavedActor(*enemy).copyTo(*copy);
        // Worked out from our field and the original enemy, then kept as a flag on the copy. It is
        // set after copyTo so that the copied state can't replace it.
        copy->parameter.isTiredForced = isTired(battle.field, *enemy);
        // An enemy that is formidable only for our party (1) isn't so for the partner's.
        int& formidable = copy->abnormalState.formidableTurns;
        formidable = formidable == 1 ? 0 : formidable;
    }
}

}  // namespace Quest
