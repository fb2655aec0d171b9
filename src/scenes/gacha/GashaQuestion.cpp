/*
 * Builds the popup in which the player picks a way to draw, and hands the pick to the caller's
 * callback. The popup grows from its foot upwards, so the order of the calls in create is the
 * layout read from bottom to top, and moving a call moves its part on the screen. For each way
 * that findWays returns, addWay puts down the price and then the button above it, and addStep may
 * add the step above that. Counts, stones owned, notes and the description follow. Under a result
 * most of these extras are left out.
 */
#include "scenes/gacha/GashaQuestion.h"

#include "data/festival/FestivalGacha.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/gacha/StepPictures.h"
#include "sound/SoundManager.h"
#include "text/bar.h"
#include "text/common.h"
#include "text/great_feast.h"
#include "text/misc_menu.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/bar.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TimeText.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Sprite;
namespace text = rzresource::bar;
namespace feast = rzresource::great_feast;

namespace {

using Options = GashaQuestion::Options;
using Currency = DrawWay::Currency;

constexpr int kMargin = RZPopupWindow::MARGIN;

// Reserves a fixed 36 to the right of the icon for the number, whatever its length, so that
// amounts set side by side keep their distance. With an icon 30 wide the node is 66 wide and the
// number starts at 34. A very long number would run past the node's edge.
Node* createAmount(const std::string& icon, int64_t amount) {
    constexpr float kText = 36;
    Node* node = Node::create();
    Sprite* picture = UtilityForLayout::safeCreateForCCSprite(icon);
    const engine::Size size = picture->getContentSize();
    node->setContentSize({size.width + kText, size.height});
    UtilityForKorvel::addChildAt(node, picture, {size.width / 2, size.height / 2});
    UtilityForKorvel::addChildAt(
        node,
        RZLabelTTF::createNormalFont(
            formatText(rzresource::misc_menu::AMOUNT.get(), static_cast<int>(amount)),
            FontCodes::FONT_PATTERN_12),
        {size.width + 4, size.height / 2}, {0, 0.5f});
    return node;
}

// "大宴の石 (stone) 40個"
Node* createStones(const OfferedGasha& gasha, const std::string& before, const std::string& after) {
    // Both texts share one font and are joined around the icon by alignChildren, with no gap, so
    // any space between words and icon has to come from the texts themselves.
    const auto createText = [](const std::string& words) {
        return RZLabelTTF::createNormalFont(words, FontCodes::FONT_PATTERN_12);
    };
    Node* row = Node::create();
    row->addChild(createText(before));
    row->addChild(
        UtilityForLayout::safeCreateForCCSprite(FestivalGacha::getStoneIcon(gasha.stoneType)));
    row->addChild(createText(after));
    UtilityForLayout::alignChildren(row, {1, 0}, {0, 0.5f}, 0);
    return row;
}

// With the pictures of what is paid.
Node* createPrice(const OfferedGasha& gasha, const DrawWay& way) {
    switch (way.currency) {
    case Currency::FriendPoints:
        return RZLabelTTF::createNormalFont(
            way.isMany()
                ? formatText(text::MULTIPLE_GASHA_POINT.get(), way.count,
                             static_cast<long long>(way.price))
                : formatText(text::ONE_GASHA_POINT.get(), static_cast<long long>(way.price)),
            FontCodes::FONT_PATTERN_12);
    case Currency::SuperJewels:
        return createAmount("item_icon_stepup_gasha_test_aurorajewel_B.png", way.price);
    case Currency::FestivalStones:
        return createStones(
            gasha, feast::CONFIRM_POPUP_MULTIPLE_BUTTON_BTN_BEFORE,
            formatText(feast::CONFIRM_POPUP_STONE_FORMAT.get(), static_cast<int>(way.price)));
    default: break;
    }
    // Every other currency is paid in medals first and jewels for the rest: a price of 50 with 20
    // medals shows 20 medals and 30 jewels. Both amounts are shown even when one of them is 0.
    constexpr float kGap = 20;
    Node* medals = createAmount("item_icon_gasha_limited_medal.png", way.medals);
    Node* jewels = createAmount("item_icon_jewel.png", way.price - way.medals);
    Node* both = Node::create();
    both->addChild(medals);
    both->addChild(jewels);
    UtilityForLayout::alignChildren(both, {1, 0}, {0, 0.5f}, kGap);
    return both;
}

// The price is added before the button and so stands under it. Below a result, the price line for
// stones also tells how many the player owns, because create leaves out the separate line for that
// there.
void addWay(RZPopupWindow* popup, const Options& options, const DrawWay& way) {
    const bool isForPoints = way.currency == Currency::FriendPoints;
    const bool isForStones = way.currency == Currency::FestivalStones;
    popup->addItem(isForStones && options.isUnderResult
                       ? createStones(options.gasha, feast::CONFIRM_POPUP_POSSESSION_TEXT_2,
                                      formatText(feast::CONFIRM_POPUP_RESULT_FORMAT.get(),
                                                 std::to_string(options.gasha.stones).c_str(),
                                                 static_cast<int>(way.price)))
                       : createPrice(options.gasha, way));
    RZMenuItemSprite* item = nullptr;
    // Draws of many that are not paid with points get the animated banner from the layout. The
    // rest get a brown button whose label depends on the count: for a single draw, a Rare gasha
    // that also allows several tries says that this is just one.
    if (way.isMany() && !isForPoints) {
        item = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
            rzlayout::bar::GASHA_MULTIPLE_RARE_GASHA_BONUS_NUM_SPRITE);
        item->enableTapAnimation();
    } else {
        const std::string label =
            way.isMany() ? formatText(text::MULTIPLE.get(), way.count)
            : options.gasha.type == GashaType::Rare && options.gasha.gasha.continuousTryCount > 1
                ? text::SEARCH_ONCE.get()
                : text::SEARCH.get();
        item = RZCommonButton::createLargeButton(
            label, RZCommonButton::BUTTON_BROWN,
            way.isMany() ? FontCodes::FONT_COLOR_YELLOW : FontCodes::FONT_COLOR_NORMAL);
    }
    // Copies both the callback and the way. The options hold references and the list of ways is
    // local to create, while the button can be tapped long after create has returned.
    item->setCallback([choose = options.choose, way] {
        SoundManager::playTapSE();
        choose(way);
    });
    const engine::Size size = item->getContentSize();
    // The row takes the button's size, and the menu lies at the row's origin, so the popup can
    // stack the button like any other item.
    item->setPosition({size.width / 2, size.height / 2});
    Node* row = Node::create();
    row->setContentSize(size);
    RZMenu* menu = RZMenu::createWithItem(item);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST - 1);
    row->addChild(menu);
    popup->addItem(row);
    popup->addHeight(8);
}

