/*
 * Checks in which order elements are driven and told of messages, when an ended one really goes,
 * and whom a pause stops. A small element writes its name into a text owned by the test, so the
 * order can be read from it.
 */
#include "battle/elements/ScreenElementManager.h"

#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"

namespace Quest {
namespace {

// Writes down what happens to it.
class Diarist : public BaseScreenElement {
public:
    Diarist(BattleRun& run, std::string name, std::string& diary)
        : BaseScreenElement(run), m_name(std::move(name)), m_diary(diary) {
        place(engine::Node::create(), ScreenDepth::CutIn);
    }

    void tick() override { m_diary += m_name; }
    bool message(const Message& message) override {
        m_diary += m_name + "!";
        // Takes only messages of finger 1, which lets a test choose whether one stops here or is
        // passed on.
        return message.finger == 1;
    }

private:
    std::string m_name;
    std::string& m_diary;
    // Held as long as the element exists, so the wait ends with its destruction and not with
    // end().
    Waits::Hold m_hold = m_run.waits->hold(Wait::Skill);
};

TEST(ScreenElementManagerTest, DrivesTheNewestFirstAndTellsTheOldestFirst) {
    BattleRun run;
    std::string diary;
    auto* a = run.elements->add<Diarist>("a", diary);
    run.elements->add<Diarist>("b", diary);
    EXPECT_EQ(run.elements->find<Diarist>(), a);
    // Before its first tick an element hears nothing, not even what it would take.
    EXPECT_FALSE(run.elements->message({.finger = 1}));
    EXPECT_EQ(diary, "");

    run.elements->tick();
    EXPECT_FALSE(run.elements->message({}));
    EXPECT_TRUE(run.elements->message({.finger = 1}));
    // The tick gives "ba", the message nobody takes "a!b!", and the last one stops at "a!".
    EXPECT_EQ(diary, "baa!b!a!");
}

TEST(ScreenElementManagerTest, WhatEndsTakesItsNodeAndItsWaitAlong) {
    BattleRun run;
    std::string diary;
    auto* joined = run.elements->add<Diarist>("a", diary);
    run.elements->tick();
    auto* waiting = run.elements->add<Diarist>("b", diary);
    joined->end();
    waiting->end();
    // Ended elements are no longer found, but their waits last until removeEnded().
    EXPECT_EQ(run.elements->find<Diarist>(), nullptr);
    EXPECT_TRUE(run.waits->any({Wait::Skill}));
    run.elements->removeEnded();
    EXPECT_FALSE(run.waits->any({Wait::Skill}));
    EXPECT_EQ(run.elements->screenLayer().getChildrenCount(), 0u);
    run.elements->tick();
    // The second one ended before its first tick and never wrote anything.
    EXPECT_EQ(diary, "a");
}

TEST(ScreenElementManagerTest, APauseStopsOnlyWhatBeganBefore) {
    BattleRun run;
    run.elements->tick();
    const int before = run.elements->tickCount();
    run.elements->tick();
    {
        const auto pause = run.elements->pause();
        EXPECT_TRUE(run.elements->isPaused(before));
        // What begins in the current tick, such as something shown during the pause, goes on.
        EXPECT_FALSE(run.elements->isPaused(run.elements->tickCount()));
    }
    EXPECT_FALSE(run.elements->isPaused(before));
}

}  // namespace
}  // namespace Quest
