#pragma once

#include <map>
#include <string>

#include "sample/server/Request.h"

namespace sample {

// Named values in a file, a line for each change. What is written together is there together after
// a kill, or not at all.
class Journal {
public:
    // Without a path it forgets everything.
    explicit Journal(std::string path = "");
    ~Journal();
    Journal(const Journal&) = delete;
    Journal& operator=(const Journal&) = delete;

    const std::map<std::string, Json>& values() const { return m_values; }

    // To be written, if it is new. Null for one that is gone.
    void set(const std::string& name, const Json& value);
    // Throws when the file takes no more.
    void write();

private:
    void read();
    void append(const Json& changes);

    const std::string m_path;
    int m_file = -1;
    std::map<std::string, Json> m_values;
    Json m_changes = Json::object();
};

}  // namespace sample
