/*
 * Builds the nodes for three dialogs: the menu before a modification, the list of its results, and
 * the comparison before one result replaces what the ship has. The helpers at the top each put one
 * part on a dialog, and the three public functions differ mainly in which parts they use and
 * where. What a modification costs is decided in Price::of, which the modify button reads for its
 * picture, its count and whether it can be pressed. Draw order runs from texts and medals through
 * menus at 2 and the bubble at 3 to the passing lights at 4.
 */
#include "scenes/ship/ShipModPopups.h"

#include "data/user/UserCurrencies.h"
#include "data/user/UserDataManager.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/ship/ShipModHelp.h"
#include "text/common.h"
#include "text/dockyard.h"
#include "ui/animation/After.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/dockyard.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/RZVerticalSlideText.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForShip.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

namespace text = rzresource::dockyard;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
// The price of a modification that isn't free. The coins are also due when a super part replaces
// the normal ones.
constexpr int64_t kCoins = 10'000'000;
constexpr int kParts = 50;

Sprite* createDialog(const char* picture) {
    Sprite* dialog = safeCreateForCCSprite(picture);
    dialog->setPosition(UtilityForKorvel::getGameWindowCenter());
    return dialog;
}

float middleOf(const Node* dialog) {
    return dialog->getContentSize().width / 2;
}

// The place is the bottom middle of the line, or its bottom left when anchorX is 0.
void addLine(Node* dialog, const std::string& words, const Point& place,
             FontCodes::FONT_PATTERN pattern, int width = 250, float anchorX = 0.5f) {
    RZSlideText* line = RZSlideText::create(
        words, RZSlideText::Look{.width = width, .height = 16, .pattern = pattern});
    line->setAnchorPoint({anchorX, 0});
    line->setPosition(place);
    line->startInnerScheduler();
    dialog->addChild(line);
}

void addMedals(Node* parent, const ShipData::Modification (&status)[ShipData::STATUS_COUNT],
               const Point& first) {
    constexpr float kDistance = 89;
    for (int i = 0; i < ShipData::STATUS_COUNT; ++i) {
        // A status without a medal leaves a gap: the position comes from the index, so the others
        // keep their columns. Starting at x 59, they stand at 59, 148 and 237.
        if (Sprite* medal =
                UtilityForShip::createModStatusMedal(static_cast<ShipData::STATUS>(i), status[i])) {
            medal->setPosition(first + Point{kDistance * static_cast<float>(i), 0});
            parent->addChild(medal, 1);
        }
    }
}

// Every button gets a menu of its own, which is returned so that createResults can lock it while
// the rows appear.
RZMenu* addButton(Node* dialog, RZMenuItemSprite* button, const Point& place) {
    button->setPosition(place);
    RZMenu* menu = UtilityForLayout::packageCommonButton(button, kPriority);
    dialog->addChild(menu, 2);
    return menu;
}

RZMenu* addTextButton(Node* dialog, const std::string& label, const Point& place,
                      std::function<void()> action) {
    RZCommonButton* button = RZCommonButton::createMediumButton(label);
    button->setCallback(std::move(action));
    return addButton(dialog, button, place);
}

// ---- what it takes ------------------------------------------------------------------------------

int64_t getCoins() {
    return UserDataManager::getInstance().createUserData().getCoin();
}

// Super parts stand in where the others run short.
struct Price {
    // The count the button shows, as "needed/stock", both for the kind of parts that takesSuper
    // names.
    int needed;
    int stock;
    bool takesSuper;
    bool isPayable;

    // Super parts are used only when the modification costs something, fewer than 50 normal ones
    // are there and at least one super part is. With 30 normal and 2 super it gives 1 of 2 super;
    // with 30 and none it gives 50 of 30 normal, which can't be paid.
    static Price of(bool isFree) {
        const int normal = UserCurrencies::getNormalShipPartsNum();
        const int super = UserCurrencies::getSuperShipPartsNum();
        const bool hasCoins = isFree || getCoins() >= kCoins;
        // A player with neither kind lands here too, so the button names the normal parts as what
        // is missing.
        if (isFree || normal >= kParts || super < 1) {
            const int needed = isFree ? 0 : kParts;
            return {needed, normal, false, hasCoins && normal >= needed};
        }
        // The stock needs no check here, as the branch above has taken the case of no super parts.
        return {1, super, true, hasCoins};
    }
};

