#include "scenes/raid/RaidPopups.h"

#include <algorithm>
#include <cmath>

#include "data/event/EventCharacterBoosts.h"
#include "data/shop/HeldTickets.h"
#include "db/models/master/raid/MstVinclaRankModel.h"
#include "engine/ColorLayer.h"
#include "engine/NineSlice.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/raid/BossSigns.h"
#include "scenes/raid/PopupColumn.h"
#include "scenes/raid/RaidRules.h"
#include "text/TaggedName.h"
#include "text/common.h"
#include "text/vinclabattle_areaselect.h"
#include "text/vinclabattle_rescue_list.h"
#include "text/vinclabattle_thanks.h"
#include "ui/animation/RZSSPlayer.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/vinclabattle_areaselect.h"
#include "ui/layout/vinclabattle_rescue_list.h"
#include "ui/layout/vinclabattle_thanks.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/util/NodeTree.h"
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

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

RZPopupWindow* begin(float width = RZPopupWindow::DEFAULT_WIDTH) {
    return RZPopupWindow::createMessagePopup(kPriority, {width, 0});
}

RZPopupWindow* finish(RZPopupWindow* popup) {
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}

RZTextArea* createText(const std::string& line, float width, FontCodes::FONT_PATTERN pattern,
                       FontCodes::FONT_ALIGNMENT alignment = FontCodes::FONT_ALIGNMENT_CENTER) {
    return RZTextArea::createTextAreaAutoResizeHeight(
        line, width, {.pattern = pattern, .alignment = alignment, .lineSpace = 4});
}

// ---- whom the raid makes stronger ----

Node* createBoostGroup(const EventCharacterBoosts::Boost& boost) {
    constexpr float kWidth = 250;
    constexpr float kStep = 48;
    constexpr size_t kInRow = 5;
    const size_t rows = (boost.characterIds.size() + kInRow - 1) / kInRow;
    RZTextArea* description =
        createText(boost.description, kWidth - 10, FontCodes::FONT_PATTERN_10);
    const float icons = kStep * static_cast<float>(rows);
    const float height = icons + description->getContentSize().height + 10;
    Node* group = Node::create();
    group->setContentSize({kWidth, height});
    if (auto* ground =
            engine::NineSlice::create("vinclabattle_info_chara_bg.png", {}, {1, 1, 7, 6})) {
        ground->setContentSize({kWidth, height});
        ground->setPosition({kWidth / 2, height / 2});
        group->addChild(ground);
    }
    description->setPosition({kWidth / 2, height - 5 - description->getContentSize().height / 2});
    group->addChild(description);
    size_t place = 0;
    for (const int64_t id : boost.characterIds) {
        Sprite* icon = safeCreateForCCSprite(
            UtilityForCharacter::getCharacterIconFilename(static_cast<int>(id)));
        icon->setScale(0.78f);
        icon->setPosition({kStep * (static_cast<float>(place % kInRow) + 0.5f) + 5,
                           icons - kStep * (static_cast<float>(place / kInRow) + 0.5f) + 3});
        group->addChild(icon);
        ++place;
    }
    return group;
}

// ---- what skips bring ----

struct Piece {
    std::string picture;
    int quantity = 1;
};

std::vector<Piece> listPieces(const RaidRequests::Loot& loot) {
    using namespace QuestResult;
    std::vector<Piece> pieces;
    const auto contentOf = [](const DropItem& drop) {
        return RewardContent{.type = ServerObject(drop.json).text("content_type"),
                             .id = drop.getItemId()};
    };
    constexpr DROP_ITEM_TYPE kFirst[] = {DROP_RAID_BOSS_TICKET, DROP_RAID_GACHA_TICKET,
                                         DROP_RAID_PROOF};
    for (const DROP_ITEM_TYPE type : kFirst) {
        Piece sum{.quantity = 0};
        for (const DropItem& drop : loot.drops) {
            if (drop.type == type) {
                sum = {contentOf(drop).getIconFilename(), sum.quantity + drop.getItemQuantity()};
            }
        }
        if (sum.quantity > 0) {
            pieces.push_back(sum);
        }
    }
    for (const DropItem& drop : loot.drops) {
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
    if (icon->getContentSize().width > 0) {
        icon->setScale(kSide / icon->getContentSize().width);
    }
    holder->addChild(icon);
    if (piece.quantity > 1) {
        if (auto* count = RZLabelAtlas::create(formatText("*%d", piece.quantity),
                                               RZLabelAtlas::FONT_TYPE_NUMBER_16)) {
            count->setAnchorPoint({1, 0});
            count->setPosition({kSide / 2, -kSide / 2});
            holder->addChild(count, 1);
        }
    }
    return holder;
}

Node* createPlate(const rzlayout::Layout& picture, const std::string& line,
                  FontCodes::FONT_PATTERN pattern) {
    Sprite* plate = safeCreateForCCSprite(picture.getFilename());
    RZLabelTTF* label = RZLabelTTF::createNormalFont(line, pattern);
    label->setPosition(UtilityForKorvel::getNodeCenter(plate->getContentSize()));
    plate->addChild(label);
    return plate;
}

}  // namespace

