/*
 * Checks a press that opens something once a finger has rested on an area long enough, and closes
 * it afterwards. The fixture supplies a node of 10 by 10 and functions that count the openings and
 * closings. The tests send the messages and ticks themselves, so a press lasts exactly as long as
 * they say.
 */
#include "battle/elements/HeldPress.h"

namespace Quest {
namespace {

class HeldPressTest : public testing::Test {
protected:
    HeldPressTest() : m_area(engine::Node::create()) {
        m_area->setContentSize({10, 10});
        // The first function reads m_mayOpen whenever it is asked, so a test can withdraw the
        // permission in the middle of a press.
        m_press = std::make_unique<HeldPress>(
            m_area, HeldPress::Help{[this] { return m_mayOpen; }, [this] { ++m_opened; },
                                    [this] { ++m_closed; }});
    }

    bool send(Message::Kind kind, engine::Point position, int finger = 0) {
        return m_press->message({kind, position, finger});
    }
    void hold(int ticks) {
        for (int i = 0; i < ticks; ++i) {
            m_press->tick();
        }
    }

    engine::Ref<engine::Node> m_area;
    std::unique_ptr<HeldPress> m_press;
    bool m_mayOpen = true;
    int m_opened = 0;
    int m_closed = 0;
};

TEST_F(HeldPressTest, OpensOnceWhenHeldLongEnoughAndClosesWithTheFinger) {
    // At 11 the finger is outside the area, which is 10 wide, and the press is not taken.
    EXPECT_FALSE(send(Message::Kind::Began, {11, 5}));
    EXPECT_TRUE(send(Message::Kind::Began, {5, 5}));
    // One tick short nothing opens. The five that follow go past the limit, yet it opens once.
    hold(HeldPress::TICKS - 1);
    EXPECT_EQ(m_opened, 0);
    hold(5);
    EXPECT_EQ(m_opened, 1);
    // Another finger neither ends the press nor closes anything.
    EXPECT_FALSE(send(Message::Kind::Ended, {5, 5}, 1));
    EXPECT_EQ(m_closed, 0);
    EXPECT_TRUE(send(Message::Kind::Ended, {5, 5}));
    EXPECT_EQ(m_closed, 1);
}

// What it shows is a swipe.
TEST_F(HeldPressTest, MayStayOpenUntilTheFingerIsLifted) {
    m_press = std::make_unique<HeldPress>(
        m_area, HeldPress::Help{[] { return true; }, [this] { ++m_opened; }, [this] { ++m_closed; },
                                false, true});
    send(Message::Kind::Began, {5, 5});
    // Leaving before it has opened still ends the press, so a full hold afterwards opens nothing.
    send(Message::Kind::Moved, {5, 20});
    hold(HeldPress::TICKS);
    EXPECT_EQ(m_opened, 0) << "it has left before";
    send(Message::Kind::Began, {5, 5});
    hold(HeldPress::TICKS);
    send(Message::Kind::Moved, {5, 20});
    EXPECT_EQ(m_closed, 0);
    send(Message::Kind::Ended, {5, 20});
    EXPECT_EQ(m_closed, 1);
}

TEST_F(HeldPressTest, WhateverEndsThePressClosesWhatItOpened) {
    const std::vector<std::function<void()>> ends{
        [&] {
            send(Message::Kind::Moved, {20, 5});
        },
        [&] {
            send(Message::Kind::Cancelled, {5, 5});
        },
        [&] {
            m_mayOpen = false;
            hold(1);
        },
        [&] { m_press.reset(); },
    };
    for (size_t i = 0; i < ends.size(); ++i) {
        SCOPED_TRACE(i);
        // The third way takes the permission away, so each round gives it back. The last way
        // destroys the press and has to stay last, as every round needs it.
        m_mayOpen = true;
        send(Message::Kind::Began, {5, 5});
        hold(HeldPress::TICKS);
        EXPECT_EQ(m_opened, static_cast<int>(i) + 1);
        ends[i]();
        EXPECT_EQ(m_closed, static_cast<int>(i) + 1);
    }
}

}  // namespace
}  // namespace Quest
