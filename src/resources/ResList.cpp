/*
 * Turns the server's list of containers into a sorted, unchanging ResList and keeps its file on
 * the device. A downloaded container passes through store(), read() and parse(), and each of them
 * returns null when it can't deliver a usable list. Lists are handed out as shared pointers to
 * const, so a reader can go on with an old one while "current" already points to the next.
 */
#include "resources/ResList.h"

#include <algorithm>
#include <cstdio>
#include <mutex>

#include "framework/archive/LTFileDecoder.h"
#include "framework/archive/LussetKey.h"
#include "framework/archive/NtyReader.h"
#include "framework/core/BinaryStream.h"
#include "framework/core/FileName.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/SafeFile.h"
#include "framework/json/ServerObject.h"
#include "resources/ContainerStore.h"

namespace {

ResEntry readEntry(yajl_val item) {
    const ServerObject json(item);
    return {.url = json.text("url"),
            .name = json.text("name"),
            .type = json.text("type"),
            .subType = json.text("sub_type"),
            .crc32 = static_cast<uint32_t>(json.integer("crc32")),
            .contentId = json.integer("content_id", -1),
            .size = json.integer("size")};
}

}  // namespace

// Starts as an empty list and not as null, so it can be used before the first list was read.
std::shared_ptr<const ResList> ResList::current = std::make_shared<ResList>();

std::string ResEntry::localPath() const {
    return ContainerStore::folder(KorvelCommon::m_res_cache_dir) + type + '/' + name;
}

std::shared_ptr<const ResList> ResList::parse(const std::string& json) {
    const JsonTree tree(json);
    const auto items = ServerObject(tree).items("resources");
    auto list = std::make_shared<ResList>();
    list->m_entries.reserve(items.size());
    for (const yajl_val item : items) {
        ResEntry entry = readEntry(item);
        // Type and name become parts of localPath(). An entry with an unsafe one is skipped, and
        // the rest of the list still counts.
        if (isSafeFileName(entry.type) && isSafeFileName(entry.name)) {
            list->m_entries.push_back(std::move(entry));
        }
    }
    // includeResList() does a binary search and relies on this order.
    std::ranges::sort(list->m_entries, {}, &ResEntry::name);
    return list->m_entries.empty() ? nullptr : list;
}

std::shared_ptr<const ResList> ResList::read(const std::string& container) {
    const lussetBase::Data::LT159::LussetKey key(KorvelCommon::m_res_enc_key);
    lussetBase::Data::NtyReader reader;
    uint32_t index = 0;
    lussetBase::IO::BinaryStream json;
    // The order matters: the search needs the opened reader, and the extraction needs the index
    // that the search has found.
    if (!reader.open(container) ||
        reader.findSegmentByTitle(KorvelCommon::m_res_list_json, &index) < 0 ||
        lussetBase::util::LTFileDecoder::extractToStream(&key, reader, json, index) < 0) {
        return nullptr;
    }
    return parse(json.contents());
}

std::shared_ptr<const ResList> ResList::store(const std::string& container) {
    static std::mutex mutex;  // a download that was given up may still be at it
    // Every call uses the same candidate file, so without the lock one call could overwrite it
    // while another is reading it.
    const std::lock_guard lock(mutex);
    // The new file waits beside the old one until it has proved to be a list.
    const std::string candidate = ContainerStore::folder("/new_res_list.nty");
    auto list = writeFileSafely(candidate, container) ? read(candidate) : nullptr;
    const std::string stored = ContainerStore::folder(KorvelCommon::m_res_list_file);
    // The rename puts the new file in place of the old one in a single step. If it fails, the list
    // is given up although it could be read, so that the result never differs from the stored
    // file.
    if (list && std::rename(candidate.c_str(), stored.c_str()) == 0) {
        return list;
    }
    std::remove(candidate.c_str());
    return nullptr;
}

bool ResList::includeResList(std::string_view name) const {
    const auto found = std::ranges::lower_bound(m_entries, name, {}, &ResEntry::name);
    // The search gives the first name that isn't smaller. With "a" and "c" in the list, asking for
    // "b" arrives at "c", so the names still have to be compared.
    return found != m_entries.end() && found->name == name;
}
