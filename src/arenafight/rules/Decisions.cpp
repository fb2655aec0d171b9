/*
 * Turns a fighter's turn into a queue of motions. decide tries a skill if the gauge is full, then
 * the act of his current behaviour, then a plain attack, and a Decision writes the walk, the deed
 * and the step back into the queue. Targets are picked by kind of effect, by a taunt or by merit,
 * and for skills and acts it is tested whether the effects would touch somebody from beside the
 * target. The gauge and the behaviour move on when the turn is over; a fruitless attack leaves the
 * behaviour as it is. findSkillTarget serves captains too.
 */
#include "arenafight/rules/Decisions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "arenafight/rules/Attacks.h"
#include "arenafight/rules/Cells.h"
#include "arenafight/rules/Cut.h"
#include "arenafight/rules/Health.h"
#include "arenafight/rules/Kinds.h"
#include "arenafight/rules/Motions.h"
#include "arenafight/rules/Order.h"
#include "arenafight/rules/Skills.h"
#include "arenafight/rules/Values.h"
#include "arenafight/state/Field.h"

namespace arenafight {
namespace {

constexpr int kMostAttempts = 5;
constexpr float kUsualFactor = 1;
constexpr float kLightFactor = 0.6f;

// Right wins if the target lies further right, or at the same x with a greater y; the very same
// place gives left.
Facing facingFrom(const Place& from, const Place& to) {
    return to.x > from.x || (to.x == from.x && to.y > from.y) ? Facing::Right : Facing::Left;
}

// Whom he fights; confused fighters turn against their own.
Team prey(const Fighter& fighter) {
    return fighter.has(State::Confused) ? fighter.team : opponentOf(fighter.team);
}

Place wholePlace(const Place& place) {
    return {std::trunc(place.x), std::trunc(place.y)};
}

// One decision of one fighter, as it fills his queue. His cell changes with each planned step, his
// place only in the ticks that follow.
class Decision {
public:
    Decision(FightState& fight, Fighter& fighter, bool isParalysed)
        : m_fight(fight), m_self(fighter), m_isParalysed(isParalysed) {}

    void failWithSkill() {
        clear();
        if (const auto cell = freeNeighbour(m_fight, m_self, m_self.cell, m_self.facing)) {
            step(*cell, false);
        }
        add({.kind = MotionKind::Fail});
        close();
    }

    void useSkill(const Fighter& target) {
        clear();
        // Goes by the target's place, since his cell may already be the end of steps he has yet to
        // walk.
        approach(target, cellAt(m_fight.stage(), target.place), true);
        add({.kind = MotionKind::Skill});
        m_fight.skillUser = m_self.id;
        // After helping his own team he stays beside the target, and a held fighter doesn't step
        // back either.
        if (target.team != m_self.team && !m_self.isHeld) {
            stepBack();
        }
        close();
    }

    void act(const Fighter& target) {
        clear();
        if (&target != &m_self) {
            approach(target, target.cell, false);
        }
        // Paralysis replaces the act alone; the walk there and the step back remain.
        if (m_isParalysed) {
            add({.kind = MotionKind::Paralysed});
        } else {
            add({.kind = MotionKind::Act,
                 .behaviour = m_self.behaviour,
                 .isConfused = m_self.has(State::Confused)});
        }
        if (target.team != m_self.team) {
            stepBack();
        }
        close();
    }

