/*
 * Reads the ids of the submenus from a JSON text and fetches their rows, sorted by SortOrder
 * rather than in the order of the ids.
 */
#include "db/models/master/character/MstSkillFilterMainMenuModel.h"

#include "db/models/Rows.h"
#include "framework/json/JsonText.h"

using masterdb9::MstSkillFilterSubMenu;

std::vector<MstSkillFilterSubMenu> MstSkillFilterMainMenuModel::getSkillFilterSubMenus() const {
    return findRows<MstSkillFilterSubMenu>(
               MstSkillFilterSubMenu::ServerId.in(rizud::alt_json::readIds(skillFilterSubMenuIds)))
        .orderBy(MstSkillFilterSubMenu::SortOrder)
        .all();
}
