// Packs folders into resource archives and looks into them.

#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>

#include "framework/archive/LTFileDecoder.h"
#include "framework/archive/LussetKey.h"
#include "framework/archive/NtyReader.h"
#include "framework/archive/NtyWriter.h"
#include "framework/core/FileName.h"

namespace fs = std::filesystem;
using lussetBase::Data::NtyReader;
using lussetBase::Data::NtyWriter;
using lussetBase::Data::LT159::LussetKey;
using lussetBase::util::LTFileDecoder;

namespace {

constexpr const char* kUsage =
    "nty pack ARCHIVE FOLDER [KEY]     every file below the folder, enciphered with a key\n"
    "nty list ARCHIVE\n"
    "nty extract ARCHIVE FOLDER [KEY]\n";

// Returns the exit code 1, so that callers can report and leave in one statement. Wrong usage
// gives 2 instead.
int fail(const std::string& message) {
    std::cerr << "nty: " << message << "\n";
    return 1;
}

int pack(const std::string& archive, const fs::path& folder, const LussetKey& key) {
    // A set sorts the paths, so the order in the archive doesn't depend on the order in which the
    // system lists the folder.
    std::set<fs::path> files;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file()) {
            files.insert(entry.path());
        }
    }
    NtyWriter writer(archive);
    for (const fs::path& file : files) {
        std::ifstream stream(file, std::ios::binary);
        const std::string contents{std::istreambuf_iterator<char>(stream), {}};
        // Names are kept relative to the folder and with forward slashes: for the folder data,
        // data/a/b.png becomes a/b.png.
        const std::string name = file.lexically_relative(folder).generic_string();
        // The stream has failed if the file couldn't be opened; without this test it would be
        // packed as an empty one. A key without a context means no cipher.
        if (!stream || !writer.add(name, contents, true,
                                   key.context ? NTY_CIPHER_MD159 : NTY_CIPHER_NONE, &key)) {
            return fail("cannot pack " + file.string());
        }
    }
    // Reached only when every file was added. The earlier return leaves without a commit.
    return writer.commit() ? 0 : fail("cannot write " + archive);
}

int list(const NtyReader& reader) {
    for (const NtyReader::SegmentInfo& segment : reader.segments()) {
        const bool isPlain = segment.attributes & NTY_ATTRIBUTE_PLAIN;
        std::printf("%10u  %-8s %-8s  %s\n", segment.contentLength(),
                    segment.isCompressed() ? "deflated" : "", isPlain ? "" : "cipher",
                    segment.name.c_str());
    }
    return 0;
}

int extract(const NtyReader& reader, const fs::path& folder, const LussetKey& key) {
    for (const NtyReader::SegmentInfo& segment : reader.segments()) {
        const fs::path name(segment.name);
        for (const fs::path& component : name) {
            // Checked before the join below: an absolute name would replace the folder, and one
            // with ".." would climb out of it. Segments before the refused one have already been
            // written.
            if (!isSafeFileName(component.string())) {
                return fail("a name that leaves the folder: " + segment.name);
            }
        }
        const fs::path target = folder / name;
        fs::create_directories(target.parent_path());
        // Asks for the segment by its ordinal, not by its name.
        if (LTFileDecoder::extractToFile(&key, reader, target, segment.ordinal) < 0) {
            return fail("cannot extract " + segment.name);
        }
    }
    return 0;
}

int run(const std::vector<std::string>& arguments) {
    const bool isList = arguments.size() == 2 && arguments[0] == "list";
    // From here on there are at least three arguments unless it is a list, so arguments[2] may be
    // read below. The command word itself is checked later.
    if (!isList && arguments.size() != 3 && arguments.size() != 4) {
        std::cerr << kUsage;
        return 2;
    }
    const LussetKey key(arguments.size() == 4 ? arguments[3] : "");
    // Only a key that was given can be wrong. Without one, the missing context just means that
    // nothing is enciphered.
    if (arguments.size() == 4 && !key.context) {
        return fail("a key has 4, 8, 16, 24 or 32 characters");
    }
    // Comes before the reader is opened, since the archive to be packed needn't exist yet.
    if (arguments[0] == "pack") {
        return pack(arguments[1], arguments[2], key);
    }
    NtyReader reader;
    if (!reader.open(arguments[1])) {
        return fail("no archive: " + arguments[1]);
    }
    if (isList) {
        return list(reader);
    }
    if (arguments[0] == "extract") {
        return extract(reader, arguments[2], key);
    }
    std::cerr << kUsage;
    return 2;
}

}  // namespace

int main(int count, char** values) {
    try {
        // Leaves out the program's name. Errors thrown on the way, such as those of
        // std::filesystem for a missing folder, end as a message and exit code 1.
        return run({values + 1, values + count});
    } catch (const std::exception& error) {
        return fail(error.what());
    }
}
