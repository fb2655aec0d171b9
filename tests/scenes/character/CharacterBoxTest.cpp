#include <gmock/gmock.h>

#include "db/models/user/ReinforceDisplayPositionModel.h"
#include "db/models/user/ShownFlags.h"
#include "scenes/character/CharacterBoxScene.h"
#include "scenes/character/CharacterDetailScene.h"
#include "scenes/character/CharacterTagSelectScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/scene/ScreenEntries.h"

namespace {

struct CharacterBoxTest : BoxTest {
    using BoxTest::BoxTest;
    ~CharacterBoxTest() override { ReinforceDisplayPositionModel::setBasePageAndPosition(0, 1); }

    CharacterBoxLayer* open() {
        scene = show(new CharacterBoxScene);
        return find();
    }
    CharacterBoxLayer* find() const {
        for (const auto& child : scene->getBaseLayer()->getChildren()) {
            if (auto* const box = dynamic_cast<CharacterBoxLayer*>(child.get())) {
                return box;
            }
        }
        return nullptr;
    }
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
    look("box");
    EXPECT_THAT(untidyTexts(scene), testing::IsEmpty());
    tapSort();
    phone.run(1);
    look("box-orders");
    phone.tap(241, 305);  // by level
    phone.run(0.5);
    phone.tap(215, 366);  // to the filters
    phone.run(1);
    look("box-filters");
    phone.tap(58, 278);  // an attribute
    tapText(phone, "ＯＫ");
    phone.run(1);
    look("box-filtered");
    const size_t filtered = box->getListing().count();
    EXPECT_GT(filtered, 0u);
    EXPECT_LT(filtered, 30u);
    EXPECT_TRUE(std::ranges::is_sorted(levels(box, filtered), std::greater()));

    phone.tap(120, 325);  // the field for names
    phone.run(0.5);
    phone.enterText("ben");
    phone.run(1);
    look("box-searched");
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
    CharacterBoxLayer* const box =
        CharacterBoxLayer::addTo(*screen, {.characters = [&characters] { return characters; }});
    phone.run(1);
    for (int i = 0; i < 4; ++i) {
        phone.touchBegan(0, 160, 100);
        phone.touchMoved(0, 160, 220);
        phone.touchMoved(0, 160, 330);
        phone.touchEnded(0, 160, 330);
        phone.run(1);
    }
    const auto last = box->getListing().getPage(0).back();
    const CharacterDataLite above = *box->getListing().getPage(0)[50];
    ASSERT_TRUE(box->findIcon(above));
    const auto placeOfIcon = [&] {
        const engine::Node* const icon = box->findIcon(above);
        return icon ? icon->convertToWorldSpace({}).y : 0;
    };
    const float before = placeOfIcon();
    characters.insert(characters.end(), 30, last);
    box->refreshBelow();
    EXPECT_NEAR(placeOfIcon(), before, 0.1);
}

TEST_F(CharacterBoxTest, OpensAtOnceWithThousands) {
    addCharacters(5000);
    synchronise();
    CharacterBoxLayer* box = open();
    const double start = processorSeconds();
    box->refresh();
    const double opened = processorSeconds() - start;
    EXPECT_LT(opened, 0.1);
    EXPECT_EQ(box->getListing().pageCount(), 10u);

    // Page 4, somewhat down; there the close look comes back to.
    phone.tap(160 + 3 * 48, 365);
    phone.run(2);
    for (int i = 0; i < 5; ++i) {
        phone.touchBegan(0, 160, 120);
        for (int y = 120; y < 300; y += 20) {
            phone.touchMoved(0, 160, static_cast<float>(y));
            phone.frame();
        }
        phone.touchEnded(0, 160, 300);
        phone.run(1);
    }
    look("box-page");
    EXPECT_EQ(ReinforceDisplayPositionModel::s_basePage, 3u);
    const float height = ReinforceDisplayPositionModel::s_basePosition;
    EXPECT_LT(height, 0.99F);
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
    ScreenEntries::characterDetail.leadTo<CharacterDetailScene>();
    ShownFlags::updateShowedMultipleCharacterHelpFlag(true);
    ShownFlags::updateShowedExceedAttributeHelpFlag(true);
    addCharacters(700);
    synchronise();
    open();
    phone.tap(160 + 48, 365);  // page 2
    phone.run(2);
    phone.touchBegan(0, 160, 120);
    for (int y = 120; y < 300; y += 20) {
        phone.touchMoved(0, 160, static_cast<float>(y));
        phone.frame();
    }
    phone.touchEnded(0, 160, 300);
    phone.run(2);
    const float height = ReinforceDisplayPositionModel::s_basePosition;
    look("box-before-look");
    phone.tap(160, 200);
    ASSERT_TRUE(phone.runUntil([] { return isShown("キャラ詳細"); }, 20));
    phone.run(1.2);
    look("box-close-look");
    phone.tap(28, 452);
    ASSERT_TRUE(phone.runUntil([] { return isShown("キャラ一覧"); }, 20));
    phone.run(1);
    look("box-after-look");
    EXPECT_EQ(RZNormalScene::current(), scene);
    EXPECT_EQ(ReinforceDisplayPositionModel::s_basePage, 1u);
    EXPECT_FLOAT_EQ(ReinforceDisplayPositionModel::s_basePosition, height);
}

TEST_F(TryOutBoxTest, ChoosesSkillsAndWords) {
    ScreenEntries::characterTags.leadTo<CharacterTagSelectScene>();
    for (int kind = 1; kind <= 12; ++kind) {
        addCharacter(kind);
    }
    synchronise();
    const CharacterBoxLayer* const box = open();
    tapSort();
    phone.run(1);
    phone.tap(215, 366);
    phone.run(1);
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
    phone.tap(204, 244);  // unfolds special skills
    phone.run(0.5);
    look("box-skills");
    phone.tap(270, 214);  // and those that attack
    phone.run(0.5);
    look("box-skill-items");
    tapText(phone, "敵1体に大ダメージ");
    phone.run(0.5);
    look("box-skill-chosen");
    tapText(phone, "ＯＫ");
    phone.run(1);
    EXPECT_EQ(box->getListing().count(), 2u);

    tapSort();
    phone.run(1);
    for (int i = 0; i < 4; ++i) {
        scroll();
    }
    look("box-skill-arena");
}

}  // namespace
