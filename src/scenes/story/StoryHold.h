#pragma once

#include <functional>
#include <memory>

#include "engine/Actions.h"

// What a story waits for. Everything that a command has started holds the same one, and the story
// goes on when the last has let go of it: at its end, or because it was stopped or removed. An
// empty one holds up nobody.
using StoryHold = std::shared_ptr<const void>;

// The action, holding the story up until it has ended.
inline engine::IntervalAction* holding(engine::IntervalAction* action, const StoryHold& hold) {
    return engine::Sequence::create({action, engine::Call::create([hold] {})});
}
