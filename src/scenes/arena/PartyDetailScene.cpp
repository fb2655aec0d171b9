#include "scenes/arena/PartyDetailScene.h"

#include "data/arena/ArenaDecks.h"
#include "data/character/CharacterDataDetail.h"
#include "engine/Sprite.h"
#include "scenes/arena/CardList.h"
#include "scenes/arena/FighterCard.h"
#include "scenes/arena/Opponent.h"
#include "scenes/arena/OpponentCrewIcons.h"
#include "scenes/arena/PartyCards.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_rival_select.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/download/ResourceUpdateLayer.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"

using namespace rzlayout::zurovez_eraro_rival_select_scene;

void PartyDetailScene::initAppearance() {
    startFade();
    setDimBackground();
    setCommonMenu(HEADER_NORMAL);
    getCommonMenu()->getFooter().setVisible(false);
    setSceneTitleWithBackButton(rzresource::zurovez_eraro_rival_select::SCENE_TITLE_CONFIRM);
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
        content.hold = [this, hasLeader = known.crews[crew].hasLeader](const DeckCharacter& member) {
            showOpponentsMember(*this, ArenaKind::GrandParty, member, hasLeader);
        };
        cards.push_back(FighterCard::create(std::move(content)));
    }
    getBaseLayer()->addChild(CardList::create(kList, cards));
    const auto own = PartyCards::describeOwn(
        m_match.openFight.type || m_match.matchId
            ? m_match.firstDeck / ArenaDecks::DECKS_OF_PARTY
            : ArenaDecks::getInstance().getActive(ArenaKind::GrandParty));
    getBaseLayer()->addChild(createPartyFooter({own.crews.begin(), own.crews.end()}));
}

void PartyDetailScene::backButtonPressed() {
    m_isBackKeyEnabled = true;
    if (!isBusy()) {
        SoundManager::playTapSE();
        popScene();
    }
}
