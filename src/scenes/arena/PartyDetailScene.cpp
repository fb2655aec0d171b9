#include "scenes/arena/PartyDetailScene.h"

#include "data/arena/ArenaDecks.h"
#include "data/character/CharacterDataDetail.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arena/CardList.h"
#include "scenes/arena/FighterCard.h"
#include "scenes/arena/Opponent.h"
#include "scenes/arena/OpponentCrewIcons.h"
#include "scenes/arena/PartyCards.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/arena/ArenaNumber.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"

using namespace rzlayout::zurovez_eraro_rival_select_scene;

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
    const engine::Rect kList{0, 62, 320, 332};
    m_isBackKeyEnabled = true;
    const PartyCard::Content known = PartyCards::describe(m_match.rival, m_match.eventId,
                                                          m_match.winsAtStart, m_match.fight);
    std::vector<CrewPage*> cards;
    for (size_t crew = 0; crew < known.crews.size() && crew < m_match.rival.decks.size(); ++crew) {
        const bool isSecret = known.crews[crew].isSecret;
        FighterCard::Content content{.look = &FighterCard::inList(),
                                     .pictures = {&P_PLATE_RIVAL_FRAME, &P_PLATE_CHARAICON_BG},
                                     .linesPlace = &P_PLATE_INFO_2_BG};
        if (!isSecret) {
            content.members = createMembers(m_match.rival.decks[crew]);
        }
        content.tell = [isSecret, power = known.crews[crew].power,
                        name = m_match.rival.name](OpponentPlate& plate) {
            isSecret ? plate.addHiddenPower() : plate.addPower(power);
            plate.addName(name);
        };
        content.hold = [this,
                        hasLeader = known.crews[crew].hasLeader](const DeckCharacter& member) {
            showOpponentsMember(*this, ArenaKind::GrandParty, member, hasLeader);
        };
        content.finish = [members = content.members, isSecret](FighterCard& card) {
            int cost = 0;
            for (const DeckCharacter& member : members) {
                cost += member ? getArenaCost(*member, ArenaKind::GrandParty) : 0;
            }
            ArenaNumber{.look = text::DECK_GP_COST,
                        .text = isSecret ? ")))/)))"
                                         : formatText(text::DECK_GP_COST.get(), cost,
                                                      ArenaDeck::MOST_COST),
                        .place = T_RIVAL_RANK_VALUE,
                        .alignment = FontCodes::FONT_ALIGNMENT_LEFT,
                        .origin = {50, -12}}
                .addTo(&card);
        };
        cards.push_back(FighterCard::create(std::move(content)));
    }
    getBaseLayer()->addChild(CardList::create(kList, cards));
    const auto own = PartyCards::describeOwn(
        m_match.openFight.type || m_match.matchId
            ? m_match.firstDeck / ArenaDecks::DECKS_OF_PARTY
            : ArenaDecks::getInstance().getActive(ArenaKind::GrandParty));
    engine::Node* const footer = createPartyFooter({own.crews.begin(), own.crews.end()});
    footer->setAnchorPoint({0.5f, 0});
    footer->setPosition({kList.width / 2, 0});
    getBaseLayer()->addChild(footer);
}

void PartyDetailScene::backButtonPressed() {
    m_isBackKeyEnabled = true;
    if (!isBusy()) {
        SoundManager::playTapSE();
        popScene();
    }
}
