#pragma once

#include "ui/character/DetailBoard.h"

// What an automatic power-up has made of somebody; higher numbers are yellow.
class GrownBoard : public DetailBoard {
public:
    using Record = std::shared_ptr<const CharacterDataDetail>;

    static GrownBoard* create(const Record& before, const Record& after);
    bool init(const Record& before, const Record& after);
    using DetailBoard::init;
};
