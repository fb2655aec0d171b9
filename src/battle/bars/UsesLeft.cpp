/*
 * Shows how many skills or taps the party has left under a limit, as a digit with an icon that
 * gives way to a lock at 0. Each tick() works out both limits, hides the sign if its own is not in
 * force, fades it in turn with the other kind through takeTurns(), and passes the count to show().
 * There the digit is one stretch of a single animation, whose bounds the constructor has read from
 * marks in the file.
 */
#include "battle/bars/UsesLeft.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/run/BattleRun.h"
#include "battle/taps/Timing.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/layout/quest_ui.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

using namespace rzlayout::quest_ui;

constexpr engine::Point kShift{0, -17};

}  // namespace

UsesLeft::UsesLeft(BattleRun& run, Of kind) : BaseScreenElement(run), m_kind(kind) {
    const bool isOfSkills = kind == Of::Skills;
    auto* node = engine::Node::create();
    node->setPosition(kShift);
    node->addChild(UtilityForLayout::createSpriteFromRZLayout(QUEST_USING_SKILL_LIMIT), 10);
    m_icon = isOfSkills
                 ? UtilityForLayout::createSpriteFromRZLayout(QUEST_USING_SKILL_LIMIT_ICON_NOLOCK)
                 : UtilityForLayout::safeCreateForCCSprite("quest_ui_tap_limit_icon.png");
    m_icon->setPosition(QUEST_USING_SKILL_LIMIT_ICON_NOLOCK.getCenterPoint());
    node->addChild(m_icon, 30);
    m_number = addAnimation(*node, "effect_tap_skill_num_down.ssd", 1,
                            QUEST_USING_SKILL_LIMIT_TEXT.getCenterPoint(), 20);
    m_lock =
        addAnimation(*node, isOfSkills ? "state_icon_skill_limit.ssd" : "state_icon_tap_limit.ssd",
                     0, QUEST_USING_SKILL_LIMIT_ICON.getCenterPoint(), 40);
    // Marks such as "start_3" and "stop_3" give the first and last frame of a digit. "start_none"
    // makes everything from its frame to the end the stretch for 0. Without the animation the loop
    // does not run.
    for (int frame = 0; m_number && frame < m_number->getTotalFrame(); ++frame) {
        for (const std::string& mark : m_number->getUserData(frame)) {
            for (size_t i = 0; i < m_starts.size(); ++i) {
                const std::string digit = std::to_string(i);
                m_starts[i] = mark == "start_" + digit ? frame : m_starts[i];
                m_stops[i] = mark == "stop_" + digit ? frame : m_stops[i];
            }
            if (mark == "start_none") {
                m_starts[0] = frame;
                m_stops[0] = m_number->getTotalFrame() - 1;
            }
        }
    }
    place(node, ScreenDepth::Limit);
    setVisible(false);
}

UsesLeft::~UsesLeft() = default;

void UsesLeft::tick() {
    const Battle& battle = *m_run.battle;
    const TeamStatus& party = battle.field.status;
    const AbnormalState& limit = party.state(StateKind::SkillLimit);
    // Both counts are needed whichever kind this is, since the signs alternate only while both
    // limits hold. Negative means no limit; a limit of 3 with 4 uses gives 0, not -1.
    const int taps = tapsLeft(battle);
    // While the party attacks nobody can use a skill.
    const int skills = limit.isInForce() && !battle.marks.firstAttackRequested
                           ? std::max(0, limit.count - party.turnSkillUses)
                           : -1;
    const int left = m_kind == Of::Taps ? taps : skills;
    setVisible(left >= 0);
    takeTurns(taps >= 0 && skills >= 0);
    if (left >= 0) {
        // There are stretches for 0 to 9 only, so 12 shows as 9.
        show(std::min(left, 9));
    } else {
        // Forgets the number, so that the next limit appears without delay or sound.
        m_shown = -1;
    }
}

void UsesLeft::takeTurns(bool areBoth) {
    // When one limit ends, a last pass restores full opacity and resets the count; after that
    // there is nothing to do.
    if (!areBoth && m_ticksTogether == 0) {
        return;
    }
    constexpr int kTicksOfEach = 63;
    constexpr int kFadeTicks = 9;
    // A round lasts 126 ticks, skills in the first half and taps in the second. Three ticks into
    // its half a sign has an opacity of 255 * 3 / 9 = 85; during the other half it stays at 0.
    const int tick = m_ticksTogether % (2 * kTicksOfEach);
    const int own = m_kind == Of::Skills ? tick : tick - kTicksOfEach;
    const int fromEdge = own < 0 ? 0 : std::min(own, kTicksOfEach - 1 - own);
    const int opacity = areBoth ? 255 * std::clamp(fromEdge, 0, kFadeTicks) / kFadeTicks : 255;
    m_ticksTogether = areBoth ? m_ticksTogether + 1 : 0;
    UtilityForKorvel::setAllOpacity(m_node.get(), static_cast<uint8_t>(opacity));
}

void UsesLeft::show(int count) {
    constexpr int kTicksOfSkill = 36;
    const bool isNew = m_shown >= 0 && count != m_shown;
    // A changed skill count leaves the old number up for 36 ticks and switches on the 37th; taps
    // switch at once.
    m_heldTicks = isNew ? m_heldTicks + 1 : 0;
    if (isNew && m_kind == Of::Skills && m_heldTicks <= kTicksOfSkill) {
        count = m_shown;
    }
    const auto number = static_cast<size_t>(count);
    if (count != m_shown) {
        if (count < m_shown) {
            playBattleSE(count == 0 ? "se_status_attack_down.ogg" : "se_status_defense_down.ogg");
        }
        m_shown = count;
        if (m_number) {
            m_number->specifyFrame(m_starts[number]);
        }
        // Without a lock to replace it, the icon stays even at 0.
        m_icon->setVisible(count > 0 || !m_lock);
        if (m_lock) {
            m_lock->setVisible(count == 0);
        }
    }
    if (m_number && m_number->getCurrentFrame() < m_stops[number]) {
        m_number->next();
    }
    if (m_lock && count == 0) {
        m_lock->next();
    }
}

}  // namespace Quest
