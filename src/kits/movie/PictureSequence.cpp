/*
 * Reads the JSON text that describes a picture sequence and gives a result only if it names at
 * least one picture.
 */
#include "kits/movie/PictureSequence.h"

#include <algorithm>

#include "framework/core/LTStorage.h"
#include "framework/json/ServerObject.h"

namespace kits {

std::optional<PictureSequence> PictureSequence::read(const std::string& fileName) {
    using lussetBase::LTStorage;
    constexpr int kMaxRate = 60;
    std::string text;
    if (fileName.empty() || LTStorage::readToBuffer(fileName, lussetBase::STORAGE_READ, text) < 0) {
        return {};
    }
    const JsonTree json(text);
    const ServerObject movie(json);
    PictureSequence sequence;
    // Clamped before the conversion: 0 becomes 1 and 100 becomes 60, so the rate is never zero or
    // negative.
    sequence.rate = static_cast<float>(std::clamp<int64_t>(movie.integer("rate", 12), 1, kMaxRate));
    for (yajl_val picture : movie.items("pictures")) {
        // Entries that are not strings give null and are skipped.
        if (const char* name = YAJL_GET_STRING(picture)) {
            sequence.pictures.emplace_back(name);
        }
    }
    sequence.sound = movie.text("sound");
    return sequence.pictures.empty() ? std::nullopt : std::optional(std::move(sequence));
}

}  // namespace kits
