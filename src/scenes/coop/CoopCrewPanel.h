#pragma once

#include <string>

#include "scenes/deck/CrewPage.h"

class Deck;

// A crew for two as both players see it in their room, under its owner's name.
class CoopCrewPanel : public engine::Node {
public:
    struct Owner {
        std::string name;
        bool isMe = false;
    };
    // Null for a crew that nobody knows yet.
    static CoopCrewPanel* create(const Deck* crew, const Owner& owner);
    bool init(const Deck* crew, const Owner& owner);
    using Node::init;

private:
    void addLeader(const Deck& crew);
    void addMembers(const Deck* crew);
    void addOwner(const Owner& owner);

    engine::Node* m_plate = nullptr;  // a child
};

// One of the player's own crews, through which he leafs.
class CoopCrewPage : public CrewPage {
public:
    static CoopCrewPage* create(size_t number);
    bool init(size_t number);
    using CrewPage::init;

protected:
    void build() override;

private:
    size_t m_number = 0;
};
