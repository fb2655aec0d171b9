/*
 * Plays through the ways a character can grow, from the choice of the base to the result, by
 * tapping on a phone against a sample server. The fixture gives the server's player a base, feed
 * and coins; a test adds what it needs there, synchronises, so that the game's box knows it, and
 * then opens a scene. Afterwards it compares the game's box with what the server has kept and
 * counts the requests that paid. Several tests break a run off in the middle, by a lost answer or
 * a new start, and check that it is neither paid twice nor forgotten.
 */
#include <gmock/gmock.h>

#include "data/growth/AutoReinforceManager.h"
#include "data/user/UserEffectPencilItemManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/models/master/character/MstMaterialGuideModel.h"
#include "db/models/master/home/MstUnlockLevelModel.h"
#include "db/models/user/ShownFlags.h"
#include "db/models/user/TutorialContentLockUtility.h"
#include "db/user/UserScenario.h"
#include "sample/server/World.h"
#include "scenes/character/CharacterDetailScene.h"
#include "scenes/growth/AutoReinforceResultScene.h"
#include "scenes/growth/EvolutionSelectScene.h"
#include "scenes/growth/GrowthPickScenes.h"
#include "scenes/growth/LogbookScene.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "scenes/growth/ReinforceResultScene.h"
#include "scenes/map/AreaMapScene.h"
#include "scenes/map/SelectionStrip.h"
#include "tests/kit/BestSeconds.h"
#include "tests/kit/TestPhone.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"
#include "text/material_guide.h"
#include "ui/tutorial/LessonTargets.h"

namespace {

// Method and path as the server notes them. The first pays for a power-up, the second sends the
// choice that may follow it.
constexpr const char* kExecute = "POST /compositions/execute_with_transaction.json";
constexpr const char* kFinish = "POST /compositions/finish";

// Somebody for every kind of growth, with what feeds him.
struct GrowthTest : BoxTest {
    // The two tips count as seen, so they do not open over the screens that the tests tap on.
    GrowthTest() : BoxTest(Kinds::OfTheTryOut) {
        ShownFlags::updateShowedSkillBookTipFlag(true);
        ShownFlags::updateShowedLimitBreakHelpFlag(true);
        server.player()->gain("current_money", 1'000'000);
        // At 3900 he is 100 short of max_exp 4000, so little feed lifts him above level 20. One of
        // his two unlocked skill slots is still empty, which the tests with the book fill.
        base =
            addCharacter(51, R"({"level":20,"exp":3900,"min_exp":3800,"max_exp":4000,"stamina":500,
                                    "attack":250,"proficiency":300,"option_skill_1_id":3,
                                    "option_skill_1_plus":1,"unlocked_option_skill_count":2})");
        for (const int kind : {1, 2, 3, 4}) {
            addCharacter(kind);
        }
        barrels = addCharacter(20001, R"({"quantity":25,"available_exp_for_composition":400})");
        book = addCharacter(7002);
    }
    // The backups would outlast the test, and the next one would find a growth to be resumed.
    ~GrowthTest() override {
        ReinforceManager::clearBackup();
        AutoReinforceManager::clearAutoReinforceBackup();
    }

