#include "scenes/deck/CrewVisit.h"

#include "db/models/master/world/MstAreaModel.h"
#include "ui/frame/FooterMenu.h"

UtilityForScene::TitleLook CrewVisit::getTitleLook(bool isOfEditor) const {
    using namespace UtilityForScene;
    if (header == HEADER_MAP_GAME) {
        return {title::BLUE.band, kind->look.text, title::BLUE.backButton};
    }
    // Whoever is on his way doesn't go back to the adventures.
    const bool isOnTheWay =
        createNext || isOnTrail || (quest && MstAreaModel::isVoyageArea(quest->areaId));
    return {kind->look.band, kind->look.text,
            isOfEditor && !isOnTheWay ? kind->look.backButton : TitleLook().backButton};
}

void CrewVisit::showFooter(FooterMenu& footer, bool leadsAway) const {
    const bool isArenas = kind->section == FOOTER_MENU_ARENA;
    footer.setVisible(hasFooter || isArenas);
    isArenas ? footer.setEnabled(leadsAway) : footer.setTouchable(leadsAway);
}
