#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "battle/flow/BattleEvents.h"
#include "battle/flow/EventManager.h"
#include "battle/lessons/BattleLesson.h"
#include "ui/tutorial/LessonStep.h"

namespace Quest {

// What a new player is taught in his first battle.
class FirstBattleLesson : public BattleLesson, public Hears<CommitDamage>, public Hears<FinishSkill> {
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
    Steps warnOfBoss();
    Steps explainSkill();
    Steps praiseSkill();
    Steps warnOfLastBoss();
    Steps explainLastTap();

    // ---- chips ----
    engine::Point chipOf(int characterId) const;
    void touch(const engine::Point& place) const;
    // A tap there reaches the battle.
    LessonStep tapOn(LessonStep step, const engine::Point& place);
    LessonStep tapOnChip(LessonStep step, int characterId);

    size_t m_next = 0;
    std::pair<int, int> m_lastTurn{-1, -1};  // in which something was said
    // Since the last one has spoken.
    bool m_hasStruck = false;
    bool m_hasSeenSkill = false;
    bool m_isLive = false;  // the battle goes on under it
    engine::Ref<engine::Node> m_spots;
};

}  // namespace Quest
