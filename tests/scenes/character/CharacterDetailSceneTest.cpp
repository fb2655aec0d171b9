/*
 * Drives the character detail screen by touches on a test phone with a sample server behind it,
 * and checks the texts that come up, whether that screen is still the current one, and which
 * requests went out. A test puts a character on the server and in the phone's box with own(),
 * describes by a CharacterVisit where the player came from, and opens it on the plain screen that
 * the fixture shows. Database rows and flags have to be in place before a visit is opened, since
 * the checks right after it depend on them. The taps go to fixed places, so each one relies on the
 * page, form or popup that the taps before it left behind.
 */
#include "scenes/character/CharacterDetailScene.h"

#include <gmock/gmock.h>

#include "data/character/CharacterBox.h"
#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataManager.h"
#include "db/master/MasterDatabase.h"
#include "db/master/MstEventCharacterBoost.h"
#include "db/master/MstZurovezEraro.h"
#include "db/master/MstZurovezEraroCharacterCost.h"
#include "db/master/MstZurovezEraroGp.h"
#include "db/models/user/ShownFlags.h"
#include "db/models/user/UserCharacterModel.h"
#include "phone/Screen.h"
#include "sample/server/Player.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/ui/frame/FrameTest.h"
#include "ui/popup/UtilityForPopup.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

using testing::Contains;
using testing::Not;

struct CharacterDetailSceneTest : FrameTest {
    // own() gives a character the next two ids as its members, so 21 consists of 22 and 23, and
    // kVersus, 24, of 25 and 26.
    static constexpr int kPair = 21;
    static constexpr int kVersus = 24;
    static constexpr engine::Point kBeside{200, 330};  // the figure
    static constexpr engine::Point kForm{95, 181};
    static constexpr engine::Point kTurn{40, 410};
    static constexpr engine::Point kBack{28, 452};

    CharacterDetailSceneTest() {
        addSampleRows();
        // With one of these flags down, the first visit to such a character opens a help popup,
        // and a test's first tap would meet that instead of the page. One test puts a flag down
        // again to see just this.
        for (const auto& shown : {ShownFlags::updateShowedMultipleCharacterHelpFlag,
                                  ShownFlags::updateShowedExceedAttributeHelpFlag,
                                  ShownFlags::updateShowedVersusSkillHelpFlag,
                                  ShownFlags::updateShowedZurovezEraroStatusHelpFlag}) {
            shown(true);
        }
        // Visits are opened on this one, also the second visit of a test after the first has been
        // left.
        screen = show(new Screen);
    }
    // As the server has him.
    uint64_t own(int characterId, const sample::Json& more = sample::Json::object()) {
        sample::Json values = {
            {"level", 70},
            {"exp", 500},
            {"min_exp", 100},
            {"max_exp", 900},
            {"stamina", 2100},
            {"attack", 1150},
            {"healing", 240},
            {"plus_stamina", 30},
            {"plus_attack", 20},
            {"skill_level", 5},
            {"potential_skill_1_level", 3},
            {"potential_skill_2_level", 2},
            {"support_skill_level", 2},
            {"option_skill_1_id", 1},
            {"option_skill_1_plus", 4},
            {"option_skill_2_id", 3},
            {"option_skill_2_plus", 2},
            {"unlocked_option_skill_count", 4},
            {"pirates_active_skill_level", 10},
            {"child_characters",
             {{{"character_id", characterId + 1}, {"stamina", 2000}, {"attack", 1300}},
              {{"character_id", characterId + 2}, {"stamina", 2300}, {"attack", 1000}}}},
        };
        // What the test passes wins over the defaults: {"level", 150} replaces the 70 above, and
        // keys that aren't there yet are added.
        values.update(more);
        const int64_t id = server.player()->addCharacter(characterId, values);
        // The phone gets the server's own record as text, with the id given there, so both sides
        // start out equal without a synchronisation.
        CharacterDataManager::addNewHoldCharacter(Json(server.player()->character(id).dump()));
        return id;
    }
    // A failed ASSERT ends only this helper, not the test that called it, so the taps after it
    // still run and may fail as well.
    void open(const CharacterVisit& visit) {
        ASSERT_TRUE(visit.open(*screen));
        ASSERT_TRUE(comesToShow("キャラ詳細", 1.2));
    }
    // The finger rests for 0.5 before it lifts, which the screen takes for a hold and not for a
    // tap. The 0.6 afterwards let whatever it opened or closed come to an end.
    void hold(const engine::Point& place) {
        phone.touchBegan(1, place.x, place.y);
        phone.run(0.5);
        phone.touchEnded(1, place.x, place.y);
        phone.run(0.6);
    }
    static bool screenIsBusy() {
        return RZNormalScene::current() && RZNormalScene::current()->isBusy();
    }
    // The cast gives null for another kind of scene and also when there is none, so both count as
    // having left.
    static bool isAtDetail() {
        return dynamic_cast<CharacterDetailScene*>(RZNormalScene::current());
    }

