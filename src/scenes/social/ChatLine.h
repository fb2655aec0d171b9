#pragma once

#include <string>

#include "data/social/LiveRoom.h"
#include "engine/Node.h"

// A line of the alliance's chat: who has written it, with his text in a bubble or his stamp.
class ChatLine : public engine::Node {
public:
    static constexpr float WIDTH = 298;
    // So many characters of a text are shown. Only the phone that writes counts them before.
    static constexpr int LONGEST = 512;

    // The height of a line. Its text is laid out for that.
    static float measure(const RoomMessage& message);

    static ChatLine* create(const RoomMessage& message, float height);
    bool init(const RoomMessage& message, float height);
    using Node::init;

    // The place is on the screen.
    bool isOnSender(const engine::Point& place) const;

private:
    engine::Node* createBody(const RoomMessage& message) const;
    void addSender(const RoomMessage& message);
    void addTime(const RoomMessage& message, engine::Node& body);

    engine::Node* m_sender = nullptr;  // a child
};