    // Gives 0 for somebody who is not in the box, so a lost character fails a comparison instead
    // of crashing.
    int levelOf(int64_t id) const {
        const auto character = CharacterBox::find(static_cast<uint64_t>(id));
        return character ? character->level : 0;
    }
    // What a new login finds is what is shown here.
    void expectSameAtServer(int64_t id) const {
        // The id must be in the box. Health is called stamina at the server, and a limit break
        // that the server does not mention counts as 0. The sizes of both boxes are compared too,
        // so feed that is gone on one side alone is noticed.
        const auto character = CharacterBox::find(static_cast<uint64_t>(id));
        const sample::Json& kept = server.player()->character(id);
        EXPECT_EQ(character->level, kept.at("level"));
        EXPECT_EQ(character->health, kept.at("stamina"));
        EXPECT_EQ(character->limitBreakSequence, kept.value("limit_break_sequence", 0));
        EXPECT_EQ(server.player()->characters().size(), CharacterBox::all().size());
        EXPECT_EQ(UserDataManager::getInstance().createUserData().getCoin(),
                  server.userValue("current_money"));
    }
    // The base stands first, before the things.
    void openMenu(float x = 41) {
        // Characters were added at the server, so the box has to fetch them before the scene lists
        // them. The columns of the list lie 58 or 59 apart: 41 is the first, 100 the second.
        synchronise();
        show(new ReinforceBaseSelectScene());
        phone.run(1.5);
        tap(x, 275, 1.5);
    }
    // Whatever is explained and asked before.
    void powerUp() {
        // An explanation does not come every time; tapText() then simply finds no button.
        if (tapText(phone, "ＯＫ")) {
            phone.run(1);
        }
        tap(160, 72);
        // The number of questions depends on what is at stake, so they are answered until none is
        // left.
        while (isShown("はい")) {
            tap("はい");
        }
    }

    // Three of the stack.
    void chooseBarrels() {
        // The stack has to be open first: its pieces then lie in the row, and the three taps take
        // one each, 25 to 22.
        tap(41, 235);  // opens it
        for (const float x : {158, 217, 275}) {
            tap(x, 235, 0.3);
        }
    }
    // With groups that can grow, up to the question which of them shall.
    void beginAutomaticRun() {
        // With the one of each kind from the constructor this makes three of kind 1, three of kind
        // 2 and two of kind 3.
        for (const int kind : {1, 1, 2, 2, 3}) {
            addCharacter(kind);
        }
        synchronise();
        show(new ReinforceBaseSelectScene());
        phone.run(1.5);
        tap(92, 95, 1.5);
    }

    void syncItems() {
        // These items have requests of their own, besides synchronise(). The limit break and
        // pencil scenes need them before they open.
        runToEnd([this](const AsyncCallback& done) {
            UserLimitBreakItemManager::getInstance().syncUserLimitBreakItemData(agent, done);
        });
        runToEnd([this](const AsyncCallback& done) {
            UserEffectPencilItemManager::getInstance().syncUserEffectPencilItemData(agent, done);
        });
    }
    void showLimitBreaks(float x = 41) {
        synchronise();
        syncItems();
        show(new LimitBreakSelectScene());
        phone.run(1.5);
        tap(x, 275, 2);
    }

    // Ids that the server gave. The box knows the same ones once synchronise() has run.
    int64_t base = 0;
    int64_t barrels = 0;
    int64_t book = 0;
};

TEST_F(GrowthTest, GrowsByPartOfAStack) {
    openMenu();
    look("growth-menu");
    tap(80, 338, 2);
    chooseBarrels();
    look("growth-materials");
    tap(270, 101, 2);
    lookTidy("growth-confirm");
    powerUp();
    phone.run(10);
    look("growth-result");
    EXPECT_GT(levelOf(base), 20);
    EXPECT_EQ(CharacterBox::find(static_cast<uint64_t>(barrels))->quantity, 22);
    expectSameAtServer(base);
    // The base gained no skill to choose, so the growth is complete with one request.
    EXPECT_EQ(std::ranges::count(server.takePaths(), kFinish), 0) << "nothing to be chosen";
    EXPECT_FALSE(ReinforceManager::isExistBackupData()) << "he has seen it";
    // As anywhere else.
    constexpr engine::Point kSkillIcon{220, 145};
    // The icon's page takes the place of the result, as the missing scene below shows.
    tap(kSkillIcon, 2);
    EXPECT_FALSE(RZScene<ReinforceResultScene>::current());
}

