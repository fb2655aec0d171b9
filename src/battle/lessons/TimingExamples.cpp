/*
 * Covers the screen with a dark layer and runs two tutorial films by turns, the end of one
 * starting the other. The first film to end brings up an OK button, and so does a film that can't
 * be made. From then on the button or the back key closes the layer, and the function handed to
 * show() is called.
 */
#include "battle/lessons/TimingExamples.h"

#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/scene/BackKeyExecuteStatus.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

TimingExamples* TimingExamples::show(engine::Node& screen, std::function<void()> done) {
    constexpr int kAboveAll = 20000;
    auto* const examples = engine::make<TimingExamples>(std::move(done));
    screen.addChild(examples, kAboveAll);
    return examples;
}

bool TimingExamples::init(std::function<void()> done) {
    if (!RZTouchStopLayer::init()) {
        return false;
    }
    m_done = std::move(done);
    setTouchPriority(TouchPriority::ABOVE_ALL);
    addBlackLayer();
    play(InTime);
    return true;
}

void TimingExamples::play(Example example) {
    if (m_film) {
        m_film->removeFromParent();
    }
    RZSSPlayer* const film =
        RZSSPlayer::create(example == InTime ? "tutorial_new_quest_tap_navi_perfect_anim.ssd"
                                             : "tutorial_new_quest_tap_navi_miss_1_anim.ssd",
                           1);
    // Stored before the check for null: the film before has just been removed, and the pointer to
    // it mustn't outlive it.
    m_film = film;
    if (!film) {
        // The other one may be missing, too.
        addButton();
        return;
    }
    film->setPosition(UtilityForKorvel::getGameWindowCenter());
    film->setCallbackForEndOfAnimation([this, example](engine::Node*) {
        addButton();
        play(example == InTime ? TooLate : InTime);
    });
    addChild(film);
}

void TimingExamples::addButton() {
    constexpr float kHeight = 95;
    if (m_button) {
        return;
    }
    RZCommonButton* const button =
        RZCommonButton::createMediumButton(rzresource::common::OK_STR.get());
    button->setPosition({UtilityForKorvel::getGameWindowCenter().x, kHeight});
    button->setCallback([this] { finish(); });
    // One below the layer's own priority, so that the layer doesn't take the button's touches.
    m_button = UtilityForLayout::packageCommonButton(button, TouchPriority::ABOVE_ALL - 1);
    addChild(m_button, 1);
}

void TimingExamples::keyBackClicked() {
    // Set even while there is no button: then the key counts as dealt with and closes nothing.
    BackKeyExecuteStatus::instance()->setIsDone(true);
    if (m_button) {
        finish();
    }
}

void TimingExamples::finish() {
    // Leaving the parent may drop the last other reference; this one keeps the layer, and m_done
    // in it, until the call is over.
    const engine::Ref<TimingExamples> kept = this;
    SoundManager::playTapSE();
    removeFromParent();
    m_done();
}
