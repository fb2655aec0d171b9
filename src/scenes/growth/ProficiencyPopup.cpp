/*
 * Builds the popup in which the player chooses how many proficiency drinks a character gets. One
 * slider is made for each kind of drink and handed to a row, which reads the sliders anew whenever
 * it is asked, so the total on show, the test for an excess and the amounts passed on all rest on
 * the same quantities. Confirming closes the popup and gives the amounts to the caller, who does
 * the spending. A total above the character's limit first leads to a second popup.
 */
#include <algorithm>
#include <ranges>

#include "data/character/CharacterDataDetail.h"
#include "data/user/UserLimitBreakItemManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/LimitBreakPopups.h"
#include "text/common.h"
#include "text/limit_break_proficiency_popup.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/limit_break_proficiency_popup.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZSliderPopupItem.h"

using engine::Node;
using LimitBreakPopups::Drinks;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

// What the chosen drinks make of his proficiency.
class ProficiencyRow : public Node {
public:
    struct Drink {
        int64_t id;
        int points;
        // Counted, so that the quantity can still be read when the popup no longer holds the
        // slider.
        engine::Ref<RZSliderPopupItem> slider;
    };

    // Copies the present and highest proficiency once, so later changes to the character don't
    // reach this row. The scheduled update() polls the sliders; they don't report their moves.
    bool init(const CharacterDataDetail& character) {
        if (!Node::init()) {
            return false;
        }
        constexpr engine::Size kSize{260, 20};
        setContentSize(kSize);
        m_now = character.proficiency;
        m_most = character.getMaxProficiency();
        m_label = RZLabelTTF::createNormalFont("", FontCodes::FONT_PATTERN_14);
        addChildAt(this, m_label, {kSize.width / 2, kSize.height / 2});
        scheduleUpdate();
        return true;
    }
    using Node::init;

    void add(const Drink& drink) { m_drinks.push_back(drink); }

    // Adds points times quantity for each drink to the present value: 300 with two drinks of 100
    // and one of 50 makes 550. Widening before the multiplication keeps large quantities from
    // overflowing an int.
    int64_t getTotal() const {
        int64_t total = m_now;
        for (const Drink& drink : m_drinks) {
            total += int64_t{drink.points} * drink.slider->getSettingQuantity();
        }
        return total;
    }
    // Landing exactly on the limit is still allowed.
    bool isTooMuch() const { return getTotal() > m_most; }
    // Compares totals, so a drink worth 0 points never counts as a choice.
    bool hasChosen() const { return getTotal() != m_now; }
    // Every added drink gets an entry, even with quantity 0, so the receiver must cope with zeros.
    Drinks getDrinks() const {
        Drinks drinks;
        for (const Drink& drink : m_drinks) {
            drinks[drink.id] = drink.slider->getSettingQuantity();
        }
        return drinks;
    }

    void update(float) override {
        const int64_t total = getTotal();
        m_label->setString(std::to_string(m_now) + " → " + std::to_string(total));
        m_label->setColor(total > m_most ? FontCodes::FONT_COLOR_RED
                                         : FontCodes::FONT_COLOR_NORMAL);
    }

private:
    int m_now = 0;
    int m_most = 0;
    std::vector<Drink> m_drinks;
    // A child.
    RZLabelTTF* m_label = nullptr;
};

}  // namespace

void LimitBreakPopups::askForProficiency(RZNormalScene& screen, const Character& character,
                                         std::function<void(const Drinks& drinks)> yes,
                                         std::function<void()> guide) {
    using Item = MstLimitBreakItemModel;
    // No slider goes beyond this, however many are held.
    constexpr int kMostShown = 99'999;
    namespace text = rzresource::limit_break_proficiency_popup;
    // Its sliders lie in the popup, which is gone when they are asked.
    const engine::Ref<ProficiencyRow> row(engine::make<ProficiencyRow>(*character));
    const int missingPoints = character->getMaxProficiency() - character->proficiency;
    RZPopupWindow::Items parts;
    for (const Item& item : Item::getAllProficiencyItemModels() | std::views::reverse) {
        const int points = item.getProficiencyValuePerOne();
        // Rounds up, so that the limit can be reached with a drink that is partly wasted: with 250
        // points missing and 100 per drink, (250 + 99) / 100 is 3, which makes 300. Each slider is
        // limited for itself, so several together can go further over; isTooMuch() looks at their
        // sum. An item worth 0 points gets 0 and is kept out of the division.
        const int most = points > 0 ? (missingPoints + points - 1) / points : 0;
        const int held =
            UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(item.uniqueId);
        auto* slider = RZSliderPopupItem::create(
            safeCreateForCCSprite(item.thumbnailImageFileName), item.name,
            {.maximum = std::min({most, held, kMostShown}),
             .label = [held](int value, int maximum) {
                 // Shows the stock too, since the maximum may be lower than what is held.
                 return formatText(text::PROFICIENCY_SLIDER_VALUE.get(), value, maximum, held);
             }});
        if (!parts.empty()) {
            parts.push_back(safeCreateForCCSprite(
                rzlayout::limit_break_proficiency_popup::ITEM_SEPARATOR_SPRITE.getFilename()));
        }
        parts.push_back(slider);
        row->add({item.uniqueId, points, engine::Ref(slider)});
    }
    // Fills the label at once instead of waiting for the first scheduled update.
    row->update(0);
    const auto decide = [&screen, row, yes = std::move(yes)] {
        // The amounts are read here and stored in the closure, so nothing needs the sliders once
        // closing has begun.
        const auto drink = [yes, drinks = row->getDrinks()] { yes(drinks); };
        if (!row->isTooMuch()) {
            screen.popups().close(drink);
            return;
        }
        // "Yes" closes this popup and the one below it.
        screen.popups().show(
            {.title = text::PROFICIENCY_ARERT_TITLE,
             .rows = {16, PopupRow::red(text::PROFICIENCY_ARERT)},
             .buttons = {Popup::yes([&screen, drink] { screen.popups().close(drink); }),
                         Popup::no()}});
    };
    const auto addGuide = [&screen, guide = std::move(guide)](RZPopupWindow& popup) {
        RZMenuItemSprite* sign = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
            rzlayout::limit_break_proficiency_popup::MATERIAL_GUIDE_BUTTON);
        sign->setCallback(screen.popups().closing(guide));
        sign->setPosition(
            {RZPopupWindow::DEFAULT_WIDTH - 40, static_cast<float>(popup.getHeight()) + 12});
        popup.addChild(UtilityForLayout::packageCommonButton(sign, ScreenPopups::BUTTON_PRIORITY),
                       2);
    };
    // The button for "yes" stays, so closing is left to decide: it either closes this popup or
    // leaves it open beneath the warning.
    screen.popups().show(
        {.title = text::PROFICIENCY_POPUP_TITLE,
         .rows = {lines({addGuide, PopupRow::onBlack(parts)}), 8,
                  lines({formatText(text::MAX_PROFICIENCY.get(), character->getMaxProficiency()),
                         row.get()}),
                  8, text::CONFIRM_GROW},
         .buttons = {{.label = rzresource::common::YES_STR,
                      .then = decide,
                      .when = [row] { return row->hasChosen(); },
                      .stays = true},
                     Popup::no()}});
}
