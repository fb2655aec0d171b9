/*
 * Keeps a room for two up to date from two sources that may arrive late or out of order: the
 * room's value in the realtime database, through follow(), and the server's status answer, through
 * followStatus(). Both compare times first and then seat the partner through seatPartner(), which
 * also drops what belonged to somebody who has left. The player's own side is filled once on
 * entry, and later values change just the flags that tell how others see him. The partner's crews
 * are kept with the id of their owner, so they stop counting as soon as another partner sits
 * there.
 */
#include "data/coop/CoopRoom.h"

#include <algorithm>
#include <utility>

#include "data/character/CharacterDataDetail.h"
#include "data/character/ChosenForm.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

namespace {

// A number outside 60 to 67 becomes 0, which stands for no choice: 62 stays 62, 68 gives 0. The
// check comes before the cast, so a huge number can't be cut down into the range.
int readPosition(const ServerObject& json, const char* member) {
    const int64_t position = json.integer(member);
    return isCoopPosition(position) ? static_cast<int>(position) : 0;
}

}  // namespace

std::optional<CoopPlayer> CoopPlayer::read(yajl_val object) {
    const ServerObject json(object);
    if (json.integer("id") <= 0) {
        return std::nullopt;
    }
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
    // Both clocks start at the time of this answer, so an older value that comes in later can't
    // undo it.
    m_newsTime = m_stateTime = answer.integer("updated_at");
    m_realtimeDatabaseUrl = json.text("realtime_database_url");
    m_publishScope = static_cast<int>(json.integer("publish_scope"));
    m_passcode = json.text("passcode");
    for (const size_t side : {HOST, GUEST}) {
        m_sides[side] = readSide(answer.member("user_coop_room"), side);
    }
    // Has to follow the reading of both sides, since setPartnerDecks() notes the id of the partner
    // who is seated by then.
    if (!isHost) {
        setPartnerDecks(readPartnerDecks(reply, "host_user_decks"));
    }
}

CoopRoom::Side CoopRoom::readSide(yajl_val state, size_t side) {
    const ServerObject json(state);
    const bool isHost = side == HOST;
    return {CoopPlayer::read(json.member(isHost ? "host_user" : "guest_user")),
            json.flag(isHost ? "host_user_is_ready" : "guest_user_is_ready"),
            readPosition(json, isHost ? "host_user_deck_position" : "guest_user_deck_position")};
}

bool CoopRoom::follow(yajl_val state, int64_t player) {
    const ServerObject json(state);
    // A value of another room changes nothing here.
    if (json.id("user_coop_room_id") != m_entry.id) {
        return false;
    }
    const int64_t time = json.integer("updated_at");
    const bool isNews = time > m_newsTime;
    // HOST is 0 and GUEST is 1, so 1 - m_own is the other side.
    Side told = readSide(state, 1 - m_own);
    Side& partner = m_sides[1 - m_own];
    // Compared before seatPartner() runs, which may put the new partner in the place that is
    // looked at here.
    const bool isAnother = told.userId() != partner.userId();
    // Players write their choice of a crew without a new time; what plays is what the server was
    // told with "ready".
    const bool isHis = !partner.player || !isAnother;
    const int position = told.deckPosition;
    if (isNews) {
        m_newsTime = time;
        seatPartner(std::move(told.player), told.isReady);
    }
    // A state without a choice is older than a choice that he has written.
    if (isNews ? partner.player && (position > 0 || isAnother)
               : position > 0 && isHis && !partner.isReady) {
        partner.deckPosition = position;
    }
    // An equal time is let through, unlike for the partner, so a value written without a new time
    // still updates the two flags. The own side in m_sides is left alone.
    if (time >= m_stateTime) {
        m_stateTime = time;
        const Side own = readSide(state, m_own);
        m_isOut = own.userId() != player;
        m_isShownReady = own.isReady;
    }
    return true;
}

void CoopRoom::followStatus(yajl_val reply, bool isOvertaken) {
    const ServerObject json(reply);
    if (!json.has("updated_at")) {
        return;  // it says nothing of the room
    }
    const int64_t time = json.integer("updated_at");
    // With news of time 100, an answer of time 90 is dropped if a state has overtaken it;
    // otherwise it is taken and the clock goes back to 90.
    if (time == m_newsTime || (isOvertaken && time < m_newsTime)) {
        return;
    }
    m_newsTime = time;
    // Lowered along with the news time, so that a value written after this answer isn't held to be
    // old because of a later time seen before.
    m_stateTime = std::min(m_stateTime, time);
    Side& partner = m_sides[1 - m_own];
    const int64_t before = partner.userId();
    seatPartner(CoopPlayer::read(json.member("coop_user")), json.flag("is_ready"));
    // A partner who stays and isn't ready keeps the choice that follow() has read.
    if (partner.player && (partner.isReady || partner.userId() != before)) {
        partner.deckPosition = readPosition(json, "active_deck_index");
    }
}

// Who is known already stays as he is, unless more is known of him now.
void CoopRoom::seatPartner(std::optional<CoopPlayer> player, bool isReady) {
    Side& side = m_sides[1 - m_own];
    if (!player) {
        side = {};
        m_decksOf = 0;
        return;
    }
    // Another player starts from a blank side, so he inherits neither readiness nor crew, and the
    // crews loaded for the one before no longer count.
    if (side.userId() != player->userId) {
        side = {};
        m_decksOf = 0;
    }
    // More is known when a leader is told for the first time. Without that the earlier nickname
    // and level stay too.
    if (!side.player || (!side.player->leader && player->leader)) {
        side.player = std::move(player);
    }
    side.isReady = isReady;
}

void CoopRoom::setPartnerDecks(std::vector<PartnerDeck> decks) {
    m_partnerDecks = std::move(decks);
    // Without a partner this is 0, and hasPartnerDecks() then stays false.
    m_decksOf = partner().userId();
}

const PartnerDeck* CoopRoom::partnerDeck() const {
    const auto found =
        std::ranges::find(m_partnerDecks, partner().deckPosition, &PartnerDeck::position);
    // The pointer leads into m_partnerDecks, so it is good only until the crews are set again.
    return found == m_partnerDecks.end() || !hasPartnerDecks() ? nullptr : &*found;
}

std::vector<PartnerDeck> readPartnerDecks(yajl_val reply, const char* member) {
    std::vector<PartnerDeck> decks;
    for (const yajl_val deck : ServerObject(reply).items(member)) {
        decks.push_back(PartnerDeck::read(deck));
    }
    return decks;
}
