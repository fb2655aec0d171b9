/*
 * Fetches ranking lists from the server, keeps the replies by path and shows one as scrolling rows
 * or as a message in their place. The current list is found through m_tab and m_lists[m_tab], so
 * choose() and toggle() change these first and then call open(). That rebuilds buttons and content
 * and goes to a tab's own page, to a kept reply through show(), or to ask(), whose answer ends in
 * show() or moves on to the next list. The list view calls back for its rows, and m_heard gets the
 * result of a request last.
 */
#include "scenes/ranking/RankingLists.h"

#include <algorithm>

#include "net/http/PagedCall.h"
#include "scenes/ranking/ScreenPieces.h"
#include "sound/SoundManager.h"
#include "text/vinclabattle_ranking.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForList.h"

using namespace ScreenPieces;
using engine::Node;
using engine::Point;
using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;

namespace {

constexpr float kScreenWidth = 320;
// Above the bar with a clock.
constexpr float kClockTop = 80;
constexpr int kSlidingRows = 4;
constexpr int kRefused = 400;

enum ListDepth { DEPTH_CONTENT = 1, DEPTH_BUTTONS = 3 };

// A refused list isn't there; a message takes its place.
std::optional<ASYNC_RESULT> judge(const RZHttpError& error) {
    // A 400 thus reaches m_heard as a success, and RankingScene, which leaves on anything else,
    // stays with the message.
    return error.getStatusCode() == kRefused ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
}

}  // namespace

RankingLists* RankingLists::create(RZNormalScene& screen, Ranking ranking, Heard heard) {
    return engine::makeBy<RankingLists>(&RankingLists::initWith, screen, std::move(ranking),
                                        std::move(heard));
}

bool RankingLists::initWith(RZNormalScene& screen, Ranking ranking, Heard heard) {
    m_ranking = std::move(ranking);
    m_screen = &screen;
    m_heard = std::move(heard);
    // The tab has to be set and m_lists sized before addTabs(), which already looks up the current
    // tab and list.
    m_tab = m_ranking.firstTab;
    m_lists.resize(m_ranking.tabs.size());
    addTabs();
    return true;
}

// ---- tabs ---------------------------------------------------------------------------------------

void RankingLists::addTabs() {
    if (m_tabButtons) {
        m_tabButtons->removeFromParent();
    }
    m_tabButtons = Node::create();
    addChild(m_tabButtons, DEPTH_BUTTONS);
    for (size_t tab = 0; tab < m_ranking.tabs.size(); ++tab) {
        // The names are bound by position, so a member added to or moved in Ranking::Tab has to be
        // followed here.
        const auto& [chosen, other, lists, createPage, isOpen, lock] = m_ranking.tabs[tab];
        // A tab without a picture gets no button but keeps its index, so a ranking with a single
        // tab can do without one.
        if (chosen.file.empty()) {
            continue;
        }
        if (isOpen) {
            addTab(*m_screen, m_tabButtons,
                   {chosen, other, m_ranking.cursor, m_ranking.cursorPlace}, tab == m_tab,
                   [this, tab] { choose(tab); });
        } else {
            addPicture(m_tabButtons, {other, chosen.place});
            if (!lock.empty()) {
                addPicture(m_tabButtons, {lock, chosen.place});
            }
        }
    }
    if (getTab().lists.size() > 1) {
        addButton(*m_screen, m_tabButtons, {getList().toggle, m_ranking.togglePlace},
                  [this] { toggle(); });
    }
}

void RankingLists::choose(size_t tab) {
    if (m_ranking.createForTab) {
        m_screen->replaceScene(m_ranking.createForTab(tab));
        return;
    }
    // Each tab begins with the places around the player. The best are its last list.
    const size_t count = m_ranking.tabs[tab].lists.size();
    // Reads the tab that is being left, so m_tab may change only further down. With two lists,
    // index 1 is the best: 1 + 1 == 2. A tab without lists gives false, as 0 + 1 isn't 0.
    const bool isAtBest = m_lists[m_tab] + 1 == getTab().lists.size();
    // Coming from a tab without lists, with keepsPart off, the next tab stays at the list where it
    // last stood.
    const bool isBehindPage = getTab().lists.empty() && !m_ranking.keepsPart;
    if (!isBehindPage) {
        // The check of count keeps count - 1 from wrapping round, as size_t has no negative
        // values. With keepsPart, going from the last of two lists to a tab with three gives index
        // 2.
        m_lists[tab] = m_ranking.keepsPart && isAtBest && count > 0 ? count - 1 : 0;
    }
    m_tab = tab;
    open();
}

