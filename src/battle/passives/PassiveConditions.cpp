/*
 * Decides whether the conditions of skills that work by themselves hold. conditionsHold joins the
 * answers of conditionHolds for one effect, and that packs battle, condition and owner into an
 * Asked, from which holds picks the test by the condition's type. These tests only read the
 * battle. countHealthTurns is the one that writes: it keeps the counts that isOldEnough compares
 * later, so it has to run with turns and changes of health before a condition that asks for some
 * turns can come true.
 */
#include "battle/passives/PassiveConditions.h"

#include <algorithm>

#include "battle/data/Contains.h"
#include "battle/passives/PassiveWalk.h"
#include "battle/rules/States.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/StateConditions.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

// Borrows everything for the length of one question. field and status fill themselves from battle,
// so the three values given by conditionHolds are enough, and battle has to stay declared before
// them. owner may be null: ask through isCaptain and hasMark, or test it first.
struct Asked {
    const Battle& battle;
    const PassiveCondition& condition;
    const Actor* owner;

    const BattleField& field = battle.field;
    const TeamStatus& status = battle.field.status;
    bool isCaptain() const { return owner && owner->parameter.isLeader; }
    bool hasMark() const { return owner && owner->hasCaptainMark(); }
    // Compared as a double, which is exact for whole numbers up to 2^53; beyond that neighbouring
    // numbers can look equal.
    bool isWithin(int64_t number) const {
        return condition.number.holds(static_cast<double>(number));
    }
};

// ---- the party's health ----

double healthShare(const TeamStatus& status, int64_t health) {
    // Both sides are converted before the division, as whole numbers would give 0 for anything
    // below full health. 1,500 of 6,000 gives 0.25, so bounds are parts of 1, not percent.
    return static_cast<double>(health) / static_cast<double>(status.totalMaxHp);
}

// Whatever is not Health is read as a share, so callers have to sort out other types first. The
// health is handed in because conditions are judged by conditionHp, but turns are counted by
// teamHp.
bool hasHealth(const PassiveCondition& condition, const TeamStatus& status, int64_t health) {
    return condition.type == PassiveConditionType::Health
               ? condition.number.holds(static_cast<double>(health))
               : condition.share.holds(healthShare(status, health));
}

// With the first tap of a turn the counts are those with which it began.
bool isOldEnough(const Asked& asked) {
    // Without a number of turns the health of the moment decides alone.
    if (!asked.condition.turns) {
        return true;
    }
    // The counts are kept with the owner, so a condition that asks for turns can't hold without
    // one.
    if (!asked.owner) {
        return false;
    }
    const PassiveSkillState& skill = asked.owner->leaderSkill;
    const auto& counts =
        asked.battle.marks.firstAttackRequested ? skill.hpBorderCountsBackup : skill.hpBorderCounts;
    // A condition that was never counted fails, even if it asks for 0 turns. With 3 asked, a count
    // of 2 fails and 3 holds.
    const auto count = counts.find(asked.condition.place);
    return count != counts.end() && count->second >= *asked.condition.turns;
}

bool hasPartyHealth(const Asked& asked) {
    return hasHealth(asked.condition, asked.status, asked.status.conditionHp) && isOldEnough(asked);
}

// ---- who stands in the party ----

// An ally with both types counts for each.
int countOfType(const BattleField& field, int type) {
    // Types 1 and 2 in one ally add one to the count of either. A sub type of None is left out, or
    // it would match a listed code of the same number.
    int count = 0;
    field.allies.each([&](const Actor& ally) {
        count += static_cast<int>(typeInForce(field, ally)) == type;
        const CharacterType subType = subTypeInForce(field, ally);
        count += subType != CharacterType::None && static_cast<int>(subType) == type;
    });
    return count;
}

