/*
 * Builds and sends the two requests that open a battle. startQuest() passes the reply to the
 * caller's reader, while executeQuest() saves the reply itself. Both put together a JSON body and
 * let the kind of quest, found by areaId, add steps of its own. In both, the judge notes a refusal
 * in a shared value that the last callback reads: the first request passes on the reason, the
 * second only whether there was a refusal.
 */
#include "scenes/quest/StartRequests.h"

#include "battle/data/QuestData.h"
#include "data/deck/DeckManager.h"
#include "data/user/RZAdTrackingCountManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/user/FriendHistoryModel.h"
#include "db/models/user/UserQuestModel.h"
#include "db/models/user/UserTimeLimitEventModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"
#include "scenes/quest/QuestKind.h"

using rizud::alt_json::JsonMember;
using rizud::alt_json::jsonObject;

namespace Quest {
namespace {

// The body gets at most option_skill_1 to option_skill_5; further team skills aren't sent.
constexpr size_t kMostTeamSkills = 5;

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
    for (size_t i = 0; i < std::min(kMostTeamSkills, helper.teamSkills.size()); ++i) {
        const TeamSkill& skill = helper.teamSkills[i];
        // An empty slot is left out but keeps its number: ids 7, 0, 9 become option_skill_1_id and
        // option_skill_3_id.
        if (skill.id != 0) {
            const std::string name = "option_skill_" + std::to_string(i + 1);
            add(name + "_id", skill.id);
            add(name + "_plus", skill.plus);
        }
    }
    for (size_t i = 0; i < helper.potentialLevels.size(); ++i) {
        // Numbered by place as well: levels 0 and 3 give only potential_skill_2_level.
        if (helper.potentialLevels[i] > 0) {
            add("potential_skill_" + std::to_string(i + 1) + "_level", helper.potentialLevels[i]);
        }
    }
    // Index 0 is a real choice, so only a negative value leaves the field out.
    if (helper.defaultMultipleChild >= 0) {
        add("default_multiple_child_character_index", helper.defaultMultipleChild);
    }
    add("level_limit_break_composition_count", helper.levelLimitBreakCompositionCount);
    return jsonObject(members);
}

void addRoom(const QuestChoice& choice, std::vector<JsonMember>& body) {
    // Both requests use this, so the room is named in the same way at the start and at the
    // execution.
    if (choice.isMultiBattle() && choice.multiBattleData.userCoopRoomId > 0) {
        body.emplace_back("user_coop_room_id", choice.multiBattleData.userCoopRoomId);
    }
}

int deckPosition(const QuestChoice& choice) {
    // The position counts within its deck type, and the offset moves it to the number that is
    // sent: position 2 with an offset of 10 would become 12.
    return choice.deckPosition + getDeckOffset(static_cast<DECK_TYPE>(choice.deckType));
}

std::string startBody(const QuestChoice& choice) {
    std::vector<JsonMember> members{{"id", choice.questId}};
    // With a lent deck neither a position nor a helper is sent.
    if (!choice.isDeckLent && deckPosition(choice) > 0) {
        members.emplace_back("deck_position", deckPosition(choice));
    }
    // User id 0 still counts as a helper; a negative id means that there is none.
    if (!choice.isDeckLent && choice.helper.userId >= 0) {
        members.push_back(JsonMember::json("friend_user", describe(choice.helper)));
    }
    members.emplace_back("increased_result_coefficient", choice.increasedResultCoefficient);
    if (const auto add = kindOf(choice.areaId).addToStart) {
        add(choice, members);
    }
    addRoom(choice, members);
    if (choice.retry) {
        members.emplace_back("retry", true);
    }
    return jsonObject(members);
}

// The player's next choice of a crew begins with this one.
void rememberDeck(const QuestChoice& choice) {
    // The position counts from 1 and the saved number from 0, so position 3 is saved as 2. The
    // offset of the deck type plays no part, as each type has its own manager.
    if (!choice.isDeckLent && choice.deckPosition > 0) {
        DeckManager::getInstance(static_cast<DECK_TYPE>(choice.deckType))
            .saveActiveDeckNo(choice.deckPosition - 1);
    }
}

}  // namespace

