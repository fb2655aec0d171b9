/*
 * Builds the popups of a battle: continuing, the way to the jewel shop, giving up, retiring, a
 * lost partner, skipping a turn in a shared battle, and tips. The public create functions put
 * together a new window and return it; showing it is left to the caller, whose actions are tied to
 * the buttons. The windows start with height 0 and are filled from the bottom up, buttons first
 * and title last, so the order of the calls is the layout read from below. resizeHeight() has to
 * come at the end, when the contents are known.
 */
#include "battle/menus/BattlePopups.h"

#include <cstdlib>

#include "battle/actors/Battle.h"
#include "battle/menus/Tips.h"
#include "data/tutorial/TutorialProgress.h"
#include "data/user/UserDataManager.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/Log.h"
#include "framework/core/TextFormat.h"
#include "text/TaggedName.h"
#include "text/quest.h"
#include "text/quest_global.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/quest_ui.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/scroll/LTScrollView.h"
#include "ui/util/ScreenGeometry.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/util/UtilityForList.h"
#include "ui/widgets/RZPopupBoxSprite.h"
#include "ui/widgets/RZPopupWindow.h"

namespace Quest {
namespace {

using namespace rzresource::quest;
using Color = FontCodes;

constexpr engine::Size kSize{303, 0};
constexpr engine::Color4 kBoxColor{0, 0, 0, 102};
constexpr float kBoxWidth = 247;
constexpr int kPriority = -127;

RZPopupWindow* createFrame(const engine::Point& center) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kPriority, kSize);
    popup->setPosition(center);
    return popup;
}

// Last step for a window with a text title: what is added later isn't counted in the height
// settled here.
void finish(RZPopupWindow& popup, const std::string& title) {
    popup.addTitle(title);
    popup.resizeHeight();
}

// On a board the crew falls back by a lap, too.
engine::Node* createLossBox(const Battle& battle) {
    constexpr float kLine = 16;
    const bool losesLap = battle.quest.mapGameLapLevel > 0;
    // Three lines need 60; the lap adds one line of 16 and makes it 76.
    auto* box = engine::ColorLayer::create(kBoxColor, {kBoxWidth, losesLap ? 60 + kLine : 60});
    float y = 12;
    const auto add = [&](const std::string& text, Color::FONT_COLOR color) {
        auto* label = RZLabelTTF::createWithColor(text, FontCodes::FONT_PATTERN_12, color);
        label->setPosition({kBoxWidth / 2, y});
        box->addChild(label);
        y += kLine;
    };
    // From the lowest line on.
    if (losesLap) {
        // Takes the lowest place, at 12, and so moves the other three up to 28, 44 and 60.
        add(MAPGAME_LAPLEVEL_WORNING, Color::FONT_COLOR_YELLOW);
    }
    add(OBTAINED_WILL_BE_LOST_1, Color::FONT_COLOR_RED);
    add(OBTAINED_WILL_BE_LOST_2, Color::FONT_COLOR_RED);
    add(OBTAINED_WILL_BE_LOST_3, Color::FONT_COLOR_RED);
    return box;
}

// What the crew has found so far; nothing when it has found nothing.
void addTreasure(RZPopupWindow& popup, const std::vector<GatheredItem>& items) {
    if (items.empty()) {
        return;
    }
    constexpr float kStep = 25;
    auto* strip = engine::ColorLayer::create(kBoxColor, {263, 68});
    auto* label = RZLabelTTF::createNormalFont(POSSESSING_TREASURE, FontCodes::FONT_PATTERN_12);
    label->setPosition({131.5f, 52});
    strip->addChild(label);
    float x = 20;
    // The centres lie at 20, 45, 70 and so on; the tenth comes to 245 in a strip 263 wide.
    for (const GatheredItem& item : items) {
        // An item whose picture can't be made leaves its place empty, since the step is taken all
        // the same.
        if (engine::Sprite* picture = engine::Sprite::create(pictureOf(item))) {
            picture->setScale(item.type == DropKind::Wanted ? 0.6f : 0.5f);
            picture->setPosition({x, 24});
            strip->addChild(picture);
        }
        x += kStep;
    }
    popup.addHeight(RZPopupWindow::MARGIN);
    popup.addItem(strip);
}

std::string jewelsLeft() {
    const int jewels = UserDataManager::getInstance().createUserData().getMagicStone();
    // A negative count is shown as 0.
    return POSSESSION_JEWELS_1.get() + std::to_string(std::max(0, jewels)) +
           POSSESSION_JEWELS_2.get();
}

}  // namespace

