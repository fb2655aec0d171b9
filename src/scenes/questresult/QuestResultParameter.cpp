/*
 * Holds the quest that was won last and the server's reply to it in one shared object.
 * setParameter() takes the quest, loadParameter() sends it, reads the reply into m_result and
 * saves both as the kept result, and restoreBackup() fills the same members from that copy at a
 * later start. The figures of area and challenge rewards wait in m_untold until letGo() names
 * them. passAmbush(), beginAmbush() and comeToSea() decide whether the kept copy goes, is laid
 * aside or comes back. Giving up a battle for two is reported at the end, apart from all this
 * state.
 */
#include "scenes/questresult/QuestResultParameter.h"

#include <algorithm>
#include <cmath>

#include "data/deck/DeckManager.h"
#include "data/errand/GiftCall.h"
#include "data/quest/QuestDataManager.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/RZAdTrackingCountManager.h"
#include "data/user/UserDataManager.h"
#include "data/world/AreaInfo.h"
#include "db/models/StoredValue.h"
#include "db/models/master/colosseum/MstColosseumGroupBossModel.h"
#include "db/models/master/quest/MstTrialDeckModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/FriendNewModel.h"
#include "db/models/user/QuestRecoverModel.h"
#include "db/models/user/UserAchievementsModel.h"
#include "db/models/user/UserCharacterNewModel.h"
#include "db/models/user/UserMissionModel.h"
#include "db/models/user/UserQuestModel.h"
#include "framework/core/TextFormat.h"
#include "framework/json/JsonText.h"
#include "net/http/HttpStatus.h"
#include "net/http/TellServer.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/questresult/QuestResultBackup.h"
#include "ui/reward/Reward.h"

using rizud::alt_json::jsonArray;
using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;
using rizud::alt_json::jsonText;
using rizud::alt_json::writeIds;

namespace {

// A skill use packs the wave, counted from 0, and the skill into one int. 20000123 is sent as wave
// 3 and skill 123: the quotient is 2, plus 1, and the rest is 123.
constexpr int kWaveFactor = 10'000'000;
constexpr int kRetireRetries = 5;
// The quest after which the player has answered whoever lay in wait.
constexpr StoredValue<int64_t> kAnsweredAmbush("quest_result_answered_ambush", -1);

std::string numbers(const std::vector<float>& values) {
    std::vector<std::string> texts;
    for (const float value : values) {
        // JSON has no way to write infinity or NaN, so those go out as 0. A value of 1.5 is
        // written as 1.500000.
        texts.push_back(formatText("%.6f", std::isfinite(value) ? value : 0.f));
    }
    return jsonArray(texts);
}

std::string battleLog(const Quest::QuestResult& record) {
    std::vector<std::string> skills;
    for (const int use : record.skillUses) {
        skills.push_back(
            jsonObject({{"wave", use / kWaveFactor + 1}, {"skill", use % kWaveFactor}}));
    }
    return jsonObject({JsonMember::json("defeat_num", writeIds(record.defeatsPerWave)),
                       JsonMember::json("wave_damage", writeIds(record.damagePerWave)),
                       JsonMember::json("wave_turn", writeIds(record.turnsPerWave)),
                       JsonMember::json("wave_skill", jsonArray(skills))});
}

// Builds the body both for the report that setParameter() keeps and for the call in
// loadParameter(), so the two agree as long as m_quest stays the same. Which members it has
// depends on the quest: the voyage, the room of two players, the board game and the raid add their
// own.
std::string finishBody(const FinishedQuest& quest) {
    std::vector<JsonMember> body{{"user_quest_id", quest.userQuestId}, {"retry_count", 0}};
    if (!quest.fellowRanks.empty()) {
        std::vector<std::string> ranks;
        for (const Quest::FellowRank& rank : quest.fellowRanks) {
            ranks.push_back(jsonObject({{"id", rank.rankingId}, {"score", rank.score}}));
        }
        body.push_back(JsonMember::json("fellow_ranks", jsonArray(ranks)));
    }
    if (MstAreaModel::isVoyageArea(quest.areaId)) {
        body.emplace_back("clear_turn", quest.clearTurn);
    }
    if (quest.coop.isCoop) {
        body.emplace_back("user_coop_room_id", quest.coop.roomId);
    }
    const Quest::QuestResult& record = quest.record;
    body.push_back(JsonMember::json("base_attacks", writeIds(record.maxValuePerSlot)));
    if (MstAreaModel::isMapGameQuest(quest.areaId)) {
        body.push_back(
            JsonMember::json("attack_buff_coefficients", numbers(record.mapGameAttackBuffPerSlot)));
        body.push_back(JsonMember::json("attack_debuff_coefficients",
                                        numbers(record.mapGameAttackDebuffPerSlot)));
        body.push_back(JsonMember::json("intrusion_enemy_effect_coefficients",
                                        numbers(record.intrusionAttackBuffPerSlot)));
    }
    if (quest.raid.isVinclaBattle) {
        body.emplace_back("boss_damage", quest.raid.bossHp);
    }
    body.emplace_back("kill_count", record.defeatCount);
    body.emplace_back("auto_used", quest.isAutoUsed);
    body.push_back(JsonMember::json("battle_log", battleLog(record)));
    return jsonObject(body);
}

}  // namespace

