/*
 * Looks up the scenery row for the event and the boss's level, then adds its films to the map in
 * depths around the grids. The constructor does the loading and starts the music; scroll()
 * afterwards just moves what was added.
 */
#include "scenes/trail/TrailScenery.h"

#include "data/trail/TrailTop.h"
#include "db/master/MstTrailEventResource.h"
#include "db/models/MasterTable.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"

namespace {

const masterdb8::MstTrailEventResource* findLook(int level) {
    // The first row that fits wins, both ends of its range included. Without one there are no
    // films, no ground and no change of music.
    for (const auto& row : masterTable<masterdb8::MstTrailEventResource>().all()) {
        if (row.trailEventId == TrailTop::getInstance().getEventId() &&
            row.minQuestLevel <= level && level <= row.maxQuestLevel) {
            return &row;
        }
    }
    return nullptr;
}

}  // namespace

TrailScenery::TrailScenery(engine::Node& parent, int bossLevel) {
    if (const auto* const look = findLook(bossLevel)) {
        m_ground = look->mapNearSsdFileName.value();
        add(parent, look->mapFarSsdFileName, DEPTH_GRIDS - 20, 0.6f);
        add(parent, look->mapMiddleSsdFileName, DEPTH_GRIDS - 10, 0.8f);
        // At an offset of 100 the far film stands at -60 and this one at -130; the screen effect,
        // at speed 0, stays put.
        add(parent, look->mapFrontSsdFileName, DEPTH_GRIDS + 10, 1.3f);
        add(parent, look->mapScreenEffectSsdFileName, DEPTH_GRIDS + 20, 0);
        SoundManager::fadeOutAndPlayBGM(look->mapBgmFileName);
    }
}

void TrailScenery::add(engine::Node& parent, const std::string& file, int depth, float speed) {
    // A nameless or failed film is skipped, so scroll() meets no null.
    if (RZSSPlayer* const film = file.empty() ? nullptr : RZSSPlayer::create(file, 0)) {
        parent.addChild(film, depth);
        m_films.emplace_back(film, speed);
    }
}

void TrailScenery::scroll(float offset) {
    for (const auto& [film, speed] : m_films) {
        film->setPositionX(-offset * speed);
    }
}
