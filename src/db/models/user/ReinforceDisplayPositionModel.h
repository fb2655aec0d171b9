/*
 * Keeps the page and position at which character lists were left, in static members that the whole
 * application shares. Nothing is written to a store, so a restart begins again with page 0 and
 * position 1.
 */
#pragma once

#include <cstddef>

// Where the character lists stood, so that they open there again while the application runs.
struct ReinforceDisplayPositionModel {
    // Page and position are set together, since a position only makes sense on the page it was
    // taken from.
    static void setBasePageAndPosition(size_t page, float position) {
        s_basePage = page;
        s_basePosition = position;
    }
    static void setMaterialPageAndPosition(size_t page, float position) {
        s_materialPage = page;
        s_materialPosition = position;
    }
    static void setLogbookPageAndPosition(size_t page, float position) {
        s_logbookPage = page;
        s_logbookPosition = position;
    }
    static void setEventPosition(float position) { s_eventPosition = position; }

    static inline size_t s_basePage = 0;
    static inline float s_basePosition = 1;
    static inline size_t s_materialPage = 0;
    static inline float s_materialPosition = 1;
    static inline size_t s_logbookPage = 0;
    static inline float s_logbookPosition = 1;
    static inline float s_eventPosition = 1;
};
