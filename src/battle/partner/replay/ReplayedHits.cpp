/*
 * Replays what a skill of the partner's turn has done: its animations one after another, the icons
 * of its states, and the changes to the partner's field. start() marks a standing user as busy and
 * shows the first animation together with the icons. tick() waits for the running animation, has
 * applyHits() carry out the entry once, and then goes on from kind to kind until none is left. The
 * wait hangs on the use count of m_report, of which a running animation holds a copy. At the end
 * the user turns idle again.
 */
#include "battle/partner/replay/ReplayedHits.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/data/StateKinds.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/HitKinds.h"
#include "battle/partner/replay/HitResults.h"
#include "battle/partner/replay/PartnerOnField.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/rules/EnemyChoices.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/StateLook.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// The animation of a kind; those of blows depend on the user.
std::string animationOf(const Actor& user, HitKind kind) {
    // An empty name means that the kind has no animation, and showNext() then passes over it. The
    // names lack ".ssd", which showNext() adds. A blow at one character takes the name of the blow
    // at his whole side plus "_single".
    switch (kind) {
    case HitKind::PartyHurt: return blowAnimation(user, true);
    case HitKind::EnemiesHurt:
    case HitKind::EnemyFelled: return blowAnimation(user, false);
    case HitKind::AllyHurt: return blowAnimation(user, true) + "_single";
    case HitKind::EnemyHurt: return blowAnimation(user, false) + "_single";
    case HitKind::PartyHealed: return "lite_cure";
    case HitKind::EnemyHealed: return "lite_cure_reverse";
    case HitKind::StatesEnd: return "lite_effect_cancel";
    case HitKind::AllStatesEnd: return "lite_super_frozen_wave";
    case HitKind::StatesShortened: return "lite_effect_reduce";
    case HitKind::GoodForParty: return "lite_effect_advantages";
    case HitKind::BadForParty:
    case HitKind::PartyHurtPlainly: return "lite_effect_disadvantages";
    case HitKind::GoodForEnemies: return "lite_effect_advantages_reverse";
    case HitKind::BadForEnemies:
    case HitKind::EnemyTurns: return "lite_effect_disadvantages_reverse";
    case HitKind::PartyChanged:
    case HitKind::SlotsChanged: return "lite_effect_neutral";
    case HitKind::EnemiesChanged:
    case HitKind::EnemyInterval:
    case HitKind::EnemyAttribute: return "lite_effect_neutral_reverse";
    case HitKind::AllyBound:
    case HitKind::AllySkillBound: return "lite_bind";
    case HitKind::PartyBound: return "lite_effect_bind";
    default: return {};
    }
}

// A damage cut comes as the shield of all colours here, whatever attributes it is against.
SignFile comingSign(const AbnormalState& state, StateKind kind) {
    constexpr std::array kCuts{StateKind::DamageCut, StateKind::EnemyDamageCut,
                               StateKind::CountedDamageCut};
    return contains(kCuts, kind) ? SignFile{"state_icon_damagecut_allcolor.ssd"}
                                 : lookOf(state).coming;
}

// Animations of these hits play at the character whom they strike.
bool isAtOne(HitKind kind) {
    return kind == HitKind::AllyHurt || kind == HitKind::EnemyHurt || kind == HitKind::AllyBound ||
           kind == HitKind::AllySkillBound;
}

}  // namespace

void ReplayedHits::start() {
    // A user who isn't standing keeps his state, so that tick() can still find DyingActs in it.
    m_user->status.actionState =
        m_user->isStanding() ? ActionState::UsesSkill : m_user->status.actionState;
    if (m_entry.areHitsSkipped) {
        // m_entry is the step's own copy, so the caller's entry keeps its kinds. Without kinds
        // nobody else holds m_report, and the first tick() applies the entry and ends the step.
        m_entry.hitKinds.clear();
    }
    showNext();
    if (!m_entry.areHitsSkipped) {
        showStates();
    }
}

