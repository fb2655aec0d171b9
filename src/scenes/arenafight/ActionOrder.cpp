/*
 * Shows a column of small faces for the next fighters in turn. On each move the order is worked
 * out afresh from the fight, but the plates are rebuilt only if it differs from the one on
 * display. Super skill marks and opacity change without a change of order, so they are brought up
 * to date on each visible move. m_order and m_superMarks run in parallel, index by index.
 */
#include "scenes/arenafight/ActionOrder.h"

#include <algorithm>

#include "arenafight/rules/Skills.h"
#include "db/models/user/PlayerOptions.h"
#include "engine/Sprite.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightFilm.h"
#include "scenes/arenafight/FightView.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"
#include "ui/util/NodeTree.h"

namespace arenafight {
namespace {

constexpr engine::Point kFrame{37, 450};
constexpr engine::Point kBase{28, 446};
constexpr engine::Point kNumbers{15, 431};
constexpr engine::Point kFirst{30, 430};

}  // namespace

// The plates have a holder of their own at depth 1, between base and frame, so showOrder can clear
// them all without touching the fixed pictures.
ActionOrder::ActionOrder(FightView& view) : FightElement(view) {
    constexpr int kDepth = 210;
    followOptions();
    placeOnPanel(engine::Node::create(), kDepth);
    addPicture(*m_node, "pbattle_action_order_base.png", kBase, 0)->setAnchorPoint({0.5f, 1});
    m_plates = engine::Node::create();
    m_node->addChild(m_plates, 1);
    addPicture(*m_node, "pbattle_action_order_frame.png", kFrame, 2)->setAnchorPoint({0.5f, 1});
    addPicture(*m_node, "pbattle_action_order_number.png", kNumbers, 2)->setAnchorPoint({0, 1});
}

void ActionOrder::followOptions() {
    m_isShown = PlayerOptions::isActionOrderShown();
}

// Without whoever acts already.
std::vector<FighterId> ActionOrder::orderNow() const {
    constexpr size_t kShown = 5;
    const FightState& fight = m_view.fight();
    std::vector<FighterId> order;
    for (const Turn& turn : fight.order) {
        const Fighter& fighter = fight[turn.who];
        // Compares addresses, so only the first entry of the order can count as attacking. If the
        // same fighter has a later turn too, that one stays listed. The loop variable must remain
        // a reference for this to work.
        const bool isAttacking = &turn == &fight.order.front() && !fighter.motions.empty() &&
                                 fighter.motions.front().kind == MotionKind::Attack &&
                                 fighter.motions.front().hasBegun;
        // Entries passed over use up no place: the list goes on until five are found or the order
        // ends.
        if (order.size() < kShown && !fighter.isCaptain && fighter.stands() &&
            !fighter.has(State::Bound) && !isAttacking) {
            order.push_back(turn.who);
        }
    }
    return order;
}

// Dim while a skill or a newcomer is told over it.
uint8_t ActionOrder::opacity() const {
    constexpr uint8_t kBehind = 128;
    const bool isBehind = m_view.isSkillShown() ||
                          std::ranges::any_of(m_view.all<FightFilm>(), &FightFilm::isOwnEntry);
    return isBehind ? kBehind : 255;
}

void ActionOrder::move() {
    // While hidden, the stored order is left as it is; the first visible move compares against it
    // and rebuilds if needed.
    m_node->setVisible(m_isShown);
    if (!m_isShown) {
        return;
    }
    const FightState& fight = m_view.fight();
    if (std::vector<FighterId> order = orderNow(); order != m_order) {
        m_order = std::move(order);
        showOrder();
    }
    for (size_t i = 0; i < m_order.size(); ++i) {
        const Fighter& fighter = fight[m_order[i]];
        // The mark can be null if its film failed to load.
        if (RZSSPlayer* const mark = m_superMarks[i]) {
            mark->setVisible(fighter.isGaugeFull() && !fighter.has(State::SkillBound) &&
                             canUseSuperSkill(fight, fighter));
            mark->next();
        }
    }
    // Comes after showOrder, so that newly made plates take on the present opacity in the same
    // move.
    UtilityForKorvel::setOpacityRecursive(m_node.get(), opacity());
}

void ActionOrder::showOrder() {
    constexpr float kStep = 28;
    constexpr float kBoss = 15;
    constexpr engine::Point kAside{7, 0};
    constexpr engine::Point kMark{22, -10};
    constexpr float kFace = 0.5f;
    const FightState& fight = m_view.fight();
    m_plates->removeAllChildren();
    // The marks are children of m_plates and went with them, so the old pointers must be dropped
    // here.
    m_superMarks.clear();
    for (size_t i = 0; i < m_order.size(); ++i) {
        const Fighter& fighter = fight[m_order[i]];
        // Each plate lies 28 below the one before: the first at y 430, the third at 430 - 56 =
        // 374.
        const engine::Point place = kFirst - engine::Point{0, kStep * static_cast<float>(i)};
        addPicture(*m_plates,
                   fighter.isBoss              ? "pbattle_action_order_ar_boss.png"
                   : fighter.team == Team::Own ? "pbattle_action_order_self.png"
                                               : "pbattle_action_order_enemy.png",
                   place + engine::Point{fighter.isBoss ? kBoss : 0, 0}, 0);
        engine::Node* const face = createFace("pbattle_thumbnail_battle_chara_alpha.png",
                                              fighter.description->characterId, 1, 10);
        face->setScale(kFace);
        face->setPosition(place + kAside);
        m_plates->addChild(face, 1);
        // Pushed even if it is null, to keep the indexes in step with m_order.
        m_superMarks.push_back(addAnimation(*m_plates, "zurovez_eraro_superskill_order_STANDBY.ssd",
                                            0, place + kMark, 2));
    }
}

}  // namespace arenafight
