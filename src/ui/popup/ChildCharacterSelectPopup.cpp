/*
 * Lets the player choose between the two forms of a character. createPopup builds the window for
 * both kinds of choice: two icons with their marks, a message and a close button, all wired to the
 * caller's actions. The layer function wraps "chosen" and "closed" so that they first remove the
 * overlay, then builds the popup with the wrapped actions and puts it on a PopupOverlay with a way
 * back.
 */
#include "ui/popup/ChildCharacterSelectPopup.h"

#include "data/character/CharacterDataDetail.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/WeakPointer.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/character_decoration.h"
#include "ui/layout/common.h"
#include "ui/popup/PopupOverlay.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/SceneTitle.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForPopup::ChildCharacterChoice;
using UtilityForPopup::ChildMark;

namespace {

constexpr int kLayerPriority = TouchPriority::POPUP;
// Shared by the menus in the popup and the way back, and set one apart from the overlay's own
// priority so that the two aren't tied.
constexpr int kPriority = kLayerPriority - 1;

void addMark(RZCharacterIconSprite* icon, ChildMark mark) {
    using namespace rzlayout::character_decoration;
    const auto add = [icon](const rzlayout::Layout& picture, int zOrder) {
        Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(picture.getFilename());
        sprite->setPosition(UtilityForKorvel::getNodeCenter(icon->getContentSize()));
        icon->addChild(sprite, zOrder);
    };
    // An unmarked icon stays as it is. CostOver has its own picture, and each other mark gets
    // USED, so a new ChildMark needs a choice here. The second picture has the higher z-order and
    // lies over the mark.
    if (mark != ChildMark::None) {
        add(mark == ChildMark::CostOver ? COSTOVER : USED, 27);
        add(BLACK_FOR_VERSUS, 28);
    }
}

RZPopupWindow* createPopup(const ChildCharacterChoice& choice, const char* titleImage,
                           const std::string& message, float width) {
    const auto& children = choice.character.childCharacters;
    engine::NineSlice* panel =
        engine::NineSlice::create("character_select_vs_inner.png", {0, 0, 9, 9}, {4, 4, 1, 1});
    // There are two marks, so the character needs at least two child characters; with one or none
    // there is no popup. Child characters after the second are ignored.
    if (children.size() < choice.marks.size()) {
        return nullptr;
    }
    const float middle = width / 2;
    RZPopupWindow* popup = RZPopupWindow::createDecorationPopup({width, 168});
    popup->setPosition(UtilityForKorvel::getGameWindowCenter() - Point{0, 18});

    Sprite* title = UtilityForLayout::safeCreateForCCSprite(titleImage);
    title->setPosition({middle, popup->getContentSize().height + 3});
    popup->addChild(title);

    panel->setContentSize({152, 76});
    panel->setAnchorPoint({0.5f, 0.5f});
    panel->setPosition({middle, 114});
    popup->addChild(panel);
    const auto addMenu = [](Node* parent, engine::MenuItem* item) {
        RZMenu* menu = RZMenu::createWithItem(item);
        menu->setPosition({0, 0});
        menu->setTouchPriority(kPriority);
        parent->addChild(menu);
    };
    for (size_t i = 0; i < choice.marks.size(); ++i) {
        auto* icon = RZCharacterIconSprite::create(children[i]);
        icon->showTypeIcon(true);
        icon->showStyleIcon(true);
        icon->selfUpdate();
        addMark(icon, choice.marks[i]);
        // Runs when the icon is complete, mark included, so the caller can change or cover what
        // was set up here.
        if (choice.look) {
            choice.look(*icon);
        }
        RZMenuItemSprite* item = RZMenuItemSprite::create(icon);
        // The panel is 152 by 76, two squares of 76 side by side: 38 and 114 are their middles,
        // and 38 is half the height.
        item->setPosition({i == 0 ? 38.0f : 114.0f, 38});
        item->setTag(static_cast<int>(i));
        // A marked form can still be tapped. The mark is only a picture, so whoever handles
        // "chosen" has to check whether the form is allowed.
        item->setCallback(choice.chosen);
        item->setLongTapTarget(choice.heldLong);
        addMenu(panel, item);
    }

    using namespace rzlayout::common;
    RZSlideText* text = RZSlideText::create(message, PLEASE_SELECT_CHILD_CHARACTER);
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPositionX(middle);
    text->startInnerScheduler();
    popup->addChild(text);
    RZCommonButton* close = RZCommonButton::createMediumButton(
        rzresource::common::CLOSE, RZCommonButton::BUTTON_BROWN, FontCodes::FONT_COLOR_NORMAL,
        &PLEASE_SELECT_CHILD_CHARACTER_POPUP_CLOSE);
    close->setPositionX(middle);
    close->setCallback(choice.closed);
    addMenu(popup, close);
    return popup;
}

}  // namespace

// This and the function below differ only in title, message and width. They pass on the null of
// createPopup, and leave it to the caller's actions to take the popup away.
RZPopupWindow* UtilityForPopup::createVersusChildCharacterSelectPopup(
    const ChildCharacterChoice& choice) {
    return createPopup(choice, "character_select_vs_title.png",
                       rzresource::common::PLEASE_SELECT_CHARACTER, 210);
}

RZPopupWindow* UtilityForPopup::createMultipleChildCharacterSelectPopup(
    const ChildCharacterChoice& choice) {
    return createPopup(choice, "character_select_multiplecharacter_title.png",
                       rzresource::common::PLEASE_SELECT_START_CHARACTER, 262);
}

engine::Layer* UtilityForPopup::createVersusChildCharacterSelectLayer(ChildCharacterChoice choice) {
    // The actions are needed to build the popup, and the popup to build the overlay, so the
    // actions share this holder, which is filled once the overlay exists. It is weak, because the
    // overlay's own buttons keep these actions: a strong reference would form a cycle and keep the
    // overlay alive.
    const auto layer = std::make_shared<WeakPointer<PopupOverlay>>();
    const auto closing = [layer](const TapAction& then) {
        return [layer, then](engine::MenuItem* item) {
            SoundManager::playTapSE();
            // The item can be a descendant of the overlay and would go with it. This reference
            // keeps it alive until "then" has read it, for instance its tag.
            const engine::Ref<engine::MenuItem> kept = item;
            // With the overlay already gone, only the removal is skipped; "then" still runs.
            if (PopupOverlay* open = layer->get()) {
                open->removeFromParent();
            }
            then(item);
        };
    };
    // Has to happen before the popup is built, since its buttons get the actions there. "heldLong"
    // isn't wrapped, so a long tap leaves the layer open.
    choice.chosen = closing(choice.chosen);
    choice.closed = closing(choice.closed);
    RZPopupWindow* popup = createVersusChildCharacterSelectPopup(choice);
    if (!popup) {
        return nullptr;
    }
    // Here no item was tapped, so "closed" gets null and must not rely on an item.
    auto* overlay =
        PopupOverlay::create(popup, kLayerPriority, [back = choice.closed] { back(nullptr); });
    *layer = WeakPointer<PopupOverlay>(overlay);
    if (choice.backButton) {
        choice.backButton->enableTapAnimation();
        choice.backButton->setDelayQuickTap(true);
        // Replaces whatever the caller's button did before.
        choice.backButton->setCallback(choice.closed);
        overlay->addChild(UtilityForLayout::packageCommonButton(choice.backButton, kPriority));
    } else {
        overlay->addChild(
            UtilityForScene::createTitleAndBackButtonMenu("", choice.closed, {}, kPriority));
    }
    overlay->showPopup(nullptr);
    return overlay;
}
