/*
 * Shows a popup over the raid's screen with two pages, calls for help and bonds, of which one
 * exists at a time. The frame is built once; open() then throws the old page away and builds the
 * other under m_page, with its tabs and either a list or a notice. The data come from RaidMemory,
 * and press() asks the server first when the bonds are not there yet. Tapping a call closes the
 * popup and hands the call to the screen, while quest details, bond effects and help open through
 * the screen's popups.
 */
#include "scenes/raid/CallsPopup.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/ShownFlags.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "scenes/map/QuestInformationLayer.h"
#include "scenes/raid/CallRow.h"
#include "scenes/raid/RaidMemory.h"
#include "scenes/raid/RaidPopups.h"
#include "scenes/raid/RaidRequests.h"
#include "scenes/raid/RaidScene.h"
#include "sound/SoundManager.h"
#include "text/vinclabattle_rescue_list.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/vinclabattle_rescue_list.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/AskServer.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/social/RowList.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForVinclaBattle.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using namespace rzlayout::vinclabattle_rescue_list;
namespace text = rzresource::vinclabattle_rescue_list;
using engine::Node;
using engine::Point;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

// ---- where the list stands in the window ----

engine::Rect listArea() {
    // The layout gives the list's middle, from which the lower left corner is worked out. The
    // strip for the button is taken off the bottom only: around a middle of 200 with a height of
    // 300 the list reaches from 64 to 350.
    const engine::Size size = LIST_VIEW_SIZE.getRect().size();
    const Point middle = LIST_POSITION_OFFSET.getPoint();
    constexpr float kButton = 14;  // below it
    return {middle.x - size.width / 2, middle.y - size.height / 2 + kButton, size.width,
            size.height - kButton};
}

}  // namespace

void CallsPopup::show(RaidScene& screen, int64_t firstCall) {
    // The same closing function goes to the close button and to the screen's popups, so both ways
    // of closing do the same.
    const auto close = screen.popups().closing();
    auto* const popup = engine::make<CallsPopup>(screen, firstCall, close);
    popup->setPosition(UtilityForKorvel::getGameWindowCenter());
    screen.popups().show(popup, close);
}

bool CallsPopup::init(RaidScene& screen, int64_t firstCall, const std::function<void()>& close) {
    // Both members have to be set before open(), as showCalls() reads them, and the frame has to
    // exist because the page is added to its window.
    m_screen = &screen;
    m_firstCall = firstCall;
    addFrame(close);
    open(false);
    if (!ShownFlags::isShowedVinclaBattleRescueHelpFlag()) {
        // Put off until the scheduler's next turn: show() hands this popup to the screen only
        // after init, and the help has to come up after it.
        scheduleOnce(&CallsPopup::explainFirst, 0);
    }
    return true;
}

void CallsPopup::addFrame(const std::function<void()>& close) {
    constexpr int kHeight = 400;
    constexpr float kHelpScale = 0.75f;
    m_window = RZPopupWindow::createMessagePopup(kPriority, {WINDOW_SIZE.getRect().width, 0});
    m_window->addButton(text::LIST_CLOSE_BUTTON_TEXT, close);
    // The window starts with no height of its own and has grown with the button; this adds what is
    // lacking to 400. If the button made it 90, 310 is added.
    m_window->addHeight(kHeight - m_window->getHeight());
    m_window->resizeHeight();
    m_window->setPosition(LIST_POPUP_WINDOW_OFFSET.getPoint());
    addChild(m_window);
    // Read only after resizeHeight(), since the title and the help button are placed from the
    // final height.
    const engine::Size size = m_window->getContentSize();
    engine::Sprite* label =
        UtilityForLayout::safeCreateForCCSprite(LIST_RESCUE_LABEL.getFilename());
    label->setPosition({size.width / 2, size.height + 3});
    m_window->addChild(label, 4);
    auto* help = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite(HELP_BUTTON.getFilename()));
    help->setScale(kHelpScale);
    help->setPosition({size.width / 2 + 45, size.height + 3});
    help->setCallback([this] {
        SoundManager::playTapSE();
        explain();
    });
    RZMenu* menu = RZMenu::createWithItem(help);
    menu->setPosition({0, 0});
    menu->setTouchPriority(kPriority);
    m_window->addChild(menu, 5);
}

