/*
 * Lists the stored crews with the newest on top and lets the player rename, remove or restore one,
 * or look closely at its characters. The list reports a touch with an item index; the row there
 * says what was hit, and indexOf turns the item into a place in the store. Changes wait for a
 * popup's answer and then go to StoredCrews, after which one row or the whole list is built again.
 * Restoring instead writes into the deck m_number of m_crews and leaves the scene.
 */
#include "scenes/deck/StoredCrewsScene.h"

#include "data/deck/DeckManager.h"
#include "engine/NineSlice.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextTools.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "text/deck_edit_log.h"
#include "text/reinforce_confirm.h"
#include "ui/character/CharacterVisit.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/characterbox.h"
#include "ui/layout/deck_edit_log.h"
#include "ui/popup/HelpTopics.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupEditBox.h"

using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;
using namespace rzlayout::deck_edit_log;
namespace text = rzresource::deck_edit_log;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

StoredCrews& stored() {
    return StoredCrews::getInstance();
}

// The newest one stands first.
size_t indexOf(int row) {
    // With 5 stored crews, row 0 is crew 4 and row 4 is crew 0. The store must not be empty, as
    // the unsigned subtraction would wrap round. The result holds only until a crew is added or
    // removed.
    return stored().all().size() - 1 - static_cast<size_t>(row);
}

}  // namespace

void StoredCrewsScene::initAppearance() {
    setDimBackground();
    const UtilityForScene::TitleLook look = m_visit.getTitleLook();
    setSceneTitleWithBackButton(text::DECK_MEMO_TITLE_LABEL_LOAD_DELETE, true,
                                {look.band, UtilityForScene::title::MINI, look.backButton});
    setCommonMenu(m_visit.header);
    // The footer can be seen here if the visit has one, but it doesn't react to touches.
    getCommonMenu()->getFooter().setTouchable(false);
    getCommonMenu()->getFooter().setVisible(m_visit.hasFooter);
    setInformationBarText(text::DECK_LOG_SCENE_INFORMATION_BAR);
    addHelp();
    showList();
    startFade(3);
    m_isBackKeyEnabled = true;
}

void StoredCrewsScene::addHelp() {
    constexpr int kHeight = 240;
    const auto show = [this] {
        if (isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        showHelpPictures(*this, {"deckmemo_help_01.png", "deckmemo_help_02.png"}, kHeight);
    };
    getBaseLayer()->addChild(UtilityForLayout::createCCMenuFromRZLayout(
        DECK_LOG_SCENE_HELP_ICON, show, -1, TouchPriority::TITLE));
}

// ---- the list -----------------------------------------------------------------------------------

void StoredCrewsScene::showList() {
    constexpr unsigned kHolders = 4;
    constexpr float kGap = 4;
    // The rows are children of the old list, so their pointers must be forgotten together with it.
    if (m_list) {
        m_list->removeFromParent();
        m_rows.clear();
    }
    m_list = engine::Node::create();
    getBaseLayer()->addChild(m_list);
    const auto count = static_cast<unsigned>(stored().all().size());
    // Without crews no list is made and m_rows stays empty, so no item can be touched.
    if (count == 0) {
        RZTextArea* words = RZTextArea::createTextAreaAutoResizeHeight(
            text::DECK_MEMO_STR_DATA_NO_EXIST, DECK_LOG_SCENE_NONE_LOG_DATA.getRect().width,
            {.alignment = FontCodes::FONT_ALIGNMENT_CENTER});
        words->setAnchorPoint({0.5f, 0.5f});
        words->setPosition(DECK_LOG_SCENE_NONE_LOG_DATA.getCenterPoint());
        auto* frame = engine::NineSlice::create(
            rzlayout::characterbox::MATCH_CHARACTER_NONE_BG.getFilename());
        constexpr float kMargin = 15;
        // The words are laid out first, as the frame takes its size from them: words of 200 by 40
        // get a frame of 230 by 70. The frame is added before them so that it lies behind.
        const engine::Size size = words->getContentSize();
        frame->setContentSize({size.width + 2 * kMargin, size.height + 2 * kMargin});
        frame->setAnchorPoint({0.5f, 0.5f});
        frame->setPosition(words->getPosition());
        m_list->addChild(frame);
        m_list->addChild(words);
        return;
    }
    // The record names the upper left corner.
    const engine::Rect area = DECK_LOG_SCENE_ITEM_LIST_OFFSET.getRect();
    // The number of items is fixed at creation, which is why a removal has to build the whole list
    // again.
    WNVirtualListView* list =
        WNVirtualListView::create({StoredCrewRow::SIZE.width, area.height}, kHolders,
                                  {.direction = WNScrollView::VERTICAL,
                                   .rowSpacing = kGap,
                                   .itemCount = count,
                                   .itemSize = StoredCrewRow::SIZE,
                                   .columnCount = 1},
                                  this);
    // The list is placed by its lower left corner, so its height is taken off: a corner at 400
    // with a height of 300 gives 100.
    list->setPosition(area.origin() - engine::Point{0, area.height});
    list->setTouchPriority(TouchPriority::LIST);
    list->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_list->addChild(list);
    list->start();
    UtilityForList::addVerticalScrollBar(m_list, list);
}

void StoredCrewsScene::reuquestedShowItem(WNVirtualListView*, unsigned index,
                                          engine::Node* holder) {
    // The list has only a few holders and uses them again while scrolling, so the row of an
    // earlier item has to go first.
    holder->removeAllChildren();
    const size_t crew = indexOf(static_cast<int>(index));
    // Crews are counted from one, the oldest first. With 5 stored crews the top row therefore
    // shows number 5.
    StoredCrewRow* row = StoredCrewRow::create(stored().all().at(crew), crew + 1);
    holder->addChild(row);
    m_rows[static_cast<int>(index)] = row;
}

std::optional<StoredCrewRow::Touched> StoredCrewsScene::find(
    const WNVirtualListViewEventArgs& args) const {
    // The item must have been shown before, as at() throws for an index without a row.
    return m_rows.at(args.itemIndex)->find(args.touch->getLocation());
}

void StoredCrewsScene::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    const auto touched = find(*args);
    if (!touched || isBusy()) {
        return;
    }
    // The index is worked out now and passed on, and the popup's callbacks use it later. It stays
    // right as long as the store keeps its size while the popup is open.
    const size_t index = indexOf(args->itemIndex);
    switch (touched->action) {
    case StoredCrewRow::Action::Rename: rename(index); break;
    case StoredCrewRow::Action::Remove: confirmRemoval(index); break;
    case StoredCrewRow::Action::Restore: confirmRestoration(index); break;
    // A short tap on a character does nothing and makes no sound; he is opened by a long touch.
    default: return;
    }
    SoundManager::playTapSE();
}

