#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "data/social/Alliance.h"
#include "net/http/ServerCall.h"

// What players ask of alliances. Whoever is refused reads why.
namespace AllianceRequests {

using AllianceCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, std::optional<Alliance>)>;
void fetch(int64_t allianceId, RZHttpAgent& agent, AllianceCallback done);

// ---- the list ----
enum class Order { Members = 1, Founding = 2, LatestChange = 3 };
struct Search {
    Order order = Order::Members;
    std::string name = {};
    // The code of a member, in place of the alliance's name.
    std::string userCode = {};
};
struct Page {
    std::vector<AllianceLine> lines;
    std::optional<AllianceLine> requested;
};
using PageCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, Page)>;
// After the last line that is known, if there is one.
void fetchList(const Search& search, const AllianceLine* last, RZHttpAgent& agent,
               PageCallback done);

// ---- members and applicants ----
struct Members {
    std::vector<AllianceMember> members;
    std::vector<AllianceMember> applicants;

    // None for who isn't one.
    AllianceRole getOwnRole() const;
};
using MembersCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, Members)>;
void fetchMembers(int64_t allianceId, RZHttpAgent& agent, MembersCallback done);
void fetchMembersInRaid(RZHttpAgent& agent, MembersCallback done);
void fetchMembersInArenaEvent(RZHttpAgent& agent, MembersCallback done);

// ---- coming and going ----
enum class Joined { No, Asked, Yes };
using JoinCallback = std::function<void(RZHttpAgent&, ASYNC_RESULT, Joined)>;
void join(int64_t allianceId, RZHttpAgent& agent, JoinCallback done);
void withdraw(RZHttpAgent& agent, AsyncCallback done);
void leave(RZHttpAgent& agent, AsyncCallback done);
void dissolve(RZHttpAgent& agent, AsyncCallback done);

// ---- by officers ----
void accept(int64_t requestId, RZHttpAgent& agent, AsyncCallback done);
void refuse(int64_t requestId, RZHttpAgent& agent, AsyncCallback done);
void setRole(int64_t memberId, AllianceRole role, RZHttpAgent& agent, AsyncCallback done);
void remove(int64_t memberId, RZHttpAgent& agent, AsyncCallback done);
struct Texts {
    std::string name;
    std::string description;
    std::string message;
    bool isOpenToAll = false;
};
void change(const Texts& texts, RZHttpAgent& agent, AsyncCallback done);

// Minutes until the texts may be changed again; nothing when they may be now. 0 is less than one.
std::optional<int> getMinutesToChange();

}  // namespace AllianceRequests
