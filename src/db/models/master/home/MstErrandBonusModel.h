/*
 * Lists the errand bonuses that have a picture to show; a lone dash as the image counts as none.
 */
#pragma once

#include "db/master/MstErrandBonus.h"
#include "db/models/Rows.h"

// What errands give.
class MstErrandBonusModel : public masterdb7::MstErrandBonus {
public:
    using MstErrandBonus::MstErrandBonus;

    static std::vector<MstErrandBonusModel> getAllImageErrandBonuses() {
        return findRows<MstErrandBonusModel>(DisplayImage != "" && DisplayImage != "-").all();
    }
};
