#pragma once

#include <functional>
#include <optional>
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
        // Where the animations have their origin.
        engine::Point place = {};
        RZSSTextureChangeData pictures = {};
        // What happens at other marks.
        std::vector<std::pair<const char*, std::function<void()>>> marks = {};
        // Called as the finger comes down for the tap that leads on. With it, taps count only once
        // the talk has begun to repeat.
        std::function<void()> tapped = {};
        // Only a tap there counts, and ends the talk at once.
        std::optional<engine::Rect> button = {};
        // Another animation that begins at the mark "arrow_in". It repeats a part of its own until
        // the talk goes on.
        const char* arrow = nullptr;
    };
    // "done" is called at its end, also when there is no animation; the layer has gone by then.
    static TapTalk* create(const std::string& file, std::function<void()> done,
                           const Extras& extras);
    static TapTalk* create(const std::string& file, std::function<void()> done) {
        return create(file, std::move(done), Extras());
    }
    bool init(const std::string& file, std::function<void()> done, const Extras& extras);
    using Layer::init;

    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void keyBackClicked() override;

    // The talk waits while something else is to be read.
    void setPaused(bool isPaused);

private:
    // An animation with a part that it repeats.
    struct Loop {
        RZSSPlayer* player = nullptr;  // a child
        int pause = 0;
        int replay = 0;
    };
    void repeat(Loop& loop);
    void addArrow(const char* file);
    void goOn();
    void finish();
    void finishLater(float) { finish(); }

    std::function<void()> m_done;
    std::function<void()> m_tapped;
    std::optional<engine::Rect> m_button;
    bool m_isTapped = false;
    bool m_isPaused = false;
    bool m_goesOn = false;
    engine::Point m_place;
    Loop m_talk;
    Loop m_arrow;
};
