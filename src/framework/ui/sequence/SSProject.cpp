/*
 * Reads a binary project and gives out its animations frame by frame. create() keeps the bytes,
 * and load() goes through the tables once, collecting cells, maps and animations and refusing the
 * whole project when a check fails. Frames stay undecoded: an animation holds only the places of
 * its tables, and getPoses() and getUserData() read them from the kept bytes on each call. A place
 * counts from the start of the bytes. Cursors are asked whether they are good after a group of
 * reads, before the values are relied on.
 */
#include "framework/ui/sequence/SSProject.h"

#include "framework/core/FileName.h"
#include "framework/ui/sequence/FileCursor.h"
#include "framework/ui/sequence/UserDataReader.h"

namespace {

constexpr int kInstancePart = 3;
// The distance between two parts' entries. readInitial() takes 72 bytes of it: 8 skipped, four
// numbers of two bytes and fourteen of four.
constexpr int kInitialSize = 76;
constexpr int kMaxCells = 0x7FFF;

// Tells which values follow in a pose; the first three have none. 0x61, for one, is a hidden part
// with X and Y, so two numbers follow. The values stand in the order in which readPose() takes
// them, which isn't that of the bits.
enum PoseFlag : uint32_t {
    HIDDEN = 1,
    FLIP_X = 4,
    FLIP_Y = 8,
    CELL = 0x10,
    X = 0x20,
    Y = 0x40,
    ANCHOR_X = 0x80,
    ANCHOR_Y = 0x100,
    ROTATION_X = 0x200,
    ROTATION_Y = 0x400,
    ROTATION_Z = 0x800,
    SCALE_X = 0x1000,
    SCALE_Y = 0x2000,
    OPACITY = 0x4000,
    COLORS = 0x8000,
    CORNERS = 0x10000,
    SIZE_X = 0x20000,
    SIZE_Y = 0x40000,
    UV_X = 0x80000,
    UV_Y = 0x100000,
    UV_ROTATION = 0x200000,
    UV_SCALE_X = 0x400000,
    UV_SCALE_Y = 0x800000,
    RADIUS = 0x1000000,
    KEY_FRAME = 0x2000000,
    START_FRAME = 0x4000000,
    END_FRAME = 0x8000000,
    SPEED = 0x10000000,
    LOOPS = 0x20000000,
    INSTANCE = 0x40000000,
};
// Bits of the number that INSTANCE announces: 5 is an endless ping-pong.
enum InstanceFlag : uint16_t { ENDLESS = 1, REVERSE = 2, PING_PONG = 4, INDEPENDENT = 8 };

// Folders may stand in it, but nothing that leads out of them.
bool isSafePath(std::string_view path) {
    while (!path.empty()) {
        const std::string_view part = path.substr(0, path.find('/'));
        if (!isSafeFileName(part)) {
            return false;
        }
        // The last piece has no slash behind it, so the min keeps the cut within the text: "a/b"
        // loses 2 characters, then 1.
        path.remove_prefix(std::min(part.size() + 1, path.size()));
    }
    return true;
}

// A refused path becomes empty and doesn't make the loading fail.
std::string safePath(std::string path) {
    return isSafePath(path) ? std::move(path) : std::string();
}

// What holds for a part where a frame doesn't say otherwise.
SSProject::Pose readInitial(std::string_view file, int64_t place) {
    // The reads follow the file's layout, so their order can't change, and values without a use
    // are read only to get past them.
    FileCursor cursor(file, place);
    SSProject::Pose pose;
    cursor.bytes(8);
    pose.cell = cursor.s16();
    // Positions are stored in tenths: 125 is 12.5.
    pose.position.x = static_cast<float>(cursor.s16()) / 10;
    pose.position.y = static_cast<float>(cursor.s16()) / 10;
    pose.opacity = cursor.u16();
    float ignoredSize = 0;
    for (float* value :
         {&pose.anchor.x, &pose.anchor.y, &pose.rotation[0], &pose.rotation[1], &pose.rotation[2],
          &pose.scaleX, &pose.scaleY, &ignoredSize, &ignoredSize, &pose.uvMove.x, &pose.uvMove.y,
          &pose.uvRotation, &pose.uvScaleX, &pose.uvScaleY}) {
        *value = cursor.f32();
    }
    return pose;
}

void readColors(FileCursor& cursor, SSProject::Pose& pose) {
    constexpr uint16_t kFirstCorner = 0x100;
    constexpr uint16_t kOneColor = 0x1000;
    const uint16_t kind = cursor.u16();
    // The low byte is the way of mixing. A number above the known ones leaves the pose without a
    // colour blend, but its colours still have to be read to reach what follows.
    if ((kind & 0xFF) <= int(SSColorBlend::Subtract)) {
        pose.colorBlend = SSColorBlend(kind & 0xFF);
    }
    // Alpha is the strength, so a corner that isn't given leaves the picture as it is.
    pose.colors.fill({255, 255, 255, 0});
    // The strength comes before the colour, and 0.5 gives alpha 127. The colour's top byte is
    // dropped: 0x00FF8000 is red 255, green 128, blue 0.
    const auto readColor = [&cursor]() -> engine::Color4 {
        const float rate = std::clamp(cursor.f32(), 0.f, 1.f);
        const uint32_t color = cursor.u32();
        return {static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8),
                static_cast<uint8_t>(color), static_cast<uint8_t>(rate * 255)};
    };
    if (kind & kOneColor) {
        pose.colors.fill(readColor());
        return;
    }
    for (size_t i = 0; i < pose.colors.size(); ++i) {
        // The shift binds first, so the corners have the bits 0x100, 0x200, 0x400 and 0x800, in
        // the order of the array.
        if (kind & kFirstCorner << i) {
            pose.colors[i] = readColor();
        }
    }
}

