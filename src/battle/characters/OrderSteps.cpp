#include "battle/characters/OrderSteps.h"

#include <cmath>

#include "battle/actors/Battle.h"
#include "battle/characters/AttackStep.h"
#include "battle/characters/ChangeStep.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/FallStep.h"
#include "battle/characters/FinishStep.h"
#include "battle/characters/GatherStep.h"
#include "battle/characters/HoldStep.h"
#include "battle/characters/ParalysedStep.h"
#include "battle/characters/RecoilStep.h"
#include "battle/characters/RunAwayStep.h"
#include "battle/characters/RunStep.h"
#include "battle/characters/RushStep.h"
#include "battle/characters/ScrollStep.h"
#include "battle/characters/SpecialStep.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/effects/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleEvents.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/EventManager.h"
#include "battle/partner/replay/ToldAttackStep.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"
#include "framework/core/Log.h"

namespace Quest {
namespace {

using Plan = RunStep::Plan;

// Who has to wait for others takes a step towards the target meanwhile.
Plan stepForward(CharacterScElm& character, const WeakPointer<Actor>& target) {
    return [&character, target]() -> std::optional<Way> {
        const Actor& actor = character.actor();
        if (!target || !target->isStanding() || HoldStep::isTurnOf(character.battle(), actor) ||
            !character.isSeen()) {
            return std::nullopt;
        }
        constexpr float kShare = 0.4f;
        constexpr float kSpeed = 0.5f;
        const engine::Point from{actor.transform.currentX, actor.transform.currentY};
        const engine::Point way =
            engine::Point{target->transform.currentX, target->transform.currentY} - from;
        const float length = std::hypot(way.x, way.y);
        const float step = kShare * target->parameter.unitWidth();
        return length > 0 ? wayTo(actor, from + way * (step / length), kSpeed)
                          : std::optional<Way>();
    };
}

Plan toTarget(CharacterScElm& character) {
    return [&character]() -> std::optional<Way> {
        Actor& actor = character.actor();
        const Actor* target = aimAnew(character.battle(), actor);
        return target ? wayTo(actor, placeToStrike(actor, *target)) : std::optional<Way>();
    };
}

Plan home(CharacterScElm& character) {
    return [&character]() -> std::optional<Way> {
        Actor& actor = character.actor();
        if (actor.status.actionState == ActionState::Attacking) {
            actor.status.actionState = ActionState::Returning;
        }
        Way way = wayTo(actor, {actor.transform.x, actor.transform.y});
        way.scale = actor.transform.scale;
        return way;
    };
}

// Out of everybody's reach.
Plan up(CharacterScElm& character) {
    return [&character]() -> std::optional<Way> {
        constexpr float kHeight = 500;
        constexpr int kTicks = 15;
        const auto& place = character.actor().transform;
        return Way{{place.currentX, kHeight}, place.currentScale, kTicks};
    };
}

template <class Step, class... Arguments>
void add(CharacterScElm& character, Arguments&&... arguments) {
    character.addStep(std::make_unique<Step>(character, std::forward<Arguments>(arguments)...));
}

struct Steps {
    CharacterScElm& character;

    void operator()(const orders::Attack& attack) const {
        Actor& actor = character.actor();
        actor.target = attack.tap.target;
        actor.status.actionState = ActionState::Requested;
        actor.status.actedThisTurn = true;
        actor.hitFrameChangeLevel = timingLevelOf(character.battle(), actor);
        if (actor.uniqueAbnormalState.jumpTurns > 0) {
            // It comes down from where it has jumped.
            constexpr float kHeight = 500;
            actor.transform.currentX = actor.transform.x;
            actor.transform.currentY = kHeight;
        }
        character.run().events->send(StartAttack{&actor});
        add<RunStep>(character, Motion::StepForward, stepForward(character, attack.tap.target));
        add<HoldStep>(character, attack.tap.target, attack.tap.isOverkill);
        if (isParalysed(actor) && !actor.isHungry() && actor.uniqueAbnormalState.toyTurns <= 0) {
            add<ParalysedStep>(character, attack);
        } else {
            add<RunStep>(character, Motion::Go, toTarget(character));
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
        if (change.kind == orders::ChangeKind::Combine ||
            change.kind == orders::ChangeKind::BreakUp) {
            add<GatherStep>(character);
        } else if (change.kind == orders::ChangeKind::Exchange) {
            if (change.partner) {
                showExchange(character.run(), character.actor(), *change.partner);
            }
            add<RunStep>(character, Motion::Go, home(character));
        } else {
            add<ChangeStep>(character, change.kind);
        }
    }
    void operator()(const orders::Jump&) const {
        const Actor& actor = character.actor();
        character.run().elements->add<Effect>("leaderskill_captainattack_effect_jamp.ssd",
                                              standOf(actor),
                                              characterDepth(actor.transform.currentY));
        add<RunStep>(character, Motion::Go, up(character));
    }
    void operator()(const orders::JumpReturn&) const {
        add<RunStep>(character, Motion::Go, home(character));
    }
    template <class Order>
    void operator()(const Order&) const {
        notBuilt("fortresses in battle");
    }

private:
    void addStrikes(const orders::Attack& attack) const {
        if (attack.kind == orders::AttackKind::Rush) {
            add<RushStep>(character, attack);
            return;
        }
        if (attack.kind != orders::AttackKind::Plain) {
            add<SpecialStep>(character, attack);
        }
        add<AttackStep>(character, attack);
    }
};

}  // namespace

void addStepsOf(CharacterScElm& character, const orders::Any& order) {
    std::visit(Steps{character}, order);
}

void addToldAttack(CharacterScElm& character, const std::vector<ToldStrike>& strikes) {
    if (isParalysed(character.actor())) {
        add<ParalysedStep>(character, orders::Attack());
    } else {
        add<RunStep>(character, Motion::Go, toTarget(character));
        for (const ToldStrike& told : strikes) {
            add<ToldAttackStep>(character, told, &told == &strikes.back());
        }
    }
    add<RunStep>(character, Motion::Back, home(character));
    add<FinishStep>(character);
}

}  // namespace Quest
