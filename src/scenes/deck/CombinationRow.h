#pragma once

#include "engine/Node.h"

struct CooperationPattern;

// A combination with its members and what it does.
class CombinationRow : public engine::Node {
public:
    static constexpr engine::Size SIZE{297, 186};

    // With "marksCrew", members who stand in the player's crew are marked.
    static CombinationRow* create(const CooperationPattern& pattern, bool marksCrew);
    bool init(const CooperationPattern& pattern, bool marksCrew);
    using Node::init;

private:
    void addMembers(const CooperationPattern& pattern, bool marksCrew);
    void addEffect(const std::string& description);
};
