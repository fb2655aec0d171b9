#pragma once

#include <vector>

#include "ui/richtext/LineBreakType.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZGradientWindow.h"

class LTScrollView;
class RZSlideText;

// The popup of all screens. It is built from the bottom up: each added row stands on the ones
// before it, so the buttons come first and the title last. resizeHeight() then fits the window to
// its rows; the caller adds it, places it and shows it with UIAnimation::showPopup(). Its buttons
// take no touch in its first moment: the second tap of a hasty player wasn't meant for them.
class RZPopupWindow : public RZGradientWindow, public FontCodes {
public:
    using Items = std::vector<engine::Node*>;
    using Buttons = std::vector<RZCommonButton*>;

    static constexpr float DEFAULT_WIDTH = 288;
    // The usual room between the rows.
    static constexpr int MARGIN = 16;
    static constexpr int DEFAULT_BUTTON_PRIORITY = -128;

    static RZPopupWindow* createNormalPopup(const engine::Size& size,
                                            const engine::Color4& start = kBottomColor,
                                            const engine::Color4& end = kTopColor);
    // With ornaments.
    static RZPopupWindow* createDecorationPopup(const engine::Size& size,
                                                const engine::Color4& start = kBottomColor,
                                                const engine::Color4& end = kTopColor);
    // The usual beginning of a message: decorated, in the middle of the window, with the first
    // margin. The buttons come next.
    static RZPopupWindow* createMessagePopup(int buttonPriority = DEFAULT_BUTTON_PRIORITY,
                                             const engine::Size& size = {DEFAULT_WIDTH, 0});
    static RZPopupWindow* createSmallPopup(const engine::Size& size);
    static RZPopupWindow* createDecoratedSmallPopup(const engine::Size& size);

    bool isArriving() const { return m_isArriving; }
    void onEnter() override;

    // ---- height: where the next row will stand ----
    void addHeight(int amount) { m_height += amount; }
    int getHeight() const { return m_height; }
    void resizeHeight();

    // For the menus and scroll views of the rows that follow.
    void setMenuButtonPriority(int priority) { m_buttonPriority = priority; }
    int getMenuButtonPriority() const { return m_buttonPriority; }
    void setLineBreakType(AUTO_LINE_BREAK_TYPE type) { m_lineBreakType = type; }
    // The texts that follow are a player's own: their tags are shown as they are.
    void setPlainText(bool isPlain) { m_isPlainText = isPlain; }
    bool isPlainText() const { return m_isPlainText; }

    // What the back key does, when the popup stands in a queue of popups.
    void setBackButtonDelegate(const FastDelegate0& delegate) { m_backButtonDelegate = delegate; }
    void callBackButtonDelegate() const { m_backButtonDelegate(); }

    // ---- rows of text; records of the text tables are texts too ----
    void addTitle(const std::string& text, FONT_COLOR color = FONT_COLOR_NORMAL);
    void addTitleWithIcon(const std::string& text, const std::string& iconFile);
    void addLabel(const std::string& text, FONT_COLOR color = FONT_COLOR_NORMAL,
                  FONT_PATTERN pattern = FONT_PATTERN_12,
                  FONT_ALIGNMENT alignment = FONT_ALIGNMENT_CENTER);

    // Rich texts: they break into rows, and their tags hold.
    void addTextAreaTitle(const std::string& text,
                          AUTO_LINE_BREAK_TYPE breakType = AUTO_LINE_BREAK_CHARACTERS,
                          float width = 0);
    void addColorLabel(const std::string& text, FONT_PATTERN pattern = FONT_PATTERN_12);
    void addTextArea(const std::string& text, FONT_COLOR color = FONT_COLOR_NORMAL,
                     FONT_PATTERN pattern = FONT_PATTERN_12);
    void addTextArea(const std::string& text, FONT_COLOR color, FONT_PATTERN pattern,
                     AUTO_LINE_BREAK_TYPE breakType);
    void addTextAreaLeft(const std::string& text, FONT_COLOR color, FONT_PATTERN pattern);
    void addTextAreaWithInnerWidthMargin(const std::string& text, int margin, FONT_COLOR color,
                                         FONT_PATTERN pattern, AUTO_LINE_BREAK_TYPE breakType);

    // Texts that move when they don't fit.
    void addSlideText(const std::string& text, int width, FONT_COLOR color = FONT_COLOR_NORMAL,
                      FONT_PATTERN pattern = FONT_PATTERN_12,
                      FONT_ALIGNMENT alignment = FONT_ALIGNMENT_CENTER);
    RZSlideText* createSlideText(const std::string& text, int width, FONT_COLOR color,
                                 FONT_PATTERN pattern);
    void addVerticalSlideText(const std::string& text, const rzlayout::Layout& layout,
                              FONT_COLOR color);

    // A text in a coloured box, which scrolls when it is higher than that.
    LTScrollView* addScrollText(const std::string& text, float maxHeight = 236,
                                FONT_COLOR color = FONT_COLOR_NORMAL, int backgroundColor = 1,
                                int width = 249, FONT_PATTERN pattern = FONT_PATTERN_12);

