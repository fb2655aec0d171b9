#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/Color.h"
#include "ui/widgets/ScrolledButtons.h"

// Stacks sections of buttons from the top, for a popup that scrolls them. After each tap all show
// their state.
class FilterColumn {
public:
    static constexpr float WIDTH = 275;

    explicit FilterColumn(ScrolledButtons& buttons);

    // ---- parts, for the caller to add ----
    using Question = std::function<bool()>;
    // A picture, under a shadow while it is off. The margin widens where it can be touched.
    engine::Node* createButton(const std::string& image, const std::string& shadow,
                               const Question& isOn, std::function<void()> tap, float margin = 0);
    // The same as a plate with a caption.
    engine::Node* createPlate(const std::string& caption, const Question& isOn,
                              std::function<void()> tap);
    // A button that shows one of two pictures.
    engine::Node* createSwitch(const std::string& on, const std::string& off, const Question& isOn,
                               std::function<void()> tap = {});
    // The same for a button that does nothing while it is off.
    engine::Node* createClearer(const std::string& on, const std::string& off, const Question& isOn,
                                std::function<void()> tap);
    // For a node of the caller's own.
    void makeTappable(engine::Node* button, std::function<void()> tap, float margin = 0,
                      const Question& canBeTapped = {});
    void showWhile(engine::Node* part, const Question& question);

    // ---- rows ----
    void addGap(float height) { m_height += height; }
    // With a button at the right.
    void addCaption(const std::string& image, engine::Node* button = nullptr);
    void addNode(engine::Node* node, float x = WIDTH / 2);
    // In columns. A row that isn't full stands in the middle, and above the others if wanted.
    void addGrid(const std::vector<engine::Node*>& nodes, int columns, float rowGap = 0,
                 bool isShortRowFirst = false);

    // All rows, on a ground that is at least so high.
    engine::Node* finish(float height, const engine::Color4& ground);

private:
    static constexpr float LEFT = 14;
    static constexpr float RIGHT = 21;

    void addRow(std::span<engine::Node* const> nodes, int columns);

    ScrolledButtons& m_buttons;
    std::shared_ptr<std::vector<std::function<void()>>> m_looks;
    engine::Node* m_content;  // its origin is the upper left corner
    float m_height = 0;
};
