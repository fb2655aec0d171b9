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
        // What stands around the icons, and before them; they may make none.
        std::function<engine::Node*()> createGround = {};
        std::function<engine::Node*()> createButton = {};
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

    // What was opened slides away when it closes.
    void hide() {
        if (SelectionStrip* const strip = std::exchange(m_strip, nullptr)) {
            m_levels.size() < m_shownLevels ? strip->leaveForGood() : strip->removeFromParent();
        }
        m_shownLevels = m_levels.size();
    }

    // The last menu, which has something.
    void show(engine::Node& parent, int depth, Listener listener,
              const SelectionStrip::Base& base) {
        hide();
        const auto drawAll = [&listener](const Level& level) {
            std::vector<SelectionStrip::Entry> drawn;
            for (const Entry& entry : level.entries) {
                drawn.push_back(listener.draw(entry));
            }
            return drawn;
        };
        std::vector<SelectionStrip::Entry> entries = drawAll(last());
        engine::Node* behind = nullptr;
        if (isOpened()) {
            const Level& below = m_levels[m_levels.size() - 2];
            behind = engine::Node::create();
            behind->addChild(SelectionStrip::createShadow(drawAll(below), below.current));
            behind->addChild(last().createGround ? last().createGround() : nullptr);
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
            {.picture = last().frame ? *last().frame : base.picture,
             .lower = base.lower,
             .behind = behind,
             .before = last().createButton ? last().createButton() : nullptr});
        parent.addChild(m_strip, depth);
        move(last().current);
    }

private:
    std::vector<Level> m_levels;
    size_t m_shownLevels = 0;
    SelectionStrip* m_strip = nullptr;  // a child of the screen's layer
};
