#pragma once

#include "db/models/Period.h"
#include "db/models/Rows.h"
#include "db/models/ServerObject.h"

// Which row of a table of seasons runs now, comes next or was the last one.
template <class Row>
std::optional<Row> currentSeason(int64_t now, const litesql::Expr& condition = {}) {
    return findRows<Row>(isOpen<Row>(now) && condition).first();
}

template <class Row>
std::optional<Row> nextSeason(int64_t now, const litesql::Expr& condition = {}) {
    return findRows<Row>(Row::StartAt > now && condition).orderBy(Row::StartAt).first();
}

template <class Row>
std::optional<Row> previousSeason(int64_t now) {
    return findRows<Row>(Row::EndAt < now && Row::EndAt != unsetTime())
        .orderByDescending(Row::EndAt)
        .first();
}

// The number that the server gave to a row; 0 for no row.
template <class Row>
int64_t serverIdOf(const std::optional<Row>& row) {
    return row ? static_cast<int64_t>(row->serverId) : 0;
}
