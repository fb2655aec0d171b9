#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"

namespace engine {
class Sprite;
}
namespace rzlayout {
class Layout;
}
class RZCharacterIconSprite;
class RZSlideText;
struct FriendData;

// A row of a list: a plate with its parts at places of the layout tables. Who shows it decides
// about taps.
class PlateRow : public engine::Node {
public:
    // With room above the plate for rows whose parts hang over its lower edge.
    bool init(const rzlayout::Layout& background, float topMargin = 0);
    bool init(const engine::Size& size, const std::string& fileName, float topMargin = 0);
    using Node::init;

    // Places on the screen.
    static bool isOn(const engine::Node* part, const engine::Point& place);

protected:
    // Where the layout has it, counted from the row's upper edge.
    engine::Sprite* add(const rzlayout::Layout& picture);
    void addText(const std::string& text, const rzlayout::Layout& layout);
    // What players write is plain.
    RZSlideText* addSliding(const std::string& text, const rzlayout::Layout& layout, bool isPlain);
    // Empty for who has none.
    RZCharacterIconSprite* addIcon(const FriendData& player, const rzlayout::Layout& layout);
    // With the badge of the board game's highest league.
    void addTitle(const FriendData& player, const rzlayout::Layout& badge,
                  const rzlayout::Layout& title);
    // Counted from the row's lower edge.
    void addBounty(const std::string& bounty, const rzlayout::Layout& frame,
                   const rzlayout::Layout& text);
    // All sliding texts begin together.
    void startTexts();

    // A child.
    engine::Sprite* m_background = nullptr;

private:
    std::vector<RZSlideText*> m_texts;
};
