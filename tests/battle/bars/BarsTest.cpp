/*
 * Opens a battle screen with six allies and three enemies, changes the battle by hand or through
 * its rules, lets the phone's time run and then checks what is on the screen and what touches do.
 * Animations are counted by file name, numbers by their visible labels, and touches are aimed at
 * the points that the chips give. Rules that are called directly write into an Outcome, which
 * appears once it is handed to logic->show; rules run through logic->apply need no such step.
 * States set by hand need some phone time before the screen follows them.
 */
#include <gtest/gtest.h>

#include "battle/bars/ActionGuides.h"
#include "battle/bars/ChipActions.h"
#include "battle/bars/CountPanel.h"
#include "battle/bars/Gauge.h"
#include "battle/bars/MemberChoice.h"
#include "battle/bars/SlotChoice.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/RecoveryItem.h"
#include "battle/effects/StateEffects.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/menus/Choices.h"
#include "battle/menus/PauseMenu.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/Resists.h"
#include "battle/rules/CaptainExchange.h"
#include "battle/rules/Counters.h"
#include "battle/rules/LastingHarm.h"
#include "battle/rules/Outcome.h"
#include "battle/rules/Turns.h"
#include "battle/signs/CharacterPanel.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/Readiness.h"
#include "engine/AtlasLabel.h"
#include "engine/Sprite.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/Screens.h"

namespace Quest {
namespace {

using Texts = Arguments::Texts;

// Six against three.
std::string fullFight() {
    // The three further allies go in just before the bracket that closes the list, hence the
    // leading comma. The boss's gauge width goes in before the last character_id of 2, which puts
    // it inside the last enemy.
    std::string answer = battleAnswer();
    const std::string more =
        "," + fighter(4, 2, 2, 20) + "," + fighter(5, 1, 3, 60) + "," + fighter(6, 2, 3, 40);
    answer.insert(answer.find(R"(],"enemies")"), more);
    // The last enemy is a boss.
    return answer.insert(answer.rfind("\"character_id\":2"), R"("stamina_gauge_width":2,)");
}

class BarsTest : public BattleScreen {
protected:
    BarsTest() { open(fullFight()); }

    void see(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("bars-" + name)));
    }
    // Counts labels that show exactly this text and are visible along with everything above them,
    // so a hidden leftover does not count.
    static int countNumbers(const engine::Node& node, const std::string& text) {
        return static_cast<int>(
            std::ranges::count_if(findAll<engine::AtlasLabel>(node), [&text](const auto* label) {
                return label->getString() == text && label->isVisibleInTree();
            }));
    }
    // Looks the chip up at each call, so after an exchange it gives the point of whichever chip
    // then belongs to the place.
    engine::Point placeOf(int place) { return StatusChip::at(run(), place)->touchPoint(); }
    // The first two have something to exchange.
    void chooseSlots(const char* count) {
        ally(0).status.chanceSlot = Slot::Power;
        ally(1).status.chanceSlot = Slot::Meat;
        phone.run(1);
        // Added after a second in which the chips can take up the new slots. The count is how many
        // exchanges the player gets: after "1" the choice closes with the first.
        run().elements->add<SlotChoice>(effect(EffectType::ChangeSlot, {{"count", count}}));
        phone.run(1);
    }
    // Goes through the real skill and not just the flags, so the fortress is also seen to stand. A
    // failed ASSERT leaves this helper but not the test that called it.
    void standAsFortress() {
        ally(1).hasSkill = ally(1).skill.skillEnabled = true;
        ally(1).skill.effects = {effect(EffectType::Fortress, {{"remain_hp_percent", "0.5"},
                                                               {"coefficient", "0.1"},
                                                               {"fortress_position_x", "95"},
                                                               {"fortress_position_y", "260"}})};
        ASSERT_TRUE(run().taps->skill(ally(1)));
        ASSERT_TRUE(waitForEnd());
        ASSERT_TRUE(battle().field.status.fortressActive);
    }
};

