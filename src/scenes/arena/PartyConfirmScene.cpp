/*
 * Confirms a grand party match before its first fight and again between fights; goesOn() tells the
 * two apart. Before a match each page is one stored party, and save() keeps changed decks along
 * with the party chosen. Between fights the match itself says which party is shown and in what
 * order. begin() turns m_match into the fight to start, fixing deck and powers the first time.
 * ResumedMatchScene loads a stored match and leads to its fight, to this confirmation or home.
 */
#include "scenes/arena/PartyConfirmScene.h"

#include <algorithm>
#include <utility>

#include "data/arena/GrandParty.h"
#include "data/character/CharacterDataDetail.h"
#include "data/deck/ArenaDecks.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/OpponentCrewIcons.h"
#include "scenes/arena/PartyCards.h"
#include "scenes/arena/PartyDetailScene.h"
#include "sound/SoundManager.h"
#include "ui/layout/zurovez_eraro_rival_confirm_scene.h"
#include "ui/util/UtilityForLayout.h"

using namespace rzlayout::zurovez_eraro_rival_confirm_scene;

namespace {

// The decks of all parties lie in one row: party p starts at p * kCrews, and dividing a deck's
// index by kCrews gives its party.
constexpr size_t kCrews = ArenaDecks::DECKS_OF_PARTY;

bool anyCrew(size_t party, bool (*is)(const ArenaDeck& crew)) {
    for (size_t crew = 0; crew < kCrews; ++crew) {
        if (is(arenaDecks().get(ArenaKind::GrandParty, party * kCrews + crew))) {
            return true;
        }
    }
    return false;
}

}  // namespace

PartyConfirmScene::PartyConfirmScene(const GrandPartyMatch::Rival& rival)
    : ArenaConfirmScene({.type = FightType::GrandParty}) {
    const GrandParty::Standing& own = GrandParty::getInstance().get();
    m_match.eventId = own.eventId;
    m_match.winsAtStart = own.wins;
    m_match.rival = rival;
}

PartyConfirmScene::PartyConfirmScene(const GrandPartyMatch& match)
    : ArenaConfirmScene({.type = FightType::GrandParty}, Visit::BetweenFights), m_match(match) {}

std::vector<int64_t> PartyConfirmScene::getPictures() const {
    std::vector<int64_t> ids = PartyCards::getFirsts(m_match.rival);
    std::ranges::copy(PartyCards::getOwnFirsts(), std::back_inserter(ids));
    // Sorted first, because unique() only drops equal neighbours; player and rival may well use
    // the same character.
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    std::erase(ids, 0);
    return ids;
}

CrewPage* PartyConfirmScene::createOpponent() {
    // Static, so that the lambda can pass it by reference without capturing it.
    static constexpr engine::Point kInfo{16, 106};
    PartyCard::Content content =
        PartyCards::describe(m_match.rival, m_match.eventId, m_match.winsAtStart, m_match.fight);
    std::ranges::copy(m_match.results, content.results.begin());
    content.finish = [this](PartyCard& card) {
        card.addButton("ZurovezEraro_top_btn_info.png", kInfo, [this] { showDetails(); });
    };
    return PartyCard::create([content] { return content; });
}

// Between two fights only the party that fights.
size_t PartyConfirmScene::countPages() const {
    return goesOn() ? 1 : arenaDecks().getCount(ArenaKind::GrandParty) / kCrews;
}

CrewPage* PartyConfirmScene::createPage(size_t page) {
    // Described only when the card is built, so a page shows the decks and the order as they are
    // then.
    return PartyCard::create([this, page] { return describePage(page); });
}

PartyCard::Content PartyConfirmScene::describePage(size_t page) {
    static constexpr engine::Point kExchanges[]{{110, 27}, {212, 27}};
    const size_t party = goesOn() ? m_match.firstDeck / kCrews : page;
    PartyCard::Content content = PartyCards::describeOwn(party, m_match.order);
    if (goesOn()) {
        // After a restart the grand party itself isn't known yet.
        content.wins = m_match.winsAtStart;
        std::ranges::copy(m_match.results, content.results.begin());
    }
    content.finish = [this, page, party](PartyCard& card) {
        // Button crew swaps the places crew and crew + 1. Starting at m_match.fight keeps crews
        // that have fought where they are: both buttons at 0, only the second at 1, none at 2.
        for (int crew = m_match.fight; crew < std::ssize(kExchanges); ++crew) {
            card.addButton("grand_party_opponent_confirm_btn_deck_change.png", kExchanges[crew],
                           [this, page, crew] { exchange(page, crew); });
        }
        card.addChild(UtilityForLayout::createSpriteFromRZLayout(P_PLATE_DECK_NO_BG));
        addCrewNumber(card, T_DECK_NO.getPoint(), party,
                      arenaDecks().getCount(ArenaKind::GrandParty) / kCrews);
        if (isTooDear(page)) {
            card.addChild(UtilityForLayout::createSpriteFromRZLayout(P_PLATE_DECK_COST_OVER));
        }
    };
    return content;
}

