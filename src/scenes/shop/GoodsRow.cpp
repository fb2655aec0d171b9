/*
 * Builds one row of the shop's list from a ShopGoods, and words the price and the time left, which
 * the goods' window uses too. create() makes the plate first and hangs the parts on it, so they
 * are placed in the plate's coordinates. Which parts appear depends on the plate's size, on the
 * limits of the sale and on whether the goods are continuous. Later parts are drawn over earlier
 * ones, so the order of the calls matters.
 */
#include "scenes/shop/GoodsRow.h"

#include "data/shop/ShopGoods.h"
#include "data/user/Login.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "text/common.h"
#include "text/shop.h"
#include "ui/label/LiveText.h"
#include "ui/layout/shop.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Size;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
namespace layout = rzlayout::shop;

namespace {

enum PlateSize { SIZE_SMALL = 1, SIZE_MIDDLE = 2, SIZE_LARGE = 3 };

// Colour 2 with size 3 gives shop_ui_list_base_silver_l.png. An index of 0 or outside the table
// adds nothing, so colour 7 with size 1 gives shop_ui_list_base_s.png. Whether such a file exists
// is checked by create().
std::string plateOf(const ShopGoods& goods) {
    constexpr const char* kColors[] = {"", "_wood", "_silver", "_gold"};
    constexpr const char* kSizes[] = {"", "_s", "_m", "_l"};
    // Takes the tables by reference to keep their array type, from which std::size reads the
    // length.
    const auto part = [](const auto& parts, int index) {
        return index > 0 && index < static_cast<int>(std::size(parts)) ? parts[index] : "";
    };
    return std::string("shop_ui_list_base") + part(kColors, goods.plateColor) +
           part(kSizes, goods.plateSize) + ".png";
}

Sprite* createPart(const rzlayout::Layout& part) {
    return UtilityForLayout::safeCreateForCCSprite(part.getFilename());
}

RZTextArea* createText(const std::string& text, const Size& size, FontCodes::FONT_PATTERN pattern,
                       FontCodes::FONT_COLOR color) {
    return RZTextArea::createTextArea(
        text, size,
        {.pattern = pattern,
         .color = color,
         .alignment = FontCodes::FONT_ALIGNMENT_RIGHT,
         .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER});
}

void addName(Node* plate, const ShopGoods& goods) {
    if (goods.plateSize == SIZE_LARGE) {
        return;  // its banner tells
    }
    // A size that is neither middle nor large, 0 included, is laid out as small.
    const engine::Rect place = (goods.plateSize == SIZE_MIDDLE ? layout::SHOP_LIST_TITLE_MIDDLE
                                                               : layout::SHOP_LIST_TITLE_SMALL)
                                   .getRect();
    RZSlideText* name =
        RZSlideText::create(goods.name, {.width = static_cast<int>(place.size().width),
                                         .height = static_cast<int>(place.size().height),
                                         .pattern = FontCodes::FONT_PATTERN_11});
    addChildAt(plate, name, {place.maxX(), place.midY()}, {1, 0.5f});
    name->startInnerScheduler();
}

// Goods without an end get no plate for the time. The others get one that starts hidden and
// appears when saleEndText() has something to tell, so goods with three days left can gain it
// later.
void addTimeLeft(Node* plate, const ShopGoods& goods) {
    if (!ShopGoods::isEnd(goods.end)) {
        return;
    }
    const Size& whole = plate->getContentSize();
    Sprite* base = createPart(layout::SHOP_LIST_REST_TIME);
    const Size& size = base->getContentSize();
    RZTextArea* text = createText("", size, FontCodes::FONT_PATTERN_8, FontCodes::FONT_COLOR_AMBER);
    addChildAt(base, text, {size.width - 7, size.height / 2 + 0.5f}, {1, 0.5f});
    base->setVisible(false);
    // The goods are captured by value, because the text is written again after this function has
    // returned.
    LiveText::keep(
        base, [goods] { return saleEndText(goods); },
        [base, text](const std::string& left) {
            text->setString(left);
            base->setVisible(!left.empty());
        });
    addChildAt(plate, base, {whole.width - 1, whole.height - 2}, {1, 1});
}

// A negative number means that there is no limit, and nothing is drawn; 0 is still written.
void addRemaining(Node* plate, const ShopGoods& goods) {
    if (goods.remaining < 0) {
        return;
    }
    Sprite* base = createPart(layout::SHOP_LIST_REST_COUNT);
    const Size& size = base->getContentSize();
    addChildAt(base,
               createText(formatText(rzresource::shop::REST_COUNT.get(), goods.remaining), size,
                          FontCodes::FONT_PATTERN_10, FontCodes::FONT_COLOR_YELLOW),
               {size.width - 6, size.height / 2 + 1}, {1, 0.5f});
    const float height = goods.plateSize == SIZE_LARGE    ? 10
                         : goods.plateSize == SIZE_MIDDLE ? 8
                                                          : 2;
    addChildAt(plate, base, {layout::SHOP_LIST_REST_COUNT.getPoint().x, height}, {0, 0});
}

void addPrice(Node* plate, const ShopGoods& goods) {
    Sprite* base = createPart(layout::SHOP_LIST_REST_PRICE);
    // The places are relative to the price's own picture and not to the plate.
    const auto add = [base](const std::string& text, const rzlayout::Layout& place,
                            FontCodes::FONT_PATTERN pattern) {
        const engine::Rect rect = place.getRect();
        addChildAt(base, createText(text, rect.size(), pattern, FontCodes::FONT_COLOR_NORMAL),
                   rect.origin(), {0, 0});
    };
    add(std::to_string(goods.jewels), layout::SHOP_LIST_QUANTITY_LABEL, FontCodes::FONT_PATTERN_14);
    add(priceText(goods), layout::SHOP_LIST_PRICE_LABEL, FontCodes::FONT_PATTERN_12);
    addChildAt(plate, base, {plate->getContentSize().width - 4, 0}, {1, 0});
}

// A sprite without a picture, sized to the plate and coloured black, darkens what is already
// there: 102 of 255 is 40 percent. The stamp is added after it and so is not darkened.
void addBoughtMark(Node* plate) {
    constexpr uint8_t kDarkness = 102;
    const Size& size = plate->getContentSize();
    Sprite* cover = Sprite::create();
    cover->setTextureRect({0, 0, size.width, size.height});
    cover->setColor({0, 0, 0});
    cover->setOpacity(kDarkness);
    addChildAt(plate, cover, {0, 0}, {0, 0});
    addChildAt(plate, UtilityForLayout::safeCreateForCCSprite("shop_stamp_purchased.png"),
               {42, size.height / 2});
}

}  // namespace

