#pragma once

#include <string>

// Work that was interrupted, packed into a text by the feature that goes on with it. The version
// tells whether this version of the application can.
class RecoverModel {
public:
    enum RECOVER_RECODE_IDX {
        QUEST_RESULT = 1,
        DOCKYARD_REINFORCE,
        SNS_CAMPAIGN,
        CHARACTER_REINFORCE,
        MAP_GAME,
        DECK_LOGS,
        REWINDABLE_GASHA_TICKET,
        VINCLA_BATTLE,
        ZUROVEZ_ERARO_BATTLE_MAINTENANCE,
        ZUROVEZ_ERARO_BATTLE,
        DUSKMIRE_MIGRATION,
        ZUROVEZ_ERARO_GP_MATCH,
        SHIP_MODIFY,
        AUTO_CHARACTER_REINFORCE,
        ASSAULT_RUMBLE_MAINTENANCE,
    };

    // Empty texts when there is no record; a litesql::Except when nobody knows.
    static RecoverModel load(RECOVER_RECODE_IDX kind);
    // Empty texts clear the record. False when the store can't be written.
    bool save(bool isSync) const;
    static bool eqVersion(RECOVER_RECODE_IDX kind, const std::string& version);
    // Earlier versions kept records in the other store.
    static void removeFromOldKVS();

    RECOVER_RECODE_IDX kind;
    std::string data;
    std::string version;
};
