#include "ui/social/AskDialogue.h"

#include "text/common.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/widgets/RZPopupWindow.h"

void AskDialogue::open(RZNormalScene& screen) const {
    ask(screen, 0);
}

void AskDialogue::ask(RZNormalScene& screen, size_t number) const {
    const Question& question = questions[number];
    const auto agree = screen.popups().closing([dialogue = *this, &screen, number] {
        if (number + 1 < dialogue.questions.size()) {
            dialogue.ask(screen, number + 1);
        } else if (dialogue.check) {
            dialogue.check(screen, [dialogue, &screen] { dialogue.send(screen); });
        } else {
            dialogue.send(screen);
        }
    });
    const auto refuse = screen.popups().closing(refused);
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {width, 0});
    const std::string yesLabel = yes.empty() ? std::string(rzresource::common::YES_STR) : yes;
    const std::string noLabel = no.empty() ? std::string(rzresource::common::NO_STR) : no;
    number == 0 ? popup->addTwoButton(yesLabel, agree, noLabel, refuse)
                : popup->addTwoButton(noLabel, refuse, yesLabel, agree);
    popup->addHeight(RZPopupWindow::MARGIN);
    if (addBelow) {
        addBelow(*popup);
        popup->addHeight(RZPopupWindow::MARGIN / 2);
    }
    for (auto line = question.lines.rbegin(); line != question.lines.rend(); ++line) {
        popup->addTextArea(*line);
        popup->addHeight(RZPopupWindow::MARGIN / 2);
    }
    if (addDetails) {
        addDetails(*popup);
        popup->addHeight(RZPopupWindow::MARGIN / 2);
    }
    if (!question.title.empty()) {
        popup->addTitle(question.title);
    }
    popup->resizeHeight();
    screen.popups().show(popup, refuse);
}

void AskDialogue::send(RZNormalScene& screen) const {
    askServer(&screen, request, [dialogue = *this, &screen](ASYNC_RESULT result) {
        const auto end = [then = dialogue.then, result] {
            if (then) {
                then(result);
            }
        };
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
    const auto close = screen.popups().closing(std::move(end));
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {width, 0});
    popup->addButton(no.empty() ? std::string(rzresource::common::OK_STR) : no, close);
    popup->addHeight(RZPopupWindow::MARGIN);
    if (hasDetailsWhenDone && addBelow) {
        addBelow(*popup);
        popup->addHeight(RZPopupWindow::MARGIN);
    }
    popup->addTextArea(text);
    popup->addHeight(RZPopupWindow::MARGIN);
    if (hasDetailsWhenDone) {
        addDetails(*popup);
        popup->addHeight(RZPopupWindow::MARGIN);
    }
    if (!doneTitle.empty()) {
        popup->addTitle(doneTitle);
    }
    popup->resizeHeight();
    screen.popups().show(popup, close);
}
