/*
 * Turns an order for a character into the queue of steps that carries it out. A visitor has an
 * overload for each kind of order. An attack also records its target and state at once, and then
 * lays out approach, wait, strikes, return and finish. Runs are given as plans, functions that
 * work out the way when they are called, so they go by the positions and targets of that moment
 * and not of the order. A plan without a result means that there is nowhere to run. A told attack
 * has a similar layout, with its strikes handed in.
 */
#include "battle/characters/OrderSteps.h"

#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/characters/AttackStep.h"
#include "battle/characters/ChangeStep.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/ExchangeStep.h"
#include "battle/characters/FallStep.h"
#include "battle/characters/FinishStep.h"
#include "battle/characters/FortressWays.h"
#include "battle/characters/GatherStep.h"
#include "battle/characters/HoldStep.h"
#include "battle/characters/JoinStep.h"
#include "battle/characters/JumpStep.h"
#include "battle/characters/LeaveFortressStep.h"
#include "battle/characters/ParalysedStep.h"
#include "battle/characters/Pull.h"
#include "battle/characters/ReadyStep.h"
#include "battle/characters/RecoilStep.h"
#include "battle/characters/RunAwayStep.h"
#include "battle/characters/RunStep.h"
#include "battle/characters/RushStep.h"
#include "battle/characters/ScrollStep.h"
#include "battle/characters/SpecialStep.h"
#include "battle/characters/SwapStep.h"
#include "battle/elements/Places.h"
#include "battle/partner/PartnerField.h"
#include "battle/partner/replay/ToldAttackStep.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"

namespace Quest {
namespace {

using Plan = RunStep::Plan;

// A combined party strikes from here.
constexpr engine::Point kTogether{120, 280};

bool isCombined(const CharacterScElm& character) {
    const Actor& actor = character.actor();
    return actor.team == Team::Allies && character.battle().fieldOf(actor).isCombined();
}

// Who has to wait for others takes a step towards the target meanwhile, but not where they will
// come to his side.
Plan stepForward(CharacterScElm& character, const orders::Attack& attack) {
    // The character is captured by reference and must outlive the step. The target is held by
    // value and may have fallen or gone by the time the plan runs, hence the checks below.
    return [&character, target = attack.tap.target,
            isJoined = !attack.partners.empty()]() -> std::optional<Way> {
        // Comes before the other checks, because a sheltered ally has to leave the fortress even
        // if his turn has come or his target is gone.
        if (isSheltered(character.battle(), character.actor())) {
            return wayOut(character.battle(), character.actor());
        }
        const Actor& actor = character.actor();
        if (isJoined || !target || !target->isStanding() ||
            HoldStep::isTurnOf(character.battle(), actor) || !character.isSeen() ||
            isFortress(character.battle(), actor)) {
            return std::nullopt;
        }
        constexpr float kShare = 0.4f;
        constexpr float kSpeed = 0.5f;
        const engine::Point from{actor.transform.currentX, actor.transform.currentY};
        const engine::Point way =
            (isCombined(character) ? kTogether : standOf(*target.get())) - from;
        const float length = std::hypot(way.x, way.y);
        // The step is 0.4 of the target's unit width, whatever the distance: with a width of 100
        // he moves 40 towards it.
        const float step = kShare * target->parameter.unitWidth();
        // Without this check, someone already standing at the goal would cause a division by zero.
        return length > 0 ? wayTo(actor, from + way * (step / length), kSpeed)
                          : std::optional<Way>();
    };
}

// The place is a reference to a function, which lives as long as the program, so the plan may keep
// it after this call returns.
Plan toTarget(CharacterScElm& character, decltype(placeToStrike)& place = placeToStrike) {
    return [&character, &place]() -> std::optional<Way> {
        Actor& actor = character.actor();
        const Battle& battle = character.battle();
        // Aims when the run is planned, so the target can differ from that of the order. With none
        // left he stays where he is.
        const Actor* const target = aimAnew(character.battle(), actor);
        if (!target || isFortress(battle, actor)) {
            return std::nullopt;
        }
        if (isCombined(character)) {
            // The combined figure is put at its spot at once, without a run.
            actor.transform.currentX = kTogether.x;
            actor.transform.currentY = kTogether.y;
            return std::nullopt;
        }
        // A puller stays put: the pull is started here, as a side effect of planning the run.
        if (isPuller(actor)) {
            pull(character.run(), actor, *target);
            return std::nullopt;
        }
        const Way way = wayTo(actor, place(actor, *target));
        return isSheltered(battle, actor) ? hurried(way) : way;
    };
}

Plan home(CharacterScElm& character) {
    return [&character]() -> std::optional<Way> {
        Actor& actor = character.actor();
        // Done before the early returns below, so that a fortress, which does not run home,
        // changes its state too. Any state other than Attacking is left as it is.
        if (actor.status.actionState == ActionState::Attacking) {
            actor.status.actionState = ActionState::Returning;
        }
        const Battle& battle = character.battle();
        if (isFortress(battle, actor)) {
            return std::nullopt;
        }
        // While the fortress stands, home for a sheltered ally is his seat in it and not his own
        // place.
        if (isSheltered(battle, actor)) {
            return wayIn(battle, actor);
        }
        Way way = wayTo(actor, {actor.transform.x, actor.transform.y});
        way.scale = actor.transform.scale;
        return way;
    };
}

// The fortress makes room for its crew, and comes forward again. It never turns round.
Plan aside(CharacterScElm& character, bool isBack) {
    return [&character, isBack]() -> std::optional<Way> {
        CharacterPlace& place = character.actor().transform;
        const CharacterStatus& own = character.actor().status;
        const engine::Point to = isBack ? engine::Point{own.fortressRearX, own.fortressRearY}
                                        : engine::Point{place.x, place.y};
        // Back is to the left and forward to the right, judged by x alone. From x 100 to a rear at
        // 60 it runs; if it is already at 60 or further left, it is set on the exact spot without
        // a run, and so never has to turn.
        if (isBack ? to.x < place.currentX : to.x > place.currentX) {
            Way way = wayTo(character.actor(), to);
            way.scale = place.currentScale;
            return way;
        }
        place.currentX = to.x;
        place.currentY = to.y;
        return std::nullopt;
    };
}

// Puts him high up, from where he comes down to his place.
void comeDown(Actor& actor) {
    actor.transform.currentX = actor.transform.x;
    actor.transform.currentY = JumpStep::HEIGHT;
}

// Who has jumped strikes from up there.
void setOut(Actor& actor) {
    if (actor.uniqueAbnormalState.jumpTurns > 0) {
        comeDown(actor);
    }
}

// Every step made through this takes the character as its first argument, followed by the given
// ones.
template <class Step, class... Arguments>
void add(CharacterScElm& character, Arguments&&... arguments) {
    character.addStep(std::make_unique<Step>(character, std::forward<Arguments>(arguments)...));
}

// Lives just for the visit, so holding the character by reference is enough here. The steps it
// adds stay with the character.
struct Steps {
    CharacterScElm& character;

