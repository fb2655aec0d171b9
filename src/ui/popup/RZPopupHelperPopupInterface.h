#pragma once

namespace engine {
class IntervalAction;
class Node;
}  // namespace engine

// What a popup must offer to be stacked and queued by the popup helpers.
class RZPopupHelperPopupInterface {
public:
    virtual ~RZPopupHelperPopupInterface() = default;

    // The opening and closing animation; what comes as `then` follows and may be missing.
    virtual void showPopup(engine::IntervalAction* then) = 0;
    virtual void closePopup(engine::IntervalAction* then) = 0;
    // Takes the popup out of its parent.
    virtual void closePopupEnd() = 0;
    virtual void backKeyPressed() = 0;
    virtual engine::Node* getCCNode() = 0;
};
