/*
 * Keeps named values in memory and in a file of JSON objects, one to a line, where a later line
 * wins over an earlier one. Opening replays the old lines and writes the outcome as a single first
 * line. From then on set() gathers differences and write() appends them as one line, so a round of
 * set() reaches the file only with the write() after it.
 */
#include "sample/server/Journal.h"

#include <fcntl.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace sample {

Journal::Journal(std::string path) : m_path(std::move(path)) {
    if (m_path.empty()) {
        return;
    }
    read();
    // Begins anew with what holds still, beside the old one until it is whole.
    const std::string fresh = m_path + ".new";
    m_file = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0600);
    if (m_file < 0) {
        throw std::runtime_error("can't write " + fresh);
    }
    append(m_values);
    // The open descriptor follows the file through the rename, so later lines land under m_path.
    std::filesystem::rename(fresh, m_path);
}

Journal::~Journal() {
    if (m_file >= 0) {
        ::close(m_file);
    }
}

void Journal::read() {
    std::ifstream file(m_path);
    for (std::string line; std::getline(file, line);) {
        const Json changes = Json::parse(line, nullptr, false);
        if (!changes.is_object()) {
            break;  // a kill has cut the last line
        }
        for (const auto& [name, value] : changes.items()) {
            if (value.is_null()) {
                m_values.erase(name);
            } else {
                m_values[name] = value;
            }
        }
    }
}

void Journal::set(const std::string& name, const Json& value) {
    if (m_file < 0) {
        return;
    }
    const auto old = m_values.find(name);
    // Nothing new is a null for an unknown name, or the value it has already. Past this check a
    // null means that "old" points at an entry, as erase() needs.
    if (old == m_values.end() ? value.is_null() : old->second == value) {
        return;
    }
    m_changes[name] = value;
    if (value.is_null()) {
        m_values.erase(old);
    } else {
        m_values[name] = value;
    }
}

void Journal::write() {
    if (!m_changes.empty()) {
        append(std::exchange(m_changes, Json::object()));
    }
}

void Journal::append(const Json& changes) {
    const std::string line = changes.dump() + "\n";
    // ::write may take fewer bytes than it was given; the loop goes on with the rest.
    for (size_t done = 0; done < line.size();) {
        const ssize_t count = ::write(m_file, line.data() + done, line.size() - done);
        if (count < 0) {
            throw std::runtime_error("can't write " + m_path);
        }
        done += count;
    }
}

}  // namespace sample
