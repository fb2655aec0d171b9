#pragma once

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/Node.h"
#include "scenes/map/SelectionStrip.h"

// The menus of a map, each over that which it was opened from. The last one is seen, as a strip.
// What lies in them, and what opens, is up to the screen.
template <class Entry>
class MenuLevels {
public:
    struct Level {
        std::string title;
        std::vector<Entry> entries;
        size_t current = 0;
        const rzlayout::Layout* frame = nullptr;  // null for the screen's usual one
    };
    struct Listener {
        std::function<SelectionStrip::Entry(const Entry&)> draw;
        std::function<void(const Entry&)> moved;
        std::function<void(const Entry&)> chosen;
        // All that lay in it is over.
        std::function<void()> emptied;
    };

    void begin(Level first) {
        m_levels.clear();
        open(std::move(first));
    }
    void open(Level level) { m_levels.push_back(std::move(level)); }
    void close() { m_levels.pop_back(); }
    void closeAll() { m_levels.erase(m_levels.begin() + 1, m_levels.end()); }

    bool isOpened() const { return m_levels.size() > 1; }
    Level& last() { return m_levels.back(); }
    // What is in the frame of the first menu, also while others lie over it.
    const Entry& chosenFirst() const { return m_levels.front().entries[m_levels.front().current]; }
    // Null until a menu is shown that has something.
    SelectionStrip* getStrip() const { return m_strip; }

    // Brings what is looked for into the frame, through all that "opened" opens.
    void goTo(const std::function<bool(const Entry&)>& holds,
              const std::function<std::optional<Level>(const Entry&)>& opened) {
        while (true) {
            const auto found = std::ranges::find_if(last().entries, holds);
            if (found == last().entries.end()) {
                return;
            }
            last().current = static_cast<size_t>(found - last().entries.begin());
            std::optional<Level> next = opened(*found);
            if (!next) {
                return;
            }
            open(std::move(*next));
        }
    }

    void hide() {
        if (SelectionStrip* const strip = std::exchange(m_strip, nullptr)) {
            strip->removeFromParent();
        }
    }

    // The last menu, which has something.
    void show(engine::Node& parent, int depth, Listener listener, SelectionStrip::Base base) {
        hide();
        std::vector<SelectionStrip::Entry> entries;
        for (const Entry& entry : last().entries) {
            entries.push_back(listener.draw(entry));
        }
        const auto move = [this, moved = std::move(listener.moved)](size_t index) {
            last().current = index;
            moved(last().entries[index]);
        };
        m_strip = SelectionStrip::create(
            std::move(entries), last().current,
            {.moved = move,
             .chosen = [this, chosen = std::move(listener.chosen)](
                           size_t index) { chosen(Entry(last().entries[index])); },
             .ended =
                 [this, move](size_t index) {
                     last().entries.erase(last().entries.begin() +
                                          static_cast<std::ptrdiff_t>(index));
                     if (!last().entries.empty()) {
                         move(m_strip->getCurrent());
                     }
                 },
             .emptied = std::move(listener.emptied)},
            {.picture = last().frame ? *last().frame : base.picture, .lower = base.lower});
        parent.addChild(m_strip, depth);
        move(last().current);
    }

private:
    std::vector<Level> m_levels;
    SelectionStrip* m_strip = nullptr;  // a child of the screen's layer
};
