#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/arena/ArenaFightRecord.h"
#include "net/http/ServerCall.h"
#include "text/FontCodes.h"

class CrewPage;
class OpponentsScene;
namespace engine {
class Node;
}
namespace rzlayout {
class Layout;
}

// Whom the player can choose from, as one visit of the list has them.
struct OpponentChoices {
    struct Choice {
        // Whose pictures the card needs.
        std::vector<int64_t> characterIds;
        bool isOfEvent = false;  // in the list's second tab
        std::function<CrewPage*(OpponentsScene& screen)> createCard;
        // In a lesson: leads to this opponent, without a way back.
        std::function<void(OpponentsScene& screen)> fightInLesson = {};
    };
    std::vector<Choice> all;
    // What is told of the player beside his crew, under a caption.
    std::string standing;
    FontCodes::FONT_PATTERN standingPattern = FontCodes::FONT_PATTERN_10;
    // Told first; nothing when empty.
    std::vector<std::string> news;
    // Who can be fought since the last visit, and what is said of him.
    std::function<CrewPage*(OpponentsScene& screen)> createUnlocked;
    std::string unlockedWords;
    // How often others can still be asked for; -1 without a limit.
    int searchesLeft = -1;
    // An event is open that ends soon.
    bool hasLimitedBoss = false;
};

// How the lists of opponents differ.
struct OpponentList {
    using Done = std::function<void(RZHttpAgent& agent, ASYNC_RESULT result,
                                    const OpponentChoices& choices)>;
    void (*fetch)(RZHttpAgent& agent, Done done);
    // Looks for other opponents than these; null where there are no others.
    void (*search)(int searchesLeft, RZHttpAgent& agent, AsyncCallback done) = nullptr;
    bool hasTabs = false;
    const rzlayout::Layout* caption = nullptr;
    // The player's own crews at the lower edge.
    engine::Node* (*createOwnCrews)(const OpponentChoices& choices) = nullptr;

    static const OpponentList& of(FightType type);
};
