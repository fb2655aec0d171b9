/*
 * Runs a supporter's visit from the announcement to the moment he takes effect. The cut-in's marks
 * drive it: one brings the figure in, another whitens the field, and a mark of that white starts
 * the supporter's skill. All the while tick watches the cut-in and the figure; when neither is
 * running it ends the visit and calls m_then. Wait::Supporter is held from the construction on.
 */
#include "battle/presentations/SupporterVisit.h"

#include "battle/actors/Battle.h"
#include "battle/characters/CharacterScElm.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/passives/SupportSkills.h"
#include "battle/presentations/CutIn.h"
#include "battle/presentations/SkillFiles.h"
#include "battle/presentations/SupporterCutIns.h"
#include "battle/presentations/SupporterFigure.h"
#include "battle/run/BattleRun.h"
#include "db/models/user/PlayerOptions.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForFile.h"

namespace Quest {

SupporterVisit::SupporterVisit(BattleRun& run, const CutInLook& look, std::function<void()> then)
    : BaseScreenElement(run), m_then(std::move(then)), m_wait(run.waits->hold(Wait::Supporter)) {
    // If nothing is to be shown, m_cutIn stays empty and the first tick goes straight on to
    // m_then.
    if (PlayerOptions::areSupportersShown()) {
        m_cutIn = run.elements->add<CutIn>(look);
    }
}

SupporterVisit::SupporterVisit(BattleRun& run, Actor& member, std::function<void()> then)
    : BaseScreenElement(run), m_then(std::move(then)), m_wait(run.waits->hold(Wait::Supporter)) {
    const Actor* const supporter = run.battle->field.supports.at(member.originalSlotIndex);
    // A member without a supporter still has his visit; it ends at the first tick, and m_then is
    // called all the same.
    if (!supporter) {
        return;
    }
    CutInLook look = supporterCutIn(*run.battle, member, *supporter);
    // A player who doesn't want to see more gets only the figure.
    look.isHidden = !PlayerOptions::areSupportersShown();
    CutIn* const cutIn = run.elements->add<CutIn>(look);
    m_cutIn = cutIn;
    // The value means nothing; what counts is who holds it. The white's callbacks keep it, while
    // the figure gets a weak pointer and may go as soon as the last of them is destroyed.
    const auto pause = std::make_shared<const int>(0);
    cutIn->onEachMark("support_sd_advent",
                      whileAlive(this, [this, &member, supporter, weak = std::weak_ptr(pause)] {
                          m_figure = m_run.elements->add<SupporterFigure>(member, *supporter, weak);
                      }));
    // Decided before the cut-in plays, not when the field turns white.
    const bool canHelp = canSupport(*run.battle, member);
    cutIn->onEachMark(
        "call_translucent_white", whileAlive(this, [this, &member, supporter, canHelp, pause] {
            whiten(member, canHelp ? motionFile(*supporter, "support_skill") : "", pause);
        }));
}

void SupporterVisit::whiten(const Actor& member, const std::string& motion, const Pause& pause) {
    auto* const white = m_run.elements->add<Effect>(
        "quest_single_support_cutin_translucent_white_anime.ssd",
        UtilityForKorvel::getGameWindowCenter(), FieldDepth::SupporterBack);
    // Holds weak pointers of its own instead of this, because the white may end after the visit,
    // the figure or the character has gone.
    const auto standOut =
        [figure = m_figure,
         helped = WeakPointer<CharacterScElm>(m_run.elements->character(member))](bool isBefore) {
            if (figure) {
                figure->standOut(isBefore);
            }
            if (helped) {
                helped->standOut(isBefore);
            }
        };
    // Whoever is raised above the white must be put back among the others when it ends.
    standOut(true);
    white->onEnd([standOut] { standOut(false); });
    if (!PlayerOptions::areSupportersShown() || !UtilityForFile::isExistFile(motion)) {
        return;
    }
    white->onEachMark("start_support_skill", whileAlive(this, [this, motion, pause] {
                          // Asked at the mark and not when the callback is set, since the player
                          // may skip in between.
                          if (m_wasSkipped) {
                              return;
                          }
                          // The callback at the end does nothing but keep the pause, so the figure
                          // doesn't leave while his skill is still shown.
                          m_run.elements
                              ->add<CutIn>(CutInLook{.file = motion,
                                                     .sound = "",
                                                     .tapWindow = 25,
                                                     .fadeTicks = 4,
                                                     .skipTo = "end",
                                                     .skipsToEnd = true})
                              ->onEnd([pause] {});
                      }));
}

void SupporterVisit::tick() {
    // Remembered here because the cut-in may be gone by the time the white asks.
    m_wasSkipped |= m_cutIn && m_cutIn->wasSkipped();
    // The figure doesn't exist before its mark, but until then the cut-in is still running and
    // keeps the visit open.
    if ((m_cutIn && !m_cutIn->hasEnded()) || (m_figure && !m_figure->hasEnded())) {
        return;
    }
    end();
    if (m_then) {
        m_then();
    }
}

}  // namespace Quest
