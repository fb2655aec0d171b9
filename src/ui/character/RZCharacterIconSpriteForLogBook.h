#pragma once

#include "ui/character/RZCharacterIconSprite.h"

// The icon of the catalogue of all characters: it has their numbers there in place of the level,
// and no picture while the player has never had the character.
class RZCharacterIconSpriteForLogBook : public RZCharacterIconSprite {
public:
    static RZCharacterIconSpriteForLogBook* createNormalSizeWithLazyLoad(const Record& character);

protected:
    std::string getPictureFile() const override;
    IconValue getValue(DISPLAY_STYLE style) const override;
};
