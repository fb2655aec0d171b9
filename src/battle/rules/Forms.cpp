/*
 * Changes which character or form an actor has, and leads back again. The state lies in the turn
 * counters and the level of the actor's form; recordInForce picks the matching record from them,
 * restoreForm writes it into the actor, and takeForm also renews the allies' passives and reports
 * the change. Code that begins or ends a form therefore alters the counters first and calls
 * takeForm afterwards. The counting down, the binding of forms to states and the early end of all
 * forms follow this order.
 */
#include "battle/rules/Forms.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/FillActor.h"
#include "battle/data/Contains.h"
#include "battle/data/FirstOfType.h"
#include "battle/passives/Bonuses.h"
#include "battle/rules/FirstForms.h"
#include "battle/rules/LaterEffects.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/StateEnds.h"
#include "battle/special/Readiness.h"
#include "battle/special/Toys.h"

namespace Quest {
namespace {

using Records = std::vector<CharacterRecord>;

// The first that belongs to the character and passes.
template <class Test>
const CharacterRecord* findForm(const Records& records, int owner, const Test& test) {
    // The result points into the list and is good only as long as the list is not rearranged. The
    // test may also be a pointer to a member, hence the invoke.
    const auto found = std::ranges::find_if(records, [&](const CharacterRecord& record) {
        return record.parentIndex == owner && std::invoke(test, record);
    });
    return found == records.end() ? nullptr : &*found;
}

template <class Test>
const CharacterRecord* findForm(const Records& records, const Actor& actor, const Test& test) {
    return findForm(records, actor.originalSlotIndex, test);
}

// A negative slot becomes huge in the cast, so it too gives null.
const CharacterRecord* ownRecord(const Records& records, const Actor& actor) {
    const auto place = static_cast<size_t>(actor.originalSlotIndex);
    return place < records.size() ? &records[place] : nullptr;
}

// Without a record the actor keeps what he has.
void fill(Actor& actor, const CharacterRecord* record, const FillWay& way) {
    if (record) {
        fillActor(actor, *record, way);
    }
}

// Counts down; whether it has just come to its end.
bool endsNow(int& turns) {
    // A counter at 0 stays there and reports nothing, so each end is told once: 2 becomes 1 and
    // gives false, 1 becomes 0 and gives true.
    return turns > 0 && --turns == 0;
}

// What comes with another character. His skill may be left out: the one before outlasts the change.
unsigned groupsOfAnother(const Actor& actor, bool isOriginal) {
    constexpr unsigned kMost = FILL_FORM | FILL_HEALTH | FILL_MEMBER_SKILLS;
    // The skill is kept only while the change to the original lasts, for an actor marked as having
    // a different child ability, and if his super change skill has no effect that changes the
    // character. In all other cases the new character brings his own skill.
    const bool keepsSkill =
        isOriginal && actor.hasDifferentChildAbility &&
        !firstOfType(actor.superChangeSkill.effects, EffectType::ChangeCharacter);
    return keepsSkill ? kMost : kMost | FILL_SKILL;
}

// States that have come with the form go with it.
void endLinkedStates(Battle& battle, CharacterForm& form, Outcome& outcome) {
    // Type and list are emptied before the states end. From then on endFormsOf no longer sees this
    // form as bound to them, so ending a state cannot end the form a second time.
    const auto type = static_cast<EffectType>(std::exchange(form.transformType, 0));
    for (const int number : std::exchange(form.transformLinkAbnormalStates, {})) {
        const auto kind = static_cast<StateKind>(number);
        const AbnormalState& state = battle.field.status.state(kind);
        if (type == EffectType::GenericTransform && state.isInForce() &&
            state.obliterateLinkTransform) {
            endState(battle, kind, outcome);
        }
    }
}

// The versus skill lets out the strength that a character has of its own.
void fillVersusStrength(const Deck& deck, Actor& actor) {
    // Works both ways: the whole record while the versus skill is cooling, the member's own record
    // once it is not.
    const bool isOut = actor.versusSkill.isCooling();
    const CharacterRecord* const record =
        isOut ? deck.wholeOf(actor.originalSlotIndex) : ownRecord(deck.members, actor);
    // Saved first, because filling in the strength overwrites them.
    const auto attack = actor.parameter.attack;
    const auto baseAttack = actor.parameter.baseAttack;
    fill(actor, record, {.groups = FILL_STRENGTH | FILL_HEALTH});
    // A toy strikes as a toy.
    if (actor.uniqueAbnormalState.toyTurns > 0) {
        actor.parameter.attack = attack;
        actor.parameter.baseAttack = baseAttack;
    }
}

}  // namespace

// A level of 0 or more marks a form, -1 none. The turns of a changed character and of a toy are
// not asked here, as they are handled apart from forms.
bool isTransformed(const Actor& actor) {
    const CharacterForm& form = actor.uniqueAbnormalState;
    return form.transformTurns > 0 || form.skillTransformTurns > 0 || form.transformLevel >= 0 ||
           actor.isHungry() || actor.uniqueParameter.stealthTurns > 0;
}

namespace {

// Whoever was called for help has records of his own, in another order than the places.
template <class Test>
const CharacterRecord* enemysRecord(const Battle& battle, const Actor& enemy, const Test& isMeant) {
    const auto& helpers = battle.quest.enemyHelpers;
    const auto helper = std::ranges::find(helpers.characters, enemy.parameter.userCharacterId,
                                          &CharacterRecord::userCharacterId);
    const Wave* const wave = battle.wave();
    if (helper != helpers.characters.end()) {
        // The forms of helpers name their owner by his place in the helpers' list, not by the slot
        // on the field.
        const auto place = static_cast<int>(helper - helpers.characters.begin());
        return isTransformed(enemy) ? findForm(helpers.subStatuses, place, isMeant) : &*helper;
    }
    // Without a wave there is no record, and filling then leaves the enemy unchanged.
    return !wave                  ? nullptr
           : isTransformed(enemy) ? findForm(wave->subStatuses, enemy.originalSlotIndex, isMeant)
                                  : ownRecord(wave->characters, enemy);
}

}  // namespace

const CharacterRecord* recordInForce(const Battle& battle, const Actor& actor) {
    const int level = actor.uniqueAbnormalState.transformLevel;
    // Without a level any form of the owner will do, so the first in the list is taken; otherwise
    // its index must match.
    const auto isMeant = [level](const CharacterRecord& record) {
        return level < 0 || record.subStatusIndex == level;
    };
    const Deck& deck = battle.quest.allyDeck;
    if (actor.team == Team::Enemies) {
        return enemysRecord(battle, actor, isMeant);
    }
    // Of several forms a skill brings only one that it has chosen.
    const CharacterForm& form = actor.uniqueAbnormalState;
    const bool isBySkill = form.transformTurns > 0 || form.skillTransformTurns > 0;
    // A skill that offers several forms while none is chosen yet leaves the actor with his own
    // record.
    const bool hasForm =
        isTransformed(actor) && !(isBySkill && actor.transformSelectCount > 0 && level < 0);
    // A changed character goes before a form: while both last, the whole record is used. The
    // result may be null if the list has no fitting form.
    return actor.uniqueAbnormalState.changeCharacterTurns > 0
               ? deck.wholeOf(actor.originalSlotIndex)
           : hasForm ? findForm(deck.subStatuses, actor, isMeant)
                     : ownRecord(deck.members, actor);
}

// The pointers lead into the deck's lists, so they should not be kept across a swap, which
// exchanges the records behind them.
std::vector<const CharacterRecord*> otherPersonsOf(const Battle& battle, const Actor& ally) {
    std::vector<const CharacterRecord*> others;
    if (!ally.isMultipleCharacter()) {
        return others;
    }
    const Deck& deck = battle.deckOf(ally);
    // While a skill has brought a pair, the one who stood there is one of them, too.
    const CharacterRecord* const first = ownRecord(deck.members, ally);
    if (ally.uniqueAbnormalState.changeCharacterTurns > 0 && first) {
        others.push_back(first);
    }
    for (const CharacterRecord& form : deck.childCharacters) {
        if (form.parentIndex == ally.originalSlotIndex) {
            others.push_back(&form);
        }
    }
    return others;
}

namespace {

// Whom a skill can put in its place.
const CharacterRecord* otherCharacter(const Battle& battle, const Actor& actor) {
    const CharacterRecord* const original =
        actor.team == Team::Allies ? battle.quest.allyDeck.wholeOf(actor.originalSlotIndex)
                                   : nullptr;
    // With a versus skill both records are the same character's.
    const CharacterRecord* const own = ownRecord(battle.quest.allyDeck.members, actor);
    return original && own && original->characterId != own->characterId ? original : nullptr;
}

// Judges by the character id the actor bears now, not by the counters. That is why it can still
// tell the other character after his turns have run out.
bool isOtherCharacter(const Battle& battle, const Actor& actor) {
    const CharacterRecord* const other = otherCharacter(battle, actor);
    return other && other->characterId == actor.parameter.characterId;
}

void fillForm(const Battle& battle, Actor& actor) {
    const bool isOriginal =
        otherCharacter(battle, actor) && actor.uniqueAbnormalState.changeCharacterTurns > 0;
    // The second test is for the way back: the turns are already 0 then, but the actor still bears
    // the other's id. Without it only the form would be filled, and the health and skills of the
    // other character would remain.
    if (isOriginal || isOtherCharacter(battle, actor)) {
        fill(actor, recordInForce(battle, actor),
             {.groups = groupsOfAnother(actor, isOriginal),
              .keepsAttribute = true,
              .isOther = true});
    } else {
        fill(actor, recordInForce(battle, actor),
             {.groups = FILL_FORM, .isTransformed = isTransformed(actor)});
    }
    const CharacterRecord* const own =
        actor.team == Team::Allies ? ownRecord(battle.quest.allyDeck.members, actor) : nullptr;
    if (own) {
        // He stays one of several, whatever he becomes: the others know him by these.
        actor.hasDifferentChildAbility = own->hasDifferentChildAbility;
        actor.isChildForm = own->isChildForm;
    }
    // Comes last, since the filling above may have overwritten the strength that the versus skill
    // has let out.
    if (actor.team == Team::Allies && actor.versusSkill.isCooling()) {
        fillVersusStrength(battle.quest.allyDeck, actor);
    }
}

}  // namespace

void takeForm(Battle& battle, Actor& actor, Outcome& outcome, orders::ChangeSign sign) {
    // Must be asked before the actor is filled anew, as that replaces the id on which the answer
    // rests.
    const bool wasOther = isOtherCharacter(battle, actor);
    // A toy stays one, whatever he is behind it.
    if (actor.uniqueAbnormalState.toyTurns <= 0 || isToyKnown(battle, actor)) {
        restoreForm(battle, actor);
    }
    if (actor.team == Team::Allies) {
        setUpPassives(battle);
        refreshBonuses(battle, outcome);
    }
    const bool isOther = isOtherCharacter(battle, actor);
    using Kind = orders::ChangeKind;
    // The comparison of before and after names the change: from own to other is Replace, from
    // other to own is ReplaceBack, and no difference either way is Transform.
    outcome.entries.push_back(
        Order{&actor, orders::Change{.kind = isOther == wasOther ? Kind::Transform
                                             : isOther           ? Kind::Replace
                                                                 : Kind::ReplaceBack,
                                     .sign = sign}});
}

// None and Active are left alone; any other status goes back to waiting.
void askExceedAnew(Actor& actor) {
    ExceedStatus& status = actor.exceedSkill().exceedSkillStatus;
    if (status != ExceedStatus::None && status != ExceedStatus::Active) {
        status = ExceedStatus::Wait;
    }
}

// Unlike takeForm this neither renews passives nor reports anything. The toy is put on after the
// form, which would otherwise cover it.
void restoreForm(Battle& battle, Actor& actor) {
    fillForm(battle, actor);
    if (actor.uniqueAbnormalState.toyTurns > 0) {
        restoreToy(battle, actor);
    }
}

// The versus skill must have begun or ended its cooling before this call, because that alone
// decides which strength is filled in. Form and skills stay as they are.
void takeVersusForm(Battle& battle, Actor& actor, Outcome& outcome) {
    fillVersusStrength(battle.quest.allyDeck, actor);
    setUpPassives(battle);
    refreshBonuses(battle, outcome);
    refreshReadiness(battle, outcome);
}

void swapCharacter(Battle& battle, Actor& actor, Outcome& outcome) {
    Deck& deck = battle.quest.allyDeck;
    const auto place = static_cast<size_t>(actor.originalSlotIndex);
    // The record marked as the original form is not a partner for swapping. If no other is found,
    // nothing changes and nothing is reported.
    const auto other = std::ranges::find_if(deck.childCharacters, [&](const CharacterRecord& form) {
        return form.parentIndex == actor.originalSlotIndex && !form.isOriginalForm;
    });
    if (other == deck.childCharacters.end() || place >= deck.members.size()) {
        return;
    }
    // Each keeps the place of the other in the lists, so that the next swap leads back.
    std::swap(*other, deck.members[place]);
    // The records were exchanged whole, so owner and mark have moved along with them. Both belong
    // to the place rather than the person and are exchanged back; otherwise the next swap would
    // not find the one who has just left.
    std::swap(other->parentIndex, deck.members[place].parentIndex);
    std::swap(other->isOriginalForm, deck.members[place].isOriginalForm);
    // Passing false means that the skill always comes with the new character.
    fillActor(actor, deck.members[place],
              {.groups = groupsOfAnother(actor, false), .isOther = true});
    // Taken after the filling, so that it is the skill of the one who has come in.
    actor.firstSkillEffectId = actor.skillEffectId;
    setUpPassives(battle);
    refreshBonuses(battle, outcome);
    outcome.entries.push_back(Order{&actor, orders::Change{.kind = orders::ChangeKind::Swap}});
}

void countDownForms(Battle& battle, Outcome& outcome) {
    const auto countDown = [&](Actor& ally) {
        CharacterForm& form = ally.uniqueAbnormalState;
        // All three counters go down before anything is changed. If two of them end in the same
        // turn, the actor is filled and reported once, with both already at 0.
        const bool isSelfAgain = endsNow(form.transformTurns);
        const bool bringsEffects = endsNow(form.skillTransformTurns);
        const bool isBack = endsNow(form.changeCharacterTurns);
        if (isSelfAgain) {
            endLinkedStates(battle, form, outcome);
        }
        if (isBack) {
            askExceedAnew(ally);
        }
        if (isSelfAgain || bringsEffects || isBack) {
            takeForm(battle, ally, outcome);
        }
        if (bringsEffects) {
            // The effects are taken out of the form before they are applied, so they work once and
            // the list is free for new ones. They come after the change, so they meet the actor in
            // the form he has returned to. Whoever is blown away loses them.
            const std::vector<SkillEffect> effects = std::exchange(form.transformEffects, {});
            if (!ally.isBlownAway()) {
                applyWhole(battle, ally, effects, outcome);
            }
        }
    };
    battle.field.allies.each(countDown);
    battle.field.enemies.each(countDown);
}

// Toys have their own count, apart from countDownForms. With the turns at 0, takeForm fills the
// ally in again instead of leaving him a toy.
void countDownToys(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        if (endsNow(ally.uniqueAbnormalState.toyTurns)) {
            freeToy(battle, ally);
            takeForm(battle, ally, outcome, orders::ChangeSign::OfToy);
        }
    });
}

