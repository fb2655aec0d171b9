/*
 * Plays a made-up battle of two waves by itself while one resource file is withheld, and answers
 * in words what went wrong. quest() builds the battle as JSON from the pieces of fighter(), and
 * fight() ticks it to its end with auto play and skills. fightWithout() prepares the databases,
 * resources and characters that the fight needs.
 */
#include "tests/kit/ShownBattle.h"

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/run/BattleRun.h"
#include "framework/json/JsonTree.h"
#include "resources/HeldResources.h"
#include "tests/kit/MasterDatabases.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Stage.h"
#include "tests/kit/WithheldFile.h"

namespace {

using namespace Quest;

std::string fighter(int id, int place, const std::string& more) {
    // quest() numbers the allies 1 to 3 and the enemies 11 to 13, so the number tells the side.
    const bool isEnemy = id > 9;
    // Places fill a column of two rows before the next: place 2 gives column 2, row 1, y 250 and
    // attribute 3.
    return "{\"unique_id\":" + std::to_string(id) + ",\"character_id\":" + (isEnemy ? "2" : "1") +
           ",\"column\":" + std::to_string(place / 2 + 1) +
           ",\"row\":" + std::to_string(place % 2 + 1) + ",\"x\":" + (isEnemy ? "230" : "90") +
           ",\"y\":" + std::to_string(250 + 40 * (place % 2)) +
           R"(,"health":2000,"attack_damage":120,"scale":1,"level":1,"attribute":)" +
           std::to_string(place + 1) +
           R"(,"character_type":1,"unit_size":1,"combo":1,"movement_speed":20,"tap_difficulty":"s",)"
           R"("motion_ssd_prefix":"motion","attack_destination":1,"ai":{"attack_interval":2,)"
           R"("start_at":1})" +
           more + "}";
}

// Each ally's skill has effects of its own: blows, states of both sides, healing, slots.
std::string quest() {
    // Each entry is the inside of a JSON array without its brackets, and entry i goes to ally i +
    // 1.
    const char* const kEffects[]{
        R"({"type":1,"coefficient":3,"location":"single"},{"type":16,"turn":2,"value":50})",
        R"({"type":8,"turn":2,"coefficient":1.5},{"type":5,"value":300},{"type":13,"turn":1})",
        R"({"type":2,"value":400},{"type":17,"from":[1,2],"to":[95]},{"type":12,"turn":2,)"
        R"("coefficient":0.5})"};
    std::string allies;
    std::string enemies;
    for (int i = 0; i < 3; ++i) {
        const std::string comma = i ? "," : "";
        allies += comma + fighter(i + 1, i,
                                  R"(,"ability_id":1,"ability":{"interval":2,"start_at":0,)"
                                  R"("conditions":[],"effects":[)" +
                                      std::string(kEffects[i]) + "]}");
        enemies += comma + fighter(i + 11, i, "");
    }
    // Both waves get the same text of enemies, so their numbers 11 to 13 come twice.
    return R"({"background":{"file_list":["sample_battle_sea.ssd"]},)"
           R"("chance_slot_rate":[{"type":1,"frequency":2},{"type":98,"frequency":2},)"
           R"({"type":100,"frequency":1}],"allies":[)" +
           allies + R"(],"enemies":[{"wave":1,"characters":[)" + enemies +
           R"(]},{"wave":2,"is_boss":true,"characters":[)" + enemies + "]}]}";
}

// It goes its way without anybody who draws it.
std::string fight() {
    Stage stage;
    BattleRun run;
    run.battle->quest.read(JsonTree(quest()));
    // A fixed seed, so that fights without different files start from the same random numbers.
    run.battle->random = BattleRandom(1);
    stage.scene()->addChild(&run.elements->node());
    run.logic->start();
    run.autoTap->setAutoPlay(true);
    int turn = -1;
    // The limit ends a battle that hangs; it is then told with the state in which it stands.
    for (int i = 0; i < 30'000 && !run.logic->isOver(); ++i) {
        const int now = run.battle->progress.battleTurns;
        // Turns 0, 1, 2 and 3 go to allies 0, 1, 2 and 0 again, so each skill gets its chance.
        Actor* const user = run.battle->field.allies.at(now % 3);
        // The turn is marked only once the skill was accepted; until then each tick tries again.
        if (run.logic->mayPlayerAct() && turn != now && run.taps->skill(*user)) {
            turn = now;
        }
        run.tick();
    }
    return !run.logic->isOver()
               ? "stands still in state " + std::to_string(static_cast<int>(run.logic->state()))
           : run.logic->isCleared() ? ""
                                    : "is lost";
}

}  // namespace

std::string fightWithout(const std::string& file) {
    const MasterDatabases master;
    const SampleResources resources;
    // Stands before the loading below, so the characters too must do without the file.
    const WithheldFile withheld(file);
    HeldResources held;
    // The two values of character_id that fighter() writes.
    for (const int character : {1, 2}) {
        held.add(RESOURCE_CHARACTERS, character);
    }
    return held.loadNow() ? fight() : "the characters can't be loaded";
}

std::set<std::string> filesOfBattle() {
    fightWithout({});
    return WithheldFile::found();
}
