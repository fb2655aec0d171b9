/*
 * Lays notes over a movie and turns touches, or what is told of a partner, into judgements.
 * update() runs one step for each frame the movie has reached, and m_steps is the frame that step
 * stands for. Touches go to MovieNotes, whose judgements come back through show() to the listener,
 * the marks and the timing words. A note's index is the same in m_notes, m_marks and each
 * judgement.
 */
#include "battle/presentations/movie/TappedMovie.h"

#include <algorithm>
#include <array>

#include "battle/effects/BattleSound.h"
#include "battle/presentations/movie/NoteMark.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// The movie can be left only near its beginning.
constexpr int SKIP_UNTIL = 90;

struct TimingLook {
    const char* word;
    const char* sound;
};
// Indexed by NoteTiming, so the order must stay the same as there. A miss is the one whose sound
// differs from its word.
constexpr std::array<TimingLook, 5> TIMINGS{{
    {"miss", "bad"},
    {"good", "good"},
    {"great", "great"},
    {"perfect", "perfect"},
    {"excellent", "excellent"},
}};

}  // namespace

TappedMovie* TappedMovie::create(const std::string& skill, bool isShown, Taps taps) {
    return engine::makeBy<TappedMovie>(&TappedMovie::initWithSkill, skill, isShown, taps);
}

bool TappedMovie::initWithSkill(const std::string& skill, bool isShown, Taps taps) {
    if (!initWithFile(isShown ? skill + "_skill_movie.usm" : "")) {
        return false;
    }
    m_skill = skill;
    m_taps = taps;
    // The notes are read even if the movie isn't shown or tapped, as score() draws from them.
    // Without this animation there are none.
    if (RZSSPlayer* const tags = RZSSPlayer::create("motion_" + skill + "_action_tag.ssd", 1)) {
        m_notes = MovieNotes(readNotes(*tags));
        tags->stop();
        tags->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(tags);
        tags->setVisible(taps != Taps::None);
        tags->play();
    }
    // Has to follow the reading of the notes: it makes an empty place for each, filled when the
    // note appears.
    m_marks.resize(m_notes.notes().size());
    m_skip = taps == Taps::Own ? engine::Sprite::create("scenario_button_skip.png") : nullptr;
    if (m_skip) {
        m_skip->setPosition({270, 460});
        addChild(m_skip, 1);
    }
    return true;
}

int TappedMovie::score(BattleRandom& random) const {
    // Whoever has no movie to tap gets something all the same.
    constexpr int UNSEEN = 50;
    // The points count only if the movie was tapped and seen to its end. After a skip the score is
    // drawn instead, whatever was tapped before.
    if (m_taps != Taps::None && hasPlayed()) {
        return m_notes.score();
    }
    const int score = m_notes.drawScore(random);
    // A draw of 0 becomes 50 only without a movie. Whoever left a shown one can get 0.
    return score == 0 && !isShown() ? UNSEEN : score;
}

void TappedMovie::playerReturned() {
    if (m_taps == Taps::None) {
        SkillMovie::playerReturned();
    }
}

void TappedMovie::update(float dt) {
    // The base goes first, so that the loop sees whether the movie has just ended. If m_steps is
    // 10 and the movie is at frame 13, steps 10 to 13 run now and m_steps becomes 14.
    SkillMovie::update(dt);
    // Notes keep step with the movie, however late the phone is.
    for (; m_taps != Taps::None && !hasEnded() && m_steps <= frame(); ++m_steps) {
        step();
    }
}

void TappedMovie::step() {
    if (m_skip && m_steps >= SKIP_UNTIL) {
        m_skip->setVisible(false);
    }
    // What was told of the partner is settled before missedAt() asks, or a note he tapped in this
    // very frame could be taken for missed.
    if (m_taps == Taps::Partners) {
        stepPartners();
    }
    // Nobody has told of those that the partner missed: they go without a word.
    const MovieNotes::Judgements missed = m_notes.missedAt(m_steps);
    if (m_taps != Taps::Partners) {
        show(missed);
    }
    for (const MovieNotes::Judgement& judgement : missed) {
        if (m_marks[judgement.note]) {
            m_marks[judgement.note]->removeFromParent();
        }
    }
    for (size_t i = 0; i < m_marks.size(); ++i) {
        const MovieNote& note = m_notes.notes()[i];
        // An exact match is enough, because update() leaves out no step.
        if (note.first == m_steps) {
            m_marks[i] = NoteMark::create(note, m_skill);
            addChild(m_marks[i]);
        } else if (m_marks[i] && m_marks[i]->getParent()) {
            // m_marks keeps a mark alive after it has left the screen, so its parent tells whether
            // it is still to be moved.
            m_marks[i]->step();
        }
    }
}

