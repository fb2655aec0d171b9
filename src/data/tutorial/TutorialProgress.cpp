/*
 * Keeps the tutorial's progress in the player's row, with a cached copy in front of it for
 * frequent questions. get() fills the copy when it is missing, set() writes row and copy, and
 * empty() drops the copy so that the row is read again. The figures for the screens are worked out
 * from get().
 */
#include "data/tutorial/TutorialProgress.h"

#include "data/tutorial/TutorialLog.h"
#include "db/models/AccountCache.h"
#include "db/models/Rows.h"
#include "db/models/user/TutorialModel.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/core/Log.h"
#include "framework/platform/FirebaseCrashlyticsHelper.h"
#include "litesql/Errors.h"

namespace {

// Screens ask in every frame.
struct Cache final : AccountCache {
    void empty() override { progress.reset(); }

    std::optional<int> progress;
};

Cache& cache() {
    static Cache cache;
    return cache;
}

}  // namespace

int TutorialProgress::get() {
    if (!cache().progress) {
        try {
            cache().progress = TutorialModel::getRow().progress;
        } catch (const litesql::Except& error) {
            // The next question may find the disk in order again.
            logMessage(LogLevel::Error, "TutorialProgress", "%s", error.what());
            // The cache stays empty, so the next call reads the row again; until then the player
            // counts as through.
            return kAllDone;
        }
    }
    return *cache().progress;
}

void TutorialProgress::set(int progress) {
    TutorialModel row = TutorialModel::getRow();
    // Once, however often he begins there.
    if (progress > row.progress && progress <= kFinished) {
        TutorialLog::report(progress);
    }
    row.progress = progress;
    row.update();
    // Must come before isInTutorial() below, which reads the cache through get().
    cache().progress = progress;
    FirebaseCrashlyticsHelper::setCustomKey("Tutorial Progress", std::to_string(progress).c_str());
    FirebaseCrashlyticsHelper::setCustomKey("Is Tutorial", isInTutorial() ? "true" : "false");
}

int TutorialProgress::getCurrentMagicStoneCount() {
    const int progress = get();
    // 97 gives 1, 98 gives 50, and 99 gives 0 again.
    return progress == 98 ? 50 : progress >= 87 && progress <= 97 ? 1 : 0;
}

int TutorialProgress::getCurrentHoldCharacterCount() {
    const int progress = get();
    // With five characters stored, 90 shows three, 91 shows four and 96 all five.
    const int hidden = progress <= 90 ? 2 : progress <= 95 ? 1 : 0;
    return findRows<UserCharacterModel>().count() - hidden;
}
