/*
 * Keeps the player's standing in the arena, including the fights others have fought against his
 * crew, and the time at which his battles of the day were counted. fetch() replaces all of it
 * through take(), which also passes the ticket count to HeldTickets, the time to Login and the
 * season to ArenaSeason. collectDefences() and buyBattles() change only the parts their replies
 * concern. The questions about battles left and rival fights combine this standing with
 * ArenaSeason, so both are current only after a fetch.
 */
#include "data/arena/ArenaPlayer.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "data/arena/ArenaSeason.h"
#include "data/user/ConfirmAndExecute.h"
#include "data/user/HeldTickets.h"
#include "data/user/Login.h"
#include "db/models/StoredValue.h"
#include "db/models/user/UserModel.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

static constexpr StoredValue<std::string> kToldDefences("arena_told_defences");

// Stage 12 with 5 fights, 3 wins, 40 points and 3 tickets gives "12/5/3/40/3". The win rate and
// the period flag aren't part of it, so a difference in those alone doesn't count as news.
std::string ArenaDefences::getKey() const {
    return formatText("%d/%d/%d/%d/%d", stageId, fights, wins, points, tickets);
}

bool ArenaDefences::wasTold() const {
    return kToldDefences() == getKey();
}

void ArenaDefences::noteTold() const {
    kToldDefences.set(getKey());
}

void ArenaDefences::forgetTold() {
    // Saves a write when nothing is noted, since take() comes here after every reply without won
    // defences.
    if (!kToldDefences().empty()) {
        kToldDefences.set("");
    }
}

ArenaPlayer& ArenaPlayer::getInstance() {
    static ArenaPlayer instance;
    return instance;
}

// The time goes together with the standing, because it says when battlesToday in it was counted.
void ArenaPlayer::empty() {
    m_standing = {};
    m_battlesCountedAt = 0;
}

void ArenaPlayer::fetch(RZHttpAgent& agent, AsyncCallback done) {
    callServer(
        agent, {.path = "/zurovez_eraro", .judge = judgeNews},
        [this](const JsonTree& reply) {
            // Checked before take(), which replaces the whole standing and would otherwise
            // overwrite a good one with fallback values.
            if (!YAJL_IS_OBJECT(static_cast<yajl_val>(reply))) {
                return ASYNC_RESULT_FAILURE;
            }
            take(reply);
            return ASYNC_RESULT_SUCCESS;
        },
        std::move(done));
}

void ArenaPlayer::collectDefences(RZHttpAgent& agent, AsyncCallback done) {
    // A reference into the standing, read completely into the body before the request goes out.
    // The reader below empties the same defences later, when the body no longer depends on them.
    const ArenaDefences& won = m_standing.defences;
    const std::string body =
        rizud::alt_json::jsonObject({{"zurovez_eraro_stage_id", won.stageId},
                                     {"defense_battle_win_count", won.wins},
                                     {"defense_battle_total_count", won.fights},
                                     {"defense_battle_total_win_rate", won.winRate},
                                     {"added_ranking_point", won.points},
                                     {"add_pirates_ticket", won.tickets}});
    const auto read = [this](const JsonTree& reply) {
        HeldTickets& tickets = HeldTickets::arenaTickets();
        // Falls back to the present count, so a reply without the member leaves the tickets as
        // they are.
        tickets.set(ServerObject(reply).integer("pirates_ticket", tickets.count()));
        // The defences are collected now and must not be offered again. The note of what was told
        // goes with them, so that later ones with the same numbers are told as new.
        m_standing.defences = {};
        ArenaDefences::forgetTold();
    };
    callServer(agent,
               {.path = "/zurovez_eraro/add_defense_battle_win_pirates_ticket", .body = body}, read,
               std::move(done));
}

void ArenaPlayer::buyBattles(RZHttpAgent& agent, AsyncCallback done) {
    const auto read = [](const JsonTree& reply) {
        ArenaPlayer& player = getInstance();
        int& used = player.m_standing.battlesToday;
        // Since used refers to the standing itself, a reply without the count leaves the old one
        // in place.
        used = static_cast<int>(ServerObject(reply).integer("current_daily_battle_count", used));
        // Marks the new count as one of today. With the old time, getBattlesLeft() could take it
        // for a count of an earlier day and ignore it.
        player.m_battlesCountedAt = Login::getServerTime();
    };
    confirmAndExecute(agent,
                      {.confirm = {.path = "/pirates_daily_battle_count_recoveries/confirm",
                                   .checksWebStoreSession = true,
                                   .judge = judgeNews},
                       .execute = {.path = "/pirates_daily_battle_count_recoveries/execute",
                                   .checksWebStoreSession = true},
                       .needed = "current_daily_battle_count",
                       .read = read},
                      std::move(done));
}

