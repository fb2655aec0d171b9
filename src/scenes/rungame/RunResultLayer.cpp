/*
 * Darkens the screen after a run, hands the result in and shows what came of it. Control passes
 * from init() through handIn() to show() and showFigures(), each started by the end of the one
 * before: the fade, the answer of the server, the film of the window. An unaccepted result skips
 * the figures and leaves at once. The buttons are added together with the figures, and
 * m_isComplete marks that moment, so until then the player can't leave by button or key.
 */
#include "scenes/rungame/RunResultLayer.h"

#include "battle/effects/DigitPictures.h"
#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "framework/core/TextFormat.h"
#include "framework/platform/WNToast.h"
#include "scenes/rungame/RunShare.h"
#include "sound/SoundManager.h"
#include "text/rungame.h"
#include "ui/elements/Parts.h"
#include "ui/scene/AskServer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

namespace text = rzresource::rungame;

namespace {

constexpr int kResultPriority = TouchPriority::LIST - 10;
constexpr engine::Point kScore{160, 255};
constexpr engine::Point kWindow{160, 222};

// The parent holds the film; the pointer returned is for adding callbacks and is null if the film
// couldn't be made.
RZSSPlayer* playOnce(engine::Node& parent, const std::string& file, const engine::Point& place,
                     const RZSSTextureChangeData& changes = {}) {
    RZSSPlayer* const film = RZSSPlayer::create(file, 1, changes);
    if (film) {
        film->setPosition(place);
        parent.addChild(film, 1);
    }
    return film;
}

}  // namespace

RunResultLayer* RunResultLayer::create(const RunResult& result, Answers answers) {
    return engine::make<RunResultLayer>(result, std::move(answers));
}

bool RunResultLayer::init(const RunResult& result, Answers answers) {
    constexpr float kSeconds = 0.2f;
    constexpr uint8_t kDarkness = 153;
    m_result = result;
    m_answers = std::move(answers);
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    // The buttons use kResultPriority, one less than the layer, so that they get a touch before
    // the layer stops it.
    setTouchPriority(kResultPriority + 1);
    engine::ColorLayer* const dimming = engine::ColorLayer::create({0, 0, 0, 0});
    addChild(dimming);
    // The result is handed in only after the fade of 0.2 seconds. The darkness of 153 out of 255
    // lets 40% of the screen behind show through.
    dimming->runAction(engine::Sequence::create(
        {engine::FadeTo::create(kSeconds, kDarkness), engine::Call::create([this] { handIn(); })}));
    return true;
}

void RunResultLayer::handIn() {
    askServer(
        this,
        [result = m_result](RZHttpAgent& agent,
                            std::function<void(RZHttpAgent&, const RunPlay::Verdict&)> done) {
            RunPlay::getInstance().finish(agent, result, std::move(done));
        },
        [this](const RunPlay::Verdict& verdict) {
            // Stored before show(), because the figures and the share button read it later.
            m_verdict = verdict;
            verdict.isAccepted ? show() : m_answers.leave();
        });
}

// The film's marks say when the figures come; they come in any case.
void RunResultLayer::show() {
    SoundManager::playSE("se_event_cheer.ogg");
    SoundManager::playVOICE("0630_gacha_oskarin_003.ogg");
    RZSSPlayer* const window = playOnce(*this, "rungame_result_window.ssd", kWindow);
    if (window) {
        // The glow plays until showFigures() takes it away. It is optional: without this mark or
        // its film the figures come all the same.
        window->setCallbackWithTag("start_effect_num", [this](engine::Node*) {
            m_glow = addAnimation(*this, "rungame_result_score_effect.ssd", 0, kScore, 1);
            if (m_glow) {
                static_cast<RZSSPlayer*>(m_glow)->play();
            }
        });
        window->setCallbackWithTag("start_result_score_num",
                                   [this](engine::Node*) { showFigures(); });
    }
    // The mark in the film and its end both lead to showFigures(), and the first to arrive counts.
    playToEnd(window, [this](engine::Node*) { showFigures(); });
}

void RunResultLayer::showFigures() {
    // Lets only the first call through; a second would add the figures and buttons twice.
    if (std::exchange(m_isComplete, true)) {
        return;
    }
    removePart(m_glow);
    constexpr int kMostDigits = 7;
    constexpr int kMostScore = 10'000'000;
    // There are placeholders for seven digits at most, so higher ones are cut off: 12,345,678 is
    // shown as 2,345,678. A score of 1,250 has four digits and takes the film for four.
    const int score = m_result.score % kMostScore;
    const int digits = std::min(static_cast<int>(std::to_string(score).size()), kMostDigits);
    playOnce(*this, "rungame_result_score_num_" + Quest::zeros(digits) + ".ssd", kScore,
             Quest::digitPictures(
                 score, digits,
                 [](int place) {
                     // Places count from 0, the names of the placeholders from 1.
                     return "rungame_result_score_dummy_" + Quest::zeros(place + 1) + ".png";
                 },
                 [](int, int digit) { return formatText("rungame_result_score_%d.png", digit); }));
    addRunCombo(*this, m_result.combo, {170, 214}, 18, 0.7f);
    playOnce(*this, "rungame_result_effect.ssd", {160, 220});
    if (m_verdict.isBest) {
        playOnce(*this, "rungame_result_mybest.ssd", kWindow);
    }
    addButton(text::RESULT_MENU_RETRY, 120, m_answers.again);
    addButton(text::RESULT_MENU_SHARE, 80, [this] {
        // Such a result still shows its score and can be followed by another run, but sharing only
        // brings up a message.
        if (m_verdict.isCheated) {
            lussetApp::ui::WNToast::showMessage(text::RESULT_MENU_BAN.get());
        } else {
            shareRun(m_result, m_verdict.invitation);
        }
    });
    addButton(text::RESULT_MENU_RETURN, 40, m_answers.leave);
}

void RunResultLayer::addButton(const std::string& label, float height,
                               const std::function<void()>& act) {
    RZCommonButton* const button = RZCommonButton::createLargeButton(label);
    // The height is that of the lower edge, so the three buttons stand in steps of 40.
    button->setAnchorPoint({0.5f, 0});
    button->setPosition({160, height});
    button->setCallback([act] {
        SoundManager::playTapSE();
        act();
    });
    addChild(UtilityForLayout::packageCommonButton(button, kResultPriority), 2);
}

void RunResultLayer::keyBackClicked() {
    // The key counts as dealt with even before the figures are there, so that an early press does
    // nothing rather than reaching something behind this layer.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_isComplete) {
        m_answers.leave();
    }
}
