/*
 * Makes arena crews out of the characters in CharacterBox and fills empty decks with them.
 * Characters become candidates with a cost and a power for the kind of arena, CrewBuilder picks
 * among them, and createDeck() turns its choice into a deck. A wish says whom a crew is for and
 * which passive skills help it. The fill functions write into the shared ArenaDecks and leave
 * alone what has a main member.
 */
#include "data/arena/AutomaticCrews.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "data/arena/CrewBuilder.h"
#include "data/arena/CrewPower.h"
#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/VersusForms.h"
#include "data/deck/DeckCharacters.h"
#include "db/models/master/arena/MstPiratesGpAbilityEffectModel.h"
#include "db/models/master/arena/MstPiratesPassiveSkillModel.h"
#include "db/models/master/character/MstLogbookNumMappingModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

namespace {

using Party = std::array<ArenaDeck, ArenaDecks::DECKS_OF_PARTY>;

std::vector<CrewCandidate> findCandidates(ArenaKind kind, bool isOnTrail = false) {
    const ArenaRules rules = getArenaRules(kind, isOnTrail);
    const std::map<int, int> logbook = MstLogbookNumMappingModel::getLogbookNumMapppingDatas();
    std::vector<CrewCandidate> candidates;
    const auto add = [&](std::shared_ptr<const CharacterDataLite> character, int form, int route) {
        const auto number = logbook.find(character->characterId);
        candidates.push_back(
            {.character = character,
             .form = form,
             .cost = getArenaCost(*character, kind),
             .power = rules.getCombatPower(*character),
             .route = route,
             .logbookNumber = number == logbook.end() ? character->logbookId : number->second});
    };
    for (const auto& character : CharacterBox::all()) {
        if (!character || character->belongsToExceptionalGroup()) {
            continue;
        }
        // Without versus forms a character is one candidate with form -1. Otherwise each form,
        // counted from 0, is a candidate of its own, with its own cost and power.
        if (!character->hasVersusChildCharacters) {
            add(character, -1, character->getRouteCategoryId);
            continue;
        }
        // The forms are made from the whole character, created here; if that yields nothing, none
        // of his forms becomes a candidate.
        const auto whole = CharacterDataFactory::createHoldCharacter(character->userCharacterId);
        for (int form = 0; whole && form < std::ssize(whole->childCharacters); ++form) {
            add(VersusForms::createForm(*whole, form), form, character->getRouteCategoryId);
        }
    }
    return candidates;
}

// Collects the passive skills that go with the attributes and types. With neither given the set
// stays empty, and CrewBuilder then finds no helpers.
CrewWish wishFor(const std::vector<int>& attributes, const std::vector<int>& types) {
    CrewWish wish{.attributes = attributes, .types = types};
    const auto add = [&wish](const std::vector<int64_t>& skills) {
        wish.passiveSkills.insert(skills.begin(), skills.end());
    };
    for (const int attribute : attributes) {
        add(MstPiratesPassiveSkillModel::getSelectAttribute(attribute));
    }
    for (const int type : types) {
        add(MstPiratesPassiveSkillModel::getSelectCharacterType(type));
    }
    return wish;
}

ArenaDeck createDeck(const CrewBuilder::Crew& crew) {
    ArenaDeck deck;
    DeckCharacters characters;
    int place = 0;
    // The order of the crew becomes the order of places, from 0 on, so a leader at the front of
    // his crew stands in place 0.
    for (const CrewBuilder::Member member : crew) {
        deck.put(place++, characters.get(member->character->userCharacterId, member->form));
    }
    return deck;
}

// The leader's ability says for whom each crew of the party is; there may be fewer or more.
std::array<CrewWish, 3> wishesOf(const CharacterDataLite& leader) {
    std::array<CrewWish, 3> wishes{wishFor({1}, {}), wishFor({2}, {}), wishFor({3}, {})};
    const auto ability = leader.piratesGpAbilityId > 0
                             ? MstPiratesGpAbilityEffectModel::getModel(
                                   leader.piratesGpAbilityId, leader.piratesGpAbilityLevel)
                             : std::nullopt;
    const JsonTree conditions(ability ? ability->deckCharacterConditionsJson.value() : "");
    if (!conditions) {
        return wishes;
    }
    // The defaults for attributes 1, 2 and 3 go as soon as there are conditions. With two usable
    // ones, the third crew keeps an empty wish and not the default for 3.
    wishes = {};
    size_t deck = 0;
    for (const yajl_val entry : ServerObject(conditions).items("condition")) {
        const ServerObject condition(entry);
        const std::string type = condition.text("type");
        const auto ids = rizud::alt_json::readIds(condition.member("value"));
        const std::vector<int> values(ids.begin(), ids.end());
        // Only entries of these two types use up a crew; after one of another type, the next still
        // goes to the same crew. Once three wishes are set, further entries are ignored.
        if (deck < wishes.size() && type == "trademarks") {
            wishes[deck++] = wishFor(values, {});
        } else if (deck < wishes.size() && type == "character_types") {
            wishes[deck++] = wishFor({}, values);
        }
    }
    return wishes;
}

const CrewCandidate* chooseLeader(const std::vector<CrewCandidate>& candidates) {
    const auto best = std::ranges::max_element(candidates, {}, [](const CrewCandidate& each) {
        // Priority decides first, and power only between equals: priority 2 with power 100 beats
        // priority 1 with power 900.
        return std::pair(getGpLeaderPriority(*each.character), each.power);
    });
    return best == candidates.end() ? nullptr : &*best;
}

const CrewCandidate* findCandidate(const std::vector<CrewCandidate>& candidates,
                                   const CharacterDataLite& character) {
    const auto found = std::ranges::find_if(candidates, [&character](const CrewCandidate& each) {
        // Both numbers have to match, since one character of the player can stand in the list
        // several times, once for each form.
        return each.character->userCharacterId == character.userCharacterId &&
               each.character->characterId == character.characterId;
    });
    return found == candidates.end() ? nullptr : &*found;
}

}  // namespace

