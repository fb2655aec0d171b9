#include <algorithm>

#include "data/character/CharacterDataDetail.h"
#include "data/growth/UserLimitBreakItemManager.h"
#include "db/models/master/character/MstLimitBreakItemModel.h"
#include "engine/ColorLayer.h"
#include "engine/Sprite.h"
#include "framework/core/TextFormat.h"
#include "scenes/growth/LimitBreakPopups.h"
#include "sound/SoundManager.h"
#include "text/limit_break_proficiency_popup.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/layout/limit_break_proficiency_popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForLayout.h"
#include "ui/widgets/RZMenu.h"
#include "ui/widgets/RZMenuItemSprite.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZSliderPopupItem.h"

using engine::Node;
using LimitBreakPopups::Drinks;
using UtilityForKorvel::addChildAt;
using UtilityForLayout::safeCreateForCCSprite;

namespace {

constexpr int kPriority = ScreenPopups::BUTTON_PRIORITY;

// What the chosen drinks make of his proficiency.
class ProficiencyRow : public Node {
public:
    struct Drink {
        int64_t id;
        int points;
        RZSliderPopupItem* slider;  // in the same popup
    };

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
    void follow(engine::MenuItem* yes) { m_yes = yes; }

    int64_t getTotal() const {
        int64_t total = m_now;
        for (const Drink& drink : m_drinks) {
            total += int64_t{drink.points} * drink.slider->getSettingQuantity();
        }
        return total;
    }
    bool isTooMuch() const { return getTotal() > m_most; }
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
        m_yes->setEnabled(total != m_now);
    }

private:
    int m_now = 0;
    int m_most = 0;
    std::vector<Drink> m_drinks;
    engine::MenuItem* m_yes = nullptr;  // in the same popup
    // A child.
    RZLabelTTF* m_label = nullptr;
};

// From the bottom up.
Node* stackOnBlack(const std::vector<Node*>& parts) {
    engine::Size size;
    for (const Node* part : parts) {
        size.width = std::max(size.width, part->getContentSize().width);
        size.height += part->getContentSize().height;
    }
    Node* const ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    float y = 0;
    for (Node* const part : parts) {
        addChildAt(ground, part, {size.width / 2, y}, {0.5f, 0});
        y += part->getContentSize().height;
    }
    return ground;
}

}  // namespace

void LimitBreakPopups::askForProficiency(RZNormalScene& screen, const Character& character,
                                         std::function<void(const Drinks& drinks)> yes,
                                         std::function<void()> guide) {
    using Item = MstLimitBreakItemModel;
    constexpr int kMostShown = 99'999;
    namespace text = rzresource::limit_break_proficiency_popup;
    constexpr int kYes = 1;
    const auto no = screen.popups().closing();
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(kPriority);
    auto* row = engine::make<ProficiencyRow>(*character);
    const auto decide = [&screen, row, yes = std::move(yes)] {
        const Drinks drinks = row->getDrinks();
        const auto drink = [yes, drinks] { yes(drinks); };
        if (!row->isTooMuch()) {
            screen.popups().closing(drink)();
            return;
        }
        SoundManager::playTapSE();
        const auto keep = screen.popups().closing();
        RZPopupWindow* warning = RZPopupWindow::createMessagePopup(kPriority);
        // This popup and the one below it.
        warning->addYesNoButton(
            screen.popups().closing([&screen, drink] { screen.popups().close(drink); }), keep);
        warning->addHeight(RZPopupWindow::MARGIN);
        warning->addTextArea(text::PROFICIENCY_ARERT, RZPopupWindow::FONT_COLOR_RED);
        warning->addHeight(RZPopupWindow::MARGIN);
        warning->addTitle(text::PROFICIENCY_ARERT_TITLE);
        warning->resizeHeight();
        screen.popups().show(warning, keep);
    };
    popup->addYesNoButton(decide, no, kYes);
    row->follow(popup->getButtonByTag(kYes));
    popup->addHeight(RZPopupWindow::MARGIN);
    const int missingPoints = character->getMaxProficiency() - character->proficiency;
    popup->addLabel(text::CONFIRM_GROW);
    popup->addHeight(8);
    popup->addItem(row);
    popup->addLabel(formatText(text::MAX_PROFICIENCY.get(), character->getMaxProficiency()));
    popup->addHeight(8);
    std::vector<Node*> parts;
    for (const Item& item : Item::getAllProficiencyItemModels()) {
        const int points = item.getProficiencyValuePerOne();
        const int most = points > 0 ? (missingPoints + points - 1) / points : 0;
        const int held =
            UserLimitBreakItemManager::getInstance().getLimitBreakItemQuantity(item.uniqueId);
        auto* slider = RZSliderPopupItem::create(
            safeCreateForCCSprite(item.thumbnailImageFileName), item.name,
            {.maximum = std::min({most, held, kMostShown}),
             .label = [held](int value, int maximum) {
                 return formatText(text::PROFICIENCY_SLIDER_VALUE.get(), value, maximum, held);
             }});
        if (!parts.empty()) {
            parts.push_back(safeCreateForCCSprite(
                rzlayout::limit_break_proficiency_popup::ITEM_SEPARATOR_SPRITE.getFilename()));
        }
        parts.push_back(slider);
        row->add({item.uniqueId, points, slider});
    }
    popup->addItem(stackOnBlack(parts));
    RZMenuItemSprite* sign = UtilityForLayout::createRZMenuItemSpriteFromRZLayout(
        rzlayout::limit_break_proficiency_popup::MATERIAL_GUIDE_BUTTON);
    sign->setCallback(screen.popups().closing(std::move(guide)));
    sign->setPosition(
        {RZPopupWindow::DEFAULT_WIDTH - 40, static_cast<float>(popup->getHeight()) + 12});
    popup->addChild(UtilityForLayout::packageCommonButton(sign, kPriority), 2);
    popup->addTitle(text::PROFICIENCY_POPUP_TITLE);
    popup->resizeHeight();
    row->update(0);
    screen.popups().show(popup, no);
}
