// tour [FOLDER [WIDTHxHEIGHT [PART [WAY]]]]: plays its way through every screen that can be
// reached, as tour.txt leads it, and keeps a picture of each, a list of all that is to be seen
// there, and a sheet of them all. Tells which texts can't be read. With a PART only those stops
// whose first one has it in its name; WAY is another file.
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <set>
#include <stdexcept>

#include "engine/AtlasLabel.h"
#include "engine/Director.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/TextLabel.h"
#include "engine/TextureCache.h"
#include "framework/core/TextFormat.h"
#include "phone/Script.h"
#include "sample/resources/Canvas.h"
#include "sample/resources/Containers.h"
#include "tests/kit/DeviceFolder.h"
#include "tests/kit/Tidiness.h"
#include "tests/road/Player.h"

namespace {

namespace fs = std::filesystem;

// The name is also that of the stop's picture and list in the folder, so two stops with the same
// name would overwrite each other.
struct Stop {
    std::string name;
    std::string steps;
};
// Those of one start of the game.
using Round = std::vector<Stop>;

// A line with a colon begins a stop, one without goes on with the stop before it, and an empty
// line ends the round. "shop: a" followed by "b" gives the name "shop" and the steps " a;b". The
// blank after the colon stays, and play() counts on it.
std::vector<Round> readRounds(const char* path) {
    // Starts with an empty round, so that back() has something to give from the first line on.
    std::vector<Round> rounds(1);
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        const size_t end = line.find(':');
        // Only a round that has stops is ended, so several empty lines in a row count as one.
        if (line.empty() && !rounds.back().empty()) {
            rounds.emplace_back();
        } else if (!line.starts_with('#') && end != std::string::npos) {
            rounds.back().push_back({line.substr(0, end), line.substr(end + 1)});
        } else if (!line.starts_with('#') && !line.empty()) {
            // Needs a stop before it in the same round.
            rounds.back().back().steps += ";" + line;
        }
    }
    // An empty line at the end leaves a round without stops, but main() and play() take the front
    // of each.
    std::erase_if(rounds, [](const Round& round) { return round.empty(); });
    return rounds;
}

// Made-up pictures that say only what their file is called.
const std::set<std::string>& namelessPictures() {
    // Read at the first call and kept for the life of the process. Names are parted by white
    // space; without the file the set is empty.
    static const std::set<std::string> names = [] {
        std::ifstream file(KORVEL_RESOURCES "/nameless.txt");
        return std::set<std::string>(std::istream_iterator<std::string>(file), {});
    }();
    return names;
}

// Pictures and texts from back to front, with their middles and sizes as tables and steps have
// them.
void list(const engine::Node* node, std::ofstream& file, std::set<std::string>& nameless) {
    // What is below a hidden node is hidden with it, so its children are passed over too.
    if (!node->isVisible()) {
        return;
    }
    std::string what;
    // A label in another is its shadow.
    if (const auto* const label = dynamic_cast<const engine::TextLabel*>(node)) {
        const bool isShadow = dynamic_cast<const engine::TextLabel*>(node->getParent());
        what = isShadow ? "" : '"' + label->getString() + '"';
    } else if (const auto* const sprite = dynamic_cast<const engine::Sprite*>(node)) {
        // A sprite that is fully transparent isn't listed, though its children may be.
        what = sprite->getOpacity() ? engine::TextureCache::instance().getName(sprite->getTexture())
                                    : "";
        if (namelessPictures().contains(what)) {
            nameless.insert(what);
        }
    } else if (const auto* const number = dynamic_cast<const engine::AtlasLabel*>(node)) {
        what = "number " + number->getString();
    }
    // The node's own rectangle carried into the scene, with the places and scales of all its
    // parents.
    const engine::Rect place =
        node->getNodeToWorldTransform().apply(engine::Rect({}, node->getContentSize()));
    if (!what.empty()) {
        file << formatText("%4.0f %4.0f %4.0f %4.0f  ", place.midX(), place.midY(), place.width,
                           place.height)
             << what << '\n';
    }
    // Also for nodes that had nothing to tell, as most that only hold others do.
    for (const engine::Node* const child : node->getChildren()) {
        list(child, file, nameless);
    }
}

// Plays a round in one game, so each stop goes on from where the one before it ended. Gives 0 or
// 1, which becomes the exit code of the process that main() has forked.
int play(const Round& round, const fs::path& folder, int width, int height) {
    const DeviceFolder device;
    // Who plays is told before the first step: "as veteran;".
    std::string steps = round.front().steps;
    std::string who = "newcomer";
    // " as veteran; launch;x" gives "veteran" and leaves " launch;x". The blank before "launch" is
    // kept, as it is looked for below.
    if (steps.starts_with(" as ")) {
        const size_t end = steps.find(';');
        who = steps.substr(4, end - 4);
        steps = steps.substr(end + 1);
    }
    Player player(device.path(), width, height, who);
    int faults = 0;
    for (const Stop& stop : round) {
        std::string fault;
        try {
            // The first stop's steps have lost their "as" part above, so they aren't taken from
            // the stop again.
            if (&stop != &round.front()) {
                steps = stop.steps;
            } else if (steps.starts_with(" launch")) {
                // The steps begin at the launch itself, without the way home.
                steps = steps.substr(7);
            } else {
                player.comesHome();
                player.phone.run(3);
            }
            if (!playScript(player.phone, steps)) {
                throw std::runtime_error("the game has ended");
            }
        } catch (const std::exception& error) {
            // Kept and not told at once, so that the picture and the list still show where the
            // stop got stuck; the round ends after them.
            fault = error.what();
        }
        // Without a scene there is nothing to draw or list.
        if (!engine::Director::instance().getRunningScene()) {
            std::printf("%s: %s\n", stop.name.c_str(), fault.c_str());
            return 1;
        }
        player.phone.savePicture(folder / (stop.name + ".png"));
        std::ofstream seen(folder / (stop.name + ".txt"));
        // A set, so that a picture seen several times at a stop is told once.
        std::set<std::string> nameless;
        list(engine::Director::instance().getRunningScene(), seen, nameless);
        for (const std::string& picture : nameless) {
            std::printf("%s: %s shows its file's name\n", stop.name.c_str(), picture.c_str());
            // Counts, but doesn't end the round, unlike a step that fails: the game is still where
            // the next stop expects it.
            ++faults;
        }
        for (const std::string& text :
             untidyTexts(engine::Director::instance().getRunningScene())) {
            std::printf("%s: %s\n", stop.name.c_str(), text.c_str());
            ++faults;
        }
        if (!fault.empty()) {
            std::printf("%s: %s\n", stop.name.c_str(), fault.c_str());
            return 1;
        }
    }
    // An exit code keeps only its low eight bits, so the count itself could turn into 0, as 256
    // would.
    return faults > 0;
}

