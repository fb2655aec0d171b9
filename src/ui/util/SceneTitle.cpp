/*
 * Builds the title band of a screen, alone or in a menu with one button. The text either slides or
 * is set in one or two fixed lines, which are squeezed if the band lacks room. The menu functions
 * ask for the text's place beside a button and put band and button into the same menu.
 */
#include "ui/util/SceneTitle.h"

#include "engine/Sprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Point;
using engine::Sprite;
using rzlayout::Layout;

namespace UtilityForScene {

namespace {

RZMenu* createBar(Sprite* band, RZMenuItemSprite* button, const TapAction& action, int priority) {
    button->setCallback(action);
    RZMenu* menu = UtilityForLayout::packageCommonButton(button, priority);
    // The order of -1 puts the band behind the button, though it is added later.
    menu->addChild(band, -1);
    return menu;
}

}  // namespace

// hasButton only chooses the place of the text; the button itself comes from the menu functions
// below.
Sprite* createTitleSprite(const std::string& text, bool hasButton, const TitleLook& look) {
    constexpr float kFirstLine = 10;
    constexpr float kSecondLine = -8;
    constexpr float kMargin = 6;
    Sprite* band = UtilityForLayout::createSpriteFromRZLayout(look.band);
    const Layout& place = hasButton ? look.text.besideButton : look.text.alone;
    const Point origin = look.band.getPoint();
    if (look.text.isSliding) {
        RZSlideText* label = RZSlideText::create(text, place, origin);
        label->startInnerScheduler();
        band->addChild(label);
        return band;
    }
    // A line that is too wide is squeezed and still begins at its place.
    const float room = look.band.getRect().width - (place.getPoint() - origin).x - kMargin;
    const auto addLine = [&](const std::string& line, float raise) {
        // Places are measured from the origin, so lowering it by 10 lifts the first line by 10,
        // and the -8 drops the second by 8.
        const Point start = origin - Point{0, raise};
        RZLabelTTF* label = RZLabelTTF::createWithLayout(line, place, start);
        band->addChild(label);
        if (const float tooMuch = label->getContentSize().width - room; tooMuch > 0) {
            label->scaleToFitWidth(room);
            // Moves by half of what was squeezed away: a label of 240 in a room of 200 goes 20 to
            // the left.
            label->setPosition(place.getRelativeCoordinateCenterPoint(start) -
                               Point{tooMuch / 2, 0});
        }
    };
    const size_t feed = text.find('\n');
    if (feed == std::string::npos) {
        addLine(text, 0);
    } else {
        const size_t end = text.find('\n', feed + 1);
        addLine(text.substr(0, feed), kFirstLine);
        // Without a second feed, end is npos and the count exceeds what is left, so substr takes
        // the rest. Text after a second feed is dropped.
        addLine(text.substr(feed + 1, end - feed - 1), kSecondLine);
    }
    return band;
}

RZMenu* createTitleAndBackButtonMenu(const std::string& text, const TapAction& back,
                                     const TitleLook& look, int priority) {
    RZMenuItemSprite* item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(look.backButton);
    item->enableTapAnimation();
    item->setDelayQuickTap(true);
    return createBar(createTitleSprite(text, true, look), item, back, priority);
}

// Takes the band and the text from the look, but its button is fixed, so look.backButton has no
// effect here.
RZMenu* createTitleAndDecideButtonMenu(const std::string& text, const TapAction& decide,
                                       const TitleLook& look, int priority) {
    return createBar(
        createTitleSprite(text, true, look),
        UtilityForLayout::createRZMenuItemSpriteFromRZLayout(rzlayout::common::TITLE_DECIDE_BUTTON),
        decide, priority);
}

}  // namespace UtilityForScene
