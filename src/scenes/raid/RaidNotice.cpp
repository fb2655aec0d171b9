/*
 * Turns a server reply about a raid into notices for the player and merges them with those still
 * waiting. readRaidNotices goes through the reply part by part, leaves the fields to the small
 * readers above it, and returns notices whose told is still No. takeNotices then replaces what
 * waits for that raid, except what needs no report or has been heard. It leans on getPopupKind to
 * tell which notices the server must hear about, and on isSameAs to tell whether two notices mean
 * the same event.
 */
#include "scenes/raid/RaidNotice.h"

#include <algorithm>

#include "framework/json/JsonText.h"

namespace {

using Kind = RaidNotice::Kind;
using Told = RaidNotice::Told;

// The argument is the shared beginning of three keys: "ticket_" reads "ticket_base_count",
// "ticket_boost_count" and "ticket_boost_coefficient". The values fill Tickets by position, so
// their order must follow its declaration. The coefficient stays text.
RaidCard::Tickets readTickets(const ServerObject& json, const std::string& start) {
    const auto number = [&](const char* end) {
        return static_cast<int>(json.integer((start + end).c_str()));
    };
    return {number("base_count"), number("boost_count"),
            json.text((start + "boost_coefficient").c_str(), "1.0")};
}

// Reads what a beaten super boss and a helped fight have in common; the callers then set the
// card's kind and the rest. The last argument is a key, not an id, because the two replies name
// the boss's id differently.
RaidNotice readBeaten(Kind kind, int eventId, const ServerObject& json, const char* bossId) {
    RaidNotice notice{
        .kind = kind,
        .eventId = eventId,
        .userBossId = json.id(bossId),
        .eventQuestId = static_cast<int>(json.integer("vincla_battle_event_quest_id", -1)),
        .level = static_cast<int>(json.integer("level", -1))};
    // The maximum is held at 1 or more, so a missing or zero "max_hp" never reaches the card as 0.
    notice.card = {.eventQuestId = notice.eventQuestId,
                   .level = notice.level,
                   .healthBefore = json.integer("before_hp"),
                   .maxHealth = std::max<int64_t>(json.integer("max_hp"), 1),
                   .eventPoints = json.integer("vincla_battle_point")};
    return notice;
}

RaidNotice readSuperBoss(int eventId, const ServerObject& reply) {
    // The boss's fields are in this inner object, but the alliance's name is beside it in the
    // reply itself.
    const ServerObject json = reply.object("defeated_alliance_vincla_battle_event_boss");
    RaidNotice notice =
        readBeaten(Kind::SuperBossBeaten, eventId, json, "alliance_vincla_battle_event_boss_id");
    RaidCard& card = notice.card;
    card.kind = RaidCard::Kind::SuperBeatenByMember;
    // There is a single count here and no boost, so base and total are the same.
    card.tickets.base = card.tickets.total = static_cast<int>(json.integer("ticket_base_count"));
    card.finisher = json.text("defeat_user_nickname");
    card.strongest = json.text("max_damage_user_nickname");
    card.alliance = reply.text("alliance_name");
    return notice;
}

RaidNotice readHelp(int eventId, const ServerObject& json) {
    RaidNotice notice = readBeaten(Kind::Helped, eventId, json, "user_vincla_battle_event_boss_id");
    RaidCard& card = notice.card;
    card.kind = RaidCard::Kind::HelpedBySomebody;
    card.tickets = readTickets(json, "ticket_");
    card.superCoins = readTickets(json, "super_boss_ticket_");
    card.bondPoints = static_cast<int>(json.integer("vincla_point"));
    card.partner = json.text("nickname");
    return notice;
}

void readFailedCalls(int eventId, const ServerObject& reply, std::vector<RaidNotice>& notices) {
    for (const yajl_val entry : reply.items("user_vincla_battle_event_bosses")) {
        const ServerObject boss(entry);
        // If both flags are set, the loss wins and the notice is NobodyWon. A boss with neither
        // flag gives no notice.
        const bool isLost = boss.flag("all_vincla_request_lose");
        if (isLost || boss.flag("all_vincla_request_expired")) {
            notices.push_back(
                {.kind = isLost ? Kind::NobodyWon : Kind::RanOut,
                 .eventId = eventId,
                 .userBossId = boss.id("id"),
                 .eventQuestId = static_cast<int>(boss.integer("vincla_battle_event_quest_id", -1)),
                 .level = static_cast<int>(boss.integer("level", 1))});
        }
    }
}

// Whether "names" are those of "start", and perhaps others after them.
bool beginsWith(const std::vector<std::string>& names, const std::vector<std::string>& start) {
    // The sizes are compared first, since std::equal would otherwise read past the end of a
    // shorter "names".
    return names.size() >= start.size() && std::equal(start.begin(), start.end(), names.begin());
}

}  // namespace

