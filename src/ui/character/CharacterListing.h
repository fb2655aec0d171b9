#pragma once

#include <functional>
#include <span>

#include "db/models/user/ListConditionModel.h"
#include "ui/character/CharacterSort.h"

struct ReinforceContext;

// What a list of characters shows now: who passes its filters, in its order, cut into pages. It
// keeps how the player last sorted and filtered it.
class CharacterListing {
public:
    using Record = std::shared_ptr<const CharacterDataLite>;

    CharacterListing(ListConditionModel::LIST_TYPE list, SortContext context, size_t pageSize);

    const SortFilterCondition& getCondition() const { return m_condition; }
    // What a change by the player starts from. Until he has ever chosen filters, all are full.
    SortFilterCondition getConditionToChange() const;
    // Stores it, too. Until the player has seen the filters of some list, only the order is kept.
    void setCondition(const SortFilterCondition& condition, bool hasSeenFilters);
    // For this visit, without storing it.
    void adjust(const std::function<void(SortFilterCondition&)>& change) { change(m_condition); }
    void search(const std::string& name) { m_condition.nameFilter = name; }
    // Whether the player filters; until he has chosen any, he doesn't.
    bool isFiltered() const;

    // Filters and sorts. With a power-up its materials come first.
    void update(LiteCharacterList all, const ReinforceContext* growth = nullptr);

    size_t count() const { return m_count; }
    // At least one.
    size_t pageCount() const;
    size_t getPageSize() const { return m_pageSize; }
    std::span<const Record> getPage(size_t page) const;
    // In lists of two parts: how many stand in the first one.
    bool hasParts() const { return m_hasParts; }
    size_t getFirstCount() const { return m_firstCount; }

    // The logbook's characters and old events have no such filters.
    bool hasArenaFilters() const;

private:
    void load();
    std::span<const Record> getShown() const { return std::span(m_characters).first(m_count); }

    const ListConditionModel::LIST_TYPE m_list;
    const SortContext m_context;
    const size_t m_pageSize;
    SortFilterCondition m_condition;
    LiteCharacterList m_characters;
    size_t m_count = 0;
    bool m_hasParts = false;
    size_t m_firstCount = 0;
};