TEST_F(BarsTest, AFullFightHasRoomForAllOfIt) {
    constexpr Slot kSlots[]{Slot::Power, Slot::Meat,  Slot::Bomb,
                            Slot::Speed, Slot::Blank, Slot::Technical};
    for (int place = 0; place < Party::PLACES; ++place) {
        ally(place).status.chanceSlot = kSlots[place];
        ally(place).hasSkill = true;
        ally(place).skill.interval = 12;
        // Gives 0, 2, 4, 6, 8 and 10 turns left out of 12, so the chips show everything from ready
        // to almost a full wait.
        ally(place).skill.remainingTurns = 2 * place;
    }
    ally(1).abnormalState.bindTurns = 2;
    ally(2).abnormalState.skillBindTurns = 3;
    ally(3).abnormalState.chanceSlotKeepTurns = 2;
    ally(4).abnormalState.paralyzeTurns = 2;
    for (const StateKind kind : {StateKind::AttackUp, StateKind::Guts, StateKind::DamageCut,
                                 StateKind::EnemyPoison, StateKind::DefenseDown}) {
        begin(kind);
    }
    Barrier& barrier = enemy(0).abnormalState.barrier;
    barrier.kind = Barrier::Kind::Durability;
    barrier.turns = 3;
    barrier.count = 500;
    barrier.startCount = 900;
    // Multiplies before it divides, as 7 / 10 by itself would be 0 in whole numbers.
    battle().field.status.teamHp = battle().field.status.totalMaxHp * 7 / 10;
    phone.run(1.5);
    see("full");
    // One and not two: ally 2, whose skill alone is bound, does not play this animation.
    EXPECT_EQ(countPlaying("lite_bind_ui.ssd"), 1);
}

TEST_F(BarsTest, TheBarShowsAheadWhatMeatWillHeal) {
    TeamStatus& party = battle().field.status;
    party.teamHp = 700;
    ally(1).status.baseRecovery = 900;
    ally(0).status.chanceSlot = Slot::Meat;
    ASSERT_TRUE(run().taps->attack(ally(0)));
    // A perfect tap would trample it.
    ASSERT_TRUE(phone.runUntil(
        [&] {
            // There may be nobody striking at the moment, so the pointer is tested before judge
            // looks at him.
            const Actor* const striking = battle().taps.currentAttacker.get();
            return battle().taps.inputLockTicks == 0 && striking &&
                   judge(*striking) < Timing::Perfect;
        },
        10));
    ASSERT_TRUE(run().taps->attack(ally(1)));
    ASSERT_TRUE(phone.runUntil([&] { return expectedHealing(run()) > 0; }, 10));
    // The forecast is read once, before the healing arrives. The party's health must then go from
    // 700 to 700 plus this number in a single step, after which the forecast is back at 0.
    const int64_t expected = expectedHealing(run());
    see("healing-ahead");
    ASSERT_TRUE(phone.runUntil([&] { return party.teamHp > 700; }, 10));
    EXPECT_EQ(party.teamHp, 700 + expected);
    EXPECT_TRUE(phone.runUntil([&] { return expectedHealing(run()) == 0; }, 10));
}

TEST_F(BarsTest, ABarGrowsIntoEmptySpace) {
    const auto bar = [] { return engine::ProgressTimer::create(engine::Sprite::create()); };
    Gauge gauge(bar(), bar());
    gauge.startAt(0.2f);
    gauge.moveTo(0.8f);
    // After 25 ticks the bar is still on its way from 0.2 to 0.8. The trailing part keeps level
    // with it at each tick, so no stretch of lost health shows while it grows.
    for (int tick = 0; tick < 25; ++tick) {
        gauge.tick();
        EXPECT_EQ(gauge.trailing(), gauge.shown());
    }
    EXPECT_GT(gauge.shown(), 0.2f);
    EXPECT_TRUE(gauge.isMoving());
}

// Each ally has his part of it.
TEST_F(BarsTest, PoisonIsToldAsOneSum) {
    // Six allies at 50 each make the -300 that must appear once, in place of six small numbers.
    putInForce(battle(), StateKind::Poison, 3).value = 50;
    run().logic->apply(wearPartyDown);
    phone.run(0.1);
    EXPECT_EQ(countNumbers(run().elements->node(), "-300"), 1);
}

