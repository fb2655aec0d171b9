/*
 * Moves a row of icons beneath a fixed frame and tells a listener which entry lies there and which
 * was chosen. All motion goes through m_position, an index with fractions: 2.5 is halfway between
 * entries 2 and 3. Touches merely set up a drag or an ease; update moves the position on, and
 * place then lays out the icons and plates near it. A choice is remembered and reported from
 * update once the strip rests. Entries whose time is up are dropped at the start of update, before
 * any index is used.
 */
#include "scenes/map/SelectionStrip.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/Sprite.h"
#include "framework/core/UtilityForDateTime.h"
#include "sound/SoundManager.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/area_map.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::area_map;
using engine::Node;
using engine::Point;

namespace {

// Durations of motion are counted in frames of this rate, whatever the real one is: a dt of 1/30
// second counts as 2 frames.
constexpr float kFramesASecond = 60;
constexpr float kFarScale = 0.85f;
constexpr float kSeen = 4;  // entries to each side
// A finger that strays less than this from where it came down still makes a tap.
constexpr float kDragStart = 6;
constexpr size_t kArrowStep = 5;
constexpr int kTouchPriority = -100;
// In the strip's own coordinates; ccTouchBegan subtracts the layer's position before it compares.
const engine::Rect kTouchArea{0, 58, 320, 84};

enum StripDepth {
    DEPTH_BACKGROUND = 0,
    DEPTH_BEHIND = 1,
    DEPTH_FRAME = 11,
    DEPTH_PLATES = 11,
    DEPTH_ICONS = 12,
    DEPTH_EFFECT = 15,
    DEPTH_ARROWS = 16,
};

float slotWidth() {
    return QUESTICON_MOVE_SIZE.getRect().width;
}

Point framePlace() {
    return CURSOR_POS.getPoint();
}

// The one in the frame has more room than the others.
float placeOf(float distance) {
    // The extra room grows over the first entry of distance and then stays. Were a slot 60 wide
    // and the frame 80, more would be 10: the neighbour lies 70 from the middle, the next one 130,
    // and one halfway in lies at 35. So nothing jumps while moving.
    const float more = (CURSOR_MOVE_SIZE.getRect().width - slotWidth()) / 2;
    return framePlace().x + distance * slotWidth() + std::clamp(distance, -1.0f, 1.0f) * more;
}

// Remembers the last value, so that an unchanged opacity costs nothing in a frame. Each node needs
// its own variable for this. The value must lie within 0 to 255, as it is cut down to a byte.
void setOpacityOnce(Node* node, int& last, int opacity) {
    if (last != opacity) {
        last = opacity;
        UtilityForKorvel::setAllOpacity(node, static_cast<uint8_t>(opacity));
        node->setVisible(opacity > 0);
    }
}

}  // namespace

SelectionStrip* SelectionStrip::create(std::vector<Entry> entries, size_t current,
                                       Listener listener, const Base& base) {
    return engine::make<SelectionStrip>(std::move(entries), current, std::move(listener), base);
}

bool SelectionStrip::init(std::vector<Entry> entries, size_t current, Listener listener,
                          const Base& base) {
    if (!Layer::init()) {
        return false;
    }
    m_entries = std::move(entries);
    m_listener = std::move(listener);
    // An index beyond the end becomes the last one: 7 of 3 entries gives 2. Without entries it is
    // 0, where size() - 1 would wrap around.
    m_current = std::min(current, m_entries.empty() ? 0 : m_entries.size() - 1);
    m_position = static_cast<float>(m_current);
    // The whole layer goes down by base.lower. Unless the base is whole, m_lift takes the plates
    // up by the same amount, so that they stay where they were while icons and frame are lower.
    setPosition({0, -base.lower});
    m_lift = {0, base.isWhole ? 0 : base.lower};
    addChild(UtilityForLayout::createSpriteFromRZLayout(base.picture, -m_lift), DEPTH_BACKGROUND);
    addChild(base.behind, DEPTH_BEHIND);
    addChild(base.before, DEPTH_EFFECT);
    m_plates = Node::create();
    addChild(m_plates, DEPTH_PLATES);
    m_icons = Node::create();
    addChild(m_icons, DEPTH_ICONS);
    addFrame();
    addArrows();
    // Needs the nodes for icons and plates made above. The listener hears nothing of this first
    // placing, since m_current already matches the position.
    place();
    UIAnimation::slidIn(m_icons);
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchPriority(kTouchPriority);
    setTouchEnabled(true);
    scheduleUpdate();
    return true;
}