    Screen* screen;
};

TEST_F(CharacterDetailSceneTest, showsEachMemberOfAPair) {
    open(CharacterVisit::box().of(own(kPair)));
    look("detail-pair");
    EXPECT_TRUE(comesToShow("ツバキとレン"));
    // The button goes round in three steps: from both to the first, to the second, and back to
    // both.
    tap(kForm);
    EXPECT_TRUE(comesToShow("ツバキ"));
    look("detail-pair-first");
    tap(kForm);
    EXPECT_TRUE(comesToShow("レン"));
    tap(kForm);
    EXPECT_TRUE(comesToShow("ツバキとレン"));
    // The other button goes round as well: from the usual page to the arena, then to the one for
    // two players, then to the start.
    tap(kTurn);
    look("detail-pair-arena");
    EXPECT_TRUE(comesToShow("アタッカー"));
    tap(kTurn);
    look("detail-pair-coop");
    EXPECT_TRUE(comesToShow("未解放"));
    tap(196, 404);
    EXPECT_TRUE(comesToShow("双刃・大しけ"));
    // One form tap and one turn lead from the page for two players to the usual one. Both names
    // are expected there, not the first alone, which a form tap brought up at the beginning.
    tap(kForm);
    tap(kTurn);
    EXPECT_TRUE(comesToShow("ツバキとレン")) << "who fight as one";
}

TEST_F(CharacterDetailSceneTest, growsInCoopOnHisPage) {
    constexpr engine::Point kGrow{32, 317};
    constexpr engine::Point kCoop{92, 125};
    open(CharacterVisit::box().of(own(kPair)));
    tap(kGrow);
    tap(kCoop);
    look("detail-growth-coop");
    EXPECT_TRUE(isAtDetail());
    EXPECT_TRUE(comesToShow("未解放"));
    // A single step back has to be enough. If the page for two players had been pushed as a scene
    // of its own, the detail screen would still be there after it.
    tap(kBack);
    EXPECT_FALSE(isAtDetail()) << "it is the same screen";
}

TEST_F(CharacterDetailSceneTest, isReleasedForTwoPlayersOnce) {
    constexpr engine::Point kRelease{160, 87};
    // The level stands at its maximum here, unlike the 70 that own() gives by default.
    open(CharacterVisit::box().of(own(kPair, {{"level", 150}, {"max_level", 150}})));
    tap(kTurn);
    tap(kTurn);
    look("detail-coop-locked");
    // Forgets the requests made while opening, so that the count at the end is about the release
    // alone.
    server.takeRequests();
    // Also while the lock bursts.
    for (int i = 0; i < 40; ++i) {
        // Forty rounds of tapping the lock and then saying yes to any question that is up. A
        // second request could slip out while the first is under way or while the lock's animation
        // runs.
        tap(kRelease, 0.1);
        phone.run(0.1, [this] { return tapText(phone, "はい"); });
    }
    look("detail-coop-released");
    // Times(1) asks for exactly one such path; other requests may be among them.
    EXPECT_THAT(server.takePaths(), Contains("POST /coops/abilities/unlock").Times(1));
}

