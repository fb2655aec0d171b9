#include "battle/presentations/SpecialMarks.h"

#include <array>
#include <set>

#include "battle/actors/Actor.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/HitEffect.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/EffectTargets.h"

namespace Quest {
namespace {

constexpr int kColumns = 3;

engine::Point offsetOf(int index) {
    constexpr float kStep = 20;
    return {kStep * static_cast<float>(index % kColumns),
            -kStep * static_cast<float>(index / kColumns)};
}

// One of several at a character, which it goes with. They fill a grid.
class Mark : public Effect {
public:
    Mark(BattleRun& run, const std::string& file, Actor& bearer, int index)
        : Effect(run, file, {}, FieldDepth::Hit), m_bearer(&bearer), m_index(index) {
        follow();
    }

    void tick() override {
        follow();
        Effect::tick();
    }

private:
    void follow() {
        if (player()) {
            player()->setPosition(standOf(*m_bearer) + offsetOf(m_index));
        }
    }

    engine::Ref<Actor> m_bearer;
    int m_index;
};

// Only what puts somebody into a state has a picture here.
void showStates(BattleRun& run, const Came& came, const engine::Point& offset = {}) {
    for (const SkillHit& hit : hitsOf(*run.battle, came)) {
        if (hit.isState) {
            showHit(run, *came.user, hit, {}, offset);
        }
    }
}

}  // namespace

void showSpecialMarks(BattleRun& run, Actor& user, const std::vector<SkillEffect>& effects,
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
    constexpr int kOfSkills = 8;
    int index = isSecond ? kColumns : 0;
    for (const SkillEffect& effect : effects) {
        const auto type = static_cast<size_t>(effect.type);
        if (effect.type == kOfSkills) {
            SkillEffect ofSkills = effect;
            ofSkills.type = static_cast<int>(effect.args.integer("effect_type"));
            showStates(run, cameOf(*run.battle, user, ofSkills), offsetOf(index++));
        } else if (type < kMarks.size() && *kMarks[type]) {
            run.elements->add<Mark>(std::string(kMarks[type]) + ".ssd", user, index++);
        }
    }
}

void showFellowMarks(BattleRun& run, const std::vector<Actor*>& fellows) {
    std::set<int> shown;
    for (Actor* const fellow : fellows) {
        for (const SkillEffect& effect : fellow->fellowEffect.effects) {
            if (findsTarget(*run.battle, *fellow, effect) && shown.insert(effect.type).second) {
                showStates(run, cameOf(*run.battle, *fellow, effect));
            }
        }
    }
}

}  // namespace Quest
