#pragma once

#include <algorithm>
#include <vector>

#include "db/master/MstSkillFilterMainMenu.h"
#include "db/master/MstSkillFilterSubMenu.h"
#include "db/models/Rows.h"
#include "framework/json/JsonText.h"

// The menus that a level lists as JSON, in the order of their places, then of the list.
template <class Menu>
std::vector<Menu> listedMenus(const std::string& ids) {
    auto menus = findRowsInOrder<Menu>(&Menu::serverId, rizud::alt_json::readIds(ids));
    std::ranges::stable_sort(menus, {}, [](const Menu& menu) { return menu.sortOrder.value(); });
    return menus;
}

// The middle level of the menu that filters characters by their skills.
class MstSkillFilterMainMenuModel : public masterdb9::MstSkillFilterMainMenu {
public:
    using MstSkillFilterMainMenu::MstSkillFilterMainMenu;

    std::vector<masterdb9::MstSkillFilterSubMenu> getSkillFilterSubMenus() const {
        return listedMenus<masterdb9::MstSkillFilterSubMenu>(skillFilterSubMenuIds);
    }
};
