#include "db/models/Period.h"

#include "framework/core/UtilityForDateTime.h"

bool isOpen(int64_t now, litesql::DateTime start, litesql::DateTime end) {
    return UtilityForDateTime::inPeriodTimeStamp(now, start.timeStamp(), end.timeStamp());
}

litesql::Expr isOpen(int64_t now, const litesql::FieldType& start, const litesql::FieldType& end) {
    const int64_t unset = UtilityForDateTime::getUnsetTime();
    return (start <= now || start == unset) && (end >= now || end == unset);
}
