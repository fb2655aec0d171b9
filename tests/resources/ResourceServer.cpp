/*
 * Plays the server for download tests. It points the app at its own address, then answers requests
 * from a table of replies by path and notes each path asked for. offer packs a container, serves
 * it and adds it to the list; takeRequests tells what was fetched. The table and the notes are
 * used by the test and the connections alike, so a mutex guards them.
 */
#include "tests/resources/ResourceServer.h"

#include <algorithm>

#include "framework/archive/Checksums.h"
#include "framework/core/KorvelCommon.h"
#include "framework/core/TextFormat.h"

ResourceServer::ResourceServer(ResourceDevice& device)
    : m_device(device), m_server([this](auto& connection) { serve(connection); }) {
    KorvelCommon::m_host_app = url();
    answer(KorvelCommon::m_res_list_path, {"{\"resource_list_uri\":\"" + url() + "/list.nty\"}"});
    answer("/download_bonuses/start", {"{\"reward_count\":3,\"enabled\":true}"});
    answer("/download_bonuses/finish", {"{}"});
}

// A later reply for the same path replaces the earlier one, so a test can change an answer midway.
void ResourceServer::answer(const std::string& path, Reply reply) {
    const std::lock_guard lock(m_mutex);
    m_replies[path] = std::move(reply);
}

// "character/5.nty" is served as "/5.nty" and listed with type "character". The type isn't part of
// the served path, so the same name under two types would share one reply. Size and checksum are
// those of the packed bytes.
std::string ResourceServer::offer(const std::string& path, const ResourceDevice::Files& files,
                                  int contentId) {
    const std::string container = m_device.pack(files);
    const size_t slash = path.find('/');
    answer("/" + path.substr(slash + 1), {container});
    m_items +=
        formatText("%s{'url':'%s','type':'%s','name':'%s','content_id':%d,'size':%d,'crc32':%d}",
                   m_items.empty() ? "" : ",", url(), path.substr(0, slash), path.substr(slash + 1),
                   contentId, container.size(), LT_crc32(0, container.data(), container.size()));
    answerList("{'resources':[" + m_items + "]}");
    return container;
}

void ResourceServer::answerList(std::string json) {
    std::ranges::replace(json, '\'', '"');
    answer("/list.nty", {m_device.pack({{KorvelCommon::m_res_list_json, json}})});
}

// Sorted, because parallel downloads arrive in no fixed order. The notes are emptied, so the next
// call tells only of later requests.
std::string ResourceServer::takeRequests() {
    const std::lock_guard lock(m_mutex);
    std::ranges::sort(m_requests);
    std::string all;
    for (const std::string& request : std::exchange(m_requests, {})) {
        all += request + ' ';
    }
    return all;
}

void ResourceServer::serve(ScriptedServer::Connection& connection) {
    const std::string request = connection.read();
    // In "GET /5.nty HTTP/1.1" the path starts at 4 and the next space is at 10, which leaves the
    // 6 characters "/5.nty".
    const size_t start = request.find(' ') + 1;
    const std::string path = request.substr(start, request.find(' ', start) - start);
    Reply reply{"", 404};
    {
        // The lock ends before the wait below and the reply is a copy, so a held reply blocks
        // neither other requests nor the test. An unknown path is noted as well and gets the 404.
        const std::lock_guard lock(m_mutex);
        m_requests.push_back(path);
        if (const auto found = m_replies.find(path); found != m_replies.end()) {
            reply = found->second;
        }
    }
    // Holds the answer back until the test opens the gate; the request has already been noted by
    // then.
    while (reply.gate && !*reply.gate) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    connection.send(formatText("HTTP/1.1 %d Status\r\nContent-Length: %d\r\n\r\n", reply.status,
                               reply.body.size()));
    connection.send(reply.body);
}
