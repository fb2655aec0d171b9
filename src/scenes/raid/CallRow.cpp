/*
 * Builds the rows for calls and for bonds out of layout entries, and the scrolling list that holds
 * the bonds. Both kinds of row start from createGround and are filled through the same small
 * helpers, so a part's place comes from its layout entry and its depth decides what covers it. A
 * call's row goes on changing after it is built: LiveText swaps its marks and darkens it once the
 * call is over. A bond's row gets no such updates. The lists create rows by index, so a row must
 * be complete when its function returns.
 */
#include "scenes/raid/CallRow.h"

#include <algorithm>

#include "db/models/master/raid/MstVinclaRankModel.h"
#include "engine/Sprite.h"
#include "framework/core/Clock.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/BossSigns.h"
#include "scenes/raid/RaidEntries.h"
#include "sound/SoundManager.h"
#include "text/vinclabattle_rescue_list.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/LiveText.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/vinclabattle_rescue_list.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/social/RowList.h"
#include "ui/util/NodeTree.h"
#include "ui/util/TouchPriority.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/MapGameBadge.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"

using namespace rzlayout::vinclabattle_rescue_list;
namespace text = rzresource::vinclabattle_rescue_list;
using engine::Node;
using engine::Point;
using engine::Sprite;
using rzlayout::Layout;

