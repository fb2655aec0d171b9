#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

// What the crew's abilities do, to be read.
class SkillTextMenu : public BattleMenu {
public:
    enum class Subject {
        Members,  // what members and their supporters do by themselves
        Captains  // what is in force: captains and super cooperations
    };
    SkillTextMenu(BattleRun& run, Subject subject);

    static bool hasTexts(const Actor& ally);

protected:
    void goBack() override;

private:
    Subject m_subject;
};

}  // namespace Quest