// The menu that opens again leads on with whom he had chosen.
TEST_F(GrowthTest, KeepsTheMaterialsOfWhoGoesBackToTheMenu) {
    // The other way to the same menu, by way of the character's own page.
    const auto openOnHisPage = [this] {
        synchronise();
        CharacterVisit::box().of(static_cast<uint64_t>(base)).open(*show(new Screen));
        phone.run(3);
        tap(32, 317, 1.5);
    };
    // Both rounds eat from the same stack: 25, then 22, then 19.
    int left = 25;
    for (const std::function<void()>& open :
         {std::function<void()>([this] { openMenu(); }), std::function<void()>(openOnHisPage)}) {
        open();
        tap(80, 338, 2);
        chooseBarrels();
        goBack(4);
        look("growth-menu-again");
        tap(80, 338, 2);
        look("growth-materials-again");
        // Nothing was chosen since going back. The three barrels can only be gone below if the
        // first choice was kept.
        tap(270, 101, 2);
        powerUp();
        phone.run(10);
        left -= 3;
        EXPECT_EQ(CharacterBox::find(static_cast<uint64_t>(barrels))->quantity, left);
        expectSameAtServer(base);
    }
}

// Whoever was to be eaten may have grown there.
TEST_F(GrowthTest, ForgetsTheMaterialsWhileSomebodysPageIsOpen) {
    openMenu();
    tap(80, 338, 2);
    tap(41, 235);  // opens the stack
    tap(158, 235, 0.3);
    phone.backKey();
    phone.run(4);
    phone.backKey();  // closes the menu
    phone.run(1);
    // A finger held for a second opens the character's page, where a short tap would open the
    // menu.
    phone.touchBegan(0, 41, 275);
    phone.run(1);
    phone.touchEnded(0, 41, 275);
    ASSERT_TRUE(phone.runUntil([] { return RZScene<CharacterDetailScene>::current(); }, 10));
    phone.run(3);
    phone.backKey();
    ASSERT_TRUE(phone.runUntil([] { return RZScene<ReinforceBaseSelectScene>::current(); }, 10));
    phone.run(1);
    tap(41, 275, 1.5);
    tap(80, 338, 2);
    look("growth-materials-forgotten");
    tap(270, 101, 2);
    // Nobody is chosen any more, so the button has nothing to pay with and the stack stays at 25.
    powerUp();
    phone.run(10);
    EXPECT_EQ(CharacterBox::find(static_cast<uint64_t>(barrels))->quantity, 25);
}

// Whatever happens to the request, three barrels are gone once or not at all, and the screen knows.
TEST_F(GrowthTest, PaysOnceWhateverHappensToTheRequest) {
    using Connection = GameServer::Answer::Connection;
    // Refused or failed, the server has taken nothing. When the answer breaks off, it has already
    // taken three, so 22 is right although the game never heard of it. This case comes last, since
    // it is the one that changes the stack the others count.
    const struct {
        const char* name;
        GameServer::Answer answer;
        int left;
    } cases[] = {
        {"refused", {.status = 403, .times = 1}, 25},
        {"not carried out", {.status = 500, .times = 1}, 25},
        {"lost on its way back", {.connection = Connection::BreaksHalfway, .times = 1}, 22},
    };
    for (const auto& [name, answer, left] : cases) {
        SCOPED_TRACE(name);
        openMenu();
        tap(80, 338, 2);
        chooseBarrels();
        tap(270, 101, 2);
        // Laid in just before the payment, so that nothing else uses up the single answer.
        server.answer("/compositions/execute_with_transaction.json", answer);
        powerUp();
        phone.run(3);
        look(std::string("growth-lost-") + name);
        // Which button comes depends on the failure, and one may follow the other, so both are
        // tried.
        for (const char* const button : {"リトライ", "ＯＫ"}) {
            if (tapText(phone, button)) {
                phone.run(4);
            }
        }
        look(std::string("growth-after-") + name);
        EXPECT_EQ(server.player()->character(barrels).at("quantity"), left);
        EXPECT_EQ(CharacterBox::find(static_cast<uint64_t>(barrels))->quantity, left);
        expectSameAtServer(base);
    }
}

