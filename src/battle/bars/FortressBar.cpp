/*
 * Keeps a sign with the fortress's strength at the member who is it, and opens a window with the
 * numbers while a finger is held on it. tick() places the node, makes the sign when a fortress
 * appears, and lets it burst when the fortress has gone. Apart from that, the hear() methods add
 * up what the blows of attackers take off, so that the number shown grows until something ends the
 * row.
 */
#include "battle/bars/FortressBar.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/effects/DamageNumber.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/partner/PartnerField.h"
#include "battle/run/BattleRun.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/quest.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/widgets/RZGradientWindow.h"

namespace Quest {
namespace {

// Both the size of the node, and so of the area that takes the finger, and the measure by which
// the anchor is shifted in tick().
constexpr engine::Size kTouchedFortress{44, 39};

// How far beside him others of his size have the left end of their bar.
float besideHim(const Actor& fortress, const ShieldSign::Look& look) {
    // Half the head's picture is added because the sign is placed by its middle. With width 2 and
    // a head 40 wide the result is 30 + 20 = 50.
    const int width = fortress.parameter.staminaGaugeWidth;
    const float toBar = width == 0 ? 7 : width == 2 ? 30 : 14;
    const engine::Sprite* const head = engine::Sprite::create(look.head);
    return toBar + (head ? head->getContentSize().width / 2 : 0);
}

}  // namespace

// The node has to exist before m_hold, which is given a pointer to it, so it is placed inside the
// initializer and not in the body. m_hold is declared last, so m_sign and m_info are ready when
// its callbacks can run.
FortressBar::FortressBar(BattleRun& run)
    : BaseScreenElement(run),
      m_hold((place(engine::Node::create(), FieldDepth::EnemyBar), m_node.get()),
             {[this] {
                  return m_sign && m_run.logic->mayPlayerAct() &&
                         m_run.battle->allStopped(Team::Allies);
              },
              [this] { openInfo(); },
              [this] {
                  // m_info still holds the window after it has left the screen layer, so it is let
                  // go separately.
                  m_info->removeFromParent();
                  m_info = nullptr;
              }}) {
    m_node->setContentSize(kTouchedFortress);
    m_node->setAnchorPoint({0.5f, 0.5f});
    run.events->addListener<BarrierDamage>(this);
    run.events->addListener<Healing>(this);
    run.events->addListener<TurnEnd>(this);
    run.events->addListener<WaveClear>(this);
}

void FortressBar::tick() {
    const TeamStatus& party = m_run.battle->field.status;
    const Actor* fortress = m_run.battle->field.fortressActor();
    if (fortress) {
        const auto& stand = fortress->transform;
        m_node->setPosition(
            {stand.currentX, stand.currentY + stand.scale * fortress->parameter.unitHeight()});
        // It would be in the way while he strikes, and over the partner's characters.
        const bool isAtRest = fortress->motion == Motion::Wait ||
                              fortress->motion == Motion::Tired ||
                              fortress->motion == Motion::Damage;
        m_node->setVisible(isAtRest && &shownField(m_run) == &m_run.battle->field);
        // Made once for each fortress, since the look and the shift depend on who it is. The sign
        // then stays until its own tick() reports that it is done.
        if (!m_sign) {
            const ShieldSign::Look look = lookOfFortress(*fortress);
            // Sign and touched area lie to the left of him.
            m_node->setAnchorPoint(
                {0.5f + besideHim(*fortress, look) / kTouchedFortress.width, 0.5f});
            // The anchor is a share of the node's width: an offset of 22 gives 0.5 + 22 / 44 = 1,
            // which puts the middle of the area, where the sign stands, 22 to the left of him.
            m_sign.emplace(*m_node,
                           engine::Point{kTouchedFortress.width / 2, kTouchedFortress.height / 2},
                           look);
        }
    } else if (m_sign && !m_sign->isBroken()) {
        // An enemy has ended it while it stood.
        m_sign->burst();
    }
    // Runs without a fortress too, with a null pointer, so that a bursting sign can play to its
    // end. Only then is it removed, which makes room for the next one.
    if (m_sign && !m_sign->tick(fortress, party.fortressHealth, party.fortressMaxHealth)) {
        m_sign.reset();
    }
    m_hold.tick();
}

// Without a sign there is nothing to press, and the message is left to others.
bool FortressBar::message(const Message& message) {
    return m_sign && m_hold.message(message);
}

// Lays the parts out downwards, each from the end of the one before. With a sign 30 wide its
// middle is at 85 - 8 - 15 = 62; a rope 20 high then ends at 27, and the text stands at 17. The
// numbers are those of the moment of opening and do not change while the window is held open.
void FortressBar::openInfo() {
    constexpr engine::Size kSize{150, 85};
    constexpr float kMargin = 8;
    constexpr float kHalfLine = 10;
    const TeamStatus& party = m_run.battle->field.status;
    auto* window = RZGradientWindow::createSmallDecorationWindow(kSize);
    // From the top: what it is, a rope, its strength.
    engine::Sprite* const sign = addPicture(*window, "common_skillhelp_icon_base.png", {}, 0);
    const float radius = sign->getContentSize().width / 2;
    const float middle = kSize.height - kMargin - radius;
    sign->setPosition({kSize.width / 2, middle});
    if (auto* flash = RZSSPlayer::create("special_attack_bulwark_flash_1_anim.ssd", 0)) {
        flash->setPosition({140, middle});
        window->addChild(flash, 1);
    }
    engine::Sprite* const rope = addPicture(*window, "common_skillhelp_rope_end.png", {}, 0);
    const float end = middle - radius - rope->getContentSize().height;
    rope->setPosition({kSize.width / 2, end});
    auto* line =
        RZLabelTTF::createNormalFont(formatText(rzresource::quest::FORTRESS_INFO_HP.get(),
                                                static_cast<long long>(party.fortressHealth),
                                                static_cast<long long>(party.fortressMaxHealth)),
                                     FontCodes::FONT_PATTERN_10);
    line->setPosition({kSize.width / 2, end - kHalfLine});
    window->addChild(line);
    window->setPosition({235, 388});
    // Starts small and grows to full size within a tenth of a second.
    window->setScale(0.4f);
    window->runAction(engine::ScaleTo::create(0.1f, 1));
    m_run.elements->screenLayer().addChild(window, static_cast<int>(ScreenDepth::Help));
    m_info = window;
}

// Blows of 300 and 200 by attackers show 300 and then 500. A skill's blow of 50 after them shows
// 50 and sets the sum to 0, so the next attacker begins anew. Events that are not about the
// fortress, or that took nothing, return early and leave the sum as it is.
void FortressBar::hear(const BarrierDamage& event) {
    const bool isFortress =
        event.kind == CueKind::FortressWeakened || event.kind == CueKind::FortressBroken;
    if (!isFortress || !event.bearer || event.amount <= 0) {
        return;
    }
    // The blows of an attack add up; a skill's blow, a share or a bomb stands for itself.
    const bool isAttack =
        event.attacker && event.attacker->status.actionState == ActionState::Attacking;
    // The event belongs to its sender and is heard by others, so the sum goes into a copy.
    BarrierDamage shown = event;
    shown.amount += isAttack ? m_taken : 0;
    m_taken = isAttack ? shown.amount : 0;
    showAbsorbed(m_run, shown, m_node->getPosition());
}

// A healing with a target leaves the sum alone; one without a target ends it.
void FortressBar::hear(const Healing& event) {
    m_taken = event.target ? m_taken : 0;
}

// Blows of the next turn must not be added to those of this one.
void FortressBar::hear(const TurnEnd& event) {
    m_taken = 0;
}

void FortressBar::hear(const WaveClear& event) {
    m_taken = 0;
}

}  // namespace Quest
