/*
 * Puts together a part of a character's page from children placed in the board's own coordinates.
 * Texts are also remembered in a list, which onEnter() uses to bring their sliding into step.
 * Areas to tap are invisible menu items, and those with an explanation pass it to the callback
 * given to create().
 */
#include "ui/character/DetailBoard.h"

#include "engine/Sprite.h"
#include "sound/SoundManager.h"
#include "ui/animation/UIAnimation.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/characterdetail.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Point;
using engine::Sprite;

DetailBoard* DetailBoard::create(Asked asked) {
    return engine::make<DetailBoard>(std::move(asked));
}

bool DetailBoard::init(Asked asked) {
    m_asked = std::move(asked);
    return Node::init();
}

Sprite* DetailBoard::addPicture(const rzlayout::Layout& layout) {
    Sprite* picture = UtilityForLayout::createSpriteFromRZLayout(layout);
    addChild(picture);
    return picture;
}

Sprite* DetailBoard::addPicture(const std::string& file, const Point& place, const Point& anchor) {
    Sprite* picture = UtilityForLayout::safeCreateForCCSprite(file);
    UtilityForKorvel::addChildAt(this, picture, place, anchor);
    return picture;
}

RZSlideText* DetailBoard::addText(const std::string& text, const rzlayout::Layout& layout,
                                  const Point& offset) {
    // Nothing is added for an empty text, so the list holds no nulls, but the caller has to expect
    // one.
    if (text.empty()) {
        return nullptr;
    }
    RZSlideText* slide = RZSlideText::create(text, layout, {-offset.x, -offset.y});
    addChild(slide);
    m_texts.push_back(slide);
    return slide;
}

RZSlideText* DetailBoard::addText(const std::string& text, const Point& leftMiddle,
                                  const OneLineText::Look& look) {
    if (text.empty()) {
        return nullptr;
    }
    RZSlideText* slide = RZSlideText::create(text, look);
    UtilityForKorvel::addChildAt(this, slide, leftMiddle, {0, 0.5f});
    m_texts.push_back(slide);
    return slide;
}

Node* DetailBoard::addNumber(const std::string& text, int fontType, const Point& place,
                             const Point& anchor) {
    Node* number = RZLabelAtlas::create(text, fontType);
    return number ? UtilityForKorvel::addChildAt(this, number, place, anchor) : nullptr;
}

void DetailBoard::addTypes(const CharacterDataLite& character) {
    namespace places = rzlayout::characterdetail;
    // Each row ties a type to its two places, the first type above the second. If one is
    // CHARACTER_TYPE_NONE its row stays empty, and the other doesn't move into it.
    const struct {
        int type;
        const rzlayout::Layout& icon;
        const rzlayout::Layout& name;
    } rows[] = {{character.characterType, places::CHARA_TYPE_ICON_UP, places::TYPE_ICON_UP},
                {character.subCharacterType, places::CHARA_TYPE_ICON_DOWN, places::TYPE_ICON_DOWN}};
    for (const auto& [type, icon, name] : rows) {
        if (type != CHARACTER_TYPE_NONE) {
            UtilityForKorvel::addChildAt(this, UtilityForCharacter::createCharacterTypeIcon(type),
                                         icon.getCenterPoint());
            UtilityForKorvel::addChildAt(this, UtilityForCharacter::createCharacterTypeName(type),
                                         name.getCenterPoint());
        }
    }
}

RZMenuItemSprite* DetailBoard::addArea(const engine::Rect& area) {
    // Draws nothing; it only lends the item its size, and so the area that can be touched.
    Node* blank = Node::create();
    blank->setContentSize(area.size());
    auto* item = RZMenuItemSprite::create(blank);
    item->setPosition({area.midX(), area.midY()});
    RZMenu* menu = RZMenu::createWithItem(item);
    // With the menu at the origin, the item's place is counted from the board's corner, like the
    // area.
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::LIST);
    addChild(menu);
    return item;
}

void DetailBoard::addTap(const engine::Rect& area, std::function<void()> tapped, Node* picture) {
    // The picture is kept as a plain pointer, so it has to live as long as the area does. One from
    // addPicture() does, being a child of the same board.
    addArea(area)->setCallback([tapped = std::move(tapped), picture] {
        SoundManager::playTapSE();
        if (picture) {
            UIAnimation::buttonPushAction(picture);
        }
        tapped();
    });
}

void DetailBoard::addTap(const engine::Rect& area, const Explanation& explanation, Node* picture) {
    // Without a callback no item is created at all, so nothing lies there to catch the tap.
    // addBlankArea() is the opposite: an item without a callback.
    if (m_asked) {
        addTap(
            area, [this, explanation] { m_asked(explanation); }, picture);
    }
}

void DetailBoard::onEnter() {
    Node::onEnter();
    // Done on each entry and for all texts together. One added while the board is already on the
    // screen joins the step at the next entry.
    RZSlideText::syncSequenceFrameForMultipleCall(m_texts);
}
