/*
 * Plays the run one picture at a time: step takes the seconds passed and a tap, changes the field
 * and collects the events of that step. First judge decides what happens from the positions the
 * last step left; then ground, enemies, holes and items move, new patterns are laid out, and the
 * runner comes last. The runner keeps his x while the world slides to the left. A pace that grows
 * with the score scales the ground's speed, the jump, the fall and the length of a strike. Chance
 * comes from one seeded generator, so changing the number or order of rolls changes the whole run.
 */
#include "data/rungame/Run.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace {

using Pose = RunField::Pose;

// The ground rises to the right.
constexpr RunPlace kAhead{0.9850314f, 0.17237476f};
constexpr RunPlace kRunner{50, 125};
constexpr RunPlace kStripStart{-10, 0};
constexpr float kStripEnd = -522;
constexpr float kColumn = 52;
constexpr float kRow = 60;
constexpr float kFirstColumn = 428;
constexpr float kGone = -30;
constexpr float kHoleGone = -200;
// Three steps stand still after a strike: they count 4, 3 and 2 down, and at 1 the run goes on.
constexpr int kHitStop = 4;
constexpr double kStep = 0.016666668;

}  // namespace

float RunPlace::distanceTo(const RunPlace& other) const {
    return std::hypot(x - other.x, y - other.y);
}

Run::Run(RunCourse course, uint32_t seed) : m_course(std::move(course)), m_chance(seed) {
    m_field.runner.place = kRunner;
    m_field.strip = kStripStart;
}

RunResult Run::result() const {
    // Combo and patterns are gathered during the run; score and difficulty live in the field and
    // are copied here.
    RunResult result = m_result;
    result.score = m_field.score;
    result.difficulty = m_field.difficulty;
    return result;
}

void Run::step(double seconds, bool isTapped) {
    m_events.clear();
    // A tap made while the run stands still is kept until the next step that is judged.
    m_isTapped |= isTapped;
    if (m_isOver) {
        return;
    }
    m_field.isStanding = m_hitStop > 1;
    if (m_field.isStanding) {
        --m_hitStop;
        return;
    }
    m_hitStop = 0;
    // Time counts up towards the course's end and rests while the runner is frozen. The wait for
    // meat goes on meanwhile.
    m_field.time += m_freeze > 0 ? 0 : seconds;
    m_sinceMeat += seconds;

    // judge reads the tap and the timers as the last step left them, so it has to run before they
    // are cleared and lowered below. A tap that comes while frozen, or together with a hit, is
    // lost here.
    const Turn turn = judge();
    const auto passed = static_cast<float>(seconds);
    m_isTapped = false;
    m_freeze -= passed;
    m_shield -= passed;
    const bool isStruck = turn == Turn::Strike || turn == Turn::StrikeInAir;
    if (isStruck) {
        m_hitStop = kHitStop;
        // The combo rises before clearEnemies calls beat, so the strike is already counted in its
        // own rate. A strike adds one, however many enemies it hits.
        m_result.combo = std::max(m_result.combo, ++m_field.combo);
    } else if (turn == Turn::Hurt || turn == Turn::Fall) {
        m_events.push_back({.kind = turn == Turn::Hurt ? RunEvent::Hurt : RunEvent::Fallen});
        // The timers were lowered above, so the stop and the protection set here begin at full
        // length.
        suffer();
    } else if (turn == Turn::Over) {
        m_isOver = true;
        m_events.push_back({.kind = RunEvent::Over});
        return;
    }

    const bool isStopped = m_freeze > 0 || m_hitStop > 0;
    // Speeds are given per sixtieth of a second. A picture of about 0.033 seconds counts as two
    // frames.
    const auto frames = static_cast<float>(seconds / kStep);
    const RunPlace way = kAhead * -(m_course.baseSpeed * (isStopped ? 0 : getPace()));
    moveStrip(way * frames);
    // Enemies are cleared before they move, so a strike hits those that judge found in reach.
    clearEnemies(isStruck);
    std::erase_if(m_field.holes,
                  [](const RunField::Hole& hole) { return hole.place.x < kHoleGone; });
    takeItems(way, frames);
    moveThings(way * frames);
    warn();
    if (!isStopped) {
        addPattern(seconds);
    }
    moveRunner(turn, isStopped, frames);
}

