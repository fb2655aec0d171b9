/*
 * Plays the cut-ins, speeches, talks and questions that appear over a battle, and checks when they
 * hold it up and when they let it go on. The fixture opens the battle and gives each ally a
 * supporter, and allLooks builds named cut-ins from that state. The tests hand these to
 * playCutIns, whose callback sets a flag, or add screen elements directly, and then let the phone
 * run. Whether the battle is held up is mostly read from the waits of the run. Several tests drop
 * m_resources to see that things still end without their files.
 */
#include <gtest/gtest.h>

#include "battle/actors/Battle.h"
#include "battle/data/EnemyActs.h"
#include "battle/data/PassiveEffects.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/TapRequests.h"
#include "battle/menus/CaptainChoice.h"
#include "battle/passives/Bonuses.h"
#include "battle/passives/CaptainSkills.h"
#include "battle/presentations/CutIn.h"
#include "battle/presentations/CutIns.h"
#include "battle/presentations/ExceedCutIn.h"
#include "battle/presentations/FieldShade.h"
#include "battle/presentations/JointCutIns.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/Presentation.h"
#include "battle/presentations/SpeechBalloon.h"
#include "battle/presentations/SpeechCutIn.h"
#include "battle/presentations/SupporterCutIns.h"
#include "battle/presentations/SupporterVisit.h"
#include "battle/presentations/TalkPanel.h"
#include "battle/rules/CaptainShift.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "phone/Screen.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/SkillEntries.h"
#include "text/common.h"

namespace Quest {
namespace {

// Holds one coefficient for each of up to three members. The speech is passed as an argument of
// the stored effect.
AbnormalState joiningState() {
    AbnormalState state;
    state.coefficients = {1.5f, 2.25f, 3};
    state.storedEffect.args = Arguments::Texts{{"middle_chain_speech", "All together!"}};
    return state;
}

// Every kind of cut-in over a battle of three against three.
class CutInsTest : public BattleScreen {
protected:
    // Each supporter takes over the parameters and the place of the ally with the same index. Its
    // character is set after that copy, which would otherwise overwrite it.
    CutInsTest() {
        open(battleAnswer());
        for (int i = 0; i < 3; ++i) {
            const auto supporter = engine::Ref<Actor>::adopt(new Actor());
            supporter->parameter = ally(i).parameter;
            supporter->parameter.characterId = 2;
            supporter->transform = ally(i).transform;
            supporter->supportMessageText = "Leave it to me,\nold friend!";
            battle().field.supports.set(i, supporter);
        }
        cooperation.name = "Two from the north";
        cooperation.subName = "Hand in hand";
    }

    // The looks are built anew from the present battle on each call, so after the files are
    // dropped they are also made without them. The names go into picture names and must therefore
    // differ from each other.
    std::vector<std::pair<std::string, CutInLook>> allLooks() {
        const Joining members{&ally(0), &ally(1), &ally(2)};
        const Joining two{&ally(0), &ally(1)};
        PlayerSupportBuff player;
        player.userName = "<Anne>";
        player.characterId = 1;
        player.description = "Attack is doubled for five turns";
        // The lone member gets the same state, with three coefficients, as the full group. Of the
        // looks that fellowCutIns gives, only the first is used, so that list must not be empty.
        return {{"cooperation", cooperationCutIn(battle(), cooperation, members)},
                {"skill-cooperation", skillCooperationCutIn(battle(), joiningState(), members)},
                {"skill-cooperation-alone",
                 skillCooperationCutIn(battle(), joiningState(), {&ally(0)})},
                {"super-cooperation", superCooperationCutIn(battle(), ally(0), members)},
                {"fellows", fellowCutIns(battle(), two).front()},
                {"exceed", exceedCutIn(battle(), ally(0))},
                {"supporters", supportersCutIn(battle(), members)},
                {"player-support", playerSupportCutIn(player)},
                {"alliance-support", allianceSupportCutIn(player)},
                {"captain-action", cutInOf(run(), ally(0), CutInKind::CaptainAction).look},
                {"last-tap", cutInOf(run(), ally(0), CutInKind::LastTap).look}};
    }
    void lookAt(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("cutin-" + name)));
    }

    Cooperation cooperation;
};

