#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/data/EffectType.h"
#include "battle/data/Meanwhile.h"
#include "battle/data/StateKind.h"

namespace Quest {

class Actor;
struct Battle;
struct Outcome;
struct SkillEffect;
struct TeamStatus;

// The party has all the good states that it may have.
bool hasAllAdvantages(const Battle& battle);
// For that reason, or since an enemy forbids it, no more of them can come.
bool refusesAdvantages(const Battle& battle);

// What takes effect while this lasts comes together: there was room for all of it, or for none.
class Together {
public:
    // A skill counts anew what there is, also where it comes with something else.
    explicit Together(Battle& battle, bool countsAnew = false);

private:
    Meanwhile<std::optional<bool>> m_foundFull;
};

// Which state an effect gives now: none where somebody is immune or no more good ones may come.
StateKind stateOf(const Battle& battle, const Actor& user, const SkillEffect& effect);
// The same, though no more good ones may come: what strengthens one in force needs no room.
StateKind stateWithoutLimit(const Battle& battle, const Actor& user, const SkillEffect& effect);
// States of these effects name whose attacks they are for, who may come only with the next wave.
bool isAgainstAttackers(EffectType type);
// Whether the state can be given to the character, or a new one takes the place of the old.
bool canSetState(const Battle& battle, const Actor& user, const SkillEffect& effect,
                 const Actor& target);
// Whether the effect's state was set. For special actions the caller names its kind.
bool setState(Battle& battle, Actor& user, const SkillEffect& effect, Outcome& outcome);
bool setState(Battle& battle, Actor& user, const SkillEffect& effect, StateKind kind,
              Outcome& outcome);
// Resistances to a type or attribute, in percent, add up; each part has turns of its own. Above 0
// they protect the enemies.
bool addResistance(Battle& battle, const Actor& user, const SkillEffect& effect, StateKind kind,
                   int64_t percent, Outcome& outcome);
// More damage to who ails has two states: as which of them it comes; none where one keeps it out.
StateKind placeForAilments(const TeamStatus& status, const std::vector<int>& ailments,
                           bool isForced = false);
// With these the skills of captains are to be weighed anew.
bool changesBonuses(StateKind state);

}  // namespace Quest
