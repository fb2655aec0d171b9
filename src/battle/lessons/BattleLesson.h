#pragma once

#include "engine/Geometry.h"
#include "framework/core/WeakPointer.h"

class Lesson;
namespace engine {
class Node;
}

namespace Quest {

class Actor;
class BattleRun;

// Somebody explains a battle while it is fought. It looks on after each tick, and speaks when
// something happens that it has waited for; the battle stands still as long as it does. What never
// happens isn't taught, and nothing waits for it.
class BattleLesson : public WeakTarget {
public:
    BattleLesson(BattleRun& run, engine::Node& screen) : m_run(run), m_screen(screen) {}
    virtual ~BattleLesson();

    virtual void tick() = 0;
    // The battle's ticks wait meanwhile.
    virtual bool stopsBattle() const { return bool(m_lesson); }

protected:
    Actor* member(int characterId) const;

    BattleRun& m_run;
    engine::Node& m_screen;
    WeakPointer<Lesson> m_lesson;
};

}  // namespace Quest