Node* SelectionStrip::createShadow(const std::vector<Entry>& entries, size_t current) {
    constexpr size_t kToEachSide = 3;
    constexpr uint8_t kOpacity = 80;
    Node* shadow = Node::create();
    // Takes off no more than there is, because the index is unsigned: current 1 gives 1 - 1 = 0,
    // current 5 gives 5 - 3 = 2. The end is cut at the number of entries in the same way.
    const size_t first = current - std::min(current, kToEachSide);
    for (size_t i = first; i < std::min(current + kToEachSide + 1, entries.size()); ++i) {
        Node* icon = entries[i].createIcon();
        icon->setPosition(
            {placeOf(static_cast<float>(i) - static_cast<float>(current)), framePlace().y});
        icon->setScale(i == current ? 1 : kFarScale);
        UtilityForKorvel::setAllOpacity(icon, kOpacity);
        shadow->addChild(icon);
    }
    return shadow;
}

void SelectionStrip::addFrame() {
    m_frame = UtilityForLayout::createSpriteFromRZLayout(CURSOR_FRAME);
    m_frame->setVisible(!m_entries.empty());
    addChild(m_frame, DEPTH_FRAME);
    m_effect = RZSSPlayer::create(CURSOR_EFFECT.getFilename(), 1);
    if (m_effect) {
        m_effect->setPosition(framePlace());
        // Lies still until pulse lets it run. It may be missing altogether, which is why pulse
        // checks for it too.
        m_effect->setSuspend(true);
        addChild(m_effect, DEPTH_EFFECT);
    }
}

void SelectionStrip::addArrows() {
    const rzlayout::Layout* layouts[] = {&LEFT_ALLOW_BUTTON, &RIGHT_ALLOW_BUTTON};
    for (size_t i = 0; i < m_arrows.size(); ++i) {
        m_arrows[i].node = UtilityForLayout::createSSPlayerFromRZLayout(*layouts[i]);
        // The arrows start unseen; updateArrows fades them in where there is somewhere to go.
        setOpacityOnce(m_arrows[i].node, m_arrows[i].opacity, 0);
        addChild(m_arrows[i].node, DEPTH_ARROWS);
    }
}

void SelectionStrip::leave() {
    // Refuses new touches, lets the arrows fade and ends the pulse, but update keeps running: a
    // motion under way still comes to its end. comeBack reverses this.
    m_isEnabled = false;
    for (Node* part : {m_icons, m_plates}) {
        UIAnimation::slidOut(part, UIAnimation::kLocationRight);
    }
    UIAnimation::riseDown(m_frame);
}

void SelectionStrip::leaveForGood() {
    // Stopping update as well means that the listener is told nothing more while the strip slides
    // out. The node goes once the slide has had its time.
    setTouchEnabled(false);
    unscheduleUpdate();
    leave();
    after(this, UIAnimation::DEFAULT_DURATION, [this] { removeFromParent(); });
}

void SelectionStrip::comeBack() {
    for (Node* part : {m_icons, m_plates, m_frame}) {
        // A slide still running would carry the parts off again after they were put back, so it
        // has to stop first. The frame has a place of its own, the other two lie at the origin.
        part->stopAllActions();
        part->setPosition(part == m_frame ? framePlace() : Point{});
    }
    UIAnimation::slidIn(m_icons);
    m_isEnabled = true;
}

