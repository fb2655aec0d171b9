#include "battle/bars/ChipSlot.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/rules/Attributes.h"
#include "battle/rules/Slots.h"
#include "battle/rules/States.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr engine::Point kPlace{124, 37};
constexpr int kSlotDepth = 20;
constexpr uint8_t kGrey = 96;

// The slots' names in files.
constexpr std::array<const char*, SLOT_COUNT> kNames{
    "blank",   "power",         "technic",  "speed",    "mind",  "intelligence",
    "palsy",   "superobstacle", "poison",   "megabomb", "wa",    "sorbel",
    "rainbow", "gigant",        "obstacle", "meat",     "chain", "bomb"};

const char* nameOf(Slot slot) {
    return kNames[static_cast<size_t>(slot)];
}

bool isObstacle(Slot slot) {
    return slot == Slot::Obstacle || slot == Slot::SuperObstacle;
}

// Slots of attributes have the attributes' numbers: one that beats the member's is bad for him.
bool isOfStronger(Slot slot, const Actor& actor) {
    return slot >= Slot::Power && slot <= Slot::Intellect &&
           strongerThan(actor.attributeInForce()) == static_cast<Attribute>(slot);
}

}  // namespace

ChipSlot::ChipSlot(engine::Node& chip) : m_chip(chip) {}

void ChipSlot::play(RZSSPlayer*& player, const std::string& file, int depth,
                    const std::string& icon) {
    removePart(player);
    if (file.empty()) {
        return;
    }
    RZSSTextureChangeData changes;
    if (!icon.empty()) {
        changes.emplace_back("replace_slot_icon_blank.png", icon);
    }
    player = addAnimation(m_chip, file, 1, kPlace, depth, changes);
}

engine::Node* ChipSlot::createOrb(Slot slot) {
    return UtilityForLayout::safeCreateForCCSprite("replace_slot_icon_" +
                                                   std::string(nameOf(slot)) + ".png");
}

ChipSlot::Fit ChipSlot::fitOf(const BattleField& field, const Actor& actor) const {
    return {actor.chanceSlotResults[static_cast<size_t>(m_slot)], strengthOf(field, actor),
            isUnder(field, actor, StateKind::NoBadSlots),
            m_slot == Slot::Meat && field.status.isInForce(StateKind::MeatStepUp),
            isDisfavoured(field, actor, m_slot)};
}

int ChipSlot::strengthOf(const BattleField& field, const Actor& actor) const {
    const float factor = slotFactor(field, actor);
    const bool isBomb = m_slot == Slot::MegaBomb;
    const bool isStronger = factor > (isBomb ? 1.5f : 1) &&
                            (!isBomb || actor.chanceSlotResults[static_cast<size_t>(m_slot)] != 0);
    return isStronger ? 1 : factor < 1 ? -1 : 0;
}

void ChipSlot::restart() {
    constexpr int kTicksToSee = 90;
    m_state = State::Empty;
    m_brightTicks = kTicksToSee;
}

void ChipSlot::update(const BattleField& field, const Actor& actor, bool mayBeTapped) {
    const Slot slot = actor.status.hasChanceSlot ? actor.status.chanceSlot : Slot::Blank;
    if (std::exchange(m_slot, slot) != slot) {
        m_state = State::Empty;
    }
    const Fit fit = fitOf(field, actor);
    const bool fitsAnew = std::exchange(m_fit, fit) != fit;
    if (m_state == State::Empty) {
        const bool isBlank = m_slot == Slot::Blank;
        play(m_aura, {}, kSlotDepth);
        const char* const deny = isObstacle(m_slot) && m_fit.isSafe ? "deny_" : "";
        play(m_player, isBlank ? "" : "chance_slot.ssd", kSlotDepth,
             std::string("replace_slot_icon_") + deny + nameOf(m_slot) + ".png");
        m_state = isBlank ? State::Shown : State::Spinning;
    } else if (m_state == State::Shown && m_slot != Slot::Blank && fitsAnew) {
        showResult(actor);
    }
    if (m_state == State::Spinning && (!m_player || m_player->isEndOfAnimation())) {
        showResult(actor);
        m_state = State::Shown;
    }
    m_brightTicks = mayBeTapped ? 0 : std::max(0, m_brightTicks - 1);
    const uint8_t light = mayBeTapped || isSpinning() || m_brightTicks > 0 ? 255 : kGrey;
    for (RZSSPlayer* player : {m_player, m_aura}) {
        if (player) {
            player->setColor({light, light, light});
            // A disabled slot is hidden: the sign of what disables it takes its place.
            player->setVisible(actor.abnormalState.slotDisabledTurns <= 0);
            player->next();
        }
    }
}

