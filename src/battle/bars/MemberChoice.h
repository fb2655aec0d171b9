#pragma once

#include <string>
#include <vector>

#include "battle/actors/Actor.h"
#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"

namespace Quest {

class CountPanel;

// The player taps the chips of those whom a skill is for. A panel says how many he may still take
// and what they get; what is meant for all others comes in the end.
class MemberChoice : public BaseScreenElement {
public:
    MemberChoice(BattleRun& run, engine::Ref<Actor> user);
    ~MemberChoice() override;

    // Another effect of the same skill that waits for the choice.
    void add(const SkillEffect& effect);
    bool mayChoose(const Actor& ally) const;
    void choose(Actor& ally);
    bool isOver() const { return m_isOver; }
    // The player chooses whose bind ends.
    bool endsBinds() const { return m_endsBinds && !m_isOver; }

    void tick() override;

private:
    void buildPanel();
    void addEndButton();
    void finish();
    void apply(const std::vector<SkillEffect>& effects, const std::vector<int>& places);

    engine::Ref<Actor> m_user;
    std::vector<SkillEffect> m_forChosen;
    std::vector<SkillEffect> m_forOthers;
    std::vector<int> m_chosen;
    int m_left = 0;
    // The player may stop before he has chosen as many as he could.
    bool m_mayStop = false;
    bool m_endsBinds = false;
    // Since the panel came; once the choice is over, until this element goes.
    int m_ticks = 0;
    bool m_isOver = false;
    std::string m_description;
    // Null at first.
    WeakPointer<CountPanel> m_panel;
    Waits::Hold m_wait;
};

}  // namespace Quest
