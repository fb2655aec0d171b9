/*
 * Walks the tree of nodes below the current scene to tell what a player could tap, and sums up the
 * screen so that two moments can be compared. Search goes from back to front and carries the
 * visible window and the nearest layer that hears touches down to each child; findButtons() and
 * findCoveredButtons() take the two halves of its result. ScreenState builds on the menu items
 * among them, while the other questions walk the tree on their own. Nothing is kept between calls,
 * and without a scene each has an answer of its own, such as an empty list.
 */
#include "tests/kit/Buttons.h"

#include <cxxabi.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <set>
#include <utility>

#include "engine/AtlasLabel.h"
#include "engine/Director.h"
#include "engine/Menu.h"
#include "engine/Scene.h"
#include "engine/TextLabel.h"
#include "engine/controls/EditBox.h"
#include "framework/ui/scroll/WNScrollView.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/frame/FooterMenu.h"
#include "ui/frame/FooterOverlay.h"
#include "ui/frame/HeaderMenu.h"
#include "ui/popup/RZCommunicationLayer.h"
#include "ui/scene/RZScene.h"

namespace {

using engine::Node;
using engine::Rect;
using lussetApp::ui::WNScrollView;

// The window that the search starts with: a button whose middle lies outside of it isn't found.
const Rect kScreen(0, 0, 320, 480);

// The transform goes up through all parents, so that rectangles from different branches can be
// compared and intersected.
Rect rectOf(const Node* node) {
    return node->getNodeToWorldTransform().apply(Rect({}, node->getContentSize()));
}

const Node* root() {
    return RZScene<RZSceneBase>::current();
}

// Joins the texts of all visible labels below the node, in the order of the children. Digits and
// line breaks are dropped: "Lv 12" gives "Lv ", and a label with only a number gives nothing.
std::string textOf(const Node* node) {
    std::string text;
    if (!node->isVisible()) {
        return text;
    }
    if (const auto* label = dynamic_cast<const engine::TextLabel*>(node)) {
        // Figures change while the button stays.
        std::ranges::copy_if(label->getString(), std::back_inserter(text),
                             [](char c) { return c != '\n' && (c < '0' || c > '9'); });
        return text;
    }
    for (const Node* child : node->getChildren()) {
        text += textOf(child);
    }
    return text;
}

std::string rounded(float a, char sign, float b) {
    return std::to_string(std::lround(a)) + sign + std::to_string(std::lround(b));
}

// One walk over the tree fills both lists. An object serves for a single walk, as the lists and
// the footer flag aren't reset.
class Search {
public:
    std::vector<Button> buttons;
    std::vector<Button> covered;

    // "seen" is the part of the screen that the lists around the node leave visible, and "hears"
    // the nearest layer above it that takes touches, or null. Both go down by value, so what a
    // branch changes doesn't reach its siblings.
    void look(const Node* node, Rect seen, const engine::Layer* hears, bool isInList) {
        if (!node->isVisible()) {
            return;
        }
        const Rect rect = rectOf(node);
        if (const auto* list = dynamic_cast<const WNScrollView*>(node)) {
            // Cut before the children are visited, so that entries scrolled out of the window are
            // left out, also with one list inside another.
            seen = seen.intersection(rect);
            isInList = true;
            addList(*list, seen);
        }
        const auto* const layer = dynamic_cast<const engine::Layer*>(node);
        if (const auto* stop = dynamic_cast<const RZTouchStopLayer*>(node)) {
            if (stop->isTouchEnabled()) {
                // Whatever was found until now lies behind this layer. Menu items move to
                // "covered"; pictures and lists, which have no item, are dropped.
                std::ranges::copy_if(std::exchange(buttons, {}), std::back_inserter(covered),
                                     [](const Button& button) { return button.item != nullptr; });
                // Holds for all that is found from here on, until the next layer of this kind that
                // takes touches decides anew.
                m_isInFooterMenu = dynamic_cast<const FooterOverlay*>(stop) != nullptr;
            }
        } else if (layer && layer->isTouchEnabled()) {
            hears = layer;
        }
        if (const auto* item = dynamic_cast<const engine::MenuItem*>(node)) {
            const auto* const menu = dynamic_cast<const engine::Menu*>(node->getParent());
            if (menu && menu->isEnabled() && menu->isTouchEnabled() && item->isEnabled()) {
                add(node, rect, seen, isInList, const_cast<engine::MenuItem*>(item));
            }
            // The children of an item aren't visited, or its own picture would be listed as a
            // second button.
            return;
        }
        const auto* const sprite = dynamic_cast<const engine::Sprite*>(node);
        // A sprite directly under a menu's hearing is no button, as a menu passes touches to its
        // items. Labels are excluded by name because they could pass for sprites here.
        if (sprite && hears && !dynamic_cast<const engine::Menu*>(hears) &&
            !dynamic_cast<const engine::TextLabel*>(node) && sprite->getOpacity() > 0 &&
            isButtonSized(rect)) {
            add(node, rect, seen, isInList, nullptr);
        }
        for (const Node* child : node->getChildren()) {
            look(child, seen, hears, isInList);
        }
    }

private:
    // Leaves out specks as well as backgrounds: 20 to 300 wide and 20 to 120 high, the limits
    // included.
    static bool isButtonSized(const Rect& rect) {
        constexpr float kSmallest = 20;
        return rect.width >= kSmallest && rect.height >= kSmallest && rect.width <= 300 &&
               rect.height <= 120;
    }

