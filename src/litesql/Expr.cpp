/*
 * Builds conditions as SQL text plus the values for its "?" marks, in the same order. A comparison
 * makes a condition with one value, and join() merges two into one, so the values can later be
 * bound from left to right.
 */
#include "litesql/Expr.h"

namespace litesql {

namespace {

Expr compare(const FieldType& column, const char* comparison, Value value) {
    return {column.fullName() + comparison, {std::move(value)}};
}

}  // namespace

Expr::Expr() = default;
Expr::Expr(std::string sql, std::vector<Value> values)
    : m_sql(std::move(sql)), m_values(std::move(values)) {}
Expr::Expr(const Expr&) = default;
Expr::Expr(Expr&&) noexcept = default;
Expr& Expr::operator=(const Expr&) = default;
Expr& Expr::operator=(Expr&&) noexcept = default;
Expr::~Expr() = default;

// Brackets keep the grouping of the C++ expression: (a || b) && c becomes "((a OR b) AND c)". The
// values of b go behind those of a, as its marks do.
Expr Expr::join(Expr a, const char* word, const Expr& b) {
    if (a.isEmpty() || b.isEmpty()) {
        return a.isEmpty() ? b : a;
    }
    a.m_sql = "(" + a.m_sql + word + b.m_sql + ")";
    a.m_values.insert(a.m_values.end(), b.m_values.begin(), b.m_values.end());
    return a;
}

Expr FieldType::in(std::initializer_list<int64_t> numbers) const {
    // The span leads to the template; the plain list would choose this overload again, without
    // end.
    return in(std::span(numbers));
}

// The whole list is one JSON text, such as "[3,7]", so the SQL stays the same for any count of
// numbers and its prepared statement can be reused. "[]" matches no row.
Expr FieldType::inList(std::string json) const {
    return {fullName() + " IN (SELECT value FROM json_each(?))", {std::move(json)}};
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
