/*
 * Turns the command line into a Command, starts a game server inside this process when no server
 * address was given, builds the phone against it, plays the script and then lets the phone run.
 * The server has to come before the phone, because its address goes into the phone's options. The
 * exit status is 1 after a failure or an exception, 2 after an option that cannot be read, and
 * otherwise 0.
 */
#include <getopt.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <limits>
#include <string_view>

#include "db/models/Rows.h"
#include "db/models/user/UserDeckModel.h"
#include "db/user/KorvelDatabase.h"
#include "phone/Phone.h"
#include "phone/Script.h"
#include "sample/resources/PlayDay.h"
#include "sample/server/GameServer.h"
#include "sample/server/World.h"

namespace {

// Ends in the middle of a line because readCommand() prints scriptHelp() right behind it.
constexpr const char* kHelp =
    "Starts the game on a phone that this program plays.\n\n"
    "  --data DIR       the phone's storage (build/device)\n"
    "  --assets DIR     the packaged assets (sample/assets)\n"
    "  --server URL     the game server; without it a stand-in runs in here, whose world is kept\n"
    "                   beside the storage, in DIR.world\n"
    "  --player NAME    who begins on a new storage: beginner with the lessons of his first hour,\n"
    "                   newcomer just after it, veteran, raider, or collector with 5,000\n"
    "                   characters (beginner)\n"
    "  --size WxH       the screen in pixels (640x960)\n"
    "  --headless       no window; also taken when there is no display\n"
    "  --time SECONDS   end after so long\n"
    "  --shot FILE      at the end keep the screen as a PNG picture\n"
    "  --script STEPS   play these steps first, with \";\" between them; the first one may be\n"
    "                   player NAME, as above\n"
    "  --seed NUMBER    start of the random numbers\n"
    "  --clock SECONDS  hold the clocks at this time; each frame moves them by 1/60 s\n"
    "  --check          let the Java machine check every native call, and keep the log\n\n"
    "Escape is the back key. Steps: ";

constexpr const char* kBeginner = "beginner";

struct Command {
    PhoneOptions phone;
    std::string script;
    std::string picture;
    std::string player = kBeginner;
    // Infinity stands for a run without --time.
    double seconds = std::numeric_limits<double>::infinity();
};

// A script may begin with the player that it needs.
void takePlayer(Command& command) {
    constexpr std::string_view kStep = "player ";
    if (command.script.starts_with(kStep)) {
        // Without a semicolon find() gives npos, and min() makes that the end of the script. From
        // "player raider;wait" the end is 13, so the player is the 6 letters after the first 7,
        // and ";wait" is left to play.
        const size_t end = std::min(command.script.find(';'), command.script.size());
        command.player = command.script.substr(kStep.size(), end - kStep.size());
        command.script.erase(0, end);
    }
}

Command readCommand(int count, char** arguments) {
    // The letters only tie an entry to its case below; the row of zeros ends the table for
    // getopt_long().
    const option options[] = {
        {"help", no_argument, nullptr, 'h'},         {"data", required_argument, nullptr, 'd'},
        {"assets", required_argument, nullptr, 'a'}, {"player", required_argument, nullptr, 'o'},
        {"size", required_argument, nullptr, 'z'},   {"server", required_argument, nullptr, 'u'},
        {"headless", no_argument, nullptr, 'l'},     {"time", required_argument, nullptr, 't'},
        {"shot", required_argument, nullptr, 'p'},   {"script", required_argument, nullptr, 's'},
        {"seed", required_argument, nullptr, 'r'},   {"clock", required_argument, nullptr, 'c'},
        {"check", no_argument, nullptr, 'j'},        {nullptr, 0, nullptr, 0},
    };
    Command command;
    command.phone.dataFolder = "build/device";
    for (int option; (option = getopt_long(count, arguments, "", options, nullptr)) != -1;) {
        switch (option) {
        case 'd': command.phone.dataFolder = optarg; break;
        case 'a': command.phone.assetFolder = optarg; break;
        case 'o': command.player = optarg; break;
        case 'u': command.phone.server = optarg; break;
        // A text that matches only in part sets only what it reached: "800" changes the width and
        // keeps the height.
        case 'z': std::sscanf(optarg, "%dx%d", &command.phone.width, &command.phone.height); break;
        case 'l': command.phone.isHeadless = true; break;
        case 't': command.seconds = std::atof(optarg); break;
        case 'p': command.picture = optarg; break;
        case 's': command.script = optarg; break;
        case 'r': command.phone.seed = std::strtoul(optarg, nullptr, 10); break;
        case 'c': command.phone.heldClock = std::atoll(optarg); break;
        case 'j': command.phone.isChecked = true; break;
        // getopt_long() gives '?' for an unknown option or a missing argument, which also ends
        // here, but with status 2.
        default: std::printf("%s%s\n", kHelp, scriptHelp()); std::exit(option == 'h' ? 0 : 2);
        }
    }
    // Comes after the loop, so a player named in the script wins over --player wherever that
    // option stood.
    takePlayer(command);
    // main() appends ".world" to this name; with a slash left at its end the world would land
    // inside the storage instead of beside it.
    while (command.phone.dataFolder.ends_with('/')) {
        command.phone.dataFolder.pop_back();
    }
    command.phone.hasSound = !command.phone.isHeadless;
    return command;
}

// The game asks no server for crews: on a new phone it begins with a captain alone. Who has played
// before finds his first five together.
void giveCrew(Phone& phone) {
    constexpr double kPatience = 20;
    constexpr int kFirstShip = 1;
    // The rows can be counted only once the database is open, so the wait stands first. A phone
    // that already has a deck keeps it, so a second start adds no other crew.
    if (!phone.runUntil([] { return korveldb::KorvelDatabase::current != nullptr; }, kPatience) ||
        findRows<UserDeckModel>().count() > 0) {
        return;
    }
    const std::array<UserDeckModel::Slot, 5> crew{{{1}, {2}, {3}, {4}, {5}}};
    UserDeckModel::insert(UserDeckModel::Normal, 1, crew, kFirstShip, true);
}

}  // namespace

// The handler belongs to the whole body: phone and server are already destroyed when the message
// is printed.
int main(int count, char** arguments) try {
    Command command = readCommand(count, arguments);
    // Before the clock may be held at another day, which ends what runs today.
    PlayDay::start();
    // Declared before the phone and therefore destroyed after it, so the phone never outlives the
    // server that it talks to.
    std::optional<GameServer> server;
    if (command.phone.server.empty()) {
        // What a player has won is there again at the next start.
        const auto world =
            std::make_shared<sample::World>(command.phone.dataFolder + ".world", command.player);
        command.phone.server = server.emplace(0, world).address();
    }
    Phone phone(command.phone);
    if (server && command.player != kBeginner) {
        giveCrew(phone);
    }
    // A script that returns false skips the run, but the picture below is still taken.
    if (playScript(phone, command.script)) {
        phone.run(command.seconds);
    }
    if (!command.picture.empty() && !phone.savePicture(command.picture)) {
        throw std::runtime_error("no picture: " + command.picture);
    }
    return phone.hasFailed() || !JavaMachine::faults().empty() ? 1 : 0;
} catch (const std::exception& fault) {
    std::fprintf(stderr, "%s\n", fault.what());
    return 1;
}
