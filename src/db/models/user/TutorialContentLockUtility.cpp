#include "db/models/user/TutorialContentLockUtility.h"

#include "db/models/StoredValue.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"

static std::string keyOf(TutorialContentLockUtility::Category category) {
    return formatText("tutorial_content_unlock_category_key_%d:", int{category});
}

bool TutorialContentLockUtility::isUnlockContentCategory(Category category) {
    std::map<std::string, std::string> record{{keyOf(category), {}}};
    return readStore(Store::Main, record) && !record.begin()->second.empty();
}

bool TutorialContentLockUtility::isUnlockContentCategoryOnDataCondition(Category category,
                                                                        int userRank) {
    if (category == MstUnlockLevelModel::UNLOCK_CATEGORY_COOP ||
        category == MstUnlockLevelModel::UNLOCK_CATEGORY_ASSAULT_RUMBLE) {
        notBuilt("what opens co-op quests and the alliance arena event");
        return false;
    }
    return MstUnlockLevelModel::isUnlockLevelOver(category, userRank);
}

void TutorialContentLockUtility::setUnlockContentCategory(Category category) {
    writeStore(Store::Main, {{keyOf(category), "unlocked"}}, Write::Later);
}

void TutorialContentLockUtility::removeUnlockedRecordContentCategory(Category category) {
    removeFromStore(Store::Main, {keyOf(category)});
}
