#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/character/CharacterLimits.h"
#include "data/deck/Deck.h"

// What a quest wants of a whole crew, its helper included. All of it must hold.
class CrewLimits {
public:
    // Reads it once for all crews.
    explicit CrewLimits(int questId);

    struct Verdict {
        // What is asked of each member; the others are asked of the whole crew.
        bool areMembersAllowed = true;
        bool isCostAllowed = true;
        bool isHelperSomebodyElse = true;  // than the members
        bool areKindsThere = true;
        bool areSupportersThere = true;
        // " 55/50" where the sum of the costs is too high.
        std::string cost;

        bool isAllowed() const {
            return areMembersAllowed && isCostAllowed && isHelperSomebodyElse && areKindsThere &&
                   areSupportersThere;
        }
    };
    // The helper is null for nobody.
    Verdict judge(const Deck& crew, const CharacterDataDetail* helper) const;

    const CharacterLimits& ofCharacters() const { return m_characters; }
    // Some condition is about costs, which screens then show beside the levels.
    bool hasCostLimit() const { return m_hasCostLimit; }
    // Of the quest's clears; 0 for none.
    int getClearLimit() const { return m_clearLimit; }
    bool asksForReview() const { return m_asksForReview; }

private:
    using Matches = std::function<bool(const CharacterDataDetail& character)>;
    struct Kind {
        Matches matches;
        int64_t count = 0;
    };

    void addKinds(const std::string& json);
    bool hasKinds(const Deck& crew, const CharacterDataDetail* helper) const;
    bool hasSupporters(const Deck& crew) const;

    CharacterLimits m_characters;
    std::vector<int64_t> m_mostCosts;
    bool m_wantsOtherHelper = false;
    std::vector<Kind> m_kinds;
    std::vector<Matches> m_supporters;
    bool m_hasCostLimit = false;
    int m_clearLimit = 0;
    bool m_asksForReview = false;
};
