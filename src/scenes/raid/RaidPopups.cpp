/*
 * Builds the raid's popups: plain notices, boosts, skips and their loot, turbos, bonds and thanks.
 * Most functions only return a Popup, a description with rows and buttons, and leave showing it to
 * the caller; createThanks returns a finished node, and showLoot opens its window itself because a
 * banner has to be added to it. For loot, listPieces turns the drops into pictures with
 * quantities, createPiece makes a node of one, and showLoot lays them out in a grid. What a button
 * does comes in from outside as a function.
 */
#include "scenes/raid/RaidPopups.h"

#include <algorithm>
#include <cmath>

#include "data/character/EventCharacterBoosts.h"
#include "data/user/HeldTickets.h"
#include "db/models/master/raid/MstVinclaRankModel.h"
#include "engine/ColorLayer.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/BossSigns.h"
#include "text/TaggedName.h"
#include "text/common.h"
#include "text/vinclabattle_areaselect.h"
#include "text/vinclabattle_rescue_list.h"
#include "text/vinclabattle_thanks.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/character/AttributeSign.h"
#include "ui/character/BoostCard.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/vinclabattle_rescue_list.h"
#include "ui/layout/vinclabattle_thanks.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/InfoColumn.h"
#include "ui/util/RewardContent.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"

namespace text = rzresource::vinclabattle_areaselect;
namespace bonds = rzresource::vinclabattle_rescue_list;
using engine::Node;
using engine::Point;
using engine::Sprite;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// Shared by the buttons that are built by hand here, so that they hear touches at the same rank as
// a popup's own.
constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;
constexpr int kMargin = RZPopupWindow::MARGIN;

// Only the width is fixed. The height follows from the text, so callers must read it from the node
// when they stack something above or below.
RZTextArea* createText(const std::string& line, float width, FontCodes::FONT_PATTERN pattern,
                       FontCodes::FONT_ALIGNMENT alignment = FontCodes::FONT_ALIGNMENT_CENTER) {
    return RZTextArea::createTextAreaAutoResizeHeight(
        line, width, {.pattern = pattern, .alignment = alignment, .lineSpace = 4});
}

// ---- what skips bring ----

struct Piece {
    std::string picture;
    // Stays 1 for characters, whose drops are listed without a quantity.
    int quantity = 1;
};

// Makes the list in two passes: first the raid's own three types, one piece for each type, then
// everything else in the order it dropped. An empty loot gives an empty list.
std::vector<Piece> listPieces(const RaidRequests::Loot& loot) {
    using namespace QuestResult;
    std::vector<Piece> pieces;
    // The content's type is read from the drop's JSON, its id from the drop.
    const auto contentOf = [](const DropItem& drop) {
        return RewardContent{.type = ServerObject(drop.json).text("content_type"),
                             .id = drop.getItemId()};
    };
    // The order here is the order on the screen. The second pass leaves these types out, so a type
    // added here is summed and not listed twice.
    constexpr DROP_ITEM_TYPE kFirst[] = {DROP_RAID_BOSS_TICKET, DROP_RAID_GACHA_TICKET,
                                         DROP_RAID_PROOF};
    for (const DROP_ITEM_TYPE type : kFirst) {
        // Starts at 0 and not at Piece's usual 1, which would add one too many and show a type
        // that didn't drop.
        Piece sum{.quantity = 0};
        for (const DropItem& drop : loot.drops) {
            if (drop.type == type) {
                // Drops of 2 and 3 tickets become one piece of 5. The picture is that of the last
                // drop, so drops of one type are taken to look alike.
                sum = {contentOf(drop).getIconFilename(), sum.quantity + drop.getItemQuantity()};
            }
        }
        if (sum.quantity > 0) {
            pieces.push_back(sum);
        }
    }
    for (const DropItem& drop : loot.drops) {
        // Characters have their own icons, found by the character's id, and several of the same
        // one stay separate pieces.
        if (drop.type == DROP_CHARACTER) {
            pieces.push_back({UtilityForCharacter::getCharacterIconFilename(
                static_cast<int>(drop.getItemId()))});
        } else if (std::ranges::find(kFirst, drop.type) == std::end(kFirst)) {
            pieces.push_back({contentOf(drop).getIconFilename(), drop.getItemQuantity()});
        }
    }
    return pieces;
}

