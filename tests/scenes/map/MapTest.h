/*
 * Gives the map tests their rows of master data and the way onto the map. Tests add their rows
 * first and then call openMap, which shows the scene and waits for it through comesToMap; the
 * latter also serves for later returns to the map. The quests made here belong to area 5000, and
 * the relation to an event has to name the same area and quest id.
 */
#pragma once

#include <stdexcept>

#include "db/master/MstEventQuestRelation.h"
#include "db/master/MstEventSchedule.h"
#include "db/master/MstQuest.h"
#include "db/models/master/home/MstUnlockLevelModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "framework/core/TextFormat.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/map/SelectionStrip.h"
#include "tests/kit/TestPhone.h"
#include "tests/ui/frame/FrameTest.h"

// Somebody who looks for a quest on the maps of the islands.
class MapTest : public FrameTest {
protected:
    // Those of the special island.
    static void unlockTabs() {
        using Unlock = MstUnlockLevelModel;
        for (const auto category :
             {Unlock::UNLOCK_CATEGORY_EVENT_QUEST, Unlock::UNLOCK_CATEGORY_CHALLENGE_QUEST}) {
            TutorialContentLockUtility::setUnlockContentCategory(category);
        }
    }
    // There at all times.
    static void addSpecialQuest(int id, const std::string& name) {
        // The id doubles as the sort number. The name goes into the SQL between single quotes, so
        // it must hold none itself.
        addRows<masterdb3::MstQuest>(
            "areaId, questId, sortNo, episodeType, questName, battle, stamina, iconColorId, "
            "enable, colosseumGroupBossId, jewelGroupId, clientVersionLimit",
            formatText("(5000, %d, %d, 2, '%s', 1, 5, 1, 1, -1, -1, '')", id, id, name));
    }
    static void addEventQuest(int id, const std::string& name, int event) {
        addSpecialQuest(id, name);
        addRows<masterdb3::MstEventQuestRelation>("eventId, areaId, questId, enable",
                                                  formatText("(%d, 5000, %d, 1)", event, id));
    }
    static void holdEvent(int event) {
        // From 2020 to the end of 2099, so the event runs whenever the test does.
        addRows<masterdb4::MstEventSchedule>(
            "serverId, eventId, startDate, finishDate, startTime, finishTime, dayOfWeek, "
            "eventGroup, enable, conditionJson",
            formatText("(%d, %d, 20200101, 20991231, -1, -1, -1, -1, 1, '')", event, event));
    }

    AreaMapScene* openMap(const MapGoal& goal) {
        auto* const map = show(new AreaMapScene(goal));
        if (!comesToMap()) {
            // Thrown, not asserted: a fatal ASSERT can't stand in a function that returns a value.
            throw std::runtime_error("the map has no menu");
        }
        return map;
    }
    // It has its menu, and stands.
    bool comesToMap() {
        const auto isThere = [] {
            const auto* const map = RZScene<AreaMapScene>::current();
            return map && map->getMenu();
        };
        const bool isOpen = phone.runUntil(isThere, 30);
        phone.run(1);
        return isOpen;
    }
};
