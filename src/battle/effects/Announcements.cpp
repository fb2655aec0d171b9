#include "battle/effects/Announcements.h"

#include "battle/effects/Banner.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/BattleRun.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/BattlePopups.h"
#include "battle/menus/TipPopup.h"
#include "battle/presentations/SpeechCutIn.h"
#include "ui/animation/RZSSUserDataManager.h"

namespace Quest {
namespace {

// The picture of a digit takes the place of the one that the animation was made with.
std::pair<std::string, std::string> digit(const std::string& placeholder, int value) {
    return {"quest_effect_round_num_" + placeholder + ".png",
            "quest_effect_round_num_0" + std::to_string(value % 10) + ".png"};
}

void announce(BattleRun& run, Wait wait, const Banner::Look& look) {
    run.elements->add<Banner>(look)->hold(wait);
}

}  // namespace

void showQuestTitle(BattleRun& run, const std::string& title) {
    RZSSUserDataManager::setWorkData(0, title);
    announce(run, Wait::Title,
             {.file = "quest_start_effect_full_anim.ssd",
              .tapsToSkip = 2,
              .tapWindow = 25,
              .skipFrom = 26,
              .fadeTicks = 5,
              .isSmooth = true});
}

void showWaveNumber(BattleRun& run, int wave, int waveCount) {
    playBattleSE("se_quest_battlephase.ogg");
    announce(run, Wait::Intro,
             {.file = "quest_effect_round_anim.ssd",
              .changes = {digit("A_001", wave), digit("A_010", wave / 10),
                          digit("B_001", waveCount), digit("B_010", waveCount / 10)},
              .tapsToSkip = wave > 1 ? 1 : 0});
}

void showBossWarning(BattleRun& run) {
    announce(
        run, Wait::Intro,
        {.file = "quest_boss_advent_anim.ssd", .tapsToSkip = 1, .skipFrom = 27, .isSmooth = true});
}

void showQuestClear(BattleRun& run, const std::string& title, bool keepsMusic) {
    run.autoTap->setAutoPlay(false);
    RZSSUserDataManager::setWorkData(1, title);
    if (!keepsMusic) {
        SoundManager::fadeOutAndPlayBGM("bgm_08_happy.ogg");
    }
    // Who speaks is not cut off by a single tap.
    const bool isSomebodySpeaking = run.elements->find<SpeechCutIn>();
    auto* clear = run.elements->add<Banner>(Banner::Look{.file = "quest_clear_effect_full_anim.ssd",
                                                         .tapsToSkip = isSomebodySpeaking ? 2 : 1,
                                                         .tapWindow = 10,
                                                         .skipFrom = isSomebodySpeaking ? 41 : 0,
                                                         .fadeTicks = isSomebodySpeaking ? 8 : 0,
                                                         .isSmooth = true});
    clear->onEnd([&run] {
        const auto leave = [&run] { run.logic->leave(); };
        if (run.hasPlayer) {
            run.elements->add<TipPopup>(createTipPopup, leave);
        } else {
            leave();
        }
    });
}

}  // namespace Quest
