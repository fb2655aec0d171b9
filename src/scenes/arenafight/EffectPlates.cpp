/*
 * Announces raises with plates above the fighter who gives them, then sends a ball of light to
 * each target's chip. showPlate() decides which events get a plate; the plates then order
 * themselves, each counting the others in the view in its move(). A plate waits for its turn,
 * begins, is held at a mark until its fellows have come, and leaves, which is when the balls are
 * added. A LightBall flies on its own and ends with its animation.
 */
#include "scenes/arenafight/EffectPlates.h"

#include <algorithm>

#include "scenes/arenafight/CharacterChip.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/RaiseLook.h"
#include "scenes/arenafight/TeamRaises.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/Curves.h"

namespace arenafight {
namespace {

// Before the enemies' chips.
constexpr int kPlateDepth = 340;

}  // namespace

void showPlate(FightView& view, const FightEvent& raise) {
    constexpr int kLastRaise = 12;
    constexpr int kOpening = 3;
    constexpr int kOpeningWithCaptains = 5;
    const FightState& fight = view.fight();
    // NOBODY has to be ruled out first, as raise.by is used as an index below.
    if (raise.by == NOBODY || raise.value <= 0 || raise.value > kLastRaise ||
        TeamRaises::areFor(raise.value)) {
        return;
    }
    const int opening = fight.isGrandParty() ? kOpeningWithCaptains : kOpening;
    // Own raises get a plate at any time, the enemies' only at the start: up to tick 3, or up to
    // tick 5 in a grand party.
    if (fight[raise.by].team == Team::Own || raise.tick <= opening) {
        view.add<EffectPlate>(raise);
    }
}

// Being a target isn't enough: an effect of the same owner, kind and value must still be running
// and count, so this turns false once the raise has run out.
bool isRaisedBy(const FightState& fight, const FightEvent& raise, FighterId id) {
    return raise.targets.contains(id) &&
           std::ranges::any_of(fight.effects, [&raise](const RunningEffect& running) {
               return running.owner == raise.by && running.kind == raise.value &&
                      running.value == raise.detail && running.counts();
           });
}

bool EffectPlate::carriesTo(FighterId id) const {
    return isRaisedBy(m_view.fight(), m_raise, id);
}

engine::Point EffectPlate::placeOfSource() const {
    constexpr engine::Point kCaptain{36, 233.5f};
    const CharacterChip* const chip = chipOf(m_view, id());
    // A captain may have no chip, and his plates then stand at a fixed point.
    return chip ? chip->place() : kCaptain;
}

// Several of one fighter stand one over the other.
void EffectPlate::begin() {
    constexpr float kStep = 24;
    m_hasBegun = true;
    float height = kStep;
    for (const EffectPlate* const plate : m_view.all<EffectPlate>()) {
        // Only plates that have begun count, so the first stands 24 above its source and a third
        // one 24 + 2 * 24 = 72.
        height += plate != this && plate->id() == id() && plate->m_hasBegun ? kStep : 0;
    }
    placeOnPanel(engine::Node::create(), kPlateDepth);
    m_node->setPosition(placeOfSource() + engine::Point{0, height});
    RZSSTextureChangeData changes{
        {"zurovez_eraro_status_icon_dummy.png", raisePicture(raise(), value())}};
    if (m_view.fight()[id()].team == Team::Other) {
        changes.emplace_back("zurovez_eraro_battle_status_plate_s.png",
                             "zurovez_eraro_battle_status_plate_s_enemy.png");
    }
    m_player = addAnimation(*m_node, "zurovez_eraro_battle_buff_plate.ssd", 1, {}, 0, changes);
    m_label = RZLabelTTF::createNormalFont(signedFullWidth(raiseLevel(raise(), value())) + "Lv",
                                           FontCodes::FONT_PATTERN_11);
    m_label->setAnchorPoint({0, 0.5f});
    m_label->setVisible(false);
    m_node->addChild(m_label, 1);
    if (m_player) {
        m_player->setCallbackWithTag("stop", [this](engine::Node*) { m_isHeld = true; });
        // This mark comes while move() steps the player, which is why move() tests the label again
        // after the step.
        m_player->setCallbackWithTag("value_txt_delete",
                                     [this](engine::Node*) { removePart(m_label); });
    }
}

// Needs a player, which move() has checked before it calls this.
void EffectPlate::leave() {
    m_isHeld = false;
    m_player->setFrameNo(std::max(0, m_player->getFrameNoOfTag("out")));
    for (const CharacterChip* const chip : m_view.all<CharacterChip>()) {
        // Chips without a fighter are passed over before the fight is asked about them, and fallen
        // targets get no ball.
        if (chip->id() != NOBODY && m_raise.targets.contains(chip->id()) &&
            !m_view.fight()[chip->id()].hasFallen()) {
            m_view.add<LightBall>(m_node->getPosition(), chip->place());
        }
    }
}

// They come one by one, and leave together when no other follows.
void EffectPlate::move() {
    constexpr int kTurn = 21;
    const Fighter& source = m_view.fight()[id()];
    // A plate goes at once when its source no longer stands, even while it waits; captains are
    // exempt from this.
    if (!source.isCaptain && !source.stands()) {
        end();
        return;
    }
    int before = 0;
    int all = 0;
    bool isAfterOwn = false;
    for (const EffectPlate* const plate : m_view.all<EffectPlate>()) {
        // Counts the plates of the same source ahead of this one. Both counters run level until
        // this plate adds to all alone, and from then on they differ. For the second of three,
        // before stays 1 and all reaches 3.
        before += plate->id() == id() && all == before && plate != this ? 1 : 0;
        all += plate->id() == id() ? 1 : 0;
        isAfterOwn |= m_view.fight()[plate->id()].team == Team::Own;
    }
    // The enemies' plates wait as long as one of the own team is there. Their ticks stand still
    // meanwhile, so their turns start from the same point afterwards.
    if (isAfterOwn && source.team == Team::Other) {
        return;
    }
    ++m_ticks;
    if (!m_hasBegun) {
        // Of plates added together, the first begins at tick 1 and the second at tick 22.
        if (m_ticks > before * kTurn) {
            begin();
        }
        return;
    }
    if (!m_player || m_player->isEndOfAnimation()) {
        end();
        return;
    }
    if (m_isHeld) {
        // All plates of one source wait for the same tick: with three of them, each leaves once
        // its ticks exceed 63.
        if (m_ticks > all * kTurn) {
            leave();
        }
        return;
    }
    m_player->next();
    LTSSPartState place;
    if (m_label && m_player->getPartState(place, "buff_value_Null") &&
        (place.x != 0 || place.y != 0)) {
        m_label->setVisible(true);
        m_label->setPosition({place.x, place.y});
    }
}

LightBall::LightBall(FightView& view, const engine::Point& from, const engine::Point& to)
    : FightElement(view), m_from(from), m_way(to - from) {
    placeOnPanel(engine::Node::create(), kPlateDepth + 1);
    m_node->setPosition(from);
    m_player = addAnimation(*m_node, "zurovez_eraro_battle_buff_ball.ssd", 1, {}, 0);
    if (m_player) {
        m_player->setCallbackWithTag("ball_stop", [this](engine::Node*) { m_isHeld = true; });
    }
}

// Strikes the chip when it has come there.
void LightBall::move() {
    constexpr int kSteps = 20;
    constexpr float kAside = -50;
    constexpr float kRise = 0.125f;
    if (!m_player || m_player->isEndOfAnimation()) {
        end();
        return;
    }
    // The step stays at 20 after the flight, so the ball rests on its target while the impact
    // plays.
    m_step = std::min(kSteps, m_step + 1);
    // The impact needs both the end of the way and the held mark. If the mark comes later than
    // step 20, the ball goes on playing until it is reached.
    if (m_step == kSteps && m_isHeld) {
        m_isHeld = false;
        m_player->setFrameNo(std::max(0, m_player->getFrameNoOfTag("ball_impact")));
    }
    const float t = static_cast<float>(m_step) / kSteps;
    // The curve is relative to the start and ends at m_way, so at step 20 the ball is exactly at
    // its target. The third value bends it aside and keeps the rise small at first.
    m_node->setPosition(m_from + engine::Point{bezier(t, 0, 0, kAside, m_way.x),
                                               bezier(t, 0, 0, m_way.y * kRise, m_way.y)});
    if (!m_isHeld) {
        m_player->next();
    }
}

}  // namespace arenafight
