/*
 * Leads an attack with a skill in front of it and, if others join, brings them to strike together.
 * After the cut-ins, tick() uses a super cooperation, calls the partners once, lets runUp() bring
 * the character to the target and then ticks the strike. Without partners it goes straight to the
 * strike, and setOut() is left to the caller. The partners are steered through their status:
 * cooperationSub keeps them waiting, and cooperationStartFrame tells how long they wait after it
 * is cleared. The destructor clears the flag again, so that nobody is left standing if the step
 * ends early.
 */
#include "battle/characters/SpecialStep.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/JointStrike.h"
#include "battle/characters/OrderSteps.h"
#include "battle/characters/Pull.h"
#include "battle/characters/Way.h"
#include "battle/data/FirstOfType.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/ChainFactor.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerLog.h"
#include "battle/presentations/FieldShade.h"
#include "battle/presentations/JointCutIns.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/SpecialMarks.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Cooperations.h"
#include "battle/special/SpecialSkills.h"
#include "battle/taps/AttackQueue.h"
#include "battle/taps/Chain.h"
#include "battle/taps/Targets.h"
#include "battle/taps/Timing.h"

namespace Quest {

SpecialStep::SpecialStep(CharacterScElm& character, const orders::Attack& attack)
    : m_character(character), m_attack(attack) {}

SpecialStep::~SpecialStep() {
    letPartnersGo();
    leaveQueue(m_character.battle(), m_character.actor());
}

void SpecialStep::setOut() {
    Actor& actor = m_character.actor();
    // The &= can drop a planned last tap when nobody is left to strike, but can't plan one.
    actor.status.lastTapPlanned &= !isStrikeVain(m_character.battle());
    if (actor.status.lastTapPlanned) {
        tellPartner(m_character.run(), actor, SkillKind::LastTap);
        use(actor, Special::LastTap);
    }
}

void SpecialStep::start() {
    Battle& battle = m_character.battle();
    Actor& actor = m_character.actor();
    if (isStrikeVain(battle)) {
        return;
    }
    // Set only past the vain check: an empty m_owner keeps tick() from using a skill or calling
    // partners.
    m_owner = m_attack.member ? m_attack.member : engine::Ref<Actor>(&actor);
    // Needs at least one partner, since back() is called on the list.
    if (m_attack.kind == orders::AttackKind::SuperCooperation) {
        const std::vector<Actor*> fellows = fellowsOf(battle, *m_owner);
        // The last partner has completed it by his tap; the owner needn't strike with them.
        tellPartner(m_character.run(), m_attack.partners.back().get(),
                    {m_attack.partners.begin(), m_attack.partners.end()});
        tellPartner(m_character.run(), nullptr, {fellows.begin(), fellows.end()});
    }
    if (isJoined()) {
        m_cutIn = playCutIns(m_character.run(), cutIns());
    }
}

std::vector<CutInLook> SpecialStep::cutIns() const {
    const Battle& battle = m_character.battle();
    const Joining members(m_attack.partners.begin(), m_attack.partners.end());
    switch (m_attack.kind) {
    case orders::AttackKind::Cooperation:
        return {cooperationCutIn(
            battle, battle.quest.cooperations[static_cast<size_t>(m_attack.cooperation)], members)};
    case orders::AttackKind::SuperCooperation: {
        const std::vector<Actor*> fellows = fellowsOf(m_character.battle(), *m_owner);
        std::vector looks = fellowCutIns(battle, {fellows.begin(), fellows.end()});
        looks.insert(looks.begin(), superCooperationCutIn(battle, *m_owner, members));
        return looks;
    }
    case orders::AttackKind::SkillCooperation:
        return {skillCooperationCutIn(
            battle, battle.field.status.state(StateKind::SkillCooperation), members)};
    default: return {};
    }
}

bool SpecialStep::tick() {
    if (m_cutIn && !m_cutIn->hasEnded()) {
        return true;
    }
    // The exchange lets this block run once. Whether the strike is vain is asked anew because the
    // skill just used may have felled the last enemy.
    if (m_owner && !std::exchange(m_hasBegun, true)) {
        if (m_attack.kind == orders::AttackKind::SuperCooperation) {
            use(*m_owner, Special::SuperCooperation);
        }
        if (!isStrikeVain(m_character.battle())) {
            callPartners();
        }
    }
    // Asked after callPartners(), which may have emptied the list; then he strikes alone without a
    // run-up.
    if (isJoined() && !runUp()) {
        return true;
    }
    if (!m_strike) {
        m_strike = isJoined() ? std::make_unique<JointStrike>(m_character, m_attack)
                              : std::make_unique<AttackStep>(m_character, m_attack);
        m_strike->start();
    }
    return m_strike->tick();
}

void SpecialStep::use(Actor& owner, Special special) {
    BattleRun& run = m_character.run();
    // Whom he has aimed at may have fallen by those before him.
    aimAnew(*run.battle, m_character.actor());
    // Kept to compare after useSpecial(): the tap's chain value and the shown factor are touched
    // only if the chain has changed.
    const float chainBefore = shownChain(*run.battle);
    Outcome outcome;
    const std::vector<SpecialGain> gains =
        useSpecial(*run.battle, owner, m_character.actor(), special, outcome);
    run.logic->show(outcome);
    showSpecialMarks(run, m_character.actor(), gains, special == Special::LastTap && isJoined());
    if (const float chain = shownChain(*run.battle); chain != chainBefore) {
        m_attack.tap.chainValue = chain;
        showChainFactor(run);
    }
}

void SpecialStep::callPartners() {
    if (!isJoined()) {
        return;
    }
    // Whoever was blown away since his tap can't come.
    std::erase_if(m_attack.partners,
                  [](const engine::Ref<Actor>& partner) { return !partner->isOnField(); });
    playBattleSE("se_quest_coop.ogg");
    const bool isSuper = m_attack.kind == orders::AttackKind::SuperCooperation;
    m_character.run().elements->add<AfterSpeed>();
    m_character.show(Motion::Ready, Motion::Hold, false);
    for (const engine::Ref<Actor>& partner : m_attack.partners) {
        CharacterScElm* const character = m_character.run().elements->character(*partner);
        if (character && character != &m_character) {
            // Set before the order, so that the partner is already held when he takes it up. The
            // character himself may stand in the list and is left out.
            partner->status.cooperationSub = true;
            character->order(orders::Attack{.kind = orders::AttackKind::Joined,
                                            .tap = m_attack.tap,
                                            .member = isSuper ? m_owner : engine::Ref<Actor>()});
        }
    }
}

// Returns true once the character has arrived, and from then on. Before that it goes through the
// wait for the others, the ticks of m_ticksToStart, and the run, whose start is preceded by
// setOut().
bool SpecialStep::runUp() {
    if (m_isThere) {
        return true;
    }
    if (!m_run) {
        if (!areAllReady()) {
            return false;
        }
        startTogether();
        m_run = runToTarget(m_character);
    }
    if (m_ticksToStart > 0) {
        --m_ticksToStart;
        return false;
    }
    if (!std::exchange(m_hasStarted, true)) {
        setOut();
        m_run->start();
    }
    m_isThere = !m_run->tick();
    return m_isThere;
}

bool SpecialStep::areAllReady() {
    // Who can't come isn't waited for.
    constexpr int kLongest = 90;
    const ScreenElementManager& elements = *m_character.run().elements;
    // The count rises before the test, so the 91st call goes ahead whoever is missing.
    return ++m_ticksWaiting > kLongest ||
           std::ranges::all_of(m_attack.partners, [&](const engine::Ref<Actor>& partner) {
               CharacterScElm* const character = elements.character(*partner);
               // A partner whose cooperationSub is unset counts as ready at once; a held one must
               // be in the Hold motion with his motions over.
               return !partner->status.cooperationSub || !partner->isOnField() || !character ||
                      (partner->motion == Motion::Hold && character->motions().isOver());
           });
}

void SpecialStep::startTogether() {
    Battle& battle = m_character.battle();
    const Actor* const target = aimAnew(battle, m_character.actor());
    // Ticks from setting out to the blow. It dereferences target, so both loops below call it only
    // behind a check for null.
    const auto ticksToBlow = [&](const Actor& actor) {
        const HitFrames marks = hitFramesOf(actor);
        const bool isOwn = &actor == &m_character.actor();
        const engine::Point place =
            isOwn ? placeToStrike(actor, *target) : placeToJoin(actor, *target);
        const int way = isPuller(actor) ? 0 : wayTo(actor, place).ticks;
        return way +
               (isOwn ? std::max(marks.fromEnd(3), marks.frames.front()) : marks.frames.front());
    };
    // Two passes, as the longest time must be known first. If one partner needs 30 ticks and
    // another 20, they get start frames of 0 and 10, and both blows fall at 30.
    int longest = 0;
    for (const engine::Ref<Actor>& partner : m_attack.partners) {
        longest = target ? std::max(longest, ticksToBlow(*partner)) : 0;
    }
    for (const engine::Ref<Actor>& partner : m_attack.partners) {
        partner->status.cooperationStartFrame = target ? longest - ticksToBlow(*partner) : 0;
    }
    // His own start frame comes from the loop above if he is in the list. The frames must be
    // written before letPartnersGo(), since a ReadyStep measures against them once the flag is
    // cleared.
    m_ticksToStart = m_character.actor().status.cooperationStartFrame;
    letPartnersGo();
}

void SpecialStep::letPartnersGo() {
    for (const engine::Ref<Actor>& partner : m_attack.partners) {
        partner->status.cooperationSub = false;
    }
}

}  // namespace Quest
