#pragma once

#include <vector>

#include "battle/presentations/movie/MovieNotes.h"
#include "battle/presentations/movie/SkillMovie.h"

namespace engine {
class Sprite;
}

namespace Quest {

class NoteMark;

// A movie over which the player taps, holds and flicks notes in time.
class TappedMovie : public SkillMovie {
public:
    // Players may want only the points, without notes to tap.
    static TappedMovie* create(const std::string& skill, bool isShown, bool hasNotes);
    bool initWithSkill(const std::string& skill, bool isShown, bool hasNotes);

    // From 0 to 100: what the player has reached, or might have, if he hasn't seen it to its end.
    int score(BattleRandom& random) const;

    void update(float dt) override;
    void ccTouchesBegan(const engine::TouchSet& touches) override;
    void ccTouchesEnded(const engine::TouchSet& touches) override;

private:
    void step();
    void show(const MovieNotes::Judgements& judgements);
    void showTiming(const MovieNotes::Judgement& judgement);
    // Whether a finger there leaves the movie.
    bool isOnSkip(const engine::Point& place) const;

    MovieNotes m_notes{{}};
    std::string m_skill;
    bool m_hasNotes = false;
    int m_steps = 0;
    // Of each note, once it has appeared.
    std::vector<engine::Ref<NoteMark>> m_marks;
    // A child.
    engine::Sprite* m_skip = nullptr;
};

}  // namespace Quest
