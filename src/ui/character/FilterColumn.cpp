/*
 * Builds a column of buttons from the top down and keeps their looks true to the state behind
 * them. The caller creates parts, then adds them in rows, each of which moves m_height further
 * down, and calls finish() last. The looks are functions in a shared list: showWhile() adds to it,
 * and a tap runs them all, since one choice may change what other buttons show.
 */
#include "ui/character/FilterColumn.h"

#include <algorithm>

#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Size;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// Without the node's own scale, as its children are placed in its unscaled coordinates.
Point centerOf(const Node* node) {
    const Size size = node->getContentSize();
    return {size.width / 2, size.height / 2};
}

}  // namespace

FilterColumn::FilterColumn(ScrolledButtons& buttons)
    : m_buttons(buttons),
      m_looks(std::make_shared<std::vector<std::function<void()>>>()),
      m_content(Node::create()) {}

// ---- parts --------------------------------------------------------------------------------------

void FilterColumn::showWhile(Node* part, const Question& question) {
    // The list may outlive the part, so the part is held weakly and passed over once it is gone.
    const auto look = [part = WeakPointer<Node>(part), question] {
        if (Node* const shown = part.get()) {
            shown->setVisible(question());
        }
    };
    // Run once now, so that the part is right before the first tap.
    look();
    m_looks->push_back(look);
}

void FilterColumn::makeTappable(Node* button, std::function<void()> tap, float margin,
                                const Question& canBeTapped) {
    m_buttons.add(
        button,
        [looks = m_looks, tap = std::move(tap), canBeTapped] {
            if (canBeTapped && !canBeTapped()) {
                return;
            }
            SoundManager::playTapSE();
            // The tap comes before the looks, which ask for the state that it has just changed.
            tap();
            for (const auto& look : *looks) {
                look();
            }
        },
        margin);
}

Node* FilterColumn::createButton(const std::string& image, const std::string& shadow,
                                 const Question& isOn, std::function<void()> tap, float margin) {
    Sprite* button = safeCreateForCCSprite(image);
    Sprite* dark = safeCreateForCCSprite(shadow);
    addChildAt(button, dark, centerOf(button));
    // Over whatever else stands on the button.
    dark->setZOrder(1);
    showWhile(dark, [isOn] { return !isOn(); });
    makeTappable(button, std::move(tap), margin);
    return button;
}

Node* FilterColumn::createPlate(const std::string& caption, const Question& isOn,
                                std::function<void()> tap) {
    Node* plate =
        createButton("common_button_brown_small.png", "sort_btn_black.png", isOn, std::move(tap));
    addChildAt(plate, safeCreateForCCSprite(caption), centerOf(plate));
    return plate;
}

Node* FilterColumn::createSwitch(const std::string& on, const std::string& off,
                                 const Question& isOn, std::function<void()> tap) {
    Node* button = Node::create();
    Sprite* bright = safeCreateForCCSprite(on);
    Sprite* dark = safeCreateForCCSprite(off);
    // The bright picture alone decides the size; the dark one is centred on it.
    button->setContentSize(bright->getContentSize());
    button->setAnchorPoint({0.5f, 0.5f});
    addChildAt(button, bright, centerOf(button));
    addChildAt(button, dark, centerOf(button));
    showWhile(bright, isOn);
    showWhile(dark, [isOn] { return !isOn(); });
    if (tap) {
        makeTappable(button, std::move(tap));
    }
    return button;
}

Node* FilterColumn::createClearer(const std::string& on, const std::string& off,
                                  const Question& isOn, std::function<void()> tap) {
    // Created without the tap, so that the button is registered just once, in the next line, with
    // the condition.
    Node* button = createSwitch(on, off, isOn);
    makeTappable(button, std::move(tap), 0, isOn);
    return button;
}

// ---- rows ---------------------------------------------------------------------------------------

void FilterColumn::addCaption(const std::string& image, Node* button) {
    constexpr float kGap = 8;
    Sprite* line = safeCreateForCCSprite("sort_separator.png");
    const Size size = line->getContentSize();
    addChildAt(line, safeCreateForCCSprite(image), {size.width / 2 - 8, size.height / 2 - 3});
    const float middle = -m_height - size.height / 2;
    addChildAt(m_content, line, {WIDTH / 2 + 5, middle});
    if (button) {
        addChildAt(m_content, button,
                   {WIDTH - button->getContentSize().width / 2 - 10, middle - 2});
    }
    m_height += size.height + kGap;
}

void FilterColumn::addNode(Node* node, float x) {
    // The scale counts here, so a node has to be scaled before it is added.
    const float height = node->getContentSize().height * node->getScale();
    addChildAt(m_content, node, {x, -m_height - height / 2});
    m_height += height;
}

void FilterColumn::addRow(std::span<Node* const> nodes, int columns) {
    // The first node's size stands for the whole row, so there must be one, and the others should
    // match it.
    const Size size = nodes.front()->getContentSize() * nodes.front()->getScale();
    const float step =
        (WIDTH - LEFT - RIGHT - size.width) / static_cast<float>(std::max(columns - 1, 1));
    const auto missing = static_cast<float>(columns) - static_cast<float>(nodes.size());
    // Each missing node moves the row by half a step. With nodes 60 wide in 4 columns the step is
    // (275 - 14 - 21 - 60) / 3 = 60 and a full row starts at 44; two nodes start at 104 and stand
    // at 104 and 164.
    float x = LEFT + size.width / 2 + step * missing / 2;
    for (Node* const node : nodes) {
        addChildAt(m_content, node, {x, -m_height - size.height / 2});
        x += step;
    }
    m_height += size.height;
}

void FilterColumn::addGrid(const std::vector<Node*>& nodes, int columns, float rowGap,
                           bool isShortRowFirst) {
    std::span<Node* const> rest = nodes;
    const auto full = static_cast<size_t>(columns);
    // Seven nodes in 3 columns make rows of 3, 3 and 1, or of 1, 3 and 3 with the short row first.
    // The number of columns must be above zero, as it divides here.
    size_t count = isShortRowFirst && rest.size() % full > 0 ? rest.size() % full : full;
    while (!rest.empty()) {
        count = std::min(count, rest.size());
        addRow(rest.first(count), columns);
        rest = rest.subspan(count);
        // The gap stands only between rows, not under the last.
        m_height += rest.empty() ? 0 : rowGap;
        count = full;
    }
}

Node* FilterColumn::finish(float height, const engine::Color4& color) {
    const float whole = std::max(height, m_height);
    auto* ground = engine::ColorLayer::create(color, {WIDTH, whole});
    // Lifts the content's origin to the upper edge, so that the negative places fall inside the
    // ground. If the rows are lower than the ground, the space left over is beneath them.
    m_content->setPosition({0, whole});
    ground->addChild(m_content);
    return ground;
}
