#include "battle/effects/TapEffects.h"

#include "battle/actors/Actor.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "engine/Actions.h"
#include "framework/core/TextFormat.h"

namespace Quest {
namespace {

struct Look {
    Timing timing;
    // As the files call it.
    const char* word;
    const char* onChip;
    const char* sound;
    const char* lastSound;
};
constexpr const char* kPerfect = "se_quest_tap_perfect.ogg";
constexpr const char* kLastPerfect = "se_quest_lasttap_perfect.ogg";
constexpr const char* kMiss = "se_quest_tap_bad.ogg";
constexpr Look kLooks[]{
    {Timing::Good, "good", "good", "se_quest_tap_good.ogg", "se_quest_lasttap_good.ogg"},
    {Timing::Great, "great", "great", "se_quest_tap_great.ogg", "se_quest_lasttap_great.ogg"},
    {Timing::Perfect, "perfect", "perfect", kPerfect, kLastPerfect},
    {Timing::HungryPerfect, "hungry", "perfect", kPerfect, kLastPerfect},
    {Timing::ToyPerfect, "vimvim", "perfect", kPerfect, kLastPerfect},
    {Timing::RushPerfect, "chain_rush", "perfect", kPerfect, kLastPerfect},
    {Timing::FinishPerfect, "finish", "normal", nullptr, kLastPerfect},
};

const Look* lookOf(Timing timing) {
    for (const Look& look : kLooks) {
        if (look.timing == timing) {
            return &look;
        }
    }
    return nullptr;
}

bool hasWaSlot(const Actor& actor) {
    return actor.status.chanceSlot == Slot::Wa && actor.abnormalState.slotDisabledTurns <= 0;
}

// Something has made the tap better or worse than it was.
void tellInfluence(Effect& word, const JudgedTap& tap) {
    for (const auto& [hasHappened, sound] : {std::pair{tap.wasLowered, "se_status_attack_down.ogg"},
                                             {tap.wasRaised, "se_movie_ship_light.ogg"}}) {
        if (hasHappened) {
            word.onEachMark("support", [sound] { playBattleSE(sound); });
        }
    }
}

void showMiss(BattleRun& run, const JudgedTap& tap) {
    RZSSTextureChangeData changes;
    if (tap.wasLowered) {
        changes.emplace_back("timing_tap_empty_miss.png", "timing_tap_block_miss.png");
    }
    const bool isAtAttacker = tap.attacker->abnormalState.paralyzed;
    tellInfluence(
        *run.elements->add<Effect>(
            "chain_miss.ssd",
            isAtAttacker ? standOf(*tap.attacker) - engine::Point{24, 0} : overOf(*tap.target),
            FieldDepth::TapResult, changes),
        tap);
}

// The more hits, the higher.
void playChainSound(BattleRun& run, int chainCount, bool isWaPerfect) {
    constexpr int kSounds = 5;
    if (chainCount < 1 || (chainCount > kSounds && !isWaPerfect)) {
        return;
    }
    const float ticks = isWaPerfect ? 12 : 6;
    const std::string sound = isWaPerfect ? "se_wa_quest_tap_perfect_chain.ogg"
                                          : "se_quest_chain_" + std::to_string(chainCount) + ".ogg";
    run.elements->node().runAction(
        engine::Sequence::create({engine::Delay::create(ticks / BattleRun::TICKS_PER_SECOND),
                                  engine::Call::create([sound] { playBattleSE(sound); })}));
}

}  // namespace

void showJudgement(BattleRun& run, const JudgedTap& tap) {
    if (!tap.attacker || !tap.target) {
        return;
    }
    const Look* const look = lookOf(tap.timing);
    if (!look) {
        if (tap.timing == Timing::Late) {
            showMiss(run, tap);
        }
        return;
    }
    std::string file = std::string("gion_timing_") + look->word + ".ssd";
    if (tap.timing == Timing::Perfect && tap.attacker->motion == Motion::Rush1) {
        file = "gion_timing_perfect_rush.ssd";
    }
    const bool isWaPerfect =
        tap.timing == Timing::Perfect && hasWaSlot(*tap.attacker) && !tap.hasBrokenBarrier;
    std::string ring = formatText("timing_gion_%02d.png",
                                  isWaPerfect ? 17 : tap.attacker->parameter.imitativeEffectId);
    if (tap.hasBrokenBarrier) {
        if (tap.timing == Timing::Good || tap.timing == Timing::Great) {
            file = std::string("gion_timing_") + look->word + "_break.ssd";
        }
        ring = "timing_gion_16.png";
    }
    RZSSTextureChangeData changes{{"timing_gion_01.png", ring}};
    if (tap.wasLowered) {
        changes.emplace_back("timing_tap_empty.png", "timing_tap_block.png");
    }
    if (tap.wasRaised) {
        changes.emplace_back("timing_tap_empty.png", "timing_tap_support.png");
    }
    tellInfluence(
        *run.elements->add<Effect>(file, overOf(*tap.target), FieldDepth::TapResult, changes), tap);
    if (!tap.isLast) {
        playChainSound(run, tap.chainCount, isWaPerfect);
    }
}

void playTapSound(const JudgedTap& tap, bool isOnlyOne) {
    const Look* const look = lookOf(tap.timing);
    const char* const sound = look        ? (tap.isLast ? look->lastSound : look->sound)
                              : isOnlyOne ? "se_quest_tap_good.ogg"
                                          : kMiss;
    if (sound) {
        playBattleSE(sound);
    }
    if (tap.isLast && tap.timing == Timing::Perfect && tap.attacker && hasWaSlot(*tap.attacker) &&
        !tap.hasBrokenBarrier) {
        playBattleSE("se_wa_quest_tap_perfect_ben.ogg");
    }
}

void showTapOnChip(BattleRun& run, const StatusChip& chip, Timing timing) {
    const Look* const look = lookOf(timing);
    run.elements->add<Effect>(
        std::string("effect_tap_") + (look ? look->onChip : "normal") + ".ssd", chip.touchPoint(),
        ScreenDepth::TapEffect);
}

}  // namespace Quest
