// make_resources SOURCE OUT: makes the game's stand-in resources from the tables beside this file.
//
//   OUT/assets   what is packaged with the application: fonts and the first pictures
//   OUT/server   what the game server hands out: the resource list and its containers, the stories

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <numbers>
#include <numeric>
#include <set>

#include "framework/core/TextFormat.h"
#include "sample/resources/Containers.h"
#include "sample/resources/Drawing.h"
#include "sample/resources/Looks.h"
#include "sample/resources/MasterData.h"
#include "sample/resources/People.h"
#include "sample/resources/PicturePainter.h"
#include "sample/resources/PictureStore.h"
#include "sample/resources/SoundFile.h"
#include "sample/resources/StoryCompiler.h"
#include "sample/resources/TableFile.h"

namespace {

namespace fs = std::filesystem;

// Pixels for each point: the tables give points, and a width of 100 is painted 200 pixels wide.
constexpr int kContentScale = 2;
constexpr int kPlainSide = 32;  // points, of pictures whose size nobody names
// In points, for either side: a layout's 1200 is cut to 960, which is painted as 1920 pixels.
constexpr int kLargestSide = 960;

// Gathered from several rows of the tables. The sides are in points and stay 0 where no row gives
// them; Painter then takes kPlainSide.
struct Picture {
    int width = 0;
    int height = 0;
    bool isEarly = false;  // needed before anything was fetched
    std::string words;     // what is written on it, where that isn't its name
    std::string type;      // of the container that it comes in; else it is packaged
};
using Pictures = std::map<std::string, Picture>;

// Either the layout or the start of the name is enough. Rows of pictures.tsv come without a
// layout, so for them the name alone decides.
bool isEarly(const std::string& name, const std::string& layoutRoom) {
    static const std::set<std::string> rooms{"common",     "gdpr",    "header",
                                             "initialize", "opening", "playservice_achievements",
                                             "resource_dl"};
    static constexpr std::array prefixes{"common_",        "GDPR",    "loading", "opening",
                                         "reinforce_base", "sample_", "title"};
    return rooms.contains(layoutRoom) ||
           std::any_of(prefixes.begin(), prefixes.end(),
                       [&](const char* prefix) { return name.starts_with(prefix); });
}

std::vector<std::string> expand(const std::string& name);

// "[a0-3]" stands for a, 0, 1, 2 and 3.
std::vector<std::string> expandChoice(const std::string& name, size_t open) {
    const size_t close = name.find(']', open);
    std::string choices;
    for (size_t i = open + 1; i < close; ++i) {
        if (name[i] == '-') {
            // For "[a0-3]" the choices are "a0" when the '-' is met, and grow by 1, 2 and 3. The
            // step after the loop passes over the 3, which is in by then. A range goes on from the
            // character before it, so '-' can't come first.
            while (choices.back() < name[i + 1]) {
                choices += static_cast<char>(choices.back() + 1);
            }
            ++i;
        } else {
            choices += name[i];
        }
    }
    std::vector<std::string> names;
    // What follows the bracket may have patterns of its own, so it is expanded first and joined
    // with each choice: "[ab]_[01].png" gives four names.
    for (const std::string& rest : expand(name.substr(close + 1))) {
        for (const char choice : choices) {
            names.push_back(name.substr(0, open) + choice + rest);
        }
    }
    return names;
}

// "%02d" stands for a few numbers, whose pictures are made.
std::vector<std::string> expand(const std::string& name) {
    if (const size_t open = name.find('['); open != std::string::npos) {
        return expandChoice(name, open);
    }
    const size_t at = name.find('%');
    if (at == std::string::npos) {
        return {name};
    }
    std::vector<std::string> names;
    // One past the letter that ends the pattern, or 0 when the name stops before such a letter, as
    // npos + 1 wraps round. Only a 'd' is a number; for "%s" no names come back, and the picture
    // is left out.
    const size_t end = name.find_first_not_of("0123456789l", at + 1) + 1;
    if (end == 0 || name[end - 1] != 'd') {
        return {};
    }
    const std::vector<std::string> rests = expand(name.substr(end));
    // A lone number runs from 0 to 12, which makes 13 names. With more patterns behind it, it runs
    // only to 4, which keeps the product small: "a%d_%d.png" gives 5 times 13, or 65 names.
    const int last = rests.size() == 1 ? 12 : 4;
    for (int number = 0; number <= last; ++number) {
        const std::string text = formatText(name.substr(at, end - at), number);
        for (const std::string& rest : rests) {
            names.push_back(name.substr(0, at) + text + rest);
        }
    }
    return names;
}

// Merges one row into the pictures that its name stands for. Sides only grow, up to kLargestSide,
// and a picture that is early for one row stays early, so the order of the rows doesn't matter
// here. Names of other kinds of files are left out.
void add(Pictures& pictures, const std::string& name, int width, int height, bool early) {
    if (!name.ends_with(".png") || name.ends_with(".ssd.png")) {
        return;
    }
    for (const std::string& file : expand(name)) {
        Picture& picture = pictures[file];
        picture.width = std::max(picture.width, std::min(width, kLargestSide));
        picture.height = std::max(picture.height, std::min(height, kLargestSide));
        picture.isEarly = picture.isEarly || early;
    }
}

// The layouts come first, for every picture that they show; pictures.tsv then corrects sizes, adds
// pictures that no layout has, and brings words and types.
Pictures collectPictures(const fs::path& source) {
    Pictures pictures;
    for (const TableFile::Row& row : TableFile::read(source / "src/ui/tables/layouts.tsv")) {
        const std::string& name = row.text("image");
        add(pictures, name, row.number("w"), row.number("h"), isEarly(name, row.text("namespace")));
    }
    std::set<std::string> measured;
    for (const TableFile::Row& row : TableFile::read(source / "sample/resources/pictures.tsv")) {
        const std::string& name = row.text("name");
        if (row.number("w") > 0) {
            // Layouts often have the room of a picture, not its size.
            for (const std::string& file : expand(name)) {
                // The first row with a width throws away the size from the layouts, as add would
                // keep the larger one: a layout's 300 by 200 gives way to 120 by 80. Later rows
                // for the same file no longer reset it and can only enlarge it.
                if (measured.insert(file).second && pictures.contains(file)) {
                    pictures[file].width = pictures[file].height = 0;
                }
            }
        }
        add(pictures, name, row.number("w"), row.number("h"), isEarly(name, {}));
        for (const std::string& file : expand(name)) {
            // Looked up rather than indexed, since add skips some names and an index would bring
            // them in as empty pictures.
            if (const auto picture = pictures.find(file); picture != pictures.end()) {
                // "#" is the digit with which the name ends.
                const std::string& words = row.text("words");
                // The digit stands before the four characters of ".png": in "num_7.png" it is the
                // fifth from the end. Words and type are set anew by each row, so the last row for
                // a file wins.
                picture->second.words = words == "#" ? file.substr(file.size() - 5, 1) : words;
                picture->second.type = row.text("type");
            }
        }
    }
    return pictures;
}

// What comes with the stories, each file in a container of its own.
constexpr const char* STORY = "story";

// The files of the containers that come with a character, area or event, by type and content id.
using Contents = std::map<std::pair<std::string, int64_t>, std::map<std::string, std::string>>;

// Names carry the number of what they belong to.
int64_t contentOf(const std::string& type, const std::string& name) {
    const size_t digit = name.find_first_of("0123456789");
    const int64_t number = digit == std::string::npos ? 0 : std::atoll(name.c_str() + digit);
    // Faces come in blocks of a hundred characters.
    return type == "character_face" ? 1'000'000 + number / 100 * 100 : number;
}

// Beside the game's picture on other screens.
bool isFiller(const std::string& name) {
    return name.starts_with("common_ip") || name.starts_with("common_side_");
}

// Paints whatever no drawing describes.
class Painter {
public:
    Painter(const fs::path& tables, const fs::path& out)
        : m_tables(tables),
          m_signs(out / "signs.png"),
          m_people(tables / "people", m_signs),
          m_looks(tables / "looks.tsv", m_signs),
          m_store(out / "pictures", codeIn(tables)),
          m_crowd(readWhole(tables / "people/parts.txt") +
                  readWhole(tables / "people/people.tsv")) {}

