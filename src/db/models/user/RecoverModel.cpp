/*
 * Keeps one record per kind, a data text and a version text, each under its own key. save() writes
 * the pair to the alternate store in one call, load() accepts it only as a pair, and eqVersion()
 * compares the version without fetching the data.
 */
#include "db/models/user/RecoverModel.h"

#include "db/models/StoredValue.h"

// By kind; the first was never used.
static constexpr struct {
    // The kind is the index into this table, so rows must keep their places. The names are the
    // stored keys themselves: changing even a letter would leave existing records unfound.
    const char* data;
    const char* version;
} kKeys[] = {
    {"NONE_RECORD_DATA", "NONE_RECORD_VERSION"},
    {"QUEST_RESULT_RECORD_DATA", "QUEST_RESULT_RECORD_VERSION"},
    {"DOCKYARD_REINFORCE_RECORD_DATA", "DOCKYARD_REINFORCE_RECORD_VERSION"},
    {"SNS_CAMPAIGN_RECORD_DATA", "SNS_CAMPAIN_RECORD_VERSION"},
    {"CHARACTER_REINFORCE_RECORD_DATA", "CHARACTER_REINFORCE_RECORD_VERSION"},
    {"MAP_GAME_RECORD_DATA", "MAP_GAME_RECORD_VERSION"},
    {"RECORD_MAX_DATA", "RECORD_MAX_VERSION"},
    {"REWINDABLE_GASHA_TICKET_DATA", "REWINDABLE_GASHA_TICKET_VERSION"},
    {"VINCLA_BATTLE_RECORD_DATA", "VINCLA_BATTLE_RECORD_VERSION"},
    {"ZUROVEZ_ERARO_BATTLE_MAINTE_DATA", "ZUROVEZ_ERARO_BATTLE_MAINTE_VERSION"},
    {"ZUROVEZ_ERARO_BATTLE_RECORD_DATA", "ZUROVEZ_ERARO_BATTLE_RECORD_VERSION"},
    {"DUSKMIRE_MIGRATION_DATA", "DUSKMIRE_MIGRATION_VERSION"},
    {"ZUROVEZ_ERARO_GP_MATCH_RECORD_DATA", "ZUROVEZ_ERARO_GP_MATCH_RECORD_VERSION"},
    {"SHIP_MODIFY_RECORD_DATA", "SHIP_MODIFY_RECORD_VERSION"},
    {"AUTO_CHARACTER_REINFORCE_RECORD_DATA", "AUTO_CHARACTER_REINFORCE_RECORD_VERSION"},
    {"RECORD_TRUE_MAX_FINAL", "RECORD_MAX_VERSION_FINAL"},
};

RecoverModel RecoverModel::load(RECOVER_RECODE_IDX kind) {
    const auto& keys = kKeys[kind];
    std::map<std::string, std::string> values{{keys.data, {}}, {keys.version, {}}};
    readRecord(values);
    // Half a record is treated as none: if either text is empty, both come back empty.
    const bool isWhole = !values[keys.data].empty() && !values[keys.version].empty();
    return isWhole ? RecoverModel{kind, values[keys.data], values[keys.version]}
                   : RecoverModel{kind, "", ""};
}

bool RecoverModel::save(bool isSync) const {
    return writeStore(Store::Alternate, {{kKeys[kind].data, data}, {kKeys[kind].version, version}},
                      isSync ? Write::Now : Write::Later);
}

bool RecoverModel::eqVersion(RECOVER_RECODE_IDX kind, const std::string& version) {
    std::map<std::string, std::string> stored{{kKeys[kind].version, {}}};
    readRecord(stored);
    // Without the first test, an empty version would match a record that doesn't exist.
    return !version.empty() && stored.begin()->second == version;
}

// Clears both keys of each kind from the main store only; what save() wrote lies in the alternate
// one and stays.
void RecoverModel::removeFromOldKVS() {
    std::set<std::string> keys;
    for (const auto& [data, version] : kKeys) {
        keys.insert({data, version});
    }
    removeFromStore(Store::Main, keys);
}
