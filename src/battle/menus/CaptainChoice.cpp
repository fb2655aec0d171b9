#include "battle/menus/CaptainChoice.h"

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/rules/StateEnds.h"
#include "battle/skills/SkillEngine.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

bool isRelease(const Choice& choice) {
    return choice.effects.front().type == static_cast<int>(EffectType::ChooseCaptainAgain);
}

void giveCaptaincy(BattleRun& run, Actor& captain, const SkillEffect& effect) {
    SkillEffect exchange = effect;
    exchange.type = static_cast<int>(EffectType::ExchangeCaptain);
    exchange.args.set("positions", "[" + std::to_string(captain.transform.column) + "," +
                                       std::to_string(captain.transform.row) + "]");
    Outcome outcome;
    SkillEngine(*run.battle).apply(captain, exchange, outcome);
    run.logic->show(outcome);
}

}  // namespace

RZPopupWindow* CaptainChoice::build() {
    using namespace rzresource::quest;
    const bool isBack = isRelease(m_choice);
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup();
    popup->addYesNoButton(
        [this] {
            SoundManager::playTapSE();
            exchange();
            finish();
        },
        [this] {
            SoundManager::playTapSE();
            finish();
        });
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(isBack ? SKILL_SELECT_EXCHANGE_LEADER_RELEASE_POPUP_DESCRIPTION
                           : SKILL_SELECT_EXCHANGE_LEADER_POPUP_DESCRIPTION);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitleWithIcon(isBack ? SKILL_SELECT_EXCHANGE_LEADER_RELEASE_POPUP_TITLE
                                   : SKILL_SELECT_EXCHANGE_LEADER_POPUP_TITLE,
                            "icon_skillwindow_captain_change.png");
    popup->resizeHeight();
    return popup;
}

void CaptainChoice::exchange() {
    if (isRelease(m_choice)) {
        Outcome outcome;
        endState(*m_run.battle, StateKind::CaptainExchange, outcome);
        m_run.logic->show(outcome);
    } else {
        giveCaptaincy(m_run, *m_choice.user, m_choice.effects.front());
    }
}

void exchangeCaptain(BattleRun& run, const Choice& choice) {
    const SkillEffect& effect = choice.effects.front();
    const std::vector<int> places = effect.args.integers("positions");
    Actor* const member = run.battle->field.allies.find([&places](const Actor& ally) {
        for (size_t i = 0; i + 1 < places.size(); i += 2) {
            if (ally.transform.column == places[i] && ally.transform.row == places[i + 1]) {
                return true;
            }
        }
        return false;
    });
    if (member) {
        giveCaptaincy(run, *member, effect);
    }
}

}  // namespace Quest
