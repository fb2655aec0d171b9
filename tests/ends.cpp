// ends SEED [NUMBER]: plays random battles and prints a line for each: how it has ended, and a sum
// over all that its saves hold. Two builds whose lines are the same play by the same rules. A
// single battle is told in full, value by value.
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <sstream>
#include <string>

#include "battle/actors/BattleSave.h"
#include "battle/data/Packing.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "tests/kit/PlayerDatabase.h"
#include "tests/kit/RandomBattle.h"
#include "tests/kit/Seeds.h"

namespace {

// A line for each value, after its places in the lists around it.
void tell(const std::string& place, const msgpack::object& value) {
    if (value.type == msgpack::type::ARRAY) {
        for (uint32_t i = 0; i < value.via.array.size; ++i) {
            tell(place + "." + std::to_string(i), value.via.array.ptr[i]);
        }
    } else {
        std::ostringstream text;
        text << value;
        std::printf("%s = %s\n", place.c_str(), text.str().c_str());
    }
}

// Looks whenever the director goes on.
struct Sum : Quest::BattleWatcher {
    explicit Sum(bool isTold) : isTold(isTold) {}

    void begin(Quest::BattleRun&) override {}
    void tick(Quest::BattleRun& run) override {
        const Quest::DirectorState now = run.logic->state();
        if (std::exchange(state, now) == now) {
            return;
        }
        const std::string packed = pack(Quest::BattleSave(*run.battle));
        const int chance = Quest::BattleRandom(run.battle->random).below(1 << 20);
        sum = sum * 31 + std::hash<std::string>()(packed) + static_cast<size_t>(chance);
        if (isTold) {
            const std::string bytes = decodeBase64(packed);
            std::printf("---- turn %d, state %d, chance %d\n", run.battle->progress.battleTurns,
                        static_cast<int>(now), chance);
            tell("", msgpack::unpack(bytes.data(), bytes.size()).get());
        }
    }

    bool isTold;
    Quest::DirectorState state = Quest::DirectorState::Initialized;
    size_t sum = 0;
};

}  // namespace

int main(int count, char** arguments) {
    Seeds seeds(count, arguments, 1);
    const PlayerDatabase player;
    for (const uint32_t seed : seeds.all()) {
        Sum sum(seeds.number == 1);
        const RandomBattle battle(seed, {}, 0, &sum);
        std::printf("%u: %s in turn %d, damage %lld, sum %016zx %s\n", seed,
                    battle.isWon ? "won" : "lost", battle.turns,
                    static_cast<long long>(battle.damage), sum.sum, battle.fault.c_str());
    }
}
