#include <gmock/gmock.h>

#include "data/growth/AutoReinforceManager.h"
#include "data/growth/UserLimitBreakItemManager.h"
#include "db/models/user/ShownFlags.h"
#include "scenes/growth/AutoReinforceResultScene.h"
#include "scenes/growth/GrowthPickScenes.h"
#include "scenes/growth/ReinforceBaseSelectScene.h"
#include "scenes/growth/ReinforceResultScene.h"
#include "tests/kit/Tidiness.h"
#include "tests/scenes/character/BoxTest.h"

namespace {

constexpr const char* kExecute = "POST /compositions/execute_with_transaction.json";
constexpr const char* kFinish = "POST /compositions/finish";

// Somebody for every kind of growth, with what feeds him.
struct GrowthTest : BoxTest {
    GrowthTest() : BoxTest(Kinds::OfTheTryOut) {
        ShownFlags::updateShowedSkillBookTipFlag(true);
        ShownFlags::updateShowedLimitBreakHelpFlag(true);
        server.player()->gain("current_money", 1'000'000);
        base = addCharacter(51, R"({"level":20,"exp":3900,"min_exp":3800,"max_exp":4000,"stamina":500,
                                    "attack":250,"proficiency":300,"option_skill_1_id":3,
                                    "option_skill_1_plus":1})");
        for (const int kind : {1, 2, 3, 4}) {
            addCharacter(kind);
        }
        barrels = addCharacter(20001, R"({"quantity":25,"available_exp_for_composition":400})");
        book = addCharacter(7002);
    }
    ~GrowthTest() override {
        ReinforceManager::clearBackup();
        AutoReinforceManager::clearAutoReinforceBackup();
    }

    int levelOf(int64_t id) const {
        const auto character = CharacterBox::find(static_cast<uint64_t>(id));
        return character ? character->level : 0;
    }
    // What a new login finds is what is shown here.
    void expectSameAtServer(int64_t id) const {
        const auto character = CharacterBox::find(static_cast<uint64_t>(id));
        const sample::Json& kept = server.player()->character(id);
        EXPECT_EQ(character->level, kept.at("level"));
        EXPECT_EQ(character->health, kept.at("stamina"));
        EXPECT_EQ(character->limitBreakSequence, kept.value("limit_break_sequence", 0));
        EXPECT_EQ(server.player()->characters().size(), CharacterBox::all().size());
        EXPECT_EQ(UserDataManager::getInstance().createUserData().getCoin(),
                  server.userValue("current_money"));
    }
    void tap(float x, float y, double seconds = 1) {
        phone.tap(x, y);
        phone.run(seconds);
    }
    // The base stands behind both materials.
    void openMenu() {
        synchronise();
        show(new ReinforceBaseSelectScene());
        phone.run(1.5);
        tap(158, 275, 1.5);
    }
    // Whatever is explained and asked before.
    void powerUp() {
        if (tapText(phone, "ＯＫ")) {
            phone.run(1);
        }
        tap(160, 72);
        while (isShown("はい")) {
            tapText(phone, "はい");
            phone.run(1);
        }
    }

    int64_t base = 0;
    int64_t barrels = 0;
    int64_t book = 0;
};

TEST_F(GrowthTest, GrowsByPartOfAStack) {
    openMenu();
    look("growth-menu");
    tap(80, 338, 2);
    tap(41, 235);  // opens the stack
    for (const float x : {158, 217, 275}) {
        tap(x, 235, 0.3);
    }
    look("growth-materials");
    tap(270, 101, 2);
    look("growth-confirm");
    EXPECT_THAT(untidyTexts(engine::Director::instance().getRunningScene()), testing::IsEmpty());
    powerUp();
    phone.run(10);
    look("growth-result");
    EXPECT_GT(levelOf(base), 20);
    EXPECT_EQ(CharacterBox::find(static_cast<uint64_t>(barrels))->quantity, 22);
    expectSameAtServer(base);
    EXPECT_EQ(std::ranges::count(server.takePaths(), kFinish), 0) << "nothing to be chosen";
}

TEST_F(GrowthTest, OffersTheChoiceAgainAfterAKill) {
    openMenu();
    tap(80, 286, 2);
    look("growth-books");
    tap(41, 235);
    tap(270, 101, 2);
    powerUp();
    phone.run(8);
    look("growth-team-skills");
    ASSERT_EQ(std::ranges::count(server.takePaths(), kExecute), 1);
    // Killed here; the next start asks the server what is open.
    show(new ReinforceBaseSelectScene());
    std::optional<SessionState> state;
    ReinforceManager::reinforceRecovery(
        ReinforceManager::restoreContext(), agent,
        [&state](RZHttpAgent&, SessionState answer) { state = answer; });
    ASSERT_TRUE(phone.runUntil([&] { return state.has_value(); }, 20));
    EXPECT_EQ(state, SessionState::Exists);
    show(new ResumedReinforceScene());
    phone.run(4);
    look("growth-team-skills-again");
    EXPECT_THAT(untidyTexts(engine::Director::instance().getRunningScene()), testing::IsEmpty());
    tapText(phone, "ＯＫ");
    phone.run(2);
    look("growth-team-skills-board");
    phone.run(2);
}

TEST_F(GrowthTest, OpensCells) {
    server.player()->gainItem(2004, 20);
    server.player()->gainItem(2005, 20);
    synchronise();
    runToEnd([this](const AsyncCallback& done) {
        UserLimitBreakItemManager::getInstance().syncUserLimitBreakItemData(agent, done);
    });
    show(new LimitBreakSelectScene());
    phone.run(1.5);
    tap(158, 275, 2);
    look("limit-break");
    tap(160, 140);
    look("limit-break-chosen");
    tap(160, 98);
    look("limit-break-question");
    EXPECT_THAT(untidyTexts(engine::Director::instance().getRunningScene()), testing::IsEmpty());
    tapText(phone, "はい");
    phone.run(6);
    look("limit-break-opened");
    EXPECT_EQ(CharacterBox::find(static_cast<uint64_t>(base))->limitBreakSequence, 3);
    expectSameAtServer(base);
}

TEST_F(GrowthTest, GrowsGroupsByThemselves) {
    for (const int kind : {1, 1, 2, 2, 3}) {
        addCharacter(kind);
    }
    synchronise();
    show(new ReinforceBaseSelectScene());
    phone.run(1.5);
    tap(160, 95, 1.5);
    look("automatic-question");
    tapText(phone, "どちらも");
    phone.run(3);
    look("automatic-plan");
    tapText(phone, "ＯＫ");
    phone.run(2);
    look("automatic-confirm");
    tapText(phone, "はい");
    phone.run(5);
    look("automatic-running");
    phone.run(5);
    look("automatic-end");
}

}  // namespace
