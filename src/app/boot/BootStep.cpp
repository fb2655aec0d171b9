/*
 * Sends a request and repeats it until it succeeds, except that a broken database leads back to
 * the login. Sending and the work after the answer both run under guard, so a database exception
 * in either ends in m_beginAgain too.
 */
#include "app/boot/BootStep.h"

#include "app/boot/AttentionCommunicationLayer.h"
#include "app/boot/BootRetry.h"
#include "framework/core/Log.h"
#include "net/http/StorageFault.h"
#include "ui/scene/RZSceneBase.h"

AttentionCommunicationLayer* BootStep::overlay() const {
    return AttentionCommunicationLayer::getInstance(&m_scene);
}

void BootStep::ask(const Request& request, const std::function<void()>& done) {
    // Captures copies of the request and of "done", because the answer may come after the caller's
    // references are gone.
    const auto answer = [=, this](RZHttpAgent&, ASYNC_RESULT result) {
        if (result == ASYNC_RESULT_SUCCESS) {
            BootRetry::succeeded();
            guard(done);
        } else if (result == ASYNC_RESULT_DATABASE_BROKEN) {
            m_beginAgain(result);
        } else {
            BootRetry::failed();
            BootRetry::start(overlay(), [=, this] { ask(request, done); });
        }
    };
    guard([&] { request(RZCommunicationLayer::agent(), answer); });
}

// Catches only database exceptions; others pass through to the caller.
void BootStep::guard(const std::function<void()>& work) try {
    work();
} catch (const litesql::Except& fault) {
    logMessage(LogLevel::Error, "BootStep", "%s", fault.what());
    m_beginAgain(resultOf(fault));
}
