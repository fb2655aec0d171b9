#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/Node.h"

class RZCommonButton;
class RZLabelTTF;
class RZNormalScene;

// What a new room is for, and who may see it.
class NewRoomPopup : public engine::Node {
public:
    using Make = std::function<void(int publishScope, const std::vector<int64_t>& purposes)>;
    static void show(RZNormalScene& screen, const Make& make);

    bool init() override;

private:
    void addHeading(const std::string& title, float y);
    void tapPurpose(size_t index);
    void tapScope(size_t index);

    std::vector<int64_t> m_purposes;  // in the order in which they were chosen
    int m_scope = 1;
    // Children.
    std::vector<RZCommonButton*> m_purposeButtons;
    std::vector<RZCommonButton*> m_scopeButtons;
    RZLabelTTF* m_count = nullptr;
};
