/*
 * Shows a message letter by letter in labels made once by the constructor, and hands back its hold
 * when the story has to wait for a tap. Slots find their layers through m_layerOfSlot, where -1
 * means none until link() sets one. show() splits the text into m_lines and places it; then each
 * update() counts m_letters up, reveal() fills the labels and finish() chooses between going on
 * and waiting. One message appears at a time, though layers of earlier ones stay visible until
 * they are cleared.
 */
#include "scenes/story/StoryMessages.h"

#include <algorithm>
#include <cmath>

#include "engine/Sprite.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextTools.h"
#include "framework/core/Utf8.h"
#include "ui/label/RZLabelTTF.h"

namespace {

constexpr int DEPTH_OF_LAYERS = 205;
constexpr int DEPTH_OF_MARK = 207;

constexpr float FONT_SIZE = KorvelCommon::m_script_message_font_m;
constexpr float LINE_HEIGHT = 18;
constexpr float WINDOW_LINE_HEIGHT = 23.4f;
// The pause between two lines, in letters.
constexpr int REST = 10;

constexpr float MARK_GAP = 2;

// The picture jumps inside a holder, so place() can move the holder without disturbing the action.
// If the picture can't be made, the holder is still there and callers need no null check.
engine::Node* createMark() {
    engine::Node* const mark = engine::Node::create();
    mark->setVisible(false);
    if (engine::Sprite* const picture = engine::Sprite::create("scenario_nextbtn.png")) {
        picture->setAnchorPoint({});
        mark->addChild(picture);
        picture->runAction(engine::RepeatForever::create(engine::JumpBy::create(1, {}, 5, 2)));
    }
    return mark;
}

engine::Size sizeOf(int layer) {
    return layer == 0    ? engine::Size{320, 94}
           : layer == 10 ? engine::Size{320, 107}
                         : engine::Size{150, 180};
}

}  // namespace

StoryMessages::StoryMessages(engine::Node& layer) : m_mark(createMark()) {
    m_layerOfSlot.fill(-1);
    layer.addChild(m_mark, DEPTH_OF_MARK);
    for (int i = 0; i < LAYERS; ++i) {
        Layer& each = m_layers[i];
        each.node = engine::Node::create();
        each.node->setContentSize(sizeOf(i));
        each.node->setAnchorPoint({0.5f, 0});
        each.node->setVisible(false);
        layer.addChild(each.node, DEPTH_OF_LAYERS);
        for (RZLabelTTF*& line : each.lines) {
            line = RZLabelTTF::createRZFont("", FONT_SIZE, engine::kBlack, false);
            line->setAnchorPoint({0, 0.5f});
            each.node->addChild(line);
        }
    }
}

void StoryMessages::link(int slot, int layer) {
    if (layer < 0 || layer >= LAYERS) {
        return;
    }
    Layer& linked = m_layers[layer];
    switch (slot) {
    case StoryStage::BOTTOM_WINDOW:
        linked.home = {160, 0};
        linked.textHome = {10, 20};
        break;
    case StoryStage::RAISED_WINDOW:
        linked.home = {160, 25};
        linked.textHome = {42, 30};
        break;
    default: linked.home = {160, 240}; linked.textHome = {10, 80};
    }
    m_layerOfSlot[slot] = layer;
    place(layer, {});
}

// Only the mapping changes. Homes and fonts belong to the layers, so each speaker's next lines
// appear where the other's did.
void StoryMessages::swapLayers(int one, int other) {
    if (std::max(one, other) < StoryStage::BOTTOM_WINDOW) {
        std::swap(m_layerOfSlot[one], m_layerOfSlot[other]);
    }
}

// The offset counts from the layer's home and isn't added to an earlier one. This also undoes the
// place that a room has set, which show() alone doesn't.
void StoryMessages::place(int layer, const engine::Point& offset) {
    if (layer >= 0) {
        m_layers[layer].node->setPosition(m_layers[layer].home + offset);
        m_layers[layer].text = m_layers[layer].textHome;
    }
}

void StoryMessages::setFont(int layer, float size, const engine::Color3& color) {
    if (layer >= 0) {
        for (RZLabelTTF* const line : m_layers[layer].lines) {
            line->setFontSize(size);
            line->setColor(color);
        }
    }
}

void StoryMessages::resetFonts() {
    for (const Layer& layer : m_layers) {
        for (RZLabelTTF* const line : layer.lines) {
            line->setFontSize(FONT_SIZE);
        }
    }
}

bool StoryMessages::isBottomWindow() const {
    return m_message.layer == m_layerOfSlot[StoryStage::BOTTOM_WINDOW] ||
           m_message.layer == m_layerOfSlot[StoryStage::RAISED_WINDOW];
}

float StoryMessages::lineHeight() const {
    return isBottomWindow() ? WINDOW_LINE_HEIGHT : LINE_HEIGHT;
}

// Keeps the first line at the same height for short texts: in a window, one line and three lines
// both begin two rows above the lowest. It depends on m_lines, so takeLines() must have run.
int StoryMessages::rows() const {
    return !isBottomWindow() ? 5 : m_lines.size() < 4 ? 3 : 4;
}

// takeLines() reads m_message and placeInRoom() needs the lines, hence the order. Replacing
// m_message also lets go of the hold of a message that was still appearing.
void StoryMessages::show(Message message) {
    if (message.layer < 0) {
        return;
    }
    m_message = std::move(message);
    m_isShowing = true;
    m_letters = 0;
    m_line = 0;
    m_delay = m_message.framesToFirstLetter.value_or(m_speed);
    takeLines();
    if (m_message.room) {
        placeInRoom();
    }
    hideMark();
    m_layers[m_message.layer].node->setVisible(true);
}

