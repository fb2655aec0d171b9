#pragma once

#include <string>

#include "db/models/AccountCache.h"
#include "net/http/ServerCall.h"

// How far the player has come in the lessons of the arena and in those of its island. The server
// keeps the steps; after each it names the next.
class ArenaLessons final : AccountCache {
public:
    enum class Step {
        Unknown = -3,
        None = -2,
        Done = -1,
        Zero = 0,
        FirstFight = 1,
        Two,
        ThreeFirst,
        ThreeSecond,
        Four,
        Five,
        RivalFight,  // "6"
        RivalResult,
        Defence,  // "8"
    };
    enum class Course { Arena, Island };

    static ArenaLessons& getInstance();

    void fetch(RZHttpAgent& agent, AsyncCallback done);
    // For whoever enters the arena: a step that takes nothing but that is reported as done. Asks
    // nothing once all is done.
    void arrive(RZHttpAgent& agent, AsyncCallback done);
    // Tells the server that the current step is done.
    void finishStep(Course course, RZHttpAgent& agent, AsyncCallback done);

    Step get(Course course) const { return course == Course::Arena ? m_arena : m_island; }
    // Whether a lesson begins as soon as the island's screen opens.
    bool waitsOnIsland() const;
    // Whether he has finished both courses. Stays known after a restart.
    static bool areAllDone();

private:
    void empty() override { m_arena = m_island = Step::Zero; }
    void take(const JsonTree& reply);

    Step m_arena = Step::Zero;
    Step m_island = Step::Zero;
};
