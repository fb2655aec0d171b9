#pragma once

#include <vector>

#include "engine/Node.h"

// One crew of a grand party: a member's figure, how strong it is, and which place it fights at.
class PartyPlate : public engine::Node {
public:
    struct Content {
        bool isOpponents = false;
        int characterId = 0;  // nobody's figure for 0
        int power = 0;
        int order = 0;  // from 0; another number shows none
        bool hasLeader = false;
        // The opponent keeps this crew a secret.
        bool isSecret = false;
    };
    static PartyPlate* create(const Content& content);
    bool init(const Content& content);
    using Node::init;

    void setOrder(int order);

private:
    void addFigure(const Content& content);

    std::vector<engine::Node*> m_orders;  // children
};

// Whoever leads a party, large beside its crews; null without his picture.
engine::Node* createPartyLeader(int characterId);
// The player's three crews side by side, with their sum, at the lower edge of a match's screens.
engine::Node* createPartyFooter(const std::vector<PartyPlate::Content>& crews);
