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
    const auto yes = screen.popups().closing([dialogue = *this, &screen, number] {
        if (number + 1 < dialogue.questions.size()) {
            dialogue.ask(screen, number + 1);
        } else if (dialogue.check) {
            dialogue.check(screen, [dialogue, &screen] { dialogue.send(screen); });
        } else {
            dialogue.send(screen);
        }
    });
    const auto no = screen.popups().closing(refused);
    RZPopupWindow* popup =
        RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY, {width, 0});
    using namespace rzresource::common;
    number == 0 ? popup->addTwoButton(YES_STR, yes, NO_STR, no)
                : popup->addTwoButton(NO_STR, no, YES_STR, yes);
    popup->addHeight(RZPopupWindow::MARGIN);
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
    screen.popups().show(popup, no);
}

void AskDialogue::send(RZNormalScene& screen) const {
    askServer(&screen, request, [dialogue = *this, &screen](ASYNC_RESULT result) {
        const auto end = [then = dialogue.then, result] {
            if (then) {
                then(result);
            }
        };
        if (result == ASYNC_RESULT_SUCCESS && !dialogue.done.empty()) {
            screen.popups().showNotice(dialogue.done, end);
        } else {
            end();
        }
    });
}