void StoredCrewsScene::itemLongTouched(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    const auto touched = find(*args);
    // The buttons' areas carry no character, so a long touch on them does nothing.
    if (touched && touched->character && !isBusy()) {
        SoundManager::playTapSE();
        CharacterVisit visit = CharacterVisit::picker();
        visit.header = m_visit.header;
        // Shared by members and supporters; this flag alone tells the two apart for the screen
        // that opens.
        visit.opensSupport = touched->action == StoredCrewRow::Action::LookAtSupporter;
        visit.of(*touched->character).open(*this);
    }
}

// ---- what can be done with one ------------------------------------------------------------------

void StoredCrewsScene::rename(size_t index) {
    RZPopupEditBox* box = RZPopupEditBox::create();
    box->setMaxLength(static_cast<int>(StoredCrews::NAME_LENGTH));
    box->setInputMode(engine::InputMode::SingleLine);
    box->setText(stored().all().at(index).name);
    // The popup calls this long after rename has returned, so the box is held through a Ref and
    // not by its bare pointer. The text is read anew at each call, without line feeds.
    const auto getName = [box = engine::Ref(box)] {
        std::string name = box->getText();
        UtilityForKorvel::removeLineFeed(name);
        return name;
    };
    const auto save = [this, getName, index] {
        // A rename keeps the number of crews, so one row is enough to refresh. The row is indexOf
        // turned round: crew 4 of 5 is row 0. Its parent is the holder, which is fetched before
        // the call empties it; the list argument isn't used there, so null will do.
        if (stored().rename(index, getName())) {
            // The list stays where it is.
            const int row = static_cast<int>(stored().all().size() - 1 - index);
            reuquestedShowItem(nullptr, row, m_rows.at(row)->getParent());
        } else {
            popups().showNotice(text::KEEP_FAILED);
        }
    };
    popups().show({.title = text::DECK_LOG_NAME_EDIT_BOX_TITLE,
                   .rows = {16, PopupRow::red(text::DECK_LOG_NAME_EDIT_BOX_DESCRIPTION), box},
                   .buttons = {{.label = rzresource::common::OK_STR,
                                .then = save,
                                .when = [getName] { return !getName().empty(); }},
                               {.label = "", .isBack = true}}});
    box->updateEditBoxPosition();
}

void StoredCrewsScene::confirmRemoval(size_t index) {
    // The removal changes the number of crews and with it the index behind the rows, so the list
    // is built again before the notice appears. This happens after a failure too, which then just
    // shows the same crews.
    const auto remove = [this, index] {
        const bool isRemoved = stored().remove(index);
        showList();
        popups().showNotice(isRemoved ? text::DECK_MEMO_STR_DELETE_DONE : text::KEEP_FAILED);
    };
    popups().show({.title = rzresource::reinforce_confirm::ALERT,
                   .isWarning = true,
                   .rows = {16, PopupRow::plain(stored().all().at(index).name),
                            text::DECK_MEMO_STR_DELETE_CONFIRM},
                   .buttons = {Popup::yes(remove), Popup::no()}});
}

void StoredCrewsScene::confirmRestoration(size_t index) {
    popups().show({.rows = {text::DECK_MEMO_STR_LOAD_CONFIRM},
                   .buttons = {Popup::yes([this, index] { restore(index); }), Popup::no()}});
}

// As a whole, or not at all. The server learns of it when the player leaves the editor.
void StoredCrewsScene::restore(size_t index) {
    // The deck is built completely before anything is written. If that fails, the player's crew
    // stays as it is and the scene remains open.
    if (const std::optional<Deck> crew = stored().all().at(index).createDeck()) {
        m_crews.setDeck(m_number, *crew);
        // The scene is left only through the notice's callback, so the player gets to read it
        // first.
        popups().showNotice(text::DECK_MEMO_STR_LOAD_DONE, [this] { popScene(); });
    }
}

void StoredCrewsScene::callbackFromPopScene() {
    openSlideinSceneTitle();
}

void StoredCrewsScene::backButtonPressed() {
    // Leaving this way changes no crew of the editor; only restore writes to m_crews.
    if (!isBusy()) {
        SoundManager::playTapSE();
        popScene();
    }
}