QuestResultParameter& QuestResultParameter::getInstance() {
    static QuestResultParameter instance;
    return instance;
}

void QuestResultParameter::empty() {
    // Here the quest goes too; clearQuestResultParameter() alone would leave it.
    m_quest = {};
    clearQuestResultParameter();
}

void QuestResultParameter::setParameter(FinishedQuest quest) {
    m_quest = std::move(quest);
    if (!TutorialProgress::isInTutorial()) {
        // The kept battle won't outlive an update of the game, but this does.
        QuestRecoverModel::keepReport(finishBody(m_quest));
    }
}

// Drops the reply and what was derived from it, but leaves the rest of m_quest. The screen calls
// this just before loadParameter(), which still needs the quest for its body.
void QuestResultParameter::clearQuestResultParameter() {
    m_result.reset();
    m_untold.letGo();
    m_quest.proficiencies.clear();
    m_isExpired = false;
    m_isUnreadable = false;
}

void QuestResultParameter::settle() {
    KeptQuestResult::forget();
    clearQuestResultParameter();
}

void QuestResultParameter::passAmbush() {
    if (m_result) {
        // The kept copy isn't rewritten here. The answer is therefore stored apart, under the id
        // of the quest, and restoreBackup() compares that id and sets -1 again.
        m_result->extraQuestId = -1;
        kAnsweredAmbush.set(static_cast<int64_t>(m_quest.userQuestId));
    }
    if (!result().hasNewsOfArea()) {
        KeptQuestResult::forget();
    }
}

void QuestResultParameter::beginAmbush() {
    // The order matters. This stores the answer while m_result is still there, layAside() then
    // copies the kept record, and settle() at the end empties both the record and the result.
    passAmbush();
    if (result().hasNewsOfArea()) {
        KeptQuestResult::layAside();
    }
    // The next start leads to the battle, not to that result.
    settle();
}

void QuestResultParameter::comeToSea() {
    // What is newer is told first.
    if (KeptQuestResult::isAside() && !result().hasNewsOfArea()) {
        // takeUp() has to come first, since restoreBackup() reads the record that it fills. After
        // that m_quest is the quest that was laid aside, so passAmbush() below stores the answer
        // under that quest's id.
        KeptQuestResult::takeUp();
        restoreBackup();
        // Meanwhile the player may have answered others, and only the last answer is stored.
        passAmbush();
    }
}

// Takes over a result, or nothing if the reply couldn't be read, and holds back the figures of its
// area and challenge rewards. Both callers run clearQuestResultParameter() before, so that nothing
// of an earlier result stays held.
void QuestResultParameter::take(std::optional<QuestResult::FinishReply> result) {
    m_result = std::move(result);
    if (m_result) {
        for (const auto* gifts : {&m_result->areaClearRewards, &m_result->challengeClearBonuses}) {
            for (const QuestResult::Bonus& gift : *gifts) {
                m_untold.hold(Reward(gift).getFigures());
            }
        }
    }
}

void QuestResultParameter::letGo(const std::vector<QuestResult::Bonus>& gifts) {
    for (const QuestResult::Bonus& gift : gifts) {
        m_untold.letGo(Reward(gift).getFigures());
    }
}

// The reference points into m_result while there is one. Don't keep it beyond a call that clears
// or replaces the result.
const QuestResult::FinishReply& QuestResultParameter::result() const {
    static const QuestResult::FinishReply nothing;
    return m_result ? *m_result : nothing;
}

