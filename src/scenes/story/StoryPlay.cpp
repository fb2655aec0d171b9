/*
 * Runs a story's script on a layer, command by command. Each command gets a token, m_command,
 * which whatever it starts may copy as its hold; m_waitingFor only watches it, and step() runs the
 * next command once no copy is left. update() calls step() last, so a hold freed by time,
 * messages, movie or sound counts in the same frame. Taps and skips run no commands themselves;
 * the script moves on with the next update().
 */
#include "scenes/story/StoryPlay.h"

#include <algorithm>
#include <utility>

#include "engine/Layer.h"
#include "scenes/story/ScriptLayer.h"
#include "scenes/story/StoryCommands.h"
#include "scenes/story/StorySkipButton.h"
#include "sound/SoundManager.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace {

constexpr float OPENING_SECONDS = 0.7f;
constexpr int DEPTH_OF_SKIP_BUTTON = 253;
constexpr int SKIP_TOUCH_PRIORITY = ScriptLayer::TOUCH_PRIORITY - 1;

}  // namespace

StoryPlay::StoryPlay(engine::Layer& layer, std::string script)
    : stage(layer),
      messages(layer),
      animations(layer),
      movie(layer),
      sound(layer),
      m_layer(layer),
      m_script(std::move(script)) {
    m_skipButton = createStorySkipButton([this] { skip(); }, SKIP_TOUCH_PRIORITY);
    if (m_skipButton) {
        m_skipButton->setVisible(false);
        layer.addChild(m_skipButton, DEPTH_OF_SKIP_BUTTON);
    }
    // No command runs yet, so a token is made by hand for waitSeconds() to keep; the first command
    // comes after 0.7 s.
    m_command = std::make_shared<char>();
    m_waitingFor = m_command;
    waitSeconds(OPENING_SECONDS);
    m_command = nullptr;
}

void StoryPlay::update(float dt) {
    if (m_hasEnded) {
        return;
    }
    m_secondsLeft -= dt;
    if (m_secondsLeft <= 0) {
        m_untilTime = nullptr;
    }
    if (StoryHold finished = messages.update()) {
        m_untilTap = std::move(finished);
    }
    movie.update();
    sound.update();
    step();
}

void StoryPlay::step() {
    while (!m_hasEnded && m_waitingFor.expired()) {
        // A skipped story goes back to its epilogue once, as running it there resets m_epilogue;
        // without one it ends here.
        if (m_isSkipped && !m_epilogue) {
            end();
            return;
        }
        if (m_isSkipped) {
            m_script.setPosition(*m_epilogue);
        }
        m_commandPosition = m_script.getPosition();
        const std::optional<StoryCommand> command = m_script.next();
        if (!command) {
            end();
            return;
        }
        m_command = std::make_shared<char>();
        m_waitingFor = m_command;
        STORY_COMMANDS[command->code].run(*this, command->numbers, command->texts);
        // Otherwise the play itself would keep the token alive. If the command gave no copy away,
        // the loop goes on in the same frame.
        m_command = nullptr;
    }
}

void StoryPlay::end() {
    sound.end();
    m_layer.removeAllChildren();
    m_hasEnded = true;
}

void StoryPlay::tap() {
    if (m_hasEnded) {
        return;
    }
    if (m_untilTap) {
        turnPage();
    } else {
        messages.hurry();
        sound.fadeVoice();
    }
}

void StoryPlay::turnPage() {
    m_untilTap = nullptr;
    messages.hideMark();
    sound.fadeVoice();
}

void StoryPlay::skip() {
    if (m_hasEnded || m_isSkipped) {
        return;
    }
    SoundManager::playTapSE();
    m_isSkipped = true;
    m_skipButton->setVisible(false);
    // Whatever still runs holds nothing up any longer.
    m_waitingFor.reset();
    m_untilTap = m_untilTime = nullptr;
    m_blockSeconds.reset();
}

// The first call notes where the running command begins, so that step() can read it again; the
// second forgets the place and answers true.
bool StoryPlay::reachEpilogue() {
    if (!m_epilogue) {
        m_epilogue = m_commandPosition;
        return false;
    }
    m_epilogue.reset();
    return true;
}

// A block keeps its longest time: 0.5 and then 0.3 leave 0.5. Outside a block the seconds have no
// effect.
StoryHold StoryPlay::hold(float seconds) {
    if (m_blockSeconds) {
        m_blockSeconds = std::max(*m_blockSeconds, seconds);
    }
    return hold();
}

void StoryPlay::waitSeconds(float seconds) {
    if (StoryHold held = hold(seconds)) {
        m_untilTime = std::move(held);
        m_secondsLeft = seconds;
    }
}

void StoryPlay::endBlock() {
    // The block is closed first, or waitSeconds() would count towards it again.
    const float seconds = std::exchange(m_blockSeconds, std::nullopt).value_or(0);
    waitSeconds(seconds);
}

void StoryPlay::say(int code, StoryMessages::Message message) {
    message.layer = layerOf(code);
    if (!message.isPassing) {
        // Uses the token directly, without hold(). If the speaker has no layer, show() drops it
        // and nothing waits.
        message.hold = m_command;
    }
    messages.show(std::move(message));
}

void StoryPlay::showSkipButton(int mode) {
    constexpr int ON_ITS_SIDE = 2;
    if (!m_skipButton || m_isSkipped) {
        return;
    }
    m_skipButton->setVisible(mode != 0);
    if (mode == ON_ITS_SIDE) {
        engine::Node* const button = m_skipButton->getChildren().front();
        button->setRotation(90);
        button->setPosition({320, 5});
    }
}
