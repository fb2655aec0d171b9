#pragma once

#include <gtest/gtest.h>

#include "framework/core/Clock.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/PlayerDatabase.h"

// Empty databases at a moment that stands still: a Wednesday, seven in the morning.
class MasterTest : public testing::Test {
protected:
    static constexpr int64_t kNow = 1'700'000'000;

    MasterTest() { Clock::hold(kNow * 1'000'000); }
    ~MasterTest() override { Clock::release(); }

    // Values for the columns "startAt, endAt".
    static std::string period(int64_t fromNow, int64_t toNow) {
        return std::to_string(kNow + fromNow) + "," + std::to_string(kNow + toNow);
    }
    inline static const std::string kAlways = "915116400, 915116400";  // never set

    PlayerDatabase m_player;
    MasterDatabases m_master;
};

// One column of some rows, for comparing.
template <class Rows, class Value, class Record, size_t place>
std::vector<Value> column(const Rows& rows, litesql::Field<Value, Record, place> Record::*field) {
    std::vector<Value> values;
    for (const auto& row : rows) {
        values.push_back(row.*field);
    }
    return values;
}
