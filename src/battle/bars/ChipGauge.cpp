/*
 * Draws the charge of one member's skill on its chip and refreshes it from the actor in update,
 * once a tick. Each update builds a SkillCharge, and the laps, turn counters, stage number and
 * glow all follow from it. The stage, bind and fixed state of the last update are kept, so that
 * sounds and bursts come only on a change. After showTurning the picture stands still for
 * m_heldTicks updates, then jumps to the new state.
 */
#include "battle/bars/ChipGauge.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Actor.h"
#include "battle/actors/SkillCharge.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr engine::Size kLap{74, 8};
constexpr engine::Point kGauge{27, 6};
constexpr engine::Point kFull{48, 10};
constexpr engine::Point kStage{21, 12};
constexpr engine::Point kGlow{78, 30};
// How opaque full laps are below the next one: a single lap, the one of two stages, two laps.
constexpr uint8_t kPassed = 127;
constexpr uint8_t kPassedOfTwo = 153;
constexpr uint8_t kBothPassed = 100;
// The new number shows before the animation of its change is over.
constexpr int kTurningEnd = 20;
constexpr uint8_t kFixed = 157;

}  // namespace

// The initialisers call add, which uses m_chip and m_sprites, so both must stay declared before
// the sprites in the class.
ChipGauge::ChipGauge(engine::Node& chip, const Actor& actor)
    : m_chip(chip),
      m_full(add("quest_skill_max.png", kFull, 14)),
      m_turns(chip, {.place = {83, 2}, .depth = 17}),
      m_nextStage(chip, {.place = {36, 5}, .depth = 17, .scale = 0.7f}),
      m_boundBack(add("quest_gauge_skill_bind_bg.png", kGauge, 14)),
      m_bound(add("quest_gauge_skill_bind.png", kGauge, 14)),
      m_boundFull(add("quest_skill_max_bind.png", kFull, 14)) {
    // Anchored at the left end, so a narrower texture rectangle shortens the bar from the right.
    for (engine::Sprite* bar : {m_boundBack, m_bound}) {
        bar->setAnchorPoint({0, 0});
    }
    setStages(SkillCharge(actor.skill).stages().size());
}

void ChipGauge::setStages(size_t count) {
    for (engine::Sprite*& lap : m_laps) {
        remove(lap);
    }
    m_laps.clear();
    constexpr const char* kFiles[]{"quest_gauge_skill_1.png", "quest_gauge_skill_2.png",
                                   "quest_gauge_skill.png"};
    // The files are taken from the back: one stage uses only index 3 - 1 = 2, two stages use 1 and
    // 2, three use them all. More than three have no files here.
    for (size_t lap = std::size(kFiles) - count; lap < std::size(kFiles); ++lap) {
        m_laps.push_back(add(kFiles[lap], kGauge, 13));
        m_laps.back()->setAnchorPoint({0, 0});
    }
    for (engine::Sprite** const part : {&m_nextStageFrame, &m_stageReached, &m_stageAhead}) {
        remove(*part);
    }
    removePart(m_stageNumber);
    // -1 means that no stage was seen yet, so the next update shows the new skill's stage without
    // the sound and burst of a rise.
    m_stage = -1;
    m_hasStages = count > 1;
    if (m_hasStages) {
        m_nextStageFrame = add("quest_frame_some_skill_sub.png", {19, 2}, 15);
        m_nextStageFrame->setAnchorPoint({0, 0});
        m_stageReached = add("quest_frame_some_skill_on.png", kStage, 16);
        m_stageAhead = add("quest_frame_some_skill_off.png", kStage, 16);
    }
}

// The sprite leaves m_sprites first, since setColor goes through that list and must not reach a
// removed one.
void ChipGauge::remove(engine::Sprite*& sprite) {
    std::erase(m_sprites, sprite);
    removePart(sprite);
}

engine::Sprite* ChipGauge::add(const std::string& file, const engine::Point& place, int depth) {
    engine::Sprite* sprite = UtilityForLayout::safeCreateForCCSprite(file);
    sprite->setPosition(place);
    m_chip.addChild(sprite, depth);
    m_sprites.push_back(sprite);
    return sprite;
}

