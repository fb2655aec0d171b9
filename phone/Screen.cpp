/*
 * Finds labels by their text in the tree of the running scene and turns them into places to tap.
 * Nothing is remembered between calls: each search walks the tree again, as frames may have
 * changed it. A tap draws frames itself, so a node found before it may be gone afterwards.
 */
#include "phone/Screen.h"

#include "engine/Director.h"
#include "engine/Scene.h"
#include "engine/TextLabel.h"
#include "phone/Phone.h"
#include "ui/scene/RZSceneBase.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

// Depth first, and the first whole match wins. An invisible node hides its children as well, so
// the search doesn't enter it.
const engine::Node* find(const engine::Node* node, const std::string& text) {
    if (!node || !node->isVisible()) {
        return nullptr;
    }
    const auto* const label = dynamic_cast<const engine::TextLabel*>(node);
    if (label && label->getString() == text) {
        return node;
    }
    for (const engine::Node* child : node->getChildren()) {
        if (const engine::Node* found = find(child, text)) {
            return found;
        }
    }
    return nullptr;
}

const engine::Node* find(const std::string& text) {
    return find(engine::Director::instance().getRunningScene(), text);
}

// Nobody reads a popup and finds its buttons before it takes touches.
bool isArriving(const engine::Node* node) {
    for (; node; node = node->getParent()) {
        const auto* const popup = dynamic_cast<const RZPopupWindow*>(node);
        if (popup && popup->isArriving()) {
            return true;
        }
    }
    return false;
}

}  // namespace

bool isShown(const std::string& text) {
    return find(text);
}

std::optional<engine::Point> placeOf(const std::string& text) {
    const engine::Node* const found = find(text);
    if (!found) {
        return std::nullopt;
    }
    const engine::Size& size = found->getContentSize();
    return found->convertToWorldSpace({size.width / 2, size.height / 2});
}

bool tapText(Phone& phone, const std::string& text) {
    constexpr double kArrival = 1;
    // A text that isn't there counts as not arriving, so this then returns without drawing a
    // frame. The result is ignored: after the wait the tap is tried anyway.
    phone.runUntil([&] { return !isArriving(find(text)); }, kArrival);
    const auto place = placeOf(text);
    if (place) {
        phone.tap(place->x, place->y);
    }
    return place.has_value();
}

bool isScreenFree() {
    const engine::Scene* const scene = engine::Director::instance().getRunningScene();
    if (!scene) {
        return false;
    }
    // The first child that is a RZSceneBase decides; without one the screen doesn't count as free.
    for (const auto& child : scene->getChildren()) {
        if (const auto* const screen = dynamic_cast<const RZSceneBase*>(child.get())) {
            return !screen->isBusy();
        }
    }
    return false;
}
