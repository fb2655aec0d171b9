#pragma once

#include <functional>
#include <vector>

#include "engine/Node.h"
#include "framework/core/TextFormat.h"
#include "text/Resource.h"
#include "ui/layout/Layout.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/skill/SkillExplanations.h"

class RZMenuItemSprite;
namespace engine {
class Sprite;
}

// A part of a character's page: pictures, numbers, texts that run in step, and areas to tap. Its
// lower left corner is the origin of the layouts.
class DetailBoard : public engine::Node {
public:
    // What a tap asks to be explained. Without anybody who answers, taps go through.
    using Asked = std::function<void(const Explanation&)>;

    static DetailBoard* create(Asked asked);
    bool init(Asked asked);
    using Node::init;

    engine::Sprite* addPicture(const rzlayout::Layout& layout);
    engine::Sprite* addPicture(const std::string& file, const engine::Point& place,
                               const engine::Point& anchor = {0.5f, 0.5f});

    // Left out when it is empty.
    RZSlideText* addText(const std::string& text, const rzlayout::Layout& layout,
                         const engine::Point& offset = {});
    // In a box of its own, whose left edge stands in the middle.
    RZSlideText* addText(const std::string& text, const engine::Point& leftMiddle,
                         const OneLineText::Look& look);

    engine::Node* addNumber(const std::string& text, int fontType, const engine::Point& place,
                            const engine::Point& anchor = {0.5f, 0.5f});
    // From the layout's lower left corner on.
    template <class Number>
    void addNumber(const rzresource::RZLabelAtlasResource& format, Number number,
                   const rzlayout::Layout& layout, const engine::Point& shift = {}) {
        addNumber(formatText(format.get(), number), format.fontType.current(),
                  layout.getPoint() + shift, {0, 0});
    }

    // Icon and name of each of his types.
    void addTypes(const CharacterDataLite& character);

    // The picture, if there is one, gives way under the finger.
    void addTap(const engine::Rect& area, std::function<void()> tapped,
                engine::Node* picture = nullptr);
    void addTap(const engine::Rect& area, const Explanation& explanation,
                engine::Node* picture = nullptr);

    // Taps there do nothing.
    void addBlankArea(const engine::Rect& area) { addArea(area); }

    void onEnter() override;

private:
    RZMenuItemSprite* addArea(const engine::Rect& area);

    Asked m_asked;
    std::vector<RZSlideText*> m_texts;  // children
};
