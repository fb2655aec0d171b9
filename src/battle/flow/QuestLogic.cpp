/*
 * Runs a battle as a stack of states and turns what the rules change into what is seen and heard.
 * Each tick works the topmost state by its StateRule: wait, announce, work, wait again, lead on.
 * Interludes lie above the main state and are taken off as they end, while entering a state
 * replaces the whole stack. Rules write their changes into an Outcome, whose entries show() hands
 * one by one to Shows. The ticks this takes come back through apply() as a delay, which holds up
 * the next work.
 */
#include "battle/flow/QuestLogic.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/bars/SlotChoice.h"
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/ActedMark.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Bomb.h"
#include "battle/effects/EarnedHealing.h"
#include "battle/effects/EnemyMarks.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/effects/Soul.h"
#include "battle/effects/StateEffects.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleSetup.h"
#include "battle/flow/Ends.h"
#include "battle/flow/Entrances.h"
#include "battle/flow/Fallen.h"
#include "battle/flow/Interludes.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestEnemyAI.h"
#include "battle/flow/Saving.h"
#include "battle/flow/StateRule.h"
#include "battle/flow/Stories.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/menus/Choices.h"
#include "battle/partner/PartnerLog.h"
#include "battle/passives/PassiveMoments.h"
#include "battle/presentations/CutIns.h"
#include "battle/presentations/HitEffect.h"
#include "battle/presentations/KeptStates.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/PlaySkillStep.h"
#include "battle/rules/SkillUses.h"
#include "battle/rules/TurnEndHarm.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/signs/EnemyTurnNumber.h"
#include "battle/special/Readiness.h"
#include "sound/SoundManager.h"

namespace Quest {
namespace {

// A counter that goes down counts as forward: the chip gets the flag as it is, the number at an
// enemy its opposite. The chip at the slot may belong to someone else, so its actor is compared
// first.
void showTurnsChanged(const BattleRun& run, const Actor& actor, bool isForward, int added) {
    StatusChip* const chip = StatusChip::at(run, actor.slotIndex);
    if (chip && chip->actor() == &actor) {
        chip->showTurning(isForward);
    }
    for (EnemyTurnNumber* number : run.elements->all<EnemyTurnNumber>()) {
        if (&number->enemy() == &actor) {
            number->pulse(!isForward, added);
        }
    }
}

// Turns what a rule has changed into what is seen.
struct Shows {
    // An object of this type is built for each entry, so what must outlast one entry lies in
    // show() and is only referred to here.
    BattleRun& run;
    const Outcome& outcome;
    // How long effects without a skill take, which are seen one after the other.
    int& ticks;
    // How much later a resist that was just told is seen, and with it who has helped.
    int& resistTicks;

