/*
 * Shows the messages in a virtual list, which asks for a line whenever one of its holders needs
 * filling. Each show() throws the old list away and builds a new one, carrying over the scroll
 * position and the measured heights. The list's callbacks know a message by its index alone, so
 * m_messages must stay the very set that the current list was built from.
 */
#include "scenes/social/ChatList.h"

#include "framework/json/ServerObject.h"
#include "scenes/social/ChatLine.h"
#include "ui/util/TouchPriority.h"

using engine::Node;
using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;

ChatList* ChatList::create(const engine::Size& size, SenderTapped tapped) {
    return engine::make<ChatList>(size, std::move(tapped));
}

bool ChatList::init(const engine::Size& size, SenderTapped tapped) {
    m_size = size;
    m_tapped = std::move(tapped);
    return Layer::init();
}

float ChatList::heightOf(const RoomMessage& message) {
    // A height is kept for as long as this layer lives and survives a new list. It relies on a
    // message not changing its content under the same key.
    const auto known = m_heights.find(message.key);
    return known != m_heights.end()
               ? known->second
               : m_heights.emplace(message.key, ChatLine::measure(message)).first->second;
}

void ChatList::show(const LiveRoom::Messages& messages) {
    constexpr unsigned kHolders = 9;
    constexpr float kGap = 6;
    // What was in view stays there, and then the newest line slides in.
    const bool isFirst = !m_list;
    // Offset 0 is where the newest line is, so the distance is taken from the other end, which new
    // lines do not move. At offset 0 of 500 it is 500; a line of 70 and its gap make the maximum
    // 576, and the new offset 76 shows the same lines as before. It has to be read before the old
    // list goes.
    const float fromTop = isFirst ? 0
                                  : m_list->getScrollView()->getMaxOffset().y -
                                        m_list->getScrollView()->getScrollOffsetY();
    if (m_list) {
        m_list->removeFromParent();
        // An empty chat leaves this null, so the next show() counts as a first one and opens
        // without sliding.
        m_list = nullptr;
    }
    m_messages = messages;
    if (messages.empty()) {
        return;
    }
    std::vector<engine::Size> sizes;
    sizes.reserve(messages.size());
    for (const auto& message : messages) {
        // One size for each message, in the order of m_messages. The line is later created with
        // the same stored height.
        sizes.push_back({ChatLine::WIDTH, heightOf(*message)});
    }
    m_list = WNVirtualListView::create(m_size, kHolders,
                                       {.direction = WNScrollView::VERTICAL,
                                        .rowSpacing = kGap,
                                        .itemCount = static_cast<unsigned>(messages.size()),
                                        .itemSize = {ChatLine::WIDTH, 70},
                                        .itemSizes = std::move(sizes),
                                        .columnCount = 1},
                                       this);
    m_list->setTouchPriority(TouchPriority::LIST);
    addChild(m_list);
    WNScrollView& view = *m_list->getScrollView();
    // With fewer lines than before the difference may fall below zero; it then stays at 0.
    view.setScrollOffsetY(isFirst ? 0 : std::max(0.0f, view.getMaxOffset().y - fromTop));
    m_list->start();
    if (!isFirst) {
        view.updateContainerPosition({0, 0}, true);
    }
}

void ChatList::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    const RoomMessage& message = *m_messages[index];
    // Holders are used again for other messages, so the earlier line goes first. The index becomes
    // the tag by which itemTouchSelected() finds the line.
    holder->removeAllChildren();
    holder->addChild(ChatLine::create(message, heightOf(message)), 0, static_cast<int>(index));
}

void ChatList::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    std::string sender;
    for (const auto& holder : m_list->getListItemContainer()->getChildren()) {
        // Only the holder that shows the tapped item has a child with this tag. The cast holds
        // because nothing but a ChatLine is put into a holder.
        const auto* line = static_cast<const ChatLine*>(holder->getChildByTag(args->itemIndex));
        if (line && line->isOnSender(args->touch->getLocation())) {
            sender = ServerObject(m_messages[static_cast<size_t>(args->itemIndex)]->json)
                         .text("user_code");
        }
    }
    // Called after the loop, so that the walk over the holders is done before the handler runs.
    m_tapped(sender);
}

void ChatList::itemOutTouchEnded(WNVirtualListView*, engine::Touch*) {
    m_tapped("");
}