// Each is drawn on the others' right and below, with its name.
void drawSheet(const std::vector<Round>& rounds, const fs::path& folder) {
    constexpr int kColumns = 8;
    constexpr Cell kCell{0, 0, 320, 480};
    constexpr int kLine = 24;
    std::vector<std::string> names;
    for (const Round& round : rounds) {
        for (const Stop& stop : round) {
            // Stops that weren't reached have no picture. One that an earlier run left in the
            // folder is taken in as well.
            if (fs::exists(folder / (stop.name + ".png"))) {
                names.push_back(stop.name);
            }
        }
    }
    constexpr int kRowsOfSheet = 6;
    for (size_t first = 0, sheet = 1; first < names.size(); ++sheet) {
        const size_t last = std::min(names.size(), first + kColumns * kRowsOfSheet);
        // Rounded up: of 50 pictures the first sheet has 48 in 6 rows, and the second has 2, where
        // (2 + 7) / 8 gives 1 row.
        const int rows = static_cast<int>(last - first + kColumns - 1) / kColumns;
        Canvas canvas(kCell.width * kColumns, (kCell.height + kLine) * rows);
        canvas.panel(0, 0, kInk, kInk);
        // The inner loop moves first on, which is what ends the outer one; i counts within the
        // sheet. Its picture 9 stands in column 1 of row 1, at (320, 504).
        for (size_t i = 0; first < last; ++first, ++i) {
            const int x = static_cast<int>(i % kColumns) * kCell.width;
            const int y = static_cast<int>(i / kColumns) * (kCell.height + kLine);
            const engine::Ref<engine::Image> picture =
                engine::Image::createFromMemory(readWhole(folder / (names[first] + ".png")), "png");
            // Below the line with its name, and 4 short on the right and at the bottom to part it
            // from its neighbours.
            canvas.picture(*picture, {0, 0, picture->getWidth(), picture->getHeight()},
                           {x, y + kLine, kCell.width - 4, kCell.height - 4});
            canvas.text(names[first], 18, x, y, kCell.width, kLine, kWhite);
        }
        canvas.image()->saveToPng(folder / ("sheet-" + std::to_string(sheet) + ".png"));
    }
}

}  // namespace

int main(int count, char** arguments) {
    // Each draws with a processor of its own.
    constexpr size_t kAtOnce = 2;
    ::setenv("LP_NUM_THREADS", "1", 0);
    if (count > 1 && arguments[1][0] == '-') {
        std::puts(
            "tour [FOLDER [WIDTHxHEIGHT [PART [WAY]]]]: keeps a picture of every screen in FOLDER "
            "(build/pictures/tour). PART: only stops whose first one has it in its name; WAY: "
            "another file than tests/tour.txt.");
        return 2;
    }
    const fs::path folder = fs::absolute(count > 1 ? arguments[1] : "build/pictures/tour");
    int width = 640;
    int height = 960;
    if (count > 2) {
        // The numbers set above stay if the argument can't be read as a size.
        std::sscanf(arguments[2], "%dx%d", &width, &height);
    }
    fs::create_directories(folder);
    const std::vector<Round> rounds = readRounds(count > 4 ? arguments[4] : "tests/tour.txt");
    std::set<pid_t> playing;
    int faults = 0;
    const auto waitForOne = [&] {
        int status = 0;
        // Takes whichever process ends first. Its status isn't 0 after a fault or when a signal
        // ended it, so a crash counts too.
        playing.erase(::wait(&status));
        faults += status != 0;
    };
    for (const Round& round : rounds) {
        if (count > 3 && round.front().name.find(arguments[3]) == std::string::npos) {
            continue;
        }
        // Waits for a free place before the next fork, so no more than kAtOnce play at the same
        // time.
        if (playing.size() == kAtOnce) {
            waitForOne();
        }
        // The director and the texture cache exist once in a process, so a process for each round
        // gives it a fresh game, and a crash ends that round only.
        const pid_t process = ::fork();
        if (process == 0) {
            const int fault = play(round, folder, width, height);
            // _Exit() doesn't write out what printf() still holds, so the round's messages could
            // be lost without this.
            std::fflush(stdout);
            std::_Exit(fault);
        }
        playing.insert(process);
    }
    // The sheet is made from the files, so the last rounds must have ended first.
    while (!playing.empty()) {
        waitForOne();
    }
    drawSheet(rounds, folder);
    std::printf("%d of %zu rounds with faults; pictures in %s\n", faults, rounds.size(),
                folder.c_str());
    return faults > 0;
}
