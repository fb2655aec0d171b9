#pragma once

#include "engine/Texture.h"
#include "framework/ui/sequence/SSProject.h"

// A project with its pictures.
struct SSProjectSet {
    std::shared_ptr<const SSProject> project;
    // One for each of its cell maps; null where a picture is missing.
    std::vector<engine::Ref<engine::Texture>> textures;
};

// The projects that screens have loaded, by keys. Players keep theirs when it is removed.
class SSProjectFiles {
public:
    static SSProjectFiles& getInstance();

    // The key is the file's name without folder and extension; empty when it can't be read. What is
    // there already stays as it is. Pictures lie in the given folder, in the one that the file
    // names, or beside the file.
    std::string add(const std::string& path, const std::string& imageFolder = "");
    std::string add(const std::string& key, const std::string& path,
                    const std::string& imageFolder);
    // Null when there is none.
    std::shared_ptr<const SSProjectSet> get(const std::string& key) const;
    void remove(const std::string& key) { m_sets.erase(key); }
    void removeAll() { m_sets.clear(); }
    // False when the project has no such cell map.
    bool changeTexture(const std::string& key, const std::string& cellMap,
                       engine::Texture* texture);

private:
    std::map<std::string, std::shared_ptr<SSProjectSet>> m_sets;
};