std::string pictureOf(const GatheredItem& item) {
    constexpr int kLastRank = 4;
    switch (item.type) {
    case DropKind::Wanted:
        // Rarities 0 to 3 have pictures of their own; anything else, such as -1 or 7, takes number
        // 4.
        return "common_wanted_" +
               std::to_string(item.rarity >= 0 && item.rarity < kLastRank ? item.rarity
                                                                          : kLastRank) +
               ".png";
    case DropKind::WoodenChest: return "common_drop_t.png";
    case DropKind::GoldenChest: return "common_drop_tgold.png";
    case DropKind::RainbowChest: return "common_drop_trainbow.png";
    case DropKind::SilverChest: return "common_drop_tsilver.png";
    case DropKind::SecondRainbowChest: return "common_drop_trainbow_02.png";
    default:
        logMessage(LogLevel::Error, "BattlePopups", "no picture for a drop of kind %d",
                   static_cast<int>(item.type));
        return {};
    }
}

// From below: the buttons, the treasure if there is any, the jewels left, and the question. The
// jewels are counted when the window is built, so it doesn't follow a later change.
RZPopupWindow* createContinuePopup(const Battle& battle, const TapAction& yes,
                                   const TapAction& no) {
    RZPopupWindow* popup = createFrame({160, 165});
    popup->addYesNoButton(yes, no);
    addTreasure(*popup, battle.progress.items);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(jewelsLeft());
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(CONTINUE_1);
    popup->addLabel(CONTINUE_2);
    finish(*popup, ASK_CONTINUE);
    return popup;
}

// Goes under the same title as the question whether to continue, but has a single button and
// depends on nothing in the battle.
RZPopupWindow* createShopPopup(const TapAction& ok) {
    RZPopupWindow* popup = createFrame({160, 200});
    popup->addButton(OK, ok);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(GO_TO_JEWEL_SHOP_1);
    popup->addLabel(GO_TO_JEWEL_SHOP_2);
    finish(*popup, ASK_CONTINUE);
    return popup;
}

// Unlike the retire window it also lists the treasure found so far, between the buttons and the
// question.
RZPopupWindow* createGiveUpPopup(const Battle& battle, const TapAction& yes, const TapAction& no) {
    RZPopupWindow* popup = createFrame({160, 155});
    popup->addTwoButton(YES, yes, NO, no);
    addTreasure(*popup, battle.progress.items);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(ARE_YOU_SURE);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addItem(createLossBox(battle));
    finish(*popup, DO_YOU_GIVE_UP);
    return popup;
}

// The loss box is the one used for giving up, so the lap's line appears under the same condition;
// the treasure isn't listed.
RZPopupWindow* createRetirePopup(const Battle& battle, const TapAction& yes, const TapAction& no) {
    RZPopupWindow* popup = createFrame(UtilityForKorvel::getGameWindowCenter());
    popup->addYesNoButton(yes, no);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(DO_YOU_QUIT);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addItem(createLossBox(battle));
    finish(*popup, DO_YOU_QUIT_THIS_QUEST);
    return popup;
}

