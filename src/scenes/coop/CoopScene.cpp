/*
 * Frames the event's screens and guards the steps between them. A screen asks isEventRunning and
 * areCrewsReady before it goes on; each tells the player what is wrong by a popup and returns
 * false, so the caller need only stop. Failed requests pass through hasLeftAfter, which may lead
 * to the event's top.
 */
#include "scenes/coop/CoopScene.h"

#include "data/coop/CoopEvent.h"
#include "data/deck/DeckChecks.h"
#include "scenes/coop/CoopRules.h"
#include "scenes/coop/CoopTopScene.h"
#include "scenes/deck/CrewEditor.h"
#include "text/common.h"
#include "text/deck_select.h"
#include "text/multi_quest_event_deck.h"
#include "text/multi_quest_event_top.h"
#include "text/zurovez_eraro_rival_select.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/Popup.h"
#include "ui/scene/NewsFirst.h"
#include "ui/scene/ScreenEntries.h"

namespace {

// A fault without a case of its own gets the text about captains, so a new kind of fault needs a
// case here.
const rzresource::StringResource& textOf(DeckFault fault) {
    switch (fault) {
    case DeckFault::BannedCharacter:
        return rzresource::multi_quest_event_deck::CONTAINS_BANNED_CHARACTER_MESSAGE;
    case DeckFault::CostOver: return rzresource::zurovez_eraro_rival_select::POPUP_COST_OVER;
    case DeckFault::SameCharacter: return rzresource::deck_select::SAME_CHARACTER_IN;
    case DeckFault::SupportTarget: return rzresource::deck_select::INVALID_SUPPORT_CHARACTER_LABEL;
    default: return rzresource::multi_quest_event_deck::NEED_CAPTAINS;
    }
}

}  // namespace

void CoopScene::addFrame() {
    setBackground("fight_together_bg.png");
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getHeader().setVisible(false);
    getCommonMenu()->getHeader().setHeaderTouchEnabled(false);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
}

// The function captures nothing, so it can still be called when this screen is gone.
std::function<RZSceneBase*()> CoopScene::getWayBack() const {
    return [] { return new CoopTopScene(); };
}

void CoopScene::goToTop() {
    topScene(new CoopTopScene());
}

bool CoopScene::isEventRunning() {
    if (CoopEvent::getInstance().isRunning()) {
        return true;
    }
    // On the top itself OK has nowhere to lead; a new top would only load everything again.
    const auto leave = [this, isAtTop = dynamic_cast<CoopTopScene*>(this) != nullptr] {
        if (!isAtTop) {
            goToTop();
        }
    };
    popups().show({.title = rzresource::common::ERROR_STR,
                   .rows = {16, rzresource::multi_quest_event_top::EVENT_FINISHED_TEXT},
                   .buttons = {Popup::ok(leave)}});
    return false;
}

// True means that a change of screen is under way, so the caller must not go on building this one.
bool CoopScene::hasLeftAfter(ASYNC_RESULT result) {
    if (result == ASYNC_RESULT_EVENT_ENDED) {
        goToTop();
        return true;
    }
    return readNewsFirst(*this, result, {this, &CoopScene::goToTop});
}

bool CoopScene::areCrewsReady() {
    const auto faulty = findFaultOfMultiQuestDecks();
    if (!faulty) {
        return true;
    }
    // The editor opens at the crew with the fault, not at the crew in use.
    popups().show(
        {.rows = {textOf(faulty->fault), 32},
         .buttons = {{rzresource::deck_select::DECK_EDIT_BUTTON,
                      [this, page = faulty->index] { editCrews(page); }},
                     {.label = rzresource::deck_select::DECK_BACK_BUTTON, .isBack = true}}});
    return false;
}

// The way back is asked of the virtual getWayBack now, so a derived screen's own choice counts.
void CoopScene::editCrews(std::optional<size_t> page) {
    topScene(
        new CrewEditor({.kind = &CoopRules::crewKind(), .page = page, .createBack = getWayBack()}));
}

void CoopScene::openErrands() {
    if (RZSceneBase* errands = ScreenEntries::errands.create(ErrandEntrance::CoopEvent, false)) {
        pushScene(errands);
    }
}
