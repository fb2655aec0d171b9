/*
 * Decides whether the quest just won can be played again, what stamina that takes, and which scene
 * starts it. The functions share no state of their own and read the finished quest from
 * QuestResultParameter. createScene also calls settle() on it, so findObstacle and getStamina
 * belong before createScene.
 */
#include "scenes/questresult/QuestRetry.h"

#include "data/quest/QuestDataManager.h"
#include "data/user/BoxRules.h"
#include "data/user/Login.h"
#include "data/user/UserDataManager.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/quest/QuestKind.h"
#include "scenes/quest/QuestScene.h"
#include "scenes/questresult/QuestResultParameter.h"
#include "text/helper_result.h"

namespace {

QuestInfo questInfo() {
    const FinishedQuest& quest = QuestResultParameter::getInstance().quest();
    return QuestDataManager::getQuestInfo(quest.areaId, quest.questId);
}

}  // namespace

std::string QuestRetry::findObstacle(bool isResumed) {
    using namespace rzresource::helper_result;
    const QuestResultParameter& parameter = QuestResultParameter::getInstance();
    const QuestInfo info = questInfo();
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    // A count of -1 means no limit. Otherwise a play uses up as many clears as its stamina rate:
    // with 2 left and a rate of 3, 2 < 3 blocks the retry.
    const int clearsLeft = QuestDataManager::getRemainingClearCount(info);
    // The order is the priority, as the first obstacle that applies gives the text. Every
    // condition is evaluated beforehand, even when an earlier one holds.
    const struct {
        bool isInTheWay;
        const rzresource::StringResource& reason;
    } obstacles[] = {
        {!parameter.kind().isRetryable, NOT_RETRY},
        {isResumed, GAME_CLOSED_QUEST_RETRY},
        {parameter.result().isQuestInitialClear, QUEST_FIRST_TIME},
        {!BoxRules::quest.allows(user), BOX_FULL},
        {clearsLeft != -1 && clearsLeft < parameter.result().increasedStaminaRate, MAX_TRIES_QUEST},
        {!QuestDataManager::hasKeysFor(info), NO_ADVENTURE_KEY},
        {UtilityForDateTime::isDayChanged(Login::getCurrentLoginTime(), Login::getServerTime()),
         NOT_RETRY},
    };
    for (const auto& obstacle : obstacles) {
        if (obstacle.isInTheWay) {
            return obstacle.reason;
        }
    }
    return {};
}

int QuestRetry::getStamina() {
    return QuestDataManager::getStaminaOfNextPlay(
        questInfo(), QuestResultParameter::getInstance().result().increasedStaminaRate);
}

RZSceneBase* QuestRetry::createScene() {
    QuestResultParameter& result = QuestResultParameter::getInstance();
    Quest::QuestChoice next = result.quest().asChoice();
    next.increasedResultCoefficient = result.result().increasedStaminaRate;
    next.retry = true;
    // Taken before settle(), like the choice above, so that nothing is read from the parameter
    // afterwards.
    const auto createOwn = result.kind().createRetry;
    result.settle();
    return createOwn ? createOwn({.quest = next}) : new Quest::QuestScene(next);
}
