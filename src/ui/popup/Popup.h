#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "ui/scroll/ScrolledTaps.h"
#include "ui/widgets/RZPopupWindow.h"

// A popup as its player reads it, from the top: title, rows, buttons. Margins, the sound of a tap,
// closing and the back key come by themselves. popups().show({…}) opens one over a screen.
struct PopupButton {
    using Color = RZCommonButton::BUTTON_COLOR_TYPE;
    using Size = RZCommonButton::BUTTON_SIZE_TYPE;

    std::string label;                // without one only the back key presses it
    std::function<void()> then = {};  // once the popup is gone
    std::function<bool()> when = {};  // asked in every frame; else the button sleeps
    bool isLate = false;              // sleeps for a reading time: nobody taps past the text
    bool isBack = false;              // the back key presses it
    bool stays = false;               // the popup does, and "then" comes at once
    Color color = RZCommonButton::BUTTON_BROWN;
    Size size = RZCommonButton::BUTTON_MEDIUM;
    std::string picture = {};        // in the place of the label
    int tag = engine::Node::kNoTag;  // for lessons that point to it
};

// Empty texts, null nodes and empty functions are left out, with the room above them.
class PopupRow : public FontCodes {
public:
    // How a popup closes: with the sound of a tap, and then it goes on.
    using Closing = std::function<std::function<void()>(std::function<void()> then)>;

    // Between two rows, instead of the usual one; before the first, on top of the title's own.
    PopupRow(int room) : m_room(room) {}
    // Breaks into lines; its tags hold.
    PopupRow(const std::string& text, FONT_COLOR color = FONT_COLOR_NORMAL,
             FONT_PATTERN pattern = FONT_PATTERN_12);
    template <std::convertible_to<std::string> Text>
    PopupRow(const Text& text, FONT_COLOR color = FONT_COLOR_NORMAL,
             FONT_PATTERN pattern = FONT_PATTERN_12)
        : PopupRow(std::string(text), color, pattern) {}
    template <std::convertible_to<std::string> Text>
    PopupRow(const Text& text, FONT_PATTERN pattern)
        : PopupRow(std::string(text), FONT_COLOR_NORMAL, pattern) {}
    PopupRow(engine::Node* node);
    // Side by side.
    PopupRow(const RZPopupWindow::Items& nodes);
    // Adds to the window what no other row can say.
    template <std::invocable<RZPopupWindow&> Add>
    PopupRow(Add add) : m_add(std::move(add)) {}

    static PopupRow red(const std::string& text, FONT_PATTERN pattern = FONT_PATTERN_12);
    static PopupRow left(const std::string& text, FONT_PATTERN pattern = FONT_PATTERN_12);
    // A player wrote it: its tags are shown as they are.
    static PopupRow plain(const std::string& text, FONT_PATTERN pattern = FONT_PATTERN_12);
    // A line that is asked for in every frame, as what sliders come to.
    static PopupRow live(std::function<std::string()> ask, FONT_COLOR color = FONT_COLOR_NORMAL,
                         FONT_PATTERN pattern = FONT_PATTERN_12);

    // In a dark or a light box, where a text scrolls that is higher than that.
    static PopupRow scrolled(const std::string& text, float mostHeight = 236);
    static PopupRow boxed(const std::string& text, float mostHeight = 236);
    // Any body, with parts that can be tapped.
    static PopupRow scrolled(engine::Node* body, float mostHeight,
                             std::vector<ScrolledTaps::Area> taps = {});

    // Icons, which scroll when they are many.
    static PopupRow characters(const RZPopupWindow::Items& icons);
    // One below the other on a black ground.
    static PopupRow onBlack(const RZPopupWindow::Items& sliders);
    static PopupRow buttons(std::vector<PopupButton> buttons);

private:
    friend struct Popup;
    friend PopupRow lines(std::vector<PopupRow> rows);

    bool isEmpty() const { return !m_add && m_buttons.empty(); }
    void addTo(RZPopupWindow& popup, const Closing& closing) const;

    std::optional<int> m_room;
    std::function<void(RZPopupWindow&)> m_add;
    std::vector<PopupButton> m_buttons;
    std::vector<PopupRow> m_lines;
};

// One below the other without room between them.
PopupRow lines(std::vector<PopupRow> rows);

struct Popup {
    using Closing = PopupRow::Closing;

    std::string title = {};
    bool isWarning = false;      // the title is red
    bool isTitleOnBand = false;  // at the upper edge
    std::vector<PopupRow> rows = {};
    float width = RZPopupWindow::DEFAULT_WIDTH;
    // The back key presses the marked one, or the only one.
    std::vector<PopupButton> buttons = {};

    // The usual ones; the last two are marked for the back key.
    static PopupButton ok(std::function<void()> then = {});
    static PopupButton yes(std::function<void()> then = {});
    static PopupButton no(std::function<void()> then = {});
    static PopupButton close(std::function<void()> then = {});

    // Adds rows below those that are there, for loops and conditions.
    void add(const std::vector<PopupRow>& more);

    // Over a layer that has no screen's popups().
    void showOver(engine::Layer& layer, int priority) const;
    // For a place of its own, where buttons close nothing unless they are told how.
    RZPopupWindow* create(int priority, const Closing& closing = {}) const;
    // What the back key does in such a place.
    std::function<void()> getBack(const Closing& closing) const;

private:
    // With each line, and the buttons at the end.
    std::vector<PopupRow> listRows() const;
};
