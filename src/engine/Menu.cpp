/*
 * Turns the course of a touch into the selection and activation of a child item. ccTouchBegan
 * takes a touch only while the state is Waiting, then switches to Tracking; moves carry the
 * selection from item to item, and the end activates the one still selected. A cancelled touch and
 * onExit go back to Waiting and activate nothing. The selection is let go through unselect(), so
 * the item that was told selected() is also told unselected().
 */
#include "engine/Menu.h"

#include "engine/Director.h"
#include "engine/MenuItem.h"

namespace engine {

Menu* Menu::create() {
    return make<Menu>();
}

Menu* Menu::create(std::initializer_list<MenuItem*> items) {
    return createWithItems(items);
}

Menu* Menu::createWithItems(const std::vector<MenuItem*>& items) {
    return makeBy<Menu>(&Menu::initWithItems, items);
}

Menu::Menu() = default;
Menu::~Menu() = default;

bool Menu::init() {
    return initWithItems({});
}

bool Menu::initWithItems(const std::vector<MenuItem*>& items) {
    if (!Layer::init()) {
        return false;
    }
    const auto [width, height] = Director::instance().getWindowSize();
    setPosition({width / 2, height / 2});
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
    for (MenuItem* item : items) {
        addChild(item);
    }
    return true;
}

void Menu::alignItemsHorizontally(float padding) {
    // Starting at minus one padding leaves gaps only between items. Two items 40 wide with padding
    // 5 give -5 + 45 + 45 = 85, so x starts at -42.5 and the centres land at -22.5 and 22.5.
    float width = -padding;
    for (const Node* item : getChildren()) {
        width += item->getContentSize().width * item->getScaleX() + padding;
    }
    float x = -width / 2;
    for (Node* item : getChildren()) {
        const float itemWidth = item->getContentSize().width * item->getScaleX();
        item->setPosition({x + itemWidth / 2, 0});
        x += itemWidth + padding;
    }
}

// Reaches the children that are there now; an item added later keeps its own colour until the next
// call.
void Menu::setColor(const Color3& color) {
    m_color = color;
    for (Node* child : getChildren()) {
        if (auto* item = dynamic_cast<Tintable*>(child)) {
            item->setColor(color);
        }
    }
}

void Menu::setOpacity(uint8_t opacity) {
    m_opacity = opacity;
    for (Node* child : getChildren()) {
        if (auto* item = dynamic_cast<Tintable*>(child)) {
            item->setOpacity(opacity);
        }
    }
}

void Menu::registerWithTouchDispatcher() {
    TouchDispatcher::instance().addOneByOne(this, getTouchPriority(), true);
}

MenuItem* Menu::getSelectedItem() const {
    return m_selected;
}

MenuItem* Menu::itemForTouch(Touch* touch) const {
    for (Node* child : getChildren()) {
        auto* item = dynamic_cast<MenuItem*>(child);
        // The touch is converted into the item's own space, so the plain rectangle from the origin
        // also fits a scaled or turned item.
        if (item && item->isVisible() && item->isEnabled() &&
            Rect({}, item->getContentSize()).contains(item->convertTouchToNodeSpace(touch))) {
            return item;
        }
    }
    return nullptr;
}

bool Menu::agrees(MenuItem* item, Touch* touch) {
    return !item->checkCallback || item->checkCallback(item, touch->getLocation());
}

bool Menu::ccTouchBegan(Touch* touch) {
    if (m_state != State::Waiting || !m_isEnabled || !isVisibleInTree()) {
        return false;
    }
    MenuItem* item = itemForTouch(touch);
    if (!item || !agrees(item, touch)) {
        return false;
    }
    m_state = State::Tracking;
    m_selected = item;
    item->selected();
    return true;
}

void Menu::ccTouchMoved(Touch* touch) {
    const Ref<MenuItem> item = itemForTouch(touch);
    // Nothing happens while the finger stays on the same item. Off every item, item is null: the
    // old one is unselected and the touch goes on, so sliding back selects again. checkCallback
    // isn't asked here, only at the start and the end.
    if (m_state != State::Tracking || item == m_selected) {
        return;
    }
    unselect();
    m_selected = item;
    if (item) {
        item->selected();
    }
}

void Menu::ccTouchEnded(Touch* touch) {
    if (m_state != State::Tracking) {
        return;
    }
    // The state and the selection are cleared before activate(), so a callback finds the menu
    // already waiting for the next touch.
    m_state = State::Waiting;
    const Ref<MenuItem> item = m_selected;
    // A list may have removed it under the finger.
    const bool activates = item && item->getParent() == this && agrees(item, touch);
    unselect();
    if (activates) {
        item->activate();
    }
}

void Menu::ccTouchCancelled(Touch* touch) {
    m_state = State::Waiting;
    unselect();
}

void Menu::onExit() {
    // A finger may still be down when the menu leaves the stage; back in Waiting, its later moves
    // and its end are ignored.
    m_state = State::Waiting;
    unselect();
    Layer::onExit();
}

void Menu::unselect() {
    // The local reference holds the item until unselected() has returned.
    if (const Ref<MenuItem> item = std::move(m_selected)) {
        item->unselected();
    }
}

}  // namespace engine
