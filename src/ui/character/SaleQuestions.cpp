/*
 * Builds a chain of questions that must be agreed to before the caller's action runs: first about
 * characters in stored crews, then about valuable ones, then about the gains. ask() makes the
 * steps from last to first, since each is handed to the one before it as its "yes". A warning that
 * doesn't apply is skipped by calling the next step directly. The steps hold copies of the
 * entries, so they work on the list as it was when asked.
 */
#include "ui/character/SaleQuestions.h"

#include "data/character/CharacterSale.h"
#include "data/deck/StoredCrews.h"
#include "framework/core/TextFormat.h"
#include "text/character_sell.h"
#include "text/itemexchange.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/popup/DeckWarningPopups.h"
#include "ui/popup/Popup.h"
#include "ui/popup/ScreenPopups.h"
#include "ui/widgets/RZPopupWindow.h"

using Entry = CharacterSelection::Entry;
namespace text = rzresource::character_sell;

namespace {

// One icon for an entry, not for a character: a stack of which 5 are sold gives one icon with the
// number 5.
template <class Filter>
RZPopupWindow::Items createIcons(const SaleQuestions::Entries& entries, const Filter& isMeant) {
    RZPopupWindow::Items icons;
    for (const Entry& entry : entries) {
        if (isMeant(*entry.character)) {
            auto* icon = RZCharacterIconSprite::createNormalSizeWithLazyLoad(entry.character);
            icon->lazyLoad();
            // Of a stack only those that are sold count.
            icon->removeMultipliedNumber();
            icon->addMultipliedNumber(entry.quantity);
            icons.push_back(icon);
        }
    }
    return icons;
}

// The coins are told in any case.
std::string describe(const SaleGains& gains, const std::string& beginning) {
    const std::pair<const rzresource::StringResource&, int64_t> lines[] = {
        {text::SELL_CONFIRM_TEXT_STAMINA_PLUS, gains.healthPlus},
        {text::SELL_CONFIRM_TEXT_ATTACK_PLUS, gains.attackPlus},
        {text::SELL_CONFIRM_TEXT_HEALING_PLUS, gains.restorationPlus},
        {text::SELL_CONFIRM_TEXT_EXCHANGE_POINT, gains.exchangePoints},
    };
    // The other lines follow in the order of the table, and a gain of 0 leaves its line out.
    std::string words = beginning + formatText(text::SELL_CONFIRM_TEXT_PRICE.get(), gains.coins);
    for (const auto& [line, gain] : lines) {
        words += gain > 0 ? formatText(line.get(), gain) : "";
    }
    return words + text::SELL_CONFIRM_TEXT_FOOTER.get();
}

// None when nobody valuable is among them.
std::optional<Popup> createWarning(const SaleQuestions::Entries& entries, bool isTrade,
                                   std::function<void()> yes) {
    const auto icons = createIcons(entries, isValuable);
    if (icons.empty()) {
        return std::nullopt;
    }
    return Popup{
        .title = text::ALERT,
        .isWarning = true,
        .rows = {PopupRow::characters(icons), 8, text::RARE_CHARA,
                 isTrade ? rzresource::itemexchange::RARE_CHARA_CONFIRM : text::RARE_CHARA_CONFIRM},
        .buttons = {Popup::yes(std::move(yes)), Popup::no()}};
}

// With what they bring.
Popup createConfirmation(const SaleQuestions::Entries& entries, std::optional<int64_t> points,
                         std::function<void()> yes) {
    SaleGains gains = getSaleGains(entries);
    // Points from the caller replace the computed ones: with 300 given, 300 are told whatever
    // getSaleGains() found.
    gains.exchangePoints = points.value_or(gains.exchangePoints);
    // Whether points were passed decides, not how many: a trade for 0 points still has the header
    // of a trade.
    const std::string beginning = points ? rzresource::itemexchange::SELL_CONFIRM_TEXT_HEADER.get()
                                         : text::SELL_CONFIRM_TEXT_HEADER.get();
    const auto icons = createIcons(entries, [](const CharacterDataLite&) { return true; });
    return {.rows = {PopupRow::characters(icons),
                     8,
                     {describe(gains, beginning), FontCodes::FONT_PATTERN_10}},
            .buttons = {Popup::yes(std::move(yes)), Popup::no()}};
}

bool areInStoredCrews(const SaleQuestions::Entries& entries) {
    std::vector<uint64_t> ids;
    for (const Entry& entry : entries) {
        // The id of the player's own copy, not of the kind of character.
        ids.push_back(entry.character->userCharacterId);
    }
    return StoredCrews::getInstance().holdAnyOf(ids);
}

}  // namespace

void SaleQuestions::ask(ScreenPopups& popups, const Entries& entries, std::optional<int64_t> points,
                        std::function<void()> yes) {
    // "popups" is held by reference through the whole chain and must outlive it.
    const auto confirm = [&popups, entries, points, yes = std::move(yes)] {
        popups.show(createConfirmation(entries, points, yes));
    };
    const auto warn = [&popups, entries, isTrade = points.has_value(), confirm] {
        // Without a warning the last question is shown at once; with one, it waits for the "yes".
        const auto warning = createWarning(entries, isTrade, confirm);
        warning ? popups.show(*warning) : confirm();
    };
    using Loss = UtilityForPopup::StoredCrewLoss;
    areInStoredCrews(entries) ? popups.show(UtilityForPopup::createStoredCrewWarning(
                                    points ? Loss::Exchange : Loss::Sale, warn))
                              : warn();
}
