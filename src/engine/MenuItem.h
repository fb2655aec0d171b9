#pragma once

#include <functional>

#include "engine/Color.h"
#include "engine/Node.h"

namespace engine {

// Something in a menu that can be tapped; without a picture it is an invisible tap area.
class MenuItem : public Node, public Tintable {
public:
    // Called with the item. A target that is gone is not called.
    using Callback = FastDelegate1<MenuItem*>;

    static MenuItem* create(const Callback& callback = {});

    MenuItem();
    virtual bool initWithCallback(const Callback& callback);
    void setCallback(const Callback& callback) { m_callback = callback; }

    bool isEnabled() const { return m_isEnabled; }
    virtual void setEnabled(bool isEnabled) { m_isEnabled = isEnabled; }
    bool isSelected() const { return m_isSelected; }

    virtual void selected() { m_isSelected = true; }
    virtual void unselected() { m_isSelected = false; }
    virtual void activate();

    Color3 getColor() const override { return m_color; }
    void setColor(const Color3& color) override { m_color = color; }
    uint8_t getOpacity() const override { return m_opacity; }
    void setOpacity(uint8_t opacity) override { m_opacity = opacity; }

    // Asked by the menu about a touch that found the item; false means that it found nothing.
    using HitTest = std::function<bool(Node* item, const Point& location)>;
    HitTest checkCallback;

private:
    Callback m_callback;
    bool m_isEnabled = true;
    bool m_isSelected = false;
    Color3 m_color;
    uint8_t m_opacity = 255;
};

// An item with a picture for each state. One and the same sprite may stand for several; a missing
// one is stood in for by the normal one.
class ImageMenuItem : public MenuItem {
public:
    static ImageMenuItem* create(Node* normal, Node* selected = nullptr, Node* disabled = nullptr,
                                 const Callback& callback = {});

    virtual bool initWithImages(Node* normal, Node* selected, Node* disabled,
                                const Callback& callback);

    Node* getNormalImage() const { return m_normal; }
    void setNormalImage(Node* image);
    Node* getSelectedImage() const { return m_selected; }
    void setSelectedImage(Node* image);
    Node* getDisabledImage() const { return m_disabled; }
    void setDisabledImage(Node* image);

    void setEnabled(bool isEnabled) override;
    void selected() override;
    void unselected() override;

    // The images take them over.
    void setColor(const Color3& color) override;
    void setOpacity(uint8_t opacity) override;

private:
    void replaceImage(Node*& slot, Node* image);
    void showImage();

    // The children own them.
    Node* m_normal = nullptr;
    Node* m_selected = nullptr;
    Node* m_disabled = nullptr;
};

}  // namespace engine
