/*
 * Lets the player pick a leader from his box of characters and fills the crews of one party around
 * him. A tap in the box reaches choose, which goes straight to build or, for a character with
 * versus forms, by way of the popup of chooseForm. build writes the crews into ArenaDecks and pops
 * the scene.
 */
#include "scenes/arena/PartyLeaderScene.h"

#include "data/arena/AutomaticCrews.h"
#include "data/character/CharacterDataDetail.h"
#include "data/deck/DeckCharacters.h"
#include "sound/SoundManager.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/ChildCharacterSelectPopup.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

bool canLead(const CharacterDataLite& character) {
    return character.piratesGpAbilityId > 0;
}

}  // namespace

void PartyLeaderScene::initAppearance() {
    setDimBackground();
    setSceneTitleWithBackButton(rzresource::zurovez_eraro_deck_edit::AUTO_EDIT_LEADER_SELECT_TITLE,
                                true, {.text = UtilityForScene::title::SLIDE});
    setCommonMenu(m_visit.header);
    getCommonMenu()->getFooter().setSection(FOOTER_MENU_ARENA);
    m_visit.showFooter(getCommonMenu()->getFooter(), false);

    BoxUse use{.list = ListConditionModel::PAGP_LEADER_SELECT,
               .light = BoxLight::Nobody,
               .showsKinds = true};
    use.adjust = [](SortFilterCondition& condition) {
        condition.sortOrder = SORT_ORDER_GP_ABILITY;
    };
    // Those who can't lead stay in the list but are darkened; choose turns their taps away.
    use.look = [](RZCharacterIconSprite& icon) {
        if (!canLead(*icon.getCharacter())) {
            icon.blackOutCantEvolution();
        }
    };
    use.tap = [this](const CharacterListing::Record& character) { choose(*character); };
    use.visit.from = CharacterVisit::From::GrandParty;
    use.visit.canGrow = false;
    m_box = CharacterBoxLayer::addTo(*this, std::move(use));
    startFade(3);
    m_isBackKeyEnabled = true;
}

void PartyLeaderScene::callbackFromPopScene() {
    openSlideinSceneTitle();
    m_box->refresh();
}

void PartyLeaderScene::backButtonPressed() {
    // The box comes first: as long as it can take a step back itself, the scene stays.
    if (m_box->goBack()) {
        SoundManager::playTapSE();
    } else if (!isBusy()) {
        SoundManager::playTapSE();
        popScene();
    }
}

void PartyLeaderScene::choose(const CharacterDataLite& character) {
    DeckCharacters characters;
    // The form -1 asks for the whole character, while chooseForm counts its forms from 0. The
    // pointer stays null for one who can't lead, and then the tap is dropped without a sound.
    const DeckCharacter whole =
        canLead(character) ? characters.get(character.userCharacterId, -1) : nullptr;
    if (!whole || isBusy()) {
        return;
    }
    SoundManager::playTapSE();
    whole->hasVersusChildCharacters ? chooseForm(*whole, characters) : build(whole);
}

// The forms are fetched before the popup opens and captured by value, since characters is a local
// of choose and gone when an item is tapped. The tag of an item is used as an index into them, so
// they must keep the order of childCharacters.
void PartyLeaderScene::chooseForm(const CharacterDataDetail& whole, DeckCharacters& characters) {
    std::vector<DeckCharacter> forms;
    for (int form = 0; form < std::ssize(whole.childCharacters); ++form) {
        forms.push_back(characters.get(whole.userCharacterId, form));
    }
    UtilityForPopup::ChildCharacterChoice choice{.character = whole};
    choice.closed = popups().closing();
    choice.chosen = [this, forms](engine::MenuItem* item) {
        popups().closing([this, leader = forms.at(item->getTag())] { build(leader); })();
    };
    choice.heldLong = [this, forms](engine::MenuItem* item) {
        CharacterVisit::picker().of(*forms.at(item->getTag())).open(*this);
    };
    if (RZPopupWindow* popup = UtilityForPopup::createVersusChildCharacterSelectPopup(choice)) {
        popups().show(popup, popups().closing());
    }
}

// The list is there, so all characters are.
void PartyLeaderScene::build(const DeckCharacter& leader) {
    const auto crews = AutomaticCrews::buildParty(leader);
    // Without a leader in the first crew nothing is stored and the party keeps its old decks. The
    // scene closes either way.
    if (crews.front().getLeader()) {
        for (size_t i = 0; i < crews.size(); ++i) {
            // The decks of all parties are numbered in one row: with three crews each, party 2 has
            // the decks 6, 7 and 8.
            ArenaDecks::getInstance().set(ArenaKind::GrandParty, m_party * crews.size() + i,
                                          crews[i]);
        }
    }
    popScene();
}
