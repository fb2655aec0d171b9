/*
 * Two players meet, chat and part on two phones, each served by its own GameServer, while both
 * servers share one world. playInTurn() forks a process for each launch of a phone, then walks one
 * list of steps: it sends a step's index to the right process over a socket and waits for a bool
 * before it goes on, so the two phones don't play at the same time. The steps tap and check the
 * screen, and they build on what earlier steps left in the shared world and on the screen, so
 * their order matters. The first step that fails ends the play.
 */
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <optional>

#include "data/social/LiveRoom.h"
#include "db/models/master/arena/MstAssaultRumbleEventModel.h"
#include "framework/core/Clock.h"
#include "litesql/DataSource.h"
#include "sample/server/GameServer.h"
#include "sample/server/World.h"
#include "sample/server/features/Alliances.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/ExpectedErrors.h"
#include "tests/kit/Stage.h"
#include "tests/kit/TestPhone.h"
#include "tests/road/Player.h"
#include "tests/road/SideBySide.h"

namespace {

// The values index kNames, kCodes, the device folders and the servers, so they have to start at 0
// and keep this order.
enum Side { LEFT, RIGHT };
constexpr const char* kNames[] = {"ハヤテ", "シグレ"};
constexpr const char* kCodes[] = {"111111111", "222222222"};
constexpr const char* kAlliance = "二人の同盟";
constexpr const char* kPictures = "two-friends";

struct Friend : PhoneOwner {
    using PhoneOwner::PhoneOwner;

    void goHome() {
        tap(160, 24);
        EXPECT_TRUE(waitFor(isHome));
    }
    // Needs the open chat, since the taps go to fixed places. The text gets a second to arrive
    // before the last tap.
    void write(const std::string& text) {
        tap(120, 25, 0.3);
        phone.enterText(text);
        phone.run(1);
        tap(298, 25);
    }
    // The side is part of the file's name, so the two processes don't overwrite each other's
    // pictures: LEFT with 3 gives "two-friends-left-3". Within a side a number may be used once.
    void look(Side side, int number) {
        phone.run(1);
        phone.savePicture(picturePath(kPictures + std::string(side == LEFT ? "-left-" : "-right-") +
                                      std::to_string(number)));
    }
};

// What a phone does from one launch to the next.
enum Life { LEFT_FIRST, RIGHT_WHOLE, LEFT_AGAIN, LIVES };
// Both lives of LEFT share a folder and a server, so the second one finds what the first has
// stored.
constexpr Side sideOf(Life life) {
    return life == RIGHT_WHOLE ? RIGHT : LEFT;
}

// The function itself can't travel between processes. A child has its own copy of the list from
// the fork, so an index is enough to name a step.
struct Step {
    Life life;
    std::function<void(Friend& self)> play;
};

// A life in a process of its own, which plays the steps that it's told to.
class Remote {
public:
    // Only the parent comes back from here. The child stays in live() and then ends itself, so it
    // doesn't run on into the test.
    Remote(const std::string& device, Side side, const std::vector<Step>& steps) {
        int sockets[2];
        // SOCK_SEQPACKET keeps messages apart. launch() and play() may send the address and an
        // index in direct succession, which a byte stream could hand over as one piece.
        EXPECT_EQ(::socketpair(AF_UNIX, SOCK_SEQPACKET, 0, sockets), 0);
        std::fflush(nullptr);
        m_process = ::fork();
        if (m_process == 0) {
            ::close(sockets[0]);
            live(device, side, steps, sockets[1]);
            endOwnProcess();
        }
        ::close(sockets[1]);
        // The child's end is closed here before the next Remote forks, so no later life inherits
        // it. When a child dies, recv() in play() therefore returns instead of waiting on.
        m_socket = sockets[0];
    }
    // The shutdown makes the child's recv() return 0, so that live() ends and waitpid() has
    // something to wait for. An expectation that failed in the child comes back as its exit status
    // and fails the test here, too.
    ~Remote() {
        // The other lives have this end, too.
        ::shutdown(m_socket, SHUT_RDWR);
        ::close(m_socket);
        // Stays -1 if waitpid() fails, which then doesn't pass for a good end.
        int status = -1;
        ::waitpid(m_process, &status, 0);
        EXPECT_EQ(status, 0);
    }
    // A copy would shut the socket and wait for the process a second time. Without copy or move a
    // Remote has to be built in place, hence the emplace() in playInTurn().
    Remote(const Remote&) = delete;
    Remote& operator=(const Remote&) = delete;

