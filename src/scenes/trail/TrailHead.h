#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Node.h"

class RZSSPlayer;

// Somebody of the trail who speaks, before the player may choose. His picture, name and words come
// where the animation has them.
class TrailHead : public engine::Node {
public:
    struct Content {
        std::string film;
        engine::Node* picture = nullptr;
        std::string name = {};
        std::string words = {};
        std::string voice = {};
    };
    // The speaker cut out as the animations need him; null when a picture is missing.
    static engine::Node* createPicture(int characterId);
    // Says something that bosses and helpers say.
    static void letSpeak(Content& content, int characterId);

    // Calls once he has spoken, at the latest when the animation is over.
    static TrailHead* create(const Content& content, std::function<void()> done);
    bool init(const Content& content, std::function<void()> done);
    using Node::init;

    void update(float dt) override;

private:
    struct Guest {
        const char* part;
        engine::Node* node;  // a child
    };
    void add(const char* part, engine::Node* node, int depth);

    std::function<void()> m_done;
    std::string m_voice;
    std::vector<Guest> m_guests;
    RZSSPlayer* m_film = nullptr;  // a child
    int m_frames = 0;
};
