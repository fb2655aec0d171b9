/*
 * Lets the player choose the character for one place of the home screen. initAppearance reads the
 * current places and opens the character box; a tap there goes through choose to decide, which
 * saves a changed copy of the places and then returns to the home screen. look marks the
 * characters that choose refuses, so the two have to test for the same things.
 */
#include "scenes/home/DeckEditCharacterSelectScene.h"

#include <algorithm>

#include "sound/SoundManager.h"
#include "text/mypage.h"
#include "ui/character/PlaceFaults.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/ScreenEntries.h"

void DeckEditCharacterSelectScene::initAppearance() {
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setEnabled(false);
    setSceneTitleWithBackButton(rzresource::mypage::HOME_EDIT_SCENE_TITLE, false);
    startFade();
    m_places = getHomePlaces();
    BoxUse use{.look = [this](RZCharacterIconSprite& icon) { look(icon); },
               .tap = [this](const CharacterListing::Record& character) { choose(*character); }};
    // An id of 0 is an empty place. Emptying is offered only when there is someone to remove.
    if (m_places[m_place] != 0) {
        use.empty = [this] { decide(0); };
    }
    m_box = CharacterBoxLayer::addTo(*this, std::move(use));
    m_isBackKeyEnabled = true;
}

bool DeckEditCharacterSelectScene::isPlaced(const CharacterDataLite& character) const {
    // All places are searched, the one being edited included, so its present character can't be
    // chosen again either.
    return std::ranges::find(m_places, character.userCharacterId) != m_places.end();
}

void DeckEditCharacterSelectScene::look(RZCharacterIconSprite& icon) const {
    if (isPlaced(*icon.getCharacter())) {
        icon.used();
    } else if (icon.getCharacter()->belongsToExceptionalGroup()) {
        icon.blackOutCantEvolution();
    }
}

void DeckEditCharacterSelectScene::choose(const CharacterDataLite& character) {
    if (isPlaced(character)) {
        return;
    }
    if (!character.belongsToExceptionalGroup()) {
        decide(character.userCharacterId);
        return;
    }
    constexpr int kBalloon = 77;
    // Takes away the balloon of an earlier tap, so that there is one at most.
    getBaseLayer()->removeChildByTag(kBalloon);
    if (const RZCharacterIconSprite* const icon = m_box->findIcon(character)) {
        getBaseLayer()->addChild(PlaceFaults::createBalloon(*icon, PlaceFault::NoFighter), 2,
                                 kBalloon);
    }
}

void DeckEditCharacterSelectScene::decide(uint64_t userCharacterId) {
    // Only the first decision is sent. The flag is never set back, since the scene is left
    // whatever the result.
    if (std::exchange(m_isDeciding, true)) {
        return;
    }
    HomePlaces places = m_places;
    places[m_place] = userCharacterId;
    // What could not be saved is unchanged on the home screen.
    askServer(
        this, [&](RZHttpAgent& agent, auto done) { saveHomePlaces(agent, places, done); },
        [this](ASYNC_RESULT) { leave(); });
}

void DeckEditCharacterSelectScene::backButtonPressed() {
    SoundManager::playTapSE();
    // The box may take a step back of its own first; the scene is left only when it has none.
    if (!m_box->goBack()) {
        leave();
    }
}

void DeckEditCharacterSelectScene::leave() {
    replaceScene(ScreenEntries::home.create(ScreenEntries::CREATE_FROM_CHARACTER_CHANGE));
}
