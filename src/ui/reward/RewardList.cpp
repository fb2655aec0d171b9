/*
 * Stacks nodes upward from height 0 and then wraps them in a scroll view with a bar. Adding raises
 * m_height and hangs the new node from it, so what is added last stands on top. build comes last
 * and once: it moves the stored nodes themselves and gives them a parent.
 */
#include "ui/reward/RewardList.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZAlphaLayer.h"

using engine::Node;

namespace {

constexpr size_t kColumns = 5;
constexpr float kListMargin = 8;
constexpr float kBarRoom = 12;

}  // namespace

void RewardList::addIcons(const std::vector<RewardContent>& rewards) {
    if (rewards.empty()) {
        return;
    }
    // Rounds up: 7 rewards need (7 + 4) / 5 = 2 rows. The margin ends up beneath the block,
    // because the top row hangs from the new height.
    const size_t rows = (rewards.size() + kColumns - 1) / kColumns;
    m_height += static_cast<float>(rows) * m_look.row + kListMargin;
    const float left = (m_width - m_look.column * kColumns) / 2;
    size_t place = 0;
    for (const RewardContent& reward : rewards) {
        // A reward without a picture takes no place, so the next one closes the gap; the rows were
        // counted before and keep their height.
        if (Node* icon = createRewardIcon(reward, m_look.icon, m_look.count)) {
            icon->setAnchorPoint({0, 1});
            icon->setPosition({left + static_cast<float>(place % kColumns) * m_look.column,
                               m_height - static_cast<float>(place / kColumns) * m_look.row});
            m_items.emplace_back(icon);
            ++place;
        }
    }
}

void RewardList::add(Node* node, float gap) {
    // The gap lies under the node, since its top edge is set at the raised height.
    m_height += node->getContentSize().height + gap;
    node->setAnchorPoint({0.5f, 1});
    node->setPosition({m_width / 2, m_height});
    m_items.emplace_back(node);
}

void RewardList::addPicture(const std::string& file) {
    add(UtilityForLayout::safeCreateForCCSprite(file));
}

void RewardList::addText(const std::string& text, const rzlayout::Layout& layout, float gap) {
    RZSlideText* label = RZSlideText::create(text, layout);
    label->startInnerScheduler();
    add(label, gap);
}

Node* RewardList::build(int touchPriority) const {
    const float height = std::max(m_height + kListMargin, m_look.height);
    // The popup fades everything in it to full opacity; this layer stays see-through.
    auto* const content = RZAlphaLayer::create({0, 0, 0, m_look.opacity}, {m_width, height});
    for (const engine::Ref<Node>& item : m_items) {
        // Lifts the stack so that its top lies 4 below the content's upper edge: with m_height 100
        // and a view of 210 the shift is 210 - 100 - 4 = 106, and the top comes to 206.
        item->setPosition(item->getPosition() +
                          engine::Point{0, height - m_height - kListMargin / 2});
        content->addChild(item);
    }
    LTScrollView* view = UtilityForScroll::createScrollView({m_width, m_look.height}, content);
    view->setTouchPriority(touchPriority);
    view->setAnchorPoint({0, 0});
    Node* list = Node::create();
    list->setContentSize({m_width + kBarRoom, m_look.height});
    list->setAnchorPoint({0.5f, 0.5f});
    list->setPosition({0, -kListMargin});
    list->addChild(view);
    UtilityForList::addVerticalScrollBar(list, view, -1, {.rightInset = kBarRoom / 2});
    return list;
}
