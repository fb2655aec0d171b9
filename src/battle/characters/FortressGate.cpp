/*
 * Draws the gate's pictures over an ally who is the fortress, while the first attack of the
 * allies' turn is requested. Each tick looks up the fortress actor and his screen character,
 * builds the pictures when they are first needed, and then hides them or moves them along with
 * him. Where each picture goes comes from the part of the same name in his current animation.
 */
#include "battle/characters/FortressGate.h"

#include <string>

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/Places.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"

namespace Quest {
namespace {

// Names of the gate's pictures, and of the parts of his animations that they follow.
constexpr std::array kNames{"mardoc_open_gate_wait", "mardoc_open_gate_tired",
                            "mardoc_open_gate_attack", "mardoc_open_gate_scrollgo",
                            "mardoc_open_gate_damage"};

}  // namespace

void FortressGate::build() {
    auto* const node = engine::Node::create();
    for (size_t i = 0; i < kNames.size(); ++i) {
        m_gates[i] = addPicture(*node, std::string(kNames[i]) + ".png", {}, 0);
    }
    place(node, FieldDepth::Characters);
}

void FortressGate::tick() {
    Battle& battle = *m_run.battle;
    // It opens for the party's attacks.
    const bool isOpen = battle.marks.firstAttackRequested && battle.turn == Team::Allies;
    const Actor* const fortress = isOpen ? battle.field.fortressActor() : nullptr;
    CharacterScElm* const character = fortress ? m_run.elements->character(*fortress) : nullptr;
    const bool isSeen = character && character->isVisible() && fortress->isStanding();
    // Nothing is built until a fortress is first seen, so the node may be null here and below.
    // Later ticks reuse it and merely switch its visibility.
    if (isSeen && !m_node) {
        build();
    }
    if (m_node) {
        m_node->setVisible(isSeen);
    }
    if (!isSeen) {
        return;
    }
    // One above the character's own depth, which puts the gate in front of him.
    const auto depth = static_cast<int>(characterDepth(fortress->transform.currentY) + 1);
    if (m_node->getZOrder() != depth) {
        m_node->setZOrder(depth);
    }
    m_node->setPosition(standOf(*fortress));
    for (size_t i = 0; i < m_gates.size(); ++i) {
        const engine::Point place = character->motions().offsetOf(kNames[i]);
        // An offset of exactly (0, 0) stands for a part that is not in use, and its picture stays
        // hidden.
        m_gates[i]->setVisible(place.x != 0 || place.y != 0);
        m_gates[i]->setPosition(place);
    }
}

}  // namespace Quest
