#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "data/character/CharacterDataLite.h"
#include "framework/core/FastDelegate.h"

// A list of characters. Several share the records, which therefore never change.
using LiteCharacterList = std::vector<std::shared_ptr<const CharacterDataLite>>;

// The player's characters in memory. Reading thousands of them takes longer than a frame, so that
// goes on in slices from the login on; later only those are read again that have changed.
class CharacterBox {
public:
    static void startLoading();
    // Calls back once all are there, and hurries until then.
    static void waitUntilLoaded(FastDelegate0 done);
    static bool isLoaded();
    // Loading pauses during fights.
    static void pauseLoading(bool isPaused);
    // For when the player's whole table of characters was replaced.
    static void clear();

    // As many as there are so far, in the order of the table; a list of one's own, which stays as
    // it is when characters come and go.
    static LiteCharacterList all();
    // Null when the player doesn't have it, or when it isn't there yet.
    static std::shared_ptr<const CharacterDataLite> find(uint64_t userCharacterId);
    // Has rows read again that were written or deleted.
    static void update(const std::vector<uint64_t>& userCharacterIds);

    // Whether the server was asked for the character since the login.
    static bool isSync(uint64_t userCharacterId);
    static void setSync(uint64_t userCharacterId);
};
