/*
 * Opens a battle step by step, from the title or a resumed turn through the supporters to the
 * first wave. Each step answers true once it is done, and false to be asked again.
 */
#include "battle/actors/Battle.h"
#include "battle/effects/Announcements.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/Interludes.h"
#include "battle/flow/Resume.h"
#include "battle/flow/states/DirectorWork.h"
#include "battle/menus/TipPopup.h"
#include "battle/presentations/CutIn.h"
#include "battle/presentations/SpeechCutIn.h"
#include "battle/presentations/SupporterCutIns.h"
#include "battle/run/BattleRun.h"

namespace Quest::states {

// Asked again as long as showNextTip answers true, so the tips follow one another.
bool explainNext(BattleRun& run) {
    return !showNextTip(run);
}

bool showTitle(BattleRun& run) {
    playBattleMusic(*run.battle);
    // On true, resumeTurn has already led the director elsewhere, so the title is skipped. On
    // false the battle opens like a new one.
    if (run.resumed && resumeTurn(run)) {
        return false;
    }
    const QuestData& quest = run.battle->quest;
    showQuestTitle(run, quest.title);
    if (!run.isLesson) {
        speak(run, {quest.beginSpeechCharacterId, quest.beginSpeechText,
                    quest.beginSpeechVoiceFileName});
    }
    return true;
}

bool showRaidSupporter(BattleRun& run) {
    const PlayerSupportBuff& buff = run.battle->quest.vinclaSupportEffect;
    // Without effects there is no cut-in to wait for, and the step is done at once.
    if (!buff.effects.empty()) {
        run.elements->add<CutIn>(playerSupportCutIn(buff))->hold(Wait::Supporter);
    }
    return true;
}

bool showAllianceSupporter(BattleRun& run) {
    const SupportBuff& buff = run.battle->quest.allianceSupportEffect;
    if (!buff.effects.empty()) {
        run.elements->add<CutIn>(allianceSupportCutIn(buff))->hold(Wait::Supporter);
    }
    return true;
}

bool showSupporters(BattleRun& run) {
    letSupportersCome(run);
    return true;
}

bool openFirstWave(BattleRun& run) {
    const Wave* wave = run.battle->wave();
    return wave && wave->isBoss ? warnOfBoss(run) : showWave(run);
}

}  // namespace Quest::states
