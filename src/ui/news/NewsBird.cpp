/*
 * Runs the bird's round on the world map, driven by marks in its animations: land() plays the
 * arrival, landed() unlocks the button, a tap goes through takeOff() to showNotices(), and closing
 * the notices leads back to land(). The enabled state of m_button tells whether the bird can be
 * tapped. The balloon lives beside that round: showBalloon() starts the updates that watch for the
 * screen's departure, and removeBalloon() ends them.
 */
#include "ui/news/NewsBird.h"

#include "data/quest/QuestDataManager.h"
#include "db/models/Rows.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/AppInformationModel.h"
#include "engine/Actions.h"
#include "framework/core/TextFormat.h"
#include "framework/core/WeakPointer.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/animation/UIAnimation.h"
#include "ui/layout/footer_deck.h"
#include "ui/news/NoticesLayer.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

using namespace rzlayout::footer_deck;

namespace {

enum Depth { BIRD, BALLOON, BUTTONS };

// The last one about an island that he has still to discover, before all an important one.
AppInformationModel findNewArea() {
    // Later matches overwrite earlier ones, so of matches in categories 1, 1 and 3 the one in 3
    // wins. Without a match the default row comes back, and showBalloon() checks its areaId.
    AppInformationModel found;
    for (const auto& notice : findRows<AppInformationModel>(AppInformationModel::AreaId > 0)
                                  .orderBy(AppInformationModel::Category)
                                  .all()) {
        const int area = notice.areaId;
        if (!MstAreaModel::isVoyageArea(area) && !QuestDataManager::isAreaHaveBeenTo(area)) {
            found = notice;
        }
    }
    return found;
}

}  // namespace

NewsBird* NewsBird::create(RZNormalScene& screen) {
    return engine::make<NewsBird>(screen);
}

bool NewsBird::init(RZNormalScene& screen) {
    m_screen = &screen;
    // Has to exist before land(), which disables it at once.
    m_button = UtilityForLayout::createBlankRZMenuFromRZLayout(
        PLIMSEY, [this] { takeOff(); }, kNoTag, TouchPriority::LIST);
    addChild(m_button, BUTTONS);
    land();
    return Node::init();
}

void NewsBird::land() {
    m_button->setEnabled(false);
    m_bird = UtilityForLayout::safeCreateForSSPlayer("world_map_plim_sey_anim.ssd");
    m_bird->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(m_bird, BIRD);
    // Without the mark no callback would come, and the button would stay disabled.
    if (m_bird->getFrameNoOfTag("startloop") == -1) {
        landed();
    } else {
        m_bird->setCallbackWithTag("startloop", [this](Node*) {
            // A loop can pass the mark again; an enabled button shows that this landing is already
            // done.
            if (!m_button->isEnabled()) {
                landed();
            }
        });
    }
}

void NewsBird::landed() {
    m_button->setEnabled(true);
    showBalloon();
}

void NewsBird::showBalloon() {
    const AppInformationModel notice = findNewArea();
    // Area 7 gives island_map_0007_t.png; without that file there is no balloon.
    const std::string island = formatText("island_map_%04d_t.png", notice.areaId.value());
    if (notice.areaId < 1 || !UtilityForFile::isExistFile(island) || m_balloon) {
        return;
    }
    m_noticeId = notice.inforamtionId;
    m_balloon = Node::create();
    RZSSPlayer* picture = RZSSPlayer::create(PLIMSEY_BALLOON.getFilename(), 0,
                                             {{"newisland_icon_dummy.png", island}});
    if (picture) {
        picture->setPosition(PLIMSEY_BALLOON.getCenterPoint());
        // Goes in before the menu, since openBalloon() swells the first child.
        m_balloon->addChild(picture);
    }
    m_balloon->addChild(UtilityForLayout::createBlankRZMenuFromRZLayout(
        BALLOON_TAP_RECT, [this] { openBalloon(); }, kNoTag, TouchPriority::LIST));
    addChild(m_balloon, BALLOON);
    scheduleUpdate();
}

// The balloon fades as the player leaves the screen, while the bird goes along.
void NewsBird::update(float) {
    if (m_screen->isUnderWay()) {
        removeBalloon();
    }
}

void NewsBird::removeBalloon() {
    unscheduleUpdate();
    // The member is cleared first, so a second call finds nothing, and the fading node is removed
    // through the captured pointer even if a new balloon has been made meanwhile.
    if (Node* const balloon = std::exchange(m_balloon, nullptr)) {
        UIAnimation::fadeOutAll(balloon,
                                engine::Call::create([balloon] { balloon->removeFromParent(); }));
    }
}

void NewsBird::openBalloon() {
    // A balloon can still be tapped while it fades.
    if (!m_balloon || m_screen->isBusy() || m_screen->isUnderWay()) {
        return;
    }
    constexpr float kSwollen = 1.2f;
    SoundManager::playTapSE();
    UIAnimation::buttonPushActionWithScale(m_balloon->getChildren().front(), kSwollen,
                                           engine::Call::create([this] { removeBalloon(); }));
    m_screen->popups().add(NoticesLayer::createForNotice(*m_screen, m_noticeId));
}

void NewsBird::takeOff() {
    if (m_screen->isBusy() || m_screen->isUnderWay()) {
        return;
    }
    SoundManager::playTapSE();
    m_button->setEnabled(false);
    removeBalloon();
    removeChild(m_bird);
    m_bird = UtilityForLayout::safeCreateForSSPlayer("tap_plim_sey_anim.ssd");
    m_bird->setPosition(UtilityForKorvel::getGameWindowCenter());
    addChild(m_bird, BIRD);
    if (m_bird->getFrameNoOfTag("warp") == -1) {
        showNotices();
    } else {
        m_bird->setCallbackWithTag("warp", [this](Node* bird) {
            // The animation may begin anew, and pass its mark again.
            if (bird->isVisible()) {
                // Hidden and not removed, as this runs inside the bird's own callback. The node
                // goes when the notices are closed.
                bird->setVisible(false);
                showNotices();
            }
        });
    }
}

void NewsBird::showNotices() {
    m_screen->popups().add(NoticesLayer::create(*m_screen, whileAlive(this, [this] {
        // Must come before land(), which puts a new bird into m_bird; the old one would otherwise
        // remain as a child.
        removeChild(m_bird);
        land();
    })));
}