// ---- motion -------------------------------------------------------------------------------------

float SelectionStrip::lastPosition() const {
    return m_entries.empty() ? 0 : static_cast<float>(m_entries.size() - 1);
}

void SelectionStrip::easeTo(float position, float frames) {
    m_easeFrom = m_position;
    // Targets beyond either end are allowed, as fling produces them; they are cut off here. At
    // least one frame of duration keeps the division in advance from dividing by zero.
    m_easeTo = std::clamp(position, 0.0f, lastPosition());
    m_easeFrames = m_easeLeft = std::max(frames, 1.0f);
}

void SelectionStrip::moveTo(size_t index) {
    const float way = std::abs(static_cast<float>(index) - m_position);
    // Farther ways take longer: 3 entries take 35 frames, and even no way at all takes 5.
    easeTo(static_cast<float>(index), way * 10 + 5);
}

void SelectionStrip::advance(float frames) {
    if (m_isDragged) {
        // The finger's speed in points per frame. The newest samples are kept and the oldest falls
        // out; fling takes their mean. frames must be above zero, which update sees to.
        const float speed = (m_touchX - m_lastX) / frames;
        m_lastX = m_touchX;
        std::shift_left(m_speeds.begin(), m_speeds.end(), 1);
        m_speeds.back() = speed;
        // A finger going left brings higher entries: one slot to the left from position 2 gives 3.
        m_position = std::clamp(m_touchPosition - (m_touchX - m_touchStart.x) / slotWidth(), 0.0f,
                                lastPosition());
    } else if (m_easeLeft > 0) {
        m_easeLeft = std::max(m_easeLeft - frames, 0.0f);
        // Slows down towards the end: with half the frames left, rest is 0.25 and three quarters
        // of the way are done. At 0 the position is exactly the target, a whole number.
        const float rest = std::pow(m_easeLeft / m_easeFrames, 2.0f);
        m_position = m_easeTo + (m_easeFrom - m_easeTo) * rest;
    }
}

// Goes on as fast as the finger was, and comes to rest at an entry.
void SelectionStrip::fling() {
    const float speed = std::accumulate(m_speeds.begin(), m_speeds.end(), 0.0f) / m_speeds.size();
    // The reach grows faster than the speed. With slots 60 wide, a speed of -30 is half an entry a
    // frame: 0.25 * 60 = 15, times 1.8 is 27, and 30 * 27 / 60 carries the strip 13.5 entries on.
    // From position 2 that is 15.5, rounded up to 16, reached in 68 frames.
    const float entries = std::abs(speed) / slotWidth();
    const float reach = std::clamp(entries * entries * slotWidth(), 0.1f, 100.0f) * 1.8f;
    const float end = m_position - speed * reach / slotWidth();
    // Rounds the way the strip is going, so that it does not spring back against the finger. A
    // finger that stood still leaves it at the nearest entry.
    const float rest = speed < 0 ? std::ceil(end) : speed > 0 ? std::floor(end) : std::round(end);
    easeTo(rest, std::abs(speed) * 2.1f + 5);
}

void SelectionStrip::update(float dt) {
    removeEnded();
    if (m_entries.empty()) {
        // Copied before the call, since the listener may remove the strip and its members with it.
        // As long as an empty strip stays, this is called each frame.
        const auto emptied = m_listener.emptied;
        emptied();
        return;
    }
    // Above zero even if no time has passed, because advance divides by it.
    const float frames = std::max(dt * kFramesASecond, 0.001f);
    advance(frames);
    if (m_position != m_placedPosition) {
        place();
    }
    const bool isResting = !m_isDragged && m_easeLeft <= 0;
    // The mark is taken away only at rest, as the exchange is not reached before. So a choice
    // waits until its entry has arrived, and is reported once.
    if (isResting && std::exchange(m_hasChosen, false)) {
        // The call may remove this strip.
        const auto chosen = m_listener.chosen;
        chosen(m_current);
        return;
    }
    pulse(isResting && m_isEnabled ? frames : 0);
    updateArrows(frames);
}

