#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

// The CRC-32 values of the containers on the device, by path. At boot a thread reads ahead what the
// comparison with the server's list will ask for.
class ContainerCRCCache {
public:
    static ContainerCRCCache& getInstance();
    ~ContainerCRCCache();

    // Forgets all values and starts to read the folder's containers.
    bool startBuildCache(const std::string& folder);
    // The values stay.
    void stopBuildCache();
    void resetCache();

    bool isCached(const std::string& path);
    // Reads the file when its value isn't known; nothing when it can't.
    std::optional<uint32_t> getCRC(const std::string& path);
    // Whoever writes or deletes a container tells it here.
    void addCRC(const std::string& path, uint32_t crc);
    void forget(const std::string& path);

private:
    class BuildCRCCacheThread;

    std::mutex m_mutex;  // guards the values
    std::map<std::string, uint32_t> m_crcByPath;
    std::unique_ptr<BuildCRCCacheThread> m_builder;
};