void QuestResultParameter::loadParameter(RZHttpAgent& agent, AsyncCallback done) {
    const bool isInTutorial = TutorialProgress::isInTutorial();
    // The answer that a quest is over already has a popup of the screen's own.
    const ServerCall call{
        .path = "/quests/finish",
        .body = finishBody(m_quest),
        .errorHandling = HTTPERROR_HANDLING_RETRY,
        .statusHandling = {{HTTP_STATUS_WRONG,
                            isInTutorial ? HTTPERROR_HANDLING_CALLBACK : HTTPERROR_HANDLING_NOTICE},
                           {HTTP_STATUS_GONE, HTTPERROR_HANDLING_CALLBACK}},
        .checksWebStoreSession = true,
        .judge = [this, isInTutorial](const RZHttpError& error) -> std::optional<ASYNC_RESULT> {
            m_isUnreadable = false;
            // Outside the tutorial this status sets the flag by which the screen tells that the
            // quest was closed. In the tutorial it counts as any other error that ends up here.
            m_isExpired = !isInTutorial && error.getStatusCode() == HTTP_STATUS_GONE;
            return isInTutorial ? ASYNC_RESULT_DATABASE_BROKEN : ASYNC_RESULT_FAILURE;
        }};
    const auto read = [this](const JsonTree& reply) {
        UserCharacterNewModel::deleteAll();
        FriendNewModel::deleteAll();
        clearQuestResultParameter();
        // clearQuestResultParameter() has just reset the flag. It is set again so that a reply
        // without a readable result ends as unreadable; finish takes it back on success.
        m_isUnreadable = true;
        // Must follow clearQuestResultParameter(), which empties these numbers.
        recordProficiencies();
        take(QuestResult::FinishReply::read(reply, m_quest, false));
        return m_result ? ASYNC_RESULT_SUCCESS : ASYNC_RESULT_FAILURE;
    };
    m_isUnreadable = true;  // until there is an error or a result
    const auto finish = [this, isInTutorial, done = inOneBracket(agent, std::move(done))](
                            RZHttpAgent& same, ASYNC_RESULT result) {
        if (result != ASYNC_RESULT_SUCCESS) {
            // Whatever read has taken is dropped, so that isLoaded() agrees with the failure that
            // is passed on.
            m_result.reset();
            m_untold.letGo();
            done(same, result);
            return;
        }
        m_isUnreadable = false;
        if (!isInTutorial) {
            // Saved before done runs and before the room of two players is closed: if the game
            // stops from here on, the next start can still show the result.
            KeptQuestResult{jsonText(m_result->tree), m_quest}.save();
        }
        // For two players the room is closed as well, and done waits for that second call.
        if (m_quest.coop.isCoop) {
            finishMultiBattleMatching(same, done);
        } else {
            done(same, result);
        }
        // The last, since it asks for the player's row and must not cost him the result.
        RZAdTrackingCountManager::checkAchievement(
            AD_TRACKING_LEVEL, UserDataManager::getInstance().createUserData().getRank());
    };
    callServerForGifts<UserAchievementsModel, UserMissionModel, UserQuestModel>(agent, call, read,
                                                                                finish);
}

void QuestResultParameter::finishMultiBattleMatching(RZHttpAgent& agent, AsyncCallback done) {
    tellServer(
        agent,
        {.path = "/coops/finish", .body = jsonObject({{"user_coop_room_id", m_quest.coop.roomId}})},
        std::move(done));
}

// Fills m_quest and m_result from the kept record. When no record can be read it returns false and
// leaves m_quest as it was, without its proficiencies.
bool QuestResultParameter::restoreBackup() {
    clearQuestResultParameter();
    auto kept = KeptQuestResult::load();
    if (!kept) {
        return false;
    }
    m_quest = std::move(kept->quest);
    // The flag is derived from the id again, where -1 stands for no colosseum.
    m_quest.colosseum.isColosseum = m_quest.colosseum.colosseumId != -1;
    // kind() goes by the area of m_quest, so the kept quest must be in place by now.
    if (const auto restore = kind().restore) {
        restore();
    }
    take(QuestResult::FinishReply::read(JsonTree(kept->reply), m_quest, true));
    if (!m_result) {
        // A reply that can't be read now is given up, or each further start would try it again.
        KeptQuestResult::forget();
    } else if (kAnsweredAmbush() == static_cast<int64_t>(m_quest.userQuestId)) {
        m_result->extraQuestId = -1;
    }
    return isLoaded();
}

