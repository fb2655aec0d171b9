/*
 * Builds the strip of page numbers on an item selector with nine slots and turns the selector's
 * reports into page changes. The list calls show(), which makes the buttons anew when their number
 * differs and moves the strip to the page. While the strip moves, the selector reports a share by
 * which two buttons fade into each other; once it rests on another page, "turn" is called. Both
 * directions share m_page, by which a report about the page already shown is dropped.
 */
#include "ui/character/CharacterBoxPager.h"

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterbox.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;
namespace layout = rzlayout::characterbox;

namespace {

// Odd, so that there is a true middle: 9 / 2 = 4, with slots 0 to 3 on its left and 5 to 8 on its
// right.
constexpr int kSlots = 9;
constexpr int kMiddle = kSlots / 2;
constexpr float kSlotWidth = 48;
// The arrows tell of pages beyond these slots.
constexpr std::array<int, 2> kArrowSlots{kMiddle - 3, kMiddle + 3};
const std::array<const rzlayout::Layout*, 2> kArrows{&layout::PAGE_SELECTOR_LEFT_ARROW,
                                                     &layout::PAGE_SELECTOR_RIGHT_ARROW};
constexpr Point kFramePlace{160, 365};

}  // namespace

CharacterBoxPager* CharacterBoxPager::create(std::function<void(size_t page)> turn) {
    return engine::make<CharacterBoxPager>(std::move(turn));
}

bool CharacterBoxPager::init(std::function<void(size_t page)> turn) {
    if (!Layer::init()) {
        return false;
    }
    m_turn = std::move(turn);
    const engine::Rect area = layout::PAGE_SELECTOR_TOUCH_RECT.getRect();
    std::vector<ItemSelectorSlot> slots;
    for (int slot = 0; slot < kSlots; ++slot) {
        // From 48 * (0 - 4) = -192 for the first slot to 192 for the last, with 0 for the middle
        // one.
        const float x = kSlotWidth * static_cast<float>(slot - kMiddle);
        const Point place = layout::PAGE_ICON_CENTER.getPoint() + Point{x, 0};
        UtilityForKorvel::addChildAt(this, safeCreateForCCSprite("common_button_pagination_bg.png"),
                                     place, {0, 0});
        slots.push_back({place});
    }
    m_selector = RZItemSelector::create(area.size(), std::move(slots), kMiddle, this);
    m_selector->setPosition(area.origin());
    addChild(m_selector);
    UtilityForKorvel::addChildAt(this, safeCreateForCCSprite("common_page_select_frame.png"),
                                 kFramePlace);
    for (size_t i = 0; i < m_arrows.size(); ++i) {
        m_arrows[i] = UtilityForLayout::createSSPlayerFromRZLayout(*kArrows[i]);
        addChild(m_arrows[i]);
    }
    setTouchMode(engine::TouchMode::OneByOne);
    // Hears touches before the strip, which keeps them.
    setTouchPriority(m_selector->getTouchPriority() - 1);
    setTouchEnabled(true);
    return true;
}

// Returning false leaves the touch unclaimed. A hidden arrow makes no sound, since there is no
// page to go to on that side.
bool CharacterBoxPager::ccTouchBegan(engine::Touch* touch) {
    for (size_t i = 0; i < m_arrows.size(); ++i) {
        if (m_arrows[i]->isVisibleInTree() &&
            kArrows[i]->getRect().contains(convertTouchToNodeSpace(touch))) {
            SoundManager::playTapSE();
        }
    }
    return false;
}

// The order of the parts matters: the light lies under the number and the shadow over it, so that
// the shadow can darken it. Pages count from 0 and captions from 1. Buttons are added in page
// order, so an item's index in the selector is also its index in m_buttons.
void CharacterBoxPager::addButton(size_t page) {
    Sprite* button = safeCreateForCCSprite("common_button_pagination.png");
    const engine::Size size = button->getContentSize();
    const Point middle{size.width / 2, size.height / 2};
    const auto add = [&](engine::Node* part) {
        UtilityForKorvel::addChildAt(button, part, middle);
        return part;
    };
    Sprite* light = safeCreateForCCSprite("common_button_pagination_on.png");
    Sprite* shadow = safeCreateForCCSprite("common_button_pagination_shadow.png");
    add(light);
    add(RZLabelTTF::createNormalFont(std::to_string(page + 1), RZLabelTTF::FONT_PATTERN_13));
    add(shadow);
    m_selector->addItem(button);
    m_buttons.push_back({light, shadow});
}

void CharacterBoxPager::show(size_t page, size_t pageCount) {
    // Both lists are emptied together, as m_buttons holds plain pointers to parts of the
    // selector's items.
    if (pageCount != m_buttons.size()) {
        m_selector->clearItem();
        m_buttons.clear();
        for (size_t i = 0; i < pageCount; ++i) {
            addButton(i);
        }
    }
    // Set before the selector moves: should it confirm this page, selectItemChangeConfirmed()
    // finds nothing new and does not call m_turn.
    m_page = page;
    m_selector->selectItem(static_cast<int>(page));
    showPage();
}

void CharacterBoxPager::showPage() {
    for (size_t i = 0; i < m_buttons.size(); ++i) {
        m_buttons[i].brighten(i == m_page ? 1 : 0);
    }
    // The arrows look at slots 1 and 7. With page index 3 in the middle slot 4, slot 1 holds index
    // 0 and the left arrow shows; with index 2 that slot is empty and the arrow is hidden.
    for (size_t i = 0; i < m_arrows.size(); ++i) {
        m_arrows[i]->setVisible(m_selector->isNodeHasItem(kArrowSlots[i]));
    }
}

// Light and shadow add up to 255: a share of 0.25 gives 63 and 192. The share has to lie between 0
// and 1 to fit into the byte.
void CharacterBoxPager::Button::brighten(float share) const {
    const auto opacity = static_cast<uint8_t>(share * 255);
    light->setOpacity(opacity);
    shadow->setOpacity(255 - opacity);
}

// At a share of 0.25 the button that is left still has 0.75 of its light and the next one 0.25.
// Equal indexes are skipped, as the second call would undo the first; the bounds keep m_buttons
// from being read outside its range.
void CharacterBoxPager::targetNodeStatusChanged(RZItemSelector*, int from, int to, float share) {
    const int count = static_cast<int>(m_buttons.size());
    if (from != to && share >= 0 && share <= 1 && from >= 0 && to >= 0 && from < count &&
        to < count) {
        m_buttons[from].brighten(1 - share);
        m_buttons[to].brighten(share);
    }
}

// A negative index counts as page 0. m_page and the buttons are up to date before m_turn runs, so
// that it may call show() in turn. m_turn is called unchecked and must hold a function.
void CharacterBoxPager::selectItemChangeConfirmed(RZItemSelector*, int index) {
    const auto page = static_cast<size_t>(std::max(index, 0));
    if (page != m_page) {
        m_page = page;
        showPage();
        m_turn(page);
    }
}
