#pragma once

#include "data/arena/GrandPartyOutcome.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/StepQueue.h"

// After each fight of the grand party it reports that; the match goes on, or its verdict is shown.
class PartyResultScene : public RZNormalScene {
public:
    explicit PartyResultScene(GrandPartyMatch match) : m_match(std::move(match)) {}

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
    void showVerdict();
    bool hasWon() const;

    GrandPartyMatch m_match;
    GrandPartyOutcome m_outcome;
    HeldResources m_pictures;
    StepQueue m_steps;
    int m_frame = 0;
    bool m_isTapped = false;
    std::vector<engine::Node*> m_judgements;  // of both sides, fight by fight
};
