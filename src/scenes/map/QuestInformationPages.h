#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "data/quest/QuestRequests.h"

namespace engine {
class Node;
}
class QuestInfo;

// What is told of a quest, in columns that scroll.
struct InformationPage {
    // The pictures of characters that a tap tells more of.
    struct Icon {
        engine::Node* node = nullptr;
        int64_t characterId = 0;
        bool isBoss = false;
        // A bar that opens and closes what belongs to the levels of a trail from there on.
        int trailLevel = 0;
        // One of the best players' characters, which are shown at their highest.
        bool isHighest = false;
    };
    engine::Node* content = nullptr;
    std::vector<Icon> icons;

    enum class Players { One, TwoOnMainQuest, TwoInEvent };

    // Who awaits the player there, and what can be found. Of several bosses one shows his tags: the
    // first, unless another was chosen. For two players without what their guide tells.
    static InformationPage createInformation(const QuestInfo& quest, int64_t chosenBoss,
                                             Players players);
    // What the enemies do, and who is good against them. Null without the best players' answer.
    // In a voyage the bosses stand first, with what the chosen one is like.
    static InformationPage createGuide(const QuestInfo& quest, int64_t chosenBoss,
                                       const QuestRequests::CaptureCharacters* best,
                                       const std::set<int>& openTrailLevels,
                                       const std::string& note = "");
    // Of a quest for two, in which one of several bosses may wait: what the chosen one does.
    static InformationPage createGuideForTwo(const QuestInfo& quest, int64_t chosenBoss);
};
