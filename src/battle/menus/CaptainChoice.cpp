/*
 * Lets a skill's user take over as captain or give the captaincy back, once the player agrees. The
 * base class opens what build() returns when this choice's turn comes; the yes button runs
 * exchange() and then finish(), while no and the back key only finish. Automatic play goes
 * straight to exchange(). A shift works on the user's own leaderShift, the other kind on the first
 * of the choice's effects. exchangeCaptain() stands apart and acts at once, without a popup.
 */
#include "battle/menus/CaptainChoice.h"

#include "battle/actors/Battle.h"
#include "battle/data/EffectTypes.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/passives/SupportSkills.h"
#include "battle/presentations/PlayEffectsStep.h"
#include "battle/presentations/Presentation.h"
#include "battle/rules/CaptainShift.h"
#include "battle/rules/StateEnds.h"
#include "battle/rules/States.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/Readiness.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

bool isShift(const Choice& choice) {
    return choice.kind == ChoiceKind::Shift;
}

// A shift is a release if the user is shifted at this moment, so the answer can differ once
// exchange() has acted. Otherwise the first effect's type decides, which needs effects not to be
// empty.
bool isRelease(const Battle& battle, const Choice& choice) {
    return isShift(choice) ? isShifted(battle, *choice.user)
                           : choice.effects.front().is(EffectType::ChooseCaptainAgain);
}

// Works on a copy: the type becomes ExchangeCaptain and the positions the captain's alone, while
// the other arguments stay as the skill gave them.
void giveCaptaincy(BattleRun& run, Actor& captain, const SkillEffect& effect) {
    SkillEffect exchange = effect;
    exchange.type = static_cast<int>(EffectType::ExchangeCaptain);
    exchange.args.set("positions", positionsOf({&captain}));
    Outcome outcome;
    SkillEngine(*run.battle).apply(captain, exchange, outcome);
    run.logic->show(outcome);
}

}  // namespace

RZPopupWindow* CaptainChoice::build() {
    using namespace rzresource::quest;
    const bool isBack = isRelease(*m_run.battle, m_choice);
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
    if (isShift(m_choice)) {
        const LeaderShift& shift = m_choice.user->leaderShift;
        // The text begins with a line break.
        popup->addLabel(
            formatText(SELECT_LEADERSHIFT_POPUP_REMAINDER.get(), shift.useLimit - shift.uses)
                .substr(1));
    }
    // Release is tested before shift here, but after it for the title: a shift being undone gets
    // the release description under the shift title.
    popup->addLabel(isBack              ? SKILL_SELECT_EXCHANGE_LEADER_RELEASE_POPUP_DESCRIPTION
                    : isShift(m_choice) ? SELECT_LEADERSHIFT_POPUP_DESCRIPTION
                                        : SKILL_SELECT_EXCHANGE_LEADER_POPUP_DESCRIPTION);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTitleWithIcon(isShift(m_choice) ? SELECT_LEADERSHIFT_POPUP_TITLE
                            : isBack          ? SKILL_SELECT_EXCHANGE_LEADER_RELEASE_POPUP_TITLE
                                              : SKILL_SELECT_EXCHANGE_LEADER_POPUP_TITLE,
                            "icon_skillwindow_captain_change.png");
    popup->resizeHeight();
    return popup;
}

bool CaptainChoice::message(const Message& message) {
    if (message.kind == Message::Kind::BackKey && isShown()) {
        SoundManager::playTapSE();
        finish();
        return true;
    }
    // The back key gets here only before the popup is up, and the base class then leaves it to
    // others.
    return ChoicePopup::message(message);
}

void CaptainChoice::exchange() {
    if (isShift(m_choice)) {
        constexpr int kTicksAfterRelease = 30;
        // Found out before shiftCaptain(), since isRelease() looks at the present state. Going
        // back delays the effects by 30 ticks, a first shift by none.
        const int delay = isRelease(*m_run.battle, m_choice) ? kTicksAfterRelease : 0;
        Outcome outcome;
        shiftCaptain(*m_run.battle, *m_choice.user, outcome);
        m_run.logic->show(outcome);
        m_run.elements->add<Presentation>(std::make_unique<PlayEffectsStep>(
            m_run, *m_choice.user, m_choice.user->leaderShift.effects, delay));
        return;
    }
    if (isRelease(*m_run.battle, m_choice)) {
        Outcome outcome;
        endState(*m_run.battle, StateKind::CaptainExchange, outcome);
        m_run.logic->show(outcome);
    } else {
        giveCaptaincy(m_run, *m_choice.user, m_choice.effects.front());
    }
    // Only now his skill has had this effect, for which a supporter may wait.
    m_run.battle->memory.latestSkill.effects.push_back(m_choice.effects.front());
    noteSkillOfSupported(*m_run.battle, *m_choice.user);
    m_run.logic->apply(refreshReadiness);
}

void exchangeCaptain(BattleRun& run, const Choice& choice) {
    const SkillEffect& effect = choice.effects.front();
    const std::vector<int> places = effect.args.integers("positions");
    // If no ally stands at one of the chosen places, nothing happens, not even the sound.
    Actor* const member = run.battle->field.allies.find(
        [&places](const Actor& ally) { return standsAt(places, ally); });
    if (member) {
        playBattleSE("se_quest_genki_max.ogg");
        giveCaptaincy(run, *member, effect);
    }
}

}  // namespace Quest
