/*
 * Builds the window that presents goods with their name, gifts, notes, price and buttons. The
 * popup grows upwards, so create() adds the buttons first and the name last, and fits the height
 * at the end. GiftList in the middle scrolls through GiftRow nodes, either as one plain list or
 * grouped by the days on which the gifts come. A long touch goes from the list to the row, which
 * answers its gift if a character's picture was hit, and then to the "look" callback.
 */
#include "scenes/shop/GoodsWindow.h"

#include "data/shop/PrizeContent.h"
#include "data/shop/ShopGoods.h"
#include "data/user/Login.h"
#include "db/models/MissingText.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "engine/ColorLayer.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "engine/Touch.h"
#include "framework/core/TextFormat.h"
#include "framework/ui/list/WNListView.h"
#include "framework/ui/list/WNListViewItem.h"
#include "scenes/shop/GoodsRow.h"
#include "text/common.h"
#include "text/shop.h"
#include "ui/character/CharacterVisit.h"
#include "ui/label/LiveText.h"
#include "ui/layout/shop.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/NodeTree.h"
#include "ui/util/RewardContent.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using engine::Size;
using engine::Sprite;
using UtilityForKorvel::addChildAt;
namespace layout = rzlayout::shop;
namespace text = rzresource::shop;

namespace {

constexpr int64_t kDay = 86'400;

RZSlideText* createLine(const std::string& words, float width, float height,
                        FontCodes::FONT_PATTERN pattern) {
    RZSlideText* line = RZSlideText::create(
        words,
        {.width = static_cast<int>(width), .height = static_cast<int>(height), .pattern = pattern});
    line->startInnerScheduler();
    return line;
}

// The text is 6 units narrower than the plate, which leaves 3 free on either side.
Node* createHeading(const std::string& words) {
    Sprite* plate =
        UtilityForLayout::safeCreateForCCSprite(layout::SHOP_CONFIRM_WINDOW_TITLE.getFilename());
    const Size& size = plate->getContentSize();
    Node* line = LiveText::createSliding(static_cast<int>(size.width) - 6,
                                         FontCodes::FONT_PATTERN_12, [words] { return words; });
    line->setPosition({size.width / 2, size.height / 2});
    plate->addChild(line);
    return plate;
}

// ---- a gift -------------------------------------------------------------------------------------

class GiftRow : public Node {
public:
    // Lays the row out from the left: the picture, then the words in the room that remains. In a
    // row 200 wide and 40 high, a picture of 80 by 80 shrinks to 40 by 40, the words begin at 48
    // and have 148 units. Declaring this init hides those of the base class, which the using line
    // after it brings back.
    bool init(const ShopGift& gift, bool isBonus) {
        m_gift = gift;
        const Size size = layout::SHOP_CONFIRM_WINDOW_ITEM.getRect().size();
        // Has to come before addIcon(), which scales the picture to the row's height.
        setContentSize(size);
        auto* frame = engine::NineSlice::create(layout::SHOP_CONFIRM_WINDOW_ITEM.getFilename(),
                                                {0, 0, 8, 8}, {2, 2, 4, 4});
        frame->setContentSize(size);
        addChildAt(this, frame, {0, 0}, {0, 0});
        // The content has a single plus value for all three, so 5, 3 and 2 become 10.
        const RewardContent content{
            .type = gift.type,
            .id = gift.id,
            .quantity = gift.quantity,
            .plusValue = gift.healthPlus + gift.attackPlus + gift.restorationPlus};
        const float left = addIcon(content.getIconFilename(), isBonus);
        const float width = size.width - left - 4;
        Sprite* line = UtilityForLayout::safeCreateForCCSprite(
            layout::SHOP_CONFIRM_WINDOW_ITEM_LINE.getFilename());
        // Stretches the line to the width of the words: 148 units from a picture 74 wide make a
        // scale of 2. A picture without any width is left alone, as it would mean a division by
        // zero.
        if (line->getContentSize().width > 0) {
            line->setScaleX(width / line->getContentSize().width);
        }
        addChildAt(this, line, {left + width / 2, 16});
        // The count stands below the name; a gift that is an amount goes without this line.
        if (!content.isAmount()) {
            addChildAt(this,
                       createLine(formatText(text::SHOP_CONFIRM_WINDOW_COUNT.get(), gift.quantity),
                                  width, 15, FontCodes::FONT_PATTERN_10),
                       {left, 1}, {0, 0});
        }
        // Only a character without plus values is named from its model, with the subname above the
        // name. One with plus values, or whose id gives no model, takes the single name below like
        // any other gift.
        const auto character = gift.isCharacter() && content.plusValue == 0
                                   ? MstCharacterModel::createModel(static_cast<int>(gift.id))
                                   : std::nullopt;
        if (character) {
            addChildAt(this, createLine(character->name, width, 14, FontCodes::FONT_PATTERN_12),
                       {left, 18}, {0, 0});
            addChildAt(
                this,
                createLine(textOrNothing(character->subName), width, 14, FontCodes::FONT_PATTERN_9),
                {left, 28}, {0, 0});
        } else {
            // The server names what the game has no word for, as tickets.
            const std::string name = content.getPlainName();
            addChildAt(
                this,
                createLine(name.empty() ? gift.title : name, width, 14, FontCodes::FONT_PATTERN_12),
                {left, 23}, {0, 0});
        }
        return true;
    }
    using Node::init;

