/*
 * Draws a run from the state it is given and never changes it. init loads the films and lays in
 * spare pictures; after each step show places the strip, the runner and the things of the field
 * and then turns the step's events into effects. Things keep their number from step to step,
 * moving from m_spare to m_things when they appear and back when the field no longer names them.
 * Runner, enemies and effects are moved on by show, while the land and the film that changes it
 * play by themselves and must be halted through setLandMoving.
 */
#include "scenes/rungame/RunView.h"

#include <algorithm>
#include <numbers>
#include <set>

#include "battle/effects/DigitPictures.h"
#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/rungame/RunFilms.h"
#include "ui/character/SmallMotion.h"
#include "ui/elements/Parts.h"
#include "ui/util/UtilityForFile.h"

namespace {

// Higher values lie in front: a beaten enemy flies behind the things still to come, and the runner
// covers both.
enum Depth {
    BACKGROUND = 1000,
    STRIP = 1005,
    SHADOW = 1009,
    HOLE = 1010,
    BEATEN = 1029,
    THING = 1030,
    RUNNER_DEPTH = 1050,
    EFFECT = 1051,
};

constexpr float kFigureScale = 0.7f;
constexpr engine::Point kUnderRunner{0, -6};
// A direction of length 1, to the right and about 10 degrees upwards. init goes back along it to
// find where the runner comes in.
constexpr engine::Point kAhead{0.9850314f, 0.17237476f};
constexpr const char* kScoreDigit = "rungame_score_number_sum_1_%d.png";

struct Motion {
    const char* name;
    int loop;
};
// By RunField::Pose.
constexpr Motion kMotions[]{{"run", 0},    {"landing", 1}, {"attack1", 1},      {"attack2", 0},
                            {"jump1", 0},  {"jump2", 0},   {"jump_attack1", 1}, {"jump_attack2", 0},
                            {"damage", 0}, {"fall", 1}};
// Indexed by RunEvent::judgement, so the order must match its values.
constexpr const char* kJudgements[]{"rungame_tap_perfect.ssd", "rungame_tap_great.ssd",
                                    "rungame_tap_good.ssd"};

engine::Point toPoint(const RunPlace& place) {
    return {place.x, place.y};
}

// The higher something is, the smaller.
float scaleOfShadow(float height) {
    // A height of 50 gives 0.75, and from 200 on the shadow is gone. Below the ground it stays at
    // 1.
    return std::clamp(1 - height / 200, 0.0f, 1.0f);
}

}  // namespace

RunView* RunView::create(const Run& run) {
    return engine::make<RunView>(run);
}

bool RunView::init(const Run& run) {
    if (!Node::init()) {
        return false;
    }
    const RunCourse& course = run.getCourse();
    for (const std::string& name : course.backgrounds) {
        addLand(name);
    }
    showLand(0);
    // Shares its depth with the lands, so it has to be added after them to cover them.
    m_change = addRunFilm(*this, "quest_map_minigame_rungame_change.ssd", 1, BACKGROUND);
    if (m_change) {
        m_change->setPosition({160, 240});
        m_change->setScale(1.2f);
    }
    m_strip = RZSSPlayer::create("quest_map_minigame_rungame_map.ssd", 0);
    if (m_strip) {
        m_strip->setPosition(toPoint(run.field().strip));
        addChild(m_strip, STRIP);
    }

    m_runner = engine::Node::create();
    addChild(m_runner, RUNNER_DEPTH);
    // The index is the value of RunField::Pose, so a missing film leaves a null in its place
    // rather than moving the others up.
    for (size_t pose = 0; pose < m_motions.size(); ++pose) {
        const auto& [name, loop] = kMotions[pose];
        RZSSPlayer* const film = RZSSPlayer::create(findSmallMotion(RUNNER, name), loop);
        if (film) {
            film->setScale(kFigureScale);
            film->setVisible(false);
            m_runner->addChild(film);
        }
        m_motions[pose] = film;
    }
    m_motion = m_motions.front();
    if (m_motion) {
        m_motion->setVisible(true);
    }
    m_runnersShadow = addShadow();
    // The runner comes in while the countdown is seen.
    constexpr float kSeconds = 2.5f;
    const engine::Point place = toPoint(run.field().runner.place);
    // 150 back along the course, which is about 148 to the left and 26 down. The first showRunner
    // stops both moves and takes over the placing.
    const engine::Point before = place - kAhead * 150;
    m_runner->setPosition(before);
    m_runner->runAction(engine::MoveTo::create(kSeconds, place));
    m_runnersShadow->setPosition(before + kUnderRunner);
    m_runnersShadow->runAction(engine::MoveTo::create(kSeconds, place + kUnderRunner));
    prepare(course);
    return true;
}

