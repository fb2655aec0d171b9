/*
 * Shows the skills and special acts of the partner's turn from the entries of his log: cut-ins,
 * movies and their grades, hits, and changes of form. Where one character acts, he is looked up on
 * the partner's field by his place or as the captain, and nothing is shown when he is missing or
 * no longer left. What has to wait for a cut-in goes along as a callback with its own reference to
 * the character. A movie takes several entries: showMovieSkill() starts it, tellMovie() passes
 * taps and skips on to it, and showMovieResult() shows the grade.
 */
#include "battle/partner/replay/ReplayedSkills.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/actors/ExceedReach.h"
#include "battle/actors/SavedActor.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/data/Contains.h"
#include "battle/data/Packing.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/partner/LogEntry.h"
#include "battle/partner/PartnerField.h"
#include "battle/partner/replay/ReplayedEnemies.h"
#include "battle/partner/replay/ReplayedHits.h"
#include "battle/presentations/FieldShade.h"
#include "battle/presentations/JointCutIns.h"
#include "battle/presentations/PlayCutInStep.h"
#include "battle/presentations/Presentation.h"
#include "battle/presentations/movie/MovieScreen.h"
#include "battle/run/BattleRun.h"
#include "battle/special/CaptainActions.h"
#include "battle/special/ExceedSkills.h"

namespace Quest {
namespace {

// Which cut-in belongs to which entry. showCutIn() shows nothing for a kind that has no row here,
// and takes the first row if a kind has two.
constexpr std::array kCutIns{
    std::pair{LogKind::Skill, CutInKind::Skill},
    std::pair{LogKind::ExceedSkill, CutInKind::Exceed},
    std::pair{LogKind::VersusSkill, CutInKind::Versus},
    std::pair{LogKind::LastTapSkill, CutInKind::LastTap},
    std::pair{LogKind::RushAttackCutIn, CutInKind::Rush},
    std::pair{LogKind::CoopAction, CutInKind::CoopAction},
    std::pair{LogKind::ShipSkill, CutInKind::Ship},
    std::pair{LogKind::GutsResurrection, CutInKind::Cooperation},
    std::pair{LogKind::CaptainAction, CutInKind::CaptainAction},
};

// Heard when a movie skill starts and again when its grade is shown.
constexpr const char* kMovieSound = "se_quest_skill_max.ogg";

// Captains can have changed places; without a mark it is the first ally.
Actor* captainOf(BattleField& partner) {
    // If several allies are marked, the last one counts. The result is null when nobody is marked
    // and the first place is empty, so callers have to check it.
    Actor* captain = partner.allies.at(0);
    partner.allies.each(
        [&captain](Actor& ally) { captain = ally.parameter.isLeader ? &ally : captain; });
    return captain;
}

// What his exceed skill strengthens, as the cut-in shows it.
void readExceed(Actor& user, const LogEntry& entry) {
    // For these entries act holds the ExceedKind. All three flags are written, so that none stays
    // set from an earlier skill. This has to run before exceedReachOf() is asked about the user.
    const auto kind = static_cast<ExceedKind>(entry.act);
    user.usesExceedAttributeSkill = kind == ExceedKind::Attribute;
    user.usesExceedTypeSkill = kind == ExceedKind::Type;
    user.usesExceedMultipleSkill = kind == ExceedKind::Multiple;
    user.extraExceedTrademarks = entry.exceedValues;
    user.extraExceedTypes = entry.exceedMoreValues;
    // Only the first value is taken for the character himself; an empty list leaves his type or
    // attribute as it was.
    if (kind == ExceedKind::Type && !entry.exceedMoreValues.empty()) {
        user.exceedCharacterType = static_cast<CharacterType>(entry.exceedMoreValues.front());
    }
    if (kind == ExceedKind::Attribute && !entry.exceedValues.empty()) {
        user.parameter.changedAttribute = static_cast<Attribute>(entry.exceedValues.front());
    }
}

Actor* userOf(BattleField& partner, const LogEntry& entry) {
    // For a ship's skill and a captain's action entry.actor is not looked at; whoever is captain
    // now stands for them.
    switch (entry.kind) {
    case LogKind::ShipSkill:
    case LogKind::CaptainAction: return captainOf(partner);
    default: return partner.allies.at(entry.actor);
    }
}

// What the partner's character does after his cut-in and no other entry tells.
void actAfterCutIn(const BattleRun& run, Actor& user, const LogEntry& entry) {
    if (entry.kind == LogKind::RushAttackCutIn) {
        playBattleSE("se_quest_tap_rush_finish.ogg");
    }
    // The figure is looked up only now, after the cut-in, and can be missing. Then the jump is
    // neither ordered nor counted.
    CharacterScElm* const character = run.elements->character(user);
    if (character && entry.kind == LogKind::CaptainAction &&
        entry.act == static_cast<int>(CaptainEffect::Jump)) {
        user.uniqueAbnormalState.jumpTurns = JUMP_TURNS;
        character->order(orders::Jump{});
    }
}

// Whether the entry only says that somebody goes into a fortress or comes out of it.
bool isOfFortress(const LogEntry& entry) {
    // OF_FORTRESS stands in act where other entries of this kind have an orders::ChangeKind, so
    // ask this before casting act to one.
    return entry.kind == LogKind::ChangeSkill && entry.act == OF_FORTRESS;
}

// How well a movie was tapped, as long as that is seen.
class ShowGradeStep : public Step {
public:
    ShowGradeStep(BattleRun& run, NoteTiming grade) : m_run(run), m_grade(grade) {}