TEST_F(BarsTest, ABarrierThatIsBrokenAlreadyLiesThere) {
    // No blow breaks it during the test: it starts with 0 left of 3 and turns still to go, and the
    // broken picture must show all the same.
    enemy(0).abnormalState.barrier = {.turns = 3, .count = 0, .startCount = 3};
    phone.run(0.1);
    EXPECT_EQ(countPlaying("quest_effect_enemy_barrier_break.ssd"), 1);
    look("broken-barrier");
}

TEST_F(BarsTest, BindsTrembleWhileThePlayerChoosesWhichOneEnds) {
    ally(1).abnormalState.bindTurns = ally(2).abnormalState.bindTurns = 3;
    // Both bound allies may be chosen and one choice is to be made. Taking 3 turns off the chosen
    // one's 3 leaves him free, while the other keeps his 3 and stops trembling as the choice
    // closes.
    run()
        .elements->add<MemberChoice>(engine::Ref<Actor>(&ally(0)))
        ->add(effect(EffectType::EndBind, {{"select", "1"}, {"turn", "3"}}));
    phone.run(1);
    see("choice");
    EXPECT_EQ(countPlaying("lite_bind_ui_vibrate.ssd"), 2);
    EXPECT_TRUE(run().elements->find<CountPanel>());
    tap(placeOf(2), 2);
    EXPECT_EQ(ally(1).abnormalState.bindTurns, 3);
    EXPECT_EQ(ally(2).abnormalState.bindTurns, 0);
    EXPECT_EQ(countPlaying("lite_bind_ui_vibrate.ssd"), 0);
    EXPECT_FALSE(run().elements->find<CountPanel>());
}

TEST_F(BarsTest, AHindranceComesWholeBeforeSomeOfItIsTakenOff) {
    ally(0).parameter.isLeader = ally(0).leaderSkillEnabled = true;
    ally(0).leaderSkill.setEffects(
        {effect(EffectType{61}, {{"resist_skill_types", "[2,3]"}, {"turn", "4"}})});
    // The captain's skill was set by hand, so the passives are set up again before hinder asks who
    // resists.
    setUpPassives(battle());
    Outcome outcome;
    // Four turns are resisted: of 47 there remain 43, and of the two hindrances of 3 nothing
    // remains.
    hinder(battle(), ally(1), Counter::Bind, 47, outcome);
    hinder(battle(), ally(2), Counter::Bind, 3, outcome);
    hinder(battle(), ally(3), Counter::Paralysis, 3, outcome);
    run().logic->show(outcome);
    // The battle holds the reduced number at once; the screen shows 47 first and gets to 43 later.
    EXPECT_EQ(ally(1).abnormalState.bindTurns, 43);
    const auto count = [this](const char* turns) {
        return countNumbers(run().elements->node(), turns);
    };
    phone.run(1);
    EXPECT_EQ(count("47"), 1);
    EXPECT_EQ(countPlaying("lite_bind_ui.ssd"), 1) << "the short one never comes";
    // The paralysis is seen for a while although all of it is resisted, unlike the short bind,
    // which is left out beside the long one.
    EXPECT_EQ(countPlaying("quest_effect_enemy_ai_paralysis_ui.ssd"), 1);
    EXPECT_EQ(countPlaying("quest_effect_leader_skill.ssd"), 1) << "who resists the short one";
    phone.run(1);
    EXPECT_EQ(count("47"), 0);
    EXPECT_EQ(count("43"), 1);
    EXPECT_EQ(countPlaying("quest_effect_enemy_ai_paralysis_ui.ssd"), 0);
    EXPECT_FALSE(run().waits->any({Wait::Resist}));
}

