/*
 * Puts entries on a turning arch and reports which one has come to the front and which was tapped.
 * m_items runs parallel to the entries of the list, so an index from the list finds its island and
 * name. Events of the list end in setInFront, which shows the name and lets the island float, or
 * undoes both. Depth and faintness are set apart from that, whenever the list reorders its
 * entries.
 */
#include "scenes/boardgame/BoardCarousel.h"

#include <cmath>
#include <numbers>

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/mapgame_areaselect.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Sprite;
using namespace rzlayout::mapgame_areaselect;

BoardCarousel* BoardCarousel::create(const std::vector<Entry>& entries, size_t first,
                                     const Answers& answers) {
    return engine::make<BoardCarousel>(entries, first, answers);
}

bool BoardCarousel::init(const std::vector<Entry>& entries, size_t first, const Answers& answers) {
    constexpr float kRadius = 110;
    constexpr size_t kCircle = 3;
    // The radius grows with the number of entries so that they don't crowd: four give 110, eight
    // give about 156. One or two would make the sine practically zero and the radius enormous, so
    // they take the plain value.
    const float radius = entries.size() < kCircle
                             ? kRadius
                             : kRadius / std::sin(2 * std::numbers::pi_v<float> /
                                                  static_cast<float>(entries.size()));
    m_answers = answers;
    const engine::Rect place = LIST.getRect();
    m_list = LTArchListView::create(place.size(), {.radius = std::abs(radius)});
    m_list->setTouchMargin({150, 15});
    m_list->setSwipeRate(0.3f);
    for (const Entry& entry : entries) {
        addEntry(entry);
    }
    m_list->setAnchorPoint({0.5f, 0.5f});
    m_list->setPosition(LIST.getPoint());
    addChild(m_list);
    m_list->setDefaultIndex(first);
    m_list->registerEventHandler(this);
    // Set once more: only now the list tells this which entries lie behind.
    m_list->setDefaultIndex(first);
    // Shows the name and starts the floating of the first entry directly, without waiting for the
    // list to report a change.
    setInFront(first, true);
    for (const auto& sign : {CURSOR, ARROW_L, ARROW_R}) {
        Sprite* const picture = UtilityForLayout::safeCreateForCCSprite(sign.getFilename());
        picture->setPosition(sign.getPoint());
        addChild(picture, 1);
    }
    return true;
}

void BoardCarousel::setTurnable(bool isTurnable) {
    m_list->setTouchEnabled(isTurnable);
    // Borrows the touch handlers: locking acts like a finger laid on the list and stops the
    // floating, unlocking like one lifted. Locking needs at least one entry, since at() throws on
    // an empty vector.
    isTurnable ? archViewTouchEnded(m_list) : archViewTouchBegan(m_list);
}

void BoardCarousel::addEntry(const Entry& entry) {
    Node* const item = Node::create();
    item->setAnchorPoint({0.5f, 0.5f});
    item->addChild(UtilityForLayout::safeCreateForCCSprite(CURSOR_BG.getFilename()), 5);
    // The layout's file name is a pattern, filled in with the number of the island.
    Sprite* const island =
        UtilityForLayout::safeCreateForCCSprite(formatText(LIST.getFilename(), entry.island));
    item->addChild(island, 8);
    if (entry.isLocked) {
        island->setColor({96, 96, 96});
        item->addChild(UtilityForLayout::safeCreateForCCSprite(LIST_CHAIN.getFilename()), 9);
    }
    // Emblem and name hang from the same point below the island, and an empty file name adds
    // nothing. For an entry without a name the stored pointer is therefore null, which setInFront
    // checks.
    const auto addBelow = [item](const std::string& file) -> Node* {
        if (file.empty()) {
            return nullptr;
        }
        Sprite* const picture = UtilityForLayout::safeCreateForCCSprite(file);
        picture->setAnchorPoint({0.5f, 1});
        picture->setPosition({0, -20});
        item->addChild(picture, 12);
        return picture;
    };
    addBelow(entry.emblem);
    Node* const name = addBelow(entry.name);
    if (name) {
        name->setVisible(false);
    }
    // Both pushes belong together: skipping one would shift the indices of m_items against those
    // of the list.
    m_items.push_back({island, name, entry.isLocked});
    m_list->addItem(item);
}

void BoardCarousel::setInFront(size_t index, bool isInFront) {
    if (index >= m_items.size()) {
        return;
    }
    const Item& item = m_items[index];
    if (item.name) {
        item.name->setVisible(isInFront);
    }
    // Stopping and resetting the scale first lets this be called repeatedly for the same entry
    // without floating actions piling up or a scale being left half way. A locked island stays
    // still even in front.
    item.island->stopAllActions();
    item.island->setScale(1);
    if (isInFront && !item.isLocked) {
        UIAnimation::keepFuwa(item.island);
    }
}

// Of many entries only those in front are seen.
void BoardCarousel::reorderdZOrder(LTArchListView*, const std::vector<Node*>& fromBackToFront) {
    constexpr size_t kSeen = 5;
    constexpr size_t kClear = 3;
    constexpr uint8_t kFaint = 96;
    const size_t count = fromBackToFront.size();
    // The last in the vector are the foremost. Of eight, 0 to 2 are hidden, 3 and 4 faint, 5 to 7
    // clear; with fewer than five nothing is touched.
    for (size_t i = 0; count >= kSeen && i < count; ++i) {
        fromBackToFront[i]->setVisible(i + kSeen >= count);
        UtilityForKorvel::setAllOpacity(fromBackToFront[i], i + kClear >= count ? 255 : kFaint);
    }
}

void BoardCarousel::topItemIndexChanged(LTArchListView*, size_t previous, size_t current) {
    // The old entry is put back before the new one is raised, and the caller hears of it only when
    // both are done.
    setInFront(previous, false);
    setInFront(current, true);
    m_answers.turned(current);
}

// Nothing floats under a finger.
void BoardCarousel::archViewTouchBegan(LTArchListView* view) {
    m_items.at(view->getIndex()).island->stopAllActions();
    m_items.at(view->getIndex()).island->setScale(1);
}

void BoardCarousel::archViewTouchCancelled(LTArchListView* view) {
    archViewTouchEnded(view);
}

void BoardCarousel::archViewTouchEnded(LTArchListView* view) {
    setInFront(view->getIndex(), true);
}

void BoardCarousel::archViewTouchSelected(LTArchListView* view) {
    m_answers.tapped(view->getIndex());
}
