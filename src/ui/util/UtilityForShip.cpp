/*
 * Puts together file names, sprites and effect texts for ships from their ShipData. The icon is
 * the largest piece: the ship's picture is the root, and stars, level band or limited mark and the
 * animation for new ships are laid on it as children. The small helpers place a child and return
 * it, so that further parts can be nested in it. Whoever shows an icon can later take off the
 * animation alone through removeShipNew.
 */
#include "ui/util/UtilityForShip.h"

#include "db/models/user/UserShipNewModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "text/dockyard.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/Layout.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/TimeText.h"
#include "ui/util/UtilityForLayout.h"

using engine::Point;
using engine::Sprite;
using UtilityForKorvel::getNodeCenter;
using UtilityForLayout::safeCreateForCCSprite;

namespace UtilityForShip {

namespace {

// Links createShipIconSprite, which tags the animation with it, to removeShipNew, which finds it
// again.
constexpr int kTagNew = 0;

// The position is in the parent's own coordinates, so a child of a band is measured from the band
// and not from the icon.
Sprite* add(Sprite* parent, const std::string& file, const Point& position) {
    Sprite* sprite = safeCreateForCCSprite(file);
    sprite->setPosition(position);
    parent->addChild(sprite);
    return sprite;
}

float middle(const Sprite* sprite) {
    return sprite->getContentSize().height / 2;
}

// One star for each modification in the array's order, at x 6, 15, 24 and so on. A rank of 0 has a
// star picture too, so the places stay fixed.
void addStars(Sprite* icon, const ShipData& ship) {
    constexpr float kBand = 46;
    constexpr float kFirstStar = 6;
    constexpr float kStep = 9;
    Sprite* const band =
        add(icon, "dockyard_star_bg.png", {icon->getContentSize().width / 2, kBand});
    float x = kFirstStar;
    for (const ShipData::Modification& modification : ship.modifications) {
        add(band, formatText("dockyard_ship_star_%d.png", modification.rank), {x, middle(band)});
        x += kStep;
    }
}

void addLevel(Sprite* icon, const ShipData& ship) {
    // A level above the normal maximum counts as boosted and turns the mark red; one equal to it
    // does not.
    const bool isBoosted = ship.level > ship.normalMaxLevel;
    Sprite* const band = add(icon, "dockyard_star_bg.png", {icon->getContentSize().width / 2, 6});
    Sprite* const mark =
        add(band, isBoosted ? "dockyard_convert_icon_red.png" : "dockyard_convert_icon_base.png",
            {2, middle(band)});
    add(mark, isBoosted ? "dockyard_convert_icon_red_on.png" : "dockyard_convert_icon_on.png",
        getNodeCenter(mark->getContentSize()));
    // The inner picture is a child of the mark and shrinks with it, which is why one call is
    // enough and its centre is taken from the unscaled size.
    mark->setScale(0.8f);
    // At the maximum a picture takes the place of the digits, and which one depends on whether the
    // ship can be modified. Below it the number is drawn, or left out if its label can't be made.
    if (ship.isLevelMax()) {
        add(band,
            ship.isEnabledMod() ? "characterdetail_icon_lvmax2.png"
                                : "characterdetail_icon_lvmax.png",
            {19, middle(band)});
    } else if (RZLabelAtlas* level = RZLabelAtlas::create(
                   std::to_string(ship.level), RZLabelAtlas::FONT_TYPE_NUMBER_SKILLBOOKS)) {
        level->setAnchorPoint({0.5f, 0.5f});
        level->setPosition({17, middle(band)});
        band->addChild(level);
    }
}

}  // namespace

std::string getShipFilename(int shipId, PICTURE picture) {
    // Indexed by PICTURE, so both must keep the same order: ship 7 with PICTURE_ICON gives
    // "ship_0007_t2.png".
    constexpr const char* kEndings[] = {"c", "t2", "t1", "f"};
    return formatText("ship_%04d_%s.png", shipId, kEndings[picture]);
}

Sprite* createShipSprite(const ShipData& ship, PICTURE picture) {
    return safeCreateForCCSprite(getShipFilename(ship.shipId, picture));
}

Sprite* createShipSprite(const ShipData& ship, PICTURE picture, const rzlayout::Layout& layout,
                         const Point& origin) {
    Sprite* sprite = createShipSprite(ship, picture);
    sprite->setPosition(layout.getRelativeCoordinateCenterPoint(origin));
    return sprite;
}

std::string getEffectText(const ShipData& ship, bool isHighest) {
    std::string text = isHighest ? ship.maxEffect : ship.effect;
    // An end of 0 means that the effect has no limit; otherwise the time goes on a line of its own
    // below the text.
    if (ship.effectEndAt) {
        text += "\n" + formatText(rzresource::dockyard::SHIP_EFFECT_SCHEDULE_END_AT.get(),
                                  UtilityForDateTime::secondToTimeStr(
                                      ship.effectEndAt,
                                      rzresource::dockyard::SHIP_EFFECT_SCHEDULE_TIME_FMT));
    }
    return text;
}

Sprite* createShipIconSprite(const ShipData& ship) {
    Sprite* const icon = createShipSprite(ship, PICTURE_ICON);
    const Point center = getNodeCenter(icon->getContentSize());
    // The rank of stamina alone decides whether the band with stars appears; addStars then goes
    // through the other modifications as well.
    if (ship.modifications[ShipData::STATUS_STAMINA].rank > 0) {
        addStars(icon, ship);
    }
    // A ship with a limited effect shows that mark instead of its level, never both.
    if (ship.effectEndAt) {
        add(icon, "ship_limitedskill.png", center);
    } else {
        addLevel(icon, ship);
    }
    if (UserShipNewModel::isNewShip(ship.uniqueId)) {
        if (RZSSPlayer* news = RZSSPlayer::create("common_character_new_anim.ssd", 0)) {
            news->setPosition(center);
            icon->addChild(news, 0, kTagNew);
        }
    }
    return icon;
}

void removeShipNew(Sprite* icon) {
    icon->removeChildByTag(kTagNew);
}

Sprite* createModStatusMedal(ShipData::STATUS status, const ShipData::Modification& modification) {
    constexpr float kBesideMiddle = 17;
    if (modification.rank < 1) {
        return nullptr;
    }
    // The pictures count statuses from 1 and the enum's value is one lower: value 0 at rank 2 asks
    // for "dockyard_icon_medal_2_1.png".
    Sprite* const medal = safeCreateForCCSprite(
        formatText("dockyard_icon_medal_%d_%d.png", modification.rank, int{status} + 1));
    RZLabelTTF* buff = RZLabelTTF::createNormalFont(formatText("+%d", modification.buff),
                                                    RZLabelTTF::FONT_PATTERN_12);
    buff->setPosition(getNodeCenter(medal->getContentSize()) + Point{kBesideMiddle, 0});
    medal->addChild(buff);
    return medal;
}

Sprite* createShipLevelBoostIcon(bool isUnlocked) {
    constexpr engine::Color3 kLocked{166, 166, 166};
    Sprite* const frame = safeCreateForCCSprite("shipskill_iconframe.png");
    Sprite* const skill =
        add(frame, "shipskill_icon_001.png", getNodeCenter(frame->getContentSize()));
    // Frame and symbol are tinted one by one, and the lock is laid on top without a tint of its
    // own.
    if (!isUnlocked) {
        frame->setColor(kLocked);
        skill->setColor(kLocked);
        add(frame, "character_detail_icon_lock_ability.png", {30, 30});
    }
    return frame;
}

}  // namespace UtilityForShip