    // May be called before each step, as only the first call sends. The address comes this late
    // because the servers start after the fork.
    void launch(const std::string& server) {
        if (!std::exchange(m_isLaunched, true)) {
            ::send(m_socket, server.data(), server.size(), MSG_NOSIGNAL);
        }
    }
    // Blocks until the step is played. A child that has died sends no whole bool and so counts as
    // a failure; MSG_NOSIGNAL keeps the send to it from ending this process with SIGPIPE.
    bool play(size_t step) const {
        bool isWell = false;
        ::send(m_socket, &step, sizeof step, MSG_NOSIGNAL);
        return ::recv(m_socket, &isWell, sizeof isWell, 0) == sizeof isWell && isWell;
    }

private:
    static void live(const std::string& device, Side side, const std::vector<Step>& steps,
                     int socket) {
        char server[64]{};
        // A life whose turn never came gets 0 here when its Remote goes, and ends well without
        // having started a phone. The byte that is held back keeps the address terminated.
        if (::recv(socket, server, sizeof server - 1, 0) <= 0) {
            return;
        }
        Friend self(device, server, 320, 480);
        // A failure here doesn't end the life; it is reported with the answer to its first step.
        EXPECT_TRUE(self.comesHome());
        // The loop ends when the parent shuts the socket and recv() no longer brings a whole
        // index.
        for (size_t step = 0; ::recv(socket, &step, sizeof step, 0) == sizeof step;) {
            steps[step].play(self);
            const bool isWell = !hasTestFailed();
            // 9 is a number that no step uses for a picture.
            if (!isWell) {
                self.look(side, 9);
            }
            ::send(socket, &isWell, sizeof isWell, MSG_NOSIGNAL);
        }
    }

