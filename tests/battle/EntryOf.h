#pragma once

#include <utility>

#include "battle/data/Arguments.h"

namespace Quest {

// An effect or a condition, as a quest's answer would bring it.
template <class Entry>
Entry entryOf(int type, Arguments::Texts texts) {
    Entry entry;
    entry.type = type;
    entry.args = Arguments(std::move(texts));
    return entry;
}

}  // namespace Quest
