/*
 * Shows a list of alliances that can be searched by name or user code, sorted in three ways and
 * extended by pulling past its end. Search and order live in m_search; every change to them ends
 * in load(), which asks for a first page, while loadMore() asks for what follows the last line.
 * Both hand their page to take(), which merges it into m_lines and has showList() draw the rows
 * from there. A tapped row opens a menu to join, withdraw or look at the alliance. A failed list
 * request leads to the home screen.
 */
#include "scenes/social/AllianceListScene.h"

#include <algorithm>

#include "data/social/UserAllianceDataManager.h"
#include "engine/Sprite.h"
#include "scenes/social/AllianceDialogues.h"
#include "scenes/social/AllianceRow.h"
#include "scenes/social/AllianceTopScene.h"
#include "sound/SoundManager.h"
#include "text/alliance_list.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/alliance_top.h"
#include "ui/scene/AskServer.h"
#include "ui/social/EntryMenu.h"
#include "ui/social/RowList.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupEditBox.h"

namespace text = rzresource::alliance_list;
using AllianceRequests::Joined;
using AllianceRequests::Order;
using AllianceRequests::Page;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// The upper limit for m_lines. loadMore() stops asking once it is reached, and take() drops new
// lines beyond it.
constexpr size_t kMostLines = 100;
constexpr size_t kCodeLength = 9;
const engine::Rect kAllianceArea{8, 58, 296, 296};
constexpr float kSearchHeight = 374;

struct OrderLook {
    Order order;
    const char* image;
    Order next;
};
// The "next" fields form a ring: Members, Founding, LatestChange and back to Members. A new order
// needs an entry here and a place in the ring.
constexpr OrderLook kOrders[] = {
    {Order::Members, "common_sort_btn_alliance_member.png", Order::Founding},
    {Order::Founding, "common_sort_btn_alliance_formation.png", Order::LatestChange},
    {Order::LatestChange, "common_sort_btn_alliance_update.png", Order::Members},
};

// Dereferences the result without a check, so every Order in use must have an entry in kOrders.
const OrderLook& lookOf(Order order) {
    return *std::ranges::find(kOrders, order, &OrderLook::order);
}

// Below the last line.
engine::Node* createLoadingSign() {
    engine::Node* const sign = engine::Node::create();
    sign->setPosition({kAllianceArea.midX(), kAllianceArea.y + 12});
    UtilityForKorvel::addChildAt(sign, safeCreateForCCSprite("pirates_alliance_icon_loading.png"),
                                 {-44, 0});
    UtilityForKorvel::addChildAt(
        sign, RZLabelTTF::createNormalFont("LOADING...", FontCodes::FONT_PATTERN_12), {0, 0});
    return sign;
}

// The length is compared first, which keeps front() from being called on an empty string.
// "123456789" passes; "012345678" fails for its leading zero and "12345678" for its length.
bool isCode(const std::string& text) {
    return text.size() == kCodeLength && text.front() != '0' &&
           std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

}  // namespace

void AllianceListScene::initAppearance() {
    setBackground(rzlayout::alliance_top::ISLAND_BG.getFilename());
    setSceneTitleWithBackButton(text::ALLIANCE_LIST_SCENE_TITLE, false,
                                UtilityForScene::title::SMALL_GREEN);
    setCommonMenu(m_own ? HEADER_ALLIANCE : HEADER_NORMAL);
    // m_own decides on the header: with it the alliance header is shown and filled, without it the
    // normal one.
    if (m_own) {
        getCommonMenu()->getHeader().setAllianceData(*m_own);
    }
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ADVENTURE);
    getCommonMenu()->setDayChangeChecked(true);
    addSearch();
    addOrderButton();
    startFade();
    // Comes last, since the answer builds the rows in the base layer and the search and order
    // controls should already be there.
    load();
}

// ---- what is looked for -------------------------------------------------------------------------

