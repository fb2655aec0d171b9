/*
 * Shows a fixed set of explaining pictures as one scrollable column and leads back to the services
 * page of the account menu. The road by which the player came is handed on, and it also decides
 * how far down the column reaches.
 */
#include "scenes/menu/AboutMoveScene.h"

#include <algorithm>

#include "engine/Sprite.h"
#include "scenes/menu/AccountMenuScene.h"
#include "sound/SoundManager.h"
#include "text/misc_menu.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"

void AboutMoveScene::initAppearance() {
    using namespace rzresource::misc_menu;
    constexpr float kWidth = 310;
    constexpr float kTop = 375;
    addFrame();
    setSceneLongTitleWithBackButton(ABOUT_CHANGING_MOBILE_MODEL, true);

    engine::Node* column = engine::Node::create();
    const rzresource::ImageResource* const pictures[] = {
        &MIGRATION_TEXT_WARNING, &MIGRATION_TEXT_ID_PASS, &MIGRATION_TEXT_GOOGLE,
        &MIGRATION_TEXT_SNS, &MIGRATION_TEXT_MTID};
    // The pictures are put together from below.
    engine::Size size;
    // Each picture stands on the height gathered so far: with heights of 100 and 80 they lie at 0
    // and 100, and the column is 180 high. The last in the list is therefore the topmost.
    for (const auto* const name : pictures) {
        engine::Sprite* picture = UtilityForLayout::safeCreateForCCSprite(*name);
        picture->setAnchorPoint({0, 0});
        picture->setPosition({0, size.height});
        column->addChild(picture);
        size.width = std::max(size.width, picture->getContentSize().width);
        size.height += picture->getContentSize().height;
    }
    column->setContentSize(size);
    // The top edge stays at 375 either way; only the height changes, 375 from the title and 325
    // otherwise.
    const float bottom = road() == MenuRoad::Title ? 0 : 50;
    LTScrollView* view = UtilityForScroll::createScrollView({kWidth, kTop - bottom}, column);
    view->setAnchorPoint({0, 0});
    view->setPosition({5, bottom});
    getBaseLayer()->addChild(view);
}

void AboutMoveScene::backButtonPressed() {
    SoundManager::playTapSE();
    replaceScene(new AccountMenuScene(AccountPage::Services, road()));
}
