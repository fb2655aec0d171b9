#include "phone/Phone.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <regex>
#include <stdexcept>
#include <thread>

#include "engine/Director.h"
#include "engine/GLView.h"
#include "engine/JavaClass.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "framework/core/TextTools.h"
#include "framework/net/WebRequest.h"
#include "phone/TextMeasure.h"

namespace {

constexpr float kDesignWidth = 320;
constexpr float kDesignHeight = 480;
constexpr int64_t kFrameMicroseconds = 1'000'000 / 60;
constexpr std::chrono::milliseconds kPause(1);
constexpr std::chrono::milliseconds kShortestHeldFrame(2);
constexpr int kHeldClockTimeout = 3'600'000;
constexpr int64_t kLongestFrameMicroseconds = 500'000;

engine::JavaClass g_activity("jp/co/wenara/engine/GameActivity");
engine::JavaClass g_textDialog("jp/co/wenara/engine/TextDialog");
engine::JavaClass g_device("jp/co/wenara/phone/Device");
engine::JavaClass g_browser("jp/co/wenara/phone/Browser");

// The same assets, with every address of the game server replaced.
std::string packageWithServer(const PhoneOptions& options) {
    namespace fs = std::filesystem;
    const fs::path package = fs::absolute(options.dataFolder) / "Package";
    fs::remove_all(package);
    fs::create_directories(package);
    for (const auto& file : fs::directory_iterator(fs::absolute(options.assetFolder))) {
        fs::create_symlink(file.path(), package / file.path().filename());
    }
    const fs::path settings = package / "settings.json";
    std::ifstream file(settings);
    std::string text(std::istreambuf_iterator<char>(file), {});
    std::smatch host;
    if (std::regex_search(text, host, std::regex(R"|("m_host_app"\s*:\s*"([^"]+)")|"))) {
        UtilityForKorvel::strReplace(text, host.str(1), options.server);
    }
    fs::remove(settings);
    std::ofstream(settings) << text;
    return package;
}

// Java loads the library, which from then on knows the classes above, and starts the framework.
void createActivity(JNIEnv* env, const PhoneOptions& options) {
    std::filesystem::create_directories(options.dataFolder);
    const jclass activity = env->FindClass("jp/co/wenara/engine/GameActivity");
    const jmethodID create =
        activity
            ? env->GetStaticMethodID(activity, "create",
                                     "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Z)I")
            : nullptr;
    if (create) {
        const std::string assets = options.server.empty()
                                       ? std::filesystem::absolute(options.assetFolder).string()
                                       : packageWithServer(options);
        const jint result = env->CallStaticIntMethod(
            activity, create, toJavaText(env, KORVEL_LIBRARY),
            toJavaText(env, std::filesystem::absolute(options.dataFolder).string()),
            toJavaText(env, assets), static_cast<jboolean>(options.hasSound));
        if (!env->ExceptionCheck() && result >= 0) {
            return;
        }
    }
    env->ExceptionDescribe();
    throw std::runtime_error("the application does not start");
}

}  // namespace

Phone::Phone(const PhoneOptions& options)
    : m_options(options),
      m_machine(options.isChecked),
      m_window(options.width, options.height, options.isHeadless) {
    // The random numbers start from the clock's microseconds.
    const int64_t now =
        options.heldClock ? *options.heldClock * 1'000'000 : Clock::wallMicroseconds();
    if (options.heldClock || options.seed) {
        Clock::hold(now - now % 1'000'000 + options.seed.value_or(0) % 1'000'000);
    }
    if (options.heldClock) {
        // With a held clock, frames pass faster than the time in which a server can answer.
        lussetBase::Net::WebRequest::defaultTimeout = kHeldClockTimeout;
    }
    createActivity(m_machine.environment(), options);
    registerTextMeasure();
    if (!options.server.empty()) {
        // The stand-in server also has the application's own realtime database.
        set("database", options.server + "/realtime");
    }
    const uint32_t logLevel = LT_independence_get_log_level();
    g_activity.call("surfaceCreated", m_window.width(), m_window.height());
    if (options.isChecked) {
        LT_independence_set_log_level(logLevel);
    }
    if (!options.heldClock) {
        Clock::release();
    }
}

// Whether there is a new picture to show.
bool Phone::draw() {
    handleEvents();
    if (m_window.makeCurrent()) {
        // A test has directed OpenGL elsewhere.
        engine::Director::instance().restoreSurface();
    }
    if (m_options.heldClock) {
        Clock::advance(kFrameMicroseconds);
    }
    const auto isDrawn = g_activity.call<bool>("drawFrame");
    m_hasFailed = !isDrawn;
    m_hasEnded = m_hasEnded || m_hasFailed || g_activity.call<bool>("hasEnded").value_or(true);
    if (!isDrawn.value_or(false)) {
        return false;
    }
    m_overlay.draw();
    return true;
}

bool Phone::frame() {
    const auto begin = std::chrono::steady_clock::now();
    // Without a window only saved pictures are seen, and painting takes most of the time.
    engine::GLView::instance().setUnseen(m_window.isHidden());
    const bool isDrawn = !m_hasEnded && draw();
    engine::GLView::instance().setUnseen(false);
    if (isDrawn && !m_window.isHidden()) {
        m_window.present();
    }
    // The engine keeps the pace of running clocks; this only leaves the processor to others. Held
    // ones must not run away from files and servers, which take their own time.
    std::this_thread::sleep_until(m_options.heldClock ? begin + kShortestHeldFrame
                                                      : std::chrono::steady_clock::now() + kPause);
    return !m_hasEnded;
}

bool Phone::runUntil(const std::function<bool()>& condition, double seconds) {
    // Many phones on one machine are slower than one, and may be given more time.
    const char* const patience = std::getenv("PHONE_PATIENCE");
    const double limit = patience ? seconds * std::atof(patience) : seconds;
    const int64_t end = Clock::runningMicroseconds() + static_cast<int64_t>(limit * 1e6);
    // Held frames take what the machine can spare; a film has to get to its end all the same.
    const int64_t filmsEnd =
        m_options.heldClock ? Clock::monotonicMicroseconds() + static_cast<int64_t>(seconds * 1e6)
                            : 0;
    while (!condition()) {
        const bool isOver =
            Clock::runningMicroseconds() > end && Clock::monotonicMicroseconds() > filmsEnd;
        if (isOver || !frame()) {
            return false;
        }
    }
    return true;
}

bool Phone::run(double seconds, const std::function<bool()>& condition) {
    const int64_t end = Clock::monotonicMicroseconds() + static_cast<int64_t>(seconds * 1e6);
    while (!condition()) {
        if (Clock::monotonicMicroseconds() >= end || !frame()) {
            return false;
        }
    }
    return true;
}

void Phone::touch(const char* phase, int id, float x, float y) {
    const auto width = static_cast<float>(m_window.width());
    const auto height = static_cast<float>(m_window.height());
    const float scale = std::min(width / kDesignWidth, height / kDesignHeight);
    g_activity.call(phase, id, width / 2 + (x - kDesignWidth / 2) * scale,
                    height / 2 - (y - kDesignHeight / 2) * scale);
}

void Phone::tap(float x, float y) {
    // With a running clock, a tap on a slow machine would last as long as a held press.
    if (!m_options.heldClock) {
        Clock::hold(Clock::wallMicroseconds());
    }
    touchBegan(0, x, y);
    frame();
    frame();
    touchEnded(0, x, y);
    if (!m_options.heldClock) {
        Clock::release();
    }
}

void Phone::backKey() {
    g_activity.call("backKey");
}

void Phone::pause() {
    g_activity.call("pause");
}

void Phone::resume() {
    m_window.renewSurface();
    g_activity.call("surfaceCreated", m_window.width(), m_window.height());
    g_activity.call("resume");
}

void Phone::reopen() {
    g_activity.call("reopen");
    m_hasEnded = m_hasFailed = false;
}

void Phone::enterText(const std::string& text) {
    g_textDialog.call("type", text);
    g_textDialog.call("closeEditTextDialog");
}

void Phone::set(const std::string& name, const std::string& value) {
    g_device.call("set", name, value);
}

std::string Phone::get(const std::string& name) {
    return g_device.call<std::string>("get", name, "").value_or("");
}

std::string Phone::browse() {
    return g_browser.call<std::string>("browse").value_or("");
}

std::vector<std::string> Phone::takeRecord() {
    std::vector<std::string> lines;
    while (const auto line = g_device.call<std::string>("takeLine")) {
        lines.push_back(*line);
    }
    return lines;
}

bool Phone::savePicture(const std::string& path) {
    // Nothing is left of a picture once it is shown, and while it is paused the game draws none.
    const int64_t end = Clock::runningMicroseconds() + kLongestFrameMicroseconds;
    while (!draw()) {
        if (m_hasEnded || Clock::runningMicroseconds() > end) {
            return false;
        }
    }
    const bool isSaved = m_window.picture()->saveToPng(path);
    m_window.present();
    return isSaved;
}

void Phone::pressKey(int key) {
    const bool isTyping = g_textDialog.call<bool>("isOpen").value_or(false);
    if (isTyping && key == SDLK_BACKSPACE) {
        g_textDialog.call("erase");
    } else if (isTyping && (key == SDLK_RETURN || key == SDLK_ESCAPE)) {
        g_textDialog.call("closeEditTextDialog");
    } else if (key == SDLK_ESCAPE) {
        backKey();
    }
}

void Phone::handleEvents() {
    for (SDL_Event event; SDL_PollEvent(&event);) {
        const auto touchAt = [](const char* phase, int x, int y) {
            g_activity.call(phase, 0, static_cast<float>(x), static_cast<float>(y));
        };
        switch (event.type) {
        // A phone, too, puts a game aside before it ends it.
        case SDL_QUIT:
            pause();
            m_hasEnded = true;
            break;
        case SDL_MOUSEBUTTONDOWN: touchAt("touchBegan", event.button.x, event.button.y); break;
        case SDL_MOUSEBUTTONUP: touchAt("touchEnded", event.button.x, event.button.y); break;
        case SDL_MOUSEMOTION:
            if (event.motion.state & SDL_BUTTON_LMASK) {
                touchAt("touchMoved", event.motion.x, event.motion.y);
            }
            break;
        case SDL_KEYDOWN: pressKey(event.key.keysym.sym); break;
        case SDL_TEXTINPUT: g_textDialog.call("type", event.text.text); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) {
                pause();
            } else if (event.window.event == SDL_WINDOWEVENT_RESTORED) {
                resume();
            }
            break;
        default: break;
        }
    }
}
