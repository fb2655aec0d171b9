#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/widgets/RZTouchStopLayer.h"

class RZTextArea;

// What a character has to say about a part of the game that is locked, or has just opened: a tap
// leads from one text to the next, and after the last one the balloon goes and calls.
class TutorialLockUnlockMessageBalloon : public RZTouchStopLayer {
public:
    // Null without anything to say; that calls at once.
    static TutorialLockUnlockMessageBalloon* create(const std::vector<std::string>& messages,
                                                    std::function<void()> finished, int priority,
                                                    const engine::Point& textOffset = {});

    bool init(const std::vector<std::string>& messages, std::function<void()> finished,
              int priority, const engine::Point& textOffset);
    using RZTouchStopLayer::init;

    // The key is taken and does nothing.
    void keyBackClicked() override;

private:
    void updateProgress();

    std::vector<std::string> m_messages;
    size_t m_next = 0;
    std::function<void()> m_finished;
    engine::Point m_textOffset;
    RZTextArea* m_text = nullptr;  // a child
};
