#include "battle/bars/CountPanel.h"

#include "battle/elements/Parts.h"
#include "ui/label/RZLabelAtlas.h"

namespace Quest {
namespace {

RZLabelAtlas* addText(engine::Node& panel, const std::string& text, const engine::Point& place) {
    RZLabelAtlas* number = addNumber(panel, RZLabelAtlas::FONT_TYPE_NUMBER_20, place, 1);
    if (number) {
        number->setScale(1.2f);
        number->setAnchorPoint({0, 0.5f});
        number->setString(text);
    }
    return number;
}

}  // namespace

CountPanel createCountPanel(const std::string& picture, int count, float height,
                            float heightOfPicture) {
    auto* panel = engine::Node::create();
    addPicture(*panel, picture, {160, heightOfPicture}, 0);
    const std::string text = std::to_string(count);
    RZLabelAtlas* const left = addText(*panel, text, {187, height});
    addText(*panel, "/", {197, height});
    addText(*panel, text, {207, height});
    return {panel, left};
}

}  // namespace Quest
