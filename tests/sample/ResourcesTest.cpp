/*
 * Checks that the sample's resources fit what the program asks of them. Pictures named in the
 * layout table must load, a character's files must appear once they are asked for, and ids in the
 * master data must lead to existing rows. The fixture provides the resources to each test, and the
 * first test also leaves a sheet of pictures to look at.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "db/master/MstCharacter.h"
#include "db/master/MstGasha.h"
#include "db/master/MstQuest.h"
#include "db/master/MstShip.h"
#include "engine/Sprite.h"
#include "framework/core/LTStorage.h"
#include "litesql/DataSource.h"
#include "net/stores/LocalDatabases.h"
#include "sample/resources/TableFile.h"
#include "sample/server/features/Battles.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Stage.h"

namespace {

using lussetBase::LTStorage;

struct ResourcesTest : testing::Test {
    const SampleResources resources;
};

TEST_F(ResourcesTest, hasThePicturesThatScreensName) {
    constexpr int kColumns = 5;
    constexpr int kCount = 50;
    // A set, so that a picture used by several layouts counts once.
    std::set<std::string> names;
    for (const auto& row : TableFile::read("src/ui/tables/layouts.tsv")) {
        const std::string name = row.text("image");
        if (name.ends_with(".png") && !name.ends_with(".ssd.png") &&
            name.find('%') == std::string::npos) {
            names.insert(name);
        }
    }
    Stage stage;
    engine::Scene* const scene = stage.scene();
    auto name = names.begin();
    for (int i = 0; i < kCount; ++i) {
        auto* const sprite = engine::Sprite::create(*name);
        ASSERT_TRUE(sprite) << *name;
        const engine::Size size = sprite->getContentSize();
        // Shrinks to fit 60 by 44 but doesn't enlarge: a picture of 120 by 44 gets min(1, 0.5, 1)
        // = 0.5.
        sprite->setScale(std::min({1.0f, 60 / size.width, 44 / size.height}));
        // Picture 7 stands in column 2 of row 1, at x = 32 + 128 = 160 and y = 456 - 48 = 408.
        sprite->setPosition({32.0f + i % kColumns * 64, 456.0f - i / kColumns * 48});
        scene->addChild(sprite);
        // Spreads the fifty over all names: with 120 of them the step is 2. Rounding down keeps
        // the iterator from passing the end.
        std::advance(name, names.size() / kCount);
    }
    EXPECT_TRUE(stage.picture()->saveToPng(picturePath("resources")));
}

TEST_F(ResourcesTest, givesCharactersOnlyToWhoeverAsksForThem) {
    const auto isThere = [](const char* name) {
        return LTStorage::exists(name, lussetBase::STORAGE_TEST) >= 0;
    };
    // The small picture is there from the beginning; the large one and the motions come with
    // loadNow().
    EXPECT_TRUE(isThere("character_0001_t1.png"));
    EXPECT_FALSE(isThere("character_0001_c1.png"));
    HeldResources held;
    EXPECT_TRUE(held.add(RESOURCE_CHARACTERS, 1));
    EXPECT_TRUE(held.loadNow());
    EXPECT_TRUE(isThere("character_0001_c1.png"));
    EXPECT_TRUE(isThere("motion_0001_wait.ssd"));
    // Asking for character 1 must not bring in character 2.
    EXPECT_FALSE(isThere("character_0002_c1.png"));
}

TEST_F(ResourcesTest, hasMasterDataThatHangsTogether) {
    // Has to come first, as the selects below read from this database.
    LocalDatabases::openMasterDatabase();
    using masterdb::MstCharacter;
    using masterdb3::MstQuest;
    const auto isCharacter = [](int64_t id) {
        return litesql::select<MstCharacter>(MstCharacter::ServerId == id).isExist();
    };
    const auto quests = litesql::select<MstQuest>().all();
    EXPECT_FALSE(quests.empty());
    for (const MstQuest& quest : quests) {
        SCOPED_TRACE(quest.questId);
        // A boss id of 0 or less stands for no boss.
        EXPECT_TRUE(quest.bossCharacterId <= 0 || isCharacter(quest.bossCharacterId));
        // The waves are made by the server's code, so this also catches enemies that it names but
        // the master data lacks.
        for (const sample::Json& wave : sample::makeEnemies(quest.questId)) {
            for (const sample::Json& enemy : wave.at("characters")) {
                EXPECT_TRUE(isCharacter(enemy.at("character_id"))) << enemy.at("character_id");
            }
        }
    }
    EXPECT_TRUE(litesql::select<masterdb9::MstShip>().isExist());
    EXPECT_TRUE(litesql::select<masterdb6::MstGasha>().isExist());
}

}  // namespace
