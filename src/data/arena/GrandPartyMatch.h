#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/arena/ArenaFightRecord.h"

// Somebody of another player's crew, as the server tells of him.
struct ArenaRivalMember {
    static constexpr int MAIN = 1;
    static constexpr int RESERVE = 2;

    int type = MAIN;
    int position = 0;
    int characterId = 0;
    int level = 0;
    int health = 0;
    int attack = 0;
    int healing = 0;
    int activeSkillLevel = 0;
    int passiveSkillLevel = 0;
    int gpAbilityLevel = 0;
    int levelLimitBreaks = 0;
    int limitBreakStatus = 0;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.type, self.position, self.characterId, self.level, self.health,
                   self.attack, self.healing, self.activeSkillLevel, self.passiveSkillLevel,
                   self.gpAbilityLevel, self.levelLimitBreaks, self.limitBreakStatus);
    }
};

// Up to three fights between the crews of two parties, kept with the fight that is open.
struct GrandPartyMatch {
    static constexpr int FIGHTS = 3;
    enum Result { NOT_FOUGHT = 0, WON = 1, LOST = 2 };

    struct Rival {
        std::string userCode;
        std::string name;
        int wins = 0;
        int leaderCharacterId = 0;
        std::vector<std::vector<ArenaRivalMember>> decks;

        template <class Self, class Field>
        static void fields(Self& self, Field&& field) {
            listFields(field, self.userCode, self.name, self.wins, self.leaderCharacterId,
                       self.decks);
        }
    };

    int64_t eventId = 0;
    int64_t matchId = 0;  // 0 until its first fight is open
    std::vector<int> results = std::vector<int>(FIGHTS);
    int fight = 0;
    int firstDeck = 0;
    // Within the party: which crew fights when.
    std::vector<int> order{0, 1, 2};
    int winsAtStart = 0;
    Rival rival;
    std::vector<int> ownPowers = std::vector<int>(FIGHTS);
    std::vector<int> rivalPowers = std::vector<int>(FIGHTS);
    // Its type is 0 while no fight is open.
    ArenaFightRecord openFight;

    template <class Self, class Field>
    static void fields(Self& self, Field&& field) {
        listFields(field, self.eventId, self.matchId, self.results, self.fight, self.firstDeck,
                   self.order, self.winsAtStart, self.rival, self.ownPowers, self.rivalPowers,
                   self.openFight);
    }

    bool hasOpenFight() const { return openFight.type != 0; }

    int getDeck() const { return firstDeck + order[fight]; }
    int count(Result result) const;
    bool isValid() const;

    static std::optional<GrandPartyMatch> load();
    void keep() const;
    static void clear();
    // Forgets its number, too: a match whose number the server is told later counts as void.
    static void forget();
    // A match of another version can't go on. The number that the server knows it by stays.
    static void putAwayOthers();
};