// Null for JoinedAlliance and SuperBossBeaten. takeNotices relies on this to leave those two kinds
// waiting.
const char* RaidNotice::getPopupKind() const {
    switch (kind) {
    case Kind::Helped: return "defeated";
    case Kind::NobodyWon: return "lose";
    case Kind::RanOut: return "expired";
    case Kind::Thanked: return "thanks";
    default: return nullptr;
    }
}

// Not symmetric for thanks: the other's names may go on after these. Thanks from A and B are the
// same as a later list of A, B and C, but not the other way round. So the older notice has to be
// the one asked.
bool RaidNotice::isSameAs(const RaidNotice& other) const {
    return kind == other.kind && eventId == other.eventId && userBossId == other.userBossId &&
           level == other.level && (kind != Kind::Thanked || beginsWith(other.names, names));
}

std::vector<RaidNotice> readRaidNotices(int eventId, const ServerObject& reply) {
    std::vector<RaidNotice> notices;
    if (reply.flag("joined_alliance")) {
        notices.push_back({.kind = Kind::JoinedAlliance,
                           .eventId = eventId,
                           .names = {reply.text("alliance_name")}});
    }
    // Checked first, so that a missing or null part doesn't become a notice full of defaults.
    if (YAJL_IS_OBJECT(reply.member("defeated_alliance_vincla_battle_event_boss"))) {
        notices.push_back(readSuperBoss(eventId, reply));
    }
    for (const yajl_val help : reply.items("defeated_vincla_battle_requests")) {
        if (YAJL_IS_OBJECT(help)) {
            notices.push_back(readHelp(eventId, ServerObject(help)));
        }
    }
    readFailedCalls(eventId, reply, notices);
    const auto names =
        rizud::alt_json::readTexts(reply.member("received_vincla_thanks_user_nicknames"));
    // All who thank share one notice, and an empty list gives none.
    if (!names.empty()) {
        notices.push_back({.kind = Kind::Thanked, .eventId = eventId, .names = names});
    }
    return notices;
}

void takeNotices(std::vector<RaidNotice>& waiting, int eventId, std::vector<RaidNotice> told) {
    const auto listsAgain = [&told](const RaidNotice& notice) {
        return std::ranges::any_of(
            told, [&notice](const RaidNotice& fresh) { return notice.isSameAs(fresh); });
    };
    // Notices of this raid that the server still has to hear about are dropped here, since the
    // reply lists them afresh. One with Perhaps that is listed again goes too, and its fresh copy
    // starts over with No.
    std::erase_if(waiting, [&](RaidNotice& notice) {
        if (notice.eventId != eventId || !notice.getPopupKind()) {
            return false;
        }
        if (notice.told == Told::Perhaps && !listsAgain(notice)) {
            notice.told = Told::Yes;  // the server has heard it after all
        }
        return notice.told != Told::Yes;
    });
    for (RaidNotice& fresh : told) {
        // Thanks are left out of the comparison, so a fresh one is added even beside an older one
        // that is already told. For other kinds this also stops a second copy within the same
        // reply.
        const bool isThere = std::ranges::any_of(waiting, [&fresh](const RaidNotice& notice) {
            return notice.kind != Kind::Thanked && notice.isSameAs(fresh);
        });
        if (!isThere) {
            waiting.push_back(std::move(fresh));
        }
    }
    // The order of the enumerators in Kind is the order of showing, so moving one changes what the
    // player sees first. Being stable, the sort keeps notices of one kind in the order they came.
    std::ranges::stable_sort(waiting, {}, &RaidNotice::kind);
}
