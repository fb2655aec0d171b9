/*
 * Makes file names from character ids, and icons, figures and small marks from those names. Many
 * figures come as a pair, one function for the file name and one for the sprite, so that both keep
 * to one pattern. Icons are RZCharacterIconSprites and, where a layout is given, are fitted into
 * it by one helper. Figures and marks load through safeCreateForCCSprite, while painted figures
 * are players that exist only if their file does.
 */
#include "ui/util/UtilityForCharacter.h"

#include "data/character/CharacterDataFactory.h"
#include "data/character/CharacterDataLite.h"
#include "db/models/master/character/MstImmersiveIllustModel.h"
#include "db/models/user/UserCharacterSelectIllustModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/layout/Layout.h"
#include "ui/layout/deck_edit_scene.h"
#include "ui/util/UtilityForFile.h"
#include "ui/util/UtilityForLayout.h"

using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;
using UtilityForLayout::safeCreateForCCSprite;

namespace UtilityForCharacter {

namespace {

constexpr const char* kNobody = "character_none.png";
constexpr const char* kEmptySlot = "common_character_box.png";

// Pads the id to four digits: 7 with "t1" gives "character_0007_t1.png". Negative ids aren't
// caught here, so a caller that may have one has to check first.
std::string fileOf(int characterId, const char* ending) {
    return formatText("character_%04d_%s.png", characterId, ending);
}

// The width alone decides the scale.
RZCharacterIconSprite* placed(RZCharacterIconSprite* icon, const Layout& layout,
                              const Point& origin) {
    // The scale divides by this width, so an icon without one is left as it is.
    if (icon->getContentSize().width > 0) {
        const engine::Size size = layout.getRect().size();
        const float scale = size.width / icon->getContentSize().width;
        icon->setScale(scale);
        // The shift is the part of the layout's size that the scale leaves over, halved. An icon
        // of 120 in a layout of 60 gets the scale 0.5 and moves by a quarter of the layout, 15
        // across; an enlarged icon moves the other way.
        icon->setPosition(layout.getRelativeCoordinateCenterPoint(origin) +
                          Point{size.width, size.height} * ((1 - scale) / 2));
    }
    return icon;
}

// Null for a step below 1 or a missing file, so callers have to check. The step is tested first,
// which spares the search for the file.
RZSSPlayer* createPainted(const std::string& fileName, int step) {
    return step > 0 && UtilityForFile::isExistFile(fileName) ? RZSSPlayer::create(fileName, 0)
                                                             : nullptr;
}

// Attributes count from 1, the array from 0. The length comes from the array itself, so a name
// added there moves the limit along. Outside it the answer is an empty string and not null, since
// callers make a std::string of it.
template <size_t count>
const char* nameOf(const char* const (&names)[count], int attribute) {
    return attribute >= 1 && attribute <= static_cast<int>(count) ? names[attribute - 1] : "";
}

}  // namespace

// ---- icons ----

std::string getCharacterIconFilename(int characterId) {
    return fileOf(characterId, "t1");
}

// The second number is not simply an entry of the list: MstImmersiveIllustModel settles it from
// the character and the ids.
std::string getImmersiveCharacterIconFileName(int64_t characterId,
                                              const std::vector<int64_t>& illustCharacterIds) {
    return formatText("immersive_illust_%04d_%d_t1.png", characterId,
                      MstImmersiveIllustModel::getImmersiveId(characterId, illustCharacterIds));
}

RZCharacterIconSprite* createNormalCharacterIconSprite(int characterId) {
    // A negative id means nobody and must not reach the file name. Zero counts as an ordinary id.
    return RZCharacterIconSprite::create(characterId < 0 ? kNobody
                                                         : getCharacterIconFilename(characterId));
}

RZCharacterIconSprite* createNormalImmersiveCharacterIconSpriteFromId(
    int characterId, const std::vector<int64_t>& illustCharacterIds) {
    return RZCharacterIconSprite::create(
        characterId < 0 ? kNobody
                        : getImmersiveCharacterIconFileName(characterId, illustCharacterIds));
}

RZCharacterIconSprite* createBlankNormalCharacterIconSprite() {
    return RZCharacterIconSprite::create(kEmptySlot);
}

RZCharacterIconSprite* createAddNormalCharacterIconSprite() {
    return RZCharacterIconSprite::create("common_character_box_add.png");
}

RZCharacterIconSprite* createNormalCharacterCleanIconSprite() {
    return RZCharacterIconSprite::create("character_clean_t1.png");
}

// Works for nobody, too: a negative id gives the icon for none, fitted like the others.
RZCharacterIconSprite* createNormalCharacterIconSprite(int characterId, const Layout& layout,
                                                       const Point& origin) {
    return placed(createNormalCharacterIconSprite(characterId), layout, origin);
}

RZCharacterIconSprite* createNormalCharacterIconSprite(const CharacterDataLite& character,
                                                       const Layout& layout, const Point& origin) {
    return placed(RZCharacterIconSprite::create(character), layout, origin);
}

RZCharacterIconSprite* createNormalCharacterIconSprite(const std::string& fileName,
                                                       const Layout& layout, const Point& origin) {
    return placed(RZCharacterIconSprite::create(fileName), layout, origin);
}

RZCharacterIconSprite* createImmersiveCharacterIconSprite(const CharacterDataLite& character,
                                                          const Layout& layout,
                                                          const Point& origin) {
    return placed(RZCharacterIconSprite::createImmersiveCharacterIcon(character), layout, origin);
}

RZCharacterIconSprite* createImmersiveCharacterIconLayoutSpriteFromID(
    const CharacterDataLite& character, const std::vector<int64_t>& illustCharacterIds,
    const Layout& layout, const Point& origin) {
    // With no illustrations to choose from, the normal icon is used, in the same place.
    return illustCharacterIds.empty()
               ? createNormalCharacterIconSprite(character, layout, origin)
               : placed(RZCharacterIconSprite::createImmersiveCharacterIconFromId(
                            character, illustCharacterIds),
                        layout, origin);
}

RZCharacterIconSprite* createIconWithVersusMark(int64_t characterId) {
    RZCharacterIconSprite* icon = createNormalCharacterIconSprite(static_cast<int>(characterId));
    const auto master = CharacterDataFactory::createLiteCharacterDataFromMasterData(characterId);
    // The icon is made whether or not the master data knows the character; if it doesn't, the mark
    // is left off.
    if (master && master->hasVersusChildCharacters) {
        icon->addVersusIcon(true);
    }
    return icon;
}

// The icon comes back without being fitted to a layout, so its place is up to the caller.
RZCharacterIconSprite* createIconWithCounts(const CharacterDataLite& character) {
    auto* icon = RZCharacterIconSprite::createAsChosen(character);
    icon->addPlusNumber();
    icon->addTeamSkillCount();
    return icon;
}

RZCharacterIconSprite* createBlankNormalCharacterIconSprite(const Layout& layout) {
    return placed(createBlankNormalCharacterIconSprite(), layout, {});
}

// ---- figures ----

std::string getCharacterEntireFilename(int characterId) {
    return fileOf(characterId, "c1");
}

std::string getCroppingCharacterEntireFilename(int characterId) {
    // Nobody has a cropped figure, unlike the entire one above, which makes a name from whatever
    // id it gets.
    return characterId < 0 ? "character_none_c2.png" : fileOf(characterId, "c2");
}

std::string getCharacterLiteSkillFilename(int characterId) {
    return fileOf(characterId, "r");
}

std::string getCharacterSpeechFilename(int characterId) {
    return fileOf(characterId, "r2");
}

std::string getWorldMapCharacterFilename(int characterId) {
    return fileOf(characterId, "f");
}

Sprite* createCharacterEntireSprite(int characterId) {
    return safeCreateForCCSprite(getCharacterEntireFilename(characterId));
}

Sprite* createCroppingCharacterEntireSprite(int characterId) {
    return safeCreateForCCSprite(getCroppingCharacterEntireFilename(characterId));
}

Sprite* createCharacterEntireMaskSprite(int characterId) {
    return safeCreateForCCSprite(fileOf(characterId, "m"));
}

Sprite* getWorldMapCharacterSprite(int characterId) {
    return safeCreateForCCSprite(getWorldMapCharacterFilename(characterId));
}

std::string getImmersiveCharacterEntireFilename(int64_t characterId, int64_t illustId) {
    // The character's id isn't padded here, unlike in the icon's name: character 7 with
    // illustration 2 gives "immersive_character_7_2_c1.png".
    return formatText("immersive_character_%d_%d_c1.png", characterId, illustId);
}

Sprite* createImmersiveCharacterEntireSprite(int64_t characterId, int64_t illustId) {
    return safeCreateForCCSprite(getImmersiveCharacterEntireFilename(characterId, illustId));
}

// No list says who has a large figure. The file alone decides, so the answer changes when that
// file is added or removed.
bool isDekaCharacter(int characterId) {
    return UtilityForFile::isExistFile(getDekaCharacterEntireFilename(characterId));
}

std::string getDekaCharacterEntireFilename(int characterId) {
    return fileOf(characterId, "c1_large");
}

Sprite* createDekaCharacterEntireSprite(int characterId) {
    return safeCreateForCCSprite(getDekaCharacterEntireFilename(characterId));
}

std::string getImmersiveDekaCharacterFileNameFromImmersiveId(int64_t characterId,
                                                             int64_t illustId) {
    return formatText("immersive_character_%d_%d_c1_large.png", characterId, illustId);
}

Sprite* createImmersiveDekaCharacterEntireSprite(int64_t characterId, int64_t illustId) {
    return safeCreateForCCSprite(
        getImmersiveDekaCharacterFileNameFromImmersiveId(characterId, illustId));
}

// The two ids are different things: characterId goes into the file name, userCharacterId finds the
// illustration selected for that one. Both are integers, so the compiler won't notice if they are
// swapped.
std::string getImmersiveDekaCharacterFileName(int64_t characterId, uint64_t userCharacterId) {
    return getImmersiveDekaCharacterFileNameFromImmersiveId(
        characterId, UserCharacterSelectIllustModel::getUserCharacterSelectIllust(userCharacterId));
}

Sprite* createSelectDekaCharacterEntireSprite(int64_t characterId, uint64_t userCharacterId) {
    return safeCreateForCCSprite(getImmersiveDekaCharacterFileName(characterId, userCharacterId));
}

RZSSPlayer* createEffectedCharacterEntireSSPlayer(int characterId, int step) {
    // The step is in the name with two digits, so character 7 at step 3 is
    // "eff_pen_character_0007_03.ssd". It is handed over once more because createPainted refuses
    // steps below 1.
    return createPainted(formatText("eff_pen_character_%04d_%02d.ssd", characterId, step), step);
}

RZSSPlayer* createEffectedImmersiveCharacterEntireSSPlayer(int64_t characterId, int64_t illustId,
                                                           int step) {
    // Here the character's id is padded to four digits, though the immersive figures above leave
    // it bare; the illustration's id is bare in both.
    return createPainted(
        formatText("eff_pen_immersive_character_%04d_%d_%02d.ssd", characterId, illustId, step),
        step);
}

// ---- movies ----

std::string getMotionIllustFileName(int64_t characterId) {
    return formatText("%d_illust_movie.usm", characterId);
}

// Named by the illustration alone. A character's id passed here would name a different movie.
std::string getImmersiveIllustFileName(int64_t illustId) {
    return formatText("%d_immersive_illust_movie.usm", illustId);
}

// ---- small marks ----

Sprite* createCharacterTypeIcon(int type) {
    return safeCreateForCCSprite(formatText("common_typ_icn_%d.png", type));
}

Sprite* createMultipleCharacterTypeIcon(int type) {
    return safeCreateForCCSprite(formatText("common_typ_icn_multiplecharacter_%d.png", type));
}

Sprite* createCharacterTypeName(int type) {
    return safeCreateForCCSprite(formatText("common_typ_name_%d.png", type));
}

Sprite* createCharacterAttributeIcon(int attribute) {
    static constexpr const char* kIcons[] = {"common_power_icon.png", "common_technical_icon.png",
                                             "common_speed_icon.png", "common_heart_icon.png",
                                             "common_intellect_icon.png"};
    const std::string icon = nameOf(kIcons, attribute);
    // Outside 1 to 5 there is no icon, and null goes back before a sprite is tried with an empty
    // name.
    return icon.empty() ? nullptr : safeCreateForCCSprite(icon);
}

// The file numbers don't follow the attributes: 2 has icon 5 and 5 has icon 2, while 1, 3 and 4
// keep their own. So the number can't simply be put into the name.
std::string getQuestAttributeIconFilename(int attribute) {
    static constexpr const char* kIcons[] = {
        "quest_attribute_icon_1.png", "quest_attribute_icon_5.png", "quest_attribute_icon_3.png",
        "quest_attribute_icon_4.png", "quest_attribute_icon_2.png"};
    return nameOf(kIcons, attribute);
}

std::string getCharacterPosterImageFilename(int rank) {
    // Ranks 0 to 3 have their own poster; any other, negative ones included, shares number 4.
    return formatText("common_wanted_%d.png", rank >= 0 && rank < 4 ? rank : 4);
}

Node* createSupportLevelIcon(const CharacterDataLite& character) {
    using namespace rzlayout::deck_edit_scene;
    // A blank character has no icon, so callers must expect null before they add the result.
    if (character.characterId == CharacterDataLite::BLANK_CHARACTER_ID) {
        return nullptr;
    }
    Sprite* mark = safeCreateForCCSprite(SUPPORT_ICON_RELATIVE_POSITION.getFilename());
    mark->setScale(1.5f);
    mark->setPosition(SUPPORT_ICON_RELATIVE_POSITION.getPoint());
    Node* icon = Node::create();
    icon->addChild(mark);
    engine::Size size = mark->getContentSize();
    // The first support skill gives the level. Without skills it reads 0, and front() is not
    // called on an empty list.
    const int level = character.supportSkills.empty() ? 0 : character.supportSkills.front().level;
    auto* label = RZLabelAtlas::create(std::to_string(level), RZLabelAtlas::FONT_TYPE_NUMBER_20);
    label->setPosition(SUPPORT_LEVEL_LABEL_RELATIVE_POSITION.getPoint());
    icon->addChild(label);
    // The parent is a plain node, so its size is set by hand: the mark's height, and the widths of
    // mark and label together. This has to wait for the label, whose width depends on its digits.
    size.width += label->getContentSize().width;
    icon->setContentSize(size);
    return icon;
}

}  // namespace UtilityForCharacter