// "10連 3回目(2回挑戦済み)", and what the step brings.
void addStep(RZPopupWindow* popup, const OfferedGasha& gasha) {
    const GashaStep* const step = gasha.currentStep();
    if (!step) {
        return;
    }
    // The pictures are optional, and their gap is added only along with them. Added first, they
    // end up below the line of text.
    if (Node* pictures = StepPictures::createFramed(*step, gasha.isFestival())) {
        popup->addItem(pictures);
        popup->addHeight(8);
    }
    // For super jewels the pictures are all there is; the step's number is not told.
    if (gasha.type == GashaType::SuperJewel) {
        return;
    }
    // At step 3 with 2 draws done, both numbers are shown, the second one in another colour for a
    // festival. With 0 done only the step's number appears.
    const int done = gasha.drawsDone;
    if (gasha.isFestival()) {
        std::string line = formatText(feast::CONFIRM_POPUP_COUNT_FORMAT.get(), gasha.nextStep);
        if (done > 0) {
            line += "<col=6>" + formatText(feast::CONFIRM_POPUP_CHALLENGED_FORMAT.get(), done);
        }
        popup->addColorLabel(line);
    } else if (done > 0) {
        popup->addColorLabel(
            formatText(text::STEP_UP_GASHA_DRAW_TIMES_2.get(), gasha.nextStep, done));
    } else {
        popup->addColorLabel(formatText(text::STEP_UP_GASHA_NEXT_DRAW_TIMES.get(), gasha.nextStep));
    }
    popup->addHeight(8);
}

void addLine(RZPopupWindow* popup) {
    popup->addItem(UtilityForLayout::safeCreateForCCSprite("gasha_confirm_line.png"));
    popup->addHeight(8);
}

// Reads gasha.discount without a check, so the caller must have made sure that there is one. The
// line with the end time goes in first and stands below the count of draws left.
void addDiscount(RZPopupWindow* popup, const OfferedGasha& gasha, int left) {
    const std::string end = UtilityForDateTime::secondToTimeStr(
        gasha.discount->endAt->timeStamp(), text::DISCOUNT_RARE_GASHA_RESET_TIME_FORMAT);
    popup->addLabel(formatText(text::DISCOUNT_RARE_GASHA_TIME_STRING.get(), end.c_str()),
                    FontCodes::FONT_COLOR_ORANGE);
    popup->addLabel(formatText(text::DISCOUNT_RARE_GASHA_REMAIN_COUNT.get(),
                               gasha.discount->requiredPoint.value(), left),
                    FontCodes::FONT_COLOR_ORANGE);
}

// The text wraps at a fixed width and sets its own height. The small medal is a child of the note
// and moves with it, but its place comes from the layout and not from the text, so other wording
// or another width needs that place adjusted too.
void addMedalNote(RZPopupWindow* popup) {
    constexpr float kWidth = 250;
    RZTextArea* note =
        RZTextArea::createTextAreaAutoResizeHeight(text::LIMITED_GASHA_MEDAL_CONSUME_NOTE_A, kWidth,
                                                   {.color = FontCodes::FONT_COLOR_RED,
                                                    .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
                                                    .lineSpace = 3});
    Sprite* medal = UtilityForLayout::safeCreateForCCSprite("item_icon_gasha_limited_medal.png");
    medal->setScale(0.5f);
    medal->setPosition(rzlayout::bar::LIMITED_GASHA_MEDAL_CONSUME_NOTE_A_ICON_POS.getPoint());
    note->addChild(medal);
    popup->addItem(note);
    popup->addHeight(8);
}

