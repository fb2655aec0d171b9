/*
 * Leads a player through the language popup, from the question to the list and on to the
 * confirmation, and checks the answer given to the callback. The fixture runs an empty scene,
 * open() puts a popup into it, and answer stays empty until the popup calls back. Outside the
 * first start the choice goes to a simulated server, whose reply decides whether it holds.
 */
#include "tests/kit/Screens.h"
#include "tests/kit/TestPhone.h"
#include "ui/popup/RZLanguagePopup.h"

#include "phone/Screen.h"
#include "tests/kit/NewPlayer.h"
#include "text/common.h"
#include "text/opening.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/RZScene.h"

namespace {

using namespace rzresource;

class LanguageScene : public RZScene<LanguageScene> {};

struct LanguagePopupTest : NewPlayer {
    LanguagePopupTest() {
        // Clears the director first, so that LanguageScene starts without an earlier screen.
        engine::Director::instance().reset();
        runScreen(new LanguageScene);
        phone.frame();
    }
    // The popup's callback writes to this fixture. This body runs before answer and the base class
    // are destroyed, so the screen goes first.
    ~LanguagePopupTest() override { engine::Director::instance().reset(); }

    RZLanguagePopup* open(bool isFirstStart) {
        // Several popups may be opened in one test, and an old answer would pass for a new one.
        answer.reset();
        RZLanguagePopup* popup = RZLanguagePopup::create();
        LanguageScene::current()->addChild(popup);
        popup->selectLanguage([this](RZLanguage::LANGUAGE_TYPE language) { answer = language; },
                              isFirstStart);
        phone.run(0.1);
        return popup;
    }

    std::optional<RZLanguage::LANGUAGE_TYPE> answer;
};

TEST_F(LanguagePopupTest, LeadsThereAndBack) {
    open(false);
    EXPECT_TRUE(comesToShow(opening::ASK_LANGUAGE_CHANGE));
    tap(common::YES_STR);
    EXPECT_TRUE(comesToShow(opening::SELCT_LANGUAGE));
    EXPECT_FALSE(isShown(opening::ASK_LANGUAGE_CHANGE));
    engine::Director::instance().keyBackClicked();
    phone.run(0.5);
    EXPECT_TRUE(comesToShow(opening::ASK_LANGUAGE_CHANGE));
    tap(common::NO_STR);
    // Saying no is an answer too. LANGUAGE_NONE differs from an empty optional, which means that
    // the popup has not called back yet.
    EXPECT_EQ(answer, RZLanguage::LANGUAGE_NONE);
}

TEST_F(LanguagePopupTest, AsksTheServerUnlessItIsTheFirstStart) {
    using Answer = GameServer::Answer;
    // On the first start the choice holds without any request. Otherwise one request is sent: "ok"
    // keeps French, "no" turns it into LANGUAGE_NONE, and 429 gives no answer until the message is
    // confirmed.
    const struct {
        bool isFirstStart;
        Answer reply;
        std::optional<RZLanguage::LANGUAGE_TYPE> answer;
        size_t requests;
    } kCases[] = {
        {true, {}, RZLanguage::LANGUAGE_FRENCH, 0},
        {false, {200, R"({"status":"ok"})"}, RZLanguage::LANGUAGE_FRENCH, 1},
        {false, {200, R"({"status":"no"})"}, RZLanguage::LANGUAGE_NONE, 1},
        // Too many changes today: the player reads so first.
        {false, {429}, std::nullopt, 1},
    };
    for (const auto& given : kCases) {
        SCOPED_TRACE(given.reply.status);
        server.answer("/users/set_display_locale.json", given.reply);
        RZLanguagePopup* popup = open(given.isFirstStart);
        popup->choose(RZLanguage::LANGUAGE_FRENCH);
        phone.run(0.5);
        tap(common::YES_STR);
        // Either outcome ends the wait, since with 429 no answer would come by itself.
        EXPECT_TRUE(phone.runUntil(
            [&] { return answer || isShown(opening::SELECT_LANGUAGE_ERROR_MESSAGE); }, 10));
        EXPECT_EQ(answer, given.answer);
        // Takes the requests away as well, so that the next case counts its own from zero.
        const std::vector<GameServer::Request> requests = server.takeRequests();
        ASSERT_EQ(requests.size(), given.requests);
        if (!requests.empty()) {
            EXPECT_EQ(requests[0].body, R"({"locale":"fr"})");
        }
        if (!answer) {
            // Confirming the message ends the 429 case with LANGUAGE_NONE.
            tap(common::OK_STR);
            EXPECT_EQ(answer, RZLanguage::LANGUAGE_NONE);
        }
        popup->removeFromParent();
    }
}

}  // namespace
