#pragma once

#include "data/arena/GrandPartyOutcome.h"
#include "resources/HeldResources.h"
#include "scenes/arena/MatchResultScene.h"

class RZLabelAtlas;

// After each fight of the grand party it reports that; the match goes on, or its verdict is shown.
class PartyResultScene : public MatchResultScene {
public:
    // Whether the report has gone out before.
    explicit PartyResultScene(GrandPartyMatch match, bool isRepeated = false)
        : m_match(std::move(match)), m_isRepeated(isRepeated) {}

    void initAppearance() override;

private:
    void report();
    void keepOrder();
    void loadPictures();
    void show();
    engine::Node* addSide(bool isOwn);
    void addWins(engine::Node& box, bool isOwn);
    void showVerdict();
    void celebrate();
    bool hasWon() const;

    GrandPartyMatch m_match;
    const bool m_isRepeated;
    GrandPartyOutcome m_outcome;
    HeldResources m_pictures;
    std::vector<engine::Node*> m_judgements;  // of both sides, fight by fight
    engine::Node* m_ownPlate = nullptr;       // the player's frame, and on it his wins
    RZLabelAtlas* m_ownWins = nullptr;
};
