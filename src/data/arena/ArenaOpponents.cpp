/*
 * Asks the server for the three sorts of opponents, rivals, computers and parties, and turns the
 * replies into plain structs. The three public fetch functions differ only in path, expected
 * member and reader; the template fetch() does the work and hands the finished list to the caller.
 * All sorts share readMembers() for their crews, so the rule for free places is the same
 * everywhere. The readers hold no state and can also be used on other replies that contain the
 * same objects.
 */
#include "data/arena/ArenaOpponents.h"

#include <memory>
#include <utility>

#include "data/character/CharacterDataLite.h"
#include "framework/json/ServerObject.h"

namespace {

using ArenaOpponents::Computer;
using ArenaOpponents::Computers;
using ArenaOpponents::Parties;
using ArenaOpponents::Rival;

// Reads from two levels: type and position belong to the entry in the deck, all the rest to the
// character inside it. An entry without a type counts as a main member.
ArenaRivalMember readMember(yajl_val value) {
    const ServerObject member(value);
    const ServerObject character = member.object("user_character");
    const auto number = [&character](const char* name) {
        return static_cast<int>(character.integer(name));
    };
    return {.type = static_cast<int>(member.integer("character_type", ArenaRivalMember::MAIN)),
            .position = static_cast<int>(member.integer("position")),
            .characterId = number("character_id"),
            .level = number("level"),
            .health = number("pirates_stamina"),
            .attack = number("pirates_attack"),
            .healing = number("pirates_healing"),
            .activeSkillLevel = number("pirates_active_skill_level"),
            .passiveSkillLevel = number("pirates_passive_skill_level"),
            .gpAbilityLevel = number("pirates_gp_ability_level"),
            .levelLimitBreaks = number("level_limit_break_composition_count"),
            .limitBreakStatus = number("pirates_limit_break_status")};
}

// Free places are dropped, so an index in the result is not a place in the crew. If the entries
// have the characters 0, 1203 and the blank one, the result has 1203 alone at index 0, and only
// its position tells where it stands.
std::vector<ArenaRivalMember> readMembers(const ServerObject& deck) {
    std::vector<ArenaRivalMember> members;
    for (const yajl_val entry : deck.items("user_pirates_deck_characters")) {
        const ArenaRivalMember member = readMember(entry);
        // A free place may be told as well.
        if (member.characterId > 0 && member.characterId != CharacterDataLite::BLANK_CHARACTER_ID) {
            members.push_back(member);
        }
    }
    return members;
}

Rival readRival(const ServerObject& rival) {
    return {.userCode = rival.text("user_code"),
            .name = rival.text("user_name"),
            .pointsForWin = static_cast<int>(rival.integer("win_ranking_point")),
            .pointsForLoss = static_cast<int>(rival.integer("lose_ranking_point")),
            .ranking = static_cast<int>(rival.integer("ranking")),
            .members = readMembers(rival.object("user_pirates_deck"))};
}

Computers readComputers(const JsonTree& reply) {
    const ServerObject root(reply);
    Computers computers;
    for (const yajl_val computer : root.items("pirates_cpus")) {
        computers.all.push_back(ArenaOpponents::readComputer(computer));
    }
    // The fallback is -1 so that a reply without this member doesn't seem to name a computer as
    // unlocked.
    computers.unlockedId = static_cast<int>(root.integer("unlocked_pirates_cpu_id", -1));
    return computers;
}

// A list that wasn't there isn't an empty one.
template <class List>
void fetch(RZHttpAgent& agent, const char* path, const char* member,
           List (*read)(const JsonTree& reply), ArenaOpponents::Callback<List> done) {
    // Shared by the two callbacks below: the first fills it while the reply is at hand, the second
    // passes it on. It lives only as long as they do, so a caller who wants to keep the list has
    // to copy it.
    const auto list = std::make_shared<List>();
    callServer(
        agent, {.path = path},
        [list, member, read](const JsonTree& reply) {
            // Without this check a reply of another shape would read as a success with nobody to
            // fight. On this failure the caller still gets a list, but one with its default
            // values, so the result must be looked at first.
            if (!ServerObject(reply).has(member)) {
                return ASYNC_RESULT_FAILURE;
            }
            *list = read(reply);
            return ASYNC_RESULT_SUCCESS;
        },
        [list, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            done(same, result, *list);
        });
}

}  // namespace