// The order decides when several things coincide: the end of time comes before a hit, a hit before
// a fall, and a fall before the tap.
Run::Turn Run::judge() const {
    if (m_field.time > m_course.time) {
        return Turn::Over;
    }
    const RunPlace& runner = m_field.runner.place;
    if (m_shield <= 0) {
        for (const RunField::Enemy& enemy : m_field.enemies) {
            if (enemy.place.distanceTo(runner) < m_course.collisionDistance) {
                return Turn::Hurt;
            }
        }
        for (const RunField::Hole& hole : m_field.holes) {
            // The place of a hole is its middle. With the runner at x 50, a wide hole at 120 is 70
            // away and lets him fall, a narrow one there doesn't. Only a running runner falls, not
            // one who jumps or strikes.
            const float half = hole.isWide ? 72.5f : 22.5f;
            if (m_state == State::Run && std::abs(hole.place.x - runner.x) < half) {
                return Turn::Fall;
            }
        }
    }
    if (m_freeze > 0 || !m_isTapped) {
        return Turn::Nothing;
    }
    // A tap strikes if an enemy of the runner's own height is in reach and otherwise jumps. During
    // a strike on the ground, jump ignores the resulting turn. In the air a second jump needs the
    // rise to have slowed below doubleJumpSpeed, and during a strike in the air a tap does
    // nothing.
    switch (m_state) {
    case State::Run:
    case State::Strike: return hasInReach(false) ? Turn::Strike : Turn::Jump;
    case State::Jump:
    case State::DoubleJump:
        return hasInReach(true)                                                ? Turn::StrikeInAir
               : m_state == State::Jump && m_rising < m_course.doubleJumpSpeed ? Turn::Jump
                                                                               : Turn::Nothing;
    default: return Turn::Nothing;
    }
}

bool Run::isInReach(const RunField::Enemy& enemy) const {
    const RunPlace& runner = m_field.runner.place;
    // An enemy that has reached the runner's x can no longer be struck, however close it is.
    return enemy.place.x > runner.x && enemy.place.distanceTo(runner) < m_course.attackDistance;
}

bool Run::hasInReach(bool isInAir) const {
    return std::ranges::any_of(m_field.enemies, [&](const RunField::Enemy& enemy) {
        return enemy.isInAir() == isInAir && isInReach(enemy);
    });
}

float Run::getPace() const {
    // A speedUpScore below 1 turns the speeding up off and keeps the division away from zero. With
    // 1000, a score of 500 gives a pace of 1.5, unless mostSpeed is lower.
    if (m_course.speedUpScore < 1) {
        return 1;
    }
    return std::min(
        static_cast<float>(m_field.score) / static_cast<float>(m_course.speedUpScore) + 1,
        m_course.mostSpeed);
}

float Run::getRate() const {
    const RunCourse::ComboRate* const rate = m_course.findRate(m_field.combo);
    return rate ? rate->rate : 1;
}

void Run::addPoints(double points) {
    constexpr double kMost = std::numeric_limits<int>::max();
    // The sum is made in double, so it can't overflow before it is limited. Negative points count
    // as 0.
    m_field.score = static_cast<int>(std::min(m_field.score + std::max(points, 0.0), kMost));
}

void Run::suffer() {
    m_field.combo = 0;
    // Time counts up, so a positive penalty brings the end nearer.
    m_field.time = std::max(0.0, m_field.time + m_course.penalty);
    m_freeze = m_course.stop;
    // The protection starts to matter after the stop, so the shield has to last for both.
    m_shield = m_course.stop + m_course.protection;
}

// ---- the course ----

void Run::moveStrip(const RunPlace& way) {
    m_field.strip = m_field.strip + way;
    // What the strip went too far is carried over to its new start: at x -525 it is 3 beyond the
    // end and goes on at -13.
    if (m_field.strip.x < kStripEnd) {
        const float more = kStripEnd - m_field.strip.x;
        m_field.strip = {kStripStart.x - more, -kAhead.y * more};
    }
}

void Run::clearEnemies(bool isStruck) {
    std::vector<RunField::Enemy>& enemies = m_field.enemies;
    for (size_t i = 0; i < enemies.size();) {
        // The entry is copied and then perhaps erased; i stays where it is after that, as the next
        // enemy has moved into its place.
        const RunField::Enemy enemy = enemies[i];
        const bool isBeaten = isStruck && isInReach(enemy);
        if (isBeaten) {
            beat(enemy);
        }
        // An enemy that touches the runner goes too. So the one that hurt him is gone in the same
        // step, and one that meets the shield vanishes without points.
        if (isBeaten || enemy.place.x < kGone ||
            enemy.place.distanceTo(m_field.runner.place) < m_course.collisionDistance) {
            enemies.erase(enemies.begin() + static_cast<std::ptrdiff_t>(i));
        } else {
            ++i;
        }
    }
}