// Each button that pays, tapped twice.
struct HastyGrowthTest : GrowthTest, testing::WithParamInterface<double> {
    // Enough for all five ways of paying, as one player goes through them in a single test. Level
    // 50 and the characters 41 and 5 are for the evolution.
    HastyGrowthTest() {
        server.player()->changeCharacter(base, {{"level", 50}});
        for (const int item : {1002, 1003, 1007, 1101, 2004, 2005}) {
            server.player()->gainItem(item, 20);
        }
        addCharacter(41, R"({"quantity":3})");
        addCharacter(5);
    }
    // Like the other two, stops right before the button that pays, so that the test can tap it
    // twice itself.
    void openPowerUp() {
        openMenu();
        tap(80, 338, 2);
        tap(41, 235);
        tap(158, 235, 0.3);
        tap(270, 101, 3);
    }
    void openPencil() {
        synchronise();
        syncItems();
        show(new EffectPencilSelectScene());
        phone.run(1.5);
        tap(41, 275, 2);
        tap("ＯＫ");
    }
    void openEvolution() {
        synchronise();
        show(new EvolutionSelectScene());
        phone.run(1.5);
        tap(100, 275, 2);
    }
};

// Goes through the payments one after the other with the same player. The parameter is the time in
// seconds between two taps.
TEST_P(HastyGrowthTest, PaysOnce) {
    const struct {
        const char* name;
        std::function<void()> open;
        engine::Point button;  // asks, or pays at once
        const char* request;
    } cases[] = {
        {"power-up", [this] { openPowerUp(); }, {160, 72}, kExecute},
        {"pencil", [this] { openPencil(); }, {240, 75}, "POST /effect_pencils/add_effect"},
        {"cells",
         [this] {
             showLimitBreaks(100);
             tap(160, 140);
         },
         {160, 98},
         "POST /limit_breaks/execute.json"},
        {"proficiency",
         [this] {
             showLimitBreaks(100);
             tap(165, 348);
             tap(279, 342, 0.5);
         },
         {118, 61},
         "POST /proficiencies/execute.json"},
        {"evolution",
         [this] { openEvolution(); },
         {160, 72},
         "POST /compositions/evolution_execute.json"},
    };
    for (const auto& [name, open, button, request] : cases) {
        SCOPED_TRACE(name);
        open();
        look(std::string("hasty-") + name);
        // Drops the requests made while opening, so that the count at the end starts here.
        server.takePaths();
        tapTwice(button, GetParam());
        phone.run(1);
        // A question's answer pays as well, so it gets the double tap too. The place is looked up
        // anew each time, because the next question may have its button elsewhere.
        while (const auto yes = placeOf("はい")) {
            tapTwice(*yes, GetParam());
            phone.run(1);
        }
        phone.run(2);
        look(std::string("hasty-paid-") + name);
        EXPECT_EQ(std::ranges::count(server.takePaths(), request), 1);
    }
}

// At 0 the second tap follows at once; at 0.25 the first has had time to start something.
INSTANTIATE_TEST_SUITE_P(Between, HastyGrowthTest, testing::Values(0, 0.25));

