#pragma once

#include <functional>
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
    // Players may want only the points, without notes to tap. A partner's notes are tapped by what
    // is told of him.
    enum class Taps { None, Own, Partners };
    static TappedMovie* create(const std::string& skill, bool isShown, Taps taps);
    bool initWithSkill(const std::string& skill, bool isShown, Taps taps);

    // From 0 to 100: what the player has reached, or might have, if he hasn't seen it to its end.
    int score(BattleRandom& random) const;

    // Hears of every note that the player taps or misses, and whether he leaves the movie.
    struct Listener {
        std::function<void(int frame, const MovieNotes::Judgement& judgement)> judged;
        std::function<void()> skipped;
    };
    void setListener(Listener listener) { m_listener = std::move(listener); }

    // A partner has done it at that frame of his movie; what comes too late isn't seen.
    void tell(int frame, const MovieNotes::Judgement& judgement);
    void tellSkip();

    // The notes that were tapped don't come again, so only a movie without any does.
    void playerReturned() override;
    void update(float dt) override;
    void ccTouchesBegan(const engine::TouchSet& touches) override;
    void ccTouchesEnded(const engine::TouchSet& touches) override;
    void ccTouchesCancelled(const engine::TouchSet& touches) override;

private:
    void step();
    void stepPartners();
    void show(const MovieNotes::Judgements& judgements);
    void showTiming(const MovieNotes::Judgement& judgement);
    // Whether a finger there leaves the movie.
    bool isOnSkip(const engine::Point& place) const;

    MovieNotes m_notes{{}};
    std::string m_skill;
    Taps m_taps = Taps::None;
    Listener m_listener;
    struct Told {
        int frame = 0;
        MovieNotes::Judgement judgement;
    };
    std::vector<Told> m_told;
    int m_stepsToSkip = 0;
    int m_steps = 0;
    // Of each note, once it has appeared.
    std::vector<engine::Ref<NoteMark>> m_marks;
    // A child.
    engine::Sprite* m_skip = nullptr;
};

}  // namespace Quest
