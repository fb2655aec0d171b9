/*
 * Text is gathered into an open line of pieces, one per colour run or icon, and cut into rows of
 * labels as it comes in. Depending on the break type, a row is full by measured width or by a
 * count of half characters; when only whole words may move, characters wait in a second line until
 * a space or the row's end. Closing a line turns its pieces into nodes side by side and adds the
 * row to the list, which is stacked from the top down at the end. The open line must therefore be
 * closed before a foreign row is added or the box is built.
 */
#include "ui/richtext/RichTextRows.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "db/models/RZAppConfig.h"
#include "engine/Director.h"
#include "engine/Font.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/Utf8.h"
#include "ui/label/RZLabelTTF.h"

using engine::Node;
using engine::Size;

namespace {

// What an icon takes of a row that is counted in half characters, whatever its real width.
constexpr int kIconUnits = 3;

// Longer texts become several labels, since a picture can't be of any width.
size_t longestLabel() {
    // At least 1, because a negative setting would turn into a huge size_t and labels would never
    // be split.
    return std::max(RZAppConfig::getInstance().labelMinValue, 1);
}

// One byte in UTF-8 means ASCII, which counts as half a character; everything longer counts as a
// full one.
int unitsOf(std::string_view character) {
    return character.size() == 1 ? 1 : 2;
}

// Belongs to what stands before it, so that no row begins with it.
bool isClosing(std::string_view character) {
    // A plain search is enough for whole characters: in UTF-8 one character's bytes never match in
    // the middle of another's.
    static constexpr std::string_view kMarks = "、。，．・：；？！…’”）］｝〉》」』】〕,.!?:;)]}";
    return kMarks.find(character) != std::string_view::npos;
}

// Where a text's last letter begins, with all closing marks behind it; npos where there is none.
size_t findLastLetter(std::string_view text) {
    size_t letter = std::string_view::npos;
    for (Utf8Stepper stepper(text); stepper.next();) {
        if (!isClosing(stepper.bytes())) {
            // Later letters overwrite earlier ones, so "ab、" gives 1 and "a」。" gives 0.
            letter = stepper.start();
        }
    }
    return letter;
}

}  // namespace

// Keeps only a reference to the style, which must outlive this object. A row holds as many half
// characters as half font sizes fit into it: a width of 100 at size 24 gives 100 / 12, so 8. The
// minimum of 2 leaves room for one full character. A negative width means no limit.
RichTextRows::RichTextRows(const RZTextParser::Style& style, AUTO_LINE_BREAK_TYPE breakType)
    : m_style(style),
      m_breakType(breakType),
      m_fontSize(static_cast<float>(RZLabelTTF::getFontSizeWithPattern(style.fontType))),
      m_mostUnits(style.maxWidth < 0
                      ? std::numeric_limits<int>::max()
                      : std::max(static_cast<int>(style.maxWidth / (m_fontSize / 2)), 2)),
      m_color(style.baseColor) {}

float RichTextRows::measure(std::string_view text) {
    // Each distinct text is measured once. The text alone can be the key because face and size
    // stay the same for this object.
    const auto [known, isNew] = m_widths.try_emplace(std::string(text));
    if (isNew) {
        const float scale = engine::Director::instance().getContentScaleFactor();
        engine::TextStyle style;
        style.face = KorvelCommon::m_font_normal;
        // Measured at the size in real pixels and divided back, so that the width is in the units
        // of the layout.
        style.size = m_fontSize * scale;
        known->second = static_cast<float>(engine::measureText(text, style).width) / scale;
    }
    return known->second;
}

void RichTextRows::append(Line& line, std::string_view text, FONT_COLOR color) {
    // The length is checked before adding, in bytes, so a piece can exceed the limit by the text
    // that is added last.
    if (line.isEmpty() || line.pieces.back().icon || line.pieces.back().color != color ||
        line.pieces.back().text.size() > longestLabel()) {
        line.pieces.push_back({{}, color, {}});
    }
    line.pieces.back().text += text;
}

void RichTextRows::addCharacter(std::string_view character) {
    if (!isMeasured()) {
        const int units = unitsOf(character);
        // Subtracting on the right keeps the sum from overflowing when there is no limit. With a
        // limit of 8 and 7 units used, a full character breaks the row (7 > 6), while an ASCII one
        // still fits (7 > 7 is false).
        if (m_line.units > m_mostUnits - units) {
            breakBefore(character);
        }
        put(character, m_color);
        return;
    }
    const float width = measure(character);
    if (m_breakType == AUTO_LINE_BREAK_WORDS) {
        // The space is part of the word it ends, so its width counts when the word is placed.
        append(m_word, character, m_color);
        m_word.width += width;
        if (character == " ") {
            placeWord();
        }
        return;
    }
    // An empty row takes the character even if it is too wide; otherwise there would be a break
    // with nothing in the row.
    if (!m_line.isEmpty() && m_style.maxWidth >= 0 &&
        m_line.width + width > static_cast<float>(m_style.maxWidth)) {
        breakBefore(character);
        // The break stands in for the space, which would otherwise indent the new row.
        if (character == " ") {
            return;
        }
    }
    put(character, m_color);
}

// Adds only to the count that the current break type goes by, whereas an icon adds to both.
void RichTextRows::put(std::string_view character, FONT_COLOR color) {
    append(m_line, character, color);
    if (isMeasured()) {
        m_line.width += measure(character);
    } else {
        m_line.units += unitsOf(character);
    }
}

void RichTextRows::putIcon(Node* icon) {
    m_line.pieces.push_back({{}, m_color, icon});
    m_line.width += icon->getContentSize().width;
    m_line.units += kIconUnits;
}

