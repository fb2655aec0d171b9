#include "battle/effects/TargetCursor.h"

#include "battle/actors/Battle.h"
#include "battle/elements/Parts.h"
#include "battle/elements/Places.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/taps/Targets.h"

namespace Quest {
namespace {

const char* const kFiles[][3]{
    {"quest_target_icon.ssd", "quest_target_icon_auto.ssd", "quest_target_icon_lock.ssd"},
    {"quest_target_icon_next.ssd", "quest_target_icon_next_auto.ssd",
     "quest_target_icon_next_lock.ssd"}};

}  // namespace

TargetCursor::TargetCursor(BattleRun& run) : BaseScreenElement(run) {
    place(engine::Node::create(), FieldDepth::TargetCursor);
    for (size_t place = 0; place < m_cursors.size(); ++place) {
        for (size_t look = 0; look < LOOKS; ++look) {
            RZSSPlayer* const player = addAnimation(*m_node, kFiles[place][look], 0, {}, 0);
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
    const bool isEnemyTurn = state >= DirectorState::EnemyTurn && state <= DirectorState::AttacksEnd;
    // A single enemy needs no cursor, unless it forces itself on the party.
    const bool isClear =
        field.enemies.count(&Actor::isStanding) < 2 && !field.status.isInForce(StateKind::Taunt);
    return isEnemyTurn || state < DirectorState::WaveBattleStart || isClear ||
           m_run.waits->any({Wait::Skill, Wait::Change, Wait::Supporter});
}

TargetCursor::Look TargetCursor::look() const {
    return lockedTarget(*m_run.battle)           ? LOCKED
           : m_run.battle->taps.isTargetChosen ? BY_PLAYER
                                                 : BY_BATTLE;
}

void TargetCursor::tick() {
    m_node->setVisible(!mustHide());
    if (!m_node->isVisible()) {
        return;
    }
    const TapTurn& taps = m_run.battle->taps;
    const Look look = this->look();
    point(0, taps.targetActor.get(), look);
    point(1, taps.subTargetActor.get(), look);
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
        if (isShown && (isNew || !player->isVisible())) {
            player->head();
        }
        player->setVisible(isShown);
        if (isShown) {
            player->setPosition(overOf(*enemy));
            player->next();
        }
    }
}

}  // namespace Quest