    int m_process = 0;
    int m_socket = -1;
    bool m_isLaunched = false;
};

// Each plays his steps in turn; meanwhile the other's phone stands still.
void playInTurn(const std::vector<Step>& steps) {
    // Declared first and so destroyed last, when no child needs the folders any more.
    const DeviceFolder devices[2];
    // They start before the servers do, since a process with threads can't be doubled.
    std::array<std::optional<Remote>, LIVES> lives;
    for (const Life life : {LEFT_FIRST, RIGHT_WHOLE, LEFT_AGAIN}) {
        lives[life].emplace(devices[sideOf(life)].path(), sideOf(life), steps);
    }
    // PhoneOwner holds the phones at the same noon. The children were forked before and don't get
    // this from here.
    Clock::hold(kNoonInJapan * 1'000'000);
    const auto world = std::make_shared<sample::World>();
    // With one world behind both, a request that one phone sends can be seen on the other.
    GameServer servers[] = {GameServer(0, world), GameServer(0, world)};
    for (const Side side : {LEFT, RIGHT}) {
        // The steps search for these names and codes, so they have to be set before a phone
        // launches. Only LEFT founds an alliance, which leaves RIGHT free to apply for it.
        const auto player = servers[side].player();
        player->figures["nickname"] = kNames[side];
        player->figures["code"] = kCodes[side];
        if (side == LEFT) {
            sample::Alliances::found(*player, kAlliance, "二人で始めました。");
        }
    }
    for (size_t i = 0; i < steps.size(); ++i) {
        const Life life = steps[i].life;
        // The first life has to be over before the second opens the same folder, and reset() waits
        // for that. At later steps of LEFT_AGAIN it's already empty and nothing happens.
        if (life == LEFT_AGAIN) {
            lives[LEFT_FIRST].reset();
        }
        lives[life]->launch(servers[sideOf(life)].address());
        if (!lives[life]->play(i)) {
            break;
        }
    }
    // The servers have to outlast them.
    for (auto& life : lives) {
        // The array was declared before the servers, so without this the lives would still be
        // running when the servers are destroyed.
        life.reset();
    }
}

// ---- what they do -------------------------------------------------------------------------------

void askForFriendship(Friend& self) {
    // Starts at home and ends there, as the next step's taps count on it.
    self.tap(294, 406);
    self.tap(98, 184);
    self.tap(160, 208, 0.5);
    self.phone.enterText(kCodes[RIGHT]);
    self.phone.run(0.5);
    EXPECT_TRUE(self.press("検索"));
    EXPECT_TRUE(self.comesToShow(kNames[RIGHT]));
    self.look(LEFT, 0);
    EXPECT_TRUE(self.press("はい"));
    EXPECT_TRUE(self.press("ＯＫ"));
    self.goHome();
}

// "side" is whose phone this is; the name that has to appear is the other's.
void seeFriend(Friend& self, Side side) {
    self.tap(294, 406);
    self.tap(98, 249);
    EXPECT_TRUE(self.comesToShow(kNames[side == LEFT ? RIGHT : LEFT]));
    self.look(side, 1);
    self.goHome();
}

// Who is a friend now helps in battles.
void findAmongHelpers(Friend& self) {
    EXPECT_TRUE(self.goesToHelpers());
    EXPECT_TRUE(self.comesToShow(kNames[RIGHT]));
    self.look(LEFT, 6);
    self.goHome();
}

// Needs the request from askForFriendship(), and then looks at once whether the friend is listed
// here, too.
void acceptFriendship(Friend& self) {
    self.tap(294, 406);
    self.tap(225, 249);
    EXPECT_TRUE(self.comesToShow(kNames[LEFT]));
    self.look(RIGHT, 0);
    self.tap(234, 354);
    EXPECT_TRUE(self.press("はい"));
    self.goHome();
    seeFriend(self, RIGHT);
}

void askToJoin(Friend& self) {
    self.tap(29, 150);
    self.tap(234, 79);
    self.look(RIGHT, 2);
    EXPECT_TRUE(self.press(kAlliance));
    EXPECT_TRUE(self.press("加入申請する"));
    EXPECT_TRUE(self.press("申請する"));
    EXPECT_TRUE(self.comesToShow("上記の海賊同盟に加入申請を出しました"));
    self.goBack();
    self.goHome();
}

// LEFT's name is awaited on both phones, as he founded the alliance. RIGHT comes this way only
// after letHimIn().
void openIsland(Friend& self) {
    self.tap(29, 150);
    EXPECT_TRUE(self.comesToShow(kNames[LEFT], 0.5));
}

void letHimIn(Friend& self) {
    openIsland(self);
    self.tap(30, 218);
    self.tap(226, 366);
    EXPECT_TRUE(self.press(kNames[RIGHT]));
    self.look(LEFT, 2);
    EXPECT_TRUE(self.press("加入を承認する"));
    EXPECT_TRUE(self.press("承認する"));
    EXPECT_TRUE(self.comesToShow("加入申請を承認しました"));
    self.goBack();
    self.goHome();
}

void openChat(Friend& self) {
    openIsland(self);
    self.tap(30, 104);
}

// For the first visit on each phone; later ones use openChat(), because press() would wait for a
// notice that no longer comes. The chat stays open for the steps that write.
void openChatFirst(Friend& self) {
    openChat(self);
    EXPECT_TRUE(self.press("はい"));  // to what is told of it once
}

// RIGHT and LEFT pass different x, so that their stamps can be told apart in the pictures.
void postStamp(Friend& self, float x) {
    self.tap(258, 25);
    self.tap(x, 120);
    self.tap(160, 274);  // the large one
}

// Starts in the open chat, which the first goBack() leaves for the island. The event is deleted
// from the database in LEFT's own process.
void remove(Friend& self) {
    // While the arena's event runs nobody may be removed.
    litesql::deleteFrom<MstAssaultRumbleEventModel>();
    self.goBack();
    self.tap(30, 218);
    EXPECT_TRUE(self.press(kNames[RIGHT]));
    // Three buttons with the same caption follow one another, and each press has to meet the next.
    EXPECT_TRUE(self.press("除名する"));
    EXPECT_TRUE(self.press("除名する"));
    EXPECT_TRUE(self.press("除名する"));
    EXPECT_TRUE(self.comesToShow("このユーザーを同盟から除名しました"));
    self.look(LEFT, 4);
    self.goBack();
    self.goHome();
}

// From the first request to the parting.
TEST(FriendsOnTwoPhonesTest, MeetChatAndPart) {
    // The held clock and the servers stay in this process and don't reach other tests.
    inOwnProcess([] {
        playInTurn({
            {LEFT_FIRST, askForFriendship},
            {RIGHT_WHOLE, acceptFriendship},
            {LEFT_AGAIN, [](Friend& self) { seeFriend(self, LEFT); }},
            {LEFT_AGAIN, findAmongHelpers},
            {RIGHT_WHOLE, askToJoin},
            {LEFT_AGAIN, letHimIn},
            {LEFT_AGAIN, openChatFirst},
            {RIGHT_WHOLE, openChatFirst},
            {LEFT_AGAIN, [](Friend& self) { self.write("ようこそ！"); }},
            {RIGHT_WHOLE,
             [](Friend& self) {
                 // Proves that the text went from one phone through the shared world to the other.
                 EXPECT_TRUE(self.comesToShow("ようこそ！"));
                 self.write("よろしくお願いします。");
                 postStamp(self, 60);
             }},
            {LEFT_AGAIN,
             [](Friend& self) {
                 EXPECT_TRUE(self.comesToShow("よろしくお願いします。"));
                 postStamp(self, 130);
                 self.look(LEFT, 3);
             }},
            {RIGHT_WHOLE, [](Friend& self) { self.look(RIGHT, 3); }},
            {LEFT_AGAIN, remove},
            {RIGHT_WHOLE,
             [](Friend& self) {
                 // His chat is still open after the removal, and he learns of it when he writes.
                 self.write("だれかいますか？");
                 self.look(RIGHT, 4);
                 EXPECT_TRUE(self.press("ＯＫ"));
                 EXPECT_TRUE(self.comesHome());
             }},
            {LEFT_AGAIN,
             [](Friend& self) {
                 openChat(self);
                 self.write("さびしくなりますね。");
                 self.look(LEFT, 5);
             }},
            {RIGHT_WHOLE,
             [](Friend& self) {
                 // LEFT has written in the meantime, and none of it may have come to somebody who
                 // is out.
                 self.phone.run(3);
                 EXPECT_TRUE(LiveRoom::getInstance().messages().empty());
                 self.look(RIGHT, 5);
             }},
        });
    });
    joinPictures(kPictures);
}

}  // namespace
