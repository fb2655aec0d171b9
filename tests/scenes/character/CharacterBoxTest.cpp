/*
 * Opens the box of characters, taps and drags at fixed places of the screen and checks what is
 * listed and where the list stands. The usual order is to add characters, call synchronise() and
 * then open(). Page and height are kept in static fields of ReinforceDisplayPositionModel, which
 * outlast a scene; the tests read them there, and the destructor sets them back to page 0 and
 * height 1. TryOutBoxTest does the same with the sample rows.
 */
#include <gmock/gmock.h>

#include "db/models/user/ReinforceDisplayPositionModel.h"
#include "db/models/user/ShownFlags.h"
#include "scenes/character/CharacterBoxScene.h"
#include "tests/kit/BestSeconds.h"
#include "tests/scenes/character/BoxTest.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/tutorial/LessonTargets.h"

namespace {

struct CharacterBoxTest : BoxTest {
    using BoxTest::BoxTest;
    ~CharacterBoxTest() override { ReinforceDisplayPositionModel::setBasePageAndPosition(0, 1); }

    // Shows a new scene each time, so a box from an earlier call must no longer be used.
    CharacterBoxLayer* open() {
        scene = show(new CharacterBoxScene);
        return LessonTargets::findBelow<CharacterBoxLayer>(*scene->getBaseLayer());
    }
    // Looks at the first page only, so count must not be greater than what that page holds.
    static std::vector<int> levels(const CharacterBoxLayer* box, size_t count) {
        std::vector<int> found;
        for (const auto& character : box->getListing().getPage(0).first(count)) {
            found.push_back(character->level);
        }
        return found;
    }
    void tapSort() { phone.tap(282, 401); }

