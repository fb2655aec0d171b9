#pragma once

#include "data/growth/ResultSteps.h"
#include "ui/animation/RZSSPlayer.h"

// How levels and the like are told of that a power-up has raised: a text, and over it a film with
// the figures of each.
struct RiseFilms {
    const char* text;
    // The text's mark from which the figures are shown.
    const char* mark;
    const char* number;
    // At this mark of the last film the text goes on. Without it the text doesn't wait.
    const char* lastMark = nullptr;
    // One entry for each film.
    std::vector<RZSSTextureChangeData> numbers = {};

    static RiseFilms of(const ResultStep& step);
};
