/*
 * Follows the lessons of the dockyard from the gift of cola to the first raise, and from a new
 * ship to the crews that get it. Two flags of the tutorial's row steer them, one for the raise and
 * one for the advice about a new ship; note() sets both before the scene opens. followsUntil()
 * does what the lessons ask for until a condition holds, so a test names only the moments that
 * matter to it. What was given or paid is read from the server's figures, as these show whether
 * something happened twice.
 */
#include <gtest/gtest.h>

#include "data/deck/DeckManager.h"
#include "data/user/UserCurrencies.h"
#include "db/models/Rows.h"
#include "db/models/user/TutorialModel.h"
#include "scenes/ship/DockyardScene.h"
#include "scenes/ship/ShipLessons.h"
#include "scenes/ship/ShipPartsStock.h"
#include "scenes/world/WorldMapScene.h"
#include "tests/kit/LessonTaps.h"
#include "tests/scenes/deck/CrewTest.h"
#include "text/common.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/tutorial/LessonTargets.h"

namespace {

// How much cola the player sees.
int shownCola() {
    const auto* const stock =
        LessonTargets::findBelow<ShipPartsStock>(*engine::Director::instance().getRunningScene());
    const auto* const number = stock ? LessonTargets::findBelow<RZLabelAtlas>(*stock) : nullptr;
    return number ? std::stoi(number->getString().substr(1)) : 0;
}

// A player who comes to the dockyard for the first time.
struct ShipLessonsTest : CrewTest {
    // A raise left over from another test would come before the lessons, and the ship has to be at
    // level 1 for its first raise.
    ShipLessonsTest() {
        ShipRaise::forget();
        note(false, false);
        server.player()->ships[0]["level"] = 1;
        UserShipModel::updateOrInsertFromJson(JsonTree(server.player()->ships[0].dump()));
    }
    static void note(bool isTutorialEnd, bool isRecommendEnd) {
        TutorialModel row = TutorialModel::getRow();
        row.isShipTutorialEnd = isTutorialEnd;
        row.isShipRecommendEnd = isRecommendEnd;
        row.update();
    }
    // The ship goes to the server and into the game's rows, or one side would not know of the ship
    // that the lessons speak of.
    void addNewShip() {
        const sample::Json ship = {{"id", 3}, {"ship_id", 2}, {"level", 1}};
        server.player()->ships.push_back(ship);
        UserShipModel::updateOrInsertFromJson(JsonTree(ship.dump()));
    }
    int64_t parts() { return server.player()->figure("current_item_ship_enhance_quantity"); }

