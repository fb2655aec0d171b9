/*
 * Shows help pictures in a screen's popups, directly or through a list of topics. Choosing a topic
 * closes the list and opens its pictures, and closing those builds the list anew, so the player
 * can go through the topics in turn. The closing action made by the screen's popups serves both
 * the button and the call that shows the popup.
 */
#include "ui/popup/HelpTopics.h"

#include <algorithm>
#include <ranges>

#include "ui/popup/HelpPopups.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/UtilityForFile.h"
#include "ui/widgets/RZPopupWindow.h"

void showHelpPictures(RZNormalScene& screen, const std::vector<std::string>& pictures,
                      const std::function<void()>& closed, const std::string& title) {
    constexpr int kHeight = 260;
    std::vector<std::string> existing;
    std::ranges::copy_if(pictures, std::back_inserter(existing), UtilityForFile::isExistFile);
    const auto close = screen.popups().closing(closed);
    RZPopupWindow* const popup = UtilityForPopup::createVirticalScrollHelpPopup(
        existing, close, ScreenPopups::BUTTON_PRIORITY, kHeight);
    // The popup comes with its height already fitted, so a title added now needs it fitted again.
    if (!title.empty()) {
        popup->addTitle(title);
        popup->resizeHeight();
    }
    screen.popups().show(popup, close);
}

void showHelpPictures(RZNormalScene& screen, const std::vector<std::string>& pictures, int height,
                      const std::function<void()>& closed) {
    const auto close = screen.popups().closing(closed);
    screen.popups().show(UtilityForPopup::createVirticalScrollHelpPopup(
                             pictures, close, ScreenPopups::BUTTON_PRIORITY, height),
                         close);
}

void showHelpTopics(RZNormalScene& screen, const std::string& title,
                    const std::vector<HelpTopic>& topics) {
    const auto close = screen.popups().closing();
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    // The window grows upwards.
    for (const HelpTopic& topic : topics | std::views::reverse) {
        // Copies the title and topics, because the list they came with is gone by the time the
        // player returns; the screen is held by reference and has to outlive the popups.
        const auto back = [&screen, title, topics] { showHelpTopics(screen, title, topics); };
        UtilityForHelp::addTopic(
            *popup, topic.title,
            screen.popups().closing([&screen, pictures = topic.pictures, back] {
                showHelpPictures(screen, pictures, back);
            }),
            FontCodes::FONT_PATTERN_18);
    }
    UtilityForHelp::addListTitle(*popup, title);
    popup->resizeHeight();
    screen.popups().show(popup, close);
}
