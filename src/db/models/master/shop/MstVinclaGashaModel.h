#pragma once

#include "db/master/MstVinclaGasha.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// The gachas of raids, which are drawn out of boxes. Only those that are open now are found.
class MstVinclaGashaModel : public masterdb9::MstVinclaGasha {
public:
    using MstVinclaGasha::MstVinclaGasha;

    // Those of the newest raid first.
    static std::vector<MstVinclaGashaModel> getAvailableModels(int64_t now) {
        return open(now).orderByDescending(VinclaBattleEventId).all();
    }
    static std::vector<MstVinclaGashaModel> getModelFromEventId(int64_t eventId, int64_t now) {
        return open(now, VinclaBattleEventId == eventId).all();
    }
    static std::optional<MstVinclaGashaModel> getModelFromGashaId(int64_t gashaId, int64_t now) {
        return open(now, ServerId == gashaId).first();
    }

private:
    static Rows<MstVinclaGashaModel> open(int64_t now, const litesql::Expr& condition = {}) {
        return findRows<MstVinclaGashaModel>(isOpen<MstVinclaGasha>(now) && condition);
    }
};
