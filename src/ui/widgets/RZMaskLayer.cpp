/*
 * Clips itself and its children to its content rectangle while it draws.
 */
#include "ui/widgets/RZMaskLayer.h"

#include "engine/GLView.h"

RZMaskLayer* RZMaskLayer::create(const engine::Size& size) {
    return engine::make<RZMaskLayer>(size);
}

bool RZMaskLayer::init(const engine::Size& size) {
    if (!Layer::init()) {
        return false;
    }
    setContentSize(size);
    setTouchEnabled(true);
    return true;
}

void RZMaskLayer::visit() {
    // The rectangle is taken to world coordinates on each visit, so it follows a moved layer. The
    // scope must last until Layer::visit returns.
    const engine::ScissorScope scope(
        getNodeToWorldTransform().apply(engine::Rect({}, getContentSize())));
    Layer::visit();
}
