#pragma once

#include <initializer_list>
#include <ranges>
#include <span>
#include <string>
#include <vector>

#include "litesql/Table.h"
#include "litesql/Value.h"

namespace litesql {

// A condition on rows: SQL text with a "?" for each of its values. An empty one holds for every row
// and is left out when it is joined with others.
class Expr {
public:
    // Not inline: a thousand sources would compile them, each for itself.
    Expr();
    Expr(std::string sql, std::vector<Value> values);
    Expr(const Expr&);
    Expr(Expr&&) noexcept;
    Expr& operator=(const Expr&);
    Expr& operator=(Expr&&) noexcept;
    ~Expr();

    bool isEmpty() const { return m_sql.empty(); }
    const std::string& sql() const { return m_sql; }
    const std::vector<Value>& values() const { return m_values; }

    friend Expr operator&&(Expr a, const Expr& b) { return join(std::move(a), " AND ", b); }
    friend Expr operator||(Expr a, const Expr& b) { return join(std::move(a), " OR ", b); }

private:
    static Expr join(Expr a, const char* word, const Expr& b);

    std::string m_sql;
    std::vector<Value> m_values;
};

// A column, to be named in conditions and orders: `UserDeck::DeckNo == 3`.
struct FieldType {
    const char* name;
    const char* table;

    std::string fullName() const { return std::string(table) + "." + name; }

    // Whether the column holds one of these numbers.
    template <std::ranges::input_range Numbers>
    Expr in(const Numbers& numbers) const {
        std::string list = "[";
        for (const auto number : numbers) {
            list += list.size() > 1 ? "," : "";
            list += std::to_string(static_cast<int64_t>(number));
        }
        return inList(list + "]");
    }
    Expr in(std::initializer_list<int64_t> numbers) const;

private:
    Expr inList(std::string json) const;
};

// The column of a record's member.
template <class T, class Record, size_t column>
FieldType columnOf(Field<T, Record, column> Record::*) {
    return {Record::table__.columns[column].name, Record::table__.name};
}

Expr operator==(const FieldType& column, Value value);
Expr operator!=(const FieldType& column, Value value);
Expr operator<(const FieldType& column, Value value);
Expr operator<=(const FieldType& column, Value value);
Expr operator>(const FieldType& column, Value value);
Expr operator>=(const FieldType& column, Value value);

}  // namespace litesql
