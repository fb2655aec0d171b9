/*
 * Judges the touches during a movie and adds up their points. readNotes builds the notes from the
 * animation's marks, in order of their first frame; MovieNotes keeps a state for each of them at
 * the same index. A press judges taps and the beginning of holds, a release judges flicks and the
 * end of holds, and missedAt closes what was left too long. Once a note is done, none of these
 * judges it again. drawScore reaches a score by chance instead, without touching the states.
 */
#include "battle/presentations/movie/MovieNotes.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "battle/data/BattleRandom.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {
namespace {

using Kind = MovieNote::Kind;

constexpr float MOST_POINTS = 100;

// The numbers of the timings, from a miss to an excellent one.
constexpr std::array TOLD{6, 2, 3, 4, 5};

// Numbers that follow a word and one more character.
std::vector<int> numbersAfter(const RZSSPlayer& marks, std::string_view word) {
    std::vector<int> numbers;
    for (const std::string& text : marks.getAllUserDataHeadingString(word)) {
        int number = 0;
        const char* const end = text.data() + text.size();
        // The character after the word is skipped whatever it is: for the word "pos_X",
        // "pos_X=120" gives 120. A text that ends there or goes on without a number is left out.
        if (text.size() > word.size() + 1 &&
            std::from_chars(text.data() + word.size() + 1, end, number).ec == std::errc()) {
            numbers.push_back(number);
        }
    }
    return numbers;
}

// Points are marked by their x and their y; both must be there for each.
std::vector<engine::Point> pointsAfter(const RZSSPlayer& marks, const std::string& word) {
    const std::vector<int> x = numbersAfter(marks, word + "_X");
    const std::vector<int> y = numbersAfter(marks, word + "_Y");
    std::vector<engine::Point> points;
    // If the counts differ nothing tells which x belongs to which y, so three x and two y give no
    // points at all.
    for (size_t i = 0; x.size() == y.size() && i < x.size(); ++i) {
        points.emplace_back(static_cast<float>(x[i]), static_cast<float>(y[i]));
    }
    return points;
}

// The list's values go to the notes of a kind one after the other, as far as they last.
template <class Value, class Field>
void handOut(std::vector<MovieNote>& notes, std::optional<Kind> kind,
             const std::vector<Value>& values, Field MovieNote::*field) {
    auto value = values.begin();
    for (MovieNote& note : notes) {
        // The value moves on only at a note that takes it. Notes left over keep what they had, and
        // values left over are ignored; without a kind every note takes one.
        if (value != values.end() && (!kind || note.kind == *kind)) {
            note.*field = *value++;
        }
    }
}

// How far from the best frame a touch may be.
struct Window {
    NoteTiming timing;
    int early;
    int late;
};
// Each window lies within the next, so the first that fits is the best timing. The last must stay
// the widest, because press and missedAt take their limits from it.
constexpr std::array WINDOWS{
    Window{NoteTiming::Excellent, -1, 2},
    Window{NoteTiming::Perfect, -4, 5},
    Window{NoteTiming::Great, -7, 8},
    Window{NoteTiming::Good, -8, 10},
};

// Flicks have a frame more at their end.
int lateBy(Kind kind, const Window& window) {
    // Great then lasts until 9 and good until 11 frames after the best one.
    const bool isOuter = window.timing == NoteTiming::Great || window.timing == NoteTiming::Good;
    return window.late + (kind == Kind::Flick && isOuter ? 1 : 0);
}

NoteTiming timingOf(Kind kind, int offset) {
    // An offset of 3 is too late for excellent and falls to perfect; 9 is good for a tap but still
    // great for a flick.
    const auto window = std::ranges::find_if(WINDOWS, [&](const Window& each) {
        return offset >= each.early && offset <= lateBy(kind, each);
    });
    return window == WINDOWS.end() ? NoteTiming::Miss : window->timing;
}

// A flick may end far away in its direction.
bool isNear(const MovieNote& note, const engine::Point& place, bool isFlick) {
    constexpr float HALF = 45;
    constexpr float MARGIN = 20;
    constexpr float FAR = 500;
    const float half = isFlick ? HALF + MARGIN : HALF;
    const auto isWithin = [half](float distance, float direction) {
        // A touch may be 45 away on either axis. For a flick it is 65, and with a direction of 1
        // the range becomes -65 to 565, with -1 it is -565 to 65.
        return distance >= -half + std::min(0.0f, direction) * FAR &&
               distance <= half + std::max(0.0f, direction) * FAR;
    };
    const engine::Point direction = isFlick ? note.direction : engine::Point();
    return isWithin(place.x - note.place.x, direction.x) &&
           isWithin(place.y - note.place.y, direction.y);
}

bool follows(const engine::Point& way, const engine::Point& direction) {
    // An axis without a direction takes any movement, the other must go the same way: for (1, 0) a
    // way of (30, -12) fits and (0, 5) doesn't. A note without any direction is never followed.
    const auto fits = [](float moved, float asked) { return asked == 0 || moved * asked > 0; };
    return (direction.x != 0 || direction.y != 0) && fits(way.x, direction.x) &&
           fits(way.y, direction.y);
}

}  // namespace

