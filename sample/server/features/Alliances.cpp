/*
 * Keeps alliances with their members, roles and join requests, and answers the game's requests
 * about them. The alliances lie in the world's notes by id, and each member also carries a short
 * copy of his in his own notes, by which Alliances::of() finds it; join(), removeMember() and
 * dissolve() change both sides together. A player has at most one open request and none once he is
 * a member. Handlers mostly refuse with a status "ng", which World::answer() doesn't remember. The
 * constructor first founds the alliances that players know only by name, then registers the
 * handlers.
 */
#include "sample/server/features/Alliances.h"

#include <algorithm>

#include "framework/core/Clock.h"
#include "sample/server/World.h"
#include "sample/server/features/People.h"

namespace sample {

namespace {

// ask() and decide() check this before they call join(), which has no limit of its own.
constexpr size_t kMostMembers = 10;
constexpr size_t kPageSize = 20;
// The numbers are stored with each member and sent to the game, so their order must stay.
// ROLE_NONE is 0 and stands for anybody outside the alliance.
enum Role { ROLE_NONE, ROLE_CAPTAIN, ROLE_SUB_CAPTAIN, ROLE_MEMBER };

// The world's alliances by their ids.
Json& all(World& world) {
    Json& alliances = world.notes["alliances"];
    if (alliances.is_null()) {
        alliances = Json::object();
    }
    return alliances;
}

// The pointer leads into the world's notes, so changes through it last, and it ends when the
// alliance is erased. Ids begin with 1, so the 0 of a player without an alliance finds nothing.
Json* find(World& world, int64_t id) {
    const auto found = all(world).find(std::to_string(id));
    return found == all(world).end() ? nullptr : &*found;
}

Json* ownOf(Player& player) {
    return find(player.world, Alliances::of(player));
}

// His line among the members, null for who isn't one.
Json* memberOf(Json& alliance, int64_t player) {
    // The answer points into the array and ends as soon as a member is added or dropped.
    Json& members = alliance["members"];
    const auto found = std::ranges::find_if(
        members, [player](const Json& member) { return member.at("id") == player; });
    return found == members.end() ? nullptr : &*found;
}

// Takes a null alliance as well, so that handlers can check the role first and use the pointer
// only after that.
int64_t roleOf(Json* alliance, const Player& player) {
    const Json* const member = alliance ? memberOf(*alliance, player.id()) : nullptr;
    return member ? member->at("role").get<int64_t>() : int64_t{ROLE_NONE};
}

// Goes out as an ordinary reply with status 200, unlike a thrown Refusal, so the game gets the
// text to show.
Json refuse(const std::string& why) {
    return {{"status", "ng"}, {"error_message", why}};
}

// Builds the list anew, which ends all pointers, references and iterators to its entries. If
// nothing fits, the list keeps its content.
void drop(Json& list, const char* name, int64_t value) {
    Json left = Json::array();
    for (const Json& entry : list) {
        if (entry.at(name) != value) {
            left.push_back(entry);
        }
    }
    list = left;
}

// 0 without open requests.
int64_t newestRequest(const Json& alliance) {
    int64_t newest = 0;
    for (const Json& request : alliance.at("requests")) {
        newest = std::max(newest, request.at("applied_at").get<int64_t>());
    }
    return newest;
}

Json describe(World& world, const Json& alliance) {
    // Works on a copy, from which the lists are taken out; only their count and sum go to the
    // game.
    Json line = alliance;
    line.erase("members");
    line.erase("requests");
    line["member_count"] = alliance.at("members").size();
    int64_t bounty = 0;
    for (const Json& member : alliance.at("members")) {
        const Player& player = world.player(member.at("id"));
        // Bounties are kept as text and added as numbers: "1500" and "200" give "1700". A player
        // without one counts as 0.
        bounty += std::atoll(player.figures.value("current_bounty", "0").c_str());
    }
    line["total_bounty"] = std::to_string(bounty);
    return line;
}

// The id is passed separately, because it isn't always the player's: for an applicant it is that
// of his request, which an officer sends back to accept or refuse. Whether he is a fellow depends
// on who asks.
Json describeMember(Player& asker, const Player& player, int64_t id, int64_t role) {
    Json card = cardOf(player);
    card["character_id"] = card.at("user_character").at("character_id");
    card.erase("user_character");
    card["id"] = id;
    card["role"] = role;
    card["fellow"] = isFriend(asker, player);
    card["profile"] = player.figures.value("profile", "");
    return card;
}

Json describeMembers(Player& asker, const Json& alliance) {
    Json members = Json::array();
    for (const Json& member : alliance.at("members")) {
        const int64_t id = member.at("id");
        members.push_back(
            describeMember(asker, asker.world.player(id), id, member.at("role").get<int64_t>()));
    }
    return members;
}

// The one that the player has asked, null without one.
Json* askedBy(Player& player) {
    // The first find is enough, since ask() withdraws an older request before it enters a new one.
    for (Json& alliance : all(player.world)) {
        for (const Json& request : alliance.at("requests")) {
            if (request.at("player") == player.id()) {
                return &alliance;
            }
        }
    }
    return nullptr;
}

// Does nothing without an open request, so callers needn't check. Otherwise it replaces that
// alliance's list of requests.
void withdraw(Player& player) {
    if (Json* const asked = askedBy(player)) {
        drop((*asked)["requests"], "player", player.id());
    }
}

void join(Json& alliance, Player& player, int64_t role) {
    // A member has no open request; decide() relies on this when it takes an applicant without
    // asking whether he is in another alliance.
    withdraw(player);
    alliance["members"].push_back({{"id", player.id()}, {"role", role}});
    // A copy of what belongs to the alliance: whoever changes the name there must change it here
    // too, as update() does.
    player.notes["alliance"] = {
        {"id", alliance.at("id")},
        {"name", alliance.at("name")},
        {"vincla_alliance_rank_id", alliance.at("vincla_alliance_rank_id")}};
}

void removeMember(Json& alliance, Player& player) {
    // Both sides must go together: with only the note left, Alliances::of() would still name an
    // alliance that doesn't list him.
    drop(alliance["members"], "id", player.id());
    player.notes.erase("alliance");
}

void dissolve(World& world, int64_t id) {
    // The members' notes are cleared while the list still exists. Afterwards every pointer to this
    // alliance is void, and its open requests are gone with it. The id must be of an existing
    // alliance.
    for (const Json& member : find(world, id)->at("members")) {
        world.player(member.at("id")).notes.erase("alliance");
    }
    all(world).erase(std::to_string(id));
}

// ---- asked by anybody ----

Json ownId(Player& player, const Request&) {
    const Json* const own = ownOf(player);
    return {{"id", Alliances::of(player)},
            {"latest_request_applied_at", own ? newestRequest(*own) : 0}};
}

Json show(Player& player, const Request& request) {
    Json* const alliance = find(player.world, request.id());
    if (!alliance) {
        throw Refusal{404, "この海賊同盟は解散しました。"};
    }
    // The open request may be with another alliance than the one shown, so it is described
    // separately.
    Json* const asked = askedBy(player);
    return {{"alliance", describe(player.world, *alliance)},
            {"members", describeMembers(player, *alliance)},
            {"member_count", alliance->at("members").size()},
            {"role", roleOf(alliance, player)},
            {"chat_read_only", player.notes.value("chat_read_only", false)},
            {"latest_request_applied_at", newestRequest(*alliance)},
            {"requested_alliance", asked ? describe(player.world, *asked) : Json()}};
}

Json showMembers(Player& player, const Request& request) {
    Json* const alliance = find(player.world, request.id());
    if (!alliance) {
        throw Refusal{404, "この海賊同盟は解散しました。"};
    }
    Json applicants = Json::array();
    for (const Json& open : alliance->at("requests")) {
        // Applicants carry the id of their request here and no role, while members carry their own
        // id.
        applicants.push_back(describeMember(player, player.world.player(open.at("player")),
                                            open.at("id").get<int64_t>(), ROLE_NONE));
    }
    return {{"members", describeMembers(player, *alliance)},
            {"requests", applicants},
            {"latest_request_applied_at", newestRequest(*alliance)}};
}

// The figures by which an order goes; the last one tells alliances apart.
std::vector<int64_t> placeOf(int64_t order, const std::function<int64_t(const char*)>& figure) {
    // Vectors compare from the front, so a later figure counts only when the earlier ones are
    // equal. Order 2 has no id behind it, which is why list() treats equal places there
    // differently.
    switch (order) {
    case 2: return {figure("created_at")};
    case 3: return {figure("info_updated_at"), figure("id")};
    default: return {figure("member_count"), figure("total_bounty_updated_at"), figure("id")};
    }
}

std::string decode(const std::string& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        // Turns "%41b" into "Ab". Each code gives one byte, so a Japanese character comes together
        // from several. A "%" without two characters after it stays as it is.
        if (text[i] == '%' && i + 2 < text.size()) {
            plain += static_cast<char>(std::stoi(text.substr(i + 1, 2), nullptr, 16));
            i += 2;
        } else {
            plain += text[i];
        }
    }
    return plain;
}

std::string textOf(const std::string& query, const std::string& name) {
    // With "&" at both ends the first and the last value are found like the others. In "name=a%42"
    // the value begins at 0 + 4 + 2 = 6 and becomes "aB". It is cut out before decoding, so that a
    // coded "&" doesn't end it.
    const std::string all = "&" + query + "&";
    const size_t at = all.find("&" + name + "=");
    if (at == std::string::npos) {
        return "";
    }
    const size_t start = at + name.size() + 2;
    return decode(all.substr(start, all.find('&', start) - start));
}

bool hasMember(World& world, Json& alliance, const std::string& code) {
    return std::ranges::any_of(alliance["members"], [&](const Json& member) {
        return world.player(member.at("id")).code() == code;
    });
}

Json list(Player& player, const Request& request) {
    World& world = player.world;
    const int64_t order = request.number("order_type", 1);
    const std::string name = textOf(request.query, "name");
    const std::string code = textOf(request.query, "user_code");
    // Works on described lines, because the member count exists only there. A figure that is
    // missing counts as 0.
    const auto place = [order](const Json& line) {
        return placeOf(order,
                       [&line](const char* member) { return line.value(member, int64_t{0}); });
    };
    std::vector<Json> lines;
    for (Json& alliance : all(world)) {
        // An empty name is found in every text, so without a search all fit. A name may match in
        // part, a member's code only as a whole.
        const bool fits = alliance.at("name").get<std::string>().find(name) != std::string::npos;
        if (fits && (code.empty() || hasMember(world, alliance, code))) {
            lines.push_back(describe(world, alliance));
        }
    }
    // Highest first. Lines with equal places keep the order of the notes, so they come in the same
    // order on each page.
    std::ranges::stable_sort(lines, std::greater(), place);
    // The first page is asked for without the figures of a last line; then nothing is skipped.
    const bool isFurther =
        request.query.find(order == 2 ? "created_at=" : "alliance_id=") != std::string::npos;
    // The figures of the last line that the phone has, in the same order as in place(), so that
    // the two can be compared. The request calls the id "alliance_id".
    const std::vector<int64_t> last = placeOf(order, [&request](const char* member) {
        return request.number(std::string(member) == "id" ? "alliance_id" : member);
    });
    Json page = Json::array();
    for (const Json& line : lines) {
        // Nothing else tells apart those of the same second.
        const bool comesLater =
            !isFurther || place(line) < last || (order == 2 && place(line) == last);
        // After a last line of {3, 1000, 5} the line {3, 1000, 4} follows, while {3, 1000, 5}
        // itself is left out. In order 2 lines of the same second are sent again, the last one
        // among them.
        if (comesLater && page.size() < kPageSize) {
            page.push_back(line);
        }
    }
    Json* const asked = askedBy(player);
    return {{"alliances", page}, {"requested_alliance", asked ? describe(world, *asked) : Json()}};
}

// ---- founding and texts ----

Json verify(Player&, const Request& request) {
    constexpr const char* kForbidden = "禁止";
    Json errors = Json::object();
    // Looks at every text in the body under whatever name it comes, and answers one error for each
    // name. Values that aren't text pass.
    for (const auto& [name, text] : request.body.items()) {
        if (text.is_string() && text.get<std::string>().find(kForbidden) != std::string::npos) {
            errors[name] = "使用できない文字が含まれています。";
        }
    }
    return errors.empty() ? Json{{"status", "ok"}}
                          : Json{{"status", "ng"}, {"error_messages", errors}};
}

Json create(Player& player, const Request& request) {
    if (Alliances::of(player) != 0) {
        // Tells a player who is already in an alliance why, before anything is changed; found()
        // itself doesn't ask.
        return refuse("すでに海賊同盟に加入しています。");
    }
    return {
        {"status", "ok"},
        {"id", Alliances::found(player, request.body.at("name"), request.body.at("description"))}};
}

Json update(Player& player, const Request& request) {
    Json* const alliance = ownOf(player);
    if (roleOf(alliance, player) != ROLE_CAPTAIN) {
        return refuse("船長ではありません。");
    }
    const int64_t now = Clock::wallSeconds();
    // Only these can be changed, whatever else the body holds, and those that aren't sent keep
    // their value.
    for (const char* const name : {"name", "description", "message", "auto_approval"}) {
        if (request.body.contains(name)) {
            (*alliance)[name] = request.body.at(name);
        }
    }
    (*alliance)["info_updated_at"] = now;
    (*alliance)["message_updated_at"] = now;
    // Brings the copies in the members' notes up to date, which join() made with the old name.
    for (const Json& member : alliance->at("members")) {
        player.world.player(member.at("id")).notes["alliance"]["name"] = alliance->at("name");
    }
    return {{"status", "ok"}};
}

// ---- coming and going ----

Json ask(Player& player, const Request& request) {
    Json* const alliance = find(player.world, request.number("alliance_id"));
    if (!alliance) {
        return refuse("この海賊同盟は解散しました。");
    }
    if (Alliances::of(player) != 0) {
        return refuse("すでに海賊同盟に加入しています。");
    }
    if (alliance->at("members").size() >= kMostMembers) {
        return refuse("この海賊同盟は満員です。");
    }
    // Whoever joins at once needs no request of his own; join() withdraws one that he may have
    // elsewhere.
    if (alliance->value("auto_approval", false)) {
        join(*alliance, player, ROLE_MEMBER);
        return {{"status", "accepted"}};
    }
    // Comes before the new entry, since it would otherwise find and drop that one. Asking the same
    // alliance again replaces the request with a newer one.
    withdraw(player);
    Json& last = player.world.notes["last_alliance_request"];
    // Counted over all alliances and kept in the notes, so that a request's id isn't used twice: 1
    // for the first, then 2.
    last = last.is_null() ? 1 : last.get<int64_t>() + 1;
    (*alliance)["requests"].push_back(
        {{"id", last}, {"player", player.id()}, {"applied_at", Clock::wallSeconds()}});
    return {{"status", "requested"}};
}

Json cancel(Player& player, const Request&) {
    if (!askedBy(player)) {
        return refuse("加入申請はありません。");
    }
    withdraw(player);
    return {{"status", "ok"}};
}

Json leave(Player& player, const Request&) {
    Json* const alliance = ownOf(player);
    if (!alliance) {
        return refuse("海賊同盟に加入していません。");
    }
    // Must be read before he is removed, since afterwards he has no role.
    const bool wasCaptain = roleOf(alliance, player) == ROLE_CAPTAIN;
    removeMember(*alliance, player);
    Json& members = (*alliance)["members"];
    // The last to leave ends the alliance. Otherwise a leaving captain hands over to the first
    // sub-captain, or to the longest member if there is none: of B, a member, and C, a
    // sub-captain, C follows. When somebody else leaves, the roles stay.
    if (members.empty()) {
        dissolve(player.world, alliance->at("id"));
    } else if (wasCaptain) {
        // They stand in the order in which they came.
        const auto next = std::ranges::find_if(
            members, [](const Json& member) { return member.at("role") == ROLE_SUB_CAPTAIN; });
        (next == members.end() ? members.front() : *next)["role"] = ROLE_CAPTAIN;
    }
    return {{"status", "ok"}};
}

Json breakUp(Player& player, const Request&) {
    Json* const alliance = ownOf(player);
    if (roleOf(alliance, player) != ROLE_CAPTAIN) {
        return refuse("船長ではありません。");
    }
    dissolve(player.world, alliance->at("id"));
    return {{"status", "ok"}};
}

// ---- by its officers ----

Json decide(Player& player, const Request& request, bool isAccepted) {
    Json* const alliance = ownOf(player);
    // Somebody without an alliance has ROLE_NONE and is refused here, so the pointer is not null
    // below.
    const int64_t role = roleOf(alliance, player);
    if (role != ROLE_CAPTAIN && role != ROLE_SUB_CAPTAIN) {
        return refuse("権限がありません。");
    }
    // Searches only the officer's own alliance, so the id of a request to another one finds
    // nothing.
    Json& requests = (*alliance)["requests"];
    const auto found = std::ranges::find_if(
        requests, [&request](const Json& open) { return open.at("id") == request.id(); });
    if (found == requests.end()) {
        return refuse("この加入申請はもうありません。");
    }
    // Taken out before withdraw() or join(), both of which replace the list and so end the
    // iterator. On a full alliance the request stays and can be accepted once somebody has left.
    Player& applicant = player.world.player(found->at("player"));
    if (!isAccepted) {
        withdraw(applicant);
    } else if (alliance->at("members").size() >= kMostMembers) {
        return refuse("海賊同盟は満員です。");
    } else {
        join(*alliance, applicant, ROLE_MEMBER);
    }
    return {{"status", "ok"}};
}

Json changeMember(Player& player, const Request& request, bool isRemoved) {
    Json* const alliance = ownOf(player);
    if (roleOf(alliance, player) != ROLE_CAPTAIN) {
        return refuse("権限がありません。");
    }
    Json* const member = memberOf(*alliance, request.id());
    // The id here is the member's own, not that of a request. The captain can't choose himself,
    // and the roles below don't include his, so an alliance keeps exactly one captain; only
    // leave() passes the role on.
    if (!member || request.id() == player.id()) {
        return refuse("このメンバーはもういません。");
    }
    const int64_t role = request.number("role");
    if (isRemoved) {
        // Replaces the list of members, so member must not be used after it.
        removeMember(*alliance, player.world.player(request.id()));
    } else if (role == ROLE_SUB_CAPTAIN || role == ROLE_MEMBER) {
        (*member)["role"] = role;
    } else {
        return refuse("その役職にはできません。");
    }
    return {{"status", "ok"}};
}

}  // namespace

