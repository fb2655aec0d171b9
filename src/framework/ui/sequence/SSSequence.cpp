/*
 * Decodes a binary sequence in two stages: loading checks the header and reads the tables of
 * parts, frames and image names, while poses and user data stay in the bytes and are decoded anew
 * for each request. Records vary in length, so their fields must be read in file order, even those
 * that are thrown away. Loaded sequences are shared by name through weak pointers, and the
 * preloaded and automatic maps keep chosen ones alive.
 */
#include "framework/ui/sequence/SSSequence.h"

#include <map>

#include "engine/FileUtils.h"
#include "framework/core/FileName.h"
#include "framework/core/Log.h"
#include "framework/ui/sequence/FileCursor.h"
#include "framework/ui/sequence/UserDataReader.h"

namespace {

// The first three words of a file; one that differs in any of them is refused.
constexpr uint32_t kMarks[] = {0xFFFFFFFF, 0x53534241, 4};
constexpr uint32_t kInheritsTransforms = 8;
constexpr int kNullPart = 1;

// From ORIGIN_X on, a bit says that a field follows in the record. FIRST_CORNER and FIRST_COLOR
// each begin a run of four bits, one per corner: 0x400, 0x800, 0x1000, 0x2000 for the corners.
// ANY_COLOR is ONE_COLOR and the four colour bits together.
struct SequenceFlag {
    enum : uint32_t {
        FLIP_X = 1,
        FLIP_Y = 2,
        HIDDEN = 4,
        ORIGIN_X = 0x10,
        ORIGIN_Y = 0x20,
        ROTATION = 0x40,
        SCALE_X = 0x80,
        SCALE_Y = 0x100,
        OPACITY = 0x200,
        FIRST_CORNER = 0x400,
        ONE_COLOR = 0x4000,
        FIRST_COLOR = 0x8000,
        ANY_COLOR = 0x7C000,
    };
};

engine::Color4 readColor(FileCursor& cursor) {
    const uint32_t color = cursor.u32();
    // Alpha is in the highest byte: 0x80FF4020 gives red 0xFF, green 0x40, blue 0x20 and alpha
    // 0x80.
    return {static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8),
            static_cast<uint8_t>(color), static_cast<uint8_t>(color >> 24)};
}

void readColors(FileCursor& cursor, uint32_t flags, SSPartPicture& picture) {
    const uint16_t blend = cursor.u16();
    // An unknown blend leaves colorBlend unset, but the colours are still read, or the next pose
    // would start in the wrong place.
    if (blend <= uint16_t(SSColorBlend::Subtract)) {
        picture.colorBlend = SSColorBlend(blend);
    }
    // Corners without a colour of their own stay white with alpha 0, unless one colour for all
    // fills them first.
    picture.corners.fill({255, 255, 255, 0});
    if (flags & SequenceFlag::ONE_COLOR) {
        picture.corners.fill(readColor(cursor));
    }
    for (size_t i = 0; i < picture.corners.size(); ++i) {
        if (flags & SequenceFlag::FIRST_COLOR << i) {
            picture.corners[i] = readColor(cursor);
        }
    }
}

SSSequence::Pose readPose(FileCursor& cursor) {
    SSSequence::Pose pose;
    const uint32_t flags = cursor.u32();
    pose.part = cursor.u16();
    pose.isHidden = flags & SequenceFlag::HIDDEN;
    pose.picture.isFlippedX = flags & SequenceFlag::FLIP_X;
    pose.picture.isFlippedY = flags & SequenceFlag::FLIP_Y;
    // These six are in every record; what follows depends on the flags.
    for (float* value : {&pose.source.x, &pose.source.y, &pose.source.width, &pose.source.height,
                         &pose.position.x, &pose.position.y}) {
        *value = cursor.s16();
    }
    // The middle is the default, and each axis can be replaced alone: a source of 40 by 20 gives
    // (20, 10).
    pose.origin = {pose.source.width / 2, pose.source.height / 2};
    if (flags & SequenceFlag::ORIGIN_X) {
        pose.origin.x = cursor.s16();
    }
    if (flags & SequenceFlag::ORIGIN_Y) {
        pose.origin.y = cursor.s16();
    }
    if (flags & SequenceFlag::ROTATION) {
        pose.rotation = cursor.f32();
    }
    if (flags & SequenceFlag::SCALE_X) {
        pose.scaleX = cursor.f32();
    }
    if (flags & SequenceFlag::SCALE_Y) {
        pose.scaleY = cursor.f32();
    }
    if (flags & SequenceFlag::OPACITY) {
        // Capped before the division, so that 300 counts as 255 and gives 1.
        pose.picture.opacity = static_cast<float>(std::min<int>(cursor.u16(), 255)) / 255;
    }
    for (size_t i = 0; i < pose.corners.size(); ++i) {
        if (flags & SequenceFlag::FIRST_CORNER << i) {
            pose.corners[i].x = cursor.s16();
            pose.corners[i].y = cursor.s16();
        }
    }
    if (flags & SequenceFlag::ANY_COLOR) {
        readColors(cursor, flags, pose.picture);
    }
    return pose;
}

