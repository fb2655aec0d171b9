/*
 * Acts out what one character is ordered to do, tick by tick. order() queues most orders, tick()
 * turns the next one into steps when none are left, and doStep() runs the front step until it
 * answers false. Between orders the character idles in a pose chosen from his state. A fall goes
 * past the queue and is carried out at the start of the next tick. Members of a combined party all
 * keep running, but only one of them is seen, and the others follow his place and pass blows on to
 * him.
 */
#include "battle/characters/CharacterScElm.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/characters/FortressWays.h"
#include "battle/characters/HitMarks.h"
#include "battle/characters/OrderSteps.h"
#include "battle/characters/Pull.h"
#include "battle/characters/Step.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/TapRequests.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Defence.h"
#include "battle/rules/HitDamage.h"
#include "battle/rules/Slots.h"
#include "battle/rules/Tiredness.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Combination.h"
#include "battle/special/Rush.h"
#include "battle/taps/AttackQueue.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterVoices.h"
#include "sound/SoundManager.h"

namespace Quest {
namespace {

// After a defeat each ally loses heart in a moment of his own.
constexpr uint32_t kMostTicksUntilTired = 60;

// By slot and attribute, from -2 to 2.
int advantageOf(const Battle& battle, const Actor& attacker, const Actor& target) {
    // Blows of enemies count as even. For an ally a slot result of 1 and a relation of -1 cancel
    // out to 0, which shakeBy() answers with 5.
    return attacker.team == Team::Allies ? slotResult(attacker) + relation(battle, attacker, target)
                                         : 0;
}

// Strong blows shake more.
int shakeBy(const Battle& battle, const Actor* attacker, const Actor& target) {
    // A blow without an attacker shakes as much as the strongest one.
    if (!attacker) {
        return 16;
    }
    const int advantage = advantageOf(battle, *attacker, target);
    return advantage < 0 ? 2 : advantage == 0 ? 5 : advantage == 1 ? 10 : 16;
}

// The weakest blows move nobody, and no blow moves a fortress that has stepped back already.
bool standsFast(const Battle& battle, const Actor* attacker, const Actor& target) {
    // For a fortress only its place counts, not the strength of the blow. Anyone else stands fast
    // only at -2, so a blow by an enemy, or by nobody, can move him.
    return isFortress(battle, target) ? target.transform.currentX <= target.status.fortressRearX
                                      : attacker && advantageOf(battle, *attacker, target) <= -2;
}

// How a combined party strikes, by the type of the member whose attack it is.
const char* strikeOf(CharacterType type) {
    // The word becomes part of the name of the attack's file in CharacterMotions::load().
    switch (static_cast<int>(type)) {
    case 1: return "blow";
    case 2: return "slash";
    case 3: return "pile";
    case 4: return "shot";
    case 5: return "freedom";
    case 6: return "ambition";
    case 7: return "polymath";
    case 8: return "strong";
    case 900: return "reinforce";
    case 910: return "evolution";
    default: return "";
    }
}

// Who is seen of a combined party: whose attack runs, or who has struck last.
const Actor* figureOf(const Battle& battle, const Actor& member) {
    const BattleField& field = battle.fieldOf(member);
    const TapTurn& taps = battle.taps;
    const auto whoIs = [&field](ActionState state) {
        return field.allies.find(
            [state](const Actor& ally) { return ally.status.actionState == state; });
    };
    // The queue goes before the current attacker: as soon as someone waits at its front, he is the
    // one seen.
    const Actor* attacker =
        !taps.attackOrder.empty() ? taps.attackOrder.front().get() : taps.currentAttacker.get();
    if (member.isPartners) {
        // Of the partner's taps only the attacks are known.
        attacker = whoIs(ActionState::Attacking);
        attacker = attacker ? attacker : whoIs(ActionState::Requested);
    }
    // While nobody attacks, the one on his way back stays in sight, and after him the captain
    // stands for the party.
    const Actor* const last = attacker ? attacker : whoIs(ActionState::Returning);
    return last ? last : field.captain();
}

}  // namespace

CharacterScElm::CharacterScElm(BattleRun& run, engine::Ref<Actor> actor)
    : BaseScreenElement(run),
      m_actor(std::move(actor)),
      m_motions(*m_actor, run.battle.get()),
      m_ticksUntilTired(static_cast<int>(arc4random_uniform(kMostTicksUntilTired))) {
    m_actor->attackHitFrames = readHitMarks(*m_actor);
    place(m_motions.node(), characterDepth(m_actor->transform.currentY));
    run.events->addListener<StartAttack>(this);
    run.events->addListener<FinishSkill>(this);
    run.events->addListener<TurnEnd>(this);
    // Shows a first animation and notes since when he stands, both of which tick() builds on.
    beIdle();
}

CharacterScElm::~CharacterScElm() = default;

Battle& CharacterScElm::battle() const {
    return *m_run.battle;
}

bool CharacterScElm::isSeen() const {
    // Someone who isn't gathered is seen whatever the others do; m_isGathered changes only with
    // changeLook().
    return !m_isGathered || figureOf(battle(), *m_actor) == m_actor.get();
}

const Actor* CharacterScElm::combiner() const {
    return m_actor->team == Team::Allies ? combinerOf(battle().fieldOf(*m_actor)) : nullptr;
}

engine::Ref<RZSSPlayer> CharacterScElm::changeLook() {
    const Actor* const captain = combiner();
    m_isGathered = captain != nullptr;
    const engine::Ref<RZSSPlayer> before = m_motions.reload(captain);
    m_actor->attackHitFrames = readHitMarks(*m_actor);
    chooseStrike();
    // The reload leaves no animation shown, so an idle one has to be chosen anew, even if the pose
    // is the same as before.
    beIdle();
    return before;
}

void CharacterScElm::chooseStrike() {
    const Actor* const captain = combiner();
    // Cleared first, so that without a combined party, or without data for its captain, cryOut()
    // uses the actor's own voice.
    m_joint.reset();
    if (!captain) {
        return;
    }
    const CharacterType type = typeInCombination(battle(), *m_actor);
    strikeTogether(battle(), *m_actor);
    m_actor->attackHitFrames = readHitMarks(*m_actor);
    m_motions.strikeAs(strikeOf(type));
    const auto character =
        CharacterDataFactory::createCharacterDataFromMasterData(captain->parameter.characterId);
    if (character) {
        const CharacterVoices voices(*character);
        m_joint = {voices.getAttackVoices(APPEARANCE_COMBINED, static_cast<int>(type)),
                   voices.getKnockbackVoice(APPEARANCE_COMBINED)};
    }
}

void CharacterScElm::keepUp() {
    const Actor* const figure = isSeen() ? nullptr : figureOf(battle(), *m_actor);
    // Only the present place is taken over. The member's own place, to which LetGo returns him,
    // stays as it was.
    if (figure) {
        m_actor->transform.currentX = figure->transform.currentX;
        m_actor->transform.currentY = figure->transform.currentY;
    }
}

void CharacterScElm::order(orders::Any order) {
    const auto* const fall = std::get_if<orders::Fall>(&order);
    // A last act can be to run away. Who was drawn to his attacker acts at his own place.
    const bool isLastAct = (fall || std::holds_alternative<orders::RunAway>(order) ||
                            std::holds_alternative<orders::LetGo>(order)) &&
                           m_actor->status.actionState == ActionState::DyingActs;
    // Whoever no longer stands ignores orders, apart from the few that end his last act.
    if (!m_actor->isStanding() && !isLastAct) {
        return;
    }
    if (fall) {
        // The step that runs may have ordered the fall itself: it ends only with the next tick.
        m_fall = *fall;
        m_orders.clear();
        if (m_actor->team == Team::Enemies) {
            // An enemy counts as dying at once, before his fall is played. An ally keeps his state
            // until the next tick makes him idle.
            m_actor->status.actionState = ActionState::Dying;
        }
    } else if (const auto* blow = std::get_if<orders::KnockBack>(&order)) {
        const Actor* const figure = isSeen() ? m_actor.get() : figureOf(battle(), *m_actor);
        CharacterScElm* const struck = figure ? m_run.elements->character(*figure) : nullptr;
        if (struck) {
            // Goes straight to beHit(), so whether the figure still stands isn't asked; the member
            // for whom the blow was meant has passed that test already.
            struck->beHit(*blow);
        }
    } else if (const auto* pull = std::get_if<orders::Pull>(&order)) {
        constexpr float kBeside = 40;
        CharacterStatus& status = m_actor->status;
        status.pulled = true;
        status.pullTargetX = pull->puller->transform.currentX + kBeside;
        status.pullTargetY = pull->puller->transform.currentY;
        // The way takes as many ticks as the puller's attackFrame says. It starts from the
        // character's own place, so the count begins at zero with each pull.
        status.pullFrames = pull->puller->parameter.attackFrame;
        m_pulledTicks = 0;
    } else if (std::holds_alternative<orders::LetGo>(order)) {
        auto& stand = m_actor->transform;
        m_actor->status.pulled = false;
        // Done at once and not queued, so he is back at his place before his next order begins.
        stand.currentX = stand.x;
        stand.currentY = stand.y;
    } else {
        m_orders.push_back(std::move(order));
    }
}

void CharacterScElm::beHit(const orders::KnockBack& blow) {
    if (isSheltered(battle(), *m_actor)) {
        // The fortress takes what is meant for its crew.
        const Actor& fortress = *battle().fieldOf(*m_actor).fortressActor();
        if (CharacterScElm* const character = m_run.elements->character(fortress)) {
            // Sent as an order, so a fortress that no longer stands ignores it.
            character->order(blow);
        }
        return;
    }
    // Comes before the tests below: even a blow that a barrier holds, or that finds him busy,
    // makes him tremble.
    m_motions.shake(shakeBy(battle(), blow.attacker.get(), *m_actor));
    // A barrier holds against blows that don't pass it.
    const Actor* const attacker = m_actor->isPartners ? nullptr : blow.attacker.get();
    // Skills pass by penetrating or by ignoring the defence, other blows by the barrier's own
    // rule. With no attacker, or for the partner's characters, nothing passes, so a barrier that
    // is up holds.
    const bool passes = attacker && (blow.kind == DamageKind::Skill
                                         ? skillPenetrates(battle(), *attacker, *m_actor) ||
                                               ignoresDefence(battle(), *attacker, *m_actor)
                                         : hitsPassBarrier(battle(), *m_actor, *attacker));
    const bool isHeld = m_actor->abnormalState.barrier.isUp() && !passes;
    if (isIdle() && !m_actor->isBlownAway() && !isHeld &&
        !standsFast(battle(), blow.attacker.get(), *m_actor)) {
        m_orders.emplace_back(blow);
    }
}

void CharacterScElm::addStep(std::unique_ptr<Step> step) {
    m_steps.push_back(std::move(step));
}

void CharacterScElm::tick() {
    // Taken out of m_fall as it is read, so a fall is carried out once.
    if (const auto fall = std::exchange(m_fall, std::nullopt)) {
        m_steps.clear();
        // Without this the first step of the fall would pass for one already begun, and its
        // start() would be left out.
        m_stepStart = NOT_BEGUN;
        m_hasStepBegun = false;
        if (m_actor->team == Team::Allies) {
            // Nobody waits for the strike that he was about to make, not even whom he has drawn to
            // himself for it: he comes back as if he had rested.
            letGo(m_run, m_actor->target.get());
            leaveQueue(battle(), *m_actor);
            missRush(battle(), *m_actor);
            m_actor->status.actionState = ActionState::Idle;
            m_run.events->send(FinishAttack{m_actor});
            // A change that he was to take up is dropped with all other orders.
            changeLook();
        }
        // Has to follow the clearing and changeLook(): the steps of the fall are then the only
        // ones left, and they play in the look that he has now.
        addStepsOf(*this, *fall);
    } else if (m_steps.empty() && !m_orders.empty()) {
        // One order at a time: the next waits until all steps of this one are over. doStep() below
        // begins its first step in the same tick, unless there is a pause.
        const orders::Any order = std::move(m_orders.front());
        m_orders.pop_front();
        addStepsOf(*this, order);
    }
    doStep();
    // Follows doStep(), so a move made by a step is seen in the same tick.
    m_motions.followActor();
    // Who comes out of the fortress does so in front of it.
    const bool isAtDoor = m_actor->motion == Motion::StepForward && isSheltered(battle(), *m_actor);
    const auto depth = static_cast<int>(m_standsOut ? FieldDepth::SupporterBack + 1
                                        : isAtDoor  ? FieldDepth::CharactersEnd
                                                    : characterDepth(m_actor->transform.currentY));
    // The depth is worked out anew each tick but handed on only when it differs.
    if (m_node->getZOrder() != depth) {
        m_node->setZOrder(depth);
    }
    m_node->setVisible(isVisible() && m_actor->status.actionState != ActionState::Dead && isSeen());
}

void CharacterScElm::doStep() {
    // Whoever was struck trembles all the same.
    const auto standStill = [this] {
        m_motions.stay();
        m_motions.next();
    };
    if (m_steps.empty()) {
        if (m_run.elements->isPaused(m_idleStart)) {
            standStill();
            return;
        }
        // Whoever came to rest during a pause went on alone.
        const bool isPause = m_run.elements->isPaused(0);
        // True only in the one idle tick after a pause has ended.
        if (std::exchange(m_wasPause, isPause) && !isPause) {
            breatheAlong();
        }
        chooseIdlePose();
        slide();
        m_motions.next();
        return;
    }
    Step& step = *m_steps.front();
    // Noted even if a pause keeps the step from starting, since isPaused() is asked with this
    // tick.
    if (m_stepStart == NOT_BEGUN) {
        m_stepStart = m_run.elements->tickCount();
    }
    if (m_run.elements->isPaused(m_stepStart)) {
        standStill();
        return;
    }
    // A step's start() and its first tick() come in the same tick, and start() comes only once.
    if (!std::exchange(m_hasStepBegun, true)) {
        step.start();
    }
    if (!step.tick()) {
        // This destroys the step, and with it whatever it holds, such as the wait of a ChangeStep.
        // The reference above must not be used from here on.
        m_steps.pop_front();
        m_hasStepBegun = false;
        // A pause may come between two steps of one order.
        m_stepStart = m_steps.empty() ? NOT_BEGUN : m_run.elements->tickCount();
        // Who acts once more before he falls may yet be saved.
        if (m_steps.empty() && m_actor->isLeft()) {
            beIdle();
        }
    }
    m_motions.next();
}

void CharacterScElm::show(Motion animation, Motion motion, bool repeats) {
    // What is seen and what counts are kept apart: breatheAlong() and the depth in tick() go by
    // the actor's motion, not by the animation.
    m_actor->motion = motion;
    m_motions.show(animation, repeats);
}

void CharacterScElm::beIdle() {
    m_idleStart = m_run.elements->tickCount();
    // No pose is ever None, so chooseIdlePose() takes this for a change and shows the animation
    // from its beginning.
    m_idlePose = Motion::None;
    chooseIdlePose();
    breatheAlong();
}

// Those of one build breathe together: as the one who has stood longest.
void CharacterScElm::breatheAlong() {
    const int build = m_actor->parameter.characterMotionGroupId;
    const CharacterScElm* longest = this;
    battle().fieldOf(*m_actor).party(m_actor->team).each([&](const Actor& other) {
        const CharacterScElm* const fellow = build != 0 && other.isStanding() &&
                                                     other.motion == Motion::Wait &&
                                                     other.parameter.characterMotionGroupId == build
                                                 ? m_run.elements->character(other)
                                                 : nullptr;
        // The earliest start wins. Of three who stand since ticks 100, 40 and 70, the other two
        // take the frame of the one from 40. A build of 0 is shared with nobody.
        if (fellow && fellow->m_idleStart < longest->m_idleStart) {
            longest = fellow;
        }
    });
    if (longest != this) {
        // Comes after the pose was chosen, since only then is the animation there that has to keep
        // step.
        m_motions.keepStep(longest->m_motions.frame());
    }
}

void CharacterScElm::chooseIdlePose() {
    const BattleField& field = battle().field;
    // The partner tells which of his characters are weary.
    bool isWeary =
        m_actor->isPartners ? m_actor->parameter.isTiredForced : isTired(field, *m_actor);
    if (m_actor->team == Team::Allies && !m_actor->isPartners) {
        // Counts only while he idles, and begins again once the team has strength. With 20 drawn
        // in the constructor, he tires at the 21st count.
        m_ticksDefeated = field.status.teamHp <= 0 ? m_ticksDefeated + 1 : 0;
        isWeary |= m_ticksDefeated > m_ticksUntilTired;
    }
    const bool isDrawn = m_actor->status.pulled && m_pulledTicks < m_actor->status.pullFrames;
    // The first that applies wins: being drawn hides a jump, and a jump hides weariness.
    const Motion pose = isDrawn                                      ? Motion::Damage
                        : m_actor->uniqueAbnormalState.jumpTurns > 0 ? Motion::Aloft
                        : isWeary                                    ? Motion::Tired
                                                                     : Motion::Wait;
    // Only a change of pose shows anything; otherwise the animation would begin again with every
    // tick.
    if (std::exchange(m_idlePose, pose) != pose) {
        // Whatever pose is shown, it counts as waiting.
        show(Motion::Wait, Motion::Wait);
        // Waiting is already shown by now, and it stays in view if the pose has no animation of
        // its own.
        if (pose != Motion::Wait) {
            m_motions.show(pose, true);
        }
    }
}

void CharacterScElm::slide() {
    const CharacterStatus& status = m_actor->status;
    // This also keeps pullFrames of 0 from being divided by. Once he has arrived he stays there
    // until he is let go.
    if (!status.pulled || m_pulledTicks >= status.pullFrames) {
        return;
    }
    auto& stand = m_actor->transform;
    // Counted up before use, so the last tick gives exactly 1. With 20 frames the fifth tick gives
    // 0.25, and on the way from 200 to 100 he stands at 175.
    const float share = static_cast<float>(++m_pulledTicks) / static_cast<float>(status.pullFrames);
    stand.currentX = std::lerp(stand.x, status.pullTargetX, share);
    stand.currentY = std::lerp(stand.y, status.pullTargetY, share);
}

void CharacterScElm::speak(const std::vector<std::string>& voices) {
    if (!voices.empty()) {
        // The tick picks the voice: at tick 101 three voices give 101 % 3 = 2, the third. An empty
        // list is ruled out above, as it can't be divided by.
        const auto choice = static_cast<size_t>(m_run.elements->tickCount()) % voices.size();
        if (!voices[choice].empty()) {
            SoundManager::playVOICE(voices[choice]);
        }
    }
}

void CharacterScElm::cryOut() {
    // Further hits make no sound until one of the events below clears the flag.
    if (!std::exchange(m_hasCried, true)) {
        speak({m_joint ? m_joint->knockback : m_actor->knockbackVoice});
    }
}

void CharacterScElm::hear(const StartAttack& event) {
    // An enemy may cry out again with each attack of the allies. An ally's flag isn't changed by
    // any attack, only by the end of a skill or a turn.
    m_hasCried &= m_actor->team == Team::Allies || event.attacker->team == Team::Enemies;
}

void CharacterScElm::hear(const FinishSkill&) {
    m_hasCried = false;
}

void CharacterScElm::hear(const TurnEnd&) {
    m_hasCried = false;
}

bool CharacterScElm::covers(const engine::Point& position) const {
    // Only the middle two thirds can be touched: a width of 90 leaves 60, so 30 to each side of
    // where he stands. The height is cut at the top alone.
    const auto width = static_cast<float>(m_actor->parameter.unitWidth()) * 2 / 3;
    const auto height = static_cast<float>(m_actor->parameter.unitHeight()) * 2 / 3;
    const auto& stand = m_actor->transform;
    const engine::Rect area{stand.currentX - width / 2, stand.currentY, width, height};
    // The touch is brought into the field's own space first, where the actors' places are
    // measured.
    return area.contains(m_run.elements->fieldLayer().convertToNodeSpace(position));
}

bool CharacterScElm::message(const Message& message) {
    // Only the beginning of a touch by the player chooses a target, and only among enemies of his
    // own field who still stand. The answer is false even when one was chosen.
    if (message.kind == Message::Kind::Began && message.finger != Message::AUTO_PLAY &&
        m_actor->team == Team::Enemies && !m_actor->isPartners && m_actor->isStanding() &&
        covers(message.position)) {
        m_run.taps->target(*m_actor);
    }
    return false;
}

}  // namespace Quest