TEST_F(CutInsTest, ShowWhoActs) {
    for (const auto& [name, look] : allLooks()) {
        SCOPED_TRACE(name);
        bool isOver = false;
        playCutIns(run(), {look}, [&isOver] { isOver = true; });
        // Every look must still be running at 0.95. By 1.75 some may be over, so the later picture
        // is taken only of those that are not.
        phone.run(0.95);
        EXPECT_FALSE(isOver);
        lookAt(name);
        phone.run(0.8);
        if (!isOver) {
            lookAt(name + "-later");
        }
        EXPECT_TRUE(phone.runUntil([&] { return isOver; }, 10));
        // The next look starts only after the battle has come to rest, so that no picture shows
        // remains of the one before.
        ASSERT_TRUE(waitForEnd());
    }
}

TEST_F(CutInsTest, TwoTapsCutThemShort) {
    for (const bool isTapped : {false, true}) {
        bool isOver = false;
        playCutIns(run(), {cutInOf(run(), ally(0), CutInKind::CaptainAction).look},
                   [&isOver] { isOver = true; });
        phone.run(0.1);
        if (isTapped) {
            tapTwice();
        }
        // Here run tells whether its condition came true in time. Untapped, the cut-in must still
        // be there 0.9 after its start; tapped twice, it must end within the 0.8.
        EXPECT_EQ(phone.run(0.8, [&] { return isOver; }), isTapped);
        ASSERT_TRUE(waitForEnd());
    }
}

TEST_F(CutInsTest, EndAtWhateverFrameTheyAreSkippedAndWhateverIsMissing) {
    // True needs both the callback and a battle that comes to rest afterwards. Four taps are two
    // more than it takes to cut a look short, so the surplus ones must not upset anything.
    const auto endsWhenTapped = [this](const CutInLook& look, double after) {
        bool isOver = false;
        playCutIns(run(), {look}, [&isOver] { isOver = true; });
        phone.run(after);
        for (int i = 0; i < 4; ++i) {
            phone.tap(160, 400);
        }
        return phone.runUntil([&] { return isOver; }, 10) && waitForEnd();
    };
    for (const auto& [name, look] : allLooks()) {
        // With 0.0 the taps come before the phone has run at all since the cut-in was asked for.
        for (const double after : {0.0, 0.5, 1.2, 2.0}) {
            EXPECT_TRUE(endsWhenTapped(look, after)) << name << " after " << after;
        }
    }
    // The files stay away for the rest of the test, so this part has to come last.
    m_resources.reset();
    for (const auto& [name, look] : allLooks()) {
        EXPECT_TRUE(endsWhenTapped(look, 0)) << name << " without its files";
    }
}

TEST_F(CutInsTest, SupportersWalkInAndThenAct) {
    bool hasActed = false;
    // The callback has to wait for the walk: after 2.5 in all it must not have run, and the
    // supporter must still hold the battle.
    run().elements->add<SupporterVisit>(ally(0), [&hasActed] { hasActed = true; });
    phone.run(0.9);
    lookAt("supporter");
    phone.run(1.6);
    lookAt("supporter-walks");
    EXPECT_FALSE(hasActed);
    EXPECT_TRUE(run().waits->any({Wait::Supporter}));
    EXPECT_TRUE(phone.runUntil([&] { return hasActed; }, 10));
    // Without his files he just helps.
    m_resources.reset();
    hasActed = false;
    run().elements->add<SupporterVisit>(ally(1), [&hasActed] { hasActed = true; });
    // With nothing to show, he has to act within 1 instead of 10.
    EXPECT_TRUE(phone.runUntil([&] { return hasActed; }, 1));
}

TEST_F(CutInsTest, EverybodyWaitsUntilASupporterIsAnnounced) {
    Actor& supporter = *battle().field.supports.at(0);
    ally(0).supportActor = &supporter;
    // Nothing asks for the announcement: with these two values set, it has to come by itself while
    // the battle runs.
    supporter.supportSkill.supportState = SupportState::Armed;
    supporter.supportSkill.supportTargetStateTaken = true;
    phone.run(0.1);
    EXPECT_TRUE(run().waits->any({Wait::Message}));
    EXPECT_TRUE(phone.runUntil([&] { return !run().waits->any({Wait::Message}); }, 2));
    // Being announced does not use him up; he is still ready to help afterwards.
    EXPECT_EQ(supporter.supportSkill.supportState, SupportState::Armed);
}