    // Answers whether his turn is over.
    bool attack(float factor) {
        // While a standing boss is first in the order, others hold back. This comes before clear,
        // so the queue stays as it was and the turn isn't counted as fruitless.
        const FighterId first = m_fight.order.empty() ? NOBODY : m_fight.order.front().who;
        if (first != NOBODY && first != m_self.id && m_fight[first].isBoss &&
            m_fight[first].stands()) {
            return false;
        }
        clear();
        // If his old target is still in reach, he strikes from where he stands, without a way to
        // walk or a step back.
        const FighterId near = targetInReach();
        if (near != NOBODY && near == m_self.target) {
            poison();
            strike(near, factor);
            close();
            return true;
        }
        const FighterId target = chooseTarget();
        const bool isOver = target != NOBODY ? attackFar(target, factor) : attackNobody();
        // As the first in the order he would keep everybody else from his turn for ever.
        if (!isOver && ++m_self.fruitlessTurns >= kMostAttempts) {
            beginAnew(m_self);
        }
        return isOver;
    }

private:
    void clear() {
        m_self.isLocked = false;
        // The new motions must be added after this, as the old queue is replaced by an empty one.
        startAnew(m_fight, m_self, {});
    }

    void add(const Motion& motion) { enqueue(m_fight, m_self, motion); }

    void close() {
        add({.kind = MotionKind::Finish});
        add({.kind = MotionKind::Wait});
    }

    // Onto a taken cell only if it has to be.
    void step(const Cell& cell, bool isForced) {
        // A refused step is left out without an error, and the plan goes on with the next one.
        if (!exists(m_fight.stage(), cell) || (!isForced && standingOn(m_fight, cell) != NOBODY)) {
            return;
        }
        // Set at once, so that later steps and the searches of others reckon with the end of the
        // plan. The facing is taken from the place where he is now, not from the cell before.
        m_self.cell = cell;
        walkTo(placeOf(cell), facingFrom(m_self.place, placeOf(cell)));
    }

    void walkTo(const Place& place, Facing facing) {
        // exchange hands the flag to the first walk and clears it, so one walk of a way is marked
        // as the start of a run.
        add({.kind = MotionKind::Walk,
             .facing = facing,
             .to = place,
             .startsRun = std::exchange(m_startsRun, false)});
    }

    static bool isLong(const Place& from, const Place& to) {
        constexpr double kShort = 1.5;
        return distance(from, to) > kShort;
    }

    // Reckons from the cell where the planned steps end, so it has to be called after them.
    void stepBack() { step(cellToRetreatTo(m_fight, m_self.team, m_self.cell), false); }

    // Along the free cells of a way, and in any case onto its end.
    void walk(const Cell& goal, const std::optional<Cell>& end) {
        if (!exists(m_fight.stage(), m_self.cell) || !exists(m_fight.stage(), goal)) {
            return;
        }
        m_startsRun = isLong(placeOf(m_self.cell), placeOf(goal));
        // The way begins with his own cell. step refuses it because he stands there himself, and
        // cells of others are passed over in the same manner.
        for (const Cell& cell : findWay(m_fight, m_self.team, m_self.cell, goal)) {
            step(cell, false);
        }
        if (end) {
            // Forced, so he ends here even if no way was found or somebody stands on the cell.
            step(*end, true);
        }
        // If no step was queued, the flag would otherwise mark a later walk, such as the step
        // back.
        m_startsRun = false;
    }

    // Next to whom a skill is for.
    void approach(const Fighter& target, const Cell& cell, bool toItsPlace) {
        // If all neighbours are taken, he goes to a free cell on the side of the target's team.
        // The way then leads to the target's cell for an act, but straight to that end for a
        // skill.
        const auto neighbour = freeNeighbour(m_fight, m_self, cell, m_self.facing);
        const Cell end = neighbour ? *neighbour : freeCellBehind(m_fight, target.team, cell);
        walk(neighbour || toItsPlace ? end : cell, end);
    }

    void poison() {
        if (m_self.has(State::Poisoned)) {
            add({.kind = MotionKind::Poison});
        }
    }