void AllianceListScene::addSearch() {
    m_searchBox = RZPopupEditBox::create("pirates_alliance_form_search.png");
    m_searchBox->setDelegate(this);
    m_searchBox->setAnchorPoint({0, 0.5f});
    m_searchBox->setPosition({kAllianceArea.x + 2, kSearchHeight});
    getBaseLayer()->addChild(m_searchBox, 1);
    m_searchBox->updateEditBoxPosition();
    // Both buttons get the same place, just right of the search box, and showSearchKind() keeps
    // one of them visible. The box is anchored at its left edge, so its x plus its width is its
    // right edge.
    const auto add = [this](const char* file) {
        auto* button = RZMenuItemSprite::createWithFileName(file);
        const float left = m_searchBox->getPosition().x + m_searchBox->getContentSize().width + 1;
        button->setPosition({left + button->getContentSize().width / 2, kSearchHeight});
        button->enableTapAnimation();
        button->setCallback([this] {
            SoundManager::playTapSE();
            m_searchesByCode = !m_searchesByCode;
            showSearchKind();
        });
        return button;
    };
    m_byName = add("pirates_alliance_btn_alliance_name.png");
    m_byCode = add("pirates_alliance_btn_user_id.png");
    RZMenu* menu = RZMenu::create({m_byName, m_byCode});
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    getBaseLayer()->addChild(menu, 1);
    showSearchKind();
}

// Empties the box, since a name typed before wouldn't fit the rules for a code. This changes only
// the input: m_search and the list stay as they are until the player finishes an entry.
void AllianceListScene::showSearchKind() {
    constexpr int kLongestName = 64;
    m_searchBox->setText("");
    m_searchBox->setPlaceHolder(m_searchesByCode ? text::PLACEHOLDER_USER_ID
                                                 : text::PLACEHOLDER_ALLIANCE_NAME);
    m_searchBox->setMaxLength(m_searchesByCode ? kCodeLength : kLongestName);
    m_searchBox->setInputMode(m_searchesByCode ? engine::InputMode::Phone
                                               : engine::InputMode::SingleLine);
    m_byName->setVisible(!m_searchesByCode);
    m_byCode->setVisible(m_searchesByCode);
}

// An entry that isn't a full code is ignored when searching by code, and the old list stays. That
// includes an empty one. An empty name, however, is accepted and loads the list without a search.
void AllianceListScene::editBoxReturn(engine::EditBox* box) {
    const std::string words = box->getText();
    if (m_searchesByCode && !isCode(words)) {
        return;
    }
    // One of the two is always emptied, so a name and a code are never searched for together. The
    // order is kept.
    m_search.name = m_searchesByCode ? "" : words;
    m_search.userCode = m_searchesByCode ? words : "";
    load();
}

void AllianceListScene::addOrderButton() {
    constexpr float kTop = 34;
    m_orderButton = RZMenuItemSprite::createWithFileName("common_sort_btn_base.png");
    const engine::Size size = m_orderButton->getContentSize();
    const engine::Size window = UtilityForKorvel::getWinSize();
    m_orderButton->setPosition({window.width - size.width / 2, window.height - kTop - size.height});
    m_orderButton->enableTapAnimation();
    m_orderButton->setCallback([this] { changeOrder(); });
    getBaseLayer()->addChild(
        UtilityForLayout::packageCommonButton(m_orderButton, TouchPriority::TITLE), 1);
    showOrder();
}

void AllianceListScene::showOrder() {
    // There is no label yet on the first call. Later the old one must go, or the images would lie
    // on top of each other.
    if (m_orderLabel) {
        m_orderLabel->removeFromParent();
    }
    m_orderLabel = safeCreateForCCSprite(lookOf(m_search.order).image);
    m_orderLabel->setPosition(
        {m_orderButton->getContentSize().width / 2, m_orderButton->getContentSize().height / 2});
    m_orderButton->addChild(m_orderLabel, 1);
}

