#pragma once

#include <string>
#include <vector>

#include "engine/Node.h"

class RZSlideText;

// The event's errands that aren't done yet, one title after the other.
class CoopErrandBalloon : public engine::Node {
public:
    // Empty when there are none.
    static CoopErrandBalloon* create();
    bool init() override;

private:
    void showNext(float);

    std::vector<std::string> m_titles;
    size_t m_next = 0;
    // Children.
    engine::Node* m_frame = nullptr;
    RZSlideText* m_text = nullptr;
};
