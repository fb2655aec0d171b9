#pragma once

#include <string>
#include <vector>

#include "data/character/ArenaStatus.h"

// What a stage, a grand party or an event adds to figures of characters, or takes from them.
class ArenaRules {
public:
    ArenaRules() = default;
    // From a text of the master data; one that can't be read has no effects.
    explicit ArenaRules(const std::string& json);

    const std::string& getDescription() const { return m_description; }
    // Some effects hold only in a party with a leader.
    ArenaFigures getEffects(const CharacterDataLite& character, bool hasLeader = false) const;
    int getCombatPower(const CharacterDataLite& character, bool hasLeader = false) const;

private:
    enum class Condition { None, Leader, Never };
    struct Effect {
        Condition condition = Condition::None;
        std::vector<int64_t> attributes;
        std::vector<int64_t> types;
        std::vector<int64_t> tags;
        int figure = 0;
        int value = 0;

        bool concerns(const CharacterDataLite& character) const;
    };

    std::string m_description;
    std::vector<Effect> m_effects;
};
