/*
 * Shows a shield as a small state machine that tick() drives once per call. tick() compares
 * whether the shield exists and how strong it is with the stage on show, and enter() swaps in that
 * stage's animation, with its picture in the placeholder's stead. A sign rises, stands, breaks at
 * no strength and is restored when strength returns; it leaves by fading or bursting, and tick()
 * then answers false. The gauge, if the look asks for one, follows the strength in each tick. The
 * two functions at the end build the looks for enemies and allies.
 */
#include "battle/bars/ShieldSign.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "battle/actors/Actor.h"
#include "battle/rules/Slots.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

// From 255 this takes 32 ticks: 31 steps leave 7, and the next one ends at 0.
constexpr int kShieldFadeStep = 8;

// An attribute that nobody knows looks like the first.
int shieldNumberOf(Attribute attribute) {
    // Numbers above 5 become 5, so wordOf() can take the result less one as an index into its five
    // words.
    return std::clamp(static_cast<int>(attribute), 1, 5);
}

const char* wordOf(Attribute attribute) {
    constexpr const char* kWords[]{"power", "skill", "speed", "heart", "wisdom"};
    return kWords[shieldNumberOf(attribute) - 1];
}

// The names stand in the order of the slots' numbers: 1 gives "quest_combo_barrier_power.png" and
// 17 the one with "bomb". Any other number gives an empty string, for which enter() leaves the
// placeholder as it is.
std::string slotPictureOf(Slot slot) {
    constexpr const char* kNames[]{"power",       "skill",         "speed",  "heart",    "wisdom",
                                   "palsy",       "superobstacle", "poison", "megabomb", "wa",
                                   "sorbel",      "rainbow",       "gigant", "obstacle", "meat",
                                   "cooperation", "bomb"};
    const int index = static_cast<int>(slot) - 1;
    return index >= 0 && index < static_cast<int>(std::size(kNames))
               ? std::string("quest_combo_barrier_") + kNames[index] + ".png"
               : std::string();
}

std::string withoutLight(const std::string& picture) {
    // "bulwark_barrier_power.png" becomes "bulwark_barrier_power_off.png". An empty name would
    // become "_off.png", so enter() checks for that first.
    return picture.substr(0, picture.rfind('.')) + "_off.png";
}

}  // namespace

ShieldSign::ShieldSign(engine::Node& parent, const engine::Point& place, const Look& look)
    : m_look(look), m_node(engine::Node::create()), m_player(RZSSPlayer::create(true)) {
    m_node->setPosition(place);
    m_node->addChild(m_player);
    if (look.hasGauge) {
        // The lit bar comes first and the one without light second; changeTo() relies on this
        // order. Both must exist before the gauge, which is given them.
        m_bars = {createGaugeBar(look.picture), createGaugeBar(withoutLight(look.picture))};
        m_gauge.emplace(m_bars[0], m_bars[1], GaugePace{.isByEighths = true});
        m_gauge->addTo(*m_node);
        for (engine::ProgressTimer* const bar : m_bars) {
            bar->setAnchorPoint({0, 0.5f});
            bar->setPosition(look.gaugePlace);
        }
    }
    if (!look.head.empty()) {
        m_head = addPicture(*m_node, look.head, {}, -1);
    }
    parent.addChild(m_node, 50);
    // This comes after the bars are made, because enter() hides them while the shield rises.
    startAnew();
    if (look.isBroken) {
        enter(Stage::Broken);
        m_player->tail();
        if (m_front) {
            m_front->tail();
        }
    }
}

ShieldSign::~ShieldSign() {
    // The parent holds the node as well, so without this the sign would stay on the screen after
    // its owner is gone.
    m_node->removeFromParent();
}

// Only the picture is taken over; the other fields of the new look are ignored.
bool ShieldSign::changeTo(const Look& look) {
    if (look.animation != m_look.animation) {
        return false;
    }
    if (look.picture != m_look.picture) {
        m_look.picture = look.picture;
        if (m_gauge) {
            m_bars[0]->setSprite(UtilityForLayout::safeCreateForCCSprite(look.picture));
            m_bars[1]->setSprite(
                UtilityForLayout::safeCreateForCCSprite(withoutLight(look.picture)));
        }
        // The picture goes in together with the animation, so the stage is entered again and its
        // animation begins anew. A sign that is leaving keeps its old picture.
        if (!isGoing()) {
            enter(m_stage);
        }
    }
    return true;
}

void ShieldSign::enter(Stage stage) {
    m_stage = stage;
    const char* const part = stage == Stage::Rising     ? ".ssd"
                             : stage == Stage::Standing ? "_wait.ssd"
                             : stage == Stage::Broken   ? "_break.ssd"
                             : stage == Stage::Restored ? "_restore.ssd"
                             : stage == Stage::Bursting ? "_destruction.ssd"
                                                        : nullptr;
    // Fading has no animation of its own: whatever was on show stays, including the front part,
    // and grows pale.
    if (part) {
        RZSSTextureChangeData changes;
        if (!m_look.picture.empty()) {
            changes.emplace_back(m_look.placeholder, stage == Stage::Broken
                                                         ? withoutLight(m_look.picture)
                                                         : m_look.picture);
        }
        // tick() waits for the end of the rising, restored and bursting animations, while the
        // standing one has to last until the strength is gone.
        m_player->setAnimation(m_look.animation + part, stage == Stage::Standing ? 0 : 1, changes);
        m_player->stop();
        for (engine::ProgressTimer* const bar : m_bars) {
            bar->setVisible(stage != Stage::Rising && stage != Stage::Bursting);
        }
        removePart(m_front);
    }
    if (m_gauge && (stage == Stage::Broken || stage == Stage::Restored)) {
        const char* const front =
            stage == Stage::Broken ? "_break_front.ssd" : "_restore_front.ssd";
        m_front = addAnimation(*m_node, m_look.animation + front, 1, {}, 1);
    }
}

