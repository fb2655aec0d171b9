/*
 * Tracks the one running application and passes the host's pause and resume on to the game.
 * m_isPaused makes each take effect once, so repeated calls from the host do nothing.
 */
#include "engine/Application.h"

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/NotificationCenter.h"

namespace engine {
namespace {

Application* current = nullptr;
Language deviceLanguage = Language::Other;

// The number that this platform goes by in logs and records.
constexpr int kAndroid = 3;

}  // namespace

// The first object stays the current one; a later one doesn't replace it.
Application::Application() {
    if (!current) {
        current = this;
    }
}

Application::~Application() {
    if (current == this) {
        current = nullptr;
    }
}

Application* Application::instance() {
    return current;
}

void Application::pause() {
    if (!m_isPaused) {
        m_isPaused = true;
        // Touches are cancelled before the game hears of the background, and the event is posted
        // after its handler has run.
        GLView::instance().cancelTouches();
        applicationDidEnterBackground();
        NotificationCenter::instance().post(kEventComeToBackground);
    }
}

void Application::resume() {
    if (m_isPaused) {
        m_isPaused = false;
        // The clock restarts before the game's handler runs.
        Director::instance().restartClock();
        applicationWillEnterForeground();
    }
}

void Application::setFrameInterval(float seconds) {
    Director::instance().setFrameInterval(seconds);
}

void Application::setDeviceLanguage(const std::string& code) {
    // Compares only the beginning, so "fr-CA" counts as French too. The comparison is
    // case-sensitive.
    deviceLanguage = code.starts_with("fr")   ? Language::French
                     : code.starts_with("ko") ? Language::Korean
                                              : Language::Other;
}

Language Application::getCurrentLanguage() {
    return deviceLanguage;
}

int Application::getTargetPlatform() {
    return kAndroid;
}

}  // namespace engine