void endFormsOf(Battle& battle, StateKind state, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        CharacterForm& form = ally.uniqueAbnormalState;
        // The counterpart of endLinkedStates: here a state has ended and takes the form with it.
        // Only the transform turns are ended, and only in forms of the generic kind that list this
        // state.
        const bool isBound = form.transformType == static_cast<int>(EffectType::GenericTransform) &&
                             contains(form.transformLinkAbnormalStates, state);
        // The turns are set to 0 before takeForm looks for the record. A form whose turns have
        // already run out is not reported again.
        if (isBound && std::exchange(form.transformTurns, 0) != 0) {
            form.transformType = 0;
            form.transformLinkAbnormalStates.clear();
            takeForm(battle, ally, outcome);
        }
    });
}

void endForms(Battle& battle, Outcome& outcome) {
    battle.field.allies.each([&](Actor& ally) {
        CharacterForm& form = ally.uniqueAbnormalState;
        // Asked before the counters are cleared, as it depends on one of them.
        if (form.changeCharacterTurns > 0) {
            askExceedAnew(ally);
        }
        // The form in which he has begun the battle is his own.
        int none = 0;
        int& ownTurns = firstFormOf(battle, ally) ? none : form.transformTurns;
        bool isOther = false;
        for (int* const turns :
             {&ownTurns, &form.skillTransformTurns, &form.changeCharacterTurns, &form.toyTurns}) {
            // The exchange runs for every counter, even after one was found running, so none is
            // left over. Whatever ended, a single change follows.
            isOther |= std::exchange(*turns, 0) > 0;
        }
        form.transformResistsCure = false;
        if (isOther) {
            freeToy(battle, ally);
            form.transformEffects.clear();
            endLinkedStates(battle, form, outcome);
            takeForm(battle, ally, outcome);
        }
    });
}

}  // namespace Quest