    std::string sheet(const std::string& name, int width, int height, char first) {
        // The text has all that the sheet is painted from. Whatever changes a picture must be in
        // the text handed to the store, here and in the calls below.
        return m_store.get(formatText("%s %dx%d %c", name.c_str(), width, height, first), [&] {
            return PicturePainter::paintNumbers(name, width, height, first);
        });
    }

    std::string picture(const std::string& name, const Picture& picture) {
        const int width = pixelsOf(picture.width);
        const int height = pixelsOf(picture.height);
        // The ways to paint are tried from the most exact to the plainest: a drawing by this name
        // or by the one that the look points to, then people, then a look, and at last the name or
        // words alone.
        const auto look = m_looks.find(name, picture.words);
        const bool isLikeAnother = look && look->form == "drawing";
        const fs::path drawing =
            m_tables / "drawings" / ((isLikeAnother ? look->word : name) + ".txt");
        if (fs::exists(drawing)) {
            const std::string description = readWhole(drawing);
            const bool hasPeople = description.find("\nperson ") != std::string::npos;
            // A drawing settles its own size, so the width and height from the tables count for
            // nothing here. The tables of people are added only where a person is drawn, so that a
            // change to them doesn't touch other drawings.
            return m_store.get(description + (hasPeople ? m_crowd : ""),
                               [&] { return drawPicture(description, m_people, m_signs); });
        }
        const std::string recipe = formatText("%dx%d ", width, height);
        if (People::isShownBy(name)) {
            // The people's tables are part of the text as a whole, since a person may be changed
            // in any line of them.
            return m_store.get(recipe + name + m_crowd, [&] {
                Canvas canvas(width, height);
                m_people.paint(canvas, name);
                return canvas.image();
            });
        }
        if (look) {
            // The name is left out of this text, as the look and the size are all that the
            // painting gets.
            return m_store.get(recipe + m_looks.recipe(*look), [&] {
                Canvas canvas(width, height);
                m_looks.paint(canvas, *look);
                return canvas.image();
            });
        }
        // Noted here and not while painting, so that the list is complete whether or not the store
        // calls the function below.
        if (PicturePainter::writesFileName(name, picture.words, width, height)) {
            m_nameless += name + '\n';
        }
        // The line break keeps name and words apart; without it, different pairs could run
        // together into the same text.
        return m_store.get(recipe + name + '\n' + picture.words, [&] {
            return PicturePainter::paint(name, picture.words, width, height);
        });
    }