// Whoever resists all of it has been seen to have something to resist.
TEST_F(BarsTest, ASlotIsSealedOrLockedBeforeSomebodyResistsThat) {
    // One row for each hindrance: the field that holds its turns, the animation while it lasts and
    // the one that plays as it goes. The pointer to a member lets one loop body serve both.
    const struct {
        Hindrance hindrance;
        int CharacterAbnormalState::*turns;
        const char* seal;
        const char* resist;
    } cases[]{
        {Hindrance::DisabledSlot, &CharacterAbnormalState::slotDisabledTurns,
         "quest_effect_enemy_ai_slot_gone.ssd", "slot_seal_resistance_anim.ssd"},
        {Hindrance::LockedSlot, &CharacterAbnormalState::tapTimingLockSlotTurns,
         "lite_slot_fix_02.ssd", "lite_slot_fix_02_release.ssd"},
    };
    for (const auto& each : cases) {
        for (const int left : {0, 3}) {
            SCOPED_TRACE(std::string(each.seal) + " " + std::to_string(left));
            ally(1).abnormalState.*each.turns = left;
            const auto count = [this](int turns) {
                return countNumbers(run().elements->node(), std::to_string(turns));
            };
            // The 44 turns are those resisted, on top of what is left. With 3 left, the chip must
            // count 47 first and then 3; with 0 left, the seal comes without a number to check and
            // gives way to the resisting animation.
            EXPECT_GT(showResist(run(), &ally(1), each.hindrance, 44), 0);
            phone.run(0.2);
            EXPECT_EQ(countPlaying(each.seal), 1);
            if (left > 0) {
                EXPECT_TRUE(phone.runUntil([&] { return count(left + 44) == 1; }, 2));
                EXPECT_TRUE(phone.runUntil([&] { return count(left) == 1; }, 2));
            } else {
                EXPECT_TRUE(phone.runUntil([&] { return countPlaying(each.seal) == 0; }, 2));
                EXPECT_EQ(countPlaying(each.resist), 1);
            }
            EXPECT_TRUE(phone.runUntil([&] { return !run().waits->any({Wait::Resist}); }, 2));
            // All four rounds share one screen, so the signs need a second to disappear, or the
            // next round would count them as its own.
            ally(1).abnormalState.*each.turns = 0;
            phone.run(1);
        }
    }
}

TEST_F(BarsTest, WhoIsGoneForGoodHasNoTurnsToWaitFor) {
    Outcome outcome;
    // The blow names a position but no turns, which sends the ally away for good. The end of a
    // turn must then leave his blownTurns as they are, and no animation of waiting may play.
    SkillEngine(battle()).apply(enemy(0), effect(EffectType::Blow, {{"positions", "[1,1]"}}),
                                outcome);
    ASSERT_TRUE(ally(0).isBlownAway());
    run().logic->show(outcome);
    phone.run(1);
    EXPECT_EQ(countPlaying("quest_effect_enemy_fukitobasi.ssd"), 0);
    const int turns = ally(0).abnormalState.blownTurns;
    endTurn(battle(), outcome);
    EXPECT_EQ(ally(0).abnormalState.blownTurns, turns);
}

TEST_F(BarsTest, AToyThatCanEndTheTurnSaysSo) {
    ally(1).uniqueAbnormalState.toyTurns = 2;
    ally(1).uniqueParameter.toyOwner = 0;
    ally(1).hasLastTapSkill = true;
    // The toy was made by hand, so readiness has to be worked out again before the chip can show
    // the sign.
    run().logic->apply(refreshReadiness);
    phone.run(0.2);
    EXPECT_EQ(countPlaying("quest_lasttapskill.ssd"), 1);
}

// Below the lowest row a finger has no room to leave the chip.
TEST_F(BarsTest, AShortSwipeCountsAlsoAfterALongLook) {
    Actor& member = ally(4);
    // The fifth ally was added with row 3. Were he elsewhere, the test would no longer be about
    // the lowest row.
    ASSERT_EQ(member.transform.row, 3);
    member.hasChangeAction = true;
    const engine::Point middle = placeOf(4);
    phone.touchBegan(0, middle.x, middle.y);
    // A touch this long counts as a look at the character. The finger then moves by just 22, and
    // that must still be taken as a swipe that uses the change action.
    phone.run(0.6);
    phone.touchMoved(0, middle.x, middle.y - 22);
    phone.touchEnded(0, middle.x, middle.y - 22);
    EXPECT_TRUE(phone.runUntil([&] { return member.uniqueParameter.changeActionUsed; }, 5));
}

