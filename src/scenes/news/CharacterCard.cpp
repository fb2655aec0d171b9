/*
 * Builds the card that introduces a character on a news page, with the star row and the stretched
 * ground it uses. CharacterCard::create stacks ribbon, names, stars and figure in an InfoColumn,
 * then putOn lays the finished column on its ground. The face comes last, because its place is
 * counted from the size of that finished card. A secret character goes another way through the
 * same steps: shadow and masked name, without stars, face or button.
 */
#include "scenes/news/CharacterCard.h"

#include "data/character/CharacterDataDetail.h"
#include "data/character/CharacterDataFactory.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "text/misc_menu.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/characterdetail.h"
#include "ui/layout/steering_information.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/NodeTree.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/ListButtons.h"
#include "ui/widgets/RZMenuItemSprite.h"

using engine::Node;
using engine::Sprite;

namespace {

// Height of the figure's box and also the height to which figures are scaled, so the two have to
// stay equal.
constexpr float kFigureHeight = 150;

// Long names slide.
Node* createName(const std::string& name, FontCodes::FONT_PATTERN pattern) {
    constexpr int kWidest = 230;
    constexpr int kHeight = 16;
    RZSlideText* const line =
        RZSlideText::create(name, {.width = kWidest, .height = kHeight, .pattern = pattern});
    line->startInnerScheduler();
    return line;
}

// The whole figure, or its shadow.
Node* createFigure(int characterId, bool isSecret, float width, bool hasFrame) {
    Sprite* figure = isSecret ? UtilityForCharacter::createCharacterEntireMaskSprite(characterId)
                              : UtilityForCharacter::createCharacterEntireSprite(characterId);
    // An absent or empty picture gives way to a stock one, so the figure's place does not stay
    // bare.
    if (!figure || figure->getContentSize().height == 0) {
        figure = UtilityForLayout::safeCreateForCCSprite("mapbattle_info_chara_pist_cs.png");
    }
    Node* place = Node::create();
    place->setContentSize({width, kFigureHeight});
    if (hasFrame) {
        UtilityForKorvel::addChildAt(
            place, UtilityForLayout::safeCreateForCCSprite("mapbattle_info_chara_pist_bg.png"),
            {width / 2, kFigureHeight / 2});
    }
    // Height alone decides the scale: a picture 300 high is halved to 150, and its width is not
    // checked against the box. The condition avoids a division by zero.
    if (const float height = figure->getContentSize().height; height > 0) {
        figure->setScale(kFigureHeight / height);
    }
    figure->setPosition({width / 2, kFigureHeight / 2});
    place->addChild(figure);
    return place;
}

// Beside his name. The page may be wider than the card.
void addFace(Node& card, const CharacterDataDetail& character, float pageWidth) {
    constexpr float kScale = 0.714f;
    constexpr engine::Point kFromCorner{44.5f, 88.5f};
    RZCharacterIconSprite* const icon = RZCharacterIconSprite::create(character);
    const engine::Size& size = card.getContentSize();
    icon->addVersusIcon();
    icon->setScale(kScale);
    // Half of the page's extra width is taken off x: for a card 250 wide on a page of 310, 44.5 -
    // 30 puts the icon at 14.5. The y is counted down from the card's top.
    icon->setPosition({kFromCorner.x - (pageWidth - size.width) / 2, size.height - kFromCorner.y});
    card.addChild(icon, 1);
}

}  // namespace

// The row's size grows star by star, so the plus can only be placed after the loop. With stars 20
// wide and a rarity of 3 they stand at 0, 20 and 40, the row is 60 wide and the plus comes at
// 65.5, outside the size that the row reports.
Node* createStars(int rarity, bool hasPlus) {
    Node* stars = Node::create();
    RZSSPlayer* const plus =
        hasPlus ? RZSSPlayer::create("super_evolution_characterdetail_plus.ssd", 1) : nullptr;
    if (plus) {
        plus->tail();
        plus->pause();
        stars->addChild(plus, -1);
    }
    for (int i = 0; i < rarity; ++i) {
        Sprite* star = UtilityForLayout::safeCreateForCCSprite(
            rzlayout::characterdetail::RARITY_1.getFilename());
        const engine::Size& size = star->getContentSize();
        star->setAnchorPoint({});
        star->setPosition({static_cast<float>(i) * size.width, 0});
        stars->addChild(star);
        stars->setContentSize({static_cast<float>(i + 1) * size.width, size.height});
    }
    if (plus) {
        plus->setPosition({stars->getContentSize().width + 5.5F, 6.5F});
    }
    return stars;
}

Node* CharacterCard::create() const {
    const auto id = static_cast<int>(characterId);
    const auto character = CharacterDataFactory::createCharacterDataFromMasterData(id);
    // After this check the character can be null only for a secret, so each use of it below must
    // stay behind a test of isSecret.
    if (!character && !isSecret) {
        return nullptr;
    }
    InfoColumn column(width);
    if (ribbon) {
        column.addPicture(ribbon, 4);
    }
    if (isSecret) {
        column.addNode(
            RZLabelTTF::createNormalFont(rzresource::misc_menu::MAP_GAME_REWARD_CHARACTER_MASK_NAME,
                                         FontCodes::FONT_PATTERN_16_B));
    } else {
        column.addNode(createName(character->subName, FontCodes::FONT_PATTERN_10), 2);
        column.addNode(createName(character->name, FontCodes::FONT_PATTERN_16_B), 2);
        column.addNode(createStars(character->rarity), 2);
    }
    Node* figure = createFigure(id, isSecret, width, hasIcon);
    column.addNode(figure, 4);
    if (hasIcon) {
        column.addPicture("mapbattle_info_chara_line.png", 4);
    }
    if (tapped && !isSecret) {
        RZMenuItemSprite* info = RZMenuItemSprite::createWithFileName(
            rzlayout::steering_information::ZUROVEZERARO_NEWS_BTN_CHARA_INFO.getFilename());
        info->setCallback(tapped);
        info->setPosition({width - 30, 30});
        figure->addChild(packageListButtons({info}, touchPriority), 1);
    }
    Node* const card = putOn(column.build(), ground);
    if (hasIcon && !isSecret) {
        addFace(*card, *character, pageWidth);
    }
    return card;
}

// The extra size is the sum of both sides: content of 280 by 100 with {15, 12} more gives 295 by
// 112, which leaves 7.5 left and right and 6 above and below. The content's own anchor and
// position are overwritten, and it becomes a child of the returned node.
Node* putOn(Node* content, const NewsGround& ground) {
    const engine::Size size{content->getContentSize().width + ground.more.width,
                            content->getContentSize().height + ground.more.height};
    Node* node = ground.file.empty() ? Node::create()
                                     : engine::NineSlice::create(ground.file, {}, ground.center);
    node->setContentSize(size);
    content->setAnchorPoint({0.5f, 0.5f});
    content->setPosition(UtilityForKorvel::getNodeCenter(size));
    node->addChild(content);
    return node;
}
