/*
 * Keeps the order and the filters of one list of characters, stores them for the next time and
 * serves the result in pages. The constructor loads the stored condition, update() filters and
 * sorts the characters by it, and the pages are cut from what passed. A new condition affects the
 * pages only after the next update(). The stored flag isFirstSort says that no filters have been
 * saved yet, and several methods treat such a list differently.
 */
#include "ui/character/CharacterListing.h"

#include <algorithm>
#include <optional>

#include "data/character/SkillFilterMenus.h"
#include "ui/character/MaterialOrder.h"

using Condition = SortFilterCondition;

namespace {

// The filters whose choice is a mask, with the bits that there are.
constexpr struct {
    // Pairs each mask with its stored column, so that loading, saving and resetting run through
    // the same loop. A new mask filter needs only a row here. The last number is the largest
    // stored value that load() accepts.
    int Condition::*mask;
    int ListConditionModel::*stored;
    int all;
    int highest;
} kMasks[] = {
    {&Condition::attributeFilter, &ListConditionModel::attributeFilterType,
     Condition::ALL_ATTRIBUTES, Condition::ALL_ATTRIBUTES},
    {&Condition::typeFilter, &ListConditionModel::typeFilterType, Condition::ALL_TYPES,
     Condition::ALL_TYPES},
    {&Condition::styleFilter, &ListConditionModel::styleFilterType, Condition::ALL_STYLES,
     Condition::ALL_STYLES},
    {&Condition::gpAbilityFilter, &ListConditionModel::gpAbilityFilterType,
     Condition::ALL_GP_ABILITIES, Condition::ALL_GP_ABILITIES},
    {&Condition::piratesAbilityFilter, &ListConditionModel::piratesAbilityFilterType,
     Condition::ALL_PIRATES_ABILITIES, Condition::ALL_PIRATES_ABILITIES},
    // "All of them" lies above "one of them", which the full mask holds.
    {&Condition::piratesPartyFilter, &ListConditionModel::piratesPartyFilterType,
     Condition::ALL_PARTIES, Condition::ALL_PARTIES | Condition::EACH_PARTY},
};

// Relies on the coop orders lying side by side in the enum, from the first to the last named here.
bool isOfCoop(int order) {
    return order >= SORT_ORDER_COOP_UNLOCKED && order <= SORT_ORDER_COOP_SKILL;
}

// Orders that lists had once.
int replaceOrder(ListConditionModel::LIST_TYPE list, int order) {
    // The logbook turns old orders, and those by favorite and by time of getting, into its own id.
    // Elsewhere the old cost order becomes the time of getting and the two type orders become
    // favorite.
    constexpr int kGpCost = SORT_ORDER_ZUROVEZ_ERARO_GP_COST;
    constexpr int kOld[] = {SORT_ORDER_CHARACTER_TYPE, SORT_ORDER_SUB_CHARACTER_TYPE, kGpCost};
    const bool isOld = std::ranges::count(kOld, order) > 0;
    if (list == ListConditionModel::CHARACTER_LOGBOOK_NEW) {
        const bool isOfBox = order == SORT_ORDER_FAVORITE || order == SORT_ORDER_GET_TIMING;
        return isOld || isOfBox ? int{SORT_ORDER_LOGBOOK_ID} : order;
    }
    return !isOld             ? order
           : order == kGpCost ? int{SORT_ORDER_GET_TIMING}
                              : int{SORT_ORDER_FAVORITE};
}

}  // namespace

CharacterListing::CharacterListing(ListConditionModel::LIST_TYPE list, SortContext context,
                                   size_t pageSize)
    : m_list(list), m_context(context), m_pageSize(pageSize) {
    load();
}

