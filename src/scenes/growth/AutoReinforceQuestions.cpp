/*
 * Leads the player through the popups before an automatic power-up. askForCategory offers three
 * categories, and the chosen one goes to the shared manager, which creates its recipes; if there
 * are any, the scene with the plan follows, otherwise a second popup offers other ways on. confirm
 * is called later, from that plan: it lists who is spent and at what cost, and puts a warning in
 * between if the manager names characters for it. The callback of the caller runs only after the
 * last yes.
 */
#include "scenes/growth/AutoReinforceQuestions.h"

#include "framework/core/TextFormat.h"
#include "scenes/growth/AutoReinforceScene.h"
#include "sound/SoundManager.h"
#include "text/auto_reinforce.h"
#include "text/reinforce_confirm.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/common.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/WaysOut.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

using Manager = AutoReinforceManager;
using Characters = std::vector<ReinforceResult::Character>;
namespace text = rzresource::auto_reinforce;

namespace AutoReinforceQuestions {
namespace {

// Holds the name by reference, so the text must live at least as long as the answer. The callers
// here pass named resources, not temporaries.
struct Answer {
    const rzresource::StringResource& name;
    std::function<void()> action;
};

void ask(RZNormalScene& screen, const rzresource::StringResource& question,
         const std::vector<Answer>& answers) {
    Popup popup{.title = text::AUTO_REINFORCE_POPUP_TITLE,
                .rows = {8, question},
                .buttons = {Popup::close()}};
    // Each answer gets a row of its own below the question, in the order of the list; the close
    // button stays apart from them.
    for (const Answer& answer : answers) {
        popup.add({8, PopupRow::buttons({{.label = answer.name,
                                          .then = answer.action,
                                          .size = RZCommonButton::BUTTON_MEDIUM_LARGE}})});
    }
    screen.popups().show(popup);
}

void choose(RZNormalScene& screen, AUTO_REINFORCE_CATEGORY category) {
    using Scene = AutoReinforceScene;
    Manager& manager = Manager::getInstance();
    // The category is set before the recipes are created, and the check for recipes comes after
    // both, so that it speaks about this choice and not about an earlier one.
    manager.category = category;
    // Needed for the list of groups that are kept out as well.
    manager.createAutoReinforceRecipes();
    if (manager.existsAutoReinforceRecipes()) {
        screen.replaceScene(new Scene(Scene::List::Plan));
        return;
    }
    // Nothing can be powered up in this category. Instead of a dead end the player gets two ways
    // on: the groups that are kept out, or the sale of characters.
    ask(screen, text::AUTO_REINFORCE_DESCRIPTION_NOT_EXIST,
        {{text::AUTO_REINFORCE_BUTTON_EXCLUDE_GROUP,
          [&screen] { screen.replaceScene(new Scene(Scene::List::KeptOut)); }},
         {text::AUTO_REINFORCE_BUTTON_SELL_CHARACTER,
          [&screen] { WaysOut::leave(screen, WayOut::CharacterSale); }}});
}

PopupRow createIcons(const Characters& characters) {
    RZPopupWindow::Items icons;
    for (const auto& character : characters) {
        icons.push_back(UtilityForCharacter::createIconWithCounts(*character));
    }
    return PopupRow::characters(icons);
}

// Warns the player of materials that he may miss.
void warn(RZNormalScene& screen, const Characters& precious, std::function<void()> yes) {
    namespace confirm = rzresource::reinforce_confirm;
    // The callback moves into the yes button, so that no other answer can set it off.
    screen.popups().show(
        {.title = confirm::ALERT,
         .isWarning = true,
         .rows = {createIcons(precious), 8, PopupRow::red(text::ALERT_POPUP_DESCRIPTION), 8,
                  confirm::CCONFIRM_TEXT},
         .buttons = {Popup::yes(std::move(yes)), Popup::no()}});
}

}  // namespace

void askForCategory(RZNormalScene& screen) {
    // Makes the action for one category. The inner lambda keeps the category by value, because it
    // runs when a button is pressed and this call is over by then.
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
    // Comes before the characters and the cost are read, so that the icons, their number and the
    // sum in the popup all belong to the same state.
    manager.updateWithinCrell();
    const Characters spent = manager.getConsumeCharacters();
    // With nobody to spend there is nothing to run: the player is told so, and yes is never
    // called.
    if (spent.empty()) {
        screen.popups().show({.title = words::ALERT,
                              .isWarning = true,
                              .rows = {8, words::SHORT_OF_MONEY_STR},
                              .buttons = {Popup::ok()}});
        return;
    }
    // Runs yes at once or puts the warning before it, so the player confirms once or twice. Who
    // deserves a warning is asked only when the button is pressed.
    const auto goOn = [&screen, yes = std::move(yes)] {
        const Characters precious = Manager::getInstance().getDisplayAlertCharacters();
        precious.empty() ? yes() : warn(screen, precious, yes);
    };
    screen.popups().show(
        {.title = text::CONFIRM_POPUP_TITLE,
         .rows = {createIcons(spent), 8,
                  formatText(text::CONFIRM_POPUP_DESCRIPTION.get(), spent.size()), 4,
                  formatText(words::NEEDED_MONEY.get(), manager.getTotalConsumeCost())},
         .buttons = {{.label = text::AUTO_REINFORCE_BUTTON_CANCEL, .isBack = true},
                     {words::DO_REINFORCE, goOn}}});
}

void addHelpButton(RZNormalScene& screen) {
    constexpr engine::Point kPlace{204, 412};
    RZMenuItemSprite* help =
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(rzlayout::common::BUTTON_HELP_SIMPLE);
    help->setPosition(kPlace);
    help->setCallback([&screen] {
        constexpr int kCategory = 1;
        // A press is ignored while the screen is busy, so that no help opens in the middle of
        // something else.
        if (screen.isBusy()) {
            return;
        }
        SoundManager::playTapSE();
        // The popup is added only if create has returned one; otherwise the press has no further
        // effect.
        if (auto* popup = UtilityForHelp::HelpPopupLayer::create(
                kCategory, ScreenPopups::BUTTON_PRIORITY, {}, {.size = {305, 430}})) {
            screen.popups().add(popup);
        }
    });
    screen.addLayerAboveSceneTitle(
        UtilityForLayout::packageCommonButton(help, TouchPriority::LIST));
}

}  // namespace AutoReinforceQuestions
