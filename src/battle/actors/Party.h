#pragma once

#include <array>

#include "battle/actors/Actor.h"

namespace Quest {

// The six places of a team, some of them empty. A place outside 0 to 5 holds nobody.
class Party {
public:
    static constexpr int PLACES = 6;

    Actor* at(int place) { return isPlace(place) ? m_actors[place].get() : nullptr; }
    const Actor* at(int place) const { return isPlace(place) ? m_actors[place].get() : nullptr; }
    void set(int place, engine::Ref<Actor> actor) {
        if (isPlace(place)) {
            m_actors[place] = std::move(actor);
        }
    }

private:
    static bool isPlace(int place) { return place >= 0 && place < PLACES; }

    std::array<engine::Ref<Actor>, PLACES> m_actors;
};

}  // namespace Quest
