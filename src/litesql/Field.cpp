/*
 * Moves a column's value between a field, a row and a statement, with the conversion chosen at
 * compile time by the value's type. A value read from a row counts as unmodified, while a copied
 * one takes over the mark of its source.
 */
#include "litesql/Field.h"

#include <ostream>

#include "litesql/Statement.h"

namespace litesql {

// The cast is unchecked: the other field must hold the same T.
template <class T>
void Field<T>::copy(const AnyField& other) {
    m_value = static_cast<const Field&>(other).m_value;
    setModified(other.isModified());
}

template <class T>
void Field<T>::read(const Record& record, int column) {
    if constexpr (std::same_as<T, std::string>) {
        m_value = record.text(column);
    } else if constexpr (std::same_as<T, double>) {
        m_value = record.real(column);
    } else {
        // For a DateTime, 0 or a NULL column turns into the current time.
        m_value = static_cast<T>(record.integer(column));
    }
    setModified(false);
}

template <class T>
void Field<T>::bind(Statement& statement) const {
    if constexpr (std::same_as<T, DateTime>) {
        statement.bind(m_value.timeStamp());
    } else {
        statement.bind(m_value);
    }
}

template <class T>
void Field<T>::print(std::ostream& out) const {
    if constexpr (std::same_as<T, DateTime>) {
        out << m_value.timeStamp();
    } else {
        out << m_value;
    }
}

template class Field<bool>;
template class Field<int32_t>;
template class Field<int64_t>;
template class Field<uint64_t>;
template class Field<double>;
template class Field<std::string>;
template class Field<DateTime>;

}  // namespace litesql
