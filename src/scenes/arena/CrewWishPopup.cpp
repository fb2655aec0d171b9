/*
 * Asks for a type or an attribute and for a way to make a crew, and hands both to the caller as a
 * Wish. The signs and the two buttons share one Choice: a tap on a sign stores its number there
 * and enables the buttons, and a tap on a button adds the mode, closes the popup and passes the
 * wish on. The callbacks own the Choice together, so it lives as long as they do.
 */
#include "scenes/arena/CrewWishPopup.h"

#include <memory>

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace text = rzresource::zurovez_eraro_deck_edit;
using AutomaticCrews::Wish;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// The order matters: createSigns numbers the pictures from 1, and that number becomes the
// attribute of the wish.
constexpr const char* kAttributes[] = {
    "filter_attribute_power.png", "filter_attribute_technical.png", "filter_attribute_speed.png",
    "filter_attribute_heart.png", "filter_attribute_intellect.png"};
// Also the index of the first attribute among the signs, as the types are created first.
constexpr int kTypes = 8;

// One choice among all signs; until then no crew can be made.
struct Choice {
    Wish wish;
    // Plain pointers: the signs own the Choice through their callbacks, and owning them in return
    // would keep both alive for good.
    std::vector<RZMenuItemSprite*> signs;
    std::vector<RZCommonButton*> ways;

    // Callers set one of attribute and type and leave the other at 0. With chosen null no sign
    // matches, so the signs are dimmed and the ways disabled, which is the state at the start.
    void choose(const RZMenuItemSprite* chosen, int attribute, int type) {
        constexpr uint8_t kDim = 90;
        wish.attribute = attribute;
        wish.type = type;
        for (RZMenuItemSprite* const sign : signs) {
            UtilityForKorvel::setAllOpacity(sign, sign == chosen ? 255 : kDim);
        }
        for (RZCommonButton* const way : ways) {
            way->setEnabled(chosen != nullptr);
        }
    }
};

std::vector<engine::MenuItem*> createSigns(const std::vector<std::string>& pictures, bool isTypes,
                                           const std::shared_ptr<Choice>& choice) {
    std::vector<engine::MenuItem*> items;
    for (const std::string& picture : pictures) {
        RZMenuItemSprite* sign = RZMenuItemSprite::create(safeCreateForCCSprite(picture));
        // Counts within this call, while choice->signs runs on over both calls. The third
        // attribute gets number 3 and gives a wish with attribute 3 and type 0, though it stands
        // at index 10 of the signs.
        const int number = static_cast<int>(items.size()) + 1;
        sign->setTapGuardEnabled(false);
        sign->setCallback([choice, sign, number, isTypes] {
            SoundManager::playTapSE();
            choice->choose(sign, isTypes ? 0 : number, isTypes ? number : 0);
        });
        choice->signs.push_back(sign);
        items.push_back(sign);
    }
    return items;
}

void addSigns(RZPopupWindow& popup, const std::vector<engine::MenuItem*>& signs,
              const char* title) {
    constexpr size_t kColumns = 5;
    constexpr float kGap = 8;
    popup.addButtonsFromTopLeft(signs, kGap, kColumns, engine::Node::kNoTag, {0.5f, 0.5f});
    // What is left for the last row stands in its middle.
    const size_t left = signs.size() % kColumns;
    // With 8 signs in 5 columns 3 are left, so signs 5 to 7 move by (5 - 3) / 2 = 1 step to the
    // right. 5 signs fill their row and stay. More signs than columns also means that signs[1]
    // exists.
    if (left > 0 && signs.size() > kColumns) {
        const float step = signs[1]->getPositionX() - signs[0]->getPositionX();
        const engine::Point shift{static_cast<float>(kColumns - left) * step / 2, 0};
        for (size_t i = signs.size() - left; i < signs.size(); ++i) {
            signs[i]->setPosition(signs[i]->getPosition() + shift);
        }
    }
    // The popup is filled from its foot upwards, so the separator with its title comes after the
    // signs that it stands above.
    popup.addHeight(8);
    engine::Sprite* separator = safeCreateForCCSprite("sort_separator.png");
    const engine::Size size = separator->getContentSize();
    engine::Sprite* label = safeCreateForCCSprite(title);
    label->setPosition({size.width / 2 - 8, size.height / 2 - 3});
    separator->addChild(label);
    popup.addItem(separator);
    popup.addHeight(8);
}