engine::Sprite* RunView::addShadow() {
    return addPicture(*this, "rungame_chara_shadow.png", {}, SHADOW);
}

// Makes one spare for each enemy character and for each kind below 0. If two of a kind are on the
// course at once, findThing makes another.
void RunView::prepare(const RunCourse& course) {
    std::ranges::transform(kJudgements, m_judgements.begin(),
                           [this](const char* file) { return addRunFilm(*this, file, 1, EFFECT); });
    for (size_t i = 0; i < m_points.size(); ++i) {
        m_points[i] = addRunFilm(*this, formatText("rungame_score_sum_1_%d.ssd", i + 1), 1, EFFECT);
    }
    keepDigits(*this, kScoreDigit);
    m_meat = addRunFilm(*this, "rungame_meat_txt.ssd", 1, EFFECT);
    m_blow = addRunFilm(*this, "rungame_attack_success.ssd", 1, BEATEN);
    for (const RunCourse::Enemy& enemy : course.enemies) {
        // m_beaten also serves as the list of characters already dealt with, as a course may name
        // the same one several times.
        if (m_beaten.contains(enemy.characterId)) {
            continue;
        }
        RZSSPlayer* const beaten =
            addRunFilm(*this, findFacingMotion(enemy.characterId, "damage"), 0, BEATEN);
        if (beaten) {
            // The negative width mirrors the figure, as createThing does for the living enemy.
            beaten->setScaleX(-kFigureScale);
            beaten->setScaleY(kFigureScale);
        }
        // Entered even if the film is missing, so that the character is not tried again;
        // showBeaten copes with the null.
        m_beaten[enemy.characterId] = beaten;
        m_spare.push_back(createThing(enemy.characterId));
    }
    // Runs from -10 to -6: two holes, then the three items.
    for (int kind = NarrowHole; kind <= LastItem; ++kind) {
        m_spare.push_back(createThing(kind));
    }
}

// ---- lands ----

void RunView::addLand(const std::string& name) {
    constexpr const char* kEnds[]{"_far_anim.ssd", "_middle_anim.ssd", "_near_anim.ssd"};
    // A land gets its entry even if none of its films exist, so that the index stays the
    // difficulty less one.
    Land& land = m_lands.emplace_back();
    // Far comes first and near last: at equal depth the later child is drawn in front.
    std::ranges::transform(kEnds, land.begin(), [&](const char* end) {
        RZSSPlayer* const film =
            UtilityForFile::isExistFile(name + end) ? RZSSPlayer::create(name + end, 0) : nullptr;
        if (film) {
            film->setScale(1.35f);
            film->setPosition({-10, -220});
            addChild(film, BACKGROUND);
        }
        return film;
    });
}

void RunView::showLand(size_t index) {
    for (size_t i = 0; i < m_lands.size(); ++i) {
        for (RZSSPlayer* const film : m_lands[i]) {
            if (film) {
                film->setSuspend(i != index);
            }
        }
    }
}

void RunView::setLandMoving(bool isMoving) {
    const auto move = [isMoving](RZSSPlayer* film) {
        // Films out of sight are left alone. Otherwise going on after a pause would restart the
        // change film that its own end has hidden.
        if (film && film->isVisible()) {
            isMoving ? film->play() : film->pause();
        }
    };
    for (const Land& land : m_lands) {
        std::ranges::for_each(land, move);
    }
    move(m_change);
}

