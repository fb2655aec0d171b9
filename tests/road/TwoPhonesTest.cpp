/*
 * Lets two phones fight one battle together, each in a process of its own with its own server,
 * while both servers share one world. playTogether() forks the phones first; they wait at a pipe
 * until the servers stand and their addresses are written to it. Each phone then plays its part, a
 * member function of OnePhone, and its result comes back as the exit status. Meanwhile the parent
 * keeps breaking the connection, if asked to, and at the end joins the pictures of both phones.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <deque>
#include <thread>

#include "battle/flow/QuestLogic.h"
#include "battle/run/BattleRun.h"
#include "data/user/UserDataManager.h"
#include "engine/Director.h"
#include "framework/core/KorvelCommon.h"
#include "phone/Phone.h"
#include "phone/Screen.h"
#include "sample/server/GameServer.h"
#include "sample/server/World.h"
#include "scenes/quest/QuestScene.h"
#include "tests/battle/FighterTexts.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/Json.h"
#include "tests/kit/SampleResources.h"
#include "tests/kit/Screens.h"
#include "tests/kit/Stage.h"
#include "tests/road/Player.h"
#include "tests/road/SideBySide.h"
#include "text/common.h"
#include "text/quest.h"

namespace Quest {
namespace {

// Both phones name the same room, which is how they meet in the shared world.
constexpr uint64_t kRoom = 9;

// Who strikes early and often.
std::string striker(int id, int column, int row, int x, int health) {
    return fighter(id, column, row, x,
                   R"("health":)" + std::to_string(health) +
                       R"(,"attack_damage":120,"ai":{"attack_interval":3,"start_at":2},)");
}

std::string crew(int first) {
    // Three fighters with ids that follow each other: crew(1) has 1 to 3 and crew(4) has 4 to 6,
    // so the two crews don't overlap.
    return striker(first, 2, 1, 30, 3000) + "," + striker(first + 1, 1, 1, 90, 3000) + "," +
           striker(first + 2, 1, 2, 70, 3000);
}

// One of two phones, in a process of its own.
struct OnePhone {
    OnePhone(const std::string& server, bool isFirst)
        : phone({.dataFolder = folder.path(), .isHeadless = true}) {
        // Set before the first frame, so that the game has the address from the start.
        KorvelCommon::m_host_app = server;
        phone.frame();
        engine::Director::instance().reset();
        resources.emplace();
        const int self = isFirst ? 1 : 2;
        UserDataManager::getInstance().saveUserJSON(
            Json("{'id':" + std::to_string(self) + ",'nickname':'Self'}"));
        CoopBattle coop;
        coop.isMultiBattle = true;
        coop.userCoopRoomId = kRoom;
        coop.realtimeDatabaseUrl = server + "/realtime";
        coop.isHostUser = coop.isTurnFirst = isFirst;
        // The ids are 1 and 2, so the partner is 3 - 1 = 2 or 3 - 2 = 1.
        coop.partnerUserId = 3 - self;
        coop.partnerNickname = isFirst ? "Second" : "First";
        battle = scene = new QuestScene(
            {.questId = 101, .areaId = 1, .deckPosition = 1, .multiBattleData = coop});
        runScreen(scene);
    }

    bool isIn(DirectorState state) const { return scene->run().logic->state() == state; }

    void look(const std::string& name) { phone.savePicture(picturePath(name)); }

    // Taps whoever can be tapped, one after the other.
    bool playUntil(const std::function<bool()>& mark) {
        // Counts the calls, one for each look at the condition. The mark is asked each time, but
        // only every twentieth call taps.
        int frame = 0;
        return phone.runUntil(
            [&] {
                if (mark()) {
                    return true;
                }
                if (++frame % 20 == 0) {
                    tapNextAlly(phone, scene->run());
                }
                return false;
            },
            240);
    }

    bool win(const std::string& name) {
        int frame = 0;
        int picture = 0;
        return playUntil([&] {
            // At most 40 pictures, one in 120 calls. They are numbered from 0 without gaps,
            // because joinPictures() stops at the first number that lacks a half.
            if (++frame % 120 == 0 && picture < 40) {
                look(name + "-" + std::to_string(picture++));
            }
            return scene->run().logic->isCleared();
        });
    }

    // The battle is left, and what comes after it stands.
    bool isOut() const { return !battle && engine::Director::instance().getRunningScene(); }

    // Gives up by the menu, in his own turn.
    bool leave(const std::string& name) {
        // The menu is opened only in his own turn; if that doesn't come in time, the part has
        // failed.
        if (!phone.runUntil([&] { return isIn(DirectorState::PlayerTurn); }, 60)) {
            return false;
        }
        phone.run(2);
        phone.backKey();
        phone.run(1);
        look(name + "-0");
        // If the entry isn't found, nothing is confirmed below, but the pictures are still taken.
        // This part and stay() both number theirs 0, 1 and 2, so that they can be joined in pairs.
        const bool isAsked = tapText(phone, rzresource::quest::MENU_RETIRE);
        phone.run(1);
        look(name + "-1");
        const bool isLeft = isAsked && tapText(phone, rzresource::common::YES_STR) &&
                            phone.runUntil([&] { return isOut(); }, 30);
        phone.run(2);
        look(name + "-2");
        return isLeft;
    }

    // Plays on until he is told that nobody is there any more, and gets out, too.
    bool stay(const std::string& name) {
        phone.runUntil([&] { return isIn(DirectorState::CoopPartnerTurn); }, 60);
        phone.run(3);
        look(name + "-0");
        const std::string text = rzresource::quest::IS_PARTNER_GIVE_UP;
        // Only the first line of the text is looked for. Without a line break, find() gives npos
        // and the whole text is.
        const bool isTold = playUntil([&] { return isShown(text.substr(0, text.find('\n'))); });
        phone.run(1);
        look(name + "-1");
        const bool isLeft = isTold && tapText(phone, rzresource::common::OK_STR) &&
                            phone.runUntil([&] { return isOut(); }, 30);
        phone.run(2);
        look(name + "-2");
        return isLeft;
    }

    // Members are built in this order and destroyed in reverse: the phone needs the path of the
    // folder when it is made, and the folder has to outlast it.
    DeviceFolder folder;
    Phone phone;
    std::optional<DeliveredResources> resources;
    QuestScene* scene = nullptr;
    // Becomes empty when the scene is deleted, which is how isOut() knows. The plain pointer
    // beside it doesn't, so it must not be used after the battle is left.
    WeakPointer<QuestScene> battle;
};

// It starts before the servers do, since a process with threads can't be doubled.
struct Process {
    using Part = bool (OnePhone::*)(const std::string& name);
    Process(bool isFirst, const std::string& name, Part play) {
        EXPECT_EQ(::pipe(pipe.data()), 0);
        // Whatever is still buffered would be copied into the child and printed by both.
        std::fflush(nullptr);
        id = ::fork();
        if (id == 0) {
            char address[64]{};
            // Waits until start() writes the address. One byte is kept back, and a failed read
            // counts as an empty address.
            const ssize_t length = ::read(pipe[0], address, sizeof address - 1);
            OnePhone phone(std::string(address, static_cast<size_t>(std::max<ssize_t>(0, length))),
                           isFirst);
            // Calls the part that was chosen and ends the child with its result; playTogether()
            // expects the status 0. The child must not get back into the test.
            endOwnProcess((phone.*play)(name + (isFirst ? "-left" : "-right")));
        }
    }
    void start(const GameServer& server) const {
        const std::string& address = server.address();
        EXPECT_GT(::write(pipe[1], address.data(), address.size()), 0);
    }
    // With WNOHANG, waitpid() gives 0 while the child runs. When it has ended, the call fills in
    // the status and the child can't be waited for again.
    bool isRunning() { return ::waitpid(id, &status, WNOHANG) == 0; }

    std::array<int, 2> pipe{};
    pid_t id = 0;
    // Stays -1 until the child has been waited for, so it also tells whether to ask again.
    int status = -1;
};

// The connection breaks with the first try of each turn that is sent.
class BrokenLine {
public:
    explicit BrokenLine(GameServer& server) : m_server(server) { cut(); }
    void watch() {
        for (const GameServer::Request& request : m_server.takeRequests()) {
            // The constructor has the first try break. The second gets through and sets up the
            // next break, so the third breaks and the fourth gets through.
            if (request.path.starts_with(kPath) && ++m_tries % 2 == 0) {
                cut();
            }
        }
    }
    int tries() const { return m_tries; }

private:
    static constexpr const char* kPath = "/coops/update_sync_data";

    void cut() {
        m_server.answer(kPath,
                        {.connection = GameServer::Answer::Connection::BreaksHalfway, .times = 1});
    }

    GameServer& m_server;
    int m_tries = 0;
};

void playTogether(const std::string& name, bool isLineBroken = false,
                  Process::Part leftPart = &OnePhone::win,
                  Process::Part rightPart = &OnePhone::win) {
    // Both are forked before any server exists, as the servers bring threads.
    Process left(true, name, leftPart);
    Process right(false, name, rightPart);
    const auto world = std::make_shared<sample::World>();
    GameServer first(0, world);
    GameServer second(0, world);
    for (const bool isFirst : {true, false}) {
        GameServer& server = isFirst ? first : second;
        // The first phone has the crew from 1 and the second the one from 4. For the partner's
        // crew, 5 - own gives the other number: 5 - 1 = 4 and 5 - 4 = 1.
        const int own = isFirst ? 1 : 4;
        server.setUserValue("id", isFirst ? 1 : 2);
        // Begins with a comma and closes the brace, as it is put in after the number of each wave.
        // Both waves have the same two enemies.
        const std::string wave = ",\"characters\":[" + striker(11, 1, 1, 230, 300) + "," +
                                 striker(12, 1, 2, 250, 200) + "]}";
        server.answer("/quests/start.json",
                      {.body = R"({"user_quest_id":1,"sounds":{"normal":"","boss":""},)"
                               R"("background":{"file_list":["sample_battle_sea.ssd"]},)"
                               R"("coop":{"write_interval_msec":300},"allies":[)" +
                               crew(own) + R"(],"enemies":[{"wave":1)" + wave + R"(,{"wave":2)" +
                               wave + "]}"});
        server.answer("/coops/coop_user_deck",
                      {.body = "{\"coop_allies\":[" + crew(5 - own) + "],\"ship\":{\"id\":1}}"});
    }
    // Stays empty when the line is whole, and the loops over it then do nothing.
    std::deque<BrokenLine> lines;
    if (isLineBroken) {
        world->database.setTrouble(
            {.delay = std::chrono::milliseconds(100), .lost = 20, .doubled = 20, .late = 20});
        lines.emplace_back(first);
        lines.emplace_back(second);
    }
    // The phones get their addresses only now, so no request can come before the answers are set.
    left.start(first);
    right.start(second);
    for (bool isRunning = true; isRunning;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        std::ranges::for_each(lines, &BrokenLine::watch);
        // Each child is asked by itself, since asking within the condition below would skip the
        // right one as long as the left one runs.
        const bool isLeftRunning = left.status == -1 && left.isRunning();
        const bool isRightRunning = right.status == -1 && right.isRunning();
        isRunning = isLeftRunning || isRightRunning;
    }
    EXPECT_EQ(left.status, 0);
    EXPECT_EQ(right.status, 0);
    for (const BrokenLine& line : lines) {
        // More than one try shows that the turn was sent again after the first break.
        EXPECT_GT(line.tries(), 1);
    }
    joinPictures(name);
}

TEST(TwoPhonesTest, PlayABattleToItsEnd) {
    playTogether("two-phones");
}

TEST(TwoPhonesTest, PlayOnWhenTheLineBreaksInEveryTurn) {
    playTogether("two-phones-broken", true);
}

TEST(TwoPhonesTest, WhoIsLeftAloneIsToldAndGoesOn) {
    // The left phone has the first turn and gives up in it, while the right one first sees its
    // partner's turn and then plays on alone until it is told.
    playTogether("one-phone-gone", false, &OnePhone::leave, &OnePhone::stay);
}

}  // namespace
}  // namespace Quest
