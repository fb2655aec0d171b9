#include "ui/widgets/RZMenu.h"

#include "engine/MenuItem.h"
#include "engine/Touch.h"
#include "framework/ui/scroll/WNScrollView.h"
#include "ui/animation/UIAnimation.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZTapController.h"

namespace {

template <class T>
T* createMenu(const std::vector<engine::MenuItem*>& items) {
    return engine::makeBy<T>(&T::initWithItems, items);
}

// What a list cuts off lies invisibly over or under its neighbours, and a popup that has just come
// would get the second tap on the button that has opened it. One that is closing has had its
// answer.
bool isOutOfReach(const engine::Node* node, engine::Touch* touch) {
    for (; node; node = node->getParent()) {
        const auto* popup = dynamic_cast<const RZPopupWindow*>(node);
        if ((popup && popup->isArriving()) || UIAnimation::isClosing(node)) {
            return true;
        }
        const auto* view = dynamic_cast<const lussetApp::ui::WNScrollView*>(node);
        if (view && view->isClipped() &&
            !engine::Rect({}, view->getContentSize())
                 .contains(view->convertTouchToNodeSpace(touch))) {
            return true;
        }
    }
    return false;
}

}  // namespace

RZMenu* RZMenu::create(const std::vector<engine::MenuItem*>& items) {
    return createMenu<RZMenu>(items);
}

void RZMenu::setTouchEnabled_ForTouched(bool isEnabled) {
    setTouchEnabled(isEnabled);
    if (!isEnabled) {
        setState(State::Waiting);
        RZTapController::release(this);
    }
}

bool RZMenu::ccTouchBegan(engine::Touch* touch) {
    if (!RZTapController::isFree() || isOutOfReach(this, touch) || !Menu::ccTouchBegan(touch)) {
        return false;
    }
    RZTapController::take(this);
    return true;
}

void RZMenu::ccTouchEnded(engine::Touch* touch) {
    RZTapController::release(this);
    Menu::ccTouchEnded(touch);
}

void RZMenu::ccTouchCancelled(engine::Touch* touch) {
    RZTapController::release(this);
    Menu::ccTouchCancelled(touch);
}

void RZMenu::onExit() {
    RZTapController::release(this);
    Menu::onExit();
}

RZMenuEX* RZMenuEX::create(const std::vector<engine::MenuItem*>& items) {
    return createMenu<RZMenuEX>(items);
}

void RZMenuEX::registerWithTouchDispatcher() {
    engine::TouchDispatcher::instance().addOneByOne(this, getTouchPriority(), false);
}

bool RZMenuEX::ccTouchBegan(engine::Touch* touch) {
    if (!RZMenu::ccTouchBegan(touch)) {
        return false;
    }
    // Only of the finger that the menu follows, not of a second one.
    m_touchStart = touch->getLocation();
    return true;
}

void RZMenuEX::ccTouchEnded(engine::Touch* touch) {
    constexpr float kTap = 10;
    touch->getLocation().distance(m_touchStart) > kTap ? ccTouchCancelled(touch)
                                                       : RZMenu::ccTouchEnded(touch);
}
