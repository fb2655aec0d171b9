#pragma once

#include "data/arena/GrandPartyMatch.h"
#include "resources/HeldResources.h"
#include "ui/scene/RZNormalScene.h"

// A rival's three crews, as far as he shows them.
class PartyDetailScene : public RZNormalScene {
public:
    explicit PartyDetailScene(GrandPartyMatch match) : m_match(std::move(match)) {}

    void initAppearance() override;

protected:
    void backButtonPressed() override;

private:
    void show();

    const GrandPartyMatch m_match;
    HeldResources m_pictures;
};
