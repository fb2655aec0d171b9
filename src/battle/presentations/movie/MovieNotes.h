#pragma once

#include <vector>

#include "engine/Geometry.h"

class RZSSPlayer;

namespace Quest {

class BattleRandom;

enum class NoteTiming { Miss, Good, Great, Perfect, Excellent };
// As partners tell each other. An unknown number is a miss.
int toldTiming(NoteTiming timing);
NoteTiming timingTold(int number);

// What the player taps, holds or flicks while a movie plays. Its times are frames of the movie.
struct MovieNote {
    enum class Kind { Tap, Hold, Flick };

    Kind kind = Kind::Tap;
    int first = 0;
    int best = 0;
    engine::Point place{200, 300};
    // Of a flick: -1, 0 or 1 each.
    engine::Point direction;
    int holdFrames = 15;
    // It counts twice.
    bool isLast = false;
};

// In the order in which they appear. One whose best frame isn't given is left out.
std::vector<MovieNote> readNotes(const RZSSPlayer& marks);

// Judges what fingers do to the notes, and collects the points: 100 at most.
class MovieNotes {
public:
    explicit MovieNotes(std::vector<MovieNote> notes);

    struct Judgement {
        size_t note = 0;
        NoteTiming timing = NoteTiming::Miss;
        // A finger has to stay on it now.
        bool isHeld = false;
    };
    using Judgements = std::vector<Judgement>;

    const std::vector<MovieNote>& notes() const { return m_notes; }
    // Those that nobody has touched in time.
    Judgements missedAt(int frame);
    Judgements press(int frame, int finger, const engine::Point& place);
    Judgements release(int frame, int finger, const engine::Point& place);

    // Settles a note, of which nothing more comes. False if it was settled already.
    bool close(size_t note);

    int score() const;
    // Draws a score that a player might have reached.
    int drawScore(BattleRandom& random) const;

private:
    struct State {
        bool isDone = false;
        // Of notes that wait for a finger's end; where and when it began.
        bool isPressed = false;
        int finger = 0;
        int frame = 0;
        engine::Point start;
    };

    float pointsFor(NoteTiming timing) const;
    Judgement judge(size_t note, NoteTiming timing);

    std::vector<MovieNote> m_notes;
    std::vector<State> m_states;
    float m_most = 0;
    float m_points = 0;
};

}  // namespace Quest
