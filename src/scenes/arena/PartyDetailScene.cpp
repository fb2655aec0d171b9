/*
 * Shows a rival's crews on one page, with the player's own party in a footer below. initAppearance
 * sets up the screen and loads the rival's pictures; show is the callback of that loading and
 * builds everything that needs them. The back button leaves the scene unless it is busy.
 */
#include "scenes/arena/PartyDetailScene.h"

#include "data/character/CharacterDataDetail.h"
#include "data/deck/ArenaDecks.h"
#include "scenes/arena/CardList.h"
#include "scenes/arena/PartyCards.h"
#include "scenes/arena/RivalPartyPage.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/zurovez_eraro_gp_deck_edit_scene.h"

using namespace rzlayout::zurovez_eraro_gp_deck_edit_scene;

namespace text = rzresource::zurovez_eraro_deck_edit;

void PartyDetailScene::initAppearance() {
    startFade();
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setVisible(false);
    setSceneTitleWithBackButton(text::OPPONENT_DETAIL_TITLE);
    loadResources(this, m_pictures, RESOURCE_CHARACTERS, PartyCards::getFirsts(m_match.rival),
                  {this, &PartyDetailScene::show});
}

void PartyDetailScene::show() {
    const engine::Rect kPage{{0, 60}, P_GP_OPPONENT_DETAIL_FRAME.getRect().size()};
    // The back key works only once the content is there.
    m_isBackKeyEnabled = true;
    getBaseLayer()->addChild(CardList::create(kPage, {RivalPartyPage::create(*this, m_match)}));
    // A match with an open fight or an id goes by its own firstDeck, whichever party is active by
    // now. That is the number of a deck, so dividing gives the party: with three decks each, deck
    // 6 belongs to party 2.
    const auto own =
        PartyCards::describeOwn(m_match.openFight.type || m_match.matchId
                                    ? m_match.firstDeck / ArenaDecks::DECKS_OF_PARTY
                                    : ArenaDecks::getInstance().getActive(ArenaKind::GrandParty));
    engine::Node* const footer = createPartyFooter({own.crews.begin(), own.crews.end()});
    footer->setAnchorPoint({0.5f, 0});
    footer->setPosition({kPage.width / 2, 0});
    getBaseLayer()->addChild(footer);
}

void PartyDetailScene::backButtonPressed() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        popScene();
    }
}
