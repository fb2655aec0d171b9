#include "scenes/deck/CrewVisit.h"

UtilityForScene::TitleLook CrewVisit::getTitleLook() const {
    return {
        .band = header == HEADER_MAP_GAME ? rzlayout::common::TITLE_LABEL_BLUE : kind->look.band,
        .text = kind->look.text};
}

const rzlayout::Layout& CrewVisit::getBackButton() const {
    return header == HEADER_MAP_GAME ? rzlayout::common::TITLE_BACK_BLUE_BUTTON
                                     : rzlayout::common::TITLE_BACK_BUTTON;
}
