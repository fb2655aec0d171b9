/*
 * Joins what the server told of a raid with the master rows to make the entries of the strip, and
 * turns a chosen entry or call into the RaidQuest for the battle. An event quest id leads to a
 * row, the row's quest id leads to a QuestInfo, and a quest id of 0 there counts as not found. The
 * functions keep no state, so an entry is as fresh as the RaidState that it was made from.
 */
#include "scenes/raid/RaidEntries.h"

#include <algorithm>

#include "data/quest/QuestDataManager.h"
#include "db/models/master/world/MstAreaModel.h"
#include "framework/core/Clock.h"
#include "ui/util/UtilityForVinclaBattle.h"

using Quest::RaidQuest;

namespace {

constexpr const char* kNormal = "VinclaBattleEventQuest::Normal";
constexpr const char* kSuperBoss = "VinclaBattleEventQuest::SuperBoss";

using Row = MstVinclaBattleEventQuestModel;

void add(std::vector<RaidEntry>& entries, const Row& row, const Quest::RaidBoss* boss) {
    const QuestInfo quest =
        QuestDataManager::getQuestInfo(MstAreaModel::VINCLA_BATTLE_AREA_ID, row.questId);
    // Event quests are listed only while their event runs; other quests need just a known id.
    if (quest.questId != 0 && (!quest.isEventQuest() || quest.isInEvent())) {
        entries.push_back({row, quest, boss ? std::optional(*boss) : std::nullopt});
    }
}

void takeBoss(RaidQuest& raid, const Quest::RaidBoss& boss) {
    raid.bossLevel = boss.level;
    raid.bossHp = boss.health;
    raid.bossMaxHp = boss.maxHealth;
    raid.rewardSuperBossTicketCount = boss.rewardSuperBossTicketCount;
}

}  // namespace

bool RaidEntry::isSuperBoss() const {
    return row.questType.value() == kSuperBoss;
}

bool RaidCall::isOver() const {
    // The second of expiry already counts as over: with expiredAt 1000 the call is open at 999 and
    // over at 1000.
    return Clock::wallSeconds() >= rescue.expiredAt;
}

std::vector<RaidEntry> listEntries(const RaidState& state) {
    std::vector<RaidEntry> entries;
    for (const Row& row : masterTable<Row>().all()) {
        // Only normal quests are taken from the master data directly. Rows of bosses are left to
        // the loop below, so a boss that the state doesn't hold gets no entry.
        if (row.vinclaBattleEventId == state.getEventId() && row.questType.value() == kNormal) {
            add(entries, row, nullptr);
        }
    }
    for (const Quest::RaidBoss& boss : state.bosses) {
        const Row* const row = masterRow<Row>(boss.eventQuestId);
        if (row && row->questType.value() != kNormal) {
            add(entries, *row, &boss);
        }
    }
    // A stable sort keeps equal numbers in the order in which they were added, normal quests
    // before bosses and bosses as in the state. A normal quest with 20 and bosses A and B with 10
    // each become A, B, normal.
    std::ranges::stable_sort(entries, {},
                             [](const RaidEntry& entry) { return entry.quest.sortNo; });
    return entries;
}

const RaidEntry* findEntry(const std::vector<RaidEntry>& entries, int eventQuestId) {
    // Bosses are matched by the boss id of the row and not by the quest. If rows 301 and 302 both
    // belong to boss 7, who now stands at 302, asking for 301 finds the entry of 302.
    const Row* const told = masterRow<Row>(eventQuestId);
    auto found = std::ranges::find_if(entries, [told](const RaidEntry& entry) {
        return told && entry.boss &&
               entry.row.vinclaBattleEventBossId == told->vinclaBattleEventBossId;
    });
    if (found == entries.end()) {
        // Normal quests are found here by their own id. An id without a row also ends up here, as
        // the search above then matches nothing.
        found = std::ranges::find(entries, eventQuestId, &RaidEntry::getEventQuestId);
    }
    // The pointer leads into the caller's vector and must not be kept once that is changed or
    // rebuilt.
    return found == entries.end() ? nullptr : &*found;
}

bool hasSuperBoss(const RaidState& state) {
    return std::ranges::any_of(state.bosses, [](const Quest::RaidBoss& boss) {
        const Row* const row = masterRow<Row>(boss.eventQuestId);
        return row && row->questType.value() == kSuperBoss;
    });
}

