/*
 * Asks the questions one popup at a time, then runs the optional check, the request and the popup
 * that tells of success. Each step starts from a callback of the one before, so open() returns
 * while the first popup still waits. The callbacks carry a copy of the whole dialogue, so the
 * caller's object may be gone when a button is tapped. The screen is held by reference and has to
 * outlive them.
 */
#include "ui/social/AskDialogue.h"

#include <algorithm>

#include "ui/popup/Popup.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"

void AskDialogue::open(RZNormalScene& screen) const {
    ask(screen, 0);
}

void AskDialogue::ask(RZNormalScene& screen, size_t number) const {
    // There has to be at least one question: open() starts at 0, and the index isn't checked here.
    const Question& question = questions[number];
    const auto agree = [dialogue = *this, &screen, number] {
        if (number + 1 < dialogue.questions.size()) {
            dialogue.ask(screen, number + 1);
        } else if (dialogue.check) {
            dialogue.check(screen, [dialogue, &screen] { dialogue.send(screen); });
        } else {
            dialogue.send(screen);
        }
    };
    Popup popup{.title = question.title, .rows = {8, addDetails}, .width = width};
    for (const std::string& line : question.lines) {
        popup.add({8, line});
    }
    popup.add({8, addBelow});
    popup.buttons = {Popup::yes(agree), Popup::no(refused)};
    if (!yes.empty()) {
        popup.buttons[0].label = yes;
    }
    if (!no.empty()) {
        popup.buttons[1].label = no;
    }
    // Comes after the labels, which count on "yes" at index 0 and "no" at 1. With two questions,
    // the second popup shows "no" first.
    if (number > 0) {
        std::ranges::reverse(popup.buttons);
    }
    screen.popups().show(popup);
}

void AskDialogue::send(RZNormalScene& screen) const {
    askServer(&screen, request, [dialogue = *this, &screen](ASYNC_RESULT result) {
        const auto end = [then = dialogue.then, result] {
            if (then) {
                then(result);
            }
        };
        // describe() takes the place of "done" where it is set. It runs after a failure as well,
        // though its text is then dropped.
        const std::string text = dialogue.describe ? dialogue.describe() : dialogue.done;
        if (result == ASYNC_RESULT_SUCCESS && !text.empty()) {
            dialogue.tell(screen, text, end);
        } else {
            end();
        }
    });
}

void AskDialogue::tell(RZNormalScene& screen, const std::string& text,
                       std::function<void()> end) const {
    Popup popup{.title = doneTitle, .width = width, .buttons = {Popup::ok(std::move(end))}};
    if (hasDetailsWhenDone) {
        popup.add({16, addDetails});
    }
    popup.add({16, text});
    if (hasDetailsWhenDone) {
        popup.add({addBelow});
    }
    if (!no.empty()) {
        popup.buttons[0].label = no;
    }
    screen.popups().show(popup);
}