    void strike(FighterId id, float factor) {
        // Returns before the target is locked or an attacker is counted, since no Attack motion
        // follows whose end would undo it.
        if (m_isParalysed) {
            add({.kind = MotionKind::Paralysed});
            return;
        }
        Fighter& target = m_fight[id];
        // The way back leads to the middle of his planned cell, or to his present place in whole
        // points if that cell is off the stage.
        const Place home =
            exists(m_fight.stage(), m_self.cell) ? placeOf(m_self.cell) : wholePlace(m_self.place);
        const Facing facing = facingFrom(home, wholePlace(target.place));
        // Counted when the attack is queued, not when it begins, so that others who decide
        // meanwhile see it. endAttack takes one off again.
        if (target.isBoss) {
            target.attackers =
                std::min(target.attackers + 1, static_cast<int>(target.timers.size()));
        }
        target.isLocked = true;
        const Place place = placeOfAttack(m_self, target);
        m_startsRun = isLong(home, place);
        // Moves his place but not his cell: for the searches he stays at home while he strikes.
        walkTo(place, facing);
        const Facing ahead = homeFacing(m_self.team);
        add({.kind = MotionKind::Attack,
             .facing = m_self.has(State::Confused) ? reversed(ahead) : ahead,
             .target = id,
             .factor = factor,
             .behaviour = m_self.behaviour});
        // Whether the target can strike back is asked now; the Counter must come right after the
        // Attack and before the walk home.
        if (target.team != m_self.team && canStrikeBack(target)) {
            add({.kind = MotionKind::Counter, .target = id});
        }
        // Keeps the facing of the way there, so he doesn't turn round to go home.
        walkTo(home, facing);
    }

    // To a chosen target; strikes whoever is in reach there.
    bool attackFar(FighterId id, float factor) {
        const Fighter& target = m_fight[id];
        const bool looksRight = (m_self.team == Team::Own) != m_self.has(State::Confused);
        const Facing facing = looksRight ? Facing::Right : Facing::Left;
        // Looks for a free cell first. If there is none and the target isn't busy, he may share a
        // cell with somebody and steps back from it afterwards.
        std::optional<Cell> end = cellToStrikeFrom(m_fight, m_self, target.cell, facing, true);
        bool isShared = false;
        if (!end && !target.isBusy()) {
            end = cellToStrikeFrom(m_fight, m_self, target.cell, facing, false);
            isShared = end.has_value();
        }
        // Without any cell to strike from, he walks towards the target itself as far as cells are
        // free.
        walk(end.value_or(target.cell), end);
        // A paralysed fighter needs nobody in reach: strike just queues Paralysed, and his turn is
        // over.
        const FighterId near = m_isParalysed ? id : targetInReach();
        const bool reaches = near != NOBODY;
        if (reaches) {
            poison();
            strike(near, factor);
        } else {
            // Forgotten, so that the next search isn't bound to somebody he couldn't reach.
            m_self.target = NOBODY;
        }
        if (reaches || isShared) {
            stepBack();
        }
        close();
        return reaches;
    }

    // The last of a team who is confused hasn't even a fellow to strike.
    bool attackNobody() {
        const auto isStanding = [this](FighterId id) { return !m_fight[id].hasFallen(); };
        // Counts himself, so 1 means that he is alone. If he is confused as well, his turn ends
        // without a blow; in other cases he waits and the turn counts as fruitless.
        const bool isLast = std::ranges::count_if(m_fight.everybody(m_self.team), isStanding) == 1;
        const bool isOver = m_self.has(State::Confused) && isLast;
        if (isOver) {
            if (const auto cell = freeNeighbour(m_fight, m_self, m_self.cell, m_self.facing)) {
                step(*cell, false);
            }
            poison();
        }
        add({.kind = MotionKind::Wait});
        return isOver;
    }

    FighterId tauntingOne() const {
        for (const FighterId id : m_fight.field[prey(m_self)]) {
            // The first standing taunter decides. If he can't be attacked or is the fighter
            // himself, no other taunter is looked for.
            if (m_fight[id].stands() && m_fight[id].has(State::Taunting)) {
                return id != m_self.id && canBeAttacked(m_fight, id) ? id : NOBODY;
            }
        }
        return NOBODY;
    }

