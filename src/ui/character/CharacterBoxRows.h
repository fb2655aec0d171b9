#pragma once

#include "ui/character/CharacterGrid.h"

class CharacterListing;
struct ReinforceContext;
namespace engine {
class EditBoxDelegate;
}

// What stands between the icons of a page: the field in which names are searched, and the bars of a
// list in two parts.
struct CharacterBoxRows {
    const CharacterListing& listing;
    size_t page = 0;
    // The power-up whose materials come first.
    const ReinforceContext* growth = nullptr;
    std::function<void()> guide = {};
    // Hears of a searched name.
    engine::EditBoxDelegate* searcher = nullptr;
    std::function<void()> clearSearch = {};

    void addTo(CharacterGrid::Options& options) const;

private:
    void addSearch(CharacterGrid::Options& options) const;
    void addFirstBar(CharacterGrid::Options& options) const;
    void addSecondBar(CharacterGrid::Options& options) const;
};