bool ReplayedHits::tick() {
    // One share is the step's own. The callback of the running animation does nothing but hold the
    // second one until it is gone. A kind without an animation takes no share, so nothing waits
    // for it.
    if (m_report.use_count() > 1) {
        return true;
    }
    // With two kinds the entry is applied after the first animation and before the second.
    if (!std::exchange(m_hasActed, true)) {
        applyHits(m_run, *m_user, m_entry);
    }
    if (m_next < m_entry.hitKinds.size()) {
        showNext();
        return true;
    }
    // This is asked before isStanding(), so that a user who acts while dying has that act used up
    // and fellCopies() called instead of merely turning idle.
    if (m_user->status.actionState == ActionState::DyingActs) {
        useDeathAct(m_user->enemyAI);
        m_user->status.actionState = ActionState::Idle;
        fellCopies(m_run, nullptr);
    } else if (m_user->isStanding()) {
        m_user->status.actionState = ActionState::Idle;
    }
    return false;
}

void ReplayedHits::showNext() {
    if (m_next >= m_entry.hitKinds.size()) {
        return;
    }
    // m_next moves on before the return for an empty name; otherwise tick() would come back to the
    // same kind for ever.
    const auto kind = static_cast<HitKind>(m_entry.hitKinds[m_next++]);
    const std::string animation = animationOf(*m_user, kind);
    if (animation.empty()) {
        return;
    }
    engine::Point place = UtilityForKorvel::getGameWindowCenter();
    const auto results = m_entry.hitResults.find(static_cast<int>(kind));
    // The key of the first result is the place of the struck character. Without results, or with
    // nobody at that place, the animation stays in the middle of the window.
    if (isAtOne(kind) && results != m_entry.hitResults.end() && !results->second.empty()) {
        const Team team = kind == HitKind::EnemyHurt ? Team::Enemies : Team::Allies;
        if (const Actor* struck =
                m_run.battle->partner.party(team).at(results->second.begin()->first)) {
            place = {struck->transform.currentX, struck->transform.currentY};
        }
    }
    // The animation lies over the chips, too.
    m_run.elements->add<Effect>(animation + ".ssd", place, ScreenDepth::CutIn)
        ->onEnd([report = m_report] {});
}

void ReplayedHits::showStates() {
    constexpr int kColumns = 3;
    constexpr float kStep = 20;
    // Counts the icons at each place, those of allies from 0 and those of enemies from
    // Party::PLACES on, so that the two sides don't share a counter.
    std::array<int, 2 * Party::PLACES> shown{};
    for (const auto& [id, state] : m_entry.states) {
        const StateInfo& info = infoOf(static_cast<StateKind>(id));
        if (info.side == StateSide::Enemy || state.turn <= 0 || !*info.picture ||
            !contains(m_entry.stateIds, id)) {
            continue;
        }
        const bool isOfEnemies = info.side == StateSide::Enemies;
        const SignFile look = comingSign(state, info.kind);
        m_run.battle->partner.party(isOfEnemies ? Team::Enemies : Team::Allies)
            .each([&](const Actor& actor) {
                if (!actor.isAlive() || actor.isBlownAway() ||
                    !contains(state.affectIndexesForMultiDisplay, actor.originalSlotIndex)) {
                    return;
                }
                const int number = shown[static_cast<size_t>(actor.originalSlotIndex +
                                                             (isOfEnemies ? Party::PLACES : 0))]++;
                // Three icons make a row. The fifth at one character has number 4, so column 1 and
                // row 1, which gives a shift of {30, 0}.
                const engine::Point shift{10 + kStep * static_cast<float>(number % kColumns),
                                          20 - kStep * static_cast<float>(number / kColumns)};
                m_run.elements->add<Effect>(
                    look.file,
                    engine::Point{actor.transform.currentX, actor.transform.currentY} + shift,
                    FieldDepth::Hit, look.changes);
            });
    }
}

}  // namespace Quest
