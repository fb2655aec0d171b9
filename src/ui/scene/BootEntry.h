#pragma once

#include <functional>

class RZSceneBase;

// The way back to the boot scene for the screens, above which it stands.
class BootEntry {
public:
    enum LAUNCH_TYPE : int {
        LAUNCH_TITLE,         // from the title's first picture on
        LAUNCH_TITLE_SHOWN,   // with the title complete
        LAUNCH_DATA_DAMAGED,  // the same; its start offers to fetch the player's data anew
        LAUNCH_DAY_CHANGED,
        LAUNCH_AFTER_FAILURE,  // a request has failed for good
        LAUNCH_AFTER_MIGRATION,
        LAUNCH_AFTER_REPAIR,
    };
    using Maker = std::function<RZSceneBase*(LAUNCH_TYPE)>;

    static void setMaker(Maker maker) { s_maker = std::move(maker); }
    // A new boot scene for topScene(); null while the game has none.
    static RZSceneBase* create(LAUNCH_TYPE type) { return s_maker ? s_maker(type) : nullptr; }

private:
    inline static Maker s_maker;
};
