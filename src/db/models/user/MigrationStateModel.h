#pragma once

#include "db/device/MigrationState.h"
#include "litesql/DataSource.h"

// Whether an account is being taken over. It lies in the device's database, so it outlives the
// player's, which is made anew for it.
class MigrationStateModel : public devicedb::MigrationState {
public:
    using MigrationState::MigrationState;

    enum MIGRATION_STATE { MIGRATION_STATE_NORMAL = 0, MIGRATION_STATE_MIGRATING = 1 };

    static void setState(MIGRATION_STATE state) {
        auto model = litesql::select<MigrationStateModel>().firstOrNew();
        model.state = state;
        model.update();
    }

    static bool getState() {
        const auto model = litesql::select<MigrationStateModel>().first();
        return model && model->state != MIGRATION_STATE_NORMAL;
    }
};
