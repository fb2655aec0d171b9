/*
 * Shows one fighter by reading his state from the fight at each tick, without changing it. move()
 * first settles the position, from a flight off the field, a run onto it or the place the fight
 * gives, in that order of precedence. Then it chooses the picture, plays it on, and brings shadow
 * and depth into line. enter() and flyAway() only start such a movement, and the counters
 * m_entry.ticks and m_flight carry it through the following ticks. Animations are created when
 * first needed and kept, with one of them shown at a time.
 */
#include "scenes/arenafight/Figure.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <utility>

#include "arenafight/state/Field.h"
#include "engine/Sprite.h"
#include "scenes/arenafight/FightEffect.h"
#include "scenes/arenafight/FightView.h"
#include "sound/SoundManager.h"
#include "ui/elements/Parts.h"

namespace arenafight {
namespace {

constexpr int kFigureForEver = 0;
constexpr int kOpaque = 255;
constexpr std::array<float, 5> kShadows{0.8f, 0.9f, 1, 1.2f, 1.5f};

engine::Point pointOf(const Place& place) {
    return {place.x, place.y};
}

// Sizes count from 1, so size 3 takes the third value. The size must lie between 1 and the number
// of values, as nothing checks it here.
template <class Value, size_t Count>
Value bySize(const Fighter& fighter, const std::array<Value, Count>& values) {
    return values[static_cast<size_t>(fighter.description->unitSize) - 1];
}

// Whether he is seen to have lost. In a fight for survival the others never are.
bool hasLost(const FightState& fight, const Fighter& fighter) {
    const bool isSpared = fight.stage().is(FightRule::Survival) && fighter.team == Team::Other;
    // Relies on the order of the phases: Finish and whatever is declared after it count as
    // decided.
    return fight.phase >= FightPhase::Finish && fight.winner != fighter.team && !isSpared;
}

bool looksTired(const FightState& fight, const Fighter& fighter) {
    constexpr double kWeak = 0.2;
    return hasLost(fight, fighter) ||
           fighter.health <= static_cast<int>(fighter.greatestHealth * kWeak) ||
           fighter.has(State::Bound) || fighter.has(State::SkillBound) ||
           fighter.has(State::Paralysed) || fighter.has(State::Confused);
}

engine::Point between(const engine::Point& from, const engine::Point& to, float share) {
    return {from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share};
}

}  // namespace

Figure::Figure(FightView& view, FighterId id)
    : FightElement(view), m_id(id), m_body(engine::Node::create()) {
    // m_node carries the place on the field and m_body hangs in it, so that shaking and tilting
    // the body never disturb the place.
    placeOnField(engine::Node::create(), depth::FIGURES);
    m_node->addChild(m_body, 0);
    m_shadow = addPicture(
        view.field(),
        fighter().team == Team::Own ? "pbattle_shadow_self.png" : "pbattle_shadow_enemy.png", {},
        depth::SHADOW);
    // Has to come before the bar's offset is read, because it sets m_player.
    show(Picture::Wait, fighter().team == Team::Other);
    LTSSPartState bar;
    // Read once, from the waiting picture, so the bar doesn't bob with the animation. Without this
    // part the offset stays as it is and barPlace() goes by size.
    if (m_player && m_player->getPartState(bar, "hpbar_null")) {
        m_barOffset = {bar.x, bar.y};
    }
}

Figure::~Figure() {
    // The shadow is a child of the field and not of m_node, so it has to be taken out separately.
    m_shadow->removeFromParent();
}

const Fighter& Figure::fighter() const {
    return m_view.fight()[m_id];
}

engine::Point Figure::place() const {
    return m_node->getPosition();
}

engine::Point Figure::middle() const {
    constexpr std::array<float, 5> kMiddles{15, 30, 45, 60, 75};
    return {place().x, place().y + bySize(fighter(), kMiddles)};
}

engine::Point Figure::barPlace() const {
    constexpr std::array<float, 5> kHeights{65, 75, 100, 120, 128};
    // A height of 0 counts as not given; size 3 then has its bar 100 above the feet.
    const float height = m_barOffset.y != 0 ? m_barOffset.y : bySize(fighter(), kHeights);
    return {place().x + m_barOffset.x, place().y + height};
}

uint8_t Figure::opacity() const {
    constexpr int kDimmed = 64;
    // The darker of dimming and fading in wins, and the flight then scales it. Dimmed and fully
    // faded in gives 64; dimmed at a fade of 30 gives 30; dimmed at a flight opacity of 128/255
    // gives 32.
    const int most = m_isDimmed ? kDimmed : kOpaque;
    return static_cast<uint8_t>(static_cast<float>(std::min(most, m_fade)) * m_flightOpacity);
}

int Figure::depth() const {
    constexpr int kScreenHeight = 480;
    const int height = kScreenHeight - static_cast<int>(m_node->getPositionY());
    // At y 100 he gets 380 and at y 180 only 300, so the lower one covers the other. The clamp
    // keeps those beyond the screen within the range for figures.
    return depth::FIGURES + std::clamp(height, 0, kScreenHeight) + (m_isLifted ? depth::LIFT : 0);
}

void Figure::shake(int steps, int width) {
    // Also restarts the reeling: move() counts up before it chooses the picture, so a Stagger
    // shows Damage for the next three moves and then the resting picture.
    m_ticksSinceBlow = 0;
    m_shake.start(m_body, {ShakeType::Alternate, {steps}, width, 0});
}

// What he does now, as the fight says.
Picture Figure::pictureNow() const {
    // Flight and entry come first because they are only seen; the fighter's motions know nothing
    // of them.
    if (m_flight >= 0) {
        return Picture::Down;
    }
    if (!hasArrived()) {
        return Picture::Go;
    }
    const FightState& fight = m_view.fight();
    const Fighter& self = fighter();
    const Picture resting = looksTired(fight, self) ? Picture::Tired : Picture::Wait;
    // Losers stop at once from Finish on, while the others may end their motion until the phase is
    // Ended.
    if (self.motions.empty() || hasLost(fight, self) || fight.phase == FightPhase::Ended) {
        return resting;
    }
    // The pose is seen at ages 0 to 30 of the motion, and after that he waits.
    constexpr int kPose = 31;
    constexpr int kReel = 3;
    const Motion& motion = self.motions.front();
    switch (motion.kind) {
    case MotionKind::Walk: return Picture::Go;
    case MotionKind::Attack: return Picture::Attack;
    case MotionKind::Counter:
    case MotionKind::Poison:
    case MotionKind::KnockBack:
    case MotionKind::Paralysed: return Picture::Damage;
    // The fight stands still while a skill is shown, but he doesn't reel as long.
    case MotionKind::Stagger: return m_ticksSinceBlow <= kReel ? Picture::Damage : resting;
    case MotionKind::Fall:
    case MotionKind::ThrownOut: return Picture::Down;
    case MotionKind::Act: return motion.age < kPose ? Picture::Skill : Picture::Wait;
    case MotionKind::Tired:
    case MotionKind::Fail:
    case MotionKind::Revive: return Picture::Tired;
    case MotionKind::Skill: return Picture::Wait;
    default: return resting;
    }
}

RZSSPlayer* Figure::playerFor(Picture picture, bool looksLeft) {
    const auto key = std::pair(picture, looksLeft);
    const auto known = m_players.find(key);
    if (known != m_players.end()) {
        return known->second;
    }
    const FigureFile file = figureFile(*fighter().description, picture, looksLeft);
    RZSSPlayer* const player =
        file.name.empty() ? nullptr : addAnimation(*m_body, file.name, kFigureForEver, {}, 0);
    if (player) {
        turnFigure(*player, file);
    }
    // A missing file is remembered as null, so it is searched for only once.
    m_players[key] = player;
    return player;
}

// Without a file he goes on showing what he showed.
void Figure::show(Picture picture, bool looksLeft) {
    // Noted even if there is no player. Otherwise playOn() would see a change at each tick, return
    // early, and the old animation would stand still.
    m_shown = {picture, looksLeft};
    RZSSPlayer* const player = playerFor(picture, looksLeft);
    if (player) {
        for (const auto& [key, other] : m_players) {
            if (other) {
                other->setVisible(false);
            }
        }
        player->head();
        player->setVisible(true);
        m_player = player;
    }
}

void Figure::playOn() {
    const Fighter& self = fighter();
    const Picture picture = pictureNow();
    // Only who strikes turns round.
    const bool looksLeft =
        picture == Picture::Attack ? self.facing == Facing::Left : self.team == Team::Other;
    const std::pair now(picture, looksLeft);
    // A change of picture or side takes up this tick, so the new animation is seen from its start
    // before next() moves it.
    if (now != m_shown) {
        show(now.first, now.second);
        return;
    }
    if (!m_player || hold(picture)) {
        return;
    }
    m_player->next();
    // Attack is only chosen when the front motion is an attack, so front() exists. While the fight
    // waits, hold() returns earlier and the blow isn't heard again.
    if (picture == Picture::Attack && isAtMark(*m_player, "se")) {
        hearBlow(self.motions.front());
    }
}

// Whoever walks or acts stands still as long as the fight doesn't let him go on.
bool Figure::hold(Picture picture) {
    const Fighter& self = fighter();
    const bool followsMotion =
        picture == Picture::Go || picture == Picture::Attack || picture == Picture::Skill;
    // A run onto the field also shows Go, but follows its own counter, so it isn't stopped here.
    if (!followsMotion || !hasArrived() || self.motions.empty()) {
        return false;
    }
    const int age = self.motions.front().age;
    // Stores the new age and compares it with the last one: for ages 4, 5, 5 only the third call
    // holds.
    return std::exchange(m_age, age) == age;
}

// Critical ones are the loudest; a miss is silent.
void Figure::hearBlow(const Motion& blow) const {
    const std::vector<std::string>& sounds = fighter().description->hitSounds;
    // Index 0 is for guarded blows, 1 for plain and 2 for critical ones; critical outweighs
    // guarded. A shorter list or an empty name means silence.
    const size_t strength = blow.isCritical ? 2 : blow.isGuarded ? 0 : 1;
    if (!blow.isMissed && strength < sounds.size() && !sounds[strength].empty()) {
        SoundManager::playOverlapSE(sounds[strength]);
    }
}

void Figure::enter(int order) {
    constexpr float kStep = 20;
    const bool isOwn = fighter().team == Team::Own;
    // The column furthest back among those who stand: the lowest for the own team, the highest for
    // the other. If nobody stands, 5 or 10 is used instead.
    std::optional<int> rearmost;
    for (const FighterId id : m_view.fight().field[fighter().team]) {
        const Fighter& each = m_view.fight()[id];
        const int column = each.cell.column;
        if (each.stands()) {
            rearmost = isOwn ? std::min(rearmost.value_or(column), column)
                             : std::max(rearmost.value_or(column), column);
        }
    }
    const engine::Point back = pointOf(placeOf({rearmost.value_or(isOwn ? 5 : 10), isOwn ? 3 : 6}));
    // Spreads those who enter together, two to a step: orders 0 to 3 give (0, 0), (0, 20), (20, 0)
    // and (20, 20).
    const engine::Point aside{kStep * static_cast<float>(order / 2),
                              kStep * static_cast<float>(order % 2)};
    // The waits are 20 and 20 or 10 and 30. Both sums are 40, so newcomers of both teams take
    // their places at the same tick, though the other team runs in earlier.
    m_entry =
        isOwn ? Entry{{back.x - 300, back.y - 80}, {back.x - aside.x, back.y - aside.y}, 0, 20, 20}
              : Entry{{back.x + 200, back.y + 80},
                      {back.x - 10 + aside.x, back.y + 40 + aside.y},
                      0,
                      10,
                      30};
    // Above 0 means under way, as hasArrived() tests for 0. The full fade keeps him from fading in
    // while he runs.
    m_entry.ticks = 1;
    m_fade = kOpaque;
}

// Waits out of sight, runs behind his team, waits for a sign, and takes his place.
void Figure::moveEntry() {
    constexpr int kRun = 20;
    constexpr int kLastSteps = 10;
    // For the own team, ticks 1 to 20 wait at the start, 21 to 40 run to the turning point, 41 to
    // 60 wait there, and 61 to 70 lead to his place.
    const int run = m_entry.ticks - m_entry.firstWait;
    const int steps = run - kRun - m_entry.secondWait;
    // Read anew at each tick, so he ends exactly where the fight has him by then.
    const engine::Point goal = pointOf(fighter().place);
    const auto share = [](int tick, int ticks) {
        return std::clamp(static_cast<float>(tick) / static_cast<float>(ticks), 0.0f, 1.0f);
    };
    m_node->setPosition(steps > 0 ? between(m_entry.turn, goal, share(steps, kLastSteps))
                                  : between(m_entry.start, m_entry.turn, share(run, kRun)));
    if (run == kRun) {
        m_view.add<FightEffect>(
            m_id, EffectLook{.file = "zurovez_eraro_multiplecharacters_change_sandcloud.ssd",
                             .depth = depth::EFFECT,
                             .isOfSkill = true,
                             .follows = false});
    }
    // Back to 0 after the tenth step, from which on move() takes the place from the fight.
    m_entry.ticks = steps >= kLastSteps ? 0 : m_entry.ticks + 1;
}

void Figure::flyAway() {
    m_flight = 0;
    // He may have fallen before he was seen to come.
    m_entry.ticks = 0;
    // The flight's offsets are all reckoned from here, not from the step before.
    m_takeOff = place();
    m_view.shake();
}

void Figure::moveFlight() {
    constexpr int kWait = 10;
    constexpr std::array<float, 15> kX{19,  43,  59,  76,  86,  95,  104, 112,
                                       119, 125, 130, 134, 138, 141, 143};
    constexpr std::array<float, 15> kY{24,  49,  64,  79,  85,  90,  94, 97,
                                       100, 102, 104, 105, 104, 103, 102};
    constexpr std::array<int, 15> kOpacity{255, 255, 255, 255, 255, 255, 224, 192,
                                           160, 128, 96,  64,  32,  0,   0};
    // The first ten calls give -10 to -1 and leave him where he is; the eleventh begins with index
    // 0. At the end the step stays at 14, where he is already invisible.
    const int step = std::min(m_flight++ - kWait, static_cast<int>(kX.size()) - 1);
    if (step >= 0) {
        const auto index = static_cast<size_t>(step);
        const float side = fighter().team == Team::Own ? -1 : 1;
        m_node->setPosition({m_takeOff.x + side * kX[index], m_takeOff.y + kY[index]});
        m_flightOpacity = static_cast<float>(kOpacity[index]) / kOpaque;
    }
}

void Figure::moveShadow() {
    LTSSPartState part;
    engine::Point place = m_node->getPosition();
    if (m_player && m_player->getPartStatePrefix(part, "shadow")) {
        // The part's offset is taken for one who faces right and is turned round otherwise.
        place.x += fighter().facing == Facing::Right ? part.x : -part.x;
        place.y += part.y;
    }
    m_shadow->setPosition(place);
    m_shadow->setScale(bySize(fighter(), kShadows) * (m_player ? m_player->getScale() : 1));
    m_shadow->setOpacity(opacity());
    // It stays on the ground, so it is hidden as soon as he flies off.
    m_shadow->setVisible(m_flight < 0);
}

void Figure::move() {
    constexpr int kFadeStep = 10;
    constexpr float kFalling = 10;
    constexpr float kReeling = 6;
    const Fighter& self = fighter();
    if (!m_view.fight().isOnField(m_id)) {
        end();
        return;
    }
    // Who comes back from outside begins anew.
    if (m_flight >= 0 && self.stands()) {
        m_flight = -1;
        m_flightOpacity = 1;
    }
    ++m_ticksSinceBlow;
    // From 0 it takes 26 moves to become opaque.
    m_fade = std::min(kOpaque, m_fade + kFadeStep);
    if (m_flight >= 0) {
        moveFlight();
    } else if (!hasArrived()) {
        moveEntry();
    } else {
        m_node->setPosition(pointOf(self.place));
    }
    const bool isKnockedBack =
        !self.motions.empty() && self.motions.front().kind == MotionKind::KnockBack;
    m_body->setRotation(m_flight >= 0 ? kFalling : isKnockedBack ? kReeling : 0);
    // Comes after the movement, so that on the tick of his arrival he already shows what the fight
    // says.
    playOn();
    m_shake.tick();
    if (m_player) {
        m_player->setOpacity(opacity());
    }
    moveShadow();
    // Last, because the depth follows from the y that was set above.
    m_node->setZOrder(depth());
}

}  // namespace arenafight