// Unlike the other values of a pose, these don't fall back on the initial ones: what isn't flagged
// becomes 0.
void readInstance(FileCursor& cursor, uint32_t flags, SSProject::Instance& instance) {
    const auto number = [&](PoseFlag flag) { return flags & flag ? int(cursor.s16()) : 0; };
    instance.keyFrame = number(KEY_FRAME);
    instance.start = number(START_FRAME);
    instance.end = number(END_FRAME);
    instance.speed = flags & SPEED ? cursor.f32() : 0;
    instance.loops = number(LOOPS);
    const int kind = number(INSTANCE);
    instance.isEndless = kind & ENDLESS;
    instance.isReversed = kind & REVERSE;
    instance.isPingPong = kind & PING_PONG;
    instance.isIndependent = kind & INDEPENDENT;
}

// Reads on behind the part's index.
void readPose(FileCursor& cursor, bool isInstance, SSProject::Pose& pose) {
    // The pose comes in with its initial values, and only flagged ones are replaced. Each flagged
    // value has to be read even if it isn't used, or all later ones would be taken from the wrong
    // place.
    const uint32_t flags = cursor.u32();
    pose.isHidden = flags & HIDDEN;
    pose.isFlippedX = flags & FLIP_X;
    pose.isFlippedY = flags & FLIP_Y;
    if (flags & CELL) {
        pose.cell = cursor.s16();
    }
    if (flags & X) {
        pose.position.x = static_cast<float>(cursor.s16()) / 10;
    }
    if (flags & Y) {
        pose.position.y = static_cast<float>(cursor.s16()) / 10;
    }
    const auto read = [&](PoseFlag flag, float& value) {
        if (flags & flag) {
            value = cursor.f32();
        }
    };
    read(ANCHOR_X, pose.anchor.x);
    read(ANCHOR_Y, pose.anchor.y);
    read(ROTATION_X, pose.rotation[0]);
    read(ROTATION_Y, pose.rotation[1]);
    read(ROTATION_Z, pose.rotation[2]);
    read(SCALE_X, pose.scaleX);
    read(SCALE_Y, pose.scaleY);
    if (flags & OPACITY) {
        pose.opacity = cursor.u16();
    }
    // Stands outside the condition so that it limits the initial opacity too.
    pose.opacity = std::min(pose.opacity, 255);
    read(SIZE_X, pose.size.width);
    read(SIZE_Y, pose.size.height);
    read(UV_X, pose.uvMove.x);
    read(UV_Y, pose.uvMove.y);
    read(UV_ROTATION, pose.uvRotation);
    read(UV_SCALE_X, pose.uvScaleX);
    read(UV_SCALE_Y, pose.uvScaleY);
    float ignoredRadius = 0;
    read(RADIUS, ignoredRadius);
    if (flags & CORNERS) {
        const uint16_t corners = cursor.u16();
        for (size_t i = 0; i < pose.corners.size(); ++i) {
            // One bit stands for both numbers of a corner: 5 means that corners 0 and 2 follow,
            // four numbers in all.
            if (corners & 1 << i) {
                pose.corners[i].x = cursor.s16();
                pose.corners[i].y = cursor.s16();
            }
        }
    }
    if (flags & COLORS) {
        readColors(cursor, pose);
    }
    // Only the part's kind, not the flags, tells whether these values are read.
    if (isInstance) {
        readInstance(cursor, flags, pose.instance);
    }
}

}  // namespace