Node* createPiece(const Piece& piece) {
    constexpr float kSide = 44;
    Node* holder = Node::create();
    Sprite* icon = safeCreateForCCSprite(piece.picture);
    // Scales the icon to a width of 44, so one of 88 gets 0.5. An empty picture has width 0 and is
    // left alone, as dividing by it would give no usable scale.
    if (icon->getContentSize().width > 0) {
        icon->setScale(kSide / icon->getContentSize().width);
    }
    holder->addChild(icon);
    // A single thing shows no number.
    if (piece.quantity > 1) {
        auto* count = RZLabelAtlas::create(formatText("*%d", piece.quantity),
                                           RZLabelAtlas::FONT_TYPE_NUMBER_16);
        count->setAnchorPoint({1, 0});
        // The lower right corner of a square of 44 around the holder's origin. The count is a
        // child of the holder and not of the icon, so the icon's scale doesn't shrink it.
        count->setPosition({kSide / 2, -kSide / 2});
        holder->addChild(count, 1);
    }
    return holder;
}

// A picture with one line in its middle, used for the headings of the bond popup.
Node* createPlate(const rzlayout::Layout& picture, const std::string& line,
                  FontCodes::FONT_PATTERN pattern) {
    Sprite* plate = safeCreateForCCSprite(picture.getFilename());
    RZLabelTTF* label = RZLabelTTF::createNormalFont(line, pattern);
    label->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()));
    plate->addChild(label);
    return plate;
}

}  // namespace

Popup RaidPopups::createNotice(const std::string& line, Tap ok) {
    return {.rows = {line}, .buttons = {Popup::ok(std::move(ok))}};
}

Popup RaidPopups::createNews(const std::string& line, Tap ok) {
    return {.title = text::ASK, .rows = {kMargin, line}, .buttons = {Popup::ok(std::move(ok))}};
}

Popup RaidPopups::createBoosts() {
    constexpr float kGap = 5;
    InfoColumn column(260);
    for (const auto& boost : EventCharacterBoosts::getRaidBoosts()) {
        // A boost without characters would be a card with nothing on it.
        if (!boost.characterIds.empty()) {
            column.addNode(createBoostCard({.description = boost.description,
                                            .characterIds = boost.characterIds,
                                            .frame = "vinclabattle_info_chara_bg",
                                            .line = "common_someturn_line.png",
                                            .iconScale = 0.85f}),
                           kGap);
        }
    }
    return {.rows = {8, safeCreateForCCSprite("vinclabattle_info_title_02.png"), 8,
                     PopupRow::scrolled(column.build(), 250)},
            .width = 290,
            .buttons = {Popup::ok()}};
}

Popup RaidPopups::createSkips(const Skips& skips) {
    Popup popup{.title = text::QUEST_SKILL_TITLE,
                .rows = {kMargin},
                .buttons = {{.label = text::QUEST_SKILL_CLOSE, .isBack = true}}};
    // Adds a button and, under it, what it costs. It changes the popup in place, so the order of
    // the calls is the order of the offers.
    const auto offer = [&](int count, const std::string& label) {
        // The text tells of a quest that costs 1.
        std::string cost = text::QUEST_SKILL_USEONE_DESCRIPTION;
        // Only the first 1 in the text is replaced: a cost of 3 for 5 skips writes 15 there. A
        // translation needs its first 1 to be the cost; without any, the text stays as it is.
        if (const size_t digit = cost.find('1'); digit != std::string::npos) {
            cost.replace(digit, 1, std::to_string(skips.cost * count));
        }
        // The callback keeps its own copy of the function and the count, since the Skips given
        // here may be gone when the button is tapped.
        popup.add({PopupRow::buttons({{.label = label,
                                       .then = [count, chosen = skips.chosen] { chosen(count); },
                                       .size = RZCommonButton::BUTTON_LARGE}}),
                   4, cost});
    };
    offer(1, text::QUEST_SKILL_USEONE_BUTTON);
    // With a most of 1 the second offer would repeat the first, and with less there is nothing
    // more to offer.
    if (skips.most > 1) {
        offer(skips.most, formatText(text::QUEST_SKILL_USEALL_BUTTON.get(), skips.most));
    }
    return popup;
}

