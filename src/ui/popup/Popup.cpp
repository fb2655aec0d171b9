/*
 * Turns a description read from top to bottom into a window that is built from bottom to top. A
 * PopupRow carries a function that adds it to a window, a set of buttons, a room or a list of
 * lines. listRows() flattens these and appends the popup's own buttons; create() works out the
 * room above each row and adds them in reverse. A Closing wraps a button's action so that the
 * popup goes first and the action follows. showOver() supplies one and gives it to both create()
 * and getBack(), so that taps and the back key end the popup in the same way.
 */
#include "ui/popup/Popup.h"

#include <algorithm>
#include <limits>
#include <ranges>

#include "engine/Actions.h"
#include "engine/ColorLayer.h"
#include "framework/core/Log.h"
#include "framework/core/WeakPointer.h"
#include "sound/SoundManager.h"
#include "text/common.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/HelpTextPopups.h"
#include "ui/popup/PopupOverlay.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupBoxSprite.h"

using engine::Node;

namespace {

constexpr int kMargin = RZPopupWindow::MARGIN;

// Keeps a button asleep until it may be pressed.
class Waking : public Node {
public:
    bool init(RZCommonButton* button, const PopupButton& look) {
        constexpr float kReadingTime = 1.5f;
        if (!Node::init()) {
            return false;
        }
        m_button = button;
        m_when = look.when;
        m_timeLeft = look.isLate ? kReadingTime : 0;
        scheduleUpdate();
        // Sets the state at once, so that a sleeping button can't be pressed before the first
        // frame comes.
        update(0);
        return true;
    }
    using Node::init;

    void update(float dt) override {
        m_timeLeft -= dt;
        // A late button with a condition needs both: 1.5 seconds gone and when() true. As when()
        // is asked again in later frames, an awake button can fall asleep again.
        m_button->setEnabled(m_timeLeft <= 0 && (!m_when || m_when()));
    }

private:
    RZCommonButton* m_button = nullptr;  // in the same popup
    std::function<bool()> m_when;
    float m_timeLeft = 0;
};

std::function<void()> pressing(const PopupButton& button, const Popup::Closing& closing) {
    // A Closing takes over the sound and the order of things. Without one, or for a button that
    // stays, the press plays the sound here and calls "then" directly.
    if (closing && !button.stays) {
        return closing(button.then);
    }
    return [then = button.then] {
        SoundManager::playTapSE();
        if (then) {
            then();
        }
    };
}

void addButtons(RZPopupWindow& popup, const std::vector<PopupButton>& buttons,
                const Popup::Closing& closing) {
    RZPopupWindow::Buttons row;
    for (const PopupButton& button : buttons) {
        // Such a button gets no place in the row, but getBack() still finds it in the list, so it
        // can serve the back key alone.
        if (button.label.empty() && button.picture.empty()) {
            continue;
        }
        row.push_back(RZPopupWindow::createButton({.label = button.label,
                                                   .tag = button.tag,
                                                   .colorType = button.color,
                                                   .sizeType = button.size,
                                                   .imageFile = button.picture},
                                                  pressing(button, closing)));
        if (button.when || button.isLate) {
            popup.addChild(engine::make<Waking>(row.back(), button));
        }
    }
    // Counts only the buttons that are shown: of three with one lacking label and picture, the
    // other two go to addTwoButtons().
    if (row.size() == 1) {
        popup.addButton(row[0]);
    } else {
        row.size() == 2 ? popup.addTwoButtons(row) : popup.addThreeButtons(row);
    }
}

// Takes a reference to each node, because a row can be stored and copied before a window takes the
// nodes in.
std::vector<engine::Ref<Node>> keep(const RZPopupWindow::Items& nodes) {
    return {nodes.begin(), nodes.end()};
}

}  // namespace

// ---- rows ---------------------------------------------------------------------------------------

PopupRow::PopupRow(const std::string& text, FONT_COLOR color, FONT_PATTERN pattern) {
    // Without text m_add stays unset, which is how isEmpty() knows the row and create() drops it.
    if (!text.empty()) {
        m_add = [=](RZPopupWindow& popup) { popup.addTextArea(text, color, pattern); };
    }
}

PopupRow::PopupRow(Node* node) {
    if (node) {
        m_add = [kept = engine::Ref(node)](RZPopupWindow& popup) { popup.addItem(kept); };
    }
}

PopupRow::PopupRow(const RZPopupWindow::Items& nodes) {
    if (!nodes.empty()) {
        m_add = [kept = keep(nodes)](RZPopupWindow& popup) {
            popup.addItems({kept.begin(), kept.end()});
        };
    }
}

PopupRow PopupRow::red(const std::string& text, FONT_PATTERN pattern) {
    return {text, FONT_COLOR_RED, pattern};
}

