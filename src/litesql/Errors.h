#pragma once

#include <stdexcept>
#include <string>

namespace litesql {

enum class Fault {
    Passing,  // the file is busy, full or unreachable
    Misfit,   // the statement doesn't fit the tables or their rows
    Damaged,  // the file is no database or a damaged one
};

// Base of all errors of this layer.
class Except : public std::runtime_error {
public:
    explicit Except(const std::string& text, Fault fault = Fault::Passing)
        : std::runtime_error(text), m_fault(fault) {}

    Fault fault() const { return m_fault; }

private:
    Fault m_fault;
};

// One row was wanted and there is none.
class NotFound : public Except {
public:
    NotFound() : Except("") {}
};

// A database could not be opened.
class DatabaseError : public Except {
public:
    explicit DatabaseError(const std::string& text, Fault fault = Fault::Passing)
        : Except("DatabaseError: " + text, fault) {}
};

// A statement failed.
class SQLError : public Except {
public:
    SQLError(const std::string& text, Fault fault) : Except("SQLError: " + text, fault) {}
};

}  // namespace litesql