// Gives an empty list when there are no entries; telling a missing list from an empty one is left
// to fetch() or to whoever else passes the reply.
std::vector<Rival> ArenaOpponents::readRivals(const JsonTree& reply) {
    std::vector<Rival> rivals;
    for (const yajl_val rival : ServerObject(reply).items("pirates_opponents")) {
        rivals.push_back(readRival(ServerObject(rival)));
    }
    return rivals;
}

// Name, code and wins stand at the rival himself, while the leader and the decks are in the party
// object inside.
GrandPartyMatch::Rival ArenaOpponents::readParty(yajl_val value) {
    const ServerObject rival(value);
    const ServerObject party = rival.object("user_pirates_gp_party");
    GrandPartyMatch::Rival result{
        .userCode = rival.text("user_code"),
        .name = rival.text("user_name"),
        .wins = static_cast<int>(rival.integer("win_count")),
        .leaderCharacterId = static_cast<int>(party.integer("leader_character_id"))};
    for (const yajl_val deck : party.items("user_pirates_decks")) {
        // A deck without members is added as well, so the index in decks still tells which crew it
        // is. Only within a crew do free places fall out.
        result.decks.push_back(readMembers(ServerObject(deck)));
    }
    return result;
}

Parties ArenaOpponents::readParties(const JsonTree& reply) {
    const ServerObject root(reply);
    // With -1 as the fallback, a count that wasn't sent can be told from 0, where no search is
    // left.
    Parties parties{.searchesLeft = static_cast<int>(root.integer("remain_matching_count", -1)),
                    .searchesAdded = static_cast<int>(root.integer("incremented_matching_count"))};
    for (const yajl_val rival : root.items("pirates_gp_opponents")) {
        parties.rivals.push_back(readParty(rival));
    }
    return parties;
}

void ArenaOpponents::fetchRivals(RZHttpAgent& agent, Callback<std::vector<Rival>> done) {
    fetch(agent, "/pirates_opponents.json", "pirates_opponents", readRivals, std::move(done));
}

void ArenaOpponents::fetchComputers(RZHttpAgent& agent, Callback<Computers> done) {
    fetch(agent, "/pirates_cpus.json", "pirates_cpus", readComputers, std::move(done));
}

void ArenaOpponents::fetchParties(RZHttpAgent& agent, Callback<Parties> done) {
    fetch(agent, "/pirates_gp_opponents.json", "pirates_gp_opponents", readParties,
          std::move(done));
}

// A computer is taken as locked unless the reply says otherwise, so an incomplete entry doesn't
// open a fight. Likewise it falls into category 1 when none is given.
ArenaOpponents::Computer ArenaOpponents::readComputer(yajl_val value) {
    const ServerObject computer(value);
    const auto number = [&computer](const char* name, int fallback = 0) {
        return static_cast<int>(computer.integer(name, fallback));
    };
    // Only the numbers that are int in the struct go through number(), which narrows them. The end
    // time is read directly because it needs all 64 bits.
    return {.id = number("id"),
            .priority = number("priority"),
            .category = number("category", 1),
            .userCode = computer.text("user_code"),
            .name = computer.text("user_name"),
            .isBeaten = computer.flag("cleared"),
            .isLocked = computer.flag("locked", true),
            .endAt = computer.integer("end_at"),
            .rewardImage = computer.text("reward_image_file_name"),
            .unlockCondition = computer.text("unlock_condition"),
            .members = readMembers(computer.object("user_pirates_deck"))};
}