std::optional<RaidCall> readRaidCall(const ServerObject& json) {
    // Each step guards the next: without a boss there is no row, and without a row the quest stays
    // empty. The one test for id 0 below thus covers all three, and only after it may boss and row
    // be dereferenced.
    const auto boss = readRaidBoss(json.object("user_vincla_battle_event_boss"));
    const Row* const row = boss ? masterRow<Row>(boss->eventQuestId) : nullptr;
    const QuestInfo quest =
        row ? QuestDataManager::getQuestInfo(MstAreaModel::VINCLA_BATTLE_AREA_ID, row->questId)
            : QuestInfo();
    if (quest.questId == 0) {
        return std::nullopt;
    }
    RaidCall call;
    call.rescue = {.userName = json.text("from_user_name"),
                   .isFromFellow = json.flag("from_fellow"),
                   .expiredAt = json.integer("expired_at"),
                   .boss = *boss,
                   .questId = quest.questId,
                   .bossCharacterId = static_cast<int>(quest.bossCharacterId),
                   .difficultyIcon =
                       UtilityForVinclaBattle::makeBossQuestDifficultyIconFilenameWithIconColorId(
                           quest.iconColorId),
                   .bossTrademark = row->bossTrademark,
                   .requestId = json.integer("id", -1),
                   .isFromAllianceMember = json.flag("from_alliance_member")};
    call.bondRank = static_cast<int>(json.integer("vincla_rank", -1));
    call.bondPoints = static_cast<int>(json.integer("vincla_point", -1));
    call.bossQuestEnemyId = row->bossQuestEnemyId;
    return call;
}

RaidBond readRaidBond(const ServerObject& json) {
    // Missing numbers become -1, the same value that RaidBond uses by default.
    const auto number = [](const ServerObject& object, const char* name) {
        return static_cast<int>(object.integer(name, -1));
    };
    const ServerObject user = json.object("user");
    const ServerObject league = user.object("map_game_result");
    // Two ranks are read from different objects: leaguePlace from the league's "rank", and rank
    // from "vincla_rank" beside the user.
    return {.nickname = user.text("nickname"),
            .level = number(user, "level"),
            .achievement = user.text("achievement"),
            .isFellow = user.flag("fellow"),
            .isAllianceMember = user.flag("alliance_member"),
            .characterId = number(user, "character_id"),
            .league = number(league, "league_number"),
            .leaguePlace = number(league, "rank"),
            .rank = number(json, "vincla_rank"),
            .points = number(json, "vincla_point")};
}

RaidQuest choose(const RaidEntry& entry) {
    RaidQuest raid;
    raid.isVinclaBattle = true;
    // The boss is tested first, so an entry without one is Normal whatever its row says.
    raid.questType = !entry.boss           ? RaidQuest::Type::Normal
                     : entry.isSuperBoss() ? RaidQuest::Type::SuperBoss
                                           : RaidQuest::Type::Boss;
    raid.eventId = entry.row.vinclaBattleEventId;
    raid.eventQuestId = entry.getEventQuestId();
    if (entry.boss) {
        raid.bossId = entry.row.vinclaBattleEventBossId;
        raid.bossQuestEnemyId = entry.row.bossQuestEnemyId;
        raid.bossTrademark = entry.row.bossTrademark;
        takeBoss(raid, *entry.boss);
        // Whoever chooses a crew is told whether the boss keeps his attribute.
        raid.rescueRequest.boss = *entry.boss;
    }
    return raid;
}

RaidQuest choose(const RaidCall& call) {
    RaidQuest raid;
    raid.isVinclaBattle = true;
    raid.questType = RaidQuest::Type::Rescue;
    raid.eventId = call.rescue.boss.eventId;
    raid.eventQuestId = call.rescue.boss.eventQuestId;
    raid.bossQuestEnemyId = call.bossQuestEnemyId;
    raid.bossTrademark = call.rescue.bossTrademark;
    takeBoss(raid, call.rescue.boss);
    // Has to come after takeBoss, which sets the bossHp that is copied here.
    raid.bossHpAfterLose = raid.bossHp;
    raid.rescueRequest = call.rescue;
    return raid;
}
