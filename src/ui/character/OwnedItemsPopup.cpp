/*
 * Builds a popup that lists the player's items in titled groups, up to three in a row, above a bar
 * that names the item tapped last. The bar's label is made first, because the list hands it to the
 * tap of each item. ItemList lays everything out downwards in its constructor and keeps the
 * distances from the top, since the full height is known only after the last section. createView
 * then turns those into upward coordinates inside a scrolled body and passes the taps on, so it
 * serves for one call per list.
 */
#include "ui/character/OwnedItemsPopup.h"

#include <algorithm>

#include "data/user/UserDataManager.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "text/limit_break_item_popup.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/limit_break_item_popup.h"
#include "ui/popup/Popup.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/scroll/ScrolledTaps.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;
using namespace rzlayout::limit_break_item_popup;
namespace text = rzresource::limit_break_item_popup;

namespace {

using Item = MstLimitBreakItemModel;

// The part of the list that is seen at once. The body has the same width, so it scrolls up and
// down only.
constexpr engine::Size kList{220, 270};
constexpr float kGap = 8;
constexpr int kColumns = 3;
constexpr float kIconScale = 0.75f;

// One titled group. isForTwo decides both where the quantities come from and where the list can
// begin.
struct Section {
    std::string title;
    std::vector<Item> items;
    bool isForTwo = false;
};

// These are listed even when the player has none.
bool isAlwaysListed(int64_t id) {
    // At a quantity of zero, 1006 and 1015 are still listed, while 1007 is left out.
    return (id >= 1001 && id <= 1006) || id == 1015 || (id >= 12'001 && id <= 12'011) ||
           (id >= 2001 && id <= 2015);
}

// The sections for two count in the user's general items, the others in the limit break items. A
// quantity of 120,000 is shown as 99999, which keeps the label to five digits.
int quantityOf(const Item& item, bool isForTwo) {
    constexpr int kMost = 99'999;
    const int64_t id = item.uniqueId;
    return std::min(
        kMost, isForTwo ? UserDataManager::getInstance().getUserItemQuantity(id)
                        : UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(id));
}

class ItemList {
public:
    ItemList(RZSlideText* name, const std::vector<Section>& sections) : m_name(name) {
        for (const Section& section : sections) {
            if (section.isForTwo) {
                // Taken before the title is added, so that a list that begins here shows the title
                // too.
                m_forTwo = m_height;
            }
            addTitle(section.title);
            addItems(section);
        }
    }

    // Places count from the top but the body's origin is at its bottom: in a body 500 high, a node
    // kept at 5 gets its upper edge at 495.
    Node* createView(bool beginsForTwo) {
        auto* ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, kList);
        Node* body = engine::make<Node>();
        body->setContentSize({kList.width, m_height});
        for (const auto& [node, place] : m_nodes) {
            addChildAt(body, node.get(), {place.x, m_height - place.y}, {0.5f, 1});
        }
        LTScrollView* view = UtilityForScroll::createScrollView(kList, body);
        view->setTouchPriority(ScreenPopups::BUTTON_PRIORITY);
        addChildAt(ground, view, {0, 0}, {0, 0});
        ScrolledTaps::addTo(*view, std::move(m_taps));
        if (beginsForTwo) {
            // A scroll of 1 is the top. With a height of 870 there are 600 to scroll, so a section
            // at 150 gives 1 - 150 / 600 = 0.75. The lower bound of 1 avoids a division by zero or
            // less when the list fits its window.
            view->setScrollPerY(1 - m_forTwo / std::max(1.0f, m_height - kList.height));
        }
        UtilityForList::addVerticalScrollBar(ground, view);
        return ground;
    }

private:
    // Leaves m_height alone, so that the items of a row can share one height; the caller moves it
    // on.
    void put(Node* node, float x) { m_nodes.emplace_back(node, engine::Point{x, m_height}); }

    void addTitle(const std::string& title) {
        Node* plate = safeCreateForCCSprite(LABEL_BG_SPRITE.getFilename());
        addChildAt(plate, RZLabelTTF::createNormalFont(title, FontCodes::FONT_PATTERN_12),
                   UtilityForKorvel::getNodeCenter(plate->getContentSize()));
        put(plate, kList.width / 2);
        m_height += plate->getContentSize().height + kGap;
    }

    // What is to be shown is gathered first, because the places in a row depend on how many items
    // it has.
    void addItems(const Section& section) {
        std::vector<Node*> nodes;
        for (const Item& item : section.items) {
            const int quantity = quantityOf(item, section.isForTwo);
            if (quantity > 0 || isAlwaysListed(item.uniqueId)) {
                nodes.push_back(createItem(item, quantity));
            }
        }
        // About 66.7 for each column. A full row has its centres at 43.3, 110 and 176.7, a row of
        // two at 76.7 and 143.3, and a single item at 110.
        constexpr float kColumn = (kList.width - 20) / kColumns;
        for (size_t i = 0; i < nodes.size(); ++i) {
            const size_t column = i % kColumns;
            // i - column is the first index of the row. With five items, index 3 starts a row with
            // 5 - 3 = 2 left.
            const size_t inRow = std::min<size_t>(kColumns, nodes.size() - (i - column));
            const float first = (kList.width - kColumn * static_cast<float>(inRow - 1)) / 2;
            put(nodes[i], first + kColumn * static_cast<float>(column));
            // Only the last item of a row moves the height on, and its own height counts for the
            // whole row.
            if (column + 1 == inRow) {
                m_height += nodes[i]->getContentSize().height + kGap;
            }
        }
    }

