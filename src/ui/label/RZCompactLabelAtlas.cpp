#include "ui/label/RZCompactLabelAtlas.h"

#include "framework/core/Utf8.h"
#include "ui/util/NumberText.h"

RZCompactLabelAtlas* RZCompactLabelAtlas::create(const std::string& text, const Option& option) {
    const auto label = engine::Ref<RZCompactLabelAtlas>::adopt(new RZCompactLabelAtlas());
    label->m_option = option;
    label->initWithText(text, option.file, option.cellWidth, option.cellHeight,
                        option.firstCharacter);
    return autoreleased(label);
}

const RZCompactLabelAtlas::Option& RZCompactLabelAtlas::getDefinedOptions(DefinedOptionKey key) {
    static const Option kOptions[] = {
        {"font_number_assault_rumble_top_score.png", 21, 25, 15, '/', {{'/', 5}}},
        {"font_number_assault_rumble_top_single_score.png", 12, 15, 8, '/', {{'/', 3}}},
        {"font_number_assault_rumble_top_lv.png", 12, 15, 10, '/', {{'/', 3}}},
        {"font_number_14_yellow.png", 7, 9, 7, ')', {{',', 3}, {'.', 3}}},
    };
    return kOptions[key];
}

void RZCompactLabelAtlas::add(engine::Node* parent, const std::string& text, DefinedOptionKey key,
                              const engine::Point& place, const engine::Point& anchor) {
    if (RZCompactLabelAtlas* const label = create(text, key)) {
        label->setAnchorPoint(anchor);
        label->setPosition(place);
        parent->addChild(label);
    }
}

void RZCompactLabelAtlas::add(engine::Node* parent, int64_t number, DefinedOptionKey key,
                              const engine::Point& place, const engine::Point& anchor) {
    // The event's own fonts have their comma at "/".
    const char comma = key == YELLOW_NUMBER ? ',' : '/';
    add(parent, UtilityForKorvel::delimit(std::to_string(number), comma), key, place, anchor);
}

void RZCompactLabelAtlas::updateAtlasValues() {
    getQuads().resize(utf8Length(getString()));
    const auto quads = getQuads().edit();
    Utf8Stepper step(getString());
    float x = 0;
    for (size_t i = 0; i < quads.size() && step.next(); ++i) {
        const auto own = m_option.widths.find(step.character());
        const float width = own == m_option.widths.end() ? m_option.standardWidth : own->second;
        // The shape stands in the middle of the standard width.
        quads[i] = makeQuad(step.character(), {x - (m_option.standardWidth - width) / 2, 0});
        x += width;
    }
    setContentSize({x, m_option.cellHeight});
}
