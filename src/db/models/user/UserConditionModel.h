#pragma once

#include <cstdint>
#include <vector>

#include "db/models/user/EventPopups.h"
#include "db/models/user/SeenTimes.h"
#include "db/models/user/ShownFlags.h"

// All that the device remembers about what the player has seen, done and chosen.
class UserConditionModel : public ShownFlags, public SeenTimes, public EventPopups {
public:
    // The bonus of the world map's mini-game.
    static constexpr StoredValue<bool> isGetDonGameJewl{"is_don_game_jewl_get_key"};
    static constexpr StoredUpdate<bool> updateGetDonGameJewl{isGetDonGameJewl};
    static constexpr StoredValue<int> getDonGameCount{"don_game_don_count_key"};
    static constexpr StoredValue<int> getDonGameJewlQuantity{"don_game_jewl_quantity_key"};
    static void updateDonGameData(int donCount, int jewelQuantity);

    // 1 is the kit's sound, anything else our own.
    static constexpr StoredValue<int> getCurrentSoundEngine{"active_sound_engine_key", 1,
                                                            Store::Main};
    static constexpr StoredUpdate<int> saveCurrentSoundEngine{getCurrentSoundEngine};

    // How many leader actions were explained when their tip was last due.
    static constexpr StoredValue<int> getReleasedLeaderActionDescripotionCount{
        "released_leader_action_description_count"};
    static constexpr StoredUpdate<int> updateReleasedLeaderActionDescripotionCount{
        getReleasedLeaderActionDescripotionCount};

    // The paged merge of characters runs once for each version of the application.
    static constexpr StoredValue<int> getMergeCharacterPageContext{
        "merge_skill_book_page_context_key", 1};
    static constexpr StoredUpdate<int> updateMergeCharacterPageContext{
        getMergeCharacterPageContext};
    static bool isMergeCharacterComplete();
    static void updateMergeCharacterStatus();

    // A grand-party match that was started and not settled; 0 when there is none.
    static constexpr StoredValue<int64_t> getZurovezEraroGpLostMatchId{
        "zurovez_eraro_gp_lost_match_id", 0, Store::Main};
    static constexpr StoredUpdate<int64_t> updateZurovezEraroGpLostMatchId{
        getZurovezEraroGpLostMatchId};
    static bool hasZurovezEraroGpLostMatchId() { return getZurovezEraroGpLostMatchId() > 0; }

    // The trail event whose map was last entered, and the levels last shown there.
    static constexpr StoredValue<int> getTrailMapInEventId{"trail_map_in_event_id", -1,
                                                           Store::Alternate, Write::Later};
    static constexpr StoredUpdate<int> setTrailMapInEventId{getTrailMapInEventId};
    static constexpr StoredValue<int> getTrailMapBeforeBossDefeatLevel{
        "trail_map_before_defeat_level_key", -1, Store::Main, Write::Later};
    static constexpr StoredUpdate<int> setTrailMapBeforeBossDefeatLevel{
        getTrailMapBeforeBossDefeatLevel};
    static constexpr StoredValues<int> getTrailMapBeforeDefeatLevel{
        "trail_map_before_defeat_level_key_with_id_", -1, Store::Main, Write::Later};
    static constexpr StoredUpdates<int> setTrailMapBeforeDefeatLevel{getTrailMapBeforeDefeatLevel};

    // The newest voyage area that was announced.
    static constexpr StoredValue<int> getShowedNewVoyageAreaId{"v15.0.0_showed_new_voyage_area_id"};
    static constexpr StoredUpdate<int> setShowedNewVoyageAreaId{getShowedNewVoyageAreaId};

    // Skills whose movie has played today.
    static std::vector<int> getDisableMovieSkillIds();
    static void updateDisableMovieSkillIds(const std::vector<int>& ids);
    static std::vector<int> getDisableMovieActionSkillMovieIds();
    static void updateDisableMovieActionSkillMovieIds(const std::vector<int>& ids);

    // Facilities that the player has not looked at yet.
    static constexpr StoredValues<bool> isFacilityIdNewMark{"facility_id_new_mark_key_", false,
                                                            Store::Alternate, Write::Later};
    static constexpr StoredUpdates<bool> setFacilityIdNewMark{isFacilityIdNewMark};
};
