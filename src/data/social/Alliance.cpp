/*
 * Reads alliances and their members from the server's JSON and gives the members their places in
 * two kinds of ranking. Both member readers start from the same player data and add what their
 * reply tells: raid points and counts for the alliance, score and wins for an event.
 * Alliance::read puts the parts together from one reply. The places aren't set while reading; the
 * two placing functions do that afterwards on the finished list, and they treat ties differently.
 */
#include "data/social/Alliance.h"

#include <algorithm>
#include <tuple>

#include "data/character/CharacterDataFactory.h"
#include "data/social/FriendRequests.h"
#include "data/user/UserDataManager.h"
#include "framework/json/ServerObject.h"

namespace {

AllianceRole readRole(const ServerObject& json) {
    const int64_t role = json.integer("role");
    // The range is checked before the cast, so that a missing or unknown number becomes None and
    // not a value outside the enum.
    return role >= 1 && role <= 3 ? static_cast<AllianceRole>(role) : AllianceRole::None;
}

AllianceMember readPlayer(yajl_val user) {
    const ServerObject json(user);
    AllianceMember member;
    // Has to come first, since the lines below overwrite some of the fields that it fills.
    member.player = FriendRequests::readPlayer(user, json.flag("fellow"), 0);
    // What isn't told of a member is empty.
    member.player.userCode = json.text("user_code");
    member.player.nickname = json.text("nickname");
    member.player.title = json.text("achievement");
    member.player.bounty = json.text("bounty", "0");
    member.player.leader = CharacterDataFactory::createCharacterDataFromMasterData(
        static_cast<int>(json.integer("character_id", -1)));
    member.role = readRole(json);
    member.profile = json.text("profile");
    return member;
}

}  // namespace

bool AllianceMember::isSelf() const {
    const std::string code = UserDataManager::getInstance().createUserData().getFriendCode();
    // Two empty codes would be equal, so without an own code nobody counts as the player.
    return !code.empty() && code == player.userCode;
}

AllianceMember AllianceMember::read(yajl_val entry) {
    const ServerObject json(entry);
    AllianceMember member = readPlayer(entry);
    member.id = json.integer("id", -1);
    // The member's id serves as the player's user id too; both are -1 if the reply has none.
    member.player.userId = member.id;
    member.raidPoints = json.integer("vincla_battle_point");
    member.rescues = static_cast<int>(json.integer("rescue_count"));
    member.battles = static_cast<int>(json.integer("battle_count"));
    return member;
}

// Here the player is nested under "user", and his code has another name than the one readPlayer
// looks for, so it is set again. Figures that the event doesn't tell are -1, which keeps them
// apart from a real 0.
AllianceMember AllianceMember::readOfEvent(yajl_val entry) {
    const ServerObject json(entry);
    const yajl_val user = json.member("user");
    AllianceMember member = readPlayer(user);
    member.player.userCode = ServerObject(user).text("code");
    const ServerObject event = json.object("user_assault_rumble_event");
    member.score = event.integer("total_max_score", -1);
    member.eventLevel = static_cast<int>(event.integer("level", -1));
    member.wins = static_cast<int>(event.integer("win_count", -1));
    return member;
}

// Expects the members in falling order of points and doesn't sort them. Equal points share a place
// and the next lower one follows without a gap: 500, 500, 300, 100 give 1, 1, 2, 3.
void placeByRaidPoints(std::vector<AllianceMember>& members) {
    int place = 1;
    int64_t lowest = members.empty() ? 0 : members.front().raidPoints;
    for (AllianceMember& member : members) {
        // Compared before "lowest" is lowered; the other way round no member would ever be below
        // it.
        place += member.raidPoints < lowest ? 1 : 0;
        lowest = std::min(lowest, member.raidPoints);
        member.place = place;
    }
}

void placeByScore(std::vector<AllianceMember>& members) {
    std::ranges::stable_sort(members, {}, [](const AllianceMember& member) {
        // The minus signs put high scores and levels first, while the role goes by its rising
        // number. Members equal in all three keep their order.
        return std::tuple(-member.score, member.role, -member.player.level);
    });
    for (AllianceMember& member : members) {
        // The place is one more than the number of better scores, so ties leave a gap: 900, 700,
        // 700, 500 give 1, 2, 2, 4.
        const auto better = std::ranges::count_if(
            members, [&member](const AllianceMember& other) { return other.score > member.score; });
        // Without a score above 0 there is no place; 0 says so, also for the -1 of an untold
        // score.
        member.place = member.score > 0 ? static_cast<int>(better) + 1 : 0;
    }
}

// Serves for the player's own alliance and for the one he has asked to join. The total bounty
// stays text, "0" if it is missing.
AllianceLine AllianceLine::read(yajl_val alliance) {
    const ServerObject json(alliance);
    return {.data = {.id = json.integer("id"),
                     .name = json.text("name"),
                     .level = static_cast<int>(json.integer("level")),
                     .totalBounty = json.text("total_bounty", "0"),
                     .rankId = static_cast<int>(json.integer("vincla_alliance_rank_id"))},
            .description = json.text("description"),
            .isOpenToAll = json.flag("auto_approval"),
            .memberCount = static_cast<int>(json.integer("member_count")),
            .createdAt = json.integer("created_at"),
            .bountyUpdatedAt = json.integer("total_bounty_updated_at"),
            .textsUpdatedAt = json.integer("info_updated_at")};
}

std::optional<Alliance> Alliance::read(yajl_val reply) {
    const ServerObject json(reply);
    const yajl_val own = json.member("alliance");
    // A player without an alliance gets no value at all, not even if the reply names a requested
    // one.
    if (!YAJL_IS_OBJECT(own)) {
        return std::nullopt;
    }
    // The message comes from the alliance itself, whereas role, chat flag and latest request stand
    // beside it in the reply.
    Alliance alliance{.line = AllianceLine::read(own),
                      .message = ServerObject(own).text("message"),
                      .messageUpdatedAt = ServerObject(own).integer("message_updated_at"),
                      .role = readRole(json),
                      .isChatReadOnly = json.flag("chat_read_only"),
                      .latestRequestAt = json.integer("latest_request_applied_at")};
    for (const yajl_val member : json.items("members")) {
        alliance.members.push_back(AllianceMember::read(member));
    }
    // Replaces the count that AllianceLine::read took from inside the alliance by the one beside
    // it.
    alliance.line.memberCount = static_cast<int>(json.integer("member_count"));
    if (const yajl_val requested = json.member("requested_alliance"); YAJL_IS_OBJECT(requested)) {
        alliance.requested = AllianceLine::read(requested);
    }
    return alliance;
}
