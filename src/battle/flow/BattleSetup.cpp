/*
 * Fills the battlefield from the quest's records and creates the elements that show it.
 * setUpBattle() keeps a strict order: the allies come before their supporters, who look up their
 * member by his place, and before a saved battle is laid over them. Then the battle either goes on
 * from its save or begins anew and is saved at once. The bars follow, because which of them are
 * needed depends on the state that is now in the field. The order of adding also counts later,
 * since messages go to the oldest element first.
 */
#include "battle/flow/BattleSetup.h"

#include "battle/actors/BattleSave.h"
#include "battle/actors/FillActor.h"
#include "battle/bars/FormationBalloon.h"
#include "battle/bars/FortressBar.h"
#include "battle/bars/PartyBar.h"
#include "battle/bars/PartyNumbers.h"
#include "battle/bars/PartyPanel.h"
#include "battle/bars/ShipChip.h"
#include "battle/bars/StatusChip.h"
#include "battle/bars/TurnLimitNumber.h"
#include "battle/bars/UsesLeft.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/characters/CharacterShadow.h"
#include "battle/characters/FortressGate.h"
#include "battle/effects/Auras.h"
#include "battle/effects/BattleSound.h"
#include "battle/effects/Bomb.h"
#include "battle/effects/ChainCount.h"
#include "battle/effects/ChangeEffects.h"
#include "battle/effects/Fade.h"
#include "battle/effects/MapEffects.h"
#include "battle/effects/PointCounters.h"
#include "battle/effects/SorbelCounter.h"
#include "battle/effects/StateEffects.h"
#include "battle/effects/TargetCursor.h"
#include "battle/effects/ToyStrikes.h"
#include "battle/elements/FieldZoom.h"
#include "battle/elements/Scenery.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/flow/Stories.h"
#include "battle/menus/AutoPlayButton.h"
#include "battle/menus/InformationBar.h"
#include "battle/menus/TipPopup.h"
#include "battle/partner/PartnerHub.h"
#include "battle/partner/PartnerPanel.h"
#include "battle/partner/PartnerSigns.h"
#include "battle/partner/StampChat.h"
#include "battle/passives/Bonuses.h"
#include "battle/presentations/CooperationGuide.h"
#include "battle/rules/CaptainExchange.h"
#include "battle/rules/Forms.h"
#include "battle/rules/LevelPenetration.h"
#include "battle/rules/Turns.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/CharacterPanel.h"
#include "battle/signs/SideStates.h"
#include "battle/signs/TerritorySign.h"

