#include "ui/character/SaleQuestions.h"

#include "framework/core/TextFormat.h"
#include "text/character_sell.h"
#include "text/itemexchange.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/popup/Popup.h"
#include "ui/widgets/RZPopupWindow.h"

using Entry = CharacterSelection::Entry;
namespace text = rzresource::character_sell;

namespace {

template <class Filter>
RZPopupWindow::Items createIcons(SaleQuestions::Entries entries, const Filter& isMeant) {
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
    std::string words = beginning + formatText(text::SELL_CONFIRM_TEXT_PRICE.get(), gains.coins);
    for (const auto& [line, gain] : lines) {
        words += gain > 0 ? formatText(line.get(), gain) : "";
    }
    return words + text::SELL_CONFIRM_TEXT_FOOTER.get();
}

}  // namespace

std::optional<Popup> SaleQuestions::createWarning(Entries entries, std::function<void()> yes,
                                                  bool isTrade) {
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

Popup SaleQuestions::createConfirmation(Entries entries, std::function<void()> yes,
                                        std::optional<int64_t> points) {
    SaleGains gains = getSaleGains(entries);
    gains.exchangePoints = points.value_or(gains.exchangePoints);
    const std::string beginning = points ? rzresource::itemexchange::SELL_CONFIRM_TEXT_HEADER.get()
                                         : text::SELL_CONFIRM_TEXT_HEADER.get();
    const auto icons = createIcons(entries, [](const CharacterDataLite&) { return true; });
    return {.rows = {PopupRow::characters(icons),
                     8,
                     {describe(gains, beginning), FontCodes::FONT_PATTERN_10}},
            .buttons = {Popup::yes(std::move(yes)), Popup::no()}};
}
