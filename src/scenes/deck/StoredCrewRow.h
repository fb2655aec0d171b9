#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "data/deck/StoredCrews.h"
#include "engine/Node.h"

namespace rzlayout {
class Layout;
}

// A stored crew in the list of all: its members, ship and name, and what can be done with it.
class StoredCrewRow : public engine::Node {
public:
    static constexpr engine::Size SIZE{308, 166};

    enum class Action { Rename, Remove, Restore, LookAtMember, LookAtSupporter };
    struct Touched {
        Action action;
        DeckCharacter character = {};
    };

    static StoredCrewRow* create(const StoredCrew& crew, size_t number);
    bool init(const StoredCrew& crew, size_t number);
    using Node::init;

    // What lies at that place on the screen.
    std::optional<Touched> find(const engine::Point& place) const;

private:
    void addButton(const rzlayout::Layout& picture, Action action);
    void addMembers(const Deck& crew);
    void addShip(const Deck& crew);

    struct Area {
        engine::Node* node;  // a child
        Touched touched;
    };
    std::vector<Area> m_areas;
};
