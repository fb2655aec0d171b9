/*
 * Guards a captain's change of form: one function asks the player before a form is given up, the
 * other reports that the power for the next form is lacking. Both decide from the captain's skill
 * and state, and both show something only when the run has a player. A confirmed question changes
 * the battle first and then shows the outcome.
 */
#include "battle/menus/GearAlert.h"

#include "battle/actors/Battle.h"
#include "battle/data/FirstOfType.h"
#include "battle/data/PassiveEffects.h"
#include "battle/effects/SkillAlert.h"
#include "battle/effects/TurnEndStrikes.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/TipPopup.h"
#include "battle/run/BattleRun.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/CaptainPower.h"
#include "text/quest.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/TapAction.h"

namespace Quest {
namespace {

// What he would lose; empty when he can come back at once.
std::string warningFor(const Actor& captain) {
    constexpr int kStrongest = 1;
    constexpr int kStrongestBySkill = 2;
    const CharacterUniqueParameter& own = captain.uniqueParameter;
    const auto has = [&captain](CaptainEffect action) {
        return firstOfType(captain.leaderSkill.effects, action) != nullptr;
    };
    const int form = captain.uniqueAbnormalState.transformLevel;
    // Renko is looked at first and settles the matter, so gearCount plays no part for a captain
    // who has both effects. With a renkoCount of 3 out of 5 he is warned in form 1; with 5 out of
    // 5 he isn't.
    if (has(CaptainEffect::Renko)) {
        return form == kStrongest && own.renkoCount < own.renkoCountMax
                   ? rzresource::quest::RENKO_CHANGE_ALERT_POPUP.get()
                   : "";
    }
    if (!has(CaptainEffect::Gear)) {
        return "";
    }
    // Form 2 warns whatever the count is, form 1 only while gearCount is below its maximum. In
    // other forms there is nothing to lose.
    return form == kStrongestBySkill ? rzresource::quest::BRUMMAN_CHANGE_ALERT_POPUP.get()
           : form == kStrongest && own.gearCount < own.gearCountMax
               ? rzresource::quest::GEAR_CHANGE_ALERT_POPUP.get()
               : "";
}

// leaveGear() has to run first, since it fills the outcome that is shown next.
void leaveForm(BattleRun& run, Actor& captain) {
    Outcome outcome;
    leaveGear(*run.battle, captain, outcome);
    run.logic->show(outcome);
    showPayment(run, captain);
}

// Closes by itself when the player's time for the turn runs out over it.
class GearWarning : public TipPopup {
public:
    using TipPopup::TipPopup;

    void tick() override {
        if (m_run.logic->state() != DirectorState::PlayerTurn) {
            end();
        }
    }
};

}  // namespace

// True means that the question is open and the form not yet left; leaving it is up to the Yes
// button. False also comes back when there is something to lose but no player to ask, or another
// TipPopup is already open.
bool askBeforeLeavingGear(BattleRun& run, Actor& captain) {
    const std::string warning = warningFor(captain);
    if (!run.hasPlayer || warning.empty() || run.elements->find<TipPopup>()) {
        return false;
    }
    // The warning is captured by value, so it outlasts this call. The run and the captain are held
    // by reference and must live at least as long as the popup.
    run.elements->add<GearWarning>([&run, &captain, warning](const TapAction& close) {
        RZPopupWindow* const popup = RZPopupWindow::createMessagePopup();
        popup->addYesNoButton(
            [&run, &captain, close](engine::MenuItem* button) {
                leaveForm(run, captain);
                close(button);
            },
            close);
        popup->addHeight(RZPopupWindow::MARGIN);
        popup->addTextArea(warning, FontCodes::FONT_COLOR_RED, FontCodes::FONT_PATTERN_10);
        popup->addHeight(RZPopupWindow::MARGIN);
        popup->resizeHeight();
        popup->setPosition({160, 270});
        return popup;
    });
    return true;
}

// The result doesn't depend on the alert: without a player the lack is still reported to the
// caller, just not shown.
bool tellMissingPower(BattleRun& run, const Actor& captain) {
    const bool isMissing = captainActionOf(*run.battle, captain) == CaptainEffect::Gear &&
                           !canChangeGear(*run.battle, captain, CaptainEffect::Gear);
    if (isMissing && run.hasPlayer) {
        run.elements->add<SkillAlert>(rzresource::quest::GEAR_THIRD_CHANGE_ALERT.get());
    }
    return isMissing;
}

}  // namespace Quest
