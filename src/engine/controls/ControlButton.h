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

    // The size of the button and its backgrounds.
    const Size& getPreferredSize() const { return getContentSize(); }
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

protected:
    void forgetTouches() override { setHighlighted(false); }

private:
    void showBackground();
    void layout();

    // The children own them.
    NineSlice* m_backgrounds[3] = {};
    bool m_zoomsOnTouchDown = true;
};

}  // namespace engine
