#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/character/CharacterGrowth.h"
#include "data/deck/Penetration.h"

class RZNormalScene;
struct Popup;

// What the members of a crew and their supporters do by themselves, to be read, and how far their
// hits pass the limit of damage.
struct CrewSkills {
    struct Skill {
        int type = 0;  // of the sign before it
        std::string text;
    };
    // One of the characters of a row: a member, or each of those who fight as one.
    struct Form {
        int characterId = 0;
        std::vector<Skill> skills;
    };
    struct Support {
        int characterId = 0;
        int level = 0;
        std::string text;
    };
    enum class Place { Captain, Member, Helper };
    struct Row {
        int characterId = 0;
        Place place = Place::Member;
        std::vector<PotentialIconStatus> potentialSkills;
        std::vector<Form> forms;
        std::vector<Support> support;  // one at most

        bool isEmpty() const { return potentialSkills.empty() && forms.empty() && support.empty(); }
    };

    std::vector<Row> rows;
    Penetration penetration;

    static CrewSkills of(const Deck& deck, const CharacterDataDetail* helper = nullptr);

    // "explain" follows a tap on a potential skill.
    Popup createPopup(std::function<void(const PotentialIconStatus&)> explain) const;
};

// The same over a screen, with all that can be tapped there. The helper may be null.
void showCrewSkills(RZNormalScene& screen, const Deck& deck,
                    const CharacterDataDetail* helper = nullptr);
