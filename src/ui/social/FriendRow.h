#pragma once

#include "data/social/FriendData.h"
#include "ui/social/PlateRow.h"

// A player in a list. Who shows it decides about taps.
class FriendRow : public PlateRow {
public:
    using Event = EventCharacterBoosts::Event;

    static const engine::Size& size();
    static const engine::Size& sizeWithStones();
    // A row stands a little higher than its place, since the bounty hangs over its lower edge.
    static constexpr float TOP_MARGIN = 5;

    static FriendRow* createForFriend(const FriendData& player);
    // The same with his stones of the event for two, in a box above; "icon" is their picture.
    static FriendRow* createWithStones(const FriendData& player, const std::string& icon);
    // The event whose characters are marked, if one runs.
    static FriendRow* createForHelper(const FriendData& player, std::optional<Event> event = {});
    // The row for going alone.
    static FriendRow* createWithoutHelper();
    static FriendRow* createForRanking(const FriendData& player, int64_t score, bool isOwn);

    // Null without a player.
    RZCharacterIconSprite* getIcon() const { return m_icon; }
    // The sign by which his profile opens, null without one.
    engine::Node* getProfile() const { return m_profile; }
    // Places on the screen.
    bool isOnIcon(const engine::Point& place) const;
    bool isOnProfile(const engine::Point& place) const;

private:
    static FriendRow* create(const rzlayout::Layout& background);

    void addLevel(int level, const rzlayout::Layout& layout);
    void addCard(const FriendData& player);

    // Children.
    RZCharacterIconSprite* m_icon = nullptr;
    engine::Node* m_profile = nullptr;
};