// Another order clears the search.
void AllianceListScene::changeOrder() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        // Assigning a whole new value resets the name and the code along with the order. The box
        // is emptied to match, but the kind of search stays.
        m_search = {.order = lookOf(m_search.order).next};
        m_searchBox->setText("");
        showOrder();
        load();
    }
}

// ---- the list -----------------------------------------------------------------------------------

void AllianceListScene::load() {
    // The search is copied into the request, so later changes to m_search don't touch it. The null
    // pointer takes the place of a last line: the list starts from the beginning.
    const auto request = [search = m_search](RZHttpAgent& agent, auto done) {
        AllianceRequests::fetchList(search, nullptr, agent, done);
    };
    const auto done = [this](ASYNC_RESULT result, Page page) {
        // Set on success and on failure alike, as soon as the answer is there.
        m_isBackKeyEnabled = true;
        result == ASYNC_RESULT_SUCCESS ? take(std::move(page), false) : goHome();
    };
    askServer(this, request, done, Waiting::Clear);
}

// Called when the list is pulled past its end, which can happen repeatedly; isBusy() keeps a
// second request from starting meanwhile. An empty list has no last line to go on from.
void AllianceListScene::loadMore() {
    if (isBusy() || m_lines.empty() || m_lines.size() >= kMostLines) {
        return;
    }
    // The last line is copied, since a reference into m_lines could become invalid when the vector
    // changes. The pointer passed on refers to the request's own copy.
    const auto request = [search = m_search, last = m_lines.back()](RZHttpAgent& agent, auto done) {
        AllianceRequests::fetchList(search, &last, agent, done);
    };
    engine::Node* const sign = createLoadingSign();
    getBaseLayer()->addChild(sign, 1);
    const auto done = [this, sign](ASYNC_RESULT result, Page page) {
        // Removed before the result is looked at, so the sign goes away on failure too.
        sign->removeFromParent();
        result == ASYNC_RESULT_SUCCESS ? take(std::move(page), true) : goHome();
    };
    askServer(this, request, done, Waiting::Clear);
}

// Replaces the list, or adds to it if isFurther is true. The requested alliance is taken from
// every page, but it is put in front only when the list starts anew.
void AllianceListScene::take(Page page, bool isFurther) {
    if (!isFurther) {
        m_lines.clear();
    }
    // Counted after the clearing and before anything is added, so that the check at the end can
    // tell whether a further page brought new lines.
    const size_t before = m_lines.size();
    m_requested = page.requested;
    if (m_requested && !isFurther) {
        m_lines.push_back(*m_requested);
    }
    for (AllianceLine& line : page.lines) {
        // Alliances already listed are overwritten where they stand, so none appears twice. The
        // requested one therefore keeps its place at the top even if the page contains it too.
        const auto known = std::ranges::find_if(
            m_lines, [&line](const AllianceLine& other) { return other.data.id == line.data.id; });
        if (known != m_lines.end()) {
            *known = std::move(line);
        } else if (m_lines.size() < kMostLines) {
            // With 98 lines, a page of 5 of which 1 is known adds 2 and drops the other 2.
            m_lines.push_back(std::move(line));
        }
    }
    // A new list is shown even when it is empty, so that the message for that case can appear. A
    // further page without new lines leaves the rows alone.
    if (!isFurther || m_lines.size() != before) {
        showList(!isFurther);
    }
}

// The RowList is made once and then reused. Its callbacks read m_lines by index, so m_lines must
// be up to date before show() or extend() gets the new count.
void AllianceListScene::showList(bool slidesIn) {
    if (!m_rows) {
        m_rows = RowList::create({.area = kAllianceArea,
                                  .rowSize = AllianceRow::SIZE,
                                  .gap = 6,
                                  .topMargin = 6,
                                  .bottomMargin = 22,  // for "LOADING..."
                                  .createRow =
                                      [this](size_t i) {
                                          return AllianceRow::create(m_lines[i],
                                                                     isRequested(m_lines[i]));
                                      },
                                  .tapped =
                                      [this](size_t i, engine::Node&, const engine::Point&) {
                                          if (!isBusy()) {
                                              SoundManager::playTapSE();
                                              // A copy, because take() clears and refills m_lines
                                              // and a reference to an element wouldn't survive
                                              // that.
                                              showMenu(AllianceLine(m_lines[i]));
                                          }
                                      },
                                  .pulledPastEnd = [this] { loadMore(); },
                                  .whenEmpty = text::MESSAGE_EMPTY});
        getBaseLayer()->addChild(m_rows);
    }
    slidesIn ? m_rows->show(m_lines.size()) : m_rows->extend(m_lines.size());
}

