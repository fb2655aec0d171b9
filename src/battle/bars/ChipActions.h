#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "ui/animation/RZSSPlayer.h"

namespace Quest {

class Actor;
struct Battle;

// Which special actions a tap on the member would start now; several take turns in the chip's
// middle.
class ChipActions {
public:
    explicit ChipActions(engine::Node& chip) : m_chip(chip) {}

    // Once a tick. A toy strikes by itself.
    void update(const Battle& battle, const Actor& actor, bool mayBeTapped, bool strikesByItself);

private:
    void show(std::optional<size_t> action);
    void showFrames(const std::vector<std::string>& files);

    engine::Node& m_chip;
    std::optional<size_t> m_shown;
    int m_ticks = 0;
    // Null while its file is missing.
    RZSSPlayer* m_icon = nullptr;
    // Who was tapped has joined a skill's cooperation.
    RZSSPlayer* m_tap = nullptr;
    bool m_isTapped = true;
    // Lie over the icon and tell more about the action.
    std::vector<RZSSPlayer*> m_frames;
    std::vector<std::string> m_frameFiles;
};

// Whether the member can take part in a cooperation that the player can tap together now.
bool canJoin(const Battle& battle, const Actor& actor);

}  // namespace Quest