namespace Quest {
namespace {

void addAllies(BattleRun& run) {
    Battle& battle = *run.battle;
    // Counts only the members who are taken, so the party has no gaps: of a first, an unread and a
    // third record, the first gets place 0 and the third place 1. Once all places are taken, the
    // remaining records are skipped.
    int place = 0;
    for (const CharacterRecord& record : battle.quest.allyDeck.members) {
        if (record.isUnread || place == Party::PLACES) {
            continue;
        }
        const engine::Ref<Actor> ally = makeActor(record, Team::Allies);
        // Reads the row and column in the actor's transform, so the actor has to be made from its
        // record first.
        markCaptain(*ally, record.fellow, battle.isCoop());
        ally->originalSlotIndex = ally->slotIndex = place;
        battle.field.allies.set(place, ally);
        run.elements->add<CharacterScElm>(ally);
        run.elements->add<CharacterShadow>(ally);
        run.elements->add<StatusChip>(place);
        ++place;
    }
    for (int chip = 0; chip < Party::PLACES; ++chip) {
        // Goes by chipPlaceOf() and not by the slot, so each chip place that no ally claims gets
        // an empty chip.
        if (!battle.field.allies.find(
                [chip](const Actor& ally) { return chipPlaceOf(ally) == chip; })) {
            run.elements->add<EmptyChip>(chip);
        }
    }
    if (!battle.quest.cooperations.empty()) {
        run.elements->add<CooperationGuide>();
    }
}

// The supporter of the member at the same place.
void addSupporters(BattleField& field, const std::vector<CharacterRecord>& records) {
    for (const CharacterRecord& record : records) {
        // Null when nobody stands at that place; such a supporter is left out. The allies
        // therefore have to be in the field already.
        Actor* member = field.allies.at(record.supportedCharacterIndex);
        if (record.isUnread || !member) {
            continue;
        }
        const engine::Ref<Actor> supporter = makeActor(record, Team::Allies);
        // The supporter gets the slot number of his member, and the two are linked in both
        // directions.
        supporter->originalSlotIndex = supporter->slotIndex = record.supportedCharacterIndex;
        supporter->supportedActor = member;
        member->supportActor = supporter.get();
        field.supports.set(record.supportedCharacterIndex, supporter);
    }
}

// Whoever was away when the battle was saved still is.
void placeResumedAllies(BattleRun& run) {
    // Each ally needs his CharacterScElm by now, as the result of character() is used without a
    // check; addAllies() has made them.
    run.battle->field.allies.each([&run](Actor& ally) {
        auto& place = ally.transform;
        // There are three cases. One who is blown away stands 300 to the left of his place: with x
        // = 500 and y = 200 he is at 200 and 180. One who has no turns of a jump left is put on
        // his place in his normal scale. One who is still in a jump keeps the current values he
        // has.
        if (ally.isBlownAway()) {
            place.currentX = place.x - 300;
            place.currentY = place.y - 20;
        } else if (ally.uniqueAbnormalState.jumpTurns <= 0) {
            // It was on its way when the battle was saved.
            place.currentX = place.x;
            place.currentY = place.y;
            place.currentScale = place.scale;
        }
        // It may have another form, or be one of a combined party.
        run.elements->character(ally)->changeLook();
    });
}

// Saves keep their forms, but not how these look and sound: that comes from the records.
void restoreAllies(BattleRun& run) {
    run.battle->field.allies.each([&run](Actor& ally) { restoreForm(*run.battle, ally); });
    // setUpBattle() has called this once already. It comes again after restoreForm(), so that the
    // saved values have the last word over what the form has set.
    resumeAllies(*run.battle, *run.resumed);
    resumeExchange(*run.battle);
}

void addBars(BattleRun& run) {
    run.elements->add<TargetCursor>();
    run.elements->add<ChainCount>();
    run.elements->add<FieldZoom>();
    run.elements->add<Auras>();
    run.elements->add<FormationBalloon>(FormationBalloon::Of::Fortress);
    run.elements->add<FormationBalloon>(FormationBalloon::Of::CombinedParty);
    run.elements->add<FortressGate>();
    run.elements->add<ToyStrikes>();
    run.elements->add<PointCounters>();
    run.elements->add<SorbelCounter>();
    addAmbience(run);
    // These are seen as long as they last, also in a resumed battle.
    for (const StateKind state : {StateKind::TurnDamageMap, StateKind::DamageOverTimeCut}) {
        // A battle that goes on brings such states with it, so their effects are made here from
        // the field's status.
        if (run.battle->field.status.isInForce(state)) {
            showNewState(run, state);
        }
    }
    showExchanged(run);
    for (const auto& [holder, size] : run.battle->field.status.foldBombItems) {
        // Bombs are kept by the place of their holder. When nobody stands there, no Bomb is added.
        if (Actor* const ally = run.battle->field.allies.at(holder)) {
            run.elements->add<Bomb>(ally, nullptr, size);
        }
    }
    run.elements->add<InformationBar>();
    if (run.partner) {
        run.elements->add<PartnerButton>();
        run.elements->add<SkipButton>();
        run.elements->add<PartnersTurnMask>();
        run.elements->add<TurnSeconds>();
        run.elements->add<PartnerNotice>();
        run.elements->add<StampChat>();
    }
    run.elements->add<PartyPanel>();
    run.elements->add<PartyBar>();
    run.elements->add<PartyNumbers>();
    run.elements->add<FortressBar>();
    run.elements->add<SideStates>(Team::Allies);
    run.elements->add<SideStates>(Team::Enemies);
    run.elements->add<TerritorySign>();
    run.elements->add<CharacterHold>();
    run.elements->add<UsesLeft>(UsesLeft::Of::Skills);
    run.elements->add<UsesLeft>(UsesLeft::Of::Taps);
    if (run.battle->field.status.hasShipSkill) {
        run.elements->add<ShipChip>();
    }
    // A limit of 0 means that there is none, so no number is shown.
    if (run.battle->quest.turnLimit > 0) {
        run.elements->add<TurnLimitNumber>();
    }
}

}  // namespace

void markCaptain(Actor& actor, bool isFellow, bool isCoop) {
    // Only row 1 holds captains. For all others the flags stay as they were.
    if (actor.transform.row != 1) {
        return;
    }
    auto& parameter = actor.parameter;
    if (isCoop) {
        // In a battle for two, column 1 belongs to the partner's captain, and whoever else stands
        // in row 1 is the own leader.
        parameter.isCoopFirstLeader = actor.transform.column == 1;
        parameter.isLeader = !parameter.isCoopFirstLeader;
        return;
    }
    // Exactly one of the three flags becomes true: column 1 makes the leader, and elsewhere in the
    // row isFellow decides between friend and guest.
    parameter.isLeader = actor.transform.column == 1;
    parameter.isFriendLeader = !parameter.isLeader && isFellow;
    parameter.isGuestLeader = !parameter.isLeader && !isFellow;
}

void setUpBattle(BattleRun& run) {
    Battle& battle = *run.battle;
    run.elements->add<Scenery>();
    if (!run.partner && !run.isLesson) {
        // The oldest hears first: a touch ends auto play, also one that a chip takes.
        run.elements->add<AutoPlayButton>();
    }
    addAllies(run);
    addSupporters(battle.field, battle.quest.allyDeck.supportCharacters);
    // When resumeAllies() answers false, the battle begins anew although run.resumed is set. The
    // lines further down that ask for run.resumed still treat it as resumed.
    if (run.resumed && resumeAllies(battle, *run.resumed)) {
        restoreAllies(run);
        setUpPassives(battle);
        // Has to follow restoreAllies(): it goes by who is blown away or in a jump, and the look
        // it refreshes depends on the restored form.
        placeResumedAllies(run);
    } else {
        setLevelPenetration(battle);
        run.logic->apply(beginBattle);
        // Comes after beginBattle, so the first save already holds what that has changed.
        saveBattle(run, SaveWay::Now);
    }
    if (run.partner) {
        run.partner->begin(run.resumed != nullptr);
    }
    addBars(run);
    // A story has music of its own; that of the battle comes behind it.
    if (!tellStory(run, StoryMoment::WaveBegins)) {
        playBattleMusic(battle);
    }
    if (!run.resumed) {
        showQuestDescription(run);
    }
    // Added last, when all that it fades in is there.
    run.elements->add<Fade>(Fade::Way::In);
}

}  // namespace Quest
