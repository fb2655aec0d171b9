/*
 * Records a category as unlocked by storing a text under a key of its own.
 */
#include "db/models/user/TutorialContentLockUtility.h"

#include "db/models/StoredValue.h"
#include "framework/core/TextFormat.h"

static std::string keyOf(TutorialContentLockUtility::Category category) {
    // The colon belongs to the key: category 3 gives tutorial_content_unlock_category_key_3: with
    // it.
    return formatText("tutorial_content_unlock_category_key_%d:", int{category});
}

bool TutorialContentLockUtility::isUnlockContentCategory(Category category) {
    std::map<std::string, std::string> record{{keyOf(category), {}}};
    // Any text counts as unlocked; a failed read counts as locked.
    return readStore(Store::Main, record) && !record.begin()->second.empty();
}

void TutorialContentLockUtility::setUnlockContentCategory(Category category) {
    writeStore(Store::Main, {{keyOf(category), "unlocked"}}, Write::Later);
}

void TutorialContentLockUtility::removeUnlockedRecordContentCategory(Category category) {
    removeFromStore(Store::Main, {keyOf(category)});
}