// Changes the land behind a film that covers it for a moment. A land without pictures is passed by.
void RunView::changeLand(int difficulty) {
    // Difficulty 1 is the first land; 0 and below count as 1.
    const auto index = static_cast<size_t>(std::max(difficulty, 1) - 1);
    // show calls this after each step, so mostly nothing is to be done. Whether a land has
    // pictures is judged by its far film alone.
    if (index == m_land || index >= m_lands.size() || !m_lands[index].front()) {
        return;
    }
    // Noted now and not at the mark, or the next steps would begin the film again before it got
    // there.
    m_land = index;
    constexpr const char* kMark = "background_change";
    // Without the film or its mark no callback would come and the old land would stay, so the
    // change is made at once.
    if (!m_change || m_change->getFrameNoOfTag(kMark) < 0) {
        showLand(index);
    } else {
        m_change->setCallbackWithTag(kMark, [this, index](engine::Node*) { showLand(index); });
    }
    beginRunFilm(m_change);
    if (m_change) {
        m_change->play();
        m_change->setCallbackForEndOfAnimation(
            [](engine::Node* ended) { ended->setVisible(false); });
    }
}

// ---- the field ----

void RunView::show(const Run& run) {
    const RunField& field = run.field();
    if (m_strip) {
        m_strip->setPosition(toPoint(field.strip));
    }
    changeLand(field.difficulty);
    showRunner(field.runner, field.isStanding);
    // While the field stands still, things and effects keep their places and frames; the runner is
    // still placed and events are still shown.
    if (!field.isStanding) {
        showThings(field);
        moveEffects();
    }
    // Comes last, so that a film begun here is not moved on by moveEffects in the same step.
    for (const RunEvent& event : run.events()) {
        showEvent(event, field.runner.place);
    }
}

void RunView::showRunner(const RunField::Runner& runner, bool isStanding) {
    const engine::Point place = toPoint(runner.place);
    constexpr float kGround = 125;
    // Ends the entry begun in init, which would otherwise go on pulling runner and shadow to their
    // first places.
    m_runner->stopAllActions();
    m_runnersShadow->stopAllActions();
    m_runner->setPosition(place);
    m_runner->setVisible(runner.isVisible);
    // The shadow follows the runner sideways but stays on the ground at 125. With the runner at
    // 175 his height is 50 and the shadow shrinks to 0.75.
    m_runnersShadow->setPosition({place.x, kGround + kUnderRunner.y});
    m_runnersShadow->setScale(scaleOfShadow(place.y - kGround));
    m_runnersShadow->setVisible(runner.pose != RunField::Pose::Ready);
    // The counter is compared, not the pose, so the same pose can begin afresh. If the new pose
    // has no film, the old one stays in sight.
    if (m_poses != runner.poses || !m_motion) {
        m_poses = runner.poses;
        if (RZSSPlayer* const next = m_motions[static_cast<size_t>(runner.pose)]) {
            hideRunFilm(m_motion);
            m_motion = next;
            beginRunFilm(m_motion);
        }
    } else if (!isStanding) {
        // Paused and moved on by hand, so the motion keeps to the steps of the run and holds its
        // frame while the field stands.
        m_motion->pause();
        m_motion->next();
    }
}

void RunView::showTired() {
    setLandMoving(false);
    if (m_change && m_change->isVisible()) {
        // A film that changes the land covers the course until its end.
        m_change->play();
    }
    // Made only now, and left to play by itself, since no more steps will move it on.
    if (RZSSPlayer* const film = RZSSPlayer::create(findSmallMotion(RUNNER, "tired"), 0)) {
        hideRunFilm(m_motion);
        film->setScale(kFigureScale);
        m_runner->addChild(film);
        m_motion = film;
    }
    // The last step may have left him hidden, and show is not called again after the end.
    m_runner->setVisible(true);
}

