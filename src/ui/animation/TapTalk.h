#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/Layer.h"
#include "ui/animation/RZSSPlayer.h"

// Somebody talks: the animation repeats its part between "pause" and "replay" until the player
// taps.
class TapTalk : public engine::Layer {
public:
    struct Extras {
        RZSSTextureChangeData pictures = {};
        // What happens at other marks.
        std::vector<std::pair<const char*, std::function<void()>>> marks = {};
    };
    // "done" is called at its end, also when there is no animation; the layer has gone by then.
    static TapTalk* create(const std::string& file, std::function<void()> done,
                           const Extras& extras);
    static TapTalk* create(const std::string& file, std::function<void()> done) {
        return create(file, std::move(done), Extras());
    }
    bool init(const std::string& file, std::function<void()> done, const Extras& extras);
    using Layer::init;

    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch* touch) override;

    // He waits while something else is to be read.
    void setPaused(bool isPaused);

private:
    void finish();
    void finishLater(float) { finish(); }

    std::function<void()> m_done;
    bool m_isTapped = false;
    bool m_isPaused = false;
    int m_pause = 0;
    int m_replay = 0;
    RZSSPlayer* m_player = nullptr;  // a child
};
