#pragma once

#include <string>

namespace engine {

enum class Language { Other, French, Korean };

// The program that the engine runs: one object, derived by the game. The host starts it with run()
// and tells it when it loses and regains the screen.
class Application {
public:
    Application();
    virtual ~Application();
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;

    // Null before there is one.
    static Application* instance();

    virtual bool applicationDidFinishLaunching() = 0;
    virtual void applicationDidEnterBackground() = 0;
    virtual void applicationWillEnterForeground() = 0;

    // ---- the host's calls ----
    bool run() { return applicationDidFinishLaunching(); }
    void pause();
    void resume();
    bool isPaused() const { return m_isPaused; }

    void setFrameInterval(float seconds);
    // The device's language, as the host names it ("fr", "ko", ...).
    static void setDeviceLanguage(const std::string& code);
    static Language getCurrentLanguage();
    static int getTargetPlatform();

private:
    bool m_isPaused = false;
};

}  // namespace engine
