/*
 * Shows and sounds how well a tap was timed. The table kLooks gives a timing its file words and
 * sounds; lookOf() answers null for one that isn't listed, which each caller handles in its own
 * way. showJudgement() is the main path: it picks the word over the target, swaps textures for
 * rings and influences, then adds the colour strikes and the chain sound. playTapSound() and
 * showTapOnChip() use the same table separately, for the sound and for the chip.
 */
#include "battle/effects/TapEffects.h"

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/Effect.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/presentations/Presentation.h"
#include "battle/rules/Attributes.h"
#include "battle/run/BattleRun.h"
#include "battle/special/Combination.h"
#include "battle/taps/Timing.h"
#include "engine/Actions.h"
#include "framework/core/TextFormat.h"

namespace Quest {
namespace {

struct TapLook {
    Timing timing;
    // As the files call it.
    const char* word;
    // Several timings share one word here: a HungryPerfect plays effect_tap_perfect.ssd on the
    // chip but gion_timing_hungry.ssd over the enemy.
    const char* onChip;
    const char* sound;
    // For the last tap. Null here and in sound, as for FinishPerfect, makes playTapSound() play
    // nothing.
    const char* lastSound;
};
constexpr const char* kPerfect = "se_quest_tap_perfect.ogg";
constexpr const char* kLastPerfect = "se_quest_lasttap_perfect.ogg";
constexpr const char* kMiss = "se_quest_tap_bad.ogg";
constexpr TapLook kLooks[]{
    {Timing::Good, "good", "good", "se_quest_tap_good.ogg", "se_quest_lasttap_good.ogg"},
    {Timing::Great, "great", "great", "se_quest_tap_great.ogg", "se_quest_lasttap_great.ogg"},
    {Timing::Perfect, "perfect", "perfect", kPerfect, kLastPerfect},
    {Timing::HungryPerfect, "hungry", "perfect", kPerfect, kLastPerfect},
    {Timing::ToyPerfect, "vimvim", "perfect", kPerfect, kLastPerfect},
    {Timing::RushPerfect, "chain_rush", "perfect", kPerfect, kLastPerfect},
    {Timing::FinishPerfect, "finish", "perfect", nullptr, nullptr},
};

const TapLook* lookOf(Timing timing) {
    for (const TapLook& look : kLooks) {
        if (look.timing == timing) {
            return &look;
        }
    }
    return nullptr;
}

// A disabled slot counts as none.
bool hasWaSlot(const Actor& actor) {
    return actor.status.chanceSlot == Slot::Wa && actor.abnormalState.slotDisabledTurns <= 0;
}

// Something has made the tap better or worse than it was.
void tellInfluence(Effect& word, const JudgedTap& tap) {
    // Sound and volume are copied, as the mark is reached after this function has returned. A tap
    // both lowered and raised gets both sounds.
    const auto play = [&word](const char* sound, float volume) {
        word.onEachMark("support", [=] { SoundManager::playSE(sound, volume); });
    };
    if (tap.wasLowered) {
        play("se_status_attack_down.ogg", 0.8f);
    }
    if (tap.wasRaised) {
        play("se_movie_ship_light.ogg", 1.5f);
    }
}

// Who is paralysed misses by himself: it goes as soon as he stands idle.
class OwnMiss : public Effect {
public:
    OwnMiss(BattleRun& run, const char* file, const Actor& attacker,
            const RZSSTextureChangeData& changes)
        : Effect(run, file, standOf(attacker) - engine::Point{24, 0}, FieldDepth::TapResult,
                 changes),
          m_attacker(&attacker) {}

protected:
    // Idle ends it even in the middle of the animation.
    bool isOver() const override {
        return Effect::isOver() || m_attacker->status.actionState == ActionState::Idle;
    }

private:
    engine::Ref<const Actor> m_attacker;
};

// It stands still while a cut-in covers the field.
class TapWord : public Effect {
public:
    TapWord(BattleRun& run, const std::string& file, const engine::Point& place,
            const RZSSTextureChangeData& changes)
        : Effect(run, file, place, FieldDepth::TapResult, changes) {}

