#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "db/models/master/home/MstUnlockLevelModel.h"
#include "ui/widgets/RZTouchStopLayer.h"

// A locked part of the game, as a screen or menu shows it.
struct ContentOpening {
    MstUnlockLevelModel::UNLOCK_CATEGORY category;
    // Brings the lock into view; null when it has gone.
    std::function<engine::Node*()> findLock;
    std::function<void()> open;
    // In place of what the master data has to say.
    std::vector<std::string> speech = {};
    // Stands before the speech.
    std::function<engine::Node*()> highlight = {};
};

// Opens what the player has just come far enough for, one after the other: the lock breaks, a
// character speaks of it, and the server is told. Touches and the back key wait meanwhile.
class ContentOpeningLayer : public RZTouchStopLayer {
public:
    // Above all else in the parent. Null, after the call, when nothing of it is news.
    static ContentOpeningLayer* show(engine::Node* parent, std::vector<ContentOpening> contents,
                                     std::function<void()> done = {});

    void keyBackClicked() override;

private:
    void showNext();
    void opened();
    void report();

    std::deque<ContentOpening> m_contents;
    std::function<void()> m_done;
};
