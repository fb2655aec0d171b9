/*
 * Lays a half-transparent black layer over the field and ties it to the life of the element that
 * contains it. AfterSpeed thins the layer out as its animation nears the end, while RushBackdrop
 * keeps it at full strength and steps its own looping players until the battle's rush is over.
 */
#include "battle/presentations/FieldShade.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

constexpr int kShadeDepth = 80;
constexpr int kDarkest = 128;

// The player is stopped here because RushBackdrop::tick moves it on with next(). Null comes back
// if the file gives no player.
engine::Ref<RZSSPlayer> createLoop(const std::string& file) {
    engine::Ref<RZSSPlayer> player(RZSSPlayer::create(file, 0));
    if (player) {
        player->setNoCache(true);
        player->stop();
        player->setPosition(UtilityForKorvel::getGameWindowCenter());
    }
    return player;
}

}  // namespace

FieldShade::FieldShade(BattleRun& run)
    // A little larger than the screen, since the field shakes.
    : m_layer(engine::ColorLayer::create({0, 0, 0, kDarkest}, {360, 520})) {
    run.elements->fieldLayer().addChild(m_layer, kShadeDepth);
}

void FieldShade::setShare(float share) {
    // The share is clamped before the cast, since a uint8_t can't hold a negative value. A share
    // of 0.5 gives opacity 64.
    m_layer->setOpacity(static_cast<uint8_t>(std::clamp(share, 0.0f, 1.0f) * kDarkest));
}

AfterSpeed::AfterSpeed(BattleRun& run)
    : Effect(run, "quest_combination_cutin_after_speed.ssd",
             UtilityForKorvel::getGameWindowCenter(), ScreenDepth::CutIn),
      m_shade(run) {}

void AfterSpeed::tick() {
    // It gets brighter with the last frames.
    constexpr int kFrames = 10;
    constexpr float kStep = 8.0f / kDarkest;
    if (player()) {
        // Each of the last frames takes 8 off the opacity of 128. With 10 or more left the share
        // is 1; with 1 left it is 1 - 9 * 8 / 128 = 0.4375, which is opacity 56.
        const int left = player()->getTotalFrame() - player()->getCurrentFrame();
        m_shade.setShare(1 - kStep * static_cast<float>(std::max(0, kFrames - left)));
    }
    Effect::tick();
}

RushBackdrop::RushBackdrop(BattleRun& run)
    : BaseScreenElement(run),
      m_shade(run),
      m_speed(createLoop("RUSHAttack_eff_02_speed.ssd")),
      m_behind(engine::Node::create()) {
    place(m_speed.get(), ScreenDepth::CutIn);
    const auto add = [this](const std::string& file) {
        const engine::Ref<RZSSPlayer> player = createLoop(file);
        if (player) {
            m_behind->addChild(player);
        }
        // The local reference ends here, so the bare pointer stays valid only because m_behind
        // holds the player as its child.
        return player.get();
    };
    m_sea = add("RUSHAttack_bg_01_01.ssd");
    m_effect = add("RUSHAttack_eff_01_01.ssd");
    run.elements->fieldLayer().addChild(m_behind, static_cast<int>(FieldDepth::AttackBackdrop));
}

RushBackdrop::~RushBackdrop() {
    m_behind->removeFromParent();
}

void RushBackdrop::tick() {
    constexpr int kFadePerTick = 8;
    if (!m_run.battle->evaluators.rushRun.isRunning) {
        end();
        return;
    }
    for (RZSSPlayer* const player : {m_speed.get(), m_effect, m_sea}) {
        if (player) {
            player->next();
        }
    }
    // Behind the cut-in that begins the rush it isn't seen yet.
    const bool hasBegun = m_run.battle->evaluators.rushRun.strikes > 0;
    // The sum is made as an int, because 248 + 8 wouldn't fit into the uint8_t. From the first
    // strike on, the sea is fully seen after 32 ticks.
    m_opacity = hasBegun ? std::min(255, m_opacity + kFadePerTick) : 0;
    if (m_sea) {
        m_sea->setOpacity(static_cast<uint8_t>(m_opacity));
    }
}

}  // namespace Quest
