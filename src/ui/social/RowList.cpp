/*
 * Shows rows in a scrolling list that has them made on demand. create stores the options; show
 * builds a layer with the list, its scroll bar and perhaps a notice, and a later show throws that
 * layer away and builds a new one. The list asks for a row through reuquestedShowItem, which tags
 * it with its index, and each reads the index back from that tag for refresh, rowAt and the touch
 * methods. A row pointer is therefore good only until its row is made anew.
 */
#include "ui/social/RowList.h"

#include "ui/animation/UIAnimation.h"
#include "ui/layout/alliance_list.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;

namespace {

Node* createNotice(const std::string& words) {
    const engine::Rect& place = rzlayout::alliance_list::ERROR_WINDOW.getRect();
    const engine::Size size{RZPopupWindow::DEFAULT_WIDTH, place.height};
    auto* const window = RZPopupWindow::createNormalPopup(size);
    window->setPosition({UtilityForKorvel::getGameWindowCenter().x, place.midY()});
    auto* const text = RZTextArea::createTextAreaAutoResizeHeight(
        words, size.width, {.alignment = FontCodes::FONT_ALIGNMENT_CENTER});
    UtilityForKorvel::addChildAt(window, text, UtilityForKorvel::getNodeCenter(size));
    return window;
}

}  // namespace

RowList* RowList::create(Options options) {
    return engine::make<RowList>(std::move(options));
}

bool RowList::init(Options options) {
    m_options = std::move(options);
    return Layer::init();
}

void RowList::show(size_t count, bool slidesIn, size_t first) {
    if (m_parts) {
        m_parts->removeFromParent();
    }
    m_parts = engine::make<engine::Layer>();
    addChild(m_parts);
    const engine::Rect& area = m_options.area;
    const float pitch = m_options.rowSize.height + m_options.gap;
    // As many rows as fit, cut to a whole number, and 3 more: an area 300 high with rows of 46 and
    // a gap of 4 has a pitch of 50 and gives 6 + 3 = 9.
    m_list = WNVirtualListView::create(area.size(), static_cast<unsigned>(area.height / pitch) + 3,
                                       {.direction = WNScrollView::VERTICAL,
                                        .rowSpacing = m_options.gap,
                                        .itemCount = static_cast<unsigned>(count),
                                        .itemSize = m_options.rowSize,
                                        .columnCount = 1,
                                        .marginTop = m_options.topMargin,
                                        .marginBottom = m_options.bottomMargin},
                                       this);
    m_list->setPosition(area.origin());
    m_list->setTouchPriority(m_options.touchPriority);
    m_parts->addChild(m_list);
    if (first > 0) {
        m_list->showItem(static_cast<unsigned>(first));
    }
    m_list->start();
    UtilityForList::addVerticalScrollBar(m_parts, m_list);
    if (slidesIn) {
        UIAnimation::slidIn(m_list);
    }
    if (count == 0 && !m_options.whenEmpty.empty()) {
        m_parts->addChild(createNotice(m_options.whenEmpty), 1);
    }
}

// Keeps the distance from the top, since a longer list has a larger greatest offset: with a
// maximum of 500 and an offset of 120 it is 380, and when the maximum grows to 900 the new offset
// is 520. Without a list the distance is 0, so the new one starts at its top.
void RowList::extend(size_t count) {
    const auto fromTop = [this] {
        const WNScrollView& view = *m_list->getScrollView();
        return view.getMaxOffset().y - view.getScrollOffsetY();
    };
    const float before = m_list ? fromTop() : 0;
    show(count, false);
    WNScrollView& view = *m_list->getScrollView();
    view.setScrollOffsetY(view.getMaxOffset().y - before);
}

void RowList::refresh() {
    each([this](size_t index, Node& row) {
        Node* const holder = row.getParent();
        reuquestedShowItem(m_list, static_cast<unsigned>(index), holder);
    });
}

void RowList::each(const std::function<void(size_t index, Node& row)>& visit) const {
    if (!m_list) {
        return;
    }
    // The rows are gathered first, as visit may change the tree: refresh has each row removed that
    // it is given. The Ref keeps a removed row alive until the loop is over.
    std::vector<engine::Ref<Node>> rows;
    for (const auto& holder : m_list->getListItemContainer()->getChildren()) {
        for (const auto& row : holder->getChildren()) {
            rows.emplace_back(row);
        }
    }
    for (const auto& row : rows) {
        visit(static_cast<size_t>(row->getTag()), *row);
    }
}

// Null while the row is out of sight.
Node* RowList::rowAt(int index) const {
    Node* found = nullptr;
    each([&found, index](size_t place, Node& row) {
        found = static_cast<int>(place) == index ? &row : found;
    });
    return found;
}

void RowList::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    holder->removeAllChildren();
    holder->addChild(m_options.createRow(index), 0, static_cast<int>(index));
}

void RowList::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    // Nothing is reported without a touch, for a row out of sight or when no handler is set.
    if (Node* row = args->touch ? rowAt(args->itemIndex) : nullptr; row && m_options.tapped) {
        m_options.tapped(static_cast<size_t>(args->itemIndex), *row, args->touch->getLocation());
    }
}

void RowList::itemLongTouched(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    if (Node* row = args->touch ? rowAt(args->itemIndex) : nullptr; row && m_options.held) {
        m_options.held(static_cast<size_t>(args->itemIndex), *row, args->touch->getLocation());
    }
}

// Reports each pull once: the offsets -10, -35, -40, -20, -35 call pulledPastEnd at both -35 and
// nowhere else. The flag is set before the call, so scrolling that the handler causes while the
// list is still pulled doesn't report again. Coming back to -30 or above arms it anew.
void RowList::listViewDidScroll(WNVirtualListView*, WNScrollView* view) {
    constexpr float kPull = 30;
    const bool isPulled = view->getScrollOffsetY() < -kPull;
    if (isPulled && !std::exchange(m_isPulled, isPulled) && m_options.pulledPastEnd) {
        m_options.pulledPastEnd();
    }
    m_isPulled = isPulled;
}
