/*
 * Keeps the state and callback of a tappable item and, for items with pictures, shows the picture
 * that fits the state. The pictures are children of the item; changes to a picture, to the enabled
 * flag or to the selection end in showImage(), which leaves at most one of them visible. The
 * normal picture also gives the item its content size, against which the menu tests touches.
 */
#include "engine/MenuItem.h"

namespace engine {

MenuItem* MenuItem::create(const Callback& callback) {
    return makeBy<MenuItem>(&MenuItem::initWithCallback, callback);
}

MenuItem::MenuItem() {
    Node::setAnchorPoint({0.5f, 0.5f});
}

bool MenuItem::initWithCallback(const Callback& callback) {
    m_callback = callback;
    return true;
}

void MenuItem::activate() {
    if (m_isEnabled) {
        // The call goes through a copy, since the callback may set another one or let go of the
        // item while it runs.
        const Callback callback = m_callback;
        callback(this);
    }
}

ImageMenuItem* ImageMenuItem::create(Node* normal, Node* selected, Node* disabled,
                                     const Callback& callback) {
    return makeBy<ImageMenuItem>(&ImageMenuItem::initWithImages, normal, selected, disabled,
                                 callback);
}

bool ImageMenuItem::initWithImages(Node* normal, Node* selected, Node* disabled,
                                   const Callback& callback) {
    if (!initWithCallback(callback)) {
        return false;
    }
    setNormalImage(normal);
    setSelectedImage(selected);
    setDisabledImage(disabled);
    return true;
}

void ImageMenuItem::setNormalImage(Node* image) {
    replaceImage(m_normal, image);
    // Without a normal picture the item keeps its last size, and with it its tap area.
    if (image) {
        setContentSize(image->getContentSize());
    }
}

void ImageMenuItem::setSelectedImage(Node* image) {
    replaceImage(m_selected, image);
}

void ImageMenuItem::setDisabledImage(Node* image) {
    replaceImage(m_disabled, image);
}

void ImageMenuItem::replaceImage(Node*& slot, Node* image) {
    // The slot is filled before the old picture is judged, because one node may stand in several
    // slots. If A is both normal and selected, replacing the selected one leaves A a child for the
    // normal slot; it is removed once no slot names it.
    Node* old = std::exchange(slot, image);
    if (old && old != m_normal && old != m_selected && old != m_disabled) {
        removeChild(old);
    }
    if (image && image->getParent() != this) {
        image->setAnchorPoint({0, 0});
        addChild(image);
    }
    showImage();
}

void ImageMenuItem::showImage() {
    // Disabled goes before selected. With no normal picture to fall back on, shown is null and the
    // other pictures are hidden.
    Node* wanted = !isEnabled() ? m_disabled : isSelected() ? m_selected : m_normal;
    Node* shown = wanted ? wanted : m_normal;
    for (Node* image : {m_normal, m_selected, m_disabled}) {
        if (image) {
            image->setVisible(image == shown);
        }
    }
}

void ImageMenuItem::setEnabled(bool isEnabled) {
    MenuItem::setEnabled(isEnabled);
    showImage();
}

void ImageMenuItem::selected() {
    MenuItem::selected();
    showImage();
}

void ImageMenuItem::unselected() {
    MenuItem::unselected();
    showImage();
}

void ImageMenuItem::setColor(const Color3& color) {
    MenuItem::setColor(color);
    for (Node* image : {m_normal, m_selected, m_disabled}) {
        // The cast gives null for an empty slot as well as for a node that can't be tinted.
        if (auto* tintable = dynamic_cast<Tintable*>(image)) {
            tintable->setColor(color);
        }
    }
}

void ImageMenuItem::setOpacity(uint8_t opacity) {
    MenuItem::setOpacity(opacity);
    for (Node* image : {m_normal, m_selected, m_disabled}) {
        if (auto* tintable = dynamic_cast<Tintable*>(image)) {
            tintable->setOpacity(opacity);
        }
    }
}

}  // namespace engine