// ---- what is seen -------------------------------------------------------------------------------

void SelectionStrip::removeEnded() {
    const int64_t now = UtilityForDateTime::getCurrentSecond();
    // Runs from the end, so that erasing one does not shift those still to be looked at. An end
    // time of 0 or less means that the entry stays; one equal to now has ended.
    for (size_t i = m_entries.size(); i-- > 0;) {
        if (m_entries[i].endTime <= 0 || now < m_entries[i].endTime) {
            continue;
        }
        // All are made anew in their new places.
        removeItems();
        // The entries behind it move up by one. The items are kept by index, so they had to go
        // before this.
        m_entries.erase(m_entries.begin() + static_cast<std::ptrdiff_t>(i));
        // If one before the frame goes, the position follows, and the same entry stays in the
        // frame: at 2, the loss of entry 0 gives 1. If the one in the frame goes, its successor
        // takes its place, or the new last one.
        m_position = std::clamp(i < m_current ? m_position - 1 : m_position, 0.0f, lastPosition());
        m_easeLeft = 0;
        // A finger still down counts for nothing from here on: moving it starts no drag, and
        // lifting it neither flings nor taps.
        m_isDragged = m_isTouched = m_hasChosen = false;
        m_position = std::round(m_position);
        // No real position is negative, so update is sure to place everything anew.
        m_placedPosition = -1;
        m_current = static_cast<size_t>(m_position);
        m_frame->setVisible(!m_entries.empty());
        // The index is the one from before this removal. Of several that end at once the highest
        // is told first, so each still fits a list shortened in the same order. moved is not
        // called for the shift.
        m_listener.ended(i);
    }
}

void SelectionStrip::place() {
    m_placedPosition = m_position;
    if (m_entries.empty()) {
        return;
    }
    // At position 6.5 this gives entries 3 to 10, as far as there are that many; at 2.5 it starts
    // with 0.
    const auto first = static_cast<size_t>(std::max(std::ceil(m_position - kSeen), 0.0f));
    const auto last = static_cast<size_t>(std::min(m_position + kSeen, lastPosition()));
    // Gathered first, since removeItem erases from the map that is being walked through.
    std::vector<size_t> unseen;
    for (const auto& [index, item] : m_items) {
        if (index < first || index > last) {
            unseen.push_back(index);
        }
    }
    std::ranges::for_each(unseen, [this](size_t index) { removeItem(index); });
    for (size_t i = first; i <= last; ++i) {
        placeItem(i);
    }
    // Changes as soon as an entry is nearest to the frame, so a fling reports each one placed
    // there on the way, not just the last. The pulse begins anew for it.
    const auto current = static_cast<size_t>(std::lround(m_position));
    if (current != m_current) {
        m_current = current;
        m_pulse = 0;
        m_listener.moved(current);
    }
}

