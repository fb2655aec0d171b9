#include "ui/errand/ErrandMascot.h"

#include "data/errand/ErrandBook.h"
#include "data/user/UserDataManager.h"
#include "db/models/RZAppConfig.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/errand/ErrandBalloon.h"
#include "ui/errand/FriendErrands.h"
#include "ui/layout/footer_deck.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using engine::Point;
using namespace rzlayout::footer_deck;

namespace {

// How it stands where there is less room.
struct Look {
    const char* figure;
    const char* beginnersFigure;
    float figureScale = 1;
    float markScale = 1;
    Point figureShift;
    Point markShift;
    Point fingerShift;
};

const Look kUsual{"dailymission_worldmap_balloon.ssd", "dailymission_worldmap_rookie_balloon.ssd"};
const Look kSmall{"dailymission_worldmap_spisland_balloon.ssd",
                  "dailymission_worldmap_rookie_spisland_balloon.ssd",
                  1.0714f,
                  0.75f,
                  {0, 12},
                  {0, 7},
                  {-17, 16}};

}  // namespace

ErrandMascot* ErrandMascot::create(RZNormalScene& screen, Place place) {
    return RZAppConfig::getInstance().enableTobbleErrand ? engine::make<ErrandMascot>(screen, place)
                                                         : nullptr;
}

bool ErrandMascot::init(RZNormalScene& screen, Place place) {
    constexpr float kFingerAfter = 2;
    m_screen = &screen;
    const bool isBeginner = UserDataManager::getInstance().isBeginner();
    const Look& look = place == Place::Island ? kSmall : kUsual;
    play(isBeginner ? look.beginnersFigure : look.figure,
         TOBBLE_ERRAND_RECT.getPoint() + look.figureShift, look.figureScale);
    m_newMark = play("worldmap_special_pop_new.ssd",
                     TOBBLE_ERRAND_NEW_RECT.getPoint() + look.markShift, look.markScale);
    if (isBeginner) {
        m_finger = play("dailymission_icon_yubi_anim.ssd",
                        TOBBLE_ERRAND_GUIDE_RECT.getPoint() + look.fingerShift, look.markScale);
        m_finger->setVisible(false);
        scheduleOnce(&ErrandMascot::pointAtIt, kFingerAfter);
    }
    if (place != Place::Home) {
        constexpr int kInFront = 2;
        addChild(ErrandBalloon::create(screen), kInFront);
    } else if (FriendErrands::areThere()) {
        play("friendmission_worldmap_mission_balloon.ssd", INVITATION_BUTTON_RECT.getCenterPoint(),
             1);
        addChild(UtilityForLayout::createBlankRZMenuFromRZLayout(
            INVITATION_BUTTON_RECT,
            [this] {
                if (!m_screen->isBusy()) {
                    SoundManager::playTapSE();
                    FriendErrands::show(*m_screen);
                }
            },
            kNoTag, TouchPriority::LIST));
    }
    addChild(UtilityForLayout::createBlankRZMenuFromRZLayout(
        TOBBLE_ERRAND_TOUCH_RECT, [this] { pressed(); }, kNoTag, TouchPriority::LIST));
    return Node::init();
}

RZSSPlayer* ErrandMascot::play(const char* file, const Point& position, float scale) {
    constexpr float kPopIn = 0.5f;
    RZSSPlayer* player = UtilityForLayout::safeCreateForSSPlayer(file);
    player->setPosition(position);
    addChild(player);
    UIAnimation::popIn(player, kPopIn, scale);
    return player;
}

void ErrandMascot::pointAtIt(float) {
    m_finger->setVisible(true);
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
