#include "framework/database/LTDatabaseContainer.h"

#include <gtest/gtest.h>

namespace {

TEST(LTDatabaseContainerTest, splitsScriptsAtEmptyLines) {
    using Queries = std::vector<std::string>;
    const std::pair<std::string, Queries> cases[] = {
        {"A 1;\n\nB 2;\n", {"A 1;\n\n", "B 2;\n"}},
        {"A *\r\nFROM b;", {"A *FROM b;"}},
        {"AB\nx\nCD", {"ABCD"}},
        {"-- one\n-- two\nA -- kept\n-- three\n;\n", {"A -- kept;\n"}},
        {"-- only\n", {}},
        {"\n\n\nA;\n\n\n\n", {"A;\n\n"}},
        {std::string("A;\0B;", 5), {"A;"}},
    };
    for (const auto& [script, queries] : cases) {
        lussetBase::Database::LTDatabaseContainer container;
        container.addString(script);
        EXPECT_EQ(container.queries(), queries) << script;
    }
}

}  // namespace
