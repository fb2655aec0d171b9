#pragma once

#include <array>
#include <atomic>
#include <chrono>
#include <functional>
#include <string>

#include "tests/road/Player.h"
#include "ui/scene/RZScene.h"

namespace sample {
class World;
}

enum Side { LEFT, RIGHT };
constexpr const char* kNames[] = {"ハヤテ", "シグレ"};

// What two phones and the servers know of each other, in memory that they share.
struct Table {
    std::array<std::atomic<int>, 2> marks{};
    std::array<std::atomic<bool>, 2> isGone{};
    // How often a game has been killed.
    std::array<std::atomic<int>, 2> kills{};
    std::array<std::array<char, 64>, 2> servers{};
    std::atomic<bool> isOpen{false};
    std::atomic<bool> isRightCutOff{false};
    std::array<char, 16> passcode{};
    // For whoever plays to note what he likes.
    std::array<std::array<std::atomic<int>, 16>, 2> notes{};
};

// One of two phones, in a process of its own. Both live at the same time.
class CoopFriend : public PhoneOwner {
public:
    CoopFriend(const std::string& device, Table& table, Side side, const std::string& name);

    // Real time: whatever goes wrong, everybody comes to an end.
    bool until(const std::function<bool()>& mark,
               std::chrono::seconds patience = std::chrono::seconds(180));
    void rest(double seconds);
    void tap(const std::string& text);
    void tap(float x, float y);
    template <class Screen>
    bool comesTo() {
        return isThere(until([] {
            const Screen* screen = RZScene<Screen>::current();
            return screen && !screen->isBusy();
        }));
    }
    // Waits for the other at the same mark, and both take a picture.
    void look();

    void openEvent();
    void chooseQuest();
    void makeRoom();
    void forgetRoom() { table.passcode.fill(0); }
    void findRoom();
    // With his crew.
    void seesPartner();
    // From his room into the battle, as who has made it.
    void departs();
    // From both servers.
    void cutOff();
    // The game ends at once, and he starts it again: his part begins anew.
    [[noreturn]] void kill();
    // So often that has happened.
    int lives() const { return table.kills[side]; }

    // Taps whoever can be tapped, one after the other.
    bool fight();
    // Through all that a battle brings.
    void comesBack();

    Table& table;
    const Side side;
    const std::string name;

private:
    bool isThere(bool isThere);
    // At the same pace, so that neither lives faster than the other.
    void frame();
};

using Part = std::function<void(CoopFriend& self)>;

// Each plays his part on a phone of his own, in one world, which may be made ready before. What
// they have looked at lies side by side in the pictures of that name.
void playTogether(const std::string& name, const Part& left, const Part& right,
                  const std::function<void(sample::World& world)>& prepare = {});
