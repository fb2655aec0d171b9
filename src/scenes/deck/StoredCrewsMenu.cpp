#include "scenes/deck/StoredCrewsMenu.h"

#include "data/deck/DeckManager.h"
#include "data/deck/StoredCrews.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/StoredCrewsScene.h"
#include "sound/SoundManager.h"
#include "text/deck_edit_log.h"
#include "text/worldmap.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::deck_edit_log;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

void store(CrewEditor& editor, const Deck& crew) {
    editor.popups().showNotice(StoredCrews::getInstance().add(crew) ? text::DECK_MEMO_STR_SAVE_DONE
                                                                    : text::KEEP_FAILED);
}

void askToStore(CrewEditor& editor, const Deck& crew, std::function<void()> refused) {
    const auto no = editor.popups().closing(std::move(refused));
    const auto yes = editor.popups().closing([&editor, crew] { store(editor, crew); });
    editor.popups().show(UtilityForPopup::createNoTitleLabelOnlyConfirmPopup(
                             text::DECK_MEMO_STR_SAVE_CONFIRM, yes, no, kPriority),
                         no);
}

void tellFull(CrewEditor& editor, const std::function<void()>& showList) {
    const auto no = editor.popups().closing();
    const std::string words = std::string(text::DECK_MEMO_STR_LISTOVER_ALERT1) + "\n" +
                              text::DECK_MEMO_STR_LISTOVER_ALERT2.get() + "\n\n" +
                              text::DECK_MEMO_STR_LISTOVER_ALERT3.get();
    editor.popups().show(UtilityForPopup::createNoTitleLabelOnlyConfirmPopup(
                             words, editor.popups().closing(showList), no, kPriority),
                         no);
}

}  // namespace

void StoredCrewsMenu::show(CrewEditor& editor, DeckManager& crews, size_t number) {
    constexpr int kGap = 20;
    SoundManager::playTapSE();
    StoredCrews::getInstance().removeIncomplete();
    const auto showList = [&editor, &crews, number] {
        editor.pushScene(new StoredCrewsScene(editor.getVisit(), crews, number));
    };
    const auto store = [&editor, &crews, number, showList] {
        const auto showAgain = [&editor, &crews, number] { show(editor, crews, number); };
        StoredCrews::getInstance().isFull() ? tellFull(editor, showList)
                                            : askToStore(editor, crews.getDeck(number), showAgain);
    };
    const auto close = editor.popups().closing();
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kPriority, {244, 0});
    popup->addButton(rzresource::worldmap::MAP_GAME_BTN_CLOSE, close);
    popup->addHeight(kGap);
    popup->addButton(text::DECK_EDIT_MEMO_MENU_LOAD_DELETE, editor.popups().closing(showList),
                     RZPopupWindow::kNoTag, RZCommonButton::BUTTON_MEDIUM_LARGE);
    popup->addHeight(kGap);
    popup->addButton(text::DECK_EDIT_MEMO_MENU_SAVE, editor.popups().closing(store),
                     RZPopupWindow::kNoTag, RZCommonButton::BUTTON_MEDIUM_LARGE);
    popup->addHeight(kGap);
    popup->addTitle(text::DECK_EDIT_MEMO_MENU_TITLE);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    editor.popups().show(popup, close);
}
