#pragma once

#include <string>
#include <vector>

#include "db/master/MstScenarioLogbook.h"

// A line of the logbook: a scene, or a folder of further lines.
struct ScenarioLogbookItem {
    int logbookId;
    std::string text;
    bool isOpen;  // a scene that the player has read, or a folder
    int scenarioId = -1;
    std::string scenarioName;
    bool isTransparentBackground = false;
    std::string backgroundFileName;
};

// The tree of scenes that the player can read again. Its top level lies below -1.
class MstScenarioLogbookModel : public masterdb9::MstScenarioLogbook {
public:
    using MstScenarioLogbook::MstScenarioLogbook;

    // Folders without a scene that the player has read are only there when asked for.
    static std::vector<ScenarioLogbookItem> getScenarioLogbookItem(int parentId,
                                                                   bool showClosedFolders);
    static int getParentScenarioLogbookId(int logbookId);
    // All scenes at and below an entry.
    static std::vector<int> getChildScenarioIdList(int logbookId);
    // Whether the player has read one of them.
    static bool hasOpenChildScenario(int logbookId);

    bool hasOwnScenario() const { return scenarioId >= 0; }
};
