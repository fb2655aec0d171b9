#include "scenes/questresult/WayOn.h"

#include "framework/core/Log.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/ScreenEntries.h"

RZSceneBase* createSceneAfterQuest() {
    notBuilt("the map after a quest");
    return ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}
