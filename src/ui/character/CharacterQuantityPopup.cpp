#include "ui/character/CharacterQuantityPopup.h"

#include <algorithm>

#include "data/character/CharacterDataLite.h"
#include "engine/ColorLayer.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"
#include "ui/util/NumberText.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZSliderPopupItem.h"

using engine::Node;

namespace {

enum Tag { TAG_YES = 1, TAG_NO = 2 };

constexpr float kRowHeight = 34;

// Follows the slider.
class ValueRow : public Node {
public:
    bool init(const CharacterQuantityPopup& question, RZSliderPopupItem* slider,
              RZPopupWindow* popup) {
        if (!Node::init()) {
            return false;
        }
        constexpr float kWidth = RZPopupWindow::DEFAULT_WIDTH;
        m_getValue = question.getValue;
        m_slider = slider;
        m_popup = popup;
        setContentSize({kWidth, kRowHeight});
        const auto add = [this](const std::string& text, const engine::Point& place, float anchor,
                                FontCodes::FONT_PATTERN pattern) {
            RZLabelTTF* label = RZLabelTTF::createNormalFont(text, pattern);
            UtilityForKorvel::addChildAt(this, label, place, {anchor, 0.5f});
            return label;
        };
        add(question.valueName, {kWidth / 4, kRowHeight - 8}, 0.5f, FontCodes::FONT_PATTERN_12);
        m_value = add("0", {240, kRowHeight - 8}, 1, FontCodes::FONT_PATTERN_12);
        add(question.hint, {kWidth / 2, 8}, 0.5f, FontCodes::FONT_PATTERN_14);
        scheduleUpdate();
        update(0);
        return true;
    }
    using Node::init;

    void update(float) override {
        const int quantity = m_slider->getSettingQuantity();
        m_value->setString(UtilityForKorvel::bigintToString10Digits(m_getValue(quantity)));
        m_popup->getButtonByTag(TAG_YES)->setEnabled(quantity > 0);
    }

private:
    std::function<int64_t(int)> m_getValue;
    // In the same popup.
    RZSliderPopupItem* m_slider = nullptr;
    RZPopupWindow* m_popup = nullptr;
    RZLabelTTF* m_value = nullptr;
};

}  // namespace

RZPopupWindow* CharacterQuantityPopup::create(const CharacterDataLite& character,
                                              int priority) const {
    auto* icon = UtilityForCharacter::createNormalCharacterIconSprite(character.characterId);
    icon->addPlusNumber(character.getTotalPlus());
    auto* slider = RZSliderPopupItem::create(
        icon, character.name,
        {.maximum = std::clamp(maximum, 0, LARGEST), .digits = 4});
    RZPopupWindow* popup = RZPopupWindow::createMessagePopup(priority);
    popup->addTwoButton(
        yes, [slider, chosen = chosen] { chosen(slider->getSettingQuantity()); }, no,
        cancelled, TAG_YES, TAG_NO);
    popup->addHeight(RZPopupWindow::MARGIN);
    popup->addItem(engine::make<ValueRow>(*this, slider, popup));
    popup->addHeight(RZPopupWindow::MARGIN);
    const engine::Size size = slider->getContentSize();
    auto* ground = engine::ColorLayer::create(engine::Color4{0, 0, 0, 255}, size);
    UtilityForKorvel::addChildAt(ground, slider, {size.width / 2, 0}, {0.5f, 0});
    popup->addItem(ground);
    popup->addTitle(title);
    popup->resizeHeight();
    return popup;
}
