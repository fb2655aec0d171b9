/*
 * Plays the home screen on a simulated phone, against a server whose answers the tests set, and
 * checks what taps, swipes and the back key lead to. The fixture writes three characters and
 * unlocks categories 1 to 11, and comeHome shows the screen and waits for its deck. Some tests
 * lead a way out to an empty scene, whose current() then tells that the way was taken. The clock,
 * the server's time, the tutorial's progress and several managers live outside the fixture, so a
 * change made in one test can reach the next.
 */
#include "app/boot/InitializeScene.h"
#include "data/boardgame/BoardExpedition.h"
#include "data/boardgame/BoardRecord.h"
#include "data/boardgame/MapGameEventDataManager.h"
#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/HomeCharacters.h"
#include "data/deck/DeckManager.h"
#include "data/trail/TrailGuides.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/HeldBack.h"
#include "db/master/MstCharacter.h"
#include "db/master/MstGreatFeast.h"
#include "db/master/MstMapGameEvent.h"
#include "db/master/MstUnlockLevel.h"
#include "db/master/MstZurovezEraroGp.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "db/models/master/coop/MstCoopAdventureModel.h"
#include "db/models/user/AppInformationModel.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/models/user/UserCharacterModel.h"
#include "db/user/AppInformation.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"
#include "framework/core/Clock.h"
#include "framework/core/LTDateTime.h"
#include "framework/core/TextFormat.h"
#include "framework/core/UtilityForDateTime.h"
#include "framework/json/JsonTree.h"
#include "litesql/DataSource.h"
#include "phone/Screen.h"
#include "scenes/home/AdventureKey.h"
#include "scenes/home/ArenaTimes.h"
#include "scenes/home/CurrentEvents.h"
#include "scenes/home/DeckEditCharacterSelectScene.h"
#include "scenes/home/MyPageDeckLayer.h"
#include "scenes/home/MyPageScene.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/LessonTaps.h"
#include "tests/kit/Numbers.h"
#include "tests/kit/ShownPictures.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/UnreadableTable.h"
#include "tests/ui/frame/FrameTest.h"
#include "text/common.h"
#include "ui/frame/FooterOverlay.h"
#include "ui/frame/FooterPanel.h"
#include "ui/scene/BootEntry.h"
#include "ui/scene/WaysOut.h"
#include "ui/tutorial/LessonTargets.h"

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
        // The box is loaded after the rows are written, so that it can find the characters 11 to
        // 13.
        CharacterBox::clear();
        CharacterBox::startLoading();
        // No lock should stand in the way of the tests; one that is about a lock takes its
        // category away again.
        for (int category = 1; category <= 11; ++category) {
            TutorialContentLockUtility::setUnlockContentCategory(
                MstUnlockLevelModel::UNLOCK_CATEGORY(category));
        }
    }
    ~HomeTest() override { CharacterBox::clear(); }

    // Waits for the deck because tests use it at once. The check is an EXPECT, since a fatal
    // assertion can't stand in a function that returns a value.
    MyPageScene* comeHome(ScreenEntries::CREATE_FROM from = ScreenEntries::CREATE_FROM_SCREEN) {
        auto* home = show(new MyPageScene(from));
        EXPECT_TRUE(phone.runUntil([&] { return home->getHome()->getDeck() != nullptr; }, 10));
        phone.run(1);
        return home;
    }
    // What the server says after a change.
    void putOnHome(const std::string& bonuses = "") {
        // The server counts positions from 1, while HomePlaces is indexed from 0 and holds 0 where
        // nobody stands: the positions 1, 2 and 4 become {11, 12, 0, 13, 0}. The text in bonuses
        // has to begin with a comma, because it is put behind the array within the same object.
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

// A new player is led through a menu that closes for nobody.
TEST_F(HomeTest, theBackKeyKeepsTheGuidedMenuOpen) {
    TutorialProgress::set(TutorialProgress::kWorldMap);
    // The way to the world map ends at a plain Screen, and its appearance below is the sign that
    // the lesson went through.
    ScreenEntries::worldMap.leadTo<Screen>();
    const MyPageScene* home = comeHome();
    const FooterOverlays& overlays = home->getCommonMenu()->getFooter().getOverlays();
    ASSERT_TRUE(tapText(phone, rzresource::common::OK_STR));
    ASSERT_TRUE(followLessonsUntil(phone, [&] { return overlays.isOpen(); }));
    phone.run(1);
    // On an ordinary day this key closes the menu, as menusStandOverTheScreen shows; during the
    // lesson it has to stay.
    goBack();
    EXPECT_TRUE(overlays.isOpen(FOOTER_OVERLAY_ADVENTURE));
    // Its button swells before it acts.
    const auto isPressed = [home] {
        return LessonTargets::findBelow<FooterPanel>(
                   *home, std::mem_fn(&FooterPanel::isOperating)) != nullptr;
    };
    ASSERT_TRUE(followLessonsUntil(phone, isPressed));
    // The key comes while the button is already at work, and must not stop the change of scene.
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return RZScene<Screen>::current() != nullptr; }, 5));
    TutorialProgress::set(TutorialProgress::kAllDone);
}

