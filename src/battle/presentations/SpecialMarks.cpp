/*
 * Shows over the characters what a special skill has given. A plain gain gets a small mark chosen
 * by its type, while one that brought an effect is turned into hits, and those that cause a state
 * are shown. Both kinds draw their places from one counter for each character, so they fill the
 * same grid without covering each other. A mark is handed to the run's elements and then follows
 * its bearer on its own.
 */
#include "battle/presentations/SpecialMarks.h"

#include <array>
#include <map>

#include "battle/actors/Actor.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/HitEffect.h"
#include "battle/run/BattleRun.h"

namespace Quest {
namespace {

constexpr int kColumns = 3;

// Fills rows from left to right and then goes down: index 4 is column 1 of row 1, which gives 20
// and -20.
engine::Point offsetOf(int index) {
    constexpr float kStep = 20;
    return {kStep * static_cast<float>(index % kColumns),
            -kStep * static_cast<float>(index / kColumns)};
}

// One of several at a character, which it goes with. They fill a grid.
class Mark : public Effect {
public:
    Mark(BattleRun& run, const std::string& file, Actor& bearer, const engine::Point& offset)
        : Effect(run, file, {}, FieldDepth::Hit), m_bearer(&bearer), m_offset(offset) {
        // Without this the mark would stand at its starting point until the first tick.
        follow();
    }

    void tick() override {
        follow();
        Effect::tick();
    }

private:
    void follow() {
        // There may be no player to move.
        if (player()) {
            player()->setPosition(standOf(*m_bearer) + m_offset);
        }
    }

    engine::Ref<Actor> m_bearer;
    engine::Point m_offset;
};

}  // namespace

void showSpecialMarks(BattleRun& run, Actor& user, const std::vector<SpecialGain>& gains,
                      bool isSecond) {
    // By the types of special effects.
    constexpr std::array<const char*, 11> kMarks{"",
                                                 "",
                                                 "lite_attack_up",
                                                 "lite_damage_plus",
                                                 "lite_chain_upper_limit",
                                                 "lite_chain_up",
                                                 "lite_chain_up",
                                                 "lite_whole_attack",
                                                 "",
                                                 "lite_base_attack_up",
                                                 "lite_base_attack_up"};
    // The next free place in the grid of each.
    std::map<const Actor*, int> places{{&user, isSecond ? kColumns : 0}};
    // A character not yet in the map starts at 0. The user starts at 3 for a second skill, which
    // is the first place of the next row, 0 and -20. This refers to the local map and must not be
    // kept beyond this call.
    const auto nextAt = [&places](const Actor& bearer) { return offsetOf(places[&bearer]++); };
    for (const SpecialGain& gain : gains) {
        const auto type = static_cast<size_t>(gain.type);
        // Types with an empty name, such as 0, 1 and 8, have no mark and take up no place in the
        // grid. Types beyond the table are passed over too.
        if (!gain.came && type < kMarks.size() && *kMarks[type]) {
            run.elements->add<Mark>(std::string(kMarks[type]) + ".ssd", user, nextAt(user));
        }
        for (const SkillHit& hit :
             gain.came ? hitsOf(*run.battle, *gain.came) : std::vector<SkillHit>()) {
            // Only what puts somebody into a state has a picture here.
            if (hit.isState) {
                // The hit is shown for the user of the effect that came, who need not be the user
                // of the special skill.
                showHit(run, *gain.came->user, hit, {}, nextAt);
            }
        }
    }
}

}  // namespace Quest
