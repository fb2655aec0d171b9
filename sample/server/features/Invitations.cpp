/*
 * Joins players who invite with those who are invited, by notes on both sides: the newcomer keeps
 * the id of his inviter, the inviter keeps a list of his invitees. A newcomer gets there in two
 * ways: he enters a code, or he answers a request that invite has left in his notes. Both ways end
 * in accept, which makes the checks and writes both sides, while the two confirm routes only show
 * who the inviter would be.
 */
#include "sample/server/features/Invitations.h"

#include "framework/core/Clock.h"
#include "sample/server/Dates.h"
#include "sample/server/World.h"
#include "sample/server/features/People.h"

namespace sample {

namespace {

constexpr const char* kInvitees = "invitees";
constexpr const char* kInviter = "inviter";
constexpr const char* kAskedBy = "invited_by";
constexpr int64_t kMostInvitees = 5;
constexpr int64_t kJewels = 5;

// Eleven digits.
std::string codeOf(const Player& player) {
    return "10" + player.code();
}

Player* findByCode(World& world, const std::string& code) {
    // Codes aren't indexed, so a look-up builds and compares the code of one player after the
    // other. The caller gets a bare pointer that he doesn't own, or null when nobody has the code.
    for (const auto& [id, player] : world.players()) {
        if (codeOf(*player) == code) {
            return player.get();
        }
    }
    return nullptr;
}

Json refuse(const std::string& why) {
    return {{"status", "ng"}, {"error_message", why}};
}

Json invitees(const Player& player) {
    // The list can also be null, because cheer creates the note by reading it. Null has size 0 and
    // loops over it do nothing, so callers need no case for it.
    return player.notes.value(kInvitees, Json::array());
}

int64_t freePlaces(const Player& player) {
    // Never below 0, because accept compares with exactly 0: 3 invitees leave 2 places, and a list
    // of 7 would still give 0 rather than -2.
    return std::max<int64_t>(0, kMostInvitees - static_cast<int64_t>(invitees(player).size()));
}

Json namesOf(const Player& player) {
    return {{"code", player.code()}, {"nickname", player.figures.at("nickname")}};
}

Json info(Player& player, const Request&) {
    Json ids = Json::array();
    bool isAnyCheerable = false;
    for (const Json& invitee : invitees(player)) {
        ids.push_back(invitee.at("id"));
        isAnyCheerable |= !invitee.value("cheered", false);
    }
    const int64_t inviter = Invitations::inviterOf(player);
    const bool isAsked = player.notes.contains(kAskedBy);
    // Codes are taken for a week at most; the screens have room for its days.
    constexpr int64_t kWeek = 7 * kDay;
    // The earlier of the two times counts: a note that ends in 30 days is shown as 7 days from
    // now, one that ends in 2 days stays as it is. Without the note the end is 0.
    const int64_t codeEnd =
        std::min(player.notes.value("invited_until", int64_t{0}), Clock::wallSeconds() + kWeek);
    return {{"enabled", player.notes.value("invitations_open", true)},
            {"invitation_code_input_end_at", codeEnd},
            {"friend_mission_doing", inviter != 0},
            {"invite_request_expire_at", isAsked ? Clock::wallSeconds() + kDay : 0},
            {"invite_user", inviter == 0 ? Json() : namesOf(player.world.player(inviter))},
            {"invitee_user_ids", ids},
            {"invitee_users_cheerable", isAnyCheerable},
            {"free_invitee_count", freePlaces(player)}};
}

Json list(Player& player, const Request&) {
    Json users = Json::array();
    for (const Json& invitee : invitees(player)) {
        const Player& other = player.world.player(invitee.at("id"));
        const Json card = cardOf(other);
        users.push_back({{"invitee_user",
                          {{"id", other.id()},
                           {"nickname", card.at("nickname")},
                           {"level", card.at("level")},
                           {"accessed_at", card.at("accessed_at")},
                           {"character_id", card.at("user_character").at("character_id")}}},
                         {"friend_mission_progress", invitee.value("progress", 0)},
                         {"friend_mission_status", invitee.value("state", 0)},
                         {"cheerable", !invitee.value("cheered", false)}});
    }
    return {{"invitation_code", codeOf(player)},
            {"free_invitee_count", freePlaces(player)},
            {"user_invitation_users", users}};
}

// All refusals come before the first write, so a refused call changes neither player. A null
// inviter stands for an unknown code as well as for a missing request.
Json accept(Player& player, Player* inviter) {
    if (!inviter || inviter == &player) {
        return refuse("この招待コードは使えません。");
    }
    if (player.notes.contains(kInviter)) {
        return refuse("すでに招待を受けています。");
    }
    if (freePlaces(*inviter) == 0) {
        return refuse("このプレイヤーはこれ以上招待できません。");
    }
    player.notes[kInviter] = inviter->id();
    // A waiting request goes away even if he came in by the code of somebody else, since he can
    // have one inviter only.
    player.notes.erase(kAskedBy);
    // A new entry holds nothing but the id; list and info read "cheered", "progress" and "state"
    // with defaults. For the first invitee push_back turns the missing list into an array.
    inviter->notes[kInvitees].push_back({{"id", player.id()}});
    player.gain("dpoint", kJewels);
    return {{"status", "ok"},
            {"errand_bonuses", {{"0", {{{"dpoint/present", {{"quantity", kJewels}}}}}}}},
            {"current_user", player.figures}};
}

Player* asker(Player& player) {
    // Without a request the look-up is for id 0. The result goes to tell or accept, which both
    // answer null with a refusal.
    return player.world.find(player.notes.value(kAskedBy, int64_t{0}));
}

Json tell(const Player* inviter) {
    return inviter ? Json{{"status", "ok"},
                          {"user", cardOf(*inviter)},
                          {"user_invitation_user_id", inviter->id()}}
                   : refuse("招待が見つかりません。");
}

Json cheer(Player& player, const Request& request) {
    for (Json& invitee : player.notes[kInvitees]) {
        // An invitee can be cheered once. A second try finds no match and ends in the same refusal
        // as an id that isn't in the list.
        if (invitee.at("id") == request.number("invitee_user_id") &&
            !invitee.value("cheered", false)) {
            invitee["cheered"] = true;
            return {{"status", "ok"}};
        }
    }
    return refuse("応援できません。");
}

// Asks somebody who plays since today, and has no inviter.
Json invite(Player& player, const Request&) {
    for (const auto& [id, other] : player.world.players()) {
        // Whoever has an inviter or a waiting request is passed over, so no request overwrites
        // another. The first match gets the request, and the next call goes on to somebody else.
        if (other.get() != &player && other->notes.contains("invited_until") &&
            !other->notes.contains(kInviter) && !other->notes.contains(kAskedBy)) {
            other->notes[kAskedBy] = player.id();
            return {{"status", "ok"}};
        }
    }
    return refuse("招待できるプレイヤーがいません。");
}

}  // namespace

Invitations::Invitations(World& world) {
    Requests& requests = world.requests;
    requests.add("GET /invitations/info", info);
    requests.add("GET /invitations", list);
    requests.add("GET /invitations/create_request", invite);
    requests.add("GET /invitations/confirm_request",
                 [](Player& player, const Request&) { return tell(asker(player)); });
    requests.add("POST /invitations/accept_request",
                 [](Player& player, const Request&) { return accept(player, asker(player)); });
    requests.add("POST /invitations/confirm", [](Player& player, const Request& request) {
        Player* const inviter = findByCode(player.world, request.body.at("invitation_code"));
        // His own code is answered as if nobody had it, in line with accept, which refuses it too.
        return tell(inviter == &player ? nullptr : inviter);
    });
    requests.add("POST /invitations/accept", [](Player& player, const Request& request) {
        return accept(player, findByCode(player.world, request.body.at("invitation_code")));
    });
    requests.add("POST /invitations/cheer", cheer);
}

int64_t Invitations::inviterOf(const Player& player) {
    return player.notes.value(kInviter, int64_t{0});
}

}  // namespace sample