void addCoins(Node* dialog, bool isFree, float y) {
    constexpr float kInset = 22;
    const int64_t coins = getCoins();
    // A free modification is written as 0 against the player's coins, so it doesn't turn red for
    // want of them.
    const int64_t cost = isFree ? 0 : kCoins;
    RZLabelTTF* label = RZLabelTTF::createWithColor(
        formatText("%lld/%lld", static_cast<long long>(cost), static_cast<long long>(coins)),
        FontCodes::FONT_PATTERN_12,
        coins < cost ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL);
    label->setAnchorPoint({1, 0.5f});
    label->setPosition({dialog->getContentSize().width - kInset, y});
    dialog->addChild(label, 1);
}

RZMenu* addModifyButton(Node* dialog, const ShipModPopups::Menu& menu) {
    constexpr Point kCount{148, 14};
    constexpr float kY = 67;
    const Price price = Price::of(menu.isFree);
    // The name is put together from kind and state: a super part that can be paid for gives
    // "dockyard_btn_custom_super_coke_on.png".
    Sprite* picture = safeCreateForCCSprite(formatText("dockyard_btn_custom_%s_%s.png",
                                                       price.takesSuper ? "super_coke" : "coke",
                                                       price.isPayable ? "on" : "off"));
    const engine::Size size = picture->getContentSize();
    RZMenuItemSprite* button = RZMenuItemSprite::create(picture);
    button->enableTapAnimation();
    // This is separate from the touch switch of the menu around the button. When createResults
    // unlocks its menus, a button that can't be paid for stays disabled.
    button->setEnabled(price.isPayable);
    button->setCallback(menu.modify);
    // Red tells only of missing parts. When the coins are short, the button is off but this count
    // keeps its normal colour, and the label from addCoins turns red instead.
    RZLabelTTF* count = RZLabelTTF::createWithColor(
        formatText("%d/%d", price.needed, price.stock), FontCodes::FONT_PATTERN_10,
        price.stock < price.needed ? FontCodes::FONT_COLOR_RED : FontCodes::FONT_COLOR_NORMAL);
    count->setAnchorPoint({1, 0.5f});
    count->setPosition(kCount);
    button->addChild(count, 1);
    if (Node* gauge = ShipModHelp::createGauge(menu.ship)) {
        // The gauge is placed by its left end, so it begins 5 to the right of the button's middle.
        gauge->setPosition({size.width / 2 + 5, 30});
        button->addChild(gauge, 1);
    }
    return addButton(dialog, button, {middleOf(dialog), kY});
}

void addBubble(Node* dialog, const ShipModPopups::Menu& menu) {
    constexpr float kY = 95;
    if (Node* bubble = ShipModHelp::createBubble(menu.ship, menu.isFree, true)) {
        bubble->setPosition({middleOf(dialog), kY});
        dialog->addChild(bubble, 3);
    }
}

void addBoosts(Node* dialog, const ShipData& ship) {
    constexpr float kScale = 0.75f;
    const std::string* const texts[] = {&ship.boostPhase1Description, &ship.boostPhase2Description};
    for (int i = 0; i < 2; ++i) {
        const float y = 309 - 28 * static_cast<float>(i);
        Sprite* sign = UtilityForShip::createShipLevelBoostIcon(i < ship.boostPhase);
        // With a boostPhase of 1 the first sign is made as reached and the second as not; with 2
        // both are reached.
        sign->setScale(kScale);
        sign->setPosition({82, y});
        dialog->addChild(sign, 1);
        // The text is 16 high and placed by its bottom, so 8 below the sign's centre puts the two
        // on one line.
        addLine(dialog, *texts[i], {97, y - 8}, FontCodes::FONT_PATTERN_12, 174, 0);
    }
}