void startQuest(RZHttpAgent& agent, const QuestChoice& choice,
                std::function<void(const JsonTree&)> read, StartCallback done) {
    const QuestKind& kind = kindOf(choice.areaId);
    // Shared, because the judge and the last callback are separate functions that both run after
    // this one may have returned. It stays empty unless an error is judged.
    const auto refusal = std::make_shared<std::optional<BattleEnd>>();
    // The judge keeps the kind by reference, so kindOf() must return an object that outlives the
    // call.
    ServerCall call{.path = "/quests/start.json",
                    .body = startBody(choice),
                    .judge = [&kind, refusal](const RZHttpError& error) {
                        *refusal = kind.judgeStart(error);
                        return ASYNC_RESULT_FAILURE;
                    }};
    if (kind.quietStatus != 0) {
        call.statusHandling[kind.quietStatus] = HTTPERROR_HANDLING_CALLBACK;
    }
    // The choice is copied into the callback, because the reply may have been read into the
    // caller's object by then. rememberDeck() thus gets the deck that was really sent.
    callServer(
        agent, call, std::move(read),
        [&kind, choice, refusal, done = std::move(done)](RZHttpAgent& same, ASYNC_RESULT result) {
            // The kind refreshes its data before the caller hears of the refusal. The result of
            // the refresh is ignored, so the caller is told Outdated either way.
            if (*refusal == BattleEnd::Outdated && kind.refresh) {
                kind.refresh(same, [done](RZHttpAgent& last, ASYNC_RESULT) {
                    done(last, BattleEnd::Outdated);
                });
                return;
            }
            if (result == ASYNC_RESULT_SUCCESS) {
                rememberDeck(choice);
            }
            done(same, *refusal);
        });
}

void executeQuest(RZHttpAgent& agent, const QuestData& quest, AsyncCallback done) {
    // The reader copies the few values it needs, so it doesn't depend on the quest when the reply
    // comes.
    const auto read = [areaId = quest.areaId, questId = quest.questId,
                       helper = quest.helper](const JsonTree& reply) {
        const ServerObject json(reply);
        UserDataManager::getInstance().saveUserJSON(json.member("current_user"));
        if (json.has("time_limit_event")) {
            UserTimeLimitEventModel::saveFromJSON(json.member("time_limit_event"));
        }
        // A reply without this object leaves the saved row of the quest as it is.
        if (const yajl_val quest = json.member("user_quest_library"); YAJL_IS_OBJECT(quest)) {
            UserQuestModel::save({areaId, questId}, quest);
        }
        if (helper.userId >= 0) {
            FriendHistoryModel::save(helper.userId, helper.isMainDeck);
        }
        RZAdTrackingCountManager::addCountAndCheckAchievement(AD_TRACKING_PLAY_QUEST, 1);
    };
    std::vector<JsonMember> members{{"user_quest_id", quest.userQuestId}};
    addRoom(quest, members);
    // Called before the request, while the user's rows are still those from before the battle; the
    // voyage notes its cleared level here.
    if (const auto begins = kindOf(quest.areaId).begins) {
        begins(quest);
    }
    // Once the server hasn't refused it, the quest has begun there and cost its stamina.
    const auto isRefused = std::make_shared<bool>(false);
    callServer(agent,
               {.path = "/quests/execute.json",
                .body = jsonObject(members),
                .judge =
                    [isRefused](const RZHttpError&) {
                        *isRefused = true;
                        return ASYNC_RESULT_FAILURE;
                    }},
               read,
               [isRefused, choice = QuestChoice(quest), done = std::move(done)](RZHttpAgent& same,
                                                                                ASYNC_RESULT) {
                   // The call's own result isn't looked at, only whether the judge noted a
                   // refusal. A reply that can't be read therefore still runs the kind's step and
                   // counts as success.
                   const auto begun = kindOf(choice.areaId).begun;
                   if (begun && !*isRefused) {
                       begun(choice);
                   }
                   done(same, *isRefused ? ASYNC_RESULT_FAILURE : ASYNC_RESULT_SUCCESS);
               });
}

}  // namespace Quest
