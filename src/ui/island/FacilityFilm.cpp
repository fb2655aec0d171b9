/*
 * Plays the films of an island facility over a darkened screen and calls a continuation once they
 * are over. Both show functions hand that continuation to a new layer and give the layer to the
 * screen's popups. The work film waits for a tap or the back key, while the rise film ends with
 * its front animation, and both ways meet in end(). The figure helpers share the search for a
 * start mark.
 */
#include "ui/island/FacilityFilm.h"

#include <utility>

#include "data/island/MiningIslandDataManager.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/mining_island.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForFile.h"

using engine::Node;

void FacilityFilm::showWork(RZNormalScene& screen, int64_t facilityId, std::function<void()> then) {
    const std::string file = formatText("saisyujima_facility_pop_%03d_doing.ssd", facilityId);
    if (!UtilityForFile::isExistFile(file)) {
        then();
        return;
    }
    FacilityFilm* const film = engine::make<FacilityFilm>(std::move(then));
    if (RZSSPlayer* const work = film->add(file, 0)) {
        beginAt(*work, {"first_time"});
    }
    // Set only here, so a rise film swallows taps and the back key and can't be cut short.
    film->m_endsByTap = true;
    screen.popups().add(film);
}

void FacilityFilm::showRise(RZNormalScene& screen, const std::string& picture,
                            std::function<void()> then) {
    using namespace rzlayout::mining_island;
    constexpr float kRaised = 20;
    FacilityFilm* const film = engine::make<FacilityFilm>(std::move(then));
    screen.popups().add(film);
    RZSSPlayer* const back = film->add(REINFORCE_ANIM_BACK.getFilename(), 1);
    // Comes between the back and front animations, frozen at its mark, until the back one reaches
    // "refresh" and hides it. Without a back animation it stays up to the end.
    if (RZSSPlayer* const before = film->add(picture, 0)) {
        before->setPosition(before->getPosition() + engine::Point{0, kRaised});
        beginAt(*before, {"reinforce_head", "normal_head"});
        before->pause();
        if (back) {
            back->setCallbackWithTag("refresh", [before](Node*) { before->setVisible(false); });
        }
    }
    playToEnd(film->add(REINFORCE_ANIM_FRONT.getFilename(), 1), [film](Node*) { film->end(); });
}

RZSSPlayer* FacilityFilm::createFigure(const FacilityData& facility, int level) {
    RZSSPlayer* const figure = RZSSPlayer::create(facility.getPicture(level), 0);
    if (figure && facility.isBuilt()) {
        beginAt(*figure, {"normal_head"});
    } else if (figure) {
        figure->stop();
    }
    return figure;
}

void FacilityFilm::beginAt(RZSSPlayer& picture, std::initializer_list<const char*> marks) {
    for (const char* const mark : marks) {
        // The first mark found wins, and frame 0 counts as found. With none, the picture keeps its
        // own start.
        if (const int frame = picture.getFrameNoOfTag(mark); frame >= 0) {
            picture.specifyFrame(frame);
            return;
        }
    }
}

bool FacilityFilm::init(std::function<void()> then) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_then = std::move(then);
    setTouchPriority(TouchPriority::POPUP);
    addBlackLayer();
    return true;
}

RZSSPlayer* FacilityFilm::add(const std::string& file, int loop) {
    RZSSPlayer* const player = RZSSPlayer::create(file, loop);
    if (player) {
        player->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(player, 1);
    }
    return player;
}

void FacilityFilm::end() {
    // Taken out first, so a second call does nothing, and held locally, so it outlives the layer
    // that removeFromParent may destroy.
    if (const auto then = std::exchange(m_then, {})) {
        removeFromParent();
        then();
    }
}

bool FacilityFilm::ccTouchBegan(engine::Touch* touch) {
    if (std::exchange(m_endsByTap, false)) {
        SoundManager::playTapSE();
        end();
    }
    return true;
}

void FacilityFilm::keyBackClicked() {
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (std::exchange(m_endsByTap, false)) {
        SoundManager::playTapSE();
        end();
    }
}