// A text in a box, which moves when it is too long.
void addWords(Node* dialog, const std::string& words, const rzlayout::Layout& look,
              const Point& place) {
    RZVerticalSlideText* lines = RZVerticalSlideText::create(words, look);
    lines->setPosition(place);
    lines->startInnerScheduler();
    dialog->addChild(lines, 1);
}

}  // namespace

Node* ShipModPopups::createMenu(const Menu& menu) {
    using namespace rzlayout::dockyard;
    // The numbers below are places within this window picture. Other pictures are used for the
    // results and the choice, so they have their own.
    Sprite* dialog = createDialog("dockyard_dialog_window_short.png");
    const float middle = middleOf(dialog);
    addLine(dialog, menu.ship.getShipFullName(), {middle, 327}, FontCodes::FONT_PATTERN_14);
    Sprite* icon = UtilityForShip::createShipSprite(menu.ship, UtilityForShip::PICTURE_ICON);
    icon->setPosition({42, 294});
    dialog->addChild(icon, 1);
    addBoosts(dialog, menu.ship);
    addMedals(dialog, menu.ship.modifications, {59, 226});
    addWords(dialog, text::SHIP_MOD_MENU_DESCRIPTION, MOD_MENU_DESCRIPTION, {18, 138});
    addCoins(dialog, menu.isFree, 121);
    addModifyButton(dialog, menu);
    addTextButton(dialog, rzresource::common::BACK_STR, {middle, 24}, menu.back);
    addBubble(dialog, menu);
    return dialog;
}

// ---- results ------------------------------------------------------------------------------------

namespace {

// The row is a button whose picture is the frame, so medals and flames are children of the frame
// and move with it when tapped.
RZMenuItemSprite* createRow(const ShipModification::Result& result) {
    constexpr int kBest = 4;
    Sprite* frame =
        safeCreateForCCSprite(formatText("dockyard_list_bg_%d.png", result.getQuality()));
    const engine::Size size = frame->getContentSize();
    // Only the best quality burns. The flames may be missing, and the row is complete without
    // them; the medals are added at a higher level and stay in front.
    if (result.getQuality() == kBest) {
        if (RZSSPlayer* flames =
                RZSSPlayer::create("dockyard_ship_reinforce2_flame_anime.ssd", 0)) {
            flames->setPosition({size.width / 2, size.height / 2});
            frame->addChild(flames);
        }
    }
    addMedals(frame, result.status, {45, 19});
    RZMenuItemSprite* row = RZMenuItemSprite::create(frame);
    row->enableTapAnimation();
    return row;
}

// Each behind a light that passes.
void revealRow(Node* dialog, Node* row, const ShipModification::Result& result, const Point& place,
               int index, std::function<void()> shown) {
    constexpr float kBetween = 0.1f;
    // The row is already on the dialog with its callback; it is only hidden until its light has
    // passed.
    row->setVisible(false);
    // The light is filmed with dummy pictures, which are exchanged for those of this result, so
    // that it ends on what the row then shows.
    RZSSTextureChangeData pictures{
        {"dockyard_list_bg_dummy.png", formatText("dockyard_list_bg_%d.png", result.getQuality())}};
    // One name for each status, read by index: STATUS_COUNT must not be larger than this list.
    const char* const sides[] = {"left", "center", "right"};
    for (int i = 0; i < ShipData::STATUS_COUNT; ++i) {
        pictures.emplace_back(
            formatText("dockyard_icon_modify_%s.png", sides[i]),
            formatText("dockyard_icon_medal_%d_%d.png", result.status[i].rank, i + 1));
    }
    // It runs after revealRow has returned, so everything but the two nodes is held by value. The
    // nodes must still exist by then.
    const auto play = [dialog, row, pictures, place, shown = std::move(shown)] {
        RZSSPlayer* light =
            RZSSPlayer::create("dockyard_ship_reinforce2_bar_anime.ssd", 1, pictures);
        if (light) {
            light->setPosition(place);
            dialog->addChild(light, 4);
        }
        // This is called for a light that could not be made as well, and the callback checks for
        // null, so that the row and the unlocking don't depend on the animation.
        playToEnd(light, [row, shown](engine::Node* player) {
            if (player) {
                player->removeFromParent();
            }
            row->setVisible(true);
            if (shown) {
                shown();
            }
        });
    };
    // The delays are 0.1, 0.2, 0.3 and so on. A light doesn't wait for the one before it to end.
    after(dialog, kBetween * static_cast<float>(index + 1), play);
}

}  // namespace

