#pragma once

namespace lussetBase::Data::LT159 {
class LussetKey;
}

// SQLite's file layer "DA40d1", under which every database of the system lies. A file starts with a
// head that holds its own byte substitution, enciphered with the registered key; behind it follows
// what SQLite writes, byte by byte substituted.
constexpr const char* ENCRYPTING_FILE_LAYER = "DA40d1";

// Registers the layer once, with "HKSTD", which leaves files plain.
void HK_register_vfs_hm40();
void HK_unregister_vfs_hm40();

// Keeps a copy of the key for every file opened from now on; null forgets it. Open files don't need
// the key any more.
int HK_register_hm40_key(const lussetBase::Data::LT159::LussetKey* key);

// These answer 0 for yes, and a negative value for no.
int HK_is_enable_hm40_module();
int HK_is_usable_hm40();

// The format version of a file that this layer wrote, 0 for any other.
int HK_detect_hm40_header(const char* path);
