/*
 * Turns the gifts in a server reply into a list and decides whether the errands must still
 * introduce themselves. takeGifts() goes through takeGiftsAlone() first and then hands the same
 * reply to UserErrandDataManager. A kept reply still yields its list, but credits nothing and
 * leaves the player's figures alone.
 */
#include "data/errand/Gifts.h"

#include <cstdlib>

#include "data/errand/UserErrandDataManager.h"
#include "data/news/AppInformationDataManager.h"
#include "data/user/UserDataManager.h"
#include "db/models/master/home/MstErrandGroupModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "db/models/user/ShownFlags.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

namespace {

// From here on a player has seen errands often enough.
constexpr int kRankWithoutGuide = 20;

bool isForFriends(const QuestResult::Bonus& gift) {
    const auto errand = MstErrandModel::getErrand(gift.id);
    return errand && MstErrandGroupModel::getGroupType(errand->errandGroupId) ==
                         MstErrandGroupModel::TYPE_FRIEND;
}

// The first gifts bring the player to the errands, which then explain themselves.
void noteFirstGifts(const std::vector<QuestResult::Bonus>& gifts) {
    // A single gift for a friend errand is enough to put the introduction off.
    if (gifts.empty() || std::ranges::any_of(gifts, isForFriends) ||
        ShownFlags::isAlreadyShowedTobbleErrandTutorial()) {
        return;
    }
    // While the show flag is unset, a player of rank 20 or more is marked as having seen the
    // introduction, so isErrandLessonDue() stays false. Once the flag is set, rank no longer
    // matters.
    if (!ShownFlags::isShowTobbleErrandTutorial() &&
        UserDataManager::getInstance().createUserData().getRank() >= kRankWithoutGuide) {
        ShownFlags::updateAlreadyShowedTobbleErrandTutorialFlag(true);
    } else {
        AppInformationDataManager::getInstance().errandPopupPending = true;
    }
    ShownFlags::updateShowTobbleErrandTutorialFlag(true);
}

}  // namespace

std::vector<QuestResult::Bonus> takeGiftsAlone(const JsonTree& reply, bool isKept) {
    const ServerObject root(reply);
    std::vector<QuestResult::Bonus> gifts;
    // The keys are errand ids as text, and the gifts of all errands end up in one list.
    for (const auto& [id, entries] : objectMembers(root.member("errand_bonuses"))) {
        BonusParser::parseBonuses(reply, entries, std::atoll(id), {.isCredited = !isKept}, gifts);
    }
    if (!isKept) {
        UserDataManager::getInstance().saveUserJSON(root.member("current_user"));
    }
    noteFirstGifts(gifts);
    return gifts;
}

std::vector<QuestResult::Bonus> takeGifts(const JsonTree& reply, bool isKept) {
    std::vector<QuestResult::Bonus> gifts = takeGiftsAlone(reply, isKept);
    UserErrandDataManager::getInstance().takeReply(reply, isKept);
    return gifts;
}