// Gives the frame of the inner animation at a time of the outer one, or -1 while it hasn't begun.
// From 10 to 14 at speed 1, key frame 0 and one loop, time 7 is past the only round and stays at
// 14. As a ping-pong it is in round 1 at offset 2, on the way back, which gives 12.
int SSProject::Instance::frameAt(float time) const {
    const float passed = std::floor(time * speed - static_cast<float>(keyFrame));
    // Written with a negation so that NaN is refused as well. The upper limit keeps the cast
    // within int, and the last check keeps the length above 0.
    if (!(passed >= 0) || passed > 1e9f || end < start) {
        return -1;
    }
    const int length = end - start + 1;
    int offset = static_cast<int>(passed);
    int round = offset / length;
    // Forth and back are two rounds but one loop.
    const int rounds = isPingPong ? loops * 2 : loops;
    // After the last round it rests on that round's last frame. With 0 loops the round becomes -1,
    // whose remainder of -1 still counts as odd below.
    if (!isEndless && round >= rounds) {
        round = rounds - 1;
        offset = end - start;
    }
    offset %= length;
    // A reversed ping-pong starts backwards, so there the odd rounds run forwards.
    const bool isBackwards = isReversed != (isPingPong && round % 2 != 0);
    return isBackwards ? end - offset : start + offset;
}

// The bytes move in first because load() reads from them. The answer is null when it refuses them.
std::shared_ptr<const SSProject> SSProject::create(std::string bytes) {
    auto project = std::make_shared<SSProject>();
    project->m_bytes = std::move(bytes);
    return project->load() ? project : nullptr;
}

bool SSProject::load() {
    FileCursor head(m_bytes, 12);
    // A copy looks ahead without moving head. Place 0 means that no image folder is named, and
    // then head only steps over the number.
    FileCursor ahead = head;
    if (ahead.s32() != 0) {
        m_imageFolder = safePath(head.linkedText());
    } else {
        head.s32();
    }
    const int32_t cells = head.s32();
    const int32_t packs = head.s32();
    const int cellCount = head.s16();
    const int packCount = head.s16();
    // At least one pack is needed, while a project without cells passes.
    if (!head.isGood() || packCount <= 0 || !loadCells(cells, cellCount)) {
        return false;
    }
    FileCursor pack(m_bytes, packs);
    for (int i = 0; i < packCount; ++i) {
        const std::string name = pack.linkedText();
        const int32_t parts = pack.s32();
        const int32_t animations = pack.s32();
        const int partCount = pack.s16();
        const int animationCount = pack.s16();
        if (!pack.isGood() || !loadPack(name, parts, partCount, animations, animationCount)) {
            return false;
        }
    }
    return true;
}

bool SSProject::loadCells(int32_t place, int count) {
    FileCursor cursor(m_bytes, place);
    for (int i = 0; i < count; ++i) {
        cursor.s32();
        // Each cell's entry points to its map's entry, so a map is read again for each of its
        // cells and kept only the first time.
        FileCursor map(m_bytes, cursor.s32());
        cursor.s16();
        Cell cell;
        cell.rect.x = cursor.s16();
        cell.rect.y = cursor.s16();
        cell.rect.width = cursor.u16();
        cell.rect.height = cursor.u16();
        cursor.s16();
        // Braces evaluate from left to right, so the name is read before the path, as they stand
        // in the file.
        CellMap read{map.linkedText(), safePath(map.linkedText())};
        cell.map = map.s16();
        // Maps come in the order of their indexes.
        if (!cursor.isGood() || !map.isGood() || cell.map < 0 || size_t(cell.map) > m_maps.size()) {
            return false;
        }
        // An index equal to the size is a new map. Cells with maps 0, 0, 1 pass, while 0, 2 has
        // failed above because of the gap.
        if (size_t(cell.map) == m_maps.size()) {
            m_maps.push_back(std::move(read));
        }
        m_cells.push_back(cell);
    }
    // A negative count skips the loop and is refused here.
    return count >= 0 && count <= kMaxCells;
}

