#pragma once

#include <deque>
#include <functional>
#include <string>

#include "engine/Node.h"

class RZSlideText;

// What the last login has told about the bounty ranking, one after the other.
class BountyAnnouncements : public engine::Node {
public:
    // Null when there is nothing to tell. What it tells isn't told again.
    static BountyAnnouncements* create(std::function<void()> done);
    bool init(std::function<void()> done);
    using Node::init;

private:
    struct Announcement {
        const char* animation;
        std::string text;
    };

    void showNext();

    std::deque<Announcement> m_announcements;
    std::function<void()> m_done;
    RZSlideText* m_text = nullptr;  // a child
};
