#pragma once

#include <optional>
#include <vector>

#include "battle/lessons/BattleLesson.h"
#include "ui/tutorial/LessonStep.h"

namespace Quest {

// In each of the first three battles on a trail the lent crew explains one thing, at the beginning
// of the wave with the battle's number.
class TrailBattleLesson : public BattleLesson {
public:
    // 1 to 3; without steps for any other.
    TrailBattleLesson(BattleRun& run, engine::Node& screen, int number)
        : BattleLesson(run, screen), m_number(number) {}

    void tick() override;

private:
    enum Member { Oskarin, Pellam, Dorrit, Keshet, Ysolde, Brennar };
    using Steps = std::vector<LessonStep>;

    Steps explain();
    Steps explainBoundCaptain();
    Steps explainArmour();
    Steps explainWholeCrew();

    LessonWords say(Member who, FaceBalloon::Side side,
                    const rzresource::TutorialPopupResource& words) const;
    Actor* find(Member who) const;
    void charge(std::initializer_list<Member> members) const;
    std::optional<engine::Point> findArmourSign() const;

    const int m_number;
    bool m_hasSpoken = false;
};

}  // namespace Quest
