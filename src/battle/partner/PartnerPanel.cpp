/*
 * Shows the partner's side of the battle in place of the player's own. The button reads the
 * partner's status on each tick and, when tapped, adds the panel to the element manager. The panel
 * hides the own side's elements, adds counterparts that draw on the partner's data, and holds a
 * menu wait for as long as it lives. Name and health are read once, in the constructor, so the
 * panel itself never refreshes them. Ending the panel is enough to undo everything, because the
 * destructor ends the added elements and shows the hidden ones again.
 */
#include "battle/partner/PartnerPanel.h"

#include <algorithm>

#include "battle/actors/Battle.h"
#include "battle/bars/Gauge.h"
#include "battle/bars/PartyBar.h"
#include "battle/bars/PartyNumbers.h"
#include "battle/bars/PartyPanel.h"
#include "battle/bars/ShipChip.h"
#include "battle/bars/StatusChip.h"
#include "battle/effects/HealthGuard.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "battle/signs/SideStates.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/TaggedName.h"
#include "text/quest.h"
#include "ui/layout/quest_ui.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

using namespace rzlayout::quest_ui;

// As shares of the greatest health; "extra" is what healing has given beyond it.
struct Health {
    float share = 0;
    float extra = 0;
};
// Splits one ratio into two bars: 12000 of 10000 gives a share of 1 and an extra of 0.2, and 25000
// still gives an extra of 1. A greatest health of 0 yields 0 for both instead of a division by
// zero.
Health healthOf(const TeamStatus& party) {
    const float share = party.totalMaxHp > 0 ? static_cast<float>(party.teamHp) /
                                                   static_cast<float>(party.totalMaxHp)
                                             : 0;
    return {std::clamp(share, 0.0f, 1.0f), std::clamp(share - 1, 0.0f, 1.0f)};
}

// Nothing is known of the partner before his first turn.
bool isKnown(const Battle& battle) {
    return battle.partner.status.totalMaxHp > 0;
}

}  // namespace

PartnerPanel::PartnerPanel(BattleRun& run)
    : BaseScreenElement(run), m_wait(run.waits->hold(Wait::Menu)) {
    // Hiding has to come before addChips(), which adds elements of the same classes: a search made
    // afterwards would find the partner's chips as well and hide them.
    for (BaseScreenElement* element : run.elements->all<BaseScreenElement>()) {
        // Either side may have such an element, so its class alone doesn't decide: only the one of
        // the allies is hidden, and the enemies' states stay in view.
        const auto* const states = dynamic_cast<const SideStates*>(element);
        if (dynamic_cast<StatusChip*>(element) || dynamic_cast<EmptyChip*>(element) ||
            dynamic_cast<ShipChip*>(element) || dynamic_cast<PartyBar*>(element) ||
            dynamic_cast<PartyNumbers*>(element) || dynamic_cast<PartyPanel*>(element) ||
            (states && states->side() == Team::Allies) || dynamic_cast<HealthGuard*>(element)) {
            element->setVisible(false);
            // Kept as weak pointers, since the manager owns the elements and one may be gone
            // before the panel closes.
            m_hidden.emplace_back(element);
        }
    }
    place(engine::Node::create(), ScreenDepth::PartyBar);
    engine::Sprite* shade =
        UtilityForLayout::safeCreateForCCSprite("quest_fight_together_grd_bottom_ally.png");
    shade->setPosition(UtilityForKorvel::getGameWindowCenter());
    shade->setOpacity(204);
    m_node->addChild(shade);
    // Without a ship skill the ship of the partner's deck is drawn here; with one, addChips() adds
    // a ShipChip instead.
    if (!run.battle->partner.status.hasShipSkill) {
        addBerth(*m_node, 0, run.battle->quest.multiBattleData.partnerDeck.shipId);
    }
    m_node->addChild(UtilityForLayout::createSpriteFromFilenameWithWithRZLayout(
        "quest_fight_together_frame_bg_ally.png", QUEST_FRAME_BG));
    m_node->addChild(UtilityForLayout::createSpriteFromRZLayout(QUEST_TEAMSKILL_ICON));
    addName();
    addHealth();
    addChips();
}

// The parts belong to the element manager, so they are told to end and not deleted. The wait is a
// member and is released only after this body, when the own elements are visible again.
PartnerPanel::~PartnerPanel() {
    for (const auto& part : m_parts) {
        if (part) {
            part->end();
        }
    }
    for (const auto& own : m_hidden) {
        if (own) {
            own->setVisible(true);
        }
    }
}

void PartnerPanel::addName() {
    engine::Sprite* plate =
        UtilityForLayout::safeCreateForCCSprite("quest_fight_together_name_ally.png");
    plate->setAnchorPoint({1, 0.5f});
    plate->setPosition({320, 265});
    m_node->addChild(plate);
    const engine::Size& size = plate->getContentSize();
    // The text is 20 narrower than the plate and sits 5 right of its middle. On a plate 120 wide
    // it is 100 wide around x = 65, so it runs from 15 to 115.
    auto* name = RZSlideText::create(
        withName(rzresource::quest::COOP_PLAYER_NAME,
                 m_run.battle->quest.multiBattleData.partnerNickname),
        {.width = static_cast<int>(size.width) - 20, .height = static_cast<int>(size.height)});
    name->startInnerScheduler();
    name->setAnchorPoint({0.5f, 0.5f});
    name->setPosition({size.width / 2 + 5, size.height / 2 + 2});
    plate->addChild(name);
}