// ---- pages --------------------------------------------------------------------------------------

void CallsPopup::open(bool isBonds) {
    m_isBonds = isBonds;
    // Ground, text, tabs, list and notice are all children of the page, so this one removal clears
    // them together.
    if (m_page) {
        m_page->removeFromParent();
    }
    m_page = Node::create();
    m_window->addChild(m_page, 3);
    const engine::Rect area = listArea();
    Node* ground = engine::ColorLayer::create({0, 0, 0, 255}, area.size());
    ground->setPosition(area.origin());
    m_page->addChild(ground, -1);
    RZSlideText* line = RZSlideText::create(
        isBonds ? text::RANK_LIST_HELP_TEXT : text::LIST_LINE_HELP_TEXT, LINE_HELP_SIZE);
    line->startInnerScheduler();
    m_page->addChild(line);
    addTabs();
    isBonds ? showBonds() : showCalls();
}

void CallsPopup::addTabs() {
    constexpr float kGap = 20;
    RZMenu* menu = RZMenu::create();
    const auto add = [&](const rzlayout::Layout& on, const rzlayout::Layout& off, bool isBonds) {
        // The tab of the open page gets the "on" picture and no callback, so tapping it does not
        // build the page again.
        const bool isOpen = isBonds == m_isBonds;
        auto* tab = RZMenuItemSprite::create(
            UtilityForLayout::safeCreateForCCSprite((isOpen ? on : off).getFilename()));
        const float width = tab->getContentSize().width;
        // Half a width and half the gap to each side of the menu's middle: tabs 100 wide stand at
        // -60 and 60, which leaves 20 between them.
        tab->setPosition({isBonds ? (width + kGap) / 2 : -(width + kGap) / 2, 0});
        if (!isOpen) {
            tab->enableTapAnimation();
            tab->setCallback([this, isBonds] { press(isBonds); });
        }
        menu->addChild(tab);
        engine::Sprite* ornament =
            UtilityForLayout::safeCreateForCCSprite(LIST_TAB_DECO.getFilename());
        // The ornament belongs to the page and not to the menu, so the menu's place has to be
        // added to the tab's.
        ornament->setPosition(LIST_TAB_ICON.getPoint() + tab->getPosition() +
                              Point{0, ornament->getContentSize().height - 6});
        m_page->addChild(ornament, 3);
    };
    add(LIST_TAB_RESCUE_ON, LIST_TAB_RESCUE_OFF, false);
    add(LIST_TAB_RANK_ON, LIST_TAB_RANK_OFF, true);
    menu->setPosition(LIST_TAB_ICON.getPoint());
    menu->setTouchPriority(kPriority);
    m_page->addChild(menu, 2);
}

void CallsPopup::press(bool isBonds) {
    SoundManager::playTapSE();
    // Calls are shown at once from memory; only bonds that are still needed cost a request.
    if (!isBonds || !RaidMemory::getInstance().needsBonds()) {
        open(isBonds);
        return;
    }
    askServer(this, RaidRequests::fetchBonds, [this](ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            open(true);
        } else if (result == ASYNC_RESULT_IMPORTANT_NEWS) {
            // The page is left as it was; the bonds open only after a success.
            m_screen->readNews([] {});
        } else {
            m_screen->goHome();
        }
    });
}