    // Null unless the gift is a character, its picture was found and the touch lies on that
    // picture. The pointer leads into this row's own copy of the gift, so it must not be kept
    // longer than the row.
    const ShopGift* getCharacterUnder(const engine::Touch& touch) const {
        return m_gift->isCharacter() && m_icon && isOnIcon(touch) ? &*m_gift : nullptr;
    }

    // Needs the size that init() sets. The depths put the darkness over the gift's picture and
    // words, and the stamp over the darkness.
    void markReceived() {
        constexpr uint8_t kDarkness = 102;
        const Size& size = getContentSize();
        addChild(engine::ColorLayer::create(engine::Color4{0, 0, 0, kDarkness}, size), 1);
        Sprite* stamp = UtilityForLayout::safeCreateForCCSprite("shop_stamp_received.png");
        stamp->setAnchorPoint({1, 0.5f});
        stamp->setPosition({size.width - 4, size.height / 2});
        addChild(stamp, 2);
    }

private:
    bool isOnIcon(const engine::Touch& touch) const {
        // The picture's box is in the row's coordinates, so the touch has to be converted into
        // them before the two are compared.
        return m_icon->getBoundingBox().contains(convertToNodeSpace(touch.getLocation()));
    }

    // Answers where the words begin.
    float addIcon(const std::string& file, bool isBonus) {
        // Without a usable picture m_icon stays null, the words begin at 8, and the bonus mark is
        // left out as well. The test of the height also keeps the scale below from dividing by
        // zero.
        Sprite* icon = file.empty() ? nullptr : Sprite::create(file);
        if (!icon || icon->getContentSize().height <= 0) {
            return 8;
        }
        const float height = getContentSize().height;
        const float scale = height / icon->getContentSize().height;
        const float width = icon->getContentSize().width * scale;
        icon->setScale(scale);
        addChildAt(this, icon, {width / 2, height / 2});
        m_icon = icon;
        if (isBonus) {
            // The mark's upper right corner stands 4 units beyond that of the picture.
            addChildAt(this,
                       UtilityForLayout::safeCreateForCCSprite(
                           layout::SHOP_CONFIRM_WINDOW_ITEM_BONUS_ICON.getFilename()),
                       {width + 4, height + 4}, {1, 1});
        }
        return width + 8;
    }

