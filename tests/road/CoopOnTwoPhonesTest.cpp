#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <optional>
#include <thread>

#include "battle/actors/Battle.h"
#include "battle/bars/StatusChip.h"
#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "framework/core/Clock.h"
#include "phone/Screen.h"
#include "sample/server/GameServer.h"
#include "sample/server/World.h"
#include "scenes/coop/CoopLobbyScene.h"
#include "scenes/coop/CoopQuestScene.h"
#include "scenes/coop/CoopRoomsScene.h"
#include "scenes/coop/CoopTopScene.h"
#include "scenes/quest/QuestScene.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"
#include "tests/road/Player.h"
#include "tests/road/SideBySide.h"
#include "text/common.h"
#include "text/initialize.h"
#include "text/multi_quest_event_room_matching.h"
#include "text/multi_quest_event_room_select.h"

namespace {

namespace lobby = rzresource::multi_quest_event_room_matching;
namespace rooms = rzresource::multi_quest_event_room_select;

enum Side { LEFT, RIGHT };
constexpr const char* kNames[] = {"ハヤテ", "シグレ"};
constexpr const char* kCodes[] = {"111111111", "222222222"};

// Seconds, and not of the game: whatever goes wrong, everybody comes to an end.
constexpr unsigned kLongestTest = 600;
constexpr std::chrono::seconds kPatience{60};
constexpr std::chrono::seconds kPatienceToFight{240};

// What two phones and the servers know of each other, in memory that they share.
struct Table {
    std::array<std::atomic<int>, 2> marks{};
    std::array<std::atomic<bool>, 2> isGone{};
    std::array<std::array<char, 64>, 2> servers{};
    std::atomic<bool> isOpen{false};
    std::atomic<bool> isRightCutOff{false};
    std::array<char, 16> passcode{};
};

// One of two phones, in a process of its own. Both live at the same time.
class CoopFriend : public PhoneOwner {
public:
    CoopFriend(const std::string& device, Table& table, Side side, const std::string& name)
        : PhoneOwner(device, table.servers[side].data(), 320, 480),
          m_table(table),
          m_side(side),
          m_name(name) {}

    bool until(const std::function<bool()>& mark, std::chrono::seconds patience = kPatience) {
        const auto end = std::chrono::steady_clock::now() + patience;
        while (!mark()) {
            if (std::chrono::steady_clock::now() > end) {
                return false;
            }
            frame();
        }
        return true;
    }
    void rest(double seconds) {
        for (int i = 0; i < seconds * 60; ++i) {
            frame();
        }
    }
    void tap(const std::string& text) {
        EXPECT_TRUE(until([this, &text] { return tapText(phone, text); })) << text;
        rest(1);
    }
    void tap(float x, float y) {
        phone.tap(x, y);
        rest(1);
    }
    template <class Screen>
    bool comesTo() {
        const bool isThere = until([] {
            const Screen* screen = RZScene<Screen>::current();
            return screen && !screen->isBusy();
        });
        EXPECT_TRUE(isThere) << kNames[m_side];
        if (!isThere) {
            phone.savePicture(picturePath(m_name + "-lost-" + std::to_string(m_side)));
        }
        rest(0.5);
        return isThere;
    }
    // Waits for the other at the same mark, and both take a picture.
    void look() {
        const int mark = ++m_table.marks[m_side];
        EXPECT_TRUE(until([&] {
            return m_table.isGone[1 - m_side] || m_table.marks[1 - m_side] >= mark;
        })) << kNames[m_side]
            << " waits at " << mark;
        phone.savePicture(picturePath(m_name + (m_side == LEFT ? "-left-" : "-right-") +
                                      std::to_string(mark - 1)));
    }