// A closing mark takes the letter or icon before it along, with all marks between.
void RichTextRows::breakBefore(std::string_view character) {
    std::vector<Piece>& pieces = m_line.pieces;
    size_t piece = pieces.size();
    size_t letter = std::string::npos;
    // Walks back over pieces that hold nothing but marks, until one has a letter or is an icon.
    while (isClosing(character) && piece > 0 && letter == std::string::npos) {
        --piece;
        letter = pieces[piece].icon ? 0 : findLastLetter(pieces[piece].text);
    }
    std::vector<Piece> taken;
    // If "ab、" is full and "。" follows, "b、" moves down and "a" stays. If the letter opens the
    // row, nothing moves, since the row would be left empty.
    if (letter != std::string::npos && piece + letter > 0) {
        taken.assign(pieces.begin() + static_cast<std::ptrdiff_t>(piece), pieces.end());
        taken.front().text.erase(0, letter);
        // At letter 0 the whole piece leaves the row; otherwise its front part stays and is cut
        // off at the letter.
        pieces.resize(letter > 0 ? piece + 1 : piece);
        if (letter > 0) {
            pieces.back().text.resize(letter);
        }
    }
    finishLine();
    // Putting the characters in again one by one counts the new row's width or units afresh.
    for (const Piece& each : taken) {
        if (each.icon) {
            putIcon(each.icon);
        }
        for (Utf8Stepper stepper(each.text); stepper.next();) {
            put(stepper.bytes(), each.color);
        }
    }
}

void RichTextRows::placeWord() {
    if (m_word.isEmpty()) {
        return;
    }
    // A word wider than the row gets a row of its own and sticks out, as it is never split.
    if (!m_line.isEmpty() && m_style.maxWidth >= 0 &&
        m_line.width + m_word.width > static_cast<float>(m_style.maxWidth)) {
        finishLine();
    }
    m_line.width += m_word.width;
    for (const Piece& piece : m_word.pieces) {
        append(m_line, piece.text, piece.color);
    }
    m_word = {};
}

void RichTextRows::addIcon(Node* icon) {
    // The waiting word stands before the icon in the text, so it has to enter the row first.
    placeWord();
    const float width = icon->getContentSize().width;
    // By units, an icon moves down only when the row is already full: at 7 of 8 units it stays and
    // brings the count to 10.
    const bool isFull =
        isMeasured()
            ? m_style.maxWidth >= 0 && m_line.width + width > static_cast<float>(m_style.maxWidth)
            : m_line.units >= m_mostUnits;
    if (isFull && !m_line.isEmpty()) {
        finishLine();
    }
    putIcon(icon);
}

void RichTextRows::breakLine() {
    placeWord();
    // The space gives the row a label, and with it the height of the font.
    if (m_line.isEmpty()) {
        append(m_line, " ", m_color);
    }
    finishLine();
}

void RichTextRows::endRow() {
    // The last word has no space behind it and would still be waiting.
    placeWord();
    if (!m_line.isEmpty()) {
        finishLine();
    }
}

void RichTextRows::finishLine() {
    // Empties the open line first; the widths below come from the finished nodes and not from the
    // line's count.
    const Line line = std::exchange(m_line, {});
    Node* row = Node::create();
    Size size;
    for (const Piece& piece : line.pieces) {
        Node* node = piece.icon;
        Size own;
        if (node) {
            own = node->getContentSize();
        } else {
            RZLabelTTF* label = RZLabelTTF::createWithColor(
                piece.text, m_style.fontType, piece.color,
                m_style.hasShadow && RZLabelTTF::getShadowPattern(piece.color));
            label->setCutoff(true);
            own = {label->getContentSize().width, label->getSizeContainShadow().height};
            node = label;
        }
        node->setAnchorPoint({0, 0});
        node->setPosition({size.width, 0});
        row->addChild(node);
        // Cutting off the fraction after each piece lets the next one start at a whole coordinate.
        size = {std::trunc(size.width + own.width), std::max(size.height, std::trunc(own.height))};
    }
    row->setContentSize(size);
    addRow(row, m_style.textAlignment);
}

void RichTextRows::addRow(Node* node, FONT_ALIGNMENT alignment) {
    m_rows.push_back({node, alignment});
}

Node* RichTextRows::build(int& width, int& height) const {
    width = 0;
    height = 0;
    std::vector<int> tops;
    for (const Row& row : m_rows) {
        const Size& size = row.node->getContentSize();
        // No space above the first row.
        if (height > 0) {
            height = static_cast<int>(static_cast<float>(height) + m_style.lineSpace);
        }
        tops.push_back(height);
        height += static_cast<int>(size.height);
        width = std::max(width, static_cast<int>(size.width));
    }
    // The box takes the full permitted width for alignment, while the caller's width is that of
    // the widest row.
    const int boxWidth = m_style.maxWidth < 0 ? width : m_style.maxWidth;
    Node* box = Node::create();
    box->setContentSize({static_cast<float>(boxWidth), static_cast<float>(height)});
    for (size_t i = 0; i < m_rows.size(); ++i) {
        Node* node = m_rows[i].node;
        const auto rowHeight = static_cast<int>(node->getContentSize().height);
        const float free = static_cast<float>(boxWidth) - node->getContentSize().width;
        const float x = m_rows[i].alignment == FONT_ALIGNMENT_RIGHT    ? std::trunc(free)
                        : m_rows[i].alignment == FONT_ALIGNMENT_CENTER ? std::trunc(free / 2)
                                                                       : 0;
        node->setAnchorPoint({0, 0});
        // Tops count downwards but positions count from the bottom. Two rows of height 20 with a
        // space of 4 have tops 0 and 24 in a height of 44, so they lie at 24 and 0.
        node->setPosition({x, static_cast<float>(height - tops[i] - rowHeight)});
        box->addChild(node);
    }
    return box;
}
