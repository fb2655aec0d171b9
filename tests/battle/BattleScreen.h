/*
 * Gives tests a whole battle on a simulated phone, with the server's answer made up by
 * battleAnswer. A test first calls open, which starts the scene and runs it to the player's first
 * turn; the accessors reach through the scene and can't be used before. After that the test taps,
 * either at a point of the screen or straight at an ally, lets the phone run until something is
 * true, and looks at the battle or at the animations that are playing.
 */
#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <stdexcept>
#include <string>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/rules/Outcome.h"
#include "battle/run/BattleRun.h"
#include "battle/run/Waits.h"
#include "battle/special/Readiness.h"
#include "battle/taps/Timing.h"
#include "data/tutorial/TutorialProgress.h"
#include "db/models/user/UserConditionModel.h"
#include "scenes/quest/QuestScene.h"
#include "tests/battle/FighterTexts.h"
#include "tests/battle/InForce.h"
#include "tests/kit/NewPlayer.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {

// Three against three who rarely strike. Each ally can get more members.
inline std::string battleAnswer(const std::string& first = {}, const std::string& second = {},
                                const std::string& third = {}) {
    return R"({"user_quest_id":1,"background":{"file_list":[]},"sounds":{"normal":"","boss":""},)"
           R"("chance_slot_rate":{"1":1,"2":1,"3":1},"allies":[)" +
           fighter(1, 1, 1, 90, first) + "," + fighter(2, 1, 2, 70, second) + "," +
           fighter(3, 2, 1, 30, third) + R"(],"enemies":[{"wave":1,"characters":[)" +
           fighter(11, 1, 1, 230) + "," + fighter(12, 1, 2, 250) + "," + fighter(13, 2, 1, 290) +
           "]}]}";
}

// A battle on the phone, in the player's first turn.
class BattleScreen : public NewPlayer {
protected:
    // In the tutorial nothing can be skipped.
    BattleScreen() {
        TutorialProgress::set(TutorialProgress::kAllDone);
        // Marked as seen, so that neither tip comes up in the middle of a battle.
        for (const auto* tip : {&UserConditionModel::isShowedLeaderActionTip,
                                &UserConditionModel::isShowedSkillActionHelpInQuest}) {
            tip->set(true);
        }
    }
    // The director is shared by all tests of the process. It is reset in the body, before the
    // members are destroyed, so the resources are still there while it lets go of the scene.
    ~BattleScreen() override { engine::Director::instance().reset(); }

    void open(const std::string& answer) {
        // The answer has to be in place before the scene runs and asks for it. Resetting the
        // director afterwards drops an earlier scene, so a test can open a second battle.
        server.answer("/quests/start.json", {.body = answer});
        engine::Director::instance().reset();
        m_scene = new QuestScene({.questId = 101, .areaId = 1, .deckPosition = 1});
        runScreen(m_scene);
        if (!phone.runUntil([&] { return run().logic->state() == DirectorState::PlayerTurn; },
                            30)) {
            // Also a fixture's constructor goes no further.
            throw std::runtime_error("the battle stands still in state " +
                                     std::to_string(static_cast<int>(run().logic->state())));
        }
        // Makes the skills of all allies ready at once, without turns having to pass.
        battle().field.allies.each([](Actor& each) { each.skill.remainingTurns = 0; });
    }
    BattleRun& run() { return m_scene->run(); }
    Battle& battle() { return *run().battle; }
    Actor& ally(int place) { return *battle().field.allies.at(place); }
    Actor& enemy(int place) { return *battle().field.enemies.at(place); }
    bool playsSkill() { return run().waits->any({Wait::Skill}); }
    // False if a skill still plays when the time is over. Where none has begun it is true as well,
    // so a test should check playsSkill first.
    bool waitForEnd() {
        return phone.runUntil([&] { return !playsSkill(); }, 20);
    }
    // As somebody does who has seen enough.
    void tapTwice() {
        phone.tap(160, 240);
        phone.tap(160, 240);
    }
    // Needed after a test has changed the battle by hand, since readiness is worked out here and
    // not when it is read. The outcome is dropped.
    void refresh() {
        Outcome outcome;
        refreshReadiness(battle(), outcome);
    }
    void tapAlly(int place) {
        // Waits for the input lock to end. Whether it did isn't checked here; the expectation on
        // the attack below names the place if the tap isn't taken.
        phone.runUntil([&] { return battle().taps.inputLockTicks == 0; }, 2);
        EXPECT_TRUE(run().taps->attack(ally(place))) << place;
    }
    // With a perfect timing, if somebody strikes already.
    void tapInTime(int place) {
        const auto isTime = [&] {
            // Read anew at each step, because the attacker can change while the phone runs. If
            // nobody strikes, the end of the lock is enough.
            const Actor* const striking = battle().taps.currentAttacker.get();
            return battle().taps.inputLockTicks == 0 &&
                   (!striking || judge(*striking) == Timing::Perfect);
        };
        EXPECT_TRUE(phone.runUntil(isTime, 10)) << place;
        EXPECT_TRUE(run().taps->attack(ally(place))) << place;
    }
    void begin(StateKind kind) { putInForce(battle(), kind, 3).value = 10; }
    // How often an animation is on the screen now.
    int countPlaying(const std::string& file) { return countIn(run().elements->node(), file); }
    // Takes any node, so that a part of the screen can be counted too. Names are compared whole,
    // exactly as the player holds them.
    static int countIn(const engine::Node& node, const std::string& file) {
        return static_cast<int>(
            std::ranges::count(findAll<RZSSPlayer>(node), file, &RZSSPlayer::getFileName));
    }
    void look(const std::string& name) {
        EXPECT_TRUE(phone.savePicture(picturePath("skill-" + name)));
    }

    // Built in place before the constructor's body and so before any scene. As an optional it can
    // also be let go of earlier by a test.
    std::optional<DeliveredResources> m_resources{std::in_place};
    // Set by open, null until then.
    QuestScene* m_scene = nullptr;
};

}  // namespace Quest
