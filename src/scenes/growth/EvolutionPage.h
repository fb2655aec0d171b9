#pragma once

#include "data/character/Evolution.h"
#include "ui/character/DetailBoard.h"

// One way in which a character can evolve: the result, the materials and the price.
class EvolutionPage : public DetailBoard {
public:
    using Record = std::shared_ptr<const CharacterDataDetail>;
    struct Events {
        std::function<void(const CharacterDataLite& character)> lookAt;  // of the player's own
        std::function<void(const Record& result)> lookAtResult;
        std::function<void(int characterId)> guide;  // to where a material is to be had
    };

    static EvolutionPage* create(const Record& base, const EvolutionPattern& pattern,
                                 Events events);
    bool init(const Record& base, const EvolutionPattern& pattern, Events events);
    using DetailBoard::init;

private:
    void addResult(const CharacterDataDetail& base, const EvolutionPattern& pattern);
    void addSlots();
    void addMaterial(size_t slot, const EvolutionPattern::Material& material);

    Events m_events;
    Record m_after;
};