ArenaDeck AutomaticCrews::build(ArenaKind kind, const Wish& wish) {
    const CrewBuilder builder(findCandidates(kind, wish.isOnTrail));
    // Called only in the two modes that need a wish, since making one looks up passive skills.
    const auto crewWish = [&wish] {
        return wishFor(wish.attribute > 0 ? std::vector{wish.attribute} : std::vector<int>(),
                       wish.type > 0 ? std::vector{wish.type} : std::vector<int>());
    };
    switch (wish.mode) {
    case Wish::Mode::Powerful: return createDeck(builder.powerful(crewWish()));
    case Wish::Mode::Recommended: return createDeck(builder.recommended(crewWish()));
    case Wish::Mode::Least: return createDeck(builder.least());
    default: return createDeck(builder.plain());
    }
}

Party AutomaticCrews::buildParty(const DeckCharacter& leader) {
    const std::vector<CrewCandidate> candidates = findCandidates(ArenaKind::GrandParty);
    const CrewCandidate* const first =
        leader ? findCandidate(candidates, *leader) : chooseLeader(candidates);
    Party party;
    // The party stays empty if a given leader isn't among the candidates, if there is nobody to
    // choose, or if the leader alone costs more than a crew may.
    if (!first || first->cost > ArenaDeck::MOST_COST) {
        return party;
    }
    // The builder sorts its own copy, so first still points into candidates. The crews point into
    // the builder's list, and for the leader into this one; both have to live until createDeck()
    // is through.
    const CrewBuilder builder(candidates);
    const auto crews = builder.party(*first, wishesOf(*first->character));
    std::ranges::transform(crews, party.begin(), createDeck);
    // CrewBuilder keeps the leader at the front of the first crew, so he is found in place 0.
    party.front().setLeaderPlace(0);
    return party;
}

bool AutomaticCrews::fillEmptyDecks(ArenaKind kind, const Wish& wish) {
    ArenaDecks& decks = ArenaDecks::getInstance();
    std::optional<ArenaDeck> made;
    for (size_t number = 0; number < decks.getCount(kind); ++number) {
        if (!decks.get(kind, number).hasMainMember()) {
            // Built at the first gap and then reused: all empty decks get the same crew, and
            // without a gap the candidates aren't gathered at all.
            if (!made) {
                made = build(kind, wish);
            }
            decks.set(kind, number, *made);
        }
    }
    return made.has_value();
}

bool AutomaticCrews::fillEmptyParties() {
    ArenaDecks& decks = ArenaDecks::getInstance();
    std::optional<Party> made;
    for (size_t first = 0; first < decks.getCount(ArenaKind::GrandParty);
         first += ArenaDecks::DECKS_OF_PARTY) {
        const auto hasMember = [&](size_t i) {
            return decks.get(ArenaKind::GrandParty, first + i).hasMainMember();
        };
        // Only an empty party is filled: else somebody might stand in it twice, and two would lead.
        if (hasMember(0) || hasMember(1) || hasMember(2)) {
            continue;
        }
        if (!made) {
            made = buildParty(nullptr);
        }
        for (size_t i = 0; i < made->size(); ++i) {
            decks.set(ArenaKind::GrandParty, first + i, (*made)[i]);
        }
    }
    return made.has_value();
}

bool AutomaticCrews::fillEmptyDefence() {
    ArenaDecks& decks = ArenaDecks::getInstance();
    bool isFilled = false;
    for (size_t number = 0; number < decks.getCount(ArenaKind::Defence); ++number) {
        if (decks.get(ArenaKind::Defence, number).hasMainMember()) {
            continue;
        }
        ArenaDeck deck = decks.get(ArenaKind::Attack, number);
        // The last places are emptied one by one until the rest is affordable as a defence, so the
        // members in front stay. A crew that isn't too dear is taken over whole. The loop has no
        // other end, so it counts on an empty deck not being too dear.
        for (int place = ArenaDeck::PLACES - 1; deck.isTooDear(ArenaKind::Defence); --place) {
            deck.put(place, nullptr);
        }
        decks.set(ArenaKind::Defence, number, deck);
        isFilled = true;
    }
    return isFilled;
}
