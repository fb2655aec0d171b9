/*
 * Stacks nodes downwards in the order they are added and hands the finished stack to a popup as a
 * scroll view; what is added after addTo isn't in it.
 */
#include "scenes/raid/PopupColumn.h"

#include "ui/scroll/LTScrollView.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

void PopupColumn::add(engine::Node* part, float gap) {
    m_height += part->getContentSize().height + gap;
    // The height is summed before it is stored, so it is the way from the column's top to the
    // part's lower edge, gap above included. Parts 40 and 30 high with gaps of 5 store 45 and 80,
    // and stand at 35 and 0.
    m_parts.emplace_back(part, m_height);
}

void PopupColumn::addTo(RZPopupWindow* popup, float height) const {
    engine::Node* column = engine::Node::create();
    column->setContentSize({m_width, m_height});
    for (const auto& [part, bottom] : m_parts) {
        part->setAnchorPoint({0.5f, 0});
        part->setPosition({m_width / 2, m_height - bottom});
        column->addChild(part);
    }
    addScrolled(popup, column, height);
}

void PopupColumn::addScrolled(RZPopupWindow* popup, engine::Node* content, float height) {
    LTScrollView* view = popup->buildScrollView(content, height);
    popup->addChild(view);
    UtilityForList::addVerticalScrollBar(popup, view);
    popup->addHeight(static_cast<int>(view->getContentSize().height) + 8);
}