void Run::beat(const RunField::Enemy& enemy) {
    // Whole frames left until the enemy would touch the runner at the present pace. The later the
    // strike, the fewer frames and the more points.
    const float frames =
        std::trunc((enemy.place.distanceTo(m_field.runner.place) - m_course.collisionDistance) /
                   (kAhead.x * m_course.baseSpeed * getPace()));
    const auto perfect = static_cast<float>(m_course.perfectFrames);
    const auto great = static_cast<float>(m_course.greatFrames);
    const auto middle = static_cast<float>(m_course.greatScore);
    const float window = great - perfect - 1;
    // Great falls evenly from near the middle of both scores down to greatScore. With 2 perfect
    // and 6 great frames and scores of 800 and 500, the window is 3 and the slope 50: 3 frames
    // left give 650, 4 give 600 and 6 give 500. A window below 1 has no slope.
    const float slope =
        window < 1 ? 0 : (static_cast<float>(m_course.perfectScore) - middle) / 2 / window;
    float points = static_cast<float>(m_course.perfectScore);
    auto judgement = RunEvent::Perfect;
    if (frames > great) {
        const auto least = static_cast<float>(m_course.goodScore);
        // Good goes on falling along the same slope, but not below goodScore. In the example
        // above, 7 frames left give 500 + 50 * (2 - 7 + 2) = 350.
        points = window < 1 ? least : std::max(least, middle + slope * (perfect - frames + 2));
        judgement = RunEvent::Good;
    } else if (frames > perfect) {
        points = middle + slope * (great - frames);
        judgement = RunEvent::Great;
    }
    // Not in double, where 500 at 1.3 are less than 650.
    const float raised = std::floor(points * enemy.kind->rate * getRate());
    // Limited in double, which holds the greatest int exactly where float doesn't; converting a
    // larger value to int would be undefined.
    const int gain =
        static_cast<int>(std::clamp(double{raised}, 0.0, double{std::numeric_limits<int>::max()}));
    addPoints(gain);
    m_events.push_back({.kind = RunEvent::Struck,
                        .place = enemy.place,
                        .points = gain,
                        .judgement = judgement,
                        .thing = enemy.kind->characterId});
    ++m_defeats;
    // A beaten boss moves choosePattern on to the next boss category and starts the count of
    // defeats again. The difficulty can rise here but never sinks.
    if (enemy.kind->isBoss()) {
        ++m_bosses;
        m_defeats = 0;
        m_field.difficulty = std::max(m_field.difficulty, enemy.kind->nextDifficulty);
    }
}

// A long picture must not let a thing jump over the runner.
void Run::takeItems(const RunPlace& way, float frames) {
    // Each item is tested at one point per frame begun: 2.5 frames give three points, at 0, 1 and
    // 2 times the way. The items themselves are moved later, by moveThings.
    const int points = static_cast<int>(std::ceil(frames));
    std::erase_if(m_field.items, [&](const RunField::Item& item) {
        // Items above the first row can be taken from twice the distance.
        const float reach = m_course.collisionDistance * (item.row > 1 ? 2.0f : 1.0f);
        for (int i = 0; i < points; ++i) {
            const RunPlace place = item.place + way * static_cast<float>(i);
            if (place.distanceTo(m_field.runner.place) < reach) {
                take(item);
                return true;
            }
            if (place.x < kGone) {
                break;
            }
        }
        return item.place.x < kGone;
    });
}

void Run::take(const RunField::Item& item) {
    double points = 0;
    if (item.kind == RunCourse::Meat) {
        // Meat takes back time that has passed, at most to the start of the run.
        m_field.time = std::max(0.0, m_field.time - m_course.meatRecovery);
    } else {
        points = std::trunc(getRate() * static_cast<float>(item.kind == RunCourse::Treasure
                                                               ? m_course.treasureScore
                                                               : m_course.coinScore));
        addPoints(points);
    }
    m_events.push_back({.kind = RunEvent::Taken,
                        .place = item.place,
                        .points = static_cast<int>(std::max(points, 0.0)),
                        .thing = item.kind});
}

