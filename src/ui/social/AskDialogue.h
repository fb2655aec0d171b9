#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/http/ServerCall.h"

class RZNormalScene;
class RZPopupWindow;

// Asks the player, sends what he agrees to, and tells how that went. "No" changes nothing.
struct AskDialogue {
    struct Question {
        std::string title;  // none when empty
        std::vector<std::string> lines;
    };

    // In a second one the buttons change sides, so that nobody says yes by a slip.
    std::vector<Question> questions;
    // Who or what is meant, between the lines and the title.
    std::function<void(RZPopupWindow& popup)> addDetails = {};
    // What the lines call "below".
    std::function<void(RZPopupWindow& popup)> addBelow = {};
    // What must hold at the "yes"; else it tells why not, and the dialogue ends.
    std::function<void(RZNormalScene& screen, std::function<void()> then)> check = {};
    std::function<void(RZHttpAgent& agent, AsyncCallback done)> request;
    // Told after a success; nothing when empty.
    std::string done = {};
    std::string doneTitle = {};
    // The same where it depends on the reply.
    std::function<std::string()> describe = {};
    bool hasDetailsWhenDone = false;
    // Called after all this, also when the request has failed.
    std::function<void(ASYNC_RESULT result)> then = {};
    std::function<void()> refused = {};  // after a "no"
    float width = 288;
    std::string yes = {};  // its button, where that says more than "yes"
    std::string no = {};   // its button, and the one that closes the last popup

    void open(RZNormalScene& screen) const;

private:
    void ask(RZNormalScene& screen, size_t number) const;
    void send(RZNormalScene& screen) const;
    void tell(RZNormalScene& screen, const std::string& text, std::function<void()> end) const;
};
