#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "tests/kit/ScriptedServer.h"
#include "tests/resources/ResourceDevice.h"

// The game server as far as resources go. The device asks it from then on.
class ResourceServer {
public:
    struct Reply {
        std::string body;
        int status = 200;
        // It comes once this is set.
        std::shared_ptr<const std::atomic<bool>> gate = nullptr;
    };

    explicit ResourceServer(ResourceDevice& device);

    // What an address answers; any other one answers 404.
    void answer(const std::string& path, Reply reply);
    // Adds a container to the list, as "type/name", and answers its bytes.
    std::string offer(const std::string& path, const ResourceDevice::Files& files,
                      int contentId = -1);
    // Another list than that of the offers; "'" stands for '"'.
    void answerList(std::string json);

    // The paths that were asked for since the last call, in order of their names.
    std::string takeRequests();
    std::string url() const { return m_server.url(""); }

private:
    void serve(ScriptedServer::Connection& connection);

    ResourceDevice& m_device;
    std::mutex m_mutex;
    std::map<std::string, Reply> m_replies;
    std::string m_items;
    std::vector<std::string> m_requests;
    ScriptedServer m_server;
};
