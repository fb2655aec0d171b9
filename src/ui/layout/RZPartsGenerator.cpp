#include "ui/layout/RZPartsGenerator.h"

#include <algorithm>

#include "engine/Layer.h"
#include "engine/Sprite.h"
#include "framework/core/TextTools.h"
#include "framework/json/ServerObject.h"
#include "ui/label/RZLabelAtlas.h"
#include "ui/label/RZLabelTTF.h"
#include "ui/scroll/RZSlideText.h"
#include "ui/widgets/RZCommonButton.h"
#include "ui/widgets/RZMenu.h"

using engine::Node;

namespace RZPartsGenerator {
namespace {

// ---- reading ------------------------------------------------------------------------------------

int atlasTypeOf(const std::string& name) {
    static constexpr struct {
        std::string_view name;
        int type;
    } kTypes[] = {
        {"FONT_TYPE_NUMBER_14", RZLabelAtlas::FONT_TYPE_NUMBER_14},
        {"FONT_TYPE_NUMBER_14_YELLOW", RZLabelAtlas::FONT_TYPE_NUMBER_14_YELLOW},
        {"FONT_TYPE_NUMBER_18_YELLOW", RZLabelAtlas::FONT_TYPE_NUMBER_18_YELLOW},
        {"FONT_TYPE_NUMBER_16_COMBAT_POWER", RZLabelAtlas::FONT_TYPE_NUMBER_16_COMBAT_POWER},
        {"FONT_TYPE_NUMBER_14_3", RZLabelAtlas::FONT_TYPE_NUMBER_14_3},
        {"FONT_TYPE_NUMBER_23_ORANGE_BIG", RZLabelAtlas::FONT_TYPE_NUMBER_23_ORANGE_BIG},
        {"FONT_TYPE_NUMBER_22_YELLOW", RZLabelAtlas::FONT_TYPE_NUMBER_22_YELLOW},
        {"FONT_TYPE_NUMBER_21_PINK", RZLabelAtlas::FONT_TYPE_NUMBER_21_PINK},
        {"FONT_TYPE_NUMBER_24_PURPLE_BIG", RZLabelAtlas::FONT_TYPE_NUMBER_24_PURPLE_BIG},
        {"FONT_TYPE_NUMBER_25_PURPLE_SMALL", RZLabelAtlas::FONT_TYPE_NUMBER_25_PURPLE_SMALL},
    };
    const auto* found = std::ranges::find(kTypes, name, [](const auto& type) { return type.name; });
    return found == std::end(kTypes) ? RZLabelAtlas::FONT_TYPE_NUMBER_20 : found->type;
}

// "FONT_2" to "FONT_13" are the codes with these numbers.
FontCodes::FONT_PATTERN fontPatternOf(const std::string& name) {
    constexpr std::string_view kPrefix = "FONT_";
    const std::string number = name.starts_with(kPrefix) ? name.substr(kPrefix.size()) : "";
    const int code =
        UtilityForKorvel::isDigits(number) ? UtilityForKorvel::stringToInteger(number) : 0;
    return code >= FontCodes::FONT_PATTERN_12 && code < FontCodes::FONT_PATTERN_NONE
               ? FontCodes::FONT_PATTERN(code)
               : FontCodes::FONT_PATTERN_10;
}

FontCodes::FONT_ALIGNMENT alignmentOf(const std::string& name) {
    return name == "CENTER"  ? FontCodes::FONT_ALIGNMENT_CENTER
           : name == "RIGHT" ? FontCodes::FONT_ALIGNMENT_RIGHT
                             : FontCodes::FONT_ALIGNMENT_LEFT;
}

LayoutData read(const ServerObject& part) {
    LayoutData data;
    data.className = part.text("className");
    data.zOrder = static_cast<int>(part.integer("zOrder"));
    data.tag = static_cast<int>(part.integer("tag", Node::kNoTag));
    data.position = engine::pointFromText(part.text("position"));
    data.anchorPoint = engine::pointFromText(part.text("anchorPoint"));
    data.contentSize = engine::sizeFromText(part.text("contentSize"));
    data.scale = engine::sizeFromText(part.text("scale", "{1,1}"));
    data.imageFileName = part.text("imageFileName");
    data.defaultText = part.text("defaultText");
    data.atlasType = atlasTypeOf(part.text("atlasType"));
    data.fontPattern = fontPatternOf(part.text("fontSize"));
    data.fontAlignment = alignmentOf(part.text("fontAlignment"));
    for (const yajl_val child : part.items("children")) {
        data.children.push_back(read(ServerObject(child)));
    }
    return data;
}

// ---- making -------------------------------------------------------------------------------------

void place(Node* node, const LayoutData& data) {
    if (data.tag > 0) {
        node->setTag(data.tag);
    }
    node->setPosition(data.position);
    node->setAnchorPoint(data.anchorPoint);
    if (data.contentSize != engine::Size()) {
        node->setContentSize(data.contentSize);
    }
    node->setScaleX(data.scale.width);
    node->setScaleY(data.scale.height);
}

Node* createSprite(const LayoutData& data) {
    return data.imageFileName.empty() ? engine::Sprite::create()
                                      : engine::Sprite::create(data.imageFileName);
}

Node* createSlideText(const LayoutData& data) {
    RZSlideText* text =
        RZSlideText::create(data.defaultText, {.width = static_cast<int>(data.contentSize.width),
                                               .height = static_cast<int>(data.contentSize.height),
                                               .pattern = data.fontPattern});
    text->startInnerScheduler();
    return text;
}

Node* createLabelAtlas(const LayoutData& data) {
    return RZLabelAtlas::create(data.defaultText, data.atlasType);
}

// The button takes the layout's place, and the menu around it the tag, too.
Node* createButtonMenu(const LayoutData& data) {
    RZCommonButton* button =
        RZCommonButton::createImageButton(data.imageFileName, RZCommonButton::BUTTON_MEDIUM);
    if (!button) {
        return nullptr;
    }
    place(button, data);
    RZMenu* menu = RZMenu::createWithItem(button);
    menu->setPosition({0, 0});
    if (data.tag > 0) {
        menu->setTag(data.tag);
    }
    return menu;
}

Node* createBare(const LayoutData& data) {
    static const struct {
        std::string_view className;
        Node* (*create)(const LayoutData& data);
    } kClasses[] = {
        {"Node", [](const LayoutData&) { return Node::create(); }},
        {"Layer", [](const LayoutData&) -> Node* { return engine::Layer::create(); }},
        {"Sprite", createSprite},
        {"RZLabel",
         [](const LayoutData& data) -> Node* {
             return RZLabelTTF::createNormalFont(data.defaultText, data.fontPattern);
         }},
        {"RZSlideText", createSlideText},
        {"RZLabelAtlas", createLabelAtlas},
        {"RZMenuWithCommonImageButton", createButtonMenu},
    };
    for (const auto& [className, create] : kClasses) {
        if (className == data.className) {
            return create(data);
        }
    }
    return nullptr;
}

}  // namespace

LayoutData parseLayoutData(const std::string& json) {
    const JsonTree tree(json);
    return read(ServerObject(tree));
}

Node* createItem(const LayoutData& data) {
    Node* item = createBare(data);
    if (!item) {
        return nullptr;
    }
    if (!dynamic_cast<RZMenu*>(item)) {
        place(item, data);
    }
    if (auto* const label = dynamic_cast<RZLabelAtlas*>(item)) {
        label->setAlignment({data.position, data.contentSize}, data.fontAlignment);
        label->setString(data.defaultText);
    }
    for (const LayoutData& child : data.children) {
        if (Node* part = createItem(child)) {
            item->addChild(part, child.zOrder);
        }
    }
    return item;
}

// ---- changing -----------------------------------------------------------------------------------

void visibleChange(const Node* root, int tag, bool isVisible) {
    if (Node* part = getChildByTagRecursiveWithClass(root, tag)) {
        part->setVisible(isVisible);
    }
}

void slideTextChange(const Node* root, int tag, const std::string& text) {
    if (auto* part = getChildByTagRecursiveWithClass<RZSlideText>(root, tag)) {
        part->setText(text);
        part->startInnerScheduler();
    }
}

void labelAtlasTextChange(const Node* root, int tag, const std::string& text) {
    if (auto* part = getChildByTagRecursiveWithClass<RZLabelAtlas>(root, tag)) {
        part->setString(text);
    }
}

void commonButtonConfigChange(const Node* root, int tag, int touchPriority,
                              const TapAction& action) {
    RZMenu* menu = getChildByTagRecursiveWithClass<RZMenu>(root, tag);
    RZCommonButton* button =
        menu ? getChildByTagRecursiveWithClass<RZCommonButton>(menu, tag) : nullptr;
    if (button) {
        menu->setTouchPriority(touchPriority);
        button->setCallback(action);
    }
}

}  // namespace RZPartsGenerator
