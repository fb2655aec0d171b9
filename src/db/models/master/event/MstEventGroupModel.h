#pragma once

#include "db/master/MstEventGroup.h"
#include "db/models/Rows.h"

// Events that share a name, texts and the colour of their icon.
class MstEventGroupModel : public masterdb9::MstEventGroup {
public:
    using MstEventGroup::MstEventGroup;

    static std::vector<MstEventGroupModel> getAllEventGroups() {
        return findRows<MstEventGroupModel>().all();
    }
    static std::optional<MstEventGroupModel> getEventGroupModel(int eventGroupId) {
        return findRows<MstEventGroupModel>(EventGroupId == eventGroupId).first();
    }
};
