#pragma once

#include <string>
#include <vector>

#include "text/FontCodes.h"
#include "ui/widgets/TapAction.h"

class RZPopupWindow;
class RZTouchStopLayer;

// The standard popups. The caller adds one to its screen, usually over a touch-stop layer of a
// larger priority number, shows it with UIAnimation::showPopup() and closes it in its buttons'
// actions. Lines are given from the top.
namespace UtilityForPopup {

using Lines = std::vector<std::string>;

constexpr int DEFAULT_PRIORITY = -128;

// ---- without buttons, for the caller to place ----
RZPopupWindow* createLabelOnlyPopup(const Lines& lines,
                                    FontCodes::FONT_COLOR color = FontCodes::FONT_COLOR_NORMAL,
                                    FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_12);
// The tags of rich texts hold.
RZPopupWindow* createColorLabelOnlyPopup(
    const Lines& lines, FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_12);

// ---- OK ----
RZPopupWindow* createLabelOnlyOKPopup(const std::string& title, const Lines& lines,
                                      const TapAction& okAction, int priority = DEFAULT_PRIORITY);
// The text's own line feeds make the lines.
RZPopupWindow* createNoTitleLabelOnlyOKPopup(const std::string& text, const TapAction& okAction,
                                             int priority = DEFAULT_PRIORITY);

// ---- yes and no ----
// With automatic breaks, texts that have line feeds also break where they are too wide.
RZPopupWindow* createLabelOnlyConfirmPopup(const std::string& title, const Lines& lines,
                                           const TapAction& yesAction, const TapAction& noAction,
                                           int priority = DEFAULT_PRIORITY,
                                           bool hasAutomaticBreaks = false);
RZPopupWindow* createTitleOnlyConfirmPopup(const std::string& title, const TapAction& yesAction,
                                           const TapAction& noAction,
                                           int priority = DEFAULT_PRIORITY);
RZPopupWindow* createNoTitleLabelOnlyConfirmPopup(const std::string& text,
                                                  const TapAction& yesAction,
                                                  const TapAction& noAction,
                                                  int priority = DEFAULT_PRIORITY);
RZPopupWindow* createColorLabelOnlyConfirmPopup(
    const std::string& title, const Lines& lines, const TapAction& yesAction,
    const TapAction& noAction, int priority = DEFAULT_PRIORITY,
    FontCodes::FONT_PATTERN pattern = FontCodes::FONT_PATTERN_12);

// ---- a rich text of any length, which scrolls when it is too high ----
constexpr int DETAIL_OK_TAG = 99;
RZPopupWindow* createDetailPopup(const std::string& title, const std::string& body,
                                 const TapAction& okAction, int priority = DEFAULT_PRIORITY);
// The popup is as high as "height" at most; a longer text scrolls.
RZPopupWindow* createAskPopup(const std::string& title, const std::string& body,
                              const TapAction& yesAction, const TapAction& noAction, int priority,
                              float height);
// Adds text and title over the buttons of a popup of the caller's own.
void setPopupText(RZPopupWindow* popup, const std::string& title, const std::string& body,
                  float maxBodyHeight);

// ---- notices ----
// What the device holds of a character is out of date; the action leads back to the home screen.
RZPopupWindow* createInvalidCharacterDataPopup(const TapAction& okAction,
                                               int priority = DEFAULT_PRIORITY);

// ---- an empty one in its touch-stop layer, which is its parent and what the caller adds ----
struct Options {
    engine::Size size;
    engine::Point position;
    // One of the caller's; without it a new one is made.
    RZTouchStopLayer* touchStopLayer = nullptr;
    bool useBlackTouchStopLayer = false;
    // The layer gets 1 less, the popup's buttons 2 less.
    int priority = 0;
    static constexpr int defaultTag = 99;
    int tag = defaultTag;
};
RZPopupWindow* createWithOptions(const Options& options);

}  // namespace UtilityForPopup