void Run::moveThings(const RunPlace& way) {
    for (RunField::Enemy& enemy : m_field.enemies) {
        // ground slides along the slope, and place is worked out anew from it with the height of
        // the lane. Adding to place instead would pile the heights up.
        enemy.ground = enemy.ground + way;
        float height = kRow * static_cast<float>(enemy.row - 1);
        if (enemy.kind->changesLane) {
            constexpr float kChange = 310;
            // The change of lane begins at x 310 and ends at 260, along half a cosine wave. At 285
            // done is 0.5 and the lane 30, half a row. An enemy of row 1 rises by it, one of a
            // higher row sinks.
            const float done = std::clamp((kChange - enemy.ground.x) / 50, 0.0f, 1.0f);
            const float lane = kRow * (1 - std::cos(std::numbers::pi_v<float> * done)) / 2;
            height += enemy.row == 1 ? lane : -lane;
        }
        enemy.place = enemy.ground + RunPlace{0, height};
    }
    for (RunField::Hole& hole : m_field.holes) {
        hole.place = hole.place + way;
    }
    for (RunField::Item& item : m_field.items) {
        item.place = item.place + way;
    }
}

void Run::warn() {
    const auto isNear = [](const RunPlace& place) { return place.x >= 320 && place.x <= 520; };
    // The warning is made anew in each step. The first enemy near the right edge gives it, but
    // meat there replaces it, and of several the last in the list.
    m_field.warning = {};
    for (const RunField::Enemy& enemy : m_field.enemies) {
        if (isNear(enemy.ground)) {
            m_field.warning = {
                enemy.kind->isBoss() ? RunField::Warning::Boss : RunField::Warning::Enemy,
                !enemy.kind->changesLane ? enemy.row
                : enemy.row == 1         ? 0
                                         : 1};
            break;
        }
    }
    for (const RunField::Item& item : m_field.items) {
        if (item.kind == RunCourse::Meat && isNear(item.place)) {
            m_field.warning = {RunField::Warning::Meat, item.row};
        }
    }
}

// ---- what comes next ----

int Run::roll(int below) {
    // Scales a 32-bit number to 0 up to below - 1: with below at 100, the middle of the
    // generator's range gives 50. Each call draws exactly one number.
    return static_cast<int>((uint64_t{m_chance()} * static_cast<uint64_t>(below)) >> 32);
}

std::vector<const RunCourse::Pattern*> Run::findPatterns(int category) const {
    std::vector<const RunCourse::Pattern*> found;
    for (const RunCourse::Pattern& pattern : m_course.patterns) {
        if (pattern.category == category &&
            std::ranges::count(pattern.difficulties, m_field.difficulty)) {
            found.push_back(&pattern);
        }
    }
    return found;
}

const RunCourse::Pattern* Run::choosePattern() {
    using Pattern = RunCourse::Pattern;
    // Drawn even when no meat can come, so each choice uses up this number.
    const int chance = roll(100);
    const double since = m_sinceMeat - m_course.meatAfter;
    // With meat due after 10 and until 30 seconds, 15 seconds give since 5 and span 20, so 25
    // percent; chances from 26 to 99 bring meat, 74 of 100. Past the span it is certain, and that
    // test also keeps a span of 0 from being divided by.
    const double span = m_course.meatUntil - m_course.meatAfter;
    // Most likely at the earliest moment.
    const bool isMeatDue =
        m_meats < m_course.mostMeat && since > 0 && (since > span || since / span * 100 < chance);
    auto candidates =
        isMeatDue ? findPatterns(Pattern::MeatComes) : std::vector<const RunCourse::Pattern*>();
    // If no meat pattern fits the difficulty, the wait isn't reset and the choice goes on with
    // bosses.
    if (!candidates.empty()) {
        m_sinceMeat = 0;
        ++m_meats;
    } else {
        // Boss categories follow one another, one for each boss beaten. One pattern whose
        // neededDefeats is reached admits all of that category. Resetting the defeats makes the
        // next boss wait for new ones.
        candidates = findPatterns(Pattern::FirstBoss + m_bosses);
        if (std::ranges::any_of(candidates, [this](const RunCourse::Pattern* boss) {
                return boss->neededDefeats <= m_defeats;
            })) {
            m_defeats = 0;
        } else {
            candidates = findPatterns(Pattern::Normal);
        }
    }
    if (candidates.empty()) {
        return nullptr;
    }
    int64_t sum = 0;
    for (const auto* pattern : candidates) {
        sum += std::max(pattern->weight, 0);
    }
    // Without any weight above 0, all candidates are equally likely.
    if (sum == 0) {
        return candidates[static_cast<size_t>(roll(static_cast<int>(candidates.size())))];
    }
    // The draw walks along the weights until it falls below 0. With 1, 0 and 3, a draw of 0 takes
    // the first and 1 to 3 the third; a weight of 0 is never taken.
    int64_t left = roll(static_cast<int>(std::min<int64_t>(sum, std::numeric_limits<int>::max())));
    for (const auto* pattern : candidates) {
        left -= std::max(pattern->weight, 0);
        if (left < 0) {
            return pattern;
        }
    }
    return candidates.back();
}

