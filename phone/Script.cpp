/*
 * Plays a text of steps separated by semicolons on a phone. Each step's first word picks a handler
 * from a table, and the handler reads its own arguments from the rest of the step. Handlers drive
 * the phone by touches and by the frames drawn while they wait; one that waits for a text or a
 * free screen throws when it doesn't come. After each step one more frame is drawn, which also
 * tells whether the application has ended.
 */
#include "phone/Script.h"

#include <algorithm>
#include <functional>
#include <iomanip>
#include <map>
#include <sstream>
#include <stdexcept>

#include "phone/Phone.h"
#include "phone/Screen.h"
#include "scenes/home/MyPageScene.h"

namespace {

constexpr double LONGEST_WAIT_SECONDS = 60;

float number(std::istream& arguments) {
    float value = 0;
    if (!(arguments >> value)) {
        throw std::runtime_error("a step lacks a number");
    }
    return value;
}

std::string restOf(std::istream& arguments) {
    std::string text;
    std::getline(arguments >> std::ws, text);
    return text;
}

// Whether a text in quotes comes next.
bool takeQuoted(std::istream& arguments, std::string& text) {
    // peek leaves the character in the stream, so that an unquoted argument such as 160 can still
    // be read as a number.
    return (arguments >> std::ws).peek() == '"' && arguments >> std::quoted(text);
}

// The arguments may go on with the seconds to wait at most.
void waitFor(Phone& phone, const std::string& text, std::istream& arguments) {
    // tap "OK" waits up to 60 seconds, tap "OK" 5 up to 5. An application that ends meanwhile also
    // leads to the exception, as runUntil then returns false.
    const double seconds = (arguments >> std::ws).eof() ? LONGEST_WAIT_SECONDS : number(arguments);
    if (!phone.runUntil([&] { return isShown(text); }, seconds)) {
        throw std::runtime_error("never shown: " + text);
    }
}

void wait(Phone& phone, std::istream& arguments) {
    if (std::string text; takeQuoted(arguments, text)) {
        waitFor(phone, text, arguments);
    } else {
        phone.run(number(arguments));
    }
}

void tap(Phone& phone, std::istream& arguments) {
    if (std::string text; takeQuoted(arguments, text)) {
        waitFor(phone, text, arguments);
        tapText(phone, text);
    } else {
        // x needs a statement of its own: C++ doesn't fix the order in which the arguments of one
        // call are evaluated.
        const float x = number(arguments);
        phone.tap(x, number(arguments));
    }
}

void hold(Phone& phone, std::istream& arguments) {
    constexpr double kLong = 0.7;
    const float x = number(arguments);
    const float y = number(arguments);
    phone.touchBegan(0, x, y);
    phone.run(kLong);
    phone.touchEnded(0, x, y);
}

// As an impatient player: gives these answers to whatever asks and taps on until the mark is there.
void hurryUntil(Phone& phone, const std::function<bool()>& mark,
                std::initializer_list<const char*> answers) {
    // Each round lets half a second of the game pass, so while the application runs, 200 rounds
    // last at least 100 seconds. Giving up isn't reported here; the callers check afterwards.
    constexpr int kTaps = 200;
    for (int i = 0; i < kTaps && !mark(); ++i) {
        // none_of stops at the first text that was tapped, so earlier answers go first and a round
        // gives one at most. The fixed place is tapped only when none of them is shown.
        if (std::ranges::none_of(answers, [&](const char* text) { return tapText(phone, text); })) {
            phone.tap(160, 200);
        }
        phone.run(0.5);
    }
}

void hurry(Phone& phone, std::istream& arguments) {
    std::string text;
    takeQuoted(arguments, text);
    hurryUntil(phone, [&] { return isShown(text); }, {"ＯＫ", "OK"});
    waitFor(phone, text, arguments);
}

void goHome(Phone& phone, std::istream&) {
    const auto isHome = [] { return RZScene<MyPageScene>::current() && isScreenFree(); };
    // Such as whether to go on with what the last end of the game has interrupted.
    const auto isAsked = [] { return isShown("いいえ"); };
    // Between two who greet the player the home rests for a moment.
    for (int i = 0; i < 3; ++i) {
        hurryUntil(phone, [&] { return isHome() || isAsked(); },
                   {"ＯＫ", "OK", "閉じる", "利用開始"});
        if (isAsked()) {
            throw std::runtime_error(
                "a question comes before the home screen; answer it first: "
                R"(hurry "いいえ"; tap "はい")");
        }
        // A popup that opens during this second is answered by the next pass; at a free home
        // screen a pass taps nothing.
        phone.run(1);
    }
    if (!isHome()) {
        throw std::runtime_error("the home screen is never free");
    }
}

void move(Phone& phone, std::istream& arguments) {
    constexpr int kFrames = 12;
    const float x = number(arguments);
    const float y = number(arguments);
    const float toX = number(arguments);
    const float toY = number(arguments);
    phone.touchBegan(0, x, y);
    for (int i = 1; i <= kFrames; ++i) {
        phone.frame();
        // From 100 to 220 the twelve moves go by 10: 110, 120 and so on. The last part is exactly
        // 1, so the finger is lifted where the last move ended.
        const float part = static_cast<float>(i) / kFrames;
        phone.touchMoved(0, x + (toX - x) * part, y + (toY - y) * part);
    }
    phone.touchEnded(0, toX, toY);
}

// Each handler gets the stream just behind the step's name. A new step also needs a mention in
// scriptHelp, which isn't made from this table.
const std::map<std::string, std::function<void(Phone&, std::istream&)>> kSteps = {
    {"wait", wait},
    {"tap", tap},
    {"hold", hold},
    {"hurry", hurry},
    {"home", goHome},
    {"move", move},
    {"settle",
     [](Phone& phone, std::istream&) {
         if (!phone.runUntil(isScreenFree, LONGEST_WAIT_SECONDS)) {
             throw std::runtime_error("the screen stays busy");
         }
     }},
    {"back", [](Phone& phone, std::istream&) { phone.backKey(); }},
    {"browse",
     [](Phone& phone, std::istream&) {
         if (phone.browse().empty()) {
             throw std::runtime_error("the page leads nowhere");
         }
     }},
    {"pause", [](Phone& phone, std::istream&) { phone.pause(); }},
    {"resume", [](Phone& phone, std::istream&) { phone.resume(); }},
    {"text", [](Phone& phone, std::istream& arguments) { phone.enterText(restOf(arguments)); }},
    {"set",
     [](Phone& phone, std::istream& arguments) {
         std::string name;
         arguments >> name;
         phone.set(name, restOf(arguments));
     }},
    {"shot",
     [](Phone& phone, std::istream& arguments) {
         const std::string path = restOf(arguments);
         if (!phone.savePicture(path)) {
             throw std::runtime_error("no picture: " + path);
         }
     }},
};

}  // namespace

bool playScript(Phone& phone, const std::string& script) {
    std::istringstream steps(script);
    // The cut comes before quotes are read, so no argument can contain a semicolon. Blank steps,
    // as after a last semicolon, are skipped.
    for (std::string step; std::getline(steps, step, ';');) {
        std::istringstream arguments(step);
        std::string name;
        if (!(arguments >> name)) {
            continue;
        }
        const auto found = kSteps.find(name);
        if (found == kSteps.end()) {
            throw std::runtime_error("unknown step: " + step);
        }
        found->second(phone, arguments);
        if (!phone.frame()) {
            return false;
        }
    }
    return true;
}

const char* scriptHelp() {
    return "wait SECONDS, wait \"TEXT\", tap X Y, tap \"TEXT\", hold X Y, hurry \"TEXT\", home,\n"
           "move X Y TO_X TO_Y, back, browse, pause, resume, text TEXT, set NAME VALUE, shot FILE; "
           "positions from the lower left of\n"
           "320 x 480; a TEXT in quotes is waited for on the screen, at most the seconds after "
           "it;\n"
           "hurry taps on until it is there, home until the home screen is; settle waits until "
           "nothing lies\n"
           "over the screen; browse looks at the page that the game has opened";
}