// Two taps skip what the partner's characters play, wherever they fall.
TEST_F(BarsTest, AChipKeepsNoTapForItselfInThePartnersTurn) {
    StatusChip& chip = *StatusChip::at(run(), 0);
    for (const DirectorState turn : {DirectorState::CoopPartnerTurn, DirectorState::PlayerTurn}) {
        run().logic->enter(turn);
        // The chip accepts the start of a touch in both turns. It claims the end in the player's
        // turn alone, and otherwise lets it go on to whoever counts the taps.
        EXPECT_TRUE(chip.message({Message::Kind::Began, placeOf(0)}));
        EXPECT_EQ(chip.message({Message::Kind::Ended, placeOf(0)}),
                  turn == DirectorState::PlayerTurn);
    }
}

TEST_F(BarsTest, ChipsFollowTheCaptainsWhoChangePlaces) {
    ally(0).parameter.isLeader = true;
    // The pointer stays with one chip, while StatusChip::at finds whichever chip has the place
    // now. After the exchange the two differ: this chip still belongs to ally 0 but lies at the
    // second point.
    const StatusChip* const chip = StatusChip::at(run(), 0);
    const engine::Point first = placeOf(0);
    const engine::Point second = placeOf(1);
    const float home = ally(0).transform.currentX;
    Outcome outcome;
    exchangeCaptain(battle(), ally(1), outcome);
    run().logic->show(outcome);
    ASSERT_TRUE(phone.runUntil([&] { return ally(0).transform.currentX != home; }, 3));
    // The characters set out before the chips do, so at the first step of ally 0 his chip has not
    // moved yet.
    EXPECT_EQ(chip->touchPoint(), first) << "he goes first";
    ASSERT_TRUE(phone.runUntil([&] { return !run().waits->any({Wait::Exchange}); }, 3));
    EXPECT_EQ(chip->actor(), &ally(0));
    EXPECT_EQ(chip->touchPoint(), second);
    EXPECT_EQ(StatusChip::at(run(), 0)->touchPoint(), first);
    EXPECT_EQ(StatusChip::at(run(), 0)->actor(), &ally(1));
}

TEST_F(BarsTest, ASlotIsDraggedToAnotherChip) {
    chooseSlots("1");
    // Touches the chip at some distance from its middle, drags a little and tells whether the slot
    // came along. From the middle it does not; from 47 beside it, where the slot lies, it does.
    const auto pickUp = [this](float fromMiddle) {
        phone.touchBegan(0, placeOf(0).x + fromMiddle, placeOf(0).y);
        phone.touchMoved(0, placeOf(0).x, placeOf(0).y - 20);
        phone.run(0.3);
        return run().elements->find<SlotChoice>()->isMoving(ally(0));
    };
    EXPECT_FALSE(pickUp(0)) << "beside it";
    // Lifts the finger, so that the next attempt can begin a new touch with the same number.
    phone.touchEnded(0, placeOf(0).x, placeOf(0).y);
    EXPECT_TRUE(pickUp(47));
    see("slot-dragged");
    phone.touchMoved(0, placeOf(1).x, placeOf(1).y);
    phone.touchEnded(0, placeOf(1).x, placeOf(1).y);
    phone.run(2);
    EXPECT_EQ(ally(0).status.chanceSlot, Slot::Meat);
    EXPECT_EQ(ally(1).status.chanceSlot, Slot::Power);
    EXPECT_FALSE(run().elements->find<SlotChoice>());
}

TEST_F(BarsTest, WhoIsBlownAwayGivesHisSlotButGetsNone) {
    ally(0).abnormalState.blownTurns = 3;
    // Two exchanges are allowed, so a refused drag cannot be mistaken for a choice that has
    // already closed.
    chooseSlots("2");
    const auto drag = [this](int from, int to) {
        phone.touchBegan(0, placeOf(from).x + 47, placeOf(from).y);
        phone.touchMoved(0, placeOf(to).x, placeOf(to).y);
        phone.touchEnded(0, placeOf(to).x, placeOf(to).y);
        phone.run(1);
    };
    // Dropping a slot on the one who is away changes nothing. Dragging his own onto ally 1 works
    // and exchanges both, so he ends up with Meat after all.
    drag(1, 0);
    EXPECT_EQ(ally(0).status.chanceSlot, Slot::Power);
    drag(0, 1);
    EXPECT_EQ(ally(0).status.chanceSlot, Slot::Meat);
    EXPECT_EQ(ally(1).status.chanceSlot, Slot::Power);
}

