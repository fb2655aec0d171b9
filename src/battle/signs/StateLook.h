#pragma once

#include <string>
#include <vector>

#include "battle/data/Codes.h"
#include "battle/data/StateKind.h"
#include "engine/Geometry.h"
#include "ui/animation/RZSSPlayer.h"

namespace Quest {

struct AbnormalState;

// An animation, and what it shows in place of its own pictures.
struct SignFile {
    std::string file;
    RZSSTextureChangeData changes = {};
};

// A state's icon: as it comes, and as it stays. Some are about several things and show one after
// the other: the step counts them.
struct StateLook {
    SignFile coming;
    SignFile staying;
};
StateLook lookOf(const AbnormalState& state, size_t step = 0);

// What lies over the icon and tells whom or what the state is about.
struct StateMark {
    SignFile sign;
    // Above the icon.
    int depth = 12;
    engine::Point shift = {};
    float rotation = 0;
    float scale = 1;
    // It plays with each round of the icon; others stop at their end.
    bool repeats = false;
};
std::vector<StateMark> marksOf(const AbnormalState& state, size_t step = 0);

// How many things the icon or its marks show one after the other.
size_t stepsOf(const AbnormalState& state);
// Another number when the icon has to be made anew.
size_t subjectOf(const AbnormalState& state);
// The picture that stands for the state in texts; empty for many.
std::string stillLookOf(const AbnormalState& state);
// The icon that another state shows for this one.
std::string smallLookOf(StateKind state);
// As files call slots and attributes; the first attribute stands for all.
const char* wordOf(Slot slot);
const char* wordOf(Attribute attribute);

}  // namespace Quest
