/*
 * Shows the large announcements of a battle as banners and sets how taps shorten them. Title, wave
 * number and boss warning are held under a Wait, so the flow stands until they are through. The
 * clear banner takes no such hold: its end callback leads out of the battle, past a tip if there
 * is a player.
 */
#include "battle/effects/Announcements.h"

#include "battle/actors/Battle.h"
#include "battle/effects/Banner.h"
#include "battle/effects/BattleSound.h"
#include "battle/elements/ScreenElementManager.h"
#include "battle/flow/QuestAutoTap.h"
#include "battle/flow/QuestLogic.h"
#include "battle/menus/BattlePopups.h"
#include "battle/menus/TipPopup.h"
#include "battle/presentations/SpeechCutIn.h"
#include "battle/run/BattleRun.h"
#include "engine/Sprite.h"
#include "text/RZLanguage.h"
#include "ui/animation/RZSSUserDataManager.h"
#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/quest_ui.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/ScreenGeometry.h"

namespace Quest {
namespace {

// The picture of a digit takes the place of the one that the animation was made with.
std::pair<std::string, std::string> digit(const std::string& placeholder, int value) {
    // Just the last digit of the value is used, so callers pass value / 10 for the tens. Wave 12
    // gives 2 and 1; wave 3 gives 3 and a leading 0.
    return {"quest_effect_round_num_" + placeholder + ".png",
            "quest_effect_round_num_0" + std::to_string(value % 10) + ".png"};
}

void announce(BattleRun& run, Wait wait, const Banner::Look& look) {
    run.elements->add<Banner>(look)->hold(wait);
}

// Says in how many turns the quest must be won, where there is a limit.
class TitleBanner : public Banner {
public:
    // Without an animation or a limit both pointers stay null, and tick then does no more than the
    // base.
    TitleBanner(BattleRun& run, const Look& look) : Banner(run, look) {
        constexpr engine::Point kRaise{0, 60};
        const int limit = run.battle->quest.turnLimit;
        if (!player() || limit <= 0) {
            return;
        }
        // The plate hangs on the animation and the number on the plate, so the number moves and
        // hides with it. Half the plate's size is added because the layout counts from its middle,
        // a child from its corner.
        m_plate = addPicture(*player(), "quest_turn_mission_title.png",
                             UtilityForKorvel::getGameWindowCenter() + kRaise, 1);
        const engine::Size& size = m_plate->getContentSize();
        m_turns = addNumber(*m_plate, RZLabelAtlas::FONT_TYPE_QUEST_TURN_MISSION_20,
                            rzlayout::quest_ui::QUEST_LIMIT_TITLE.getPoint() +
                                engine::Point{size.width / 2, size.height / 2},
                            1);
        if (m_turns) {
            m_turns->setString(std::to_string(limit));
        }
        m_plate->setVisible(false);
    }

