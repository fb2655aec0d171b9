#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Node;
class Sprite;
}  // namespace engine

class RZSSPlayer;

// "loop,12": a command with its arguments, as frames of an animation carry it. A text that is no
// command has only its first word, which screens register for.
struct RZSSPlayerCommand {
    static constexpr size_t LONGEST_TEXT = 1024;
    static constexpr size_t MOST_ARGUMENTS = 9;

    static RZSSPlayerCommand parse(std::string_view text);

    std::string name;
    std::vector<std::string> arguments;
};

// Carries out the commands of animations: jumps, texts beside the picture, sounds, tints.
class RZSSUserDataManager {
public:
    // Texts and numbers that screens put in the place of "[d00]" to "[d19]".
    static void setWorkData(int slot, const std::string& value);
    static void setWorkData(int slot, int value) { setWorkData(slot, std::to_string(value)); }
    static std::string setNumberTag(std::string text);

    // The node is the player's parent, where texts go; the sprite has drawn the part that carries
    // the command, if any. Without a text the labels of the animation are taken away.
    static void userDataCtrl(engine::Node* node, RZSSPlayer* player, const std::string* text,
                             engine::Sprite* sprite);
    static void AllTagClear(engine::Node* node);
};
