/*
 * Lists the groups of co-op quests that are open at a given moment, in ascending order of their
 * priority. Without an open group the list is empty.
 */
#pragma once

#include "db/master/MstCoopQuestGroup.h"
#include "db/models/Period.h"
#include "db/models/Rows.h"

// Co-op quests that are offered together for a time.
class MstCoopQuestGroupModel : public masterdb8::MstCoopQuestGroup {
public:
    using MstCoopQuestGroup::MstCoopQuestGroup;

    static std::vector<MstCoopQuestGroupModel> getAvailableModels(int64_t now) {
        return findRows<MstCoopQuestGroupModel>(isOpen<MstCoopQuestGroup>(now))
            .orderBy(Priority)
            .all();
    }
};
