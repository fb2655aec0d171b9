#include "app/boot/BootStep.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/BootRetry.h"
#include "ui/scene/RZSceneBase.h"

AttentionCommunicationLayer* BootStep::overlay() const {
    return AttentionCommunicationLayer::getInstance(&m_scene);
}

void BootStep::ask(const Request& request, const std::function<void()>& done) {
    request(RZCommunicationLayer::agent(), [=, this](RZHttpAgent&, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            BootRetry::succeeded();
            done();
        } else {
            BootRetry::failed();
            BootRetry::start(overlay(), [=, this] { ask(request, done); });
        }
    });
}
