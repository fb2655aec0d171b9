/*
 * Builds sprites, menu items, menus, animations and bars from layout records, and sizes and places
 * nodes. Creators that need a picture or an animation file go through the two safeCreate
 * functions, so that a missing file still leaves a node to place. A menu comes about in steps: a
 * sprite becomes an item, the item gets its action and tag, and packageCommonButton wraps it. The
 * placing functions reckon with content sizes, so a plain container must have its size before it
 * is placed; alignChildren and createCheckboxMenu see to that with adjustContentSize.
 */
#include "ui/util/UtilityForLayout.h"

#include <algorithm>

#include "engine/ProgressTimer.h"
#include "engine/Sprite.h"
#include "engine/Texture.h"
#include "engine/TextureCache.h"
#include "framework/core/Log.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItem.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Rect;
using engine::Size;
using engine::Sprite;
using rzlayout::Layout;

namespace UtilityForLayout {

namespace {

constexpr Point kCenter{0.5f, 0.5f};

void logMissing(const std::string& fileName) {
    logMessage(LogLevel::Warning, "UtilityForLayout", "%s isn't there", fileName.c_str());
}

// The tag goes to the item and not to the menu around it, so look for it there.
RZMenu* createMenu(RZMenuItemSprite* item, const TapAction& action, int tag, int touchPriority) {
    item->setCallback(action);
    item->setTag(tag);
    return packageCommonButton(item, touchPriority);
}

// The smallest rectangle that covers both. An empty one at the origin still counts as a point,
// which adjustContentSize relies on.
Rect mergeRect(const Rect& a, const Rect& b) {
    const Point low{std::min(a.minX(), b.minX()), std::min(a.minY(), b.minY())};
    const Point high{std::max(a.maxX(), b.maxX()), std::max(a.maxY(), b.maxY())};
    return {low, {high.x - low.x, high.y - low.y}};
}

}  // namespace

Sprite* safeCreateForCCSprite(const std::string& fileName) {
    if (Sprite* sprite = Sprite::create(fileName)) {
        return sprite;
    }
    logMissing(fileName);
    return Sprite::create();
}

RZSSPlayer* safeCreateForSSPlayer(const std::string& fileName) {
    if (RZSSPlayer* player = RZSSPlayer::create(fileName, 0)) {
        return player;
    }
    logMissing(fileName);
    return RZSSPlayer::create(true);
}

Sprite* createSpriteFromRZLayout(const Layout& layout, const Point& origin) {
    Sprite* sprite = safeCreateForCCSprite(layout.getFilename());
    sprite->setPosition(layout.getRelativeCoordinateCenterPoint(origin));
    return sprite;
}

Sprite* createSpriteFromFilenameWithWithRZLayout(const std::string& fileName,
                                                 const Layout& layout) {
    Sprite* sprite = safeCreateForCCSprite(fileName);
    sprite->setPosition(layout.getCenterPoint());
    return sprite;
}

void changeTextureFromRZLayout(Sprite* sprite, const Layout& layout) {
    if (engine::Texture* texture = engine::TextureCache::instance().add(layout.getFilename())) {
        sprite->setTexture(texture);
        // The new picture may differ in size from the old one, so the sprite's rectangle is set to
        // the whole texture.
        sprite->setTextureRect({{}, texture->getContentSize()});
        sprite->setPosition(layout.getCenterPoint());
    }
}

RZMenuItemSprite* createRZMenuItemSpriteFromRZLayout(const Layout& layout, const Point& origin) {
    RZMenuItemSprite* item = RZMenuItemSprite::create(safeCreateForCCSprite(layout.getFilename()));
    item->setPosition(layout.getRelativeCoordinateCenterPoint(origin));
    return item;
}

RZMenuItemSprite* createRZMenuItemLabelSpriteFromRZLayout(const Layout& layout,
                                                          const std::string& text, float offsetY) {
    // A parent origin that lies offsetY too low makes the item stand offsetY higher than its
    // record.
    RZMenuItemSprite* item = createRZMenuItemSpriteFromRZLayout(layout, {0, -offsetY});
    RZLabelTTF* label = RZLabelTTF::createNormalFont(text, RZLabelTTF::FONT_PATTERN_16);
    label->setPosition(UtilityForKorvel::getNodeCenter(item->getContentSize()));
    item->addChild(label);
    return item;
}

RZMenuItemSprite* createBlankRZMenuItemFromRZLayout(const Layout& layout) {
    Sprite* blank = Sprite::create();
    // Without a picture the sprite has no size of its own; the record's size gives the item its
    // area.
    blank->setContentSize(layout.getRect().size());
    RZMenuItemSprite* item = RZMenuItemSprite::create(blank);
    item->setPosition(layout.getCenterPoint());
    return item;
}

RZMenu* createCCMenuFromRZLayout(const Layout& layout, const TapAction& action, int tag,
                                 int touchPriority) {
    return createMenu(createRZMenuItemSpriteFromRZLayout(layout), action, tag, touchPriority);
}

RZMenu* createBlankRZMenuFromRZLayout(const Layout& layout, const TapAction& action, int tag,
                                      int touchPriority) {
    return createMenu(createBlankRZMenuItemFromRZLayout(layout), action, tag, touchPriority);
}

RZMenu* packageCommonButton(engine::MenuItem* item, int touchPriority) {
    RZMenu* menu = RZMenu::createWithItem(item);
    // With the menu at its parent's origin, the item's position from the record holds in that
    // parent too.
    menu->setPosition({0, 0});
    menu->setTouchPriority(touchPriority);
    return menu;
}

RZSSPlayer* createSSPlayerFromRZLayout(const Layout& layout, const Point& origin) {
    RZSSPlayer* player = safeCreateForSSPlayer(layout.getFilename());
    player->setPosition(layout.getRelativeCoordinateCenterPoint(origin));
    return player;
}

engine::ProgressTimer* createProgressTimerFromRZLayout(const Layout& layout) {
    auto* bar = engine::ProgressTimer::create(safeCreateForCCSprite(layout.getFilename()));
    bar->setMidpoint({0, 0});
    bar->setBarChangeRate({1, 0});
    bar->setAnchorPoint({0, 0});
    // This goes with the anchor in the lower left corner: getPoint is used here, where the other
    // creators take the record's centre.
    bar->setPosition(layout.getPoint());
    return bar;
}

RZLabelAtlas* createNumberFromRZLayout(const std::string& text, int fontType,
                                       const Layout& layout) {
    RZLabelAtlas* const label = RZLabelAtlas::createWithLayout(text, fontType, layout);
    // A height of 0 is taken as the sign that the digit picture is missing. That is only logged,
    // and the label is returned all the same.
    if (label->getContentSize().height == 0) {
        logMissing(RZLabelAtlas::getTextureFileName(fontType));
    }
    return label;
}

// Expects a node anchored at its centre. One 50 high in a record 30 high is 20 taller, so its
// centre goes down by 10 and the upper edges meet. A lower node gives a negative result and moves
// up instead.
float setAdjustYPosFromLayout(Node* node, const Layout& layout, const Point& origin, float extra) {
    const float taller = node->getContentSize().height - layout.getRect().height;
    node->setPosition(layout.getRelativeCoordinateCenterPoint(origin) -
                      Point{0, taller / 2 + extra});
    return taller;
}

void keepPositionAndChangeAnchorPoint(Node* node, const Point& anchor) {
    // The difference has to be taken before the new anchor is set. For a node of 100 x 40, going
    // from (0, 0) to (0.5, 0.5) moves the position by (50, 20).
    const Point move = anchor - node->getAnchorPoint();
    const Size& size = node->getContentSize();
    node->setPosition(node->getPosition() + Point{move.x * size.width, move.y * size.height});
    node->setAnchorPoint(anchor);
}

void adjustContentSize(Node* node) {
    // A node without children keeps its size, so pictures and labels at the ends of the tree
    // aren't reset to nothing.
    if (node->getChildren().empty()) {
        return;
    }
    // The box starts as a point at the origin: a single child from x = 10 to 30 gives a width of
    // 30, not 20.
    Rect box;
    for (Node* child : node->getChildren()) {
        // Children come first, since their bounding boxes depend on the sizes set here.
        adjustContentSize(child);
        box = mergeRect(box, child->getBoundingBox());
    }
    node->setContentSize(box.size());
}

void alignChildren(Node* node, const Point& direction, const Point& anchor, float spacing) {
    const auto& children = node->getChildren();
    // This also guards the count of gaps below, where an unsigned size of 0 less 1 would wrap
    // around.
    if (children.empty()) {
        return;
    }
    const bool isRow = direction.x > 0;
    Size total;
    for (Node* child : children) {
        adjustContentSize(child);
        const Size& size = child->getContentSize();
        total = isRow ? Size{total.width + size.width, std::max(total.height, size.height)}
                      : Size{std::max(total.width, size.width), total.height + size.height};
    }
    const float gaps = static_cast<float>(children.size() - 1) * spacing;
    // The direction's zero keeps the gaps out of the other axis. In a row, widths 10 and 20 with a
    // spacing of 4 make 34, while the height stays that of the tallest child.
    total = {total.width + direction.x * gaps, total.height + direction.y * gaps};
    node->setContentSize(total);

    Point start{anchor.x * direction.x * gaps, anchor.y * direction.y * gaps};
    for (Node* child : children) {
        const Size& size = child->getContentSize();
        child->setAnchorPoint(anchor);
        // Across the line the anchor counts in the node's whole size: in a row 40 high, an
        // anchor.y of 0.5 puts each child's centre at 20, however high the child is.
        child->setPosition(
            {start.x + anchor.x * (direction.y * total.width + direction.x * size.width),
             start.y + anchor.y * (direction.x * total.height + direction.y * size.height)});
        start += {direction.x * (size.width + spacing), direction.y * (size.height + spacing)};
    }
}

// The narrower part is centred on the wider one. With 100 x 20 above 60 x 30 and a spacing of 5,
// the container is 100 x 55, and the centres stand at (50, 45) and (50, 15).
Node* alignPartsHorizontal(Node* upper, Node* lower, float spacing) {
    const Size& upperSize = upper->getContentSize();
    const Size& lowerSize = lower->getContentSize();
    const float width = std::max(upperSize.width, lowerSize.width);
    const float height = upperSize.height + spacing + lowerSize.height;
    Node* container = Node::create();
    container->setContentSize({width, height});
    for (Node* part : {upper, lower}) {
        part->setAnchorPoint(kCenter);
        container->addChild(part);
    }
    upper->setPosition({width / 2, height - upperSize.height / 2});
    lower->setPosition({width / 2, lowerSize.height / 2});
    return container;
}

// Nothing is cut off; only the size that others reckon with shrinks. A node 100 wide with margins
// of 10 left and 20 right, halved, gives a container 85 wide with the node at x = -5.
Node* removeMargin(Node* node, float top, float bottom, float left, float right, bool isHalved) {
    const float share = isHalved ? 0.5f : 1;
    const Size& size = node->getContentSize();
    Node* container = Node::create();
    container->setContentSize(
        {size.width - (left + right) * share, size.height - (bottom + top) * share});
    node->setAnchorPoint({0, 0});
    node->setPosition({-left * share, -bottom * share});
    container->addChild(node);
    return container;
}

RZMenu* createCheckboxMenu(int count, const CheckboxOptions& options, const TapAction& action) {
    RZMenu* menu = RZMenu::create();
    for (int i = 0; i < count; ++i) {
        RZMenuItem* item = RZMenuItem::create(action);
        Sprite* frame = safeCreateForCCSprite(options.frameImage);
        Sprite* tick = safeCreateForCCSprite(options.checkImage);
        for (Sprite* part : {frame, tick}) {
            // Both pictures then start at the item's origin, so the tick lies over its frame.
            part->setAnchorIgnored(true);
            item->addChild(part);
        }
        tick->setVisible(options.isTickVisible);
        item->setUserObject(tick);
        // A hidden tick counts in the size as well, so showing it later doesn't change the box.
        // The boxes get no positions here; the caller can line them up with alignChildren.
        adjustContentSize(item);
        menu->addChild(item);
    }
    return menu;
}

}  // namespace UtilityForLayout