    void tick() override {
        // The whole Effect::tick() is skipped, so the word resumes where it stopped.
        if (!isAttackCovered(m_run)) {
            Effect::tick();
        }
    }
};

void showMiss(BattleRun& run, const JudgedTap& tap) {
    constexpr const char* kFile = "chain_miss.ssd";
    RZSSTextureChangeData changes;
    if (tap.wasLowered) {
        changes.emplace_back("timing_tap_empty_miss.png", "timing_tap_block_miss.png");
    }
    // A paralysed attacker misses over himself, others over the target.
    Effect* const miss =
        isParalysed(*tap.attacker)
            ? run.elements->add<OwnMiss>(kFile, *tap.attacker, changes)
            : run.elements->add<Effect>(kFile, overOf(*tap.target), FieldDepth::TapResult, changes);
    tellInfluence(*miss, tap);
}

// An attribute that exceed skills strengthen strikes in its colour; weakly where it is no use.
void showExceeding(BattleRun& run, const Actor& attacker, Actor& first) {
    constexpr float kWeak = 0.5f;
    Battle& battle = *run.battle;
    // Partners are left out, whatever they strengthen.
    if (attacker.isPartners || !isExceeding(battle.field, attacker)) {
        return;
    }
    // Goes over everyone the blow strikes, not just the first: a relation of 0 shows nothing,
    // below 0 half size, above 0 full size.
    for (const Struck& struck : struckBy(battle, attacker, first)) {
        const int result = relation(battle, attacker, *struck.enemy);
        if (result != 0) {
            run.elements
                ->add<Effect>(std::string("lite_attack_super_") +
                                  colourOf(attacker.attributeInForce()) + ".ssd",
                              overOf(*struck.enemy), FieldDepth::TapResult)
                ->setScale(result < 0 ? kWeak : 1);
        }
    }
}

// Delay counts in seconds, hence the division. The sound's name is copied into the call, since the
// caller's string is gone by then.
void playLater(BattleRun& run, const std::string& sound, float volume, float ticks) {
    run.elements->node().runAction(engine::Sequence::create(
        {engine::Delay::create(ticks / BattleRun::TICKS_PER_SECOND),
         engine::Call::create([=] { SoundManager::playSE(sound, volume); })}));
}

// The more hits, the higher. The last tap has a sound only with a slot of its own.
void playChainSound(BattleRun& run, const JudgedTap& tap, bool isWaPerfect) {
    // The files go up to 5: a chain of 3 plays se_quest_chain_3.ogg after 6 ticks, one of 0 or 6
    // nothing.
    constexpr int kSounds = 5;
    if (tap.isLast && isWaPerfect) {
        playLater(run, "se_wa_quest_tap_perfect_chain.ogg", 0.75f, 12);
    } else if (!tap.isLast && tap.chainCount >= 1 && tap.chainCount <= kSounds) {
        playLater(run, "se_quest_chain_" + std::to_string(tap.chainCount) + ".ogg", 0.5f, 6);
    }
}

}  // namespace

void showJudgement(BattleRun& run, const JudgedTap& tap) {
    if (!tap.attacker || !tap.target) {
        return;
    }
    const TapLook* const look = lookOf(tap.timing);
    if (!look) {
        // The partner's misses are only heard, but for strikes of a rush that he didn't call for.
        const bool isPartners = tap.attacker->isPartners;
        const bool isLate = tap.timing == Timing::Late && !isPartners;
        // Own taps: Late shows a miss, None doesn't. The partner's: None shows one in a rush, Late
        // doesn't.
        if (isLate || (tap.isOfRush && tap.timing != (isPartners ? Timing::Late : Timing::None))) {
            showMiss(run, tap);
        }
        return;
    }
    std::string file = std::string("gion_timing_") + look->word + ".ssd";
    // Just the plain Perfect changes; the other kinds of perfect keep their own file in a rush.
    if (tap.timing == Timing::Perfect && tap.attacker->motion == Motion::Rush1) {
        file = "gion_timing_perfect_rush.ssd";
    }
    const bool isWaPerfect =
        tap.timing == Timing::Perfect && hasWaSlot(*tap.attacker) && !tap.hasBrokenBarrier;
    RZSSTextureChangeData changes;
    // Good and Great have a file of their own for a broken barrier, so no ring is swapped in; the
    // perfect kinds keep their file and get ring 16.
    if (tap.hasBrokenBarrier && (tap.timing == Timing::Good || tap.timing == Timing::Great)) {
        file = std::string("gion_timing_") + look->word + "_break.ssd";
    } else {
        const int ring = tap.hasBrokenBarrier ? 16
                         : isWaPerfect        ? 17
                                              : tap.attacker->parameter.imitativeEffectId;
        // Two digits: an id of 3 gives timing_gion_03.png.
        changes.emplace_back("timing_gion_01.png", formatText("timing_gion_%02d.png", ring));
    }
    if (tap.wasLowered) {
        changes.emplace_back("timing_tap_empty.png", "timing_tap_block.png");
    }
    if (tap.wasRaised) {
        changes.emplace_back("timing_tap_empty.png", "timing_tap_support.png");
    }
    tellInfluence(*run.elements->add<TapWord>(file, overOf(*tap.target), changes), tap);
    showExceeding(run, *tap.attacker, *tap.target);
    playChainSound(run, tap, isWaPerfect);
}

void playTapSound(const JudgedTap& tap, bool isOnlyOne) {
    const TapLook* const look = lookOf(tap.timing);
    // An unlisted timing sounds like a Good if the tap is the only one, otherwise like a miss.
    const char* const sound = look        ? (tap.isLast ? look->lastSound : look->sound)
                              : isOnlyOne ? "se_quest_tap_good.ogg"
                                          : kMiss;
    // Unlike in showJudgement(), only the last tap counts. The attacker may be null here, and this
    // check also guards the line below.
    const bool isWaPerfect = tap.isLast && tap.timing == Timing::Perfect && tap.attacker &&
                             hasWaSlot(*tap.attacker) && !tap.hasBrokenBarrier;
    // The wa sound comes on top of an own tap's sound, but replaces a partner's.
    if (sound && !(isWaPerfect && tap.attacker->isPartners)) {
        playBattleSE(sound);
    }
    if (isWaPerfect) {
        playBattleSE("se_wa_quest_tap_perfect_ben.ogg");
    }
}

void showTapOnChip(BattleRun& run, const StatusChip& chip, Timing timing) {
    const TapLook* const look = lookOf(timing);
    // An unlisted timing plays effect_tap_normal.ssd.
    run.elements->add<Effect>(
        std::string("effect_tap_") + (look ? look->onChip : "normal") + ".ssd", chip.touchPoint(),
        ScreenDepth::TapEffect);
}

}  // namespace Quest
