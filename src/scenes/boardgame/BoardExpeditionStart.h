#pragma once

#include <functional>

#include "framework/core/AsyncResult.h"
#include "ui/widgets/RZTouchStopLayer.h"

class RZLoadingPopup;
namespace rzlayout {
class Layout;
}

// Sends the ships away: they are seen getting ready, and once they have left the player taps on.
class BoardExpeditionStart : public RZTouchStopLayer {
public:
    using Done = std::function<void(ASYNC_RESULT)>;
    static BoardExpeditionStart* create(Done done) {
        return engine::make<BoardExpeditionStart>(std::move(done));
    }
    bool init(Done done);
    using RZTouchStopLayer::init;

    void onEnter() override;
    void ccTouchEnded(engine::Touch* touch) override;
    void keyBackClicked() override;

private:
    void say(const rzlayout::Layout& film);
    void finish(ASYNC_RESULT result);

    Done m_done;
    bool m_hasAsked = false;
    bool m_haveLeft = false;
    // Children.
    RZLoadingPopup* m_popup = nullptr;
    engine::Node* m_words = nullptr;
};
