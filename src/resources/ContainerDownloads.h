#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "resources/ResListComparison.h"

class RZHttpConnector;
class RZHttpResponse;
class SafeFile;

// Downloads what a comparison found missing, in the order of the list. A file is stored only when
// it is what the list says; one that failed waits for its retry. The transfers' threads store the
// files and, side by side, start the next ones; the main thread only looks on.
class ContainerDownloads : public std::enable_shared_from_this<ContainerDownloads> {
public:
    // On the main thread.
    using FailureCallback = std::function<void(const ResEntry*)>;

    ContainerDownloads(std::shared_ptr<const ResListComparison> comparison, bool isMultiThread,
                       FailureCallback callback);
    ~ContainerDownloads();

    // Answers how many files have been stored since the last time.
    size_t removeStored();
    // To be called every frame; without it the downloads soon come to rest.
    void goOn();
    // Starts no further one until they go on.
    void pause();
    void retry(const ResEntry* entry);

    size_t remaining() const;
    bool isTransferring() const;
    // Whether the server handed out another file than the one it lists.
    bool isDamaged(const ResEntry* entry) const;

private:
    enum class State { Waiting, Running, Written, Failed, Damaged, Stored };
    struct Download {
        const ResEntry* entry;
        State state = State::Waiting;
        std::shared_ptr<RZHttpConnector> connector;
    };

    void startNext();
    std::shared_ptr<RZHttpConnector> makeConnector(const ResEntry* entry);
    void receive(const ResEntry* entry, const RZHttpResponse* response);
    using File = std::unique_ptr<SafeFile>;
    static std::pair<State, File> write(const ResEntry& entry, const std::string& container);
    void storeWritten();
    void tellFailure(const ResEntry* entry);

    const std::shared_ptr<const ResListComparison> m_comparison;
    const bool m_isMultiThread;
    const FailureCallback m_callback;

    mutable std::mutex m_mutex;  // guards what follows
    std::vector<Download> m_downloads;
    std::vector<std::pair<const ResEntry*, File>> m_written;
    int64_t m_firstWritten = 0;
    int m_startsLeft = 0;  // until the next frame
};