// Gives a hidden thing whose picture is never null, so callers can place it without a test. film
// is null for holes and items, and for an enemy whose film is missing.
RunView::Thing RunView::createThing(int kind) {
    Thing thing{.kind = kind};
    if (kind >= 0) {
        thing.film = addRunFilm(*this, findFacingMotion(kind, "wait"), 0, THING);
        thing.picture = thing.film;
        if (thing.film) {
            thing.film->setScaleX(-kFigureScale);
            thing.film->setScaleY(kFigureScale);
        }
    } else if (kind == NarrowHole || kind == WideHole) {
        thing.picture = addPicture(
            *this, kind == WideHole ? "rungame_hole_2.png" : "rungame_hole_1.png", {}, HOLE);
    } else {
        // Indexed from FirstItem: -8 is the score item, -7 the meat and -6 the treasure.
        constexpr const char* kItems[]{"rungame_item_score.png", "rungame_item_meat.png",
                                       "rungame_item_tresure.png"};
        thing.picture = addPicture(*this, kItems[kind - FirstItem], {}, THING);
    }
    // An empty node stands in for a missing film, so the thing can still be placed and kept like
    // the others.
    if (!thing.picture) {
        thing.picture = engine::Node::create();
        addChild(thing.picture);
    }
    // Enemies count from 0 and so pass this test along with the items; holes alone go without a
    // shadow. showThings relies on this and uses the shadow of both without a test.
    if (kind >= FirstItem) {
        thing.shadow = addShadow();
        thing.shadow->setVisible(false);
    }
    thing.picture->setVisible(false);
    return thing;
}

// Gives the thing with this number and marks it as still there. A new number takes a spare of its
// kind or, if there is none, a newly made one.
RunView::Thing& RunView::findThing(int number, int kind) {
    const auto known = m_things.find(number);
    if (known != m_things.end()) {
        known->second.isThere = true;
        return known->second;
    }
    const auto spare = std::ranges::find(m_spare, kind, &Thing::kind);
    Thing thing = spare == m_spare.end() ? createThing(kind) : *spare;
    if (spare != m_spare.end()) {
        // Taken out of the spares, or a second number could be given the same picture.
        m_spare.erase(spare);
    }
    thing.isThere = true;
    thing.picture->setVisible(true);
    if (thing.shadow) {
        thing.shadow->setVisible(true);
    }
    return m_things[number] = thing;
}

void RunView::showThings(const RunField& field) {
    // Marks everything as gone; findThing takes the mark back for what the field still names, and
    // the loop at the end puts away the rest.
    for (auto& [number, thing] : m_things) {
        thing.isThere = false;
    }
    for (const RunField::Enemy& enemy : field.enemies) {
        const Thing& thing = findThing(enemy.number, enemy.kind->characterId);
        thing.picture->setPosition(toPoint(enemy.place));
        moveRunFilm(thing.film);
        thing.shadow->setPosition(toPoint(enemy.ground));
        thing.shadow->setScale(scaleOfShadow(enemy.place.y - enemy.ground.y));
    }
    for (const RunField::Hole& hole : field.holes) {
        const engine::Point middle =
            hole.isWide ? engine::Point{86.28f, -51.98f} : engine::Point{66.03f, -42.1f};
        findThing(hole.number, hole.isWide ? WideHole : NarrowHole)
            .picture->setPosition(toPoint(hole.place) + middle);
    }
    for (const RunField::Item& item : field.items) {
        constexpr float kRow = 60;
        // Coin becomes FirstItem and the kinds after it follow one by one, so RunCourse must keep
        // them in the order of the pictures in createThing.
        const Thing& thing = findThing(item.number, FirstItem + item.kind - RunCourse::Coin);
        const engine::Point place = toPoint(item.place);
        // Row 1 lies on the ground. Row 3 is 120 above it, so its shadow is drawn 132 below the
        // item at a scale of 0.4.
        const float height = kRow * static_cast<float>(item.row - 1);
        thing.picture->setPosition(place);
        thing.shadow->setPosition(place - engine::Point{0, 12 + height});
        thing.shadow->setScale(scaleOfShadow(height));
    }
    for (auto each = m_things.begin(); each != m_things.end();) {
        Thing& thing = each->second;
        if (thing.isThere) {
            ++each;
            continue;
        }
        thing.picture->setVisible(false);
        if (thing.shadow) {
            thing.shadow->setVisible(false);
        }
        // The copy holds the same child nodes, so nothing is loaded again when the next of its
        // kind comes.
        m_spare.push_back(thing);
        each = m_things.erase(each);
    }
}