TEST_F(GrowthTest, DividesArenaPointsAndAddsPlusPoints) {
    // Feed for the arena points; the nine plus points are for the second half of the test.
    addCharacter(100501);
    server.player()->gain("stock_plus_attack", 9);
    openMenu(41);
    EXPECT_THAT(untidyTexts(engine::Director::instance().getRunningScene()), testing::IsEmpty());
    tap(215, 182, 2);
    look("growth-flags");
    tap(41, 235);
    tap(270, 101, 2);
    look("growth-arena-confirm");
    tap("ＯＫ");
    look("growth-arena-board");
    powerUp();
    phone.run(8);
    lookTidy("growth-arena-points");
    // A press that lasts goes on adding.
    phone.touchBegan(0, 248, 281);
    // The finger stays down while the phone runs on, so one press has to count up to 60 by itself.
    EXPECT_TRUE(comesToShow("(+60)"));
    phone.touchEnded(0, 248, 281);
    look("growth-arena-held");
    tap("リセット");
    tap(245, 357);
    look("growth-arena-divided");
    tap("はい", 3);
    // The 60 held before were taken back by the reset, so what is stored comes from the button
    // that divides.
    EXPECT_EQ(server.player()->character(base).at("zurovez_eraro_point_for_active_skill"), 30);
    expectSameAtServer(base);
    tap(160, 240, 2);
    for (int i = 0; i < 2; ++i) {
        goBack(2);
    }
    look("growth-back-at-menu");
    tap(80, 234, 2);
    lookTidy("growth-plus-points");
    const auto before = CharacterBox::find(static_cast<uint64_t>(base));
    tap(242, 197);
    tap("ＯＫ", 6);
    look("growth-plus-added");
    const auto after = CharacterBox::find(static_cast<uint64_t>(base));
    EXPECT_GT(after->attackDamagePlus, 0);
    // As the question has promised.
    EXPECT_EQ(after->attackDamage, before->attackDamage + 2 * after->attackDamagePlus);
    expectSameAtServer(base);
}

// Only the film before it is left out.
TEST_F(GrowthTest, OffersTheChoiceWhenItsFilmIsSkipped) {
    openMenu();
    tap(80, 286, 2);
    tap(41, 235);
    tap(270, 101, 2);
    powerUp();
    // The tap that skips must not come before the film, so its player is looked for by file name
    // first.
    ASSERT_TRUE(phone.runUntil(
        [] {
            return LessonTargets::findBelow<RZSSPlayer>(
                *engine::Director::instance().getRunningScene(), [](const RZSSPlayer& film) {
                    return film.getFileName() ==
                           "reinforce_3rd_01_ability_liberation_character.ssd";
                });
        },
        20));
    tap(285, 410);
    look("growth-team-skills-skipped");
    EXPECT_TRUE(comesToShow("ＯＫ"));
    // Skipping must not choose for him: no choice has been sent yet.
    EXPECT_EQ(std::ranges::count(server.takePaths(), kFinish), 0);
}

TEST_F(GrowthTest, OffersTheChoiceAgainAfterAKill) {
    openMenu();
    tap(80, 286, 2);
    look("growth-books");
    tap(41, 235);
    tap(270, 101, 2);
    powerUp();
    phone.run(8);
    // The feed is paid but the skill is not chosen, so the backup has to stay for the next start.
    EXPECT_TRUE(ReinforceManager::isExistBackupData());
    look("growth-team-skills");
    ASSERT_EQ(std::ranges::count(server.takePaths(), kExecute), 1);
    // Killed here; the next start asks the server what is open.
    show(new ReinforceBaseSelectScene());
    // Empty until the server has answered, which is how the wait below knows that the callback
    // came.
    std::optional<SessionState> state;
    ReinforceManager::reinforceRecovery(
        ReinforceManager::restoreContext(), agent,
        [&state](RZHttpAgent&, SessionState answer) { state = answer; });
    ASSERT_TRUE(phone.runUntil([&] { return state.has_value(); }, 20));
    EXPECT_EQ(state, SessionState::Exists);
    show(new ResumedReinforceScene());
    phone.run(4);
    lookTidy("growth-team-skills-again");
    tap("ＯＫ", 2);
    // Going on without a choice warns that the skill would be lost. The answer no leads back to
    // the choice, and the same button asks again once a skill is picked.
    tap(160, 82);
    lookTidy("growth-team-skills-lost");
    tap("いいえ");
    tap(96, 282);
    lookTidy("growth-team-skills-board");
    tap(160, 82, 2);
    look("growth-team-skills-sure");
    tap("はい", 4);
    look("growth-team-skills-final");
    EXPECT_EQ(std::ranges::count(server.takePaths(), kFinish), 1);
    // Skill 3 was in the first slot from the start; the chosen one fills the second.
    EXPECT_EQ(server.player()->character(base).at("option_skill_2_id"), 1);
    EXPECT_EQ(CharacterBox::find(static_cast<uint64_t>(base))->optionSkills.size(), 2u);
    expectSameAtServer(base);
}

