/*
 * Builds the popups that warn about the player's crews: costs over the limit, characters in
 * several crews, and the loss of a stored crew. Four functions fill an RZPopupWindow step by step
 * and return it with the caller's actions on its buttons. The last one only describes its popup as
 * a Popup value. Texts are picked from tables, by bit for the kinds of crews and by index for the
 * reasons of a loss.
 */
#include "ui/popup/DeckWarningPopups.h"

#include "engine/ColorLayer.h"
#include "text/common.h"
#include "text/deck_edit.h"
#include "text/deck_edit_log.h"
#include "text/evolution_confirm.h"
#include "text/reinforce_confirm.h"
#include "text/zurovez_eraro_deck_edit.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/RZPopupWindow.h"

using engine::Node;
namespace texts = rzresource::zurovez_eraro_deck_edit;

namespace {

constexpr float kBodyWidth = 250;

Node* createText(const std::string& text, FontCodes::FONT_COLOR color, float width) {
    return RZTextArea::createTextAreaAutoResizeHeight(
        text, width, {.color = color, .alignment = FontCodes::FONT_ALIGNMENT_CENTER});
}

// Texts below each other on black.
Node* createBody(const std::vector<Node*>& rows) {
    // Stands above the first row, between rows and below the last. Rows of 40 and 20 make a height
    // of 15 + 55 + 35 = 105.
    constexpr float kGap = 15;
    float height = kGap;
    for (const Node* row : rows) {
        height += row->getContentSize().height + kGap;
    }
    auto* body = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, {kBodyWidth, height});
    // From here on, height is the upper edge of the space still free. With rows of 40 and 20, the
    // first has its top at 90 and its foot at 50; height falls to 50, so the second reaches from
    // 35 down to 15, which leaves the last gap.
    for (Node* row : rows) {
        // Top centre, so that the position below is the row's upper edge, whatever its height.
        row->setAnchorPoint({0.5f, 1});
        row->setPosition({kBodyWidth / 2, height - kGap});
        body->addChild(row);
        height -= row->getContentSize().height + kGap;
    }
    return body;
}

}  // namespace

