/*
 * Runs two phones in one process and checks that a special action of the partner leaves the same
 * crew on the phone that watches it. The fixture starts a shared quest on the screen, lets a
 * second BattleRun join the same room, and gives both the same Special. The partner then uses it
 * in his own run, the log carries it over, and compare() sets his field against the one shown here
 * once both have come to rest. The order is begin(), play(), compare(), as play() needs the
 * partner's turn to have come.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/passives/Bonuses.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/Fortress.h"
#include "data/user/UserDataManager.h"
#include "tests/battle/BattleScreen.h"
#include "tests/battle/CoopPartner.h"
#include "tests/battle/SkillEntries.h"
#include "tests/kit/Json.h"
#include "tests/kit/Screens.h"

namespace Quest {
namespace {

// The places fill up in groups of three. For crewFrom(7), i = 0 gives fighter(7, 1, 1, 70) and i =
// 4 gives fighter(11, 2, 2, 30), since i / 3 * 40 is worked out from left to right in whole
// numbers.
std::string crewFrom(int first) {
    std::string text;
    for (int i = 0; i < Party::PLACES; ++i) {
        text += (i ? "," : "") + fighter(first + i, 1 + i / 3, 1 + i % 3, 70 - i / 3 * 40);
    }
    return text;
}

SkillEffect blow() {
    return effect(2, {{"value", "130"}, {"location", "all"}});
}

// What a member of the crew can do, as both phones know him.
struct Special {
    const char* name;
    // Captains act by what they are, others by a skill.
    int captainsEffect = 0;
    std::vector<SkillEffect> effects;
    bool isExceed = false;
};

const Special kSpecials[]{
    {.name = "skill", .effects = {blow()}},
    {.name = "transformation", .effects = {effect(100, {{"turn", "1"}}), blow()}},
    {.name = "fortress",
     .effects = {effect(134, {{"fortress_position_x", "90"},
                              {"fortress_position_y", "290"},
                              {"door_position_x", "20"},
                              {"rear_position_x", "60"},
                              {"rear_position_y", "290"},
                              {"coefficient", "0.5"}}),
                 blow()}},
    {.name = "toys",
     .effects = {effect(167, {{"turn", "1"}, {"attack", "50"}, {"positions", "[1,2]"}}), blow()}},
    {.name = "exceed", .effects = {blow()}, .isExceed = true},
    {.name = "jump", .captainsEffect = 48},
    {.name = "stealth", .captainsEffect = 64},
    {.name = "combination", .captainsEffect = 52},
    {.name = "gear", .captainsEffect = 53},
};

// The phone's player watches a partner who plays within the same process.
class SeenSpecialsTest : public BattleScreen, public testing::WithParamInterface<Special> {
protected:
    // This phone plays the crew with ids from 7 on and is told of a partner whose ids start at 1.
    // The user has id 5 both in the stored data and on the server, as in the room's link.
    SeenSpecialsTest() : m_room(server.world(), "127_0_0_1/posts/5", 5) {
        server.answer("/quests/start.json", {.body = coopAnswer(crewFrom(7))});
        server.answer("/coops/coop_user_deck",
                      {.body = "{\"coop_allies\":[" + crewFrom(1) + "],\"ship\":{\"id\":1}}"});
        UserDataManager::getInstance().saveUserJSON(Json("{'id':5,'nickname':'Self'}"));
        server.setUserValue("id", 5);
    }

    void begin() {
        CoopBattle coop;
        coop.isMultiBattle = true;
        coop.userCoopRoomId = 5;
        coop.realtimeDatabaseUrl = server.address() + "/realtime";
        coop.partnerUserId = kOther;
        coop.partnerNickname = "Mate";
        m_scene = new QuestScene(
            {.questId = 101, .areaId = 1, .deckPosition = 1, .multiBattleData = std::move(coop)});
        runScreen(m_scene);
        ASSERT_TRUE(phone.runUntil([&] { return run().partner != nullptr; }, 30));
        // The decks are the other way round for the partner: his own crew starts at 1 and the one
        // he watches at 7.
        m_mate = joinAsPartner(m_room, crewFrom(1), crewFrom(7), true);
        // Both have to agree on whose turn it is before anything is played: he may act, and this
        // phone waits for him.
        ASSERT_TRUE(playUntil([&] {
            return m_mate->logic->mayPlayerAct() &&
                   run().logic->state() == DirectorState::CoopPartnerTurn;
        }));
    }
    // The partner has no screen to drive him, so each look at the condition first updates his hub
    // and ticks his run.
    bool playUntil(const std::function<bool()>& condition) {
        return phone.runUntil(
            [&] {
                m_mate->partner->update();
                m_mate->tick();
                return condition();
            },
            30);
    }

    // Has to be called for both copies of the crew, because the log tells that an action was used,
    // while what it does is looked up in the crew each phone holds.
    static void learn(BattleField& field, const Special& special) {
        Actor& ally = *field.allies.at(0);
        Skill& skill = special.isExceed ? ally.exceedAttributeSkill : ally.skill;
        ally.hasSkill = ally.usesExceedAttributeSkill = true;
        skill.effects = special.effects;
        skill.skillEnabled = true;
        skill.remainingTurns = 0;
        // An exceed skill must count as ready, or it couldn't be used at once; an ordinary one has
        // no such status.
        skill.exceedSkillStatus = special.isExceed ? ExceedStatus::Ready : ExceedStatus::None;
        if (special.captainsEffect != 0) {
            Actor& captain = *field.captain();
            captain.leaderSkillEnabled = true;
            // The three arguments are handed to whichever captain's effect is tested, so one list
            // serves them all.
            captain.leaderSkill.setEffects(
                {effect(special.captainsEffect,
                        {{"stealth_turn", "1"}, {"combine_turn", "1"}, {"max_gear_count", "1"}})});
        }
    }

    void play(const Special& special) {
        BattleField& crewFrom = m_mate->battle->field;
        learn(crewFrom, special);
        learn(battle().partner, special);
        // Passives are set up again after learn() has changed the captain's skill.
        setUpPassives(*m_mate->battle);
        allowJumps(*m_mate->battle);
        Actor& user = special.captainsEffect != 0 ? *crewFrom.captain() : *crewFrom.allies.at(0);
        // Captains and exceed skills go through specialAction(), ordinary skills through skill().
        ASSERT_TRUE(special.captainsEffect != 0 || special.isExceed
                        ? m_mate->taps->specialAction(user)
                        : m_mate->taps->skill(user));
        // Waits until the replay has something to show. Without this, rest() might find both sides
        // idle before the action has arrived and end too early.
        ASSERT_TRUE(playUntil([&] { return !run().partner->replay().isDone(); }));
        rest();
    }
    // Until nothing more comes.
    void rest() {
        int ticks = 0;
        ASSERT_TRUE(playUntil([&] {
            const bool isOver = m_mate->logic->mayPlayerAct() && run().partner->replay().isDone();
            // The count starts again whenever one side is busy, so more than 60 quiet looks in a
            // row are needed. A short gap between two entries therefore doesn't pass for the end.
            ticks = isOver ? ticks + 1 : 0;
            return ticks > 60;
        }));
    }

    void compare() {
        const BattleField& crewFrom = m_mate->battle->field;
        const BattleField& seen = battle().partner;
        crewFrom.allies.each([&](const Actor& ally) {
            SCOPED_TRACE(ally.originalSlotIndex);
            const Actor& copy = *seen.allies.at(ally.originalSlotIndex);
            EXPECT_EQ(copy.motion, ally.motion);
            // Who is in a fortress has no size.
            EXPECT_EQ(copy.transform.currentScale, ally.transform.currentScale);
            // Position matters only for somebody who can be seen, so a scale of 0 leaves it out.
            if (ally.transform.currentScale > 0) {
                EXPECT_EQ(copy.transform.currentX, ally.transform.currentX);
                EXPECT_EQ(copy.transform.currentY, ally.transform.currentY);
            }
            EXPECT_EQ(copy.status.fortressSeatX, ally.status.fortressSeatX);
            EXPECT_EQ(run().elements->character(copy)->isSeen(),
                      m_mate->elements->character(ally)->isSeen());
        });
        EXPECT_EQ(seen.status.fortressActive, crewFrom.status.fortressActive);
        EXPECT_EQ(seen.status.exceedAttributes, crewFrom.status.exceedAttributes);
        crewFrom.enemies.each([&](const Actor& enemy) {
            EXPECT_EQ(seen.enemies.at(enemy.originalSlotIndex)->parameter.health,
                      enemy.parameter.health);
        });
    }

    TestRoom m_room;
    std::unique_ptr<BattleRun> m_mate;
};

// The test below takes no parameter, so it has a suite of its own beside the parameterized one.
struct SeenFortressTest : SeenSpecialsTest {};

TEST_F(SeenFortressTest, LetsItsCrewOutOnBothPhones) {
    begin();
    play(*std::ranges::find(kSpecials, std::string_view("fortress"), &Special::name));
    // The fortress is brought down in the partner's run alone; this phone can learn of it only
    // from him.
    m_mate->logic->apply(fallFortress);
    rest();
    look("seen-fallen-fortress");
    compare();
    EXPECT_FALSE(battle().partner.status.fortressActive);
}

TEST_P(SeenSpecialsTest, LeaveTheSameCrewOnBothPhones) {
    begin();
    play(GetParam());
    look("seen-" + std::string(GetParam().name));
    compare();
}

// The name of a special becomes the end of the test's name, so names have to be unique and made of
// letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(, SeenSpecialsTest, testing::ValuesIn(kSpecials),
                         [](const auto& special) { return std::string(special.param.name); });

}  // namespace
}  // namespace Quest
