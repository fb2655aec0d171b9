#pragma once

#include <algorithm>
#include <array>
#include <initializer_list>
#include <memory>
#include <span>

namespace Quest {

// What the director may have to wait for.
enum class Wait {
    Story,
    Fade,
    Tip,
    Title,
    Message,     // cut-ins with a text, and speech
    Intro,       // wave number, boss warning
    Scroll,      // the background, while it moves on to the next wave
    Entrance,    // allies who run on, enemies who appear
    Drop,        // an item on its way to the menu
    PartyBar,    // the party's bar, and all that flies to it
    Total,       // the turn's totals
    TurnDamage,  // whatever hurts at a turn's end
    Skill,       // a presentation or cut-in
    SkillHit,    // a hit that a skill waits for
    Supporter,
    Resist,    // a chip that shows a resist
    Choice,    // a popup or panel in which the player chooses
    Exchange,  // two captains who change places
    Change,    // a jump, a change of character or form
    Fortress,
    Clash,
    Guts,   // a captain who stands up again
    Slots,  // those of the player's chips, while they are drawn
    Menu,
    Help,
    Count,
};

// Whoever is waited for takes a hold and keeps it as long as he must be waited for; it ends with
// him, however he ends.
class Waits {
    struct GiveBack {
        void operator()(int* count) const { --*count; }
    };

public:
    using Hold = std::unique_ptr<int, GiveBack>;

    [[nodiscard]] Hold hold(Wait wait) {
        int& count = m_counts[static_cast<size_t>(wait)];
        ++count;
        return Hold(&count);
    }

    bool any(std::initializer_list<Wait> waits) const {
        return any(std::span(waits.begin(), waits.size()));
    }
    bool any(std::span<const Wait> waits) const {
        return std::any_of(waits.begin(), waits.end(),
                           [this](Wait wait) { return m_counts[static_cast<size_t>(wait)] > 0; });
    }

private:
    std::array<int, static_cast<size_t>(Wait::Count)> m_counts{};
};

}  // namespace Quest
