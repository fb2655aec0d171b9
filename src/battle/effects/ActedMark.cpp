/*
 * Plays a short animation for a passive skill that has acted. showActed chooses file, place and
 * depth: fixed places of the layout for the crew and the ship, which come without an actor, and
 * the chip of the actor otherwise, with the look that lookOf finds. Each animation is an
 * ActedMark, which stands still while a PartnerPanel is on the screen.
 */
#include "battle/effects/ActedMark.h"

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/elements/Effect.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/PartnerPanel.h"
#include "battle/rules/Outcome.h"
#include "battle/run/BattleRun.h"
#include "ui/layout/quest_ui.h"

namespace Quest {
namespace {

struct MarkLook {
    const char* file;
    // From the middle of the chip.
    engine::Point offset;
    ScreenDepth depth;
};

// Unseen while the partner's crew stands where the chips are; then it goes on.
class ActedMark : public Effect {
public:
    using Effect::Effect;

    // The base isn't ticked while the mark is covered, so it loses no frames and goes on where it
    // stopped.
    void tick() override {
        const bool isCovered = m_run.elements->find<PartnerPanel>();
        setVisible(!isCovered);
        if (!isCovered) {
            Effect::tick();
        }
    }
};

// Null for a kind that has no look, and showActed then shows nothing. The looks are static, so the
// pointer stays valid.
const MarkLook* lookOf(const Acted& acted) {
    static constexpr MarkLook kCaptain{"quest_effect_leader_skill.ssd", {}, ScreenDepth::PartyActs};
    static constexpr MarkLook kMember{
        "quest_effect_member_skill.ssd", {6.5f, 20}, ScreenDepth::PartyActs};
    static constexpr MarkLook kPotential{
        "potentialskill_effect_possible_anim.ssd", {66.5f, -20.5f}, ScreenDepth::CharacterActs};
    static constexpr MarkLook kSupport{
        "supportskill_affect_executing_anim.ssd", {52.5f, -23.5f}, ScreenDepth::CharacterActs};
    switch (acted.kind) {
    case SkillKind::Captain: return acted.actor->hasCaptainMark() ? &kCaptain : &kMember;
    case SkillKind::Member: return &kMember;
    case SkillKind::Potential: return &kPotential;
    case SkillKind::Support: return &kSupport;
    default: return nullptr;
    }
}

}  // namespace

void showActed(BattleRun& run, const Acted& acted, int delay) {
    using namespace rzlayout::quest_ui;
    const auto show = [&](const char* file, const engine::Point& place, ScreenDepth depth) {
        run.elements->add<ActedMark>(file, place, depth)->setDelay(delay);
    };
    // This has to come before the ship, which takes whatever else has no actor. Both return, so
    // the actor can be used freely below.
    if (!acted.actor && acted.kind == SkillKind::Member) {
        show("team_skill_executing.ssd", QUEST_TEAMSKILL_ICON.getCenterPoint(),
             ScreenDepth::PartyActs);
        return;
    }
    if (!acted.actor) {
        // The ship. Its chip stands a little higher than its picture does without one.
        const bool hasChip = run.battle->field.status.hasShipSkill;
        show("quest_effect_ship_skill.ssd",
             QUEST_SHIPICON.getCenterPoint() + (hasChip ? engine::Point{1, 8} : engine::Point{}),
             ScreenDepth::PartyActs);
        return;
    }
    const MarkLook* const look = lookOf(acted);
    const StatusChip* const chip = StatusChip::at(run, acted.actor->slotIndex);
    // An actor without a chip in his slot gets no mark.
    if (look && chip) {
        show(look->file, chip->touchPoint() + look->offset, look->depth);
    }
}

}  // namespace Quest
