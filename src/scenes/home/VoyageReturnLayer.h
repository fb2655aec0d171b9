#pragma once

#include <string>

#include "ui/frame/FooterPanel.h"

// Offers to go on with the voyage of the board game that is under way. A player who declines can
// still do so later.
class VoyageReturnLayer : public FooterPanel {
public:
    static FooterOverlay* create(FooterMenu& footer);
    bool init(FooterMenu& footer);
    using FooterPanel::init;

    // Names the area, if it is known.
    static std::string getQuestion();
};