void StoryMessages::takeLines() {
    const bool isShort = m_message.room && isBottomWindow();
    const std::vector<std::string> texts = UtilityForKorvel::SplitString(m_message.text, "\n");
    m_lines.clear();
    int letters = 0;
    for (size_t i = 0; i < LINES; ++i) {
        RZLabelTTF* const label = m_layers[m_message.layer].lines[i];
        label->setString("");
        if (i >= texts.size() || (isShort && i + 1 == LINES)) {
            continue;
        }
        // Braces evaluate from left to right, so begin gets the old count and end the new one:
        // "Hello" and "you" become 0 to 5 and 5 to 8.
        Line line{texts[i], letters, letters += static_cast<int>(utf8Length(texts[i]))};
        if (m_message.room && m_message.horizontal != 1) {
            label->setString(line.text);
            const float free = m_message.room->width - label->getContentSize().width;
            line.x = std::trunc(m_message.horizontal == 3 ? free : free / 2);
            label->setString("");
        }
        m_lines.push_back(std::move(line));
    }
    // The rests add steps after the last letter: lines of 5 and 3 letters make 18, and steps 9 to
    // 18 reveal nothing more. Without letters the total is 0, so size() - 1 isn't used on an empty
    // m_lines.
    m_lettersInAll = letters > 0 ? letters + REST * static_cast<int>(m_lines.size() - 1) : 0;
}

void StoryMessages::placeInRoom() {
    Layer& layer = m_layers[m_message.layer];
    const engine::Rect& room = *m_message.room;
    const float height = lineHeight() * m_lines.size();
    const float free = m_message.vertical == 1   ? room.height - height
                       : m_message.vertical == 3 ? 0
                                                 : (room.height - height) / 2;
    // The rows are counted from the lowest that a message can have.
    const float below = lineHeight() * (rows() - static_cast<float>(m_lines.size()));
    layer.text = room.origin();
    // place() sets the last line "below" above the text's origin, so that is taken off here; half
    // a line is added because labels are anchored at mid-height. Two lines of 18 centred in a room
    // 100 high give 32 - 54 + 9 = -13, and the last line ends up at 54 - 13 = 41.
    layer.node->setPosition(
        {layer.node->getContentSize().width / 2, free - below + lineHeight() / 2});
}

StoryHold StoryMessages::update() {
    if (!m_isShowing || m_delay-- > 0) {
        return nullptr;
    }
    m_delay = m_speed;
    if (m_letters < m_lettersInAll) {
        ++m_letters;
        reveal();
        return nullptr;
    }
    // hurry() has only moved the counter; the lines it jumped over are filled here.
    reveal();
    return finish();
}

void StoryMessages::reveal() {
    for (; m_line < m_lines.size(); ++m_line) {
        place(m_line);
        if (m_letters < m_lines[m_line].end) {
            return;
        }
    }
}

void StoryMessages::place(size_t index) {
    const Layer& layer = m_layers[m_message.layer];
    const Line& line = m_lines[index];
    RZLabelTTF* const label = layer.lines[index];
    // For a line from 5 to 8, a count of 7 shows 2 letters, and 8 or more shows 3.
    const int shown = std::min(m_letters, line.end) - line.begin;
    label->setString(utf8Prefix(line.text, std::max(shown, 0)));
    label->setPosition({layer.text.x + line.x,
                        layer.text.y + lineHeight() * (rows() - 1 - static_cast<float>(index))});

    // The mark is a sibling of the node, not its child, so the node's lower left corner has to be
    // added to the label's position.
    const engine::Point corner =
        layer.node->getPosition() - engine::Point{layer.node->getContentSize().width / 2, 0};
    const engine::Size& size = label->getContentSize();
    m_mark->setPosition(corner + label->getPosition() +
                        engine::Point{size.width + MARK_GAP, -size.height / 2});
}

StoryHold StoryMessages::finish() {
    // A value of 3 lets two calls pass and goes on at the third. Calls come m_speed + 1 updates
    // apart.
    if (m_message.framesToRead && (*m_message.framesToRead)-- > 1) {
        return nullptr;
    }
    m_isShowing = false;
    // Taken out of m_message, or the copy there would keep the story waiting after the tap. For a
    // message that goes on by itself, the local one dies on return and frees the story.
    StoryHold hold = std::exchange(m_message.hold, nullptr);
    if (m_message.framesToRead || m_message.isPassing) {
        return nullptr;
    }
    m_mark->setVisible(true);
    return hold;
}

void StoryMessages::hurry() {
    if (m_isShowing && !m_message.framesToRead && !m_message.isPassing) {
        m_delay = 0;
        m_letters = m_lettersInAll;
    }
}

void StoryMessages::hideMark() {
    m_mark->setVisible(false);
}

// Also ends the message that is appearing, even when another layer is hidden; dropping its hold
// lets the story go on.
void StoryMessages::clear(int code) {
    for (int i = 0; i < LAYERS; ++i) {
        if (code == StoryStage::CODE_ALL || i == m_layerOfSlot[StoryStage::slotOf(code)]) {
            m_layers[i].node->setVisible(false);
        }
    }
    m_isShowing = false;
    m_message.hold = nullptr;
    hideMark();
}