// The title's button and another tap on the same cells come too early.
TEST_F(GrowthTest, LetsNothingBeTouchedWhileCellsOpen) {
    server.player()->gainItem(2004, 20);
    server.player()->gainItem(2005, 20);
    showLimitBreaks();
    tap(160, 140);
    tap(160, 98);
    lookTidy("limit-break-question");
    tapText(phone, "はい");
    const auto isOpened = [this] {
        return server.player()->character(base).value("limit_break_sequence", 0) == 3;
    };
    // Waits for the server to have stored it instead of for a fixed time, so what follows happens
    // while the cells are still opening.
    ASSERT_TRUE(phone.runUntil(isOpened, 20));
    phone.run(0.3);
    EXPECT_FALSE(isScreenFree());
    // Asks whether the screen is free before it taps, so no tap lands once it is. If one of the
    // early taps got through, the title checked below would be gone.
    const auto isOver = [this] {
        const bool isFree = isScreenFree();
        if (!isFree) {
            phone.tap(28, 412);
        }
        return isFree;
    };
    EXPECT_TRUE(phone.runUntil(isOver, 20));
    phone.run(1);
    EXPECT_TRUE(isShown("限界突破"));
    expectSameAtServer(base);
}

TEST_F(GrowthTest, LeadsFromMissingCoinsToWhereTheyAreGot) {
    // Gains the negative of what he has, which leaves exactly 0.
    server.player()->gain("current_money", -server.userValue("current_money"));
    UserDataManager::getInstance().saveUserJSON(JsonTree(server.player()->figures.dump()));
    showLimitBreaks();
    tap(160, 140);
    tap(160, 98);
    look("limit-break-short");
    tap(232, 222);
    look("limit-break-coins");
    EXPECT_TRUE(isShown(rzresource::material_guide::TITLE_CRELL));
}

TEST_F(GrowthTest, GrowsGroupsByThemselves) {
    beginAutomaticRun();
    look("automatic-question");
    tap("どちらも", 3);
    look("automatic-plan");
    tap("強化確認", 2);
    look("automatic-confirm");
    tap("強化する");
    EXPECT_TRUE(comesToShow("おまかせ強化結果", 1));
    lookTidy("automatic-end");
    // The choices of the run are sent without asking the player.
    EXPECT_EQ(std::ranges::count(server.takePaths(), kFinish), 2);
    EXPECT_FALSE(AutoReinforceManager::isExistAutoReinforceRecoveryData());
    expectSameAtServer(base);
}

// An errand's gift after the first of them opens a page of its own. The run goes on behind it,
// once.
TEST_F(GrowthTest, GoesOnWithTheGroupsAfterSomebodyNew) {
    server.world().requests.addToReply(
        kExecute, [isGiven = false](sample::Player& player, sample::Json& reply) mutable {
            // exchange() returns the old value and sets the flag, so the first reply alone carries
            // the gift. The flag lives in the lambda, which has to be mutable for that.
            if (!std::exchange(isGiven, true)) {
                // He is added at the server as well as to the reply, or the two boxes would differ
                // at the end.
                const int64_t id = player.addCharacter(5, sample::Json::object());
                sample::Json somebody = player.character(id);
                somebody["new_character"] = true;
                const sample::Json gift{{"user_character", somebody}};
                reply["errand_bonuses"]["10"] = sample::Json::array({gift});
            }
        });
    beginAutomaticRun();
    tap("どちらも", 3);
    tap("強化確認", 2);
    tap("強化する", 2);
    tapText(phone, "強化する");
    // Taps through what comes before the page and stops as soon as it is there, so that it is not
    // tapped away unseen.
    for (int i = 0; i < 12 && !isShown("キャラ詳細"); ++i) {
        phone.run(1);
        if (!tapText(phone, "ＯＫ")) {
            phone.tap(160, 240);
        }
    }
    ASSERT_TRUE(isShown("キャラ詳細"));
    phone.run(1);
    look("automatic-somebody-new");
    tap(160, 300);
    phone.run(8);
    look("automatic-end-after-gift");
    EXPECT_TRUE(isShown("おまかせ強化結果"));
    // Two, as in the run without a gift: none was dropped or sent again because of the page.
    EXPECT_EQ(std::ranges::count(server.takePaths(), kFinish), 2);
    expectSameAtServer(base);
}