    FighterId targetInReach() const {
        constexpr std::array<Cell, 4> kAhead{{{1, 0}, {1, -1}, {1, 1}, {0, 1}}};
        constexpr std::array<Cell, 4> kBehind{{{-1, 0}, {-1, 1}, {-1, -1}, {0, -1}}};
        // A taunter counts as in reach however far away he is.
        if (const FighterId taunting = tauntingOne(); taunting != NOBODY) {
            return taunting;
        }
        const bool looksRight = (m_self.team == Team::Own) != m_self.has(State::Confused);
        // The order of the cells comes before the order of the fighters: someone straight ahead is
        // taken before someone aslant. The stride stretches the columns, as in cellToStrikeFrom.
        for (const Cell& offset : looksRight ? kAhead : kBehind) {
            const Cell cell{m_self.cell.column + offset.column * m_self.stride(),
                            m_self.cell.row + offset.row};
            for (const FighterId id : m_fight.field[prey(m_self)]) {
                if (id != m_self.id && m_fight[id].cell == cell && canBeAttacked(m_fight, id)) {
                    return id;
                }
            }
        }
        return NOBODY;
    }

    // How well somebody fits what he looks for; nothing for an unknown type.
    std::optional<int64_t> meritOf(const Fighter& other) const {
        // The greatest merit wins, so health and distance are negated where less is better.
        // Distance is compared in hundredths of a point: 12.345 becomes -1234.
        switch (m_self.description->targetType) {
        case 1: return -other.health;
        case 2: return other.health;
        case 3: {
            constexpr double kExactness = 100;
            return -cut(pointsBetween(wholePlace(m_self.place), wholePlace(other.place)) *
                        kExactness);
        }
        case 4: return attackOf(other);
        case 5: return armourOf(other);
        case 6: return speedOf(other);
        case 8: return other.greatestHealth - other.health;
        default: return std::nullopt;
        }
    }

    // The old target wins, else the best; of equal ones the first.
    template <class Test>
    FighterId bestTarget(Test&& test) const {
        FighterId best = NOBODY;
        std::optional<int64_t> most;
        for (const FighterId id : m_fight.field[prey(m_self)]) {
            // The test comes before the old target is favoured, so he loses his preference once he
            // fails it.
            if (id == m_self.id || !test(id)) {
                continue;
            }
            if (id == m_self.target) {
                return id;
            }
            const std::optional<int64_t> merit = meritOf(m_fight[id]);
            // With an unknown type nobody has a merit, and then none but the old target can be
            // chosen.
            if (merit && (!most || *merit > *most)) {
                most = merit;
                best = id;
            }
        }
        return best;
    }

    FighterId chooseTarget() {
        m_self.target = findTarget();
        return m_self.target;
    }

    FighterId findTarget() const {
        if (const FighterId taunting = tauntingOne(); taunting != NOBODY) {
            return taunting;
        }
        const int front = frontColumn(m_fight, prey(m_self));
        const FighterId best = bestTarget([&](FighterId id) {
            const int column = m_fight[id].cell.column;
            // The front row and one column behind it: with the others' front at column 5, an own
            // fighter may choose columns up to 6; with the own front at 4, an opponent may choose
            // from 3 on.
            return canBeAttacked(m_fight, id) &&
                   (m_self.team == Team::Own ? column <= front + 1 : column >= front - 1);
        });
        // If nobody there fits, the second search drops the column and asks only that he stands
        // and isn't busy.
        return best != NOBODY ? best : bestTarget([this](FighterId id) {
            return m_fight[id].stands() && !m_fight[id].isBusy();
        });
    }

