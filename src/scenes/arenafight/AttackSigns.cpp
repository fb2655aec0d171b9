/*
 * Three short-lived signs that accompany attacks on the field: light on the ground, a word beside
 * a bar and a balloon with the name of an act. Each keeps fighter ids rather than figures and
 * looks the figures up again on every move, so a figure that has gone is noticed. Each also
 * decides for itself when to call end, judging by the fighter's front motion, its own animation or
 * its opacity.
 */
#include "scenes/arenafight/AttackSigns.h"

#include <algorithm>
#include <cmath>

#include "engine/Sprite.h"
#include "scenes/arenafight/FightView.h"
#include "scenes/arenafight/Figure.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelTTF.h"

namespace arenafight {
namespace {

// The serial tells one motion from the next; 0 stands for a fighter without any.
int motionOf(const Fighter& fighter) {
    return fighter.motions.empty() ? 0 : fighter.motions.front().serial;
}

// Only the front motion counts; an attack that waits further back does not.
bool isAttacking(const Fighter& fighter) {
    return fighter.stands() && !fighter.motions.empty() &&
           fighter.motions.front().kind == MotionKind::Attack;
}

struct WordLook {
    const char* own;
    const char* other;
    engine::Point ownOffset;
    engine::Point otherOffset;
};

// Indexed by AttackWord, so the rows must keep the order Critical, Miss, Guard. Miss for an own
// fighter gives miss_reverse, moved by -12 and -23.
constexpr WordLook kWords[]{{"critical_normal", "critical_reverse", {0, 13}, {0, 13}},
                            {"miss_reverse", "miss_normal", {-12, -23}, {12, -25}},
                            {"guard_reverse", "guard_normal", {0, -35}, {0, -35}}};

}  // namespace

AttackLight::AttackLight(FightView& view, FighterId attacker, FighterId target)
    : FightElement(view), m_attacker(attacker), m_target(target) {
    // The side is taken from the target: if the other team is hit, the attack is an own one. The
    // two ground lights then swap pictures accordingly.
    const bool isOwn = view.fight()[target].team == Team::Other;
    const char* const own = "pbattle_shadow_self_attack.png";
    const char* const other = "pbattle_shadow_enemy_attack.png";
    placeOnField(engine::Node::create(), depth::EMPHASIS);
    m_underAttacker = addPicture(*m_node, isOwn ? own : other, {}, 3);
    m_underTarget = addPicture(*m_node, isOwn ? other : own, {}, 2);
    m_band = addPicture(
        *m_node,
        isOwn ? "pbattle_shadow_attack_base_self.png" : "pbattle_shadow_attack_base_enemy.png", {},
        1);
    // Places the sprites at once and takes the first step of the fade, so they aren't seen at the
    // origin.
    move();
}

bool AttackLight::goesOnDuringSkills() const {
    return m_view.isCaptainsSkillShown();
}

void AttackLight::move() {
    constexpr int kStep = 32;
    constexpr int kOpaque = 255;
    constexpr int kDim = 64;
    // During a skill the light is capped at 64, and m_opacity itself stays untouched. Afterwards
    // the light goes on from the brightness it had.
    if (m_view.isSkillShown()) {
        for (engine::Sprite* const sprite : {m_underAttacker, m_underTarget, m_band}) {
            sprite->setOpacity(static_cast<uint8_t>(std::min(m_opacity, kDim)));
        }
        return;
    }
    constexpr float kMargin = 180;
    const Figure* const attacker = m_view.figure(m_attacker);
    const Figure* const target = m_view.figure(m_target);
    const bool isShown = attacker && target && isAttacking(attacker->fighter());
    // Rises or falls by 32 a move, so a full fade takes eight moves either way: 224 after seven,
    // then clamped to 255.
    m_opacity = std::clamp(m_opacity + (isShown ? kStep : -kStep), 0, kOpaque);
    if (m_opacity == 0) {
        end();
    }
    // If either figure is missing, the light fades out where it last was.
    if (attacker && target) {
        const engine::Point from = attacker->place();
        const engine::Point to = target->place();
        const float width = m_band->getContentSize().width;
        m_underAttacker->setPosition(from);
        m_underTarget->setPosition(to);
        m_underTarget->setVisible(target->fighter().stands());
        // The band lies halfway between the two, at the attacker's height, and is stretched to
        // their distance plus 180. With 120 between them and a picture 150 wide the scale is 300 /
        // 150 = 2. The test for width avoids a division by zero.
        m_band->setPosition({(from.x + to.x) / 2, from.y});
        m_band->setScaleX(width > 0 ? (std::abs(from.x - to.x) + kMargin) / width : 1);
    }
    for (engine::Sprite* const sprite : {m_underAttacker, m_underTarget, m_band}) {
        sprite->setOpacity(static_cast<uint8_t>(m_opacity));
    }
}

AttackWordSign::AttackWordSign(FightView& view, FighterId owner, FighterId attacker,
                               AttackWord word)
    : FightElement(view), m_owner(owner), m_attacker(attacker), m_word(word) {
    const WordLook& look = kWords[static_cast<size_t>(word)];
    const bool isOwn = view.fight()[owner].team == Team::Own;
    m_offset = isOwn ? look.ownOffset : look.otherOffset;
    // Adding the word's number gives each kind its own depth, so words of different kinds have a
    // fixed order where they overlap.
    placeOnField(engine::Node::create(), depth::WORD + static_cast<int>(word));
    m_player = addAnimation(
        *m_node,
        std::string("zurovez_eraro_battle_word_") + (isOwn ? look.own : look.other) + "_anim.ssd",
        1, {}, 0);
    if (const Figure* const figure = view.figure(owner)) {
        m_node->setPosition(figure->barPlace() + m_offset);
    }
}

void AttackWordSign::move() {
    constexpr int kHeld = 25;
    constexpr float kJolt = 10;
    constexpr float kBack = 2;
    const Figure* const figure = m_view.figure(m_owner);
    if (!m_player || !figure || figure->fighter().hasFallen() || m_player->isEndOfAnimation()) {
        end();
        return;
    }
    // The word "guard" gives way under each blow.
    const std::vector<Motion>& motions = figure->fighter().motions;
    const bool isStruck = !motions.empty() && motions.front().kind == MotionKind::Stagger;
    if (m_word == AttackWord::Guard && isStruck) {
        // Own fighters' words are pushed to the left, the others' to the right.
        m_slide = figure->fighter().team == Team::Own ? -kJolt : kJolt;
    }
    // Shrinks the slide by 2 towards zero and keeps its direction. A jolt of 10 is thus shown as
    // 8, stays there while the stagger lasts, then goes 6, 4, 2, 0.
    m_slide = std::copysign(std::max(0.0f, std::abs(m_slide) - kBack), m_slide);
    m_node->setPosition(figure->barPlace() + m_offset + engine::Point{m_slide, 0});
    // From frame 25 on the animation stands still while the attacker is still attacking, and runs
    // to its end afterwards.
    if (m_player->getCurrentFrame() < kHeld || !isAttacking(m_view.fight()[m_attacker])) {
        m_player->next();
    }
}

ActBalloon::ActBalloon(FightView& view, FighterId id, const std::string& text,
                       const std::string& icon)
    : FightElement(view),
      m_id(id),
      m_motion(motionOf(view.fight()[id])),
      m_text(engine::Node::create()) {
    placeOnField(engine::Node::create(), depth::BALLOON);
    m_balloon = addAnimation(*m_node,
                             view.fight()[id].team == Team::Own
                                 ? "zurovez_eraro_special_move_balloon_ally.ssd"
                                 : "zurovez_eraro_special_move_balloon_enemy.ssd",
                             1, {}, 0);
    RZLabelTTF* const label = RZLabelTTF::createWithColor(text, RZLabelTTF::FONT_PATTERN_10,
                                                          RZLabelTTF::FONT_COLOR_NORMAL);
    label->setAnchorPoint({0.5f, 0.5f});
    m_text->addChild(label);
    if (!icon.empty()) {
        // Icon and label are centred as a pair. With a label 60 wide and an icon 20 wide, the
        // icon's middle is at -30 and the label's at 10, so together they reach from -40 to 40.
        engine::Sprite* const picture =
            addPicture(*m_text, icon, {-label->getContentSize().width / 2, 0}, 0);
        label->setPosition({picture->getContentSize().width / 2, 0});
    }
    // Hidden until move has found the place for it in the animation.
    m_text->setVisible(false);
    m_node->addChild(m_text, 1);
}

void ActBalloon::move() {
    constexpr float kOverBar = 12;
    const Figure* const figure = m_view.figure(m_id);
    // The serial kept at creation ties the balloon to one motion; as soon as another is in front,
    // the name no longer fits and the balloon ends.
    if (!m_balloon || !figure || m_balloon->isEndOfAnimation() ||
        motionOf(figure->fighter()) != m_motion) {
        end();
        return;
    }
    m_node->setVisible(!m_view.isSkillShown());
    m_node->setPosition({figure->barPlace().x, figure->barPlace().y + kOverBar});
    LTSSPartState name;
    // The text follows the film's move_name part. A part at exactly 0, 0 counts as having no place
    // yet, and the text stays hidden.
    const bool hasPlace =
        m_balloon->getPartState(name, "move_name") && (name.x != 0 || name.y != 0);
    m_text->setVisible(hasPlace);
    m_text->setPosition({name.x, name.y});
    m_balloon->next();
}

}  // namespace arenafight
