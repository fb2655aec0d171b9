/*
 * Asks announceExceed until nobody is left and turns each actor into an announcement whose place,
 * depth and delay come from its running number. All are added in one call, and only their delays
 * spread them out in time. The last one also owns the dark layer behind the whole series, which
 * goes when that announcement is destroyed.
 */
#include "battle/presentations/ExceedReady.h"

#include "battle/actors/Battle.h"
#include "battle/actors/ExceedReach.h"
#include "battle/bars/ExceedFile.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/run/BattleRun.h"
#include "battle/special/ExceedSkills.h"
#include "engine/ColorLayer.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// Three stand below each other; those after them take the same places.
constexpr int kPlaces = 3;
constexpr float kStep = 100;
constexpr int kTicksBetween = 10;
constexpr int kTicksOfThree = 88;

// Two of the files have another ending.
std::string fileOf(const Actor& actor) {
    const bool isOfAttribute = exceedKindOf(actor) == ExceedKind::Attribute;
    return exceedFile(actor, isOfAttribute ? "standby_cutin.ssd" : "standby_cutine.ssd");
}

RZSSTextureChangeData picturesOf(const Battle& battle, const Actor& actor) {
    const std::string kind = exceedKindOf(actor) == ExceedKind::Multiple ? "ex" : "attribute";
    return {
        {kind + "_supernaturalization_standby_cutin_r_dummy.png", ownPortraitOf(battle, actor)}};
}

class ExceedReady : public Effect {
public:
    ExceedReady(BattleRun& run, const Actor& actor, int number)
        : Effect(run, fileOf(actor),
                 UtilityForKorvel::getGameWindowCenter() -
                     engine::Point{0, kStep * static_cast<float>(number % kPlaces)},
                 ScreenDepth::CutIn + -number, picturesOf(*run.battle, actor)),
          m_pause(run.elements->pause()) {
        hold(Wait::Skill);
        // Number 4 takes place 1, 100 from the centre, and waits 1 * 10 + 1 * 88 = 98 ticks.
        setDelay(number % kPlaces * kTicksBetween + number / kPlaces * kTicksOfThree);
    }

    ~ExceedReady() override {
        if (m_dark) {
            m_dark->removeFromParent();
        }
    }
    // All that lies behind the announcements, from now on.
    void darken(int count) {
        constexpr engine::Color4 kDark{0, 0, 0, 128};
        m_dark = engine::ColorLayer::create(kDark, UtilityForKorvel::getWinSize());
        // The numbers end at count - 1, so a depth lowered by count lies one below the last
        // announcement.
        m_run.elements->screenLayer().addChild(m_dark,
                                               static_cast<int>(ScreenDepth::CutIn + -count));
    }

private:
    ScreenElementManager::Pause m_pause;
    engine::Ref<engine::ColorLayer> m_dark;
};

}  // namespace

bool showExceedReady(BattleRun& run) {
    ExceedReady* last = nullptr;
    int number = 0;
    // Only a null answer ends this loop, so announceExceed has to run out of actors when called
    // again and again.
    while (const Actor* const actor = announceExceed(*run.battle)) {
        last = run.elements->add<ExceedReady>(*actor, number++);
    }
    // Several half-transparent layers would add up to a deeper black, so only one is made. It
    // belongs to the announcement with the longest delay.
    if (last) {
        last->darken(number);
    }
    return last;
}

}  // namespace Quest
