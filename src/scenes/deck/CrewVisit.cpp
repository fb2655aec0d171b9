/*
 * Derives from the fields of a visit how its screens look and behave: the title, the boss of a
 * page and the state of the footer. The visit itself is never changed here.
 */
#include "scenes/deck/CrewVisit.h"

#include "data/boardgame/BoardRecord.h"
#include "db/models/master/world/MstAreaModel.h"
#include "ui/frame/FooterMenu.h"

UtilityForScene::TitleLook CrewVisit::getTitleLook(bool isOfEditor) const {
    using namespace UtilityForScene;
    if (header == HEADER_MAP_GAME) {
        return {title::BLUE.band, kind->look.text, title::BLUE.backButton};
    }
    // On the way to a battle the back button doesn't lead to the adventures, and looks as usual.
    const bool isOnTheWay =
        createNext || isOnTrail || (quest && MstAreaModel::isVoyageArea(quest->areaId));
    return {kind->look.band, kind->look.text,
            isOfEditor && !isOnTheWay ? kind->look.backButton : TitleLook().backButton};
}

// The pointer leads into "bosses", so it must not be used after that list has changed.
const CrewBoss* CrewVisit::getBoss(size_t page) const {
    return page < bosses.size() ? &bosses[page] : nullptr;
}

bool CrewVisit::isForIntruder(size_t page) const {
    const CrewBoss* const boss = getBoss(page);
    // A boss set for the page decides alone; the board's record is asked only without one.
    return boss ? boss->kind == CrewBoss::Intruder : BoardRecord::getInstance().isAtIntruder();
}

void CrewVisit::showFooter(FooterMenu& footer, bool leadsAway) const {
    const bool isArenas = kind->section == FOOTER_MENU_ARENA;
    // The arena shows its footer even if hasFooter is false.
    footer.setVisible(hasFooter || isArenas);
    isArenas ? footer.setEnabled(leadsAway) : footer.setTouchable(leadsAway);
}
