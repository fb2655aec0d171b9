/*
 * Lets the player pick allies as targets for the effects of one skill and runs the effects on an
 * ally as soon as he is picked. The effects are gathered through add; the first tick builds the
 * panel from them, so its text has to be complete by then. Later ticks keep the count on the panel
 * up to date, pick by themselves when there is no player, and close the choice when nobody more
 * can be taken. finish then gives the remaining effects to the allies who were passed over, and
 * the element counts down a short while before it ends.
 */
#include "battle/bars/MemberChoice.h"

#include <algorithm>
#include <utility>

#include "battle/actors/Battle.h"
#include "battle/bars/CountPanel.h"
#include "battle/data/Contains.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "battle/skills/Answers.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/Readiness.h"
#include "engine/Menu.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/quest.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace Quest {
namespace {

constexpr int kMostMembers = 9;
// The panel is seen before a tap counts.
constexpr int kTicksBeforeTaps = 20;
constexpr int kTicksAfter = 30;

}  // namespace

MemberChoice::MemberChoice(BattleRun& run, engine::Ref<Actor> user)
    : BaseScreenElement(run), m_user(std::move(user)), m_wait(run.waits->hold(Wait::Choice)) {}

// The panel is an element of its own, held weakly here, so it must be told to close. The pointer
// is null if no tick ever came.
MemberChoice::~MemberChoice() {
    if (m_panel) {
        m_panel->close();
    }
}

void MemberChoice::add(const SkillEffect& effect) {
    const bool isForChosen = effect.args.has("select");
    (isForChosen ? m_forChosen : m_forOthers).push_back(effect);
    if (isForChosen) {
        // A later effect with a count replaces the count of an earlier one. A select of 12 becomes
        // 9, a negative one becomes 0, and with 0 mayChoose refuses everybody.
        m_left = std::clamp(static_cast<int>(effect.args.integer("select")), 0, kMostMembers);
        // The count must not promise more than can be taken: with a select of 5 and three allies
        // who may be chosen, it starts at 3.
        if (effect.is(EffectType::TransformToy)) {
            m_left = std::min(m_left, m_run.battle->field.allies.count([&](const Actor& ally) {
                return mayBeChosen(*m_run.battle, *m_user, effect, ally);
            }));
        }
    }
    const auto type = static_cast<EffectType>(effect.type);
    // The flags gather over all effects, so one effect of such a type is enough to bring the end
    // button.
    m_mayStop |= type == EffectType::TransformToy || type == EffectType::DelayedSkill ||
                 type == EffectType::ChooseCaptainFromMembers;
    m_endsBinds |= type == EffectType::EndBind;
    std::string text = effect.args.text("select_description");
    if (text.empty() && type == EffectType::DelayedSkill) {
        text = rzresource::quest::ZEMA_ZEMA_DESCRIPTION.get();
    }
    if (!text.empty()) {
        // Texts of several effects share one line: "A" and "B" become "A/B".
        m_description += (m_description.empty() ? "" : "/") + text;
    }
}

// An ally whom one of the effects accepts may be chosen; choose then hands him over with the whole
// list.
bool MemberChoice::mayChoose(const Actor& ally) const {
    return !m_isOver && m_left > 0 &&
           std::ranges::any_of(m_forChosen, [&](const SkillEffect& effect) {
               return mayBeChosen(*m_run.battle, *m_user, effect, ally);
           });
}

void MemberChoice::choose(Actor& ally) {
    if (m_ticks < kTicksBeforeTaps || !mayChoose(ally)) {
        return;
    }
    // finish looks for this same index to tell who was passed over.
    m_chosen.push_back(ally.originalSlotIndex);
    --m_left;
    // The effects run at once and not at the end, so the next call of mayChoose already judges the
    // changed battle.
    apply(m_forChosen, {ally.originalSlotIndex});
}

void MemberChoice::apply(const std::vector<SkillEffect>& effects, const std::vector<int>& places) {
    Outcome outcome;
    SkillEngine(*m_run.battle).resume(*m_user, effects, places, outcome);
    m_run.logic->show(outcome);
}

