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
constexpr std::array<TimingLook, 5> TIMINGS{{
    {"miss", "bad"},
    {"good", "good"},
    {"great", "great"},
    {"perfect", "perfect"},
    {"excellent", "excellent"},
}};

}  // namespace

TappedMovie* TappedMovie::create(const std::string& skill, bool isShown, bool hasNotes) {
    return engine::makeBy<TappedMovie>(&TappedMovie::initWithSkill, skill, isShown, hasNotes);
}

bool TappedMovie::initWithSkill(const std::string& skill, bool isShown, bool hasNotes) {
    if (!initWithFile(isShown ? skill + "_skill_movie.usm" : "")) {
        return false;
    }
    m_skill = skill;
    m_hasNotes = hasNotes;
    if (RZSSPlayer* const tags = RZSSPlayer::create("motion_" + skill + "_action_tag.ssd", 1)) {
        m_notes = MovieNotes(readNotes(*tags));
        tags->stop();
        tags->setPosition(UtilityForKorvel::getGameWindowCenter());
        addChild(tags);
        tags->setVisible(hasNotes);
        tags->play();
    }
    m_marks.resize(m_notes.notes().size());
    m_skip = hasNotes ? engine::Sprite::create("scenario_button_skip.png") : nullptr;
    if (m_skip) {
        m_skip->setPosition({270, 460});
        addChild(m_skip, 1);
    }
    return true;
}

int TappedMovie::score(BattleRandom& random) const {
    // Whoever has no movie to tap gets something all the same.
    constexpr int UNSEEN = 50;
    if (m_hasNotes && hasPlayed()) {
        return m_notes.score();
    }
    const int score = m_notes.drawScore(random);
    return score == 0 && !isShown() ? UNSEEN : score;
}

void TappedMovie::update(float dt) {
    SkillMovie::update(dt);
    // Notes keep step with the movie, however late the phone is.
    for (; m_hasNotes && !hasEnded() && m_steps <= frame(); ++m_steps) {
        step();
    }
}

void TappedMovie::step() {
    if (m_skip && m_steps >= SKIP_UNTIL) {
        m_skip->setVisible(false);
    }
    show(m_notes.missedAt(m_steps));
    for (size_t i = 0; i < m_marks.size(); ++i) {
        const MovieNote& note = m_notes.notes()[i];
        if (note.first == m_steps) {
            m_marks[i] = NoteMark::create(note, m_skill);
            addChild(m_marks[i]);
        } else if (m_marks[i] && m_marks[i]->getParent()) {
            m_marks[i]->step();
        }
    }
}

void TappedMovie::show(const MovieNotes::Judgements& judgements) {
    for (const MovieNotes::Judgement& judgement : judgements) {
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
    playBattleSE(std::string("se_actionpad_") + look.sound + (isBest ? "_finish.awb" : ".awb"));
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
    return m_skip && m_skip->isVisible() && frame() > 0 && m_skip->getBoundingBox().contains(place);
}

void TappedMovie::ccTouchesBegan(const engine::TouchSet& touches) {
    for (const engine::Touch* touch : touches) {
        if (m_hasNotes && !hasEnded() && !isFading()) {
            show(m_notes.press(frame(), touch->getId(), touch->getLocation()));
        }
    }
}

void TappedMovie::ccTouchesEnded(const engine::TouchSet& touches) {
    if (!m_hasNotes) {
        SkillMovie::ccTouchesEnded(touches);
        return;
    }
    for (const engine::Touch* touch : touches) {
        if (hasEnded() || isFading()) {
            return;
        }
        if (isOnSkip(touch->getLocation())) {
            fade();
        } else {
            show(m_notes.release(frame(), touch->getId(), touch->getLocation()));
        }
    }
}

}  // namespace Quest