// The game ended in the middle of it: who was started is shown as he is now.
TEST_F(GrowthTest, ShowsWhatAnAutomaticRunHasBroughtAfterAKill) {
    // With the one from the constructor there are three of kind 1, enough for a group.
    addCharacter(1);
    addCharacter(1);
    synchronise();
    auto& manager = AutoReinforceManager::getInstance();
    manager.category = CATEGORY_ALL;
    // The recipes follow the category, so it is set before. They are then fitted to the coins, and
    // the run starts with what is left.
    manager.createAutoReinforceRecipes();
    manager.updateWithinCrell();
    bool hasStepped = false;
    manager.startAllAutoReinforce(agent, [&](AutoReinforceManager::Result) { hasStepped = true; },
                                  {});
    // Stops after the first step, with the recovery data still there. A new scene then shows the
    // result from it.
    ASSERT_TRUE(phone.runUntil([&] { return hasStepped; }, 20));
    ASSERT_TRUE(AutoReinforceManager::isExistAutoReinforceRecoveryData());
    show(new ResumedAutoReinforceScene());
    phone.run(2);
    lookTidy("automatic-after-kill");
    EXPECT_TRUE(comesToShow("おまかせ強化結果"));
    tap("閉じる", 2);
    // Closing the result is what ends the run for good.
    EXPECT_FALSE(AutoReinforceManager::isExistAutoReinforceRecoveryData());
}

TEST_F(GrowthTest, ProposesGroupsAtOnceAmongThousands) {
    addCharacters(5000);
    synchronise();
    auto& manager = AutoReinforceManager::getInstance();
    manager.category = CATEGORY_ALL;
    const double planned = bestSeconds([&] { manager.createAutoReinforceRecipes(); }, 1);
    EXPECT_LT(planned, 0.1);
    // There are more candidates than a run takes, so the list is cut at its maximum.
    EXPECT_EQ(manager.getEnabledRecipes().size(), size_t{AutoReinforceManager::GROUPS_MAX});
    std::cout << "planned in " << planned << " s\n";
}

TEST_F(GrowthTest, DrinksForProficiencyAndOpensTheArenasLimitBreak) {
    server.player()->changeCharacter(base, {{"level", 40}});
    server.player()->gainItem(1002, 9);
    server.player()->gainItem(1003, 9);
    server.player()->gainItem(1101, 1);
    // Nine of each of the fifteen stones, 2001 to 2015.
    for (int stone = 2001; stone <= 2015; ++stone) {
        server.player()->gainItem(stone, 9);
    }
    showLimitBreaks();
    tap(165, 348);
    lookTidy("proficiency");
    tap(279, 342, 0.5);
    look("proficiency-chosen");
    tap("はい", 4);
    look("proficiency-risen");
    // He began with 300.
    EXPECT_GT(server.player()->character(base).at("proficiency"), 300);
    tap(40, 95);
    lookTidy("arena-limit-break");
    tap("はい", 6);
    look("arena-limit-break-done");
    EXPECT_EQ(server.player()->character(base).at("pirates_limit_break_status"), 1);
    expectSameAtServer(base);
}