    // Nobody falls here, even if the blow was deadly; show() looks for the beaten in a second
    // pass.
    void operator()(const Blow& blow) const { run.events->send(CommitDamage{blow}); }
    void operator()(const Cure& cure) const {
        if (cure.carrier) {
            carryHealing(run, cure);
        } else {
            run.events->send(Healing{cure});
            showCure(run, cure);
        }
    }
    // Only an enemy's fall takes the way through fell(). All other orders, an ally's fall among
    // them, go to the character on screen and lapse if there is none.
    void operator()(const Order& order) const {
        const auto* const fall = std::get_if<orders::Fall>(&order.order);
        if (fall && order.actor->team == Team::Enemies) {
            fell(run, *order.actor, *fall);
        } else if (CharacterScElm* character = run.elements->character(*order.actor)) {
            character->order(order.order);
        }
    }
    // Chips and icons look at the states themselves.
    void operator()(const StateChange& change) const {
        if (change.hasBegun) {
            showNewState(run, change.state);
        }
    }
    void operator()(const Acted& acted) const { showActed(run, acted, resistTicks); }
    void operator()(const Came& came) const {
        // An effect that is shown holds its place for 30 ticks at least, one that shows nothing
        // for none. Effects of 20, 0 and 50 ticks bring the sum to 30, 30 and 80.
        constexpr int kLeast = 30;
        const int shown = showEffect(run, came, ticks);
        ticks += shown > 0 ? std::max(kLeast, shown) : 0;
    }
    void operator()(const Play& play) const {
        // A captain who has kept the party from falling uses no skill for it.
        if (play.kind == SkillKind::Captain) {
            tellPartner(run, *play.user, play.kind);
            playCutIn(run, *play.user, CutInKind::StoodIn);
        } else {
            playSkill(run, *play.user, play.kind);
        }
    }
    void operator()(const Choice& choice) const { askPlayer(run, choice); }
    void operator()(const Cue& cue) const {
        switch (cue.kind) {
        case CueKind::SlotDrawn:
            // This cue may come without an actor, so the slot is read only if there is one.
            if (StatusChip* chip =
                    cue.actor ? StatusChip::at(run, cue.actor->slotIndex) : nullptr) {
                chip->restartSlot();
            }
            break;
        case CueKind::TurnCounterUp:
        case CueKind::TurnCounterDown:
            showTurnsChanged(run, *cue.actor, cue.kind == CueKind::TurnCounterDown,
                             static_cast<int>(cue.amount));
            break;
        case CueKind::SkillReady: playBattleSE("se_quest_genki_max.ogg"); break;
        case CueKind::BarrierWeakened:
        case CueKind::BarrierBroken:
        case CueKind::BarrierRestored:
        case CueKind::FortressWeakened:
        case CueKind::FortressBroken:
            // The cue names only who was struck; the striker has to be found in the whole outcome,
            // which is why Shows keeps it.
            run.events->send(BarrierDamage{strikerOf(outcome, cue.actor.get()), cue.actor,
                                           cue.amount, cue.kind});
            break;
        case CueKind::CriticallyStruck:
        case CueKind::Missed:
        case CueKind::Endured:
        case CueKind::Repelled:
        case CueKind::DamageCut: showPlight(run, cue.actor.get(), cue.kind); break;
        case CueKind::HelpCame:
            showEnemy(run, cue.actor);
            // A state that changes the attribute of all enemies holds for the new one, too.
            if (cue.actor->parameter.changedAttribute != Attribute::None) {
                showNewAttribute(run, *cue.actor, homeOf(*cue.actor));
            }
            break;
        case CueKind::Resisted:
            // Set, not added to: Acted entries that follow directly read it, and show() clears it
            // at the next entry of another type.
            resistTicks =
                showResist(run, cue.actor.get(), cue.hindrance, static_cast<int>(cue.amount));
            break;
        case CueKind::Relieved: showRelief(run, *cue.actor, cue.hindrance, cue.amount > 0); break;
        case CueKind::HealedByMap: showMapCure(run, *cue.actor); break;
        case CueKind::RecoveryCollected: carryHealing(run, {.carrier = cue.actor}); break;
        case CueKind::BombCaught:
            for (Bomb* bomb : run.elements->all<Bomb>()) {
                if (&bomb->bearer() == cue.actor.get()) {
                    bomb->beCaught();
                }
            }
            break;
        case CueKind::SoulLeft: run.elements->add<Soul>(*cue.actor); break;
        case CueKind::EnemyHeld: markHeldEnemy(run, *cue.actor); break;
        case CueKind::GaugeRewound:
            if (StatusChip* const chip = StatusChip::at(run, cue.actor->slotIndex)) {
                chip->showRewinding();
            }
            break;
        case CueKind::CancelPrevented: showKeptStates(run, *cue.actor); break;
        case CueKind::FirstStrike: showFirstStrike(run, *cue.actor); break;
        case CueKind::LuckyStrike:
            // Here the amount is no quantity but tells which enemy is meant.
            showLuckyStrike(run, *cue.actor,
                            run.battle->field.enemies.at(static_cast<int>(cue.amount)));
            break;
        case CueKind::StateKept:
        case CueKind::StocksCleared: lightUpChip(run, *cue.actor, cue.kind); break;
        case CueKind::GotHungry: SoundManager::playVOICE("10334_transform_02.ogg"); break;
        case CueKind::Fed: SoundManager::playVOICE("10334_transform_01.ogg"); break;
        }
    }
};

// The player may still choose what a skill does, when others are to charge with it and captains to
// answer it.
class AfterChoices : public BaseScreenElement {
public:
    AfterChoices(BattleRun& run, engine::Ref<Actor> user)
        : BaseScreenElement(run), m_user(std::move(user)) {}