PopupRow PopupRow::left(const std::string& text, FONT_PATTERN pattern) {
    if (text.empty()) {
        // Converts to a row without m_add, which counts as empty. The lambda below would count as
        // content even with nothing to show.
        return text;
    }
    return [=](RZPopupWindow& popup) { popup.addTextAreaLeft(text, FONT_COLOR_NORMAL, pattern); };
}

PopupRow PopupRow::plain(const std::string& text, FONT_PATTERN pattern) {
    if (text.empty()) {
        return text;
    }
    return [=](RZPopupWindow& popup) {
        popup.setPlainText(true);
        popup.addTextArea(text, FONT_COLOR_NORMAL, pattern);
        // The setting belongs to the window, not to the text. Left on, it would also apply to the
        // rows added next, which stand above this one.
        popup.setPlainText(false);
    };
}

PopupRow PopupRow::live(std::function<std::string()> ask, FONT_COLOR color, FONT_PATTERN pattern) {
    return [=](RZPopupWindow& popup) {
        RZLabelTTF* const label = RZLabelTTF::createWithColor(ask(), pattern, color);
        popup.addItem(label);
        LiveText::keep(label, ask);
    };
}

PopupRow lines(std::vector<PopupRow> rows) {
    // Empty rows go before the zeros are put in, so "A", "", "B" become A, 0, B. Each 0 replaces
    // the usual margin in create(). A row that is only a room counts as empty here and is dropped
    // as well.
    std::erase_if(rows, [](const PopupRow& row) { return row.isEmpty(); });
    PopupRow all("");
    for (const PopupRow& row : rows) {
        if (!all.m_lines.empty()) {
            all.m_lines.push_back(0);
        }
        all.m_lines.push_back(row);
    }
    return all;
}

PopupRow PopupRow::scrolled(const std::string& text, float mostHeight) {
    return [=](RZPopupWindow& popup) { popup.addScrollText(text, mostHeight); };
}

PopupRow PopupRow::boxed(const std::string& text, float mostHeight) {
    return [=](RZPopupWindow& popup) {
        popup.addScrollText(text, mostHeight, FONT_COLOR_BLACK, RZPopupBoxSprite::BEIGE);
    };
}

PopupRow PopupRow::scrolled(Node* body, float mostHeight, std::vector<ScrolledTaps::Area> taps) {
    // The captured Ref hides the bare pointer of the same name and keeps the body alive until the
    // window is built.
    return [=, body = engine::Ref(body)](RZPopupWindow& popup) {
        LTScrollView* const view = popup.buildScrollView(body, mostHeight);
        popup.addChild(view);
        UtilityForList::addVerticalScrollBar(&popup, view);
        ScrolledTaps::addTo(*view, taps);
        // The view came in through addChild(), so the window's height is raised by hand. The cast
        // drops a fraction: 120.7 adds 120.
        popup.addHeight(static_cast<int>(view->getContentSize().height));
    };
}

PopupRow PopupRow::characters(const RZPopupWindow::Items& icons) {
    if (icons.empty()) {
        return icons;
    }
    return [kept = keep(icons)](RZPopupWindow& popup) {
        popup.addCharacterIconScrollView({kept.begin(), kept.end()});
    };
}

PopupRow PopupRow::onBlack(const RZPopupWindow::Items& sliders) {
    // The ground is as wide as the widest slider and as high as all of them together. Sliders of
    // 200x30 and 180x40 give 200x70; the first then stands with its lower edge at 40, the second
    // at 0, both centred at 100.
    engine::Size size;
    for (const Node* slider : sliders) {
        size.width = std::max(size.width, slider->getContentSize().width);
        size.height += slider->getContentSize().height;
    }
    Node* const ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    float y = size.height;
    for (Node* const slider : sliders) {
        y -= slider->getContentSize().height;
        UtilityForKorvel::addChildAt(ground, slider, {size.width / 2, y}, {0.5f, 0});
    }
    return ground;
}

PopupRow PopupRow::buttons(std::vector<PopupButton> buttons) {
    PopupRow row(0);
    // The 0 above chose the constructor for a room. If m_room stayed set, create() would take the
    // row for a room and skip its buttons.
    row.m_room.reset();
    row.m_buttons = std::move(buttons);
    return row;
}

void PopupRow::addTo(RZPopupWindow& popup, const Closing& closing) const {
    // create() has dropped the empty rows by now, so a row without m_add has buttons.
    m_add ? m_add(popup) : addButtons(popup, m_buttons, closing);
}

// ---- the popup ----------------------------------------------------------------------------------

PopupButton Popup::ok(std::function<void()> then) {
    return {rzresource::common::OK_STR, std::move(then)};
}

PopupButton Popup::yes(std::function<void()> then) {
    return {rzresource::common::YES_STR, std::move(then)};
}

PopupButton Popup::no(std::function<void()> then) {
    return {.label = rzresource::common::NO_STR, .then = std::move(then), .isBack = true};
}

