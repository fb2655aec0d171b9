/*
 * Keeps what the player has chosen for a quest and turns it into the two requests that begin it.
 * The setters fill the one shared choice, and setParameter() has to come first because it clears
 * the rest. loadParameter() then asks the server to start the quest and hands its answer to the
 * caller's reader, and executeQuest() reports the quest under its user quest id and stores the
 * user data that come back. Both take a co-op room, where 0 stands for none.
 */
#include "battle/scene/QuestSceneParameter.h"

#include "data/deck/DeckManager.h"
#include "data/quest/QuestRequests.h"
#include "data/user/RZAdTrackingCountManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/quest/MstQuestConditionModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/FriendHistoryModel.h"
#include "db/models/user/UserQuestModel.h"
#include "db/models/user/UserTimeLimitEventModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "net/http/HttpStatus.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace Quest {
namespace {

// Crews of the board game, the raid and the co-op event follow the usual ones.
constexpr std::array kDeckOffsets{0, 19, 39, 59};
constexpr size_t kMostTeamSkills = 5;
// The server's word for a quest that can't be started just now.
constexpr int kNotNow = 60;

// Makes the JSON object for the helper in the start request. The fixed members are sent even when
// they are 0; skills and the child index are left out when there is nothing to tell.
std::string describe(const Helper& helper) {
    std::vector<JsonMember> members{
        {"id", helper.userId},
        {"main_deck", helper.isMainDeck},
        {"character_id", helper.characterId},
        {"level", helper.level},
        {"skill_level", helper.skillLevel},
        {"plus_stamina", helper.plusStamina},
        {"plus_attack", helper.plusAttack},
        {"plus_healing", helper.plusHealing},
        {"limit_break_sequence", helper.limitBreakSequence},
    };
    const auto add = [&members](const std::string& name, int value) {
        members.emplace_back(name.c_str(), value);
    };
    // The number in the name is that of the place, not a running count: with the second place
    // empty, the first and third go out as option_skill_1 and option_skill_3.
    for (size_t i = 0; i < std::min(kMostTeamSkills, helper.teamSkills.size()); ++i) {
        const TeamSkill& skill = helper.teamSkills[i];
        if (skill.id != 0) {
            const std::string name = "option_skill_" + std::to_string(i + 1);
            add(name + "_id", skill.id);
            add(name + "_plus", skill.plus);
        }
    }
    for (size_t i = 0; i < helper.potentialLevels.size(); ++i) {
        if (helper.potentialLevels[i] > 0) {
            add("potential_skill_" + std::to_string(i + 1) + "_level", helper.potentialLevels[i]);
        }
    }
    // 0 is a valid index and is sent; a negative one means that there is none.
    if (helper.defaultMultipleChild >= 0) {
        add("default_multiple_child_character_index", helper.defaultMultipleChild);
    }
    add("level_limit_break_composition_count", helper.levelLimitBreakCompositionCount);
    return jsonObject(members);
}

}  // namespace

QuestSceneParameter& QuestSceneParameter::getInstance() {
    static QuestSceneParameter parameter;
    return parameter;
}

// Starts from a fresh object, so the helper, deck position, co-op data and retry mark of an
// earlier quest don't leak into this one. Whatever else is to be set must be set after this call.
void QuestSceneParameter::setParameter(int areaId, int questId, int deckType,
                                       int voyageMissionLevel) {
    using Condition = MstQuestConditionModel;
    *this = {};
    m_choice.areaId = areaId;
    m_choice.questId = questId;
    m_choice.deckType = deckType;
    m_choice.voyageQuestMissionLevel = voyageMissionLevel;
    m_choice.hasQuestConditionType4 =
        Condition::hasCondition(questId, Condition::CONDITION_TYPE_DISABLE_LEADER_SKILL);
}

// Takes over deck and helper from the quest before. "previous" must not refer to data inside this
// object, since setParameter() clears them before they are read here.
void QuestSceneParameter::setParameter_ExtraQuest(int questId, const PreviousQuest& previous) {
    setParameter(MstAreaModel::EXTRA_QUEST_ID, questId);
    setParameter_DeckPosition(previous.deckType, previous.deckPosition);
    setParameter_Friend(previous.helper);
    m_choice.prevQuestData = previous;
}

void QuestSceneParameter::setParameter_DeckPosition(int deckType, int deckNumber) {
    m_choice.deckType = deckType;
    m_choice.deckPosition = deckNumber;
}

// The position as the server counts it, through all deck types in one row: position 3 of type 1
// becomes 19 + 3 = 22. A type outside the table adds nothing.
int QuestSceneParameter::deckPosition() const {
    const int type = m_choice.deckType;
    const bool isKnown = type >= 0 && type < static_cast<int>(kDeckOffsets.size());
    return m_choice.deckPosition + (isKnown ? kDeckOffsets[type] : 0);
}

void QuestSceneParameter::setParameter_MultiBattle(CoopBattle battle) {
    m_choice.multiBattleData = std::move(battle);
    // Set after the move, so that it holds whatever the caller's data said.
    m_choice.multiBattleData.isMultiBattle = true;
}

