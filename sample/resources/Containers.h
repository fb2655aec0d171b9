#pragma once

#include <filesystem>
#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "framework/archive/LussetKey.h"
#include "framework/archive/NtyWriter.h"

// Takes the keys that the application will read the containers with.
void loadKeys(const std::string& settings);

// A resource archive under the resource key. Of entries with the same name the first one stays.
class Container {
public:
    explicit Container(const std::filesystem::path& path);

    void add(const std::string& name, std::string_view contents);
    bool commit() { return !m_isFailed && m_writer.commit(); }

private:
    lussetBase::Data::NtyWriter m_writer;
    lussetBase::Data::LT159::LussetKey m_key;
    std::set<std::string> m_names;
    bool m_isFailed = false;
};

// The containers that a server offers, and the list that names them with size and checksum.
class ResourceList {
public:
    explicit ResourceList(std::filesystem::path folder) : m_folder(std::move(folder)) {}

    void add(const std::string& type, const std::string& name,
             const std::function<void(Container&)>& fill, int64_t contentId = -1);
    // What the list of another folder has of other types.
    void addOthersOf(const std::filesystem::path& folder);
    bool commit();

    // What the server answers when the list is asked for: the container of the folder's list, with
    // the address under which the server itself hands out the other containers.
    static std::string pack(const std::filesystem::path& folder, const std::string& address);

private:
    std::filesystem::path m_folder;
    std::set<std::string> m_types;
    std::string m_entries;
    bool m_isFailed = false;
};

std::string readWhole(const std::filesystem::path& path);
