/*
 * Runs fights on the test phone and checks what the scene reports, what it shows and how it
 * answers to fingers. A fight is described as JSON, made by MadeFight, read from a file or written
 * by hand, and open() shows a new scene for it. The scene answers through three callbacks: decided
 * keeps the result as text in m_result, next copies that text to m_end, and back writes "back"
 * there. Tests run the phone until one of these strings is filled or until an event of some kind
 * turns up in the fight.
 */
#include "scenes/arenafight/FightScene.h"

#include <gmock/gmock.h>

#include <fstream>

#include "framework/core/KorvelCommon.h"
#include "phone/Screen.h"
#include "tests/kit/MadeFight.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"

using namespace arenafight;

namespace {

// Flattens a result into one string, so that two fights can be compared at once. The own side
// comes first; a single fighter left with 120 health and the counts 3 and 0 adds " 120,3,0" after
// "won" or "lost". A difference in one fighter's health or in one count is enough to make the
// texts differ.
std::string textOf(const FightResult& result) {
    std::string text = result.isWon ? "won" : "lost";
    for (const FightResult::Side* const side : {&result.own, &result.other}) {
        for (const FighterReport& fighter : side->fighters) {
            text += ' ' + std::to_string(fighter.health);
            for (const int count : fighter.log.counts) {
                text += ',' + std::to_string(count);
            }
        }
    }
    return text;
}

class FightSceneTest : public FrameTest {
protected:
    // Each team has five on the field and one in reserve.
    static std::string readFight() {
        // The path is relative to the working directory. If the file can't be opened, the
        // description is empty and nothing fails here; the fight just can't begin properly later.
        std::ifstream file("tests/scenes/arenafight/fight.json");
        return {std::istreambuf_iterator<char>(file), {}};
    }

    // Clears m_end but not m_result, which keeps the last fight's text until decided is called
    // again. A test that opens several fights in a row therefore has to wait for m_end.
    FightScene* open(const std::string& description, const FightMode& mode = {}) {
        const auto decided = [this](const FightResult& result, bool wasSkipped) {
            m_result = textOf(result);
            m_wasSkipped = wasSkipped;
        };
        // Copies m_result instead of making a text of its own, so m_end is right only if the scene
        // calls decided before next. The empty Screen gives the scene somewhere to go.
        const auto next = [this] {
            m_end = m_result;
            return new Screen;
        };
        const auto back = [this] {
            m_end = "back";
            return new Screen;
        };
        m_end.clear();
        return show(new FightScene({.description = description,
                                    .mode = mode,
                                    .decided = decided,
                                    .next = next,
                                    .back = back}));
    }
    // The captain isn't one of the fighters in made.own: he is added to the own team as a raw JSON
    // member. The tests that use this fight open it in the mode GrandParty.
    static std::string captainsFight() {
        MadeFight made;
        made.ownTeam = R"("user_pirates_gp_party_leader_character":)" +
                       MadeFighter{.more = R"("character_id":1)"}.text();
        return made.text();
    }

    // Until something of this kind happens. The last tick's events stay while the fight waits.
    static bool hasCome(const FightScene& scene, EventKind kind) {
        // There is no fight for a while after open(), so the null check makes this false until one
        // exists. It sees the current events only, not those of earlier ticks, and has to be asked
        // in each frame.
        return scene.fight() &&
               std::ranges::count(scene.fight()->events(), kind, &FightEvent::kind) > 0;
    }
    // Gives false if the event hasn't come when the time is up, which is why callers wrap it in
    // ASSERT_TRUE before they look at the fight.
    bool comesTo(const FightScene* scene, EventKind kind) {
        return phone.runUntil([=] { return hasCome(*scene, kind); }, 60);
    }