PopupButton Popup::close(std::function<void()> then) {
    return {.label = rzresource::common::CLOSE, .then = std::move(then), .isBack = true};
}

void Popup::add(const std::vector<PopupRow>& more) {
    rows.insert(rows.end(), more.begin(), more.end());
}

std::vector<PopupRow> Popup::listRows() const {
    std::vector<PopupRow> all;
    for (const PopupRow& row : rows) {
        // A row with lines is replaced by them. If lines() kept nothing, the row passes on as an
        // empty one and create() drops it.
        if (row.m_lines.empty()) {
            all.push_back(row);
        }
        all.insert(all.end(), row.m_lines.begin(), row.m_lines.end());
    }
    // As one more row, the popup's own buttons get their margin like the others and are found by
    // getBack(). Without buttons this row is empty and drops out.
    all.push_back(PopupRow::buttons(buttons));
    return all;
}

RZPopupWindow* Popup::create(int priority, const Closing& closing) const {
    const std::vector<PopupRow> all = listRows();
    // A title brings its own margins.
    const int edge = title.empty() ? kMargin : 0;
    struct Placed {
        // Points into the flattened list, which must stay unchanged as long as the placed rows are
        // in use.
        const PopupRow& row;
        int roomAbove;
    };
    std::vector<Placed> placed;
    std::optional<int> room;
    for (const PopupRow& row : all) {
        // Rooms in a row add up and replace the margin above the next row: 5, 10, "A" puts 15
        // above A.
        if (row.m_room) {
            room = room.value_or(0) + *row.m_room;
            continue;
        }
        if (!row.isEmpty()) {
            placed.push_back({row, room.value_or(placed.empty() ? edge : kMargin)});
        }
        // Cleared after an empty row too, so its room doesn't pass to the next one: "A", 5, "",
        // "B" leaves the usual margin above B.
        room.reset();
    }

    // The window grows from below.
    RZPopupWindow* const popup = RZPopupWindow::createMessagePopup(priority, {width, 0});
    for (const Placed& next : placed | std::views::reverse) {
        // The room above a row is added after it. Rows A and B without a title go in as B, margin,
        // A, margin.
        next.row.addTo(*popup, closing);
        popup->addHeight(next.roomAbove);
    }
    if (isTitleOnBand) {
        UtilityForHelp::addListTitle(*popup, title);
    } else if (!title.empty()) {
        popup->addTitle(title,
                        isWarning ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL);
    }
    popup->resizeHeight();
    return popup;
}

std::function<void()> Popup::getBack(const Closing& closing) const {
    std::vector<PopupButton> all;
    // Buttons inside the rows count too, and the first marked one from the top wins.
    for (const PopupRow& row : listRows()) {
        all.insert(all.end(), row.m_buttons.begin(), row.m_buttons.end());
    }
    const auto marked = std::ranges::find_if(all, &PopupButton::isBack);
    // Without a mark the choice is clear only for a single button. With none or several, the error
    // is logged and the result does nothing, but can still be called.
    if (marked == all.end() && all.size() != 1) {
        logMessage(LogLevel::Error, "Popup", "the back key has no button in \"%s\"", title.c_str());
        return [] {};
    }
    const PopupButton& button = marked != all.end() ? *marked : all[0];
    // The key doesn't go through the button on the screen and its sleep, so the condition is asked
    // here at the moment of the press.
    return [press = pressing(button, closing), when = button.when] {
        if (!when || when()) {
            press();
        }
    };
}

void Popup::showOver(engine::Layer& layer, int priority) const {
    // The closings are made before the overlay exists, so they share this slot, which is filled
    // once the overlay is there.
    const auto open = std::make_shared<WeakPointer<PopupOverlay>>();
    const Closing closing = [open](std::function<void()> then) {
        return [open, then = std::move(then)] {
            // Emptying the slot lets only the first press through: a second button or the back key
            // then finds null, and "then" can't run twice. The pointer is also null if the overlay
            // has gone in another way.
            PopupOverlay* const overlay = std::exchange(*open, {}).get();
            if (!overlay) {
                return;  // It's closing.
            }
            SoundManager::playTapSE();
            overlay->closePopup(engine::Call::create([overlay, then] {
                // Copied to the stack, since removeFromParent() may destroy the overlay together
                // with the running action and what this lambda has captured. From there on only
                // the copy is used.
                const auto next = then;
                overlay->removeFromParent();
                if (next) {
                    next();
                }
            }));
        };
    };
    PopupOverlay* const overlay =
        PopupOverlay::create(create(priority, closing), priority, getBack(closing));
    *open = WeakPointer<PopupOverlay>(overlay);
    overlay->setLayerBgDisp(false);  // The screens of the boot stay as bright as they are.
    // The highest order there is draws the overlay over the layer's other children.
    layer.addChild(overlay, std::numeric_limits<int>::max());
    overlay->showPopup(nullptr);
}
