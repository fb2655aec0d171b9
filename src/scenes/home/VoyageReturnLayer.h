#pragma once

#include <string>

#include "ui/frame/FooterPanel.h"

// Offers to go on with the voyage of the board game that is under way. Who doesn't want to keeps
// it.
class VoyageReturnLayer : public FooterPanel {
public:
    static FooterOverlay* create(FooterMenu& footer);
    bool init(FooterMenu& footer);
    using FooterPanel::init;

    // Names the area, if it is known.
    static std::string getQuestion();
};
