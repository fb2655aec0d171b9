#pragma once

#include <functional>

#include "ui/widgets/RZTouchStopLayer.h"

namespace engine {
class Sprite;
}
namespace rzlayout {
class Layout;
}
class RZMenuItemSprite;

// Explains alliances to a player without one, who can form or look for one from here.
class AllianceIntroductionPopupLayer : public RZTouchStopLayer {
public:
    struct Callbacks {
        std::function<void()> formed;
        std::function<void()> search;
    };

    static AllianceIntroductionPopupLayer* create(Callbacks callbacks, int priority);
    bool init(Callbacks callbacks, int priority);
    using RZTouchStopLayer::init;

    void keyBackClicked() override;

private:
    void addButtons();
    void lockForming(RZMenuItemSprite* button);
    engine::Node* createPictures();
    void close(std::function<void()> then);
    void form();

    Callbacks m_callbacks;
    bool m_isActive = true;
    engine::Sprite* m_window = nullptr;  // a child
};
