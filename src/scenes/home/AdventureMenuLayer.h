#pragma once

#include <vector>

#include "ui/frame/FooterPanel.h"

class AdventureKey;
class AdventurePagerView;

// The footer's menu of all that can be played: the story, the events, the trail, and three keys for
// what is there only at times.
class AdventureMenuLayer : public FooterPanel {
public:
    static FooterOverlay* create(FooterMenu& footer);
    bool init(FooterMenu& footer);
    using FooterPanel::init;

    // The way to where the story goes on.
    engine::Node* getStoryButton() const;

    void willOpen() override;
    // Opens what the player has come far enough for.
    void hasOpened() override;

private:
    void addStory();
    void addEvents();
    void addTrail();
    void addKeys();
    void addBalloon(const rzlayout::Layout& layout);
    void pressKey(AdventureKey& key);
    void goToBoardGame();
    void openMap(int areaId);

    int m_newVoyageAreaId = 0;
    // Children.
    std::vector<AdventureKey*> m_keys;
    AdventurePagerView* m_pager = nullptr;
    RZMenu* m_story = nullptr;
};
