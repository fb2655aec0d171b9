#pragma once

#include "ui/scene/FullBox.h"
#include "ui/scene/RZNormalScene.h"

// Tells a player who has too many characters what he can't do, and how to make room. There is no
// way back but these.
class FullBoxScene : public RZNormalScene {
public:
    explicit FullBoxScene(FullBox full) : m_full(std::move(full)) {}

    void initAppearance() override;

private:
    void exchange();

    const FullBox m_full;
};
