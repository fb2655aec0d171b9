/*
 * Shows one page of characters in a virtual list, which reuses a limited number of holder nodes
 * while it scrolls. After init() the list calls back: reuquestedShowItem() puts an icon into a
 * holder, and the touch methods pass taps and holds to the options, or touches beside the items to
 * options.buttons. A holder's tag is the index into m_characters and its first child is the icon.
 * refreshIcons(), findIcon() and update() rely on this when they go through getHolders().
 */
#include "ui/character/CharacterGrid.h"

#include "engine/TouchDispatcher.h"
#include "framework/core/KorvelCommon.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForList.h"

using engine::Node;
using engine::Touch;
using lussetApp::ui::WNScrollView;
using lussetApp::ui::WNVirtualListView;
using lussetApp::ui::WNVirtualListViewEventArgs;

CharacterGrid* CharacterGrid::create(std::vector<Record> characters, Options options) {
    return engine::make<CharacterGrid>(std::move(characters), std::move(options));
}

bool CharacterGrid::init(std::vector<Record> characters, Options options) {
    if (!Layer::init()) {
        return false;
    }
    // Both are stored before the list is made, as its callbacks read them.
    m_characters = std::move(characters);
    m_options = std::move(options);
    constexpr engine::Size kIcon = RZCharacterIconSprite::NORMAL_ICON_SIZE;
    const auto columns = static_cast<float>(m_options.columns);
    // Each column gets an icon and one gap, half of which becomes the left margin. With icons 50
    // wide, 5 columns and a width of 300, the gap is (300 - 250) / 5 = 10, and 5 points stay free
    // at either side.
    const float gap = (m_options.area.width - kIcon.width * columns) / columns;
    // Three rows more than fit whole, for those partly in sight at the edges during scrolling. A
    // height of 300 with 60 to a row gives 5 + 3 = 8 rows, or 40 holders in 5 columns.
    const unsigned holders =
        (static_cast<unsigned>(m_options.area.height / (kIcon.height + gap)) + 3) *
        m_options.columns;
    m_list = WNVirtualListView::create(m_options.area.size(), holders,
                                       {.direction = WNScrollView::VERTICAL,
                                        .rowSpacing = gap,
                                        .columnSpacing = gap,
                                        .itemCount = static_cast<unsigned>(m_characters.size()),
                                        .itemSize = kIcon,
                                        .columnCount = m_options.columns,
                                        .marginLeft = gap / 2,
                                        .marginBottom = m_options.freeBelow,
                                        .insertSprites = m_options.rows},
                                       this);
    m_list->setLongTouchInterval(KorvelCommon::m_long_touch_time);
    m_list->setPosition(m_options.area.origin());
    addChild(m_list);
    // The kept height is set before the list starts, so that it opens there.
    m_list->getScrollView()->setScrollPerY(m_options.height);
    m_list->start();
    // 0 means that the list keeps its own priority. With another one, the scroll bar becomes a
    // child of the list instead of this layer.
    if (m_options.touchPriority == 0) {
        UtilityForList::addVerticalScrollBar(this, m_list);
    } else {
        m_list->setTouchPriority(m_options.touchPriority);
        UtilityForList::addVerticalScrollBar(m_list, m_list->getScrollView(), kNoTag,
                                             {.rightInset = 2});
    }
    scheduleUpdate();
    return true;
}

// The offset counts from the bottom, so it is greatest at the top of the list. With a maximum of
// 500 and an offset of 420, 80 points are hidden above.
float CharacterGrid::getPointsAbove() const {
    const WNScrollView* view = m_list->getScrollView();
    return view->getMaxOffset().y - view->getScrollOffsetY();
}

// Keeps what stands above in place when the list has grown: 80 points with a new maximum of 900
// give an offset of 820. In a list grown too short, such as one with a maximum of 50, it stops at
// 0, the bottom.
void CharacterGrid::setPointsAbove(float points) {
    WNScrollView* view = m_list->getScrollView();
    view->setScrollOffsetY(std::max(view->getMaxOffset().y - points, 0.0f));
}

bool CharacterGrid::fits() const {
    const WNScrollView* view = m_list->getScrollView();
    return view->getMaxOffset().y <= 0;
}

// ---- icons --------------------------------------------------------------------------------------

