#pragma once

#include <functional>
#include <vector>

#include "battle/data/QuestChoice.h"
#include "battle/run/BattleEnd.h"
#include "data/character/EventCharacterBoosts.h"
#include "framework/json/JsonText.h"
#include "net/http/ServerCall.h"
#include "text/helper_result.h"
#include "ui/frame/HeaderType.h"

struct FinishedQuest;
class CharacterDataDetail;
class Deck;
class RewardPopupHelper;
class RZSceneBase;
namespace QuestResult {
struct FinishReply;
}

namespace Quest {

// For the screen that comes after a quest.
struct QuestEnd {
    QuestChoice quest;
    BattleEnd way = BattleEnd::Won;
    // The quest of an enemy who lies in wait after this one; -1 for none.
    int extraQuestId = -1;
    // The damage to a raid's boss in a lost battle, and whether the server has heard of it.
    int64_t damage = 0;
    bool isHeard = true;

    bool hasBegun() const { return way != BattleEnd::NotBegun && way != BattleEnd::Outdated; }
};

// What the server has to hear of a battle that wasn't won.
struct LostBattle {
    QuestChoice quest;
    uint64_t userQuestId = 0;
    BattleEnd way = BattleEnd::Fallen;
    // To a raid's boss.
    int64_t damage = 0;
    // In a battle for two: who was playing.
    int turn = 0;
};

// What most kinds do.
BattleEnd judgeStartOnMap(const RZHttpError& error);
void refreshQuests(RZHttpAgent& agent, AsyncCallback done);
RZSceneBase* createMapAfter(const QuestEnd& end);

// How quests of one kind differ from those of the map. What a row of the table leaves out is as
// there.
struct QuestKind {
    bool (*isArea)(int64_t areaId) = nullptr;

    // ---- on the way to the battle ----
    HEADER_TYPE header = HEADER_NORMAL;
    bool hasFooter = true;
    // The crews have an editor of their own, to which the choice of a helper goes back.
    bool savesCrewsFirst = false;
    // Whoever has no room for more characters is asked to make some.
    bool needsRoom = true;
    // The event that marks helpers as stronger.
    EventCharacterBoosts::Event boosts = EventCharacterBoosts::Event::Score;
    // Whether ordinary stamina is what it takes.
    bool costsStamina = true;
    // Something that can't be reached with this crew, which the player is told beside the button.
    bool (*isOutOfReach)(const QuestChoice& choice, const ::Deck& crew,
                         const CharacterDataDetail* helper) = nullptr;

    // ---- the start ----
    void (*addToStart)(const QuestChoice& choice,
                       std::vector<rizud::alt_json::JsonMember>& body) = nullptr;
    // Outdated or NotBegun. The agent tells the player of a refusal, but for "quietStatus".
    BattleEnd (*judgeStart)(const RZHttpError& error) = judgeStartOnMap;
    int quietStatus = 0;
    // What is fetched anew after Outdated; null for nothing.
    void (*refresh)(RZHttpAgent& agent, AsyncCallback done) = refreshQuests;
    // The server is about to hear that the quest begins. What fails here costs nothing yet.
    void (*begins)(const QuestChoice& choice) = nullptr;
    // The server has begun the quest.
    void (*begun)(const QuestChoice& choice) = nullptr;

    // ---- the battle is over, or the game was ----
    // Tells the server of a battle that wasn't won. Success means that it has heard it, or doesn't
    // want to; else the battle is offered again at the next start.
    void (*tellLoss)(const LostBattle& battle, RZHttpAgent& agent, AsyncCallback done) = nullptr;
    // Brings back what is kept apart, before a kept battle or result goes on.
    void (*restore)() = nullptr;

    // ---- the result ----
    // The object for this kind in the server's reply to a won quest.
    const char* resultMember = nullptr;
    bool needsResult = false;
    // Gifts are the player's only when the reply is fresh; a kept one is read again. Money and
    // jewels among them are named in eventGifts of the reply, so that nobody counts them twice.
    void (*takeResult)(yajl_val result, const FinishedQuest& quest,
                       ::QuestResult::FinishReply& reply, bool isFresh) = nullptr;
    // Shown before what errands bring.
    void (*addRewards)(RewardPopupHelper& popups,
                       const ::QuestResult::FinishReply& reply) = nullptr;

    // ---- the way on ----
    bool hasHelperScreen = true;
    bool isRetryable = true;
    const rzresource::StringResource& retryText = rzresource::helper_result::CONFIRM_CONFGURATION;
    // The screen for "once more", where that doesn't begin the battle at once.
    RZSceneBase* (*createRetry)(const QuestEnd& end) = nullptr;
    // The screen after the quest; never null.
    RZSceneBase* (*createNext)(const QuestEnd& end) = createMapAfter;
};

const QuestKind& kindOf(int64_t areaId);

// Tells the server of a battle that wasn't won where that matters: to the partner of a battle for
// two, or to the kind. The answer is that of tellLoss.
void reportLoss(const LostBattle& battle, RZHttpAgent& agent, AsyncCallback done);

}  // namespace Quest
