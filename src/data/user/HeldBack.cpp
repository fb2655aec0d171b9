/*
 * Books each figure twice, in the object and in the shared total, so that the total is the sum of
 * what the living objects still hold; each change also raises the revision.
 */
#include "data/user/HeldBack.h"

#include <algorithm>

namespace {

constexpr int64_t HeldBack::Figures::*kFigures[] = {
    &HeldBack::Figures::coins, &HeldBack::Figures::jewels, &HeldBack::Figures::points,
    &HeldBack::Figures::stamina};

}  // namespace

void HeldBack::hold(const Figures& more) {
    for (const auto figure : kFigures) {
        m_figures.*figure += more.*figure;
        s_all.*figure += more.*figure;
    }
    ++s_revision;
}

void HeldBack::letGo(const Figures& seen) {
    const Figures wanted = seen;  // which may be all
    for (const auto figure : kFigures) {
        // More seen than held takes only the rest: of 5 held and 8 seen, 5 go.
        const int64_t value = std::min(wanted.*figure, m_figures.*figure);
        m_figures.*figure -= value;
        s_all.*figure -= value;
    }
    ++s_revision;
}
