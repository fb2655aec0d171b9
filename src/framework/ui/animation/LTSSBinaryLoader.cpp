/*
 * Reads animation files into frames, parts and image names, and shares a loader among the users of
 * one file. loadFromFile() first looks in a map of weak pointers and reads the file when nobody
 * holds its loader any more. load() then takes version and frame rate from the end of the data and
 * walks through the body with a Reader, which doesn't read past its end but remembers that it was
 * asked to, so damage can be judged once at the close.
 */
#include "framework/ui/animation/LTSSBinaryLoader.h"

#include <bit>
#include <map>

#include "engine/FileUtils.h"
#include "framework/core/ByteOrder.h"
#include "framework/core/FileName.h"
#include "framework/core/Log.h"

namespace {

constexpr size_t kHeadSize = 4;
constexpr size_t kTrailerSize = 6;
// The least that readPartFrame() takes: 12 numbers of 2 bytes, 3 floats of 4 and the 2 of the user
// data mark, 24 + 12 + 2.
constexpr size_t kPartFrameSize = 38;
constexpr size_t kUserDataWords = 14;
// From this version on parts have a blend type.
constexpr int kVersionWithBlend = 100;

// Those that somebody uses, by the names of their files.
auto& loaders() {
    // Never destroyed, so it can still be used while other statics are torn down at exit.
    static auto& loaders = *new std::map<std::string, std::weak_ptr<const LTSSBinaryLoader>>;
    return loaders;
}

// Steps through a file's numbers and texts; past the end it answers zeroes and remembers.
class Reader {
public:
    explicit Reader(std::string_view bytes) : m_rest(bytes) {}

    bool isGood() const { return m_isGood; }

    std::string_view bytes(size_t size) {
        if (size > m_rest.size()) {
            // With the rest emptied too, later numbers come out as zero and later counts as none.
            m_isGood = false;
            m_rest = {};
            return {};
        }
        const std::string_view found = m_rest.substr(0, size);
        m_rest.remove_prefix(size);
        return found;
    }

    uint16_t u16() { return readNumber<uint16_t>(); }
    int16_t i16() { return static_cast<int16_t>(u16()); }
    float f32() {
        const float value = std::bit_cast<float>(readNumber<uint32_t>());
        m_isGood &= std::isfinite(value);
        return value;
    }

    // A number of things of at least so many bytes each.
    size_t count(size_t smallest) {
        const size_t count = u16();
        // Checked before anything is allocated: 1000 things of 38 bytes need 38000, and with fewer
        // left the answer is 0.
        if (count * smallest > m_rest.size()) {
            m_isGood = false;
            return 0;
        }
        return count;
    }

    std::string_view text() { return bytes(count(1)); }

private:
    template <class T>
    T readNumber() {
        const std::string_view found = bytes(sizeof(T));
        return found.empty() ? T() : readLittleEndian<T>(found.data());
    }

    std::string_view m_rest;
    bool m_isGood = true;
};

std::vector<std::string> readImages(Reader& reader) {
    std::vector<std::string> images(reader.count(2));
    for (std::string& image : images) {
        image = reader.text();
        if (!isSafeFileName(image)) {
            // A refused name is blanked but keeps its place, since parts refer to images by index.
            image.clear();
        }
    }
    return images;
}

LTSSPartFrameData readPartFrame(Reader& reader) {
    LTSSPartFrameData part;
    part.part = reader.i16();
    part.flip = reader.u16();
    part.sourceX = reader.i16();
    part.sourceY = reader.i16();
    part.sourceWidth = reader.i16();
    part.sourceHeight = reader.i16();
    part.x = reader.i16();
    part.y = reader.i16();
    part.originX = reader.i16();
    part.originY = reader.i16();
    part.opacity = std::min<int16_t>(reader.i16(), 255);
    reader.u16();
    part.rotation = reader.f32();
    part.scaleX = reader.f32();
    part.scaleY = reader.f32();
    if (reader.i16() > 0) {
        reader.bytes(kUserDataWords);
        part.userData = std::make_unique<const std::string>(reader.text());
    }
    return part;
}

}  // namespace

