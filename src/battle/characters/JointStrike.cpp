/*
 * Adapts the ordinary attack for the one who completes a cooperation. The base class goes through
 * the hits, and the overrides compare the current hit with the joint one to add the shock, to put
 * the quest's effects in place of the usual damage, and to drop the blows after it. The kind of
 * attack decides which of these apply.
 */
#include "battle/characters/JointStrike.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/presentations/CooperationHit.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/SkillEngine.h"
#include "sound/SoundManager.h"

namespace Quest {
namespace {

// The row that its damage strikes; the last effect that names one decides.
std::string locationOf(const Cooperation& cooperation) {
    // Effects of types 1 to 3 that name a known row overwrite the result, and others leave it
    // alone. A "front" followed by "all" gives "all", and without a match the text stays empty.
    constexpr int kDamages = 3;
    std::string location;
    for (const SkillEffect& effect : cooperation.effects) {
        const std::string own = effect.args.text("location");
        const bool isRow = own == "front" || own == "back" || own == "all";
        location = effect.type >= 1 && effect.type <= kDamages && isRow ? own : location;
    }
    return location;
}

}  // namespace

// Counted from zero: of five hits it is number 2, and with three or fewer it is the very first,
// number 0.
int JointStrike::jointHit() const {
    return std::max(0, hitCount() - 3);
}

// What lets attacks strike several enemies helps only super cooperations.
void JointStrike::addTargets(Actor& first) {
    if (m_kind == orders::AttackKind::SuperCooperation) {
        AttackStep::addTargets(first);
    } else {
        m_targets.push_back({.actor = &first});
    }
}

void JointStrike::strikeTargets() {
    if (hits() == jointHit()) {
        SoundManager::playOverlapSE("se_quest_coopshock.ogg");
        if (m_kind == orders::AttackKind::SkillCooperation) {
            showCooperationHit(character().run(), "all");
        }
    }
    // In a cooperation of the quest with five hits, numbers 0 to 2 strike, and 3 and 4 do nothing.
    // The commit below has the same condition and must stay in step with this one.
    if (!isOfQuest() || hits() <= jointHit()) {
        AttackStep::strikeTargets();
    }
}

void JointStrike::hitTargets(Outcome& outcome) {
    if (isOfQuest() && hits() == jointHit()) {
        takeEffect(outcome);
    } else {
        AttackStep::hitTargets(outcome);
    }
}

void JointStrike::takeEffect(Outcome& outcome) {
    Battle& battle = character().battle();
    // The index has to be valid here, which matters just for the quest's own cooperations, as no
    // other kind gets this far.
    const Cooperation& cooperation = battle.quest.cooperations[static_cast<size_t>(m_cooperation)];
    SkillEngine(battle).use(
        character().actor(),
        {.kind = SkillKind::Cooperation, .effects = cooperation.effects, .countsDamage = true},
        outcome);
    showCooperationHit(character().run(), locationOf(cooperation));
}

void JointStrike::commit() {
    if (!isOfQuest() || hits() <= jointHit()) {
        AttackStep::commit();
    }
}

}  // namespace Quest
