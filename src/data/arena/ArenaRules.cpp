/*
 * Turns a JSON text of master data into a flat list of effects and sums up those that hold for one
 * character. Parsing happens once, in the constructor, which drops entries it can't use; the
 * getters only read the list afterwards. An effect has to pass two tests before its value counts:
 * its condition on the leader, and whom it concerns.
 */
#include "data/arena/ArenaRules.h"

#include <algorithm>
#include <optional>

#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using rizud::alt_json::readIds;

namespace {

constexpr int kOwnLeader = 30;
constexpr int kOtherLeader = 31;

// By the numbers that the server gives them, from 1 on.
constexpr int ArenaFigures::*kFigures[]{&ArenaFigures::attackDamage, &ArenaFigures::restoration,
                                        &ArenaFigures::health, &ArenaFigures::defense,
                                        &ArenaFigures::speed};

bool contains(const std::vector<int64_t>& list, int64_t value) {
    return std::ranges::count(list, value) > 0;
}

}  // namespace

ArenaRules::ArenaRules(const std::string& json) {
    const JsonTree tree(json);
    const ServerObject root(tree);
    m_description = root.text("description");
    for (const yajl_val entry : root.items("data")) {
        const ServerObject rule(entry);
        const int64_t trigger = rule.object("trigger").integer("type");
        const ServerObject target = rule.object("target");
        const ServerObject effect = rule.object("effect");
        const int64_t figure = effect.integer("type");
        // Checked here because getEffects() uses figure - 1 as an index into kFigures without
        // another test. With five figures, 5 leads to speed, while 0 and 6 are dropped with their
        // whole entry.
        if ((trigger != 0 && trigger != kOwnLeader && trigger != kOtherLeader) || figure < 1 ||
            figure > std::ssize(kFigures)) {
            continue;
        }
        // Trigger 31 becomes Never, which getEffects() doesn't count, whatever hasLeader says.
        m_effects.push_back({.condition = trigger == 0            ? Condition::None
                                          : trigger == kOwnLeader ? Condition::Leader
                                                                  : Condition::Never,
                             .attributes = readIds(target.member("trademarks")),
                             .types = readIds(target.member("character_types")),
                             .tags = readIds(target.member("character_tags")),
                             .figure = static_cast<int>(figure),
                             .value = static_cast<int>(effect.integer("value"))});
    }
}

// Whoever is in one of the lists; without any list everybody.
bool ArenaRules::Effect::concerns(const CharacterDataLite& character) const {
    // An empty list matches nobody by itself, so a rule that names only types isn't widened by its
    // empty attributes.
    return (attributes.empty() && types.empty() && tags.empty()) ||
           contains(attributes, character.attribute) || contains(types, character.characterType) ||
           contains(types, character.subCharacterType) ||
           std::ranges::any_of(character.characterTagIds,
                               [this](int64_t tag) { return contains(tags, tag); });
}

ArenaFigures ArenaRules::getEffects(const CharacterDataLite& character, bool hasLeader) const {
    ArenaFigures sum;
    for (const Effect& effect : m_effects) {
        const bool holds = effect.condition == Condition::None ||
                           (effect.condition == Condition::Leader && hasLeader);
        if (holds && effect.concerns(character)) {
            // Several effects on one figure add up: 10 and -4 make 6.
            sum.*kFigures[effect.figure - 1] += effect.value;
        }
    }
    return sum;
}

int ArenaRules::getCombatPower(const CharacterDataLite& character, bool hasLeader) const {
    // The leading :: reaches the free function; without it the name would find this method.
    return ::getCombatPower(
        character, addRuleEffects(getArenaFigures(character), getEffects(character, hasLeader)));
}
