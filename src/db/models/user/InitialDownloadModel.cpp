/*
 * Reads and writes single columns of the one row that records the first download. The public
 * methods only pass a pointer to their column to load() or save().
 */
#include "db/models/user/InitialDownloadModel.h"

#include "db/models/PhoneNote.h"
#include "litesql/DataSource.h"

static int load(auto column) {
    const auto model = litesql::select<korveldb::InitialDownload>().first();
    // Without a row the answer is 0, which for the state means FIRST_DOWNLOAD_NOT_STARTED.
    return model ? ((*model).*column).value() : 0;
}

// Saving a tap or jewel count without a row therefore also records the download as started.
// updateFirstDownloadState() overwrites that initial state with its own value.
static void save(auto column, int value) {
    auto model = litesql::select<korveldb::InitialDownload>().first();
    if (!model) {
        // A player without a row has begun the first download.
        model.emplace();
        model->firstDownloadState = InitialDownloadModel::FIRST_DOWNLOAD_STARTED;
    }
    (*model).*column = value;
    keepNote([&model] { model->update(); });
}

int InitialDownloadModel::getFirstDownloadState() {
    return load(&InitialDownload::firstDownloadState);
}

int InitialDownloadModel::getTapCount() {
    return load(&InitialDownload::tapCount);
}

int InitialDownloadModel::getJewelCount() {
    return load(&InitialDownload::jewelCount);
}

void InitialDownloadModel::updateFirstDownloadState(State state) {
    save(&InitialDownload::firstDownloadState, state);
}

void InitialDownloadModel::updateTapCount(int count) {
    save(&InitialDownload::tapCount, count);
}

void InitialDownloadModel::updateJewelCount(int count) {
    save(&InitialDownload::jewelCount, count);
}