void PartnerPanel::addHealth() {
    const TeamStatus& party = m_run.battle->partner.status;
    const auto [share, extra] = healthOf(party);
    // A ban on healing changes only the pictures of the two bars, not how far they are filled.
    const bool isBarred = party.isInForce(StateKind::NoHealing);
    m_node->addChild(UtilityForLayout::createSpriteFromRZLayout(QUEST_GAUGE_HP_BG));
    const auto addBar = [this](const rzlayout::Layout& layout, float part) {
        engine::ProgressTimer* bar = UtilityForLayout::createProgressTimerFromRZLayout(layout);
        bar->setPercentage(100 * part);
        m_node->addChild(bar);
    };
    addBar(isBarred ? QUEST_GAUGE_HP_DISABLE_HEAL : QUEST_GAUGE_HP, share);
    addBar(isBarred ? QUEST_GAUGE_EXTRA_HP_DISABLE_HEAL : QUEST_GAUGE_HP_HEAL, extra);

    HealthNumbers numbers;
    // The last argument is the net change of the greatest health: 3000 added and 1000 taken away
    // give 2000.
    numbers.show(party.teamHp, party.totalMaxHp, party.hpExtra > 0,
                 party.addedMaxHp - party.decreasedMaxHp);
    m_node->addChild(numbers.node(), 1);
}

// Whatever is added here must also go into m_parts, or it would stay on the screen after the panel
// has closed.
void PartnerPanel::addChips() {
    m_parts.emplace_back(m_run.elements->add<SideStates>(Team::Allies, &Battle::partner));
    if (m_run.battle->partner.status.hasShipSkill) {
        m_parts.emplace_back(m_run.elements->add<ShipChip>(true));
    }
    if (m_run.battle->partner.status.isInForce(StateKind::DamageOverTimeCut)) {
        m_parts.emplace_back(m_run.elements->add<HealthGuard>(&Battle::partner));
    }
    const Party& crew = m_run.battle->partner.allies;
    for (int place = 0; place < Party::PLACES; ++place) {
        if (crew.at(place)) {
            m_parts.emplace_back(m_run.elements->add<StatusChip>(place, true));
        }
        // An ally's chip may lie at another place than his own, so this asks for chips and not for
        // allies. If the ally at place 1 has his chip at 0, place 0 gets no empty chip, and place
        // 1 gets one unless another chip lies there.
        if (!crew.find([place](const Actor& ally) { return chipPlaceOf(ally) == place; })) {
            m_parts.emplace_back(m_run.elements->add<EmptyChip>(place));
        }
    }
}

void PartnerPanel::tick() {
    // Wait::Menu mustn't be among the waits asked for: the panel holds that one itself and would
    // close on its first tick.
    if (m_run.logic->state() != DirectorState::PlayerTurn || m_run.waits->any({Wait::Choice})) {
        end();
    }
}

bool PartnerPanel::message(const Message& message) {
    // The field is the upper half, as y grows upwards. On a screen 480 high a touch that ends at y
    // = 240 closes the panel, while one at 239 is left to others. The back key works without
    // regard to the position.
    const bool isOnField = message.position.y >= UtilityForKorvel::getWinSize().height / 2;
    if (message.kind == Message::Kind::BackKey ||
        (message.kind == Message::Kind::Ended && isOnField)) {
        SoundManager::playTapSE();
        end();
        return true;
    }
    return false;
}

PartnerButton::PartnerButton(BattleRun& run)
    : BaseScreenElement(run),
      m_button(UtilityForLayout::safeCreateForCCSprite("quest_btn_fight_together_info.png")),
      m_health(createGaugeBar("quest_btn_fight_together_HP_gauge.png")),
      m_extra(createGaugeBar("quest_btn_fight_together_HP_gauge_heal.png")) {
    constexpr float kMargins = 19;
    m_button->setPosition({35, 435});
    for (engine::ProgressTimer* bar : {m_health.get(), m_extra.get()}) {
        bar->setAnchorPoint({0, 0});
        bar->setPosition({12.5f, 7.5f});
        // Stretches the bar to the button's width less the margins: a button 69 wide and a bar 25
        // wide give a scale of 2. With 12.5 free on the left, 6.5 remain on the right. The lower
        // bound of 1 prevents a division by zero when a bar has no width.
        bar->setScaleX((m_button->getContentSize().width - kMargins) /
                       std::max(1.0f, bar->getContentSize().width));
        m_button->addChild(bar);
    }
    place(m_button, ScreenDepth::AutoPlayButton);
}

// Defined here because the header only forward-declares the classes behind the two kinds of Ref.
PartnerButton::~PartnerButton() = default;

// Both the button's brightness and its answer to a tap depend on this, so it can't look usable and
// ignore the player.
bool PartnerButton::mayBeUsed() const {
    return isKnown(*m_run.battle) && m_run.logic->mayPlayerAct() &&
           !m_run.battle->marks.firstAttackRequested;
}

void PartnerButton::tick() {
    const auto [share, extra] = healthOf(m_run.battle->partner.status);
    // Until the partner is known his share counts as 0, which would look like a defeat, so the bar
    // is shown full.
    m_health->setPercentage(isKnown(*m_run.battle) ? 100 * share : 100);
    m_extra->setPercentage(100 * extra);
    const uint8_t light = mayBeUsed() ? 255 : 127;
    m_button->setColor({light, light, light});
}

bool PartnerButton::message(const Message& message) {
    if (message.kind == Message::Kind::Ended && mayBeUsed() &&
        m_button->getBoundingBox().contains(message.position)) {
        SoundManager::playTapSE();
        m_run.elements->add<PartnerPanel>();
        return true;
    }
    return false;
}

}  // namespace Quest
