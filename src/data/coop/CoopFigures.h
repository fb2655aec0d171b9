#pragma once

#include <optional>

class CharacterDataDetail;
class Deck;

// The figures of the character who leads both players: those of his kind and level, and what he was
// raised by for that.
struct CoopFigures {
    int health = 0;
    int attack = 0;
    int restoration = 0;
};
// Of the form that leads, and of the whole, which has grown. Nothing for an unknown kind.
std::optional<CoopFigures> getCoopFigures(const CharacterDataDetail& shown,
                                          const CharacterDataDetail& whole);
// As if he had been raised by "plus".
std::optional<CoopFigures> getCoopFigures(const CharacterDataDetail& shown,
                                          const CharacterDataDetail& whole,
                                          const CoopFigures& plus);

// Of a crew for two.
struct CoopCrewSums {
    int health = 0;
    int restoration = 0;
};
CoopCrewSums sumForTwo(const Deck& crew);