TEST_F(BarsTest, PowerFliesToTheGaugesOfCaptains) {
    struct {
        CaptainEffect action;
        const char* most;
        int CharacterUniqueParameter::*power;
    } const kinds[]{
        {CaptainEffect::Gear, "max_gear_count", &CharacterUniqueParameter::gearCount},
        {CaptainEffect::Renko, "max_renko_count", &CharacterUniqueParameter::renkoCount}};
    const auto* kind = kinds;
    std::vector<std::pair<Actor*, int CharacterUniqueParameter::*>> captains;
    battle().field.allies.each([&](Actor& ally) {
        // The first captain found gets Gear and the second Renko. The pointer moves on as it is
        // used, and the check against the end keeps it inside the table should there be more
        // captains.
        if (ally.hasCaptainMark() && kind != std::end(kinds)) {
            const SkillEffect action = effect(kind->action, {{kind->most, "4"}});
            ally.leaderSkill.effects = {action};
            // The old chip was made before its captain had this skill. It is ended here and gets a
            // tenth of a second to go before a new one is added for the same place.
            StatusChip::at(run(), ally.slotIndex)->end();
            captains.emplace_back(&ally, kind++->power);
        }
    });
    phone.run(0.1);
    ASSERT_EQ(captains.size(), 2U);
    for (const auto& [captain, power] : captains) {
        run().elements->add<StatusChip>(captain->slotIndex, false);
    }
    // Goes up by steps to the full 4 and then drops to 0. Below 4 both captains show a number such
    // as 3/4, which makes two labels; at 4 there are none.
    for (const int power : {1, 3, 4, 0}) {
        phone.run(0.5);
        for (const auto& [captain, count] : captains) {
            captain->uniqueParameter.*count = power;
        }
        phone.run(0.3);
        see("power-flies-" + std::to_string(power));
        phone.run(1.5);
        see("power-" + std::to_string(power));
        // A full gauge needs no number.
        EXPECT_EQ(countNumbers(run().elements->node(), std::to_string(power) + "/4"),
                  power < 4 ? 2 : 0);
    }
}

TEST_F(BarsTest, TheMenuTakesADraggedSlotOutOfTheHand) {
    chooseSlots("1");
    // It waits for its turn and takes no key until then.
    askPlayer(run(), {ChoiceKind::AttributeAndTypes, &ally(0), {effect(EffectType::AttackUp)}});
    phone.run(1);
    phone.touchBegan(0, placeOf(0).x + 47, placeOf(0).y);
    phone.run(0.2);
    ASSERT_TRUE(run().elements->find<SlotChoice>()->isMoving(ally(0)));
    // Opens the menu while the finger still holds the slot. Lifting it over ally 1 must then
    // exchange nothing, and the second goBack closes the menu.
    goBack();
    ASSERT_TRUE(run().elements->find<PauseMenu>());
    phone.touchEnded(0, placeOf(1).x, placeOf(1).y);
    goBack();
    EXPECT_FALSE(run().elements->find<PauseMenu>());
    // If the slot were still in the hand, this tap could put it down on ally 1. It stays with ally
    // 0, and the choice is still open for another try.
    tap(placeOf(1), 0.5);
    EXPECT_EQ(ally(0).status.chanceSlot, Slot::Power);
    EXPECT_TRUE(run().elements->find<SlotChoice>());
}

// Where one stands for all, a tap lets nobody join him.
TEST_F(BarsTest, AFortressOffersNoCooperation) {
    begin(StateKind::SkillCooperation);
    // Shows that he could join before, so the refusal below is due to the fortress and not to a
    // missing state.
    EXPECT_TRUE(canJoin(battle(), ally(0)));
    TeamStatus& party = battle().field.status;
    party.fortressActive = true;
    party.fortressSlot = 1;
    EXPECT_FALSE(canJoin(battle(), ally(0)));
}

