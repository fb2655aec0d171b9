#pragma once

#include <cstdint>

struct HeldFigures {
    int64_t coins = 0;
    int64_t jewels = 0;
    // Of the board game.
    int64_t points = 0;
    int64_t stamina = 0;
};

// What the player has got, but hasn't seen yet: as long as this lives, the header shows so much
// less. Whoever takes a reply with gifts makes one of it, and lets go as the player sees them.
class HeldBack {
public:
    using Figures = HeldFigures;

    HeldBack() = default;
    explicit HeldBack(const Figures& figures) { hold(figures); }
    ~HeldBack() { letGo(); }
    HeldBack(const HeldBack&) = delete;
    HeldBack& operator=(const HeldBack&) = delete;

    void hold(const Figures& more);
    // So much of it is seen now.
    void letGo(const Figures& seen);
    void letGo() { letGo(m_figures); }

    static const Figures& all() { return s_all; }
    // Grows with each change.
    static int getRevision() { return s_revision; }

private:
    Figures m_figures;
    static inline Figures s_all;
    static inline int s_revision = 0;
};