TEST_F(HomeTest, fingersTurnToTheNextCharacter) {
    putOnHome();
    const MyPageDeckLayer* deck = comeHome()->getHome()->getDeck();
    EXPECT_EQ(deck->getCurrentPlace(), 0);
    look("home");
    // The swipes build on one another. To the left the place goes down and wraps round, to the
    // right it goes up, and the empty places 2 and 4 are skipped: 0 leads to 3, then to 1, and
    // back to 3. The last drag moves by 5 only, which is too short to turn.
    const struct {
        float fromX, toX;
        int place;
    } swipes[] = {{200, 120, 3}, {200, 120, 1}, {120, 200, 3}, {160, 165, 3}};
    for (const auto& swipe : swipes) {
        drag({swipe.fromX, 250}, {swipe.toX, 250});
        phone.run(1);
        EXPECT_EQ(deck->getCurrentPlace(), swipe.place);
    }
}

// Whoever has given away all that stood there finds his crew.
TEST_F(HomeTest, theCrewStandsInForThoseWhoHaveGone) {
    putOnHome();
    // Character 14 is not among the saved places, so he can only come from the deck that is set
    // below.
    UserCharacterModel::updateOrInsertFromJson(Json("{'id':14,'character_id':2}"));
    for (const int64_t id : {11, 12, 13}) {
        litesql::deleteFrom<UserCharacterModel>(UserCharacterModel::ServerId == id);
    }
    CharacterBox::clear();
    CharacterBox::startLoading();
    Deck crew;
    crew.setCharacterData(Deck::CAPTAIN,
                          DeckCharacter(CharacterDataFactory::createHoldCharacter(14)));
    DeckManager::getInstance().loadDecks();
    DeckManager::getInstance().setDeck(0, crew);
    const HomeFigures figures = getHomeFigures();
    // Fatal, because the next line reads through this entry.
    ASSERT_TRUE(figures[0]);
    EXPECT_EQ(figures[0]->userCharacterId, 14u);
}

// The server would refuse every change with him.
TEST_F(HomeTest, whoWasGivenAwayIsNoLongerSentWithTheOthers) {
    const auto save = [this](const HomePlaces& places) {
        return run([&](AsyncCallback done) { saveHomePlaces(agent, places, std::move(done)); });
    };
    UserCharacterModel::setLastSyncTimestamp(1);
    ASSERT_EQ(save({11, 12, 0, 0, 0}), ASYNC_RESULT_SUCCESS);
    ASSERT_EQ(getHomePlaces(), (HomePlaces{11, 12, 0, 0, 0}));
    litesql::deleteFrom<UserCharacterModel>(UserCharacterModel::ServerId == 12);
    // The row of 12 is gone by now, so his place is emptied while the others keep theirs: {11, 12,
    // 13, 0, 0} is stored as {11, 0, 13, 0, 0}, and 13 does not move up.
    EXPECT_EQ(save({11, 12, 13, 0, 0}), ASYNC_RESULT_SUCCESS);
    EXPECT_EQ(getHomePlaces(), (HomePlaces{11, 0, 13, 0, 0}));
}

