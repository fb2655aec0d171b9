#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/actors/Orders.h"
#include "battle/characters/CharacterMotions.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/elements/OfCharacter.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"

namespace Quest {

struct Battle;
class Step;

// An actor on the field. It takes up one order after the other, and does step by step what the
// order means. Enemies are touched to become the target.
class CharacterScElm : public BaseScreenElement,
                       public OfCharacter,
                       public Hears<StartAttack>,
                       public Hears<FinishSkill>,
                       public Hears<TurnEnd> {
public:
    CharacterScElm(BattleRun& run, engine::Ref<Actor> actor);
    ~CharacterScElm() override;

    Actor& actor() const { return *m_actor; }
    // A finger at that place on the screen touches it.
    bool covers(const engine::Point& position) const;

    // Taken up when the character is idle; some act at once, see orders. Who is dying or dead takes
    // none.
    void order(orders::Any order);
    // Does nothing, and has nothing to do.
    bool isIdle() const { return m_steps.empty() && m_orders.empty(); }
    // Of a combined party one member is seen, and stands for all of them.
    bool isSeen() const;
    // Where its shadow lies now, from where it stands.
    engine::Point shadowOffset() const { return m_motions.offsetOf("shadow"); }

    void tick() override;
    const Actor& bearer() const override { return *m_actor; }
    bool message(const Message& message) override;

    // ---- for its steps ----
    BattleRun& run() const { return m_run; }
    Battle& battle() const;
    // Adds a step behind those that it has.
    void addStep(std::unique_ptr<Step> step);
    // Shows one animation, while it counts as doing something else.
    void show(Motion animation, Motion motion, bool repeats = true);
    CharacterMotions& motions() { return m_motions; }
    // Takes on the look of whoever it is now, and the moments at which his attack strikes. Hands
    // out its former look if that has changed.
    engine::Ref<RZSSPlayer> changeLook();
    // Chooses, as an attack sets out, how it is seen: a combined party has a strike for each type.
    void chooseStrike();
    // Puts it before the white that covers the field while a supporter helps it.
    void standOut(bool isBefore) { m_standsOut = isBefore; }
    // In a combined party, whoever isn't seen stands where the one who is seen does.
    void keepUp();
    // One of the voices, if there are any.
    void speak(const std::vector<std::string>& voices);
    void speakAtAttack() { speak(m_joint ? m_joint->attack : m_actor->attackVoices); }
    // An enemy cries out once in each attack, an ally once while the enemies strike; both once by a
    // skill.
    void cryOut();
    void hear(const StartAttack& event) override;
    void hear(const FinishSkill& event) override;
    void hear(const TurnEnd& event) override;

private:
    static constexpr int NOT_BEGUN = -1;

    // The voices of a combined party.
    struct Voices {
        std::vector<std::string> attack;
        std::string knockback;
    };

    // Who has combined its party; null while it fights for itself.
    const Actor* combiner() const;
    void beHit(const orders::KnockBack& blow);
    void doStep();
    void beIdle();
    void breatheAlong();
    void chooseIdlePose();
    // A puller draws it along until it is let go.
    void slide();

    engine::Ref<Actor> m_actor;
    CharacterMotions m_motions;
    std::deque<orders::Any> m_orders;
    std::optional<orders::Fall> m_fall;
    std::deque<std::unique_ptr<Step>> m_steps;
    // The tick since which the present step is the one to do.
    int m_stepStart = NOT_BEGUN;
    bool m_hasStepBegun = false;
    // The tick in which it came to rest.
    int m_idleStart = 0;
    bool m_wasPause = false;
    Motion m_idlePose = Motion::None;
    bool m_isGathered = false;
    bool m_standsOut = false;
    std::optional<Voices> m_joint;
    // Ticks since the party has no health left.
    int m_ticksDefeated = 0;
    const int m_ticksUntilTired;
    bool m_hasCried = false;
    int m_pulledTicks = 0;
};

}  // namespace Quest