TEST_F(CharacterDetailSceneTest, whoWasRaisedForTwoWithoutAReplyIsntPaidForAgain) {
    constexpr int kLuckDrop = 12011;
    constexpr engine::Point kRaise{160, 87};
    constexpr engine::Point kMoreLuck{278, 155};
    // Both levels are at 1 already, so the page offers to raise them instead of releasing them.
    const uint64_t id = own(kPair, {{"coop_skill_level", 1}, {"coop_leader_skill_level", 1}});
    // The items and medals are set on the server and on the phone alike: 5 and 500 on each side.
    // If only one side had them, the raise could be turned down for want of means before the reply
    // mattered.
    server.player()->gainItem(kLuckDrop, 5);
    server.setUserValue("current_coop_medal", 500);
    saveUser({{"current_coop_medal", 500}});
    UserDataManager::getInstance().setUserItemQuantity(kLuckDrop, 5);
    UserCharacterModel::setLastSyncTimestamp(1);
    open(CharacterVisit::box().of(id));
    tap(kTurn);
    tap(kTurn);
    look("detail-coop-released-before");
    tap(kRaise);
    tap(kMoreLuck, 0.3);
    look("detail-coop-raise");
    const char* const path = "/compositions/coop_ability_execute";
    // Only the first reply is garbled. A second request would get a proper one, so sending it
    // again would go through and show up in the count.
    server.answer(path, {.connection = GameServer::Answer::Connection::Garbles, .times = 1});
    server.takeRequests();
    // Yes is said four times, so a question that comes up again after the lost reply is answered
    // too. Still only one request may leave.
    for (int i = 0; i < 4; ++i) {
        tap("はい", 2);
    }
    look("detail-coop-raised-without-reply");
    EXPECT_THAT(server.takePaths(), Contains(std::string("POST ") + path).Times(1));
}

TEST_F(CharacterDetailSceneTest, explainsWhateverIsTapped) {
    open(CharacterVisit::box().of(own(kPair)));
    // All cases run on one visit, so each popup has to be closed before the next place is tapped.
    // Where the words are just the button's, the case checks only that a popup with it came up.
    const struct {
        const char* name;
        engine::Point place;
        const char* words;  // of its popup
    } cases[] = {
        {"special", {120, 85}, "双刃・大しけ"},
        {"captain", {120, 50}, "嵐の号令"},
        {"team", {182, 215}, "ＯＫ"},
        {"potential", {272, 252}, "属性ダメージ上限アップ"},
        {"support", {268, 295}, "サポート効果"},
        {"last-tap", {297, 375}, "ラストタップ必殺"},
        {"exceed", {282, 168}, "属性超化"},
        {"luck", {290, 143}, "同一進化系統キャラ強化枚数"},
        {"pair", {282, 448}, "ＯＫ"},
    };
    for (const auto& [name, place, words] : cases) {
        tap(place);
        EXPECT_TRUE(screenIsBusy()) << name;
        EXPECT_TRUE(comesToShow(words)) << name;
        look(std::string("detail-popup-") + name);
        goBack(0.6);
        EXPECT_FALSE(screenIsBusy()) << name;
        // On any other screen the remaining places would mean nothing, so the test stops here.
        ASSERT_TRUE(isAtDetail()) << name;
    }
}

TEST_F(CharacterDetailSceneTest, aVersusCharacterFightsInOneOfHisForms) {
    open(CharacterVisit::box().of(own(kVersus)));
    look("detail-versus");
    EXPECT_TRUE(comesToShow("シグレVSカガリ"));
    tap(120, 85);
    look("detail-versus-special");
    goBack(0.6);
    // Such a character can't go to the arena as both. The turn asks for a form first, and going
    // back from that question leaves the page as it was, with both names.
    tap(kTurn);
    look("detail-versus-choice");
    EXPECT_TRUE(screenIsBusy());
    goBack(0.6);
    EXPECT_FALSE(screenIsBusy());
    EXPECT_TRUE(comesToShow("シグレVSカガリ"));
    tap(kTurn);
    tap(198, 225);  // the second one
    look("detail-versus-arena");
    EXPECT_TRUE(comesToShow("ヒーラー"));
    // The five rows lie 41 apart, from 188 down to 24. The heights are whole numbers in this list,
    // hence the cast for the tap.
    for (const auto& [name, y] : {std::pair{"active", 188},
                                  {"passive", 147},
                                  {"routine", 106},
                                  {"target", 65},
                                  {"resistance", 24}}) {
        tap(150, static_cast<float>(y));
        EXPECT_TRUE(screenIsBusy()) << name;
        look(std::string("detail-popup-arena-") + name);
        goBack(0.6);
    }
    tap(280, 257);
    look("detail-grand-party");
    EXPECT_TRUE(comesToShow("総がかり"));
}