// A lost connection may lead home out of a lesson.
TEST_F(HomeTest, aLentCrewGoesBack) {
    DeckManager& decks = DeckManager::getInstance();
    // One empty deck is enough to count as lent; the arrival at home has to drop it, or it would
    // still be in use after the lesson.
    decks.setTrialDecks(std::vector<TrialDeck>(1));
    comeHome();
    EXPECT_FALSE(decks.getTrialDeckData());
}

TEST_F(HomeTest, theBackKeyClosesPopupsAndThenAsksToEnd) {
    const MyPageScene* home = comeHome();
    tap(22, 299);
    EXPECT_TRUE(home->isBusy()) << "the characters to change";
    look("home-edit");
    // The first press takes away the popup. Only the second, which finds nothing left to close,
    // asks about the end.
    goBack();
    EXPECT_FALSE(home->isBusy());
    goBack();
    EXPECT_TRUE(home->isBusy()) << "whether to end the game";
}

class NewDay : public RZScene<NewDay> {};

// He taps on while the line is slow, and meanwhile a new day begins.
TEST_F(HomeTest, staminaIsPaidForOnceAndTheDayWaitsForIt) {
    BootEntry::setMaker([](BootEntry::LAUNCH_TYPE) -> RZSceneBase* { return new NewDay; });
    addRows<MstLimitBreakItemModel>("uniqueId, itemType, name, optionsJson",
                                    "(1012, 'Item::StaminaRecoverMeat', 'Ham', "
                                    "'{\"coefficient\":0.2}')");
    server.setUserValue("dpoint", 5);
    server.setUserValue("stamina", 10);
    comeHome();
    saveUser({{"stamina", 10}});
    // The answer takes two seconds, so that both the second wish and the turn of the day fall into
    // the wait.
    server.answer("/stamina_recoveries/execute", {.delay = std::chrono::seconds(2)});
    // Opens the way to the recovery with two taps and returns whether there was a "はい" to press.
    const auto wish = [this] {
        tap(308, 449, 0.6);
        tap(262, 325, 0.6);
        return tapText(phone, "はい");
    };
    const lussetBase::util::LTDateTime now;
    const lussetBase::util::LTDateTime four(now.year(), now.month(), now.day() + 1, 4, 0, 0);
    // Time stamps are in seconds and the clock in microseconds. The step ends two seconds before
    // four in the morning, when the game's day turns, so the day changes while the request is
    // under way.
    Clock::advance((four.timeStamp() - 2) * 1'000'000 - Clock::wallMicroseconds());
    EXPECT_TRUE(wish());
    look("home-jewel");
    // As long as the first request runs, no second one can be confirmed. Otherwise another jewel
    // would go, and dpoint would not stop at 4 after starting from 5.
    EXPECT_FALSE(wish());
    ASSERT_TRUE(comesToShow("スタミナを回復しました", 1));
    EXPECT_GT(Clock::wallSeconds(), four.timeStamp());
    // Four o'clock has passed, but the new day waits until the message about the stamina is closed
    // by the key.
    EXPECT_FALSE(NewDay::current());
    EXPECT_EQ(server.userValue("dpoint"), 4);
    goBack();
    EXPECT_TRUE(NewDay::current());

    // The other tests play on the day before.
    Clock::hold(kNoonInJapan * 1'000'000);
    show(new Screen)->getCommonMenu()->setDayChangeChecked(true);
    phone.run(0.1);
}

TEST_F(HomeTest, noticesOpenOverTheScreen) {
    const std::string caption = "島が見つかった";
    AppInformationModel::insertFromJson(Json("{'id':1,'category':0,'caption':'" + caption +
                                             "','banner_name':'news_banner_1.png'}"));
    const MyPageScene* home = comeHome();
    tap(292, 320);
    look("home-notices");
    EXPECT_TRUE(comesToShow(caption));
    goBack();
    EXPECT_FALSE(isShown(caption));
    EXPECT_FALSE(home->isBusy()) << "the key closes one thing at a time";
}

// As when the phone can't reach its file for a moment.
TEST_F(HomeTest, endsAtTheTitleWhereNoticesCanNotBeRead) {
    const ExpectedErrors errors("AppInformation_");
    comeHome();
    // The table becomes unreadable only after the arrival, so that it is the tap on the notices
    // that meets the failure.
    const UnreadableTable table("AppInformation_");
    phone.tap(292, 320);
    EXPECT_TRUE(phone.runUntil([] { return InitializeScene::current(); }, 5));
}

