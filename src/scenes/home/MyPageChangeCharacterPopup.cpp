/*
 * Builds a dialog with five framed icons and a close button, all in one menu. The places come from
 * getHomePlaces() once, in init(); a later change of them doesn't show here. The popup changes
 * nothing itself: a tap hands the place's number to one callback and the close button calls the
 * other, so storing a choice and removing the popup is left to them.
 */
#include "scenes/home/MyPageChangeCharacterPopup.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/HomeCharacters.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/mypage.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/layout/mypage.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using engine::Sprite;
using namespace rzlayout::mypage;

namespace {

constexpr float kIconScale = 0.86f;

// Place 0 lies in the middle: from frame 1 to frame 5 the places are 3, 1, 0, 2, 4. The place must
// be 0 to 4, as nothing checks it.
const rzlayout::Layout& frameOf(int place) {
    static const rzlayout::Layout* const frames[] = {
        &HOME_EDIT_POPUP_CHARA_3_ICON_FRAME, &HOME_EDIT_POPUP_CHARA_2_ICON_FRAME,
        &HOME_EDIT_POPUP_CHARA_4_ICON_FRAME, &HOME_EDIT_POPUP_CHARA_1_ICON_FRAME,
        &HOME_EDIT_POPUP_CHARA_5_ICON_FRAME};
    return *frames[place];
}

RZCharacterIconSprite* createIcon(const CharacterDataLite& character) {
    RZCharacterIconSprite* icon = RZCharacterIconSprite::createAsChosen(character);
    icon->addPlusNumber();
    icon->addTeamSkillCount();
    icon->addLimitBreakSequenceIcon();
    icon->addPotentialSkillsLevelMaxFrame();
    icon->addCanExceedAttributeIcon();
    icon->addCanExceedTypeIcon();
    icon->addCanExceedMultipleIcon();
    icon->showTypeIcon(true);
    icon->addEffectPencilIcon();
    return icon;
}

}  // namespace

MyPageChangeCharacterPopup* MyPageChangeCharacterPopup::create(
    std::function<void(int place)> chosen, std::function<void()> close, int priority) {
    return engine::make<MyPageChangeCharacterPopup>(chosen, close, priority);
}

bool MyPageChangeCharacterPopup::init(const std::function<void(int place)>& chosen,
                                      const std::function<void()>& close, int priority) {
    Sprite* dialog = UtilityForLayout::safeCreateForCCSprite(HOME_EDIT_POPUP.getFilename());
    dialog->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(dialog);

    RZMenu* menu = RZMenu::create();
    // At the origin, so the layouts' screen positions hold for the items as they are.
    menu->setPosition({});
    menu->setTouchPriority(priority);
    const HomePlaces places = getHomePlaces();
    for (int place = 0; place < std::ssize(places); ++place) {
        Sprite* frame = UtilityForLayout::safeCreateForCCSprite(frameOf(place).getFilename());
        const engine::Point middle{frame->getContentSize().width / 2,
                                   frame->getContentSize().height / 2};
        // An id of 0 is an empty place. It, or a character that can't be made, leaves the frame
        // without an icon, but the frame can still be tapped.
        const auto character =
            places[place] ? CharacterDataFactory::createHoldCharacter(places[place]) : nullptr;
        if (RZCharacterIconSprite* icon = character ? createIcon(*character) : nullptr) {
            icon->setPosition(middle);
            frame->addChild(icon);
        }
        // After a tap the item bounces back to full size, so the smaller frame lies inside.
        engine::Node* const face = engine::Node::create();
        // The face has the size that is seen: a frame 100 wide gives 86.
        face->setContentSize(frame->getContentSize() * kIconScale);
        frame->setScale(kIconScale);
        frame->setPosition(UtilityForKorvel::getNodeCenter(face->getContentSize()));
        face->addChild(frame);
        RZMenuItemSprite* item = RZMenuItemSprite::create(face);
        item->enableTapAnimation();
        item->setPosition(frameOf(place).getCenterPoint());
        // Both are copied, since "chosen" is a reference that may be gone by the time of the tap.
        item->setCallback([chosen, place] {
            SoundManager::playTapSE();
            chosen(place);
        });
        menu->addChild(item);
    }
    RZCommonButton* button = RZCommonButton::createMediumButton(
        rzresource::mypage::HOME_EDIT_POPUP_CLOSE_STR, RZCommonButton::BUTTON_BROWN,
        FontCodes::FONT_COLOR_NORMAL, &HOME_EDIT_POPUP_CLOSE_BUTTON);
    button->setCallback(close);
    menu->addChild(button);
    addChild(menu);
    return true;
}
