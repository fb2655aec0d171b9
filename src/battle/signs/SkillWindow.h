#pragma once

#include <string>

#include "battle/signs/HelpWindow.h"
#include "ui/widgets/RZGradientWindow.h"

namespace Quest {

class Actor;
class HelpColumn;

// What a member's skill does and when it can be used, while a finger rests on its chip; below it,
// what else the member can do.
class SkillWindow : public HelpWindow {
public:
    SkillWindow(BattleRun& run, const Actor& member);
    void tick() override;

protected:
    bool mayStay() const override;

private:
    struct Other {
        std::string title;
        std::string icon;
        std::string text;
        // Why it can't be used.
        std::string warning;
        bool stocksSlots = false;
    };
    std::vector<Other> othersOf(const Actor& member) const;
    void openSkill(const Actor& member);
    void openOther(const Actor& member, const Other& other);

    // Of the partner's members nothing is told that depends on the moment.
    bool m_isPartners;
    float m_bottom = 0;
    // Two of them take turns at one place.
    std::vector<engine::Ref<RZGradientWindow>> m_others;
    int m_ticks = 0;
};

}  // namespace Quest