    std::string m_result;
    std::string m_end;
    bool m_wasSkipped = false;
};

TEST_F(FightSceneTest, EndsTheSameWayHoweverItIsWatched) {
    MadeFight made;
    // Both sides have two fighters of different strength, so the result holds several healths and
    // counts that could drift apart if speed or skipping changed the order of blows.
    made.own = {{.health = 400, .speed = 12}, {.position = 2, .health = 300}};
    made.other = {{.health = 350}, {.position = 4, .health = 300, .attack = 120}};
    std::string seen;
    for (const std::string way : {"plain", "fast", "skipped"}) {
        FightScene* const scene = open(made.text());
        scene->setFast(way == "fast");
        if (way == "skipped") {
            scene->skip();
        }
        ASSERT_TRUE(phone.runUntil([this] { return !m_end.empty(); }, 200)) << way;
        // The first way sets the measure for the other two. The ASSERT above has made sure that
        // m_end isn't empty, so seen is filled in the first round and stays as it is.
        seen = seen.empty() ? m_end : seen;
        EXPECT_EQ(m_end, seen) << way;
        EXPECT_EQ(m_wasSkipped, way == "skipped");
    }
}

// Its first effect decides the fight, and the second is still to come.
TEST_F(FightSceneTest, GoesOnAfterASkipThatEndsWithinASkill) {
    MadeFight made;
    made.own = {
        {.speed = 50,
         .more = R"("active_skill":)" +
                 madeSkill(R"({"effect":{"type":2,"value":99999},"target":{"team":"ENEMY"}},)"
                           R"({"effect":{"type":11,"value":75},"target":{"target_self":1}})",
                           0)}};
    open(made.text())->skip();
    ASSERT_TRUE(phone.runUntil([this] { return !m_end.empty(); }, 60));
    // The text begins with the outcome, so this checks who won and leaves healths and counts open.
    EXPECT_THAT(m_end, testing::StartsWith("won"));
}

TEST_F(FightSceneTest, LeavesWhatCantBeFought) {
    // The text breaks off after a key, so it can't be read as JSON. The scene has to show its
    // error and then leave through back, not through next, which would have copied the empty
    // m_result.
    open("{\"ally\":");
    ASSERT_TRUE(isShown(rzresource::common::UNEXPECTED_ERROR));
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([this] { return m_end == "back"; }, 5));
}

TEST_F(FightSceneTest, IsLeftAfterTheFilmOfItsEnd) {
    MadeFight made;
    // An attack of 9000 at speed 50 is meant to decide the fight early, so that the wait below is
    // mostly for the film.
    made.own = {{.attack = 9000, .speed = 50}};
    open(made.text());
    // m_result is filled when the fight is decided, m_end only when the scene moves on. Two
    // seconds after the first, the second must still be empty, or the film would have been cut
    // short.
    ASSERT_TRUE(phone.runUntil([this] { return !m_result.empty(); }, 60));
    phone.run(2);
    look("fight-end");
    EXPECT_EQ(m_end, "");
    EXPECT_TRUE(phone.runUntil([this] { return !m_end.empty(); }, 10));
}

// By then he does something else.
TEST_F(FightSceneTest, ShowsAnActThatStrikesWhoDoesIt) {
    MadeFight made;
    // Two behaviors follow each other: a plain one, and one whose effect has the fighter himself
    // as its target. The second makes the EffectDone event that the test waits for.
    made.own = {{.speed = 50,
                 .more = R"("pirates_behavior_patterns":[{"target_type":3,"behaviors":[)"
                         R"({"data_json":{"behavior_type":1,"coefficient":1.0}},)"
                         R"({"data_json":{"behavior_type":1,"data":[)"
                         R"({"effect":{"type":2,"value":60},"target":{"target_self":1}}]}}]}])"}};
    const FightScene* const scene = open(made.text());
    ASSERT_TRUE(comesTo(scene, EventKind::EffectDone));
    // The phone stops as soon as the effect is seen, so events() still holds the tick that brought
    // it, with the effect at its end.
    EXPECT_EQ(scene->fight()->events().back().kind, EventKind::EffectDone);
    // Makes sure that the case is the one meant: the motion in front is no longer an Act though
    // its effect is only now done. The half second after it lets the scene show this and go on.
    EXPECT_NE(scene->fight()->state()[1].motions.front().kind, MotionKind::Act);
    phone.run(0.5);
    EXPECT_TRUE(m_end.empty());
}

