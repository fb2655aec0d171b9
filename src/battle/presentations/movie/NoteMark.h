#pragma once

#include <string>

#include "battle/presentations/movie/MovieNotes.h"
#include "engine/Node.h"

namespace Quest {

// A ring that closes in on a note, and what shines in its middle.
class NoteMark : public engine::Node {
public:
    // A held one turns, in an animation of the skill's own.
    static NoteMark* create(const MovieNote& note, const std::string& skill);
    bool initWithNote(const MovieNote& note, const std::string& skill);

    // One frame further. It goes by itself once it has faded.
    void step();
    void judge(const MovieNotes::Judgement& judgement);

private:
    // Children.
    RZSSPlayer* m_ring = nullptr;
    RZSSPlayer* m_middle = nullptr;
    std::string m_turning;
    bool m_isHeld = false;
    int m_fadeLeft = -1;
};

}  // namespace Quest
