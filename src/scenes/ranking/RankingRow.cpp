/*
 * Turns one entry of a ranking's reply into a row node, laid out by a RankingRowLook. create()
 * stacks ground, pictures, icon, texts, extras and badge, and takes the values through find() or
 * ServerObject. A text or icon whose member is missing or of another type falls back to 0, an
 * empty text or nobody's face, so an odd entry still gives a row. findOwn() runs over the entries
 * beforehand, and its index tells the list which row to create as the player's own.
 */
#include "scenes/ranking/RankingRow.h"

#include <algorithm>

#include "data/character/CharacterDataFactory.h"
#include "data/social/UserAllianceDataManager.h"
#include "data/user/UserDataManager.h"
#include "data/user/UserDataObject.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/util/Ground.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/MapGameBadge.h"

using engine::Node;
using engine::Point;
using engine::Sprite;

namespace {

std::string write(const RankingRowLook::Text& text, yajl_val entry) {
    // Without a member the format is the text itself and doesn't go through formatText().
    if (!text.member) {
        return text.format;
    }
    const yajl_val value = RankingRow::find(entry, text.member);
    if (YAJL_IS_STRING(value)) {
        return formatText(text.format, std::string(YAJL_GET_STRING(value)));
    }
    // Names and messages have a width, numbers don't.
    if (text.width > 0 && !YAJL_IS_INTEGER(value)) {
        return {};
    }
    // A missing member or a fraction counts as 0, so a score that wasn't sent is written as 0,
    // while a missing nickname with a width has already become an empty text.
    const int64_t number = YAJL_IS_INTEGER(value) ? YAJL_GET_INTEGER(value) : 0;
    return formatText(text.format, std::to_string(number));
}

void addBadge(Node* row, const RankingRowLook& look, int64_t rank, bool isOwn) {
    // A rank of 0 or less isn't among the best and gets the badge of the others.
    const bool isBest = rank >= 1 && rank <= look.bestPlaces;
    const char* const other = isOwn && look.ownOtherBadge ? look.ownOtherBadge : look.otherBadge;
    // With three best places, rank 2 takes picture 2 and rank 7 takes picture 4. A badge for the
    // others, where one is set, replaces picture 4, and the player's own row prefers ownOtherBadge
    // to it.
    Sprite* badge = UtilityForLayout::safeCreateForCCSprite(
        isBest || !other ? formatText(look.badge, isBest ? rank : look.bestPlaces + 1) : other);
    badge->setPosition(look.badgePlace);
    row->addChild(badge);
    if (!isBest) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(look.judge(rank, {}).getText(),
                                                         RZLabelTTF::FONT_PATTERN_10);
        // The label is a child of the badge, so it is centered in the badge's own coordinates. Its
        // greatest width leaves 2 free at both sides.
        const engine::Size size = badge->getContentSize();
        label->setPosition({size.width / 2, size.height / 2});
        label->scaleToFitWidth(size.width - 4);
        badge->addChild(label);
    }
}

}  // namespace

// Goes down one object per call: "user/nickname" takes "user" and then looks for "nickname" in it.
// Without a slash substr() takes the whole name. A null on the way ends the search.
yajl_val RankingRow::find(yajl_val entry, const std::string& member) {
    const size_t slash = member.find('/');
    const yajl_val value = ServerObject(entry).member(member.substr(0, slash).c_str());
    return slash == member.npos || !value ? value : find(value, member.substr(slash + 1));
}

Node* RankingRow::create(const RankingRowLook& look, yajl_val entry, bool isOwn) {
    // The parts are added from the ground up, so that the badge comes last and lies over the rest.
    Node* row = Node::create();
    row->setContentSize(look.size);
    Node* ground = createGround(isOwn ? look.ownGround : look.ground, look.size);
    ground->setAnchorPoint({0, 0});
    row->addChild(ground);
    for (const auto& [file, place, size] : look.pictures) {
        Node* picture = createGround(file, size);
        picture->setPosition(place);
        row->addChild(picture);
    }
    if (look.icon) {
        // An id that isn't an integer becomes 0, which addIcon() shows as nobody.
        const yajl_val id = find(entry, look.icon);
        addIcon(row, YAJL_IS_INTEGER(id) ? YAJL_GET_INTEGER(id) : 0, look.iconPlace, look.iconSize);
    }
    for (const RankingRowLook::Text& text : look.texts) {
        addText(row, text, entry);
    }
    if (look.addMore) {
        look.addMore(row, entry, isOwn);
    }
    if (look.badge) {
        // The rank is read without find(), so its name isn't split at slashes like those of the
        // icon and the texts.
        addBadge(row, look, ServerObject(entry).integer(look.rank), isOwn);
    }
    return row;
}

