/*
 * Offers the skill filter's menus and turns the items chosen in them into conditions on characters
 * and skills. The kept JSON text is read into ids by category, ids that no menu offers are
 * dropped, and makeSkillFilter() combines the rows of the rest. The menus come from a cache that
 * both the screens' getter and the check of ids use.
 */
#include "data/character/SkillFilterMenus.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <optional>

#include "db/models/MasterTable.h"
#include "db/models/master/character/MstSkillFilterCategoryMenuModel.h"
#include "framework/json/JsonText.h"
#include "framework/json/ServerObject.h"

using masterdb9::MstSkillFilterSubMenu;
using rizud::alt_json::readIds;
using rizud::alt_json::writeIds;

namespace {

// Fills itself at the first request and again after empty(). An optional tells menus not yet read
// from a list that is really empty.
class Menus final : MasterCache {
public:
    const std::vector<SkillFilterMenu>& get() {
        if (!m_menus) {
            m_menus.emplace();
            for (const auto& category : findRows<MstSkillFilterCategoryMenuModel>()
                                            .orderBy(MstSkillFilterCategoryMenuModel::SortOrder)
                                            .all()) {
                m_menus->push_back({category.serverId, "", readMainMenus(category)});
            }
        }
        return *m_menus;
    }

private:
    // Ends the life of the vector that getSkillFilterMenus() hands out, so callers shouldn't hold
    // its reference across a change of master data.
    void empty() override { m_menus.reset(); }

    static std::vector<SkillFilterMenu> readMainMenus(
        const MstSkillFilterCategoryMenuModel& category) {
        std::vector<SkillFilterMenu> menus;
        for (const auto& main : category.getSkillFilterMainMenus()) {
            SkillFilterMenu& menu = menus.emplace_back(main.serverId, main.name);
            for (const auto& item : main.getSkillFilterSubMenus()) {
                menu.children.emplace_back(item.serverId, item.name);
            }
        }
        return menus;
    }

    std::optional<std::vector<SkillFilterMenu>> m_menus;
};

// Keeps a text that can't be read apart from a list without ids, since makeSkillFilter() gives up
// on the first but works with the second.
std::optional<std::set<int>> readIdSet(const std::string& json) {
    const JsonTree tree(json);
    if (!tree) {
        return std::nullopt;
    }
    const auto ids = readIds(tree);
    return std::set<int>(ids.begin(), ids.end());
}

bool isOffered(int category, int item) {
    for (const SkillFilterMenu& each : getSkillFilterMenus()) {
        for (const SkillFilterMenu& main : each.children) {
            if (each.id == category &&
                std::ranges::count(main.children, item, &SkillFilterMenu::id)) {
                return true;
            }
        }
    }
    return false;
}

void keepCommon(std::set<int>& ids, const std::set<int>& others) {
    std::erase_if(ids, [&others](int id) { return !others.contains(id); });
}

}  // namespace

const std::vector<SkillFilterMenu>& getSkillFilterMenus() {
    static Menus menus;
    return menus.get();
}

ChosenSkillItems readSkillItems(const std::string& json) {
    ChosenSkillItems chosen;
    const JsonTree tree(json);
    for (const auto& [name, value] : objectMembers(tree)) {
        const int category = std::atoi(name);
        auto ids = readIds(value);
        // An item has to be offered in this very category; the same id under another one doesn't
        // help. A category whose items all go stays with an empty set.
        std::erase_if(ids, [category](int id) { return !isOffered(category, id); });
        chosen.emplace(category, std::set<int>(ids.begin(), ids.end()));
    }
    return chosen;
}

std::string writeSkillItems(const ChosenSkillItems& chosen) {
    std::string json = "{";
    for (const auto& [category, ids] : chosen) {
        // Longer than the opening brace means that an entry is already there and needs a comma
        // after it.
        json += json.size() > 1 ? "," : "";
        json += '"' + std::to_string(category) + "\":" + writeIds(ids);
    }
    return json + "}";
}

// Each further item narrows the characters, but its skills combine by category. Take skills {10,
// 11} and {11, 12}: the potential category joins them to {10, 11, 12}, and others keep the common
// {11}. The member category keeps both sets as separate groups, while skillIds stays at the first,
// {10, 11}.
SkillFilterCondition makeSkillFilter(int category, const std::set<int>& chosen) {
    SkillFilterCondition condition;
    for (const int id : chosen) {
        const auto* const item = masterRow<MstSkillFilterSubMenu>(id);
        if (!item) {
            continue;
        }
        const auto characters = readIdSet(item->characterIds);
        const auto skills = readIdSet(item->skillIds);
        // One unreadable list drops the whole choice, including items already combined, and leaves
        // the filter off.
        if (!characters || !skills) {
            return {};
        }
        if (category == SKILL_FILTER_CATEGORY_MEMBER) {
            condition.skillIdGroups.push_back(*skills);
        }
        // enabled also marks whether an item has been taken. The first one has to be copied,
        // because what it has in common with the empty starting sets would be nothing.
        if (!condition.enabled) {
            condition.characterIds = *characters;
            condition.skillIds = *skills;
        } else {
            keepCommon(condition.characterIds, *characters);
            if (category == SKILL_FILTER_CATEGORY_POTENTIAL) {
                condition.skillIds.insert(skills->begin(), skills->end());
            } else if (category != SKILL_FILTER_CATEGORY_MEMBER) {
                keepCommon(condition.skillIds, *skills);
            }
        }
        condition.enabled = true;
        condition.selectedItemIds.insert(id);
    }
    return condition;
}

void applySkillItems(SortFilterCondition& condition) {
    const ChosenSkillItems chosen = readSkillItems(condition.skillFilterJson);
    // The place in the array is the category's number. Categories without a choice are set back,
    // so that nothing of an earlier text remains.
    for (int category = 0; category < std::ssize(condition.skillFilterConditions); ++category) {
        const auto found = chosen.find(category);
        condition.skillFilterConditions[category] = found == chosen.end()
                                                        ? SkillFilterCondition()
                                                        : makeSkillFilter(category, found->second);
    }
}
