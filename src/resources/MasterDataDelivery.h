#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "framework/core/AsyncResult.h"
#include "framework/json/JsonTree.h"

class RZHttpAgent;

// Master data that come table by table, in containers of JSON. The game takes whole databases from
// its resources instead; this is for servers that deliver single tables.
class MasterDataDelivery {
public:
    struct Entry {
        std::string type;
        std::string address;
        int64_t updatedAt = 0;
        int64_t count = 0;
    };
    using Checked = std::function<void(RZHttpAgent&, ASYNC_RESULT, const std::vector<Entry>&)>;

    // What the server has; types that the game doesn't know are left out.
    static void check(RZHttpAgent& agent, const Checked& done);

    // Keeps a downloaded container on the device, whole or not at all.
    [[nodiscard]] static bool save(const std::string& type, std::string_view container);
    // The rows of a container that is kept; null when there is none or it is damaged.
    static JsonTree read(const std::string& type);
    // Puts them in place of the table's rows; all of them, or it stays as it was.
    [[nodiscard]] static bool import(const std::string& type);
    static void removeAll();
};
