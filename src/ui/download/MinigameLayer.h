#pragma once

#include <deque>
#include <functional>

#include "engine/Layer.h"

namespace engine {
class AtlasLabel;
}
class RZSSPlayer;

// Passes the time of a long download: each tap counts, the first ones earn jewels, and now and then
// a character shows what he can do. Both counts outlive the game's end.
class MinigameLayer : public engine::Layer {
public:
    static constexpr int MOST_TAPS = 9999;
    static constexpr int MOST_JEWELS = 5;

    static MinigameLayer* create();
    bool init() override;

    int getTapCount() const { return m_taps; }
    // The download is over; calls once all jewels are earned.
    void waitForJewels(std::function<void()> earned);

    bool ccTouchBegan(engine::Touch* touch) override;

private:
    void showCount();
    void checkJewels(float);
    void playTap(const engine::Point& place);
    void playJewel();
    void add(std::deque<engine::Ref<RZSSPlayer>>& shown, const std::string& file,
             const engine::Point& place, int zOrder);

    // The counter gives way to what the characters show.
    void begin();
    void showNext();
    void moveCounter(const engine::Point& place, float scale, float time,
                     std::function<void()> then);

    int m_taps = 0;
    std::deque<size_t> m_waiting;  // of kHighlights
    bool m_isShowing = false;
    std::deque<engine::Ref<RZSSPlayer>> m_tapFilms;
    std::deque<engine::Ref<RZSSPlayer>> m_characterFilms;
    std::deque<engine::Ref<RZSSPlayer>> m_jewelFilms;
    std::function<void()> m_earned;
    // Children.
    engine::Node* m_message = nullptr;
    engine::Node* m_counter = nullptr;
    engine::AtlasLabel* m_number = nullptr;
    engine::Node* m_dimming = nullptr;
};
