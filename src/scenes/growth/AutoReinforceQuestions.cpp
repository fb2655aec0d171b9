#include "scenes/growth/AutoReinforceQuestions.h"

#include "framework/core/TextFormat.h"
#include "scenes/growth/AutoReinforceScene.h"
#include "sound/SoundManager.h"
#include "text/auto_reinforce.h"
#include "text/common.h"
#include "text/reinforce_confirm.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/common.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using Manager = AutoReinforceManager;
using Window = RZPopupWindow;
using Characters = std::vector<ReinforceResult::Character>;
namespace text = rzresource::auto_reinforce;

namespace AutoReinforceQuestions {
namespace {

struct Button {
    const rzresource::StringResource& name;
    std::function<void()> action;
};

// From the top down, over the closing button.
void ask(RZNormalScene& screen, const rzresource::StringResource& question,
         const std::vector<Button>& buttons) {
    ScreenPopups& popups = screen.popups();
    const auto close = popups.closing();
    Window* popup = Window::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addCloseButton(close);
    popup->addHeight(Window::MARGIN);
    for (size_t i = buttons.size(); i-- > 0;) {
        popup->addButton(buttons[i].name, popups.closing(buttons[i].action), -1,
                         RZCommonButton::BUTTON_MEDIUM_LARGE);
        popup->addHeight(8);
    }
    popup->addTextArea(question);
    popup->addHeight(8);
    popup->addTextAreaTitle(text::AUTO_REINFORCE_POPUP_TITLE);
    popup->resizeHeight();
    popups.show(popup, close);
}

void choose(RZNormalScene& screen, AUTO_REINFORCE_CATEGORY category) {
    using Scene = AutoReinforceScene;
    Manager::getInstance().category = category;
    if (Manager::existsAutoReinforceRecipes(category)) {
        screen.replaceScene(new Scene(Scene::List::Plan));
        return;
    }
    ask(screen, text::AUTO_REINFORCE_DESCRIPTION_NOT_EXIST,
        {{text::AUTO_REINFORCE_BUTTON_EXCLUDE_GROUP,
          [&screen] { screen.replaceScene(new Scene(Scene::List::KeptOut)); }},
         {text::AUTO_REINFORCE_BUTTON_SELL_CHARACTER,
          [&screen] { WaysOut::leave(screen, WayOut::CharacterSale); }}});
}

Window::Items createIcons(const Characters& characters) {
    Window::Items icons;
    for (const auto& character : characters) {
        if (auto* icon = UtilityForCharacter::createIconWithCounts(*character)) {
            icons.push_back(icon);
        }
    }
    return icons;
}

// Among them are some that the player may miss.
void warn(RZNormalScene& screen, const Characters& precious, std::function<void()> yes) {
    namespace confirm = rzresource::reinforce_confirm;
    const auto no = screen.popups().closing();
    Window* popup = Window::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addYesNoButton(screen.popups().closing(std::move(yes)), no);
    popup->addHeight(Window::MARGIN);
    popup->addTextArea(confirm::CCONFIRM_TEXT);
    popup->addHeight(8);
    popup->addTextAreaWithInnerWidthMargin(text::ALERT_POPUP_DESCRIPTION, 8, Window::FONT_COLOR_RED,
                                           Window::FONT_PATTERN_12,
                                           RZTextParser::getCurrentLanguageAutoLineBreakType());
    popup->addHeight(8);
    popup->addCharacterIconScrollView(createIcons(precious));
    popup->addTitle(confirm::ALERT, Window::FONT_COLOR_RED);
    popup->resizeHeight();
    screen.popups().show(popup, no);
}

}  // namespace

void askForCategory(RZNormalScene& screen) {
    const auto with = [&screen](AUTO_REINFORCE_CATEGORY category) {
        return [&screen, category] { choose(screen, category); };
    };
    ask(screen, text::AUTO_REINFORCE_DESCRIPTION_CATEGORY,
        {{text::AUTO_REINFORCE_BUTTON_CATEGORY_ONLY_CHOVANTRA, with(CATEGORY_ONLY_CHOVANTRA)},
         {text::AUTO_REINFORCE_BUTTON_CATEGORY_EXCLUDE_CHOVANTRA, with(CATEGORY_EXCLUDE_CHOVANTRA)},
         {text::AUTO_REINFORCE_BUTTON_CATEGORY_ALL, with(CATEGORY_ALL)}});
}

void confirm(RZNormalScene& screen, std::function<void()> yes) {
    namespace words = rzresource::reinforce_confirm;
    Manager& manager = Manager::getInstance();
    manager.updateWithinCrell();
    const Characters spent = manager.getConsumeCharacters();
    const auto no = screen.popups().closing();
    Window* popup = Window::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    if (spent.empty()) {
        popup->addYesButton(no);
        popup->addHeight(Window::MARGIN);
        popup->addTextArea(words::SHORT_OF_MONEY_STR);
        popup->addHeight(8);
        popup->addTitle(words::ALERT, Window::FONT_COLOR_RED);
    } else {
        const auto goOn = [&screen, yes = std::move(yes)] {
            const Characters precious = Manager::getInstance().getDisplayAlertCharacters();
            precious.empty() ? yes() : warn(screen, precious, yes);
        };
        popup->addTwoButton(text::AUTO_REINFORCE_BUTTON_CANCEL, no, words::DO_REINFORCE,
                            screen.popups().closing(goOn));
        popup->addHeight(Window::MARGIN);
        popup->addTextArea(formatText(words::NEEDED_MONEY.get(), manager.getTotalConsumeCost()));
        popup->addHeight(4);
        popup->addTextArea(formatText(text::CONFIRM_POPUP_DESCRIPTION.get(), spent.size()));
        popup->addHeight(8);
        popup->addCharacterIconScrollView(createIcons(spent));
        popup->addTextAreaTitle(text::CONFIRM_POPUP_TITLE);
    }
    popup->resizeHeight();
    screen.popups().show(popup, no);
}

void addHelpButton(RZNormalScene& screen) {
    constexpr engine::Point kPlace{204, 412};
    RZMenuItemSprite* help =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(rzlayout::common::BUTTON_HELP_SIMPLE);
    help->setPosition(kPlace);
    help->setCallback([&screen] {
        constexpr int kCategory = 1;
        if (screen.isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        if (auto* popup = UtilityForHelp::HelpPopupLayer::create(
                kCategory, ScreenPopups::BUTTON_PRIORITY, {}, {.size = {305, 430}})) {
            screen.popups().add(popup);
        }
    });
    screen.getBaseLayer()->addChild(
        UtilityForLayout::packageCommonButton(help, TouchPriority::LIST), 1);
}

}  // namespace AutoReinforceQuestions
