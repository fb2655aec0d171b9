/*
 * Shows the home screen with three owned characters and checks swiping, the back key and the
 * choice of a character for a place. The constructor fills the master rows and the owned
 * characters before CharacterBox loads them, and makes the home entry lead to MyPageScene.
 * putOnHome() saves places by way of the server's answer, and comeHome() waits until the deck is
 * there.
 */
#include "app/home/CharacterMenuLayer.h"
#include "app/home/DeckEditCharacterSelectScene.h"
#include "app/home/MyPageDeckLayer.h"
#include "app/home/MyPageScene.h"
#include "data/character/CharacterBox.h"
#include "data/character/HomeCharacters.h"
#include "db/master/MstCharacter.h"
#include "db/models/user/UserCharacterModel.h"
#include "framework/json/JsonTree.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/frame/FooterOverlay.h"

namespace {

class HomeTest : public FrameTest {
protected:
    HomeTest() {
        addRows<masterdb::MstCharacter>("serverId, name, maxLevel",
                                        "(1, 'Ann', 9), (2, 'Ben', 9), (3, 'Cid', 9)");
        for (const char* character : {"{'id':11,'character_id':1}", "{'id':12,'character_id':2}",
                                      "{'id':13,'character_id':3}"}) {
            UserCharacterModel::updateOrInsertFromJson(Json(character));
        }
        // Drops what an earlier test has loaded; the loading that follows has to find the rows
        // added above.
        CharacterBox::clear();
        CharacterBox::startLoading();
        ScreenEntries::home.leadTo<MyPageScene>();
        FooterOverlay::setMaker(FOOTER_OVERLAY_CHARACTER, CharacterMenuLayer::create);
    }
    ~HomeTest() override { CharacterBox::clear(); }

    MyPageScene* comeHome(ScreenEntries::CREATE_FROM from = ScreenEntries::CREATE_FROM_SCREEN) {
        auto* home = show(new MyPageScene(from));
        EXPECT_TRUE(phone.runUntil([&] { return home->getHome()->getDeck() != nullptr; }, 10));
        phone.run(1);
        return home;
    }
    // What the server says after a change.
    void putOnHome(const std::string& bonuses = "") {
        // The server counts positions from 1 and leaves out empty ones: positions 1, 2 and 4
        // become the places {11, 12, 0, 13, 0}, where 0 is an empty place.
        server.answer("/user_mypage_characters/update",
                      {200, R"({"user_characters":[{"position":1,"user_character_id":11},
                                {"position":2,"user_character_id":12},
                                {"position":4,"user_character_id":13}])" +
                                bonuses + "}"});
        EXPECT_EQ(run([&](AsyncCallback done) {
                      saveHomePlaces(agent, {11, 12, 0, 13, 0}, std::move(done));
                  }),
                  ASYNC_RESULT_SUCCESS);
        EXPECT_EQ(getHomePlaces(), (HomePlaces{11, 12, 0, 13, 0}));
    }
};

TEST_F(HomeTest, fingersTurnToTheNextCharacter) {
    putOnHome();
    const MyPageDeckLayer* deck = comeHome()->getHome()->getDeck();
    EXPECT_EQ(deck->getCurrentPlace(), 0);
    look("home");
    const struct {
        float fromX, toX;
        int place;
    } swipes[] = {{200, 120, 3}, {200, 120, 1}, {120, 200, 3}, {160, 165, 3}};
    // Each swipe starts where the one before ended. Swiping left goes from 0 to 3 to 1, so the
    // order on the screen is not that of the numbers, and the empty places 2 and 4 are passed
    // over. Swiping right leads from 1 back to 3. The last one moves 5 points, too little to turn.
    for (const auto& swipe : swipes) {
        phone.touchBegan(0, swipe.fromX, 250);
        phone.run(0.1);
        phone.touchMoved(0, swipe.toX, 250);
        phone.run(0.1);
        phone.touchEnded(0, swipe.toX, 250);
        phone.run(1);
        EXPECT_EQ(deck->getCurrentPlace(), swipe.place);
    }
}

TEST_F(HomeTest, theBackKeyClosesPopupsAndThenAsksToEnd) {
    const MyPageScene* home = comeHome();
    phone.tap(22, 299);
    phone.run(1);
    EXPECT_TRUE(home->isShowingPopup()) << "the characters to change";
    look("home-edit");
    phone.backKey();
    phone.run(1);
    EXPECT_FALSE(home->isShowingPopup());
    // With no popup left to close, the same key now asks about ending the game.
    phone.backKey();
    phone.run(1);
    EXPECT_TRUE(home->isShowingPopup()) << "whether to end the game";
}

TEST_F(HomeTest, aChosenCharacterTakesItsPlace) {
    putOnHome();
    show(new DeckEditCharacterSelectScene(2));
    phone.run(1);
    look("home-select");
    // Throws away the requests made so far, so that the check below sees just those of the tap.
    server.takePaths();
    // All stand on the screen already.
    phone.tap(36, 345);
    phone.run(1);
    EXPECT_TRUE(server.takePaths().empty());
    // Number 14 is a second copy of character 1. It has no place on the home yet, though 11, of
    // the same character, has one.
    UserCharacterModel::updateOrInsertFromJson(Json("{'id':14,'character_id':1}"));
    CharacterBox::update({14});
    show(new DeckEditCharacterSelectScene(2));
    phone.run(1);
    phone.tap(222, 345);
    EXPECT_TRUE(phone.runUntil([] { return RZScene<MyPageScene>::current() != nullptr; }, 10));
    // One tap saves once, and the home screen comes back without any other request.
    EXPECT_EQ(server.takePaths(), std::vector<std::string>{"POST /user_mypage_characters/update"});
}

}  // namespace
