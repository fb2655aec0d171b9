/*
 * Checks which stored marks count as made by the running version: its plain text and its packed
 * form do, while an empty, shortened, lengthened or foreign one doesn't.
 */
#include "data/SaveVersion.h"

#include <gtest/gtest.h>

#include "framework/core/KorvelCommon.h"

namespace {

TEST(SaveVersion, KnowsItsOwnMarksOnly) {
    // The version is shared by the whole program, so it is put back at the end.
    const std::string before = std::exchange(KorvelCommon::m_application_version, "1.2.3");
    EXPECT_EQ(SaveVersion::pack(), "kaUxLjIuMw==") << "as devices have stored it";
    const std::string longName(40, 'x');
    KorvelCommon::m_application_version = longName;
    const std::string longMark = SaveVersion::pack();
    EXPECT_TRUE(SaveVersion::isCurrent(longMark));
    KorvelCommon::m_application_version = "1.2.3";
    for (const char* own : {"1.2.3", "kaUxLjIuMw=="}) {
        EXPECT_TRUE(SaveVersion::isCurrent(own)) << own;
    }
    for (const std::string& other : {std::string(), std::string("1.2"), std::string("1.2.3b"),
                                     std::string("kaUx"), longMark}) {
        EXPECT_FALSE(SaveVersion::isCurrent(other)) << other;
    }
    KorvelCommon::m_application_version = before;
}

}  // namespace
