/*
 * Works out which image shows an area and makes a sprite of it, either full size or as a
 * thumbnail. Both factories go through createFrom(), which turns the area into a picture number,
 * loads that picture's container where it has one, and only then opens the file. Some areas skip
 * the numbered names and take their file from a layout or an event. The zooms change nothing but
 * the scale of the finished sprite.
 */
#include "scenes/map/AreaMapBgSprite.h"

#include "data/boardgame/BoardAreas.h"
#include "data/boardgame/BoardMap.h"
#include "data/boardgame/BoardRecord.h"
#include "data/trail/TrailTop.h"
#include "db/models/master/world/MstAreaModel.h"
#include "engine/Actions.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/util/ScreenGeometry.h"

namespace {

constexpr float kNear = 1.05f;
constexpr float kZoomSeconds = 68.0f / 60;

// The area whose picture is shown: some look like others.
int pictureOf(int areaId) {
    constexpr int kTutorialPicture = 999;
    if (areaId == MstAreaModel::TUTORIAL_AREA_ID) {
        return kTutorialPicture;
    }
    if (MstAreaModel::isMapGameQuest(areaId)) {
        // In a board game the picture depends on the map being played: the island's number is
        // added to the area's id. A map that can't be read counts as an empty BoardMap.
        const BoardPlay& play = BoardRecord::getInstance().play();
        return areaId +
               BoardAreas::getIsland(BoardMap::read(play.map).value_or(BoardMap()), play.mapGameId);
    }
    return MstAreaModel::isExtraQuest(areaId) ? MstAreaModel::SPECIAL_AREA_ID : areaId;
}

// Whether the picture has a container of its own; the others come with the main resources.
bool hasContainer(int areaId) {
    return !MstAreaModel::isColosseumArea(areaId) && !MstAreaModel::isVinclaBattle(areaId) &&
           !MstAreaModel::isTrailArea(areaId);
}

// The picture of areas that have no map; empty for all others.
std::string ownFileOf(int areaId) {
    if (MstAreaModel::isVinclaBattle(areaId)) {
        return rzlayout::vinclabattle_areaselect::BG.getFilename();
    }
    const auto event =
        MstAreaModel::isTrailArea(areaId) ? TrailTop::getInstance().findEvent() : std::nullopt;
    return event ? event->topBgImageFileName.value() : std::string();
}

}  // namespace

AreaMapBgSprite* AreaMapBgSprite::createFrom(int areaId, const std::string& kind) {
    auto* sprite = engine::make<AreaMapBgSprite>();
    const int picture = pictureOf(areaId);
    if (hasContainer(areaId)) {
        // The container must be loaded before initWithFile() looks for the picture in it.
        sprite->m_resources.add(RESOURCE_AREA_MAP, picture);
        sprite->m_resources.loadNow();
    }
    const std::string own = ownFileOf(areaId);
    // Picture 12 with kind "_t" gives "areamap_bg_0012_t.png". An own file ignores the kind, so
    // its thumbnail is the same image as the full picture.
    const std::string file =
        own.empty() ? formatText("areamap_bg_%04d", picture) + kind + ".png" : own;
    // A missing picture is only logged, and callers still get a sprite to place and scale.
    if (!sprite->initWithFile(file)) {
        logMessage(LogLevel::Warning, "AreaMapBgSprite", "no picture %s", file.c_str());
    }
    return sprite;
}

AreaMapBgSprite* AreaMapBgSprite::create(int areaId, int subBgId) {
    // The tutorial's area has no pictures for single quests.
    const bool hasOwn = subBgId > 0 && areaId != MstAreaModel::TUTORIAL_AREA_ID;
    AreaMapBgSprite* sprite = createFrom(areaId, hasOwn ? "_" + std::to_string(subBgId) : "");
    sprite->setPosition(UtilityForKorvel::getGameWindowCenter());
    // Special areas start at the scale at which zoomIn() ends.
    sprite->setScale(MstAreaModel::isSpecialArea(areaId) ? kNear : 1);
    return sprite;
}

void AreaMapBgSprite::zoomOut() {
    runAction(engine::ScaleTo::create(kZoomSeconds, 1));
}

void AreaMapBgSprite::zoomIn() {
    // create() may have left the sprite at kNear already, and then there would be no movement to
    // see.
    setScale(1);
    runAction(engine::ScaleTo::create(kZoomSeconds, kNear));
}

AreaMapBgSprite* AreaMapBgSprite::createThumbnail(int areaId) {
    return createFrom(areaId, "_t");
}
