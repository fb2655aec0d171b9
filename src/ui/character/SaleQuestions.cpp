#include "ui/character/SaleQuestions.h"

#include "framework/core/TextFormat.h"
#include "text/character_sell.h"
#include "text/itemexchange.h"
#include "ui/character/RZCharacterIconSprite.h"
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

RZPopupWindow* createQuestion(const TapAction& yes, const TapAction& no, int priority) {
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addYesNoButton(yes, no);
    popup->addHeight(RZPopupWindow::MARGIN);
    return popup;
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

RZPopupWindow* SaleQuestions::createWarning(Entries entries, const TapAction& yes,
                                            const TapAction& no, int priority, bool isTrade) {
    const auto icons = createIcons(entries, isValuable);
    if (icons.empty()) {
        return nullptr;
    }
    RZPopupWindow* popup = createQuestion(yes, no, priority);
    popup->addLabel(isTrade ? rzresource::itemexchange::RARE_CHARA_CONFIRM
                            : text::RARE_CHARA_CONFIRM);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addTextArea(text::RARE_CHARA);
    popup->addHeight(8);
    popup->addCharacterIconScrollView(icons);
    popup->addTitle(text::ALERT, RZPopupWindow::FONT_COLOR_RED);
    popup->resizeHeight();
    return popup;
}

RZPopupWindow* SaleQuestions::createConfirmation(Entries entries, const TapAction& yes,
                                                 const TapAction& no, int priority,
                                                 std::optional<int64_t> points) {
    SaleGains gains = getSaleGains(entries);
    gains.exchangePoints = points.value_or(gains.exchangePoints);
    const std::string beginning = points ? rzresource::itemexchange::SELL_CONFIRM_TEXT_HEADER.get()
                                         : text::SELL_CONFIRM_TEXT_HEADER.get();
    RZPopupWindow* popup = createQuestion(yes, no, priority);
    popup->addTextArea(describe(gains, beginning), RZPopupWindow::FONT_COLOR_NORMAL,
                       RZPopupWindow::FONT_PATTERN_10);
    popup->addHeight(8);
    popup->addCharacterIconScrollView(
        createIcons(entries, [](const CharacterDataLite&) { return true; }));
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->resizeHeight();
    return popup;
}