RZPopupWindow* UtilityForPopup::createZurovezEraroDeckCostOverConfirmPopup(
    int kinds, const TapAction& yesAction, const TapAction& noAction, int priority) {
    // Accepts 1 to 255, which is any mix of the known bits. Zero, negative numbers and higher bits
    // give null.
    if (kinds <= 0 || kinds > DECK_COST_OVER_ALL) {
        return nullptr;
    }
    // The order here is the order of the lines in the popup, not that of the bits: the map game
    // (8) comes before the arena attack (2). A new kind needs a line here and a place in
    // DECK_COST_OVER_ALL, or it is refused above.
    static constexpr struct {
        DECK_COST_OVER kind;
        const rzresource::StringResource& name;
    } kNames[] = {
        {DECK_COST_OVER_NORMAL, texts::COST_OVER_CONFIRM_POPUP_DECK},
        {DECK_COST_OVER_MAP_GAME, texts::COST_OVER_CONFIRM_POPUP_MAPGAME_DECK},
        {DECK_COST_OVER_ARENA_ATTACK, texts::COST_OVER_CONFIRM_POPUP_PA_ATK_DECK},
        {DECK_COST_OVER_ARENA_DEFENCE, texts::COST_OVER_CONFIRM_POPUP_PA_DEF_DECK},
        {DECK_COST_OVER_GRAND_PARTY, texts::COST_OVER_CONFIRM_POPUP_PA_GP_DECK},
        {DECK_COST_OVER_ALLIANCE_ARENA, texts::COST_OVER_CONFIRM_POPUP_AR_DECK},
        {DECK_COST_OVER_ALLIANCE_RAID, texts::COST_OVER_CONFIRM_POPUP_VINCLA_DECK},
        {DECK_COST_OVER_MULTI_QUEST, texts::COST_OVER_CONFIRM_POPUP_MULTI_QUEST_DECK},
    };
    std::string names;
    for (const auto& [kind, name] : kNames) {
        // Kinds of 5 are 1 and 4, so the names of the normal and the defending crew are listed.
        // The line break goes before each name but the first, so there is none at the end.
        if (kinds & kind) {
            names += (names.empty() ? "" : "\n") + std::string(name);
        }
    }
    RZLabelTTF* list = RZLabelTTF::createNormalFont(names, FontCodes::FONT_PATTERN_12);
    // Only the lines within the list start at the left; createBody still centres the list as a
    // whole.
    list->setAlignment(engine::TextAlignment::Left);
    std::vector<Node*> rows{
        createText(texts::COST_OVER_CONFIRM_POPUP_DESC, FontCodes::FONT_COLOR_NORMAL, kBodyWidth),
        list};
    // One of the two bits is enough, and with both the caution still comes once. Kinds of 5
    // contain the 4 and get it, kinds of 3 don't.
    if (kinds & (DECK_COST_OVER_ARENA_DEFENCE | DECK_COST_OVER_GRAND_PARTY)) {
        rows.push_back(createText(texts::COST_OVER_CONFIRM_POPUP_PA_DEF_DECK_CAUTION,
                                  FontCodes::FONT_COLOR_RED, kBodyWidth));
    }
    // The order of the add calls sets the layout, here and in the functions below: buttons first,
    // the title last. resizeHeight comes after them all, so that it counts each item; add new ones
    // before it.
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesNoButton(yesAction, noAction);
    popup->addHeight(12);
    popup->addItem(createBody(rows));
    popup->addHeight(8);
    popup->addLabel(texts::ALERT_TITLE, FontCodes::FONT_COLOR_RED, FontCodes::FONT_PATTERN_16);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* UtilityForPopup::createZurovezEraroDeckCostOverPopup(const TapAction& editAction,
                                                                    const TapAction& closeAction,
                                                                    int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addTwoButton(texts::COST_OVER_POPUP_EDIT_BTN, editAction,
                        texts::COST_OVER_POPUP_CLOSE_BTN, closeAction);
    popup->addHeight(12);
    // A body with a single row is 30 higher than its text, a gap above and one below.
    popup->addItem(createBody(
        {createText(texts::COST_OVER_POPUP_DESC, FontCodes::FONT_COLOR_NORMAL, kBodyWidth)}));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addLabel(texts::COST_OVER_POPUP_TITLE, FontCodes::FONT_COLOR_NORMAL,
                    FontCodes::FONT_PATTERN_16);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* UtilityForPopup::createZurovezEraroDeffenceDeckCostOverPopup(
    const TapAction& okAction, int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesButton(okAction);
    popup->addHeight(8);
    popup->addTextArea(texts::DEFENSE_COST_OVER_POPUP_DESC);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* UtilityForPopup::createMapGameDeckDuplicationErrorPopup(
    const std::vector<int>& characterIds, const TapAction& yesAction, const TapAction& noAction,
    int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addTwoButton(rzresource::common::YES_STR, yesAction, rzresource::common::NO_STR,
                        noAction);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(rzresource::deck_edit::DUPLICATION_IN_DECK);
    popup->addHeight(RZPopupWindow::MARGIN);
    RZPopupWindow::Items icons;
    // The icons keep the order of the ids, and an id that is listed twice gets two icons.
    for (const int id : characterIds) {
        icons.push_back(UtilityForCharacter::createNormalCharacterIconSprite(id));
    }
    popup->addCharacterIconScrollView(icons);
    popup->addTitle(rzresource::deck_edit::ALERT, FontCodes::FONT_COLOR_RED);
    popup->resizeHeight();
    return popup;
}

// Shows nothing itself. The caller gets a description, which can still be changed before it is
// shown, as the labels are below.
Popup UtilityForPopup::createStoredCrewWarning(StoredCrewLoss loss, std::function<void()> yes,
                                               std::function<void()> no) {
    using namespace rzresource::deck_edit_log;
    // Must have one line for each StoredCrewLoss, in the order of the enum, because the value
    // serves as index: Sale is 1 and takes the second line. A reason added in the middle of the
    // enum needs its line at the same place.
    static constexpr struct {
        const rzresource::StringResource& warning;
        const rzresource::StringResource& question;
    } kTexts[] = {
        {DECK_LOG_CHARA_DELETE_ALERT_REINFORCE, DECK_LOG_CHARA_DELETE_CONFIRM_REINFORCE},
        {DECK_LOG_CHARA_DELETE_ALERT_SELL, DECK_LOG_CHARA_DELETE_CONFIRM_SELL},
        {DECK_LOG_CHARA_DELETE_ALERT_EXCHANGE, DECK_LOG_CHARA_DELETE_CONFIRM_EXCHANGE},
        {DECK_LOG_CHARA_DELETE_ALERT_EVOLUTION, rzresource::evolution_confirm::EVOLUTION_WARNING_1},
    };
    const auto& [warning, question] = kTexts[static_cast<size_t>(loss)];
    Popup popup{.title = rzresource::reinforce_confirm::ALERT,
                .isWarning = true,
                .rows = {RZPopupWindow::MARGIN, warning, PopupRow::red(question)},
                .buttons = {Popup::yes(std::move(yes)), Popup::no(std::move(no))}};
    // Relies on the order of the buttons above, yes at 0 and no at 1. Only the labels change here;
    // the actions stay with their buttons.
    if (loss == StoredCrewLoss::PowerUp) {
        popup.buttons[0].label = rzresource::common::OK_STR;
        popup.buttons[1].label = rzresource::common::CANCEL_STR;
    }
    return popup;
}