    // The scale doesn't change the icon's content size, so it is multiplied in here. The node
    // around it isn't scaled and reports the true height, with the strip for the number below the
    // icon.
    Node* createItem(const Item& item, int quantity) {
        Node* icon = safeCreateForCCSprite(item.thumbnailImageFileName);
        icon->setScale(kIconScale);
        const engine::Size size = icon->getContentSize() * kIconScale;
        constexpr float kLabel = 16;
        Node* node = engine::make<Node>();
        node->setContentSize({size.width, size.height + kLabel});
        addChildAt(node, icon, {0, kLabel}, {0, 0});
        addChildAt(
            node,
            RZLabelTTF::createNormalFont(std::to_string(quantity), FontCodes::FONT_PATTERN_12),
            {size.width / 2, kLabel / 2});
        // The lambda takes copies and not this, because the list is a temporary in showOwnedItems
        // that is gone before the first tap. All taps share m_chosen, so each can remove the frame
        // that another one has set.
        m_taps.push_back({engine::Ref<Node>(node), [this_ = m_chosen, name = m_name, node, size,
                                                    words = std::string(item.name)] {
                              SoundManager::playTapSE();
                              name->setText(words);
                              name->startInnerScheduler();
                              if (*this_) {
                                  (*this_)->removeFromParent();
                              }
                              Node* frame =
                                  safeCreateForCCSprite(FRAME_ITEM_ICON_SPRITE.getFilename());
                              frame->setScale(kIconScale);
                              addChildAt(node, frame, {size.width / 2, kLabel + size.height / 2});
                              // Behind the icon and the number, although it is added after them.
                              frame->setZOrder(-1);
                              *this_ = frame;
                          }});
        return node;
    }

    RZSlideText* m_name;
    std::vector<std::pair<engine::Ref<Node>, engine::Point>> m_nodes;  // from the top
    std::vector<ScrolledTaps::Area> m_taps;
    // The frame around the last one that was tapped; the taps outlive the list.
    std::shared_ptr<Node*> m_chosen = std::make_shared<Node*>(nullptr);
    // How far down the next node goes, with 5 left free above the first. In the end it is the
    // height of the body.
    float m_height = 5;
    // The distance from the top to the section for two; 0, the top, if there is none.
    float m_forTwo = 0;
};

// The order here is the order on the screen.
std::vector<Section> readSections() {
    std::vector<Section> sections{{text::PROFICIENCY_ITEM, Item::getAllProficiencyItemModels()},
                                  {text::EXTENSION_ITEM, Item::getAllExtensionItemModels()},
                                  {text::COOP_REINFORCE_ITEM, Item::getAllCoopItemsModels(), true},
                                  {text::LIMIT_BREAK_ITEM, Item::getAllLimitBreakItemModels()}};
    // Empty means that the game has no such items, not that the player has none. The other
    // sections keep their titles even when nothing is listed below them.
    std::erase_if(sections, [](const Section& section) {
        return section.title == text::EXTENSION_ITEM.get() && section.items.empty();
    });
    return sections;
}

}  // namespace

void showOwnedItems(RZNormalScene& screen, OwnedItems shown) {
    constexpr engine::Size kBar{220, 20};
    auto* bar = engine::ColorLayer::create(engine::Color4{170, 146, 101, 255}, kBar);
    RZSlideText* name =
        RZSlideText::create(text::ITEM_NAME_TEXT_GUIDE, {.width = 210,
                                                         .height = 16,
                                                         .pattern = FontCodes::FONT_PATTERN_12,
                                                         .color = FontCodes::FONT_COLOR_BLACK});
    // A label of 210 by 16 in a bar of 220 by 20 leaves 5 at the sides and 2 above and below.
    addChildAt(bar, name, {5, 2}, {0, 0});
    name->startInnerScheduler();
    // The height is read before and after the title is added, and the plate goes halfway: for 10
    // and 40 it lies at 25. The order of these lines matters for that.
    const auto addTitle = [](RZPopupWindow& window) {
        const int bottom = window.getHeight();
        window.addTitle(text::ITEM_POPUP_TITLE);
        Node* const plate = safeCreateForCCSprite(POPUP_TITLE_BG_SPRITE.getFilename());
        plate->setPosition({window.getContentSize().width / 2,
                            static_cast<float>(bottom + window.getHeight()) / 2});
        window.addChild(plate, -1);
    };
    screen.popups().show(
        {.rows = {0, addTitle, 3,
                  lines(
                      {ItemList(name, readSections()).createView(shown == OwnedItems::ForTwoFirst),
                       safeCreateForCCSprite(LINE_ROPE_SPRITE.getFilename()), bar}),
                  10},
         .width = 260,
         .buttons = {{.label = text::ITEM_POPUP_CLOSE, .isBack = true}}});
}