TEST_F(GrowthTest, EvolvesAndDrawsAnew) {
    server.player()->changeCharacter(base, {{"level", 50}});
    // Characters 41 and 5 feed the evolution, item 1007 pays for the pencil.
    addCharacter(41, R"({"quantity":3})");
    addCharacter(5);
    server.player()->gainItem(1007, 5);
    synchronise();
    syncItems();
    show(new EffectPencilSelectScene());
    phone.run(1.5);
    look("pencil-selection");
    tap(41, 275, 2);
    look("pencil-help");
    tap("ＯＫ");
    look("pencil");
    tap(240, 75);
    look("pencil-question");
    tap("はい", 6);
    look("pencil-drawn");

    show(new EvolutionSelectScene());
    phone.run(1.5);
    look("evolution-selection");
    tap(100, 275, 2);
    look("evolution");
    // Held for a second, the picture opens for a close look; going back returns to the evolution.
    phone.touchBegan(0, 230, 245);
    phone.run(1);
    phone.touchEnded(0, 230, 245);
    phone.run(2);
    look("evolution-close-look");
    goBack(3);
    tap(160, 72, 2);
    phone.run(8);
    look("evolution-done");
    // The base was 51. He keeps his id in the box and changes his character.
    EXPECT_EQ(server.player()->character(base).at("character_id"), 52);
    // He is asked whether to go on with the new form.
    const auto isOver = [] { return RZScene<EvolutionSelectScene>::current() != nullptr; };
    // Declines whatever is still asked until the selection is back, at most 20 times.
    for (int i = 0; i < 20 && !isOver(); ++i) {
        tap("いいえ");
    }
    EXPECT_TRUE(isOver());
}

TEST_F(GrowthTest, TellsWhereMaterialsAreToBeHad) {
    openMenu();
    tap(80, 338, 2);
    tap(287, 283, 1.5);
    lookTidy("growth-guide");
    EXPECT_TRUE(isShown("見張り台の訓練"));
}

// To one of an event's two quests, which lie in a folder on the special island.
TEST_F(GrowthTest, LeadsIntoTheFolderOfAQuest) {
    // Other rows would stand in the guide as well and could lie where the test taps.
    litesql::deleteFrom<MstMaterialGuideModel>();
    addRows<MstMaterialGuideModel>(
        "serverId, category, obtainQuestsJson, startAt, endAt",
        R"((1, 1, '[{"quest_id":203,"display_name":"Festival"}]', 1, 253402214400))");
    TutorialContentLockUtility::setUnlockContentCategory(
        MstUnlockLevelModel::UNLOCK_CATEGORY_EVENT_QUEST);
    openMenu();
    tap(80, 338, 2);
    tap(287, 283, 1.5);
    look("growth-guide-quest");
    ASSERT_TRUE(isShown("Festival"));
    tap(166, 189, 3);
    // The map is there before its menu, so the wait is for both.
    ASSERT_TRUE(phone.runUntil(
        [] {
            const auto* const map = RZScene<AreaMapScene>::current();
            return map && map->getMenu();
        },
        20));
    phone.run(1);
    look("growth-guide-folder");
    EXPECT_EQ(RZScene<AreaMapScene>::current()->getMenu()->getCount(), 2u);
}

TEST_F(GrowthTest, ShowsWhomThePlayerHasMet) {
    synchronise();
    // Scenario 2 counts as read; another one stays hidden behind question marks below.
    addRows<korveldb::UserScenario>("mstScenarioUniqueId", "(2)");
    show(new LogbookScene());
    phone.run(1.5);
    look("logbook");
    tap("キャラクター日誌", 3);
    look("logbook-characters");
    goBack(1.5);
    tap("ストーリー日誌", 2);
    tap("はじまりの海", 1.5);
    look("logbook-stories");
    EXPECT_TRUE(comesToShow("？？？？？")) << "not read yet";
    tap("見張りの贈り物", 4);
    look("logbook-story");
    goBack();  // it goes on
    // Going back in a story does not leave it, so the logbook's title must not be there yet.
    EXPECT_FALSE(isShown("航海日誌"));
}

}  // namespace
