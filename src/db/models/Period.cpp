#include "db/models/Period.h"

#include "db/models/ServerObject.h"

bool isOpen(int64_t now, litesql::DateTime start, litesql::DateTime end) {
    return (start <= now || start == unsetTime()) && (end >= now || end == unsetTime());
}

litesql::Expr isOpen(int64_t now, const litesql::FieldType& start, const litesql::FieldType& end) {
    return (start <= now || start == unsetTime()) && (end >= now || end == unsetTime());
}