static RZCharacterIconSprite* iconIn(const Node* holder) {
    // Needs a holder that has an icon already; getHolders() leaves out the empty ones for this
    // reason.
    return static_cast<RZCharacterIconSprite*>(holder->getChildren()[0].get());
}

std::vector<Node*> CharacterGrid::getHolders() const {
    std::vector<Node*> holders;
    for (const auto& child : m_list->getListItemContainer()->getChildren()) {
        // Nodes between the rows have no item's number as their tag.
        if (child->isVisible() && child->getTag() >= 0 && !child->getChildren().empty()) {
            holders.push_back(child);
        }
    }
    return holders;
}

// Called for an item that comes into sight, and by refreshIcons() for those in it. An icon is kept
// and given the new character if both the old and the new item have one. A change to or from the
// place without anybody needs another kind of icon, so there the old one is removed first, which
// also keeps the icon the first child.
void CharacterGrid::reuquestedShowItem(WNVirtualListView*, unsigned index, Node* holder) {
    const Record& character = m_characters.at(index);
    const bool isReused =
        character && !holder->getChildren().empty() && iconIn(holder)->getCharacter();
    if (isReused) {
        iconIn(holder)->setCharacter(character);
    } else {
        holder->removeAllChildren();
        RZCharacterIconSprite* const icon =
            !character             ? UtilityForCharacter::createNormalCharacterCleanIconSprite()
            : m_options.createIcon ? m_options.createIcon(character)
                                   : RZCharacterIconSprite::createNormalSizeWithLazyLoad(character);
        icon->setAnchorPoint({0, 0});
        holder->addChild(icon);
    }
    if (character) {
        fill(*iconIn(holder));
    }
}

// A given "fill" takes over entirely: lazyLoad() is then not called here and is left to that
// function. The update by 0 seconds applies the new state without moving the animation on.
void CharacterGrid::fill(RZCharacterIconSprite& icon) const {
    if (m_options.fill) {
        m_options.fill(icon);
    } else {
        icon.lazyLoad();
    }
    icon.updateAnimation(0);
}

// Goes the same way as scrolling does, so icons out of sight need nothing: they are filled when
// their turn comes.
void CharacterGrid::refreshIcons() {
    for (Node* const holder : getHolders()) {
        reuquestedShowItem(m_list, holder->getTag(), holder);
        iconIn(holder)->finishLoading();
    }
}

RZCharacterIconSprite* CharacterGrid::findIcon(const CharacterDataLite& character) const {
    for (const Node* const holder : getHolders()) {
        const CharacterDataLite* const shown = iconIn(holder)->getCharacter();
        if (shown && isSameEntry(*shown, character)) {
            return iconIn(holder);
        }
    }
    return nullptr;
}

// One call for the whole grid drives the animations, and just of the icons in sight.
void CharacterGrid::update(float dt) {
    for (const Node* const holder : getHolders()) {
        iconIn(holder)->updateAnimation(dt);
    }
}

// ---- touches ------------------------------------------------------------------------------------

void CharacterGrid::itemTouchSelected(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    // A copy, since the tap may lead to a new list while the record is still in use. The record
    // may be empty, for the place without anybody, and is passed on even so; itemLongTouched()
    // drops such a one.
    const Record character = m_characters.at(args->itemIndex);
    if (m_options.tap) {
        m_options.tap(character);
    }
}

void CharacterGrid::itemLongTouched(WNVirtualListView*, WNVirtualListViewEventArgs* args) {
    // Set even if nobody is held, so the list is told in each case that the long touch has been
    // dealt with.
    args->handled = true;
    const Record character = m_characters.at(args->itemIndex);
    if (character && m_options.hold) {
        m_options.hold(character);
    }
}

void CharacterGrid::itemOutTouchBegan(WNVirtualListView*, Touch* touch) {
    // Touches beside the icons may be meant for the rows between them, whose buttons were
    // registered in the options.
    m_options.buttons.touchBegan(*touch);
}

void CharacterGrid::itemOutTouchCancelled(WNVirtualListView*, Touch*) {
    m_options.buttons.touchCancelled();
}

void CharacterGrid::itemOutTouchEnded(WNVirtualListView*, Touch* touch) {
    // A tap may have the list made anew.
    const engine::Ref<CharacterGrid> self = this;
    // The reference keeps the buttons alive too, as they are part of m_options, until the handler
    // that is running inside them has returned.
    m_options.buttons.touchEnded(*touch);
}
