#pragma once

#include <map>

#include "engine/AtlasLabel.h"

// A number whose characters stand as close as their shapes allow: a comma takes less room than a
// digit.
class RZCompactLabelAtlas : public engine::AtlasLabel {
public:
    struct Option {
        std::string file;
        float cellWidth = 0;
        float cellHeight = 0;
        // How far each character leads on, unless it has a width of its own.
        float standardWidth = 0;
        char32_t firstCharacter = 0;
        std::map<char32_t, float> widths;
    };
    enum DefinedOptionKey {
        ASSAULT_RUMBLE_SCORE,
        ASSAULT_RUMBLE_SINGLE_SCORE,
        ASSAULT_RUMBLE_LEVEL,
        YELLOW_NUMBER,
    };

    // Null when the picture is missing.
    static RZCompactLabelAtlas* create(const std::string& text, const Option& option);
    static RZCompactLabelAtlas* create(const std::string& text, DefinedOptionKey key) {
        return create(text, getDefinedOptions(key));
    }
    static const Option& getDefinedOptions(DefinedOptionKey key);
    // The text ends at the place unless the anchor says otherwise. Nothing without the picture.
    static void add(engine::Node* parent, const std::string& text, DefinedOptionKey key,
                    const engine::Point& place, const engine::Point& anchor = {1, 0.5f});
    // Its groups of three digits stand apart.
    static void add(engine::Node* parent, int64_t number, DefinedOptionKey key,
                    const engine::Point& place, const engine::Point& anchor = {1, 0.5f});

protected:
    void updateAtlasValues() override;

private:
    Option m_option;
};
