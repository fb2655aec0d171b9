#pragma once

#include "engine/Layer.h"

// Passes the time of a download: introduces one character after the other, the next one also at a
// tap anywhere.
class RZLoadingCharacterIntroductionLayer : public engine::Layer {
public:
    static RZLoadingCharacterIntroductionLayer* create();
    bool init() override;

    // The character that is shown stays.
    void stop();
    // Lower and smaller pictures, for a download with a bonus.
    void setBonusPositionCharactor();

    bool ccTouchBegan(engine::Touch* touch) override;

private:
    void updateCharacterIntroduction(float dt);
    void placePicture();

    size_t m_lastIndex = 0;
    bool m_hasBonusPosition = false;
    // A child; null without one.
    engine::Node* m_picture = nullptr;
};
