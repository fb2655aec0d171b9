#pragma once

#include <string>
#include <vector>

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/flow/Waits.h"

class RZLabelAtlas;

namespace Quest {

// The player taps the chips of those whom a skill is for. A panel says how many he may still take
// and what they get; what is meant for all others comes in the end.
class MemberChoice : public BaseScreenElement {
public:
    MemberChoice(BattleRun& run, engine::Ref<Actor> user);

    // Another effect of the same skill that waits for the choice.
    void add(const SkillEffect& effect);
    bool mayChoose(const Actor& ally) const;
    void choose(Actor& ally);
    bool isOver() const { return m_isOver; }

    void tick() override;

private:
    void buildPanel();
    void addEndButton(engine::Node& panel);
    void finish();
    void apply(const std::vector<SkillEffect>& effects, const std::vector<int>& places);

    engine::Ref<Actor> m_user;
    std::vector<SkillEffect> m_forChosen;
    std::vector<SkillEffect> m_forOthers;
    std::vector<int> m_chosen;
    int m_left = 0;
    // The player may leave the rest.
    bool m_mayStop = false;
    // Until a tap counts, and until the panel goes.
    int m_ticks = 0;
    bool m_isOver = false;
    std::string m_description;
    // Children; null until the panel is there, or where something is missing.
    RZLabelAtlas* m_count = nullptr;
    Waits::Hold m_wait;
};

}  // namespace Quest