    FightState& m_fight;
    Fighter& m_self;
    bool m_isParalysed;
    // The next step is the first of a long way, and is told so.
    bool m_startsRun = false;
};

// The one of a team who stands furthest towards the other; of equal ones the last.
FighterId foremost(const FightState& fight, Team team, const FighterList& excluded) {
    constexpr int kFurthestRight = 2048;
    FighterId found = NOBODY;
    int best = team == Team::Own ? 0 : kFurthestRight;
    for (const FighterId id : fight.field[team]) {
        const float x = fight[id].place.x;
        const bool isBetter =
            team == Team::Own ? x >= static_cast<float>(best) : x <= static_cast<float>(best);
        if (fight[id].stands() && !excluded.contains(id) && isBetter) {
            found = id;
            // The fraction is dropped, which matters for near equals: in the own team somebody at
            // 100.2 replaces an earlier one at 100.9, since 100 is kept of him.
            best = static_cast<int>(x);
        }
    }
    return found;
}

// Looking for him makes a fighter forget whom he attacks.
FighterId mostWounded(const FightState& fight, Fighter& fighter, Team team,
                      const FighterList& excluded) {
    FighterId found = NOBODY;
    // Starts below 0 so that an unhurt fighter, with a loss of 0, can be found. Of equal losses
    // the first stays.
    int most = -1;
    fighter.target = NOBODY;
    for (const FighterId id : fight.field[team]) {
        const int loss = fight[id].greatestHealth - fight[id].health;
        if (fight[id].stands() && !excluded.contains(id) && loss > most) {
            found = id;
            most = loss;
        }
    }
    return found;
}

const Effect* firstHealing(const std::vector<Effect>& effects) {
    const auto healing =
        std::ranges::find_if(effects, [](const Effect& effect) { return isHealing(effect.kind); });
    return healing == effects.end() ? nullptr : &*healing;
}

bool hasHarm(const std::vector<Effect>& effects) {
    return std::ranges::any_of(effects, [](const Effect& effect) { return isHarm(effect.kind); });
}

FighterId approachedBySkill(FightState& fight, Fighter& fighter, const std::vector<Effect>& effects,
                            const FighterList& excluded) {
    const Team other = opponentOf(fighter.team);
    // Harm decides before healing, and healing before the side of the first effect. A skill that
    // heals just its user comes to that last rule.
    if (hasHarm(effects)) {
        return foremost(fight, other, excluded);
    }
    const Effect* const healing = firstHealing(effects);
    if (healing && !healing->whom.isSelf) {
        return mostWounded(fight, fighter, fighter.team, excluded);
    }
    const bool isForOthers = !effects.empty() && effects.front().whom.side == Side::Enemy;
    return effects.empty() ? NOBODY : foremost(fight, isForOthers ? other : fighter.team, excluded);
}

FighterId approachedByAct(FightState& fight, Fighter& fighter, const std::vector<Effect>& effects) {
    const Team other = opponentOf(fighter.team);
    if (hasHarm(effects)) {
        return foremost(fight, other, {});
    }
    const Effect* const healing = firstHealing(effects);
    // Without harm or healing there is no target, and decide goes on to a plain attack.
    if (!healing) {
        return NOBODY;
    }
    if (healing->whom.isSelf) {
        return fighter.id;
    }
    FighterList excluded;
    const bool isConfused = fighter.has(State::Confused);
    if (isConfused) {
        excluded.push_back(fighter.id);
    }
    // Confusion makes him heal the most wounded of the opponents.
    return mostWounded(fight, fighter, isConfused ? other : fighter.team, excluded);
}

// Whether effects would touch somebody if he stood next to a cell.
bool wouldTouchFrom(FightState& fight, Fighter& fighter, const std::vector<Effect>& effects,
                    const Cell& cell, Facing facing, bool isConfused) {
    const auto neighbour = freeNeighbour(fight, fighter, cell, facing);
    if (!neighbour) {
        return false;
    }
    // wouldTouch measures from the fighter's place, so he is put beside the cell for the test. The
    // old place must be back before the return, as nothing has been walked yet.
    const Place place = std::exchange(fighter.place, placeOf(*neighbour));
    const bool touches = wouldTouch(fight, fighter, effects, isConfused);
    fighter.place = place;
    return touches;
}

FighterId findActTarget(FightState& fight, Fighter& fighter, const Behaviour& behaviour) {
    if (behaviour.kind == static_cast<int>(BehaviourKind::Attack)) {
        return NOBODY;
    }
    const FighterId id = approachedByAct(fight, fighter, behaviour.effects);
    return id != NOBODY && wouldTouchFrom(fight, fighter, behaviour.effects, fight[id].cell,
                                          fighter.facing, fighter.has(State::Confused))
               ? id
               : NOBODY;
}

float factorOf(const Behaviour& behaviour) {
    return behaviour.kind == static_cast<int>(BehaviourKind::OwnFactor) ? behaviour.factor
           : behaviour.kind == static_cast<int>(BehaviourKind::Light)   ? kLightFactor
                                                                        : kUsualFactor;
}

// Answers whether his skill was his act.
bool useFullGauge(FightState& fight, Fighter& fighter, Decision& decision) {
    // A confused fighter loses his turn with the skill: he steps aside, fails, and begins anew as
    // if he had used it.
    if (fighter.has(State::Confused)) {
        decision.failWithSkill();
        beginAnew(fighter);
        if (fighter.isHeld) {
            endLastAct(fight, fighter);
        }
        return true;
    }
    const FighterId target = findSkillTarget(fight, fighter);
    // Without a target he doesn't begin anew, and decide goes on to his usual act.
    if (target != NOBODY) {
        decision.useSkill(fight[target]);
        beginAnew(fighter);
    }
    return target != NOBODY;
}

}  // namespace

FighterId findSkillTarget(FightState& fight, Fighter& fighter) {
    if (!fighter.activeSkill() || fighter.has(State::Bound) || fighter.has(State::SkillBound)) {
        return NOBODY;
    }
    FighterList excluded;
    // At most five targets are tried. One from whose side the effects would touch nobody is
    // excluded, so the next round finds another; the skill is asked for anew in each round.
    for (int attempt = 0; attempt < kMostAttempts; ++attempt) {
        const std::shared_ptr<const Skill> skill = skillToUse(fight, fighter);
        const FighterId id = approachedBySkill(fight, fighter, skill->effects, excluded);
        if (id == NOBODY) {
            break;
        }
        // Tested with the facing of his team and without confusion, whatever his present state.
        if (wouldTouchFrom(fight, fighter, skill->effects, cellAt(fight.stage(), fight[id].place),
                           homeFacing(fighter.team), false)) {
            return id;
        }
        excluded.push_back(id);
    }
    return NOBODY;
}

void decide(FightState& fight, Fighter& fighter) {
    constexpr float kParalysis = 0.7f;
    // The chance is drawn only for those who have the state, 7 times in 10 against them, and once
    // for the whole turn. Skills don't ask for it.
    const bool isParalysed = fighter.has(State::Paralysed) && fight.random.happens(kParalysis);
    Decision decision(fight, fighter, isParalysed);
    if (fighter.isHeld) {
        if (!fighter.activeSkill()) {
            endLastAct(fight, fighter);
            return;
        }
        // Filled up so that a held fighter gets to his skill whatever his gauge was.
        fighter.gauge = fighter.gaugeSize();
    }
    if (fighter.isGaugeFull() && useFullGauge(fight, fighter, decision)) {
        return;
    }
    // A held fighter whose skill found no target does nothing else; his last act ends here.
    if (fighter.isHeld) {
        endLastAct(fight, fighter);
        return;
    }
    const std::vector<Behaviour>& behaviours = fighter.description->behaviours;
    // Needs at least one behaviour, and an index within the list, which the modulo below keeps.
    const Behaviour& behaviour = behaviours[fighter.behaviour];
    const FighterId target = findActTarget(fight, fighter, behaviour);
    if (target != NOBODY) {
        decision.act(fight[target]);
    } else if (!decision.attack(factorOf(behaviour))) {
        // The turn isn't over, so the same behaviour is tried again next time.
        return;
    }
    beginAnew(fighter);
    // Goes round: with three behaviours, 2 is followed by 0.
    fighter.behaviour = (fighter.behaviour + 1) % behaviours.size();
}

}  // namespace arenafight