// False for every line if there is no request.
bool AllianceListScene::isRequested(const AllianceLine& alliance) const {
    return m_requested && m_requested->data.id == alliance.data.id;
}

// ---- an alliance --------------------------------------------------------------------------------

void AllianceListScene::showMenu(const AllianceLine& alliance) {
    // Wraps an action so that the menu is closed first and the action runs through close().
    // Otherwise the next dialogue would open over the menu.
    const auto closing = [this](std::function<void()> then) {
        return [this, then = std::move(then)] { popups().close(then); };
    };
    const bool isMember = UserAllianceDataManager::getInstance().getAllianceId() != 0;
    // Brings the same menu back when the player says no in a dialogue. It holds its own copy of
    // the alliance.
    const auto back = [this, alliance] { showMenu(alliance); };
    std::vector<EntryMenu::Button> buttons;
    // The request is checked before the membership. A line with a request offers the withdrawal,
    // another one offers joining to players without an alliance, and members see just the
    // information button.
    if (isRequested(alliance)) {
        buttons.push_back({text::CANCEL_JOIN_BUTTON, closing([this, alliance, back] {
                               AllianceDialogues::askToWithdraw(
                                   *this, alliance,
                                   [this](ASYNC_RESULT result) {
                                       // Loading again fetches the state of the request anew, so
                                       // the line loses its mark and its place at the top.
                                       result == ASYNC_RESULT_SUCCESS ? load() : goHome();
                                   },
                                   back);
                           })});
    } else if (!isMember) {
        buttons.push_back({text::REQUEST_JOIN_BUTTON, closing([this, alliance, back] {
                               AllianceDialogues::askToJoin(
                                   *this, alliance, m_requested,
                                   [this](Joined joined) {
                                       // Yes means that the player is a member at once, so he goes
                                       // to his alliance's screen. After Asked he stays and the
                                       // list is loaded again, now with the requested alliance on
                                       // top. No leads home.
                                       if (joined == Joined::Yes) {
                                           topScene(new AllianceTopScene);
                                       } else {
                                           joined == Joined::Asked ? load() : goHome();
                                       }
                                   },
                                   back);
                           })});
    }
    buttons.push_back({text::INFO_BUTTON, closing([this, isMember, id = alliance.data.id] {
                           // The way back is handed on to the alliance's screen. Members and
                           // others get there by different scene changes.
                           auto* next = new AllianceTopScene(id, m_wayBack);
                           isMember ? topScene(next) : replaceScene(next);
                       })});
    AllianceRow* head = AllianceRow::create(alliance, isRequested(alliance));
    head->setAnchorPoint({0.5f, 0.5f});
    head->setPosition(UtilityForKorvel::getGameWindowCenter());
    EntryMenu{.head = head, .buttons = std::move(buttons)}.open(*this, text::BACK_BUTTON);
}

void AllianceListScene::backButtonPressed() {
    SoundManager::playTapSE();
    // An empty way back means that there is nowhere special to return to.
    if (!m_wayBack) {
        goHome();
        return;
    }
    // The way back may lead to yet another screen.
    const WayBack wayBack = m_wayBack;
    // The function was copied to a local because this screen, and m_wayBack with it, may be gone
    // after popScene(). Popping comes first, so that it can't remove a screen that wayBack() has
    // just opened.
    popScene();
    wayBack();
}
