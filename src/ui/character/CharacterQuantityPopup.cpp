#include "ui/character/CharacterQuantityPopup.h"

#include <algorithm>

#include "data/character/CharacterDataLite.h"
#include "engine/ColorLayer.h"
#include "ui/character/GainRow.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZSliderPopupItem.h"

using engine::Node;

namespace {

enum Tag { TAG_YES = 1, TAG_NO = 2 };

constexpr float kRowHeight = 18;

// Follow the slider.
class ValueRows : public Node {
public:
    bool init(const CharacterQuantityPopup& question, RZSliderPopupItem* slider,
              RZPopupWindow* popup) {
        if (!Node::init()) {
            return false;
        }
        constexpr float kWidth = RZPopupWindow::DEFAULT_WIDTH;
        constexpr float kHintHeight = 16;
        m_slider = slider;
        m_popup = popup;
        float y = kRowHeight * static_cast<float>(question.values.size()) + kHintHeight;
        setContentSize({kWidth, y});
        for (const CharacterQuantityPopup::Value& value : question.values) {
            GainRow* row = GainRow::create({230, kRowHeight}, {.name = value.name,
                                                               .lossName = value.lossName});
            y -= kRowHeight;
            UtilityForKorvel::addChildAt(this, row, {kWidth / 2, y}, {0.5f, 0});
            m_rows.emplace_back(row, value);
        }
        UtilityForKorvel::addChildAt(
            this, RZLabelTTF::createNormalFont(question.hint, FontCodes::FONT_PATTERN_14),
            {kWidth / 2, kHintHeight / 2});
        scheduleUpdate();
        update(0);
        return true;
    }
    using Node::init;

    void update(float) override {
        const int quantity = m_slider->getSettingQuantity();
        for (const auto& [row, value] : m_rows) {
            row->show(value.get(quantity), value.getLoss ? value.getLoss(quantity) : 0);
        }
        m_popup->getButtonByTag(TAG_YES)->setEnabled(quantity > 0);
    }

private:
    std::vector<std::pair<GainRow*, CharacterQuantityPopup::Value>> m_rows;  // children
    // In the same popup.
    RZSliderPopupItem* m_slider = nullptr;
    RZPopupWindow* m_popup = nullptr;
};

}  // namespace

RZPopupWindow* CharacterQuantityPopup::create(const CharacterDataLite& character,
                                              int priority) const {
    auto* icon = UtilityForCharacter::createNormalCharacterIconSprite(character.characterId);
    if (icon) {
        icon->addPlusNumber(character.getTotalPlus());
    }
    auto* slider = RZSliderPopupItem::create(
        icon, character.name,
        {.maximum = std::clamp(maximum, 0, LARGEST), .digits = 4});
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addTwoButton(
        yes, [slider, chosen = chosen] { chosen(slider->getSettingQuantity()); }, no,
        cancelled, TAG_YES, TAG_NO);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addItem(engine::make<ValueRows>(*this, slider, popup));
    popup->addHeight(RZPopupWindow::MARGIN);
    const engine::Size size = slider->getContentSize();
    auto* ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    UtilityForKorvel::addChildAt(ground, slider, {size.width / 2, 0}, {0.5f, 0});
    popup->addItem(ground);
    popup->addTitle(title);
    popup->resizeHeight();
    return popup;
}