// Stays right past the change of day without a new fetch. If 4 battles were counted yesterday, the
// season is asked with 0 today, although battlesToday still holds 4 until the next reply.
int ArenaPlayer::getBattlesLeft() const {
    const bool isNewDay =
        UtilityForDateTime::isDayChanged(m_battlesCountedAt, Login::getServerTime());
    return ArenaSeason::getInstance().getBattlesLeft(isNewDay ? 0 : m_standing.battlesToday);
}

bool ArenaPlayer::canFightRivals() const {
    // Either flag will do: one comes from the player's record, the other from the top of the reply
    // and marks the unlocking as new. Even then rivals can be fought only while the season is in
    // its matches.
    return (m_standing.isRivalMatchUnlocked || m_standing.isRivalMatchNew) &&
           ArenaSeason::getInstance().getState() == ArenaSeason::State::Matches;
}

void ArenaPlayer::take(const JsonTree& reply) {
    const ServerObject root(reply);
    const auto number = [](const ServerObject& object, const char* name) {
        return static_cast<int>(object.integer(name));
    };
    const ServerObject stage = root.object("user_zurovez_eraro_stage");
    const ServerObject record = root.object("user_pirates_record");
    const ServerObject season = root.object("user_zurovez_eraro");
    const ServerObject defences = record.object("defense_battle_win_info");
    // Several objects use the same names, so the source matters: win_count of the stage becomes
    // wins, that of the season becomes seasonWins. Everything is assigned at once, and nothing of
    // an earlier reply remains.
    m_standing = {
        .seasonId = number(stage, "zurovez_eraro_id"),
        .stageId = number(stage, "zurovez_eraro_stage_id"),
        .points = number(stage, "ranking_point"),
        .ranking = number(stage, "ranking"),
        .wins = number(stage, "win_count"),
        .winsInARow = number(stage, "consecutive_win_count"),
        .battles = number(stage, "battle_count"),
        .battlesToday = number(stage, "daily_battle_count"),
        .pointsToNextReward = number(stage, "required_score_for_next_upper_ranking_reward"),
        .seasonWins = number(season, "win_count"),
        .seasonBattles = number(season, "battle_count"),
        .grade = number(record, "pirates_grade_id"),
        .highestGrade = number(record, "highest_pirates_grade_id"),
        .isInFinal = root.flag("final_entry_rights"),
        .isRivalMatchUnlocked = record.flag("rival_match_unlocked"),
        .isRivalMatchNew = root.flag("rival_match_unlocked_effect"),
        .siteUrl = root.text("super_zurovez_eraro_site_url"),
        .defences = {.stageId = number(defences, "zurovez_eraro_stage_id"),
                     .wins = number(defences, "defense_battle_win_count"),
                     .fights = number(defences, "defense_battle_total_count"),
                     .winRate = number(defences, "defense_battle_total_win_rate"),
                     .points = number(defences, "added_ranking_point"),
                     .tickets = number(defences, "add_pirates_ticket"),
                     .isOutOfPeriod = defences.flag("out_battle_period")},
    };
    HeldTickets::arenaTickets().set(root.integer("pirates_ticket"));
    // Has to come before the next line, so that the battles are stamped with the server time this
    // reply brought and not with an older one.
    Login::takeServerTime(root);
    m_battlesCountedAt = Login::getServerTime();
    // Once there are no won defences to tell of, the note is dropped. Otherwise later ones that
    // happen to give the same key would be passed over in silence.
    if (!m_standing.defences.hasWon()) {
        ArenaDefences::forgetTold();
    }
    // Comes after the standing was filled, as both values are taken from it.
    ArenaSeason::getInstance().set(m_standing.seasonId, m_standing.isInFinal);
    UserModel::disablePiratesDefenseBattleWinAttention();
}