    void operator()(const orders::Attack& attack) const {
        character.chooseStrike();
        if (attack.kind == orders::AttackKind::Joined) {
            join(attack);
            return;
        }
        Actor& actor = character.actor();
        // Target, state and hit timing are set before the StartAttack event goes out, so whoever
        // handles it finds them up to date.
        actor.target = attack.tap.target;
        actor.status.actionState = ActionState::Requested;
        actor.status.actedThisTurn = true;
        actor.hitFrameChangeLevel = timingLevelOf(character.battle(), actor);
        // Takes effect now and not when the steps run, so the first run already starts from up
        // there.
        setOut(actor);
        character.run().events->send(StartAttack{&actor});
        add<RunStep>(character, Motion::StepForward, stepForward(character, attack));
        add<HoldStep>(character, attack.tap.target, attack.tap.isOverkill);
        // A paralysed attacker still runs up and returns, but the step for his paralysis takes the
        // place of the strikes.
        if (isParalysed(actor)) {
            character.addStep(runToTarget(character));
            add<ParalysedStep>(character, attack);
        } else {
            addStrikes(attack);
        }
        add<RunStep>(character, Motion::Back, home(character));
        add<FinishStep>(character);
    }
    void operator()(const orders::KnockBack& blow) const { add<RecoilStep>(character, blow); }
    void operator()(const orders::Fall& fall) const { add<FallStep>(character, fall); }
    void operator()(const orders::ComeBack&) const {
        add<RunStep>(character, Motion::Go, home(character));
    }
    void operator()(const orders::ScrollOn& scroll) const {
        add<ScrollStep>(character, scroll.ticks);
    }
    void operator()(const orders::RunAway& order) const { add<RunAwayStep>(character, order); }
    void operator()(const orders::Change& change) const {
        using Kind = orders::ChangeKind;
        // Kinds that share a step are told apart by the flag, or by the order itself when the
        // whole of it is passed on.
        switch (change.kind) {
        case Kind::Combine:
        case Kind::BreakUp: add<GatherStep>(character, change.kind == Kind::BreakUp); break;
        case Kind::Exchange: add<ExchangeStep>(character, change.partner); break;
        case Kind::Replace:
        case Kind::Swap: add<SwapStep>(character, change.kind == Kind::Swap); break;
        case Kind::Transform:
        case Kind::ReplaceBack: add<ChangeStep>(character, change); break;
        }
    }
    void operator()(const orders::Jump&) const { add<JumpStep>(character); }
    void operator()(const orders::JumpReturn&) const {
        // Has to come before the run, which would otherwise start from wherever he was last.
        comeDown(character.actor());
        add<RunStep>(character, Motion::Go, home(character));
    }
    void operator()(const orders::FortressMove& move) const {
        add<RunStep>(character, move.isBack ? Motion::Go : Motion::Scroll,
                     aside(character, move.isBack));
    }
    // These two orders have acted at once, and need no steps.
    void operator()(const orders::Pull&) const {}
    void operator()(const orders::LetGo&) const {}
    void operator()(const orders::LeaveFortress&) const { add<LeaveFortressStep>(character); }

private:
    // Unlike a leading attack, this one sends no StartAttack event and has no hold for the
    // attackers before him. He gets ready, runs to a place beside the target, strikes along and
    // goes home. An order that names a member makes it a super cooperation.
    void join(const orders::Attack& attack) const {
        character.actor().target = attack.tap.target;
        character.actor().status.actionState = ActionState::Requested;
        add<ReadyStep>(character);
        add<RunStep>(character, Motion::Go, toTarget(character, placeToJoin));
        add<JoinStep>(character, attack.member != nullptr);
        add<RunStep>(character, Motion::Back, home(character));
        add<FinishStep>(character, false);
    }
    void addStrikes(const orders::Attack& attack) const {
        if (attack.kind == orders::AttackKind::Plain) {
            character.addStep(runToTarget(character));
            add<AttackStep>(character, attack);
        } else if (attack.kind == orders::AttackKind::Rush) {
            character.addStep(runToTarget(character));
            // A rush and a plain attack differ just in the step that strikes; the run up to the
            // target is the same.
            add<RushStep>(character, attack);
        } else if (!attack.partners.empty()) {
            // All who strike together run up at once.
            add<SpecialStep>(character, attack);
        } else {
            // The run before it holds a plain pointer to it, but ends first.
            auto special = std::make_unique<SpecialStep>(character, attack);
            // The special is told to set out when its run is planned, before the target is chosen
            // and the way worked out. The run has to be queued first, since steps go in order.
            add<RunStep>(character, Motion::Go,
                         [way = toTarget(character), special = special.get()] {
                             special->setOut();
                             return way();
                         });
            // Moving the owner into the queue leaves the object where it is, so the pointer that
            // the run has captured stays valid.
            character.addStep(std::move(special));
        }
    }
};

}  // namespace

// The visit is checked at compile time: a new kind of order will not build until Steps can be
// called with it.
void addStepsOf(CharacterScElm& character, const orders::Any& order) {
    std::visit(Steps{character}, order);
}

std::unique_ptr<Step> runToTarget(CharacterScElm& character) {
    return std::make_unique<RunStep>(character, Motion::Go, toTarget(character));
}

// Lays out an attack whose strikes are already known. There is no waiting for others and no
// StartAttack event, and the actor's target and state are not set here. The first run does
// something just for a sheltered ally, who has to come out.
void addToldAttack(CharacterScElm& character, const std::vector<ToldStrike>& strikes) {
    character.chooseStrike();
    setOut(character.actor());
    add<RunStep>(character, Motion::StepForward, [&character] {
        return isSheltered(character.battle(), character.actor())
                   ? std::optional(wayOut(character.battle(), character.actor()))
                   : std::nullopt;
    });
    character.addStep(runToTarget(character));
    if (isParalysed(character.actor())) {
        // There is no order to pass on here, so the step gets an empty one.
        add<ParalysedStep>(character, orders::Attack());
    } else {
        for (const ToldStrike& told : strikes) {
            // The last strike is recognised by its address, so two strikes with equal contents are
            // not confused. This needs the loop to go by reference. With an empty list the body
            // never runs, and back() is not called.
            add<ToldAttackStep>(character, told, &told == &strikes.back());
        }
    }
    add<RunStep>(character, Motion::Back, home(character));
    add<FinishStep>(character);
}

}  // namespace Quest
