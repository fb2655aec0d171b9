#pragma once

#include <optional>

#include "scenes/story/StoryAnimations.h"
#include "scenes/story/StoryMessages.h"
#include "scenes/story/StoryMovie.h"
#include "scenes/story/StoryScript.h"
#include "scenes/story/StorySound.h"
#include "scenes/story/StoryStage.h"

namespace engine {
class Layer;
}
class RZMenu;

// The run of one story: command after command, until one has to be waited for. It shows everything
// in the layer, which outlives it.
class StoryPlay {
public:
    StoryPlay(engine::Layer& layer, std::string script);

    void update(float dt);
    bool hasEnded() const { return m_hasEnded; }

    // ---- the player ----
    // Turns the page, or shows at once what is left of it.
    void tap();
    bool isWaitingForTap() const { return m_untilTap != nullptr; }
    void turnPage();
    // What is left isn't played, but for an epilogue that the story may have.
    void skip();
    bool hasEpilogue() const { return m_epilogue.has_value(); }

    // ---- what commands work with ----
    StoryStage stage;
    StoryMessages messages;
    StoryAnimations animations;
    StoryMovie movie;
    StorySound sound;

    // For what the running command starts, which may take so long. In a block nothing is held up:
    // its end waits as long as the longest of its commands takes.
    StoryHold hold(float seconds);
    StoryHold hold() { return m_blockSeconds ? nullptr : m_command; }
    // For what takes an unknown time: a block waits for it, too.
    StoryHold holdInBlock() { return m_command; }
    void waitSeconds(float seconds);
    void waitForTap() { m_untilTap = m_command; }
    void beginBlock() { m_blockSeconds = 0; }
    void endBlock();
    // By the code of who speaks.
    int layerOf(int code) const { return messages.layerOf(StoryStage::slotOf(code)); }
    void say(int code, StoryMessages::Message message);
    void showSkipButton(int mode);
    // Notes the running command as the epilogue; true when a skip has led to it.
    bool reachEpilogue();

private:
    void step();
    void end();

    engine::Layer& m_layer;
    StoryScript m_script;
    size_t m_commandPosition = 0;
    bool m_hasEnded = false;
    bool m_isSkipped = false;
    std::optional<size_t> m_epilogue;  // where it stands, once the story has passed it

    StoryHold m_command;                     // while one runs
    std::weak_ptr<const void> m_waitingFor;  // what the last one has left behind
    StoryHold m_untilTap;
    StoryHold m_untilTime;
    float m_secondsLeft = 0;
    std::optional<float> m_blockSeconds;  // while a block is open

    RZMenu* m_skipButton = nullptr;  // a child of the layer
};
