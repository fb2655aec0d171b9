#include "phone/Script.h"

#include <functional>
#include <map>
#include <sstream>
#include <stdexcept>

#include "phone/Phone.h"

namespace {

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

void move(Phone& phone, std::istream& arguments) {
    constexpr int kFrames = 12;
    const float x = number(arguments);
    const float y = number(arguments);
    const float toX = number(arguments);
    const float toY = number(arguments);
    phone.touchBegan(0, x, y);
    for (int i = 1; i <= kFrames; ++i) {
        phone.frame();
        const float part = static_cast<float>(i) / kFrames;
        phone.touchMoved(0, x + (toX - x) * part, y + (toY - y) * part);
    }
    phone.touchEnded(0, toX, toY);
}

const std::map<std::string, std::function<void(Phone&, std::istream&)>> kSteps = {
    {"wait", [](Phone& phone, std::istream& arguments) { phone.run(number(arguments)); }},
    {"tap",
     [](Phone& phone, std::istream& arguments) {
         const float x = number(arguments);
         phone.tap(x, number(arguments));
     }},
    {"move", move},
    {"back", [](Phone& phone, std::istream&) { phone.backKey(); }},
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
    return "wait SECONDS, tap X Y, move X Y TO_X TO_Y, back, pause, resume, text TEXT,\n"
           "set NAME VALUE, shot FILE; positions from the lower left of 320 x 480";
}