// Nobody can lead with both in one.
TEST_F(CharacterDetailSceneTest, aVersusCharacterComesInOneFormForTwoPlayers) {
    CharacterVisit visit = CharacterVisit::box();
    // Coming from there is what makes the difference: the same character opened from the box shows
    // both names.
    visit.from = CharacterVisit::From::Coop;
    open(visit.of(own(kVersus)));
    look("detail-versus-coop");
    EXPECT_TRUE(comesToShow("シグレ"));
    EXPECT_FALSE(isShown("シグレVSカガリ"));
}

TEST_F(CharacterDetailSceneTest, showsAllSkillsAndComesBackInTheFormSeenLast) {
    constexpr engine::Point kToSkills{300, 14};
    open(CharacterVisit::box().of(own(kPair)));
    tap(kToSkills);
    look("detail-skills");
    EXPECT_TRUE(comesToShow("自分の攻撃が必殺技の後で1.5倍になる。"));
    // The form is changed on the skill screen, and the detail screen has to take it over when the
    // player returns.
    tap(15, 24);  // the other form
    EXPECT_TRUE(comesToShow("向かい風の一閃"));
    tap(120, 460);
    EXPECT_TRUE(comesToShow("敵1体に攻撃の70倍のダメージをあたえる。"));
    look("detail-skills-popup");
    // The first step back closes the popup, the second leaves the skill screen.
    goBack(0.6);
    goBack();
    EXPECT_TRUE(isAtDetail());
    EXPECT_TRUE(comesToShow("向かい風の一閃"));
    // The skill screen follows the page it is opened from, so after a turn it lists the arena's
    // skills.
    tap(kTurn);
    tap(kToSkills);
    look("detail-skills-arena");
    EXPECT_TRUE(comesToShow("荒波斬り"));
}

TEST_F(CharacterDetailSceneTest, aRestingFingerOpensTheStoryAndATapLeaves) {
    open(CharacterVisit::box().of(own(kPair)));
    hold(kBeside);
    phone.run(1);
    look("detail-story");
    EXPECT_TRUE(isAtDetail());
    // The story covers the page, so a skill's name that is no longer shown tells that it is open,
    // and its return tells that it was closed.
    EXPECT_FALSE(isShown("双刃・大しけ"));
    tap(kBeside);
    EXPECT_TRUE(isAtDetail()) << "the tap closes the story alone";
    EXPECT_TRUE(comesToShow("双刃・大しけ"));
    tap(kBeside);
    EXPECT_FALSE(isAtDetail());
}

TEST_F(CharacterDetailSceneTest, aFavouriteIsKeptAtOnce) {
    constexpr engine::Point kHeart{24, 270};
    const uint64_t id = own(kPair);
    open(CharacterVisit::box().of(id));
    tap(kHeart, 0.5);
    look("detail-favourite");
    EXPECT_TRUE(comesToShow("お気に入りに登録しました"));
    // This object is made once and asked again after the second tap, so isFavorite() has to follow
    // the change and not keep what was true when the object was created.
    const auto held = CharacterDataFactory::createHoldLiteCharacter(id);
    EXPECT_TRUE(held->isFavorite());
    phone.run(1);
    tap(kHeart);
    EXPECT_FALSE(held->isFavorite());
}

