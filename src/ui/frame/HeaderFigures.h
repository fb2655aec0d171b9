#pragma once

#include <vector>

#include "engine/Node.h"
#include "ui/frame/HeaderType.h"

namespace engine {
class ProgressTimer;
}
class RZLabelAtlas;
class RZSlideText;
class UserDataObject;

// What a header shows of the player: money, jewels and the like, level, experience and name.
class HeaderFigures : public engine::Node {
public:
    static HeaderFigures* create(HEADER_TYPE type);

    bool init(HEADER_TYPE type);
    using Node::init;

    void show(const UserDataObject& user);

private:
    void addLevel();
    void addName();
    void showLevel(int level);

    HEADER_TYPE m_type = HEADER_NORMAL;
    // Children, null where the header has none.
    std::vector<RZLabelAtlas*> m_numbers;
    RZLabelAtlas* m_level = nullptr;
    RZSlideText* m_name = nullptr;
    engine::ProgressTimer* m_experience = nullptr;
};