    // Adds a list as something to drag, when it takes touches, its window is large enough for a
    // finger and more than a small rest is left to scroll.
    void addList(const WNScrollView& list, const Rect& seen) {
        constexpr float kLeast = 20;
        constexpr float kShare = 0.8f;
        const engine::Point rest{list.getMaxOffset().x - list.getOffset().x, list.getOffset().y};
        const bool isHigh = rest.y > kLeast;
        if (!list.isTouchEnabled() || seen.width < kLeast || seen.height < kLeast ||
            (!isHigh && rest.x < kLeast)) {
            return;
        }
        const engine::Point place{seen.midX(), seen.midY()};
        const engine::Size size = list.getContentSize();
        // The drag covers 0.8 of the window, so a part of the old entries stays in view: 200 high
        // gives 160 upwards. When a list goes on both ways, the vertical rest comes first.
        buttons.push_back({"rest of the list " + rounded(size.width, 'x', size.height), place,
                           nullptr, m_isInFooterMenu,
                           isHigh ? engine::Point{0, seen.height * kShare}
                                  : engine::Point{-seen.width * kShare, 0}});
    }

    // Without an item it is a picture, which has to pass a stricter test than a menu item.
    void add(const Node* node, const Rect& rect, const Rect& seen, bool isInList,
             engine::MenuItem* item) {
        constexpr float kFinger = 16;
        const engine::Point place{rect.midX(), rect.midY()};
        // The middle has to be visible, since that is where the tap goes. A picture is also
        // dropped when a button found earlier lies less than 16 away, as a finger couldn't tell
        // them apart; lists to drag don't count there.
        if (!seen.contains(place) ||
            (!item && std::ranges::any_of(buttons, [&](const Button& other) {
                return !other.drag && other.place.distance(place) < kFinger;
            }))) {
            return;
        }
        std::string name = textOf(node);
        if (name.empty()) {
            name = rounded(node->getContentSize().width, 'x', node->getContentSize().height);
        }
        if (!item) {
            name = "picture " + name;
        }
        // Entries of a list move when it scrolls, so a place in their name would make them new
        // buttons each time.
        if (!isInList) {
            name += " at " + rounded(place.x, ' ', place.y);
        }
        buttons.push_back({name, place, item, m_isInFooterMenu, {}});
    }

    bool m_isInFooterMenu = false;
};

// The old value is multiplied before the new one is added, so the order counts. An overflow wraps
// around, which is well defined for size_t.
void mix(size_t& look, size_t value) {
    look = look * 1'099'511'628'211U + value;
}

void mixLook(const Node* node, size_t& look) {
    // A player's whole branch is left out, as its frames would change the result on a screen that
    // stands still.
    if (!node->isVisible() || dynamic_cast<const RZSSPlayer*>(node)) {
        return;
    }
    const Rect place = rectOf(node);
    mix(look, std::lround(place.x));
    mix(look, std::lround(place.y));
    if (const auto* label = dynamic_cast<const engine::TextLabel*>(node)) {
        mix(look, std::hash<std::string>()(label->getString()));
    } else if (const auto* sprite = dynamic_cast<const engine::Sprite*>(node)) {
        // The address stands for the picture, so results can be compared only within one process.
        mix(look, reinterpret_cast<size_t>(sprite->getTexture()));
        // Green is moved above the opacity's eight bits, so that neither hides the other: opacity
        // 255 and green 1 give 511.
        mix(look, sprite->getOpacity() + (sprite->getColor().g << 8));
    }
    for (const Node* child : node->getChildren()) {
        mixLook(child, look);
    }
}

// Counts visible sprites and players, but leaves out the header and footer with all that they
// hold.
int count(const Node* node) {
    if (!node->isVisible() || dynamic_cast<const HeaderMenu*>(node) ||
        dynamic_cast<const FooterMenu*>(node)) {
        return 0;
    }
    int all = dynamic_cast<const engine::Sprite*>(node) || dynamic_cast<const RZSSPlayer*>(node);
    for (const Node* child : node->getChildren()) {
        all += count(child);
    }
    return all;
}

// A node can be visible itself while a parent is hidden, so the whole way up to the root is
// checked.
bool isSeen(const Node* node) {
    return !node || (node->isVisible() && isSeen(node->getParent()));
}

// Stops at the first node that meets the condition. A condition that only gathers something and
// returns false is therefore shown every node, hidden ones too. A null node gives false.
template <class Condition>
bool isAnywhere(const Node* node, const Condition& condition) {
    return node &&
           (condition(node) || std::ranges::any_of(node->getChildren(), [&](const Node* child) {
                return isAnywhere(child, condition);
            }));
}

bool isAsking(const Node* node) {
    const auto* const layer = dynamic_cast<const RZCommunicationLayer*>(node);
    return layer && !layer->isShowingMessagePopup();
}

}  // namespace