TEST_F(CutInsTest, ACaptainHandsHisOfficeOverIfThePlayerWantsIt) {
    Actor& captain = ally(0);
    captain.parameter.isLeader = true;
    battle().quest.allyDeck.members.front().characterGroupIsDefault = false;
    // The successor is given by place, as column and row, and not as an actor.
    captain.leaderShift.positions = {ally(1).transform.column, ally(1).transform.row};
    captain.leaderShift.useLimit = 1;
    captain.leaderShift.abnormalStateTurn = 3;
    Outcome outcome;
    offerShift(battle(), captain, outcome);
    // An offer is an entry in the outcome. Nobody is asked until that outcome is shown, and the
    // office changes hands only after the yes.
    ASSERT_EQ(outcome.entries.size(), 1u);
    run().logic->show(outcome);
    phone.run(0.6);
    lookAt("shift");
    ASSERT_TRUE(tapText(phone, rzresource::common::YES_STR));
    EXPECT_TRUE(phone.runUntil([&] { return battle().field.captain() == &ally(1); }, 5));
    EXPECT_TRUE(captain.leaderShift.leaderShifted);
    // Once is all he may.
    outcome = {};
    // The outcome is emptied first, so that what is counted comes from this offer alone.
    offerShift(battle(), captain, outcome);
    EXPECT_TRUE(outcome.entries.empty());
    // He can take back his own exchange only, not one by another skill.
    captain.leaderShift.useLimit = 2;
    // The office now lies with the second ally, so naming the old captain's own place makes this
    // an offer to take it back. The raised limit of 2 leaves him one more use after the first.
    captain.leaderShift.positions = {captain.transform.column, captain.transform.row};
    battle().quest.allyDeck.members.front().characterGroupIsDefault = true;
    for (const bool isShift : {true, false}) {
        // The flag tells the two cases apart: true stands for an exchange made by his own shift
        // and gives one entry, false for one made otherwise and gives none.
        battle().field.status.state(StateKind::CaptainExchange).isShift = isShift;
        outcome = {};
        offerShift(battle(), captain, outcome);
        EXPECT_EQ(outcome.entries.size(), isShift ? 1u : 0u);
    }
}

TEST_F(CutInsTest, WhoHasBeenCalledHandsTheCaptaincyOverFromHome) {
    Actor& captain = ally(0);
    captain.parameter.isLeader = captain.hasChangeAction = true;
    captain.leaderShift.positions = {1, 2};
    captain.leaderShift.useLimit = captain.leaderShift.abnormalStateTurn = 1;
    Deck& deck = battle().quest.allyDeck;
    // The copy is changed in place through this reference, so the deck itself holds the altered
    // record.
    CharacterRecord& other = deck.childCharacters.emplace_back(deck.members.front());
    other.parentIndex = captain.originalSlotIndex;
    other.isOriginalForm = other.characterGroupIsDefault = false;
    ASSERT_TRUE(run().taps->specialAction(captain));
    ASSERT_TRUE(phone.runUntil([&] { return run().elements->find<CaptainChoice>(); }, 20));
    // The question must not come up while the captain is still on his way: by then his current
    // position has to equal his resting place on both axes.
    EXPECT_EQ(captain.transform.currentX, captain.transform.x);
    EXPECT_EQ(captain.transform.currentY, captain.transform.y);
}

TEST_F(CutInsTest, ACaptainWhoKeepsThePartyFromFallingUsesNoSkill) {
    // Counts the finished skills it hears of. It is added before the outcome is shown, so that
    // none can slip by.
    struct : WeakTarget, Hears<FinishSkill> {
        int skills = 0;
        void hear(const FinishSkill&) override { ++skills; }
    } ears;
    run().events->addListener<FinishSkill>(&ears);
    Outcome outcome;
    // The play is put into the outcome by hand, so the party does not have to be brought near its
    // fall.
    outcome.entries.emplace_back(Play{&ally(0), SkillKind::Captain});
    run().logic->show(outcome);
    ASSERT_TRUE(phone.runUntil([&] { return run().elements->find<CutIn>(); }, 1));
    // Counting has to wait until the skill no longer holds the battle, since an event could still
    // arrive before that.
    EXPECT_TRUE(phone.runUntil([&] { return !run().waits->any({Wait::Skill}); }, 10));
    EXPECT_EQ(ears.skills, 0);
}

