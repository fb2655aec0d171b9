#pragma once

#include "arenafight/rules/Targets.h"
#include "arenafight/state/FightState.h"

// The kinds of effects that skills have.
namespace arenafight {

// An effect on those who were chosen for it.
struct EffectUse {
    FightState& fight;
    Fighter& user;
    const Effect& effect;
    FighterList targets;
    // Of the skill; null for acts.
    SkillRun* run = nullptr;
    bool isConfused = false;

    // Whom it is meant for as a whole.
    std::optional<Team> team() const { return teamFor({&user, isConfused}, effect.whom); }
};

// An effect on one may make another fall, who is passed over then.
template <class Work>
void eachTarget(EffectUse& use, Work&& work) {
    for (const FighterId id : use.targets) {
        if (!use.fight[id].hasFallen()) {
            work(use.fight[id]);
        }
    }
}

struct KindRow {
    int kind;
    // Whether it does something to any of these.
    bool (*touches)(const FightState&, const Fighter& user, const Effect&, const FighterList&);
    void (*apply)(EffectUse&);
    // The abilities that resist it, and the avoidance that lets it pass; 0 for none.
    int resistedBy = 0;
    int avoidedBy = 0;
};

// Null for an unknown kind, which does nothing.
const KindRow* kindRow(int kind);

bool isHarm(int kind);
bool isInstantHealing(int kind);
bool isHealing(int kind);
// Whether an effect that acts only once would help somebody.
bool helpsOnce(const Fighter& fighter, int kind);

// One of two numbers or between them.
int drawFrom(FightRandom& random, const std::vector<int>& span, bool withLast);

}  // namespace arenafight
