// buttons [WHO [SCREENS [TROUBLE]]]: taps each button of the home screen, of its menus and of all
// that lies behind, looks whether something comes that isn't empty and can be left, and goes back.
// What lies under a popup must not answer. Lists that go on are dragged once.
// WHO plays is a file of sample/server/players; after so many SCREENS it is enough, 0 for all. With
// the TROUBLE "cut" nobody hears the phone at each tap, with "bare" it has to download characters
// then, too, with "full" its disk is full, with "unread" one in 50 questions to his data fails,
// with "lost" half of the pictures are missing, with "later" days pass at each screen, with "twice"
// what opens something is tapped twice, quickly; with "rounds" he goes all ways 20 times and tells
// the memory.
// Pictures are in build/pictures/buttons-WHO.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>

#include "tests/kit/FailingReads.h"
#include "tests/road/ButtonTour.h"

namespace {

// Each draws with a processor of its own.
constexpr int kExplorers = 4;
// One begins anew when the game has ended.
constexpr int kMostStarts = 2000;

pid_t start(SharedWays& ways, SharedWays& silent, const ButtonTour::Plan& plan) {
    std::fflush(nullptr);
    const pid_t process = ::fork();
    if (process == 0) {
        // The game's log.
        std::freopen((plan.folder + "/log-" + std::to_string(plan.number) + ".txt").c_str(), "a",
                     stderr);
        ButtonTour(ways, silent, plan).go();
        std::fflush(nullptr);
        std::_Exit(0);
    }
    return process;
}

void tellSilent(SharedWays& ways, const SharedWays& silent) {
    for (int i = 0; i < silent.getCount(); ++i) {
        const SharedWays::Way entry = silent.get(i);
        if (ways.getMarks(entry[2]) == 0 && ways.getMarks(ButtonTour::groupOf(entry[2])) == 0 &&
            ways.mark("silent " + entry[2]) == 0) {
            std::printf("FAULT %s: %s\n", entry[1].c_str(), entry[0].c_str());
            ++ways.faults;
        }
    }
}

}  // namespace

int main(int count, char** arguments) {
    FailingReads::prepare();
    ::setenv("LP_NUM_THREADS", "1", 0);
    SharedWays& ways = SharedWays::create();
    SharedWays& silent = SharedWays::create();
    ButtonTour::Plan plan;
    if (count > 1) {
        plan.who = arguments[1];
    }
    if (count > 2 && std::atoi(arguments[2]) > 0) {
        plan.screens = std::atoi(arguments[2]);
    }
    const std::string trouble = count > 3 ? arguments[3] : "";
    plan.trouble = trouble == "cut"      ? ButtonTour::Trouble::CutLine
                   : trouble == "full"   ? ButtonTour::Trouble::FullDisk
                   : trouble == "unread" ? ButtonTour::Trouble::FailingReads
                   : trouble == "lost"   ? ButtonTour::Trouble::LostPictures
                   : trouble == "bare"   ? ButtonTour::Trouble::CutDownload
                   : trouble == "later"  ? ButtonTour::Trouble::LaterDay
                   : trouble == "twice"  ? ButtonTour::Trouble::DoubledTaps
                                         : ButtonTour::Trouble::None;
    plan.rounds = trouble == "rounds" ? 20 : 0;
    plan.folder = std::filesystem::absolute("build/pictures/buttons-" + plan.who +
                                            (count > 3   ? "-" + trouble
                                             : count > 2 ? "-few"
                                                         : ""));
    std::filesystem::remove_all(plan.folder);
    std::filesystem::create_directories(plan.folder);
    ways.add({});
    const int explorers = plan.screens == 1 || plan.rounds > 0 ? 1 : kExplorers;
    std::map<pid_t, int> playing;
    for (int number = 0; number < explorers; ++number) {
        plan.number = number;
        playing[start(ways, silent, plan)] = number;
    }
    for (int starts = explorers; !playing.empty();) {
        int status = 0;
        const pid_t process = ::wait(&status);
        plan.number = playing.extract(process).mapped();
        const std::string last = ways.takeOver(plan.number);
        if (status != 0) {
            std::printf("FAULT ended with %x by %s\n", status, last.c_str());
            ++ways.faults;
        }
        if (!ways.isOver() && ++starts < kMostStarts) {
            playing[start(ways, silent, plan)] = plan.number;
        }
    }
    tellSilent(ways, silent);
    if (const int doubled = ways.getMarks("quick taps")) {
        std::printf("%d doubled taps\n", doubled);
    }
    if (const int failed = ways.getMarks("failed reads")) {
        std::printf("%d failed reads\n", failed);
    }
    std::printf("%d buttons tapped on %d screens, %d faults; pictures in %s\n",
                ways.getMarks("taps"), ways.getCount(), ways.faults.load(), plan.folder.c_str());
    return ways.faults > 0;
}
