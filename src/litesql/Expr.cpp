#include "litesql/Expr.h"

namespace litesql {

namespace {

Expr compare(const FieldType& column, const char* comparison, Value value) {
    return {column.fullName() + comparison, {std::move(value)}};
}

}  // namespace

Expr Expr::join(Expr a, const char* word, const Expr& b) {
    if (a.isEmpty() || b.isEmpty()) {
        return a.isEmpty() ? b : a;
    }
    a.m_sql = "(" + a.m_sql + word + b.m_sql + ")";
    a.m_values.insert(a.m_values.end(), b.m_values.begin(), b.m_values.end());
    return a;
}

Expr operator==(const FieldType& column, Value value) {
    return compare(column, " = ?", std::move(value));
}
Expr operator!=(const FieldType& column, Value value) {
    return compare(column, " <> ?", std::move(value));
}
Expr operator<(const FieldType& column, Value value) {
    return compare(column, " < ?", std::move(value));
}
Expr operator<=(const FieldType& column, Value value) {
    return compare(column, " <= ?", std::move(value));
}
Expr operator>(const FieldType& column, Value value) {
    return compare(column, " > ?", std::move(value));
}
Expr operator>=(const FieldType& column, Value value) {
    return compare(column, " >= ?", std::move(value));
}

}  // namespace litesql
