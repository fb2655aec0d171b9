/*
 * Fills the box beyond its places and checks what the player is told, then buys places under good,
 * lost and unreadable replies. The limits are set on the server and reach the phone by
 * synchronise(), so a test that changes them or adds characters has to call it before showing a
 * screen.
 */
#include <gmock/gmock.h>

#include "scenes/character/FullBoxScene.h"
#include "scenes/character/LargerBoxScene.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"
#include "text/chara_box_max.h"

namespace {

constexpr const char* kExecute = "POST /increase_max_character_totals/execute.json";

struct FullBoxTest : BoxTest {
    FullBoxTest() {
        addCharacters(12);
        synchronise();
        // Twelve characters in 10 places: the box is over by two from the start.
        setPlaces(10, 30);
    }
    void setPlaces(int now, int most) {
        server.setUserValue("max_character_total", now);
        server.setUserValue("max_character_total_upper_limit", most);
        server.setUserValue("allowable_max_character_total_upper_limit", 5);
        synchronise();
    }
    static RZSceneBase* comeBack() { return new Screen; }
    static int places() {
        return UserDataManager::getInstance().createUserData().getMaxHoldCardNum();
    }
};

TEST_F(FullBoxTest, SaysWhatIsBlockedAndLetsGachasDraw) {
    const std::string blocked = rzresource::chara_box_max::LINE_4_GASHA;
    show(new FullBoxScene({.rule = BoxRules::gacha, .comeBack = comeBack}));
    lookTidy("full-box");
    EXPECT_TRUE(comesToShow(blocked));
    EXPECT_FALSE(isShown("仲間を探す"));
    // With a way to draw, being over by two doesn't block a gacha. After ten more there are 22 for
    // 10 places, and it is blocked all the same.
    show(new FullBoxScene({.rule = BoxRules::gacha, .comeBack = comeBack, .draw = comeBack}));
    lookTidy("full-box-gacha");
    EXPECT_FALSE(isShown(blocked));
    EXPECT_TRUE(comesToShow("仲間を探す"));
    addCharacters(10);
    synchronise();
    show(new FullBoxScene({.rule = BoxRules::gacha, .comeBack = comeBack, .draw = comeBack}));
    EXPECT_TRUE(comesToShow(blocked)) << "over by too many";
    tapText(phone, "拡張する");
    EXPECT_TRUE(comesToShow("キャラ一覧を拡張しますか？"));
}

TEST_F(FullBoxTest, SellsPlacesOnce) {
    using Connection = GameServer::Answer::Connection;
    const struct {
        const char* name;
        GameServer::Answer answer;
        bool hasNotice;
    } cases[] = {
        {"well", {.times = 1}, false},
        {"lost on its way back", {.connection = Connection::BreaksHalfway, .times = 1}, true},
        {"unreadable", {.body = "<html>", .times = 1}, false},
    };
    for (const auto& [name, answer, hasNotice] : cases) {
        SCOPED_TRACE(name);
        // Read anew in each round, since the purchases add up: 10 places become 15, then 20.
        const int before = places();
        const double jewels = server.userValue("dpoint");
        server.answer("/increase_max_character_totals/execute.json", answer);
        show(new LargerBoxScene(comeBack));
        phone.run(1);
        lookTidy("larger-box");
        tap("はい");
        lookTidy("larger-box-confirm");
        tap("はい", 2);
        if (hasNotice) {
            look("larger-box-lost");
            // The server has already sold the places when the reply breaks off. The retry must not
            // buy again, so five more places for one jewel is all that may have changed.
            tap("リトライ", 2);
        }
        look("larger-box-done");
        if (std::string(name) != "unreadable") {
            EXPECT_EQ(places(), before + 5);
            EXPECT_EQ(server.userValue("dpoint"), jewels - 1);
        }
        // Whatever became of an unreadable reply, the phone has to end up with the server's
        // number.
        EXPECT_EQ(server.userValue("max_character_total"), places());
    }
}

}  // namespace