// Members that don't apply are left out rather than sent empty. With a lent deck neither the deck
// position nor the helper is named, even if both are still in the choice.
std::string QuestSceneParameter::makeStartRequestBody(uint64_t coopRoom) const {
    std::vector<JsonMember> members{{"id", m_choice.questId}};
    if (!m_isDeckLent && deckPosition() > 0) {
        members.emplace_back("deck_position", deckPosition());
    }
    // Negative means that no helper was chosen; executeQuest() tests for the same.
    if (!m_isDeckLent && m_choice.helper.userId >= 0) {
        members.push_back(JsonMember::json("friend_user", describe(m_choice.helper)));
    }
    if (MstAreaModel::isExtraQuest(m_choice.areaId)) {
        members.emplace_back("prev_user_quest_id", m_choice.prevQuestData.userQuestId);
    }
    members.emplace_back("increased_result_coefficient", m_choice.increasedResultCoefficient);
    if (m_choice.voyageQuestMissionLevel > 0) {
        members.emplace_back("voyage_quest_mission_level", m_choice.voyageQuestMissionLevel);
    }
    if (coopRoom > 0) {
        members.emplace_back("user_coop_room_id", coopRoom);
    }
    if (m_choice.retry) {
        members.emplace_back("retry", true);
    }
    return jsonObject(members);
}

// The callback reads the choice when the reply comes, not when the request is sent, so this object
// must live and keep its choice until then.
void QuestSceneParameter::loadParameter(RZHttpAgent& agent,
                                        std::function<void(const JsonTree&)> read,
                                        AsyncCallback done, uint64_t coopRoom) const {
    struct Course {
        bool hasFailed = false;
        // What the player was shown is out of date.
        bool isRefused = false;
    };
    // Shared by both callbacks: judge() sees the error but can return just a result, and finish()
    // needs to know which kind of failure it was.
    const auto course = std::make_shared<Course>();
    const auto judge = [course](const RZHttpError& error) {
        course->hasFailed = true;
        // A quest that merely can't be started now is a plain failure; the player's data needn't
        // be fetched again for it.
        course->isRefused = error.getStatusCode() == HTTP_STATUS_WRONG &&
                            RZHttpAgent::getErrorCode(error) != kNotNow;
        return ASYNC_RESULT_FAILURE;
    };
    const auto finish = [this, course, done = std::move(done)](RZHttpAgent& same,
                                                               ASYNC_RESULT result) {
        if (course->isRefused) {
            // The user's quests are fetched anew before the caller hears of the refusal. Whether
            // that works or not, he is told of a failure, as the quest hasn't started.
            QuestRequests::syncUserQuest(same, [done](RZHttpAgent& last, ASYNC_RESULT) {
                done(last, ASYNC_RESULT_FAILURE);
            });
            return;
        }
        if (result == ASYNC_RESULT_SUCCESS) {
            rememberDeck();
        }
        done(same, course->hasFailed ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS);
    };
    callServer(
        agent,
        {.path = "/quests/start.json", .body = makeStartRequestBody(coopRoom), .judge = judge},
        std::move(read), finish);
}

// The deck manager counts from 0 and within one type, so it gets the position without the offset
// of deckPosition(): position 3 is saved as 2. A lent deck isn't the player's own and leaves his
// active deck as it was.
void QuestSceneParameter::rememberDeck() const {
    if (!m_isDeckLent && m_choice.deckPosition > 0) {
        DeckManager::getInstance(static_cast<DECK_TYPE>(m_choice.deckType))
            .saveActiveDeckNo(m_choice.deckPosition - 1);
    }
}

void QuestSceneParameter::executeQuest(RZHttpAgent& agent, uint64_t userQuestId, AsyncCallback done,
                                       uint64_t coopRoom) const {
    // Area, quest and helper are copied, so the reply is stored under the quest it was asked for,
    // even if the choice has been set anew meanwhile.
    const auto read = [areaId = getAreaId(), questId = getQuestId(),
                       helper = m_choice.helper](const JsonTree& reply) {
        const ServerObject json(reply);
        UserDataManager::getInstance().saveUserJSON(json.member("current_user"));
        // The server may leave out this part and the next; what is stored then stays untouched.
        if (json.has("time_limit_event")) {
            UserTimeLimitEventModel::saveFromJSON(json.member("time_limit_event"));
        }
        if (json.has("user_quest_library")) {
            UserQuestModel::save({areaId, questId}, json.member("user_quest_library"));
        }
        if (helper.userId >= 0) {
            FriendHistoryModel::save(helper.userId, helper.isMainDeck);
        }
        RZAdTrackingCountManager::addCountAndCheckAchievement(AD_TRACKING_PLAY_QUEST, 1);
    };
    std::vector<JsonMember> members{{"user_quest_id", userQuestId}};
    if (coopRoom > 0) {
        members.emplace_back("user_coop_room_id", coopRoom);
    }
    callServer(agent, {.path = "/quests/execute.json", .body = jsonObject(members)}, read,
               std::move(done));
}

}  // namespace Quest
