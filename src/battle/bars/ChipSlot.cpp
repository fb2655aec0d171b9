#include "battle/bars/ChipSlot.h"

#include <algorithm>
#include <array>

#include "battle/actors/Actor.h"
#include "battle/elements/Parts.h"
#include "battle/rules/Attributes.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr engine::Point kPlace{124, 37};
constexpr int kDepth = 20;
constexpr uint8_t kGrey = 96;

// As the files call them.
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

// Its own picture tells that it is a bad one. Slots of attributes are numbered like these.
bool isOfStronger(Slot slot, const Actor& actor) {
    return slot >= Slot::Power && slot <= Slot::Intellect &&
           relation(actor.attributeInForce(), static_cast<Attribute>(slot)) < 0;
}

bool hasNoAura(Slot slot) {
    return slot == Slot::Meat || slot == Slot::Cooperation || slot == Slot::Bomb;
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

void ChipSlot::update(const Actor& actor, bool isSafe, bool mayBeTapped) {
    const Slot slot = actor.status.hasChanceSlot ? actor.status.chanceSlot : Slot::Blank;
    if (slot != m_slot || (isSafe != m_isSafe && isObstacle(slot))) {
        m_slot = slot;
        m_isSafe = isSafe;
        m_state = State::Empty;
    }
    if (m_state == State::Empty) {
        const bool isBlank = m_slot == Slot::Blank;
        play(m_aura, {}, kDepth);
        const char* const deny = isObstacle(m_slot) && m_isSafe ? "deny_" : "";
        play(m_player, isBlank ? "" : "chance_slot.ssd", kDepth,
             std::string("replace_slot_icon_") + deny + nameOf(m_slot) + ".png");
        m_state = isBlank ? State::Shown : State::Spinning;
    }
    if (m_state == State::Spinning && (!m_player || m_player->isEndOfAnimation())) {
        showResult(actor);
        m_state = State::Shown;
    }
    const uint8_t light = mayBeTapped || isSpinning() ? 255 : kGrey;
    for (RZSSPlayer* player : {m_player, m_aura}) {
        if (player) {
            player->setColor({light, light, light});
            // The sign of what disables it takes its place.
            player->setVisible(actor.abnormalState.slotDisabledTurns <= 0);
            player->next();
        }
    }
}

void ChipSlot::swell(bool isMovable) {
    constexpr float kStep = 0.2f;
    constexpr float kMost = 2.2f;
    constexpr float kRest = 1.4f;
    if (!isMovable) {
        m_scale = 1;
    } else if (m_hasSwollen) {
        m_scale = std::max(kRest, m_scale - kStep);
    } else {
        m_scale += kStep;
    }
    m_hasSwollen = isMovable && (m_hasSwollen || m_scale >= kMost);
    for (RZSSPlayer* player : {m_player, m_aura}) {
        if (player) {
            player->setScale(m_scale);
        }
    }
}

void ChipSlot::showResult(const Actor& actor) {
    const int result = actor.chanceSlotResults[static_cast<size_t>(m_slot)];
    const std::string name = nameOf(m_slot);
    const std::string kind = isObstacle(m_slot) ? (m_isSafe ? "deny" : "minus")
                             : result > 0       ? "plus"
                             : result < 0       ? "minus"
                                                : "normal";
    play(m_player, "chance_slot_" + kind + "_" + name + ".ssd", kDepth);
    if (!m_player) {
        // Those without a picture of their own keep the one that they came with.
        play(m_player, "chance_slot.ssd", kDepth, "replace_slot_icon_" + name + ".png");
        if (m_player) {
            m_player->tail();
        }
    }
    if (result > 0 && !hasNoAura(m_slot)) {
        play(m_aura, "chance_slot_plus_" + name + "_aura.ssd", kDepth + 1);
    } else if (m_isSafe && (result < 0 || isObstacle(m_slot))) {
        play(m_aura, "chance_slot_deny_loop.ssd", kDepth + 1);
    } else if (result < 0 && !isObstacle(m_slot) && !isOfStronger(m_slot, actor)) {
        play(m_aura, "chance_slot_minus_disadvantage.ssd", kDepth + 1);
    }
}

}  // namespace Quest
