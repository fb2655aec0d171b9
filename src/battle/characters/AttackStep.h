#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/actors/HitFrames.h"
#include "battle/actors/Orders.h"
#include "battle/characters/Step.h"

namespace Quest {

class CharacterScElm;
struct Outcome;

// Strikes: plays the attack once and deals a blow to each target at each of its hit marks.
class AttackStep : public Step {
public:
    // A rush has a motion of its own for each strike; only its last one ends the attack.
    AttackStep(CharacterScElm& character, const orders::Attack& attack,
               Motion motion = Motion::Attack);
    // Whoever waits behind this attacker goes on, however the attack ends.
    ~AttackStep() override;

    void start() override;
    bool tick() override;

private:
    struct Target {
        engine::Ref<Actor> actor;
        // What its hits have taken, and the number that is shown for them; some is told already.
        int64_t damage = 0;
        int64_t shown = 0;
        int64_t told = 0;
    };

    // Of a rush only the last strike does.
    bool endsAttack() const { return m_motion == Motion::Attack || m_motion == Motion::Rush4; }
    void addTargets(Actor& first);
    void showBeginning();
    void offerFinalTap();
    void strike();
    void strike(Target& target, Outcome& outcome);
    // A hit is shown a frame later.
    void commit();
    // The motion is over: who has fallen, and how long the attacker stays.
    void finish();

    CharacterScElm& m_character;
    orders::Attack m_attack;
    Motion m_motion;
    HitFrames m_marks;
    // The one that it has run to comes first.
    std::vector<Target> m_targets;
    std::string m_sound;
    int m_hits = 0;
    bool m_isCommitDue = false;
    // Once the motion is over.
    int m_ticksLeft = -1;
};

}  // namespace Quest
