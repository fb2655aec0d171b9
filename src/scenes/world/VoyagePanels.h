#pragma once

#include <functional>

#include "battle/data/QuestChoice.h"
#include "data/voyage/VoyageArea.h"

class RZNormalScene;
namespace engine {
class Node;
}

// What the sea shows on voyages only: its header and all points, and over the map the quests of an
// island and the levels of one of them.
class VoyagePanels {
public:
    using Start = std::function<void(const Quest::QuestChoice& choice)>;

    VoyagePanels(RZNormalScene& screen, int64_t openedAt, Start start)
        : m_screen(screen), m_openedAt(openedAt), m_start(std::move(start)) {}

    void addHeader();
    // All points at the frame's left, what they bring at its right.
    void addPoints();
    void showHelp();
    // The characters whose pictures the quests show.
    static std::vector<int64_t> findBosses();

    // An island's points and how hard it is; null when it isn't in season any more.
    engine::Node* createSummary(int areaId) const;
    // Nothing opens for an island that isn't in season any more.
    void showQuests(int areaId);
    // At the level of the battle that he comes back from, else at the next one.
    void showMissions(int areaId, int questId, int level = 0);

private:
    // Does nothing while the ship is on its way.
    std::function<void()> atRest(void (VoyagePanels::*action)());
    void showPointRewards();

    void showLevels(const VoyageQuest& quest, size_t chosen);
    engine::Node* createRewards(const VoyageQuest& quest) const;

    RZNormalScene& m_screen;
    const int64_t m_openedAt;
    const Start m_start;
    // The level that was fought last stays chosen until the list is closed.
    struct {
        int questId = 0;
        int level = 0;
    } m_fought;
};
