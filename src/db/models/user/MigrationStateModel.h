#pragma once

#include "db/device/MigrationState.h"
#include "framework/core/Log.h"
#include "litesql/DataSource.h"

// Whether an account is being taken over. It lies in the device's database, so it outlives the
// player's, which is made anew for it.
class MigrationStateModel : public devicedb::MigrationState {
public:
    using MigrationState::MigrationState;

    enum MIGRATION_STATE {
        MIGRATION_STATE_NORMAL = 0,
        MIGRATION_STATE_MIGRATING = 1,  // what belongs to the player before may still lie here
        MIGRATION_STATE_EMPTIED = 2,
    };

    static void setState(MIGRATION_STATE state) {
        auto model = litesql::select<MigrationStateModel>().firstOrNew();
        model.state = state;
        model.update();
    }

    // Of a table that can't be read: normal.
    static MIGRATION_STATE getState() try {
        const auto model = litesql::select<MigrationStateModel>().first();
        return model ? static_cast<MIGRATION_STATE>(model->state.value()) : MIGRATION_STATE_NORMAL;
    } catch (const litesql::Except& fault) {
        logMessage(LogLevel::Error, "MigrationState", "%s", fault.what());
        return MIGRATION_STATE_NORMAL;
    }
};
