/*
 * Chooses and creates the animation in which a drop opens. The drop's type, and for characters and
 * growth items also the master data, lead to a Look: the middle part of an animation's file name
 * and the textures to exchange in it. createDropAnimation then adds what depends on the drop's
 * source and passes all of it to RZSSPlayer. No state is kept between calls, so the result depends
 * on the drop and the master data alone.
 */
#include "scenes/questresult/DropAnimation.h"

#include <array>

#include "data/character/CharacterDataFactory.h"
#include "db/models/Rows.h"
#include "db/models/master/character/MstCharacterModel.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "framework/core/TextFormat.h"
#include "framework/json/ServerObject.h"
#include "scenes/questresult/FinishReply.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/layout/tobble_errand.h"
#include "ui/util/UtilityForCharacter.h"

using namespace QuestResult;
using Quest::DropKind;

namespace {

// Items open in one of three ways.
enum Style { STYLE_BOOK, STYLE_CANDY, STYLE_EVOLUTION };
// This table and kAnimations are indexed by Style, so their entries must stay in the order of the
// enumerators, and a new style needs one in each.
constexpr std::array<const char*, 3> kPlaceholders{"questresult_dummy_icon_skillbook.png",
                                                   "questresult_dummy_icon_wataame.png",
                                                   "questresult_dummy_icon_superevol.png"};
constexpr std::array<const char*, 3> kAnimations{"skillbook", "wataame", "superevol_item"};
constexpr const char* kRaidPlaceholder = "questresult_dummy_icon_vinclacoin.png";

// The changes pair the name of a texture inside the animation with the file that takes its place.
struct Look {
    std::string animation;
    RZSSTextureChangeData changes = {};
};

// An empty picture adds no change, so callers may pass the result of a failed lookup as it is.
Look lookOf(Style style, const std::string& picture) {
    Look look{kAnimations[style]};
    if (!picture.empty()) {
        look.changes.emplace_back(kPlaceholders[style], picture);
    }
    return look;
}

// Whatever is neither of the two chests, None included, ends as STYLE_EVOLUTION.
Style styleOf(DropKind effect) {
    return effect == DropKind::WoodenChest   ? STYLE_BOOK
           : effect == DropKind::GoldenChest ? STYLE_CANDY
                                             : STYLE_EVOLUTION;
}

// The frame tells how precious the item is.
Look framed(Look look, DropKind effect) {
    // The frame drawn in the animation is the golden one, so a kind that isn't named here needs no
    // change and gets null.
    const char* frame = effect == DropKind::WoodenChest          ? "common_drop_t.png"
                        : effect == DropKind::SecondRainbowChest ? "common_drop_trainbow_02.png"
                        : effect == DropKind::SilverChest        ? "common_drop_tsilver.png"
                                                                 : nullptr;
    if (frame) {
        look.changes.emplace_back("common_drop_tgold.png", frame);
    }
    return look;
}

std::optional<MstLimitBreakItemModel> itemOf(int64_t itemId) {
    return findRows<MstLimitBreakItemModel>(MstLimitBreakItemModel::UniqueId == itemId).first();
}

// An item that the master data lack gives an empty string, which lookOf takes as "leave the
// placeholder".
std::string pictureOf(int64_t itemId) {
    const auto item = itemOf(itemId);
    return item ? item->thumbnailImageFileName.value() : std::string();
}

// The first test that fits wins, so the order of the tests matters. The picture's name comes from
// the id alone, padded to four digits: 25 gives character_0025_t1.png.
Look characterLook(const DropItem& drop) {
    const auto data = CharacterDataFactory::createLiteCharacterDataFromMasterData(
        static_cast<int>(drop.getItemId()));
    const std::string picture =
        formatText("character_%04d_t1.png", static_cast<int>(drop.getItemId()));
    // The null test has to stay first, as all later tests use data. An unknown character opens
    // like a skill book.
    if (!data || data->isNormalSkillBook()) {
        return lookOf(STYLE_BOOK, picture);
    }
    // Among characters only this group gets a frame by drop.effect.
    if (data->isCottonCandy() || data->isSecretBook() || data->isSkillBook() || data->isExpItem()) {
        return framed(lookOf(STYLE_CANDY, picture), drop.effect);
    }
    if (data->isSuperEvolutionMaterial() || data->isLevelLimitBreakMaterial() ||
        data->isLimitBreakStone()) {
        return lookOf(STYLE_EVOLUTION, picture);
    }
    if (data->isSupportMaterial()) {
        const int type = data->getCharacterDataType();
        return lookOf(type == 19   ? STYLE_BOOK
                      : type == 20 ? STYLE_CANDY
                                   : STYLE_EVOLUTION,
                      picture);
    }
    // Here the effect picks the way of opening instead of the frame: WoodenChest opens as a book,
    // GoldenChest as candy, others as evolution items.
    if (data->isPiratesSkillMaterial()) {
        return lookOf(styleOf(drop.effect), picture);
    }
    if (!data->isNormalCharacter()) {
        return lookOf(STYLE_BOOK, picture);
    }
    // A normal character needs two changes, the poster that goes with the rarity and the
    // character's own picture on it.
    return {"character",
            {{"questresult_dummy_icon_wanted.png",
              UtilityForCharacter::getCharacterPosterImageFilename(data->rarity)},
             {"questresult_dummy_icon_character.png", picture}}};
}

// Of the items that raise characters the master data know how they open.
Look growthItemLook(int64_t itemId) {
    // The effect comes from the item's options and not from drop.effect, which collectDrops leaves
    // at None for these types.
    const auto item = itemOf(itemId);
    const auto effect =
        item ? static_cast<DropKind>(
                   ServerObject(JsonTree(item->optionsJson.value())).integer("drop_effect"))
             : DropKind::None;
    // Without an item the effect is None and hasPicture false, so the item is dereferenced only
    // where it exists.
    const bool hasPicture = effect == DropKind::WoodenChest || effect == DropKind::GoldenChest ||
                            effect == DropKind::RainbowChest;
    return lookOf(styleOf(effect), hasPicture ? item->thumbnailImageFileName.value() : "");
}

Look lookOf(const DropItem& drop) {
    using namespace rzlayout::tobble_errand;
    switch (drop.type) {
    case DROP_CHARACTER: return characterLook(drop);
    case DROP_SHIP_PARTS: return {"shipitem"};
    case DROP_LIMIT_BREAK:
    case DROP_PROFICIENCY:
    case DROP_LIMIT_BREAK_EXTENSION: return growthItemLook(drop.getItemId());
    case DROP_TREASURE_TICKET: return {"treasure_ticket"};
    case DROP_RAID_BOSS_TICKET:
        return {"vinclacoin",
                {{kRaidPlaceholder,
                  TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_BOSS_COIN_V2.getFilename()}}};
    case DROP_RAID_GACHA_TICKET:
        return {"vinclacoin",
                {{kRaidPlaceholder,
                  TOBBLE_ERRAND_BONUS_ICON_VINCLA_BATTLE_TREASURE_TICKET_V2.getFilename()}}};
    case DROP_RAID_PROOF: return {"vincla_symbol"};
    case DROP_STAMINA_MEAT: return lookOf(STYLE_CANDY, pictureOf(drop.getItemId()));
    case DROP_COOP_MEDAL: return lookOf(STYLE_CANDY, "item_t_CoopMedal.png");
    default: return framed(lookOf(STYLE_CANDY, pictureOf(drop.getItemId())), drop.effect);
    }
}

}  // namespace

RZSSPlayer* createDropAnimation(const DropItem& drop) {
    // Indexed by the drop's source: null stands for the quest itself, which brings no extra frame.
    // A source beyond the table makes at() throw.
    constexpr std::array<const char*, 4> kSources{nullptr, "captain", "friend", "event"};
    Look look = lookOf(drop);
    const char* source = kSources.at(drop.source);
    if (source) {
        for (const char* part : {"character", "character_white"}) {
            look.changes.emplace_back(
                formatText("questresult_effect_add_drop_empty_%s.png", part),
                formatText("questresult_effect_add_drop_%s_%s.png", source, part));
        }
    }
    // A book from the quest plays questresult_effect_opendrop_skillbook_anim.ssd; the same book
    // from a friend plays questresult_effect_opendrop_skillbook_add_drop_anim.ssd, with both
    // "empty" textures exchanged for the friend's.
    return RZSSPlayer::create("questresult_effect_opendrop_" + look.animation +
                                  (source ? "_add_drop_anim.ssd" : "_anim.ssd"),
                              1, look.changes);
}
