/*
 * Builds a popup that asks for a quantity with a slider and shows beneath it what that quantity is
 * worth. create() makes the slider and shares it between the rows and the buttons, so it is the
 * one place where the chosen number lives. ValueRows reads it anew at every update and passes it
 * to the functions of the question; the yes button reads it when it is pressed.
 */
#include "ui/character/CharacterQuantityPopup.h"

#include <algorithm>

#include "data/character/CharacterDataLite.h"
#include "ui/character/GainRow.h"
#include "ui/character/RZCharacterIconSprite.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/util/NodeTree.h"
#include "ui/util/UtilityForCharacter.h"
#include "ui/widgets/RZPopupWindow.h"
#include "ui/widgets/RZSliderPopupItem.h"

using engine::Node;

namespace {

constexpr float kRowHeight = 18;

// What the chosen number is worth, kept up to date with the slider.
class ValueRows : public Node {
public:
    // The rows are laid from the top down above a strip for the hint. With two values the height
    // is 2 * 18 + 16 = 52, and the rows stand at 34 and 16.
    bool init(const CharacterQuantityPopup& question, RZSliderPopupItem* slider) {
        if (!Node::init()) {
            return false;
        }
        constexpr float kWidth = RZPopupWindow::DEFAULT_WIDTH;
        constexpr float kHintHeight = 16;
        m_slider = slider;
        float y = kRowHeight * static_cast<float>(question.values.size()) + kHintHeight;
        setContentSize({kWidth, y});
        for (const CharacterQuantityPopup::Value& value : question.values) {
            GainRow* row = GainRow::create({230, kRowHeight},
                                           {.name = value.name, .lossName = value.lossName});
            y -= kRowHeight;
            UtilityForKorvel::addChildAt(this, row, {kWidth / 2, y}, {0.5f, 0});
            // The value is copied with its functions, because update() calls them long after the
            // question passed in here may be gone.
            m_rows.emplace_back(row, value);
        }
        UtilityForKorvel::addChildAt(
            this, RZLabelTTF::createNormalFont(question.hint, FontCodes::FONT_PATTERN_14),
            {kWidth / 2, kHintHeight / 2});
        scheduleUpdate();
        // Fills the rows at once, so they have figures before the first scheduled update.
        update(0);
        return true;
    }
    using Node::init;

    void update(float) override {
        const int quantity = m_slider->getSettingQuantity();
        for (const auto& [row, value] : m_rows) {
            row->show(value.get(quantity), value.getLoss ? value.getLoss(quantity) : 0);
        }
    }

private:
    std::vector<std::pair<GainRow*, CharacterQuantityPopup::Value>> m_rows;  // children
    // In the same popup.
    RZSliderPopupItem* m_slider = nullptr;
};

}  // namespace

Popup CharacterQuantityPopup::create(const CharacterDataLite& character) const {
    auto* icon = UtilityForCharacter::createNormalCharacterIconSprite(character.characterId);
    icon->addPlusNumber(character.getTotalPlus());
    // A maximum of 12000 is cut to 9999, the most that four digits can show, and a negative one
    // becomes 0.
    const engine::Ref slider = RZSliderPopupItem::create(
        icon, character.name, {.maximum = std::clamp(maximum, 0, LARGEST), .digits = 4});
    // The yes button takes a copy of chosen, so it doesn't depend on this struct. Its condition
    // asks for more than 0, which keeps the promise that chosen gets at least 1.
    return {
        .title = title,
        .rows = {PopupRow::onBlack({slider}), engine::make<ValueRows>(*this, slider.get())},
        .buttons = {{.label = yes,
                     .then = [slider, chosen = chosen] { chosen(slider->getSettingQuantity()); },
                     .when = [slider] { return slider->getSettingQuantity() > 0; }},
                    {.label = no, .isBack = true}}};
}