    void start() override { m_ticksLeft = showMovieGrade(m_run, m_grade); }
    // With 3 ticks left this returns true three times and false at the fourth call; 0 ends the
    // step at its first tick.
    bool tick() override { return m_ticksLeft-- > 0; }

private:
    BattleRun& m_run;
    NoteTiming m_grade;
    int m_ticksLeft = 0;
};

}  // namespace

void showCutIn(BattleRun& run, const LogEntry& entry) {
    const auto* const row =
        std::ranges::find(kCutIns, entry.kind, &decltype(kCutIns)::value_type::first);
    Actor* const user = userOf(run.battle->partner, entry);
    if (row != kCutIns.end() && user && user->isLeft()) {
        // Kept before readExceed() can write over it. The reach is worked out while the new
        // attribute is in place, and playCutIn() has to take the look from the character before it
        // returns, because the old attribute comes back right after the call.
        const Attribute before = user->parameter.changedAttribute;
        ExceedReach reach;
        if (entry.kind == LogKind::ExceedSkill) {
            readExceed(*user, entry);
            reach = exceedReachOf(*user);
        }
        // The entry and the reach go in as copies, since the callback may outlive the caller's
        // entry. For other kinds than an exceed skill the reach stays as it was constructed.
        playCutIn(run, *user, row->second, [&run, user = engine::Ref<Actor>(user), entry, reach] {
            strengthen(run.battle->partner.status, reach);
            actAfterCutIn(run, *user, entry);
        });
        // The changed attribute is only for the cut-in.
        user->parameter.changedAttribute = before;
    }
}

void showJointCutIn(BattleRun& run, const LogEntry& entry) {
    constexpr size_t kMostFellows = 5;
    const Party& crew = run.battle->partner.allies;
    // Only a super cooperation has an owner. If his place is empty, the entry is shown like any
    // other joint act.
    const Actor* const owner =
        entry.kind == LogKind::SuperCooperation ? crew.at(entry.actor) : nullptr;
    Joining members;
    for (const int place : entry.attackers) {
        const Actor* const member = crew.at(place);
        // Empty places, repeated members and the owner are passed over. The limit holds only
        // without an owner: of seven different attackers the first five are shown, but with an
        // owner all of them.
        if (member && member != owner && (owner || members.size() < kMostFellows) &&
            !contains(members, member)) {
            members.push_back(member);
        }
    }
    std::vector<CutInLook> looks;
    if (owner) {
        // The owner was left out of the loop so that he stands in the list once, at its end.
        members.push_back(owner);
        looks = {superCooperationCutIn(*run.battle, *owner, members)};
    } else {
        looks = fellowCutIns(*run.battle, members);
    }
    playCutIns(run, looks, [&run] { run.elements->add<AfterSpeed>(); });
}

void showEnemySkill(BattleRun& run, const LogEntry& entry) {
    Actor* const enemy = run.battle->partner.enemies.at(entry.actor);
    if (!enemy || !enemy->isLeft()) {
        return;
    }
    const EnemyAct* const act = actOf(*enemy, entry);
    // Cleared first, so that an entry without a known act doesn't show the name and voice of the
    // enemy's previous skill.
    enemy->actSkill = Skill();
    if (act) {
        enemy->actSkill.name = act->name;
        enemy->actSkill.voice = act->voice;
    }
    playCutIn(run, *enemy, CutInKind::Skill);
}

void showHits(BattleRun& run, const LogEntry& entry) {
    // The entry's team picks the side, so skills of enemies come through here as well as those of
    // allies.
    Actor* const user = run.battle->partner.party(entry.team).at(entry.actor);
    if (user && user->isLeft()) {
        run.elements->add<Presentation>(std::make_unique<ReplayedHits>(run, user, entry));
    }
}

void showMovieSkill(BattleRun& run, const LogEntry& entry) {
    Actor* const user = run.battle->partner.allies.at(entry.actor);
    if (!user || !user->isLeft()) {
        return;
    }
    playBattleSE(kMovieSound);
    CutInLook look = cutInOf(run, *user, CutInKind::ActionSkill).look;
    // The wait is taken out of the look and given to the Presentation below, or it would count
    // twice. Without a movie it is dropped altogether.
    const int ticksBefore = std::exchange(look.ticksBefore, 0);
    if (entry.kind == LogKind::MovieSkillStartWithoutMovie) {
        // Without a movie the partner's turn goes on at once.
        playCutIns(run, {look});
        return;
    }
    constexpr int kTicksAfter = 15;
    run.elements->add<Presentation>(
        std::make_unique<PlayCutInStep>(
            run, std::vector{look},
            [&run, user = engine::Ref<Actor>(user)] { showPartnersMovie(run, *user); }),
        kTicksAfter, ticksBefore);
}

void showMovieResult(BattleRun& run, const LogEntry& entry) {
    // A timing outside the grades, below 0 or above Excellent, gives neither sound nor grade.
    if (entry.timing >= 0 && entry.timing <= static_cast<int>(NoteTiming::Excellent)) {
        playBattleSE(kMovieSound);
        run.elements->add<Presentation>(
            std::make_unique<ShowGradeStep>(run, static_cast<NoteTiming>(entry.timing)));
    }
}

bool tellMovie(BattleRun& run, const LogEntry& entry) {
    const MovieScreen* const screen = run.elements->find<MovieScreen>();
    // Stays null when no movie is on the screen or when the running one isn't a TappedMovie; the
    // entry then counts as not handled.
    auto* const movie = screen ? dynamic_cast<TappedMovie*>(&screen->movie()) : nullptr;
    if (movie && entry.kind == LogKind::MovieSkillTap) {
        movie->tell(entry.movieStep, {static_cast<size_t>(entry.act), timingTold(entry.timing)});
    } else if (movie && entry.kind == LogKind::MovieSkillSkip) {
        movie->tellSkip();
    } else {
        return false;
    }
    return true;
}

bool gathers(const LogEntry& entry) {
    using Kind = orders::ChangeKind;
    return isOfFortress(entry) ||
           (entry.kind == LogKind::ChangeSkill && (entry.act == static_cast<int>(Kind::Combine) ||
                                                   entry.act == static_cast<int>(Kind::BreakUp)));
}

void changeForm(BattleRun& run, const LogEntry& entry) {
    Actor* const ally = run.battle->partner.allies.at(entry.actor);
    // Unpacked before anything is touched, so a text that can't be read leaves the whole field as
    // it was.
    const std::optional<SavedActor> form = unpack<SavedActor>(entry.text);
    if (!ally || !ally->isLeft() || !form) {
        return;
    }
    BattleField& partner = run.battle->partner;
    for (const int place : entry.attackers) {
        // Members who are now inside the new figure are made invisible. Both scales are set, so
        // that no growing or shrinking is left between them.
        if (Actor* const sheltered = partner.allies.at(place)) {
            sheltered->transform.scale = sheltered->transform.currentScale = 0;
        }
    }
    becomeAsTold(partner, *ally, *form);
    CharacterScElm* const character = run.elements->character(*ally);
    // The scale is read after becomeAsTold() has given the ally his form: above 0 he is seen and
    // comes out, at 0 he gets no order. Neither a change of places nor a voice belongs to a
    // fortress.
    if (isOfFortress(entry)) {
        if (character && ally->transform.scale > 0) {
            character->order(orders::LeaveFortress{});
        }
        return;
    }
    orders::Change change;
    // Fortresses have returned above, so this means Combine or BreakUp. Other changes keep the
    // default kind of the order and move the figure straight to its place.
    if (gathers(entry)) {
        change.kind = static_cast<orders::ChangeKind>(entry.act);
    } else {
        // Captains who change bring each other's places with them.
        ally->transform.currentX = ally->transform.x;
        ally->transform.currentY = ally->transform.y;
    }
    if (character) {
        character->order(change);
        const auto kind = static_cast<orders::ChangeKind>(entry.act);
        // The voice is read after becomeAsTold(), which is why this can't move further up.
        if (kind == orders::ChangeKind::Replace || kind == orders::ChangeKind::Swap) {
            character->speak({ally->changeVoice});
        }
    }
}

}  // namespace Quest