void Run::addPattern(double seconds) {
    if (m_pause > 0) {
        m_pause -= static_cast<float>(seconds);
        return;
    }
    const RunCourse::Pattern* const pattern = choosePattern();
    // The pause stays used up when nothing fits, so the next step that isn't stopped chooses
    // again.
    if (!pattern) {
        return;
    }
    m_result.patterns.push_back(pattern->id);
    int column = 0;
    for (const int64_t id : pattern->groups) {
        const auto group = std::ranges::find(m_course.groups, id, &RunCourse::Group::id);
        int end = 0;
        if (group != m_course.groups.end()) {
            for (const RunCourse::Group::Place& part : group->parts) {
                place(part, column);
                // The next group begins at the column of this one's farthest part: with parts at 0
                // and 4 it starts at 4, and with a wide hole at 4 it starts at 6. An id without a
                // group takes no room.
                end = std::max(end, part.x + (part.type == RunCourse::WideHole ? 2 : 0));
            }
        }
        column += end;
    }
    // An odd course would fill the memory.
    constexpr float kLeastPause = 0.1f;
    // The pause is divided by the pace, because a faster run covers the same length sooner.
    m_pause =
        std::max(m_course.pause * static_cast<float>(pattern->length) / getPace(), kLeastPause);
}

void Run::place(const RunCourse::Group::Place& part, int column) {
    // Things stand on the tiles of the ground.
    const int way = static_cast<int>(m_field.strip.distanceTo(kStripStart) + 0.01f);
    // The remainder of the way within a column is taken off, so that things line up with the
    // moving tiles. Column 2 after a way of 60 lies 2 * 52 + 428 - 8 = 524 ahead of the runner.
    const float ahead = static_cast<float>(column + part.x) * kColumn + kFirstColumn -
                        static_cast<float>(way % static_cast<int>(kColumn));
    const RunPlace ground = kRunner + kAhead * ahead;
    const int number = ++m_numbers;
    switch (part.type) {
    case RunCourse::NarrowHole: m_field.holes.push_back({number, ground, false}); break;
    case RunCourse::WideHole:
        // A wide hole is kept by its middle, one column further on, since judge measures from
        // there.
        m_field.holes.push_back({number, ground + kAhead * kColumn, true});
        break;
    case RunCourse::Coin:
    case RunCourse::Meat:
    case RunCourse::Treasure:
        // Row 1 puts an item 10 above the ground and row 2 puts it 70 above.
        m_field.items.push_back({number,
                                 ground + RunPlace{0, kRow * static_cast<float>(part.y) - 50},
                                 part.type, part.y});
        break;
    default:
        // A type the course doesn't know adds nothing. A new enemy starts at ground level and gets
        // its row's height from the next moveThings.
        if (const RunCourse::Enemy* const kind = m_course.findEnemy(part.type)) {
            m_field.enemies.push_back({number, kind, part.y, ground, ground});
        }
        break;
    }
}

// ---- the runner ----

void Run::setPose(Pose pose) {
    m_field.runner.pose = pose;
    ++m_field.runner.poses;
}

Pose Run::getPoseInAir() const {
    return m_state == State::Jump         ? Pose::Jump
           : m_state == State::DoubleJump ? Pose::DoubleJump
                                          : Pose::Run;
}

