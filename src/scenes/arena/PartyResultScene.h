#pragma once

#include "data/arena/GrandPartyOutcome.h"
#include "resources/HeldResources.h"
#include "ui/elements/ShakeNode.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/StepQueue.h"

class RZLabelAtlas;

// After each fight of the grand party it reports that; the match goes on, or its verdict is shown.
class PartyResultScene : public RZNormalScene {
public:
    // Whether the report has gone out before.
    explicit PartyResultScene(GrandPartyMatch match, bool isRepeated = false)
        : m_match(std::move(match)), m_isRepeated(isRepeated) {}

    void initAppearance() override;
    void update(float dt) override;
    bool ccTouchBegan(engine::Touch*) override { return true; }
    void ccTouchEnded(engine::Touch*) override { m_isTapped = true; }

private:
    void report();
    void keepOrder();
    void loadPictures();
    void show();
    engine::Node* addSide(bool isOwn);
    void addWins(engine::Node& box, bool isOwn);
    void showVerdict();
    void celebrate();
    void addPrompt();
    void playMusic();
    bool hasWon() const;

    GrandPartyMatch m_match;
    const bool m_isRepeated;
    GrandPartyOutcome m_outcome;
    HeldResources m_pictures;
    StepQueue m_steps;
    ShakeNode m_shake;
    int m_frame = 0;
    bool m_isTapped = false;
    std::vector<engine::Node*> m_judgements;  // of both sides, fight by fight
    engine::Node* m_ownPlate = nullptr;       // the player's frame, and on it his wins
    RZLabelAtlas* m_ownWins = nullptr;
};
