/*
 * Wraps a CharacterTagSelectLayer in a screen and hands the chosen ids to the callback given at
 * construction when the player goes back. The title's button and the layer's OK action share one
 * callback, so leaving by either delivers the selection.
 */
#include "scenes/character/CharacterTagSelectScene.h"

#include "sound/SoundManager.h"
#include "text/RZLanguage.h"
#include "text/character_box.h"
#include "ui/util/SceneTitle.h"
#include "ui/widgets/RZMenu.h"

void CharacterTagSelectScene::initAppearance() {
    using namespace rzresource::character_box;
    setDimBackground();
    const RZLanguage::LANGUAGE_TYPE language = RZLanguage::getCurrentLanguage();
    const bool isLong =
        language == RZLanguage::LANGUAGE_ENGLISH || language == RZLanguage::LANGUAGE_FRENCH;
    // The title stands higher than usual: the popup takes its place.
    constexpr float kTitleRise = 42;
    RZMenu* title = UtilityForScene::createTitleAndBackButtonMenu(
        CHARACTER_TAG_SELECT_SCENE_TITLE, [this] { backButtonCallback(); },
        {.text = isLong ? UtilityForScene::title::SLIDE : UtilityForScene::title::NORMAL});
    title->setPosition({0, kTitleRise});
    setSceneTitle(title);
    m_layer = CharacterTagSelectLayer::create(m_selected, [this] { backButtonCallback(); });
    getBaseLayer()->addChild(m_layer);
    startFade();
}

void CharacterTagSelectScene::backButtonPressed() {
    SoundManager::playTapSE();
    // An empty callback is allowed. The ids are read from the layer before popScene, while the
    // scene still holds it.
    if (m_then) {
        m_then(m_layer->getSelectedTagIds());
    }
    popScene();
}
