/*
 * Keeps the interrupted battle as separate values under fixed keys, written together to the
 * alternate store by save() and gathered again by load(). The read count is advanced through the
 * loaded object, while the report can be replaced without loading anything.
 */
#include "db/models/user/QuestRecoverModel.h"

#include <algorithm>

#include "db/models/StoredValue.h"

static constexpr const char* kData = "quest_recover_data";
static constexpr const char* kAdditionalData = "quest_recover_additional_data";
static constexpr const char* kVersion = "quest_recover_version;";
static constexpr const char* kReadCount = "quest_read_count";
static constexpr const char* kAreaId = "quest_recover_area_id";
static constexpr const char* kReport = "quest_recover_report";

QuestRecoverModel QuestRecoverModel::load() {
    std::map<std::string, std::string> values{
        {kData, {}}, {kAdditionalData, {}}, {kVersion, {}}, {kReadCount, {}}};
    readRecord(values);
    // These four must all be filled, or the whole record counts as none; even an empty
    // additionalData hides it. Area and report are read apart and may be missing.
    if (std::ranges::any_of(values, [](const auto& value) { return value.second.empty(); })) {
        return {};
    }
    return {values[kData],
            values[kAdditionalData],
            values[kVersion],
            fromStored<int>(values[kReadCount]),
            StoredValue<int64_t>(kAreaId)(),
            StoredValue<std::string>(kReport)()};
}

bool QuestRecoverModel::save(bool isSync) const {
    return writeStore(Store::Alternate,
                      {{kData, data},
                       {kAdditionalData, additionalData},
                       {kVersion, version},
                       {kReadCount, toStored(0)},
                       {kAreaId, toStored(areaId)},
                       {kReport, report}},
                      isSync ? Write::Now : Write::Later);
}

void QuestRecoverModel::incrementReadCount() const {
    // Counts from the loaded number and leaves the member as it is: after loading 2, calling this
    // twice on the same object stores 3 both times.
    writeStore(Store::Alternate, {{kReadCount, toStored(readCount + 1)}}, Write::Now);
}

void QuestRecoverModel::keepReport(const std::string& report) {
    writeStore(Store::Alternate, {{kReport, report}}, Write::Now);
}

void QuestRecoverModel::removeFromOldKVS() {
    removeFromStore(Store::Main, {kData, kVersion, kReadCount});
}