TEST_F(FightSceneTest, TellsWhatAnEffectDoes) {
    MadeFight made;
    made.own = {
        {.more = R"("active_skill":)" +
                 madeSkill(R"({"effect":{"type":22,"second":2},"target":{"team":"ENEMY"}})", 0)}};
    const FightScene* const scene = open(made.text());
    ASSERT_TRUE(comesTo(scene, EventKind::EffectChosen));
    // The label is looked for shortly after the effect was chosen, while it can still be seen. Its
    // 2 comes from "second":2 in the skill above.
    phone.run(0.4);
    look("fight-effect");
    EXPECT_TRUE(isShown("行動封じ 2秒"));
}

TEST_F(FightSceneTest, TellsByHowManyLevelsAPassiveSkillRaises) {
    MadeFight made;
    made.own = {
        {.more = R"("character_id":1,"passive_skill":)" +
                 madeSkill(R"({"effect":{"type":1,"value":150},"target":{"target_self":1}},)"
                           R"({"effect":{"type":8,"value":100},"target":{"team":"ALLY"}})")}};
    open(made.text());
    EXPECT_TRUE(comesToShow("＋２Lv"));
    look("fight-plate");
}

// Touches the captain with one finger and checks whether he is reserved, with and without a second
// finger on the screen. The second finger must neither count as a swipe nor keep the first from
// making one.
TEST_F(FightSceneTest, SendsTheCaptainByAFingerThatSwipes) {
    struct Case {
        const char* name;
        engine::Point goal;
        bool hasOther;
        bool isSent;
    };
    constexpr engine::Point kCaptain{36, 233};
    constexpr engine::Point kBelow{200, 95};
    // "up" moves the finger from y 233 to 300, while "nowhere" lifts it where it came down. If the
    // scene mixed up the fingers, the third case would send him for the way between kBelow and
    // kCaptain.
    for (const Case& each : {Case{"up", {36, 300}, false, true},
                             {"nowhere", kCaptain, false, false},
                             {"nowhere, while another finger rests below", kCaptain, true, false},
                             {"up, while another finger rests below", {36, 300}, true, true}}) {
        const FightScene* const scene = open(captainsFight(), {.game = GameMode::GrandParty});
        ASSERT_TRUE(comesTo(scene, EventKind::MotionBegins));
        phone.touchBegan(0, kCaptain.x, kCaptain.y);
        // A frame passes after each finger comes down, so that the scene has dealt with the first
        // before the second arrives.
        phone.frame();
        if (each.hasOther) {
            phone.touchBegan(1, kBelow.x, kBelow.y);
            phone.frame();
        }
        phone.touchMoved(0, each.goal.x, each.goal.y);
        phone.touchEnded(0, each.goal.x, each.goal.y);
        const auto isSent = [=] { return hasCome(*scene, EventKind::CaptainReserved); };
        // The run ends early and gives true once the event is there; otherwise it gives false
        // after half a second. That one value covers both the cases that send him and those that
        // don't.
        EXPECT_EQ(phone.run(0.5, isSent), each.isSent) << each.name;
        // Finger 1 is lifted in each round, even where it never came down, so that it doesn't rest
        // on the screen in the next case.
        phone.touchEnded(1, kBelow.x, kBelow.y);
    }
}

