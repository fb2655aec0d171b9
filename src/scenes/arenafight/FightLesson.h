#pragma once

#include "arenafight/Fight.h"
#include "framework/core/WeakPointer.h"

class Lesson;
class RZNormalScene;

namespace arenafight {

class FightView;

// Explains a player's first fight while that goes on by itself. Nothing is to be tapped: words come
// and go with the time. For some of them the fight stands still.
class FightLesson {
public:
    FightLesson(RZNormalScene& screen, FightView& view, Fight& fight);
    ~FightLesson();

    // Comes before each tick of the fight: whether that stands still then.
    bool tick();

private:
    enum class Part { Automatic, Rules, Reserves, Skill, SkillUsed, End, Over };

    void goOn();
    void begin(Part part);
    void speak(Part part);
    void leave();
    bool isLeaderOut() const;
    bool hasFullGauge() const;

    RZNormalScene& m_screen;
    FightView& m_view;
    Fight& m_fight;
    Part m_part = Part::Automatic;
    bool m_isHeld = false;
    int m_wordsLeft = 0;
    int m_wait = 0;  // in ticks
    WeakPointer<Lesson> m_words;
};

}  // namespace arenafight
