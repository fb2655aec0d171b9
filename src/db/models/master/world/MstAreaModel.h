/*
 * Describes the areas of the world map and sorts ids into kinds by number alone, without a
 * database lookup. The constants serve both as fixed ids and as borders of ranges, so moving one
 * shifts the checks that use it. The checks for open areas take the moment as a parameter, while
 * getVoyageAreaIds reads the clock itself; its ids can be handed to calculateTotalVoyagePoint for
 * the total over all seas.
 */
#pragma once

#include <string>
#include <vector>

#include "db/master/MstArea.h"
#include "db/models/master/world/WorldMapMode.h"

// The places on the world map that hold quests. What kind of place it is follows from its id.
class MstAreaModel : public masterdb9::MstArea {
public:
    using MstArea::MstArea;

    // Story areas run from 0 to 999, tutorial areas from 1000 to 1999 and voyage areas from 2000
    // to 4999; each range ends just before the next constant.
    static constexpr int STORY_AREA_ID = 0;
    static constexpr int TUTORIAL_AREA_ID = 1000;
    static constexpr int VOYAGE_AREA_ID = 2000;
    static constexpr int SPECIAL_AREA_ID = 5000;
    static constexpr int COLOSSEUM_EXHIBITION_ID = 6000;
    static constexpr int COLOSSEUM_UNDERGROUND_ID = 6001;
    static constexpr int COLOSSEUM_CHAOS_ID = 6002;
    static constexpr int EXTRA_QUEST_ID = 7000;
    static constexpr int MAPGAME_QUEST_AREA_ID = 8000;
    static constexpr int VINCLA_BATTLE_AREA_ID = 9000;
    static constexpr int MYPAGE_AREA_ID = 10000;
    static constexpr int TRAIL_AREA_ID = 11000;
    static constexpr int MULTI_QUEST_EVENT_AREA_ID = 12000;

    // Events between these two are special trainings.
    static constexpr int SPECIAL_TRAINING_QUEST_MIN_EVENT_ID = 9500;
    static constexpr int SPECIAL_TRAINING_QUEST_MAX_EVENT_ID = 9600;

    // getAreaTypeString hands out the first three of these, which are compared with the area type
    // column and must match its text.
    static constexpr const char* AREA_TYPE_TUTORIAL = "Area::Tutorial";
    static constexpr const char* AREA_TYPE_STORY = "Area::Story";
    static constexpr const char* AREA_TYPE_VOYAGE = "Area::Voyage";
    static constexpr const char* AREA_TYPE_EVENT = "Area::Event";
    static constexpr const char* AREA_TYPE_MY_PAGE = "Area::MyPage";

    // -1 where the area shows none.
    struct DifficultInfo {
        int difficultMin;
        int difficultMax;
        int challengeDifficult;
    };
    // Voyage quests give a point for each cleared mission level.
    struct VoyagePoints {
        int current = 0;
        int max = 0;
    };

    static std::vector<MstAreaModel> getAllNormalArea();
    // What a world map shows at a moment. While it is open, that stays the moment of its opening.
    static std::vector<MstAreaModel> getAreaModels(int mapTypeId, WorldMap::WorldMapMode mode,
                                                   int64_t now);
    static std::vector<int> getAreaIds(const std::vector<int>& mapTypeIds,
                                       WorldMap::WorldMapMode mode, int64_t now);
    static bool isEnableArea(int64_t areaId, int64_t now);
    bool isEnableArea(int64_t now) const;
    // All that can be sailed to now, for what counts over all seas.
    static std::vector<int> getVoyageAreaIds();
    static const char* getAreaTypeString(WorldMap::WorldMapMode mode);

    DifficultInfo getDifficultInfo() const;
    std::vector<int64_t> getRecommendCharacterIds() const;

    static VoyagePoints calculateTotalVoyagePoint(const std::vector<int>& areaIds);
    // This method and the next each work out both numbers anew; a caller that needs both does
    // better with one call of calculateTotalVoyagePoint.
    static int calculateAreaMaxTotalVoyagePoint(int areaId) {
        return calculateTotalVoyagePoint({areaId}).max;
    }
    static int calculateAreaCurrentTotalVoyagePoint(int areaId) {
        return calculateTotalVoyagePoint({areaId}).current;
    }

    static std::string getColosseumChipFileName(int64_t areaId);
    static std::string getEventOpenChipFileName() { return "eventopen_event_info_box.png"; }

    // The upper end does not count, so 1000 is already a tutorial area, and a negative id belongs
    // to no kind at all.
    static bool isStoryArea(int64_t id) { return id >= STORY_AREA_ID && id < TUTORIAL_AREA_ID; }
    static bool isTutorialArea(int64_t id) { return id >= TUTORIAL_AREA_ID && id < VOYAGE_AREA_ID; }
    static bool isVoyageArea(int64_t id) { return id >= VOYAGE_AREA_ID && id < SPECIAL_AREA_ID; }
    static bool isSpecialArea(int64_t id) { return id == SPECIAL_AREA_ID; }
    // Both ends count here, so 6000, 6001 and 6002 pass.
    static bool isColosseumArea(int64_t id) {
        return id >= COLOSSEUM_EXHIBITION_ID && id <= COLOSSEUM_CHAOS_ID;
    }
    static bool isExtraQuest(int64_t id) { return id == EXTRA_QUEST_ID; }
    static bool isMapGameQuest(int64_t id) { return id == MAPGAME_QUEST_AREA_ID; }
    static bool isVinclaBattle(int64_t id) { return id == VINCLA_BATTLE_AREA_ID; }
    static bool isTrailArea(int64_t id) { return id == TRAIL_AREA_ID; }
    static bool isMultiQuestEventArea(int64_t id) { return id == MULTI_QUEST_EVENT_AREA_ID; }
    // Takes an event id, not an area id, and leaves out both ends: 9501 to 9599 pass, 9500 and
    // 9600 do not.
    static bool isSpecialTrainingQuest(int eventId) {
        return eventId > SPECIAL_TRAINING_QUEST_MIN_EVENT_ID &&
               eventId < SPECIAL_TRAINING_QUEST_MAX_EVENT_ID;
    }
};
