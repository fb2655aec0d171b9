/*
 * Shows the player's ships and writes the selected one into the crew with the number m_number. The
 * visit and the crews are held by reference, so both must outlive this screen. Taking a ship and
 * going back both pop the scene, but only take() changes the crew. The footer leads elsewhere by
 * way of CrewExit.
 */
#include "scenes/deck/DeckShipScene.h"

#include "data/deck/DeckManager.h"
#include "db/models/user/TutorialModel.h"
#include "engine/Sprite.h"
#include "scenes/deck/CrewExit.h"
#include "sound/SoundManager.h"
#include "text/dockyard.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/dockyard.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/ship/ShipSelectLayer.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/TapAction.h"

void DeckShipScene::initAppearance() {
    setBackground();
    setSceneTitleWithBackButton(rzresource::dockyard::SHIP_SELECT, true, m_visit.getTitleLook());
    setCommonMenu(m_visit.header);
    FooterMenu& footer = getCommonMenu()->getFooter();
    footer.setVisible(m_visit.hasFooter);
    // The CrewExit is a temporary made for each departure, while the m_saving it works with lives
    // as long as the screen.
    footer.setReplaceSceneDelegate([this](RZSceneBase* next) {
        CrewExit{.screen = *this,
                 .visit = m_visit,
                 .saving = m_saving,
                 .page = m_number,
                 .backToCrews = [this] { popScene(); }}
            .leaveFor(next);
    });
    getBaseLayer()->addChild(
        UtilityForLayout::createSpriteFromRZLayout(rzlayout::dockyard::BACKGROUND), 1);
    m_ships = ShipSelectLayer::create(
        *this, {.selected = m_crews.getDeck(m_number).shipUniqueId,
                .button = {.getPicture = [](const ShipData&) -> const rzlayout::Layout& {
                               return rzlayout::dockyard::SHIP_SELECT_ENTER;
                           },
                           .pressed = [this] { take(); }}});
    getBaseLayer()->addChild(m_ships, 2);
    startFade(3);
    m_isBackKeyEnabled = true;
    // The lesson is due only while its tutorial is unfinished and a ship is selected. It waits a
    // tenth of a second instead of being pushed from within initAppearance().
    if (!TutorialModel::getRow().isShipTutorialEnd && m_ships->getSelected()) {
        constexpr float kSeconds = 0.1f;
        scheduleOnce(&DeckShipScene::learn, kSeconds);
    }
}

// Opens the lesson on what ships are good for, before the player picks one.
void DeckShipScene::learn(float) {
    // Without a lesson scene the player simply stays here.
    if (RZSceneBase* const lesson = ScreenEntries::shipLesson.create()) {
        pushScene(lesson);
    }
}

void DeckShipScene::callbackFromPopScene() {
    openSlideinSceneTitle();
    // The list is refreshed before the selection, so that the crew's ship is sought among the
    // current ones.
    m_ships->refresh();
    // The lesson may have given the crew another ship.
    m_ships->select(m_crews.getDeck(m_number).shipUniqueId);
}

// Gives the ship to the crew. The server learns of it when the player leaves the editor.
void DeckShipScene::take() {
    const ShipData* const ship = m_ships->getSelected();
    if (isBusy() || !ship) {
        return;
    }
    SoundManager::playTapSE();
    // Works on a copy of the whole deck and changes one field, so the members and the rest of the
    // crew survive setDeck().
    Deck crew = m_crews.getDeck(m_number);
    crew.shipUniqueId = ship->uniqueId;
    m_crews.setDeck(m_number, crew);
    popScene();
}

void DeckShipScene::backButtonPressed() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        popScene();
    }
}
