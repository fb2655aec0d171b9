/*
 * Builds a dialog with a close button and four banners to tap: one for the challenge rewards and
 * three for the ranking rewards of the phases. A banner's tap pushes a rewards scene with the list
 * that belongs to it, wrapped by the popups' closing(). The stage number from the caller decides
 * which of the phase banners gets a glow and a balloon. Nothing is kept between calls, but the
 * taps refer to the screen, so it has to outlive the dialog.
 */
#include "scenes/arena/RewardOverview.h"

#include "data/arena/ArenaSeason.h"
#include "db/models/master/arena/MstZurovezEraroModel.h"
#include "engine/Sprite.h"
#include "scenes/ranking/RewardPages.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/CCMask.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::zurovez_eraro_top;
using engine::Node;
using engine::Size;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// The parent gets the package around the button, not the button itself. The button is returned so
// that the caller can hang pictures on it.
RZMenuItemSprite* addButton(Node* parent, const rzlayout::Layout& place,
                            const std::function<void()>& tap) {
    RZMenuItemSprite* button = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(place);
    button->enableTapAnimation();
    button->setCallback(tap);
    parent->addChild(UtilityForLayout::packageCommonButton(button, ScreenPopups::BUTTON_PRIORITY));
    return button;
}

void addPicture(Node* parent, const char* file, const engine::Point& place) {
    Sprite* picture = safeCreateForCCSprite(file);
    picture->setPosition(place);
    parent->addChild(picture);
}

// A character of the season looks out of the banner.
void decorateChallenges(Node* banner, const MstZurovezEraroModel& season) {
    constexpr float kCorner = 14;
    constexpr engine::Point kWindow{5, 16};
    Sprite* mask = Sprite::create("ZurovezEraro_top_reward_challenge_mask.png");
    Sprite* figure = Sprite::create(UtilityForCharacter::getCharacterLiteSkillFilename(
        static_cast<int>(season.challengeRewardButtonCharacterId)));
    // If either picture can't be loaded, the window is left out and the banner still gets its
    // words and ornaments.
    if (mask && figure) {
        // The figure is made as high as the mask: a mask of 100 and a figure of 400 give a scale
        // of 0.25, for the width too, so its proportions stay.
        figure->setScale(mask->getContentSize().height / figure->getContentSize().height);
        figure->setAnchorPoint({0, 0});
        CCMask* window = CCMask::create(mask, figure);
        window->setAnchorPoint({0, 0});
        window->setPosition(kWindow);
        banner->addChild(window);
    }
    Sprite* board = UtilityForLayout::createSpriteFromRZLayout(
        DIALOG_CHALLENGE_REWARD_BANNER_BACKGROUND_TXT_BG);
    RZSlideText* words = RZSlideText::create(season.challengeRewardButtonDescription,
                                             DIALOG_CHALLENGE_REWARD_BANNER_BACKGROUND_TXT);
    words->startInnerScheduler();
    board->addChild(words);
    banner->addChild(board);
    // The ornaments stand 14 in from two opposite corners. On a banner of 300 by 100 they are at
    // {14, 86} and {286, 14}.
    const Size size = banner->getContentSize();
    addPicture(banner, "ZurovezEraro_top_reward_challenge_ornament_lefttop.png",
               {kCorner, size.height - kCorner});
    addPicture(banner, "ZurovezEraro_top_reward_challenge_ornament_rightbottom.png",
               {size.width - kCorner, kCorner});
}

void markAsRunning(Node* banner, const char* glow) {
    const Size size = banner->getContentSize();
    addPicture(banner, glow, {size.width / 2, size.height / 2});
    Sprite* balloon = safeCreateForCCSprite("ZurovezEraro_top_reward_balloon.png");
    balloon->setPosition({15, size.height});
    banner->addChild(balloon);
    UIAnimation::keepHighlight(balloon, {0, 6});
}

}  // namespace

void RewardOverview::show(RZNormalScene& screen, const MstZurovezEraroModel& season, int stageNum) {
    const auto close = screen.popups().closing();
    // The tab is captured by value, because the callback runs long after this call has returned.
    const auto open = [&screen](ArenaRewardsTab list) {
        return screen.popups().closing(
            [&screen, list] { screen.pushScene(new RewardsScene(RewardPages::arena(list))); });
    };
    Sprite* dialog = UtilityForLayout::createSpriteFromRZLayout(DIALOG_REWARD_SHOW_BACKGROUND);
    addButton(dialog, DIALOG_REWARD_SHOW_CLOSE_BUTTON, close);
    decorateChallenges(addButton(dialog, DIALOG_CHALLENGE_REWARD_BANNER_BACKGROUND,
                                 open(ArenaRewardsTab::Challenges)),
                       season);
    // A qualifying stage is one from 1 up to just below EXHIBITION, and these stages share one
    // banner. Stage number 0 fits none of the rows, so no banner is marked then.
    const struct {
        const rzlayout::Layout& place;
        const char* glow;
        bool isRunning;
        ArenaRewardsTab list;
    } phases[] = {
        {DIALOG_RANKING_REWARD_BUTTON_1, "ZurovezEraro_top_reward_banner_now01.png",
         stageNum == ArenaSeason::FINAL, ArenaRewardsTab::Final},
        {DIALOG_RANKING_REWARD_BUTTON_2, "ZurovezEraro_top_reward_banner_now02.png",
         stageNum == ArenaSeason::EXHIBITION, ArenaRewardsTab::Exhibition},
        {DIALOG_RANKING_REWARD_BUTTON_3, "ZurovezEraro_top_reward_banner_now02.png",
         stageNum > 0 && stageNum < ArenaSeason::EXHIBITION, ArenaRewardsTab::Qualifying},
    };
    for (const auto& phase : phases) {
        RZMenuItemSprite* banner = addButton(dialog, phase.place, open(phase.list));
        if (phase.isRunning) {
            markAsRunning(banner, phase.glow);
        }
    }
    screen.popups().show(dialog, close);
}
