/*
 * Carries one skill from its announcement to its last hit, a little further with each tick.
 * start() settles the target and the effects and opens with an icon's burst, a movie or a cut-in.
 * tick() waits for these, lists the hits once nobody else holds m_report, and then shows and lands
 * them in turn. The first hit outside a barrage sets off the whole skill in takeEffect(); without
 * such a hit that comes after the last one. m_next points at the hit in hand, so whatever changes
 * m_hits has to keep that place right.
 */
#include "battle/presentations/PlaySkillStep.h"

#include <algorithm>
#include <array>

#include "battle/actors/Battle.h"
#include "battle/bars/ExceedFile.h"
#include "battle/bars/PartyPanel.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestLogic.h"
#include "battle/flow/Saving.h"
#include "battle/partner/Gifts.h"
#include "battle/partner/PartnerLog.h"
#include "battle/passives/Awakening.h"
#include "battle/passives/EffectChanges.h"
#include "battle/presentations/CutIn.h"
#include "battle/presentations/CutIns.h"
#include "battle/presentations/ExceedCutIn.h"
#include "battle/presentations/Presentation.h"
#include "battle/presentations/movie/MovieScreen.h"
#include "battle/rules/Forms.h"
#include "battle/rules/SkillUses.h"
#include "battle/run/BattleEvents.h"
#include "battle/run/BattleRun.h"
#include "battle/run/EventManager.h"
#include "battle/run/Waits.h"
#include "battle/skills/Reach.h"
#include "battle/skills/SkillEngine.h"
#include "battle/special/ExceedSkills.h"
#include "battle/taps/Targets.h"