void RaidPopups::showLoot(RZNormalScene& screen, const RaidRequests::Loot& loot) {
    constexpr size_t kInRow = 5;
    constexpr float kStep = 52;
    constexpr float kShown = 170;
    const std::vector<Piece> pieces = listPieces(loot);
    // Rounded up: 11 pieces make (11 + 4) / 5 = 3 rows, and none make 0.
    const size_t rows = (pieces.size() + kInRow - 1) / kInRow;
    // Never lower than the part that shows, so few pieces begin at its top. 3 rows need 164 and
    // get 170; 4 rows need 216, which scrolls.
    const float height = std::max(kShown, kStep * static_cast<float>(rows) + 8);
    auto* grid = engine::ColorLayer::create({0, 0, 0, 255}, {272, height});
    // A layer by default ignores its anchor when placed; this makes it behave like other nodes in
    // the scrolled row.
    grid->setAnchorIgnored(false);
    for (size_t i = 0; i < pieces.size(); ++i) {
        Node* piece = createPiece(pieces[i]);
        // The middle of the piece's cell, counted from the top since y grows upward. Piece 7 is in
        // column 2 of row 1, so in a grid 170 high it stands at x = 52 * 2.5 + 6 = 136 and y = 170
        // - 52 * 1.5 - 4 = 88.
        piece->setPosition({kStep * (static_cast<float>(i % kInRow) + 0.5f) + 6,
                            height - kStep * (static_cast<float>(i / kInRow) + 0.5f) - 4});
        grid->addChild(piece);
    }
    // Holds the screen by reference, so the screen has to outlive the window.
    const auto closing = [&screen](std::function<void()> then) {
        return screen.popups().closing(std::move(then));
    };
    const Popup popup{.rows = {24, PopupRow::scrolled(grid, kShown)}, .buttons = {Popup::ok()}};
    // The window is created here and not left to the screen, because the banner needs its size and
    // has to become its child before it is shown.
    RZPopupWindow* const window = popup.create(kPriority, closing);
    // Over the upper edge.
    if (RZSSPlayer* banner = RZSSPlayer::create("vinclabattle_reward_get_anim.ssd", 1)) {
        const engine::Size size = window->getContentSize();
        banner->setPosition({size.width / 2, size.height + 14});
        window->addChild(banner, 5);
    }
    // The back key gets the same closing function as the button, so both ways out end alike.
    screen.popups().show(window, popup.getBack(closing));
}

// ---- turbos -------------------------------------------------------------------------------------

