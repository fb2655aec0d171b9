/*
 * Shows one place of a team on the panel, and whoever holds it at the moment. A chip is bound to a
 * team and an index, not to a fighter: follow looks up who is there and rebuilds the contents when
 * that has changed. move does this first, then passes the fighter to the steps for health, gauges,
 * states and marks. Several of these keep what they saw last and flash when it differs, so
 * rebuilding has to set those values from the newcomer. Flashes and marks are children of the
 * contents and go with them.
 */
#include "scenes/arenafight/CharacterChip.h"

#include <algorithm>
#include <utility>

#include "arenafight/rules/Health.h"
#include "arenafight/rules/Skills.h"
#include "arenafight/rules/Triggers.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/arenafight/EffectPlates.h"
#include "scenes/arenafight/Faces.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/PassiveSign.h"
#include "ui/elements/Parts.h"

namespace arenafight {
namespace {

constexpr int kChipDepth = 200;
constexpr int kEnemies = 320;  // over their panel
constexpr float kReserve = 0.9f;
constexpr size_t kPlacesOnField = 5;
constexpr size_t kReserves = 3;

struct Seat {
    engine::Point place;
    float scale = 1;
};

// The index has to be below kPlacesOnField for the own field, as it picks from the arc: index 2
// gives 34 + 126 = 160 and 150 + 15 = 165. In an arena event the enemy's first fighter gets a
// larger seat, and all of that team's reserves share one.
Seat seatOf(Team team, bool isOnField, size_t index, GameMode game) {
    constexpr std::array<float, kPlacesOnField> kArc{0, 10, 15, 10, 0};
    const auto i = static_cast<float>(index);
    if (team == Team::Own) {
        return isOnField ? Seat{{34 + 63 * i, 150 + kArc[index]}}
                         : Seat{{98.5f + 61 * i, 56.5f}, kReserve};
    }
    if (game == GameMode::ArenaEvent) {
        constexpr float kBoss = 1.2f;
        return !isOnField   ? Seat{{340, 296}, kReserve}
               : index == 0 ? Seat{{48, 350}, kBoss}
                            : Seat{{64 + 70 * i, 347}};
    }
    return isOnField ? Seat{{34 + 63 * i, 395}} : Seat{{100 + 60 * i, 296}, kReserve};
}

}  // namespace

void addChips(FightView& view) {
    for (const Team team : kTeams) {
        // Empty places get a blank chip, except for the enemies of an arena event, who get just as
        // many chips as they have fighters now.
        const bool hasBlanks = team == Team::Own || view.fight().mode.game != GameMode::ArenaEvent;
        const size_t onField = hasBlanks ? kPlacesOnField : view.fight().field[team].size();
        for (size_t i = 0; i < onField; ++i) {
            view.add<CharacterChip>(team, true, i);
        }
        const size_t reserves =
            std::max(view.fight().reserves[team].size(), hasBlanks ? kReserves : 0);
        for (size_t i = 0; i < reserves; ++i) {
            view.add<CharacterChip>(team, false, i);
        }
    }
}

CharacterChip* chipOf(const FightView& view, FighterId id) {
    const auto chips = view.all<CharacterChip>();
    const auto found = std::ranges::find(chips, id, &CharacterChip::id);
    // Blank chips have NOBODY as their id, so a search for NOBODY would find one of them; hence
    // the check. The id is read from the fight, so a chip may match before its picture has been
    // rebuilt.
    return id == NOBODY || found == chips.end() ? nullptr : *found;
}

CharacterChip::CharacterChip(FightView& view, Team team, bool isOnField, size_t index)
    : FightElement(view),
      m_team(team),
      m_isOnField(isOnField),
      m_index(index),
      m_scale(seatOf(team, isOnField, index, view.fight().mode.game).scale) {
    placeOnPanel(engine::Node::create(), team == Team::Own ? kChipDepth : kEnemies);
    m_node->setPosition(seatOf(team, isOnField, index, view.fight().mode.game).place);
    m_node->setScale(m_scale);
    show(id());
}

FighterId CharacterChip::id() const {
    const FighterList& list =
        m_isOnField ? m_view.fight().field[m_team] : m_view.fight().reserves[m_team];
    return m_index < list.size() ? list[m_index] : NOBODY;
}

bool CharacterChip::contains(const engine::Point& point) const {
    // The point is turned into the chip's own space, so the area shrinks with the scale: 28 to
    // each side is 25.2 on the panel for a reserve.
    const engine::Point away = m_node->convertToNodeSpace(point);
    constexpr float kHalf = 28;
    return m_node->isVisible() && std::abs(away.x) < kHalf && std::abs(away.y) < 1.6f * kHalf;
}

void CharacterChip::setPressed(bool isPressed) {
    constexpr float kPressed = 0.9f;
    // Relative to the seat's scale, so a pressed reserve is drawn at 0.9 * 0.9 = 0.81 and returns
    // to 0.9.
    m_node->setScale(isPressed ? m_scale * kPressed : m_scale);
}

engine::Point CharacterChip::placeOf(State state) const {
    const engine::Point halved = ChipRaises::placeOf(state);
    // The origin stands for a state that ChipRaises has no place for. A blank chip has no
    // m_states, and then the origin is the answer.
    return halved != engine::Point() || !m_states ? halved : m_states->placeOf(state);
}

// ---- who stands there ----

void CharacterChip::showBlank() {
    addPicture(*m_content, "pbattle_thumbnail_battle_chara_blank.png", {0, 18}, 0);
    addPicture(*m_content, "pbattle_thumbnail_battle_chara.png", {}, 1);
}

// Builds the chip anew, for whoever has taken the place.
void CharacterChip::show(FighterId id) {
    removePart(m_content);
    m_id = id;
    // These players were children of the contents just removed, so the list must not keep them.
    // The same goes for the other pointers into it; those to the bars stay as they are for a
    // blank, which is why move stops there.
    m_flashes.clear();
    m_states.reset();
    m_raises.reset();
    m_endMark = nullptr;
    m_end.reset();
    m_content = engine::Node::create();
    m_node->addChild(m_content);
    if (id == NOBODY) {
        showBlank();
        return;
    }
    const Fighter& fighter = m_view.fight()[id];
    engine::Node* const face = createFace("pbattle_thumbnail_battle_chara_alpha.png",
                                          fighter.description->characterId, 1, 10);
    face->setPosition({0, 18});
    m_content->addChild(face, 0);
    engine::Sprite* const frame = addPicture(*m_content,
                                             fighter.isBoss ? "pbattle_thumbnail_battle_ar_boss.png"
                                                            : "pbattle_thumbnail_battle_chara.png",
                                             {}, 1);
    // addBar and addSuperGauge place their parts by this width, so it has to be known before they
    // are called.
    m_width = frame->getContentSize().width;
    const char* const health = m_team == Team::Own ? "pbattle_thumbnail_battle_charaHP_self.png"
                                                   : "pbattle_thumbnail_battle_charaHP_enemy.png";
    m_trail = addBar(health, -31, 2);
    m_trail->setOpacity(127);
    m_bar = addBar(health, -31, 3);
    m_gauge = addBar("pbattle_thumbnail_battle_charaSP.png", -38, 3);
    m_boundGauge = addBar("pbattle_thumbnail_battle_charaSP_cancel.png", -38, 3);
    // The old gauge went with the old contents. Null is also what tells move to leave out
    // followSuperSkill.
    m_super = nullptr;
    if (fighter.description->superSkill) {
        addSuperGauge();
    }
    if (fighter.description->style > 0) {
        addPicture(*m_content, formatText("common_style_icon_%02d.png", fighter.description->style),
                   {22.5f, -42.5f}, 4);
    }
    if (fighter.isBoss) {
        addPicture(*m_content, "pbattle_label_ar_boss.png", {0, -57}, 4);
    }
    // In the order of the enum Full, whose values index both this list and m_full.
    constexpr const char* kFull[FULL_SIGNS]{
        "zurovez_eraro_special_attack_bg.ssd", "zurovez_eraro_special_attack_gage_loop.ssd",
        "zurovez_eraro_superskill_attack_gage_loop.ssd",
        "zurovez_eraro_BattleController_special_cancel_MAX_in.ssd"};
    for (size_t i = 0; i < m_full.size(); ++i) {
        // Only the sign for a bound skill plays once; followGauge then leaves it at its last
        // picture. It also decides which of them are visible.
        m_full[i] = addAnimation(*m_content, kFull[i], i == BOUND ? 1 : 0, {}, 4);
    }
    // What he brings with him counts as already seen: a full gauge, a shield or a bind doesn't
    // flash merely because he has taken the place, and the trailing bar starts level with his
    // health.
    m_health = fighter.health;
    m_trailing = static_cast<float>(fighter.health);
    m_wasFull = fighter.isGaugeFull();
    m_wasShielded = isShielded(m_view.fight(), fighter);
    m_superShare = 0;
    m_binds = {fighter.has(State::Bound), fighter.has(State::SkillBound)};
    m_states.emplace(*m_content);
    m_raises.emplace(*m_content);
}

engine::Sprite* CharacterChip::addBar(const char* file, float height, int order) {
    constexpr float kMargin = 15;
    engine::Sprite* const bar =
        addPicture(*m_content, file, {-m_width / 2 + kMargin, height}, order);
    // Anchored at the left end, so that scaling shortens the bar from the right. A frame 60 wide
    // puts that end at -15.
    bar->setAnchorPoint({0, 0.5f});
    return bar;
}

void CharacterChip::fill(engine::Sprite* bar, float share) const {
    bar->setScaleX(std::clamp(share, 0.0f, 1.0f));
}

// ---- bars and gauges ----

// What is lost stays in view for a moment.
void CharacterChip::followHealth(const Fighter& fighter) {
    constexpr int kPause = 20;
    constexpr float kSteps = 30;
    // At least 1, as it is divided by below.
    const auto most = static_cast<float>(std::max(1, fighter.greatestHealth));
    if (fighter.health != m_health) {
        // Each further loss starts the pause anew, and a gain ends it.
        m_pause = fighter.health < m_health ? kPause : 0;
        m_health = fighter.health;
    }
    const auto now = static_cast<float>(fighter.health);
    if (m_pause > 0) {
        --m_pause;
    } else {
        // With a greatest health of 300, a fall from 300 to 210 keeps the trailing bar still for
        // 20 moves, then takes 10 off in each of the next 9. After a gain, max lifts it to the new
        // health at once.
        m_trailing = std::max(now, m_trailing - most / kSteps);
    }
    m_trailing = std::max(now, m_trailing);
    fill(m_bar, now / most);
    fill(m_trail, m_trailing / most);
}

void CharacterChip::followGauge(const Fighter& fighter) {
    constexpr engine::Point kFlash{0, -40};
    // A skill that needs no gauge counts as full, which also keeps the division from a size of 0.
    const float share = !fighter.activeSkill()    ? 0
                        : fighter.gaugeSize() < 1 ? 1
                                                  : static_cast<float>(fighter.gauge) /
                                                        static_cast<float>(fighter.gaugeSize());
    const bool isSkillBound = fighter.has(State::SkillBound);
    const bool isBound = fighter.has(State::Bound);
    fill(m_gauge, isSkillBound ? 0 : share);
    fill(m_boundGauge, isSkillBound ? share : 0);
    const bool isFull = m_isOnField && fighter.isGaugeFull() && fighter.stands();
    const bool isSuper = isFull && canUseSuperSkill(m_view.fight(), fighter);
    // Flashes only on the move in which the gauge becomes full. The exchange is skipped while it
    // isn't, so m_wasFull is set once more below.
    if (isFull && !std::exchange(m_wasFull, isFull) && !(isSuper && isBound)) {
        flash("zurovez_eraro_special_attack_gage.ssd", kFlash);
    }
    m_wasFull = isFull;
    // FULL_SIGNS is no index of a sign, so choosing it hides them all. That is the case for a
    // gauge that isn't full, and for a super skill that is ready while he is bound.
    const Full over = !isFull        ? FULL_SIGNS
                      : isSkillBound ? BOUND
                      : !isSuper     ? READY
                      : !isBound     ? SUPER
                                     : FULL_SIGNS;
    for (size_t i = 0; i < m_full.size(); ++i) {
        const bool isShown = i == over || (i == BACK && over == READY && !isBound);
        RZSSPlayer* const sign = m_full[i];
        if (!sign) {
            continue;
        }
        // A sign that comes into view begins at its start; one already shown goes on until its end
        // and then stays there.
        if (isShown && !sign->isVisible()) {
            sign->head();
        } else if (isShown && !sign->isEndOfAnimation()) {
            sign->next();
        }
        sign->setVisible(isShown);
    }
}

void CharacterChip::addSuperGauge() {
    const float left = -m_width / 2 + 5;
    // Anchored at the foot, so that the vertical scale set by followSuperSkill lets the gauge grow
    // upwards.
    constexpr engine::Point kFoot{0.5f, 0};
    addPicture(*m_content, "pbatte_superskill_gauge_base.png", {left, -48}, 2)
        ->setAnchorPoint(kFoot);
    m_super = addPicture(*m_content, "pbatte_superskill_gauge.png", {left, -40}, 3);
    m_super->setAnchorPoint(kFoot);
    m_superReady =
        addAnimation(*m_content, "zurovez_eraro_superskill_gauge_IDLE.ssd", 0, {left, -32}, 4);
}

// The gauge is pale once he has used up the skill, or his team all of its uses.
void CharacterChip::followSuperSkill(const Fighter& fighter) {
    constexpr uint8_t kUsedUp = 128;
    const FightState& fight = m_view.fight();
    m_super->setVisible(m_isOnField);
    if (m_superReady) {
        m_superReady->setVisible(m_isOnField && canUseSuperSkill(fight, fighter));
        m_superReady->next();
    }
    // A reserve returns before the share is stored, so m_superShare keeps its value.
    if (!m_isOnField) {
        return;
    }
    const bool isLeft =
        fighter.stands() && fighter.superUses > 0 && fight.superLeft[fighter.team] > 0;
    const double share = superReadiness(fight, fighter);
    // The share is stored on each move, but flashes only if it has changed, is above 0 and he
    // stands. Going from 0.5 to 1 plays the sign for a full gauge, from 0.25 to 0.5 the one for a
    // charge.
    if (const double before = std::exchange(m_superShare, share);
        share != before && share > 0 && fighter.stands()) {
        flash(share >= 1 ? "zurovez_eraro_superskill_gauge_MAX.ssd"
                         : "zurovez_eraro_superskill_gauge_CHARGE.ssd",
              {-m_width / 2 + 5, -32});
    }
    m_super->setScaleY(static_cast<float>(share));
    m_super->setOpacity(isLeft ? 255 : kUsedUp);
}

// ---- changes ----

ChipRaises::Values CharacterChip::arrivedRaises(const Fighter& fighter) const {
    if (fighter.hasFallen()) {
        return {};
    }
    ChipRaises::Values values = fighter.raises;
    for (const EffectPlate* const plate : m_view.all<EffectPlate>()) {
        if (plate->carriesTo(fighter.id)) {
            // The fight has already counted the raise while its plate is still on the way. With a
            // raise of 3 and a plate carrying 2, the chip shows 1 until the plate no longer
            // carries to him.
            values[static_cast<size_t>(plate->raise())] -= plate->value();
        }
    }
    for (const PassiveSign* const sign : m_view.all<PassiveSign>()) {
        const auto raise = static_cast<size_t>(sign->event().value);
        // The value of a passive's event need not be a raise. A negative one becomes a huge
        // size_t, so this one comparison keeps both kinds out of the array.
        if (raise < values.size() && sign->hides(fighter.id)) {
            values[raise] -= sign->event().detail;
        }
    }
    return values;
}

void CharacterChip::followShield(const Fighter& fighter) {
    const bool isNow = isShielded(m_view.fight(), fighter);
    // The exchange comes first, so the shield is recorded for a fallen fighter too, though nothing
    // is flashed for him.
    if (isNow != std::exchange(m_wasShielded, isNow) && !fighter.hasFallen()) {
        flash(isNow ? "zurovez_eraro_BattleController_damage_shield_standby.ssd"
                    : "zurovez_eraro_BattleController_damage_shield_break.ssd");
    }
}

void CharacterChip::followBinds(const Fighter& fighter) {
    // In the same order as show fills m_binds. Only the end of a bind flashes here.
    constexpr std::array<State, 2> kStates{State::Bound, State::SkillBound};
    constexpr std::array<const char*, 2> kEnds{
        "zurovez_eraro_BattleController_action_cancel_out.ssd",
        "zurovez_eraro_BattleController_special_cancel_out.ssd"};
    for (size_t i = 0; i < kStates.size(); ++i) {
        const bool isBound = fighter.has(kStates[i]);
        if (std::exchange(m_binds[i], isBound) && !isBound) {
            flash(kEnds[i]);
        }
    }
}

// Who is beaten outside goes another way, and leaves no mark.
void CharacterChip::showEnd(const Fighter& fighter) {
    // Fallen is asked first, so it wins for somebody who is both.
    const End end = fighter.hasFallen() ? End::Fallen : fighter.isOut() ? End::Out : End::None;
    const std::optional<End> before = std::exchange(m_end, end);
    // After a rebuild m_end is empty and differs even from None, so this is entered once for each
    // newcomer.
    if (end != before) {
        removePart(m_endMark);
        if (end == End::Fallen && before == End::Out) {
            flash("zurovez_eraro_UI_controller_exit_out.ssd");
        } else if (end != End::None) {
            m_endMark =
                addAnimation(*m_content,
                             end == End::Fallen ? "zurovez_eraro_UI_controller_knock_out.ssd"
                                                : "zurovez_eraro_UI_controller_exit.ssd",
                             1, {}, 6);
            // It has been seen on the chip that he had before.
            if (m_endMark && !before) {
                m_endMark->tail();
            }
        }
    }
    if (m_endMark && !m_endMark->isEndOfAnimation()) {
        m_endMark->next();
    }
}

void CharacterChip::flash(const std::string& file, const engine::Point& place) {
    constexpr int kOrder = 8;
    if (RZSSPlayer* const player = addAnimation(*m_content, file, 1, place, kOrder)) {
        m_flashes.push_back(player);
    }
}

void CharacterChip::follow() {
    m_node->setVisible(m_team == Team::Own || m_view.areEnemiesShown());
    // id() is who holds the place in the fight, m_id who was drawn last. Without a change nothing
    // is rebuilt, so running animations go on.
    if (id() != m_id) {
        show(id());
    }
}

void CharacterChip::move() {
    // Has to come first: the steps below use m_id and the parts built for him.
    follow();
    if (m_id == NOBODY) {
        return;
    }
    const Fighter& fighter = m_view.fight()[m_id];
    followHealth(fighter);
    followGauge(fighter);
    if (m_super) {
        followSuperSkill(fighter);
    }
    m_states->follow(fighter);
    m_raises->follow(fighter, arrivedRaises(fighter));
    followShield(fighter);
    followBinds(fighter);
    showEnd(fighter);
    // Comes last, so that flashes begun by the steps above are already in the list.
    playOnce(m_flashes);
}

}  // namespace arenafight
