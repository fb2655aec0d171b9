#include "scenes/deck/CrewVisit.h"

#include "db/models/master/world/MstAreaModel.h"

UtilityForScene::TitleLook CrewVisit::getTitleLook() const {
    return {
        .band = header == HEADER_MAP_GAME ? rzlayout::common::TITLE_LABEL_BLUE : kind->look.band,
        .text = kind->look.text};
}

const rzlayout::Layout& CrewVisit::getBackButton(bool isOfEditor) const {
    // Whoever is on his way doesn't go back to the adventures.
    const bool isOnTheWay =
        createNext || isOnTrail || (quest && MstAreaModel::isVoyageArea(quest->areaId));
    return header == HEADER_MAP_GAME   ? rzlayout::common::TITLE_BACK_BLUE_BUTTON
           : isOfEditor && !isOnTheWay ? kind->backButton
                                       : rzlayout::common::TITLE_BACK_BUTTON;
}