TEST_F(BarsTest, MembersOfAFortressAreHeldOnItsBalloon) {
    standAsFortress();
    phone.run(2);
    see("fortress");
    const auto& stand = ally(2).transform;
    // The members' marks lie in a small grid on the balloon, 21 apart by column and 23 by row:
    // column 1, row 1 is at 34, 296. If that grid moves, these numbers have to follow.
    const engine::Point mark(55 - 21 * static_cast<float>(stand.column),
                             319 - 23 * static_cast<float>(stand.row));
    phone.touchBegan(0, mark.x, mark.y);
    // Held this long, the mark opens the panel, which must close again soon after the finger is
    // lifted.
    phone.run(0.6);
    see("fortress-member");
    EXPECT_TRUE(run().elements->find<CharacterPanel>());
    phone.touchEnded(0, mark.x, mark.y);
    phone.run(0.1);
    EXPECT_FALSE(run().elements->find<CharacterPanel>());
}

// Nobody could time it while it moves.
TEST_F(BarsTest, ATapOnTheFortressWaitsUntilItHasStoodAside) {
    standAsFortress();
    ASSERT_TRUE(phone.runUntil([&] { return run().logic->mayPlayerAct(); }, 10));
    Actor& fortress = *battle().field.fortressActor();
    // Slowed from the 20 that fighter gives, so that he is still on his way when the tap comes.
    fortress.parameter.movementSpeed = 3;
    phone.run(1);
    phone.tap(placeOf(0).x, placeOf(0).y);
    ASSERT_TRUE(phone.runUntil([&] { return fortress.motion == Motion::Go; }, 3));
    phone.run(0.2);
    tap(placeOf(fortress.slotIndex), 0.1);
    // Without this, the next check would say nothing about a tap made while he moves.
    ASSERT_EQ(fortress.motion, Motion::Go);
    EXPECT_LT(fortress.status.tapOrder, 0);
    see("fortress-tapped");
    // It is no tap on somebody's rush, either, and outlasts that.
    RushRun& rush = battle().evaluators.rushRun;
    // A rush that is under way would take a tap as its next member. The tap on the fortress must
    // neither end up there nor get its order while the rush lasts, even with ally 0 set as next.
    rush = {.isRunning = true, .strikes = 1};
    ASSERT_TRUE(phone.runUntil([&] { return fortress.motion != Motion::Go; }, 5));
    phone.run(0.3);
    EXPECT_FALSE(rush.next);
    // Nor is it lost when another one goes on with it.
    rush.next = &ally(0);
    phone.run(0.3);
    EXPECT_LT(fortress.status.tapOrder, 0);
    // rush refers to the battle's own state, so this ends the rush, and the tap that was held back
    // now gets order 1.
    rush = {};
    EXPECT_TRUE(phone.runUntil([&] { return fortress.status.tapOrder == 1; }, 5));
}

TEST_F(BarsTest, WhatTheGuidesShowIsWhatTheGestureDoes) {
    Actor& member = ally(0);
    member.hasChangeAction = true;
    member.usesExceedTypeSkill = true;
    member.exceedSkill().exceedSkillStatus = ExceedStatus::Ready;
    const std::vector<ActionGuide> guides = guidesOf(battle(), member);
    // Two actions are possible, yet one guide is shown, and it must be that of the change action.
    // The same gesture then uses the change and leaves the other skill Ready.
    ASSERT_EQ(guides.size(), 1U);
    EXPECT_NE(guides[0].file.find("multiplecharacter"), std::string::npos) << guides[0].file;
    EXPECT_TRUE(run().taps->specialAction(member));
    EXPECT_TRUE(waitForEnd());
    EXPECT_TRUE(member.uniqueParameter.changeActionUsed);
    EXPECT_EQ(member.exceedSkill().exceedSkillStatus, ExceedStatus::Ready);
    // Only captains exceed, whoever else was one when it got ready.
    for (const bool isCaptain : {false, true}) {
        // The change is used up by now, so the ready skill is all that is left. He is tried first
        // without the captain's mark, where nothing may start, since the second round does start
        // the action.
        member.parameter.isLeader = isCaptain;
        EXPECT_EQ(guidesOf(battle(), member).size(), isCaptain ? 1U : 0U);
        EXPECT_EQ(run().taps->specialAction(member), isCaptain);
    }
}

}  // namespace
}  // namespace Quest
