#pragma once

#include <stdexcept>
#include <string>

namespace litesql {

// Base of all errors of this layer.
class Except : public std::runtime_error {
public:
    explicit Except(const std::string& text, bool isDamaged = false)
        : std::runtime_error(text), m_isDamaged(isDamaged) {}

    // Whether the file is no database or a damaged one, as opposed to busy, full or unreachable.
    bool isDamaged() const { return m_isDamaged; }

private:
    bool m_isDamaged;
};

// One row was wanted and there is none.
class NotFound : public Except {
public:
    NotFound() : Except("") {}
};

// A database could not be opened.
class DatabaseError : public Except {
public:
    explicit DatabaseError(const std::string& text, bool isDamaged = false)
        : Except("DatabaseError: " + text, isDamaged) {}
};

// A statement failed.
class SQLError : public Except {
public:
    SQLError(const std::string& text, bool isDamaged) : Except("SQLError: " + text, isDamaged) {}
};

}  // namespace litesql