std::vector<Button> findButtons() {
    Search search;
    if (root()) {
        search.look(root(), kScreen, nullptr, false);
    }
    return search.buttons;
}

std::vector<Button> findCoveredButtons() {
    Search search;
    if (root()) {
        search.look(root(), kScreen, nullptr, false);
    }
    return search.covered;
}

ScreenState ScreenState::now() {
    if (!root()) {
        return {};
    }
    const char* const name = typeid(*root()).name();
    // The demangled name is allocated with malloc, so it goes back with free. When demangling
    // fails the raw name is used.
    const std::unique_ptr<char, decltype(&std::free)> readable(
        abi::__cxa_demangle(name, nullptr, nullptr, nullptr), std::free);
    ScreenState state{readable ? readable.get() : name, {}};
    for (const Button& button : findButtons()) {
        // Pictures and lists have no item and stay out. Buttons of the same name become one entry.
        if (button.item) {
            state.buttons.insert(button.name);
        }
    }
    return state;
}

// Compares the sorted sets by the names that only one of them has. With 6 buttons on each side 12
// / 6 = 2 may differ, which is one renamed button, as it counts on both sides. Below 6 in total
// none may.
bool ScreenState::isLike(const ScreenState& other) const {
    constexpr size_t kShare = 6;
    std::vector<std::string> differences;
    std::ranges::set_symmetric_difference(buttons, other.buttons, std::back_inserter(differences));
    return screen == other.screen &&
           differences.size() <= (buttons.size() + other.buttons.size()) / kShare;
}

// The set is sorted, so equal sets give equal text whatever order the buttons were found in.
std::string ScreenState::toText() const {
    size_t all = 0;
    for (const std::string& name : buttons) {
        mix(all, std::hash<std::string>()(name));
    }
    return screen + " " + std::to_string(all);
}

size_t lookOfScreen() {
    size_t look = 0;
    if (root()) {
        mixLook(root(), look);
    }
    return look;
}

// One sprite or player is allowed for the background. No scene at all counts as empty too.
bool isEmpty() {
    constexpr int kBackground = 1;
    return !root() || count(root()) <= kBackground;
}

bool hasBlindList() {
    const auto isPainted = [](const Node* node) {
        return dynamic_cast<const engine::Sprite*>(node) && isSeen(node);
    };
    return isAnywhere(root(), [&](const Node* node) {
        const auto* const list = dynamic_cast<const WNScrollView*>(node);
        // A list in which nothing is painted isn't blind, only one whose pictures all lie
        // elsewhere.
        if (!list || !isAnywhere(list->getContainer(), isPainted)) {
            return false;
        }
        const Rect window = rectOf(list).intersection(kScreen);
        return !isAnywhere(list->getContainer(), [&](const Node* part) {
            // Rectangles that merely touch share no area, hence both sides have to be above zero.
            const Rect seen = window.intersection(rectOf(part));
            return isPainted(part) && seen.width > 0 && seen.height > 0;
        });
    });
}

std::set<std::string> findFigures() {
    std::set<std::string> figures;
    isAnywhere(root(), [&](const Node* header) {
        return dynamic_cast<const HeaderMenu*>(header) && isAnywhere(header, [&](const Node* node) {
                   if (const auto* label = dynamic_cast<const engine::AtlasLabel*>(node)) {
                       figures.insert(label->getString());
                   }
                   // False keeps both walks going, so that the figures of every label are
                   // gathered; the result of the outer walk is of no use.
                   return false;
               });
    });
    return figures;
}

bool hasTextField() {
    return isAnywhere(root(), [](const Node* node) {
        return dynamic_cast<const engine::EditBox*>(node) != nullptr;
    });
}

// True without a scene as well, so that a caller waits until there is one.
bool isUnderWay() {
    return !root() || engine::Director::instance().getNextScene() || isAnywhere(root(), isAsking);
}
