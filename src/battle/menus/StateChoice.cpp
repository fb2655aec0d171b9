/*
 * Lets the player pick some of the states that offersOf() finds for the choice. build() stores the
 * offers and shows them in a grid, confirm() asks back when fewer than possible are picked, and
 * take() applies the picks and closes the choice. Picks are positions in m_offers.states, so the
 * offers must stay unchanged between build() and take(). An automatic choice skips grid and
 * questions and goes straight to take().
 */
#include "battle/menus/StateChoice.h"

#include <numeric>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/StateHelp.h"
#include "battle/signs/StatePicture.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {

using namespace rzresource::quest;

std::string StateChoice::title() const {
    switch (m_choice.kind) {
    case ChoiceKind::CancelledStates:
    // The text comes from the first effect, so these two kinds need at least one. The other titles
    // name m_offers.most, which build() has to set first.
    case ChoiceKind::KeptState: return m_choice.effects.front().args.text("description");
    case ChoiceKind::RaisedStates:
        return formatText(QUEST_SELECT_BUFF_EFFECT_INCREASE_SELECT_DESCRIPTION.get(),
                          m_offers.most);
    default: return formatText(QUEST_SELECT_BUFF_EFFECTS_SELECT_DESCRIPTION.get(), m_offers.most);
    }
}

RZPopupWindow* StateChoice::build() {
    constexpr float kWidth = 260;
    constexpr int kColumns = 4;
    constexpr float kSpacing = 10;
    m_offers = offersOf(*m_run.battle, m_choice);
    // With nothing to pick there is no popup, and the null tells the caller so.
    if (m_offers.most == 0) {
        return nullptr;
    }
    std::vector<engine::Node*> pictures;
    for (const Offer& offer : m_offers.states) {
        // The pictures are in the order of the offers, which lets the grid's index serve as an
        // index into m_offers.states.
        pictures.push_back(createStatePicture(offer.state, offer.state.left()));
    }
    m_grid.emplace(pictures, m_offers.most);
    m_grid->explainBy([this](int index) { explain(index); });
    RZPopupWindow* const popup =
        RZPopupWindow::createMessagePopup(RZPopupWindow::DEFAULT_BUTTON_PRIORITY, {kWidth, 0});
    popup->addYesButton([this] { confirm(); });
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addButtonsFromTopLeft({m_grid->items().begin(), m_grid->items().end()}, kSpacing,
                                 kColumns, engine::Node::kNoTag, {});
    popup->addTextAreaTitle(title());
    popup->resizeHeight();
    return popup;
}

void StateChoice::explain(int index) {
    m_help = m_run.elements->add<StateHelp>(m_offers.states[static_cast<size_t>(index)].state,
                                            m_run.battle->field.status, Team::Allies);
}

void StateChoice::tick() {
    ChoicePopup::tick();
    // The help lasts as long as the finger stays on the picture. m_help is a weak pointer, so it
    // is empty once the window is gone by itself.
    if (m_grid && m_grid->hasLetGo() && m_help) {
        m_help->end();
    }
}

void StateChoice::confirm() {
    SoundManager::playTapSE();
    const std::vector<int>& picks = m_grid->picks();
    // A full grid is accepted at once. With 1 of 3 picked the player is asked whether that is
    // enough. With none, the outcome depends on the kind: for CancelledStates and KeptState he is
    // just told and has to pick something.
    if (m_grid->isFull()) {
        accept();
    } else if (!picks.empty()) {
        ask(QUEST_SELECT_ABNORMALSTATE_FEW_ALERT, [this] { accept(); });
    } else if (m_choice.kind == ChoiceKind::CancelledStates ||
               m_choice.kind == ChoiceKind::KeptState) {
        tell(QUEST_SELECT_ABNORMALSTATE_NONE_ALERT);
    } else {
        // Who wants nothing may say so.
        ask(QUEST_SELECT_BUFF_EFFECT_INCREASE_NONE_ALERT, [this] { accept(); });
    }
}

void StateChoice::accept() {
    if (m_choice.kind != ChoiceKind::CancelledStates) {
        take(m_grid->picks());
        return;
    }
    // The popup is hidden but not ended while the effect plays, because the grid with the picks is
    // still needed at its end.
    setVisible(false);
    m_run.elements
        ->add<Effect>("lite_effect_reduce.ssd", UtilityForKorvel::getGameWindowCenter(),
                      ScreenDepth::Choice)
        ->onEnd(whileAlive(this, [this] { take(m_grid->picks()); }));
}

void StateChoice::take(const std::vector<int>& picks) {
    Outcome outcome;
    pickStates(*m_run.battle, m_choice, m_offers, picks, outcome);
    // The choice is finished before the outcome is shown. The picks have been applied by then.
    finish();
    m_run.logic->show(outcome);
    if (m_choice.kind == ChoiceKind::Buffs && !picks.empty()) {
        playBattleSE("se_status_attack_up.ogg");
    }
}

void StateChoice::chooseAutomatically() {
    m_offers = offersOf(*m_run.battle, m_choice);
    std::vector<int> picks(static_cast<size_t>(m_offers.most));
    // If up to 3 may be picked, this takes the offers 0, 1 and 2. With a most of 0 the list is
    // empty, and take() still finishes the choice.
    std::iota(picks.begin(), picks.end(), 0);
    take(picks);
}

}  // namespace Quest