void CallsPopup::showCalls() {
    // The moment from which the player may help again. Before it the calls are not even read, and
    // the notice says so with a countdown. After it an empty list means that nobody calls, and the
    // moment, being past, brings no countdown.
    const int64_t until = m_screen->getState().helpsFrom;
    const bool mayHelp = until <= Clock::wallSeconds();
    m_calls = mayHelp ? RaidMemory::getInstance().getCalls() : std::vector<RaidCall>();
    if (m_calls.empty()) {
        showEmpty(mayHelp ? text::LIST_EMPTY_TEXT : text::LIST_BLOCK_TEXT, until);
        return;
    }
    const auto showQuest = [this](const RaidCall& call) {
        const QuestInfo quest = QuestDataManager::getQuestInfo(MstAreaModel::VINCLA_BATTLE_AREA_ID,
                                                               call.rescue.questId);
        // The call can run out while its row is in view, so it is asked at the tap. A quest id of
        // 0 means that no quest was found.
        if (!call.isOver() && quest.questId != 0) {
            SoundManager::playTapSE();
            m_screen->popups().add(
                QuestInformationLayer::create(*m_screen, quest, {}, TouchPriority::POPUP));
        }
    };
    RowList* list = RowList::create({
        .area = rowArea(listArea()),
        .rowSize = LIST_ITEM_SIZE.getRect().size(),
        .topMargin = 7,
        .createRow =
            [this, showQuest](size_t index) {
                return createCallRow(m_calls[index],
                                     [showQuest, call = m_calls[index]] { showQuest(call); });
            },
        .tapped =
            [this](size_t index, Node&, const Point&) {
                if (const RaidCall call = m_calls[index]; !call.isOver()) {
                    SoundManager::playTapSE();
                    // The screen and the call are captured by themselves because this popup, and
                    // m_calls with it, may be gone when the function runs.
                    m_screen->popups().close([screen = m_screen, call] { screen->help(call); });
                }
            },
        .touchPriority = kPriority,
    });
    m_page->addChild(list);
    // Whom the player was about to help is in view again.
    const auto first = std::ranges::find(
        m_calls, m_firstCall, [](const RaidCall& call) { return call.rescue.requestId; });
    // Starts at the index of the wanted call, 2 for the third one, or at the top when it is no
    // longer in the list.
    list->show(m_calls.size(), true,
               first == m_calls.end() ? 0 : static_cast<size_t>(first - m_calls.begin()));
}

void CallsPopup::showBonds() {
    m_bonds = RaidMemory::getInstance().getBonds();
    // The notice gets 0 as its time, which is always past, so no countdown appears.
    if (m_bonds.empty()) {
        showEmpty(text::RANK_LIST_EMPTY_TEXT, 0);
        return;
    }
    RowList* list = createBondList(m_bonds, listArea(), [this](const RaidBond& bond) {
        m_screen->popups().show(RaidPopups::createBondEffects(bond));
    });
    m_page->addChild(list);
    list->show(m_bonds.size(), false);
}

// With the time until the player may help again.
void CallsPopup::showEmpty(const std::string& line, int64_t until) {
    const Point middle = listArea().center();
    engine::Sprite* ground =
        UtilityForLayout::safeCreateForCCSprite(LIST_RESCUE_BURRIN_BG.getFilename());
    ground->setPosition(middle);
    m_page->addChild(ground);
    engine::Sprite* figure =
        UtilityForLayout::safeCreateForCCSprite(LIST_RESCUE_BURRIN_ICON.getFilename());
    figure->setPosition(middle + LIST_RESCUE_BURRIN_ICON.getPoint());
    m_page->addChild(figure, 1);
    RZTextArea* words = RZTextArea::createTextAreaAutoResizeHeight(
        line, listArea().width,
        {.pattern = FontCodes::FONT_PATTERN_12, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
    words->setPosition(middle + LIST_RESCUE_BLOCK_TEXT.getPoint());
    m_page->addChild(words, 2);
    // Both pages use this notice, but only a time still to come adds the clock. The label starts
    // with the current text and LiveText renews it with the same function.
    if (until > Clock::wallSeconds()) {
        const auto ask = [until] {
            return UtilityForVinclaBattle::makeRemainingRescueTimeStr(until);
        };
        auto* time = RZLabelAtlas::create(ask(), RZLabelAtlas::FONT_TYPE_GACHA_TIME_NOMAL_B);
        time->setPosition(middle + LIST_RESCUE_BLOCK_COUNT.getPoint());
        m_page->addChild(time, 2);
        LiveText::keep(time, ask);
    }
}

// ---- its help -----------------------------------------------------------------------------------

void CallsPopup::explainFirst(float) {
    explain();
}

void CallsPopup::explain() {
    // Has to be read before the next line sets the flag, or the help would never count as the
    // first.
    const bool isFirst = !ShownFlags::isShowedVinclaBattleRescueHelpFlag();
    ShownFlags::updateShowedVinclaBattleRescueHelpFlag();
    m_screen->popups().showHelp(
        {"vinclabattle_help_05.png", "vinclabattle_help_06.png", "vinclabattle_help_09.png",
         "vinclabattle_help_10.png", "vinclabattle_help_11.png"},
        isFirst);
}