    // Without an open choice all of this happens in the first tick. Otherwise it waits, and asks
    // the captains anew, because hear() had asked for answers while the choice was still open.
    void tick() override {
        if (m_run.waits->any({Wait::Choice})) {
            m_hasChosen = true;
            return;
        }
        Outcome outcome;
        chargeBySkill(*m_run.battle, *m_user, outcome);
        // The ticks that show() answers are dropped here, so this charging doesn't hold up the
        // state as apply() would.
        m_run.logic->show(outcome);
        if (m_hasChosen) {
            askCaptainsAnew(m_run, *m_user);
        }
        end();
    }

private:
    engine::Ref<Actor> m_user;
    bool m_hasChosen = false;
};

// Slots that are being drawn keep taps away, but not while others strike.
bool doSlotsSpin(const BattleRun& run) {
    return run.waits->any({Wait::Slots}) && run.battle->allStopped(Team::Allies);
}

// Behind the enemies' attacks revenge may still win, and a map that heals raise the party.
bool isFallOpen(const BattleRun& run) {
    // Goes by the topmost state, so an interlude above one of these closes the question for as
    // long as it runs.
    switch (run.logic->state()) {
    case DirectorState::AttacksEnd:
        return run.waits->any({Wait::TurnDamage}) || healsByMap(*run.battle);
    case DirectorState::SorbelHeal:
    case DirectorState::EnemyTurnPasses:
    case DirectorState::MapTurnEndEffect: return healsByMap(*run.battle);
    default: return false;
    }
}

}  // namespace

// The stack starts with one state and never gets empty, since state() and mainState() read its
// ends unchecked.
QuestLogic::QuestLogic(BattleRun& run) : m_run(run), m_visits{{DirectorState::Initialized}} {
    m_run.events->addListener<FinishSkill>(this);
    m_run.events->addListener<Revival>(this);
}

void QuestLogic::start() {
    setUpBattle(m_run);
    // Taken after the setup, so that a party already without health at the start doesn't count as
    // newly fallen.
    m_hasFallen = m_run.battle->field.status.teamHp <= 0;
    enter(DirectorState::WaitCoopReady);
}

void QuestLogic::tick() {
    // A delay of 3 skips the work of three ticks; the fourth works again. Ticks, the input lock
    // and the watch for a fall go on meanwhile.
    if (m_delay > 0) {
        --m_delay;
    } else {
        work();
    }
    keepFall();
    // A state entered by the work above already counts this tick, so it finds at least 1 when it
    // first works itself.
    ++m_visits.back().ticks;
    int& lock = m_run.battle->taps.inputLockTicks;
    lock = std::max(0, lock - 1);
}

// Whoever leaves the game as his party falls comes back to that. A fall as a wave opens, or on the
// way to it, isn't saved: the question comes only behind that.
void QuestLogic::keepFall() {
    // Leaves m_hasFallen as it was, so a fall that lasts is noticed as new once the question is
    // closed.
    if (isFallOpen(m_run)) {
        return;
    }
    const Battle& battle = *m_run.battle;
    const bool hasFallen = battle.field.status.teamHp <= 0;
    // The exchange has to stand first: it must also run when the party has health, or a second
    // fall after a revival would not be new.
    const bool isNew = !std::exchange(m_hasFallen, hasFallen) && hasFallen;
    // These comparisons rest on the order in which DirectorState lists its states; moving one
    // there changes which falls are saved.
    const bool isBetweenWaves = battle.memory.isWaveOver ||
                                mainState() <= DirectorState::WaveBattleStart ||
                                (state() == DirectorState::HungryDamage && areEnemiesBeaten(m_run));
    if (isNew && !m_run.isLesson && !isBetweenWaves && mainState() < DirectorState::QuestEnd) {
        saveBattle(m_run, SaveWay::Now);
    }
}

void QuestLogic::work() {
    const StateRule& rule = ruleOf(state());
    const Waits& waits = *m_run.waits;
    // The work may enter a state or push an interlude, which changes the stack. So the visit is
    // kept as an index, not a reference, and the count tells whether the stack was replaced, even
    // by the same state.
    const int entries = m_entries;
    const size_t visit = m_visits.size() - 1;
    if (!m_visits[visit].hasWorked) {
        if (waits.any(rule.before)) {
            return;
        }
        // Marked before the call, so that it isn't announced again when the state comes back from
        // an interlude. The waits are checked once more because the announcement may have begun
        // one.
        if (rule.announce && !std::exchange(m_visits[visit].isAnnounced, true)) {
            rule.announce(m_run);
            if (waits.any(rule.before) || m_visits.size() > visit + 1) {
                return;
            }
        }
        // Work that answers false is repeated in the next tick; a rule without work counts as
        // done. If it has entered a state, this visit is gone and mustn't be marked.
        if ((rule.work && !rule.work(m_run)) || m_entries != entries) {
            return;
        }
        // Also set when the work has pushed an interlude: after that the state doesn't work again
        // but goes straight on to its last waits.
        m_visits[visit].hasWorked = true;
        if (!rule.after.empty()) {
            // What the work has begun can be waited for from the next tick on.
            return;
        }
    }
    const bool isInterrupted = m_visits.size() > visit + 1;
    // work() runs only without a delay, so one found here was asked for just now, mostly through
    // apply(). If next() leads nowhere, it is asked again in the next tick.
    if (!isInterrupted && m_delay == 0 && !waits.any(rule.after)) {
        rule.next(m_run);
    }
}

void QuestLogic::enter(DirectorState state) {
    // Interludes still waiting are dropped with the old state. A delay isn't: it holds up the new
    // state's first work.
    m_visits.assign(1, {state});
    ++m_entries;
    // Only the main state is written down; interrupt() leaves this value alone.
    m_run.battle->quest.workState.directorState = static_cast<int>(state);
}

void QuestLogic::interrupt(DirectorState interlude) {
    const auto isSame = [interlude](const Visit& visit) { return visit.state == interlude; };
    // The main state is compared too, so it can't be its own interlude.
    if (std::none_of(m_visits.begin(), m_visits.end(), isSame)) {
        m_visits.push_back({interlude});
    }
}

void QuestLogic::endInterlude() {
    if (m_visits.size() > 1) {
        m_visits.pop_back();
        // Only the ticks start anew. What was announced and worked stays so, and the state goes on
        // where it was interrupted.
        m_visits.back().ticks = 0;
        apply(refreshReadiness);
    }
}

void QuestLogic::delay(int ticks) {
    // Delays overlap and don't add up: 20 asked for while 30 are left changes nothing.
    m_delay = std::max(m_delay, ticks);
}

bool QuestLogic::isBusy() const {
    return m_run.waits->any({Wait::Menu, Wait::Tip, Wait::Skill, Wait::Change, Wait::Choice});
}

// An answering captain counts in whatever state the battle is; other allies only while one of the
// two states is topmost.
bool QuestLogic::actsOfOwnAccord(const Actor& user) const {
    return user.team == Team::Allies &&
           (state() == DirectorState::AutoActivate || state() == DirectorState::CoopAutoActivate ||
            m_run.battle->memory.answeringCaptain.get() == &user);
}

bool QuestLogic::awaitsPlayer() const {
    const BattleField& field = m_run.battle->field;
    return state() == DirectorState::PlayerTurn && field.status.teamHp > 0 &&
           field.enemies.find(&Actor::isStanding) && !isBusy() &&
           !m_run.waits->any({Wait::Exchange, Wait::Supporter, Wait::Clash});
}

bool QuestLogic::mayPlayerAct() const {
    return awaitsPlayer() && !doSlotsSpin(m_run);
}

// With slots being moved, an open choice doesn't forbid the menu. The partner's turn needs its own
// case, as mayPlayerAct() is true only in the player's. There no attack may have been tapped yet,
// and auto play rules out all three.
bool QuestLogic::mayOpenMenu() const {
    // A menu opens only where it can stop the battle, also while the player moves slots.
    const bool isStill = m_run.elements->find<SlotChoice>()
                             ? !m_run.waits->any({Wait::Menu, Wait::Tip, Wait::Skill, Wait::Change})
                         : state() == DirectorState::CoopPartnerTurn
                             ? !isBusy()
                             : mayPlayerAct() && m_run.battle->taps.attackCount == 0;
    return isStill && !m_run.autoTap->isAutoPlay();
}

int QuestLogic::apply(const std::function<void(Battle&, Outcome&)>& rule) {
    Outcome outcome;
    rule(*m_run.battle, outcome);
    const int ticks = show(outcome);
    delay(ticks);
    return ticks;
}

int QuestLogic::show(const Outcome& outcome) {
    tellPartner(m_run, outcome);
    int ticks = 0;
    int resistTicks = 0;
    for (const Outcome::Entry& entry : outcome.entries) {
        // After a resist, Acted, Acted, Blow, Acted, the first two helpers get its ticks and the
        // last gets 0.
        if (!std::holds_alternative<Acted>(entry)) {
            resistTicks = 0;
        }
        std::visit(Shows{m_run, outcome, ticks, resistTicks}, entry);
    }
    // Enemies fall once all of it is seen on them.
    for (const Outcome::Entry& entry : outcome.entries) {
        const auto* const blow = std::get_if<Blow>(&entry);
        // The last argument tells fellTheBeaten whether it was something other than an attack;
        // hear() passes true for skills.
        if (blow && blow->asksWhoDied && blow->target->team == Team::Enemies) {
            fellTheBeaten(m_run, blow->attacker.get(), blow->kind != DamageKind::Attack);
        }
    }
    // Only Came entries have added to this; an outcome without them delays nothing.
    return ticks;
}

void QuestLogic::hear(const FinishSkill& event) {
    Battle& battle = *m_run.battle;
    // Comes before the booking, and also for a skill without a user, for which nothing is booked.
    fellTheBeaten(m_run, event.user.get(), true);
    const bool isOfOwnAccord = event.user && actsOfOwnAccord(*event.user);
    Outcome outcome;
    if (isOfOwnAccord) {
        bookOwnAccord(battle, *event.user, outcome);
    } else if (event.user) {
        bookSkill(battle, *event.user, event.kind, outcome);
        if (event.user->team == Team::Allies && event.kind == SkillKind::Skill) {
            m_run.elements->add<AfterChoices>(event.user);
        }
    }
    show(outcome);
    // The enemies answer last, as interludes that are asked for first do.
    m_run.enemyAI->reactToSkill(event);
    askForAnswers(m_run, event, isOfOwnAccord);
    tellStory(m_run, StoryMoment::AfterSkill);
}

void QuestLogic::hear(const Revival& event) {
    const bool isAnew = event.way == Revival::Way::Anew;
    // Has to be asked before the rule below revives the party and so changes the battle it looks
    // at.
    if (!isAnew && doesRevivalEndTurn(*m_run.battle)) {
        states::announceFreedToy(m_run);
    }
    apply(isAnew ? continueBattle : reviveParty);
    m_run.autoTap->setAutoPlay(false);
    // Ends whatever ran, interludes included, but the delay from apply() still passes before the
    // new state works.
    enter(isAnew ? DirectorState::Continue : DirectorState::ToluResurrection);
}

}  // namespace Quest