void TappedMovie::stepPartners() {
    if (m_stepsToSkip > 0 && --m_stepsToSkip == 0) {
        fade();
    }
    std::erase_if(m_told, [this](const Told& told) {
        // At step 40, what was told for 38 is dropped unseen, 40 is shown and 45 waits. close()
        // answers false for a settled note, so one told twice is shown once.
        if (told.frame == m_steps && m_notes.close(told.judgement.note)) {
            show({told.judgement});
        }
        return told.frame <= m_steps;
    });
}

void TappedMovie::tell(int frame, const MovieNotes::Judgement& judgement) {
    const std::vector<MovieNote>& notes = m_notes.notes();
    // The index comes from outside and is checked here, as show() uses it unchecked. Holds are
    // left out, so a partner's hold isn't shown as judged.
    if (judgement.note < notes.size() && notes[judgement.note].kind != MovieNote::Kind::Hold) {
        m_told.push_back({frame, judgement});
    }
}

void TappedMovie::tellSkip() {
    constexpr int STEPS_TO_SKIP = 90;
    // Counted down in stepPartners(): the fade begins in the 90th step from now.
    m_stepsToSkip = STEPS_TO_SKIP;
}

void TappedMovie::show(const MovieNotes::Judgements& judgements) {
    for (const MovieNotes::Judgement& judgement : judgements) {
        if (m_listener.judged) {
            // Tells m_steps and not frame(), as the partner's side compares it with its own
            // m_steps.
            m_listener.judged(m_steps, judgement);
        }
        // Empty as long as the note hasn't appeared.
        if (m_marks[judgement.note]) {
            m_marks[judgement.note]->judge(judgement);
        }
        showTiming(judgement);
    }
}

void TappedMovie::showTiming(const MovieNotes::Judgement& judgement) {
    const MovieNote& note = m_notes.notes()[judgement.note];
    const TimingLook& look = TIMINGS[static_cast<size_t>(judgement.timing)];
    const bool isBest = note.isLast && judgement.timing == NoteTiming::Excellent;
    SoundManager::playSE(std::string("se_actionpad_") + look.sound +
                         (isBest ? "_finish.awb" : ".awb"));
    RZSSPlayer* const word =
        RZSSPlayer::create(std::string("gion_timing_") + look.word + "_action.ssd", 1);
    if (word) {
        word->setPosition(note.place);
        word->setCallbackForEndOfAnimation(
            [](engine::Node* player) { player->removeFromParent(); });
        addChild(word, 1);
    }
}

bool TappedMovie::isOnSkip(const engine::Point& place) const {
    // Once step() has hidden the button, its place is like any other. Before the first frame it
    // doesn't work either.
    return m_skip && m_skip->isVisible() && frame() > 0 && m_skip->getBoundingBox().contains(place);
}

void TappedMovie::ccTouchesBegan(const engine::TouchSet& touches) {
    for (const engine::Touch* touch : touches) {
        if (m_taps == Taps::Own && !hasEnded() && !isFading()) {
            show(m_notes.press(frame(), touch->getId(), touch->getLocation()));
        }
    }
}

void TappedMovie::ccTouchesEnded(const engine::TouchSet& touches) {
    if (m_taps == Taps::None) {
        // The base counts the taps. Comparing before and after tells the listener once, at the tap
        // that starts the fade.
        const bool wasFading = isFading();
        SkillMovie::ccTouchesEnded(touches);
        if (isFading() && !wasFading && m_listener.skipped) {
            m_listener.skipped();
        }
    }
    if (m_taps != Taps::Own) {
        return;
    }
    for (const engine::Touch* touch : touches) {
        // Asked again for each finger, as the one before may have left the movie.
        if (hasEnded() || isFading()) {
            return;
        }
        if (isOnSkip(touch->getLocation())) {
            fade();
            if (m_listener.skipped) {
                m_listener.skipped();
            }
        } else {
            show(m_notes.release(frame(), touch->getId(), touch->getLocation()));
        }
    }
}

void TappedMovie::ccTouchesCancelled(const engine::TouchSet& touches) {
    // A call comes in while a note is held: the finger is gone all the same.
    for (const engine::Touch* touch : touches) {
        if (m_taps == Taps::Own && !hasEnded() && !isFading()) {
            // The skip button isn't asked here, so a touch that breaks off over it doesn't leave
            // the movie.
            show(m_notes.release(frame(), touch->getId(), touch->getLocation()));
        }
    }
}

}  // namespace Quest
