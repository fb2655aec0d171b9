#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "battle/flow/BattleEvents.h"
#include "battle/flow/EventManager.h"
#include "ui/tutorial/LessonStep.h"

class Lesson;

namespace Quest {

class Actor;
class BattleRun;

// What a new player is taught in his first battle. It looks on after each tick, and speaks when
// something happens that it has waited for; the battle stands still as long as it does. What never
// happens isn't taught, and nothing waits for it.
class BattleLesson : public WeakTarget, public Hears<CommitDamage>, public Hears<FinishSkill> {
public:
    BattleLesson(BattleRun& run, engine::Node& screen);
    ~BattleLesson() override;

    // The battle's ticks wait meanwhile.
    bool stopsBattle() const;
    void tick();

    void hear(const CommitDamage& event) override;
    void hear(const FinishSkill& event) override;

private:
    using Steps = std::vector<LessonStep>;
    enum class Cue {
        Turn,      // the player may tap
        Blow,      // an ally strikes
        FinalTap,  // the turn's last tap is asked for
        TurnOver,
        Skill,
    };
    struct Part;
    static const std::vector<Part>& parts();

    bool isDue(const Part& part) const;
    std::pair<int, int> turn() const;
    void begin(const Part& part);
    // Keeps the battle as the lesson needs it.
    void arrange();

    // ---- what is said ----
    Steps explainField();
    Steps leadToSecond();
    Steps leadToThird();
    Steps explainFinalTap();
    Steps explainTiming();
    Steps showTiming();
    Steps letTry();
    Steps letTrySecond();
    Steps judgeTry();
    Steps explainSlots();
    Steps explainAttributes();
    Steps warnOfBoss();
    Steps explainSkill();
    Steps praiseSkill();
    Steps warnOfLastBoss();
    Steps explainLastTap();

    // ---- chips ----
    Actor* member(int characterId) const;
    engine::Point chipOf(int characterId) const;
    void touch(const engine::Point& place) const;
    // A tap there reaches the battle.
    LessonStep tapOn(LessonStep step, const engine::Point& place);
    LessonStep tapOnChip(LessonStep step, int characterId);

    BattleRun& m_run;
    engine::Node& m_screen;
    size_t m_next = 0;
    std::pair<int, int> m_lastTurn{-1, -1};  // in which something was said
    // Since the last one has spoken.
    bool m_hasStruck = false;
    bool m_hasSeenSkill = false;
    WeakPointer<Lesson> m_lesson;
    bool m_isLive = false;  // the battle goes on under it
    engine::Ref<engine::Node> m_spots;
};

}  // namespace Quest