void CharacterListing::load() {
    const auto stored = ListConditionModel::createConditionWithListType(m_list);
    m_condition.sortOrder = replaceOrder(m_list, stored.sortType);
    // The order is taken over even so, but the filters keep their initial values until some have
    // been saved.
    if (stored.isFirstSort) {
        return;
    }
    for (const auto& [mask, column, all, highest] : kMasks) {
        // A value out of range falls back to the full mask, so damaged or outdated data hides
        // nobody. With a highest value of 31, 40 becomes the full mask and 0 stays 0.
        const int bits = stored.*column;
        m_condition.*mask = bits < 0 || bits > highest ? all : bits;
    }
    m_condition.containOtherType = stored.isContainOtherType;
    m_condition.selectingTab = stored.selectingTab;
    const auto tags = ListConditionModel::jsonStringToSet(stored.characterTagFilterJson);
    m_condition.characterTagIds = {tags.begin(), tags.end()};
    m_condition.skillFilterJson = stored.skillFilterJson;
    // Comes last, when the skill filter's JSON is already in the condition.
    applySkillItems(m_condition);
}

// Before filters are first saved, the copy has every mask full, while m_condition stays untouched.
// The flag is read anew because setCondition() may have cleared it.
Condition CharacterListing::getConditionToChange() const {
    Condition condition = m_condition;
    if (ListConditionModel::createConditionWithListType(m_list).isFirstSort) {
        for (const auto& [mask, column, all, highest] : kMasks) {
            condition.*mask = all;
        }
    }
    return condition;
}

bool CharacterListing::isFiltered() const {
    return isFiltering(m_condition) &&
           !ListConditionModel::createConditionWithListType(m_list).isFirstSort;
}

// The order is always stored, the filters only if the user has seen them or some were saved
// before. Otherwise sorting alone would clear isFirstSort.
void CharacterListing::setCondition(const Condition& condition, bool hasSeenFilters) {
    m_condition = condition;
    auto stored = ListConditionModel::createConditionWithListType(m_list);
    stored.sortType = condition.sortOrder;
    if (hasSeenFilters || !stored.isFirstSort) {
        for (const auto& [mask, column, all, highest] : kMasks) {
            stored.*column = condition.*mask;
        }
        stored.isContainOtherType = condition.containOtherType;
        stored.selectingTab = condition.selectingTab;
        // The set sorts the tags and drops duplicates before they are stored.
        const std::set<uint64_t> tags(condition.characterTagIds.begin(),
                                      condition.characterTagIds.end());
        stored.characterTagFilterJson = ListConditionModel::setToJsonString(tags);
        stored.skillFilterJson = condition.skillFilterJson;
        stored.isFirstSort = false;
    }
    stored.update();
}

bool CharacterListing::hasArenaFilters() const {
    return m_list != ListConditionModel::CHARACTER_LOGBOOK_NEW &&
           m_list != ListConditionModel::EVENT_OPEN_SELECT;
}

void CharacterListing::update(LiteCharacterList all, const ReinforceContext* growth) {
    m_characters = std::move(all);
    m_count = filterAndSortCharacters(m_characters, m_condition, hasArenaFilters(), m_context);
    // Reset first, since a list without parts leaves it at 0.
    m_firstCount = 0;
    m_hasParts = growth || isOfCoop(m_condition.sortOrder);
    if (growth) {
        m_firstCount = putMaterialsFirst(m_characters, m_count, growth->kind, growth->selection);
    } else if (m_hasParts) {
        const auto shown = getShown();
        // This is a mere count, so it marks the front part only as long as the sort puts
        // characters with a coop skill first.
        m_firstCount = std::ranges::count_if(
            shown, [](const Record& character) { return character->coopSkillLevel > 0; });
    }
}

size_t CharacterListing::pageCount() const {
    // Rounds up: with 10 to a page, 20 characters make 2 pages and 21 make 3. An empty list still
    // has one page, and its own case keeps the unsigned m_count - 1 from wrapping.
    return m_count == 0 ? 1 : (m_count - 1) / m_pageSize + 1;
}

std::span<const CharacterListing::Record> CharacterListing::getPage(size_t page) const {
    // The limit makes a page past the end empty. With 25 characters and 10 to a page, page 2
    // starts at 20 and has 5, page 3 starts at 25 and has none. The span refers to this object's
    // characters, so don't keep it across an update().
    const size_t first = std::min(page * m_pageSize, m_count);
    return getShown().subspan(first, std::min(m_pageSize, m_count - first));
}