void ChipGauge::setColor(const engine::Color3& color) {
    m_color = color;
    for (engine::Sprite* sprite : m_sprites) {
        sprite->setColor(color);
    }
    // Fixed turns cap the grey at 157: a white chip's 255 becomes 157, while a chip already
    // darkened to 100 stays at 100.
    const uint8_t grey = m_isFixed ? std::min(color.r, kFixed) : color.r;
    m_turns.setColor({grey, grey, grey});
    m_nextStage.setColor({grey, grey, grey});
    if (m_stageNumber) {
        m_stageNumber->setColor(color);
    }
}

void ChipGauge::showTurning(BattleRun& run, bool isForward) {
    constexpr engine::Point kFromMiddle{64 - 70, 6 - 33.5f};
    auto* const turning =
        run.elements->add<Effect>(isForward ? "skill_turn_forward.ssd" : "skill_turn_return.ssd",
                                  m_chip.getPosition() + kFromMiddle, ScreenDepth::ChipEffect);
    turning->hold(Wait::SkillHit);
    // An animation of 60 frames holds for 40 ticks; one of 20 or fewer still holds for 1. The
    // effect lets the battle go after the same number, so both ends stay together.
    m_heldTicks = std::max(1, turning->frames() - kTurningEnd);
    turning->letGoAt(m_heldTicks);
}

void ChipGauge::update(BattleRun& run, const Actor& actor, bool mayBeUsed, bool isOffered) {
    if (m_ring) {
        m_ring->next();
        if (m_ring->isEndOfAnimation()) {
            removePart(m_ring);
        }
    }
    // While turns are held nothing below runs, so the old laps and number stay. On the tick that
    // reaches 0 the ring starts and the new state is drawn at once.
    if (m_heldTicks > 0) {
        if (--m_heldTicks > 0) {
            return;
        }
        removePart(m_ring);
        const int turns = actor.skill.remainingTurns;
        if (turns > 0) {
            m_ring =
                addAnimation(m_chip, "skill_turn_ring.ssd", 1, {turns < 10 ? 88.f : 92.f, 8}, 37);
        }
    }
    // The resisted turns are given to the charge and also added to the number below, so bar and
    // number agree until keepShowing(0).
    const SkillCharge charge(actor.skill, m_resisted);
    // Another character has come in his place.
    if (charge.stages().size() != m_laps.size()) {
        setStages(charge.stages().size());
        setColor(m_color);
    }
    const bool isFull = charge.isReady() && charge.isFull();
    const bool isBound = actor.abnormalState.skillBindTurns > 0;
    showLaps(charge, isBound);
    m_full->setVisible(isFull);
    m_boundFull->setVisible(isFull && isBound);
    m_turns.show(isFull ? 0 : std::max(0, actor.skill.remainingTurns) + m_resisted);
    const bool isFixed = actor.abnormalState.skillTurnFixedTurns > 0;
    // The numbers' grey depends on m_isFixed, so a change has to paint them again even though the
    // chip's colour is the same.
    if (std::exchange(m_isFixed, isFixed) != isFixed) {
        setColor(m_color);
    }
    const int lastStage = static_cast<int>(charge.stages().size()) - 1;
    const int ahead = m_hasStages && charge.stage() < lastStage ? charge.turnsToNextStage() : 0;
    m_nextStage.show(ahead);
    if (m_nextStageFrame) {
        m_nextStageFrame->setVisible(ahead > 0);
    }
    // Compared before showStage, which overwrites m_stage with the new stage.
    const bool isHigher = m_stage >= 0 && charge.stage() > m_stage;
    if (isHigher && !isFull) {
        playBattleSE("se_quest_genki_max.ogg");
    }
    // The exchange stands on the left of the && so that m_wasBound is updated on every pass.
    const bool isFreed = std::exchange(m_wasBound, isBound) && !isBound;
    if (isHigher || (isFreed && charge.isReady())) {
        run.elements->add<Effect>("special_attack_gage.ssd", m_chip.getPosition(),
                                  ScreenDepth::ChipEffect);
    }
    if (charge.stage() != m_stage) {
        showStage(charge.stage());
    }
    if (m_hasStages) {
        const bool isReached = charge.stage() > 0 && !isBound;
        m_stageReached->setVisible(isReached);
        m_stageAhead->setVisible(!isReached);
    }
    if (m_stageNumber) {
        m_stageNumber->next();
    }
    // A bound skill doesn't count as ready. Being offered for somebody else's skill lights only
    // the back glow; the front one needs a full charge too.
    const bool isReady = charge.isReady() && !isBound && mayBeUsed;
    glow(isReady || isOffered, isReady && isFull);
}

