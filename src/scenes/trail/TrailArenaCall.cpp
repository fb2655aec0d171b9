/*
 * Plays a film under a touch picture and calls accepted once, on the first touch that ends after
 * at least a second counted by update().
 */
#include "scenes/trail/TrailArenaCall.h"

#include <utility>

#include "scenes/trail/TrailCards.h"
#include "ui/elements/Parts.h"

TrailArenaCall* TrailArenaCall::create(std::function<void()> accepted) {
    return engine::make<TrailArenaCall>(std::move(accepted));
}

bool TrailArenaCall::init(std::function<void()> accepted) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    setTouchPriority(TrailCards::PRIORITY);
    m_accepted = std::move(accepted);
    if (RZSSPlayer* const film = RZSSPlayer::create("trail_event_effect_zurovezeraro.ssd", 1)) {
        film->setPosition({150, 390});
        addChild(film);
    }
    addPicture(*this, "zurovez_eraro_result_btn_touch.png", {160, 100}, 0);
    scheduleUpdate();
    return true;
}

void TrailArenaCall::ccTouchEnded(engine::Touch*) {
    constexpr float kPause = 1;
    if (m_seconds >= kPause && m_accepted) {
        // Emptying m_accepted before the call keeps a second tap, or one made during it, from
        // calling again.
        std::exchange(m_accepted, {})();
    }
}