    // Where no lesson says what to tap, OK is tapped if there is one, and otherwise the middle of
    // the screen, which carries films and messages on.
    bool followsUntil(const std::function<bool()>& mark) {
        return followLessonsUntil(phone, mark, [this] {
            if (!tapText(phone, rzresource::common::OK_STR)) {
                phone.tap(160, 300);
            }
        });
    }
};

TEST_F(ShipLessonsTest, raiseTheFirstShipOnceThoughTheFirstTryFails) {
    show(new DockyardScene);
    ASSERT_TRUE(phone.runUntil([] { return findLesson() != nullptr; }, 20));
    ASSERT_TRUE(followsUntil([] { return lessonSays("コーラをプレゼント"); }));
    phone.run(0.6);
    look("ship-lesson-cola");
    ASSERT_TRUE(followsUntil([] { return lessonSays("「強化する」ボタンを"); }));
    phone.run(0.6);
    look("ship-lesson-button");
    ASSERT_TRUE(followsUntil([] { return lessonSays("「はい」をタッチして"); }));
    phone.run(0.6);
    look("ship-lesson-yes");
    // Taken after the gift and before the payment, so the difference at the end is the price of
    // the raise alone.
    const int64_t before = parts();
    // The game ends during the film. The next start goes on with it, and with the lesson.
    ASSERT_TRUE(followsUntil([this] { return server.player()->ships[0].at("level") == 2; }));
    // The server has raised the ship already, while the game still has to show it. Only in between
    // does the restart test anything.
    ASSERT_TRUE(phone.runUntil([] { return ShipRaise::exists(); }, 20));
    engine::Director::instance().reset();
    show(new DockyardScene);
    ASSERT_TRUE(followsUntil([] { return lessonSays("やったね！"); }));
    phone.run(0.6);
    look("ship-lesson-end");
    ASSERT_TRUE(followsUntil([] { return bool(TutorialModel::getRow().isShipTutorialEnd); }));
    EXPECT_EQ(server.player()->ships[0].at("level"), 2);
    // One level costs 3 parts. The level 2 and the single price show that the second start didn't
    // raise the ship again.
    EXPECT_EQ(parts(), before - 3);
}

TEST_F(ShipLessonsTest, canBeLeftWhereTheServerRefusesARaise) {
    server.answer("/ships/confirm", {.status = 400, .body = "{}"});
    show(new DockyardScene);
    ASSERT_TRUE(followsUntil([] { return isShown("タイトルへ戻る"); }));
    phone.run(0.6);
    look("ship-lesson-refused");
    // Trying again leads back to the lesson about the button, so the player isn't stuck in the
    // failed raise.
    tapText(phone, "リトライ");
    EXPECT_TRUE(phone.runUntil([] { return lessonSays("「強化する」ボタンを"); }, 5));
}

TEST_F(ShipLessonsTest, beginOnlyWhereHeCanDoWhatHeIsTold) {
    EXPECT_TRUE(ShipLessons::isDue());
    // Without parts he couldn't pay for the raise that the lesson demands, so it must wait
    // although its flag is still open.
    UserCurrencies::saveNormalShipParts(0);
    EXPECT_FALSE(ShipLessons::isDue());
}

TEST_F(ShipLessonsTest, teachToRaiseTheNewShipBeforeTheyLeadBack) {
    addNewShip();
    // The dockyard is pushed onto another screen, which stands for the crews, to see that the
    // lessons return to exactly this one.
    auto* const crews = show(new Screen);
    crews->pushScene(new DockyardScene(true));
    // The three waits fix the order: first the advice about the new ship is done, then the raise
    // is taught, and only then do the lessons lead back.
    ASSERT_TRUE(followsUntil([] { return bool(TutorialModel::getRow().isShipRecommendEnd); }));
    EXPECT_TRUE(followsUntil([] { return lessonSays("「強化する」ボタンを"); }));
    EXPECT_TRUE(followsUntil([&] { return RZNormalScene::current() == crews; }));
    EXPECT_TRUE(TutorialModel::getRow().isShipTutorialEnd);
}

TEST_F(ShipLessonsTest, giveColaOnce) {
    addNewShip();
    std::vector<int> seen;
    show(new DockyardScene);
    ASSERT_TRUE(followsUntil([&] {
        // Notes a number only when it differs from the last one. If the label were missing for a
        // moment, its 0 would get into the list and fail the test too.
        if (const int cola = shownCola(); seen.empty() || seen.back() != cola) {
            seen.push_back(cola);
        }
        return lessonSays("「強化する」ボタンを");
    }));
    const int all = static_cast<int>(parts());
    // The number begins without the 3 parts of the gift and changes once. Showing the full number
    // early, or adding the gift twice, would give another list.
    EXPECT_EQ(seen, (std::vector{all - 3, all}));
}

TEST_F(ShipLessonsTest, putANewShipIntoAllCrews) {
    addNewShip();
    // The lesson about the raise is marked as done, so only the advice about the new ship is left.
    note(true, false);
    const int64_t before = parts();
    show(new DockyardScene);
    ASSERT_TRUE(phone.runUntil([] { return lessonSays("やっぱ新しい船は"); }, 20));
    // Who closes the game here keeps the ships that he gives his crews later.
    EXPECT_TRUE(TutorialModel::getRow().isShipRecommendEnd);
    phone.run(0.6);
    look("ship-lesson-new");
    EXPECT_EQ(parts(), before + 3);
    // The new ship has the id 3, and the crew in use has it while the lesson is still speaking.
    EXPECT_EQ(DeckManager::getInstance().getActiveDeck().shipUniqueId, 3);
}

}  // namespace