    std::optional<ShopGift> m_gift;
    Node* m_icon = nullptr;  // a child
};

// ---- all gifts ----------------------------------------------------------------------------------

class GiftList : public engine::Layer, public lussetApp::ui::WNListViewEventListener {
public:
    // The list lies 5 units inside a black ground, so an area of 260 by 200 leaves it 250 by 190.
    // It has to exist before addDays() or addGifts() puts rows into it. "look" may be empty, and
    // then holding a character does nothing.
    bool init(const ShopGoods& goods, bool goesByDays, int priority,
              const std::function<void(const ShopGift&)>& look) {
        constexpr float kMargin = 5;
        constexpr float kHold = 0.25f;
        const Size size = layout::SHOP_CONFIRM_WINDOW_SCROLL_AREA.getRect().size();
        setContentSize(size);
        setAnchorIgnored(false);
        m_look = look;
        addChild(engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size));
        m_list = lussetApp::ui::WNListView::createVertical(
            {size.width - 2 * kMargin, size.height - 2 * kMargin});
        m_list->setPosition({kMargin, kMargin});
        m_list->setSpaces({.row = 3});
        m_list->setLongTouchInterval(kHold);
        m_list->setTouchPriority(priority);
        m_list->registerEventListener(this);
        goesByDays ? addDays(goods) : addGifts(goods, goods.gifts, true, false);
        addChild(m_list);
        UtilityForList::addVerticalScrollBar(this, m_list->getScrollView());
        return true;
    }
    using Layer::init;

    void itemLongTouched(lussetApp::ui::WNListView*,
                         lussetApp::ui::WNListViewEventArgs* args) override {
        // The headings of the days are items of this list too. For them the cast gives null, which
        // is why it has to be a dynamic one.
        const auto* row = dynamic_cast<const GiftRow*>(args->item->getNode());
        const ShopGift* gift = row && args->touch ? row->getCharacterUnder(*args->touch) : nullptr;
        if (gift && m_look) {
            m_look(*gift);
        }
    }

private:
    // The jewels come first, in a row made from a gift put together here, and do not count as a
    // bonus. Goods with 100 jewels and two gifts give three rows, of which the last two carry the
    // bonus mark. Continuous goods, and goods without jewels, mark none.
    void addGifts(const ShopGoods& goods, const ShopGoods::Gifts& gifts, bool withJewels,
                  bool isReceived) {
        const auto add = [this, isReceived](const ShopGift& gift, bool isBonus) {
            auto* row = engine::make<GiftRow>(gift, isBonus);
            if (isReceived) {
                row->markReceived();
            }
            m_list->addItem(row);
        };
        if (withJewels && goods.jewels > 0) {
            add(ShopGift("GiftItem::Jewel", goods.jewels), false);
        }
        for (const ShopGift& gift : gifts) {
            add(gift, goods.jewels > 0 && !goods.isContinuous());
        }
    }

    // What is still to come stands first.
    void addDays(const ShopGoods& goods) {
        // Goes over the same groups twice, first for what is not yet received and then for what
        // is. With the goods bought, lastReceived at 3 and gifts on days 1 to 5, the list shows
        // days 4 and 5, then the first gifts, then days 1 to 3. Before the purchase the first
        // gifts are at the top.
        for (const bool isReceived : {false, true}) {
            if (goods.isBought() == isReceived) {
                m_list->addItem(createHeading(text::CONTINUOUS_FIRST_GET));
                addGifts(goods, goods.gifts, true, isReceived);
            }
            for (const auto& [day, gifts] : goods.dailyGifts) {
                // A day without gifts is skipped, or its heading would stand over nothing.
                if (!gifts.empty() && (day <= goods.lastReceived) == isReceived) {
                    m_list->addItem(
                        createHeading(formatText(text::CONTINUOUS_DAILY_GET.get(), day)));
                    // The jewels belong to the first gifts, so they are not repeated for each day.
                    addGifts(goods, gifts, false, isReceived);
                }
            }
        }
    }

    std::function<void(const ShopGift&)> m_look;
    lussetApp::ui::WNListView* m_list = nullptr;  // a child
};

// ---- what stands below them ---------------------------------------------------------------------

