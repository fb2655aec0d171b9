#include "data/coop/CoopRoom.h"

#include <algorithm>
#include <utility>

#include "data/character/CharacterDataDetail.h"
#include "data/character/ChosenForm.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

std::optional<CoopPlayer> CoopPlayer::read(yajl_val object) {
    if (!YAJL_IS_OBJECT(object)) {
        return std::nullopt;
    }
    const ServerObject json(object);
    return CoopPlayer{json.integer("id"), json.text("nickname"),
                      static_cast<int>(json.integer("level")), json.text("bounty"),
                      readInChosenForm(object)};
}

CoopRoomEntry CoopRoomEntry::read(yajl_val room) {
    const ServerObject json(room);
    CoopRoomEntry entry;
    entry.id = json.id("id");
    entry.questId = json.integer("quest_id");
    for (const int64_t purpose : rizud::alt_json::readIds(json.member("purposes"))) {
        entry.purposes.push_back(static_cast<int>(purpose));
    }
    entry.createdAt = json.time("created_at");
    entry.host = CoopPlayer::read(json.member("host_user"));
    entry.isHostFellow = json.flag("is_fellow");
    entry.isHostAllianceMember = json.flag("is_alliance_member");
    entry.hostMaxQuestId = json.integer("host_user_max_coop_quest_id");
    return entry;
}

CoopRoom::CoopRoom(yajl_val reply, bool isHost) : m_own(isHost ? HOST : GUEST) {
    const ServerObject answer(reply);
    const ServerObject json = answer.object("user_coop_room");
    m_entry = CoopRoomEntry::read(answer.member("user_coop_room"));
    m_updatedAt = answer.integer("updated_at");
    m_realtimeDatabaseUrl = json.text("realtime_database_url");
    m_publishScope = static_cast<int>(json.integer("publish_scope"));
    m_passcode = json.text("passcode");
    m_sides[HOST] = {m_entry.host, json.flag("host_user_is_ready"),
                     static_cast<int>(json.integer("host_user_deck_position"))};
    m_sides[GUEST] = {CoopPlayer::read(json.member("guest_user")), json.flag("guest_user_is_ready"),
                      static_cast<int>(json.integer("guest_user_deck_position"))};
}

bool CoopRoom::isNews(int64_t updatedAt) {
    const bool isNews = updatedAt > m_updatedAt;
    m_updatedAt = std::max(m_updatedAt, updatedAt);
    return isNews;
}

// Who is known already stays as he is, unless more is known of him now.
void CoopRoom::seatGuest(std::optional<CoopPlayer> guest) {
    Side& side = m_sides[GUEST];
    if (!guest) {
        side = {};
    } else if (!side.player || side.player->userId != guest->userId) {
        side.player = std::move(guest);
        m_isGuestNew = true;
    } else if (!side.player->leader && guest->leader) {
        side.player = std::move(guest);
    }
}

void CoopRoom::follow(yajl_val state) {
    m_isGuestNew = false;
    const ServerObject json(state);
    if (json.id("user_coop_room_id") != m_entry.id) {
        return;
    }
    Side& partner = m_sides[1 - m_own];
    // Players write their choice of a crew without a new time.
    partner.deckPosition = static_cast<int>(
        json.integer(isHost() ? "guest_user_deck_position" : "host_user_deck_position"));
    if (!isNews(json.integer("updated_at"))) {
        return;
    }
    partner.isReady = json.flag(isHost() ? "guest_user_is_ready" : "host_user_is_ready");
    if (!CoopPlayer::read(json.member("host_user"))) {
        m_sides[HOST] = {};
    }
    seatGuest(CoopPlayer::read(json.member("guest_user")));
}

void CoopRoom::followStatus(yajl_val reply) {
    m_isGuestNew = false;
    const ServerObject json(reply);
    if (!isNews(json.integer("updated_at"))) {
        return;
    }
    Side& partner = m_sides[1 - m_own];
    std::optional<CoopPlayer> player = CoopPlayer::read(json.member("coop_user"));
    if (isHost()) {
        seatGuest(std::move(player));
    } else if (!player) {
        partner = {};
    }
    partner.isReady = json.flag("is_ready");
    if (partner.isReady || m_isGuestNew) {
        partner.deckPosition = static_cast<int>(json.integer("active_deck_index"));
    }
}

const PartnerDeck* CoopRoom::partnerDeck() const {
    const auto found =
        std::ranges::find(m_partnerDecks, partner().deckPosition, &PartnerDeck::position);
    return found == m_partnerDecks.end() ? nullptr : &*found;
}