void ShieldSign::startAnew() {
    // The sign may come back halfway through fading, when its parts are still pale.
    setOpacity(255);
    if (m_gauge) {
        m_gauge->startAt(m_look.gaugeMargin);
    }
    enter(Stage::Rising);
}

void ShieldSign::setOpacity(int opacity) {
    m_opacity = opacity;
    // The opacity must lie between 0 and 255: -1 would turn into 255 here, which is why tick()
    // stops at 0.
    const auto level = static_cast<uint8_t>(opacity);
    m_player->setOpacity(level);
    for (engine::ProgressTimer* const bar : m_bars) {
        bar->setOpacity(level);
    }
    if (m_front) {
        m_front->setOpacity(level);
    }
    if (m_head) {
        m_head->setOpacity(level);
    }
}

// The shield has to be gone by the next tick(), since one that still exists while its sign is
// leaving rises anew.
void ShieldSign::burst() {
    if (!isGoing()) {
        enter(Stage::Bursting);
    }
}

void ShieldSign::restore() {
    if (m_stage == Stage::Standing || m_stage == Stage::Broken) {
        enter(Stage::Restored);
    }
}

// A sign that bursts isn't made to fade when its shield no longer exists, because it counts as
// leaving already.
bool ShieldSign::tick(bool exists, int64_t strength, int64_t whole) {
    if (!exists && !isGoing()) {
        enter(Stage::Fading);
    } else if (exists && isGoing()) {
        startAnew();
    }
    if (m_gauge) {
        // Negative strength counts as none, and a whole of 0 as 1, so nothing is divided by zero.
        const float share = static_cast<float>(std::max<int64_t>(0, strength)) /
                            static_cast<float>(std::max<int64_t>(1, whole));
        // The share is spread over what lies beyond the margin: with 10/55, half the strength
        // gives about 0.59.
        m_gauge->moveTo(std::lerp(m_look.gaugeMargin, 1.0f, share));
        m_gauge->tick();
    }
    // Asked before the stage can change, so it speaks of the old animation. When that has ended,
    // the next one waits on its first frame until the following tick.
    const bool hasPlayed = m_player->isEndOfAnimation();
    switch (m_stage) {
    case Stage::Rising:
    case Stage::Restored:
        if (hasPlayed) {
            enter(Stage::Standing);
        }
        break;
    case Stage::Standing:
        if (strength <= 0) {
            enter(Stage::Broken);
        }
        break;
    case Stage::Broken:
        // Its ruins stay until it stands again.
        if (strength > 0) {
            enter(Stage::Restored);
        }
        break;
    case Stage::Fading: setOpacity(std::max(0, m_opacity - kShieldFadeStep)); return m_opacity > 0;
    case Stage::Bursting:
        if (hasPlayed) {
            return false;
        }
        break;
    }
    if (!hasPlayed) {
        m_player->next();
    }
    if (m_front) {
        m_front->next();
    }
    return true;
}

// Looks that begin with the same animation name can pass into each other through changeTo(). Going
// to or from a barrier with durability needs another sign.
ShieldSign::Look lookOfBarrier(const Actor& enemy) {
    constexpr const char* kCounted = "quest_effect_enemy_barrier";
    constexpr const char* kEmpty = "quest_combo_barrier_null.png";
    const Barrier& barrier = enemy.abnormalState.barrier;
    const Attribute attribute = enemy.attributeInForce();
    switch (barrier.kind) {
    case Barrier::Kind::Timing:
        return {kCounted, kEmpty,
                "quest_combo_barrier_" + std::to_string(barrier.tapTiming) + ".png"};
    case Barrier::Kind::Slot:
        // Only the first slot is shown, as it turns out for the enemy's present attribute.
        return {kCounted, kEmpty,
                barrier.slots.empty() ? "" : slotPictureOf(slotOf(barrier.slots[0], attribute))};
    case Barrier::Kind::Durability:
        return {"quest_effect_enemy_damage_barrier", "quest_damage_barrier_null.png",
                std::string("quest_damage_barrier_") + wordOf(attribute) + ".png", true};
    default: return {kCounted, kEmpty, {}};
    }
}

ShieldSign::Look lookOfFortress(const Actor& ally) {
    return {"special_attack_bulwark_damage_barrier",
            "bulwark_barrier_null.png",
            std::string("bulwark_barrier_") + wordOf(ally.attributeInForce()) + ".png",
            true,
            "hpgauge-head" + std::to_string(shieldNumberOf(ally.attributeInForce())) + ".png",
            {3, -1.5f},
            10.0f / 55};
}

}  // namespace Quest
