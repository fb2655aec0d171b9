#pragma once

#include <functional>
#include <string>
#include <vector>

#include "data/boardgame/BoardAreas.h"
#include "ui/widgets/RZTouchStopLayer.h"

// A boss waits for the player: who he is, what beating him brings, and what can be done. It lies
// over the board, but under the button for the pause.
class BoardOffer : public RZTouchStopLayer {
public:
    struct Button {
        std::string text;
        std::function<void()> action;
    };
    struct Content {
        BoardBoss boss;
        int64_t points = 0;  // 0 for none
        int lapLevel = 0;    // 0 for none
        std::string message;
        std::vector<Button> buttons;
        std::function<void()> showHelp = {};
        std::function<void()> showQuest = {};
    };
    static BoardOffer* create(const Content& content);
    bool init(const Content& content);
    using RZTouchStopLayer::init;

private:
    void addBoss(const Content& content);
    void addTexts(const Content& content);
    void addButtons(const Content& content);

    engine::Node* m_window = nullptr;  // a child
};