Popup RaidPopups::createTurbo(const Quest::RaidBoss& boss, int levels, const Turbo& taps) {
    // The band shows the change of level: the present one to the left of its middle, the raised
    // one to the right.
    Sprite* band = safeCreateForCCSprite("vinclabattle_turbo_dialog_area_02.png");
    const float middle = band->getContentSize().width / 2;
    // The anchor is set with the place, so a part can be hung by whichever corner stays fixed
    // while its size varies.
    const auto put = [](Node* parent, Node* part, const Point& place, const Point& anchor) {
        part->setAnchorPoint(anchor);
        part->setPosition(place);
        parent->addChild(part);
        return part;
    };
    // Hung by its right edge, 16 left of the middle, so more digits grow outward.
    auto* now = RZLabelAtlas::create(std::to_string(boss.level), RZLabelAtlas::FONT_TYPE_NUMBER_20);
    put(band, now, {middle - 16, 7}, {1, 0});
    // Stands to the left of the number and so depends on its width: with digits 30 wide, its right
    // edge is 48 left of the middle.
    put(band, safeCreateForCCSprite("vinclabattle_turbo_dialog_txt_lv.png"),
        {middle - 18 - now->getContentSize().width, 8}, {1, 0});
    // Level 12 with 5 added shows 17.
    Node* raised = BossSigns::createLevel(boss.level + levels, true, false);
    put(band, raised, {middle + 16, 0}, {0, 0});
    const std::string emblem = getAttributeSignFilename(boss.trademarkAfterLevelUp);
    // The emblem is the one the boss will have after the rise, and it may have none. It follows
    // the raised number, whose width sets its place.
    if (!emblem.empty()) {
        Node* sign = safeCreateForCCSprite(emblem);
        sign->setScale(0.75f);
        put(band, sign, {middle + 20 + raised->getContentSize().width, 1.5f}, {0, 0});
    }

    Sprite* box = safeCreateForCCSprite("vinclabattle_turbo_dialog_area_01.png");
    const engine::Size size = box->getContentSize();
    put(box, safeCreateForCCSprite("item_t_vincla_turbo.png"), {32, 34}, {0.5f, 0.5f});
    put(box,
        createText(formatText(text::LVTURBO_MEDI_DESC.get(), levels), 170,
                   FontCodes::FONT_PATTERN_12, FontCodes::FONT_ALIGNMENT_LEFT),
        {155, 42}, {0.5f, 0.5f});
    put(box, RZLabelTTF::createNormalFont(text::LVTURBO_MEDI_TITLE, FontCodes::FONT_PATTERN_12),
        {size.width / 2, 80}, {0.5f, 0.5f});
    // The label has room for three digits, so 1200 owned shows as 999.
    auto* owned = RZLabelAtlas::create(
        std::to_string(std::min<int64_t>(HeldTickets::raidLevelUps().count(), 999)),
        RZLabelAtlas::FONT_TYPE_QUEST_TURN_MISSION_20);
    put(box, owned, {size.width - 8, 8.5f}, {1, 0});
    auto* help = RZMenuItemSprite::create(safeCreateForCCSprite("common_btn_help_small.png"));
    help->enableTapAnimation();
    help->setCallback(taps.help);
    help->setPosition({size.width - 22, 78});
    // The help button lies inside a row and not among the popup's buttons, so it needs its own
    // menu with a priority. The menu is at the box's origin, which keeps the item's position
    // relative to the box.
    RZMenu* menu = RZMenu::createWithItem(help);
    menu->setPosition({0, 0});
    menu->setTouchPriority(kPriority);
    box->addChild(menu);
    return {.rows = {12, box, 4, band, text::LVTURBO_MEDI_LISTEN, 10,
                     PopupRow::red(text::LVTURBO_MEDI_LISTEN_DESC, FontCodes::FONT_PATTERN_10)},
            .buttons = {Popup::yes(taps.yes), Popup::no(taps.no)}};
}

// ---- bonds --------------------------------------------------------------------------------------