// Before a match the stored crews change places, later only their order.
void PartyConfirmScene::exchange(size_t page, int crew) {
    if (isBusy() || isTooDear(page)) {
        return;
    }
    SoundManager::playTapSE();
    if (goesOn()) {
        std::swap(m_match.order[crew], m_match.order[crew + 1]);
    } else {
        // On page 1 the second button has crew 1, so with three crews to a party decks 4 and 5
        // trade places. left is a copy because the next call overwrites its slot.
        const size_t first = page * kCrews + crew;
        const ArenaDeck left = arenaDecks().get(ArenaKind::GrandParty, first);
        arenaDecks().set(ArenaKind::GrandParty, first,
                         arenaDecks().get(ArenaKind::GrandParty, first + 1));
        arenaDecks().set(ArenaKind::GrandParty, first + 1, left);
    }
    buildPages();
}

void PartyConfirmScene::addButtons() {
    const GrandParty& party = GrandParty::getInstance();
    const auto event = party.getEvent();
    // 0 without an event and between fights, which gives the plain button and a count of 0. A
    // limit of 1 takes the plain button too, but with the challenges left.
    const int most = event && !goesOn() ? static_cast<int>(event->maxDailyChallengeCount) : 0;
    constexpr float kAsideOfTwo = 8;
    addFightButton(most == 3   ? P_GP_RIVAL_BTL_BTN_MAX_3
                   : most == 2 ? P_GP_RIVAL_BTL_BTN_MAX_2
                               : P_GP_RIVAL_BTL_BTN,
                   P_GP_RIVAL_BTL_BTN_CNT_ICON, most > 0 ? party.getChallengesLeft() : 0,
                   most == 2 ? kAsideOfTwo : 0);
    if (!goesOn()) {
        addEditButton(P_GP_DECK_EDIT_BUTTON.getFilename(), P_GP_DECK_EDIT_BUTTON.getCenterPoint());
    }
}

void PartyConfirmScene::showDetails() {
    if (!isBusy()) {
        SoundManager::playTapSE();
        leave([this] { pushScene(new PartyDetailScene(m_match)); });
    }
}

// ---- the party ----

bool PartyConfirmScene::hasMainMember(size_t page) const {
    return goesOn() || !anyCrew(page, [](const ArenaDeck& crew) { return !crew.canFight(); });
}

bool PartyConfirmScene::isTooDear(size_t page) const {
    return !goesOn() && anyCrew(page, [](const ArenaDeck& crew) {
        return crew.isTooDear(ArenaKind::GrandParty);
    });
}

bool PartyConfirmScene::needsSave() const {
    if (goesOn()) {
        return false;
    }
    // All parties are looked at, not just the open page, since crews may have been exchanged on a
    // page that was left.
    for (size_t crew = 0; crew < arenaDecks().getCount(ArenaKind::GrandParty); ++crew) {
        if (arenaDecks().hasChanged(ArenaKind::GrandParty, crew)) {
            return true;
        }
    }
    // Turning to another party counts as a change too; save() makes the open page the active one,
    // which settles this difference.
    return getPage() != arenaDecks().getActive(ArenaKind::GrandParty);
}

void PartyConfirmScene::save(RZHttpAgent& agent, AsyncCallback done) {
    arenaDecks().setActive(ArenaKind::GrandParty, getPage());
    arenaDecks().save(ArenaKind::GrandParty, agent, std::move(done));
}

FightUnderWay PartyConfirmScene::begin(size_t page) const {
    GrandPartyMatch match = m_match;
    // Deck and powers are taken once, before the first fight; later fights keep what the match
    // holds, and page is ignored. The powers follow the stored decks, not m_match.order.
    if (!goesOn()) {
        match.firstDeck = static_cast<int>(page * kCrews);
        const auto own = PartyCards::getOwnPowers(page);
        const auto other = PartyCards::getPowers(match.rival);
        match.ownPowers.assign(own.begin(), own.end());
        match.rivalPowers.assign(other.begin(), other.end());
    }
    match.openFight = {};
    return FightUnderWay::of(match);
}

// ---- after a kill ----

void ResumedMatchScene::initAppearance() {
    getBaseLayer()->addChild(UtilityForScene::createBlackBackground(1));
    // A scene can't be left while it is made.
    runAction(engine::Call::create([this] { goOn(); }));
}

// Without a stored match there is nothing to resume. A match with an open fight returns to that
// fight, one between fights to the confirmation, which takes event and wins from the match.
void ResumedMatchScene::goOn() {
    const auto match = GrandPartyMatch::load();
    if (!match) {
        goHome();
    } else if (match->hasOpenFight()) {
        topScene(new FightStartScene(FightUnderWay::of(*match), true));
    } else {
        topScene(new PartyConfirmScene(*match));
    }
}
