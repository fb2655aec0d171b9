#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "phone/JavaMachine.h"
#include "phone/Overlay.h"
#include "phone/Window.h"

struct PhoneOptions {
    std::string dataFolder;
    std::string assetFolder = "sample/assets";
    // Takes the place of the game server in the settings among the assets.
    std::string server;
    int width = 640;
    int height = 960;
    bool isHeadless = false;
    bool hasSound = false;
    // Let the Java machine check every native call, and a released application keep its log.
    bool isChecked = false;
    // Seconds since 1970 at which both clocks stand; each frame then moves them by 1/60 s.
    std::optional<int64_t> heldClock;
    std::optional<uint32_t> seed;
};

// The phone that runs the application: it starts it as a phone does and then delivers frames,
// touches, the back key, pauses and resumes. A process can have one.
class Phone {
public:
    explicit Phone(const PhoneOptions& options);

    // Draws one frame and shows it; false once the application has ended.
    bool frame();
    // Draws frames until what must come is there. A busy machine gets more than so many seconds;
    // false when even those have passed.
    bool runUntil(const std::function<bool()>& condition, double seconds);
    // Draws so many seconds of the game, or until what may as well not come is there: whether it
    // is.
    bool run(
        double seconds, const std::function<bool()>& condition = [] { return false; });

    // Positions are those of the 320 x 480 design area, from its lower left corner.
    void touchBegan(int id, float x, float y) { touch("touchBegan", id, x, y); }
    void touchMoved(int id, float x, float y) { touch("touchMoved", id, x, y); }
    void touchEnded(int id, float x, float y) { touch("touchEnded", id, x, y); }
    // Finger down, two frames, finger up.
    void tap(float x, float y);
    void backKey();
    void pause();
    void resume();
    // Goes on after the application has ended, with a director that was reset.
    void reopen();
    // Answers the text dialog.
    void enterText(const std::string& text);

    // How the phone behaves: "store" (sell, refuse, defer, silent, keep), "clipboard", "country"...
    void set(const std::string& name, const std::string& value);
    std::string get(const std::string& name);
    // Looks at the page that the application opened last. Where it leads back into the game, the
    // answer is that address, without its values.
    std::string browse();
    // What the application asked the phone to do since the last call, as "toast: Saved".
    std::vector<std::string> takeRecord();

    // The phone's storage.
    const std::string& folder() const { return m_options.dataFolder; }
    bool hasEnded() const { return m_hasEnded; }
    // Whether the application ended by an error.
    bool hasFailed() const { return m_hasFailed; }

    // Draws one more frame and keeps it as a PNG picture.
    bool savePicture(const std::string& path);

private:
    void touch(const char* phase, int id, float x, float y);
    bool draw();
    void handleEvents();
    void pressKey(int key);

    PhoneOptions m_options;
    JavaMachine m_machine;
    Window m_window;
    Overlay m_overlay;
    bool m_hasEnded = false;
    bool m_hasFailed = false;
};
