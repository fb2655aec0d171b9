/*
 * Opens a popup that leads either to storing the shown crew or to the list of stored ones. Storing
 * checks for room first, then asks the player, then tells him how it went. The callbacks hold the
 * editor and the crews by reference, so both must outlive the popups.
 */
#include "scenes/deck/StoredCrewsMenu.h"

#include "data/deck/DeckManager.h"
#include "data/deck/StoredCrews.h"
#include "scenes/deck/CrewEditor.h"
#include "scenes/deck/StoredCrewsScene.h"
#include "sound/SoundManager.h"
#include "text/deck_edit_log.h"
#include "text/worldmap.h"
#include "ui/popup/Popup.h"

namespace text = rzresource::deck_edit_log;

namespace {

void store(CrewEditor& editor, const Deck& crew) {
    editor.popups().showNotice(StoredCrews::getInstance().add(crew) ? text::DECK_MEMO_STR_SAVE_DONE
                                                                    : text::KEEP_FAILED);
}

// The callback takes a copy of the crew, so what is stored is the crew as it was when the question
// appeared.
void askToStore(CrewEditor& editor, const Deck& crew, std::function<void()> refused) {
    editor.popups().show({.rows = {text::DECK_MEMO_STR_SAVE_CONFIRM},
                          .buttons = {Popup::yes([&editor, crew] { store(editor, crew); }),
                                      Popup::no(std::move(refused))}});
}

// Nothing is stored here; yes leads to the list, where the player can make room by removing one.
void tellFull(CrewEditor& editor, const std::function<void()>& showList) {
    editor.popups().show(
        {.rows = {lines({text::DECK_MEMO_STR_LISTOVER_ALERT1, text::DECK_MEMO_STR_LISTOVER_ALERT2}),
                  text::DECK_MEMO_STR_LISTOVER_ALERT3},
         .buttons = {Popup::yes(showList), Popup::no()}});
}

}  // namespace

void StoredCrewsMenu::show(CrewEditor& editor, DeckManager& crews, size_t number) {
    constexpr int kGap = 20;
    SoundManager::playTapSE();
    // This comes before the player can press anything, so that dropped entries no longer count
    // when isFull is asked.
    StoredCrews::getInstance().removeIncomplete();
    const auto showList = [&editor, &crews, number] {
        editor.pushScene(new StoredCrewsScene(editor.getVisit(), crews, number));
    };
    const auto store = [&editor, &crews, number, showList] {
        // Whoever declines comes back to this menu through a fresh call of show, which also plays
        // the sound and clears incomplete crews again.
        const auto showAgain = [&editor, &crews, number] { show(editor, crews, number); };
        // Room is checked and the crew is read at the press, not when the menu opens.
        StoredCrews::getInstance().isFull() ? tellFull(editor, showList)
                                            : askToStore(editor, crews.getDeck(number), showAgain);
    };
    const auto wide = [](const std::string& label, std::function<void()> then) {
        return PopupRow::buttons({{.label = label,
                                   .then = std::move(then),
                                   .size = RZCommonButton::BUTTON_MEDIUM_LARGE}});
    };
    editor.popups().show(
        {.title = text::DECK_EDIT_MEMO_MENU_TITLE,
         .rows = {kGap, wide(text::DECK_EDIT_MEMO_MENU_SAVE, store), kGap,
                  wide(text::DECK_EDIT_MEMO_MENU_LOAD_DELETE, showList), kGap},
         .width = 244,
         .buttons = {{.label = rzresource::worldmap::MAP_GAME_BTN_CLOSE, .isBack = true}}});
}
