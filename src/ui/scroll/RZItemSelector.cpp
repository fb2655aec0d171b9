/*
 * Moves a row of sprites along fixed slots by a single number, m_place, the item index that stands
 * in the selected slot. Drags, taps and flicks change it through setPlace, which lays out the
 * items and then tells the listener. A drag changes it directly, while taps and releases set a
 * target through moveTo that update approaches frame by frame. Items must be added before touches
 * have an effect.
 */
#include "ui/scroll/RZItemSelector.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "sound/SoundManager.h"

using engine::Point;
using engine::Sprite;

namespace {

// Points that a finger covers from one item to the next.
constexpr float kSpacing = 51;
constexpr float kDragDistance = 6;
constexpr size_t kSteps = 7;
constexpr float kFrame = 1.0f / 60;

}  // namespace

RZItemSelector* RZItemSelector::create(const engine::Size& size,
                                       std::vector<ItemSelectorSlot> slots, size_t selectedSlot,
                                       const WeakPointer<RZItemSelectorListener>& listener) {
    return engine::make<RZItemSelector>(size, std::move(slots), selectedSlot, listener);
}

bool RZItemSelector::init(const engine::Size& size, std::vector<ItemSelectorSlot> slots,
                          size_t selectedSlot,
                          const WeakPointer<RZItemSelectorListener>& listener) {
    // This also refuses an empty list of slots, which placeItems relies on when it takes the size
    // less one.
    if (!Layer::init() || selectedSlot >= slots.size()) {
        return false;
    }
    setContentSize(size);
    m_slots = std::move(slots);
    m_selectedSlot = selectedSlot;
    m_listener = listener;
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    scheduleUpdate();
    return true;
}

// ---- items --------------------------------------------------------------------------------------

void RZItemSelector::addItem(Sprite* item) {
    item->setAnchorPoint({0, 0});
    addChild(item);
    m_items.push_back(item);
    placeItems();
}

void RZItemSelector::clearItem() {
    for (Sprite* item : std::exchange(m_items, {})) {
        removeChild(item);
    }
    m_isMoving = m_isTouched = m_isDragged = false;
    m_place = 0;
}

Sprite* RZItemSelector::getItemSprite(int index) const {
    return index >= 0 && index < static_cast<int>(m_items.size()) ? m_items[index] : nullptr;
}

int RZItemSelector::getSelectedItemIndex() const {
    // Halves round up here: a place of 1.5 counts as item 2.
    return static_cast<int>(std::lround(m_place));
}

void RZItemSelector::selectItem(int index) {
    m_isMoving = false;
    setPlace(static_cast<float>(index));
}

bool RZItemSelector::isNodeHasItem(size_t slot) const {
    // Inverts the layout in placeItems. With the selected slot 2 and the place 0, slot 1 gives
    // item -1 and is empty, while slot 2 gives item 0. The half item on either side lets a slot
    // count as filled while its item is nearer to it than to the next slot.
    const float item = m_place + static_cast<float>(slot) - static_cast<float>(m_selectedSlot);
    return item > -0.5f && item < static_cast<float>(m_items.size()) - 0.5f;
}

// ---- places -------------------------------------------------------------------------------------

float RZItemSelector::inRange(float place) const {
    // The inner maximum keeps the bounds in order for an empty row, whose only place is 0.
    return std::clamp(place, 0.0f, std::max(static_cast<float>(m_items.size()) - 1, 0.0f));
}

void RZItemSelector::placeItems() {
    for (size_t i = 0; i < m_items.size(); ++i) {
        // With the selected slot 2 and the place 0.25, item 1 stands at 2.75, three quarters of
        // the way from slot 2 to slot 3. Items that would lie beyond the row gather on the first
        // or last slot, so those slots decide how they look.
        const float place =
            std::clamp(static_cast<float>(m_selectedSlot) + static_cast<float>(i) - m_place, 0.0f,
                       static_cast<float>(m_slots.size() - 1));
        const auto index = static_cast<size_t>(place);
        const ItemSelectorSlot& from = m_slots[index];
        // On the last slot there is no next one, so both ends are the same slot.
        const ItemSelectorSlot& to = m_slots[std::min(index + 1, m_slots.size() - 1)];
        const float share = place - static_cast<float>(index);
        // Slots are in the parent's space but children are placed in this layer's, so its own
        // position is taken off. That is why setPosition has to lay the items out again.
        m_items[i]->setPosition(from.position + (to.position - from.position) * share -
                                getPosition());
        m_items[i]->setScale(std::lerp(from.scale, to.scale, share));
        // Rounded up, so that an alpha just above zero still gives an opacity of at least 1.
        m_items[i]->setOpacity(
            static_cast<uint8_t>(std::ceil(std::lerp(from.alpha, to.alpha, share) * 255)));
    }
}

void RZItemSelector::setPosition(const Point& position) {
    Layer::setPosition(position);
    placeItems();
}

