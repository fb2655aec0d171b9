#pragma once

#include <memory>
#include <string>

#include "framework/core/ResultCode.h"
#include "framework/core/Stream.h"

namespace lussetBase {

// Where a name is looked for, in this order.
enum STORAGE_FLAG : uint32_t {
    STORAGE_POOL = 0x1,
    STORAGE_ASSET = 0x2,
    STORAGE_CACHE = 0x4,
    STORAGE_DOCUMENTS = 0x10,
    STORAGE_REMEMBER = 0x10000000,
    STORAGE_ACCEPT_ABSOLUTE = 0x20000000,
    // What callers pass to open a file, and to ask whether there is one.
    STORAGE_READ = STORAGE_REMEMBER | STORAGE_POOL | STORAGE_ASSET | STORAGE_CACHE,
    STORAGE_TEST = STORAGE_POOL | STORAGE_ASSET | STORAGE_CACHE,
};

// What the storage asks about names that no folder holds: the pool of attached archives, which
// registers itself here. Every call may come from any thread.
class ArchiveLookup {
public:
    virtual ~ArchiveLookup() = default;
    // Extracts the entry of that name and answers the path of the copy.
    virtual int32_t createLocalCache(const std::string& name, std::string& path) = 0;
    // Reads an entry by "NTY://volume/entry" or by its bare name.
    virtual int32_t openEntry(const std::string& name, std::unique_ptr<IO::Stream>& stream) = 0;
    // Extracts nothing.
    virtual bool contains(const std::string& name) = 0;
};

// Turns the logical name of a file into a place to read it from and remembers the answer: a
// packaged asset, a file under the storage roots, an entry of an attached archive.
class LTStorage {
public:
    // Null takes the pool away again; it must outlive the calls under way.
    static void setArchiveLookup(ArchiveLookup* lookup);

    // All answer LT_SUCCESS or a failure; on failure the output is empty.
    static int32_t lookupFilePath(const std::string& name, uint32_t flags, std::string& path);
    static int32_t exists(const std::string& name, uint32_t flags);
    static int32_t getReadStream(const std::string& name, uint32_t flags,
                                 std::unique_ptr<IO::Stream>& stream);
    static int32_t readToBuffer(const std::string& name, uint32_t flags, std::string& contents);

    // Whoever deletes a file that was found through the storage calls this for its name.
    static void forget(const std::string& name);
    static void forgetAll();
};

}  // namespace lussetBase