void ChipSlot::offer(bool isMovable, bool isMoving) {
    if (!isMovable && !m_isMovable) {
        return;
    }
    if (!std::exchange(m_isMovable, isMovable)) {
        m_scale = 1;
        m_hasSwollen = false;
    }
    if (isMovable) {
        swell();
        rock();
    }
    for (RZSSPlayer* player : {m_player, m_aura}) {
        if (player) {
            player->setScale(isMovable ? m_scale : 1);
            player->setPosition(kPlace + engine::Point{isMovable ? m_rock : 0, 0});
            player->setRotation(isMovable ? m_rockStep * 5 : 0);
            player->setVisible(player->isVisible() && !isMoving);
        }
    }
}

void ChipSlot::swell() {
    // The slot of a cooperation is drawn larger.
    const bool isLarge = m_slot == Slot::Cooperation;
    const float step = isLarge ? 0.1f : 0.2f;
    const float most = isLarge ? 1.6f : 2.2f;
    const float rest = isLarge ? 1.2f : 1.4f;
    m_scale = m_hasSwollen ? std::max(rest, m_scale - step) : m_scale + step;
    m_hasSwollen |= m_scale >= most;
}

void ChipSlot::rock() {
    constexpr float kFarthest = 0.5f;
    m_rock += m_rockStep;
    if (std::abs(m_rock) > kFarthest) {
        m_rockStep = -m_rockStep;
    }
}

void ChipSlot::showResult(const Actor& actor) {
    const int result = m_fit.result;
    const std::string name = nameOf(m_slot);
    const bool isBad = isObstacle(m_slot) || isOfStronger(m_slot, actor);
    // Whether the slot is good for him by itself, not by somebody's skill.
    const bool isOwnGood = slotResult(m_slot, actor.attributeInForce()) > 0;
    // These strengthen whatever a state has made of them.
    const bool isStrong = m_slot == Slot::Wa || m_slot == Slot::Giant;
    const bool isGood = isStrong || (result > 0 && isOwnGood);
    const char* const kind = isObstacle(m_slot)    ? (m_fit.isSafe ? "deny" : "minus")
                             : isGood              ? "plus"
                             : result < 0 && isBad ? "minus"
                                                   : "normal";
    play(m_player, std::string("chance_slot_") + kind + "_" + name + ".ssd", kSlotDepth);
    if (!m_player) {
        // Those without a picture of their own keep the one that they came with.
        play(m_player, "chance_slot.ssd", kSlotDepth, "replace_slot_icon_" + name + ".png");
        if (m_player) {
            m_player->tail();
        }
    }
    const std::string aura = m_fit.isRicher                                   ? "plus_meat_aura"
                             : m_fit.isSafe && (isBad || m_fit.isDisfavoured) ? "deny_loop"
                             : isGood ? "plus_" + name + "_aura"
                             : m_fit.strength > 0 && !isOwnGood
                                 ? (m_slot == Slot::Sorbel ? "plus_sorbel_aura" : "plus_white_aura")
                             : m_fit.strength < 0 && !isBad ? "minus_disadvantage"
                                                            : "";
    play(m_aura, aura.empty() ? "" : "chance_slot_" + aura + ".ssd", kSlotDepth + 1);
}

}  // namespace Quest
