/*
 * Takes up to three files of each of three kinds from those that a battle uses, and expects a
 * fight without any one of them to report nothing.
 */
#include <gtest/gtest.h>

#include "tests/kit/ShownBattle.h"

namespace {

// A few of each kind; build/release/tests/withheld takes away one after the other.
TEST(WithheldFiles, ChangeNothingInABattle) {
    const std::set<std::string> files = filesOfBattle();
    for (const std::string kind : {".ssd", ".png", ".ogg"}) {
        std::vector<std::string> ofKind;
        std::ranges::copy_if(files, std::back_inserter(ofKind),
                             [&kind](const std::string& file) { return file.ends_with(kind); });
        constexpr size_t kTaken = 3;
        for (size_t i = 0; i < std::min(kTaken, ofKind.size()); ++i) {
            // Spreads the picks over the sorted names: of ten files it takes those at 0, 3 and 6.
            const std::string& file = ofKind[i * ofKind.size() / kTaken];
            EXPECT_EQ(fightWithout(file), "") << file;
        }
    }
}

}  // namespace