RZPopupWindow* RaidPopups::createNotice(const std::string& line, const Tap& ok) {
    RZPopupWindow* popup = begin();
    popup->addYesButton(ok);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(line);
    return finish(popup);
}

RZPopupWindow* RaidPopups::createNews(const std::string& line, const Tap& ok) {
    RZPopupWindow* popup = createNotice(line, ok);
    popup->addTitle(text::ASK);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* RaidPopups::createQuestion(const std::string& line, const Answer& first,
                                          const Answer& second) {
    RZPopupWindow* popup = begin();
    popup->addTwoButton(first.label, first.tap, second.label, second.tap);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(line);
    return finish(popup);
}

RZPopupWindow* RaidPopups::createBoosts(const Tap& close) {
    constexpr float kWidth = 290;
    RZPopupWindow* popup = begin(kWidth);
    popup->addYesButton(close);
    popup->addHeight(8);
    PopupColumn column(260);
    for (const auto& boost : EventCharacterBoosts::getRaidBoosts()) {
        if (!boost.characterIds.empty()) {
            column.add(createBoostGroup(boost));
        }
    }
    column.addTo(popup, 250);
    popup->addItem(safeCreateForCCSprite("vinclabattle_info_title_02.png"));
    popup->addHeight(8);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* RaidPopups::createSkips(const Skips& skips, const Tap& close) {
    RZPopupWindow* popup = begin();
    popup->addButton(text::QUEST_SKILL_CLOSE, close);
    popup->addHeight(RZPopupWindow::MARGIN);
    const auto offer = [&](int count, const std::string& label, const std::string& description) {
        popup->addTextArea(description);
        popup->addHeight(4);
        popup->addButton(
            label, [count, chosen = skips.chosen] { chosen(count); }, engine::Node::kNoTag,
            RZCommonButton::BUTTON_LARGE);
        popup->addHeight(RZPopupWindow::MARGIN);
    };
    // The text tells of a quest that costs 1.
    const auto costOf = [&skips](int count) {
        std::string line = text::QUEST_SKILL_USEONE_DESCRIPTION;
        if (const size_t digit = line.find('1'); digit != std::string::npos) {
            line.replace(digit, 1, std::to_string(skips.cost * count));
        }
        return line;
    };
    if (skips.most > 1) {
        offer(skips.most, formatText(text::QUEST_SKILL_USEALL_BUTTON.get(), skips.most),
              costOf(skips.most));
    }
    offer(1, text::QUEST_SKILL_USEONE_BUTTON, costOf(1));
    popup->addTitle(text::QUEST_SKILL_TITLE);
    popup->addHeight(8);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* RaidPopups::createLoot(const RaidRequests::Loot& loot, const Tap& close) {
    constexpr size_t kInRow = 5;
    constexpr float kStep = 52;
    constexpr float kShown = 170;
    RZPopupWindow* popup = begin();
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    const std::vector<Piece> pieces = listPieces(loot);
    const size_t rows = (pieces.size() + kInRow - 1) / kInRow;
    const float height = std::max(kShown, kStep * static_cast<float>(rows) + 8);
    auto* grid = engine::ColorLayer::create({0, 0, 0, 255}, {272, height});
    grid->setAnchorIgnored(false);
    for (size_t i = 0; i < pieces.size(); ++i) {
        Node* piece = createPiece(pieces[i]);
        piece->setPosition({kStep * (static_cast<float>(i % kInRow) + 0.5f) + 6,
                            height - kStep * (static_cast<float>(i / kInRow) + 0.5f) - 4});
        grid->addChild(piece);
    }
    PopupColumn::addScrolled(popup, grid, kShown);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    if (RZSSPlayer* banner = RZSSPlayer::create("vinclabattle_reward_get_anim.ssd", 1)) {
        banner->setPosition(
            {popup->getContentSize().width / 2, popup->getContentSize().height + 14});
        popup->addChild(banner, 5);
    }
    return popup;
}

// ---- turbos -------------------------------------------------------------------------------------

RZPopupWindow* RaidPopups::createTurbo(const Quest::RaidBoss& boss, int levels, const Turbo& taps) {
    constexpr const char* kAttributes[] = {"power", "technical", "speed", "heart", "intellect"};
    RZPopupWindow* popup = begin();
    popup->addYesNoButton(taps.yes, taps.no);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(text::LVTURBO_MEDI_LISTEN_DESC, FontCodes::FONT_COLOR_RED,
                       FontCodes::FONT_PATTERN_11);
    popup->addHeight(10);
    popup->addTextArea(text::LVTURBO_MEDI_LISTEN);
    popup->addHeight(RZPopupWindow::MARGIN);

    Sprite* band = safeCreateForCCSprite("vinclabattle_turbo_dialog_area_02.png");
    const float middle = band->getContentSize().width / 2;
    const auto put = [](Node* parent, Node* part, const Point& place, const Point& anchor) {
        part->setAnchorPoint(anchor);
        part->setPosition(place);
        parent->addChild(part);
        return part;
    };
    if (auto* now =
            RZLabelAtlas::create(std::to_string(boss.level), RZLabelAtlas::FONT_TYPE_NUMBER_20)) {
        put(band, now, {middle - 16, 7}, {1, 0});
        put(band, safeCreateForCCSprite("vinclabattle_turbo_dialog_txt_lv.png"),
            {middle - 18 - now->getContentSize().width, 8}, {1, 0});
    }
    Node* raised = BossSigns::createLevel(boss.level + levels, true, false);
    put(band, raised, {middle + 16, 0}, {0, 0});
    const auto emblem = static_cast<size_t>(boss.trademarkAfterLevelUp - 1);
    if (emblem < std::size(kAttributes)) {
        Node* sign =
            safeCreateForCCSprite(formatText("filter_attribute_%s.png", kAttributes[emblem]));
        sign->setScale(0.75f);
        put(band, sign, {middle + 20 + raised->getContentSize().width, 1.5f}, {0, 0});
    }
    popup->addItem(band);
    popup->addHeight(4);

    Sprite* box = safeCreateForCCSprite("vinclabattle_turbo_dialog_area_01.png");
    const engine::Size size = box->getContentSize();
    put(box, safeCreateForCCSprite("item_t_vincla_turbo.png"), {32, 34}, {0.5f, 0.5f});
    put(box,
        createText(formatText(text::LVTURBO_MEDI_DESC.get(), levels), 170,
                   FontCodes::FONT_PATTERN_11, FontCodes::FONT_ALIGNMENT_LEFT),
        {155, 42}, {0.5f, 0.5f});
    put(box, RZLabelTTF::createNormalFont(text::LVTURBO_MEDI_TITLE, FontCodes::FONT_PATTERN_12),
        {size.width / 2, 80}, {0.5f, 0.5f});
    if (auto* owned = RZLabelAtlas::create(
            std::to_string(std::min<int64_t>(HeldTickets::raidLevelUps().count(), 999)),
            RZLabelAtlas::FONT_TYPE_QUEST_TURN_MISSION_20)) {
        put(box, owned, {size.width - 8, 8.5f}, {1, 0});
    }
    auto* help = RZMenuItemSprite::create(safeCreateForCCSprite("common_btn_help_small.png"));
    help->enableTapAnimation();
    help->setCallback(taps.help);
    help->setPosition({size.width - 22, 78});
    RZMenu* menu = RZMenu::createWithItem(help);
    menu->setPosition({0, 0});
    menu->setTouchPriority(kPriority);
    box->addChild(menu);
    popup->addItem(box);
    popup->addHeight(12);
    popup->resizeHeight();
    return popup;
}

// ---- bonds --------------------------------------------------------------------------------------

RZPopupWindow* RaidPopups::createBondEffects(const RaidBond& bond, const Tap& close) {
    using namespace rzlayout::vinclabattle_rescue_list;
    constexpr float kWidth = 230;
    constexpr int kRanks = 3;
    RZPopupWindow* popup = begin(290);
    popup->addYesButton(close);
    popup->addHeight(RZPopupWindow::MARGIN);
    PopupColumn column(260);
    column.add(createPlate(LIST_ITEM_SUPPORT_RANK_NOW_LABEL,
                           formatText(bonds::RANK_LIST_NOW_LABEL.get(), std::max(bond.rank, 0)),
                           FontCodes::FONT_PATTERN_10),
               10);
    RZTextArea* now =
        createText(MstVinclaRankModel::getVinclaRankBuffDescription(bond.rank), kWidth - 15,
                   FontCodes::FONT_PATTERN_11, FontCodes::FONT_ALIGNMENT_LEFT);
    const engine::Size box{kWidth, now->getContentSize().height + 24};
    Node* effect = Node::create();
    effect->setContentSize(box);
    if (auto* ground = engine::NineSlice::create(LIST_ITEM_SUPPORT_RANK_NOW_BG.getFilename())) {
        ground->setContentSize(box);
        ground->setPosition(UtilityForKorvel::getNodeCenter(box));
        effect->addChild(ground);
    }
    now->setPosition(UtilityForKorvel::getNodeCenter(box));
    effect->addChild(now, 1);
    column.add(effect);
    const int missing = MstVinclaRankModel::getVinclaRankMinPoint(bond.rank + 1) - bond.points;
    if (missing >= 1) {
        column.add(createText(formatText(bonds::RESCUE_LIST_VINCLA_POINT.get(), missing), kWidth,
                              FontCodes::FONT_PATTERN_11));
    }
    column.add(createPlate(LIST_ITEM_SUPPORT_RANK_LIST_LABEL, bonds::RANK_LIST_LABEL,
                           FontCodes::FONT_PATTERN_11));
    for (int rank = 1; rank <= kRanks; ++rank) {
        column.add(
            safeCreateForCCSprite(formatText(LIST_ITEM_SUPPORT_RANK_LIST.getFilename(), rank)));
        column.add(createText(MstVinclaRankModel::getVinclaRankBuffDescription(rank), kWidth,
                              FontCodes::FONT_PATTERN_11, FontCodes::FONT_ALIGNMENT_LEFT),
                   12);
    }
    column.addTo(popup, 250);
    popup->addHeight(RZPopupWindow::MARGIN);
    Sprite* title = safeCreateForCCSprite(LIST_ITEM_SUPPORT_POPUP_TITLE.getFilename());
    const engine::Size plate = title->getContentSize();
    RZTextArea* words = createText(withName(bonds::RANK_LIST_WITH_USER.get(), bond.nickname),
                                   plate.width, FontCodes::FONT_PATTERN_12);
    words->setPosition(UtilityForKorvel::getNodeCenter(plate));
    title->addChild(words);
    popup->addItem(title);
    return finish(popup);
}

// ---- thanks -------------------------------------------------------------------------------------

Node* RaidPopups::createThanks(const std::string& name, int points, const Tap& ok) {
    using namespace rzlayout::vinclabattle_thanks;
    namespace thanks = rzresource::vinclabattle_thanks;
    Sprite* card = safeCreateForCCSprite(POPUP_BG.getFilename());
    card->addChild(UtilityForLayout::createSpriteFromRZLayout(THANKS_TITLE_IMAGE));
    if (RZSSPlayer* player = RZSSPlayer::create(THANKS_SSD.getFilename(), 1)) {
        player->setPosition(THANKS_SSD.getPoint());
        card->addChild(player);
    }
    BossSigns::addLine(card, withName(thanks::RECIEVE_THANKS_TEXT.get(), name),
                       RECIEVE_THANKS_TEXT);
    BossSigns::addLine(card,
                       formatText(thanks::RECIEVE_POINT_TEXT.get(), withoutTags(name), points),
                       RECIEVE_POINT_TEXT);
    RZCommonButton* button = RZPopupWindow::createButton(rzresource::common::OK_STR, ok);
    button->setPosition(OK_BUTTON.getPoint());
    card->addChild(UtilityForLayout::packageCommonButton(button, kPriority), 4);
    return card;
}

RZPopupWindow* RaidPopups::createThanksSent(const std::string& name, int points, const Tap& ok) {
    RZPopupWindow* popup = begin();
    popup->addYesButton(ok);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(
        formatText(text::RESULT_GET_VINCLA_POINT_TEXT.get(), withoutTags(name), points));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(
        withName(rzresource::vinclabattle_thanks::RESULT_SUCCESS_SEND_THANKS_TEXT.get(), name));
    return finish(popup);
}