std::shared_ptr<const LTSSBinaryLoader> LTSSBinaryLoader::loadFromFile(const std::string& name) {
    if (const auto known = loaders().find(name); known != loaders().end()) {
        if (auto loader = known->second.lock()) {
            return loader;
        }
    }
    std::string bytes;
    const bool isThere = !name.empty() && engine::FileUtils::read(name, bytes) && !bytes.empty();
    std::shared_ptr<const LTSSBinaryLoader> loader = isThere ? loadFromBinary(bytes) : nullptr;
    if (loader) {
        std::erase_if(loaders(), [](const auto& known) { return known.second.expired(); });
        loaders()[name] = loader;
    } else {
        logMessage(LogLevel::Warning, "LTSSBinaryLoader", "%s is %s", name.c_str(),
                   isThere ? "damaged" : "missing");
    }
    return loader;
}

std::unique_ptr<const LTSSBinaryLoader> LTSSBinaryLoader::loadFromBinary(std::string_view bytes) {
    auto loader = std::make_unique<LTSSBinaryLoader>();
    return loader->load(bytes) ? std::move(loader) : nullptr;
}

void LTSSBinaryLoader::forget(const std::string& name) {
    // Those who hold the loader keep it; the next loadFromFile() reads the file anew.
    loaders().erase(name);
}

bool LTSSBinaryLoader::load(std::string_view bytes) {
    if (bytes.size() < kHeadSize) {
        return false;
    }
    const size_t last = readLittleEndian<uint32_t>(bytes.data());
    // The head holds the index of the last byte, not a size. With 99, the trailer is bytes 94 to
    // 99 and the body the 90 bytes from 4 to 93. Testing against the size first also keeps last +
    // 1 from overflowing.
    if (last >= bytes.size() || last + 1 < kHeadSize + kTrailerSize) {
        return false;
    }
    Reader trailer(bytes.substr(last + 1 - kTrailerSize, kTrailerSize));
    trailer.u16();
    const int version = trailer.i16();
    m_data.frameRate = std::max<int>(trailer.i16(), 1);  // or it would never end

    Reader reader(bytes.substr(kHeadSize, last + 1 - kTrailerSize - kHeadSize));
    m_images = readImages(reader);
    m_data.frames.resize(reader.count(2));
    for (LTSSFrameData& frame : m_data.frames) {
        const size_t count = reader.count(kPartFrameSize);
        frame.parts.reserve(count);
        for (size_t i = 0; i < count; ++i) {
            frame.parts.push_back(readPartFrame(reader));
            frame.hasUserData |= frame.parts.back().userData != nullptr;
        }
    }
    // Eight bytes are the least for a part: 4 skipped, 2 for the image and 2 for the length of its
    // name.
    m_data.parts.resize(reader.count(8));
    for (LTSSPartData& part : m_data.parts) {
        reader.bytes(4);
        part.image = reader.i16();
        if (version >= kVersionWithBlend) {
            part.blend = LTSSPartData::Blend(reader.i16());
        }
        part.name = reader.text();
    }

    // Only possible now, because the parts come after the frames that refer to them.
    for (const LTSSFrameData& frame : m_data.frames) {
        for (const LTSSPartFrameData& part : frame.parts) {
            if (part.part < 0 || size_t(part.part) >= m_data.parts.size()) {
                return false;
            }
        }
    }
    dropUnusedImages();
    return reader.isGood() && !m_data.frames.empty();
}

void LTSSBinaryLoader::dropUnusedImages() {
    std::vector<bool> isUsed(m_images.size());
    for (LTSSPartData& part : m_data.parts) {
        if (part.image < 0 || size_t(part.image) >= m_images.size()) {
            // A bad index costs the part its image, not the whole file.
            part.image = LTSSPartData::NO_IMAGE;
        } else {
            isUsed[part.image] = true;
        }
    }
    std::vector<int> places(m_images.size());
    std::vector<std::string> used;
    for (size_t i = 0; i < m_images.size(); ++i) {
        // With three images of which parts use 0 and 2, the places are 0, 1 and 1, so image 2
        // becomes 1. The place of an unused image is never looked up.
        places[i] = static_cast<int>(used.size());
        if (isUsed[i]) {
            used.push_back(std::move(m_images[i]));
        }
    }
    for (LTSSPartData& part : m_data.parts) {
        if (part.image != LTSSPartData::NO_IMAGE) {
            part.image = places[part.image];
        }
    }
    m_images = std::move(used);
}
