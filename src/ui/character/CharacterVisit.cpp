/*
 * Builds the values from which the close look at a character is opened. Factories such as picker()
 * and drawn() set the flags for one kind of opener, and several start from another factory's
 * result, so a flag changed in picker() reaches those built on it as well. of() and ofKind() leave
 * the factory's value alone and return a copy with somebody put in. open() hands that copy to a
 * new screen, and getPages() works out from its character, "from" and flags which pages there are.
 */
#include "ui/character/CharacterVisit.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/character/HighestForm.h"
#include "data/character/LevelLimitBreak.h"
#include "data/deck/DeckChecks.h"
#include "data/tutorial/TutorialProgress.h"
#include "text/deck_edit.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/util/TouchPriority.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

using Page = CharacterVisit::Page;

// The callbacks keep the kind and the number, not the manager, and ask for the manager again when
// they are called. Without a crew there is nothing to refuse or save.
std::optional<CharacterVisit::Crew> questCrew(DECK_TYPE kind, size_t number) {
    if (DeckManager::getInstance(kind).getTrialDeckData()) {
        return std::nullopt;  // lent for a quest
    }
    return CharacterVisit::Crew{
        .refuse = [kind](std::function<void()> closed) -> engine::Node* {
            // When no deck has the fault, "closed" is dropped without being called, so whoever
            // gets null has to go on by himself.
            if (!findDeckWithFault(DeckManager::getInstance(kind), DeckFault::StackableCharacter)) {
                return nullptr;
            }
            return UtilityForPopup::createNoTitleLabelOnlyOKPopup(
                rzresource::deck_edit::INVALID_DECK_ERROR.get(), std::move(closed),
                TouchPriority::POPUP);
        },
        .save =
            [kind, number](RZHttpAgent& agent, AsyncCallback done) {
                DeckManager& decks = DeckManager::getInstance(kind);
                // The number is set before the save starts, so that the deck he was opened from is
                // the active one by then.
                decks.setActiveDeckNo(number);
                decks.saveDecks(agent, std::move(done));
            },
    };
}

// A crew holds the chosen form of an owned character, which has no life of its own.
std::shared_ptr<const CharacterDataDetail> wholeOf(std::unique_ptr<CharacterDataDetail> character) {
    // Only an owned versus form is exchanged. If the whole can't be created, the form itself is
    // returned, so null comes out only when null went in.
    if (character && character->isVersusForm() && character->isHoldCharacter) {
        if (auto whole = CharacterDataFactory::createHoldCharacter(character->userCharacterId)) {
            // The whole is created anew from the id alone, so the chosen form has to be carried
            // over by hand.
            whole->childIndex = character->childIndex;
            return whole;
        }
    }
    return character;
}

// GrandParty and ArenaEvent share the arena's page with Arena through the default.
Page firstPage(CharacterVisit::From from) {
    switch (from) {
    case CharacterVisit::From::Quests: return Page::Normal;
    case CharacterVisit::From::Coop: return Page::Coop;
    default: return Page::Arena;
    }
}

}  // namespace

// ---- who opens it -------------------------------------------------------------------------------

CharacterVisit CharacterVisit::inCrew(DECK_TYPE kind, size_t number) {
    CharacterVisit visit;
    visit.from = kind == DECK_TYPE_MULTI_QUEST_EVENT ? From::Coop : From::Quests;
    // A deck of another kind is still opened with its crew, but without growth.
    visit.canGrow = kind == DECK_TYPE_NORMAL || kind == DECK_TYPE_MULTI_QUEST_EVENT;
    visit.crew = questCrew(kind, number);
    return visit;
}

CharacterVisit CharacterVisit::inCrew(From from, Crew crew) {
    CharacterVisit visit;
    visit.from = from;
    visit.crew = std::move(crew);
    // The other origins keep the defaults, so there he can grow and the server is asked.
    if (from == From::GrandParty) {
        visit.canGrow = false;
        visit.asksServer = false;
    }
    return visit;
}

// The base of the openers that don't lead to growth: toBeSpent(), drawn() and lineUp() start from
// it, and others from those.
CharacterVisit CharacterVisit::picker() {
    CharacterVisit visit;
    visit.canGrow = false;
    return visit;
}

CharacterVisit CharacterVisit::toBeSpent() {
    CharacterVisit visit = picker();
    visit.canMark = false;
    return visit;
}

