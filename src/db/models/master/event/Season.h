#pragma once

#include <functional>

#include "db/models/MasterTable.h"
#include "db/models/Period.h"
#include "framework/core/UtilityForDateTime.h"

// Which row of a table of seasons runs now, comes next or was the last one. Screens count down to
// these times in every frame, so the rows stay in memory.
template <class Row>
using SeasonFilter = std::function<bool(const Row&)>;

template <class Row>
std::optional<Row> currentSeason(int64_t now, const SeasonFilter<Row>& isMeant = {}) {
    for (const Row& row : masterTable<Row>().all()) {
        if (isOpen(now, row) && (!isMeant || isMeant(row))) {
            return row;
        }
    }
    return std::nullopt;
}

template <class Row>
std::optional<Row> nextSeason(int64_t now, const SeasonFilter<Row>& isMeant = {}) {
    const Row* next = nullptr;
    for (const Row& row : masterTable<Row>().all()) {
        if (row.startAt.value() > now && (!isMeant || isMeant(row)) &&
            (!next || row.startAt.value() < next->startAt.value())) {
            next = &row;
        }
    }
    return next ? std::optional(*next) : std::nullopt;
}

template <class Row>
std::optional<Row> previousSeason(int64_t now) {
    const Row* last = nullptr;
    for (const Row& row : masterTable<Row>().all()) {
        if (row.endAt.value() < now && row.endAt.value() != UtilityForDateTime::getUnsetTime() &&
            (!last || row.endAt.value() > last->endAt.value())) {
            last = &row;
        }
    }
    return last ? std::optional(*last) : std::nullopt;
}

// The number that the server gave to a row; 0 for no row.
template <class Row>
int64_t serverIdOf(const std::optional<Row>& row) {
    return row ? static_cast<int64_t>(row->serverId) : 0;
}