void RankingRow::addText(Node* row, const RankingRowLook::Text& text, yajl_val entry) {
    constexpr int kLineHeight = 16;
    const std::string content = write(text, entry);
    Node* label = nullptr;
    if (text.width > 0) {
        // A text that comes from a member and isn't told by the game is marked plain, so that tags
        // typed by a player have no effect.
        RZSlideText* line = RZSlideText::create(content, {.width = text.width,
                                                          .height = kLineHeight,
                                                          .pattern = text.pattern,
                                                          .color = text.color,
                                                          .isPlain = text.member && !text.isTold});
        line->startInnerScheduler();
        label = line;
    } else {
        // The cast gives both branches one type, which the conditional needs.
        label = text.digits ? static_cast<Node*>(RZLabelAtlas::create(content, text.digits))
                            : RZLabelTTF::createWithColor(content, text.pattern, text.color);
    }
    // A label that couldn't be created is left out, and the rest of the row stands.
    if (!label) {
        return;
    }
    label->setAnchorPoint({text.anchor, 0.5f});
    label->setPosition(text.place);
    row->addChild(label);
}

void RankingRow::addIcon(Node* row, int64_t characterId, const Point& center, float size) {
    // There are three cases: a character found in the master data gets its face, an id above 0
    // that isn't found gets icon -1, and an id of 0 or less gets icon 0.
    const auto character = characterId > 0
                               ? CharacterDataFactory::createLiteCharacterDataFromMasterData(
                                     static_cast<int>(characterId))
                               : nullptr;
    // Nobody's face, or that of somebody who isn't known yet.
    RZCharacterIconSprite* icon =
        character ? RZCharacterIconSprite::createNormalSizeWithLazyLoad(*character)
                  : UtilityForCharacter::createNormalCharacterIconSprite(characterId > 0 ? -1 : 0);
    if (icon) {
        icon->setScale(size / RZCharacterIconSprite::NORMAL_ICON_SIZE.width);
        icon->setPosition(center);
        row->addChild(icon);
        // The other two icons have no character whose picture could be loaded.
        if (character) {
            icon->lazyLoad(RZCharacterIconSprite::LAZYLOAD_RANKING);
        }
    }
}

void RankingRow::addPicture(Node* row, const std::string& file, const Point& center, float scale) {
    Sprite* picture = UtilityForLayout::safeCreateForCCSprite(file);
    picture->setPosition(center);
    picture->setScale(scale);
    row->addChild(picture);
}

void RankingRow::addBoardGameBadge(Node* row, const ServerObject& entry, const Point& center,
                                   float scale) {
    const ServerObject result = entry.object("map_game_result");
    // Without a badge for this league and rank nothing is added to the row.
    if (Node* badge = createMapGameBadge(static_cast<int>(result.integer("league_number")),
                                         static_cast<int>(result.integer("rank")), scale)) {
        badge->setAnchorPoint({0.5f, 0.5f});
        badge->setPosition(center);
        row->addChild(badge);
    }
}

// Gives the first match as an index into the entries, the same index by which the list view asks
// for a row.
int RankingRow::findOwn(const RankingRowLook& look, std::span<const yajl_val> entries) {
    const std::string code = look.own == RankingRowLook::Own::UserCode
                                 ? UserDataManager::getInstance().createUserData().getFriendCode()
                                 : "";
    const int64_t id = look.own == RankingRowLook::Own::AllianceId
                           ? UserAllianceDataManager::getInstance().getAllianceId()
                           : UserDataManager::getUserId();
    const auto own = std::ranges::find_if(entries, [&](yajl_val entry) {
        const yajl_val value = find(entry, look.ownMember);
        if (look.own == RankingRowLook::Own::UserCode) {
            // A player without a code matches nothing, not even an entry with an empty string.
            return !code.empty() && YAJL_IS_STRING(value) && code == YAJL_GET_STRING(value);
        }
        // The same goes for ids: 0 or less on the player's side doesn't match an entry that also
        // has 0.
        return id > 0 && YAJL_IS_INTEGER(value) && YAJL_GET_INTEGER(value) == id;
    });
    return own == entries.end() ? NONE : static_cast<int>(own - entries.begin());
}