    // Those that show their file's name, since nothing says more of them; one in a line.
    const std::string& nameless() const { return m_nameless; }

private:
    static int pixelsOf(int points) {
        // A side of 0 becomes 32 points, or 64 pixels; a negative one becomes 1 point, so that no
        // canvas lacks pixels.
        return std::max(points ? points : kPlainSide, 1) * kContentScale;
    }

    // The code that paints goes to the store as well, because a change to it alters pictures while
    // the tables stay the same. A new source file that takes part in the painting has to be listed
    // here too.
    static std::string codeIn(const fs::path& folder) {
        std::string code;
        for (const char* file : {"Canvas.cpp", "Canvas.h", "Drawing.cpp", "Looks.cpp", "People.cpp",
                                 "PicturePainter.cpp", "Shape.cpp", "make-signs"}) {
            code += readWhole(folder / file);
        }
        return code;
    }

    fs::path m_tables;
    // Has to stay above m_people and m_looks: members are set up in the order of their
    // declaration, and both of these are built from it.
    SignSheet m_signs;
    People m_people;
    Looks m_looks;
    PictureStore m_store;
    std::string m_crowd;
    std::string m_nameless;
};

void packPictures(const fs::path& source, Painter& painter, Container& all, Container& early,
                  Container& filler, Contents& contents) {
    // Number sheets are painted first and their names kept. A name in both tables is taken from
    // the first one, and the loop over the pictures passes over it, so no sheet is packed a second
    // time as a plain picture.
    std::set<std::string> sheets;
    for (const char* table :
         {"src/ui/tables/number-fonts.tsv", "sample/resources/number-sheets.tsv"}) {
        for (const TableFile::Row& row : TableFile::read(source / table)) {
            const std::string name = row.text("name");
            if (sheets.insert(name).second) {
                const std::string bytes =
                    painter.sheet(name, row.number("w") * kContentScale,
                                  row.number("h") * kContentScale, char(row.number("first")));
                all.add(name, bytes);
                early.add(name, bytes);
            }
        }
    }
    for (const auto& [name, picture] : collectPictures(source)) {
        if (sheets.contains(name)) {
            continue;
        }
        const std::string bytes = painter.picture(name, picture);
        // A picture with a type goes only into the container of its character, area or event, even
        // if its name would make it early.
        if (!picture.type.empty()) {
            contents[{picture.type, contentOf(picture.type, name)}][name] = bytes;
            continue;
        }
        all.add(name, bytes);
        if (picture.isEarly) {
            early.add(name, bytes);
        }
        if (isFiller(name)) {
            filler.add(name, bytes);
        }
    }
}

// A directory gives its files in no certain order; the set sorts them, so that containers are
// filled in the same order each time. A missing folder throws.
std::set<fs::path> filesOf(const fs::path& folder) {
    std::set<fs::path> files;
    for (const auto& file : fs::directory_iterator(folder)) {
        files.insert(file.path());
    }
    return files;
}

// The motions of the small figures come with their characters.
bool isMotion(const fs::path& file) {
    return file.filename().string().starts_with("motion_");
}

// Every file of a folder under its own name, but for what comes with characters and stories.
void packFolder(const fs::path& folder, Container& container) {
    for (const fs::path& file : filesOf(folder)) {
        if (!isMotion(file) && !file.filename().string().starts_with(STORY)) {
            container.add(file.filename(), readWhole(file));
        }
    }
}

// Short tones, which tell sounds apart: music is a quiet figure that can go round and round.
std::string makeSampleSound(const std::string& name, const std::string& kind) {
    constexpr int kRate = 22'050;
    static constexpr std::array steps{0, 4, 7, 12, 7, 4, 0, -5};
    // The letters of the name choose one of twelve half tones from 220 Hz upwards. "se_tap_ok"
    // adds up to 949, which leaves 1 and gives about 233 Hz; "se_tap_ng" adds up to 944, which
    // leaves 8 and gives about 349 Hz.
    const size_t sum = std::accumulate(name.begin(), name.end(), size_t{0});
    const float base = 220 * std::exp2(static_cast<float>(sum % 12) / 12);
    const bool isMusic = kind == "bgm";
    const float length = isMusic ? 4.0f : kind == "voice" ? 0.6f : 0.15f;
    // Music has eight notes of half a second each. Other sounds are one note as long as the whole,
    // so they stay on the first step, which is the base itself.
    const float beat = length / static_cast<float>(isMusic ? steps.size() : 1);
    return makeSound(
        length,
        [=](float time) {
            // The remainder keeps the index within the steps should rounding bring the last moment
            // up to the full length.
            const size_t note = static_cast<size_t>(time / beat) % steps.size();
            const float pitch = base * std::exp2(static_cast<float>(steps[note]) / 12);
            const float inNote = std::fmod(time, beat);
            // Each note rises within 5 milliseconds and fades to about a fiftieth by its end. As
            // the sine also starts anew with each note, this keeps the changes of pitch from
            // clicking.
            const float swell = std::min(inNote * 200, 1.0f) * std::exp(-4 * inNote / beat);
            return 0.3f * swell * std::sin(2 * std::numbers::pi_v<float> * pitch * inNote);
        },
        kRate, 1);
}

// The same sounds for both ways of playing them: as files, and as banks of the audio kit.
void packSounds(const fs::path& source, const std::string& kind, const char* extension,
                Container& container) {
    for (const TableFile::Row& row : TableFile::read(source / "sample/resources/sounds.tsv")) {
        if (row.text("kind") == kind) {
            for (const std::string& name : expand(row.text("name"))) {
                container.add(name + extension, makeSampleSound(name, kind));
            }
        }
    }
}

// Each in a container of its own name.
bool packDocuments(const fs::path& source, const fs::path& folder) {
    fs::create_directories(folder);
    // Stops at the first container that can't be written; the documents after it are then not
    // packed.
    return std::ranges::all_of(filesOf(source / "sample/resources/server-documents"),
                               [&](const fs::path& file) {
                                   Container container(folder / file.filename());
                                   container.add(file.filename(), readWhole(file));
                                   return container.commit();
                               });
}

// Beside each story stands a text that names its files.
bool packStories(const fs::path& source, const fs::path& folder,
                 std::map<std::string, std::string> files) {
    // The map comes in with the animations of the stories and gains three kinds of entries here:
    // the list of each story, the sounds that it plays and its compiled form. Nothing is written
    // until all are gathered.
    for (const fs::path& story : filesOf(source / "sample/resources/stories")) {
        const std::string text = readWhole(story);
        // Made even for a story without files, which then has an empty list. The reference stays
        // good while sounds are added below, since a map doesn't move its entries.
        std::string& list = files[story.filename()];
        for (const std::string& name : filesOfStory(text)) {
            list += "SE," + name + '\n';
            if (name.ends_with(".ogg")) {
                const std::string sound = name.substr(0, name.size() - 4);
                // Both endings get the same bytes. A sound that several stories play is made again
                // with the same result, so it doesn't matter which story comes last.
                files[sound + ".ogg"] = files[sound + ".awb"] =
                    makeSampleSound(sound, sound.starts_with("bgm") ? "bgm" : "voice");
            }
        }
        // "a.txt" leaves its list under "a.txt" and its commands under "a.sc", which go into
        // "a.txt.nty" and "a.sc.nty". A line that is no command throws and ends the run.
        files[story.stem().string() + ".sc"] = compileStory(text);
    }
    fs::create_directories(folder);
    return std::ranges::all_of(files, [&](const auto& file) {
        Container container(folder / (file.first + ".nty"));
        container.add(file.first, file.second);
        return container.commit();
    });
}

// The font's letters are as high as its lines, and the game sets those closer still. Some air, as
// much above as below, keeps them apart.
std::string readFont() {
    constexpr int kAir = 148;  // of 2048
    std::string font = readWhole("/usr/share/fonts/opentype/ipafont-gothic/ipag.ttf");
    // Numbers in a font have their high byte first, whatever the machine's own order; the cast
    // brings back the sign of the depth below the line.
    const auto number = [&](size_t at) {
        return static_cast<int16_t>(uint8_t(font.at(at)) << 8 | uint8_t(font.at(at + 1)));
    };
    const auto add = [&](size_t at, int more) {
        const int sum = number(at) + more;
        font.at(at) = static_cast<char>(sum >> 8);
        font.at(at + 1) = static_cast<char>(sum);
    };
    // The table that tells how high lines are; its entry says where it begins.
    const size_t entry = font.find("hhea");
    // In the entry, the name and a checksum take eight bytes, and the offset follows as 32 bits.
    // It is read in two halves, each without a sign, or a low half from 0x8000 up would spoil the
    // high one.
    const size_t table = size_t(uint16_t(number(entry + 8))) << 16 | uint16_t(number(entry + 10));
    // The height above the line is at 4 and the depth below it at 6. The depth is negative, so
    // taking 148 away makes it larger.
    add(table + 4, kAir);
    add(table + 6, -kAir);
    return font;
}

}  // namespace

