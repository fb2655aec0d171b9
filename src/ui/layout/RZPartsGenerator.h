#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"
#include "text/FontCodes.h"

class TapAction;

// Makes a panel from a description of all its parts. The screen then finds the parts by their tags
// and fills them.
namespace RZPartsGenerator {

struct LayoutData {
    // "Node", "Layer", "Sprite", "RZLabel", "RZSlideText", "RZLabelAtlas" or
    // "RZMenuWithCommonImageButton"; others are left out.
    std::string className;
    int zOrder = 0;
    int tag = engine::Node::kNoTag;  // 0 is none either
    engine::Point position;
    engine::Point anchorPoint;
    engine::Size contentSize;  // the part's own when empty
    engine::Size scale{1, 1};
    std::vector<LayoutData> children;
    std::string imageFileName;
    std::string defaultText;
    int atlasType = 51;
    FontCodes::FONT_PATTERN fontPattern = FontCodes::FONT_PATTERN_10;
    FontCodes::FONT_ALIGNMENT fontAlignment = FontCodes::FONT_ALIGNMENT_LEFT;
};

// From JSON; what isn't any gives nothing to build.
LayoutData parseLayoutData(const std::string& json);

engine::Node* createItem(const LayoutData& data);

// The first one below the root that has the tag and the class.
template <class T = engine::Node>
T* getChildByTagRecursiveWithClass(const engine::Node* root, int tag) {
    if (auto* found = dynamic_cast<T*>(root->getChildByTag(tag))) {
        return found;
    }
    for (const engine::Node* child : root->getChildren()) {
        if (T* found = getChildByTagRecursiveWithClass<T>(child, tag)) {
            return found;
        }
    }
    return nullptr;
}

// ---- these do nothing without such a part ----
void visibleChange(const engine::Node* root, int tag, bool isVisible);
void slideTextChange(const engine::Node* root, int tag, const std::string& text);
void labelAtlasTextChange(const engine::Node* root, int tag, const std::string& text);
void commonButtonConfigChange(const engine::Node* root, int tag, int touchPriority,
                              const TapAction& action);

}  // namespace RZPartsGenerator
