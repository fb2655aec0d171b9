/*
 * Shows the time left, the score, the combo and the warnings of a run, brought up to date from its
 * RunField by one show() per step. init() creates all parts beforehand, with the films hidden, so
 * that a step only switches, fills and moves them. Score and combo are compared with the values
 * shown last and touched only on a change, while gauges and warnings are set at each step. The
 * films have no clock of their own here: they advance through show() and stand still when the run
 * does.
 */
#include "scenes/rungame/RunHead.h"

#include <algorithm>

#include "battle/effects/DigitPictures.h"
#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/rungame/RunFilms.h"
#include "sound/SoundManager.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForFile.h"

namespace {

enum HeadDepth { GROUND = 1, GAUGE, PARTS };

// With exactly this much time left the yellow gauge is still shown; the red one, the alerts and
// the other music start below it.
constexpr double kLastSeconds = 10;
constexpr const char* kComboDigit = "minigame_combo_%02d.png";

engine::Sprite* addAtCorner(engine::Node& parent, const char* file, const engine::Point& corner,
                            int depth) {
    engine::Sprite* const picture = addPicture(parent, file, corner, depth);
    picture->setAnchorPoint({0, 0});
    return picture;
}

}  // namespace

RunHead* RunHead::create(const RunCourse& course, int best) {
    return engine::make<RunHead>(course, best);
}

bool RunHead::init(const RunCourse& course, int best) {
    if (!Node::init()) {
        return false;
    }
    addAtCorner(*this, "rungame_tap_shadow.png", {}, GROUND);
    addPicture(*this, "rungame_txt_tap.png", {160, 45}, PARTS);
    addAtCorner(*this, "rungame_gauge.png", {0, 425}, GROUND);
    // Both gauges lie in the same place and get the same percentage; showTime() makes just one of
    // them visible.
    m_gauge = addGauge("rungame_gauge_yellow.png");
    m_lastSeconds = addGauge("rungame_gauge_red.png");
    m_lastSeconds->setVisible(false);
    m_points = addScore(410, "rungame_score_shadow.png", "rungame_txt_scr.png");
    // The best score is written once and doesn't change during the run, so this label isn't kept.
    // The current score is left to show(): m_score starts at -1, so even a score of 0 is written
    // at the first step.
    if (RZLabelAtlas* const label =
            addScore(390, "rungame_score_shadow.png", "rungame_txt_scr_best.png")) {
        label->setString(std::to_string(best));
    }

    m_alerts = {addRunFilm(*this, "rungame_time_alart_1.ssd", 0, PARTS),
                addRunFilm(*this, "rungame_time_alart_2.ssd", 0, PARTS)};
    for (size_t i = 0; i < m_alerts.size(); ++i) {
        if (m_alerts[i]) {
            m_alerts[i]->setPosition({160, i == 0 ? 480.0f : 0.0f});
        }
    }
    m_warnings = {addRunFilm(*this, "rungame_attention.ssd", 0, PARTS),
                  addRunFilm(*this, "rungame_attention_boss.ssd", 0, PARTS),
                  addRunFilm(*this, "rungame_attention_meat.ssd", 0, PARTS)};
    keepDigits(*this, kComboDigit);
    // The index is the number of digits less one: m_combos[0] is for 1 to 9, m_combos[2] for 100
    // to 999. showCombo() relies on this.
    for (size_t i = 0; i < m_combos.size(); ++i) {
        const int digits = static_cast<int>(i) + 1;
        m_combos[i] = addRunFilm(*this, "rungame_combo_" + Quest::zeros(digits) + ".ssd", 1, PARTS);
        if (m_combos[i]) {
            m_combos[i]->setPosition({160, 75});
        }
    }
    for (size_t level = 1; level <= course.comboRates.size(); ++level) {
        const std::string file = formatText("rungame_combo_bonus_%d.ssd", level);
        RZSSPlayer* const bonus =
            UtilityForFile::isExistFile(file) ? addRunFilm(*this, file, 1, PARTS) : nullptr;
        if (bonus) {
            bonus->setPosition({200, 70});
        }
        // A missing film is kept as null, so that the index stays that of the rate in
        // course.comboRates. The file numbers start at 1: the rate at index 0 belongs to
        // rungame_combo_bonus_1.ssd.
        m_bonuses.push_back(bonus);
    }
    return true;
}

engine::ProgressTimer* RunHead::addGauge(const char* file) {
    engine::Sprite* const picture = addPicture(*this, file, {}, GAUGE);
    // addPicture() has put the sprite under this node, but it is to be drawn by the gauge only.
    // The gauge is made before the sprite leaves its parent, so that the sprite has an owner
    // throughout.
    engine::ProgressTimer* const gauge = engine::ProgressTimer::create(picture);
    picture->removeFromParent();
    // The midpoint at the left and a change in width only make the bar shrink towards its left
    // end.
    gauge->setMidpoint({0, 0});
    gauge->setBarChangeRate({1, 0});
    gauge->setAnchorPoint({0, 0});
    gauge->setPosition({8, 444});
    gauge->setPercentage(100);
    addChild(gauge, GAUGE);
    return gauge;
}