// Expects OUT/animations to be there already, as listing a missing folder throws. Returns 2 for
// wrong arguments, 1 if something could not be written, and 0 otherwise.
int main(int argc, char** argv) {
    if (argc != 3) {
        std::fprintf(stderr, "usage: make_resources SOURCE OUT\n");
        return 2;
    }
    const fs::path source = argv[1];
    const fs::path out = argv[2];
    const fs::path assets = out / "assets";
    const fs::path server = out / "server";
    const fs::path work = out / "work";
    fs::create_directories(assets);
    fs::create_directories(server);
    // An interrupted run may have left half of it.
    fs::remove_all(work);
    fs::create_directories(work);
    loadKeys(readWhole(source / "sample/assets/settings.json"));

    // Gathers the outcome of all the writing, so that one failure doesn't keep the later steps
    // from being tried.
    bool isWhole = true;
    Contents contents;
    {
        Container all(assets / "RES.DAT");
        Container early(assets / "RES_OPENING.DAT");
        Container filler(assets / "RES_FILLINSPACE.DAT");
        Painter painter(source / "sample/resources", out);
        packPictures(source, painter, all, early, filler, contents);
        std::ofstream(out / "nameless.txt") << painter.nameless();
        packFolder(source / "sample/resources/documents", all);
        packFolder(out / "animations", early);
        // Packaged with the application too, so that taps can be heard before any sounds are
        // fetched.
        for (const char* name : {"se_tap_ok", "se_tap_ng"}) {
            early.add(std::string(name) + ".ogg", makeSampleSound(name, "se"));
            early.add(std::string(name) + ".awb", makeSampleSound(name, "se"));
        }
        isWhole = all.commit() && early.commit() && filler.commit();
    }
    // Has to come after the commit of the early container, whose file it copies.
    fs::copy_file(assets / "RES_OPENING.DAT", assets / "RES_LOADING.DAT",
                  fs::copy_options::overwrite_existing);
    Container font(assets / "FONT.DAT");
    font.add("fob_20140130.ttf", readFont());
    // The commit stands before isWhole, here and below; the other way round, an earlier failure
    // would skip it.
    isWhole = font.commit() && isWhole;

    ResourceList list(server);
    list.add("sqlite_database", "master.nty", [&](Container& container) {
        fs::create_directories(out / "master");
        for (const fs::path& file : makeMasterDatabases(source, work)) {
            container.add(file.filename(), readWhole(file));
            // For servers that set their dates.
            fs::copy_file(file, out / "master" / file.filename(),
                          fs::copy_options::overwrite_existing);
        }
    });
    list.add("ui", "ui.nty", [&](Container& container) {
        packFolder(out / "animations", container);
        packFolder(source / "sample/resources/ui", container);
    });
    // The files that packFolder left out: a motion goes to the character whose number it carries,
    // and what belongs to stories is gathered under one key for packStories.
    for (const fs::path& file : filesOf(out / "animations")) {
        const std::string name = file.filename();
        if (isMotion(file)) {
            contents[{"character_sd", contentOf("character_sd", name)}][name] = readWhole(file);
        } else if (name.starts_with(STORY)) {
            contents[{STORY, 0}][name] = readWhole(file);
        }
    }
    isWhole = packStories(source, server / "stories", std::move(contents[{STORY, 0}])) && isWhole;
    isWhole = packDocuments(source, server / "documents") && isWhole;
    // The stories have containers of their own by now; left in, their key would get one more from
    // the loop below.
    contents.erase({STORY, 0});
    for (const auto& [content, files] : contents) {
        const auto& [type, id] = content;
        // A container is named after its key: the faces of block 1,001,200 come in
        // "character_face_1001200.nty".
        list.add(
            type, type + '_' + std::to_string(id) + ".nty",
            [&](Container& container) {
                for (const auto& [name, bytes] : files) {
                    container.add(name, bytes);
                }
            },
            id);
    }
    for (const std::string kind : {"bgm", "se", "voice"}) {
        list.add(kind, kind + ".nty",
                 [&](Container& container) { packSounds(source, kind, ".ogg", container); });
        list.add(kind + "_criware", kind + "_criware.nty",
                 [&](Container& container) { packSounds(source, kind, ".awb", container); });
    }
    isWhole = list.commit() && isWhole;
    // Only now, since the databases that went into the list were made in this folder.
    fs::remove_all(work);
    fs::remove_all(out / "days");  // made from the former ones
    if (!isWhole) {
        std::fprintf(stderr, "make_resources: something could not be written\n");
        return 1;
    }
    return 0;
}