TEST_F(HomeTest, aChosenCharacterTakesItsPlace) {
    putOnHome();
    show(new DeckEditCharacterSelectScene(2));
    phone.run(1);
    look("home-select");
    // Forgets the requests made so far, so that the next call returns only what the tap caused.
    server.takePaths();
    // All stand on the screen already.
    tap(36, 275);
    EXPECT_TRUE(server.takePaths().empty());
    // Character 14 stands nowhere yet and can be chosen. The scene is built anew after the box has
    // learned of him.
    UserCharacterModel::updateOrInsertFromJson(Json("{'id':14,'character_id':1}"));
    CharacterBox::update({14});
    show(new DeckEditCharacterSelectScene(2));
    phone.run(1);
    server.answer("/user_mypage_characters/update",
                  {200, R"({"user_characters":[{"position":2,"user_character_id":14}],
                            "errand_bonuses":{"7":[{"dpoint/present":{"quantity":3}}]}})"});
    phone.tap(100, 275);
    EXPECT_TRUE(phone.runUntil([] { return RZScene<MyPageScene>::current() != nullptr; }, 10));
    EXPECT_EQ(server.takePaths(), std::vector<std::string>{"POST /user_mypage_characters/update"});
    EXPECT_EQ(HeldBack::all().jewels, 3) << "the header waits for the gift";
    const auto* home = RZScene<MyPageScene>::current();
    // Two popups follow one another, so isBusy is asked twice with one press of the key between
    // them.
    phone.run(2);
    EXPECT_TRUE(home->isBusy()) << "who stands there";
    goBack(1.5);
    look("home-reward");
    EXPECT_TRUE(home->isBusy()) << "what that brings";
}

// A greeting may have led away before the popup of the figures could come.
TEST_F(HomeTest, whatTheFiguresBringIsToldAtTheNextArrival) {
    // No home screen is up while the places are saved, so the bonus stays in getHomeBonuses and
    // its three jewels are held back. They are released once the popup at the next arrival has
    // been closed, and the list is empty then.
    putOnHome(R"(,"errand_bonuses":{"7":[{"dpoint/present":{"quantity":3}}]})");
    EXPECT_EQ(HeldBack::all().jewels, 3);
    const MyPageScene* home = comeHome();
    phone.run(1.5);
    EXPECT_TRUE(home->isBusy()) << "what they bring";
    goBack(1.5);
    EXPECT_EQ(HeldBack::all().jewels, 0);
    EXPECT_TRUE(getHomeBonuses().empty());
}

TEST_F(HomeTest, tellsOnceThatTheAllianceIsOpen) {
    // The fixture's unlocking is taken back here, or there would be nothing new to tell.
    TutorialContentLockUtility::removeUnlockedRecordContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_ALLIANCE);
    addRows<masterdb9::MstUnlockLevel>("serverId, level, category", "(70, 30, 7)");
    const MyPageScene* home = comeHome();
    EXPECT_TRUE(comesToShow("海賊同盟が解放されたぞ。"));
    look("home-alliance-opens");
    tap(160, 240);
    EXPECT_FALSE(home->getHome()->getAllianceLock());
    EXPECT_TRUE(TutorialContentLockUtility::isUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_ALLIANCE));
}

TEST_F(HomeTest, eventsAreListedByTheirEnds) {
    const int64_t now = Clock::wallSeconds();
    const auto at = [&](int hours) { return std::to_string(now + hours * 3600); };
    // This end, two hours from now, is the one that counts for 'Board', whose own row has 0 as its
    // end. That puts it behind 'Run', which ends in one hour.
    addRows<masterdb5::MstMapGameEvent>("serverId, startAt, endAt",
                                        "(1, " + at(-1) + ", " + at(2) + ")");
    // 'Over' ended an hour ago and is left out, as is 'Raid', for which no event is set up. The
    // unset time of 'Always' means that it has no end, so it comes last.
    addRows<korveldb::AppInformation>(
        "inforamtionId, category, title, destination, runGameEventId, eventEndAt",
        "(1, 0, 'Board', 105, 0, 0), (2, 0, 'Run', 110, 1, " + at(1) +
            "), (3, 0, 'Over', 110, 1, " + at(-1) + "), (4, 0, 'Raid', 106, 0, 0), " +
            formatText("(5, 0, 'Always', 110, 1, %lld)", UtilityForDateTime::getUnsetTime()));
    std::string titles;
    for (const CurrentEvent& event : getCurrentEvents(now)) {
        titles += event.title + " ";
    }
    EXPECT_EQ(titles, "Run Board Always ");
    const MyPageScene* home = comeHome();
    tap(280, 177);
    EXPECT_TRUE(home->isBusy());
    look("home-events");
}