void addButtons(RZPopupWindow& window, const ShopGoods& goods, const GoodsWindow& use) {
    using Kind = GoodsWindow::Kind;
    const auto create = [](const std::string& label, const TapAction& action,
                           RZCommonButton::BUTTON_COLOR_TYPE color) {
        return RZPopupWindow::createButton(label, action, RZPopupWindow::kNoTag, color);
    };
    RZCommonButton* close =
        create(use.kind == Kind::NextLevel ? rzresource::common::CLOSE.get()
                                           : text::SHOP_CONFIRM_WINDOW_CANCEL.get(),
               use.close, RZCommonButton::BUTTON_BROWN);
    // Continuous goods that are already bought show a picture where the second button would be, so
    // use.decide cannot be reached from here. Both parts are placed by hand: in a window 300 wide
    // the button is centred at 84 and the picture at 216.
    if (goods.isContinuous() && goods.isBought()) {
        const float width = window.getContentSize().width;
        addChildAt(&window, UtilityForLayout::safeCreateForCCSprite("shop_btn_purchased.png"),
                   {width * 0.72f,
                    static_cast<float>(window.getHeight()) + close->getContentSize().height / 2});
        RZMenu* menu = UtilityForLayout::packageCommonButton(close, window.getMenuButtonPriority());
        close->setPosition({width * 0.28f, static_cast<float>(window.getHeight()) +
                                               close->getContentSize().height / 2});
        window.addChild(menu);
        // The parts above were added as bare children, so the height that they take has to be
        // counted here, or the next item would be laid over them.
        window.addHeight(static_cast<int>(close->getContentSize().height));
        return;
    }
    RZCommonButton* decide =
        create(use.kind == Kind::Recommended ? text::GO_TO_SHOP : text::SHOP_CONFIRM_WINDOW_BUY,
               use.decide, RZCommonButton::BUTTON_ORANGE);
    // With Kind::NextLevel the button is still drawn but cannot be pressed, which leaves closing
    // as the only choice.
    decide->setEnabled(use.kind != Kind::NextLevel);
    window.addButtonRow({close, decide}, 40);
}

// Adds the price and, above it, a strip with two halves: on the left how many are still to be had,
// on the right how long the sale goes on.
void addPrice(RZPopupWindow& window, const ShopGoods& goods) {
    Sprite* price = UtilityForLayout::safeCreateForCCSprite(
        layout::SHOP_CONFIRM_WINDOW_REST_PRICE.getFilename());
    const Size& size = price->getContentSize();
    addChildAt(price,
               RZTextArea::createTextArea(
                   priceText(goods), size,
                   {.pattern = FontCodes::FONT_PATTERN_15,
                    .alignment = FontCodes::FONT_ALIGNMENT_RIGHT,
                    .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER}),
               {size.width - 12, size.height / 2}, {1, 0.5f});
    window.addItem(price);
    window.addHeight(4);

    // The layout gives one half only: at 120 units the strip is 240 wide and its right half begins
    // at 120.
    const Size half = layout::SHOP_CONFIRM_WINDOW_REST_TIME_AREA.getRect().size();
    Node* status = Node::create();
    status->setContentSize({2 * half.width, half.height});
    const auto add = [&](const std::string& words, float x, FontCodes::FONT_ALIGNMENT alignment) {
        RZTextArea* area = RZTextArea::createTextArea(
            words, half,
            {.pattern = FontCodes::FONT_PATTERN_10,
             .alignment = alignment,
             .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER});
        addChildAt(status, area, {x, half.height / 2}, {0, 0.5f});
        return area;
    };
    // Below 0 there is no limit, and a text says so. Above 0 the number stands on a plate of its
    // own. At exactly 0 the left half stays empty.
    if (goods.remaining < 0) {
        add(text::SHOP_CONFIRM_WINDOW_NOT_REST_COUNT.get(), 0, FontCodes::FONT_ALIGNMENT_LEFT);
    } else if (goods.remaining > 0) {
        constexpr float kInset = 6;
        Sprite* const plate = UtilityForLayout::safeCreateForCCSprite(
            layout::SHOP_CONFIRM_WINDOW_REST_COUNT.getFilename());
        const Size& room = plate->getContentSize();
        addChildAt(
            plate,
            RZTextArea::createTextArea(
                formatText(text::SHOP_CONFIRM_WINDOW_REST_COUNT.get(), goods.remaining), room,
                {.pattern = FontCodes::FONT_PATTERN_10,
                 .color = FontCodes::FONT_COLOR_YELLOW,
                 .alignment = FontCodes::FONT_ALIGNMENT_RIGHT,
                 .verticalAlignment = FontCodes::FONT_VERTICAL_ALIGNMENT_CENTER}),
            {room.width - kInset, room.height / 2}, {1, 0.5f});
        addChildAt(status, plate, {0, half.height / 2}, {0, 0.5f});
    }
    // The area starts empty and is filled by the function, which holds a copy of the goods because
    // it still runs after addPrice() has returned. While saleEndText() is empty, as with more than
    // 48 hours left, the words around the time are left out too.
    LiveText::keep(add("", half.width, FontCodes::FONT_ALIGNMENT_RIGHT), [goods] {
        const std::string left = saleEndText(goods);
        return left.empty() ? "" : formatText(text::SHOP_CONFIRM_WINDOW_REST_TIME.get(), left);
    });
    window.addItem(status);
}

