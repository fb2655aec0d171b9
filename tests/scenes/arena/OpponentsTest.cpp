/*
 * Plays arena fights from the choice of an opponent to the result, and compares the screens with
 * the server's notes and the records stored on the phone. Most tests open a list, choose its first
 * entry, skip the fight and wait for the result. ArenaFightRecord and GrandPartyMatch carry an
 * unfinished fight or match from one scene to the next, also past a reset of the director, after
 * which a resumed scene picks them up. Tests therefore check when such a record is there as well
 * as when it is gone. Answers that a test sets on the server have to be in place before the step
 * that sends the request.
 */
#include <gmock/gmock.h>

#include "app/boot/InitializeScene.h"
#include "data/arena/ArenaFightRecord.h"
#include "data/arena/ArenaSeason.h"
#include "data/character/CharacterDataDetail.h"
#include "data/user/HeldBack.h"
#include "data/user/HeldTickets.h"
#include "db/master/MstAssaultRumbleEnemyDeck.h"
#include "db/master/MstAssaultRumbleEventEnemyLevel.h"
#include "db/master/MstPiratesNpcUserCharacter.h"
#include "db/master/MstPiratesNpcUserPiratesDeckCharacter.h"
#include "db/models/Rows.h"
#include "db/models/user/UserConditionModel.h"
#include "db/models/user/UserConfigModel.h"
#include "engine/AtlasLabel.h"
#include "framework/core/UtilityForDateTime.h"
#include "scenes/arena/ArenaConfirmScene.h"
#include "scenes/arena/ArenaEventScene.h"
#include "scenes/arena/ArenaHomeScene.h"
#include "scenes/arena/FightResultScene.h"
#include "scenes/arena/FightStartScene.h"
#include "scenes/arena/GrandPartyScene.h"
#include "scenes/arena/Opponent.h"
#include "scenes/arena/OpponentsScene.h"
#include "scenes/arena/PartyCards.h"
#include "scenes/arena/PartyConfirmScene.h"
#include "scenes/arena/PartyDetailScene.h"
#include "scenes/arena/PartyResultScene.h"
#include "scenes/arenafight/FightScene.h"
#include "scenes/ranking/RewardsScene.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/LessonTaps.h"
#include "tests/kit/Numbers.h"
#include "tests/kit/UnreadableTable.h"
#include "tests/scenes/arena/ArenaMatchTest.h"
#include "text/common.h"
#include "text/paar_home.h"
#include "text/zurovez_eraro_battle_menu.h"
#include "text/zurovez_eraro_top.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/layout/zurovez_eraro_rival_select_scene.h"
#include "ui/scene/ScreenEntries.h"

