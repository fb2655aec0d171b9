#pragma once

#include <map>
#include <optional>
#include <string>

#include "db/models/AccountCache.h"
#include "db/models/master/coop/MstCoopAdventureCampaignModel.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "net/http/ServerCall.h"

// The event of quests for two that runs now, and what the player has done there.
class CoopEvent final : private AccountCache {
public:
    static CoopEvent& getInstance();

    // ASYNC_RESULT_IMPORTANT_NEWS when the player has to read them first.
    void fetch(RZHttpAgent& agent, AsyncCallback done);
    // For an event that has ended while the player thought that it runs.
    void forget() { empty(); }

    // Null before it was fetched.
    const MstCoopAdventureModel* season() const { return m_season ? &*m_season : nullptr; }
    bool isRunning() const;
    bool hasCampaign() const;

    // ---- the guide for new players: the step that he has finished, 5 and 0 for all ----
    int getLesson() const { return m_lesson; }
    bool hasFinishedLesson() const { return m_lesson == 0 || m_lesson >= 5; }
    // Only the step that releases a character's ability names him. For the first step the server
    // gives the player a character, or chooses one of his.
    void reportLesson(int step, uint64_t userCharacterId, RZHttpAgent& agent, AsyncCallback done);
    // 0 when nobody knows any more.
    uint64_t getLessonCharacter() const { return m_lessonCharacter; }

    bool hasBadge() const { return m_hasBadge; }
    bool hasClearedOnce() const { return m_hasClearedOnce; }
    int stones() const { return m_stones; }
    std::string stoneIcon() const;

    // ---- quests have a number in their list, or in their group ----
    int furthestMain() const { return m_furthestMain; }
    // -1 for a group without any.
    int furthestOf(int64_t group) const;

private:
    CoopEvent() = default;
    void empty() override;

    std::optional<MstCoopAdventureModel> m_season;
    std::optional<MstCoopAdventureCampaignModel> m_campaign;
    bool m_hasBadge = false;
    bool m_hasClearedOnce = false;
    int m_stones = 0;
    int m_lesson = 0;
    uint64_t m_lessonCharacter = 0;
    int m_furthestMain = 0;
    std::map<int64_t, int> m_furthest;
};
