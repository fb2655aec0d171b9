/*
 * Plays the show for an evolution and then leads the player on. Control runs in a chain, each step
 * started by the end of the one before: load the pictures, play the material films, show the new
 * form, hand out the gifts, then offer further growth in up to two popups. A step with nothing to
 * offer passes straight on to the next. The ways out meet in leaveFor, which sets the music back
 * to its usual volume.
 */
#include "scenes/growth/EvolutionResultScene.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/master/character/MstEvolutionModel.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/EvolutionSelectScene.h"
#include "scenes/growth/GrowthWays.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/NewCharacterLayer.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/layout/reinforce_result.h"
#include "ui/popup/GrowthGuidePopup.h"
#include "ui/reward/GiftsLayer.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using Model = MstEvolutionModel;

void EvolutionResultScene::initAppearance() {
    SoundManager::setVolumeBGM(GrowthWays::QUIET_MUSIC);
    getBaseLayer()->addChild(
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::reinforce_result::BACKGROUND));
    // Has to exist before the loading starts, since playMaterials is called back from there and
    // adds its films to this node.
    m_films = Node::create();
    getBaseLayer()->addChild(m_films);
    loadResources(this, m_pictures, RESOURCE_CHARACTERS,
                  {m_base->characterId, m_pattern.afterCharacter->characterId},
                  {this, &EvolutionResultScene::playMaterials});
}

// Adds the films for all materials in one go and waits only for the last one that could be made.
// Films that can't be created are passed over, so last may belong to an earlier material, or be
// null if there was none.
void EvolutionResultScene::playMaterials() {
    startFade(1);
    RZSSPlayer* last = nullptr;
    for (size_t i = 0; i < m_pattern.materials.size(); ++i) {
        // Films are numbered from 1 to 5, and the fifth also serves any further material: index 0
        // gives way 1, while index 4 and index 6 both give way 5.
        const int way = static_cast<int>(std::min<size_t>(i, 4)) + 1;
        // The map puts the base and this material in place of pictures named in the film. The
        // icon's name has a number only from the second film on: way 1 ends in "icon.png", way 2
        // in "icon2.png".
        RZSSPlayer* film = RZSSPlayer::create(
            formatText("reinforce_1st_material_coming_%02d_No%d.ssd", way, way), 1,
            {{"temporary_reinforce_result_status_base_character1.png",
              UtilityForCharacter::getCharacterEntireFilename(m_base->characterId)},
             {"reinforce_confirm_material_characteres_icon" +
                  (way == 1 ? "" : std::to_string(way)) + ".png",
              UtilityForCharacter::getCharacterIconFilename(m_pattern.materials[i].characterId)}});
        if (film) {
            film->setPosition(UtilityForKorvel::getGameWindowCenter());
            m_films->addChild(film);
            last = film;
        }
    }
    playToEnd(last, [this](Node*) { showResult(); });
}

// The kind of show follows from the rarity of the new form, not from the type in the pattern. Only
// the super evolution gets the base as well, as a bare pointer that holds because m_base lives as
// long as the scene.
void EvolutionResultScene::showResult() {
    const CharacterDataDetail& after = *m_pattern.afterCharacter;
    using Mode = NewCharacterShow::Mode;
    m_show = NewCharacterLayer::create(
        {after, after.isRarityPlus ? Mode::SuperEvolution : Mode::Evolution,
         after.isRarityPlus ? m_base.get() : nullptr},
        [this] {
            // The film stays below what follows, and keeps no tap from it.
            m_show->setTouchEnabled(false);
            m_show->setKeyEnabled(false);
            showGifts();
        });
    // If the layer can't be made, nothing would ever call back, so the chain goes on from here.
    if (m_show) {
        addLayerAboveBaseLayer(m_show);
    } else {
        showGifts();
    }
}

void EvolutionResultScene::showGifts() {
    GiftsLayer::show(*this, m_gifts, [this] {
        // Somebody who was turned back, and a player in the tutorial, get no offers of further
        // growth.
        const bool isUndoing = m_pattern.evolutionType == Model::EVOLUTION_TYPE_DEGENERATION;
        isUndoing || TutorialProgress::isInTutorial() ? leave() : guideToSuperEvolution();
    });
}

// ---- where he can go on -------------------------------------------------------------------------

EvolutionResultScene::Context EvolutionResultScene::createContext() const {
    return ReinforceManager::reCreateContext(*m_context);
}

// The first of the two offers. Refusing it, or having no super evolution, leads to the second;
// accepting it leaves the scene.
void EvolutionResultScene::guideToSuperEvolution() {
    if (!canEvolution(m_pattern.afterCharacter->characterId, Model::EVOLUTION_TYPE_SUPER)) {
        guideToLevels();
        return;
    }
    SoundManager::playSE("se_movie_chara_open.ogg");
    // The next step waits for the popup to close, so that the second popup is not shown while the
    // first is still there.
    const auto stay = [this] { popups().close([this] { guideToLevels(); }); };
    const auto go = [this] {
        const Context context = createContext();
        context ? leaveFor(GrowthWays::create(GrowthWay::Evolution, context)) : leave();
    };
    popups().show(createGrowthGuidePopup(
                      GrowthGuide::SuperEvolution, [this, go] { popups().close(go); }, stay,
                      ScreenPopups::BUTTON_PRIORITY),
                  stay);
}

void EvolutionResultScene::guideToLevels() {
    // Read anew, because m_base still has the level from before the evolution. A missing record or
    // a full level, such as 70 of 70, ends the scene; at 1 of 90 the offer is made.
    const auto stored = CharacterDataFactory::createHoldLiteCharacter(m_base->userCharacterId);
    if (!stored || stored->level >= stored->maxLevel) {
        leave();
        return;
    }
    SoundManager::playSE("se_movie_chara_open.ogg");
    const auto stay = [this] { popups().close([this] { leave(); }); };
    const auto go = [this] {
        const Context context = createContext();
        context ? leaveFor(GrowthWays::create(GrowthWay::Level, context)) : leave();
    };
    popups().show(createGrowthGuidePopup(
                      GrowthGuide::LevelReinforce, [this, go] { popups().close(go); }, stay,
                      ScreenPopups::BUTTON_PRIORITY),
                  stay);
}

void EvolutionResultScene::leave() {
    leaveFor(TutorialProgress::isInTutorial() ? ScreenEntries::tutorial.create() : nullptr);
}

// Null stands for the selection screen. That is how leave() asks for it outside the tutorial, and
// it also catches a scene that could not be created.
void EvolutionResultScene::leaveFor(RZSceneBase* next) {
    SoundManager::setVolumeBGM(GrowthWays::USUAL_MUSIC);
    replaceScene(next ? next : new EvolutionSelectScene());
}
