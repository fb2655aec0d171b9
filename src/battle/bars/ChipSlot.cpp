#include "battle/bars/ChipSlot.h"

#include <array>

#include "battle/actors/Actor.h"
#include "battle/elements/Parts.h"
#include "engine/Sprite.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

constexpr engine::Point kPlace{124, 37};
constexpr int kDepth = 20;

// As the files call them.
constexpr std::array<const char*, SLOT_COUNT> kNames{
    "blank",   "power",         "technic",  "speed",    "mind", "intelligence",
    "palsy",   "superobstacle", "poison",   "megabomb", "wa",    "sorbel",
    "rainbow", "gigant",        "obstacle", "meat",     "chain",  "bomb"};

const char* nameOf(Slot slot) {
    return kNames[static_cast<size_t>(slot)];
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

void ChipSlot::update(const Actor& actor) {
    const Slot slot = actor.status.hasChanceSlot ? actor.status.chanceSlot : Slot::Blank;
    if (slot != m_slot) {
        m_slot = slot;
        m_state = State::Empty;
    }
    if (m_state == State::Empty) {
        const bool isBlank = m_slot == Slot::Blank;
        play(m_aura, {}, kDepth);
        play(m_player, isBlank ? "" : "chance_slot.ssd", kDepth,
             "replace_slot_icon_" + std::string(nameOf(m_slot)) + ".png");
        m_state = isBlank ? State::Shown : State::Spinning;
    }
    if (m_state == State::Spinning && (!m_player || m_player->isEndOfAnimation())) {
        showResult(actor);
        m_state = State::Shown;
    }
    for (RZSSPlayer* player : {m_player, m_aura}) {
        if (player) {
            player->next();
        }
    }
}

void ChipSlot::showResult(const Actor& actor) {
    const int result = actor.chanceSlotResults[static_cast<size_t>(m_slot)];
    const std::string name = nameOf(m_slot);
    const std::string kind = result > 0 ? "plus" : result < 0 ? "minus" : "normal";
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
    }
}

}  // namespace Quest
