/*
 * Keeps two cursors over the field, one on the current target and one on the target after it. The
 * constructor loads an animation for each look a place can have and hides them all. From then on
 * tick() first asks mustHide(), then reads the targets from the battle's taps and has point() show
 * one look per place. While the whole node is hidden nothing is advanced.
 */
#include "battle/effects/TargetCursor.h"

#include "battle/actors/Battle.h"
#include "battle/elements/Places.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "battle/taps/Targets.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

// Only the first target can be locked.
const char* const kFiles[][3]{
    {"quest_target_icon.ssd", "quest_target_icon_auto.ssd", "quest_target_icon_lock.ssd"},
    {"quest_target_icon_next.ssd", "quest_target_icon_next_auto.ssd", nullptr}};

// It stays over its enemy's place, however he is shaken there, and goes along when he is pulled
// away.
engine::Point placeOver(const Actor& enemy) {
    return enemy.status.pulled ? overOf(enemy) : homeOf(enemy) + liftOf(enemy);
}

}  // namespace

TargetCursor::TargetCursor(BattleRun& run) : BaseScreenElement(run) {
    place(engine::Node::create(), FieldDepth::TargetCursor);
    for (size_t place = 0; place < m_cursors.size(); ++place) {
        for (size_t look = 0; look < LOOKS; ++look) {
            const char* const file = kFiles[place][look];
            // A look without a file leaves a null player, which point() skips. That is why the
            // second cursor is never asked for LOCKED.
            RZSSPlayer* const player = file ? addAnimation(*m_node, file, 0, {}, 0) : nullptr;
            if (player) {
                player->setVisible(false);
            }
            m_cursors[place].players[look] = player;
        }
    }
}

bool TargetCursor::mustHide() const {
    const DirectorState state = m_run.logic->state();
    const BattleField& field = m_run.battle->field;
    const Actor* const attacker = m_run.battle->taps.currentAttacker.get();
    // These ranges rest on the order in which DirectorState lists its values: a state put between
    // two of the bounds hides the cursor as well.
    const bool isEnemyTurn =
        state >= DirectorState::EnemyTurn && state <= DirectorState::AttacksEnd;
    const bool isPartnersTurn =
        state >= DirectorState::CoopTurnStart && state <= DirectorState::CoopPartnerRetire;
    // A single enemy needs no cursor, unless it forces itself on the party.
    const bool isClear =
        field.enemies.count(&Actor::isStanding) < 2 && !field.status.isInForce(StateKind::Taunt);
    return isEnemyTurn || isPartnersTurn || state < DirectorState::WaveBattleStart || isClear ||
           // The hungry choose for themselves.
           (attacker && attacker->isHungry()) ||
           m_run.waits->any({Wait::Skill, Wait::Change, Wait::Supporter});
}

void TargetCursor::tick() {
    m_node->setVisible(!mustHide());
    if (!m_node->isVisible()) {
        return;
    }
    Battle& battle = *m_run.battle;
    const TapTurn& taps = battle.taps;
    const Look chosen = taps.isTargetChosen ? BY_PLAYER : BY_BATTLE;
    const bool isLocked = lockedTarget(battle);
    // Of two enemies everybody knows who comes after the locked one.
    const bool pointsAtNext = !isLocked || battle.field.enemies.count(&Actor::isStanding) > 2;
    // With two enemies standing and the first locked, the second cursor gets null and disappears;
    // with three it points at the next target again.
    point(0, taps.targetActor.get(), isLocked ? LOCKED : chosen);
    point(1, pointsAtNext ? taps.subTargetActor.get() : nullptr, chosen);
}

void TargetCursor::point(size_t place, Actor* enemy, Look look) {
    Cursor& cursor = m_cursors[place];
    const bool isNew = cursor.enemy.get() != enemy;
    cursor.enemy = enemy;
    for (size_t each = 0; each < LOOKS; ++each) {
        RZSSPlayer* const player = cursor.players[each];
        if (!player) {
            continue;
        }
        const bool isShown = each == look && enemy && enemy->isStanding();
        // The animation starts over when the enemy changes or when this look takes over from
        // another one. Otherwise it runs on, so calling this each tick doesn't hold it at its
        // first picture.
        if (isShown && (isNew || !player->isVisible())) {
            player->head();
        }
        player->setVisible(isShown);
        if (isShown) {
            player->setPosition(placeOver(*enemy));
            player->next();
        }
    }
}

}  // namespace Quest