engine::Node* createExplanation() {
    constexpr float kMargin = 4;
    engine::Sprite* strip = safeCreateForCCSprite("ZurovezEraro_deckedit_randomorg_marquee_bg.png");
    const engine::Size size = strip->getContentSize();
    // The margin is taken off on both sides: a strip 300 wide leaves 292 for the words.
    RZSlideText* words = RZSlideText::create(text::AUTO_EDIT_POPUP_SCROLL_TEXT,
                                             {.width = static_cast<int>(size.width - 2 * kMargin),
                                              .height = static_cast<int>(size.height)});
    words->setPosition({kMargin, 0});
    words->startInnerScheduler();
    strip->addChild(words);
    return strip;
}

}  // namespace

CrewWishPopup::Buttons CrewWishPopup::show(RZNormalScene& screen,
                                           std::function<void(const Wish&)> chosen) {
    const auto choice = std::make_shared<Choice>();
    const auto close = screen.popups().closing();
    // Used only within show, so it may refer to local variables. The callback runs later and takes
    // copies, apart from the screen, which must outlive the popup.
    const auto createWay = [&](const char* picture, Wish::Mode mode) {
        RZCommonButton* way =
            RZCommonButton::createImageButton(picture, RZCommonButton::BUTTON_MEDIUM);
        way->setCallback([&screen, choice, chosen, mode] {
            choice->wish.mode = mode;
            // closing returns a function, which is called at once. The wish is copied into it, so
            // chosen gets it as it was at the tap.
            screen.popups().closing([chosen, wish = choice->wish] { chosen(wish); })();
        });
        choice->ways.push_back(way);
        return way;
    };
    std::vector<std::string> types;
    for (int type = 1; type <= kTypes; ++type) {
        types.push_back(formatText("filter_type_icn_%d.png", type));
    }

    // From here on the parts go in from the bottom to the top, from the button that leads back to
    // the title.
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(ScreenPopups::BUTTON_PRIORITY);
    popup->addButton(text::AUTO_EDIT_POPUP_BACK_BTN_TEXT, close);
    popup->addHeight(8);
    popup->addItem(createExplanation());
    popup->addHeight(8);
    popup->addTwoButtons(
        {createWay("ZurovezEraro_deckedit_randomorg_btn_combat.png", Wish::Mode::Powerful),
         createWay("ZurovezEraro_deckedit_randomorg_btn_random.png", Wish::Mode::Recommended)});
    popup->addHeight(8);
    // The types must come before the attributes, or signs[kTypes] below would be another sign.
    addSigns(*popup, createSigns(types, true, choice), "filter_type_text.png");
    addSigns(*popup, createSigns({std::begin(kAttributes), std::end(kAttributes)}, false, choice),
             "filter_attribute_text.png");
    popup->addTextArea(text::AUTO_EDIT_POPUP_TEXT, FontCodes::FONT_COLOR_NORMAL,
                       FontCodes::FONT_PATTERN_8);
    popup->addHeight(8);
    popup->addTitle(text::AUTO_EDIT_POPUP_TITLE);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    // Only now do the signs and ways exist that this dims and disables.
    choice->choose(nullptr, 0, 0);
    screen.popups().show(popup, close);
    // The first attribute and the powerful way, for a caller that needs to find these two buttons.
    return {choice->signs[kTypes], choice->ways.front()};
}