int64_t Alliances::of(const Player& player) {
    // Read from the player's own note, without a search through the alliances. 0 means that he is
    // in none.
    const Json& alliance = player.notes.value("alliance", Json::object());
    return alliance.value("id", int64_t{0});
}

Json Alliances::membersFor(Player& player) {
    Json* const alliance = ownOf(player);
    // Without an alliance the list is empty rather than null.
    return alliance ? describeMembers(player, *alliance) : Json::array();
}

int64_t Alliances::found(Player& captain, const std::string& name, const std::string& description) {
    World& world = captain.world;
    // The last id stays in the notes even when alliances dissolve, so a new one doesn't get an old
    // id, nor the old chat that World::chats() would match by it.
    Json& last = world.notes["last_alliance"];
    const int64_t id = last.is_null() ? 1 : last.get<int64_t>() + 1;
    last = id;
    const int64_t now = Clock::wallSeconds();
    Json alliance = {{"id", id},
                     {"name", name},
                     {"description", description},
                     {"message", ""},
                     {"message_updated_at", now},
                     {"level", 1},
                     {"auto_approval", false},
                     {"vincla_alliance_rank_id", 1},
                     {"created_at", now},
                     {"total_bounty_updated_at", now},
                     {"info_updated_at", now},
                     {"members", Json::array()},
                     {"requests", Json::array()}};
    // Comes after the fields are filled, since join() copies id, name and rank into the captain's
    // note, and before the move, which empties this variable.
    join(alliance, captain, ROLE_CAPTAIN);
    all(world)[std::to_string(id)] = std::move(alliance);
    return id;
}

