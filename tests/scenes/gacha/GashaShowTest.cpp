/*
 * Plays the show that follows a draw and checks that it ends however early it is skipped, and that
 * its labels don't cover each other. makeDrawn() turns a short description into the result of a
 * draw, begin() puts a show of it on the screen, and pull() works the cannon. The skipping tests
 * run frame by frame with a fixed time step, while the layout tests pull until the wanted text is
 * there and then measure it.
 */
#include "scenes/gacha/GashaShow.h"

#include <gmock/gmock.h>

#include "data/character/CharacterDataFactory.h"
#include "engine/AtlasLabel.h"
#include "phone/Screen.h"
#include "tests/kit/Numbers.h"
#include "tests/ui/frame/FrameTest.h"

namespace {

struct Show {
    const char* name = "";
    GashaType type = GashaType::Rare;
    std::vector<int> characters = {};
    int count = 1;
    bool hasOmens = false;
    int interval = 1;  // between the frames at which it is skipped
};

// Builds the result for a description. Even ids count as new, so of 5, 6 and 7 only 6 is. More
// than ten draws also fill the list, with nine of each character.
std::shared_ptr<Drawn> makeDrawn(const Show& what) {
    auto drawn = std::make_shared<Drawn>();
    drawn->count = what.count;
    for (const int id : what.characters) {
        drawn->characters.push_back(
            {.character = CharacterDataFactory::createCharacterDataFromMasterData(id),
             .isNew = id % 2 == 0});
        EXPECT_TRUE(drawn->characters.back().character);
        if (what.count > 10) {
            drawn->list.push_back({id, 9, id % 2 == 0});
        }
    }
    // The names lead to no files, so the show has to get by without these animations. The last
    // character gets a wall and a poster as well, which is why omens need at least one character.
    if (what.hasOmens) {
        drawn->omens = {{"nowhere_1.ssd", "nowhere_2.ssd"},
                        {"nowhere_3.ssd"},
                        {"nowhere_4.ssd"},
                        {"nowhere_5.ssd"},
                        {"nowhere_6.ssd"}};
        drawn->characters.back().wall = "nowhere_7.ssd";
        drawn->characters.back().poster = "nowhere.png";
    }
    return drawn;
}

struct GashaShowTest : FrameTest {
    GashaShowTest() {
        addSampleRows();
        screen = show(new Screen);
    }
    // Can be called again for another show: the flag is reset before the new one is created, and
    // emplace drops the resources held for the previous one. Details are passed over at once.
    void begin(const std::shared_ptr<const Drawn>& drawn, GashaType type) {
        hasEnded = false;
        screen->getBaseLayer()->addChild(
            GashaShow::create({.drawn = drawn,
                               .type = type,
                               .resources = resources.emplace(),
                               .showDetail = [](const CharacterDataDetail&,
                                                const std::function<void()>& then) { then(); },
                               .finished = [this] { hasEnded = true; }}));
    }
    // The cannon, all at once.
    void pull() {
        phone.touchBegan(0, 160, 210);
        phone.touchMoved(0, 160, 10);
        phone.touchEnded(0, 160, 10);
    }

