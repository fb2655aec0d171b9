#pragma once

#include <initializer_list>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/lessons/BattleLesson.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/EventManager.h"
#include "ui/tutorial/LessonStep.h"

class TimingExamples;

namespace Quest {

class StatusChip;

// What a new player is taught in his first battle.
class FirstBattleLesson : public BattleLesson,
                          public Hears<CommitDamage>,
                          public Hears<FinishSkill> {
public:
    FirstBattleLesson(BattleRun& run, engine::Node& screen);
    ~FirstBattleLesson() override;

    bool stopsBattle() const override;
    void tick() override;

    void hear(const CommitDamage& event) override;
    void hear(const FinishSkill& event) override;

private:
    using Steps = std::vector<LessonStep>;
    enum class Cue {
        Beginning,
        Turn,      // the player may tap
        Attack,    // he has tapped somebody
        Moment,    // whoever attacks now strikes: the next tap would be perfect
        TooLate,   // the moment is over
        Missed,    // a tap has come in the wrong one
        FinalTap,  // the moment of the turn's last tap
        TurnOver,
        Skill,
        Drop,  // a beaten enemy leaves something
    };
    struct Part;
    static const std::vector<Part>& parts();

    bool isDue(const Part& part) const;
    // How well the next tap would be timed; only for an attack that the last part hasn't seen.
    Timing nextTap() const;
    std::pair<int, int> turn() const;
    void begin(const Part& part);
    // Keeps the battle as the lesson needs it.
    void arrange();
    void preparePeople();
    void letStrikeHard(bool isHard);
    void letEnemiesWait(int turns);
    // Marks one of the enemies who stand, counted from 0, or the last of them.
    void aimAt(int number);
    void giveSlots(std::initializer_list<std::pair<int, Slot>> slots);
    // Their chips don't answer in this turn.
    void letRest(std::initializer_list<int> characterIds);

    // ---- what is said ----
    Steps announce();
    Steps explainField();
    Steps leadToSecond();
    Steps leadToThird();
    Steps explainFinalTap();
    Steps explainTiming();
    Steps showTiming();
    Steps strikeLate();
    Steps explainMiss();
    Steps letTry();
    Steps letTrySecond();
    Steps judgeTry();
    Steps explainSlots();
    Steps explainAttributes();
    Steps explainMoney();
    Steps warnOfBoss();
    Steps explainSkill();
    Steps praiseSkill();
    Steps warnOfLastBoss();
    Steps explainLastTap();

    // ---- chips ----
    StatusChip* findChip(int characterId) const;
    // The member's chip, to be shown above the dimming.
    std::function<engine::Node*()> lift(int characterId) const;
    engine::Point chipOf(int characterId) const;
    void light(int characterId) const;
    void touch(const engine::Point& place) const;
    // A tap there reaches the battle.
    LessonStep tapOn(LessonStep step, const engine::Point& place, const engine::Size& size);
    LessonStep tapOnChip(LessonStep step, int characterId);

    size_t m_next = 0;
    std::pair<int, int> m_lastTurn{-1, -1};  // in which something was said
    // Since the last part of the lesson.
    bool m_hasSeenSkill = false;
    bool m_hasDropped = false;
    WeakPointer<Actor> m_seenAttacker;
    bool m_isLive = false;  // the battle goes on under it
    std::pair<int, int> m_restingTurn{-1, -1};
    // What the members had before the lesson, by their places.
    std::map<int, int> m_attacks;
    std::map<int, bool> m_lastTapSkills;
    WeakPointer<TimingExamples> m_examples;
    engine::Ref<engine::Node> m_spots;
};

}  // namespace Quest