void SelectionStrip::placeItem(size_t index) {
    Item& item = m_items[index];
    const float distance = static_cast<float>(index) - m_position;
    // 0 in the frame, 1 from the neighbour outward. Icons are made when they first come near.
    const float away = std::min(std::abs(distance), 1.0f);
    if (!item.icon) {
        item.icon = m_entries[index].createIcon();
        m_icons->addChild(item.icon);
    }
    // Far icons have a scale of 0.85 and an opacity of 255 * 0.85 * 0.85, cut to 184.
    const float scale = 1 - (1 - kFarScale) * away;
    item.icon->setPosition({placeOf(distance), framePlace().y});
    item.icon->setScale(scale);
    setOpacityOnce(item.icon, item.iconOpacity, static_cast<int>(255 * scale * scale));
    if (Node* const sign = item.icon->getChildByTag(TAG_OUTSIDE_FRAME)) {
        // Goes the other way from the icon: full outside the frame, gone inside it.
        UtilityForKorvel::setAllOpacity(sign, static_cast<uint8_t>(255 * away));
    }

    // A plate is made only when its entry comes closer than one place to the frame. After that it
    // stays, unseen, until the whole item is removed.
    if (!item.plate && away < 1) {
        item.plate = m_entries[index].createPlate();
        m_plates->addChild(item.plate);
    }
    if (item.plate) {
        // The titles rise a little while one gives way to the other.
        const float between = std::abs(m_position - std::round(m_position));
        constexpr float kRise = 24;
        constexpr float kHighest = 10;
        // The rise reaches its limit of 10 at about 0.21 of the way and stays there until the
        // other title is as near. At halfway both titles have an opacity of 127.
        item.plate->setPosition(QUESTINFO_CENTER_POS.getPoint() +
                                Point{0, std::min(between * 2 * kRise, kHighest)} + m_lift);
        setOpacityOnce(item.plate, item.plateOpacity, static_cast<int>(255 * (1 - away)));
    }
}

void SelectionStrip::removeItem(size_t index) {
    // The index must be in the map, as the result is used unchecked. The plate is null for an
    // entry that was never close to the frame.
    const auto found = m_items.find(index);
    for (Node* node : {found->second.icon, found->second.plate}) {
        if (node) {
            node->removeFromParent();
        }
    }
    m_items.erase(found);
}

void SelectionStrip::removeItems() {
    while (!m_items.empty()) {
        removeItem(m_items.begin()->first);
    }
    m_placedPosition = -1;
}

void SelectionStrip::renew() {
    // Icons and plates come from the entries again while position and motion stay as they are.
    removeItems();
    place();
}

void SelectionStrip::setPlatesVisible(bool areVisible) {
    m_plates->setVisible(areVisible);
}

// What lies in the frame swells now and then, and the frame flashes. 0 ends that.
void SelectionStrip::pulse(float frames) {
    constexpr float kHalf = 29;
    const auto item = m_items.find(m_current);
    if (item == m_items.end()) {
        return;
    }
    // A swell takes 58 frames: the scale climbs to 1.1 at 29 and sinks back. At 43.5 part is 1.5,
    // which gives 1.05.
    m_pulse = frames > 0 ? m_pulse + frames : 0;
    if (m_pulse > 2 * kHalf) {
        m_pulse = 0;
    }
    const float part = m_pulse / kHalf;
    // During motion the scale belongs to placeItem, so it is left alone here.
    if (frames > 0) {
        item->second.icon->setScale(1 + 0.1f * (part > 1 ? 2 - part : part));
    }
    if (m_effect) {
        // The flash begins at 0.8 of the way up and lasts until the swell is over. Its visibility
        // tells whether it has begun, so that it is not wound back in each frame.
        const bool isFlashing = part > 0.8f;
        if (isFlashing && !m_effect->isVisible()) {
            m_effect->head();
            m_effect->setSuspend(false);
            m_effect->play();
        } else if (!isFlashing && m_effect->isVisible()) {
            m_effect->setSuspend(true);
        }
    }
}

void SelectionStrip::updateArrows(float frames) {
    const bool isThere[] = {m_isEnabled && m_current > 0,
                            m_isEnabled && m_current + 1 < m_entries.size()};
    for (size_t i = 0; i < m_arrows.size(); ++i) {
        Arrow& arrow = m_arrows[i];
        // One frame changes the opacity by 32, so an arrow appears or vanishes in 8 frames.
        const int step = static_cast<int>(std::ceil(frames * 255 / 8));
        setOpacityOnce(arrow.node, arrow.opacity,
                       std::clamp(arrow.opacity + (isThere[i] ? step : -step), 0, 255));
    }
}