// Whose phone is two hours fast still finds the grand party open.
TEST_F(HomeTest, theArenaGoesByTheServersClock) {
    const int64_t now = Clock::wallSeconds();
    Login::setServerTime(now - 7200);
    // By the phone the party ended 3000 seconds ago. The server's clock is 7200 seconds behind, so
    // for it 7200 - 3000 = 4200 seconds are left, which the text gives as one full hour. When both
    // clocks agree, the party is over and the text must differ.
    addRows<masterdb10::MstZurovezEraroGp>("serverId, startAt, endAt",
                                           formatText("(1, %lld, %lld)", now - 9999, now - 3000));
    addRows<korveldb::AppInformation>(
        "inforamtionId, category, title, destination, zurovezEraroGpId", "(1, 0, 'Party', 108, 1)");
    EXPECT_EQ(ArenaTimes::ofGrandParty().text(), "終了までのこり1時間");
    EXPECT_EQ(getCurrentEvents(now).size(), 1);
    Login::setServerTime(now);
    EXPECT_NE(ArenaTimes::ofGrandParty().text(), "終了までのこり1時間");
}

// So does the co-op's key, which tells of a festival.
TEST_F(HomeTest, theFestivalGoesByTheServersClock) {
    const int64_t now = Clock::wallSeconds();
    const std::string day = formatText("(1, %lld, %lld, %lld)", now - 9999, now + 9999, now + 9999);
    addRows<MstCoopAdventureModel>("serverId, startAt, endAt, displayEndAt", day);
    // The feast lies wholly in the phone's past, but a server time of now - 7200 falls between its
    // start and its end. The picture is therefore counted once in the first round and not at all
    // in the second, while the co-op adventure itself runs in both.
    addRows<masterdb8::MstGreatFeast>("serverId, startAt, endAt",
                                      formatText("(1, %lld, %lld)", now - 9999, now - 3000));
    for (const bool isFast : {true, false}) {
        Login::setServerTime(isFast ? now - 7200 : now);
        const engine::Ref<AdventureKey> key = AdventureKey::create(AdventureKey::MULTI_BATTLE);
        EXPECT_EQ(countPictures("common_wmpa_board_outage.png", key.get()), isFast);
    }
}

// The server goes on telling when the last sale began.
TEST_F(HomeTest, theShopsMarkGoesWithTheSale) {
    // The start of the sale stays the same in all rounds, so only on_sale may decide. The second
    // false checks that the mark also stays away at a later arrival.
    for (const bool isOnSale : {true, false, false}) {
        UserDataManager::getInstance().saveUserJSON(
            Json(formatText("{'id': 1, 'on_sale': %s, 'sale_start_at': '2026/01/01 00:00:00'}",
                            isOnSale ? "true" : "false")));
        comeHome();
        look(isOnSale ? "home-sale" : "home-no-sale");
        // One mark is there with or without a sale, so two are expected during it and one
        // otherwise.
        constexpr int kOfEvents = 1;
        EXPECT_EQ(countPictures("common_attention_exclamation.png"), kOfEvents + isOnSale);
    }
}

// The event of the board game, which has run for a while.
void holdBoardGame(int64_t secondsLeft) {
    // The argument moves only the end of play. The event is displayed for 9999 more seconds in any
    // case, so a negative value gives one that is over but still shown.
    const int64_t now = Clock::wallSeconds();
    addRows<masterdb5::MstMapGameEvent>("serverId, startAt, endAt, displayStartAt, displayEndAt",
                                        formatText("(1, %lld, %lld, %lld, %lld)", now - 9999,
                                                   now + secondsLeft, now - 9999, now + 9999));
    MapGameEventDataManager::getInstance().displayableEvents.setIds(JsonTree("[1]"));
}

