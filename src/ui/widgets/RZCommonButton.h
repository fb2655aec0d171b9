/*
 * Declares the standard button, which adds a text, a disabled look and a push animation to a
 * sprite menu item. Screens get one from the static factories, as the shared create and
 * initWithImage are private; the factories named after a size only fix the size code for
 * createButton. The codes of the two enums are indices into tables in the source file. The label
 * exists from creation on, while the overlay and the extra sprite are null until they are asked
 * for.
 */
#pragma once

#include "text/FontCodes.h"
#include "ui/widgets/RZMenuItemSprite.h"

namespace engine {
class Sprite;
}
namespace rzlayout {
class Layout;
}
class RZLabelTTF;

// The standard button: one of a few pictures with a text on it. It bounces when it is pressed and
// is darkened while it is disabled.
class RZCommonButton : public RZMenuItemSprite, public FontCodes {
public:
    // The values index the table of colour words in the source file, so both must keep the same
    // order.
    enum BUTTON_COLOR_TYPE { BUTTON_BROWN, BUTTON_ORANGE, BUTTON_RED, BUTTON_DARK_BROWN };
    // The values index the table of sizes in the source file. Add a new size at the same position
    // in both, or buttons get another size's picture and text layout.
    enum BUTTON_SIZE_TYPE {
        BUTTON_SMALL,
        BUTTON_MEDIUM,
        BUTTON_LARGE,
        BUTTON_MEDIUM_LARGE,
        BUTTON_LONG
    };

    // With a layout, the button stands at its centre.
    static RZCommonButton* createButton(const std::string& text,
                                        BUTTON_COLOR_TYPE colorType = BUTTON_BROWN,
                                        BUTTON_SIZE_TYPE sizeType = BUTTON_MEDIUM,
                                        FONT_COLOR fontColor = FONT_COLOR_NORMAL,
                                        const rzlayout::Layout* layout = nullptr);
    // The font colour comes before the layout here, as in createButton, but there is no size to
    // give.
    static RZCommonButton* createSmallButton(const std::string& text,
                                             BUTTON_COLOR_TYPE colorType = BUTTON_BROWN,
                                             FONT_COLOR fontColor = FONT_COLOR_NORMAL,
                                             const rzlayout::Layout* layout = nullptr) {
        return createButton(text, colorType, BUTTON_SMALL, fontColor, layout);
    }
    static RZCommonButton* createMediumButton(const std::string& text,
                                              BUTTON_COLOR_TYPE colorType = BUTTON_BROWN,
                                              FONT_COLOR fontColor = FONT_COLOR_NORMAL,
                                              const rzlayout::Layout* layout = nullptr) {
        return createButton(text, colorType, BUTTON_MEDIUM, fontColor, layout);
    }
    static RZCommonButton* createMediumLargeButton(const std::string& text,
                                                   BUTTON_COLOR_TYPE colorType = BUTTON_BROWN,
                                                   FONT_COLOR fontColor = FONT_COLOR_NORMAL,
                                                   const rzlayout::Layout* layout = nullptr) {
        return createButton(text, colorType, BUTTON_MEDIUM_LARGE, fontColor, layout);
    }
    static RZCommonButton* createLargeButton(const std::string& text,
                                             BUTTON_COLOR_TYPE colorType = BUTTON_BROWN,
                                             FONT_COLOR fontColor = FONT_COLOR_NORMAL,
                                             const rzlayout::Layout* layout = nullptr) {
        return createButton(text, colorType, BUTTON_LARGE, fontColor, layout);
    }
    // A picture of the screen's own, with an empty text where a button of the size has it.
    static RZCommonButton* createImageButton(const std::string& fileName, BUTTON_SIZE_TYPE sizeType,
                                             const rzlayout::Layout* layout = nullptr);

    // Also works on an image button, whose label exists with an empty text.
    void changeButtonText(const std::string& text);
    // Replaces the size that was fitted to the button's width at creation.
    void setFontSize(float size);
    // A picture over the button's middle; null takes it away.
    void setTextLabelSprite(engine::Sprite* sprite);

    // Calls through the base class come here too, so the overlay follows the state in either case.
    void setEnabled(bool isEnabled) override { setEnabled(isEnabled, isEnabled); }
    // A button can look disabled and still take taps.
    void setEnabled(bool looksEnabled, bool isEnabled);
    // Acts on the overlay only, and only once a call of setEnabled has made it.
    void setDisabledOpacity(uint8_t opacity);

    // Turned off, a press still runs the base class's selected, but none of the animations added
    // here.
    void setPushAnimation(bool isOn) { m_hasPushAnimation = isOn; }
    // Ends the running actions of the button and its children, and sets the scales back to 1.
    void stopAnimation();
    void selected() override;

private:
    // Must succeed before the other methods are used, as they take m_label for granted.
    bool initWithImage(const std::string& fileName, BUTTON_SIZE_TYPE sizeType,
                       const std::string& text, FONT_COLOR fontColor);
    // Returns null when initWithImage fails; a null layout leaves the position alone.
    static RZCommonButton* create(const std::string& fileName, BUTTON_SIZE_TYPE sizeType,
                                  const std::string& text, FONT_COLOR fontColor,
                                  const rzlayout::Layout* layout);

    // Kept after creation because the overlay, made later, needs a picture of the same size.
    BUTTON_SIZE_TYPE m_sizeType = BUTTON_SMALL;
    bool m_hasPushAnimation = true;
    // Children.
    RZLabelTTF* m_label = nullptr;
    // Null until the first setEnabled, so each use outside it needs a check.
    engine::Sprite* m_disabledOverlay = nullptr;
    // Null while no picture is set; lies over the label without replacing it.
    engine::Sprite* m_labelSprite = nullptr;
};