// Whoever is listed twice has to be there twice.
template <class Count>
bool hasMembers(const PassiveCondition& condition, const Count& count) {
    // count tells how many members have a code. For a list of 1, 1, 2 the party needs two of code
    // 1 and one of code 2 to have all.
    const std::vector<int>& listed = condition.listed;
    using Way = PassiveCondition::Way;
    // An empty list asks for nothing, so All holds, but the other ways fail instead of holding by
    // default.
    if (listed.empty()) {
        return condition.way == Way::All;
    }
    const bool hasAll = std::ranges::all_of(
        listed, [&](int code) { return count(code) >= std::ranges::count(listed, code); });
    // NotAll holds as soon as one code falls short; the remaining way needs every count to be 0.
    // With one of code 1 and none of code 2, a list of 1, 2 meets NotAll but not that last way.
    // none_of takes the count itself as its answer, any number but 0 being true.
    return condition.way == Way::All      ? hasAll
           : condition.way == Way::NotAll ? !hasAll
                                          : std::ranges::none_of(listed, count);
}

bool hasAttributes(const Asked& asked) {
    return hasMembers(asked.condition, [&asked](int attribute) {
        return asked.field.allies.count([attribute](const Actor& ally) {
            return static_cast<int>(ally.attributeInForce()) == attribute;
        });
    });
}

bool hasTypes(const Asked& asked) {
    return hasMembers(asked.condition,
                      [&asked](int type) { return countOfType(asked.field, type); });
}

bool isOfListedAttribute(const Asked& asked, const Actor& actor) {
    return contains(asked.condition.listed, actor.attributeInForce());
}

// Either type is enough, and None as sub type never matches, even if its number is listed.
bool isOfListedType(const Asked& asked, const Actor& actor) {
    const CharacterType subType = subTypeInForce(asked.field, actor);
    return contains(asked.condition.listed, typeInForce(asked.field, actor)) ||
           (subType != CharacterType::None && contains(asked.condition.listed, subType));
}

// All asks for a listed captain, any other way for one who is not listed. A missing captain counts
// as not listed, and an empty list fails both ways.
bool isCaptainListed(const Asked& asked, bool (*isListed)(const Asked&, const Actor&)) {
    const Actor* const captain = asked.field.captain();
    const bool isMeant = asked.condition.way == PassiveCondition::Way::All;
    return !asked.condition.listed.empty() && isMeant == (captain && isListed(asked, *captain));
}

// Compared with the number of places, not of allies, so a party with fewer members fails, as does
// one with somebody blown away.
bool isWholePartyOfTypes(const Asked& asked) {
    return asked.field.allies.count([&asked](const Actor& ally) {
        return !ally.isBlownAway() && isOfListedType(asked, ally);
    }) == Party::PLACES;
}

// ---- what the party has done ----

// Counted from the first tap, or back from the last that can be made: 0 and below.
bool isTappedInOrder(const Asked& asked) {
    // Orders count from 0 and listed entries from 1, so entry 1 means order 0. Below 0 there is no
    // tap to speak of, and -1 stands in for a missing owner.
    const int order = asked.owner ? asked.owner->status.tapOrder : -1;
    if (order < 0) {
        return false;
    }
    int most = asked.field.allies.count(
        [&asked](const Actor& ally) { return canStrike(asked.battle, ally); });
    // A limit in force can only lower the number: 5 who can strike and a limit of 3 give 3, while
    // a limit of 8 leaves 5.
    const AbnormalState& limit = asked.status.state(StateKind::TapLimit);
    most = limit.isInForce() ? std::min(most, limit.count) : most;
    // One fitting entry is enough. With order 2 and most 5, entry 3 fits from the front and entry
    // -3 from the back, as 5 - 3 is 2.
    return std::ranges::any_of(asked.condition.listed, [=](int entry) {
        return entry >= 1 ? entry == order + 1 : order == most + entry;
    });
}

bool hasStock(const Asked& asked) {
    if (!asked.hasMark()) {
        return false;
    }
    constexpr int kDamageTaken = 1;
    const std::vector<int>& kinds = asked.condition.listed;
    const PassiveSkillState& skill = asked.owner->leaderSkill;
    // An empty list or a negative kind means kind 0. A kind beyond the stored values has a stock
    // of 0, which may still lie within the bounds.
    const auto kind = static_cast<size_t>(kinds.empty() ? 0 : std::max(0, kinds.front()));
    // Once the first attack is requested, damage taken is read from resumeStockValue instead of
    // the running stock.
    const int64_t stock = kind == kDamageTaken && asked.battle.marks.firstAttackRequested
                              ? skill.resumeStockValue
                          : kind < skill.stockValues.size() ? skill.stockValues[kind]
                                                            : 0;
    // With neither bound the condition fails, whatever the stock.
    const bool hasBounds = asked.condition.least || asked.condition.most;
    return hasBounds && asked.condition.number.holds(static_cast<double>(stock));
}