class OpenVoyage : public RZScene<OpenVoyage> {};

// Who doesn't go back to his voyage keeps it.
TEST_F(HomeTest, offersTheVoyageThatIsUnderWay) {
    WaysOut::entry(WayOut::BoardGame).leadTo<OpenVoyage>();
    holdBoardGame(9999);
    BoardRecord& record = BoardRecord::getInstance();
    record.play().userMapGameId = 7;
    const MyPageScene* home = comeHome();
    FooterOverlays& overlays = home->getCommonMenu()->getFooter().getOverlays();
    // The first tap opens the footer's menu and the second the question about the voyage. Both
    // waits also ask that nothing moves any more, so that the next tap meets a menu at rest.
    const auto open = [&] {
        phone.tap(35, 24);
        EXPECT_TRUE(phone.runUntil([&] { return overlays.isOpen() && !overlays.isMoving(); }, 20));
        phone.tap(160, 160);
        EXPECT_TRUE(phone.runUntil(
            [&] { return overlays.isOpen(FOOTER_OVERLAY_INTERRUPTION) && !overlays.isMoving(); },
            20));
    };
    open();
    look("home-voyage");
    // Leaving by the key is not an answer: the record stays, and the question can be opened a
    // second time.
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([&] { return !overlays.isOpen(); }, 20));
    EXPECT_TRUE(record.exists());
    open();
    EXPECT_TRUE(tapText(phone, "はい"));
    EXPECT_TRUE(phone.runUntil([] { return OpenVoyage::current() != nullptr; }, 20));
}

// An event of the board game that is over tells how far its result is.
TEST_F(HomeTest, theResultOfTheBoardGameIsAnnounced) {
    holdBoardGame(-99);
    for (const bool isKnown : {false, true}) {
        // While the result is still being counted, picture 2 of the reward button is shown; once
        // it is announced, picture 3 takes its place. Exactly one of the two may be there.
        MapGameEventDataManager::getInstance().parseEventUserData(
            JsonTree(isKnown ? R"({"result_announced": true})" : R"({"in_aggregate": true})"));
        const MyPageScene* home = comeHome();
        FooterOverlays& overlays = home->getCommonMenu()->getFooter().getOverlays();
        phone.tap(35, 24);
        EXPECT_TRUE(phone.runUntil([&] { return overlays.isOpen() && !overlays.isMoving(); }, 20));
        look(isKnown ? "home-board-result" : "home-board-counted");
        EXPECT_EQ(countPictures("common_wmpa_btn_event_reward_2.png", overlays.getOpen()),
                  !isKnown);
        EXPECT_EQ(countPictures("common_wmpa_btn_event_reward_3.png", overlays.getOpen()), isKnown);
    }
}

// The key of the board game says when the crew is back that sails by itself.
TEST_F(HomeTest, theWayBackIsCountedDown) {
    holdBoardGame(9999);
    saveUser({{"map_game_stamina", 50}, {"max_map_game_stamina", 100}});
    TrailGuides::getInstance().isInLesson = true;
    TrailGuides::getInstance().setShown(TrailGuide::WayToTrail);
    // The crew is back in 150 seconds, and yet "00:03" is expected below: minutes that have begun
    // are counted in full.
    const std::string end =
        lussetBase::util::LTDateTime(Clock::wallSeconds() + 3 * 60 - 30).toString();
    const JsonTree reply("{\"user_map_game_expedition\":{\"id\":1},\"user_expedition_end_at\":\"" +
                         end + "\"}");
    BoardExpedition::getInstance().take(ServerObject(reply));
    const FooterOverlays& overlays = comeHome()->getCommonMenu()->getFooter().getOverlays();
    phone.tap(35, 24);
    ASSERT_TRUE(phone.runUntil([&] { return overlays.isOpen() && !overlays.isMoving(); }, 20));
    look("home-board-sails");
    EXPECT_TRUE(findNumber(*overlays.getOpen(), "00:03"));
    EXPECT_TRUE(countPictures("common_wmpa_balloon_trail_tutorial.png", overlays.getOpen()));
    const auto isBack = [&overlays] {
        return countPictures("mapgame_expedition_text_done.png", overlays.getOpen()) > 0;
    };
    EXPECT_FALSE(isBack());
    // Puts the clock 30 seconds past the end. The key must then say that the crew is back instead
    // of stopping at "00:00".
    Clock::hold((Clock::wallSeconds() + 3 * 60) * 1'000'000);
    EXPECT_TRUE(phone.runUntil(isBack, 5));
    EXPECT_FALSE(findNumber(*overlays.getOpen(), "00:00"));
}

