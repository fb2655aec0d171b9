/*
 * Keeps one shared set of parameters for the next quest map, which setParameter() resets at each
 * change of scene apart from what has to survive it.
 */
#include "data/world/AreaMapSceneParameter.h"

AreaMapSceneParameter& AreaMapSceneParameter::getInstance() {
    static AreaMapSceneParameter parameter;
    return parameter;
}

void AreaMapSceneParameter::setParameter(TRANSITION_TYPE type, int area, int quest) {
    const bool isWayBack =
        type == TRANSITION_CLEARED || type == TRANSITION_LOST || type == TRANSITION_CANCELED;
    // Copied before the reset, because the category and the open menus are taken over from it.
    const AreaMapSceneParameter before = *this;
    *this = {};
    transitionType = type;
    areaId = area;
    questId = quest;
    category = before.category;
    if (isWayBack) {
        isQuestFolderOpen = before.isQuestFolderOpen;
        isEventGroupOpen = before.isEventGroupOpen;
        isColosseumOpened = before.isColosseumOpened;
    }
}