// ---- supporters ----

const PassiveSkillState* supportOf(const Asked& asked) {
    const Actor* const supporter = asked.owner ? asked.owner->supportActor.get() : nullptr;
    return supporter && supporter->hasSupportSkill ? &supporter->supportSkill : nullptr;
}

// ---- states and territories ----

bool hasStateCount(const Asked& asked) {
    // As they are now, also amid a skill, whose own conditions go by those from before it.
    const StateCounts counts = countStates(asked.status);
    // Any side other than Allies is answered with the states of the enemies.
    return asked.isWithin(asked.condition.side == Team::Allies ? counts.allies : counts.enemies);
}

bool hasTerritory(const Asked& asked) {
    if (!asked.owner) {
        return false;
    }
    using Kind = Territory::Kind;
    const PassiveCondition& condition = asked.condition;
    const auto any = [&asked](const auto& test) {
        return std::ranges::any_of(asked.field.territories, test);
    };
    // Lists count the types without a gap.
    const auto isOfType = [](int listed) {
        // The listed number is turned into a type once, before the territories are searched. A
        // number that gives None matches nothing, not even a territory without a type.
        return [type = typeOfIndex(listed)](const Territory& territory) {
            return type != CharacterType::None && territory.characterType == type;
        };
    };
    const auto isOfAttribute = [](int listed) {
        // 0 is no attribute here, so it can't match a territory that has none.
        return [listed](const Territory& territory) {
            return listed != 0 && static_cast<int>(territory.attribute) == listed;
        };
    };
    const auto isOfSide = [&condition](const Territory& territory) {
        // Without a side this matches nothing, which is why the branch for needsAll below has to
        // let None pass by itself.
        return condition.side != Team::None &&
               territory.type == (condition.side == Team::Allies ? Kind::AllAllies : Kind::Enemy);
    };
    const auto hasType = [&](int type) { return any(isOfType(type)); };
    const auto hasAttribute = [&](int attribute) { return any(isOfAttribute(attribute)); };
    // Different territories may meet the different needs. If nothing is listed and no side is
    // given, needsAll makes the condition hold and its absence makes it fail, as all_of is true of
    // an empty list and any_of is not.
    return condition.needsAll
               ? std::ranges::all_of(condition.listed, hasType) &&
                     std::ranges::all_of(condition.attributes, hasAttribute) &&
                     (condition.side == Team::None || any(isOfSide))
               : std::ranges::any_of(condition.listed, hasType) ||
                     std::ranges::any_of(condition.attributes, hasAttribute) || any(isOfSide);
}

bool hasFormidableEnemy(const BattleField& field) {
    // Any number of turns but 0 counts, also one below 0.
    return field.enemies.find([](const Actor& enemy) {
        return !enemy.isBlownAway() && enemy.abnormalState.formidableTurns != 0;
    });
}

// While the party attacks, as many count as there were at first.
int enemiesLeft(const Asked& asked) {
    return asked.status.useEnemyCountAtAttack ? asked.status.enemyCountAtAttack
                                              : asked.field.enemies.count(&Actor::isLeft);
}

