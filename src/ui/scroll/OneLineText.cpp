/*
 * Builds the label of a one-line text, measures it and clips it to the box while drawing. Each
 * change of text or look goes through rebuild, which subclasses extend to fetch the new label.
 * Moving the label is left to their update.
 */
#include "ui/scroll/OneLineText.h"

#include <algorithm>

#include "engine/GLView.h"
#include "ui/layout/Layout.h"
#include "ui/richtext/RZTextParser.h"

using engine::Rect;
using engine::Size;

OneLineText::Look OneLineText::Look::of(const rzlayout::Layout& layout) {
    const Size size = layout.getRect().size();
    return {static_cast<int>(size.width), static_cast<int>(size.height), layout.getFontPattern(),
            layout.getFontColor()};
}

bool OneLineText::init(const std::string& text, const Look& look) {
    m_text = text;
    m_look = look;
    // Virtual, so a subclass has its label pointers as soon as init is done.
    rebuild();
    return true;
}

void OneLineText::setText(const std::string& text) {
    m_text = text;
    rebuild();
}

void OneLineText::setSize(int width, int height) {
    m_look.width = width;
    m_look.height = height;
    rebuild();
}

void OneLineText::setFontType(FONT_PATTERN pattern) {
    m_look.pattern = pattern;
    rebuild();
}

void OneLineText::setBaseFontColor(FONT_COLOR color) {
    m_look.color = color;
    rebuild();
}

engine::Node* OneLineText::addLabel() {
    RZTextParser parser(
        {.baseColor = m_look.color, .fontType = m_look.pattern, .isPlain = m_look.isPlain});
    parser.parse(m_text);
    engine::Node* label = parser.getParsedNode();
    m_labelWidth = parser.getWidth();
    label->setAnchorPoint({0, 0});
    // Needs the width measured just above. A label that is too wide stays hidden until an update
    // places and shows it.
    label->setVisible(!isScroll());
    addChild(label);
    return label;
}

void OneLineText::rebuild() {
    // Frees the old labels, so pointers to them must be fetched again after each rebuild.
    removeAllChildren();
    const auto height = static_cast<int>(addLabel()->getContentSize().height);
    setContentSize({static_cast<float>(std::min(m_look.width, m_labelWidth)),
                    static_cast<float>(std::min(m_look.height, height))});
}

void OneLineText::startInnerScheduler() {
    // Judged only at this call: a text that outgrows its box later needs another one.
    if (isScroll()) {
        scheduleUpdate();
    }
}

void OneLineText::visit() {
    if (!isScroll()) {
        Node::visit();
        return;
    }
    // Boxes may be lower than their letters, or have no height at all.
    const float height = getChildren()[0]->getContentSize().height;
    const engine::ScissorScope scope(
        getNodeToWorldTransform().apply(Rect({}, {boxWidth(), height})));
    Node::visit();
}
