/*
 * Checks that sent events wait for deliver(), and that a listener which is gone hears none.
 */
#include "battle/run/EventManager.h"

namespace {

struct Rang {
    int times = 0;
};

class Ear : public WeakTarget, public Quest::Hears<Rang> {
public:
    Ear(Quest::EventManager& events, std::vector<int>& heard) : m_events(events), m_heard(heard) {
        m_events.addListener<Rang>(this);
    }

    void hear(const Rang& event) override {
        m_heard.push_back(event.times);
        // Answering while being told puts a new event in the queue; stopping at 3 ends the chain.
        if (event.times < 3) {
            m_events.send(Rang{event.times + 1});
        }
    }

private:
    Quest::EventManager& m_events;
    std::vector<int>& m_heard;
};

TEST(EventManagerTest, WhatIsSentWhileEventsAreToldWaitsForTheNextTick) {
    Quest::EventManager events;
    std::vector<int> heard;
    auto ear = std::make_unique<Ear>(events, heard);
    events.send(Rang{1});
    EXPECT_EQ(heard, std::vector<int>{});
    events.deliver();
    EXPECT_EQ(heard, (std::vector{1}));
    events.deliver();
    EXPECT_EQ(heard, (std::vector{1, 2}));
    // Having heard 2, the ear has sent a 3 that still waits. Delivering it must not reach the
    // destroyed listener.
    ear.reset();
    events.deliver();
    EXPECT_EQ(heard, (std::vector{1, 2}));
}

}  // namespace