bool SSProject::loadPack(const std::string& pack, int32_t parts, int partCount, int32_t animations,
                         int animationCount) {
    if (partCount < 0 || size_t(partCount) > kMaxParts) {
        return false;
    }
    std::vector<Part> allParts;
    FileCursor part(m_bytes, parts);
    for (int i = 0; i < partCount; ++i) {
        Part read;
        read.name = part.linkedText();
        part.s16();
        read.parent = part.s16();
        read.isInstance = part.s16() == kInstancePart;
        part.s16();
        read.alphaBlend = part.s16();
        part.s16();
        read.animation = part.linkedText();
        // Part 0 is its own parent, and any other must hang on an earlier one: part 3 on 0, 1 or
        // 2. Whoever goes through the parts by index thus meets parents first.
        if (i == 0) {
            read.parent = 0;
        } else if (read.parent < 0 || read.parent >= i) {
            return false;
        }
        allParts.push_back(std::move(read));
    }
    FileCursor cursor(m_bytes, animations);
    for (int i = 0; i < animationCount; ++i) {
        auto animation = std::make_shared<Animation>();
        animation->pack = pack;
        // Each animation gets its own copy of the pack's parts.
        animation->parts = allParts;
        animation->name = cursor.linkedText();
        animation->initial = cursor.s32();
        animation->frames = cursor.s32();
        animation->userData = cursor.s32();
        FileCursor labels(m_bytes, cursor.s32());
        animation->frameCount = cursor.s16();
        animation->frameRate = cursor.s16();
        const int labelCount = cursor.s16();
        cursor.s16();
        if (!cursor.isGood() || animation->frameCount <= 0 || animation->frameRate <= 0) {
            return false;
        }
        // Place 0 ends the list early. A label that can't be read or points behind the last frame
        // is left out without failing the project.
        for (int label = 0; label < labelCount; ++label) {
            const int32_t place = labels.s32();
            if (place == 0) {
                break;
            }
            FileCursor found(m_bytes, place);
            const std::string name = found.linkedText();
            const int frame = found.u16();
            if (found.isGood() && frame < animation->frameCount) {
                animation->labels.emplace(name, frame);
            }
        }
        // Found by the long key and by the name alone. emplace() keeps what is there, so when two
        // packs share a name, the short key leads to the earlier one.
        m_animations.emplace(pack + '/' + animation->name, animation);
        m_animations.emplace(animation->name, animation);
    }
    return part.isGood();
}

// Takes either form of the key. The pointer holds only as long as the project.
const SSProject::Animation* SSProject::find(const std::string& key) const {
    const auto found = m_animations.find(key);
    return found == m_animations.end() ? nullptr : found->second.get();
}

// Lists the keys, so an animation can appear both with and without its pack.
std::vector<std::string> SSProject::getAnimationNames() const {
    std::vector<std::string> names;
    for (const auto& [name, animation] : m_animations) {
        names.push_back(name);
    }
    return names;
}

std::vector<SSProject::Pose> SSProject::getPoses(const Animation& animation, int frame) const {
    std::vector<Pose> poses;
    if (frame < 0 || frame >= animation.frameCount) {
        return poses;
    }
    // The table has four bytes for each frame: at 1000, frame 3 has its place at 1012. The sum is
    // made in 64 bits so that a large place can't overflow.
    FileCursor table(m_bytes, animation.frames + int64_t{4} * frame);
    FileCursor cursor(m_bytes, table.s32());
    // No more poses are read than there are parts, whatever the bytes say.
    for (size_t i = 0; i < animation.parts.size() && table.isGood(); ++i) {
        const int part = cursor.s16();
        // An index outside the parts ends the frame's list.
        if (part < 0 || size_t(part) >= animation.parts.size()) {
            break;
        }
        Pose pose = readInitial(m_bytes, animation.initial + int64_t{kInitialSize} * part);
        pose.part = part;
        readPose(cursor, animation.parts[part].isInstance, pose);
        // A pose that was cut off is dropped, and those before it are still given.
        if (!cursor.isGood()) {
            break;
        }
        poses.push_back(std::move(pose));
    }
    return poses;
}

std::vector<SSUserData> SSProject::getUserData(const Animation& animation, int frame) const {
    std::vector<SSUserData> found;
    // Place 0 is an animation without user data; in the table below it is a frame without any.
    if (frame < 0 || frame >= animation.frameCount || animation.userData == 0) {
        return found;
    }
    FileCursor table(m_bytes, animation.userData + int64_t{4} * frame);
    const int32_t place = table.s32();
    if (place == 0 || !table.isGood()) {
        return found;
    }
    FileCursor cursor(m_bytes, place);
    for (int left = cursor.u16(); left > 0; --left) {
        size_t part = 0;
        // An entry holds only the place of its text, so the reader is given this way to fetch it.
        // The text is copied out of the bytes.
        SSUserData data = readUserData(cursor, part, [this](FileCursor& entry, size_t length) {
            FileCursor text(m_bytes, entry.s32());
            return std::string(text.bytes(length));
        });
        data.frame = frame;
        // Checked before the part's name is looked up. A bad entry ends the list but keeps the
        // earlier ones.
        if (!cursor.isGood() || part >= animation.parts.size()) {
            break;
        }
        data.part = animation.parts[part].name;
        found.push_back(std::move(data));
    }
    return found;
}