// Heads the popup, as create calls it last. In each case the text added second is the one read
// first.
void addDescription(RZPopupWindow* popup, const OfferedGasha& gasha) {
    if (gasha.isFestival()) {
        popup->addTextArea(feast::CONFIRM_POPUP_TEXT_RED_2, FontCodes::FONT_COLOR_RED);
        popup->addHeight(8);
        popup->addTextArea(feast::CONFIRM_POPUP_STOCK_LABEL);
    } else if (gasha.type == GashaType::Friends) {
        popup->addLabel(text::FREE_FRINED_GASHA_1);
        popup->addHeight(3);
        popup->addLabel(text::FREE_FRINED_GASHA_2);
    } else {
        popup->addLabel(text::FRIEND_SEARCH_1);
        popup->addHeight(3);
        popup->addLabel(text::FRIEND_SEARCH_2);
    }
    popup->addHeight(kMargin);
}

// The popup is built from its foot up, so what stands highest comes last.
std::vector<DrawWay> findWays(const Options& options) {
    std::vector<DrawWay> ways = getDrawWays(options.gasha, options.user);
    // Below a result the single draw is dropped, but only if there is another way. A lone way
    // stays whatever it is, so the popup does not end up without a button.
    if (options.isUnderResult && ways.size() > 1) {
        std::erase_if(ways, [](const DrawWay& way) { return !way.isMany(); });
    }
    // The single draw stands highest.
    std::ranges::reverse(ways);
    return ways;
}

}  // namespace

RZPopupWindow* GashaQuestion::create(const Options& options) {
    const OfferedGasha& gasha = options.gasha;
    const auto left = getDrawsLeft(gasha, options.user);
    // Only without a discount does the number left limit drawing. With 0 left and no discount the
    // popup offers nothing but the button to leave; with 0 left and a discount the ways are still
    // offered, and the number is told by addDiscount instead.
    const bool isLimited = left && !gasha.discount;
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(TouchPriority::LIST - 1);
    if (isLimited && *left < 1) {
        popup->addYesButton(options.leave);
        popup->addHeight(kMargin);
    } else {
        if (gasha.isFestival() && !options.isUnderResult) {
            popup->addTextArea(feast::CONFIRM_POPUP_TEXT_RED_1, FontCodes::FONT_COLOR_RED);
            popup->addHeight(8);
        }
        const std::vector<DrawWay> ways = findWays(options);
        for (const DrawWay& way : ways) {
            // Without points for a single draw there is no button at all.
            if (way.currency == Currency::FriendPoints && !way.isAffordable) {
                popup->addLabel(text::LESS_FRIEND_POINT, FontCodes::FONT_COLOR_RED);
                popup->addHeight(kMargin);
                continue;
            }
            // Whether the player can pay is checked above for points alone. In the other
            // currencies the button is there regardless, so choose can be given a way that is not
            // affordable.
            addWay(popup, options, way);
            // The step belongs to the paid draw of many and stands above its button. The line then
            // parts it from the single draw, which comes next in the reversed order; with one way
            // there is nothing to part.
            if (way.isMany() && way.currency != Currency::FriendPoints) {
                addStep(popup, gasha);
                if (ways.size() > 1) {
                    addLine(popup);
                }
            }
        }
    }
    // Outside the branch above, so the stones owned are shown even when no draws are left.
    if (gasha.isFestival() && !options.isUnderResult) {
        addLine(popup);
        popup->addItem(
            createStones(gasha, feast::CONFIRM_POPUP_POSSESSION_TEXT_1,
                         formatText(feast::CONFIRM_POPUP_STONE_FORMAT.get(), gasha.stones)));
        popup->addHeight(8);
    }
    // Shown below a result too, and also when the number has reached 0, where it explains why
    // there is no button to draw.
    if (isLimited) {
        const bool isSuper = gasha.type == GashaType::SuperJewel;
        const auto& format =
            isSuper ? text::GASHA_REMAIN_COUNT : text::FREE_RARE_GASHA_REMAIN_COUNT;
        popup->addLabel(formatText(format.get(), *left),
                        isSuper ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_ORANGE);
        popup->addHeight(8);
    }
    if (!options.isUnderResult) {
        if (gasha.discount && left) {
            addDiscount(popup, gasha, *left);
        }
        if (gasha.type == GashaType::Rare) {
            addMedalNote(popup);
        }
        if (gasha.type == GashaType::Friends) {
            popup->addLabel(
                formatText(text::CURRENT_FRIEND_POINT.get(), options.user.getFriendPoint()));
            popup->addHeight(kMargin);
        }
        addDescription(popup, gasha);
    }
    // Has to follow the last item, so that the height covers the whole stack.
    popup->resizeHeight();
    return popup;
}
