#include "battle/bars/CountPanel.h"

#include "engine/Sprite.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/util/UtilityForLayout.h"

namespace Quest {
namespace {

RZLabelAtlas* addNumber(engine::Node& panel, const std::string& text, const engine::Point& place) {
    RZLabelAtlas* number = RZLabelAtlas::create(text, RZLabelAtlas::FONT_TYPE_NUMBER_20);
    if (number) {
        number->setScale(1.2f);
        number->setAnchorPoint({0, 0.5f});
        number->setPosition(place);
        panel.addChild(number, 1);
    }
    return number;
}

}  // namespace

CountPanel createCountPanel(const std::string& picture, int count, float height) {
    auto* panel = engine::Node::create();
    engine::Sprite* frame = UtilityForLayout::safeCreateForCCSprite(picture);
    frame->setPosition({160, 211});
    panel->addChild(frame);
    const std::string text = std::to_string(count);
    RZLabelAtlas* const left = addNumber(*panel, text, {187, height});
    addNumber(*panel, "/", {197, height});
    addNumber(*panel, text, {207, height});
    return {panel, left};
}

}  // namespace Quest