void RankingLists::toggle() {
    // Goes round: with two lists 0 becomes 1 and 1 becomes 0. The tab needs at least one list, or
    // this would divide by zero.
    m_lists[m_tab] = (m_lists[m_tab] + 1) % getTab().lists.size();
    open();
}

// ---- a list -------------------------------------------------------------------------------------

void RankingLists::open() {
    addTabs();
    if (m_content) {
        // The list view is a child of the content and goes with it, so m_view mustn't keep
        // pointing there.
        m_content->removeFromParent();
        m_view = nullptr;
    }
    m_content = Node::create();
    addChild(m_content, DEPTH_CONTENT);
    if (getTab().createPage) {
        m_content->addChild(getTab().createPage(*m_screen));
        return;
    }
    if (m_ranking.isOutdated && m_ranking.isOutdated()) {
        m_replies.clear();
    }
    const auto known = m_replies.find(getList().path);
    // A kept reply is shown at once, without a call to m_heard.
    if (known != m_replies.end() && !known->second->entries.empty()) {
        m_shown = known->second;
        show();
    } else {
        ask();
    }
}

void RankingLists::ask() {
    const auto reply = std::make_shared<Reply>();
    const std::string path = getList().path;
    const char* const entries = m_ranking.entries;
    const auto request = [=, pages = getList().pageCount](RZHttpAgent& agent, AsyncCallback done) {
        const std::map<int, HTTPERROR_HANDLING_TYPE> handling{
            {kRefused, HTTPERROR_HANDLING_CALLBACK}};
        // pageCount names the member with the number of pages; null stands for a list that comes
        // in one reply.
        if (pages) {
            const auto take = [reply](const std::vector<JsonTree>& all) { reply->pages = all; };
            const auto add = [reply](yajl_val entry) { reply->entries.push_back(entry); };
            callPages(agent,
                      {.path = path,
                       .listName = entries,
                       .countName = pages,
                       .errorHandling = HTTPERROR_HANDLING_SELECT,
                       .statusHandling = handling,
                       .judge = judge},
                      {[] {}, add, take}, std::move(done));
            return;
        }
        const auto read = [=](const JsonTree& answer) {
            const auto items = ServerObject(answer).items(entries);
            // The entries are pointers into the parsed tree, so the tree is kept beside them in
            // the same Reply.
            reply->pages = {answer};
            reply->entries.assign(items.begin(), items.end());
        };
        callServer(agent, {.path = path, .statusHandling = handling, .judge = judge}, read,
                   std::move(done));
    };
    const auto answer = [this, reply, path](ASYNC_RESULT result) {
        if (getList().hear && !reply->pages.empty()) {
            getList().hear(ServerObject(reply->pages.front()));
        }
        // Stored whatever the result, since show() reads m_shown. A reply without entries is
        // passed over by open() later.
        m_replies[path] = m_shown = reply;
        const bool isThere = result == ASYNC_RESULT_SUCCESS;
        // toggle() goes through open(), so the next list may be a kept one or lead to another
        // request. A failure isn't skipped.
        if (isThere && reply->entries.empty() && getList().isSkippedEmpty) {
            toggle();
        } else {
            show();
        }
        // Comes last, since the listener may leave the screen, as RankingScene does on a failure.
        m_heard(result);
    };
    // The callback uses this object, which can be gone when the reply comes, hence whileAlive.
    askServer(m_screen, request, std::function<void(ASYNC_RESULT)>(whileAlive(this, answer)));
}

void RankingLists::show() {
    if (!getList().caption.empty()) {
        if (!m_ranking.captionGround.file.empty()) {
            addPicture(m_content, m_ranking.captionGround, 1);
        }
        RZLabelTTF* caption =
            RZLabelTTF::createNormalFont(getList().caption, RZLabelTTF::FONT_PATTERN_12);
        caption->setPosition(m_ranking.captionGround.place);
        m_content->addChild(caption, 1);
    }
    isShownEmpty() ? showMessage() : addList();
}