Popup RaidPopups::createBondEffects(const RaidBond& bond) {
    using namespace rzlayout::vinclabattle_rescue_list;
    constexpr float kWidth = 230;
    constexpr int kRanks = 3;
    constexpr float kGap = 5;
    InfoColumn column(260);
    // A rank below 0 is shown as 0.
    column.addNode(createPlate(LIST_ITEM_SUPPORT_RANK_NOW_LABEL,
                               formatText(bonds::RANK_LIST_NOW_LABEL.get(), std::max(bond.rank, 0)),
                               FontCodes::FONT_PATTERN_13),
                   2 * kGap);
    RZTextArea* now =
        createText(MstVinclaRankModel::getVinclaRankBuffDescription(bond.rank), kWidth - 15,
                   FontCodes::FONT_PATTERN_12, FontCodes::FONT_ALIGNMENT_LEFT);
    // The points still needed for the next rank: with 420 points and a next rank at 500 it is 80.
    // Below 1 there is nothing left to gain, and the line is left out.
    const int missing = MstVinclaRankModel::getVinclaRankMinPoint(bond.rank + 1) - bond.points;
    RZTextArea* const next =
        missing < 1 ? nullptr
                    : createText(formatText(bonds::RESCUE_LIST_VINCLA_POINT.get(), missing), kWidth,
                                 FontCodes::FONT_PATTERN_12);
    constexpr float kInner = 12;
    // 0 without the second line, which lets the sums below serve both cases.
    const float below = next ? next->getContentSize().height : 0;
    // Two texts and a margin of 12 at top and bottom: heights of 40 and 20 make a box of 84.
    const engine::Size box{kWidth, now->getContentSize().height + below + 2 * kInner};
    Node* effect = Node::create();
    effect->setContentSize(box);
    auto* ground = engine::NineSlice::create(LIST_ITEM_SUPPORT_RANK_NOW_BG.getFilename());
    ground->setContentSize(box);
    ground->setPosition(UtilityForKorvel::getNodeCenter(box));
    effect->addChild(ground);
    // Moved up by half of the lower text. In the box of 84 its middle is 42 + 10 = 52, so it fills
    // 32 to 72 and the lower text 12 to 32. Alone, it is in the middle.
    now->setPosition({box.width / 2, box.height / 2 + below / 2});
    effect->addChild(now, 1);
    if (next) {
        next->setPosition({box.width / 2, kInner + below / 2});
        effect->addChild(next, 1);
    }
    column.addNode(effect, kGap);
    column.addNode(createPlate(LIST_ITEM_SUPPORT_RANK_LIST_LABEL, bonds::RANK_LIST_LABEL,
                               FontCodes::FONT_PATTERN_12),
                   kGap);
    for (int rank = 1; rank <= kRanks; ++rank) {
        // The layout's file name is a pattern that takes the rank, so a higher kRanks needs a
        // picture for every further rank.
        column.addPicture(formatText(LIST_ITEM_SUPPORT_RANK_LIST.getFilename(), rank), kGap);
        column.addNode(createText(MstVinclaRankModel::getVinclaRankBuffDescription(rank), kWidth,
                                  FontCodes::FONT_PATTERN_12, FontCodes::FONT_ALIGNMENT_LEFT),
                       12);
    }
    Sprite* title = safeCreateForCCSprite(LIST_ITEM_SUPPORT_POPUP_TITLE.getFilename());
    const engine::Size plate = title->getContentSize();
    // Wrapped to the width of the title's picture, so a long nickname takes another line and
    // doesn't run over the sides.
    RZTextArea* words = createText(withName(bonds::RANK_LIST_WITH_USER.get(), bond.nickname),
                                   plate.width, FontCodes::FONT_PATTERN_16);
    words->setPosition(UtilityForKorvel::getNodeCenter(plate));
    title->addChild(words);
    return {.rows = {title, 24, PopupRow::scrolled(column.build(), 250)},
            .width = 290,
            .buttons = {Popup::ok()}};
}

// ---- thanks -------------------------------------------------------------------------------------

Node* RaidPopups::createThanks(const std::string& name, int points, const Tap& ok) {
    using namespace rzlayout::vinclabattle_thanks;
    namespace thanks = rzresource::vinclabattle_thanks;
    Sprite* card = safeCreateForCCSprite(POPUP_BG.getFilename());
    card->addChild(UtilityForLayout::createSpriteFromRZLayout(THANKS_TITLE_IMAGE));
    // The card is complete without the animation if it can't be created.
    if (RZSSPlayer* player = RZSSPlayer::create(THANKS_SSD.getFilename(), 1)) {
        player->setPosition(THANKS_SSD.getPoint());
        card->addChild(player);
    }
    BossSigns::addLine(card, withName(thanks::RECIEVE_THANKS_TEXT.get(), name),
                       RECIEVE_THANKS_TEXT);
    // Here the name goes in without its tags, along with the points.
    BossSigns::addLine(card,
                       formatText(thanks::RECIEVE_POINT_TEXT.get(), withoutTags(name), points),
                       RECIEVE_POINT_TEXT);
    RZCommonButton* button = RZPopupWindow::createButton(rzresource::common::OK_STR, ok);
    button->setPosition(OK_BUTTON.getPoint());
    // The bare card has no popup around it to handle its button, so the button is packed with its
    // touch priority here and set above the other parts.
    card->addChild(UtilityForLayout::packageCommonButton(button, kPriority), 4);
    return card;
}

// The answer to thanks the player has sent: first whom they went to, then the points gained. The
// name is filled in differently in the two lines, with withName in the first and stripped of tags
// in the second.
Popup RaidPopups::createThanksSent(const std::string& name, int points, Tap ok) {
    return {
        .rows = {withName(rzresource::vinclabattle_thanks::RESULT_SUCCESS_SEND_THANKS_TEXT.get(),
                          name),
                 formatText(text::RESULT_GET_VINCLA_POINT_TEXT.get(), withoutTags(name), points)},
        .buttons = {Popup::ok(std::move(ok))}};
}