CharacterVisit CharacterVisit::somebodyElses() {
    CharacterVisit visit = toBeSpent();
    visit.owner = Owner::Others;
    visit.canTurnPage = false;
    return visit;
}

CharacterVisit CharacterVisit::drawn() {
    CharacterVisit visit = picker();
    visit.isPreview = true;
    visit.canGoBack = false;
    return visit;
}

CharacterVisit CharacterVisit::justGot() {
    CharacterVisit visit = drawn();
    visit.arrives = true;
    return visit;
}

CharacterVisit CharacterVisit::lineUp() {
    CharacterVisit visit = picker();
    visit.owner = Owner::Nobodys;
    return visit;
}

CharacterVisit CharacterVisit::recommended() {
    CharacterVisit visit = lineUp();
    visit.showsPlainPower = true;
    return visit;
}

CharacterVisit CharacterVisit::onOffer() {
    CharacterVisit visit = drawn();
    visit.showsPlainPower = true;
    return visit;
}

CharacterVisit CharacterVisit::highest() {
    CharacterVisit visit = onOffer();
    // drawn(), two steps down, took the button away, so it has to be given back here.
    visit.canGoBack = true;
    // Read in ofKind(), which raises the character; a full record or an owned one given to of()
    // stays as it is.
    visit.isHighest = true;
    return visit;
}

// ---- who is looked at ---------------------------------------------------------------------------

CharacterVisit CharacterVisit::of(const CharacterDataLite& character) const {
    CharacterVisit visit = *this;
    // A full record is copied, so the visit doesn't depend on how long the caller's lives. A light
    // one is completed through its owner's id, and one with the id 0 is built from the master data
    // by its kind.
    if (const auto* detail = dynamic_cast<const CharacterDataDetail*>(&character)) {
        visit.character = wholeOf(std::make_unique<CharacterDataDetail>(*detail));
    } else if (character.userCharacterId != 0) {
        visit.character = wholeOf(character.createFullCharacterData());
    } else {
        return ofKind(character.characterId);
    }
    return visit;
}

CharacterVisit CharacterVisit::of(uint64_t userCharacterId) const {
    CharacterVisit visit = *this;
    visit.character = CharacterDataFactory::createHoldCharacter(userCharacterId);
    return visit;
}

CharacterVisit CharacterVisit::ofKind(int characterId, const Raised& raised) const {
    auto character = CharacterDataFactory::createCharacterDataFromMasterData(
        characterId, raised.illustCharacterId);
    // The highest values come first, so that a step asked for in "raised" has the last word. Zeros
    // in "raised" change nothing.
    if (character && isHighest) {
        setMaxLevelParamter(*character);
    }
    if (character && raised.levelLimitBreaks > 0) {
        previewLevelLimitBreak(*character, raised.levelLimitBreaks);
    }
    if (character && raised.effectPencilStep > 0) {
        character->effectPencilStep = raised.effectPencilStep;
    }
    CharacterVisit visit = *this;
    visit.character = std::move(character);
    return visit;
}

bool CharacterVisit::open(RZSceneBase& screen) const {
    // The check stands first, so no screen is created for a visit without a character.
    return character && screen.pushScene(ScreenEntries::characterDetail.create(*this));
}

std::vector<Page> CharacterVisit::getPages() const {
    if (!character || character->belongsToExceptionalGroup() || TutorialProgress::isInTutorial()) {
        return {Page::Normal};
    }
    const uint64_t id = character->userCharacterId;
    // Looked up again, because the flag in the record may be older than the box: he may have gone
    // since.
    const bool isHeld =
        id != 0 && character->isHoldCharacter && CharacterDataFactory::createHoldLiteCharacter(id);
    std::vector<Page> pages = {Page::Normal, Page::Arena};
    if (isHeld && hasCoopPage) {
        pages.push_back(Page::Coop);
    }
    const auto first = std::ranges::find(pages, firstPage(from));
    // Turns the list until the opener's page leads, and keeps the order round: from Coop, {Normal,
    // Arena, Coop} becomes {Coop, Normal, Arena}. If the page isn't in the list, as Coop isn't for
    // somebody not held, it stays as it is and Normal leads.
    std::rotate(pages.begin(), first == pages.end() ? pages.begin() : first, pages.end());
    // Cut only after the turn, so the page left is the opener's. Somebody with an id who isn't
    // held gets one page, while one from the master data, with the id 0, keeps Normal and Arena.
    if (!canTurnPage || (id != 0 && !isHeld)) {
        pages.resize(1);
    }
    return pages;
}
