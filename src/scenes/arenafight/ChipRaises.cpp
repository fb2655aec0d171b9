/*
 * Shows five values at a time under a chip and lets changes flash there, driven by one follow()
 * call in each tick. It picks the page to show, writes it down as a flat list of numbers, and
 * rebuilds the nodes only when that list differs from the last one. The same call then compares
 * the raw values with those of the call before and starts flashes on a second node, which the
 * rebuilding doesn't touch. Both placeOf() functions read the same tables, so other code can aim
 * at the same spots.
 */
#include "scenes/arenafight/ChipRaises.h"

#include <algorithm>
#include <string>
#include <utility>

#include "scenes/arenafight/Digits.h"
#include "scenes/arenafight/RaiseLook.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/elements/Parts.h"

namespace arenafight {
namespace {

constexpr int kForEver = 0;
constexpr std::array<std::array<int, 5>, 2> kPages{{{3, 1, 2, 4, 5}, {6, 7, 9, 10, 12}}};

// Halved values stand at those that they halve, on the first page.
struct HalvedLook {
    State state;
    const char* word;
};
// The order matters: an entry's index is also its place on the first page, so the sign of
// HalvedAttack, index 1, lies on raise 1. The table needs as many entries as a page has.
constexpr HalvedLook kHalved[]{{State::HalvedHealth, "strength"},
                               {State::HalvedAttack, "attack"},
                               {State::HalvedRestoration, "cure"},
                               {State::HalvedArmour, "diffence"},
                               {State::HalvedSpeed, "speed"}};

engine::Point placeAt(size_t index) {
    constexpr float kFirst = -24;
    constexpr float kStep = 12;
    constexpr float kHeight = -20;
    return {kFirst + kStep * static_cast<float>(index), kHeight};
}

}  // namespace

ChipRaises::ChipRaises(engine::Node& chip)
    : m_node(engine::Node::create()), m_flashNode(engine::Node::create()) {
    constexpr int kOrder = 5;
    chip.addChild(m_node, kOrder);
    chip.addChild(m_flashNode, kOrder + 2);
}

// Raise 9 is third on its page and gets x = -24 + 2 * 12 = 0, the same spot as raise 2 on the
// first page.
engine::Point ChipRaises::placeOf(int raise) {
    for (const auto& page : kPages) {
        if (const auto* const found = std::ranges::find(page, raise); found != page.end()) {
            return placeAt(static_cast<size_t>(found - page.begin()));
        }
    }
    return {};
}

engine::Point ChipRaises::placeOf(State halved) {
    const auto* const found = std::ranges::find(kHalved, halved, &HalvedLook::state);
    return found == std::end(kHalved) ? engine::Point()
                                      : placeAt(static_cast<size_t>(found - std::begin(kHalved)));
}

void ChipRaises::follow(const Fighter& fighter, const Values& values) {
    constexpr int kPage = 160;
    const auto levelOf = [&values](int raise) {
        return raiseLevel(raise, values[static_cast<size_t>(raise)]);
    };
    const auto isHalved = [&fighter](const HalvedLook& look) { return fighter.has(look.state); };
    // A page without a raise isn't shown.
    std::vector<const std::array<int, 5>*> pages;
    for (const auto& page : kPages) {
        // A level counts unless it is 0, so a fall keeps its page as well. The first page is known
        // by its address, which is why the loop must take references.
        if (std::ranges::any_of(page, levelOf) ||
            (&page == &kPages.front() && std::ranges::any_of(kHalved, isHalved))) {
            pages.push_back(&page);
        }
    }
    std::vector<int> shown;
    if (!pages.empty()) {
        // Ticks advance only while there is a page to show. With two pages, ticks 0 to 159 show
        // the first and 160 to 319 the second.
        const auto* const page = pages[static_cast<size_t>(m_ticks++ / kPage) % pages.size()];
        for (size_t i = 0; i < page->size(); ++i) {
            const int raise = (*page)[i];
            // Three numbers for each place: the raise, its level, and 1 if it is halved. The
            // rebuilding below reads them back in steps of three.
            shown.insert(shown.end(),
                         {raise, levelOf(raise), page == &kPages.front() && isHalved(kHalved[i])});
        }
    }
    if (shown != m_shown) {
        // The halved signs hang in this node, so their pointers have to go together with the
        // children.
        m_node->removeAllChildren();
        m_halved.clear();
        for (size_t i = 0; 3 * i < shown.size(); ++i) {
            if (const int level = shown[3 * i + 1]; level != 0) {
                addRaise(*m_node, shown[3 * i], level, placeAt(i), digits::LEVEL);
            }
            RZSSPlayer* const sign =
                shown[3 * i + 2] == 0 ? nullptr
                                      : addAnimation(*m_node,
                                                     std::string("zurovez_eraro_controller_half_") +
                                                         kHalved[i].word + ".ssd",
                                                     kForEver, placeAt(i), 2);
            if (sign) {
                m_halved.push_back(sign);
            }
        }
        m_shown = std::move(shown);
    }
    for (RZSSPlayer* const sign : m_halved) {
        sign->next();
    }
    flashChanges(values);
}

void ChipRaises::flashChanges(const Values& values) {
    constexpr int kAim = static_cast<int>(Raise::Miss);  // a worse one is the enemies' gain
    const Values before = std::exchange(m_values, values);
    for (const auto& page : kPages) {
        // The first call has nothing to compare with, so m_hasValues lets it store the values
        // without a flash.
        for (size_t place = 0; place < page.size() && m_hasValues; ++place) {
            const auto raise = static_cast<size_t>(page[place]);
            // Levels are compared, not values: a change within one level stays quiet, and so does
            // a value that returns to 0.
            if (raiseLevel(page[place], values[raise]) == raiseLevel(page[place], before[raise]) ||
                values[raise] == 0) {
                continue;
            }
            const bool isReverse = page[place] == kAim;
            // For Miss the sense turns round: a rise gives true != true, so it counts as a loss
            // and plays the reversed debuff.
            const bool isGain = (values[raise] > before[raise]) != isReverse;
            RZSSPlayer* const flash = addAnimation(*m_flashNode,
                                                   std::string("zurovez_eraro_controller_") +
                                                       (isGain ? "buff" : "debuff") +
                                                       (isReverse ? "_reverse.ssd" : ".ssd"),
                                                   1, placeAt(place), 0);
            if (flash) {
                m_flashes.push_back(flash);
            }
        }
    }
    m_hasValues = true;
    playOnce(m_flashes);
}

}  // namespace arenafight
