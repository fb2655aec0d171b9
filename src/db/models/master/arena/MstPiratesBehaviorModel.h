#pragma once

#include "db/master/MstPiratesBehavior.h"
#include "db/models/Rows.h"

// What characters do in the arena by themselves.
class MstPiratesBehaviorModel : public masterdb2::MstPiratesBehavior {
public:
    using MstPiratesBehavior::MstPiratesBehavior;

    static std::optional<MstPiratesBehaviorModel> getModel(int64_t id) {
        return findRows<MstPiratesBehaviorModel>(ServerId == id).first();
    }
    // As often and in the order in which they are asked for.
    static std::vector<MstPiratesBehaviorModel> getModels(const std::vector<int64_t>& ids) {
        return findRowsInOrder<MstPiratesBehaviorModel>(&MstPiratesBehavior::serverId, ids);
    }
};