RZLabelAtlas* RunHead::addScore(float height, const char* shadow, const char* caption) {
    addAtCorner(*this, shadow, {0, height}, GROUND);
    addAtCorner(*this, caption, {0, height}, PARTS);
    RZLabelAtlas* const label =
        addNumber(*this, RZLabelAtlas::FONT_TYPE_NUMBER_22_YELLOW, {150, height + 4}, PARTS);
    if (label) {
        // Anchored at its right edge, the number grows to the left as it gains digits.
        label->setAnchorPoint({1, 0});
    }
    return label;
}

void RunHead::show(const Run& run) {
    const RunField& field = run.field();
    // A standing run leaves everything as it is, the films included.
    if (field.isStanding) {
        return;
    }
    showTime(field, run.getCourse());
    if (m_points && m_score != field.score) {
        m_score = field.score;
        m_points->setString(std::to_string(m_score));
    }
    // Comes before the films are moved, so a film begun in this step already advances with it.
    if (m_combo != field.combo) {
        showCombo(field.combo, run.getCourse());
    }
    std::ranges::for_each(m_combos, moveRunFilm);
    std::ranges::for_each(m_bonuses, moveRunFilm);
    showWarning(field.warning);
}

void RunHead::showTime(const RunField& field, const RunCourse& course) {
    const double left = course.time - field.time;
    // With a course time of 60 and 45 gone, 15 are left and the share is 25. The clamp keeps it
    // between 0 and 100 when the run goes past the course time.
    const auto share = static_cast<float>(100 * std::clamp(left / course.time, 0.0, 1.0));
    const bool isLast = left < kLastSeconds;
    m_gauge->setPercentage(share);
    m_lastSeconds->setPercentage(share);
    m_gauge->setVisible(!isLast);
    m_lastSeconds->setVisible(isLast);
    // The flag is never reset, so the music changes once at most, even if the time left rises
    // above the limit and falls again.
    if (isLast && !m_isHurried) {
        m_isHurried = true;
        SoundManager::fadeOutAndPlayBGM("OrvestaRun_BGM_Ingame_02.awb");
    }
    if (!isLast) {
        hideAlerts();
        return;
    }
    for (RZSSPlayer* const alert : m_alerts) {
        // Only a hidden alert is begun; doing so at each step would stop the film over and over.
        // After hideAlerts() the next step in the last seconds brings the alerts back.
        if (alert && !alert->isVisible()) {
            beginRunFilm(alert);
        }
        moveRunFilm(alert);
    }
}

void RunHead::hideAlerts() {
    std::ranges::for_each(m_alerts, hideRunFilm);
}

void RunHead::showCombo(int combo, const RunCourse& course) {
    constexpr int kMost = 1000;
    m_combo = combo;
    std::ranges::for_each(m_combos, hideRunFilm);
    std::ranges::for_each(m_bonuses, hideRunFilm);
    if (combo == 0) {
        return;
    }
    // Keeps the number to three digits, as there are three films: 1234 is shown as 234 with
    // m_combos[2], and 1005 as 5 with m_combos[0]. The bonus below goes by the full combo.
    const int shown = combo % kMost;
    const int digits = static_cast<int>(std::to_string(shown).size());
    if (RZSSPlayer* const film = m_combos[static_cast<size_t>(digits - 1)]) {
        // The film for one digit has a single placeholder without a place in its name; the others
        // name both the number of digits and the place.
        const auto placeholder = [digits](int place) {
            return digits == 1 ? std::string("minigame_combo_dummy_1.png")
                               : formatText("minigame_combo_dummy_%d_1", digits) +
                                     Quest::zeros(place) + ".png";
        };
        const auto picture = [](int, int digit) { return formatText(kComboDigit, digit); };
        // The film's own file is set again with the pictures of the new digits. beginRunFilm() has
        // to follow, so that the film is stopped and moves by steps only.
        film->setAnimation(film->getFileName(), 1,
                           Quest::digitPictures(shown, digits, placeholder, picture));
        beginRunFilm(film);
    }
    // findRate() gives a pointer into comboRates or null, and its distance from the start is the
    // index of the bonus film: the third rate gives 2. The course must therefore be the one init()
    // got.
    if (const RunCourse::ComboRate* const rate = course.findRate(combo)) {
        beginRunFilm(m_bonuses[static_cast<size_t>(rate - course.comboRates.data())]);
    }
}

void RunHead::showWarning(const RunField::Warning& warning) {
    constexpr float kRow = 60;
    for (size_t i = 0; i < m_warnings.size(); ++i) {
        RZSSPlayer* const film = m_warnings[i];
        if (film) {
            // Kind 1 shows the first film, 2 the second and 3 the third; any other value hides
            // them all. This comes before the move, which skips hidden films. Row 2 puts the film
            // at a height of 170 + 120 = 290.
            film->setVisible(warning.kind == static_cast<int>(i) + 1);
            film->setPosition({320, 170 + kRow * static_cast<float>(warning.row)});
            moveRunFilm(film);
        }
    }
}