    void tick() override {
        constexpr int kFirstFrame = 6;
        // The base goes first, so that plate and number take the frame and the opacity of this
        // very tick, also while a tap fades the banner.
        Banner::tick();
        if (m_plate) {
            m_plate->setVisible(player()->getCurrentFrame() >= kFirstFrame);
            m_plate->setOpacity(player()->getOpacity());
        }
        if (m_turns) {
            m_turns->setOpacity(player()->getOpacity());
        }
    }

private:
    // Children of the animation.
    engine::Sprite* m_plate = nullptr;
    RZLabelAtlas* m_turns = nullptr;
};

// What follows comes a moment after it.
class ClearBanner : public Banner {
public:
    using Banner::Banner;
    void tick() override {
        // Adds 1 for each tick that begins with the animation over.
        m_ticksAfter += Banner::isOver();
        Banner::tick();
    }

protected:
    bool isOver() const override {
        constexpr int kPause = 30;
        // More than 30, so it is over with the 31st tick counted after the animation's end.
        return Banner::isOver() && m_ticksAfter > kPause;
    }

private:
    int m_ticksAfter = 0;
};

// Japanese titles are short enough for one.
bool takesTwoLines(const std::string& title) {
    constexpr float kWidth = 240;
    constexpr float kOneLine = 19;
    // The title is set in the given width with breaks between words; a text higher than one line,
    // 19, needs the animation with two.
    return RZLanguage::getCurrentLanguage() != RZLanguage::LANGUAGE_JAPANESE &&
           RZTextArea::createTextAreaAutoResizeHeight(
               title, kWidth,
               {.pattern = FontCodes::FONT_PATTERN_16, .breakType = AUTO_LINE_BREAK_WORDS})
                   ->getContentSize()
                   .height > kOneLine;
}

}  // namespace

void showQuestTitle(BattleRun& run, const std::string& title) {
    // Slot 0 holds this title and slot 1 that of the clear banner. It is filled before the banner
    // is made.
    RZSSUserDataManager::setWorkData(0, title);
    // Two taps within 25 ticks skip it, but not before frame 26: taps at frames 5 and 20 are kept,
    // and the fade starts at 26. In a lesson no tap counts.
    const Banner::Look look{.file = takesTwoLines(title) ? "quest_start_effect_full_02_anim.ssd"
                                                         : "quest_start_effect_full_anim.ssd",
                            .tapsToSkip = run.isLesson ? 0 : 2,
                            .tapWindow = 25,
                            .skipFrom = 26,
                            .fadeTicks = 5,
                            .isSmooth = true};
    run.elements->add<TitleBanner>(look)->hold(Wait::Title);
}

void showWaveNumber(BattleRun& run, int wave, int waveCount) {
    playBattleSE("se_quest_battlephase.ogg");
    const bool isKorean = RZLanguage::getCurrentLanguage() == RZLanguage::LANGUAGE_KOREAN;
    // The number of the first wave can't be skipped; from the second on one tap will do. For wave
    // 3 of 12 the A digits are 0 and 3, the B digits 1 and 2.
    announce(run, Wait::Intro,
             {.file = "quest_effect_round_anim.ssd",
              .changes = {digit("A_001", wave), digit("A_010", wave / 10),
                          digit("B_001", waveCount), digit("B_010", waveCount / 10)},
              .place = {isKorean ? -15.0f : 0.0f, 0},
              .tapsToSkip = wave > 1 ? 1 : 0});
}

void showBossWarning(BattleRun& run) {
    // A tap doesn't end it: from frame 27 on it jumps to frame 97 and plays the rest, and further
    // taps do nothing. If the animation had no more than 97 frames, the tap would lead to its end.
    announce(run, Wait::Intro,
             {.file = "quest_boss_advent_anim.ssd",
              .tapsToSkip = 1,
              .skipFrom = 27,
              .skipTo = 97,
              .isSmooth = true});
}

void showQuestClear(BattleRun& run, const std::string& title, bool keepsMusic) {
    run.autoTap->setAutoPlay(false);
    RZSSUserDataManager::setWorkData(1, title);
    if (!keepsMusic) {
        SoundManager::fadeOutAndPlayBGM("bgm_08_happy.ogg");
    }
    // Who speaks is not cut off by a single tap.
    const bool isSomebodySpeaking = run.elements->find<SpeechCutIn>();
    // With a speaker it takes two taps within 10 ticks, and the banner waits for frame 41 and
    // fades over 8 ticks; otherwise one tap ends it at once.
    const int taps = isSomebodySpeaking ? 2 : 1;
    const Banner::Look look{.file = takesTwoLines(title) ? "quest_clear_effect_full_02_anim.ssd"
                                                         : "quest_clear_effect_full_anim.ssd",
                            .tapsToSkip = run.isLesson ? 0 : taps,
                            .tapWindow = 10,
                            .skipFrom = isSomebodySpeaking ? 41 : 0,
                            .fadeTicks = isSomebodySpeaking ? 8 : 0,
                            .isSmooth = true};
    auto* clear = run.elements->add<ClearBanner>(look);
    clear->onEnd([&run] {
        // The run is captured by reference here and in the callback, so it has to outlive both the
        // banner and the popup.
        const auto leave = [&run] { run.logic->leave(); };
        if (run.hasPlayer) {
            run.elements->add<TipPopup>(createTipPopup, leave);
        } else {
            // With nobody there to close a popup, the battle would never be left.
            leave();
        }
    });
}

}  // namespace Quest
