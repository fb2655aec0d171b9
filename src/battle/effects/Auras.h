#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "battle/elements/BaseScreenElement.h"
#include "battle/run/Waits.h"

class RZSSPlayer;

namespace Quest {

class Actor;
class CharacterScElm;

// What all the characters wear as long as they are in certain states. It follows them. Auras.cpp
// lists what there is.
class Auras : public BaseScreenElement {
public:
    static constexpr size_t KINDS = 10;

    explicit Auras(BattleRun& run) : BaseScreenElement(run) {}
    ~Auras() override;

    void tick() override;

private:
    struct Worn {
        std::string file;
        // Null while there is nothing to show.
        RZSSPlayer* player = nullptr;
        int round = 0;
        std::vector<Waits::Hold> holds;
    };
    using Wardrobe = std::array<Worn, KINDS>;

    void update(const CharacterScElm& character, size_t kind, Worn& worn);

    std::map<const CharacterScElm*, Wardrobe> m_worn;
};

// What a shadow and all that lies around a character are scaled by.
float auraScaleOf(const Actor& actor);

}  // namespace Quest
