/*
 * Keeps one packed result with its quest in the recovery record for quest results, and can move it
 * to a second stored string and back. Empty data means that there is none, in either place.
 */
#include "scenes/questresult/QuestResultBackup.h"

#include "battle/data/Packing.h"
#include "db/models/StoredValue.h"
#include "db/models/user/RecoverModel.h"
#include "framework/core/KorvelCommon.h"

namespace {

constexpr StoredValue<std::string> kLaidAside("quest_result_laid_aside");

void store(const std::string& data, const std::string& version) {
    RecoverModel record{RecoverModel::QUEST_RESULT};
    record.data = data;
    record.version = version;
    record.save(true);
}

}  // namespace

void KeptQuestResult::save() const {
    store(pack(*this), KorvelCommon::m_application_version);
}

void KeptQuestResult::forget() {
    store("", "");
}

bool KeptQuestResult::exists() {
    return !RecoverModel::load(RecoverModel::QUEST_RESULT).data.empty() &&
           RecoverModel::eqVersion(RecoverModel::QUEST_RESULT, KorvelCommon::m_application_version);
}

std::optional<KeptQuestResult> KeptQuestResult::load() {
    // The version isn't compared here; exists() does that.
    const std::string data = RecoverModel::load(RecoverModel::QUEST_RESULT).data;
    auto kept = data.empty() ? std::nullopt : unpack<KeptQuestResult>(data);
    if (!kept && !data.empty()) {
        forget();
    }
    return kept;
}

void KeptQuestResult::layAside() {
    // The copy comes first, since forget() empties the record that it is read from.
    kLaidAside.set(RecoverModel::load(RecoverModel::QUEST_RESULT).data);
    forget();
}

bool KeptQuestResult::isAside() {
    return !kLaidAside().empty();
}

void KeptQuestResult::takeUp() {
    // Stamps the running version, so exists() accepts the result even if it was laid aside under
    // another one.
    store(kLaidAside(), KorvelCommon::m_application_version);
    kLaidAside.set("");
}
