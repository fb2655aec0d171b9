#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class SafeFile;

// The downloaded containers on the device, whatever they hold. Each kind has a folder of its own
// below the cache folder; the names come from the server.
class ContainerStore {
public:
    // The folder that a setting names ("/container/"), with "/" at its end.
    static std::string folder(std::string_view setting);

    // The container is there whole or stays as it was. False also for a name that may not become a
    // file name, and for bytes of another checksum. From any thread.
    [[nodiscard]] static bool save(const std::string& folder, const std::string& name,
                                   std::string_view bytes,
                                   std::optional<uint32_t> crc32 = std::nullopt);
    // The same in two steps, as many containers are safe on the disk sooner when all are written
    // first. The first answers null for what can't be stored.
    static std::unique_ptr<SafeFile> write(const std::string& folder, const std::string& name,
                                           std::string_view bytes,
                                           std::optional<uint32_t> crc32 = std::nullopt);
    [[nodiscard]] static bool place(const std::string& path, SafeFile& container);

    // Takes the place of an attached container of the same name. Whoever needs one for a time holds
    // it by HeldResources.
    [[nodiscard]] static bool attach(const std::string& path);
    // Drops the pictures and animations that came from it too.
    static void detach(const std::string& path);
    // Detaches it and deletes it with all that belongs to it.
    static void remove(const std::string& path);

    // All containers in a folder and below.
    static std::vector<std::string> list(const std::string& folder);
    static bool isEmpty(const std::string& folder);
    // Deletes a folder with all its containers.
    static void removeFolder(const std::string& folder);
};
