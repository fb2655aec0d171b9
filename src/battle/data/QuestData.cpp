/*
 * Turns the server's reply to a quest's start into a QuestData, and looks up the rankings that
 * count for it. read fills a fresh object: first the choices already made, then what
 * QuestData::fields names, then by hand what has to be converted, joined or checked. Only at the
 * end does it move the result over the old object, so a refused reply leaves that as it was.
 * loadFellowRanks adds to the object as it stands and needs its questId, so it belongs after read,
 * which replaces the rankings with everything else.
 */
#include "battle/data/QuestData.h"

#include "db/models/Rows.h"
#include "db/models/master/character/MstLeaderActionHelpModel.h"
#include "db/models/master/character/MstSkillActionHelpModel.h"
#include "db/models/master/home/MstFellowRankModel.h"
#include "framework/core/Clock.h"
#include "framework/core/Log.h"
#include "framework/core/TextTools.h"
#include "framework/json/ServerObject.h"

namespace Quest {

namespace {

// Pages that the master data don't have are left out.
template <class Model>
std::vector<ActionHelp> readHelps(std::span<const yajl_val> ids) {
    std::vector<ActionHelp> helps;
    for (const yajl_val id : ids) {
        // An id that is no whole number is looked up as 0.
        const int64_t number = YAJL_IS_INTEGER(id) ? YAJL_GET_INTEGER(id) : 0;
        for (const Model& page : findRows<Model>(Model::ServerId == number).all()) {
            helps.push_back({static_cast<int>(page.serverId), page.title,
                             static_cast<int>(page.descriptionImageNum)});
        }
    }
    return helps;
}

// Appends copies, so later changes to a character's drop don't show in the list.
void collectDrops(const std::vector<CharacterRecord>& characters, std::vector<DropData>& drops) {
    for (const CharacterRecord& character : characters) {
        if (character.drop.type != DropKind::None) {
            drops.push_back(character.drop);
        }
    }
}

// A scene without a moment, or in no wave, is never told.
void checkTimings(const std::vector<Scenario>& scenarios) {
    constexpr int kQuestIsOver = 90;
    for (const Scenario& scenario : scenarios) {
        for (const ScenarioTiming& timing : scenario.timings) {
            // A first argument of 90 or more is enough alone, a lower one needs a second: {90}
            // passes, {3} is reported. An empty list needs two and is reported as well.
            const size_t needed = !timing.args.empty() && timing.args[0] >= kQuestIsOver ? 1 : 2;
            if (timing.args.size() < needed) {
                // The scene is only reported; it stays in the list.
                logMessage(LogLevel::Error, "QuestData", "scene %d has a faulty timing",
                           scenario.id);
            }
        }
    }
}

}  // namespace

bool QuestData::read(yajl_val reply) {
    if (!YAJL_IS_OBJECT(reply)) {
        return false;
    }
    QuestData quest;
    // Copies the QuestChoice part and nothing else, so result and state of an earlier battle don't
    // leak into this one. It has to come before readFields, or it would undo what the reply says
    // about members of that part, such as voyageQuestMissionLevel.
    part<QuestChoice>(quest) = *this;
    readFields(quest, reply);
    const ServerObject json(reply);
    // The deck has no name in QuestData::fields because it is put together from two members of the
    // reply and from whether there is a partner.
    quest.allyDeck.read(json.member("allies"), json.member("speech"), multiBattleData.hasPartner());
    quest.allyDeck.shipId = static_cast<int>(json.object("ship").integer("id"));
    // What reads supporters knows nothing of the player who sends this one.
    quest.vinclaSupportEffect.userName = json.object("vincla").object("buff").text("user_name");
    quest.multiBattleData.writeIntervalMsec =
        static_cast<int>(json.object("coop").integer("write_interval_msec"));
    // With any other number forceGameOver keeps its -1.
    if (json.integer("force_gameover") == 1) {
        quest.questData2.forceGameOver = 1;
    }
    for (const yajl_val item : json.items("chance_slot_rate")) {
        const ServerObject rate(item);
        // When a type comes twice, the later entry wins.
        quest.chanceSlotRates[static_cast<int>(rate.integer("type"))] =
            static_cast<int>(rate.integer("frequency"));
    }
    for (const yajl_val item : json.items("super_cooperation_boost_levels")) {
        int level = 0;
        double coefficient = 0;
        const FieldReader field(item);
        field(level, "level");
        field(coefficient, "coefficient");
        // The level starts at 0, so an entry that names none is dropped. emplace keeps the first
        // entry when a level comes twice, unlike the slot rates above.
        if (level != 0) {
            quest.superCoopActivationCoefficients.emplace(level, coefficient);
        }
    }
    for (const yajl_val item : json.items("damage_limit_breaks")) {
        if (!YAJL_IS_OBJECT(item)) {
            continue;
        }
        const ServerObject limit(item);
        // The coefficient arrives as text. The values are matched to DamageLimitBreak by position,
        // so their order must be that of its members.
        quest.oneTrillionPenetrates.push_back(
            {static_cast<int>(limit.integer("level_limit_break_deck_total_min")),
             static_cast<int>(limit.integer("level_limit_break_deck_total_max")),
             UtilityForKorvel::stringToDouble(limit.text("coefficient"))});
    }
    const ServerObject buffs = json.object("trail").object("trademark_buffs");
    // Counts from 1, so the five names fill places 1 to 5 (str 1, int 5) and place 0 keeps its 0.
    size_t attribute = 1;
    for (const char* name : {"str", "dex", "qck", "psy", "int"}) {
        quest.trademarkBuffs[attribute++] = static_cast<int>(buffs.integer(name));
    }
    quest.leaderActionHelps =
        readHelps<masterdb9::MstLeaderActionHelp>(json.items("leader_action_help_ids"));
    quest.skillActionHelps =
        readHelps<masterdb9::MstSkillActionHelp>(json.items("skill_action_help_ids"));
    checkTimings(quest.scenarios);
    // Drops can be gathered only now that allies, waves and helpers are filled. The list runs in
    // that order.
    collectDrops(quest.allyDeck.members, quest.drops);
    for (const Wave& wave : quest.waves) {
        collectDrops(wave.characters, quest.drops);
    }
    collectDrops(quest.enemyHelpers.characters, quest.drops);
    *this = std::move(quest);
    return true;
}

void QuestData::loadFellowRanks() {
    for (const MstFellowRankModel& ranking :
         MstFellowRankModel::getCountedRankings(questId, Clock::wallSeconds())) {
        // A ranking whose contents are no JSON object gets no entry.
        const JsonTree contents(ranking.contentsJson);
        if (YAJL_IS_OBJECT(contents)) {
            FellowRank& rank = fellowRanks.emplace_back();
            readFields(rank, contents);
            // Id and category come from the row and are set after the contents are read, so the
            // row has the last word.
            rank.rankingId = static_cast<int>(ranking.serverId);
            rank.scoreCategory = static_cast<int>(ranking.scoreCategory);
        }
    }
}

}  // namespace Quest