namespace Quest {
namespace {

constexpr int kDamageRows = 3;

// What belongs to a kind of skill besides its effects.
struct KindRow {
    SkillKind kind;
    CutInKind cutIn;
    // Before its cut-in, and once its effects have come.
    void (*begin)(Battle& battle, Actor& user, Outcome& outcome) = nullptr;
    void (*complete)(Battle& battle, Actor& user, Outcome& outcome) = nullptr;
    // The battle stands still a little longer.
    int ticksAfter = 7;
    // Behind its cut-in: its own blows gain by it.
    void (*strengthen)(Battle& battle, Actor& user, Outcome& outcome) = nullptr;
};
// rowOf() answers with the first row for a kind that has none, so the row for Skill has to stay in
// front. Hooks left at nullptr are passed over by apply().
constexpr std::array kKinds{
    KindRow{SkillKind::Skill, CutInKind::Skill},
    KindRow{SkillKind::Versus, CutInKind::Versus,
            [](Battle&, Actor& user, Outcome&) { user.versusSkill.startCooling(); },
            takeVersusForm},
    KindRow{
        .kind = SkillKind::Exceed,
        .cutIn = CutInKind::Exceed,
        .begin = [](Battle&, Actor& user,
                    Outcome&) { user.exceedSkill().exceedSkillStatus = ExceedStatus::PreActive; },
        .strengthen = exceed},
    KindRow{SkillKind::Change, CutInKind::Change, swapCharacter,
            [](Battle&, Actor& user, Outcome&) { user.uniqueParameter.changeActionUsed = true; },
            15},
    KindRow{SkillKind::CoopAction, CutInKind::CoopAction, nullptr,
            [](Battle&, Actor& user, Outcome&) {
                user.coopAction.coopActionStatus = CoopActionStatus::Used;
            },
            15},
    KindRow{SkillKind::Ship, CutInKind::Ship},
};

const KindRow& rowOf(SkillKind kind) {
    const auto row = std::ranges::find(kKinds, kind, &KindRow::kind);
    return row == kKinds.end() ? kKinds.front() : *row;
}

// First the icon on the character's chip bursts.
int ticksBeforeCutIn(const Actor& user, SkillKind kind) {
    // The player is made only to learn how long the burst takes. If there is none, the answer is 0
    // and the cut-in starts without delay.
    const RZSSPlayer* const burst =
        kind == SkillKind::Exceed
            ? RZSSPlayer::create(exceedFile(user, "standby_ctrl_icon_vanish.ssd"), 1)
            : nullptr;
    return burst ? burst->getTotalFrame() : 0;
}

// Whom the marks of a cut-in throw back.
struct Recoiling {
    bool isTarget = false;
    bool isOtherSide = false;
    bool isOwnSide = false;
    // The last effect is for all of them: what it does follows at once.
    bool isLastForAll = false;
};

Recoiling recoilingOf(const Battle& battle, const Actor& user, const PlayedSkill& skill,
                      const ConditionMoment& moment) {
    Recoiling recoiling;
    for (size_t i = 0; i < skill.effects.size(); ++i) {
        const SkillEffect& effect = skill.effects[i];
        if (!effectActs(battle, skill.conditions, i, &user, moment)) {
            continue;
        }
        const bool isSingle = effect.args.text("location") == "single";
        recoiling.isTarget |= isSingle;
        recoiling.isOtherSide |= !isSingle;
        // Assigned, not gathered like the flags above: the last effect that acts decides. A single
        // one followed by one for all gives true, the other way round false, and effects whose
        // conditions fail leave it as it was.
        recoiling.isLastForAll = !isSingle;
        const auto type = static_cast<EffectType>(effect.type);
        recoiling.isOwnSide |= user.team == Team::Allies && (type == EffectType::DamageForHp ||
                                                             type == EffectType::FixedDamageForHp ||
                                                             type == EffectType::ConsumedHpDamage);
    }
    return recoiling;
}

// One row after the other, the last one first.
void recoilRow(BattleRun& run, const engine::Ref<Actor>& user, const Recoiling& recoiling,
               int row) {
    SkillHit::Actors struck;
    const auto add = [&](Team side) {
        run.battle->field.party(side).each([&](Actor& actor) {
            if (actor.transform.row == row && actor.isOnField()) {
                struck.emplace_back(&actor);
            }
        });
    };
    // A lone target recoils with row 1, the last to be called, wherever it stands. When the whole
    // other side recoils, it is reached through its own row instead, so it isn't struck twice.
    if (recoiling.isOtherSide) {
        add(otherTeam(user->team));
    } else if (recoiling.isTarget && row == 1 && user->target) {
        struck.emplace_back(user->target.get());
    }
    if (recoiling.isOwnSide) {
        add(user->team);
    }
    recoil(run, user, struck);
}

// One that a state starts by itself shows nothing but its hits; nor does the second captain who
// opens a wave with the same skill.
bool takeUnseen(Battle& battle, Actor& user) {
    // The mark is cleared as it is read, so it hides one use of the skill and not the next.
    const bool isMarked = std::exchange(user.status.skipAutoActivateEffect, false);
    return isMarked || battle.field.allies.find([&user](const Actor& ally) {
        return &ally != &user && ally.status.usedSkillByAutoActivate &&
               ally.skill.skillId == user.skill.skillId;
    });
}

}  // namespace

// The number behind m_report has no meaning; what counts is how many hold it. The cut-in and the
// hits get copies, and tick() goes on once the step's own is the only one left.
PlaySkillStep::PlaySkillStep(BattleRun& run, engine::Ref<Actor> user, SkillKind kind,
                             std::optional<LeftMovie> left)
    : m_run(run),
      m_user(std::move(user)),
      m_score(left ? left->score : std::nullopt),
      m_wasMovieLeft(left),
      m_report(std::make_shared<const int>(0)) {
    m_skill.kind = kind;
}

void PlaySkillStep::start() {
    Battle& battle = *m_run.battle;
    // An enemy in its last act stays a dying one: to use a skill doesn't bring it back.
    if (m_user->isStanding()) {
        m_user->status.actionState = ActionState::UsesSkill;
    }
    tellPartner(m_run, *m_user, m_skill.kind);
    if (m_user->team == Team::Allies) {
        m_user->target = battle.taps.targetActor;
    }
    const bool isOfOwnAccord =
        m_skill.kind == SkillKind::Skill && m_run.logic->actsOfOwnAccord(*m_user);
    if (m_skill.kind == SkillKind::Skill && m_user->team == Team::Allies) {
        // Only the player uses a skill that has reached but a part of its charge.
        m_user->skill.allySkillIndex = isOfOwnAccord ? 0 : stageOf(m_user->skill);
    }
    // This comes before playedSkill(), so the skill is read from a user whom the opening hook has
    // already changed.
    apply(rowOf(m_skill.kind).begin);
    // From here on the user stands for the cut-in, the form and the messages, while the striker is
    // the one whose effects are applied. They differ only for the ship.
    m_striker = m_skill.kind == SkillKind::Ship ? makeShip(*m_user) : m_user;
    // Both start out equal, but only m_skill goes through the captains' changes below.
    // leaveGifts() later needs the other as it was.
    m_skill = m_ownSkill = playedSkill(battle, *m_user, m_skill.kind);
    if (m_skill.kind == SkillKind::Skill) {
        Outcome changes;
        m_skill.effects =
            changedByCaptains(battle, *m_striker, std::move(m_skill.effects), &changes);
        m_run.logic->show(changes);
        if (isOfOwnAccord) {
            // A skill that nobody has called for shows no movie.
            takeUnseen(battle, *m_user) ? addUnseenCutIn() : addCutIn(false);
        } else {
            spendCharge(*m_user);
            beginMovie();
        }
        return;
    }
    // Other kinds have no movie. With a burst to wait for, tick() counts it down and adds the
    // cut-in itself.
    m_ticksBefore = ticksBeforeCutIn(*m_user, m_skill.kind);
    if (m_ticksBefore == 0) {
        addCutIn(false);
    } else if (auto* const panel = m_run.elements->find<PartyPanel>()) {
        panel->lightUp(m_ticksBefore);
    }
}

void PlaySkillStep::beginMovie() {
    // A known score goes straight to its grade, with neither movie nor cut-in. Otherwise the
    // cut-in comes here only if there is no movie to show; after a movie, endMovie() decides.
    if (m_score) {
        showScore();
    } else if (m_user->isActionSkill) {
        playBattleSE("se_quest_skill_max.ogg");
        m_movie = showTappedMovie(m_run, *m_user, m_wasMovieLeft);
    } else {
        const bool isShort = isSeenShort(*m_run.battle, *m_user);
        if (!isShort) {
            m_movie = showMovie(m_run, *m_user);
        }
        if (m_movie) {
            playBattleSE("se_quest_skill_max.ogg");
            m_isAnnounced = true;
        } else {
            addCutIn(false, isShort);
        }
    }
}

void PlaySkillStep::endMovie() {
    // Taking the movie out of the member lets tick() go on to the hits, while the local reference
    // keeps it alive until its score has been read.
    const engine::Ref<SkillMovie> movie = std::exchange(m_movie, nullptr);
    const auto* const tapped = dynamic_cast<const TappedMovie*>(movie.get());
    if (!tapped) {
        addCutIn(!movie->hasPlayed());
        return;
    }
    m_score = tapped->score(m_run.battle->random);
    keepMovieScore(m_run, *m_score);
    showScore();
}

void PlaySkillStep::showScore() {
    // The most points for each grade but the best one.
    constexpr std::array GRADES{0, 35, 80, 93};
    // The grade is the place of the first limit that isn't below the score: 35 gives 1, 36 and 80
    // give 2, 81 gives 3, and from 94 on it is 4, past the end of the table.
    const auto grade = std::ranges::lower_bound(GRADES, *m_score) - GRADES.begin();
    m_form = HitForm::Own;
    // No cut-in is added after a score, so the hits start with the next free tick. This time only
    // keeps the step from finishing before the grade has been seen.
    m_ticksLeft = showMovieGrade(m_run, static_cast<NoteTiming>(grade));
    tellPartner(m_run, {.kind = LogKind::MovieSkillResult,
                        .actor = m_user->originalSlotIndex,
                        .timing = static_cast<int>(grade)});
}

void PlaySkillStep::addUnseenCutIn() {
    CutInChoice choice = cutInOf(m_run, *m_user, rowOf(m_skill.kind).cutIn);
    choice.look.isHidden = true;
    m_form = choice.isOwn ? HitForm::Own : HitForm::Shared;
    CutIn* const cutIn = m_run.elements->add<CutIn>(choice.look);
    // Starting on the last frame leaves next to nothing to wait for. No copy of m_report is given
    // away either, so the hits don't wait for this cut-in.
    cutIn->startAt(cutIn->frames() - 1);
    m_cutIn = cutIn;
}

void PlaySkillStep::addCutIn(bool isCut, bool isShort) {
    CutInChoice choice = cutInOf(m_run, *m_user, rowOf(m_skill.kind).cutIn, isShort);
    choice.look.isCut = isCut;
    if (m_isAnnounced) {
        choice.look.sound.clear();
    }
    // The film of a change only announces who comes; he strikes behind it.
    m_form = choice.isOwn && m_skill.kind != SkillKind::Change ? HitForm::Own : HitForm::Shared;
    CutIn* const cutIn = m_run.elements->add<CutIn>(choice.look);
    m_cutIn = cutIn;
    const Recoiling recoiling = recoilingOf(*m_run.battle, *m_user, m_skill, foreseen());
    // Row 3 recoils at the mark itself, row 2 with a delay of 1 and row 1 with a delay of 2.
    for (int row = kDamageRows; row > 0; --row) {
        cutIn->onEachMark(
            "knockback",
            [&run = m_run, user = m_user, recoiling, row] { recoilRow(run, user, recoiling, row); },
            kDamageRows - row);
    }
    // The skill strikes while its animation goes on, or when that is over.
    const auto waiting = std::make_shared<Report>(m_report);
    cutIn->onEachMark("knockout", [waiting] { waiting->reset(); });
    cutIn->onEnd([waiting] { waiting->reset(); });
    const int lastRecoil = cutIn->lastFrameOf("knockback");
    // The balls of an exceed skill fly at its end.
    const bool playsOn = m_skill.kind == SkillKind::Exceed;
    // With the last mark at frame 40 the rows recoil up to 42, and at 43 the hits are let go and
    // the cut-in is cut short. Without a mark there is no such frame to count from.
    if (recoiling.isLastForAll && lastRecoil >= 0) {
        cutIn->atFrame(lastRecoil + kDamageRows, [cutIn, waiting, playsOn] {
            waiting->reset();
            if (!playsOn) {
                cutIn->end();
            }
        });
    }
    if (m_skill.kind == SkillKind::Exceed && choice.isOwn) {
        cutIn->onEnd([&run = m_run, user = m_user] { showExceedBalls(run, *user); });
    }
}

bool PlaySkillStep::tick() {
    if (m_ticksBefore > 0) {
        if (--m_ticksBefore == 0) {
            addCutIn(false);
        }
        return true;
    }
    if (m_movie) {
        if (m_movie->hasEnded()) {
            endMovie();
        }
        return true;
    }
    m_ticksLeft = std::max(0, m_ticksLeft - 1);
    // Whoever was called has to arrive first.
    const bool isComing =
        m_skill.kind == SkillKind::Change && !m_hits && m_run.waits->any({Wait::Change});
    if (m_report.use_count() > 1 || isComing) {
        return true;
    }
    // The hits are listed only now and not in start(), so that they fit the field after the cut-in
    // and the arrival of whoever was called. The first is shown in this same tick.
    if (!m_hits) {
        m_hits = hitsOf(*m_run.battle, *m_user, m_skill.effects, m_skill.conditions,
                        m_skill.kind == SkillKind::Ship ? HitForm::Ship : m_form, foreseen());
        apply(rowOf(m_skill.kind).strengthen);
    } else if (std::exchange(m_isHitting, false)) {
        land((*m_hits)[m_next++]);
    }
    if (m_next < m_hits->size() && m_strikesAlong && (*m_hits)[m_next].isOfBarrage) {
        constexpr int kTicksBetween = 11;
        if (++m_ticksToBlow == kTicksBetween) {
            m_ticksToBlow = 0;
            // The blow is erased from the list, so m_next stays where it is and already means the
            // one after it.
            strikeAlong(m_next);
        }
        return true;
    }
    if (m_next < m_hits->size()) {
        // Whoever has just been exchanged or changed stands there first.
        if (!m_awaitsChange || !m_run.waits->any({Wait::Exchange, Wait::Change})) {
            showNext();
            // Set even if showNext() found no target. The hit then lands with an empty list, which
            // does nothing for a barrage blow but moves m_next past it.
            m_isHitting = true;
        }
        return true;
    }
    // Reached again in each tick while the step lingers. m_hasActed stops a second effect, and the
    // struck places have been handed over by then. For a skill without hits, or with barrages
    // alone, this is where the rest of it happens.
    takeEffect();
    SkillEngine(*m_run.battle).countStruck(*m_striker, wholeSkill());
    if (m_ticksLeft > 0 || (m_cutIn && !m_cutIn->hasEnded())) {
        return true;
    }
    finish();
    return false;
}

ConditionMoment PlaySkillStep::foreseen() const {
    return {.isForeseen = true, .movieCombo = m_score.value_or(0)};
}

bool PlaySkillStep::findTarget(SkillHit& hit) {
    const bool isAtOne = hit.isOfBarrage && !hit.isForAll;
    // Only a barrage blow at a single target looks for somebody new; it has to come with at least
    // one target. Other hits keep their list, even if those in it have fallen.
    if (isAtOne && !(hit.targets.front()->isStanding() && hit.targets.front()->isAlive())) {
        // Another one takes the blow.
        Actor* const target = drawTarget(*m_run.battle, otherTeam(m_user->team));
        hit.targets.clear();
        if (target) {
            hit.targets.emplace_back(target);
        }
        return target;
    }
    return true;
}

bool PlaySkillStep::strikeAlong(size_t place) {
    const auto isDue = [&] { return place < m_hits->size() && (*m_hits)[place].isOfBarrage; };
    if (!isDue()) {
        return false;
    }
    const auto drop = [&] { m_hits->erase(m_hits->begin() + static_cast<std::ptrdiff_t>(place)); };
    // The blow is moved out before its place is erased, since a reference into the list would then
    // mean the next one. No report goes with it to showHit(), so the step doesn't wait for it to
    // be seen.
    SkillHit blow = std::move((*m_hits)[place]);
    drop();
    if (findTarget(blow)) {
        showHit(m_run, *m_user, blow, {});
        strikeBlow(blow);
    } else {
        // Nor is anybody left for the other blows at single targets.
        while (isDue() && !(*m_hits)[place].isForAll) {
            drop();
        }
    }
    return isDue();
}

void PlaySkillStep::showNext() {
    SkillHit& hit = (*m_hits)[m_next];
    if (!findTarget(hit)) {
        return;
    }
    // A barrage hit without targets is the opening animation. It stays at m_next until it lands,
    // so the blows at its marks are taken from the place behind it. The pointer is weak because
    // the animation may outlast the step.
    if (hit.isOfBarrage && hit.targets.empty()) {
        m_strikesAlong = true;
        hit.strikeBlow = [step = WeakPointer<PlaySkillStep>(this)] {
            return step && step->strikeAlong(step->m_next + 1);
        };
    }
    // The cut-in would cover the hit.
    if (m_cutIn && m_skill.kind != SkillKind::Exceed && !hit.animation.empty()) {
        m_cutIn->setVisible(false);
    }
    showHit(m_run, *m_user, hit, m_report);
}

void PlaySkillStep::land(const SkillHit& hit) {
    if (hit.isOfBarrage) {
        strikeBlow(hit);
    } else {
        takeEffect();
    }
}

void PlaySkillStep::takeEffect() {
    // Several hits and the end of tick() lead here, but the skill acts once.
    if (std::exchange(m_hasActed, true)) {
        return;
    }
    // The skill's own blows may have felled whom the player had marked.
    if (m_striker->team == Team::Allies) {
        keepCursor(*m_run.battle);
        m_striker->target = m_run.battle->taps.targetActor;
    }
    // Asked before the skill acts: if somebody is being exchanged or changed already, that isn't
    // this skill's doing, and the later hits don't wait for it.
    m_awaitsChange = !m_run.waits->any({Wait::Exchange, Wait::Change});
    if (m_skill.kind == SkillKind::Skill) {
        leaveGifts(m_run, *m_user, m_ownSkill, foreseen());
    }
    Outcome outcome;
    // Held from before the skill acts, because its effects may put another captain in his place
    // and exchangeAims() needs both.
    const engine::Ref<Actor> captain(m_run.battle->field.captain());
    SkillEngine(*m_run.battle).use(*m_striker, wholeSkill(), outcome);
    if (m_score) {
        awaken(*m_run.battle, *m_striker, *m_score, outcome);
    }
    exchangeAims(captain, m_run.battle->field.captain());
    if (m_skill.isSuper) {
        m_user->superChangeSkill.superChangeGauge = 0;
    }
    m_run.logic->show(outcome);
    apply(rowOf(m_skill.kind).complete);
}

SkillUse PlaySkillStep::wholeSkill() {
    return {.kind = m_skill.kind,
            .conditions = m_skill.conditions,
            .effects = m_skill.effects,
            .struck = std::exchange(m_struck, {}),
            .isChanged = true,
            .movieCombo = m_score.value_or(0)};
}

void PlaySkillStep::exchangeAims(const engine::Ref<Actor>& before, const engine::Ref<Actor>& now) {
    // Hits before m_next have been shown and stay as they are. With the same captain as before the
    // loop doesn't run at all.
    for (size_t i = m_next; before != now && i < m_hits->size(); ++i) {
        SkillHit& hit = (*m_hits)[i];
        if (!m_skill.effects[hit.effect].args.has("positions")) {
            continue;
        }
        for (SkillHit::Actors* const actors : {&hit.targets, &hit.resisting}) {
            for (engine::Ref<Actor>& actor : *actors) {
                // Both are swapped in one pass: a list of old captain, enemy, new captain becomes
                // new captain, enemy, old captain.
                actor = actor == before ? now : actor == now ? before : actor;
            }
        }
    }
}

void PlaySkillStep::apply(void (*change)(Battle& battle, Actor& user, Outcome& outcome)) {
    if (change) {
        Outcome outcome;
        change(*m_run.battle, *m_user, outcome);
        m_run.logic->show(outcome);
    }
}

void PlaySkillStep::strikeBlow(const SkillHit& hit) {
    // The effect's condition may ask for somebody who has fallen by the blows before.
    if (hit.targets.empty() ||
        !effectActs(*m_run.battle, m_skill.conditions, hit.effect, m_striker.get(), foreseen())) {
        return;
    }
    // The first blow of an effect is used as a new one, those after it as repeats, until
    // wholeSkill() empties the set.
    const bool isFirst = m_struck.insert(hit.effect).second;
    // A copy, because the location is overwritten for this blow alone while m_skill still serves
    // the others.
    SkillEffect blow = m_skill.effects[hit.effect];
    // Afterwards the skill aims at the marked enemy again.
    const WeakPointer<Actor> marked = m_striker->target;
    if (!hit.isForAll) {
        m_striker->target = hit.targets.front().get();
        blow.args.set("location", "single");
    }
    Outcome outcome;
    // The conditions aren't passed on, since they have been judged above for the effect's place in
    // the whole skill; here it is the only one.
    SkillEngine(*m_run.battle)
        .use(*m_striker,
             {.kind = m_skill.kind,
              .effects = {&blow, 1},
              .isContinued = true,
              .isRepeated = !isFirst,
              .isChanged = true},
             outcome);
    m_striker->target = marked;
    m_run.logic->show(outcome);
}

void PlaySkillStep::finish() {
    // Whoever has fallen meanwhile keeps his state instead of being set to idle.
    if (m_user->isStanding()) {
        m_user->status.actionState = ActionState::Idle;
    }
    m_run.events->send(FinishSkill{m_user, m_skill.kind});
}

void playSkill(BattleRun& run, Actor& user, SkillKind kind, std::optional<LeftMovie> left) {
    run.elements->add<Presentation>(
        std::make_unique<PlaySkillStep>(run, engine::Ref<Actor>(&user), kind, left),
        rowOf(kind).ticksAfter);
}

}  // namespace Quest