namespace {

using arenafight::FightScene;

class OpponentsTest : public ArenaMatchTest {
protected:
    // The list is pushed over a plain screen, so that there is something beneath it to go back to.
    bool openOpponents(FightType type) {
        show(new Screen)->pushScene(new OpponentsScene(type));
        return settlesAt<OpponentsScene>();
    }
    template <class Confirmation = ArenaConfirmScene>
    bool chooseFirst() {
        // The tap is repeated until the confirmation exists, but that may still be loading, so it
        // has to settle before the next tap.
        return tapUntil(60, 350, [] { return RZScene<Confirmation>::current(); }) &&
               settlesAt<Confirmation>();
    }
    // From the last look before it to its end, unseen.
    void fight(const std::string& picture = "") {
        // A failed assertion leaves just this helper. Callers that must not go on wrap it in
        // ASSERT_NO_FATAL_FAILURE.
        ASSERT_TRUE(tapUntil(160, 44, [] { return RZScene<FightScene>::current(); }));
        skip(picture);
    }
    void skip(const std::string& picture = "") {
        // The scene is there before its fight is, and skipping needs the fight.
        ASSERT_TRUE(
            phone.runUntil([] { return RZScene<FightScene>::current()->fight() != nullptr; }, 20));
        if (!picture.empty()) {
            phone.run(2);
            look(picture);
        }
        RZScene<FightScene>::current()->skip();
    }
};

TEST_F(OpponentsTest, leadFromTheListThroughAFightToItsReward) {
    ASSERT_TRUE(openOpponents(FightType::Computer));
    look("arena-computers");
    ASSERT_TRUE(chooseFirst());
    look("arena-confirm");
    ASSERT_NO_FATAL_FAILURE(fight("arena-fight"));
    ASSERT_TRUE(comesTo<FightResultScene>(60));
    phone.run(5);
    look("arena-result");
    // The record goes once the result has been reported; if it stayed, the fight would be taken
    // for an open one.
    EXPECT_FALSE(ArenaFightRecord::load());
    // The first computer opponent is noted as beaten, and just once.
    EXPECT_THAT(arena().at("beaten"), testing::ElementsAre(1));
    ASSERT_TRUE(goesOnTo<OpponentsScene>());
    phone.run(2);
    look("arena-unlocked");
    phone.tap(160, 240);
    ASSERT_TRUE(settlesAt<OpponentsScene>());
    look("arena-computers-again");
}

TEST_F(OpponentsTest, areFoughtAtThePlayersPace) {
    UserConfigModel::writeSetting("user_config_action_order", true);
    show(new FightStartScene({.fight = {.type = 1, .userCode = "cpu1", .deck = 0}}));
    ASSERT_TRUE(comesTo<FightScene>());
    const auto fight = [] { return RZScene<FightScene>::current()->fight(); };
    // The fight is null while the scene loads, so it is tested before its ticks are read. More
    // than 30 ticks show that it is running.
    ASSERT_TRUE(phone.runUntil([&] { return fight() && fight()->state().ticks > 30; }, 60));
    // The finger stays down while the picture is looked at, and is lifted afterwards so that the
    // next touch starts afresh.
    const auto chip = [this](const std::string& name) {
        phone.touchBegan(1, 34, 150);
        phone.run(0.5);
        look(name);
        phone.touchEnded(1, 34, 150);
    };
    chip("fight-skill");
    phone.touchBegan(1, 30, 45);
    phone.run(0.5);
    look("fight-enemies");
    phone.touchEnded(1, 30, 45);
    tap(288, 45, 0.5);
    look("fight-fast");
    goBack(0.6);
    look("fight-menu");
    // The menu has to halt the fight: after another second the ticks must be the same.
    const int ticks = fight()->state().ticks;
    phone.run(1);
    EXPECT_EQ(fight()->state().ticks, ticks);
    // Who gives up reports nothing; the arena counts it as lost.
    ASSERT_TRUE(press(rzresource::zurovez_eraro_battle_menu::MENU_BUTTON_TITLE_RETIRE));
    ASSERT_TRUE(press(rzresource::common::YES_STR));
    ASSERT_TRUE(phone.runUntil([] { return !RZScene<FightScene>::current(); }, 20));
    EXPECT_FALSE(ArenaFightRecord::load());
}

// The battle is taken from the day once, the points are given once.
TEST_F(OpponentsTest, countARivalsFightOnceThoughLinesBreak) {
    // Each of the three requests loses its connection once and has to be sent again. The server
    // may already have counted the first sending, so a repeat must not count anew: used goes from
    // 0 to 1, wins from 4 to 5.
    for (const char* const step : {"start", "execute", "finish"}) {
        server.answer(std::string("/zurovez_eraro_battles/") + step,
                      {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    }
    ASSERT_TRUE(openOpponents(FightType::Rival));
    look("arena-rivals");
    ASSERT_TRUE(chooseFirst());
    look("arena-rival-confirm");
    fight();
    ASSERT_TRUE(comesTo<FightResultScene>(60));
    phone.run(9);
    look("arena-rival-result");
    EXPECT_EQ(arena().at("used"), 1);
    EXPECT_EQ(arena().at("wins"), 5);
    // The tickets counted on the phone must agree with the server's after the repeated requests.
    EXPECT_EQ(HeldTickets::arenaTickets().count(), arena().at("tickets").get<int>());
    EXPECT_TRUE(goesOnTo<ArenaHomeScene>());
}

// Also far down, where a fight's result tells none.
TEST_F(OpponentsTest, tellTheirPlacesInTheRanking) {
    // Makes sure that 12,000 lies beyond the ranks that the season knows, or the next line would
    // prove nothing.
    ASSERT_FALSE(ArenaSeason::getInstance().isRanked(12'000));
    EXPECT_EQ(OpponentPlate::tellRank(12'000), "１２０００位");
    // Zero stands for no rank and is told in words instead of as a number.
    EXPECT_EQ(OpponentPlate::tellRank(0), "圏外");
}

TEST_F(OpponentsTest, reportADecidedFightWithoutFightingItAgain) {
    ArenaFightRecord fight{.type = 1, .userCode = "cpu1", .deck = 0};
    show(new FightStartScene({.fight = fight}));
    ASSERT_TRUE(comesTo<FightScene>());
    skip();
    // The game ends as soon as it is decided.
    ASSERT_TRUE(phone.runUntil([] { return !ArenaFightRecord::load()->report.empty(); }, 60));
    // The reset comes while the record already holds a report. The resumed scene has to reach the
    // result from that record alone, as no fight scene is left.
    engine::Director::instance().reset();
    show(new ResumedFightScene);
    ASSERT_TRUE(comesTo<FightResultScene>());
    // The record may go a little after the result appears, since the report has to be answered
    // first.
    EXPECT_TRUE(phone.runUntil([] { return !ArenaFightRecord::load(); }, 20));
}

TEST_F(OpponentsTest, ofTheGrandPartyFightAMatchThatOutlivesTheGame) {
    // The server's notes hold no party entry yet, which makes this the first visit.
    show(new Screen)->pushScene(new GrandPartyScene);
    // The first visit begins with help, over crews that are made up by then.
    ASSERT_TRUE(comesToShow(rzresource::common::OK_STR, 0.5));
    look("gp-first-help");
    ASSERT_TRUE(press(rzresource::common::OK_STR));
    phone.run(2);
    // An event that he hasn't seen yet is announced, by a film and by words.
    ASSERT_TRUE(tapUntil(160, 48, [] { return findLesson() != nullptr; }));
    // The corner of the rewards' button lies in that of the round one.
    ASSERT_TRUE(tapUntil(170, 90, [] { return !RZScene<GrandPartyScene>::current(); }));
    EXPECT_TRUE(RZScene<RewardsScene>::current());
    phone.backKey();
    ASSERT_TRUE(comesTo<GrandPartyScene>());
    // Leads on to the rivals. From here each back key must return to the scene that opened the
    // details, first the list and later the confirmation.
    ASSERT_TRUE(tapUntil(222, 115, [] { return RZScene<OpponentsScene>::current(); }));
    ASSERT_TRUE(settlesAt<OpponentsScene>());
    look("gp-rivals");
    EXPECT_TRUE(isShown("３")) << "searches left";
    ASSERT_TRUE(tapUntil(20, 378, [] { return RZScene<PartyDetailScene>::current(); }));
    ASSERT_TRUE(settlesAt<PartyDetailScene>());
    look("gp-details");
    phone.backKey();
    ASSERT_TRUE(comesTo<OpponentsScene>());
    ASSERT_TRUE(settlesAt<OpponentsScene>());
    ASSERT_TRUE(chooseFirst<PartyConfirmScene>());
    look("gp-confirm");
    ASSERT_TRUE(tapUntil(8, 372, [] { return RZScene<PartyDetailScene>::current(); }));
    ASSERT_TRUE(settlesAt<PartyDetailScene>());
    phone.backKey();
    ASSERT_TRUE(comesTo<PartyConfirmScene>());
    ASSERT_TRUE(settlesAt<PartyConfirmScene>());
    ASSERT_NO_FATAL_FAILURE(fight("gp-fight"));
    // After the first fight the match isn't over, so the way leads back to the confirmation
    // instead of a result.
    ASSERT_TRUE(comesTo<PartyConfirmScene>(60));
    phone.run(2);
    look("gp-between");
    ASSERT_TRUE(GrandPartyMatch::load());
    // Fights are counted from 0, so 1 means that the second comes next.
    EXPECT_EQ(GrandPartyMatch::load()->fight, 1);

    engine::Director::instance().reset();
    // Copied before it is changed, then stored again. The 7 differs from the server's count, so
    // seeing it later shows that the wins come from the record.
    GrandPartyMatch kept = *GrandPartyMatch::load();
    kept.winsAtStart = 7;
    kept.keep();
    show(new ResumedMatchScene);
    ASSERT_TRUE(comesTo<PartyConfirmScene>());
    // Taken before the crews change places, so that the result can be compared with the former
    // order.
    const auto powers = PartyCards::getOwnPowers(0);
    ASSERT_TRUE(settlesAt<PartyConfirmScene>());
    EXPECT_TRUE(findNumber(*engine::Director::instance().getRunningScene(), "7"))
        << "his wins, which nobody has asked the server for yet";
    // There is no other party to turn to, but the two that are left can change places.
    drag({280, 150}, {30, 150});
    phone.run(1);
    tap(212, 116);
    look("gp-exchanged");
    // At most two fights of the three are left, and the match may be decided after one of them.
    // The loop then ends because the record is gone.
    for (int i = 0; i < 2 && GrandPartyMatch::load(); ++i) {
        phone.run(1);
        ASSERT_NO_FATAL_FAILURE(fight());
        // The result scene alone isn't enough: its record must be gone too, or the loop would
        // start another fight on a finished match.
        ASSERT_TRUE(phone.runUntil(
            [] {
                return RZScene<PartyConfirmScene>::current() ||
                       (RZScene<PartyResultScene>::current() && !GrandPartyMatch::load());
            },
            60));
    }
    phone.run(8);
    look("gp-result");
    const auto* const scene = engine::Director::instance().getRunningScene();
    // The labels are found by their power. Crew 2 now has to stand left of crew 1, the reverse of
    // the order in which the powers were taken.
    const auto* const left = findNumber(*scene, std::to_string(powers[2]));
    const auto* const right = findNumber(*scene, std::to_string(powers[1]));
    ASSERT_TRUE(left && right);
    // Compared in world space, because the two labels may have different parents and their own
    // positions couldn't be compared.
    EXPECT_LT(left->convertToWorldSpace({}).x, right->convertToWorldSpace({}).x);
    // The whole match counts as one battle and one win, however many fights it took.
    EXPECT_EQ(arena().at("party").at("used"), 1);
    EXPECT_EQ(arena().at("party").at("wins"), 1);
    EXPECT_TRUE(goesOnTo<GrandPartyScene>());
    phone.run(5);
    look("gp-home-won");
}

// The server has granted more searches, which is told over the new list.
TEST_F(OpponentsTest, ofTheGrandPartyCanBeSearchedForAgain) {
    ASSERT_TRUE(openOpponents(FightType::GrandParty));
    // Set after the list is open, so it answers the new search and not the first one. Five
    // searches remain, two of them newly granted.
    server.answer("/pirates_gp_opponents.json",
                  {.body = R"({"pirates_gp_opponents":[],"remain_matching_count":5,)"
                           R"("incremented_matching_count":2})"});
    // The tap takes its place from the layout, so it follows the button if that is moved.
    const rzlayout::Layout& search =
        rzlayout::zurovez_eraro_rival_select_scene::P_LIMITED_RIVAL_UPDATE_BUTTON;
    phone.tap(search.getCenterPoint().x, search.getCenterPoint().y);
    ASSERT_TRUE(press(rzresource::common::YES_STR));
    ASSERT_TRUE(press(rzresource::common::OK_STR));
    phone.run(1);
    look("gp-rivals-news");
    // Back on the list his own crews are shown anew.
    RZScene<OpponentsScene>::current()->callbackFromPopScene();
    phone.run(0.5);
}

TEST_F(OpponentsTest, leaveAGoneMatchBehindWithItsNumber) {
    // The stored match and the lost match that the user's condition names share the number 99. It
    // is this agreement that lets the record be dropped.
    GrandPartyMatch{.matchId = 99}.keep();
    UserConditionModel::updateZurovezEraroGpLostMatchId(99);
    // Empties the list of requests, so that the paths checked below belong to this visit.
    server.takeRequests();
    show(new Screen)->pushScene(new GrandPartyScene);
    ASSERT_TRUE(comesToShow(rzresource::common::OK_STR));
    EXPECT_THAT(server.takePaths(), testing::Contains("GET /zurovez_eraro_gp"));
    EXPECT_FALSE(GrandPartyMatch::load());
}

TEST_F(OpponentsTest, ofTheGrandPartyBringJewelsThatTheHeaderCountsWhenTheyAreTold) {
    // One win is already noted and is_first is false, so the visit skips the first help and has a
    // reward to tell.
    arena()["party"] = {{"wins", 1}, {"used", 0}, {"day", 0}, {"searches", 0}, {"is_first", false}};
    show(new Screen)->pushScene(new GrandPartyScene);
    // The event is announced first, by a film and by words.
    ASSERT_TRUE(phone.runUntil(
        [this] {
            phone.tap(160, 48);
            return isShown(rzresource::zurovez_eraro_top::GP_REWARD_RECIEVE_POPUP_CONGRATS1);
        },
        20));
    phone.run(1);
    look("gp-jewels");
    // The two jewels are already the player's on the server, but are held back from the header
    // until they have been told.
    EXPECT_EQ(HeldBack::all().jewels, 2);
    EXPECT_TRUE(phone.runUntil(
        [this] {
            phone.tap(162, 78);
            return HeldBack::all().jewels == 0;
        },
        20));
    // With nothing held back, the header's count and the server's must be equal.
    EXPECT_EQ(UserDataManager::getInstance().createUserData().getMagicStone(),
              server.userValue("dpoint"));
}

// Whoever has won comes back to the same result.
TEST_F(OpponentsTest, waitWhileThePlayerReadsImportantNews) {
    // A bare news screen that closes itself and then reports that it was read, which is what the
    // waiting request needs to go on.
    struct News : RZNormalScene {
        explicit News(const FastDelegate0& read) : m_read(read) {}
        void initAppearance() override { setDimBackground(); }
        void end() {
            popScene();
            m_read();
        }
        const FastDelegate0 m_read;
    };
    // Has to be set before the first request, since the news is opened through this entry.
    ScreenEntries::importantNews.leadTo<News>();
    // Each request is answered with 450 once. After the news is read the same request is sent
    // again and gets the usual answer.
    for (const char* const step : {"start", "finish"}) {
        server.answer(std::string("/zurovez_eraro_battles/") + step, {.status = 450, .times = 1});
    }
    const auto read = [this] {
        ASSERT_TRUE(comesTo<News>(60));
        phone.run(0.5);
        RZScene<News>::current()->end();
    };
    show(new FightStartScene({.fight = {.type = 1, .userCode = "cpu1", .deck = 0}}));
    // First the start waits for the news, then, after the fight, the report does. No fight may
    // begin before the first reading.
    read();
    ASSERT_TRUE(comesTo<FightScene>());
    skip();
    read();
    ASSERT_TRUE(comesTo<FightResultScene>());
    EXPECT_TRUE(phone.runUntil([] { return !ArenaFightRecord::load(); }, 20));
    // One entry shows that the win was counted once although the report was sent twice.
    EXPECT_THAT(arena().at("beaten"), testing::ElementsAre(1));
}

TEST_F(OpponentsTest, areLeftWithAWordWhenTheServerRefusesTheReport) {
    // The world map leads to a plain screen here, so that leaving can be told apart from staying
    // on the result.
    ScreenEntries::worldMap.leadTo<Screen>();
    server.answer("/zurovez_eraro_battles/finish", {.status = 404});
    ArenaFightRecord fight{.number = 9, .type = 1, .report = "{}"};
    // The record is stored as well as handed to the scene, as it would be after a real fight.
    fight.keep();
    show(new FightResultScene(fight));
    ASSERT_TRUE(comesToShow(rzresource::common::OK_STR));
    EXPECT_TRUE(isShown(rzresource::common::UNEXPECTED_ERROR));
    // The player must stay until he has confirmed the message.
    EXPECT_FALSE(RZScene<Screen>::current());
    ASSERT_TRUE(press(rzresource::common::OK_STR));
    EXPECT_TRUE(comesTo<Screen>());
}

// The arena's home would begin with it again and again.
TEST_F(OpponentsTest, areLeftForGoodWhenTheReportIsAnsweredUnreadablyAgain) {
    // Takes the origin that an entry may hand over, and needs none of it.
    struct Home : Screen {
        explicit Home(ScreenEntries::CREATE_FROM = ScreenEntries::CREATE_FROM_SCREEN) {}
    };
    ScreenEntries::home.leadTo<Home>();
    ScreenEntries::worldMap.leadTo<Home>();
    const ArenaFightRecord fight{.number = 9, .type = 1, .report = "{}"};
    // The match holds a copy of the fight, whose type is then changed to that of the grand party;
    // the plain fight keeps type 1.
    GrandPartyMatch match{.matchId = 9, .openFight = fight};
    match.openFight.type = static_cast<int>(FightType::GrandParty);
    const auto isKept = [] { return ArenaFightRecord::load() || GrandPartyMatch::load(); };
    // Four rounds: a plain fight and a party match, each with an empty object that parses but
    // tells nothing, and with a garbled reply.
    for (const bool isOfParty : {false, true}) {
        for (const GameServer::Answer& answer :
             {GameServer::Answer{.body = "{}"},
              GameServer::Answer{.connection = GameServer::Answer::Connection::Garbles}}) {
            SCOPED_TRACE(answer.body.value_or("garbled") + (isOfParty ? " party" : ""));
            // Without a number of times the answer stays in force, so the report fails again when
            // it is resumed.
            server.answer(isOfParty ? "/zurovez_eraro_gp_matches/battle_finish"
                                    : "/zurovez_eraro_battles/finish",
                          answer);
            isOfParty ? match.keep() : fight.keep();
            // Both branches name the base class, because a conditional needs one common type.
            isOfParty ? show<RZSceneBase>(new PartyResultScene(match))
                      : show<RZSceneBase>(new FightResultScene(fight));
            ASSERT_TRUE(press(rzresource::common::ABORT));
            ASSERT_TRUE(comesTo<Home>());
            // After the first failure the record is kept, for the next reply might be readable.
            EXPECT_TRUE(isKept());
            isOfParty ? show<RZSceneBase>(new ResumedMatchScene)
                      : show<RZSceneBase>(new ResumedFightScene);
            ASSERT_TRUE(press(rzresource::common::ABORT));
            EXPECT_TRUE(isOfParty ? comesTo<GrandPartyScene>() : comesTo<ArenaHomeScene>());
            // The second failure drops it. Otherwise the arena's home would resume the same report
            // at each visit.
            EXPECT_FALSE(isKept());
        }
    }
}

// It may be closed for hours, and today's battles would go unused.
TEST_F(OpponentsTest, areFoughtAlsoWhileATrailKeepsItsFight) {
    // An open trail fight is stored before the list is opened, so the start of another fight has
    // to ask about it.
    ArenaFightRecord{.type = 4, .userCode = "cpu2", .deck = 0}.keep();
    ASSERT_TRUE(openOpponents(FightType::Computer));
    ASSERT_TRUE(chooseFirst());
    // Starts the fight, declines to go on with the stored one, and waits for the warning that this
    // counts as giving up.
    const auto refuseToGoOn = [this] {
        phone.tap(160, 44);
        return press(rzresource::common::NO_STR) && comesToShow("その場合、棄権扱いとなります");
    };
    ASSERT_TRUE(refuseToGoOn());
    phone.run(0.5);
    look("arena-give-up-trail");
    // No to the warning changes nothing: the confirmation stays and the record is still the
    // trail's.
    ASSERT_TRUE(press(rzresource::common::NO_STR));
    ASSERT_TRUE(settlesAt<ArenaConfirmScene>()) << "he may think it over";
    EXPECT_EQ(ArenaFightRecord::load()->getType(), FightType::Trail);
    ASSERT_TRUE(refuseToGoOn());
    ASSERT_TRUE(press(rzresource::common::YES_STR));
    ASSERT_TRUE(comesTo<FightScene>());
    // The new fight takes the place of the trail's in the record, which holds one fight at a time.
    EXPECT_EQ(ArenaFightRecord::load()->getType(), FightType::Computer);
}

TEST_F(OpponentsTest, areAsStrongAsTheServerTellsAndTheirLeaderMakesThem) {
    GrandPartyMatch::Rival rival{.leaderCharacterId = 1};
    // Three crews of one member each, with ids 1, 2 and 3. Leader 1 stands in the first, so that
    // crew alone may gain from him.
    for (const int id : {1, 2, 3}) {
        rival.decks.push_back({{.position = 1, .characterId = id, .level = 10}});
    }
    const auto led = PartyCards::getPowers(rival);
    // Character 9 is in none of the crews, which gives the powers without a leader's help.
    rival.leaderCharacterId = 9;
    const auto plain = PartyCards::getPowers(rival);
    EXPECT_GT(led[0], plain[0]);
    EXPECT_EQ(led[1], plain[1]) << "he leads another crew";
    // The server's own value has to count, not what level 10 would give: 50,000 health must lift
    // the third crew by more than 5,000.
    rival.decks[2].front().health = 50'000;
    EXPECT_GT(PartyCards::getPowers(rival)[2], plain[2] + 5000);
}

// Nothing is kept of crews that would be too few.
TEST_F(OpponentsTest, ofTheGrandPartyWaitForWhoHasThreeCrews) {
    ArenaDecks& decks = ArenaDecks::getInstance();
    const auto countCrews = [&decks] {
        size_t count = 0;
        for (size_t crew = 0; crew < decks.getCount(ArenaKind::GrandParty); ++crew) {
            count += decks.get(ArenaKind::GrandParty, crew).hasMainMember();
        }
        return count;
    };
    // Counted before crew 1 is emptied. The same number at the end shows that the visit left
    // neither the gap nor crews made up to fill it.
    const size_t before = countCrews();
    decks.set(ArenaKind::GrandParty, 1, {});
    show(new Screen)->pushScene(new GrandPartyScene);
    ASSERT_TRUE(phone.runUntil([] { return findLesson() != nullptr; }, 20));
    phone.run(1);
    // Leaves during the lesson, before the visit is completed.
    phone.backKey();
    EXPECT_TRUE(phone.runUntil([] { return !RZScene<GrandPartyScene>::current(); }, 20));
    EXPECT_EQ(countCrews(), before);
    // The server must still take the next visit for the first, so that crews can be made up then.
    EXPECT_TRUE(arena().at("party").at("is_first"));
}

TEST_F(OpponentsTest, areFoughtOnlyWithCrewsThatTheServerHas) {
    ArenaDecks& crews = ArenaDecks::getInstance();
    for (const FightType type : {FightType::Computer, FightType::GrandParty}) {
        SCOPED_TRACE(static_cast<int>(type));
        const ArenaKind kind =
            type == FightType::GrandParty ? ArenaKind::GrandParty : ArenaKind::Attack;
        // Setting a crew to itself changes no member but marks it as changed, so it has to be sent
        // before the fight.
        crews.set(kind, 0, crews.get(kind, 0));
        ASSERT_TRUE(openOpponents(type));
        ASSERT_TRUE(chooseFirst());
        // Two refusals, one for each try below. The third try gets the usual answer and may start
        // the fight.
        server.answer("/user_pirates_decks/bulk_update", {.status = 400, .times = 2});
        for (int i = 0; i < 2; ++i) {
            phone.tap(160, 44);
            ASSERT_TRUE(press(rzresource::common::OK_STR));
            phone.run(2);
            // A refused crew keeps the player at the confirmation. The party's is looked up by
            // this type as well, so it has to be found under it.
            ASSERT_TRUE(RZScene<ArenaConfirmScene>::current());
        }
        ASSERT_NO_FATAL_FAILURE(fight());
        // The mark is cleared once the server has accepted the crew.
        EXPECT_FALSE(crews.hasChanged(kind, 0));
    }
}

// At the first visit crews are made up, which begins with those that are stored.
TEST_F(OpponentsTest, waitWhileOwnCrewsCannotBeRead) {
    // Declared before the unreadable table and so destroyed after it, which covers errors up to
    // the table's return.
    const ExpectedErrors errors("UserZurovezEraroDeck_");
    ArenaDecks& decks = ArenaDecks::getInstance();
    // The crews are emptied while the table can still be read. The gaps give the visits below a
    // reason to make up crews.
    decks.set(ArenaKind::GrandParty, 1, {});
    decks.set(ArenaKind::AssaultRumble, 1, {});
    const UnreadableTable table("UserZurovezEraroDeck_");
    for (const bool isOfParty : {true, false}) {
        SCOPED_TRACE(isOfParty ? "grand party" : "event");
        isOfParty ? show(new Screen)->pushScene(new GrandPartyScene)
                  : show(new Screen)->pushScene(new ArenaEventScene);
        // Crews made up without knowing the stored ones could replace them, so the game goes back
        // to its start instead.
        EXPECT_TRUE(phone.runUntil([] { return InitializeScene::current(); }, 20));
    }
}

// Whoever stands first leads; what their rows say of places means nothing.
TEST_F(OpponentsTest, ofTheEventStandInTheOrderOfTheirRows) {
    // Level 1 of boss 9 in event 9 points to enemy deck 9, whose members are added below.
    addRows<masterdb10::MstAssaultRumbleEventEnemyLevel>(
        "serverId, assaultRumbleEventId, assaultRumbleBossId, assaultRumbleEnemyDeckId, level, "
        "staminaCoefficient, attackCoefficient, healingCoefficient",
        "(901, 9, 9, 9, 1, 1, 1, 1)");
    addRows<masterdb10::MstAssaultRumbleEnemyDeck>(
        "serverId, assaultRumbleBossId, piratesNpcUserId, additionalBehaviorCount", "(9, 9, 1, 0)");
    // The rows name characters 3, 1 and 2 with places 6, 2 and 1. Sorted by place they would stand
    // as 2, 1, 3; in the order of their rows 3 comes first and leads.
    addRows<masterdb10::MstPiratesNpcUserPiratesDeckCharacter>(
        "serverId, piratesNpcUserPiratesDeckId, piratesNpcUserCharacterId, position, characterType",
        "(901, 9, 3, 6, 2), (902, 9, 1, 2, 1), (903, 9, 2, 1, 1)");
    const auto boss = Opponent::ofEvent(9, 9, 1);
    ASSERT_TRUE(boss);
    // Looks the character up in the master data, so the test doesn't depend on particular ids.
    const auto idOf = [](int npc) {
        using Npc = masterdb10::MstPiratesNpcUserCharacter;
        return findRows<Npc>(Npc::ServerId == npc).first(&Npc::characterId, 0);
    };
    for (const auto& [place, npc] : {std::pair(0, 3), {1, 1}, {2, 2}}) {
        ASSERT_TRUE(boss->members[place]);
        EXPECT_EQ(boss->members[place]->characterId, idOf(npc)) << place;
    }
}

TEST_F(OpponentsTest, ofTheEventAreFoughtForAScoreUntilNoChallengeIsLeft) {
    arena()["event"] = {{"used", 2}, {"day", 0}, {"level", 1}, {"best", 0}};
    // Dates the two used challenges to the current game day, so that they count for today and one
    // fight uses up the last.
    arena()["event"]["day"] = UtilityForDateTime::getGameDayStart(Clock::wallSeconds());
    // Its crews may cost too much.
    ArenaDecks& decks = ArenaDecks::getInstance();
    ArenaDeck crew = decks.getActiveDeck(ArenaKind::AssaultRumble);
    // The member is copied before its cost is raised, as the original may be shared with other
    // crews.
    const auto dear = std::make_shared<CharacterDataDetail>(*crew.at(0));
    // One point over the limit by this member alone, whatever the others cost.
    dear->zurovezEraroCost = ArenaDeck::MOST_COST + 1;
    crew.put(0, dear);
    decks.set(ArenaKind::AssaultRumble, decks.getActive(ArenaKind::AssaultRumble), crew);
    show(new Screen)->pushScene(new ArenaEventScene);
    // The first visit begins with help.
    ASSERT_TRUE(press("閉じる"));
    ASSERT_TRUE(settlesAt<ArenaEventScene>());
    look("event-home");
    ASSERT_TRUE(tapUntil(160, 96, [] { return RZScene<ArenaConfirmScene>::current(); }));
    ASSERT_TRUE(settlesAt<ArenaConfirmScene>());
    look("event-confirm");
    ASSERT_NO_FATAL_FAILURE(fight("event-fight"));
    ASSERT_TRUE(comesTo<FightResultScene>(60));
    phone.run(6);
    look("event-result");
    // The rank is the 345 from the arena's notes, written in wide digits.
    EXPECT_TRUE(isShown("１") && isShown("３４５位"));
    EXPECT_GT(arena().at("event").at("best"), 0);
    ASSERT_TRUE(goesOnTo<ArenaEventScene>());
    phone.run(4);
    // Read before the offer is accepted, so that the price can be checked as a difference of one
    // jewel.
    const double jewels = server.userValue("dpoint");
    // The same tap that led to the confirmation now brings an offer, because no challenge is left.
    tap(160, 96);
    look("event-offer");
    ASSERT_TRUE(press(rzresource::common::YES_STR));
    EXPECT_TRUE(comesToShow(rzresource::paar_home::RECOVERY_COMPLETE_TEXT));
    EXPECT_EQ(server.userValue("dpoint"), jewels - 1);
    // Paying resets the used challenges to 0 instead of granting a single one.
    EXPECT_EQ(arena().at("event").at("used"), 0);
}

}  // namespace
