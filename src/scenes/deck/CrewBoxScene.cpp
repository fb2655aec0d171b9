/*
 * Base of the screens that fill places of a crew from a list of characters. It builds the list,
 * lets a derived screen set it up in prepare(), and offers refuse() and choose() for what happens
 * to a character. Choices go into m_draft, which the visit's kind opens for one page of crews.
 * choose() fills the place directly or lets chooseForm() ask first; either way "done" is called
 * only after the draft has changed.
 */
#include "scenes/deck/CrewBoxScene.h"

#include "data/deck/DeckCharacters.h"
#include "sound/SoundManager.h"
#include "text/deck_edit.h"
#include "ui/character/PlaceFaults.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/frame/RZCommonMenu.h"
#include "ui/popup/ChildCharacterSelectPopup.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using UtilityForPopup::ChildMark;

namespace {

// Finds the balloon again among the children of the base layer, so no pointer to it has to be
// kept.
constexpr int kBalloonTag = 77;

}  // namespace

// The visit belongs to the editor, which lies below this screen.
CrewBoxScene::CrewBoxScene(const CrewVisit& visit, size_t page)
    : m_visit(visit), m_page(page), m_draft(visit.kind->open(visit, page)) {}

CrewBoxScene::~CrewBoxScene() = default;

void CrewBoxScene::initAppearance() {
    setDimBackground();
    setSceneTitleWithBackButton(getTitle(), true, m_visit.getTitleLook());
    setCommonMenu(m_visit.header);
    m_visit.showFooter(getCommonMenu()->getFooter(), false);
    setInformationBarText(rzresource::deck_edit::DECK_CHARACTER_SELECT);

    // The defaults are set before prepare(), so a derived screen can still change them. The box
    // takes whatever is left in "use" afterwards.
    BoxUse use;
    use.visit = CharacterVisit::picker();
    use.visit.header = m_visit.header;
    // The balloon is made for an icon's position but isn't part of the list, so it would stay
    // behind when the icons move.
    use.scrolled = [this] { getBaseLayer()->removeChildByTag(kBalloonTag); };
    prepare(use);
    m_box = CharacterBoxLayer::addTo(*this, std::move(use));
    startFade(3);
    m_isBackKeyEnabled = true;
}

void CrewBoxScene::callbackFromPopScene() {
    openSlideinSceneTitle();
    m_box->refresh();
}

void CrewBoxScene::backButtonPressed() {
    // First the back button closes what the list has opened.
    if (m_box->goBack()) {
        SoundManager::playTapSE();
    } else if (!isBusy()) {
        SoundManager::playTapSE();
        leave();
    }
}

void CrewBoxScene::refuse(const CharacterDataLite& character, PlaceFault fault) {
    // The former balloon goes first, even if no new one can be made, so there is never more than
    // one.
    getBaseLayer()->removeChildByTag(kBalloonTag);
    if (const RZCharacterIconSprite* const icon = m_box->findIcon(character)) {
        if (engine::Node* balloon = PlaceFaults::createBalloon(*icon, fault)) {
            getBaseLayer()->addChild(balloon, 2, kBalloonTag);
        }
    }
}

void CrewBoxScene::choose(const CharacterDataLite& character, int place,
                          std::function<void()> done) {
    // A pair leads both players of a co-op quest as a whole, for which the first of the two stands.
    const bool isFirst = m_draft->isFixed(place) && character.hasChildCharacters;
    DeckCharacters characters;
    // A form is asked for by its index from 0, the whole character by -1. If nothing is found, the
    // place stays as it was and "done" isn't called.
    const DeckCharacter whole = characters.get(character.userCharacterId, isFirst ? 0 : -1);
    if (!whole) {
        return;
    }
    if (!isFirst && !m_draft->isSupporter(place) && m_draft->choosesForm(*whole)) {
        chooseForm(*whole, characters, place, std::move(done));
    } else {
        m_draft->put(place, whole);
        done();
    }
}

void CrewBoxScene::chooseForm(const CharacterDataDetail& whole, DeckCharacters& characters,
                              int place, std::function<void()> done) {
    const uint64_t id = whole.userCharacterId;
    std::vector<DeckCharacter> forms;
    UtilityForPopup::ChildCharacterChoice choice{.character = whole};
    // forms and choice.marks share one index, which comes back later as the tag of the tapped
    // item.
    for (size_t form = 0; form < choice.marks.size(); ++form) {
        forms.push_back(characters.get(id, static_cast<int>(form)));
        const PlaceFault fault = m_draft->findFault(*forms.back(), place);
        // A form that costs too much has a mark of its own; the other faults are all shown as
        // Used.
        choice.marks[form] = fault == PlaceFault::None      ? ChildMark::None
                             : fault == PlaceFault::TooDear ? ChildMark::CostOver
                                                            : ChildMark::Used;
    }
    choice.look = [this](RZCharacterIconSprite& icon) { m_box->markForBoard(icon); };
    choice.closed = popups().closing();
    // The lambdas keep copies of the forms and marks, since the locals of this function are gone
    // when the player taps. A tap on a marked form does nothing and leaves the popup open.
    choice.chosen = [this, forms, place, done, marks = choice.marks](engine::MenuItem* item) {
        const auto form = static_cast<size_t>(item->getTag());
        if (marks[form] == ChildMark::None) {
            popups().closing([this, member = forms[form], place, done] {
                m_draft->put(place, member);
                done();
            })();
        }
    };
    choice.heldLong = [this, forms](engine::MenuItem* item) {
        CharacterVisit visit = CharacterVisit::picker();
        visit.header = m_visit.header;
        visit.of(*forms[static_cast<size_t>(item->getTag())]).open(*this);
    };
    RZPopupWindow* popup = whole.hasVersusChildCharacters
                               ? UtilityForPopup::createVersusChildCharacterSelectPopup(choice)
                               : UtilityForPopup::createMultipleChildCharacterSelectPopup(choice);
    if (popup) {
        popups().show(popup, popups().closing());
    }
}
