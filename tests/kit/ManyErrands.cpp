/*
 * Fills the errand tables with as many rows as a test wants, then builds the list from them. All
 * errands belong to group 900 and have one gift each, and each table gets its rows in a single
 * INSERT.
 */
#include "tests/kit/ManyErrands.h"

#include "data/errand/ErrandBook.h"
#include "db/models/master/home/MstErrandBonusModel.h"
#include "db/models/master/home/MstErrandModel.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "scenes/errand/ErrandLists.h"
#include "tests/kit/MasterDatabases.h"

void addManyErrands(int count, int firstId) {
    // Only the batch from id 1 makes the group, so more can follow: 100 errands, then 50 from id
    // 101, give ids 1 to 150 in one group.
    if (firstId == 1) {
        addRows<MstErrandGroupModel>("serverId, gloupType, startAt, endAt, bannerFileName",
                                     "(900, 'ErrandGroup::Rookie::Normal', 1, 253402214400, '')");
    }
    std::string errands;
    std::string gifts;
    // The count must be at least 1, as VALUES without a row is no SQL.
    for (int id = firstId; id < firstId + count; ++id) {
        const char* comma = id == firstId ? "" : ",";
        errands += formatText("%s(%d, -1, 900, '冒険に%d回出かけよう', '', 3, 2)", comma, id, id);
        gifts += formatText("%s(%d, 'jewel', 1)", comma, id);
    }
    addRows<MstErrandModel>(
        "serverId, serverParentErrandId, errandGroupId, title, description, total, targetType",
        errands);
    addRows<MstErrandBonusModel>("errandId, contentType, quantity", gifts);
}

void openManyErrands() {
    ErrandBook::getInstance().outdate();
    auto* list = lussetApp::ui::WNListView::createVertical({290, 300});
    ErrandLists::fill(*list, ErrandLists::Tab::Grade, {});
    // Else the next one needs new memory from the system, which takes five times as long.
    engine::drainAutoreleasePool();
}
