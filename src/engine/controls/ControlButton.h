#pragma once

#include "engine/controls/Control.h"

namespace engine {

class NineSlice;

// A button with a stretched background for each of its states.
class ControlButton : public Control {
public:
    enum class State { Normal, Highlighted, Disabled };

    static ControlButton* create(NineSlice* background);

    virtual bool initWithBackground(NineSlice* background);

    // Null leaves the state with the normal background.
    void setBackground(State state, NineSlice* background);
    NineSlice* getBackground(State state) const;

    // What the button is made as large as, at least.
    const Size& getPreferredSize() const { return m_preferredSize; }
    void setPreferredSize(const Size& size);
    void setContentSize(const Size& size) override;
    bool zoomsOnTouchDown() const { return m_zoomsOnTouchDown; }
    void setZoomOnTouchDown(bool zooms) { m_zoomsOnTouchDown = zooms; }

    void setEnabled(bool isEnabled) override;
    void setHighlighted(bool isHighlighted) override;

    bool ccTouchBegan(Touch* touch) override;
    void ccTouchMoved(Touch* touch) override;
    void ccTouchEnded(Touch* touch) override;
    void ccTouchCancelled(Touch* touch) override;

private:
    void showBackground();

    // The children own them.
    NineSlice* m_backgrounds[3] = {};
    Size m_preferredSize;
    bool m_zoomsOnTouchDown = true;
    bool m_isPushed = false;
};

}  // namespace engine