Node* ShipModPopups::createResults(const Menu& menu, const ShipModification& modification,
                                   std::function<void(int result)> choose,
                                   std::function<void()> shown) {
    constexpr float kGap = 3;
    Sprite* dialog = createDialog("dockyard_dialog_window_long.png");
    const float middle = middleOf(dialog);
    addLine(dialog, menu.ship.getShipFullName(), {middle, 435}, FontCodes::FONT_PATTERN_14);
    addMedals(dialog, menu.ship.modifications, {59, 388});
    addCoins(dialog, menu.isFree, 123);
    // Nothing works before the last row is there.
    std::vector<engine::Ref<RZMenu>> menus{
        addModifyButton(dialog, menu),
        addTextButton(dialog, rzresource::common::BACK_STR, {middle, 24}, menu.back)};
    std::vector<Node*> rows;
    std::vector<Point> places;
    float y = 320;
    for (size_t i = 0; i < modification.results.size(); ++i) {
        RZMenuItemSprite* row = createRow(modification.results[i]);
        // The index is taken by value and is the place in modification.results, which is what
        // "choose" receives.
        row->setCallback([choose, i] { choose(static_cast<int>(i)); });
        const Point place{middle, y};
        // Rows are laid downwards by their own height: at a height of 50 they would stand at 320,
        // 267 and 214.
        y -= row->getContentSize().height + kGap;
        menus.emplace_back(addButton(dialog, row, place));
        rows.push_back(row);
        places.push_back(place);
    }
    // Unlocking also reports to the caller, so "shown" must be callable: it isn't checked here.
    // Locking reports nothing.
    const auto setEnabled = [menus, shown = std::move(shown)](bool isEnabled) {
        for (const auto& each : menus) {
            each->setTouchEnabled(isEnabled);
        }
        if (isEnabled) {
            shown();
        }
    };
    // With rows, all menus are locked until the last light is through. Without any, they are
    // unlocked at once, and "shown" is called before this function has returned the dialog.
    setEnabled(rows.empty());
    for (size_t i = 0; i < rows.size(); ++i) {
        revealRow(
            dialog, rows[i], modification.results[i], places[i], static_cast<int>(i),
            i + 1 == rows.size() ? [setEnabled] { setEnabled(true); } : std::function<void()>());
    }
    addBubble(dialog, menu);
    return dialog;
}

// It shows the ship's present medals above and those of the result below, both through addMedals
// and from the same x, so that each status stands under itself. Nothing is changed here: that is
// left to "yes".
Node* ShipModPopups::createChoice(const ShipData& ship, const ShipModification::Result& result,
                                  std::function<void()> yes, std::function<void()> back) {
    Sprite* dialog = createDialog("dockyard_dialog_window_short2.png");
    const float middle = middleOf(dialog);
    addLine(dialog, ship.getShipFullName(), {middle, 327}, FontCodes::FONT_PATTERN_14);
    addLine(dialog, text::SHIP_MOD_BEFORE, {middle, 290}, FontCodes::FONT_PATTERN_12);
    addMedals(dialog, ship.modifications, {59, 261});
    addLine(dialog, text::SHIP_MOD_AFTER, {middle, 170}, FontCodes::FONT_PATTERN_12);
    addMedals(dialog, result.status, {59, 138});
    addWords(dialog, text::SHIP_MOD_OVERRIDE_CONFIRM, rzlayout::dockyard::MOD_CONFIRM_DESCRIPTION,
             {15, 54});
    addTextButton(dialog, rzresource::common::YES_STR, {middle - 50, 36}, std::move(yes));
    addTextButton(dialog, rzresource::common::BACK_STR, {middle + 50, 36}, std::move(back));
    return dialog;
}