void Run::updatePose() {
    const Pose pose = m_field.runner.pose;
    const bool isJumping = pose == Pose::Jump || pose == Pose::DoubleJump;
    // Once the freeze is over, a hurt runner takes up his jump again, while a fallen one runs. The
    // local pose still holds the old value, so the branches below leave the new pose alone in this
    // step.
    if (m_freeze < 0 && (pose == Pose::Hurt || pose == Pose::Fallen)) {
        setPose(pose == Pose::Hurt ? getPoseInAir() : Pose::Run);
    }
    if (m_state == State::Run) {
        const bool isLanding = m_landingSteps > 0;
        // An enemy in reach goes before the landing, so Ready can cut the landing pose short.
        if (hasInReach(false)) {
            if (isJumping || pose == Pose::Run || pose == Pose::Landing ||
                pose == Pose::ReadyInAir) {
                setPose(Pose::Ready);
            }
        } else if (isLanding && (isJumping || pose == Pose::ReadyInAir)) {
            setPose(Pose::Landing);
        } else if (!isLanding && (isJumping || pose == Pose::Ready || pose == Pose::Landing ||
                                  pose == Pose::ReadyInAir)) {
            setPose(Pose::Run);
        }
        m_landingSteps = std::max(m_landingSteps - 1, 0);
    } else if (m_state == State::Jump || m_state == State::DoubleJump) {
        const bool isNear = hasInReach(true);
        if (isNear && isJumping) {
            setPose(Pose::ReadyInAir);
        } else if (!isNear && pose == Pose::ReadyInAir) {
            setPose(getPoseInAir());
        }
    }
}

void Run::jump() {
    if (m_state != State::Run && m_state != State::Jump) {
        return;
    }
    const bool isSecond = m_state == State::Jump;
    m_state = isSecond ? State::DoubleJump : State::Jump;
    // The rise grows with the pace and the fall with its square, so a jump keeps about the same
    // height at any steady pace but takes less time: half of it at pace 2.
    m_rising = m_course.jumpPower * getPace();
    m_events.push_back({.kind = isSecond ? RunEvent::JumpedTwice : RunEvent::Jumped});
    setPose(getPoseInAir());
}

void Run::moveRunner(Turn turn, bool isStopped, float frames) {
    RunField::Runner& runner = m_field.runner;
    if (turn == Turn::Fall) {
        m_fallSteps = 10;
        setPose(Pose::Fallen);
    } else if (turn == Turn::Hurt) {
        setPose(Pose::Hurt);
    }
    // While the shield holds, the runner blinks in turns of two steps: hidden at 4 and 5, visible
    // at 6 and 7. During the first steps of a fall he stays visible and the count rests.
    m_blinks = m_shield > 0 ? m_blinks + (m_fallSteps > 0 ? 0 : 1) : 0;
    runner.isVisible = m_fallSteps > 0 || m_shield <= 0 || (m_blinks & 2) != 0;
    m_fallSteps = std::max(m_fallSteps - 1, 0);
    // This comes before the strike below, whose pose would otherwise be judged in the same step.
    updatePose();

    if (turn == Turn::Strike || turn == Turn::StrikeInAir) {
        const bool isInAir = turn == Turn::StrikeInAir;
        if (isInAir) {
            // After a strike in the air the runner starts to fall from rest. The state before it
            // is kept, so a second jump not yet used remains possible.
            m_rising = 0;
            m_stateBefore = m_state;
        }
        m_state = isInAir ? State::StrikeInAir : State::Strike;
        // Ten steps at pace 1 and four at 2.5. They are counted only in steps that aren't stopped,
        // so the standstill after a hit doesn't shorten the strike.
        m_strikeSteps = static_cast<int>(10 / getPace());
        setPose(isInAir ? Pose::StrikeInAir : Pose::Strike);
    }
    if (isStopped) {
        return;
    }
    if (turn == Turn::Jump) {
        jump();
    }
    if (m_state == State::Jump || m_state == State::DoubleJump) {
        // A long picture moves the jump by two frames at most, though the ground covers them all.
        const float moved = std::min(frames, 2.0f);
        const float pace = getPace();
        runner.place.y += m_rising * moved;
        m_rising -= m_course.fallPower * pace * pace * moved;
        if (runner.place.y < kRunner.y) {
            runner.place.y = kRunner.y;
            m_state = State::Run;
            m_landingSteps = 3;
        }
    } else if (m_state == State::Strike || m_state == State::StrikeInAir) {
        if (--m_strikeSteps <= 0) {
            m_state = m_state == State::Strike ? State::Run : m_stateBefore;
            // For a strike on the ground the state is Run again by now, and getPoseInAir then
            // gives the running pose.
            setPose(getPoseInAir());
        }
    }
}
