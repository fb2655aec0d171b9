#pragma once

#include <cstdint>

#include "litesql/DateTime.h"
#include "litesql/Expr.h"

// Whether rows hold at a moment, by their start and end. Both belong to the period, and a side that
// was never set (getUnsetTime()) is open.
bool isOpen(int64_t now, int64_t start, int64_t end);
inline bool isOpen(int64_t now, const litesql::DateTime& start, const litesql::DateTime& end) {
    return isOpen(now, start.timeStamp(), end.timeStamp());
}
litesql::Expr isOpen(int64_t now, const litesql::FieldType& start, const litesql::FieldType& end);

// The same for the columns that nearly all tables have.
template <class Row>
bool isOpen(int64_t now, const Row& row) {
    return isOpen(now, row.startAt, row.endAt);
}
template <class Row>
litesql::Expr isOpen(int64_t now) {
    return isOpen(now, Row::StartAt, Row::EndAt);
}

// For tables that have no open sides: a row without an end never holds.
template <class Row>
litesql::Expr isScheduled(int64_t now) {
    return Row::StartAt <= now && Row::EndAt >= now;
}

// Tables keep times in one form or the other.
inline int64_t secondsOf(int64_t time) {
    return time;
}
inline int64_t secondsOf(const litesql::DateTime& time) {
    return time.timeStamp();
}