TEST_F(CutInsTest, TheStrongestGearIsOnlyLeftAfterAYes) {
    Actor& captain = ally(0);
    const SkillEffect gear = effect(CaptainEffect::Gear);
    captain.leaderSkillEnabled = true;
    captain.leaderSkill.effects = {gear};
    setUpPassives(battle());
    captain.uniqueAbnormalState.transformLevel = 1;
    captain.uniqueParameter.gearCountMax = 10;
    // No comes first because it leaves the form at 1, so the same question can be asked again. Yes
    // then takes it to -1.
    for (const auto& [answer, form] : {std::pair{rzresource::common::NO_STR.get(), 1},
                                       std::pair{rzresource::common::YES_STR.get(), -1}}) {
        EXPECT_TRUE(run().taps->specialAction(captain));
        phone.run(0.5);
        EXPECT_FALSE(run().logic->mayPlayerAct()) << "the battle waits for the answer";
        lookAt("gear");
        tap(answer, 0.5);
        EXPECT_EQ(captain.uniqueAbnormalState.transformLevel, form);
    }
}

TEST_F(CutInsTest, SomebodySpeaksAndTheRushHasItsOwnSea) {
    speak(run(), {.characterId = 1, .text = "Wind from the east,\nall hands\non deck!"});
    phone.run(1);
    lookAt("speech");
    EXPECT_TRUE(phone.runUntil([&] { return !run().waits->any({Wait::Message}); }, 10));

    // The backdrop goes by this flag. It is set before the backdrop is added, and clearing it must
    // make the backdrop leave by itself within 0.1.
    battle().evaluators.rushRun.isRunning = true;
    run().elements->add<RushBackdrop>();
    phone.run(1);
    lookAt("rush-sea");
    battle().evaluators.rushRun.isRunning = false;
    phone.run(0.1);
    EXPECT_EQ(run().elements->find<RushBackdrop>(), nullptr);
}

TEST_F(CutInsTest, ATalkStaysUntilItsPlaceIsCleared) {
    // Read means only that no message holds the battle any longer; the panel itself may still be
    // on the screen.
    const auto isRead = [this] { return !run().waits->any({Wait::Message}); };
    // Counts the panels at all places together. The tagged node is used without a check for null,
    // so this is called only after a TalkPanel has been added.
    const auto countShown = [this] {
        const engine::Node& layer = run().elements->screenLayer();
        return layer.getChildByTag(TalkPanel::PLACES_TAG)->getChildrenCount();
    };
    EnemyAct talk;
    talk.targetTag = 3;
    talk.characterId = 1;
    talk.message = "Who goes there?";
    talk.posX = 100;
    talk.posY = 400;
    talk.wait = 30;
    run().elements->add<TalkPanel>(talk);
    phone.run(0.5);
    lookAt("talk");
    // This talk lets the battle go on without a tap, yet its panel stays, so the count is still
    // one.
    EXPECT_TRUE(phone.runUntil(isRead, 5));
    EXPECT_EQ(countShown(), 1u);

    run().elements->add<SpeechBalloon>(enemy(0), "Stop right there!\nThis ship is ours.");
    phone.run(0.2);
    lookAt("balloon");

    talk.characterId = 0;
    talk.spriteName = "quest_serif_s_main.png";
    // Time alone no longer ends the talk: it is still unread after 3, until a touch reaches it.
    talk.isOnlyTap = true;
    auto* const picture = run().elements->add<TalkPanel>(talk);
    phone.run(3);
    EXPECT_FALSE(isRead());
    // The touch is handed to the panel itself and does not go through the phone.
    picture->message({.kind = Message::Kind::Ended, .position = {160, 400}});
    EXPECT_TRUE(phone.runUntil(isRead, 5));
    // It has the same posX and posY as the first talk and so takes its place: one panel, not two.
    EXPECT_EQ(countShown(), 1u);

    // A posY of 0 clears the place. The count falls to 0 at once, before the phone runs, and the
    // battle goes on without a tap although isOnlyTap is still set.
    talk.posY = 0;
    run().elements->add<TalkPanel>(talk);
    EXPECT_EQ(countShown(), 0u);
    EXPECT_TRUE(phone.runUntil(isRead, 5));
}

}  // namespace
}  // namespace Quest
