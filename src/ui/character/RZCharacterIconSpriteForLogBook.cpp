/*
 * Adapts the common character icon to the catalogue: somebody not obtained gets a placeholder
 * picture, and the default and level styles show his catalogue number, while other styles are left
 * to the base class.
 */
#include "ui/character/RZCharacterIconSpriteForLogBook.h"

#include "data/character/CharacterDataLite.h"
#include "ui/label/RZLabelAtlas.h"

RZCharacterIconSpriteForLogBook* RZCharacterIconSpriteForLogBook::createNormalSizeWithLazyLoad(
    const Record& character) {
    auto* icon = engine::make<RZCharacterIconSpriteForLogBook>();
    icon->setCharacter(character);
    return icon;
}

std::string RZCharacterIconSpriteForLogBook::getPictureFile() const {
    return getCharacter()->isGet() ? RZCharacterIconSprite::getPictureFile() : "character_none.png";
}

IconValue RZCharacterIconSpriteForLogBook::getValue(DISPLAY_STYLE style) const {
    if (style != DISPLAY_STYLE_DEFAULT && style != DISPLAY_STYLE_LEVEL) {
        return RZCharacterIconSprite::getValue(style);
    }
    const int number = getCharacter()->logbookId;
    // Numbers of four digits are drawn smaller: 999 keeps the full size, 1000 gets 0.9.
    return {.text = std::to_string(number),
            .isAlone = true,
            .sign = "common_no.png",
            .scale = number > 999 ? 0.9f : 1,
            .color = RZLabelAtlas::FONT_COLOR_WHITE};
}