void Alliances::addMember(World& world, int64_t alliance, Player& player) {
    // The alliance must exist, as the pointer is used without a check. Whether there is room, or
    // the player is in another one, is for the caller to know.
    join(*find(world, alliance), player, ROLE_MEMBER);
}

Alliances::Alliances(World& world) {
    // People whose alliance has no id yet are in the one of that name.
    std::map<std::string, int64_t> founded;
    for (const auto& [playerId, player] : world.players()) {
        // A copy, because found() and addMember() replace the note in which it stands. Players
        // with an id in the note are passed over, so those already placed aren't placed again.
        const Json alliance = player->notes.value("alliance", Json::object());
        if (!alliance.contains("name") || alliance.contains("id")) {
            continue;
        }
        const std::string name = alliance.at("name");
        // Players come in the order of their ids: if 3 and 8 both name "X", 3 founds it as
        // captain, and 8 finds it here and becomes a member.
        if (const auto known = founded.find(name); known != founded.end()) {
            addMember(world, known->second, *player);
        } else {
            const int64_t id = found(*player, name, alliance.value("description", ""));
            (*find(world, id))["auto_approval"] = alliance.value("auto_approval", false);
            // Noted only for this start, to lead later players with the same name to the alliance
            // just founded.
            founded[name] = id;
        }
    }
    Requests& requests = world.requests;
    requests.add("GET /alliance", ownId);
    requests.add("GET /alliances", list);
    requests.add("GET /alliances/*", show);
    requests.add("GET /alliances/*/members", showMembers);
    requests.add("POST /alliance/verify", verify);
    // Added plainly like the others here, so a repeat right after a lost reply gets the same id
    // again instead of the refusal for somebody who is already in an alliance.
    requests.add("POST /alliance/create", create);
    requests.add("POST /alliance/update", update);
    requests.add("POST /alliance/break_up", breakUp);
    requests.add("POST /alliance/member/leave", leave);
    requests.add("POST /alliance/members/*/update_role",
                 [](Player& player, const Request& request) {
                     return changeMember(player, request, false);
                 });
    requests.add(
        "POST /alliance/members/*/remove_name",
        [](Player& player, const Request& request) { return changeMember(player, request, true); });
    requests.add("POST /user_alliance_requests", ask);
    requests.add("POST /user_alliance_requests/cancel", cancel);
    requests.add(
        "POST /user_alliance_requests/*/accept",
        [](Player& player, const Request& request) { return decide(player, request, true); });
    requests.add(
        "POST /user_alliance_requests/*/refuse",
        [](Player& player, const Request& request) { return decide(player, request, false); });
}

}  // namespace sample
