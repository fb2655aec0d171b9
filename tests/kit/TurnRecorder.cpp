/*
 * Packs the state of a battle into a string whenever the player's turn gives way to another state,
 * or the battle is over, and finds where two such recordings part. tick() first clears the values
 * that may differ without meaning anything, so that plain comparison of the strings is enough.
 * differenceTo() unpacks only the first pair that differs, to name the values.
 */
#include "tests/kit/TurnRecorder.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "battle/actors/BattleSave.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "tests/kit/Describer.h"

using namespace Quest;

namespace {

std::vector<std::string> describe(const std::string& turn) {
    Describer describer;
    if (const auto save = unpack<BattleSave>(turn)) {
        describer.add("save", *save);
    }
    return std::move(describer).lines();
}

// Leans on the order of the enumerators: everything from SupportSkillEffect to CoopSkillEffect,
// both included, belongs to the player's turn.
bool isPlayersTurn(DirectorState state) {
    return state >= DirectorState::SupportSkillEffect && state <= DirectorState::CoopSkillEffect;
}

}  // namespace

void TurnRecorder::tick(BattleRun& run) {
    const DirectorState state = run.logic->state();
    // Only PlayerTurn sets the flag, and it stays set through the skill effects, so an effect
    // doesn't end the turn.
    m_isInTurn |= state == DirectorState::PlayerTurn;
    // The exchange runs only when the state is no longer the player's, so one turn is reported
    // once.
    const bool hasTurnEnded = !isPlayersTurn(state) && std::exchange(m_isInTurn, false);
    if (!hasTurnEnded && !run.logic->isOver()) {
        return;
    }
    BattleSave save(*run.battle);
    if (run.logic->isOver()) {
        // Nobody fights any more: only what is told of the battle counts.
        save = {};
        save.quest.result = run.battle->quest.result;
        save.progress = run.battle->progress;
        save.progress.waveTurns = 0;
    }
    // Where the fallen lie and what they would have done is nothing that counts, nor how many hits
    // the last attack had, or where allies stand whom a fortress hides.
    for (SavedActor& enemy : save.enemies) {
        enemy.place.currentX = enemy.place.currentY = 0;
        enemy.status.attackHitIndex = 0;
        if (enemy.status.actionState == ActionState::Dead) {
            enemy.enemyAI = {};
        }
    }
    for (SavedActor& ally : save.allies) {
        ally.status.attackHitIndex = 0;
        if (ally.place.currentScale == 0) {
            ally.place.currentX = ally.place.currentY = 0;
        }
    }
    m_turns.push_back(pack(save));
}

std::string TurnRecorder::differenceTo(const TurnRecorder& other) const {
    // The comparison stops at the end of the shorter recording. If three turns are equal and one
    // side has a fourth, the text says "turn 4 ends otherwise, or not at all".
    const auto [here, there] = std::ranges::mismatch(m_turns, other.m_turns);
    if (here == m_turns.end() && there == other.m_turns.end()) {
        return {};
    }
    std::ostringstream text;
    text << "turn " << here - m_turns.begin() + 1 << " ends otherwise";
    if (here == m_turns.end() || there == other.m_turns.end()) {
        return text.str() + ", or not at all";
    }
    text << differences(describe(*here), describe(*there));
    return text.str();
}