// The menu is kept, whatever the player eats or spends between two looks at it.
TEST_F(HomeTest, theKeysTellTheStaminaOfNow) {
    holdBoardGame(9999);
    const FooterOverlays& overlays = comeHome()->getCommonMenu()->getFooter().getOverlays();
    // The same home screen serves both rounds, so the second opening has to show 12 and not the 37
    // it showed before. The menu must be closed in between, or the tap would not open it afresh.
    for (const int stamina : {37, 12}) {
        saveUser({{"map_game_stamina", stamina}, {"max_map_game_stamina", 100}});
        phone.tap(35, 24);
        ASSERT_TRUE(phone.runUntil([&] { return overlays.isOpen() && !overlays.isMoving(); }, 20));
        look("home-stamina-" + std::to_string(stamina));
        EXPECT_TRUE(findNumber(*overlays.getOpen(), std::to_string(stamina)));
        phone.backKey();
        ASSERT_TRUE(phone.runUntil([&] { return !overlays.isOpen(); }, 20));
    }
}

// Each is opened by its button and closed by the back key.
TEST_F(HomeTest, menusStandOverTheScreen) {
    const MyPageScene* home = comeHome();
    FooterOverlays& overlays = home->getCommonMenu()->getFooter().getOverlays();
    const struct {
        const char* name;
        float x, y;
        FOOTER_OVERLAY overlay;
    } menus[] = {{"adventures", 35, 24, FOOTER_OVERLAY_ADVENTURE},
                 {"characters", 98, 24, FOOTER_OVERLAY_CHARACTER},
                 {"arena", 288, 24, FOOTER_OVERLAY_ARENA},
                 {"friends", 294, 406, FOOTER_OVERLAY_FRIENDS}};
    for (const auto& menu : menus) {
        phone.tap(menu.x, menu.y);
        EXPECT_TRUE(phone.runUntil([&] { return overlays.isOpen(menu.overlay); }, 5)) << menu.name;
        // A menu can count as open while it is still moving, so it gets time to settle before the
        // look.
        phone.run(1);
        look(std::string("home-") + menu.name);
        goBack();
        EXPECT_FALSE(overlays.isOpen()) << menu.name;
    }
}

class AllianceArena : public RZScene<AllianceArena> {};

// The server may take back the rival matches, which had opened it.
TEST_F(HomeTest, theLockOfTheAllianceArenaSpeaks) {
    WaysOut::entry(WayOut::AllianceArenaEvent).leadTo<AllianceArena>();
    addRows<MstAssaultRumbleEventModel>("serverId", "(1)");
    const FooterOverlays& overlays = comeHome()->getCommonMenu()->getFooter().getOverlays();
    for (const bool isOpen : {false, true}) {
        // Set before the tap, so that the menu finds this round's answer when it opens.
        server.answer("/adventure_menu",
                      {.body = formatText(R"({"pirates_record": {"rival_match_unlocked": %s}})",
                                          isOpen ? "true" : "false")});
        phone.tap(288, 24);
        ASSERT_TRUE(phone.runUntil([&] { return overlays.isOpen(FOOTER_OVERLAY_ARENA); }, 5));
        phone.run(1);
        tap(235, 161);
        look(isOpen ? "home-alliance-arena" : "home-alliance-arena-locked");
        // Either the lock speaks or the arena opens, but not both.
        EXPECT_EQ(isShown("まだ解放されていないようだ！"), !isOpen);
        EXPECT_EQ(AllianceArena::current() != nullptr, isOpen);
        // The first round closes the message and then the menu, so that the second can open it
        // again. After the second round home has been left, and there is nothing to close.
        if (!isOpen) {
            tap(160, 240, 2);
            goBack();
        }
    }
}

}  // namespace
