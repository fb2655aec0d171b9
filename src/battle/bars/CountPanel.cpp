#include "battle/bars/CountPanel.h"

#include <algorithm>
#include <utility>

#include "ui/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/NodeTree.h"

namespace Quest {
namespace {

RZLabelAtlas* addDigits(engine::Node& panel, const std::string& text, const engine::Point& place) {
    RZLabelAtlas* number = addNumber(panel, RZLabelAtlas::FONT_TYPE_NUMBER_20, place, 1);
    if (number) {
        number->setScale(1.2f);
        number->setAnchorPoint({0, 0.5f});
        number->setString(text);
    }
    return number;
}

}  // namespace

CountPanel::CountPanel(BattleRun& run, const Look& look, int count) : BaseScreenElement(run) {
    auto* panel = engine::Node::create();
    addPicture(*panel, look.picture, {160, look.height}, 0);
    const std::string text = std::to_string(count);
    m_left = addDigits(*panel, text, {187, look.heightOfNumbers});
    addDigits(*panel, "/", {197, look.heightOfNumbers});
    addDigits(*panel, text, {207, look.heightOfNumbers});
    UtilityForKorvel::setOpacityRecursive(panel, 0);
    place(panel, ScreenDepth::Choice + 1);
}

void CountPanel::show(int left) {
    if (m_left) {
        m_left->setString(std::to_string(left));
    }
}

void CountPanel::tick() {
    constexpr int kStep = 20;
    const int next = std::clamp(m_opacity + (m_isOpen ? kStep : -kStep), 0, 255);
    if (std::exchange(m_opacity, next) != next) {
        UtilityForKorvel::setOpacityRecursive(m_node.get(), static_cast<uint8_t>(next));
    }
    if (!m_isOpen && m_opacity == 0) {
        end();
    }
}

}  // namespace Quest
