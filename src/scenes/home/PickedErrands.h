#pragma once

#include <functional>
#include <vector>

#include "data/errand/ErrandBook.h"
#include "engine/Node.h"

namespace rzlayout {
class Layout;
}
class RZSlideText;

// The errands that the player should do next, in turns: first how far he is, then what he gets.
class PickedErrands : public engine::Node {
public:
    using Chosen = std::function<void(const Errand& errand)>;

    // Begins with the errand of that number. Null without any.
    static PickedErrands* create(const std::vector<Errand>& errands, size_t first,
                                 const Chosen& challenge, int priority);
    bool init(const std::vector<Errand>& errands, size_t first, const Chosen& challenge,
              int priority);
    using Node::init;

    void update(float dt) override;

private:
    RZSlideText* addText(engine::Node* parent, const engine::Point& place, int width, int pattern);
    engine::Node* addPart(const char* picture, const rzlayout::Layout& text, RZSlideText*& line);
    void show();

    std::vector<Errand> m_errands;
    size_t m_current = 0;
    float m_elapsed = 0;
    float m_progressSeconds = 0;
    float m_allSeconds = 0;
    // Children.
    engine::Node* m_progress = nullptr;
    engine::Node* m_gift = nullptr;
    RZSlideText* m_title = nullptr;
    RZSlideText* m_progressText = nullptr;
    RZSlideText* m_giftText = nullptr;
};