// Without a choice there is one button, the action for no goes unused, and another text is shown.
RZPopupWindow* createPartnerLostPopup(bool hasChoice, const TapAction& yes, const TapAction& no) {
    RZPopupWindow* popup = createFrame(UtilityForKorvel::getGameWindowCenter());
    if (hasChoice) {
        popup->addYesNoButton(yes, no);
    } else {
        popup->addYesButton(yes);
    }
    popup->addHeight(2 * RZPopupWindow::MARGIN);
    popup->addTextArea(hasChoice ? DO_PARTNER_GIVE_UP.get() : IS_PARTNER_GIVE_UP.get());
    popup->addHeight(2 * RZPopupWindow::MARGIN);
    // There is no title, so the height is settled here and not by finish().
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* createTurnSkipPopup(const Battle& battle, const TapAction& yes,
                                   const TapAction& no) {
    using namespace rzresource::quest_global;
    RZPopupWindow* popup = createFrame(UtilityForKorvel::getGameWindowCenter());
    popup->addYesNoButton(yes, no);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addSlideText(MULTI_SKIP_ATTENTION, 283, Color::FONT_COLOR_RED,
                        FontCodes::FONT_PATTERN_11);
    auto* box = engine::ColorLayer::create(kBoxColor, {kBoxWidth, 80});
    // The partner's name goes into the text and changes its length, so the area finds its own
    // height and is set by its middle at 40, half the box's 80.
    auto* text = RZTextArea::createTextAreaAutoResizeHeight(
        withName(MULTI_SKIP_TEXT.get(), battle.quest.multiBattleData.partnerNickname),
        kBoxWidth - 4,
        {.pattern = FontCodes::FONT_PATTERN_11, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
    text->setAnchorPoint({0.5f, 0.5f});
    text->setPosition({kBoxWidth / 2, 40});
    box->addChild(text);
    popup->addItem(box);
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    finish(*popup, MULTI_SKIP_TITLE);
    return popup;
}

// The window about the partner needs both a shared battle and a team without HP left; otherwise a
// common tip is shown.
RZPopupWindow* createDefeatTip(const Battle& battle, const TapAction& ok) {
    using namespace rzresource::quest_global;
    if (!battle.isCoop() || battle.field.status.teamHp > 0) {
        return createTipPopup(ok);
    }
    RZPopupWindow* popup = createFrame(UtilityForKorvel::getGameWindowCenter());
    popup->addYesButton(ok);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(MULTI_PARTNER_GAMEOVER_BODY.get());
    popup->addHeight(RZPopupWindow::MARGIN);
    finish(*popup, MULTI_PARTNER_GAMEOVER_TITLE);
    return popup;
}

RZPopupWindow* createTipPopup(const TapAction& ok) {
    const std::vector<Tip> tips = loadTips();
    // Without tips a window with just title and button still appears, so that ok can be reached.
    if (tips.empty()) {
        RZPopupWindow* popup = createFrame(UtilityForKorvel::getGameWindowCenter());
        popup->addYesButton(ok);
        popup->addHeight(RZPopupWindow::MARGIN);
        finish(*popup, ADVICE_FOR_QUEST);
        return popup;
    }
    // Beginners get those without pictures, which show what they haven't got yet.
    std::vector<const Tip*> fitting;
    for (const Tip& tip : tips) {
        if (tip.image.empty() || !TutorialProgress::isInTutorial()) {
            // Points into tips, which has to stay unchanged until the choice is made.
            fitting.push_back(&tip);
        }
    }
    const size_t pick = static_cast<size_t>(std::rand());
    // If a beginner finds no tip without a picture, any tip may come. The remainder keeps the
    // index in range: 17 with 5 tips takes index 2.
    const Tip& tip = fitting.empty() ? tips[pick % tips.size()] : *fitting[pick % fitting.size()];
    return createHintPopup(formatText(TIPS_TITLE_FORMAT.get(), tip.title.c_str()), tip.image,
                           tip.body, ok);
}

RZPopupWindow* createHintPopup(const std::string& title, const std::string& image,
                               const std::string& body, const TapAction& ok) {
    constexpr float kMaxHeight = 336;
    RZPopupWindow* popup = createFrame(UtilityForKorvel::getGameWindowCenter());
    popup->addYesButton(ok);
    popup->addHeight(RZPopupWindow::MARGIN);
    // The picture goes into the text as a tag, so it scrolls along with it.
    const std::string picture = image.empty() ? "" : "<img=" + image + ">";
    auto* box = RZPopupBoxSprite::create(picture + body, {249, 0},
                                         {.background = RZPopupBoxSprite::BROWN_WHITE_TEXT});
    // The box has to grow to its text before the view takes it over with its limit of 336.
    box->resizeHeightForLabel();
    box->addItem(RZLabelTTF::createNormalFont(title, FontCodes::FONT_PATTERN_14));
    LTScrollView* view = popup->buildScrollView(box, kMaxHeight);
    popup->addChild(view);
    UtilityForList::addVerticalScrollBar(popup, view);
    // The view was added as a plain child, so its height is counted by hand.
    popup->addHeight(static_cast<int>(view->getContentSize().height) + RZPopupWindow::MARGIN / 2);
    // A picture stands in place of the text title, so finish() isn't used and the height is
    // settled below.
    popup->addItem(UtilityForLayout::safeCreateForCCSprite(
        rzlayout::quest_ui::TIPS_TITLE_IMAGE.getFilename()));
    popup->addHeight(RZPopupWindow::MARGIN / 2);
    popup->resizeHeight();
    return popup;
}

}  // namespace Quest
