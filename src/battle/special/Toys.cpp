/*
 * Turns allies into toys that others carry, finds who carries whom, and picks the toy that strikes
 * next. The tie is two values on the toy itself: toyTurns above 0 says that it is one, and
 * toyOwner holds its carrier's originalSlotIndex. A toy's values are built from its deck record
 * with the arguments of the carrier's skill laid over it, both when it is made and when it is
 * restored. Once a carrier has a tapOrder, nextToy offers his toys one after another, until those
 * who strike along have a tapOrder of their own.
 */
#include "battle/special/Toys.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/FillActor.h"
#include "battle/passives/Bonuses.h"
#include "battle/rules/Forms.h"
#include "battle/rules/Outcome.h"

namespace Quest {
namespace {

// His own record, with all that the skill says about him as a toy.
CharacterRecord recordOf(const Battle& battle, const Actor& toy, const Arguments& arguments) {
    const Deck& deck = battle.quest.allyDeck;
    // A negative slot becomes a huge number here, so it fails the size check as well and gets an
    // empty record.
    const auto place = static_cast<size_t>(toy.originalSlotIndex);
    CharacterRecord record = place < deck.members.size() ? deck.members[place] : CharacterRecord();
    if (toy.uniqueAbnormalState.changeCharacterTurns > 0) {
        // While the character is exchanged, the record comes from wholeOf instead; when that has
        // none, the deck's own one stays.
        const CharacterRecord* const whole = deck.wholeOf(toy.originalSlotIndex);
        record = whole ? *whole : record;
    }
    // Overrides a field when the skill names it and leaves his own value otherwise. The number is
    // converted to the field's type.
    const auto take = [&arguments](auto& field, const char* name) {
        if (arguments.has(name)) {
            field = static_cast<std::remove_reference_t<decltype(field)>>(arguments.number(name));
        }
    };
    // The form behind the toy comes back with its end.
    record.subStatusIndex = toy.uniqueAbnormalState.transformLevel;
    record.subStatusCount = toy.transformSelectCount;
    take(record.characterGroupId, "character_group_id");
    take(record.attackDamage, "attack");
    take(record.cost, "cost");
    take(record.combo, "combo");
    take(record.attackDestination, "attack_destination");
    take(record.attackDestinationOffset, "attack_destination_offset");
    take(record.imitativeEffectId, "imitative_effect_id");
    take(record.unitSize, "unit_size");
    // Set without asking has(), unlike the fields around it, so his own hit sounds are replaced
    // even when the skill names none.
    record.hitSounds = arguments.strings("hit_sounds");
    for (const auto& [field, name] : {std::pair{&CharacterRecord::tapDifficulty, "tap_difficulty"},
                                      {&CharacterRecord::hitEffectSsd, "hit_effect_ssd"},
                                      {&CharacterRecord::hitEffectTexture, "hit_effect_texture"}}) {
        if (arguments.has(name)) {
            record.*field = arguments.text(name);
        }
    }
    return record;
}

// Toys are mute and run to whom they strike.
void behaveAsToy(Actor& toy) {
    toy.attackVoices.clear();
    toy.dyingVoice.clear();
    toy.knockbackVoice.clear();
    toy.changeVoice.clear();
    toy.parameter.attackType = 0;
}

// Fills first and silences afterwards, so that voices and the attack type which the fill may bring
// along don't outlast it. The second name is taken over just together with a first one; a sub_name
// alone changes nothing.
void take(const Battle& battle, Actor& toy, const SkillEffect& effect) {
    fillActor(toy, recordOf(battle, toy, effect.args), {.groups = FILL_TOY});
    behaveAsToy(toy);
    if (effect.args.has("name")) {
        toy.parameter.characterName = effect.args.text("name");
        toy.subName = effect.args.text("sub_name");
    }
}

// The effect that has made him one; null when his carrier has another skill by now.
const SkillEffect* makingOf(const Battle& battle, const Actor& toy) {
    const Actor* const carrier = carrierOf(battle, toy);
    if (!carrier) {
        return nullptr;
    }
    const std::vector<SkillEffect>& effects = carrier->skill.effects;
    // Searched from the back: of several TransformToy effects the last one counts. The answer
    // points into the carrier's skill, so it mustn't be kept beyond a change of these effects.
    const auto effect =
        std::ranges::find(effects.rbegin(), effects.rend(),
                          static_cast<int>(EffectType::TransformToy), &SkillEffect::type);
    return effect == effects.rend() ? nullptr : &*effect;
}

// The cast is sound since the battle came in as mutable. Without as_const the call would choose
// this same overload and never end.
Actor* carrierOf(Battle& battle, const Actor& toy) {
    return const_cast<Actor*>(carrierOf(std::as_const(battle), toy));
}

}  // namespace

// Climbs from the toy to its carrier, then to the carrier's own, until somebody isn't a toy. If 0
// carries 1 and 1 carries 2, asking for 2 and 0 passes 1 first and answers true at the second
// step. The comparison comes after the climb, so nobody counts as carried by himself unless the
// save has a ring.
bool isCarriedBy(const Battle& battle, const Actor& toy, const Actor& carrier) {
    const Actor* each = &toy;
    // A broken save may say that they carry each other.
    for (int steps = 0; steps < Party::PLACES && each; ++steps) {
        each = each->uniqueAbnormalState.toyTurns > 0
                   ? battle.field.allies.at(each->uniqueParameter.toyOwner)
                   : nullptr;
        if (each == &carrier) {
            return true;
        }
    }
    return false;
}

// Goes by toyOwner alone and doesn't look at toyTurns; whoever needs a toy that is still one must
// ask that first, as toyMakerOf and strikesAlong do.
const Actor* carrierOf(const Battle& battle, const Actor& toy) {
    return battle.fieldOf(toy).allies.at(toy.uniqueParameter.toyOwner);
}

const Actor* toyOf(const Battle& battle, const Actor& carrier) {
    return battle.fieldOf(carrier).allies.find([&carrier](const Actor& ally) {
        return ally.uniqueAbnormalState.toyTurns > 0 && !ally.isBlownAway() &&
               ally.uniqueParameter.toyOwner == carrier.originalSlotIndex;
    });
}

int toyMakerOf(const Battle& battle, const Actor& actor) {
    const Actor* const carrier =
        actor.uniqueAbnormalState.toyTurns > 0 ? carrierOf(battle, actor) : nullptr;
    if (!carrier) {
        return 0;
    }
    // The field remembers one maker, the latest that becomeToy noted. It is believed just when it
    // belongs to the carrier's pair: if 11 made the toy and his partner 12 carries it now, the
    // answer is 11; if the note says 30, it is 12.
    const int latest = battle.fieldOf(actor).status.toyCharacterId;
    const bool isOfPair =
        std::ranges::any_of(otherPersonsOf(battle, *carrier),
                            [latest](const auto* other) { return other->characterId == latest; });
    return isOfPair ? latest : carrier->parameter.characterId;
}

// Nothing here sets toyTurns directly, though isCarriedBy, toyOf and strikesAlong depend on it.
// Passives and bonuses are worked out after the new values are in, so that they are reckoned from
// the toy and not from who he was.
void becomeToy(Battle& battle, Actor& toy, const Actor& carrier, const SkillEffect& effect,
               Outcome& outcome) {
    toy.uniqueParameter.toyOwner = carrier.originalSlotIndex;
    battle.field.status.toyCharacterId = carrier.parameter.characterId;
    take(battle, toy, effect);
    setUpPassives(battle);
    refreshBonuses(battle, outcome);
    outcome.entries.push_back(Order{&toy, orders::Change{}});
}

void freeToy(Battle& battle, Actor& toy) {
    // The carrier must be found before toyOwner is wiped below. His toyChainValue goes too, or his
    // toy-timed taps would go on adding it to the chain.
    if (Actor* const carrier = carrierOf(battle, toy)) {
        carrier->uniqueParameter.toyChainValue = 0;
    }
    toy.uniqueParameter.toyOwner = -1;
    toy.uniqueParameter.toyChainValue = 0;
}

// Unlike becomeToy this leaves toyOwner, toyCharacterId, passives and bonuses alone and queues no
// order.
void restoreToy(Battle& battle, Actor& toy) {
    if (const SkillEffect* const effect = makingOf(battle, toy)) {
        take(battle, toy, *effect);
    } else {
        behaveAsToy(toy);
    }
}

// True when restoreToy can build the toy anew and needn't leave it merely mute.
bool isToyKnown(const Battle& battle, const Actor& toy) {
    return makingOf(battle, toy);
}

// Toys of his toys count as well, since isCarriedBy climbs the whole way.
bool mayEndTurn(const Battle& battle, const Actor& ally) {
    return ally.status.canDemonstrateLastTapSkill ||
           battle.field.allies.find([&](const Actor& other) {
               return !other.isBlownAway() && isCarriedBy(battle, other, ally) &&
                      other.status.canDemonstrateLastTapSkill;
           });
}

Actor* carrierOfFreed(Battle& battle) {
    // One turn left means that it ends with this one, so this has to be asked before the turns are
    // counted down. Of several such toys the first decides.
    const Actor* const toy = battle.field.allies.find(
        [](const Actor& ally) { return ally.uniqueAbnormalState.toyTurns == 1; });
    return toy ? carrierOf(battle, *toy) : nullptr;
}

bool strikesAlong(const Battle& battle, const Actor& ally) {
    const Actor* const carrier =
        ally.uniqueAbnormalState.toyTurns > 0 ? carrierOf(battle, ally) : nullptr;
    // A tapOrder of 0 or more means that the carrier was tapped in this turn; the first tap has 0.
    return carrier && carrier->status.tapOrder >= 0 && ally.isOnField();
}

Actor* nextToy(Battle& battle) {
    // Those of whoever was tapped last come first; of these, whoever may end the turn comes last.
    const auto rankOf = [&battle](const Actor& toy) {
        // The smaller pair goes first. Carriers tapped as 0 and 2 give 0 and -2, so the toy of the
        // latter strikes first; with the same carrier, false comes before true. The carrier isn't
        // checked for null, so strikesAlong must have been asked before.
        return std::pair{-carrierOf(battle, toy)->status.tapOrder, mayEndTurn(battle, toy)};
    };
    Actor* next = nullptr;
    battle.field.allies.each([&](Actor& ally) {
        // A toy with a tapOrder has had its strike. From then on it counts as a tapped carrier
        // itself, so toys that it carries become eligible. Equal ranks keep whoever was found
        // first.
        if (ally.status.tapOrder < 0 && strikesAlong(battle, ally) &&
            (!next || rankOf(ally) < rankOf(*next))) {
            next = &ally;
        }
    });
    return next;
}

}  // namespace Quest
