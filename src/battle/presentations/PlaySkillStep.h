#pragma once

#include <optional>
#include <set>
#include <vector>

#include "battle/actors/Actor.h"
#include "battle/characters/Step.h"
#include "battle/presentations/HitEffect.h"
#include "battle/presentations/movie/TappedMovie.h"
#include "battle/skills/Conditions.h"
#include "battle/skills/PlayedSkill.h"

namespace Quest {

class BattleRun;
class CutIn;
struct Battle;
struct SkillUse;

// The game was closed while the skill played. Its movie doesn't come again: its score is known, or
// is that of who skips it.
struct LeftMovie {
    std::optional<int> score;
};

// A character uses a skill: its movie, its cut-in, one hit after the other, and with the first one
// all that the skill does. Only blows of a barrage do their damage one by one.
class PlaySkillStep : public Step, public WeakTarget {
public:
    PlaySkillStep(BattleRun& run, engine::Ref<Actor> user, SkillKind kind,
                  std::optional<LeftMovie> left = {});

    void start() override;
    bool tick() override;

private:
    void beginMovie();
    void endMovie();
    void showScore();
    void addCutIn(bool isCut, bool isShort = false);
    void addUnseenCutIn();
    void showNext();
    // What conditions are judged by until the skill has acted. Without a movie it has no points.
    ConditionMoment foreseen() const;
    // False if the target has fallen and there is nobody else.
    bool findTarget(SkillHit& hit);
    // The barrage has begun with the user's own animation: its blows come at the marks of that, and
    // later one by one. False: that was the last one.
    bool strikeAlong(size_t place);
    // A hit has reached those whom it strikes.
    void land(const SkillHit& hit);
    // All that the skill does, but for its barrages.
    void takeEffect();
    // With the barrages that have struck and don't count as used yet.
    SkillUse wholeSkill();
    void strikeBlow(const SkillHit& hit);
    // Two captains have changed places: what is still to be seen at those places changes with them.
    void exchangeAims(const engine::Ref<Actor>& before, const engine::Ref<Actor>& now);
    void apply(void (*change)(Battle& battle, Actor& user, Outcome& outcome));
    void finish();

    BattleRun& m_run;
    engine::Ref<Actor> m_user;
    // Whose skill it counts as; the ship is nobody of the crew.
    engine::Ref<Actor> m_striker;
    PlayedSkill m_skill;
    // The skill without what captains make of it.
    PlayedSkill m_ownSkill;
    engine::Ref<SkillMovie> m_movie;
    std::optional<int> m_score;
    bool m_wasMovieLeft = false;
    // Until its cut-in.
    int m_ticksBefore = 0;
    // The skill is seen for so long at least.
    int m_ticksLeft = 0;
    // A movie came before the cut-in, and with it the sound.
    bool m_isAnnounced = false;
    WeakPointer<CutIn> m_cutIn;
    HitForm m_form = HitForm::Shared;
    std::optional<std::vector<SkillHit>> m_hits;
    size_t m_next = 0;
    // A hit is seen now, and lands when that is over.
    bool m_isHitting = false;
    // The places of the barrages that have struck, until they count as used.
    std::set<size_t> m_struck;
    bool m_strikesAlong = false;
    int m_ticksToBlow = 0;
    bool m_hasActed = false;
    // Whoever changes place or form does so by this skill. Others may stand still while it is
    // shown.
    bool m_awaitsChange = false;
    Report m_report;
};

// The characters stand still meanwhile.
void playSkill(BattleRun& run, Actor& user, SkillKind kind, std::optional<LeftMovie> left = {});

}  // namespace Quest
