/*
 * Sells characters from the box and checks that the phone and the sample server agree afterwards
 * on how many are left, on the coins and on the number of requests. The fixture adds a crew of
 * five, a stack and a single one, and synchronises so that the phone knows them. chooseTwo() then
 * leads up to the last question, and the tests differ in how they answer it and in what the server
 * replies. The last test works on the selection without a screen.
 */
#include "scenes/character/CharacterSaleScene.h"

#include <gmock/gmock.h>

#include "data/character/CharacterSale.h"
#include "data/character/CharacterSelection.h"
#include "data/deck/DeckCharacters.h"
#include "data/deck/StoredCrews.h"
#include "db/models/user/ReinforceDisplayPositionModel.h"
#include "db/models/user/ShownFlags.h"
#include "db/models/user/UserCharacterFavoriteModel.h"
#include "tests/kit/TestPhone.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

constexpr const char* kSale = "POST /user_characters/sell/";

struct CharacterSaleTest : BoxTest {
    CharacterSaleTest() {
        ShownFlags::updateShowedSkillBookTipFlag(true);
        ShownFlags::updateShowedStatusPlusHelpFlag(true);
        // The crew is made of the first five.
        addCharacters(5);
        stack = addCharacter(12, R"({"quantity":5,"price":100})");
        single = addCharacter(7, R"({"price":50})");
        synchronise();
    }
    ~CharacterSaleTest() override {
        // This place is kept outside the fixture, so it is put back for the tests that follow.
        ReinforceDisplayPositionModel::setMaterialPageAndPosition(0, 1);
    }

    // Whoever is no longer in the box counts as 0, so a stack sold out needs no case of its own.
    int quantityOf(int64_t id) const {
        const auto character = CharacterBox::find(static_cast<uint64_t>(id));
        return character ? character->quantity : 0;
    }
    // Two of the stack of five.
    void chooseTwo() {
        // A new screen each time, so this can be called again within a test. It stops at the
        // question, before anything is sold.
        sale = show(new CharacterSaleScene);
        phone.run(1);
        lookTidy("sale");
        tap(158, 275);
        lookTidy("sale-quantity");
        tap(277, 254, 0.5);
        tap(277, 254, 0.5);
        tap("選択する");
        tap("決定");
        lookTidy("sale-confirm");
    }

    CharacterSaleScene* sale = nullptr;
    int64_t stack = 0;
    int64_t single = 0;
};

TEST_F(CharacterSaleTest, SellsPartOfAStack) {
    chooseTwo();
    tap("はい");
    EXPECT_TRUE(phone.runUntil([this] { return quantityOf(stack) == 3; }, 20));
    phone.run(1);
    look("sale-done");
    // Two at 100 each on top of the 1000 from the start.
    EXPECT_EQ(UserDataManager::getInstance().createUserData().getCoin(), 1200);
    EXPECT_EQ(server.userValue("current_money"), 1200);
    EXPECT_EQ(std::ranges::count(server.takePaths(), kSale), 1);
    EXPECT_TRUE(comesToShow("0/40"));
}

// The answer gets lost after the server has sold them, or the question before: it isn't sent again,
// and what is shown then is what the server says.
TEST_F(CharacterSaleTest, ShowsWhoIsLeftAfterALostReply) {
    using Connection = GameServer::Answer::Connection;
    // A failed sale keeps the choice, and the stack counts as one of the 40 although two of it are
    // chosen. After a sale that went through the choice is empty. The order matters: the first
    // case sells nothing, so the second still starts from five.
    const struct {
        const char* name;
        GameServer::Answer answer;
        int left;
        int coins;
        const char* chosen;
    } cases[] = {
        {"not carried out", {.status = 500, .times = 1}, 5, 1000, "1/40"},
        {"lost on its way back",
         {.connection = Connection::BreaksHalfway, .times = 1},
         3,
         1200,
         "0/40"},
    };
    for (const auto& [name, answer, left, coins, chosen] : cases) {
        SCOPED_TRACE(name);
        server.answer("/user_characters/sell/", answer);
        chooseTwo();
        tap("はい", 2);
        look("sale-lost");
        tap("ＯＫ", 3);  // the notice
        look(std::string("sale-after-loss-") + std::to_string(left));
        EXPECT_TRUE(comesToShow(chosen));
        EXPECT_EQ(quantityOf(stack), left);
        EXPECT_EQ(UserDataManager::getInstance().createUserData().getCoin(), coins);
        EXPECT_EQ(std::ranges::count(server.takePaths(), kSale), 1);
    }
}

TEST_F(CharacterSaleTest, WarnsOfLosingAStoredCrew) {
    // A stored crew uses the stack. The warning comes even though three of the five would be left.
    Deck crew;
    crew.setCharacterData(0, DeckCharacters().get(static_cast<uint64_t>(stack), -1));
    ASSERT_TRUE(StoredCrews::getInstance().add(crew));
    chooseTwo();
    EXPECT_TRUE(comesToShow("※※　警告　※※"));
    tap("いいえ");
    EXPECT_FALSE(sale->isBusy());
    tap("決定");
    // Yes to the warning only leads on to the usual question. Nothing is sold until that gets its
    // own yes.
    tap("はい");
    look("sale-after-warning");
    EXPECT_FALSE(isShown("※※　警告　※※"));
    EXPECT_EQ(quantityOf(stack), 5);
    tapText(phone, "はい");
    EXPECT_TRUE(phone.runUntil([this] { return quantityOf(stack) == 3; }, 20));
}

TEST_F(CharacterSaleTest, KeepsOutWhoMustStay) {
    UserCharacterFavoriteModel::insertIfNotExist(single);
    CharacterSelection selection(2);
    const auto record = [](int64_t id) { return CharacterBox::find(static_cast<uint64_t>(id)); };
    EXPECT_FALSE(isExpendable(*record(single)));
    UserCharacterFavoriteModel::deleteIfExist(single);
    EXPECT_TRUE(selection.add(record(stack), 4));
    EXPECT_TRUE(selection.add(record(single), 1));
    // The single one was the seventh to be added, so with ids in a row this is the first: for 7 it
    // gives 1.
    EXPECT_FALSE(selection.add(record(1 + single - 7), 1));  // two are enough
    EXPECT_EQ(selection.getNumber(*record(single)), 2);
    const SaleGains gains = getSaleGains(selection.getEntries());
    // Four of the stack at 100 and one at 50.
    EXPECT_EQ(gains.coins, 450);
    EXPECT_FALSE(selection.dropUnavailable());

    // Elsewhere the stack has shrunk, and the other one has become a favourite.
    UserCharacterFavoriteModel::insertIfNotExist(single);
    server.player()->changeCharacter(stack, {{"quantity", 3}});
    synchronise();
    // Four were chosen where only three are left, so the stack is dropped whole and not cut down
    // to three. The favourite goes too.
    EXPECT_TRUE(selection.dropUnavailable());
    EXPECT_TRUE(selection.getEntries().empty());
}

}  // namespace
