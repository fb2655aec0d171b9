#pragma once

#include <array>
#include <functional>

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

    // Whether he still has his place: somebody else may have been called to it.
    bool holds(const Actor& actor) const { return at(actor.originalSlotIndex) == &actor; }

    // Takes a function of an Actor&; empty places are left out.
    template <class Visit>
    void each(const Visit& visit) {
        for (const auto& actor : m_actors) {
            if (actor) {
                visit(*actor);
            }
        }
    }
    template <class Visit>
    void each(const Visit& visit) const {
        for (const auto& actor : m_actors) {
            if (actor) {
                visit(std::as_const(*actor));
            }
        }
    }
    // The first that passes. A test is a function of a const Actor&, also a member.
    template <class Test>
    Actor* find(const Test& test) {
        return const_cast<Actor*>(std::as_const(*this).find(test));
    }
    template <class Test>
    const Actor* find(const Test& test) const {
        for (const auto& actor : m_actors) {
            if (actor && std::invoke(test, std::as_const(*actor))) {
                return actor.get();
            }
        }
        return nullptr;
    }
    template <class Test>
    int count(const Test& test) const {
        int count = 0;
        for (const auto& actor : m_actors) {
            count += actor && std::invoke(test, std::as_const(*actor));
        }
        return count;
    }
    template <class Test>
    bool all(const Test& test) const {
        return !find(std::not_fn(test));
    }
    // Where a newcomer goes: to the place of who has fallen where he comes and leaves nothing, else
    // to the first that is empty; -1 for none.
    int placeFor(int column, int row) const;

private:
    static bool isPlace(int place) { return place >= 0 && place < PLACES; }

    std::array<engine::Ref<Actor>, PLACES> m_actors;
};

}  // namespace Quest