namespace {

// Anchors the part at its lower left corner, so the layout's points are corners and not centres.
// It returns the part, so that a caller can still change the anchor or keep the pointer.
Node* put(Node* parent, Node* part, const Point& place, int depth = 1) {
    part->setAnchorPoint({0, 0});
    part->setPosition(place);
    parent->addChild(part, depth);
    return part;
}

Node* putPicture(Node* parent, const Layout& layout, int depth = 1) {
    return put(parent, UtilityForLayout::safeCreateForCCSprite(layout.getFilename()),
               layout.getPoint(), depth);
}

Node* putLine(Node* parent, const std::string& line, const Layout& layout, bool isPlain) {
    auto look = OneLineText::Look::of(layout);
    look.isPlain = isPlain;
    RZSlideText* slide = RZSlideText::create(line, look);
    // The inner scheduler has to be started by hand here; creating the text is not enough.
    slide->startInnerScheduler();
    return put(parent, slide, layout.getPoint(), 3);
}

Node* createGround(const std::string& picture) {
    Node* row = Node::create();
    row->setContentSize(LIST_ITEM_SIZE.getRect().size());
    put(row, UtilityForLayout::safeCreateForCCSprite(picture), LIST_ITEM_BG.getPoint(), 0);
    return row;
}

// Puts the stars side by side from the layout's point: with a step of 13 the third one stands 26
// to the right. A count of zero or less adds nothing.
void addStars(Node* row, int count, const Layout& layout, float step, const Point& anchor) {
    for (int i = 0; i < count; ++i) {
        Sprite* star = UtilityForLayout::safeCreateForCCSprite(layout.getFilename());
        star->setAnchorPoint(anchor);
        star->setPosition(layout.getPoint() + Point{step * static_cast<float>(i), 0});
        row->addChild(star, 5);
    }
}

// A friend of the same alliance has both marks, in turns.
void addMarks(Node* row, const Quest::RaidRescue& call) {
    Node* const member =
        call.isFromAllianceMember ? putPicture(row, LIST_ITEM_ALLIANCE_MEMBER) : nullptr;
    Node* const fellow = call.isFromFellow ? putPicture(row, LIST_ITEM_FRIEND_ICON) : nullptr;
    // Only a caller with both marks needs the turns; a single mark simply stays visible.
    if (member && fellow) {
        constexpr int64_t kSeconds = 2;
        // The division makes steps of two seconds and the remainder alternates them: seconds 0 and
        // 1 show the member's mark, 2 and 3 the fellow's, 4 the member's again. The empty text
        // stands for the fellow's turn.
        LiveText::keep(
            row,
            [] { return std::string(Clock::wallSeconds() / kSeconds % 2 == 0 ? "member" : ""); },
            [member, fellow](const std::string& turn) {
                member->setVisible(!turn.empty());
                fellow->setVisible(turn.empty());
            });
    }
}

// Everything about the boss's health hangs on one node, so the layout's points for these parts
// count from LIST_ITEM_BOSS_HP_ROOT and not from the row. The depths stack them as base, gauge,
// emblem and labels.
void addBoss(Node* row, const Quest::RaidRescue& call) {
    Node* health = Node::create();
    row->addChild(health, 2);
    health->setPosition(LIST_ITEM_BOSS_HP_ROOT.getPoint());
    const auto addLabel = [health](const std::string& line, const Layout& layout) {
        RZLabelTTF* label = RZLabelTTF::createNormalFont(line, layout.getFontPattern());
        // Anchored at the right, so longer numbers grow to the left and their ends stay in line.
        label->setAnchorPoint({1, 0});
        label->setPosition(layout.getPoint());
        health->addChild(label, 3);
    };
    addLabel(formatText(text::BOSS_LEVEL_FORMAT.get(), call.boss.level), LIST_ITEM_BOSS_LEVEL);
    addLabel(BossSigns::healthText(call.boss, ','), LIST_ITEM_BOSS_HP);
    putPicture(health, LIST_ITEM_BOSS_HP_GAUGE_BASE, 0);
    put(health, BossSigns::createGauge(call.boss, call.bossTrademark),
        LIST_ITEM_BOSS_HP_GAUGE.getPoint());
    // Not every boss has an emblem; without one the place stays empty.
    if (Node* emblem = BossSigns::createEmblem(call.boss, call.bossTrademark)) {
        put(health, emblem, LIST_ITEM_BOSS_TRADE_MARK_ICON.getPoint(), 2);
    }
}

Node* createBondRow(const RaidBond& bond) {
    constexpr int kStranger = 1523;
    constexpr int kMostPoints = 99;
    Node* row = createGround("vinclabattle_ui_friend_bg.png");
    // An id of -1 means that there is no character to show, and kStranger's icon takes its place.
    RZCharacterIconSprite* icon = UtilityForCharacter::createIconWithVersusMark(
        bond.characterId == -1 ? kStranger : bond.characterId);
    icon->setPosition(LIST_ITEM_RANK_FACE_ICON.getCenterPoint());
    row->addChild(icon, 1);
    // The badge can be missing too, and the row is complete without it.
    if (Node* badge = createMapGameBadge(bond.league, bond.leaguePlace, 0.68f)) {
        badge->setPosition(LIST_ITEM_RANK_BAGDE.getPoint());
        row->addChild(badge, 4);
    }
    // Only these two stand by the middle of their left edge.
    for (Node* const part : {putPicture(row, LIST_ITEM_RANK_USERNAME_BG, 2),
                             putLine(row, bond.nickname, LIST_ITEM_RANK_USERNAME, true)}) {
        // Undoes the corner anchor that put() has just set; the position stays, so both parts now
        // centre on that height.
        part->setAnchorPoint({0, 0.5f});
    }
    putLine(row, bond.achievement, LIST_ITEM_RANK_ACHIEVEMENT, false);
    const auto addLabel = [row](const std::string& line, const Layout& layout) {
        put(row, RZLabelTTF::createWithColor(line, layout.getFontPattern(), layout.getFontColor()),
            layout.getPoint(), 9);
    };
    addLabel(formatText(text::RANK_LIST_ITEM_LEVEL.get(), bond.level), LIST_ITEM_RANK_PIRATE_LV);
    if (bond.isFellow) {
        putPicture(row, LIST_ITEM_RANK_FRIEND);
    }
    if (bond.isAllianceMember) {
        putPicture(row, LIST_ITEM_RANK_ALLIANCE_MEMBER);
    }
    putPicture(row, LIST_ITEM_RANK_BG, 4);
    // The step is the star's own layout width, so the stars touch without a gap.
    addStars(row, bond.rank, LIST_ITEM_RANK_STAR, LIST_ITEM_RANK_STAR.getRect().width, {0, 0});
    // Only the shown number is capped: 120 points read as 99, while the bond keeps its value.
    addLabel(formatText(text::RANK_LIST_ITEM_POINT.get(), std::min(bond.points, kMostPoints)),
             LIST_ITEM_RANK_POINT);
    return row;
}

}  // namespace