    Screen* screen;
    std::optional<HeldResources> resources;
    bool hasEnded = false;
};

struct SkippedShowTest : GashaShowTest, testing::WithParamInterface<Show> {
    SkippedShowTest() {
        screen->getBaseLayer()->setVisible(false);  // it would take minutes
        // Each frame counts as a sixth of a second, so a show needs few frames.
        engine::Director::instance().setFixedDelta(1.0f / 6);
    }
    // From a frame on the player pulls and taps as fast as he can. Answers how many frames it took.
    int play(const std::shared_ptr<const Drawn>& drawn, int tapsFrom) {
        // The most frames a show may take, 100 seconds of its time. One that hasn't ended by then
        // is taken as stuck and answered with -1.
        constexpr int kMost = 600;
        begin(drawn, GetParam().type);
        int frames = 0;
        for (; !hasEnded && frames < kMost; ++frames) {
            if (frames >= tapsFrom) {
                pull();
                // Beside a long list, which keeps its touches.
                phone.touchBegan(0, 160, 140);
                phone.touchEnded(0, 160, 140);
            }
            phone.frame();
        }
        return hasEnded ? frames : -1;
    }
};

TEST_P(SkippedShowTest, endsWheneverItIsSkipped) {
    const auto drawn = makeDrawn(GetParam());
    // The first play, skipped from frame 20, gives the length. It bounds the frames from which the
    // skipping is then tried, so that it begins in every part of the show.
    const int whole = play(drawn, 20);
    ASSERT_GT(whole, 0);
    // With an interval of 7 the plays are skipped from frames 0, 7, 14 and so on. The first one
    // that doesn't end stops the test and names its frame.
    for (int tapsFrom = 0; tapsFrom < whole; tapsFrom += GetParam().interval) {
        ASSERT_GT(play(drawn, tapsFrom), 0) << "tapped from frame " << tapsFrom;
    }
}

// The cases run from an empty result to a long list. The last one tries only every seventh frame,
// which keeps the number of plays down. The names become part of the tests' names, so they hold
// letters only.
INSTANTIATE_TEST_SUITE_P(All, SkippedShowTest,
                         testing::Values(Show{.name = "nobody"},
                                         Show{.name = "one", .characters = {5}},
                                         Show{.name = "twoOfTenWithoutAnimations",
                                              .characters = {5, 6},
                                              .count = 10,
                                              .hasOmens = true},
                                         Show{.name = "manyForPoints",
                                              .type = GashaType::Friends,
                                              .characters = {5, 6, 7},
                                              .count = 30,
                                              .interval = 7}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(GashaShowTest, aListOfManyDrawnLeavesRoomForItsTitle) {
    begin(makeDrawn({.characters = {5, 6, 7, 8, 9}, .count = 30}), GashaType::Friends);
    // Pulls on each try, so the show is hurried along until the list's title appears.
    const auto isListed = [this] {
        pull();
        return isShown("30回 連続結果");
    };
    ASSERT_TRUE(phone.runUntil(isListed, 30));
    phone.run(0.5);
    look("gacha-many");
    const auto first = placeOf("フウカ");
    ASSERT_TRUE(first);
    constexpr float kHalfRow = 30;
    // Heights grow upwards here. The place is the middle of the first row, so half a row is added
    // to reach its upper edge, which must stay below the title.
    EXPECT_LT(first->y + kHalfRow, placeOf("30回 連続結果")->y);
}

TEST_F(GashaShowTest, coinsOfATenDrawLieAboveItsCounter) {
    const auto drawn = makeDrawn({.characters = {5, 6}, .count = 10});
    // Added before the show begins: three coins for each draw give the "*3" looked for below.
    drawn->coinType = 1;
    drawn->coinsForEach = 3;
    begin(drawn, GashaType::Rare);
    const engine::Node* counter = nullptr;
    // Looks before it pulls, as a pull after the counter has appeared could skip the very moment
    // to be measured. The counter reads "1/2" because two characters are presented, although ten
    // were drawn.
    const auto isPresented = [&] {
        counter = findNumber(*screen, "1/2");
        if (!counter) {
            pull();
        }
        return counter != nullptr;
    };
    ASSERT_TRUE(phone.runUntil(isPresented, 30));
    const engine::Node* const coins = findNumber(*screen, "*3");
    ASSERT_TRUE(coins);
    // The boards that carry the labels are compared, not the labels, since boards could overlap
    // while their texts still stand apart.
    const auto boardOf = [](const engine::Node* label) {
        return label->getParent()->getBoundingBox();
    };
    EXPECT_FALSE(boardOf(counter).intersects(boardOf(coins)));
}

}  // namespace