// The store's own wording wins; the price in yen is used only when that is empty.
std::string priceText(const ShopGoods& goods) {
    return goods.displayPrice.empty() ? UtilityForKorvel::yenText(static_cast<int>(goods.price))
                                      : goods.displayPrice;
}

// The limits are strict and fractions are dropped: 172800 seconds give 48 hours and 172801 give
// nothing, 5400 give 1 hour, 3600 give 60 minutes and 60 give 60 seconds. Once the end has passed
// the time is held at 0 and reads as 0 seconds, not as a negative number.
std::string saleEndText(const ShopGoods& goods) {
    constexpr int64_t kMinute = 60;
    constexpr int64_t kHour = 60 * kMinute;
    constexpr int64_t kShown = 48 * kHour;
    const int64_t left = std::max<int64_t>(goods.end - Login::getServerTime(), 0);
    if (!ShopGoods::isEnd(goods.end) || left > kShown) {
        return "";
    }
    using namespace rzresource::common;
    const auto write = [](const rzresource::StringResource& text, int64_t number) {
        return formatText(text.get(), UtilityForKorvel::integerToZenkakuString(number));
    };
    return left > kHour     ? write(HOUR, left / kHour)
           : left > kMinute ? write(MINUTE, left / kMinute)
                            : write(SECOND, left);
}

// The answer is null as well when the banner is taller than the plate, so a caller has to check it
// before adding the row.
Node* GoodsRow::create(const ShopGoods& goods) {
    const std::string file = plateOf(goods);
    Sprite* plate = UtilityForFile::isExistFile(file) ? Sprite::create(file) : nullptr;
    if (!plate) {
        return nullptr;
    }
    const Size size = plate->getContentSize();
    Sprite* const banner = UtilityForLayout::safeCreateForCCSprite(
        goods.banner.empty() ? layout::SHOP_LIST_DEFAULT_ICON.getFilename() : goods.banner);
    if (banner->getContentSize().height > size.height) {
        return nullptr;
    }
    Node* row = Node::create();
    // The plate stands at the bottom of the row, so the 3 extra units are a gap above it.
    row->setContentSize({size.width, size.height + 3});
    addChildAt(row, plate, {0, 0}, {0, 0});
    addChildAt(plate, banner, {0, size.height / 2}, {0, 0.5f});
    addName(plate, goods);
    if (goods.isNew) {
        addChildAt(plate, createPart(layout::SHOP_LIST_NEW), {0, size.height}, {0, 1});
    }
    addTimeLeft(plate, goods);
    addRemaining(plate, goods);
    addPrice(plate, goods);
    // The mark is for gifts that come on top of jewels. Goods made of gifts alone, with 0 jewels,
    // do not get it, and neither do continuous ones.
    if (!goods.gifts.empty() && goods.jewels > 0 && !goods.isContinuous()) {
        // The layout's height is counted from the plate's upper edge, as plates differ in height.
        const engine::Point& place = layout::SHOP_LIST_GIFT.getPoint();
        addChildAt(plate, createPart(layout::SHOP_LIST_GIFT), {place.x, size.height + place.y},
                   {0, 0});
    }
    // Has to stay last, so that the dark cover lies over all the other parts. Goods that are not
    // continuous get no stamp, bought or not.
    if (goods.isContinuous() && goods.isBought()) {
        addBoughtMark(plate);
    }
    return row;
}
