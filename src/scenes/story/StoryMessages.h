#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/Color.h"
#include "engine/Node.h"
#include "scenes/story/StoryHold.h"
#include "scenes/story/StoryStage.h"

class RZLabelTTF;

// What the characters of a story say: up to five lines that appear letter by letter. Eleven layers
// of text are linked to the characters' slots, which give them their places.
class StoryMessages {
public:
    struct Message {
        std::string text;
        int layer = -1;
        // The room that a picture leaves; without it the text stands at its layer's place.
        std::optional<engine::Rect> room;
        int horizontal = 0;  // in the room: 1 left, 3 right, else centred
        int vertical = 0;    // 1 top, 3 bottom, else centred
        std::optional<int> framesToFirstLetter;
        // Goes on by itself so many frames after its last letter.
        std::optional<int> framesToRead;
        // Asks for no tap at its end.
        bool isPassing = false;
        StoryHold hold;
    };

    // Adds its nodes to the layer, which outlives it.
    explicit StoryMessages(engine::Node& layer);

    // ---- layers ----
    void link(int slot, int layer);
    int layerOf(int slot) const { return m_layerOfSlot[slot]; }
    // The two windows at the bottom keep theirs.
    void swapLayers(int one, int other);
    void place(int layer, const engine::Point& offset);
    void setFont(int layer, float size, const engine::Color3& color);
    void resetFonts();

    // ---- messages ----
    // Frames between two letters.
    void setSpeed(int frames) { m_speed = frames; }
    // A negative layer shows nothing and holds nothing up.
    void show(Message message);
    void clear(int code);
    // The next frame. Answers what the message held once it waits for a tap.
    StoryHold update();
    // The rest of the text at once, unless the message goes on by itself.
    void hurry();
    void hideMark();

private:
    static constexpr int LAYERS = 11;
    static constexpr int LINES = 5;

    struct Layer {
        engine::Node* node = nullptr;
        std::array<RZLabelTTF*, LINES> lines{};
        engine::Point home;
        engine::Point textHome;
        engine::Point text;  // lower left of the text, in the node
    };
    struct Line {
        std::string text;
        int begin = 0;  // letters of the message before it
        int end = 0;
        float x = 0;
    };

    bool isBottomWindow() const;
    float lineHeight() const;
    int rows() const;
    void takeLines();
    void placeInRoom();
    void reveal();
    void place(size_t line);
    StoryHold finish();

    engine::Node* m_mark = nullptr;
    std::array<Layer, LAYERS> m_layers;
    std::array<int, StoryStage::SLOTS> m_layerOfSlot;
    int m_speed = 0;

    // The message that appears, if any.
    Message m_message;
    bool m_isShowing = false;
    std::vector<Line> m_lines;
    size_t m_line = 0;
    int m_letters = 0;
    int m_lettersInAll = 0;  // with the rests between lines
    int m_delay = 0;
};
