/*
 * Reads and writes the tutorial row, with a copy in memory standing in when a write fails.
 */
#include "db/models/user/TutorialModel.h"

#include <optional>

#include "db/models/AccountCache.h"
#include "db/models/PhoneNote.h"
#include "framework/core/KorvelCommon.h"
#include "litesql/DataSource.h"

// What a full disk didn't take counts all the same, or a lesson would begin again at its end.
struct Unwritten final : AccountCache {
    void empty() override { row.reset(); }
    std::optional<TutorialModel> row;
};

static Unwritten& unwritten() {
    static Unwritten kept;
    return kept;
}

TutorialModel TutorialModel::getRow() {
    // Asked first, because the row in the database is older than an unwritten one.
    if (unwritten().row) {
        return *unwritten().row;
    }
    if (auto row = litesql::select<TutorialModel>().first()) {
        return std::move(*row);
    }
    TutorialModel row;
    row.appVersion = KorvelCommon::m_application_version;
    row.isShipTutorialEnd = false;
    row.isShipRecommendEnd = false;
    row.update();
    return row;
}

void TutorialModel::update() {
    bool isWritten = false;
    keepNote([&] {
        Tutorial::update();
        // Reached only if the write did not throw.
        isWritten = true;
    });
    // A later write that succeeds drops the copy, and reads go to the database again.
    unwritten().row = isWritten ? std::nullopt : std::optional(*this);
}
