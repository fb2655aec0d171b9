/*
 * Walks a tree of nodes and gathers the labels that can be seen, then reports those that leave
 * their box or cover one another. collect() hands the visible area and the box down by value, so a
 * change made at one node holds for its subtree alone. The list of texts is shared by the whole
 * walk and its order matters: a curtain removes what was gathered before it and leaves what comes
 * later.
 */
#include "tests/kit/Tidiness.h"

#include "engine/ColorLayer.h"
#include "engine/TextLabel.h"
#include "framework/ui/scroll/WNScrollView.h"
#include "ui/scroll/OneLineText.h"
#include "ui/widgets/RZGradientWindow.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

using engine::Node;
using engine::Rect;
using engine::TextLabel;

struct Text {
    std::string string;
    Rect seen;
    Rect room;
};

const Rect kVisible(0, 0, 320, 480);

// Two opposite corners are enough, as the rectangles aren't rotated.
bool holds(const Rect& outer, const Rect& inner) {
    return outer.contains(inner.origin()) && outer.contains({inner.maxX(), inner.maxY()});
}

void collect(const Node* node, Rect seen, Rect room, std::vector<Text>& texts) {
    if (!node->isVisible()) {
        return;
    }
    const Rect rect = node->getNodeToWorldTransform().apply(Rect({}, node->getContentSize()));
    // A window's box replaces the one around it instead of being cut by it, so texts are measured
    // against the innermost window.
    if (dynamic_cast<const RZPopupWindow*>(node) || dynamic_cast<const RZGradientWindow*>(node)) {
        room = rect;
    } else if (dynamic_cast<const RZPopupWindow*>(node->getParent()) &&
               rect.contains({room.midX(), room.maxY()})) {
        room = rect;  // the band of a title, on the window's upper edge
    } else if (dynamic_cast<const lussetApp::ui::WNScrollView*>(node) ||
               dynamic_cast<const OneLineText*>(node)) {
        // A scrolled area wholly out of sight takes its children with it.
        if (!seen.intersects(rect)) {
            return;
        }
        seen = seen.intersection(rect);
    }
    // What lies behind a curtain isn't there to be read.
    constexpr int kCurtain = 100;
    if (const auto* layer = dynamic_cast<const engine::ColorLayer*>(node);
        layer && layer->getOpacity() > kCurtain) {
        // Only texts covered completely go; one that sticks out from under the layer is still
        // judged.
        std::erase_if(texts, [&rect](const Text& text) {
            return holds(rect, kVisible.intersection(text.seen));
        });
    }
    const auto* label = dynamic_cast<const TextLabel*>(node);
    // Of a page beside the open one nothing is left.
    const Rect rest = seen.intersection(rect);
    // A label in another is its shadow.
    if (label && label->getOpacity() > 0 && !dynamic_cast<const TextLabel*>(label->getParent()) &&
        rest.width > 1 && rest.height > 1 &&
        label->getString().find_first_not_of(' ') != std::string::npos) {
        texts.push_back({label->getString(), rest, room});
    }
    for (const Node* child : node->getChildren()) {
        collect(child, seen, room, texts);
    }
}

}  // namespace

std::vector<std::string> untidyTexts(const Node* root) {
    std::vector<Text> texts;
    collect(root, kVisible, kVisible, texts);
    std::vector<std::string> faults;
    for (const Text& text : texts) {
        if (!holds(text.room, text.seen)) {
            faults.push_back(text.string + " leaves its box");
        }
        // Starting behind the text itself compares each pair once. The pointers stay valid because
        // the vector no longer grows here.
        for (const Text* other = &text + 1; other != texts.data() + texts.size(); ++other) {
            // The rows of one text stand close.
            const Rect common = text.seen.intersection(other->seen);
            // Rows at heights 0 to 20 and 17 to 37 share 3 and pass; sharing 5 over more than 1 of
            // width is reported.
            if (common.width > 1 && common.height > 4) {
                faults.push_back(text.string + " lies over " + other->string);
            }
        }
    }
    return faults;
}
