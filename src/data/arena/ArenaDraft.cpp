/*
 * Lets the player rearrange one crew or a whole party on a draft, and writes the result back to
 * ArenaDecks only in keep(). Places are numbered through all crews: dividing by ArenaDeck::PLACES
 * gives the crew, the remainder the place in it. put() and exchange() don't check who may stand
 * there, so findFault() has to be asked before. They note the places they touch, and canStand()
 * and keep() work from these notes.
 */
#include "data/arena/ArenaDraft.h"

#include <algorithm>
#include <utility>

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterGroups.h"
#include "data/character/VersusForms.h"

ArenaDraft::ArenaDraft(ArenaKind kind, size_t page)
    : m_kind(kind),
      m_first(kind == ArenaKind::GrandParty ? page * ArenaDecks::DECKS_OF_PARTY : page),
      m_crews(kind == ArenaKind::GrandParty ? ArenaDecks::DECKS_OF_PARTY : 1) {
    // A party's page counts in whole parties: with three decks each, page 2 begins at deck 6 and
    // takes decks 6, 7 and 8. For the other kinds the page is itself the index of the single deck.
    for (size_t i = 0; i < m_crews.size(); ++i) {
        m_crews[i] = ArenaDecks::getInstance().get(kind, m_first + i);
    }
}

int ArenaDraft::countPlaces() const {
    return static_cast<int>(m_crews.size()) * ArenaDeck::PLACES;
}

const DeckCharacter& ArenaDraft::at(int place) const {
    return crewOf(place).at(placeInCrew(place));
}

// ---- who may stand there ------------------------------------------------------------------------

PlaceFault ArenaDraft::findFault(const CharacterDataLite& character, int place) const {
    const auto whole =
        character.hasVersusChildCharacters ? character.createFullCharacterData() : nullptr;
    if (!whole || whole->childCharacters.empty()) {
        return findFormFault(character, place);
    }
    // The player picks one of his forms afterwards; each has a cost of its own.
    PlaceFault fault = PlaceFault::None;
    // One form without a fault is enough to let the character in. If every form has one, the fault
    // of the last form is returned.
    for (int form = 0; form < std::ssize(whole->childCharacters); ++form) {
        fault = findFormFault(*VersusForms::createForm(*whole, form), place);
        if (fault == PlaceFault::None) {
            break;
        }
    }
    return fault;
}

// The order of the checks decides which fault is told when several apply: himself in this crew,
// then the other crews, then a likeness in this crew, then the exceptional group, and the cost
// last.
PlaceFault ArenaDraft::findFormFault(const CharacterDataLite& form, int place) const {
    const ArenaDeck& crew = crewOf(place);
    bool isSame = false;
    for (int i = 0; i < ArenaDeck::PLACES; ++i) {
        const DeckCharacter& member = crew.at(i);
        if (!member) {
            continue;
        }
        // In the very place another of his forms may be picked.
        const bool isReplaced = i == placeInCrew(place);
        if (member->userCharacterId == form.userCharacterId &&
            !(isReplaced && member->characterId != form.characterId)) {
            return PlaceFault::InThisCrew;
        }
        // Only noted for now, because a later member may be the character himself, and that fault
        // goes first. Whoever stands in the place itself doesn't count, as he would leave it.
        isSame |= !isReplaced && CharacterGroups::isIdentical(*member, form);
    }
    if (const PlaceFault fault = findFaultInOtherCrews(form, place); fault != PlaceFault::None) {
        return fault;
    }
    if (isSame) {
        return PlaceFault::SameCharacter;
    }
    if (form.belongsToExceptionalGroup()) {
        return PlaceFault::NoFighter;
    }
    // The member who would leave is taken off first. If the crew costs 50, he costs 12 and the
    // newcomer 15, then 53 is compared with the limit; reaching the limit exactly is still
    // allowed.
    const int spent = crew.getCost(m_kind) - (at(place) ? getArenaCost(*at(place), m_kind) : 0);
    return spent + getArenaCost(form, m_kind) > ArenaDeck::MOST_COST ? PlaceFault::TooDear
                                                                     : PlaceFault::None;
}

// Finds the character himself, or another one of his kind.
PlaceFault ArenaDraft::findFaultInOtherCrews(const CharacterDataLite& form, int place) const {
    PlaceFault fault = PlaceFault::None;
    for (const ArenaDeck& crew : m_crews) {
        // Comparing addresses leaves out the crew that the place belongs to, which findFormFault()
        // has searched already. With a single crew nothing is left to search.
        for (int i = 0; i < ArenaDeck::PLACES && &crew != &crewOf(place); ++i) {
            const DeckCharacter& member = crew.at(i);
            if (!member || member->characterId != form.characterId) {
                continue;
            }
            if (member->userCharacterId == form.userCharacterId) {
                return PlaceFault::InOtherCrew;
            }
            // The search goes on after this, since the character himself may still turn up and
            // InOtherCrew takes precedence.
            fault = PlaceFault::SameCharacter;
        }
    }
    return fault;
}

// ---- changes ------------------------------------------------------------------------------------

void ArenaDraft::put(int place, DeckCharacter member) {
    m_changedPlaces.insert(place);
    crewOf(place).put(placeInCrew(place), std::move(member));
}

void ArenaDraft::exchange(int place, int other) {
    if (&crewOf(place) == &crewOf(other)) {
        m_changedPlaces.insert({place, other});
        crewOf(place).exchange(placeInCrew(place), placeInCrew(other));
    }
}

bool ArenaDraft::canStand() const {
    // Crews without a changed place aren't looked at, so an untouched draft can stand even if a
    // crew in it has no main member.
    return std::ranges::all_of(m_changedPlaces,
                               [this](int place) { return crewOf(place).hasMainMember(); });
}

// Takes over the changed places only: members at the others may have grown meanwhile.
void ArenaDraft::keep() {
    if (m_changedPlaces.empty()) {
        return;
    }
    // Has to come before the loop, which copies the leader places from the draft into the stored
    // decks.
    chooseLeader();
    ArenaDecks& decks = ArenaDecks::getInstance();
    for (int i = 0; i < std::ssize(m_crews); ++i) {
        ArenaDeck now = decks.get(m_kind, m_first + i);
        for (int place = 0; place < ArenaDeck::PLACES; ++place) {
            // Turns crew and place back into the number used by the draft: place 2 of the second
            // crew is 1 * PLACES + 2.
            if (m_changedPlaces.contains(i * ArenaDeck::PLACES + place)) {
                now.setPlace(place, m_crews[i].getPlace(place));
            }
        }
        now.setLeaderPlace(m_crews[i].getLeaderPlace());
        decks.set(m_kind, m_first + i, now);
    }
    // From here the draft counts as unchanged, so another keep() does nothing until a place
    // changes again.
    m_changedPlaces.clear();
}

void ArenaDraft::chooseLeader() {
    // One leader serves the whole party, so a leader in any crew is enough. Otherwise the first
    // taken place of the first crew that has one is chosen; a party without members stays without
    // a leader.
    if (m_kind != ArenaKind::GrandParty ||
        std::ranges::any_of(m_crews, [](const ArenaDeck& crew) {
            return crew.getLeaderPlace() != ArenaDeck::NOBODY;
        })) {
        return;
    }
    for (ArenaDeck& crew : m_crews) {
        for (int place = 0; place < ArenaDeck::PLACES; ++place) {
            if (crew.at(place)) {
                crew.setLeaderPlace(place);
                return;
            }
        }
    }
}