// ---- touches ------------------------------------------------------------------------------------

bool SelectionStrip::ccTouchBegan(engine::Touch* touch) {
    // A second finger is refused while the first is down. Coming down does not halt a motion under
    // way; that happens when a drag begins.
    if (!m_isEnabled || m_isTouched || m_entries.empty() || !isVisibleInTree() ||
        !kTouchArea.contains(touch->getLocation() - getPosition())) {
        return false;
    }
    m_isTouched = true;
    m_isDragged = false;
    m_touchStart = touch->getLocation();
    m_touchX = m_lastX = m_touchStart.x;
    return true;
}

void SelectionStrip::ccTouchMoved(engine::Touch* touch) {
    // Just notes where the finger is; the strip follows in the next update.
    m_touchX = touch->getLocation().x;
    if (!m_isDragged && m_isTouched && touch->getLocation().distance(m_touchStart) >= kDragStart) {
        m_isDragged = true;
        // Whoever drags no longer wants what he had chosen.
        m_hasChosen = false;
        m_easeLeft = 0;
        m_speeds.fill(0);
        m_touchPosition = m_position;
        // The drag counts from here, not from where the finger came down, or the strip would jump
        // by the distance that made it a drag.
        m_touchStart.x = m_lastX = m_touchX;
    }
}

void SelectionStrip::ccTouchEnded(engine::Touch* touch) {
    if (!std::exchange(m_isTouched, false)) {
        return;
    }
    if (std::exchange(m_isDragged, false)) {
        fling();
    } else if (m_isEnabled) {
        tap(touch->getLocation() - getPosition());
    }
}

void SelectionStrip::ccTouchCancelled(engine::Touch*) {
    m_isTouched = false;
    if (std::exchange(m_isDragged, false)) {
        // A touch taken away by the system does not fling; the strip settles at the nearest entry.
        easeTo(std::round(m_position), 10);
    }
}

void SelectionStrip::tap(const Point& point) {
    // The second of two quick taps was meant for the strip before, or for what the first one chose.
    if (isArriving() || m_hasChosen) {
        return;
    }
    const engine::Size frame = CURSOR_MOVE_SIZE.getRect().size();
    const Point away = point - framePlace();
    // The frame is asked first, as the icon lying in it would match in the loop below, and that
    // merely moves the strip.
    if (std::abs(away.x) <= frame.width / 2 && std::abs(away.y) <= frame.height / 2) {
        choose(m_current);
        return;
    }
    const rzlayout::Layout* layouts[] = {&LEFT_ALLOW_BUTTON, &RIGHT_ALLOW_BUTTON};
    for (size_t i = 0; i < m_arrows.size(); ++i) {
        if (m_arrows[i].opacity > 0 && layouts[i]->getRect().contains(point)) {
            SoundManager::playTapSE();
            UIAnimation::buttonPushActionWithScale(m_arrows[i].node, 1.3f);
            const size_t last = m_entries.size() - 1;
            // Five entries on, or as far as there are: from 3 the left arrow leads to 0. The
            // smaller value is subtracted so that the unsigned index cannot wrap.
            moveTo(i == 0 ? m_current - std::min(m_current, kArrowStep)
                          : std::min(m_current + kArrowStep, last));
            return;
        }
    }
    for (const auto& [index, item] : m_items) {
        // Only the distance across counts here. The entry tapped comes into the frame but is not
        // chosen; that takes another tap.
        if (std::abs(item.icon->getPositionX() - point.x) <= slotWidth() / 2) {
            moveTo(index);
            return;
        }
    }
}

// Chooses what was tapped, whatever comes into the frame on the way there.
void SelectionStrip::choose(size_t index) {
    SoundManager::playTapSE();
    moveTo(index);
    // Set after the motion has begun; update reports it at the end, at least 5 frames later. A
    // drag or the end of an entry before then drops it.
    m_hasChosen = true;
}
