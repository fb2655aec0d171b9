#pragma once

#include <optional>

class CharacterDataDetail;
class Deck;

// What somebody is like who leads both players: figures of his kind and level, to which a few of
// his own add.
struct CoopFigures {
    int health = 0;
    int attack = 0;
    int restoration = 0;
};
// The shown form of a character, and the whole, which has grown. Nothing for an unknown kind.
std::optional<CoopFigures> getCoopFigures(const CharacterDataDetail& shown,
                                          const CharacterDataDetail& whole);
// For one who has been raised so far.
std::optional<CoopFigures> getCoopFigures(const CharacterDataDetail& shown,
                                          const CharacterDataDetail& whole,
                                          const CoopFigures& plus);

// Of a crew for two.
struct CoopCrewSums {
    int health = 0;
    int restoration = 0;
};
CoopCrewSums sumForTwo(const Deck& crew);
