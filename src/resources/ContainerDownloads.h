#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "resources/ResListComparison.h"

class RZHttpConnector;
class RZHttpResponse;

// Downloads what a comparison found missing, in the order of the list. A file is stored only when
// it is what the list says; one that failed waits for its retry. Main thread only.
class ContainerDownloads : public std::enable_shared_from_this<ContainerDownloads> {
public:
    using FailureCallback = std::function<void(const ResEntry*)>;

    ContainerDownloads(std::shared_ptr<const ResListComparison> comparison, bool isMultiThread,
                       FailureCallback callback);
    ~ContainerDownloads();

    // Answers how many files have been stored since the last time.
    size_t removeStored();
    void startNext();
    void retry(const ResEntry* entry);

    size_t remaining() const { return m_downloads.size(); }
    bool isTransferring() const;
    // Whether the server handed out another file than the one it lists.
    bool isDamaged(const ResEntry* entry) const;

private:
    enum class State { Waiting, Running, Failed, Damaged, Stored };
    struct Download {
        const ResEntry* entry;
        State state = State::Waiting;
        std::shared_ptr<RZHttpConnector> connector;
    };

    void start(Download& download);
    void receive(const ResEntry* entry, const RZHttpResponse& response);
    void end(const ResEntry* entry, State state);
    static State store(const ResEntry& entry, const std::string& container);

    const std::shared_ptr<const ResListComparison> m_comparison;
    const bool m_isMultiThread;
    const FailureCallback m_callback;
    std::vector<Download> m_downloads;
};
