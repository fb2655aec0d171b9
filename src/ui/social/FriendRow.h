#pragma once

#include <vector>

#include "data/social/FriendData.h"
#include "engine/Node.h"

namespace engine {
class Sprite;
}
namespace rzlayout {
class Layout;
}
class RZCharacterIconSprite;
class RZSlideText;

// A player in a list. Who shows it decides about taps.
class FriendRow : public engine::Node {
public:
    using Event = EventCharacterBoosts::Event;

    static const engine::Size& size();
    // A row stands a little higher than its place, since the bounty hangs over its lower edge.
    static constexpr float TOP_MARGIN = 5;

    static FriendRow* createForFriend(const FriendData& player);
    // The event whose characters are marked, if one runs.
    static FriendRow* createForHelper(const FriendData& player, std::optional<Event> event = {});
    // For going alone.
    static FriendRow* createWithoutHelper();
    static FriendRow* createForRanking(const FriendData& player, int64_t score, bool isOwn);

    // Null without a player.
    RZCharacterIconSprite* getIcon() const { return m_icon; }
    // Places on the screen.
    bool isOnIcon(const engine::Point& place) const;
    bool isOnProfile(const engine::Point& place) const;

private:
    static FriendRow* create(const rzlayout::Layout& background);

    // Where the layout has it, counted from the row's upper edge.
    engine::Sprite* add(const rzlayout::Layout& picture);
    void addText(const std::string& text, const rzlayout::Layout& layout);
    void addNumber(int64_t number, const rzlayout::Layout& layout);
    RZSlideText* addSliding(const std::string& text, const rzlayout::Layout& layout, bool isPlain);
    void addIcon(const FriendData& player, const rzlayout::Layout& layout);
    void addTitle(const FriendData& player, const rzlayout::Layout& badge,
                  const rzlayout::Layout& title);
    void addBounty(const std::string& bounty, const rzlayout::Layout& frame,
                   const rzlayout::Layout& text);
    void addLevel(int rank, const rzlayout::Layout& layout);
    void addCard(const FriendData& player);
    void startTexts();

    std::vector<RZSlideText*> m_texts;
    // Children.
    engine::Sprite* m_background = nullptr;
    RZCharacterIconSprite* m_icon = nullptr;
    engine::Node* m_profile = nullptr;
};
