#pragma once

#include "data/growth/Evolution.h"
#include "ui/character/DetailBoard.h"
#include "ui/widgets/ScrolledButtons.h"

// One way in which a character can evolve: the result, the materials and the price.
class EvolutionPage : public DetailBoard {
public:
    using Record = std::shared_ptr<const CharacterDataDetail>;
    struct Events {
        std::function<void(const CharacterDataLite& character)> lookAt;  // one of the player's
        std::function<void(const Record& result)> lookAtResult;
        std::function<void(int characterId)> guide;  // to where a material is to be had
    };

    // Its buttons are those of the pager in which it lies, so that it can be drawn from anywhere.
    static EvolutionPage* create(const Record& base, const EvolutionPattern& pattern,
                                 const Events& events, ScrolledButtons& buttons);
    bool init(const Record& base, const EvolutionPattern& pattern, const Events& events,
              ScrolledButtons& buttons);
    using DetailBoard::init;

private:
    void addResult(const CharacterDataDetail& base, const EvolutionPattern& pattern);
    void addSlots();
    void addMaterial(size_t slot, const EvolutionPattern::Material& material);

    Events m_events;
    ScrolledButtons* m_buttons = nullptr;  // the screen's
    Record m_after;
};
