#pragma once

#include <cstdint>

// A resource archive is laid out like a photograph: a big-endian TIFF file in which each entry has
// a directory of its own. These are the tags that carry an entry's properties.
enum NTY_TAG : uint16_t {
    NTY_TAG_NAME = 270,
    NTY_TAG_DATA_OFFSET = 273,
    NTY_TAG_DATA_LENGTH = 279,
    NTY_TAG_CHECKSUMS = 529,
    NTY_TAG_SUB_TABLE = 34665,
    NTY_TAG_PADDING = 34855,
    NTY_TAG_ATTRIBUTES = 34908,
    NTY_TAG_CIPHER = 34910,
    NTY_TAG_EXTENSION = 42034,
    NTY_TAG_IDENTITY = 50735,
};

enum NTY_TYPE : uint16_t {
    NTY_TYPE_BYTE = 1,
    NTY_TYPE_ASCII = 2,
    NTY_TYPE_SHORT = 3,
    NTY_TYPE_LONG = 4,
    NTY_TYPE_RATIONAL = 5,
    NTY_TYPE_UNDEFINED = 7,
    NTY_TYPE_SRATIONAL = 10,
};

// Element sizes by type.
constexpr uint8_t NTY_DATA_SIZE_TABLE[] = {0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8};

enum NTY_ATTRIBUTE : uint32_t {
    // An entry without attributes doesn't count, so every entry has this one.
    NTY_ATTRIBUTE_ALWAYS = 0x80000000,
    NTY_ATTRIBUTE_PLAIN = 0x20000000,
    NTY_ATTRIBUTE_COMPRESSED = 0x40000000,
};

// The cipher of an entry that isn't plain.
enum NTY_CIPHER : uint32_t {
    NTY_CIPHER_NONE = 0,
    NTY_CIPHER_MD159 = 1,
    NTY_CIPHER_MD40 = 2,
    NTY_CIPHER_MD144 = 4,
};

constexpr uint16_t NTY_BYTE_ORDER = 0x4D4D;
constexpr uint16_t NTY_MAGIC = 42;
constexpr uint32_t NTY_IDENTITY_LENGTH = 36;
constexpr uint32_t NTY_LONGEST_NAME = 511;