    void openEvent() {
        EXPECT_TRUE(comesHome());
        tap(35, 24);
        tap(160, 158);
        comesTo<CoopTopScene>();
    }
    void chooseQuest() {
        tap(160, 148);
        comesTo<CoopQuestScene>();
        tap(110, 330);
        comesTo<CoopRoomsScene>();
    }
    void makeRoom() {
        chooseQuest();
        tap(160, 82);
        tap(rooms::CREATE_STR);
        comesTo<CoopLobbyScene>();
        // The code is hidden until it's copied.
        phone.tap(40, 396);
        rest(0.3);
        phone.get("clipboard").copy(m_table.passcode.data(), m_table.passcode.size() - 1);
    }
    void forgetRoom() { m_table.passcode.fill(0); }
    // From both servers.
    void cutOff() {
        phone.set("realtime", "offline");
        m_table.isRightCutOff = true;
    }
    void findRoom() {
        EXPECT_TRUE(until([this] { return m_table.passcode[0] != 0; }));
        tap(42, 190);
        comesTo<CoopRoomsScene>();
        tap(44, 82);
        phone.tap(160, 240);
        rest(0.5);
        phone.enterText(m_table.passcode.data());
        rest(0.5);
        tap(rooms::JOIN_ROOM);
        comesTo<CoopLobbyScene>();
    }

    void turnPage() {
        constexpr float kHeight = 180;
        phone.touchBegan(0, 240, kHeight);
        for (float x = 240; x > 60; x -= 20) {
            phone.touchMoved(0, x, kHeight);
            frame();
        }
        phone.touchEnded(0, 60, kHeight);
        rest(1);
    }

    // With his crew.
    void seesPartner() {
        EXPECT_TRUE(
            until([this] { return isShown(kNames[1 - m_side]) && !isShown(lobby::UNKNOWN_STR); }));
        rest(0.5);
    }

    // Taps whoever can be tapped, one after the other.
    bool fight() {
        EXPECT_TRUE(until([] { return RZScene<Quest::QuestScene>::current(); }));
        int frame = 0;
        return until(
            [&] {
                auto* const battle = RZScene<Quest::QuestScene>::current();
                if (!battle) {
                    return true;
                }
                Quest::BattleRun& run = battle->run();
                // Hints come in between.
                if (++frame % 20 != 0 || tapText(phone, rzresource::common::OK_STR)) {
                    return false;
                }
                if (run.logic && run.logic->state() == Quest::DirectorState::PlayerTurn) {
                    const auto waits = [](const Quest::Actor& ally) {
                        return ally.status.tapOrder < 0;
                    };
                    if (const Quest::Actor* ally = run.battle->field.allies.find(waits)) {
                        const engine::Point point =
                            Quest::StatusChip::at(run, ally->slotIndex)->touchPoint();
                        phone.tap(point.x, point.y);
                    }
                }
                return false;
            },
            kPatienceToFight);
    }
    // Through all that a battle brings.
    void comesBack() {
        EXPECT_TRUE(goesOnUntil([] { return isShown("終了する"); }));
        tap("終了する");
        comesTo<CoopTopScene>();
    }

private:
    // At the same pace, so that neither lives faster than the other. In a room a busy machine must
    // not look like a dead line.
    void frame() {
        const bool isInRoom = RZScene<CoopLobbyScene>::current() && !m_table.isRightCutOff;
        const auto next =
            std::chrono::steady_clock::now() + std::chrono::milliseconds(isInRoom ? 6 : 3);
        phone.frame();
        std::this_thread::sleep_until(next);
    }

