/*
 * Settles once per name where a font's file lies and afterwards only reads that answer back.
 * load() searches the disk and stores the path, so it has to come before getTypeface() for the
 * same name.
 */
#include "framework/core/LTFontLoader.h"

#include "framework/archive/LTFileSplitter.h"
#include "framework/core/Directory.h"
#include "framework/core/Path.h"

namespace lussetBase {

namespace {

std::string findFile(const std::string& path) {
    const IO::Directory& directory = *IO::Directory::getIMP();
    if (directory.exists(path)) {
        return path;
    }
    const std::string cached = IO::Path::combinePathName(directory.getCachePath(), path);
    // A copy joined earlier is found by exists(), so combine() runs only while the cache holds
    // none.
    const bool isThere =
        directory.exists(cached) || util::LTFileSplitter::combine(path, cached, true) == LT_SUCCESS;
    return isThere ? cached : std::string();
}

}  // namespace

LTFontLoader* LTFontLoader::getImp() {
    static LTFontLoader loader;
    return &loader;
}

int32_t LTFontLoader::load(const std::string& path, const std::string& name) {
    if (m_files.contains(name)) {
        return LT_SUCCESS;
    }
    std::string file = findFile(path);
    if (file.empty()) {
        return LT_FAILURE;
    }
    // Reached only with a path that was found: a failed search stores nothing, and the name can be
    // tried again.
    m_files.emplace(name, std::move(file));
    return LT_SUCCESS;
}

std::string LTFontLoader::getTypeface(const std::string& name) const {
    const auto file = m_files.find(name);
    return file == m_files.end() ? std::string() : file->second;
}

}  // namespace lussetBase
