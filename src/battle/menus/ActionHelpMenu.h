#pragma once

#include "battle/menus/BattleMenu.h"

namespace Quest {

struct ActionHelp;

// What the special actions of this quest's captains, or its special skills, do.
class ActionHelpMenu : public BattleMenu {
public:
    enum class Subject { Captains, Skills };
    ActionHelpMenu(BattleRun& run, Subject subject);

protected:
    void goBack() override;
};

// The pages of one explanation. Without any it gives way to the menu at once.
class ActionHelpPages : public BattleMenu {
public:
    ActionHelpPages(BattleRun& run, const ActionHelp& help, ActionHelpMenu::Subject subject);

    // "leaderaction_help_12_03.png", from page 1.
    static std::string pictureOf(int id, int page, ActionHelpMenu::Subject subject);

    void tick() override;

protected:
    void goBack() override;

private:
    ActionHelpMenu::Subject m_subject;
    bool m_isEmpty = false;
};

}  // namespace Quest