struct Files {
    // Does not keep a sequence alive; the two maps below do, until they are cleared.
    std::map<std::string, std::weak_ptr<const SSSequence>> used;
    std::map<std::string, std::shared_ptr<const SSSequence>> preloaded;
    std::map<std::string, std::shared_ptr<const SSSequence>> automatic;
    bool isAutomatic = false;
};

Files& files() {
    // Made at the first call and not destroyed at exit, so it outlives other static objects that
    // may still use it.
    static auto& files = *new Files;
    return files;
}

}  // namespace

std::shared_ptr<const SSSequence> SSSequence::create(std::string bytes) {
    auto sequence = std::make_shared<SSSequence>();
    // The bytes must be in place before load, whose cursors read from m_bytes.
    sequence->m_bytes = std::move(bytes);
    return sequence->load() ? sequence : nullptr;
}

bool SSSequence::load() {
    FileCursor head(m_bytes, 0);
    for (const uint32_t mark : kMarks) {
        if (head.u32() != mark) {
            return false;
        }
    }
    m_areTransformsInherited = head.u32() & kInheritsTransforms;
    const int32_t parts = head.s32();
    const int32_t frames = head.s32();
    const int32_t images = head.s32();
    const int partCount = head.s16();
    const int frameCount = head.s16();
    m_frameRate = head.s16();
    // No parts are allowed, but at least one frame and a positive rate are required. Checking here
    // keeps bad counts out of the loops below.
    if (!head.isGood() || partCount < 0 || size_t(partCount) > kMaxParts || frameCount <= 0 ||
        m_frameRate <= 0) {
        return false;
    }

    FileCursor part(m_bytes, parts);
    for (int i = 0; i < partCount; ++i) {
        Part read;
        read.name = part.linkedText();
        // Not used, but read to bring the cursor to the next field.
        part.s16();
        read.parent = part.s16();
        read.image = part.s16();
        read.isDrawn = part.u16() != kNullPart;
        read.alphaBlend = part.s16();
        part.s16();
        // The root's own value is ignored. Any other part must name an earlier one, so part 3 may
        // have 0, 1 or 2; this rules out cycles and lets parents be handled first.
        if (i == 0) {
            read.parent = 0;
        } else if (read.parent < 0 || read.parent >= i) {
            return false;
        }
        m_parts.push_back(std::move(read));
    }
    FileCursor frame(m_bytes, frames);
    for (int i = 0; i < frameCount; ++i) {
        Frame read;
        // Just the place and the count are kept; getPoses and getUserData go there later.
        read.poses = frame.s32();
        read.userData = frame.s32();
        read.poseCount = frame.s16();
        read.userDataCount = frame.s16();
        m_frames.push_back(read);
    }
    FileCursor image(m_bytes, images);
    while (image.isGood()) {
        // A zero ends the table. It is looked for through a copy, so that linkedText can still
        // read the same word. Checking isGood in the loop ends it in a file that is cut off.
        FileCursor ahead = image;
        if (ahead.s32() == 0) {
            break;
        }
        std::string name = image.linkedText();
        // A refused name leaves an empty string instead of being dropped, so that the image
        // numbers of the parts still fit.
        m_images.push_back(isSafeFileName(name) ? std::move(name) : std::string());
    }
    return part.isGood() && frame.isGood() && image.isGood();
}

