#include "battle/flow/BattleSetup.h"

#include "battle/actors/Battle.h"
#include "battle/actors/FillActor.h"
#include "battle/bars/PartyBar.h"
#include "battle/bars/StatusChip.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Fade.h"
#include "battle/elements/Scenery.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/menus/AutoPlayButton.h"

namespace Quest {
namespace {

// The first cell of the front holds the captain, that of the back the friend's.
void markCaptain(Actor& actor, bool isFellow) {
    if (actor.transform.row != 1) {
        return;
    }
    auto& parameter = actor.parameter;
    parameter.isLeader = actor.transform.column == 1;
    parameter.isFriendLeader = !parameter.isLeader && isFellow;
    parameter.isGuestLeader = !parameter.isLeader && !isFellow;
}

void addAllies(BattleRun& run) {
    Battle& battle = *run.battle;
    int place = 0;
    for (const CharacterRecord& record : battle.quest.allyDeck.members) {
        if (record.isUnread || place == Party::PLACES) {
            continue;
        }
        const engine::Ref<Actor> ally = makeActor(record, Team::Allies);
        markCaptain(*ally, record.fellow);
        ally->originalSlotIndex = ally->slotIndex = place;
        battle.field.allies.set(place, ally);
        run.elements->add<CharacterScElm>(ally);
        run.elements->add<StatusChip>(place);
        ++place;
    }
}

}  // namespace

void setUpBattle(BattleRun& run) {
    run.elements->add<Scenery>();
    addAllies(run);
    TeamStatus& party = run.battle->field.status;
    run.battle->field.allies.each(
        [&party](const Actor& ally) { party.totalMaxHp += ally.parameter.maxHealth; });
    party.teamHp = party.teamHpBefore = party.totalMaxHp;
    run.elements->add<PartyBar>();
    run.elements->add<AutoPlayButton>();
    run.elements->add<Fade>(Fade::Way::In);
    playBattleMusic(*run.battle);
}

}  // namespace Quest
