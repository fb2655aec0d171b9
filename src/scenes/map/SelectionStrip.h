#pragma once

#include <array>
#include <functional>
#include <map>
#include <vector>

#include "engine/Layer.h"

namespace engine {
class Sprite;
}
namespace rzlayout {
class Layout;
}
class RZSSPlayer;

// The menu of the maps: a strip of icons that a finger moves under a fixed frame, with the title of
// what lies in the frame above it. A tap on the frame chooses that. Only what can be seen is made,
// so that the strip may be as long as it likes.
class SelectionStrip : public engine::Layer {
public:
    // For a part of an icon that the plate shows as well: in the frame it gives way to that.
    static constexpr int TAG_OUTSIDE_FRAME = 1;

    struct Entry {
        std::function<engine::Node*()> createIcon;
        std::function<engine::Node*()> createPlate;
        int64_t endTime = 0;  // below 1 for no end
    };
    struct Listener {
        std::function<void(size_t index)> moved;
        std::function<void(size_t index)> chosen;
        // The entry's time is over: those behind it move up.
        std::function<void(size_t index)> ended;
        // Then nothing is left; the strip may go.
        std::function<void()> emptied;
    };

    struct Base {
        const rzlayout::Layout& picture;
        // By how much the strip lies below its usual place. Titles and ground stay in theirs,
        // unless "isWhole" moves them, too.
        float lower = 0;
        bool isWhole = false;
        // Behind the icons, and before all else; where the layouts have them. Null for nothing.
        engine::Node* behind = nullptr;
        engine::Node* before = nullptr;
    };

    static SelectionStrip* create(std::vector<Entry> entries, size_t current, Listener listener,
                                  const Base& base);
    bool init(std::vector<Entry> entries, size_t current, Listener listener, const Base& base);
    // The icons alone, dimmed: those around the one in the frame.
    static engine::Node* createShadow(const std::vector<Entry>& entries, size_t current);
    using Layer::init;

    size_t getCount() const { return m_entries.size(); }
    size_t getCurrent() const { return m_current; }
    void moveTo(size_t index);
    // Makes icons and plates anew, as they may show something else now.
    void renew();
    void setPlatesVisible(bool areVisible);

    // Whether the icons still slide in.
    bool isArriving() const { return m_icons->getRunningActionCount() > 0; }

    // Slides out of the screen, and back.
    void leave();
    void comeBack();
    // Slides out and removes itself, as another strip takes its place.
    void leaveForGood();

    void update(float dt) override;
    bool ccTouchBegan(engine::Touch* touch) override;
    void ccTouchMoved(engine::Touch* touch) override;
    void ccTouchEnded(engine::Touch* touch) override;
    void ccTouchCancelled(engine::Touch* touch) override;

protected:
    void forgetTouches() override { m_isTouched = false; }

private:
    struct Item {
        engine::Node* icon = nullptr;
        engine::Node* plate = nullptr;
        int iconOpacity = -1;
        int plateOpacity = -1;
    };
    struct Arrow {
        engine::Node* node = nullptr;
        int opacity = -1;
    };

    void addFrame();
    void addArrows();

    // ---- motion: in entries, with fractions ----
    void easeTo(float position, float frames);
    void advance(float frames);
    void fling();
    float lastPosition() const;

    // ---- what is seen ----
    void removeEnded();
    void place();
    void placeItem(size_t index);
    void removeItem(size_t index);
    void removeItems();
    void pulse(float frames);
    void updateArrows(float frames);

    void tap(const engine::Point& point);
    void choose(size_t index);

    std::vector<Entry> m_entries;
    Listener m_listener;
    engine::Point m_lift;  // keeps titles and ground in their place
    size_t m_current = 0;
    bool m_isEnabled = true;
    bool m_hasChosen = false;  // waits until the strip rests

    float m_position = 0;
    float m_placedPosition = -1;
    float m_easeFrom = 0;
    float m_easeTo = 0;
    float m_easeFrames = 0;
    float m_easeLeft = 0;

    bool m_isTouched = false;
    bool m_isDragged = false;
    engine::Point m_touchStart;
    float m_touchPosition = 0;
    float m_touchX = 0;
    float m_lastX = 0;
    // Points a frame, the newest last.
    std::array<float, 7> m_speeds{};

    float m_pulse = 0;
    std::map<size_t, Item> m_items;
    // Children.
    engine::Node* m_icons = nullptr;
    engine::Node* m_plates = nullptr;
    engine::Node* m_frame = nullptr;
    RZSSPlayer* m_effect = nullptr;
    std::array<Arrow, 2> m_arrows;
};