void RZItemSelector::setPlace(float place) {
    m_place = inRange(place);
    placeItems();
    if (m_items.empty() || !m_listener) {
        return;
    }
    const int last = static_cast<int>(m_items.size()) - 1;
    const int from = static_cast<int>(m_place);
    m_listener->targetNodeStatusChanged(this, from, std::min(from + 1, last),
                                        m_place - static_cast<float>(from));
    const int index = getSelectedItemIndex();
    // The index is stored before the call, so each change is told once. The listener is tested
    // again because the call above may have ended its life.
    if (std::exchange(m_reportedIndex, index) != index && m_listener) {
        m_listener->selectItemChanged(this, index);
    }
}

// ---- moving by itself ---------------------------------------------------------------------------

void RZItemSelector::moveTo(float place, float seconds) {
    m_target = inRange(place);
    // Signed distance still to go; update takes a shrinking part of it off the target.
    m_way = m_target - m_place;
    m_duration = seconds;
    m_elapsed = 0;
    m_isMoving = true;
}

// Runs on with what the finger gave it, to where an item stands in the selected slot.
void RZItemSelector::settle() {
    const float flick = std::accumulate(m_steps.begin(), m_steps.end(), 0.0f);
    // A longer flick counts for more. If the finger went 51 to the left with the place at 1, the
    // strength is about 0.45 and the row aims at 1.45. It then rests at 2, after 12 + 5 = 17
    // frames.
    const float strength = std::clamp(std::abs(flick) / (2.2f * kSpacing), 0.25f, 2.0f);
    const float place = inRange(m_place - flick * strength / kSpacing);
    // Rounds on in the direction of the flick, so the row doesn't turn back. Without a flick the
    // nearest item wins, and a half goes down: 1.5 becomes 1.
    const float rested = flick > 0   ? std::floor(place)
                         : flick < 0 ? std::ceil(place)
                                     : std::ceil(place - 0.5f);
    m_steps.clear();
    moveTo(rested, (std::trunc(std::abs(flick) * 0.25f) + 5) * kFrame);
}

void RZItemSelector::update(float dt) {
    if (m_isTouched) {
        // One entry per frame, zero if the finger didn't move. A finger that rests long enough
        // before lifting thus pushes its earlier movement out and leaves no flick.
        m_steps.push_back(std::exchange(m_step, 0.0f));
        if (m_steps.size() > kSteps) {
            m_steps.pop_front();
        }
    }
    if (!m_isMoving) {
        return;
    }
    m_elapsed += dt;
    if (m_elapsed < m_duration) {
        const float rest = 1 - m_elapsed / m_duration;
        // Slows down towards the end: at half the time only a quarter of the way is left.
        setPlace(m_target - rest * rest * m_way);
        return;
    }
    m_isMoving = false;
    // Lands on the exact target rather than on a computed fraction; the tap test in ccTouchEnded
    // compares with zero and needs that.
    setPlace(m_target);
    // The listener may have emptied the row during setPlace.
    if (m_listener && !m_items.empty()) {
        m_listener->selectItemChangeConfirmed(this, getSelectedItemIndex());
    }
}

// ---- touches ------------------------------------------------------------------------------------

bool RZItemSelector::ccTouchBegan(engine::Touch* touch) {
    const engine::Rect rect({}, getContentSize());
    if (m_isTouched || m_items.empty() || !isVisibleInTree() ||
        !rect.contains(convertTouchToNodeSpace(touch))) {
        return false;
    }
    m_isTouched = true;
    m_isDragged = false;
    m_steps.clear();
    m_step = 0;
    return true;
}

void RZItemSelector::ccTouchMoved(engine::Touch* touch) {
    // A single item can't be dragged, but it can still be tapped.
    if (!m_isTouched || m_items.size() < 2) {
        return;
    }
    m_isDragged =
        m_isDragged || touch->getLocation().distance(touch->getStartLocation()) >= kDragDistance;
    if (m_isDragged) {
        // Until the drag distance is reached, a row in motion runs on under the finger.
        m_isMoving = false;
        m_step += touch->getDelta().x;
        // Moving the finger to the right brings earlier items in, hence the minus.
        setPlace(m_place - touch->getDelta().x / kSpacing);
    }
}

void RZItemSelector::ccTouchEnded(engine::Touch* touch) {
    if (!std::exchange(m_isTouched, false)) {
        return;
    }
    if (m_isDragged) {
        // Movement since the last update isn't in the list yet.
        m_steps.push_back(m_step);
        settle();
        return;
    }
    const Point place = convertTouchToNodeSpace(touch);
    for (int i = 0; i < static_cast<int>(m_items.size()); ++i) {
        if (!m_items[i]->getBoundingBox().contains(place)) {
            continue;
        }
        const float way = std::abs(static_cast<float>(i) - m_place);
        // Only an item at rest in the selected slot is reported as tapped; a tap on another sends
        // the row there, two items away in 25 frames.
        if (!m_isMoving && way == 0) {
            SoundManager::playTapSE();
            if (m_listener) {
                m_listener->itemTouched(this, i);
            }
        } else {
            moveTo(static_cast<float>(i), (std::round(way) * 10 + 5) * kFrame);
        }
        return;
    }
}

void RZItemSelector::fit() {
    if (std::exchange(m_isTouched, false) || m_isMoving) {
        // Without steps there is no flick, so settle goes to the nearest item in five frames.
        m_steps.clear();
        settle();
    }
}
