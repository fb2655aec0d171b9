#pragma once

#include <array>
#include <string>

#include "engine/Node.h"

class RZLabelTTF;
namespace rzlayout {
class Layout;
}

// A crew in the alliances' event, before its fight and after it: who leads it beside his name,
// standing and power, above a strip for all its members.
class EventPlate : public engine::Node {
public:
    enum class Side { Own, Other };
    struct Crew {
        Side side;
        int leaderId;  // 0 for nobody
        std::string name;
        int power;
    };
    static constexpr engine::Size SIZE{320, 130};

    static EventPlate* create(const Crew& crew);
    bool init(const Crew& crew);
    using Node::init;

    // The player's rank, or the level of his opponents.
    static std::string tellStanding(Side side, int standing);
    RZLabelTTF* addStanding(int standing);
    void addHighestLevel();
    engine::Node* getStandingBox() const { return m_standing; }

    // Of the members' icons.
    using Places = std::array<const rzlayout::Layout*, 8>;
    static const Places& getPlaces(Side side);

private:
    engine::Node* addPicture(engine::Node* parent, const std::string& name,
                             const engine::Point& place, const engine::Point& anchor = {});

    Side m_side = Side::Own;
    engine::Node* m_standing = nullptr;  // a child
};
