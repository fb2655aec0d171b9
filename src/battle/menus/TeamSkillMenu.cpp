#include "battle/menus/TeamSkillMenu.h"

#include "battle/actors/Battle.h"
#include "battle/menus/EffectListMenu.h"
#include "battle/passives/CrewSkills.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/skill/SkillPopups.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
TeamSkillMenu::TeamSkillMenu(BattleRun& run)
    : BattleMenu(run, rzresource::quest::MENU_TEAM_SKILL),
      m_skills(crewSkillsOf(run.battle->quest.allyDeck)) {
    const auto press = [this](engine::MenuItem* board) { explain(board->getTag()); };
    RZPopupWindow* popup = SkillPopups::createTeamSkillListPopup(
        m_skills, press, [this] { goBack(); }, RZPopupWindow::DEFAULT_BUTTON_PRIORITY);
    popup->setPosition(BELOW_TITLE);
    slideIn(popup);
}

void TeamSkillMenu::explain(int type) {
    if (m_explanation || hasAnswered()) {
        return;
    }
    SoundManager::playTapSE();
    m_explanation = SkillPopups::createTeamSkillDetailPopup(
        type, std::max(0, m_skills.getSkillPlus(type)), false, [this] { closeExplanation(); },
        RZPopupWindow::DEFAULT_BUTTON_PRIORITY - 1);
    if (m_explanation) {
        m_explanation->setPosition(UtilityForKorvel::getGameWindowCenter());
        m_node->addChild(m_explanation, 1);
        UIAnimation::showPopup(m_explanation);
    }
}

void TeamSkillMenu::closeExplanation() {
    SoundManager::playTapSE();
    std::exchange(m_explanation, nullptr)->removeFromParent();
}

void TeamSkillMenu::goBack() {
    if (m_explanation) {
        closeExplanation();
    } else {
        openNext<EffectListMenu>();
    }
}

}  // namespace Quest
