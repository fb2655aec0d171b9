/*
 * Checks that emptying all caches of one kind copes with a cache that creates another while the
 * round is running.
 */
#include "db/models/RowCache.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

struct Cache final : RowCache<Cache> {
    void empty() override {
        ++emptied;
        if (!next) {
            // The new Leaf belongs to the same RowCache<Cache> kind, so the set that emptyAll
            // walks grows under it.
            next = std::make_unique<Leaf>();
        }
    }

    struct Leaf final : RowCache<Cache> {
        void empty() override {}
    };
    int emptied = 0;
    std::unique_ptr<Leaf> next;
};

TEST(RowCache, EmptyingOneMayMakeAnother) {
    Cache first;
    Cache second;
    RowCache<Cache>::emptyAll();
    EXPECT_EQ(first.emptied, 1);
    EXPECT_EQ(second.emptied, 1);
}

}  // namespace