// Recommended goods get one fixed text, whatever else is known of them. Other goods that are not
// continuous get an empty one, which create() takes as a sign to add neither text nor gap.
std::string annotationOf(const ShopGoods& goods, GoodsWindow::Kind kind) {
    if (kind == GoodsWindow::Kind::Recommended) {
        return text::RECOMMENDED_CONTINUOUS_ANNOTATION;
    }
    if (!goods.isContinuous()) {
        return "";
    }
    // With an end for receiving, the days are counted from the server's time and rounded down, so
    // 200000 seconds give 2. Without one, the number is goods.days as it stands.
    const bool hasEnd = ShopGoods::isEnd(goods.receivableEnd);
    const int64_t left = goods.receivableEnd - Login::getServerTime();
    const int64_t days = hasEnd ? left / kDay : goods.days;
    const std::string annotation = text::CONTINUOUS_ANNOTATION;
    // Where there is an end, the test is made on the seconds and not on the rounded days, so the
    // second line stays until the end itself. After it, or with no days to tell, only the
    // annotation remains.
    return (hasEnd ? left : days) > 0
               ? annotation + "\n" + formatText(text::CONTINUOUS_EXPIRATION_DAY.get(), days)
               : annotation;
}

}  // namespace

// Each gap of 8 follows the part it belongs to and stands in the same branch, so a part that is
// left out takes its gap with it. The annotation, the note on probabilities and the price may be
// missing; the buttons, the gifts and the name are in every window.
RZPopupWindow* GoodsWindow::create(const ShopGoods& goods, int priority) const {
    RZPopupWindow* window = RZPopupWindow::createMessagePopup(priority);
    addButtons(*window, goods, *this);
    window->addHeight(8);
    // Recommended goods show neither price nor time left, and their second button has the label
    // for going to the shop.
    if (kind != Kind::Recommended) {
        addPrice(*window, goods);
        window->addHeight(8);
    }
    if (const std::string annotation = annotationOf(goods, kind); !annotation.empty()) {
        window->addTextAreaLeft(annotation, FontCodes::FONT_COLOR_NORMAL,
                                FontCodes::FONT_PATTERN_9);
        window->addHeight(8);
    }
    if (goods.hasCharacter()) {
        window->addTextAreaLeft(rzresource::common::PROBABILITY_INFO_STR,
                                FontCodes::FONT_COLOR_NORMAL, FontCodes::FONT_PATTERN_9);
        window->addHeight(8);
    }
    // Recommended are only those whose gifts come day by day.
    const bool goesByDays = goods.isContinuous() || kind == Kind::Recommended;
    window->addItem(engine::make<GiftList>(goods, goesByDays, priority, look));
    window->addHeight(8);
    window->addItem(createHeading(goods.name));
    window->addHeight(8);
    // Has to come after the last item, when the full height has been added up.
    window->resizeHeight();
    return window;
}

// Shows the character with the plus values that the gift brings. If none can be made from the
// gift's id, nothing opens and the screen stays as it is.
void openGift(RZSceneBase& screen, const ShopGift& gift) {
    if (const auto character = createOfferedCharacter(gift.id, gift.healthPlus, gift.attackPlus,
                                                      gift.restorationPlus)) {
        CharacterVisit::recommended().of(*character).open(screen);
    }
}
