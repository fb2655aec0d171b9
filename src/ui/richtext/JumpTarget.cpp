/*
 * Decides whether the place a tag leads to is open to the player at this moment, asking the area,
 * quest, gacha or tutorial data according to the tag's kind. Nothing is remembered, so each call
 * answers afresh, and RZTextParser::addImageObject asks before it makes a picture.
 */
#include "ui/richtext/JumpTarget.h"

#include "data/quest/QuestDataManager.h"
#include "data/user/Login.h"
#include "db/models/master/shop/MstGashaModel.h"
#include "db/models/master/world/MstAreaModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "ui/richtext/RichTextReader.h"

namespace {

bool isRunning(int64_t gashaId) {
    const auto gasha = MstGashaModel::createGashaFromId(gashaId);
    return gasha && gasha->inCurrent(Login::getServerTime());
}

}  // namespace

bool isReachable(const RichTextTag& tag) {
    switch (tag.kind) {
    case RichTextTag::AREA_MAP:
    case RichTextTag::UNLOCK_AREA_MAP:
        return MstAreaModel::isSpecialArea(tag.areaId)
                   ? QuestDataManager::isInEvent(tag.questId)
                   : QuestDataManager::canMoveQuest(tag.areaId, tag.questId);
    // Without an id it leads to the list of all gachas.
    case RichTextTag::GASHA: return tag.gashaId == 0 || isRunning(tag.gashaId);
    case RichTextTag::VINCLA_DECK_EDIT:
        return TutorialContentLockUtility::isUnlockContentCategory(
            MstUnlockLevelModel::UNLOCK_CATEGORY_VINCLA_BATTLE);
    // Kinds without a condition here, such as URL or SALE, count as reachable.
    default: return true;
    }
}
