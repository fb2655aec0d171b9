#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "engine/Color.h"
#include "engine/Node.h"
#include "scenes/story/StoryHold.h"

namespace engine {
class ColorLayer;
class Sprite;
}  // namespace engine

// The pictures of a story: two backgrounds, a title, and characters in slots, which commands name
// by codes. What isn't there is left out, and its command holds up nothing.
class StoryStage {
public:
    static constexpr int SLOTS = 15;
    // The windows at the bottom of the screen stand for two slots that never hold a character.
    static constexpr int BOTTOM_WINDOW = 13;
    static constexpr int RAISED_WINDOW = 14;
    enum Code { CODE_BACKGROUND = 1, CODE_FRONT_BACKGROUND = 2, CODE_ALL = 128 };

    struct Look {
        int scalePercent = 100;
        bool isFlipped = false;
        float fadeSeconds = 0;
    };
    struct Shake {
        int count = 0;
        int amplitude = 0;
        int speed = 0;
        int pattern = 0;
    };

    // Adds its nodes to the layer, which outlives it.
    explicit StoryStage(engine::Node& layer);

    // ---- what a code names ----
    static std::vector<int> slotsOf(int code);
    // One slot; 0 for codes that name none.
    static int slotOf(int code);
    static int firstSlotOf(int code) { return code == CODE_ALL ? 2 : slotOf(code); }

    // ---- pictures ----
    void setPicture(int code, const std::string& file, const Look& look, const StoryHold& hold);
    void removePicture(int code);
    void setTitle(const std::string& file);
    void setTitleVisible(bool isVisible);
    // Everything goes.
    void clear();

    // ---- effects ----
    // When everything fades, the backgrounds keep their opacity but take their time.
    void fade(int code, float seconds, uint8_t opacity, const StoryHold& hold);
    void fadeIn(int code, float seconds, const StoryHold& hold);
    void fadeOut(int code, float seconds, const StoryHold& hold);
    void tint(int code, float seconds, const engine::Color3& color, const StoryHold& hold);
    void scale(int slot, float scaleX, float scaleY, float seconds, const StoryHold& hold);
    void jump(int code, int count, float height, float seconds, const StoryHold& hold);
    void stopPictures(int code);
    void shake(int code, const Shake& shake, const StoryHold& hold);
    void stopShake(int code);
    // The screen comes in from a colour, or goes out to it.
    void colorIn(const engine::Color3& color, float seconds, const StoryHold& hold);
    void colorOut(const engine::Color3& color, float seconds, const StoryHold& hold);

    // ---- places of characters ----
    void slideIn(int code, int side, float seconds, const StoryHold& hold);
    void slideOut(int code, int side, float seconds, const StoryHold& hold);
    void move(int slot, const engine::Point& offset, bool isHome, float seconds,
              const StoryHold& hold);
    void setPlace(int slot, const engine::Point& offset) {
        m_slots[slot].place = homeOf(slot) + offset;
    }
    void takePlace(int slot) { m_slots[slot].node->setPosition(m_slots[slot].place); }
    void setAnchor(int code, const engine::Point& anchor);
    void bringToFront(int slot);

    // Greys all characters but the one that talks; code 1 brightens all.
    void highlight(int code);
    void setAlwaysBright(bool isBright) { m_isAlwaysBright = isBright; }

    // Where a balloon, which stands in a slot as characters do, leaves room for its text.
    std::optional<engine::Rect> balloonRect(int code) const;

private:
    struct Slot {
        engine::Node* node = nullptr;
        engine::Sprite* picture = nullptr;
        std::string file;  // of the picture
        engine::Point place;
        engine::Point anchor{0.5f, 0};
        engine::Color3 color = engine::kWhite;
    };
    struct Background {
        engine::Node* view = nullptr;
        engine::Sprite* picture = nullptr;
    };

    static engine::Point homeOf(int slot);
    // 0 or 1 for the backgrounds' codes, else -1.
    static int viewOf(int code) { return code == 1 || code == 2 ? code - 1 : -1; }

    void setBackground(int view, const std::string& file, const Look& look, const StoryHold& hold);
    void setCharacter(int slot, const std::string& file, const Look& look, const StoryHold& hold);
    // Pictures that a code names.
    std::vector<engine::Sprite*> picturesOf(int code) const;

    engine::Node& m_layer;
    std::array<Background, 2> m_backgrounds;
    std::array<Slot, SLOTS> m_slots;
    engine::ColorLayer* m_color = nullptr;
    engine::Sprite* m_title = nullptr;
    bool m_isAlwaysBright = false;
};
