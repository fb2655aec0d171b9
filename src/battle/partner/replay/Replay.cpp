/*
 * Plays the log on battle.partner, entry after entry. add queues the entries, and tick hands the
 * front one to its function in kRows once isBusy finds no wait held and no figure acting or
 * falling. Two kinds of entry go another way: an enemy attack stays at the front while attackNext
 * starts its attackers in turn, and tellMovie may take an entry even while something plays. begin
 * saves the crew and its status, and tick puts them back after beginAnew has asked for it.
 */
#include "battle/partner/replay/Replay.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/actors/BattleSave.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerField.h"
#include "battle/partner/replay/PartnerOnField.h"
#include "battle/partner/replay/ReplayedAttacks.h"
#include "battle/partner/replay/ReplayedEffects.h"
#include "battle/partner/replay/ReplayedEnemies.h"
#include "battle/partner/replay/ReplayedSkills.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"

namespace Quest {
namespace {

// What an entry leads to. Whatever takes time holds a wait, or is a character's step.
struct Row {
    LogKind kind;
    void (*show)(BattleRun& run, const LogEntry& entry);
};
// An entry whose kind has no row is still taken off the queue, and only its tired list has an
// effect. EnemyAttack has none because attackNext handles it.
constexpr std::array kRows{
    Row{LogKind::Tap, attackAsTold},
    Row{LogKind::Skill, showCutIn},
    Row{LogKind::EnemySkill, showEnemySkill},
    Row{LogKind::EnemySpeech, speakAsTold},
    Row{LogKind::EnemyMessage, announceAsTold},
    Row{LogKind::HitEffect, showHits},
    Row{LogKind::DamagedWithEffect, showDamage},
    Row{LogKind::AllDamagedWithEffect, showDamageToAll},
    Row{LogKind::HealingWithEffect, showHealing},
    Row{LogKind::StateTurnsElapse, countDownStates},
    Row{LogKind::CountEnemyTurns, countEnemyTurns},
    Row{LogKind::CurrentCount, setEnemyTurns},
    Row{LogKind::ChangeSkill, changeForm},
    Row{LogKind::MovieSkillStart, showMovieSkill},
    Row{LogKind::MovieSkillStartWithoutMovie, showMovieSkill},
    Row{LogKind::MovieSkillResult, showMovieResult},
    Row{LogKind::ExceedSkill, showCutIn},
    Row{LogKind::VersusSkill, showCutIn},
    Row{LogKind::LastTapSkill, showCutIn},
    Row{LogKind::RushAttackCutIn, showCutIn},
    Row{LogKind::SuperCooperation, showJointCutIn},
    Row{LogKind::FellowEffect, showJointCutIn},
    Row{LogKind::CoopAction, showCutIn},
    Row{LogKind::ShipSkill, showCutIn},
    Row{LogKind::GutsResurrection, showCutIn},
    Row{LogKind::CaptainAction, showCutIn},
    Row{LogKind::CommitDamage, weakenBarriers},
    Row{LogKind::ClearBlown, bringBack},
    Row{LogKind::EnemyRunsAway, runAwayAsTold},
};

void showTired(BattleField& partner, const std::vector<int>& tired) {
    for (size_t i = 0; i < tired.size(); ++i) {
        // The list holds the allies first, then the enemies. If PLACES were 6, index 7 would be
        // the enemy at place 1. Entries beyond both teams are ignored, and a short list leaves the
        // remaining actors as they were.
        const int place = static_cast<int>(i) % Party::PLACES;
        const Team team = i < Party::PLACES ? Team::Allies : Team::Enemies;
        if (Actor* actor = i < 2 * Party::PLACES ? partner.party(team).at(place) : nullptr) {
            actor->parameter.isTiredForced = tired[i] > 0;
        }
    }
}

}  // namespace

void Replay::begin() {
    m_isShown = true;
    // Crew and status are saved before showPartnersSide, which resets action states and positions
    // and writes the enemies' states into the status.
    m_crew = saveParty(m_run.battle->partner.allies);
    m_status = m_run.battle->partner.status;
    showPartnersSide(m_run);
}

void Replay::end() {
    clear();
    // The flag is cleared while it is read, so a second end() doesn't bring our side on again.
    if (std::exchange(m_isShown, false)) {
        showOwnSide(m_run);
    }
}

void Replay::beginAnew() {
    clear();
    // Has to follow clear(), which resets this flag too.
    m_beginsAnew = true;
}

void Replay::hideOurs() const {
    if (m_isShown) {
        hideOthers(m_run);
    }
}

void Replay::add(LogEntry entry) {
    // The tired list has a switch of its own: it can be dropped while the entry that carries it is
    // still shown.
    if (isSwitchedOff(LogKind::TiredList)) {
        entry.tired.clear();
    }
    if (!isSwitchedOff(entry.kind)) {
        m_entries.push_back(std::move(entry));
    }
}

void Replay::clear() {
    m_entries.clear();
    // m_hasAttacked may keep old marks here, because attackNext empties it whenever it starts with
    // m_isAttackRunning unset.
    m_isAttackRunning = m_beginsAnew = false;
}

void Replay::tick() {
    if (m_beginsAnew && !isBusy()) {
        m_beginsAnew = false;
        BattleField& partner = m_run.battle->partner;
        // Status and crew go back before begin(), which saves both again and puts the figures on
        // the field from them.
        partner.status = m_status;
        takeCrew(partner, m_crew);
        begin();
    }
    if (m_entries.empty()) {
        return;
    }
    // The first attacker waits until nothing plays. After that the attack goes on in spite of
    // isBusy, since its own attackers are what keeps the field busy.
    if (m_entries.front().kind == LogKind::EnemyAttack && (m_isAttackRunning || !isBusy())) {
        attackNext();
    } else if (tellMovie(m_run, m_entries.front())) {
        m_entries.pop_front();
    } else if (isBusy()) {
        hurryAttackers();
    } else {
        bool isGathering = false;
        // Entries that gather and follow each other are shown in the same tick, without asking
        // isBusy between them. The first one that doesn't gather waits for a later tick.
        do {
            const LogEntry entry = std::move(m_entries.front());
            m_entries.pop_front();
            const auto row = std::ranges::find(kRows, entry.kind, &Row::kind);
            if (row != kRows.end()) {
                row->show(m_run, entry);
            }
            showTired(m_run.battle->partner, entry.tired);
            // A party becomes one figure, or falls apart, all at once.
            isGathering = gathers(entry);
        } while (isGathering && !m_entries.empty() && gathers(m_entries.front()));
    }
}

bool Replay::isBusy() const {
    const auto isActing = [this](const Actor& actor) {
        const CharacterScElm* const character = m_run.elements->character(actor);
        // An actor without a figure, such as an enemy already dead when the side was shown, counts
        // as idle and can't hold up the log.
        return character && !character->isIdle();
    };
    const BattleField& partner = m_run.battle->partner;
    // Who has been felled falls with the next tick.
    const auto isFalling = [](const Actor& enemy) {
        return enemy.status.actionState == ActionState::Dying;
    };
    return m_run.waits->any({Wait::Skill, Wait::SkillHit, Wait::Story, Wait::Message,
                             Wait::TurnDamage, Wait::Change, Wait::Guts}) ||
           partner.allies.find(isActing) || partner.enemies.find(isActing) ||
           partner.enemies.find(isFalling);
}

void Replay::attackNext() {
    const LogEntry& entry = m_entries.front();
    BattleField& partner = m_run.battle->partner;
    if (!std::exchange(m_isAttackRunning, true)) {
        m_hasAttacked.fill(false);
    }
    const auto isOnItsWay = [](const Actor& enemy) {
        return enemy.status.actionState == ActionState::Requested;
    };
    // attack() sets Requested, and the next enemy has to wait until that state is left.
    if (partner.enemies.find(isOnItsWay)) {
        return;
    }
    for (size_t i = 0; i < entry.attackers.size() && i < entry.targets.size(); ++i) {
        Actor* const enemy = partner.enemies.at(entry.attackers[i]);
        // The mark is set before enemyAttacks is asked, so an enemy with nobody to strike isn't
        // tried again and the loop moves on within the same tick. With three attackers, one call
        // starts the first, a later one finds it marked and starts the second, and so on. An enemy
        // named twice attacks once.
        if (enemy && enemy->isStanding() && enemy->isAlive() &&
            !std::exchange(m_hasAttacked[static_cast<size_t>(entry.attackers[i])], true) &&
            enemyAttacks(m_run, entry, i)) {
            return;
        }
    }
    // Reached when nobody is left to start. The last attacker may still be moving then; the next
    // entry waits for it through isBusy, unless it is one that tellMovie takes.
    showTired(partner, entry.tired);
    m_entries.pop_front();
    m_isAttackRunning = false;
}

void Replay::hurryAttackers() const {
    if (m_entries.front().kind != LogKind::Tap) {
        return;
    }
    m_run.battle->partner.allies.each([](Actor& ally) {
        const auto hits = static_cast<size_t>(ally.attackHitFrames.count());
        // True only once the last hit has landed: with three hit frames, an index of 3 asks for
        // the next attack and 2 doesn't. Allies who aren't attacking get false.
        ally.status.attackRequested =
            ally.status.actionState == ActionState::Attacking && ally.status.attackHitIndex >= hits;
    });
}

}  // namespace Quest