void MemberChoice::buildPanel() {
    playBattleSE("se_quest_genki_max.ogg");
    const CountPanel::Look look = m_mayStop
                                      ? CountPanel::Look{"quset_ui_select_large.png", 231, 260}
                                      : CountPanel::Look{"quset_ui_select.png", 211, 228};
    m_panel = m_run.elements->add<CountPanel>(look, m_left);
    RZSlideText* text = RZSlideText::create(m_description, {.width = 150, .height = 20});
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition({160, m_mayStop ? 233.0f : 201.0f});
    text->startInnerScheduler();
    m_panel->node().addChild(text, 1);
    if (m_mayStop) {
        addEndButton();
    }
}

void MemberChoice::addEndButton() {
    auto* button = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite("common_button_brown_medium.png"));
    // The button is still there while the panel fades, when the choice may be gone.
    button->setCallback([choice = WeakPointer<MemberChoice>(this)] {
        if (choice && !choice->m_isOver) {
            SoundManager::playTapSE();
            choice->finish();
        }
    });
    button->enableTapAnimation();
    button->setPosition({160, 205});
    auto* caption = RZLabelTTF::createNormalFont(
        rzresource::quest::SELECT_SKILL_TRANSFORM_TOY_END_LABEL.get(), FontCodes::FONT_PATTERN_12);
    const engine::Size& size = button->getContentSize();
    caption->setPosition({size.width / 2, size.height / 2});
    button->addChild(caption, 1);
    auto* menu = engine::Menu::create({button});
    // With the menu at the origin, the button's position is measured from the panel's node.
    menu->setPosition({0, 0});
    m_panel->node().addChild(menu, 1);
}

void MemberChoice::tick() {
    const Party& allies = m_run.battle->field.allies;
    // m_ticks now runs down from the value that finish gave it, and the element ends when it
    // reaches 0.
    if (m_isOver) {
        if (--m_ticks <= 0) {
            end();
        }
        return;
    }
    if (!m_panel) {
        buildPanel();
    }
    ++m_ticks;
    const bool isDefeated = m_run.battle->field.status.teamHp <= 0;
    const auto mayBe = [this](const Actor& ally) { return mayChoose(ally); };
    // Without a player one ally is taken per tick, and not before choose would accept him. An ally
    // who would gain from an effect comes first; if there is none, the first who may be chosen is
    // taken.
    if (!m_run.hasPlayer && !isDefeated && m_ticks >= kTicksBeforeTaps) {
        Actor* const best = m_run.battle->field.allies.find([&](const Actor& ally) {
            return mayBe(ally) && std::ranges::any_of(m_forChosen, [&](const SkillEffect& effect) {
                       return wouldGain(*m_run.battle, *m_user, effect, ally);
                   });
        });
        if (Actor* ally = best ? best : m_run.battle->field.allies.find(mayBe)) {
            choose(*ally);
        }
    }
    // Shown after the automatic choice, so the panel already counts it.
    m_panel->show(m_left);
    // A count of 0 ends the choice here too, because mayChoose then refuses all allies. If nobody
    // can be chosen from the start, the first tick already gets here.
    if (isDefeated || !allies.find(mayBe)) {
        finish();
    }
}

void MemberChoice::finish() {
    // Set before anything else: from here on mayChoose refuses, the end button does nothing and
    // tick counts m_ticks down.
    m_isOver = true;
    m_ticks = kTicksAfter;
    // With allies in slots 0 to 4 and 1 and 3 chosen, this becomes 0, 2 and 4. The user is among
    // them unless he was chosen.
    std::vector<int> others;
    m_run.battle->field.allies.each([&](const Actor& ally) {
        if (!contains(m_chosen, ally.originalSlotIndex)) {
            others.push_back(ally.originalSlotIndex);
        }
    });
    if (!m_forOthers.empty() && m_run.battle->field.status.teamHp > 0) {
        apply(m_forOthers, others);
    }
    m_run.logic->apply(refreshReadiness);
}

}  // namespace Quest
