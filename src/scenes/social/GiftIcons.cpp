/*
 * Adds the pictures of gifts to a popup, five in a row with their quantities below, on a black
 * sheet that scrolls. The sheet grows with the rows while the view on it keeps its height, and the
 * popup is made higher by that of the view.
 */
#include "scenes/social/GiftIcons.h"

#include "engine/ColorLayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/RewardContent.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupWindow.h"

namespace {

constexpr float kWidth = 248;
constexpr float kHeight = 152;
constexpr float kIconWidth = 43;
constexpr float kGap = 6;
constexpr float kLabelGap = 8;
constexpr size_t kInRow = 5;

RZCharacterIconSprite* createPicture(const GiftReceipt::Gift& gift) {
    const RewardContent content{.type = MessageModel::giftType2Name(gift.type),
                                .id = gift.contentId};
    const std::string file = content.getIconFilename();
    // No file name, or no icon made from it, leads to the blank icon, so a gift never leaves a
    // hole in its row.
    RZCharacterIconSprite* icon = file.empty() ? nullptr : RZCharacterIconSprite::create(file);
    return icon ? icon : UtilityForCharacter::createBlankNormalCharacterIconSprite();
}

engine::Node* createIcon(const GiftReceipt::Gift& gift) {
    constexpr float kWidestLabel = 55;
    engine::Node* icon = createPicture(gift);
    const float width = icon->getContentSize().width;
    // Brings any picture to a width of 43; one without width keeps its size instead of dividing by
    // zero.
    const float scale = width > 0 ? kIconWidth / width : 1;
    icon->setScale(scale);
    RZLabelAtlas* label = RZLabelAtlas::create("*" + std::to_string(gift.quantity),
                                               RZLabelAtlas::FONT_TYPE_NUMBER_16);
    const engine::Size size = label->getContentSize();
    // The label is a child of the icon and shrinks with it. For one up to 55 wide this is undone:
    // a picture 86 wide is scaled by 0.5, its label by 2.
    label->setScale(size.width > kWidestLabel ? kWidestLabel / size.width : 1 / scale);
    label->setAnchorPoint({0.5f, 0.5f});
    // Centred under the picture, in the icon's unscaled measure.
    label->setPosition({width / 2, -size.height / 2});
    icon->addChild(label, 1);
    return icon;
}

}  // namespace

void addGiftIcons(RZPopupWindow& popup, const std::vector<GiftReceipt::Gift>& gifts) {
    // Rounded up: 11 gifts take (11 + 4) / 5 = 3 rows.
    const size_t rows = (gifts.size() + kInRow - 1) / kInRow;
    const float pitch = kIconWidth + kGap + kLabelGap;
    // Three rows of 57 and the two margins make 187; two would make 130, so the sheet is kept at
    // 152 to fill the view.
    const float height = std::max(kHeight, static_cast<float>(rows) * pitch + 2 * kLabelGap);
    engine::ColorLayer* sheet = engine::ColorLayer::create({0, 0, 0, 255});
    sheet->setContentSize({kWidth, height});
    // Centres a full row: (248 - 215 - 24) / 2 = 4.5.
    const float left = (kWidth - kInRow * kIconWidth - (kInRow - 1) * kGap) / 2;
    for (size_t i = 0; i < gifts.size(); ++i) {
        engine::Node* icon = createIcon(gifts[i]);
        icon->setAnchorPoint({0, 1});
        // Counted from the top left: gift 7 comes into column 2 of row 1, at x = 4.5 + 2 * 49 =
        // 102.5.
        icon->setPosition({left + static_cast<float>(i % kInRow) * (kIconWidth + kGap),
                           height - kLabelGap - static_cast<float>(i / kInRow) * pitch});
        sheet->addChild(icon);
    }
    LTScrollView* view = popup.buildScrollView(sheet, kHeight);
    popup.addChild(view);
    UtilityForList::addVerticalScrollBar(&popup, view);
    popup.addHeight(static_cast<int>(view->getContentSize().height));
}
