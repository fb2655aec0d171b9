#include "battle/bars/StatusChip.h"

#include <array>

#include "battle/actors/Battle.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/TapRequests.h"
#include "battle/taps/Timing.h"
#include "engine/Sprite.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

// Two columns, the front one on the right; three rows, from the top.
const rzlayout::Layout& frameOf(const Actor& actor) {
    using namespace rzlayout::quest_ui;
    static const std::array<const rzlayout::Layout*, 6> kFrames{
        &QUEST_FRAME_BASE_1, &QUEST_FRAME_BASE_2, &QUEST_FRAME_BASE_3,
        &QUEST_FRAME_BASE_4, &QUEST_FRAME_BASE_5, &QUEST_FRAME_BASE_6};
    const int row = std::clamp(actor.transform.row, 1, 3) - 1;
    return *kFrames[row * 2 + (actor.transform.column == 1 ? 1 : 0)];
}

}  // namespace

StatusChip::StatusChip(BattleRun& run, int slotIndex)
    : BaseScreenElement(run), m_slotIndex(slotIndex) {
    if (const Actor* shown = actor()) {
        place(UtilityForLayout::createSpriteFromRZLayout(frameOf(*shown)),
              ScreenDepth::Chips + slotIndex);
    }
}

StatusChip* StatusChip::at(const BattleRun& run, int slotIndex) {
    for (StatusChip* chip : run.elements->all<StatusChip>()) {
        if (chip->m_slotIndex == slotIndex) {
            return chip;
        }
    }
    return nullptr;
}

Actor* StatusChip::actor() const {
    Party& allies = m_run.battle->field.allies;
    for (int i = 0; i < Party::PLACES; ++i) {
        if (Actor* ally = allies.at(i); ally && ally->slotIndex == m_slotIndex) {
            return ally;
        }
    }
    return nullptr;
}

bool StatusChip::mayBeTapped() const {
    const Actor* tapped = actor();
    return tapped && m_run.logic->mayPlayerAct() && tapped->status.tapOrder < 0 &&
           canTap(*m_run.battle, *tapped);
}

engine::Point StatusChip::touchPoint() const {
    return m_node->getBoundingBox().center();
}

void StatusChip::tick() {}

bool StatusChip::message(const Message& message) {
    if (message.kind != Message::Kind::Began || !m_node || !mayBeTapped() ||
        !m_node->getBoundingBox().contains(message.position)) {
        return false;
    }
    m_run.taps->attack(*actor());
    return true;
}

}  // namespace Quest