const Quest::QuestKind& QuestResultParameter::kind() const {
    return Quest::kindOf(m_quest.areaId);
}

bool QuestResultParameter::isTrialQuest() const {
    return MstTrialDeckModel::isTrialQuest(m_quest.questId);
}

// In the colosseum the champion's title.
std::string QuestResultParameter::getAreaName() const {
    if (m_quest.colosseum.isColosseum) {
        const auto champion = MstColosseumGroupBossModel::getColosseumGroupBossModelWithUniqueId(
            m_quest.colosseum.colosseumId);
        return champion ? champion->title.value() : std::string();
    }
    const auto area = AreaInfo::createAreaInfo(m_quest.areaId);
    return area ? area->name : std::string();
}

std::string QuestResultParameter::getQuestTitle() const {
    return QuestDataManager::getQuestInfo(m_quest.areaId, m_quest.questId).questTitle;
}

// Looks up the active deck of the quest's type at each call. It is no copy from the time of the
// battle, so a change of that deck changes the answers of the methods below.
const Deck& QuestResultParameter::deck() const {
    return DeckManager::getInstance(static_cast<DECK_TYPE>(m_quest.deckType)).getActiveDeck();
}

void QuestResultParameter::recordProficiencies() {
    for (int slot = 0; slot < 5; ++slot) {
        if (const DeckCharacter& character = deck().getCharacterData(slot)) {
            m_quest.proficiencies[character->characterId] = character->proficiency;
        } else {
            // Empty slots share the one key -1, which no character uses.
            m_quest.proficiencies[-1] = -1;
        }
    }
}

int QuestResultParameter::getDeckProficiencyByCharacterId(int characterId) const {
    const auto found = m_quest.proficiencies.find(characterId);
    // With 12 recorded at 3, asking for 12 gives 3, for 40, who isn't recorded, 0, and for -1
    // gives -1.
    return characterId < 0 ? -1 : found == m_quest.proficiencies.end() ? 0 : found->second;
}

bool QuestResultParameter::isProficiencyResultReplaceScene() const {
    constexpr int kSlots[] = {0, 1, 2, 3, 4};
    // Compares the numbers recorded when the reply came with the highest possible. Somebody at 4
    // of 5 counts even if this battle has brought him to 5, while a maximum of 0 means that he
    // can't gain any.
    return std::ranges::any_of(kSlots, [this](int slot) {
        const DeckCharacter& character = deck().getCharacterData(slot);
        return character && character->getMaxProficiency() > 0 &&
               getDeckProficiencyByCharacterId(character->characterId) <
                   character->getMaxProficiency();
    });
}

// The partner waits until he hears of it; only a refusal is final.
static void retire(RZHttpAgent& agent, const std::string& body, int triesLeft,
                   const AsyncCallback& done) {
    // Shared between the two callbacks of one try: judge sets it, the one at the end reads it.
    // Each try starts with a new flag.
    const auto isRefused = std::make_shared<bool>(false);
    const auto judge = [isRefused](const RZHttpError& error) {
        constexpr int kFirst = 400;
        constexpr int kBroken = 500;
        *isRefused = error.getStatusCode() >= kFirst && error.getStatusCode() < kBroken;
        return ASYNC_RESULT_FAILURE;
    };
    tellServer(agent,
               {.path = "/coops/interrupt",
                .body = body,
                .errorHandling = HTTPERROR_HANDLING_CALLBACK,
                .communicationHandling = HTTPERROR_HANDLING_CALLBACK,
                .judge = judge},
               [=](RZHttpAgent& same, ASYNC_RESULT result) {
                   // A status from 400 to 499 is a refusal and ends it at once; other failures are
                   // tried again. Starting with 5 tries left, there are at most six calls, one
                   // after the other.
                   if (result == ASYNC_RESULT_SUCCESS || *isRefused || triesLeft == 0) {
                       done(same, result);
                   } else {
                       retire(same, body, triesLeft - 1, done);
                   }
               });
}

void retireMultiQuest(RZHttpAgent& agent, const RetiredCoopBattle& battle, AsyncCallback done) {
    const std::string info = jsonObject({{"user_quest_id", battle.userQuestId},
                                         {"retire_point", battle.retirePoint},
                                         {"teban", battle.turn}});
    // Built once, so each try sends the same text.
    const std::string body =
        jsonObject({{"user_coop_room_id", battle.roomId}, JsonMember::json("multi_info", info)});
    retire(agent, body, kRetireRetries, done);
}