    // ---- rows of nodes ----
    void addItem(engine::Node* node, FONT_ALIGNMENT alignment = FONT_ALIGNMENT_CENTER);
    // The row begins at the left of a centred grid, is centred itself, or ends at its right.
    enum ITEM_ALIGN { ITEM_ALIGN_LEFT, ITEM_ALIGN_CENTER, ITEM_ALIGN_RIGHT };
    void addItems(const Items& items, float spacing = 5, float offsetX = 0,
                  ITEM_ALIGN align = ITEM_ALIGN_CENTER);
    void addTwoItems(const Items& items) { addItems(items, 5); }
    void addThreeItems(const Items& items) { addItems(items, 3); }
    // Both overlap the row below them.
    void addNewsLabel();
    void addNaviCharacter();

    // Icons of characters, five in a row; from eleven on they scroll.
    void addCharacterIcon(const Items& icons);
    void addCharacterIconScrollView(const Items& icons);

    // For a node of the caller's own: the row's alignment at the current height.
    void setItemPositionTo(engine::Node* node, FONT_ALIGNMENT alignment);
    void setItemsPositionTo(const Items& items, float spacing, float offsetX, ITEM_ALIGN align,
                            int columns, const engine::Point& anchor);
    // Shows the node through a window of at most that height, at the current height.
    LTScrollView* buildScrollView(engine::Node* node, float maxHeight);

    // ---- buttons ----
    struct ButtonInfo {
        std::string label;
        int tag = kNoTag;
        bool isEnabled = true;
        FONT_COLOR fontColor = FONT_COLOR_NORMAL;
        RZCommonButton::BUTTON_COLOR_TYPE colorType = RZCommonButton::BUTTON_BROWN;
        RZCommonButton::BUTTON_SIZE_TYPE sizeType = RZCommonButton::BUTTON_MEDIUM;
        // Unless the button's own size is meant.
        FONT_PATTERN fontPattern = FONT_PATTERN_NONE;
        // A picture instead of a text.
        std::string imageFile;
    };

    // Made without being added.
    static RZCommonButton* createButton(
        const std::string& label, const TapAction& action = {}, int tag = kNoTag,
        RZCommonButton::BUTTON_COLOR_TYPE colorType = RZCommonButton::BUTTON_BROWN,
        RZCommonButton::BUTTON_SIZE_TYPE sizeType = RZCommonButton::BUTTON_MEDIUM);
    static RZCommonButton* createButton(const ButtonInfo& info, const TapAction& action);

    void addButton(RZCommonButton* button);
    void addButton(const std::string& label, const TapAction& action, int tag = kNoTag,
                   RZCommonButton::BUTTON_SIZE_TYPE sizeType = RZCommonButton::BUTTON_MEDIUM);
    void addCloseButton(const TapAction& action, int tag = kNoTag);
    // "OK".
    void addYesButton(const TapAction& action, int tag = kNoTag);

    // Side by side, the first one on the left.
    void addButtonRow(const Buttons& buttons, float spacing);
    void addTwoButtons(const Buttons& buttons) { addButtonRow(buttons, 5); }
    void addThreeButtons(const Buttons& buttons) { addButtonRow(buttons, 3); }
    void addTwoButton(const std::string& label1, const TapAction& action1,
                      const std::string& label2, const TapAction& action2, int tag1 = kNoTag,
                      int tag2 = kNoTag,
                      RZCommonButton::BUTTON_COLOR_TYPE colorType1 = RZCommonButton::BUTTON_BROWN,
                      RZCommonButton::BUTTON_COLOR_TYPE colorType2 = RZCommonButton::BUTTON_BROWN);
    void addYesNoButton(const TapAction& yesAction, const TapAction& noAction, int yesTag = kNoTag,
                        int noTag = kNoTag);

    // Rows of three in one menu; the first three are the lowest row.
    void addButtonGrid(const Buttons& buttons, const TapAction& action);
    void addButtonGrid(const std::vector<ButtonInfo>& infos, const TapAction& action);
    // A grid in one menu with that tag; the first row is the highest.
    void addButtonsFromTopLeft(const std::vector<ButtonInfo>& infos, const TapAction& action,
                               int columns, int rowGap, int menuTag);
    void addButtonsFromTopLeft(const std::vector<engine::MenuItem*>& items, float spacingBase,
                               int columns, int menuTag, const engine::Point& anchor);

    // Of any button row; null when there is none.
    RZCommonButton* getButtonByTag(int tag) const;

private:
    static constexpr int kIconsInRow = 5;
    static constexpr float kIconScale = 0.8f;

    // The height is a whole number; a row's fraction is lost.
    void grow(float height) { m_height = static_cast<int>(static_cast<float>(m_height) + height); }
    void addMenu(const std::vector<engine::MenuItem*>& items, int tag = kNoTag);
    void endArrival(float) { m_isArriving = false; }
    void addRichText(const std::string& text, float width, FONT_COLOR color, FONT_PATTERN pattern,
                     FONT_ALIGNMENT alignment, AUTO_LINE_BREAK_TYPE breakType);

    int m_buttonPriority = DEFAULT_BUTTON_PRIORITY;
    int m_height = 0;
    AUTO_LINE_BREAK_TYPE m_lineBreakType = AUTO_LINE_BREAK_CHARACTERS;
    bool m_isPlainText = false;
    bool m_isArriving = false;
    FastDelegate0 m_backButtonDelegate;
};