int SSSequence::indexOfPart(const std::string& name) const {
    const auto found = std::ranges::find(m_parts, name, &Part::name);
    return found == m_parts.end() ? -1 : static_cast<int>(found - m_parts.begin());
}

std::vector<SSSequence::Pose> SSSequence::getPoses(int frame) const {
    std::vector<Pose> poses;
    if (frame < 0 || frame >= getFrameCount()) {
        return poses;
    }
    FileCursor cursor(m_bytes, m_frames[frame].poses);
    for (int i = 0; i < m_frames[frame].poseCount; ++i) {
        Pose pose = readPose(cursor);
        // Asked before the pose is used: one that runs past the data is dropped with all after it,
        // and those before it are kept.
        if (!cursor.isGood()) {
            break;
        }
        // A pose of an unknown part is left out only after it has been read, so the next one
        // starts correctly. Callers can thus index the parts without a check.
        if (size_t(pose.part) < m_parts.size()) {
            poses.push_back(std::move(pose));
        }
    }
    return poses;
}

std::vector<SSUserData> SSSequence::getUserData(int frame) const {
    std::vector<SSUserData> found;
    if (frame < 0 || frame >= getFrameCount()) {
        return found;
    }
    FileCursor cursor(m_bytes, m_frames[frame].userData);
    for (int i = 0; i < m_frames[frame].userDataCount; ++i) {
        size_t part = 0;
        // The text's storage is rounded up to even: 5 bytes take 6, and 4 bytes take 6 as well.
        // substr cuts the filling off again.
        SSUserData data = readUserData(cursor, part, [](FileCursor& entry, size_t length) {
            // A zero ends it, and another one fills up an odd number of bytes.
            return std::string(entry.bytes((length / 2 + 1) * 2).substr(0, length));
        });
        data.frame = frame;
        if (!cursor.isGood()) {
            break;
        }
        if (part < m_parts.size()) {
            data.part = m_parts[part].name;
            found.push_back(std::move(data));
        }
    }
    return found;
}

std::set<int> SSSequence::getUsedImages() const {
    std::set<int> used;
    // Decodes the poses of the whole sequence, so the cost grows with its length. Hidden poses
    // count too.
    for (int frame = 0; frame < getFrameCount(); ++frame) {
        for (const Pose& pose : getPoses(frame)) {
            used.insert(m_parts[pose.part].image);
        }
    }
    return used;
}

std::shared_ptr<const SSSequence> SSSequenceFiles::load(const std::string& name) {
    // An entry whose sequence has been released fails to lock, and the file is read again. A
    // living one is returned here, so the automatic cache takes in only what is read while it is
    // on.
    if (const auto known = files().used.find(name); known != files().used.end()) {
        if (auto sequence = known->second.lock()) {
            return sequence;
        }
    }
    std::string bytes;
    std::shared_ptr<const SSSequence> sequence;
    if (!name.empty() && engine::FileUtils::read(name, bytes)) {
        sequence = SSSequence::create(std::move(bytes));
    }
    if (!sequence) {
        logMessage(LogLevel::Warning, "SSSequence", "%s can't be read", name.c_str());
        return nullptr;
    }
    // Entries of released sequences are swept out at each new load, which keeps the map from
    // growing with old names.
    std::erase_if(files().used, [](const auto& known) { return known.second.expired(); });
    files().used[name] = sequence;
    if (files().isAutomatic) {
        files().automatic[name] = sequence;
    }
    return sequence;
}

bool SSSequenceFiles::preload(const std::string& name) {
    if (auto sequence = load(name)) {
        // The strong pointer keeps it loaded until clearPreloaded, even when nobody shows it.
        files().preloaded[name] = std::move(sequence);
        return true;
    }
    return false;
}

void SSSequenceFiles::clearPreloaded() {
    files().preloaded.clear();
}

void SSSequenceFiles::enableAutoCache() {
    files().isAutomatic = true;
}

void SSSequenceFiles::disableAutoCache(bool clears) {
    files().isAutomatic = false;
    // Without clearing, what has been collected stays loaded until a later call that clears.
    if (clears) {
        files().automatic.clear();
    }
}