// Entries alone don't make a list: where ownRank is named and the first page gives 0 or less for
// it, a message is shown instead. A reply without entries is settled first and doesn't reach
// front().
bool RankingLists::isShownEmpty() const {
    const char* const ownRank = getList().ownRank;
    return m_shown->entries.empty() ||
           (ownRank && ServerObject(m_shown->pages.front()).integer(ownRank) <= 0);
}

void RankingLists::showMessage() {
    // Without a page, explain() gets an object around null and has to cope with it.
    const yajl_val reply = m_shown->pages.empty() ? nullptr : yajl_val(m_shown->pages.front());
    const Ranking::Message message =
        m_ranking.explain ? m_ranking.explain(getList(), ServerObject(reply))
                          : Ranking::Message{rzresource::vinclabattle_ranking::MESSAGE_TITLE_ERROR};
    const auto add = [this](const std::string& text, FontCodes::FONT_PATTERN pattern, float above) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(text, pattern);
        label->setPosition(m_ranking.messageGround.place + Point{0, above});
        m_content->addChild(label);
    };
    const bool hasGround = !m_ranking.messageGround.file.empty();
    if (hasGround) {
        addPicture(m_content, m_ranking.messageGround);
    }
    // On a ground both lie within it.
    constexpr float kInGround = 15;
    constexpr float kBelow = 40;
    // On a ground, title and text lie 15 above and 15 below its middle; without one the title
    // stays at the place and the text goes 40 below. A title alone isn't moved.
    add(message.title, FontCodes::FONT_PATTERN_16,
        hasGround && !message.text.empty() ? kInGround : 0);
    if (!message.text.empty()) {
        add(message.text, FontCodes::FONT_PATTERN_12, hasGround ? -kInGround : -kBelow);
    }
}

void RankingLists::addList() {
    const RankingRowLook& look = getList().row;
    // A width of 300 is centered with (320 - 300) / 2 = 10 at the left. With a clock the lower
    // edge is 80, whatever listBottom says.
    const Point corner{(kScreenWidth - m_ranking.listWidth) / 2,
                       m_ranking.getClock ? kClockTop : m_ranking.listBottom};
    const engine::Size area{m_ranking.listWidth, m_ranking.listTop - corner.y};
    const auto count = static_cast<unsigned>(m_shown->entries.size());
    // An area 300 high with rows of 83 and gaps of 2 holds 300 / 85 = 3 whole rows; the 3 more
    // cover those cut off at both edges, with one to spare.
    const auto holders = static_cast<unsigned>(area.height / (look.size.height + look.gap)) + 3;
    m_own = RankingRow::findOwn(look, m_shown->entries);
    m_view = WNVirtualListView::create(area, holders,
                                       {.direction = WNScrollView::VERTICAL,
                                        .rowSpacing = look.gap,
                                        .itemCount = count,
                                        .itemSize = look.size,
                                        .columnCount = 1,
                                        .marginTop = 8,
                                        .marginBottom = 8},
                                       this);
    m_view->setPosition(corner);
    m_content->addChild(m_view);
    // NONE is -1 and would become a huge index as unsigned.
    if (m_own != RankingRow::NONE) {
        m_view->showItem(static_cast<unsigned>(m_own));
    }
    m_slidingRows = kSlidingRows;
    m_view->start();
    // Rows that scrolling asks for later find 0 here and appear without sliding.
    m_slidingRows = 0;
    UtilityForList::addVerticalScrollBar(m_content, m_view);
}

void RankingLists::itemTouchSelected(WNVirtualListView*,
                                     lussetApp::ui::WNVirtualListViewEventArgs*) {
    SoundManager::playTapSE();
}

void RankingLists::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    // Holders are reused while scrolling, so the row of an earlier index has to go first.
    holder->removeAllChildren();
    Node* row = RankingRow::create(getList().row, m_shown->entries[index],
                                   static_cast<int>(index) == m_own);
    holder->addChild(row);
    if (m_slidingRows > 0) {
        // Passes 0, 1, 2 and 3 for the first four rows, and then the count is used up.
        UtilityForList::setNodeActionSlideinForListItem(kSlidingRows - m_slidingRows--, row);
    }
}
