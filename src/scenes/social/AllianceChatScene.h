#pragma once

#include "data/social/AllianceData.h"
#include "data/social/LiveRoom.h"
#include "engine/MenuItem.h"
#include "ui/scene/RZNormalScene.h"

class ChatInput;
class ChatList;

// The members of the player's alliance talk. It lies over the alliance's screen.
class AllianceChatScene : public RZNormalScene, public LiveRoomListener {
public:
    AllianceChatScene(int64_t allianceId, AllianceData alliance, bool isReadOnly)
        : m_id(allianceId), m_alliance(std::move(alliance)), m_isReadOnly(isReadOnly) {}

    void initAppearance() override;
    void update(float dt) override;
    void roomChanged() override { m_isOutdated = true; }

protected:
    void backButtonPressed() override;

private:
    void build();
    void raise(float height, float boxGrowth);
    void showMenu(const std::string& userCode);

    void postText(const std::string& text);
    void postStamp(int stamp);
    // Asks the server whether the player is still a member, and then posts.
    void whenMember(std::function<void()> post);
    void endPost(bool isPosted, const std::string& text);
    void refuse(const std::string& why, std::function<void()> then = {});

    int64_t m_id;
    AllianceData m_alliance;
    bool m_isReadOnly;
    bool m_isOutdated = false;
    bool m_isPosting = false;
    // Children.
    engine::Node* m_background = nullptr;
    ChatList* m_list = nullptr;
    ChatInput* m_input = nullptr;
    engine::MenuItem* m_back = nullptr;
};
