/*
 * Writes resource archives under the resource key, and a JSON list that names each with its size
 * and CRC-32. loadKeys() has to run before a Container is made. ResourceList::add() fills, commits
 * and measures one archive at a time, addOthersOf() then takes over entries of types not added
 * here, and commit() writes the list. pack() later wraps that list in an archive of its own for
 * sending.
 */
#include "sample/resources/Containers.h"

#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <fstream>
#include <iterator>

#include "framework/core/KorvelCommon.h"
#include "framework/core/RZSecret.h"
#include "framework/core/SafeFile.h"
#include "framework/core/TextFormat.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* kListFile = "resources.json";
// Stays in the list on disk until pack() puts in the real address, so a stored list outlives a
// change of address.
constexpr const char* kAddress = "{address}";

}  // namespace

// A file that cannot be opened gives an empty string.
std::string readWhole(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

void loadKeys(const std::string& settings) {
    RZSecret::load(settings);
    KorvelCommon::takeDeploymentSettings();
}

// The key is taken once, here; keys loaded later do not reach this container.
Container::Container(const fs::path& path) : m_writer(path), m_key(KorvelCommon::m_res_enc_key) {}

void Container::add(const std::string& name, std::string_view contents) {
    if (!m_names.insert(name).second) {
        return;
    }
    // PNG data is compressed already.
    const bool isPacked = contents.starts_with("\x89PNG");
    // The writer stands left of the ||, so it is called even after an earlier failure, and a
    // failure once noted stays.
    m_isFailed = !m_writer.add(name, contents, !isPacked, NTY_CIPHER_MD40, &m_key) || m_isFailed;
}

void ResourceList::add(const std::string& type, const std::string& name,
                       const std::function<void(Container&)>& fill, int64_t contentId) {
    m_types.insert(type);
    Container container(m_folder / name);
    fill(container);
    m_isFailed = !container.commit() || m_isFailed;
    // Read back only after the commit, since size and checksum must be those of the finished file.
    const std::string bytes = readWhole(m_folder / name);
    const auto sum =
        ::crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size()));
    // A new player gets the rest while he learns.
    const bool isForFirstHour = type == "character_face" || type == "ui";
    m_entries += formatText(
        "%s{\"name\":\"%s\",\"type\":\"%s\",\"sub_type\":\"%s\",\"content_id\":%d,\"url\":\"%s\","
        "\"size\":%d,\"crc32\":%d,\"patches\":[]}",
        m_entries.empty() ? "" : ",\n", name, type, isForFirstHour ? "tutorial" : "", contentId,
        kAddress, bytes.size(), sum);
}

void ResourceList::addOthersOf(const fs::path& folder) {
    std::ifstream file(folder / kListFile);
    // An entry a line.
    for (std::string line; std::getline(file, line);) {
        const auto isKnown = [&line](const std::string& type) {
            return line.find("\"type\":\"" + type + "\"") != std::string::npos;
        };
        // An entry of a type already added here is dropped. Cutting after the last brace removes
        // the old comma, as the separator goes in front of each entry.
        if (line.starts_with("{\"name\"") && std::ranges::none_of(m_types, isKnown)) {
            m_entries += (m_entries.empty() ? "" : ",\n") + line.substr(0, line.rfind('}') + 1);
        }
    }
}

bool ResourceList::commit() {
    // The list is written even if a container failed, but the result is then false.
    return writeFileSafely(m_folder / kListFile, "{\"resources\":[\n" + m_entries + "\n]}\n") &&
           !m_isFailed;
}

std::string ResourceList::pack(const fs::path& folder, const std::string& address) {
    std::string list = readWhole(folder / kListFile);
    for (size_t at = 0; (at = list.find(kAddress, at)) != std::string::npos;) {
        list.replace(at, std::string(kAddress).size(), address);
    }
    // The process number keeps programs that run side by side from writing the same file.
    const fs::path path = fs::temp_directory_path() / ("res_list-" + std::to_string(::getpid()));
    Container container(path);
    container.add(kListFile, list);
    container.commit();
    const std::string bytes = readWhole(path);
    fs::remove(path);
    return bytes;
}
