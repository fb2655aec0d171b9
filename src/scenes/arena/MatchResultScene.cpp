/*
 * Plays the music, shows the prompts and runs the queued steps that result screens share. The
 * steps are queued first and begin() then turns on touches and updates. From then on update()
 * moves the queue once a frame and hands it the tap that ccTouchEnded() noted.
 */
#include "scenes/arena/MatchResultScene.h"

#include <utility>

#include "engine/Actions.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/After.h"
#include "ui/elements/Parts.h"

void MatchResultScene::playMusic(bool isWon) {
    constexpr float kWon = 3.384082f;
    constexpr float kLost = 3.936961f;
    SoundManager::stopBGM();
    SoundManager::playSE(isWon ? "se_pirates_battle_win.ogg" : "se_pirates_battle_lose.ogg");
    // The background music, stopped above, starts again after about 3.4 seconds for a win and 3.9
    // for a loss.
    after(this, isWon ? kWon : kLost, [isWon] {
        SoundManager::playBGM(isWon ? "bgm_zurovez_eraro_result_win.ogg"
                                    : "bgm_zurovez_eraro_result_lose.ogg");
    });
}

engine::Sprite* MatchResultScene::addPrompt(const std::string& picture, float height) {
    constexpr float kCenter = 160;
    constexpr float kDuration = 0.4f;
    engine::Sprite* const prompt = addPicture(*getBaseLayer(), picture, {kCenter, height}, 3);
    prompt->setOpacity(0);
    prompt->runAction(engine::FadeTo::create(kDuration, 255));
    return prompt;
}

void MatchResultScene::begin() {
    setTouchMode(engine::TouchMode::OneByOne);
    setTouchEnabled(true);
    scheduleUpdate();
}

void MatchResultScene::waitFrames(int frames) {
    // The count goes up before it is compared, so waitFrames(3) is over at the third check.
    m_steps.add({.begin = [this] { m_frame = 0; },
                 .isOver = [this, frames](bool) { return ++m_frame >= frames; }});
}

void MatchResultScene::shake() {
    m_steps.add({.begin = [this] {
        m_shake.start(
            getBaseLayer(),
            {.type = ShakeType::RandomAlternate, .durations = {6}, .width = 12, .height = 12});
    }});
}

void MatchResultScene::awaitTap(std::function<void()> then) {
    m_steps.add({.begin = [this] { m_isTapped = false; },
                 .isOver = [](bool isTapped) { return isTapped; }});
    m_steps.add({.begin = [then = std::move(then)] {
        SoundManager::playTapSE();
        then();
    }});
}

void MatchResultScene::update(float) {
    m_shake.tick();
    // Reading the tap also clears it, so one tap is passed on in a single update.
    m_steps.update(std::exchange(m_isTapped, false));
}