TEST_F(CharacterDetailSceneTest, whoWasOpenedFromACrewHasItSavedWhenTheServerToldAnewOfHim) {
    // The crews have to be loaded before a visit can start from one of them.
    DeckManager::getInstance().loadDecks();
    const uint64_t id = own(kPair);
    open(CharacterVisit::inCrew(DECK_TYPE_NORMAL, 2).of(id));
    // Opening him asks the server for his record, and that news is why the crew is saved on the
    // way out.
    EXPECT_THAT(server.takePaths(), Contains("GET /user_characters/" + std::to_string(id)));
    // No time passes with the tap itself. The screen stays until the save is answered, so the wait
    // below ends when it is gone, or fails after 20.
    tap(kBack, 0);
    EXPECT_TRUE(phone.runUntil([] { return !isAtDetail(); }, 20));
    EXPECT_THAT(server.takePaths(), Contains("POST /decks/bulk_update"));
    EXPECT_EQ(DeckManager::getInstance().getActiveDeckNo(), 2u);

    // He is up to date by now.
    open(CharacterVisit::inCrew(DECK_TYPE_NORMAL, 1).of(id));
    // Nothing is left to save this time, so he is left within the tap's usual wait, and no request
    // at all may have been made since the last look at the paths.
    tap(kBack);
    EXPECT_FALSE(isAtDetail());
    EXPECT_THAT(server.takePaths(), testing::IsEmpty());
}

TEST_F(CharacterDetailSceneTest, aPreviewIsLeftByATapAlone) {
    // A preview is of a kind and not of somebody owned, so own() isn't needed.
    open(CharacterVisit::onOffer().ofKind(kPair));
    look("detail-preview");
    goBack(0.5);
    EXPECT_TRUE(isAtDetail());
    // Elsewhere a hold opens the story. A preview has none, so the hold counts as the tap that
    // leaves.
    hold(kBeside);
    EXPECT_FALSE(isAtDetail()) << "without a story";
}

TEST_F(CharacterDetailSceneTest, theHighestFormShowsWhatLimitBreaksAdd) {
    // Opened without the helper, which waits for the title; a skill's name is the sign here that
    // the page is ready.
    ASSERT_TRUE(CharacterVisit::highest().ofKind(kPair).open(*screen));
    EXPECT_TRUE(comesToShow("双刃・大しけ", 1.2));
    look("detail-highest");
    tap(24, 315);
    look("detail-highest-broken");
    // Unlike the preview of an offer, this one can be left by going back.
    goBack();
    EXPECT_FALSE(isAtDetail());
}

TEST_F(CharacterDetailSceneTest, whoIsNewArrivesFirst) {
    ASSERT_TRUE(CharacterVisit::justGot().of(own(kPair)).open(*screen));
    phone.run(2);
    look("detail-arrival");
    // The condition taps the middle each time it is asked, so the arrival gets as many taps as it
    // needs. It gives up after 30.
    EXPECT_TRUE(phone.runUntil(
        [this] {
            phone.tap(160, 240);
            return isShown("双刃・大しけ");
        },
        30));
}

TEST_F(CharacterDetailSceneTest, eachKindIsExplainedTheFirstTime) {
    ShownFlags::updateShowedMultipleCharacterHelpFlag(false);
    open(CharacterVisit::box().of(own(kPair)));
    look("detail-first-help");
    EXPECT_TRUE(screenIsBusy());
    goBack(0.6);
    tap(kBack);
    // This is another character of the same kind, so what is remembered is that the kind was
    // explained, not who was looked at.
    open(CharacterVisit::box().of(own(kPair)));
    EXPECT_FALSE(screenIsBusy());
}

TEST_F(CharacterDetailSceneTest, aCrewThatCantBeSavedKeepsNobodyHere) {
    // The visit calls these functions after this lambda has returned. So isRefused is copied into
    // them, while the counter is a reference and has to outlive the visits.
    const auto visit = [&](bool isRefused, int& saves) {
        CharacterVisit opened = CharacterVisit::inCrew(
            CharacterVisit::From::Quests,
            {.refuse = [isRefused](std::function<void()> closed) -> engine::Node* {
                 // A popup means that the crew is refused, and leaving goes on when it is closed.
                 // Null lets the save begin.
                 return isRefused ? UtilityForPopup::createNoTitleLabelOnlyOKPopup(
                                        "No such crew", closed, ScreenPopups::BUTTON_PRIORITY)
                                  : nullptr;
             },
             .save =
                 [&saves](RZHttpAgent& agent, const AsyncCallback& done) {
                     // Counting comes first, then the failure is reported through done, which is
                     // how the screen learns that the save is over.
                     ++saves;
                     done(agent, ASYNC_RESULT_FAILURE);
                 }});
        return opened.of(own(kPair));
    };
    int saves = 0;
    open(visit(true, saves));
    tap(kBack);
    EXPECT_TRUE(comesToShow("No such crew"));
    tap("ＯＫ");
    EXPECT_FALSE(isAtDetail());
    EXPECT_EQ(saves, 0);

    open(visit(false, saves));
    // The failed save keeps the player here once. The second time he gets out without another try,
    // so the counter stays at 1.
    tap(kBack);
    EXPECT_TRUE(isAtDetail()) << "it may be tried again, or left";
    tap(kBack);
    EXPECT_FALSE(isAtDetail());
    EXPECT_EQ(saves, 1);
}