void ChipGauge::showLaps(const SkillCharge& charge, bool isBound) {
    m_boundBack->setVisible(isBound);
    m_bound->setVisible(isBound);
    const std::vector<int>& stages = charge.stages();
    const uint8_t passed = stages.size() == 2                                ? kPassedOfTwo
                           : stages.size() > 2 && charge.turns() > stages[1] ? kBothPassed
                                                                             : kPassed;
    // The lap that is being filled, or the last one that was.
    engine::Rect bound{0, 0, 0, kLap.height};
    int start = 0;
    // Stages hold running totals. With stages 5 and 8 and 6 turns charged, the first lap is full
    // and faded to 153, as 6 > 5; the second has 1 of 3 turns, so it is about 24.7 of 74 wide and
    // opaque.
    for (size_t lap = 0; lap < m_laps.size() && lap < charge.stages().size(); ++lap) {
        const int end = charge.stages()[lap];
        // At least 1, because the width is divided by it and two stages could end at the same
        // turn.
        const int length = std::max(1, end - start);
        const int done = std::clamp(charge.turns() - start, 0, length);
        const engine::Rect part{
            0, 0, kLap.width * static_cast<float>(done) / static_cast<float>(length), kLap.height};
        m_laps[lap]->setTextureRect(part);
        m_laps[lap]->setOpacity(charge.turns() > end ? passed : 255);
        // A lap with nothing in it leaves the previous one's width, so the bind's bar covers the
        // last lap that has any charge.
        bound = done > 0 ? part : bound;
        start = end;
    }
    m_bound->setTextureRect(bound);
}

void ChipGauge::showStage(int stage) {
    const bool isFirst = m_stage < 0;
    m_stage = stage;
    if (!m_hasStages) {
        return;
    }
    removePart(m_stageNumber);
    const std::string file = "gage_level_" + std::to_string(stage);
    m_stageNumber = addAnimation(m_chip, "special_attack_gage_level_num.ssd", 1, {20, 11}, 28,
                                 {{"gage_level_dummy.png", file + ".png"},
                                  {"gage_level_shine_dummy.png", file + "_shine.png"}});
    // The first number skips to three frames before the end, as nothing was reached just now;
    // later ones play in full.
    if (m_stageNumber && isFirst) {
        constexpr int kBeforeEnd = 3;
        m_stageNumber->specifyFrame(std::max(0, m_stageNumber->getTotalFrame() - kBeforeEnd));
    }
}

void ChipGauge::glow(bool isBack, bool isFront) {
    const auto show = [this](Glow& glow, bool isShown, const std::string& file, int depth) {
        // Remembers what was asked for, not whether a player exists, so a missing file isn't tried
        // again each tick.
        if (std::exchange(glow.isShown, isShown) != isShown) {
            removePart(glow.player);
            if (isShown) {
                glow.player = addAnimation(m_chip, file + (m_hasStages ? "_phased.ssd" : ".ssd"), 0,
                                           kGlow, depth);
            }
        }
        if (glow.player) {
            glow.player->next();
        }
    };
    show(m_back, isBack, "special_attack_bg", 9);
    show(m_front, isFront, "special_attack_gage_loop", 27);
}

}  // namespace Quest
