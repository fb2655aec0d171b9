/*
 * Small helpers that look up a boss's character, choose the file of his attribute sign and put a
 * lap number on a card. They keep no state; the character found by the first is meant to be handed
 * to the second, which also takes null.
 */
#include "scenes/boardgame/BoardBossParts.h"

#include "engine/Sprite.h"
#include "ui/character/AttributeSign.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForLayout.h"

CharacterDataFactory::Lite BoardBossParts::findCharacter(const BoardBoss& boss) {
    return CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(boss.characterId));
}

std::string BoardBossParts::getAttributeIcon(const BoardBoss& boss,
                                             const CharacterDataLite* character) {
    // A trademark on the boss goes before the character's own attribute; with neither, 0 is looked
    // up.
    const int64_t attribute = boss.trademarkId > 0 ? boss.trademarkId
                              : character          ? character->attribute
                                                   : 0;
    const std::string sign = getAttributeSignFilename(static_cast<int>(attribute));
    return sign.empty() && character && character->hasChildCharacters
               ? "filter_attribute_multiplecharacter.png"
               : sign;
}

void BoardBossParts::addLap(engine::Node* parent, const engine::Point& place, int lapLevel) {
    constexpr engine::Point kNumber{97, 16};
    if (lapLevel < 1) {
        return;
    }
    engine::Sprite* const ground =
        UtilityForLayout::safeCreateForCCSprite("boss_choice_bonus_area.png");
    ground->setPosition(place);
    parent->addChild(ground, 9);
    RZLabelAtlas* const lap =
        RZLabelAtlas::create(std::to_string(lapLevel), RZLabelAtlas::FONT_TYPE_MAPGAME_B_18);
    // Anchored at its right edge, so a number with more digits grows to the left and its end stays
    // put.
    lap->setAnchorPoint({1, 0.5f});
    lap->setPosition(kNumber);
    ground->addChild(lap);
}
