#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "framework/archive/LussetKey.h"
#include "framework/archive/NtyReader.h"

namespace lussetBase::util::GNP {

// One attached archive and its patches: further archives whose entries stand in for its own of the
// same name, the newest patch first. Every call may come from any thread.
class NtyManager {
public:
    // Null, with the code, when the archive can't be opened. Without a key it uses the pool's.
    static std::shared_ptr<NtyManager> attach(const std::string& path,
                                              const Data::LT159::LussetKey* key, int32_t* code);

    // The archive's file name.
    const std::string& name() const { return m_name; }
    const std::string& path() const { return m_path; }
    const Data::LT159::LussetKey* key() const { return m_key.get(); }

    // The archive that holds the entry, and its place there; null when there is none.
    std::shared_ptr<const Data::NtyReader> find(std::string_view title, uint32_t* index) const;
    // All patches and the archive itself, in the order in which they are searched.
    std::vector<std::shared_ptr<const Data::NtyReader>> readers() const;

    // Takes a copy of the patch into use; a source in the cache folder is deleted when all is done.
    // An id that is there already changes nothing.
    int32_t addPatch(const std::string& path, uint64_t id);
    // The newest patch's, 0 without patches.
    uint64_t lastPatchId() const;

private:
    struct Patch {
        uint64_t id;
        std::shared_ptr<const Data::NtyReader> reader;
    };

    NtyManager(std::string path, const Data::LT159::LussetKey* key);
    std::string patchPath(uint64_t id) const;
    void loadPatches();
    int32_t writePatchIndex(const std::vector<Patch>& patches) const;

    const std::string m_path;
    const std::string m_name;
    const std::unique_ptr<const Data::LT159::LussetKey> m_key;
    std::shared_ptr<const Data::NtyReader> m_reader;
    // Held while patches are added, which takes as long as copying a file.
    std::mutex m_patchMutex;
    mutable std::mutex m_mutex;
    std::vector<Patch> m_patches;  // newest first
};

}  // namespace lussetBase::util::GNP