int toldTiming(NoteTiming timing) {
    return TOLD[static_cast<size_t>(timing)];
}

NoteTiming timingTold(int number) {
    const auto told = std::ranges::find(TOLD, number);
    // The reverse of toldTiming; a number that isn't in the list counts as a miss.
    return told == TOLD.end() ? NoteTiming::Miss : static_cast<NoteTiming>(told - TOLD.begin());
}

std::vector<MovieNote> readNotes(const RZSSPlayer& marks) {
    std::vector<MovieNote> notes;
    for (const auto& [tag, kind] : {std::pair{"action_tap", Kind::Tap},
                                    {"action_longtap", Kind::Hold},
                                    {"action_flick", Kind::Flick}}) {
        for (const int frame : marks.getAllFrameNoOfTag(tag)) {
            notes.push_back({.kind = kind, .first = frame});
        }
    }
    // The notes were gathered kind by kind, but the lists that follow are handed out in order of
    // time, so this must come first.
    std::ranges::stable_sort(notes, {}, &MovieNote::first);
    const std::vector<int> best = marks.getAllFrameNoOfTag("action_excellent");
    // A note without a best frame can't be judged and is dropped: five notes with four best frames
    // leave four. Done before the rest is handed out, so that the last note is really one that
    // remains.
    notes.resize(std::min(notes.size(), best.size()));
    handOut(notes, {}, best, &MovieNote::best);
    handOut(notes, {}, pointsAfter(marks, "pos"), &MovieNote::place);
    handOut(notes, Kind::Flick, pointsAfter(marks, "flick"), &MovieNote::direction);
    handOut(notes, Kind::Hold, numbersAfter(marks, "action_longTap_Frame"), &MovieNote::holdFrames);
    if (!notes.empty()) {
        notes.back().isLast = true;
    }
    return notes;
}

MovieNotes::MovieNotes(std::vector<MovieNote> notes)
    : m_notes(std::move(notes)), m_states(m_notes.size()) {
    int shares = 0;
    for (const MovieNote& note : m_notes) {
        // A hold counts twice because its press and its release are both judged; the last note has
        // a share more because its points are doubled. A tap, a hold and a last tap make 1 + 2 + 2
        // = 5 shares of 20.
        shares += (note.kind == Kind::Hold ? 2 : 1) + (note.isLast ? 1 : 0);
    }
    if (shares > 0) {
        // Rounded down to a tenth: 7 shares give 14.2, and seven excellent ones 99.4, which score
        // then rounds up to 100.
        m_most = std::floor(MOST_POINTS / static_cast<float>(shares) * 10) / 10;
    }
}

float MovieNotes::pointsFor(NoteTiming timing) const {
    constexpr float STEP = 2;
    const int below = static_cast<int>(NoteTiming::Excellent) - static_cast<int>(timing);
    // Each step below excellent costs 2 points: with 20 at most, two steps below gives 16. A hit
    // never gives less than 0.
    return timing == NoteTiming::Miss ? 0
                                      : std::max(0.0f, m_most - STEP * static_cast<float>(below));
}

MovieNotes::Judgement MovieNotes::judge(size_t note, NoteTiming timing) {
    const float points = pointsFor(timing) * (m_notes[note].isLast ? 2 : 1);
    // The sum stops at 100, whatever the single judgements add up to.
    m_points = std::min(MOST_POINTS, m_points + points);
    return {note, timing};
}

