#pragma once

#include "battle/elements/BaseScreenElement.h"
#include "battle/presentations/movie/TappedMovie.h"
#include "battle/run/Waits.h"

namespace Quest {

class Actor;
struct Battle;

// A skill's movie over the battle, which stands still meanwhile.
class MovieScreen : public BaseScreenElement {
public:
    MovieScreen(BattleRun& run, const engine::Ref<SkillMovie>& movie);

    void tick() override;
    SkillMovie& movie() const { return *m_movie; }

private:
    engine::Ref<SkillMovie> m_movie;
    int m_ticks = 0;
    // It takes the touches.
    Waits::Hold m_wait;
};

// Whether a skill has the short cut-in only, without movie or animation of its own: what enemies do
// every day, what has large pictures, and whose movie was seen today.
bool isSeenShort(const Battle& battle, const Actor& user);
// Shows the movie with which a few of the other skills begin. Null without one.
engine::Ref<SkillMovie> showMovie(BattleRun& run, const Actor& user);
// The same for a skill whose movie is tapped. Without a player, or if he has left it already, it
// has ended at once. A partner is told of it.
engine::Ref<TappedMovie> showTappedMovie(BattleRun& run, const Actor& user, bool wasLeft);
// The same movie once more, for who watches his partner tap it.
void showPartnersMovie(BattleRun& run, const Actor& user);
// How well it was tapped altogether; the answer says how many ticks that is seen.
int showMovieGrade(BattleRun& run, NoteTiming grade);

}  // namespace Quest
