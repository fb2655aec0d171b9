/*
 * Tests a period in memory or builds the test as a query condition; a change to one must reach the
 * other.
 */
#include "db/models/Period.h"

#include "framework/core/UtilityForDateTime.h"

bool isOpen(int64_t now, int64_t start, int64_t end) {
    return UtilityForDateTime::inPeriodTimeStamp(now, start, end);
}

litesql::Expr isOpen(int64_t now, const litesql::FieldType& start, const litesql::FieldType& end) {
    const int64_t unset = UtilityForDateTime::getUnsetTime();
    return (start <= now || start == unset) && (end >= now || end == unset);
}