MovieNotes::Judgements MovieNotes::missedAt(int frame) {
    Judgements missed;
    for (size_t i = 0; i < m_notes.size(); ++i) {
        // A hold that is being pressed isn't missed however long it lasts; its release judges it.
        // A pressed flick has no such respite.
        const bool isHeld = m_states[i].isPressed && m_notes[i].kind == Kind::Hold;
        // With its best frame at 100 a tap is missed from frame 110 on, a flick from 111.
        if (!m_states[i].isDone && !isHeld &&
            frame >= m_notes[i].best + lateBy(m_notes[i].kind, WINDOWS.back())) {
            m_states[i].isDone = true;
            missed.push_back(judge(i, NoteTiming::Miss));
        }
    }
    return missed;
}

MovieNotes::Judgements MovieNotes::press(int frame, int finger, const engine::Point& place) {
    for (size_t i = 0; i < m_notes.size(); ++i) {
        const MovieNote& note = m_notes[i];
        State& state = m_states[i];
        // The first note that is open, has begun and lies under the finger takes the touch; later
        // ones are passed over.
        if (state.isDone || state.isPressed || frame < note.first || !isNear(note, place, false)) {
            continue;
        }
        // Too early a touch has no effect, and the note stays open: with its best frame at 100
        // anything before 92 is ignored. It isn't passed on to a later note at the same place
        // either.
        if (frame < note.best + WINDOWS.back().early) {
            return {};
        }
        const NoteTiming timing = timingOf(note.kind, frame - note.best);
        state = {.isDone = note.kind == Kind::Tap || timing == NoteTiming::Miss,
                 .isPressed = true,
                 .finger = finger,
                 .frame = frame,
                 .start = place};
        // Whether it is a flick shows only when the finger leaves, so finger, frame and start are
        // kept for release and nothing is judged yet.
        if (note.kind == Kind::Flick) {
            return {};
        }
        Judgement judgement = judge(i, timing);
        // True for a hold that goes on until its release; one that began with a miss is already
        // done.
        judgement.isHeld = !state.isDone;
        return {judgement};
    }
    return {};
}

MovieNotes::Judgements MovieNotes::release(int frame, int finger, const engine::Point& place) {
    Judgements judgements;
    for (size_t i = 0; i < m_notes.size(); ++i) {
        const MovieNote& note = m_notes[i];
        State& state = m_states[i];
        if (state.isDone || !state.isPressed || state.finger != finger) {
            continue;
        }
        if (note.kind == Kind::Hold) {
            state.isDone = true;
            // Measured from the actual press, not from the best frame: pressed at 103 for 40
            // frames and released at 145, it is 2 frames late and still excellent.
            judgements.push_back(
                judge(i, timingOf(note.kind, frame - state.frame - note.holdFrames)));
        } else if (follows(place - state.start, note.direction) && isNear(note, place, true)) {
            state.isDone = true;
            // The press decides the timing, the movement only whether it counts: pressed at 98
            // with the best frame at 100 is perfect, however long the finger took.
            judgements.push_back(judge(i, timingOf(note.kind, state.frame - note.best)));
        } else {
            // Another finger, or the same one, may try again.
            state.isPressed = false;
        }
    }
    return judgements;
}

bool MovieNotes::close(size_t note) {
    // True only for the call that closes the note. No points are added, and the note can't be
    // missed afterwards.
    return !std::exchange(m_states[note].isDone, true);
}

int MovieNotes::score() const {
    return static_cast<int>(std::ceil(m_points));
}

int MovieNotes::drawScore(BattleRandom& random) const {
    const auto draw = [&] {
        const int number = random.below(100) + 1;
        // Of the numbers 1 to 100, 5 stand for a miss, 15 for good, 30 each for great and perfect,
        // and 20 for excellent.
        return pointsFor(number < 6     ? NoteTiming::Miss
                         : number <= 20 ? NoteTiming::Good
                         : number <= 50 ? NoteTiming::Great
                         : number <= 80 ? NoteTiming::Perfect
                                        : NoteTiming::Excellent);
    };
    float points = 0;
    for (const MovieNote& note : m_notes) {
        const float first = draw();
        if (note.kind != Kind::Hold) {
            points += first * (note.isLast ? 2 : 1);
        } else if (std::floor(first) > 0) {
            // The release is drawn only if the press gave at least a whole point. Both are rounded
            // down on their own: 14.2 and 12.2 give 26.
            points += std::floor(first) + std::floor(draw());
        }
    }
    return static_cast<int>(std::ceil(std::min(MOST_POINTS, points)));
}

}  // namespace Quest
