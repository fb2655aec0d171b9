#pragma once

#include <string>

#include "ui/layout/common.h"
#include "ui/util/TouchPriority.h"

namespace engine {
class Sprite;
}
class RZMenu;
class TapAction;

// The band at the top with a screen's name, mostly with a back button at its left end.
namespace UtilityForScene {

// How the name stands on its band: its place beside a button and without one.
struct TitleText {
    const rzlayout::Layout& besideButton;
    const rzlayout::Layout& alone;
    // Moves when it is too wide. Others break at a line feed, once.
    bool isSliding = false;
};

namespace title {

using namespace rzlayout::common;

inline constexpr TitleText NORMAL{TEXT_TITLE, TEXT_TITLE_NO_BUTTON};
inline constexpr TitleText MINI{TEXT_TITLE_MINI, TEXT_TITLE_MINI_NO_BUTTON};
inline constexpr TitleText MINIMINI{TEXT_TITLE_MINIMINI, TEXT_TITLE_MINIMINI_NO_BUTTON};
inline constexpr TitleText SLIDE{TEXT_NORMAL_TITLE_SLIDE, TEXT_TITLE_SLIDE_NO_BUTTON, true};
inline constexpr TitleText MINI_SLIDE{TEXT_TITLE_MINI_SLIDE, TEXT_TITLE_MINI_NO_BUTTON_SLIDE, true};
// For the short band, for the long one, and beside a help button.
inline constexpr TitleText SHORT_SLIDE{TEXT_SHORT_TITLE_SLIDE, TEXT_SHORT_TITLE_SLIDE_NO_BUTTON,
                                       true};
inline constexpr TitleText LONG_SLIDE{TEXT_TITLE_SLIDE, TEXT_TITLE_SLIDE_NO_BUTTON, true};
inline constexpr TitleText HELP_SLIDE{TEXT_NORMAL_TITLE_SLIDE_HELP_BUTTON,
                                      TEXT_TITLE_SLIDE_NO_BUTTON, true};

}  // namespace title

// The bands are TITLE_LABEL, TITLE_LONG_LABEL and so on of rzlayout::common.
struct TitleLook {
    const rzlayout::Layout& band = rzlayout::common::TITLE_LABEL;
    const TitleText& text = title::NORMAL;
    const rzlayout::Layout& backButton = rzlayout::common::TITLE_BACK_BUTTON;
};

namespace title {

// Of the board game, alliances, raids, and the exchange.
inline constexpr TitleLook BLUE{TITLE_LABEL_BLUE, NORMAL, TITLE_BACK_BLUE_BUTTON};
inline constexpr TitleLook SMALL_BLUE{TITLE_LABEL_BLUE, MINI, TITLE_BACK_BLUE_BUTTON};
inline constexpr TitleLook SMALL_GREEN{TITLE_LABEL_GREEN, MINI};
inline constexpr TitleLook SMALL_BLACK{TITLE_LABEL_BLACK, MINI};
inline constexpr TitleLook EXCHANGE{TITLE_LABEL_EXCHANGE, SLIDE, TITLE_BACK_EXCHANGE_BUTTON};
// For a long name.
inline constexpr TitleLook TINY{TITLE_LABEL, MINIMINI};

}  // namespace title

engine::Sprite* createTitleSprite(const std::string& text, bool hasButton = false,
                                  const TitleLook& look = {});

// In a menu that stands at (0, 0). The band itself takes no taps.
constexpr int TITLE_PRIORITY = TouchPriority::TITLE;
RZMenu* createTitleAndBackButtonMenu(const std::string& text, const TapAction& back,
                                     const TitleLook& look = {}, int priority = TITLE_PRIORITY);
RZMenu* createTitleAndDecideButtonMenu(const std::string& text, const TapAction& decide,
                                       const TitleLook& look = {}, int priority = -128);

}  // namespace UtilityForScene