TEST_F(FightSceneTest, CanBeSkippedWhileItsFilmsRun) {
    const FightScene* const scene = open(captainsFight(), {.game = GameMode::GrandParty});
    ASSERT_TRUE(phone.runUntil([=] { return scene->fight() != nullptr; }, 20));
    phone.run(0.5);
    // Proves that the tap below falls into the opening. Without this check the test could pass by
    // skipping a fight that is already under way.
    ASSERT_EQ(scene->fight()->phase(), FightPhase::Opening);
    tap(288, 64, 0.5);
    // The first tap only brings up a question; the fight is skipped once it is answered with yes.
    ASSERT_TRUE(tapText(phone, rzresource::common::YES_STR));
    EXPECT_TRUE(phone.runUntil([this] { return !m_end.empty(); }, 30));
    EXPECT_TRUE(m_wasSkipped);
}

TEST_F(FightSceneTest, EndsAPortraitByTwoTaps) {
    MadeFight made;
    made.own = {
        {.speed = 50,
         .more =
             R"("character_id":1,"active_skill":)" + madeSkill("{}", 0) +
             R"(,"super_active_skill":)" +
             madeSkill(R"({"effect":{"type":1,"coefficient":1},"target":{"team":"ENEMY"}})", 0,
                       R"("condition":{"data":[{"trigger":{"type":47,"value_less_than":101}}]})")}};
    // Each round opens a new fight, so the single tap of the first doesn't count towards the two
    // of the second.
    for (const int taps : {1, 2}) {
        const FightScene* const scene = open(made.text());
        ASSERT_TRUE(comesTo(scene, EventKind::SkillBegins));
        phone.run(1);
        look("fight-portrait");
        for (int i = 0; i < taps; ++i) {
            phone.tap(160, 300);
        }
        phone.run(0.5);
        // With one tap the portrait must still be running after half a second, so no effect has
        // been chosen yet. With two it is over, and the events of that tick are still there to be
        // found.
        EXPECT_EQ(hasCome(*scene, EventKind::EffectChosen), taps == 2);
    }
}

// Takes a picture of each kind of moment some frames after it first happens. If Struck is first
// seen in frame 200, its wait of 12 puts the picture at frame 212. Later events of the same kind
// are ignored, because frame is then no longer -1.
TEST_F(FightSceneTest, ShowsWhatHappens) {
    struct Moment {
        EventKind kind;
        std::string name;
        int wait;
        int frame = -1;
    };
    std::vector<Moment> moments{
        {EventKind::Begins, "opening", 10},    {EventKind::Struck, "blow", 12},
        {EventKind::SkillBegins, "skill", 30}, {EventKind::Resisted, "resisted", 20},
        {EventKind::Healed, "healing", 30},    {EventKind::Falls, "fall", 25},
        {EventKind::Enters, "reserve", 75},    {EventKind::StateBegins, "bound", 40},
    };
    FightScene* const scene = open(readFight());
    scene->setFast(true);
    // The limit on frames keeps a fight that never ends from holding up the tests; m_end is then
    // still empty and the check for "won" fails.
    for (int frame = 0; m_end.empty() && frame < 30'000; ++frame) {
        for (Moment& moment : moments) {
            const Fight* const fight = scene->fight();
            // It may have begun before the screen was handed over.
            if (moment.frame < 0 && fight &&
                (moment.kind == EventKind::Begins ||
                 std::ranges::count(fight->events(), moment.kind, &FightEvent::kind) > 0)) {
                moment.frame = frame;
            }
            if (moment.frame >= 0 && frame == moment.frame + moment.wait) {
                look("fight-" + moment.name);
            }
        }
        phone.frame();
        // The rest is no different.
        if (m_end.empty() && std::ranges::all_of(moments, [frame](const Moment& moment) {
                return moment.frame >= 0 && frame > moment.frame + moment.wait;
            })) {
            scene->skip();
        }
    }
    EXPECT_THAT(m_end, testing::StartsWith("won"));
    for (const Moment& moment : moments) {
        // A kind that never came still has -1 here and is named in the failure.
        EXPECT_GE(moment.frame, 0) << moment.name;
    }
}

}  // namespace