// Cases that need the owner test for him themselves and fail without one, apart from the negated
// ones. There is no default, so compilers can point out a new type without a case; at run time an
// unknown type fails.
bool holds(PassiveConditionType type, const Asked& a) {
    using T = PassiveConditionType;
    const PassiveSkillState* const support = supportOf(a);
    // Waves are stored from 0 and conditions count from 1: a stored 2 is wave 3.
    const int wave = a.battle.progress.wave + 1;
    switch (type) {
    case T::None:
    case T::Always:
    case T::AlwaysToo: return true;
    case T::HealthShare:
    case T::Health: return hasPartyHealth(a);
    case T::Attributes: return hasAttributes(a);
    case T::Types: return hasTypes(a);
    case T::CaptainAttribute: return isCaptainListed(a, isOfListedAttribute);
    case T::CaptainType: return isCaptainListed(a, isOfListedType);
    case T::UsedSkills: return hasUsedOneOf(a.field, a.condition.listed);
    case T::CaptainExchange: return a.isCaptain() && a.status.isInForce(StateKind::CaptainExchange);
    case T::CaptainEnhanced:
        return a.hasMark() && a.owner->abnormalState.leaderSkillEnableTurns > 0;
    case T::TapOrder: return isTappedInOrder(a);
    case T::WholePartyOfTypes: return isWholePartyOfTypes(a);
    case T::TurnDamage: return a.isWithin(a.battle.taps.damage.total);
    case T::SupporterSawSkill: return support && support->usedSkillTypeConditionResult;
    case T::SupporterSawEnemysSkill: return support && support->supportTargetStateTaken;
    case T::Wave: return a.isWithin(wave);
    case T::LastWave: return a.battle.isLastWave();
    // Both support conditions hold only until supportWaveConditionChecked is set. This one also
    // needs a first wave, and holds from it onwards.
    case T::SupportFromWave:
        return !a.status.supportWaveConditionChecked && a.condition.least &&
               wave >= *a.condition.least;
    case T::SupportInLastWave:
        return a.battle.isLastWave() && !a.status.supportWaveConditionChecked;
    case T::Stock: return hasStock(a);
    case T::Formidable: return hasFormidableEnemy(a.field);
    case T::EnemyCount: return a.isWithin(enemiesLeft(a));
    case T::KillsAndTurns:
        return a.hasMark() && a.isWithin(a.owner->leaderSkill.turnElapsedAndEnemyKilledCount);
    case T::IsCaptain: return a.isCaptain();
    case T::IsNoCaptain: return !a.isCaptain();
    case T::Awakened:
        return a.isCaptain() && a.owner->leaderSkill.awakenCount > 0 &&
               a.isWithin(a.owner->leaderSkill.awakenValue);
    // Not the plain opposite of Awakened: without an owner both fail, and so they do for an
    // awakened captain whose awakenValue is out of bounds. A member who is no captain always meets
    // this one.
    case T::NotAwakened: return a.owner && (!a.isCaptain() || a.owner->leaderSkill.awakenCount < 1);
    case T::StatesAsGiven: return hasStatesAsGiven(a.battle, a.condition.stateQuery);
    case T::NoStates: return !hasStates(a.battle, a.condition.listed, a.condition.needsAll);
    case T::StateCount: return hasStateCount(a);
    case T::Territory: return hasTerritory(a);
    // Without an owner hasTerritory is false, so this condition holds.
    case T::NoTerritory: return !hasTerritory(a);
    // If no exceed needs are given, needsAll itself becomes the answer.
    case T::Exceed: return areMet(a.battle, a.condition.exceed, a.condition.exceed.needsAll);
    case T::MemberTags: return membersHaveTags(a.field, a.condition.tags) == true;
    case T::NoMemberTags: return membersHaveTags(a.field, a.condition.tags) == false;
    case T::TotalCost:
        return a.battle.quest.allyDeck.costsWithin(a.condition.listed,
                                                   a.condition.way == PassiveCondition::Way::All);
    case T::EnemyTags: return enemyHasTags(a.field, a.condition.tags) == true;
    case T::NoEnemyTags: return enemyHasTags(a.field, a.condition.tags) == false;
    }
    return false;
}

// How many needs there are, and how many of them are met.
struct Needs {
    int asked = 0;
    int met = 0;

    void ask(bool isMet) {
        ++asked;
        met += isMet;
    }
    // What exceed skills have switched on against what is said about it.
    template <class Code>
    void ask(const std::vector<Code>& active, int count, const std::vector<int>& listed,
             bool needsAll) {
        // A count of 0 and an empty list ask nothing; given both, they are two separate needs.
        // With 1 and 2 active, a count of 2 is met, but a list of 1, 3 only if needsAll is false.
        if (count > 0) {
            ask(static_cast<int>(active.size()) >= count);
        }
        if (!listed.empty()) {
            const auto isActive = [&active](int code) {
                return contains(active, static_cast<Code>(code));
            };
            ask(needsAll ? std::ranges::all_of(listed, isActive)
                         : std::ranges::any_of(listed, isActive));
        }
    }
};

}  // namespace