// ---- effects ----

void RunView::showEvent(const RunEvent& event, const RunPlace& runner) {
    if (event.kind == RunEvent::Struck) {
        // A judgement still in sight from the blow before makes way for the new one.
        std::ranges::for_each(m_judgements, hideRunFilm);
        if (RZSSPlayer* const film = m_judgements[event.judgement]) {
            film->setPosition(toPoint(event.place));
            beginRunFilm(film);
        }
        showBeaten(event);
        showPoints(event.points, runner);
        shake();
    } else if (event.kind == RunEvent::Taken && event.thing != RunCourse::Meat) {
        // Meat brings no figure; it has a film of its own in the next branch.
        showPoints(event.points, runner);
    } else if (event.kind == RunEvent::Taken && m_meat) {
        m_meat->setPosition(toPoint(runner) + engine::Point{0, 50});
        beginRunFilm(m_meat);
    }
}

// The whole course jumps.
void RunView::shake() {
    constexpr float kSeconds = 0.02f;
    const auto moveTo = [](float y) { return engine::MoveTo::create(kSeconds, {0, y}); };
    // The moves lead to fixed heights and end at 0, so a shake cut short by the next blow leaves
    // no offset behind.
    stopAllActions();
    runAction(
        engine::Sequence::create({moveTo(30), moveTo(-20), moveTo(15), moveTo(-10), moveTo(0)}));
}

void RunView::showPoints(int points, const RunPlace& runner) {
    constexpr int kMost = 100'000;
    // Keeps to the last five digits, as there is no film for more: 123456 is shown as 23456. This
    // also keeps the index below within m_points.
    const int shown = points % kMost;
    const auto digits = static_cast<int>(std::to_string(shown).size());
    std::ranges::for_each(m_points, hideRunFilm);
    // Up to three digits use the first film, four the second and five the third.
    const auto index = static_cast<size_t>(std::max(digits - 3, 0));
    RZSSPlayer* const film = m_points[index];
    if (!film) {
        return;
    }
    const auto placeholder = [](int place) {
        return "rungame_score_number_sum_1_dummy_" + Quest::zeros(place + 1) + ".png";
    };
    const auto picture = [](int, int digit) { return formatText(kScoreDigit, digit); };
    // Set anew for every figure, because the digits take the place of the film's placeholder
    // pictures.
    film->setAnimation(film->getFileName(), 1,
                       Quest::digitPictures(shown, digits, placeholder, picture));
    film->setPosition(toPoint(runner) + engine::Point{0, 100});
    beginRunFilm(film);
}

void RunView::showBeaten(const RunEvent& event) {
    // There is one film for each character, so the enemy still flying is hidden before m_flying is
    // given to the next.
    hideRunFilm(m_flying);
    const auto beaten = m_beaten.find(event.thing);
    m_flying = beaten == m_beaten.end() ? nullptr : beaten->second;
    for (RZSSPlayer* const film : {m_blow, m_flying}) {
        if (film) {
            film->setPosition(toPoint(event.place));
            beginRunFilm(film);
        }
    }
}

void RunView::moveEffects() {
    for (RZSSPlayer* const film : m_judgements) {
        moveRunFilm(film);
        if (film && film->isEndOfAnimation()) {
            film->setVisible(false);
        }
    }
    std::ranges::for_each(m_points, moveRunFilm);
    moveRunFilm(m_meat);
    if (!m_blow || !m_blow->isVisible()) {
        return;
    }
    // The blow moves first, as the place of the flying enemy is read from its new frame.
    moveRunFilm(m_blow);
    moveRunFilm(m_flying);
    if (m_blow->isEndOfAnimation()) {
        m_blow->setVisible(false);
    }
    if (m_flying) {
        // The enemy follows the part "damage" of the blow's film, counted from where that film
        // stands, and vanishes together with it.
        LTSSPartState part;
        m_blow->getPartState(part, "damage");
        m_flying->setPosition(m_blow->getPosition() + engine::Point{part.x, part.y});
        m_flying->setVisible(m_blow->isVisible());
    }
}
