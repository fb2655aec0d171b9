#pragma once

#include <string>

// An error in the log fails the test in which it is written, but for those that a living one of
// these expects: all of them, or those whose tag or text contains "part".
class ExpectedErrors {
public:
    explicit ExpectedErrors(std::string part = "");
    ~ExpectedErrors();
    ExpectedErrors(const ExpectedErrors&) = delete;
    ExpectedErrors& operator=(const ExpectedErrors&) = delete;

private:
    const std::string m_part;
};

// For the program's start.
void watchErrors();
// Whether the running test has failed, also by the log until now: for a process of its own, which
// ends before the test does.
bool hasTestFailed();
