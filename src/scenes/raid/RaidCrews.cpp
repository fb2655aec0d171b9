/*
 * Opens the crew editor for the raid, before a fight or on its own. Both ways go through
 * createVisit, which gathers the crews' page, the bosses, and the functions that create the
 * screens before and after; a null raid means that there is no quest.
 */
#include "scenes/raid/RaidCrews.h"

#include <algorithm>

#include "db/models/master/world/MstAreaModel.h"
#include "scenes/deck/QuestCrews.h"
#include "scenes/deck/RaidBosses.h"
#include "scenes/map/SelectHelperScene.h"
#include "scenes/raid/RaidScene.h"

using Quest::RaidQuest;
using Row = MstVinclaBattleEventQuestModel;

namespace {

constexpr size_t kNormalPage = 7;

CrewVisit createVisit(int eventId, const RaidQuest* raid) {
    Quest::QuestChoice choice{.areaId = MstAreaModel::VINCLA_BATTLE_AREA_ID,
                              .deckType = DECK_TYPE_VINCLA};
    RaidVisit back{.from = RaidVisit::From::Crews, .eventId = eventId};
    size_t page = 0;
    const bool isBoss = raid && raid->questType != RaidQuest::Type::Normal;
    std::vector<CrewBoss> bosses = listRaidBosses(eventId, raid);
    if (raid) {
        choice.questId = Row::getQuestId(raid->eventQuestId);
        choice.raid = *raid;
        back.quest = *raid;
        // Who came from a call for help goes back to the calls.
        if (raid->questType == RaidQuest::Type::Rescue) {
            back.from = RaidVisit::From::Calls;
        }
        const auto own = std::ranges::find_if(
            bosses, [&](const CrewBoss& boss) { return boss.questId == choice.questId; });
        // A boss's page is its index in the list, so the third gets 2, and one that isn't found
        // gets 0. A normal quest has its fixed page.
        page = !isBoss               ? kNormalPage
               : own != bosses.end() ? static_cast<size_t>(own - bosses.begin())
                                     : 0;
    }
    CrewVisit visit = QuestCrews::visitOf(choice, page);
    // Moved only now, since the search above still needed the list.
    visit.bosses = std::move(bosses);
    // Copies back as it is here, so changes to it have to come earlier.
    visit.createBack = [back] { return new RaidScene(back); };
    if (raid) {
        visit.hasFooter = false;  // the button to the next screen takes its place
        visit.createNext = [choice](size_t) { return new SelectHelperScene(choice); };
    } else {
        visit.quest.reset();
    }
    return visit;
}

}  // namespace

RZSceneBase* RaidCrews::createBefore(const RaidQuest& raid) {
    return new CrewEditor(createVisit(raid.eventId, &raid));
}

RZSceneBase* RaidCrews::create(int eventId) {
    return new CrewEditor(createVisit(eventId, nullptr));
}
