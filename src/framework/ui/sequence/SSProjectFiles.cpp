/*
 * Keeps each loaded project together with its textures under a key and hands the pair out as a
 * shared pointer. Adding reads and parses the file, then asks the texture cache for one picture
 * per cell map in the order of the cell maps, so that a cell's map number also indexes the
 * textures. changeTexture writes into the same shared set, so players that hold it pick up the new
 * picture when they next show a frame.
 */
#include "framework/ui/sequence/SSProjectFiles.h"

#include "engine/FileUtils.h"
#include "engine/TextureCache.h"
#include "framework/core/Log.h"

SSProjectFiles& SSProjectFiles::getInstance() {
    static auto& files = *new SSProjectFiles;
    return files;
}

std::string SSProjectFiles::add(const std::string& path, const std::string& imageFolder) {
    // Without a slash, rfind gives npos and npos + 1 is 0, so the whole path is the name.
    // "ui/win.bin" gives the key "win".
    const std::string name = path.substr(path.rfind('/') + 1);
    return add(name.substr(0, name.rfind('.')), path, imageFolder);
}

std::string SSProjectFiles::add(const std::string& key, const std::string& path,
                                const std::string& imageFolder) {
    if (get(key)) {
        return key;
    }
    std::string bytes;
    auto set = std::make_shared<SSProjectSet>();
    if (engine::FileUtils::read(path, bytes)) {
        set->project = SSProject::create(std::move(bytes));
    }
    if (!set->project) {
        logMessage(LogLevel::Warning, "SSProjectFiles", "%s can't be read", path.c_str());
        return {};
    }
    std::string folder = !imageFolder.empty() ? imageFolder : set->project->getImageFolder();
    if (folder.empty()) {
        folder = path.substr(0, path.rfind('/') + 1);
    } else if (folder.back() != '/') {
        folder += '/';
    }
    for (const SSProject::CellMap& map : set->project->getCellMaps()) {
        // A cell map without a picture still takes a place, or the later textures would move to
        // the wrong maps.
        set->textures.emplace_back(
            map.image.empty() ? nullptr : engine::TextureCache::instance().add(folder + map.image));
    }
    m_sets.emplace(key, std::move(set));
    return key;
}

std::shared_ptr<const SSProjectSet> SSProjectFiles::get(const std::string& key) const {
    const auto found = m_sets.find(key);
    return found == m_sets.end() ? nullptr : found->second;
}

bool SSProjectFiles::changeTexture(const std::string& key, const std::string& cellMap,
                                   engine::Texture* texture) {
    const auto set = m_sets.find(key);
    bool isFound = false;
    for (size_t i = 0; set != m_sets.end() && i < set->second->textures.size(); ++i) {
        if (set->second->project->getCellMaps()[i].name == cellMap) {
            set->second->textures[i] = texture;
            isFound = true;
        }
    }
    return isFound;
}
