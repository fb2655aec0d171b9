/*
 * Builds what the player is told about fights of his crews that took place or were settled without
 * him: a counting film for the present phase, popups for an earlier phase and for a fight that he
 * left. Each function only turns the given figures into content and returns it; nothing is kept
 * between calls, and showing it is up to the caller. Both popups pad their amounts through
 * amountLine and set their texts in a column through onBlack, whereas the film hands finished
 * labels to named parts of a layout file.
 */
#include "scenes/arena/DefencePopups.h"

#include <algorithm>

#include "framework/core/TextFormat.h"
#include "framework/core/TextTools.h"
#include "framework/core/Utf8.h"
#include "text/zurovez_eraro_top.h"
#include "ui/arena/OpponentPlate.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/zurovez_eraro_top.h"
#include "ui/popup/Popup.h"
#include "ui/richtext/RZTextArea.h"
#include "ui/richtext/RZTextParser.h"
#include "ui/util/InfoColumn.h"

using UtilityForKorvel::integerToZenkakuString;

namespace layout = rzlayout::zurovez_eraro_top;
namespace text = rzresource::zurovez_eraro_top;

namespace {

// The shorter number gets blanks before it, so that both end alike.
std::string amountLine(const rzresource::StringResource& words, int amount, int other) {
    // Widths are counted in characters, not bytes, because full-width digits take several bytes
    // each in UTF-8. With texts of two and four characters, the shorter one has width 2 and widest
    // 4 and gets two paddings; the longer one gets none.
    const std::string number = signedFullWidth(amount);
    const size_t width = utf8Length(number);
    const size_t widest = std::max(width, utf8Length(signedFullWidth(other)));
    std::string blanks;
    for (size_t i = width; i < widest; ++i) {
        blanks += text::PADDING_STR.get();
    }
    // The blanks go in as a value of their own, so the resource text must have places for two
    // values, the blanks first.
    return formatText(words.get(), blanks, number);
}

// What came of it stands on a black ground, with the given room below each text.
PopupRow onBlack(const std::vector<std::pair<std::string, float>>& texts) {
    constexpr float kWidth = 250;
    constexpr float kMargin = 16;
    InfoColumn column(kWidth);
    column.addGap(kMargin);
    for (const auto& [text, gap] : texts) {
        // An empty text drops out together with its gap, so a caller can pass "" for a line that
        // does not apply without leaving a hole.
        if (!text.empty()) {
            column.addNode(RZTextArea::createTextAreaAutoResizeHeight(
                               text, kWidth,
                               {.pattern = FontCodes::FONT_PATTERN_12,
                                .alignment = FontCodes::FONT_ALIGNMENT_CENTER,
                                .breakType = RZTextParser::getCurrentLanguageAutoLineBreakType()}),
                           gap);
        }
    }
    return PopupRow::onBlack({column.build()});
}

}  // namespace

ResultFilm::Content DefencePopups::createFilm(const ArenaDefences& defences) {
    // Held at its right end, so that more digits grow to the left; the gains below are held at the
    // left and grow to the right.
    const auto number = [](int value) {
        RZLabelAtlas* const label = RZLabelAtlas::create(
            std::to_string(value), RZLabelAtlas::FONT_TYPE_TRAIL_BATTLEINFO_ACCORDION_LV_NUM);
        label->setAnchorPoint({1, 0.5f});
        return label;
    };
    const auto gain = [](int value) {
        RZLabelTTF* const label =
            RZLabelTTF::createWithColor(integerToZenkakuString(value), RZLabelTTF::FONT_PATTERN_11,
                                        RZLabelTTF::FONT_COLOR_YELLOW);
        label->setAnchorPoint({0, 0.5f});
        return label;
    };
    constexpr const char* kMark = "count_on";
    RZCommonButton* const button = RZCommonButton::createMediumButton(
        text::DEFENSE_SUCCESS_POPUP_BUTTON, RZCommonButton::BUTTON_BROWN,
        RZCommonButton::FONT_COLOR_NORMAL, &layout::DEFENSE_SUCCESS_POPUP_BUTTON);
    return {.file = layout::DEFENSE_SUCCESS_POPUP.getFilename(),
            .guests = {{.part = "bouei_count", .node = number(defences.fights), .mark = kMark},
                       {.part = "bouei_rate", .node = number(defences.winRate), .mark = kMark},
                       {.part = "bouei_success", .node = number(defences.wins), .mark = kMark},
                       {.part = "kaizoku_pt", .node = gain(defences.points), .mark = kMark},
                       {.part = "kaizoku_medal", .node = gain(defences.tickets), .mark = kMark}},
            .button = button,
            .buttonMark = kMark};
}

// Each amount is passed to amountLine with the other as its partner, so both lines are padded to
// the same width. When isOutOfPeriod is false, the line about it is empty and onBlack skips it
// with its gap of 16.
Popup DefencePopups::createForPast(const ArenaDefences& defences, std::function<void()> closed) {
    return {.title = text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_1,
            .rows = {onBlack(
                {{formatText(text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_2_1.get(),
                             integerToZenkakuString(defences.fights),
                             integerToZenkakuString(defences.winRate)),
                  16},
                 {formatText(text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_2_2.get(),
                             integerToZenkakuString(defences.wins)),
                  24},
                 {amountLine(text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_3, defences.points,
                             defences.tickets),
                  4},
                 {amountLine(text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_4, defences.tickets,
                             defences.points),
                  16},
                 {defences.isOutOfPeriod ? text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_7.get() : "", 16},
                 {text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_5, 16},
                 {text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_6, 16}})},
            .buttons = {{text::DEFENSE_SUCCESS_POPUP_BUTTON, std::move(closed)}}};
}

Popup DefencePopups::createForLoss(const Settlement& settlement, bool isOfPresentPhase,
                                   std::function<void()> closed) {
    // Zero tickets appear as an amount only in the present phase; for an earlier one a sentence
    // takes their place. An amount other than zero, even a negative one, gets the amount line in
    // both cases.
    const std::string tickets = isOfPresentPhase || settlement.tickets != 0
                                    ? amountLine(text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_4,
                                                 settlement.tickets, settlement.points)
                                    : text::LOSE_UNFINISHED_POPUP_NO_TICKET.get();
    Popup popup{.rows = {{isOfPresentPhase ? text::LOSE_UNFINISHED_POPUP_1_CURRENT
                                           : text::LOSE_UNFINISHED_POPUP_1_PAST,
                          FontCodes::FONT_PATTERN_16_B}}};
    std::vector<std::pair<std::string, float>> texts;
    if (isOfPresentPhase) {
        texts = {{amountLine(text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_3, settlement.points,
                             settlement.tickets),
                  4},
                 {tickets, 16}};
    } else {
        texts = {{tickets, 16}, {text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_8, 16}};
    }
    // Only tickets above zero bring the extra line and the button that the popup for a past phase
    // has; zero or less ends in a plain OK. The callback is moved in one branch or the other, so
    // it must not be used after this.
    if (settlement.tickets > 0) {
        texts.emplace_back(text::DEFENSE_SUCCESS_PAST_PHASE_POPUP_6, 16);
        popup.buttons = {{text::DEFENSE_SUCCESS_POPUP_BUTTON, std::move(closed)}};
    } else {
        popup.buttons = {Popup::ok(std::move(closed))};
    }
    popup.add({onBlack(texts)});
    return popup;
}