TEST_F(CharacterDetailSceneTest, eventsMarkWhomTheyMakeStronger) {
    // The rows name 21, which is kPair, and have to be there before he is opened.
    addRows<masterdb4::MstEventCharacterBoost>(
        "serverId, eventableType, eventableId, charactersJson, eventEffectsJson, startAt, endAt",
        R"((1, 'VinclaBattleEvent', 1, '{"character_ids":[21]}', '{"coefficient":1.5}', 1000,)"
        " 4000000000)");
    addRows<masterdb10::MstZurovezEraro>("serverId, startAt, endAt", "(3, 0, 9000000000)");
    // The 3 here is the serverId of the row just above, which ties his cost of 7 to that event.
    addRows<masterdb10::MstZurovezEraroCharacterCost>(
        "serverId, zurovezEraroId, characterId, cost, startAt", "(1, 3, 21, 7, 0)");
    open(CharacterVisit::box().of(own(kPair)));
    look("detail-boost");
    tap(216, 239);
    EXPECT_TRUE(screenIsBusy());
    look("detail-popup-boost");
    goBack(0.6);
    tap(kTurn);
    look("detail-boost-arena");
    tap(30, 287);
    EXPECT_TRUE(screenIsBusy());
    goBack(0.6);
    goBack();

    // Added only now, so that the looks above are taken without its effect.
    addRows<masterdb10::MstZurovezEraroGp>(
        "serverId, startAt, endAt, effectsJson",
        R"((1, 1000, 9000000000, '{"data":[{"effect":{"type":1,"value":-900}}]}'))");
    // Neither a refusal nor a save is given for this crew.
    open(CharacterVisit::inCrew(CharacterVisit::From::GrandParty, {}).of(own(kPair)));
    look("detail-power-lowered");
}

TEST_F(CharacterDetailSceneTest, aMovieWithOthersOpensHisStory) {
    litesql::openDatabase(masterdb::MasterDatabase::current.get())
        .execute("UPDATE MstCharacter_ SET immersiveIllust_ = 1 WHERE serverId_ = 21");
    // The list is itself a string of JSON within the record, not an array.
    open(CharacterVisit::box().of(own(kPair, {{"immersive_illust_character_ids_json", "[1]"}})));
    // The short wait catches the movie before the story follows. After 3 more the story is open.
    tap(32, 360, 0.3);
    look("detail-immersive");
    EXPECT_FALSE(isShown("嵐の右刃"));
    phone.run(3);
    look("detail-immersive-story");
    // The wide view is a scene of its own, so the detail screen isn't the current one until the
    // player goes back.
    tap(208, 16);  // on its side
    EXPECT_FALSE(isAtDetail());
    look("detail-immersive-wide");
    tap(160, 240, 0.7);
    look("detail-immersive-wide-button");
    goBack();
    EXPECT_TRUE(isAtDetail());
    EXPECT_FALSE(isShown("双刃・大しけ")) << "his story is still open";
}

TEST_F(CharacterDetailSceneTest, leadsToHisCombinationsAndBack) {
    open(CharacterVisit::box().of(own(1)));
    // The same place opens a popup for a pair. For this character it leads to a screen of its own,
    // which one step back closes.
    tap(282, 448);
    look("detail-combinations");
    EXPECT_TRUE(comesToShow("連携一覧"));
    goBack();
    EXPECT_TRUE(isAtDetail());
}

}  // namespace
