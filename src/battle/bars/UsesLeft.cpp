#include "battle/bars/UsesLeft.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/effects/BattleSound.h"
#include "battle/run/BattleRun.h"
#include "battle/taps/Timing.h"
#include "engine/Sprite.h"
#include "ui/elements/Parts.h"
#include "ui/layout/quest_ui.h"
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
                     1, QUEST_USING_SKILL_LIMIT_ICON.getCenterPoint(), 40);
    for (int frame = 0; m_number && frame < m_number->getTotalFrame(); ++frame) {
        for (const std::string& mark : m_number->getUserData(frame)) {
            for (size_t i = 0; i < m_starts.size(); ++i) {
                const std::string digit = std::to_string(i);
                m_starts[i] = mark == "start_" + digit ? frame : m_starts[i];
                m_stops[i] = mark == "stop_" + digit ? frame : m_stops[i];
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
    const int left = m_kind == Of::Taps  ? tapsLeft(battle)
                     : limit.isInForce() ? std::max(0, limit.count - party.turnSkillUses)
                                         : -1;
    setVisible(left >= 0);
    if (left >= 0) {
        show(std::min(left, 9));
    } else {
        m_shown = -1;
    }
}

void UsesLeft::show(int count) {
    const auto number = static_cast<size_t>(count);
    if (count != m_shown) {
        if (count < m_shown) {
            playBattleSE(count == 0 ? "se_status_attack_down.ogg" : "se_status_defense_down.ogg");
        }
        m_shown = count;
        if (m_number) {
            m_number->specifyFrame(m_starts[number]);
        }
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
