#include "ui/errand/ErrandMascot.h"

#include "data/errand/ErrandBook.h"
#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/footer_deck.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::footer_deck;

ErrandMascot* ErrandMascot::create(RZNormalScene& screen) {
    return RZAppConfig::getInstance().enableTobbleErrand ? engine::make<ErrandMascot>(screen)
                                                         : nullptr;
}

bool ErrandMascot::init(RZNormalScene& screen) {
    m_screen = &screen;
    const bool isBeginner = UserDataManager::getInstance().isBeginner();
    const auto play = [this](const char* file, const rzlayout::Layout& layout) {
        RZSSPlayer* player = UtilityForLayout::safeCreateForSSPlayer(file);
        player->setPosition(layout.getPoint());
        player->play();
        addChild(player);
        return player;
    };
    play(isBeginner ? "dailymission_worldmap_rookie_balloon.ssd"
                    : "dailymission_worldmap_balloon.ssd",
         TOBBLE_ERRAND_RECT);
    m_newMark = play("worldmap_special_pop_new.ssd", TOBBLE_ERRAND_NEW_RECT);
    if (isBeginner) {
        play("dailymission_icon_yubi_anim.ssd", TOBBLE_ERRAND_GUIDE_RECT);
    }
    const engine::Rect area = TOBBLE_ERRAND_TOUCH_RECT.getRect();
    Node* room = Node::create();
    room->setContentSize(area.size());
    auto* item = RZMenuItemSprite::create(room);
    item->setAnchorPoint({});
    item->setPosition(area.origin());
    item->setCallback([this] { pressed(); });
    RZMenu* menu = RZMenu::createWithItem(item);
    menu->setPosition({});
    menu->setTouchPriority(TouchPriority::LIST);
    addChild(menu);
    return Node::init();
}

void ErrandMascot::onEnter() {
    Node::onEnter();
    m_newMark->setVisible(ErrandBook::getInstance().hasNews());
}

void ErrandMascot::pressed() {
    if (m_screen->isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    if (RZSceneBase* errands = ScreenEntries::errands.create(ErrandEntrance::Anywhere, false)) {
        m_screen->pushScene(errands);
    }
}
