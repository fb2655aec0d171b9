/*
 * Turns the lock rules of the game into speech balloons. A quest map is first sorted into an
 * unlock category, whose level is compared with the player's rank. If the rank falls short, the
 * question goes on to the tutorial lock and then to the content's conditions, which choose between
 * a locked speech and a hint on how to open the part. The balloons are built by createSpeech(), so
 * they share one touch priority and text offset.
 */
#include "ui/popup/UtilityForLock.h"

#include <algorithm>

#include "data/quest/ContentConditions.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/event/MstEventModel.h"
#include "db/models/master/event/MstEventQuestRelationModel.h"
#include "db/models/master/home/MstUnlockSpeechModel.h"
#include "db/models/master/shop/MstJewelEventModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "text/common.h"
#include "text/mypage.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/popup/TutorialLockUnlockMessageBalloon.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"

using Balloon = TutorialLockUnlockMessageBalloon;
using Category = MstUnlockLevelModel::UNLOCK_CATEGORY;

namespace {

int userRank() {
    return UserDataManager::getInstance().createUserData().getRank();
}

bool isOfArena(Category category) {
    return category == MstUnlockLevelModel::UNLOCK_CATEGORY_ZUROVEZ_ERARO ||
           category == MstUnlockLevelModel::UNLOCK_CATEGORY_ZUROVEZ_ERARO_GP ||
           category == MstUnlockLevelModel::UNLOCK_CATEGORY_ASSAULT_RUMBLE;
}

// A sufficient rank ends the check before the tutorial lock is looked at. A rank that falls short
// doesn't yet mean a balloon, as the second check still gives null for an unlocked category.
Balloon* checkRank(Category category) {
    return MstUnlockLevelModel::isUnlockLevelOver(category, userRank())
               ? nullptr
               : UtilityForLock::checkUnlockAndCreateAttention(category);
}

bool isOpenedWithJewels(int eventId) {
    return std::ranges::any_of(
        MstJewelEventModel::getCurrentJewelEvent(Clock::wallSeconds()),
        [eventId](const MstJewelEventModel& event) { return event.eventId == eventId; });
}

}  // namespace

Balloon* UtilityForLock::createSpeech(const std::vector<std::string>& lines,
                                      std::function<void()> finished) {
    constexpr int kPriority = TouchPriority::ABOVE_ALL;
    constexpr engine::Point kTextOffset{-15, 0};
    return Balloon::create(lines, std::move(finished), kPriority, kTextOffset);
}

Balloon* UtilityForLock::createLockSpeech(Category category) {
    const auto speech =
        MstUnlockSpeechModel::getUnlockSpeech(category, MstUnlockSpeechModel::MESSAGE_TYPE_LOCKED);
    return createSpeech(
        speech.empty() ? std::vector<std::string>{rzresource::mypage::NOT_YET_UNLOCKED} : speech);
}

Balloon* UtilityForLock::checkUnlockAndCreateAttention(Category category) {
    using namespace rzresource::common;
    if (TutorialContentLockUtility::isUnlockContentCategory(category)) {
        return nullptr;
    }
    // Unmet conditions come before the hint, so the player isn't sent to open something that he
    // can't open yet.
    if (!ContentConditions::isMet(category)) {
        return createLockSpeech(category);
    }
    // The player could have opened it already, by a button of the footer.
    const std::string howToOpen =
        isOfArena(category) ? OPEN_ZUROVEZ_ERARO_LAYER_TO_UNLOCK : OPEN_ADVENTURE_LAYER_TO_UNLOCK;
    return createSpeech({howToOpen});
}

Balloon* UtilityForLock::checkUnlockedQuestAndCreateAttention(int64_t areaId, int questId,
                                                              bool isCategoryChosen) {
    // The area alone decides here; the quest and the chosen category play no part.
    if (MstAreaModel::isVoyageArea(areaId)) {
        return checkRank(MstUnlockLevelModel::UNLOCK_CATEGORY_VOYAGE);
    }
    // A special area with quest 0 and no chosen category gives false, so the map opens freely. A
    // chosen category gives true in any area, even with quest 0.
    const bool isOfEvent = (MstAreaModel::isSpecialArea(areaId) || isCategoryChosen) &&
                           (questId > 0 || isCategoryChosen);
    if (!isOfEvent) {
        return nullptr;
    }
    const int eventId = MstEventQuestRelationModel::getEventIdByQuestId(questId);
    // Without a quest the map was opened at a category, and that counts as the challenge quests.
    // The event id isn't used in that case.
    const std::string category =
        questId > 0 ? MstEventModel::getEventCategory(eventId) : MstEventModel::CATEGORY_CHALLANGE;
    if (category == MstEventModel::CATEGORY_CHALLANGE) {
        return checkRank(MstUnlockLevelModel::UNLOCK_CATEGORY_CHALLENGE_QUEST);
    }
    // The jewel events are searched last, just for categories that the cheaper tests leave open.
    // Other events need no rank.
    if (category.empty() || category == MstEventModel::CATEGORY_EVENT ||
        isOpenedWithJewels(eventId)) {
        return checkRank(MstUnlockLevelModel::UNLOCK_CATEGORY_EVENT_QUEST);
    }
    return nullptr;
}

engine::Node* UtilityForLock::createLevelLabel(Category category) {
    engine::Node* label = engine::Node::create();
    label->addChild(UtilityForLayout::safeCreateForCCSprite("lock_unlock_text_locklevel_1_2.png"));
    RZLabelAtlas* level =
        RZLabelAtlas::create(std::to_string(MstUnlockLevelModel::getUnlockLevel(category)),
                             RZLabelAtlas::FONT_TYPE_TUTORIAL_LOCKLEVEL);
    label->addChild(level);
    label->addChild(UtilityForLayout::safeCreateForCCSprite("lock_unlock_text_locklevel_2_2.png"));
    UtilityForLayout::alignChildren(label, {1, 0}, {0.5f, 0.5f}, 0);
    // The anchor in the middle lets the caller place the label by its centre, whatever the number
    // of digits.
    label->setAnchorPoint({0.5f, 0.5f});
    return label;
}