// Keeps nothing of the caller's by reference: the call and showQuest are copied into the
// callbacks, which can run long after this returns.
Node* createCallRow(const RaidCall& call, const std::function<void()>& showQuest) {
    Node* row = createGround(LIST_ITEM_BG.getFilename());
    putLine(row, call.rescue.userName, LIST_ITEM_USER_NAME_LABEL, true);
    Sprite* boss = UtilityForCharacter::getWorldMapCharacterSprite(call.rescue.bossCharacterId);
    boss->setScale(0.4f);
    put(row, boss, LIST_ITEM_FACE_ICON.getPoint());
    addMarks(row, call.rescue);
    put(row, UtilityForLayout::safeCreateForCCSprite(call.rescue.difficultyIcon),
        LIST_ITEM_DIFFICULTY_ICON.getPoint(), 4);

    Sprite* label =
        UtilityForLayout::safeCreateForCCSprite(LIST_ITEM_RESCUE_VINCLA_LABEL.getFilename());
    // Placed without put(), so the label keeps the sprite's own anchor.
    label->setPosition(LIST_ITEM_RESCUE_VINCLA_LABEL.getPoint());
    row->addChild(label, 5);
    addStars(row, call.bondRank, LIST_ITEM_RESCUE_STAR, 13, {0.5f, 0.5f});
    // Points still wanted for the next rank: if that begins at 50 and the bond has 30, the line
    // says 20. When nothing is missing the line is left out.
    const int missing =
        MstVinclaRankModel::getVinclaRankMinPoint(call.bondRank + 1) - call.bondPoints;
    if (missing > 0) {
        putLine(row, formatText(text::RESCUE_LIST_VINCLA_POINT.get(), missing),
                LIST_ITEM_RESCUE_VINCLA_POINT, false);
    }
    addBoss(row, call.rescue);

    auto* details = RZMenuItemSprite::create(
        UtilityForLayout::safeCreateForCCSprite(LIST_ITEM_DETAIL_BUTTON.getFilename()));
    details->setAnchorPoint({0, 0});
    details->setPosition(LIST_ITEM_DETAIL_BUTTON.getPoint());
    details->setCallback(showQuest);
    RZMenu* menu = RZMenu::createWithItem(details);
    menu->setPosition({0, 0});
    menu->setTouchPriority(TouchPriority::POPUP - 1);
    row->addChild(menu, 6);

    Sprite* over = UtilityForLayout::safeCreateForCCSprite(LIST_ITEM_EXPIRED_ICON.getFilename());
    put(row, over, LIST_ITEM_EXPIRED_ICON.getPoint(), 8);
    over->setVisible(false);
    // The text is only a state word that tells the second function when to act. Nothing handles
    // "open", so a darkened row is never lit again. The captured pointers are the row and two of
    // its children.
    LiveText::keep(
        over, [call] { return std::string(call.isOver() ? "over" : "open"); },
        [=](const std::string& state) {
            if (state == "over") {
                // By their colours: the popup's fading in has hold of the opacity.
                UtilityForKorvel::multiplicationColorRecursive(row, 0.5f);
                // The darkening has also reached this sign, a child of the row, so its full colour
                // is given back afterwards. In the other order it would end up dark.
                over->setColor({255, 255, 255});
                over->setVisible(true);
                boss->setVisible(false);
            }
        });
    return row;
}

// Centres the rows by moving only the left edge; the right edge stays at the list's. A list 300
// wide with rows of 280 gives a margin of 10 and an area 290 wide.
engine::Rect rowArea(const engine::Rect& list) {
    const float margin = (list.width - LIST_ITEM_SIZE.getRect().width) / 2;
    return {list.x + margin, list.y, list.width - margin, list.height};
}

// Both callbacks hold their own copy of the bonds, so the caller's vector may change or go while
// the list lives. An index must be below the number of bonds, as it is used unchecked.
RowList* createBondList(const std::vector<RaidBond>& bonds, const engine::Rect& area,
                        const std::function<void(const RaidBond& bond)>& tapped) {
    return RowList::create(
        {.area = rowArea(area),
         .rowSize = LIST_ITEM_SIZE.getRect().size(),
         .topMargin = 7,
         .createRow = [bonds](size_t index) { return createBondRow(bonds[index]); },
         .tapped =
             [bonds, tapped](size_t index, Node&, const Point&) {
                 SoundManager::playTapSE();
                 tapped(bonds[index]);
             },
         .touchPriority = TouchPriority::POPUP});
}
