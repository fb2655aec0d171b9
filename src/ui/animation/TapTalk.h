#pragma once

#include <functional>
#include <string>

#include "engine/Layer.h"

class RZSSPlayer;

// Somebody talks: the animation repeats its part between "pause" and "replay" until the player taps.
class TapTalk : public engine::Layer {
public:
    // "done" is called at its end, also when there is no animation; the layer has gone by then.
    static TapTalk* create(const std::string& file, std::function<void()> done);
    bool init(const std::string& file, std::function<void()> done);
    using Layer::init;

    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch* touch) override;

private:
    void finish();
    void finishLater(float) { finish(); }

    std::function<void()> m_done;
    bool m_isTapped = false;
    int m_pause = 0;
    int m_replay = 0;
    RZSSPlayer* m_player = nullptr;  // a child
};
