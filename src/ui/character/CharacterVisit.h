#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "data/character/CharacterDataDetail.h"
#include "data/deck/DeckManager.h"
#include "ui/frame/HeaderType.h"

class RZSceneBase;
struct ReinforceContext;
namespace engine {
class Node;
}

// One opening of the close look at a character: who is looked at, and what may be done there.
//
//     CharacterVisit::picker().of(*record).open(*this);
struct CharacterVisit {
    enum class From { Quests, Arena, GrandParty, ArenaEvent, Coop };
    // Nobody's are known from the master data, or from a list of results.
    enum class Owner { Mine, Nobodys, Others };
    enum class Page { Normal, Arena, Coop };

    // Where he was opened from a crew. It is saved before the player leaves, when the server has
    // told anew of the character, and before he leads on to growth.
    struct Crew {
        // A popup that says why it can't be saved; null when it can. "closed" is its OK.
        std::function<engine::Node*(std::function<void()> closed)> refuse;
        std::function<void(RZHttpAgent& agent, AsyncCallback done)> save;
    };

    // Null for nobody.
    std::shared_ptr<const CharacterDataDetail> character;
    // Decides which page comes first.
    From from = From::Quests;
    // That of the opener's screen.
    HEADER_TYPE header = HEADER_NORMAL;
    Owner owner = Owner::Mine;
    // Has no story, no voice and no help, and leaves the mark "new".
    bool isPreview = false;
    bool canGoBack = true;   // by a button; a tap beside everything leaves in any case
    bool isHighest = false;  // as he is when raised as far as possible
    bool canGrow = true;
    bool canMark = true;  // as a favourite
    bool canTurnPage = true;
    bool hasCoopPage = true;
    bool asksServer = true;        // for an owned character, once after the login
    bool showsPlainPower = false;  // in the arena, without the effects of its rules
    bool arrives = false;          // is presented as new first
    bool opensSupport = false;     // the support skill's popup at the start
    bool isGpLeader = false;       // somebody leads his crew in the grand party
    bool opensGp = false;          // its skills first
    std::optional<Crew> crew;
    // Back from growth, whose menu opens again.
    std::shared_ptr<ReinforceContext> growth;

    // ---- by who opens it; what differs further is set afterwards ----
    static CharacterVisit box() { return {}; }
    static CharacterVisit inCrew(DECK_TYPE kind, size_t number);
    // In crews of the arena, which bring their own "save".
    static CharacterVisit inCrew(From from, Crew crew);
    // Who is to be picked for something.
    static CharacterVisit picker();
    // Who may be gone afterwards.
    static CharacterVisit toBeSpent();
    static CharacterVisit somebodyElses();
    static CharacterVisit justGot();
    // A line-up, or one result among many.
    static CharacterVisit lineUp();
    static CharacterVisit drawn();
    // Who is to be met or had somewhere, with his story.
    static CharacterVisit recommended();
    // What a store offers.
    static CharacterVisit onOffer();
    static CharacterVisit highest();

    // Puts somebody in: nobody, when the player has him no longer or the master data lack him. Of a
    // character with two forms the whole, with the form chosen.
    CharacterVisit of(const CharacterDataLite& character) const;
    CharacterVisit of(uint64_t userCharacterId) const;
    // As the master data have him; for highest() at his highest.
    struct Raised {
        int levelLimitBreaks = 0;
        int illustCharacterId = -1;
        int effectPencilStep = 0;
    };
    CharacterVisit ofKind(int characterId) const { return ofKind(characterId, {}); }
    CharacterVisit ofKind(int characterId, const Raised& raised) const;

    // False when nobody is there, and no screen comes.
    bool open(RZSceneBase& screen) const;

    // The one that comes first, then those that the player can turn to.
    std::vector<Page> getPages() const;
};
