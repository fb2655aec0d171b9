#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "battle/data/QuestChoice.h"
#include "scenes/deck/CrewKind.h"
#include "ui/frame/HeaderType.h"

class FooterMenu;
class RZSceneBase;

// The enemy that waits for the crew of a page.
struct CrewBoss {
    enum Kind { Boss, SuperBoss, LastBoss, Intruder };

    Kind kind = Boss;
    int characterId = -1;
    int attribute = 0;  // 0 for his usual one
    int questId = -1;
};

// One opening of an editor of crews: what its opener knows.
struct CrewVisit {
    const CrewKind* kind = nullptr;
    // The page to open at; without it that of the crew in use.
    std::optional<size_t> page = {};
    HEADER_TYPE header = HEADER_NORMAL;
    bool hasFooter = true;
    // Where the back button leads; without it to the screen below.
    std::function<RZSceneBase*()> createBack = {};
    // "OK" leads there, once the crews are saved, for whoever has chosen what they are for.
    std::function<RZSceneBase*(size_t page)> createNext = {};
    // The quest that waits.
    std::optional<Quest::QuestChoice> quest = {};

    // ---- of events ----
    std::vector<CrewBoss> bosses = {};  // by page
    // The board game's league lets nobody stand in two crews.
    bool forbidsTwice = false;
    // A run of a trail goes on.
    bool isOnTrail = false;

    // Null where nobody in particular waits.
    const CrewBoss* getBoss(size_t page) const;
    // Whoever has fought on the board has to rest, but not for its intruder.
    bool isForIntruder(size_t page) const;

    // Without "leadsAway" the footer takes no touches, and the arena's is greyed as well.
    void showFooter(FooterMenu& footer, bool leadsAway) const;

    // ---- how the title looks in the editor and on the screens that belong to it: blue on the
    // board ----
    UtilityForScene::TitleLook getTitleLook(bool isOfEditor = false) const;
};
