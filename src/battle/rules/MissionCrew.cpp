/*
 * Checks the allies on the field against the conditions in a mission's arguments. A check speaks
 * up through ask() only where the arguments have its key, and two flags gather the verdict:
 * whether anything was asked, and whether anything was missed. All checks run before the flags are
 * read, and their order doesn't matter. The battle isn't changed. The checker holds references to
 * the field and the arguments, so both have to outlive it.
 */
#include "battle/rules/MissionCrew.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/data/Contains.h"
#include "battle/rules/States.h"
#include "framework/json/JsonTree.h"

namespace Quest {
namespace {

using Ids = std::vector<int>;

bool isFriend(const Actor& actor) {
    return actor.parameter.isFriendLeader || actor.parameter.isGuestLeader;
}
bool isCaptain(const Actor& actor) {
    return actor.parameter.isLeader;
}
bool isAnybody(const Actor&) {
    return true;
}
using Whom = bool (*)(const Actor&);

int idOf(const Actor& actor, bool isGroup) {
    return isGroup ? actor.parameter.characterGroupId : actor.parameter.characterId;
}

// An entry is an id, or a list of which one is enough.
std::vector<Ids> alternatives(const std::string& text) {
    const JsonTree tree(text);
    // A value that isn't an integer becomes 0 instead of being dropped, so a list keeps its
    // length.
    const auto idIn = [](yajl_val value) {
        return YAJL_IS_INTEGER(value) ? static_cast<int>(YAJL_GET_INTEGER(value)) : 0;
    };
    std::vector<Ids> groups;
    // Each entry gives one group, so the number of groups is the number of characters asked for:
    // [5, [7, 8]] becomes {5} and {7, 8}, which asks for two.
    for (const yajl_val entry : arrayItems(tree)) {
        Ids& ids = groups.emplace_back();
        if (YAJL_IS_INTEGER(entry)) {
            ids.push_back(idIn(entry));
        }
        std::ranges::transform(arrayItems(entry), std::back_inserter(ids), idIn);
    }
    return groups;
}

// The mission's conditions, each only where the mission has it.
class Crew {
public:
    Crew(const BattleField& field, const Arguments& args) : m_field(field), m_args(args) {}

    // None of them is missed, and there was one.
    bool isAsAsked() {
        friends();
        members();
        rarity("", isAnybody);
        rarity("leader_", isCaptain);
        rarity("friend_leader_", isFriend);
        captain("leader_character_", isCaptain);
        captain("friend_leader_character_", isFriend);
        sizes();
        included("include_character_ids", false);
        included("include_character_group_ids", true);
        return m_isAsked && !m_isMissed;
    }

private:
    // A miss is only ever added, so a later condition that holds can't undo an earlier one that
    // failed.
    void ask(bool holds) {
        m_isAsked = true;
        m_isMissed |= !holds;
    }

    bool any(Whom whom, const Ids& ids, bool isGroup) const {
        return m_field.allies.find(
            [&](const Actor& ally) { return whom(ally) && contains(ids, idOf(ally, isGroup)); });
    }

    // Where both keys are there, "no_friend" wins and "need_friend" isn't looked at.
    void friends() {
        const bool hasFriend = m_field.allies.find(isFriend);
        if (m_args.has("no_friend")) {
            ask(!hasFriend);
        } else if (m_args.has("need_friend")) {
            ask(hasFriend);
        }
    }

    // Exactly these, the friend apart.
    void members() {
        // Ids of characters go before ids of groups; the groups are read only where
        // "character_ids" is missing.
        const bool isGroup = !m_args.has("character_ids");
        const char* const key = isGroup ? "character_group_ids" : "character_ids";
        if (!m_args.has(key)) {
            return;
        }
        const std::vector<Ids> groups = alternatives(m_args.text(key));
        const auto isOwn = [](const Actor& ally) { return !isFriend(ally); };
        // The count keeps out extra members, and the search makes sure that each entry is met.
        // With {5} and {7, 8}, own allies 5 and 8 pass; 5, 8 and 9 fail, as three aren't two.
        ask(static_cast<int>(groups.size()) == m_field.allies.count(isOwn) &&
            std::ranges::all_of(groups, [&](const Ids& ids) { return any(isOwn, ids, isGroup); }));
    }

    void rarity(const std::string& prefix, Whom whom) {
        const std::string least = prefix + "rarity_more_than_or_equal_to";
        const std::string most = prefix + "rarity_less_than_or_equal_to";
        const std::string exact = prefix + "rarity_equal_to";
        // Each bound that is present is asked by itself, so two of them make a range: at least 3
        // and at most 5 lets 4 pass and 6 fail.
        for (const std::string& key : {least, most, exact}) {
            if (m_args.has(key.c_str())) {
                const auto asked = static_cast<int>(m_args.integer(key.c_str()));
                // Allies that aren't meant pass, so a bound for the friend also holds in a crew
                // without one.
                ask(m_field.allies.all([&](const Actor& ally) {
                    const int own = ally.parameter.rarity;
                    return !whom(ally) || (key == least  ? own >= asked
                                           : key == most ? own <= asked
                                                         : own == asked);
                }));
            }
        }
    }

    void captain(const std::string& prefix, Whom whom) {
        // The first key found decides and the others are ignored. Its ending tells a list from a
        // single id, and "group" in it tells which id of the ally is compared: "group_ids" is a
        // list of group ids.
        for (const char* suffix : {"id", "ids", "group_id", "group_ids"}) {
            const std::string key = prefix + suffix;
            if (m_args.has(key.c_str())) {
                const Ids ids = key.ends_with("ids")
                                    ? m_args.integers(key.c_str())
                                    : Ids{static_cast<int>(m_args.integer(key.c_str()))};
                ask(any(whom, ids, key.find("group") != std::string::npos));
                return;
            }
        }
    }

    // Cost and count take in every ally, the friend too, unlike members().
    void sizes() {
        int cost = 0;
        m_field.allies.each([&cost](const Actor& ally) { cost += ally.parameter.cost; });
        const int count = m_field.allies.count(isAnybody);
        if (m_args.has("cost_less_than_or_equal_to")) {
            ask(cost <= m_args.integer("cost_less_than_or_equal_to"));
        }
        // The upper bound is read only where there is no lower one.
        if (m_args.has("character_num_more_than_or_equal_to")) {
            ask(count >= m_args.integer("character_num_more_than_or_equal_to"));
        } else if (m_args.has("character_num_less_than_or_equal_to")) {
            ask(count <= m_args.integer("character_num_less_than_or_equal_to"));
        }
        if (m_args.has("trademark_ids")) {
            const Ids ids = m_args.integers("trademark_ids");
            ask(m_field.allies.all(
                [&ids](const Actor& ally) { return contains(ids, ally.attributeInForce()); }));
        }
        if (m_args.has("character_type_ids")) {
            const Ids ids = m_args.integers("character_type_ids");
            ask(m_field.allies.all(
                [&](const Actor& ally) { return isOfType(m_field, ally, ids); }));
        }
    }

    void included(const char* key, bool isGroup) {
        if (m_args.has(key)) {
            // Each id needs an ally, but others may be there as well. A list without ids holds,
            // and still counts as asked.
            ask(std::ranges::all_of(m_args.integers(key),
                                    [&](int id) { return any(isAnybody, {id}, isGroup); }));
        }
    }

    const BattleField& m_field;
    const Arguments& m_args;
    bool m_isAsked = false;
    bool m_isMissed = false;
};

}  // namespace

bool isCrewAsAsked(const Battle& battle, const Arguments& args) {
    return Crew(battle.field, args).isAsAsked();
}

}  // namespace Quest