    CharacterBoxScene* scene = nullptr;
};

TEST_F(CharacterBoxTest, IsSortedFilteredAndSearched) {
    addCharacters(30);
    synchronise();
    CharacterBoxLayer* box = open();
    lookTidy("box");
    tapSort();
    phone.run(1);
    look("box-orders");
    tap(241, 305, 0.5);  // by level
    tap(215, 366);       // to the filters
    look("box-filters");
    phone.tap(58, 278);  // an attribute
    tap("ＯＫ");
    look("box-filtered");
    const size_t filtered = box->getListing().count();
    EXPECT_GT(filtered, 0u);
    EXPECT_LT(filtered, 30u);
    // Highest level first; neighbours of the same level are fine.
    EXPECT_TRUE(std::ranges::is_sorted(levels(box, filtered), std::greater()));

    tap(120, 325, 0.5);  // the field for names
    phone.enterText("ben");
    phone.run(1);
    look("box-searched");
    // Small letters have to find "Ben". Each attribute has kinds of both names, such as Ben2 and
    // Anna7 for attribute 3, so the search must leave fewer than the filter alone.
    EXPECT_LT(box->getListing().count(), filtered);
    // It opens the same way, but nobody is searched any more.
    box = open();
    EXPECT_EQ(box->getListing().count(), filtered);
}

TEST_F(CharacterBoxTest, StaysWhereAStackOpens) {
    addCharacters(60);
    synchronise();
    LiteCharacterList characters = CharacterBox::all();
    auto* const screen = show(new Screen);
    // The layer asks a function for its characters, so the test can change the list behind it and
    // open a stack by hand.
    CharacterBoxLayer* const box =
        CharacterBoxLayer::addTo(*screen, {.characters = [&characters] { return characters; }});
    phone.run(1);
    for (int i = 0; i < 4; ++i) {
        drag({160, 100}, {160, 330});
        phone.run(1);
    }
    const auto last = box->getListing().getPage(0).back();
    // A copy, as the listing may be built anew by the refresh while the test still needs to find
    // this character.
    const CharacterDataLite above = *box->getListing().getPage(0)[50];
    ASSERT_TRUE(box->findIcon(above));
    const auto placeOfIcon = [&] {
        const engine::Node* const icon = box->findIcon(above);
        // A missing icon gives 0, which is far from the old place, so losing the icon fails the
        // check too.
        return icon ? icon->convertToWorldSpace({}).y : 0;
    };
    const float before = placeOfIcon();
    // Thirty copies of the page's last character go to the end of the list, as if a stack had
    // opened there. The icon further up may move by no more than 0.1.
    characters.insert(characters.end(), 30, last);
    box->refreshBelow();
    EXPECT_NEAR(placeOfIcon(), before, 0.1);
}

TEST_F(CharacterBoxTest, OpensAtOnceWithThousands) {
    addCharacters(5000);
    synchronise();
    CharacterBoxLayer* box = open();
    const double opened = bestSeconds([&] { box->refresh(); }, 1);
    EXPECT_LT(opened, 0.1);
    // 5000 characters on 10 pages make 500 a page.
    EXPECT_EQ(box->getListing().pageCount(), 10u);

    // Page 4, somewhat down; there the close look comes back to.
    tap(160 + 3 * 48, 365, 2);
    for (int i = 0; i < 5; ++i) {
        drag({160, 120}, {160, 300});
        phone.run(1);
    }
    look("box-page");
    EXPECT_EQ(ReinforceDisplayPositionModel::s_basePage, 3u);
    const float height = ReinforceDisplayPositionModel::s_basePosition;
    // Height 1 is the top, so a smaller value proves that the drags have moved the list.
    EXPECT_LT(height, 0.99F);
    // Stands for the return from a close look; the refresh it may cause must leave page and height
    // as they were.
    scene->callbackFromPopScene();
    phone.run(0.5);
    EXPECT_EQ(ReinforceDisplayPositionModel::s_basePage, 3u);
    EXPECT_FLOAT_EQ(ReinforceDisplayPositionModel::s_basePosition, height);
    RecordProperty("opened", std::to_string(opened));
    std::cout << "opened in " << opened << " s\n";
}

struct TryOutBoxTest : CharacterBoxTest {
    TryOutBoxTest() : CharacterBoxTest(Kinds::OfTheTryOut) {}
};

TEST_F(TryOutBoxTest, StaysWhereItWasDuringACloseLook) {
    // Marks both helps as already shown, so that they don't lie over the box and take the taps.
    ShownFlags::updateShowedMultipleCharacterHelpFlag(true);
    ShownFlags::updateShowedExceedAttributeHelpFlag(true);
    // More than the 500 of one page, so that there is a second to turn to.
    addCharacters(700);
    synchronise();
    open();
    tap(160 + 48, 365, 2);  // page 2
    drag({160, 120}, {160, 300});
    phone.run(2);
    const float height = ReinforceDisplayPositionModel::s_basePosition;
    look("box-before-look");
    phone.tap(160, 200);
    ASSERT_TRUE(comesToShow("キャラ詳細", 1.2));
    look("box-close-look");
    phone.tap(28, 452);
    ASSERT_TRUE(comesToShow("キャラ一覧", 1));
    look("box-after-look");
    // The scene from before must be back, not a new one that merely looks the same.
    EXPECT_EQ(RZNormalScene::current(), scene);
    EXPECT_EQ(ReinforceDisplayPositionModel::s_basePage, 1u);
    EXPECT_FLOAT_EQ(ReinforceDisplayPositionModel::s_basePosition, height);
}

TEST_F(TryOutBoxTest, ChoosesSkillsAndWords) {
    for (int kind = 1; kind <= 12; ++kind) {
        addCharacter(kind);
    }
    synchronise();
    const CharacterBoxLayer* const box = open();
    tapSort();
    phone.run(1);
    tap(215, 366);
    // The finger moves by 10 in each frame and then rests before it is lifted, so that the list
    // stops with it and the taps that follow hit their places.
    const auto scroll = [this] {
        phone.touchBegan(0, 160, 160);
        for (int y = 160; y <= 300; y += 10) {
            phone.touchMoved(0, 160, static_cast<float>(y));
            phone.frame();
        }
        phone.run(0.3);
        phone.touchEnded(0, 160, 300);
        phone.run(1);
    };
    scroll();
    tap(204, 244, 0.5);  // unfolds special skills
    look("box-skills");
    tap(270, 214, 0.5);  // and those that attack
    look("box-skill-items");
    tap("敵1体に大ダメージ", 0.5);
    look("box-skill-chosen");
    tap("ＯＫ");
    // Two of the twelve kinds have this skill in the sample rows, so the number has to follow if
    // those rows change.
    EXPECT_EQ(box->getListing().count(), 2u);

    tapSort();
    phone.run(1);
    for (int i = 0; i < 4; ++i) {
        scroll();
    }
    look("box-skill-arena");
}

}  // namespace
