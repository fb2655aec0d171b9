#pragma once

#include <string>
#include <vector>

#include "db/master/MstRunGame.h"
#include "framework/json/JsonText.h"

// The courses of the run mini-game.
class MstRunGameModel : public masterdb9::MstRunGame {
public:
    using MstRunGame::MstRunGame;

    // What the names of its background's resources begin with.
    std::vector<std::string> getBackgroundPrefixes() const {
        return rizud::alt_json::readTexts(backgroundPrefixsJson);
    }
};