bool conditionHolds(const Battle& battle, const PassiveCondition& condition, const Actor* owner) {
    return holds(condition.type, {battle, condition, owner});
}

bool conditionsHold(const Battle& battle, const PassiveEffect& effect, const Actor* owner) {
    const auto holds = [&](const PassiveCondition& condition) {
        return conditionHolds(battle, condition, owner);
    };
    // An effect without conditions holds, unless it needs one condition: then there is none to be
    // found and it fails.
    return effect.needsOneCondition ? std::ranges::any_of(effect.conditions, holds)
                                    : std::ranges::all_of(effect.conditions, holds);
}

bool areMet(const Battle& battle, const ExceedNeeds& needs, bool otherwise) {
    const ExceedEffects& exceed = battle.field.status;
    Needs all;
    // This count goes by attributes and types together: two attributes and one type meet a count
    // of 3.
    if (needs.count > 0) {
        all.ask(static_cast<int>(exceed.exceedAttributes.size() + exceed.exceedTypes.size()) >=
                needs.count);
    }
    all.ask(exceed.exceedAttributes, needs.attributeCount, needs.attributes, needs.needsWholeLists);
    all.ask(exceed.exceedTypes, needs.typeCount, needs.types, needs.needsWholeLists);
    // With 3 needs asked and 2 met, the answer is false if all are needed and true otherwise.
    return all.asked == 0 ? otherwise : needs.needsAll ? all.met == all.asked : all.met > 0;
}

int totalCost(const BattleField& field, bool withFriend) {
    int cost = 0;
    field.allies.each([&](const Actor& ally) {
        const bool isFriend = ally.parameter.isFriendLeader || ally.parameter.isGuestLeader;
        if (isFriend && !withFriend) {
            return;
        }
        // Supporters are found by the original slot, which may have none. A member of cost 30 with
        // a supporter of 12 adds 42; a friend of cost 40 adds 40 with or without a supporter, or
        // nothing if friends are left out.
        const Actor* const supporter = field.supports.at(ally.originalSlotIndex);
        cost += ally.parameter.cost + (supporter && !isFriend ? supporter->parameter.cost : 0);
    });
    return cost;
}

int countedMembers(const BattleField& field, const PassiveEffect& effect) {
    return field.allies.count([&](const Actor& ally) {
        return !ally.isBlownAway() && reaches(field, effect.counted, ally, nullptr);
    });
}

bool hasUsedOneOf(const BattleField& field, const std::vector<int>& skills) {
    return field.allies.find([&skills](const Actor& ally) {
        const CharacterStatus& own = ally.status;
        // The three ways of use count alike, and the id compared is that of the skill the ally has
        // now.
        const bool hasUsed =
            own.usedSkill || own.usedSkillBySpecificCondition || own.usedSkillByAutoActivate;
        return ally.hasSkill && hasUsed && contains(skills, ally.skill.skillId);
    });
}

void countHealthTurns(Battle& battle, bool isNewTurn) {
    const TeamStatus& status = battle.field.status;
    battle.field.allies.each([&](Actor& ally) {
        // Counts of a silenced or absent captain are neither raised nor reset; they go on from
        // where they stood.
        if (!ally.hasCaptainMark() || !ally.isOnField() || isSilenced(ally)) {
            return;
        }
        for (const PassiveEffect& effect :
             battle.evaluators.captains[ally.originalSlotIndex].effects) {
            for (const PassiveCondition& condition : effect.conditions) {
                const bool isAboutHealth = condition.type == PassiveConditionType::Health ||
                                           condition.type == PassiveConditionType::HealthShare;
                if (!isAboutHealth || !condition.turns) {
                    continue;
                }
                // Created as 0 at first sight. isOldEnough looks it up by the same place, so two
                // conditions of a captain with one place would share a count.
                int& count = ally.leaderSkill.hpBorderCounts[condition.place];
                const bool holds = hasHealth(condition, status, status.teamHp);
                // Only a new turn raises the count, and only a change of health within a turn
                // resets it. From 2, a new turn with the health as asked gives 3; a blow that
                // breaks the condition then gives 0. A new turn without the health as asked leaves
                // the count alone, so calls at changes of health must not be left out.
                count = holds ? count + isNewTurn : isNewTurn ? count : 0;
            }
        }
    });
}

}  // namespace Quest