    Table& m_table;
    const Side m_side;
    const std::string m_name;
};

using Part = void (*)(CoopFriend& self);

// They start before the servers do, since a process with threads can't be doubled.
pid_t startPhone(Table& table, Side side, const std::string& name, const std::string& device,
                 Part play) {
    std::fflush(nullptr);
    const pid_t process = ::fork();
    if (process == 0) {
        ::alarm(kLongestTest);
        while (!table.isOpen) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        CoopFriend self(device, table, side, name);
        play(self);
        table.isGone[side] = true;
        std::fflush(nullptr);
        std::_Exit(testing::Test::HasFailure());
    }
    return process;
}

void playTogether(const std::string& name, Part left, Part right) {
    inOwnProcess([&] {
        ::alarm(kLongestTest);
        void* const memory = ::mmap(nullptr, sizeof(Table), PROT_READ | PROT_WRITE,
                                    MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        Table& table = *new (memory) Table;
        const DeviceFolder devices[2];
        const std::array processes = {startPhone(table, LEFT, name, devices[LEFT].path(), left),
                                      startPhone(table, RIGHT, name, devices[RIGHT].path(), right)};
        Clock::hold(kNoonInJapan * 1'000'000);
        const auto world = std::make_shared<sample::World>("", "veteran");
        std::array<std::optional<GameServer>, 2> servers;
        for (const Side side : {LEFT, RIGHT}) {
            servers[side].emplace(0, world);
            const auto player = servers[side]->player();
            player->figures["nickname"] = kNames[side];
            player->figures["code"] = kCodes[side];
            servers[side]->address().copy(table.servers[side].data(), 63);
        }
        table.isOpen = true;
        for (const Side side : {LEFT, RIGHT}) {
            int status = -1;
            while (::waitpid(processes[side], &status, WNOHANG) == 0) {
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
                if (table.isRightCutOff) {
                    servers[RIGHT].reset();
                }
            }
            table.isGone[side] = true;
            EXPECT_EQ(status, 0) << kNames[side];
        }
    });
    joinPictures(name);
}

// Then they meet once more, and the host kills the game.
TEST(CoopOnTwoPhonesTest, FightTogetherAndComeBack) {
    playTogether(
        "coop-phones",
        [](CoopFriend& self) {
            self.openEvent();
            self.makeRoom();
            self.seesPartner();
            self.look();
            EXPECT_TRUE(self.until([&] {
                tapText(self.phone, lobby::START_STR);
                self.rest(0.5);
                return RZScene<Quest::QuestScene>::current() != nullptr;
            }));
            self.rest(1.5);
            self.look();
            EXPECT_TRUE(self.fight());
            self.rest(1.5);
            self.look();
            self.comesBack();
            self.forgetRoom();
            self.look();
            self.makeRoom();
            self.seesPartner();
            self.look();
            std::_Exit(testing::Test::HasFailure());
        },
        [](CoopFriend& self) {
            self.openEvent();
            self.findRoom();
            self.seesPartner();
            self.look();
            // The crew that he sees plays.
            self.turnPage();
            self.tap(lobby::READY_STR);
            EXPECT_TRUE(self.until([] {
                auto* const battle = RZScene<Quest::QuestScene>::current();
                return battle && battle->run().battle->quest.deckPosition == 2;
            }));
            self.rest(1.5);
            self.look();
            EXPECT_TRUE(self.fight());
            self.rest(1.5);
            self.look();
            self.comesBack();
            self.look();
            self.findRoom();
            self.seesPartner();
            self.look();
            const std::string told = lobby::DISSOLVED_ROOM;
            EXPECT_TRUE(self.until([&] { return isShown(told.substr(0, told.find('\n'))); }));
            self.rest(0.5);
            self.look();
            self.tap(rzresource::common::OK_STR);
            self.comesTo<CoopRoomsScene>();
        });
}

// Nobody hears of the guest any more: his place is free again.
TEST(CoopOnTwoPhonesTest, AGuestIsCutOff) {
    playTogether(
        "coop-guest-gone",
        [](CoopFriend& self) {
            self.openEvent();
            self.makeRoom();
            self.seesPartner();
            self.look();
            EXPECT_TRUE(self.until([] { return !isShown(kNames[RIGHT]); }));
            self.rest(1);
            self.look();
            self.phone.backKey();
            self.rest(1);
            self.tap(rzresource::common::YES_STR);
            self.comesTo<CoopRoomsScene>();
        },
        [](CoopFriend& self) {
            self.openEvent();
            self.findRoom();
            self.seesPartner();
            self.look();
            self.cutOff();
            const std::string told = rzresource::initialize::RETRY_UNDER_GOOD_NETWORK_CONDITION;
            EXPECT_TRUE(self.until([&] { return isShown(told.substr(0, told.find('\n'))); }));
            self.rest(0.5);
            self.look();
        });
}

void playWithAnybody(CoopFriend& self) {
    self.openEvent();
    self.chooseQuest();
    self.tap(44, 82);
    EXPECT_TRUE(self.until([] {
        auto* const battle = RZScene<Quest::QuestScene>::current();
        return battle && battle->run().partner;
    }));
    self.rest(2);
    self.look();
}

TEST(CoopOnTwoPhonesTest, MeetByChance) {
    playTogether("coop-chance", playWithAnybody, playWithAnybody);
}

}  // namespace
