/*
 * Shows the picture of one collection and goes back at a tap. initAppearance starts loading the
 * resources, and showPicture builds the picture once they are there: animations for a complete
 * collection that has an effect, otherwise still images stacked by depth. File names are made from
 * the collection's id.
 */
#include "scenes/character/CollectionPictureScene.h"

#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/layout/collection_detail.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"
#include "ui/widgets/TapNodeRectCallFuncLayer.h"

namespace {

// A part lies at DEPTH_PARTS plus its index, so the gap of 100 keeps parts below the title for
// indexes up to 99.
enum PictureDepth {
    DEPTH_BASE = 200,
    DEPTH_PARTS = 300,
    DEPTH_TITLE = 400,
    DEPTH_COPYRIGHT = 500,
};

}  // namespace

void CollectionPictureScene::initAppearance() {
    setBackground();
    startFade();
    loadResources(this, m_pictures, RESOURCE_COLLECTION_GET, {m_collection.id},
                  {this, &CollectionPictureScene::showPicture});
}

// Pictures whose files are missing are left out.
void CollectionPictureScene::showPicture() {
    const auto name = [this](const char* format) { return formatText(format, m_collection.id); };
    const bool moves = m_collection.isComplete() && m_collection.hasEffect;
    if (moves) {
        for (const char* const file :
             {"collection_get_eff_%03d.ssd", "collection_get_eff_%03d_txt.ssd"}) {
            // A null animation is skipped, so one of the two can be missing without losing the
            // other.
            if (RZSSPlayer* const animation = RZSSPlayer::create(name(file), 0)) {
                UtilityForKorvel::addChildAt(getBaseLayer(), animation,
                                             UtilityForKorvel::getGameWindowCenter());
            }
        }
    } else {
        addPicture(name("collection_base_%03d_title_txt.png"), DEPTH_TITLE);
        if (m_collection.isComplete()) {
            addPicture(name("collection_get_%03d_full.png"), DEPTH_PARTS);
        } else {
            addPicture(name("collection_base_%03d.png"), DEPTH_BASE);
            // An incomplete collection gets its base with one part on top for each obtained
            // character, where a complete one has a single full image.
            for (const int character : m_collection.obtained) {
                addPart(character);
            }
        }
    }
    addPicture(m_collection.copyrightFile.empty()
                   ? rzlayout::collection_detail::COLLECTION_COPYRIGHT.getFilename()
                   : m_collection.copyrightFile,
               DEPTH_COPYRIGHT);
    // Added only after loading, so no tap on the picture can lead back before it is built.
    getBaseLayer()->addChild(
        TapNodeRectCallFuncLayer::create(getBaseLayer(), UtilityForKorvel::getWinSize(),
                                         TouchPriority::LIST, [this] { backButtonCallback(); }));
    m_isBackKeyEnabled = true;
}

void CollectionPictureScene::addPicture(const std::string& file, int depth) {
    engine::Sprite* const picture =
        UtilityForFile::isExistFile(file) ? engine::Sprite::create(file) : nullptr;
    if (picture) {
        UtilityForKorvel::addChildAt(getBaseLayer(), picture,
                                     UtilityForKorvel::getGameWindowCenter());
        picture->setZOrder(depth);
    }
}

// Parts are numbered by what lies over what; only the files tell the number.
void CollectionPictureScene::addPart(int characterId) {
    // Tries the indexes from 0 up to and including the number of characters, which covers
    // numbering from 0 as well as from 1. The first file found wins: collection 7, index 2,
    // character 1234 gives collection_get_007_02_1234.png at depth 302. If none exists, nothing is
    // drawn.
    for (int index = 0; index <= std::ssize(m_collection.characterIds); ++index) {
        const std::string file =
            formatText("collection_get_%03d_%02d_%d.png", m_collection.id, index, characterId);
        if (UtilityForFile::isExistFile(file)) {
            addPicture(file, DEPTH_PARTS + index);
            return;
        }
    }
}

void CollectionPictureScene::backButtonPressed() {
    SoundManager::playTapSE();
    popScene();
}
