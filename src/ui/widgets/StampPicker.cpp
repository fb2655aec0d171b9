/*
 * Fills a scrolling grid of four columns with stamp pictures and reports the stamp of a tapped
 * cell. The list knows only indices: it asks this node, its listener, to fill a holder for an
 * index, and hands back an index for a tap. Both ways lead through m_stamps, so the order given at
 * creation is the order on screen.
 */
#include "ui/widgets/StampPicker.h"

#include <utility>

#include "data/social/ChatStamps.h"
#include "engine/Sprite.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

using namespace lussetApp::ui;

namespace {

constexpr engine::Size kCell{60, 52.5f};
constexpr int kColumns = 4;
constexpr int kStampGap = 10;
constexpr int kPriority = TouchPriority::LIST;

}  // namespace

StampPicker* StampPicker::create(const engine::Size& size, std::vector<int> stamps,
                                 std::function<void(int stamp)> picked, float topMargin) {
    return engine::make<StampPicker>(size, std::move(stamps), std::move(picked), topMargin);
}

bool StampPicker::init(const engine::Size& size, std::vector<int> stamps,
                       std::function<void(int stamp)> picked, float topMargin) {
    m_stamps = std::move(stamps);
    m_picked = std::move(picked);
    setContentSize(size);
    // Without stamps no list is made. The node still has its size, and init succeeds.
    if (m_stamps.empty()) {
        return true;
    }
    constexpr unsigned kHolders = 28;
    WNVirtualListViewLayoutParam param;
    param.direction = WNScrollView::VERTICAL;
    param.rowSpacing = param.columnSpacing = kStampGap;
    param.itemCount = static_cast<unsigned>(m_stamps.size());
    param.itemSize = kCell;
    param.columnCount = kColumns;
    param.marginTop = topMargin;
    param.marginBottom = kStampGap;
    WNVirtualListView* list = WNVirtualListView::create(size, kHolders, param, this);
    list->setTouchPriority(kPriority);
    addChild(list);
    list->start();
    return true;
}

void StampPicker::reuquestedShowItem(WNVirtualListView*, unsigned index, engine::Node* holder) {
    constexpr float kScale = 0.5f;
    // A holder may still carry the stamp of another index, so it is emptied first, even if the
    // index is out of range.
    holder->removeAllChildren();
    if (index < m_stamps.size()) {
        engine::Sprite* stamp =
            UtilityForLayout::safeCreateForCCSprite(ChatStamps::fileOf(m_stamps[index]));
        stamp->setScale(kScale);
        stamp->setPosition({kCell.width / 2, kCell.height / 2});
        holder->addChild(stamp);
    }
}

void StampPicker::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    // The index is signed: without the check for negatives, -1 would become a huge size_t in the
    // cast below.
    if (args && args->itemIndex >= 0 && args->itemIndex < static_cast<int>(m_stamps.size())) {
        m_picked(m_stamps[static_cast<size_t>(args->itemIndex)]);
    }
}
